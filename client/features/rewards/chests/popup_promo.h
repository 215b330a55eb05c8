#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/rewards/chests/chests_manager.h"
#include "client/features/rewards/chests/widget_promo.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/app/game_controller.h"

namespace KestrowLib {

/// The player has taken all that somebody else has put into the box; told by the command service.
struct PlayerCollectedGiftEvent : Events::IManagedEvent {};

/// The player's chest. A tap opens it, and what was inside comes out one by one. The next chests that have come
/// meanwhile follow by themselves. In the end a video brings all of it once more.
/// Init puts something else into the box.
class PopupPromo : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupPromo>& type);

    /// A present, with what its giver has to say. `onClosed` is called however the popup ends.
    void Init(const std::string& message, const GiftModel& gift, engine::Delegate<void()> onClosed);
    void Init(const std::string& message, const TutorialClientGift& gift);
    void Init(const std::vector<BenefitWrapper>& benefits);
    void Init(const std::vector<Core::Benefit>& benefits, engine::Delegate<void()> onClosed);

    bool OnBackButtonPressed() override {
        return (isOpened_ && !close_->Object().IsActive()) || Popup::OnBackButtonPressed();
    }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;

private:
    engine::Task<> OpenBox();
    engine::Task<> OpenFilledBox();
    engine::Task<> SayWhatBecameOfThem(int count);
    void SaySubtitle(const std::string& message, const GiftModel& gift);
    void ShowBox(bool isOpen);
    engine::Task<> ShowGifts(std::vector<BenefitPtr> benefits);
    void OfferDouble(bool isOn);
    engine::Task<> DoubleReward();
    engine::Task<> LetOutInTime();
    void EndWait();

    std::optional<MutedNotifications> muted_;  ///< what was in it flies to its counter in the end
    engine::Ref<Button> open_, double_, close_;
    engine::Ref<engine::SceneObject> closedBox_, openBox_;
    engine::Ref<LocalizedLabel> subtitle_;
    double start_ = 0, openedAt_ = 0;  ///< seconds of the clock
    bool isOpened_ = false;            ///< or about to be
    bool isOffering_ = false;
    int waits_ = 0;                     ///< for the backend, begun or ended
    std::vector<BenefitPtr> benefits_;  ///< all that was inside

    engine::Ref<WidgetPromo> widget_;
    std::optional<std::vector<WidgetPromo::Look>> filling_;  ///< none: chests
    engine::Delegate<void()> onClosed_;
    bool isSilent_ = false;
};

}  // namespace KestrowLib
