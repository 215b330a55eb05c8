#pragma once

#include <vector>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/friend.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/records/server_object.h"

namespace KestrowLib {

class Avatar;

/// A new level in the older lobby, and where players have no pets: between two friends who are a level below and
/// above, what it brings, and a way to tell others.
class PopupLevelUp : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupLevelUp>& type);

    /// With the parameters of "lobby.levelUp".
    void InitPopup(const ServerObject& params, const std::vector<Friend>& friends);
    void ShowData(const engine::Table& data) override;

    // For its animations.

    void PlaySwish05();
    void PlaySwish08();
    void PlayXPoints();
    void PlayBright01();
    void PlayBright02();

protected:
    void OnAwake() override;

private:
    /// A friend beside the player, or the bare number of a level.
    struct Side {
        engine::Ref<engine::SceneObject> friendObj{}, levelObj{};
        engine::Ref<Avatar> avatar{};
        engine::Ref<engine::TextRenderer> friendText{};
        const char *friendLevelLabel = "", *levelLabel = "";
    };

    void CacheData();
    Side FindSide(const char* name) const;
    void ShowNeighbour(const Side& side, std::int32_t level, const std::vector<Friend>& friends);
    void ShowReward(const ServerObject& benefit);
    void Write(const char* label, const std::string& text);
    void Share();

    engine::Ref<engine::SceneObject> coinsSprite_, creditsSprite_, itemSprite_;
    Side before_, after_;
};

}  // namespace KestrowLib
