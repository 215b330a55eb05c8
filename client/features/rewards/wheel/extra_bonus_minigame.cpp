#include "client/features/rewards/wheel/extra_bonus_minigame.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/buying/shop/store_manager.h"
#include "client/features/minigames/records/api.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/features/rewards/wheel/extra_bonus_minigame_ui.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/data/json.h"
#include "engine/render/camera.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Minigames {

using engine::Task;
using Extensions::MiscExt::SetActive;
using Services::InApps::PurchaseResult;

namespace {

/// Seconds that the wheel waits for a picture of the content server.
constexpr double LongestDownload = 3;

bool HasType(const Model::Store::EquipmentItem& item, const std::string& type) {
    return std::ranges::any_of(item.Types, [&type](const auto& each) { return each.Id == type; });
}

/// Below the pictures of the game.
std::string PathOf(const char* kind, const char* layer) {
    return Extensions::MiscExt::Fmt("graphicsResources/mobile/{0}/extraBonus/{1}/{2}", ProjectSettings::GetGameName(),
                                    kind, layer);
}

Task<bool> Download(RemoteSprite* picture, std::string path) {
    engine::CompletionSource<bool> loaded;
    picture->SetSprite(path,
                       RemoteSprite::Finished::Free([loaded](bool success) mutable { loaded.Complete(success); }));
    const Task<bool> task = loaded.Task();
    const std::function<bool()> isDone = [task] { return task.IsDone(); };
    co_await engine::UntilOrAfter(LongestDownload, isDone);
    co_return task.IsDone() && task.Result();
}

}  // namespace

void ExtraBonusMinigame::Describe(engine::ClassBuilder<ExtraBonusMinigame>& type) {
    using Self = ExtraBonusMinigame;
    type.Base<Minigame>()
        .Inject(&Self::store_)
        .Field("spinner", &Self::spinner_)
        .Field("backgroundRemoteSprite", &Self::background_)
        .Field("foregroundRemoteSprite", &Self::foreground_)
        .Field("labelDescriptionFree", &Self::labelDescriptionFree_)
        .Field("labelDescriptionVip", &Self::labelDescriptionVip_)
        .Field("fadeInRemoteResources", &Self::fadeInRemoteResources_)
        .Field("doIntroAnim", &Self::DoIntroAnim)
        .Field("canvasFlipperGravity", &Self::canvasFlipperGravity_)
        .Field("specialTicketEquipmentType", &Self::specialTicket_)
        .Field("adTicketEquipmentType", &Self::adTicket_)
        .Field("rewardTicketEquipmentType", &Self::rewardTicket_);
}

/// It begins with Init.
void ExtraBonusMinigame::OnAwake() {
    Node::OnAwake();
    SetActive(labelDescriptionFree_, false);
    SetActive(labelDescriptionVip_, false);
}

void ExtraBonusMinigame::OnDie() {
    MuteFeedback(false);
    StopAllActions();
    Minigame::OnDie();
}

ExtraBonusMinigameUi* ExtraBonusMinigame::Wheel() const { return dynamic_cast<ExtraBonusMinigameUi*>(Screen()); }

void ExtraBonusMinigame::OpenedInCanvasExtraLogic() {
    RouletteFlipper* const flipper = Wheel() && Wheel()->Wheel() ? Wheel()->Wheel()->Flipper() : nullptr;
    if (flipper) flipper->SetFlipperParticleGravity(canvasFlipperGravity_);
}

void ExtraBonusMinigame::ClosePopup() {
    if (auto* const popup = Object().GetInAncestors<Popup>()) popup->Close();
}

// Which wheel it is

void ExtraBonusMinigame::Init(Offer offer) {
    offer_ = std::move(offer);
    FindScreen();
    if (!offer_.config) {
        BeginPictures();
        StartFree();
        return;
    }
    spinAmount_ = offer_.ticket ? offer_.ticket->RemainingUses : 0;
    const auto* const item = offer_.ticket ? &offer_.ticket->Item : offer_.item ? &*offer_.item : nullptr;
    if (item && HasType(*item, specialTicket_))
        kind_ = Kind::Paid;
    else if (item && HasType(*item, adTicket_))
        kind_ = Kind::Video;
    if (IsAdRoulette()) ExtraBonus::SetVideoUnpaid(false);
    BeginPictures();
    if (offer_.pack) store_->RegisterProducts({*offer_.pack}, true);
    if (Wheel()) Wheel()->SetBackgroundMusic();
    Minigame::Init(offer_.config->Uid);
}

Task<std::string> ExtraBonusMinigame::GetExtraBonusMinigameUid() {
    std::string uid;
    try {
        const auto list = co_await REST::Minigames::Api::ListAvailableMinigames();
        const auto found = std::ranges::find(list.Minigames, REST::Minigames::ListedMinigameType::EXTRA_BONUS,
                                             &REST::Minigames::MinigameWrapper::Type);
        if (found != list.Minigames.end()) uid = found->Uid;
    } catch (const std::exception&) {
        // The log has why.
    }
    co_return uid;
}

