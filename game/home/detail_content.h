// One page of a carousel of wardens. On the home screen it shows a card of the leader's, who answers a touch.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/widgets/button.h"
#include "game/home/leader_voice.h"
#include "game/ui/scroll/detail_scroll.h"

class DetailContent : public DetailCell {
    FIELDS(DetailContent, DetailCell,
        (Ref<Image>, _standChara)
        (Ref<Button>, _button))

    // The picture comes from the resource server.
    void SetDetailContent(const std::string& picture, std::vector<int> characters, Ref<LeaderVoice> voice);

    void setDetailContent(int id, const std::string& name, const std::string& detail,
                          SpritePtr standChara) override;
    const std::string& Name() const override { return _name; }
    const std::string& Detail() const override { return _detail; }

  private:
    int _id = 0;
    std::string _name, _detail;
};
