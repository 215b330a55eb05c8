#pragma once

#include <optional>
#include <string>

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/minigames/play/minigame.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"

namespace KestrowLib::Minigames {

class ExtraBonusMinigameUi;

/// The wheel of fortune. The backend picks the prize, the wheel shows it. It turns for nothing now and then, for a
/// ticket that the player got for a video or as a present, or for one that is sold: then there is a pack.
class ExtraBonusMinigame : public Minigame {
public:
    using ConfigResponse = REST::Minigames::ConfigMinigameResponseWrapper;
    using Ticket = Model::Store::EquipmentInventoryItem;
    using Pack = Model::Store::CurrencyPack;

    static void Describe(engine::ClassBuilder<ExtraBonusMinigame>& type);

    struct Offer {
        std::optional<ConfigResponse> config = {};             ///< none: the free wheel, which asks for its own
        std::optional<Ticket> ticket = {};                     ///< the player's
        std::optional<Pack> pack = {};                         ///< buys a ticket
        std::optional<Model::Store::EquipmentItem> item = {};  ///< the ticket that there is, owned or not
    };
    /// Once.
    void Init(Offer offer);
    /// For another spin; false when there is nothing to reset.
    engine::Task<bool> ResetUi();

    bool IsPaymentRoulette() const { return kind_ == Kind::Paid; }
    bool IsAdRoulette() const { return kind_ == Kind::Video; }
    bool HasTicket() const { return offer_.ticket.has_value(); }
    int SpinAmount() const { return spinAmount_; }
    /// On the newer screens sparks fall with the force that its template says.
    void OpenedInCanvasExtraLogic();
    /// In the life of this popup.
    bool UserHasPlayed() const { return lastSpin_ != LastSpin::None; }
    /// Slides in from the side when it is ready.
    bool DoIntroAnim = true;

    /// The id of the free wheel; empty when there is none.
    static engine::Task<std::string> GetExtraBonusMinigameUid();

protected:
    void OnAwake() override;
    void OnDie() override;
    void InitClient() override;
    void OnClientInitialized(bool success) override;
    void ShowMinigame() override;
    void OnUserStartAction() override;
    /// The counters wait until the prize is collected.
    void OnRewardShown() override {}
    void OnPlayWithBetResponse(const std::optional<MinigameReward>& reward) override;
    engine::Task<MinigameErrors> FindOut() override;

private:
    enum class Kind { Free, Video, Paid };
    enum class LastSpin { None, Free, WithTicket };
    /// What is known of the player's ticket, and of the spins that are left on it.
    enum class TicketState {
        Known,
        Unsure,  ///< the backend has to say it before the next spin
        Awaited  ///< from the store or the backend: nobody spins meanwhile
    };

    engine::Task<> StartFree();
    void BeginPictures();
    engine::Task<> ShowWithPictures();
    void ShowDescription();
    void ClosePopup();
    /// There is no wheel: the player hears it.
    void GiveUp();

    void SpinWithTicket();
    void Buy();
    /// Plays with the ticket that has been bought, or that came by another way.
    engine::Task<> FindTicketAndSpin();
    void TakeTicketOf(const Model::Store::EquipmentTypeSummary& summary);
    std::string TicketType() const;
    void MuteFeedback(bool isMuted);

    ExtraBonusMinigameUi* Wheel() const;

    // Of its template.
    engine::Ref<engine::SceneObject> spinner_, labelDescriptionFree_, labelDescriptionVip_;
    engine::Ref<RemoteSprite> background_, foreground_;
    bool fadeInRemoteResources_ = false;
    float canvasFlipperGravity_ = 1;
    std::string specialTicket_ = "ticket.special", adTicket_ = "ticket.video", rewardTicket_ = "ticket.reward";

    IOC::ServiceBridge<Services::InApps::IInAppsService> store_;
    Offer offer_;
    std::optional<engine::Task<bool>> backgroundLoad_, foregroundLoad_;
    int spinAmount_ = 0;
    Kind kind_ = Kind::Free;
    LastSpin lastSpin_ = LastSpin::None;  ///< also the one that is on
    TicketState ticketState_ = TicketState::Known;
    bool isFeedbackMuted_ = false;
};

}  // namespace KestrowLib::Minigames