Task<> ExtraBonusMinigame::StartFree() {
    const std::string uid = co_await GetExtraBonusMinigameUid();
    uid.empty() ? GiveUp() : Minigame::Init(uid);  // a wheel that goes without a word looks broken
}

void ExtraBonusMinigame::InitClient() {
    auto client = std::make_shared<MinigameClient>(MinigameUid());
    if (!offer_.config) return StartClient(std::move(client));
    client->Begin(*offer_.config);
    TakeClient(std::move(client));
}

void ExtraBonusMinigame::GiveUp() {
    ExtraBonus::SayThereIsNone();
    ClosePopup();
}

void ExtraBonusMinigame::OnClientInitialized(bool success) {
    const BetBenefits* const prizes = success ? Client()->GetBenefitsForBetIndex(0) : nullptr;
    if (!prizes || prizes->Benefits.empty()) return GiveUp();
    if (!Screen()) return;
    Screen()->InitializeAvailableBets(Client()->DefaultBet(), Client()->GetAvailableBets());
    if (offer_.pack) Screen()->InitializePaymentMinigame(*offer_.pack);
    SetInitialized();
    ShowWithPictures();
}

/// They are on their way while the backend says what there is to win.
void ExtraBonusMinigame::BeginPictures() {
    const char* const kind = IsPaymentRoulette() ? "premium" : IsAdRoulette() ? "video" : "free";
    if (!background_) return;
    backgroundLoad_ = Download(background_.Get(), PathOf(kind, "background"));
    if (foreground_) foregroundLoad_ = Download(foreground_.Get(), PathOf(kind, "foreground"));
}

Task<> ExtraBonusMinigame::ShowWithPictures() {
    if (backgroundLoad_) {
        co_await *backgroundLoad_;
        if (fadeInRemoteResources_) background_->RunAction(NodeActionFadeIn::Create(1));
    }
    if (foregroundLoad_) {
        const bool isLoaded = co_await *foregroundLoad_;
        if (isLoaded) ShowDescription();
    }
    ShowMinigame();
}

void ExtraBonusMinigame::ShowDescription() {
    SetActive(labelDescriptionVip_, IsPaymentRoulette());
    SetActive(labelDescriptionFree_, !IsPaymentRoulette());
    auto* const text = labelDescriptionFree_ ? labelDescriptionFree_->Get<engine::TextRenderer>() : nullptr;
    if (!text || IsPaymentRoulette()) return;
    text->SetText(ILocales::Current().Get(IsAdRoulette() ? "PopupDailyBonusRoulette.DescriptionReward"
                                                         : "PopupDailyBonusRoulette.DescriptionFree"));
}

void ExtraBonusMinigame::ShowMinigame() {
    constexpr float IntroSeconds = 0.8f;
    SetActive(spinner_, false);
    if (!IsActiveInHierarchy()) return;
    const engine::Vec3 rest = Transform().LocalPosition();
    const engine::Camera* const camera = engine::Camera::Main();
    const bool slidesIn = DoIntroAnim && camera;
    if (slidesIn) Transform().SetLocalPosition({camera->WorldView().width, rest.y, 0});
    Transform().SetLocalScale({1, 1, 1});
    if (slidesIn) RunAction(NodeActionMoveTo::Create(IntroSeconds, {}, false, Interpolator::Elastic06OutInst));
}

// A spin

void ExtraBonusMinigame::OnUserStartAction() {
    if (IsPlaying() || ticketState_ == TicketState::Awaited) return;
    if (ticketState_ == TicketState::Unsure) {
        FindTicketAndSpin();
        return;
    }
    if (HasTicket() && spinAmount_ > 0) return SpinWithTicket();
    if (!HasTicket() && offer_.config) {
        if (offer_.pack)
            Buy();
        else
            FindTicketAndSpin();
        return;
    }
    const LastSpin before = std::exchange(lastSpin_, LastSpin::Free);
    Minigame::OnUserStartAction();
    if (!IsPlaying())
        lastSpin_ = before;
    else if (Wheel())
        Wheel()->StartSpinning();
}

void ExtraBonusMinigame::SpinWithTicket() {
    if (!BeginPlay()) return;
    Screen()->SetInteractable(false);
    --spinAmount_;
    lastSpin_ = LastSpin::WithTicket;
    engine::Table more;
    if (offer_.pack)
        more = {{"idCurrencyPackFilter", offer_.pack->IdCurrencyPackFilter},
                {"price", offer_.pack->Value},
                {"currency", offer_.pack->Currency}};
    const std::string extraInfo = more.IsEmpty() ? std::string() : engine::WriteJson(more).value_or("");
    Play(Client()->PlayWithTicket(std::to_string(offer_.ticket->Item.Id), {}, extraInfo));
    if (Wheel()) Wheel()->StartSpinning();
}

