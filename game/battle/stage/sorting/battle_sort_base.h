// The order in which a shot is drawn. A sort base numbers the sorting objects below it: the smaller z first, and in the
// order of the tree where z is the same. A base below a base gets a range of its own, so that a fighter or an effect is
// drawn in one piece. Depths are measured once; what moves later keeps its number.
#pragma once

#include "engine/draw/drawable.h"
#include "engine/scene/object.h"
#include "game/battle/stage/sorting/battle_sort_setting.h"

namespace battle {

// Holds the renderer of its node at the number that it was given.
class BattleSortingObject : public Component {
    FIELDS(BattleSortingObject, Component, )

    int SortingOrder() const { return m_SortingOrder; }
    void SetSortingOrder(int order);
    float CalcLength(const Mat4& worldToBase) const;  // its z; of a skin, the least of all its bones

    void Update() override { UpdateSortOrder(); }

  private:
    virtual void OnChangeOrder() {}
    void UpdateSortOrder();

    int m_SortingOrder = 0;
    Ref<Drawable> m_RendererTarget;
};

void AddSortingObjects(Object& root);  // to every renderer at and below it that has none

class BattleSortBase : public BattleSortingObject {
    FIELDS(BattleSortBase, BattleSortingObject, )

    static BattleSortBase* AddTo(Object& node);  // in the place of a plain sorting object

    bool IsSorted = false;
    std::shared_ptr<const BattleSortSetting> m_SortSetting;

    void Setup();  // finds the members; what comes later is none

    enum class Due { Resort = -1, Nothing, Sort };
    Due CheckSort();  // takes in those who have replaced a member
    void Sort();
    void Resort();  // new numbers in the same order
    int GetSortingObjectsCount(bool inChildren) const;

  private:
    struct SortObjectElement {
        std::string m_Path;  // below the base
        Ref<BattleSortingObject> m_SortingObject;
        size_t m_TreePlace;
        int m_LockSortOrder = 0;
        float m_Length = 0;

        BattleSortBase* sortBase() const;
    };

    void OnChangeOrder() override { IsSorted = false; }
    void ListupSortObject(const Object& parent, const std::string& folder);
    int LockOrderOf(const SortObjectElement& member) const;
    void Refresh();
    void Number();

    std::vector<SortObjectElement> m_SortingObjectList;
};

// The top of an effect. A sort setting may pin it by the node that it hangs on.
class BattleParticleEffect : public BattleSortBase {
    FIELDS(BattleParticleEffect, BattleSortBase, )
};

}  // namespace battle
