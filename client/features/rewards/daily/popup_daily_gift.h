#pragma once

#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The gift of the day is for those who do something for the game: the server says what, and what there is to choose
/// from. While it has nothing the door is closed.
class DailyGiftOffer : public virtual engine::Tracked {
public:
    enum class RewardType : std::int32_t { FBLogin, Permissions, Share, InviteFriends, Video, LoginGoogle };

    static DailyGiftOffer& Current();
    /// Once the services are there.
    void Start();
    /// What there is now, when the player comes to the lobby.
    void Ask();

    std::vector<Core::Benefit> Benefits;
    RewardType Required = RewardType::Share;

    /// The player has done it: there is one gift. What the server has seen by itself it only has to be asked about.
    void Give(const Core::Benefit& benefit, bool isKnown);

private:
    void OnReward(const engine::GameServerObject& answer);
    void SetBenefits(std::vector<Core::Benefit> benefits);
    void ShowBadge() const;
    engine::Task<> AskEachHour();

    int version_ = 0;  ///< of what the server has said
    AskAgain again_{engine::Delegate<void()>::Of<&DailyGiftOffer::Ask>(this)};
};

/// The gifts to choose from. What the player has to do comes after the choice; the game server pays once it is done.
class PopupDailyGift : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupDailyGift>& type);

protected:
    void OnAwake() override;

private:
    void ShowBenefit(const Core::Benefit& benefit, engine::TextRenderer& text, engine::SpriteRenderer& picture);
    /// Whoever cancels may choose again.
    void Choose(const Core::Benefit& benefit);

    std::vector<engine::Ref<Button>> choices_;
    std::vector<engine::Ref<engine::TextRenderer>> amounts_;
    std::vector<engine::Ref<engine::SpriteRenderer>> pictures_;
};

}  // namespace KestrowLib