/// A refused spin is still the player's. Of any other one the server has said what is left, unless it can't be reached:
/// then it is asked before the next spin.
void ExtraBonusMinigame::OnPlayWithBetResponse(const std::optional<MinigameReward>& reward) {
    if (reward) return Minigame::OnPlayWithBetResponse(reward);
    FreeNotificationsMuted();
    const bool isKnown = Error() != MinigameErrors::NOT_KNOWN;
    if (lastSpin_ == LastSpin::WithTicket && (Client()->IsLastPlayRefused() || !isKnown)) {
        ++spinAmount_;
        ticketState_ = TicketState::Unsure;
    }
    if (Screen()) Screen()->SetError(Error());
    const bool isUsedUp = Error() == MinigameErrors::ANSWER_LOST && spinAmount_ < 1 && !IsPaymentRoulette();
    if (isUsedUp) ClosePopup();
}

/// The ticket says it, or for the free wheel the time of the next spin.
Task<MinigameErrors> ExtraBonusMinigame::FindOut() {
    const int left = spinAmount_;
    const std::int64_t used = offer_.ticket ? offer_.ticket->Id : 0;
    bool isPlayed = false;
    try {
        if (lastSpin_ == LastSpin::WithTicket) {
            const std::string type = TicketType();
            const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
            TakeTicketOf(summary);
            isPlayed = spinAmount_ <= left || offer_.ticket->Id != used;  // there may be others
        } else {
            const auto state = co_await REST::Minigames::Api::GetExtrabonus();
            isPlayed = !state.CanCollect;
        }
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Equipment)("Nobody knows what became of the spin: {0}", error.what());
        co_return MinigameErrors::NOT_KNOWN;
    }
    co_return isPlayed ? MinigameErrors::ANSWER_LOST : MinigameErrors::NO_RESPONSE;
}

// Spins that are sold

void ExtraBonusMinigame::MuteFeedback(bool isMuted) {
    if (std::exchange(isFeedbackMuted_, isMuted) == isMuted) return;
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().PurchaseFeedbackMuted = isMuted;
}

/// The store tells what came of it, the wheel then turns. What was paid for is never asked for again.
void ExtraBonusMinigame::Buy() {
    MuteFeedback(true);
    const auto onEnded = [this](PurchaseResult result, const auto&) {
        const bool isBought = result == PurchaseResult::Success;
        ticketState_ = isBought ? TicketState::Unsure : TicketState::Known;
        if (isBought) FindTicketAndSpin();
    };
    ticketState_ = TicketState::Awaited;
    const bool isAsked =
        store_->TryPurchase(store_->GetOrAddProductData(*offer_.pack), Services::InApps::PaymentZone::TICKET_RECOVER,
                            offer_.pack->PaymentPlatform, {*this, onEnded});
    if (!isAsked) ticketState_ = TicketState::Known;
}

std::string ExtraBonusMinigame::TicketType() const {
    return IsPaymentRoulette() || offer_.pack ? specialTicket_ : IsAdRoulette() ? adTicket_ : rewardTicket_;
}

Task<> ExtraBonusMinigame::FindTicketAndSpin() {
    const TicketState before = std::exchange(ticketState_, TicketState::Awaited);
    try {
        const std::string type = TicketType();
        const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
        TakeTicketOf(summary);
        ticketState_ = TicketState::Known;
    } catch (const std::exception& error) {
        ticketState_ = before;
        KWLog::E(CommonLogCategories::Equipment)("Error receiving special tickets: {0}", error.what());
    }
    const bool isKnown = ticketState_ == TicketState::Known;
    if (isKnown && HasTicket() && spinAmount_ > 0) co_return SpinWithTicket();
    if (!Screen()) co_return;
    Screen()->MinigameUi::SetError(MinigameErrors::NO_RESPONSE);
    if (isKnown) Screen()->ResetState();
}

void ExtraBonusMinigame::TakeTicketOf(const Model::Store::EquipmentTypeSummary& summary) {
    offer_.ticket = summary.HasAnyInventoryItem() ? std::optional(summary.PlayerInventory.front()) : std::nullopt;
    spinAmount_ = offer_.ticket ? offer_.ticket->RemainingUses : 0;
}

Task<bool> ExtraBonusMinigame::ResetUi() {
    if (!HasTicket() && !Screen()) co_return false;
    try {
        const std::string type = TicketType();
        const auto summary = co_await StoreManager::RequestEquipmentTypeSummary(type);
        if (HasTicket() && spinAmount_ < 1) TakeTicketOf(summary);
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Equipment)("Error receiving special tickets: {0}", error.what());
    }
    if (Screen()) Screen()->ResetState();
    co_return true;
}

}  // namespace KestrowLib::Minigames
