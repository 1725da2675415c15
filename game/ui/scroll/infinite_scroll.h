// An endless list on the content of a scroll view. It makes a few copies of one item, and moves those that scroll out on
// one side to the other; whoever owns the list fills a copy when it is told for which row it stands now. Rows count on
// without end in both directions: an owner with M rows shows row ((i mod M) + M) mod M.
//
// With one copy for each page it is a pager: Page() and onPageChanged say which one is shown. onUpdateItem does not:
// it tells of copies that are out of sight.
#pragma once

#include <list>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

// For the owner of a list, a component on the same object: hears of every copy as it is made.
class IInfiniteScrollSetup {
  public:
    virtual ~IInfiniteScrollSetup() = default;
    virtual void OnUpdateItem(int index, Object& item) = 0;
    virtual void OnPostSetupItems() = 0;  // all are there: the place to listen to onUpdateItem
};

class InfiniteScroll : public Component {
  public:
    enum class Direction { Vertical, Horizontal };
    using OnItemPositionChange = Event<int, Object&>;  // the row and the copy that stands for it now
    FIELDS(InfiniteScroll, Component,
        (Ref<Object>, itemPrototype)       // hidden once the copies are made
        (int, instantiateItemCount, 9)
        (Direction, direction)
        (float, _itemScale, -1)            // from one item to the next; -1: as large as the prototype
        (OnItemPositionChange, onUpdateItem)
        (Event<int>, onPageChanged))  // the new Page(); the first one is not told at the start

    static constexpr int Order = 100;  // recycles after the view has moved, in the same frame

    std::list<Ref<Object>> itemList;  // as they stand, the first at the top or left
    std::list<Ref<Object>> itemActiveList;
    float diffPreFramePosition = 0;  // the offset at which the copies are balanced
    int currentItemNo = 0;           // the row of the first copy

    // Makes the copies. Happens by itself when the list first runs, unless its owner did it before. Copies of an earlier
    // time stay: who builds anew destroys them and calls ClearItemList first.
    void setUpItem();
    void UpdateSetting(int itemCount);  // back to the first places, with so many copies shown
    void UpdateItem();                  // scrolls back to the start
    void ClearItemList() { itemList.clear(); }
    void CreateActiveItemList();

    // The row nearest to the start of the view, at rest and on the way, counted round within the number of copies.
    int Page();

    float itemScale();
    float anchoredPosition() const;  // falls as the player scrolls on
    int GetCenterObject() const;     // the number of the copy near the offset

    void Start() override;
    void LateUpdate() override;

  private:
    void PlaceAt(Object& item, int slot);
    void Recycle(bool forward);

    bool isSetUp_ = false;
    int toldPage_ = 0;
};
ENUM_NAMES(InfiniteScroll::Direction, Vertical, Horizontal)
