#include "client/features/older_lobby/new_lobby_widget.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_quiz.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/campaigns/offers/lobby_offer_buttons.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/records/api.h"
#include "client/features/rewards/daily/daily_bonus.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr char DailyGiftAction[] = "social.dailyGift";

void OpenUnique(const char* popup, const engine::Table& data = {}, engine::Delegate<void()> onClosed = {}) {
    IPopups::Current().Open({.popup = popup, .data = data, .unique = true, .onClosed = std::move(onClosed)});
}

}  // namespace

void NewLobbyWidget::Describe(engine::ClassBuilder<NewLobbyWidget>& type) { type.Base<Node>(); }

void NewLobbyWidget::OnAwake() {
    Node::OnAwake();
    ManageCreateGameButton(false);
    DailyBonusService::Current().OnChanged.AddListener<&NewLobbyWidget::ShowDailyBonus>(this);
    if (!GetChildButton("ButtonDailyGift")) return;
    OnChildTouched("ButtonDailyGift", [this] { CollectDailyGift(); });
    ShowPresent(gift_, false);
    CheckForDailyGift();
}

void NewLobbyWidget::Configure(const engine::Table& content, engine::SceneObject*) {
    if (MiscExt::GetBool(content, "collectDailyGift")) return CollectDailyGift();
    InitButtons(MiscExt::GetBool(content, "lockCreateButton"));
}

void NewLobbyWidget::RegisterServerCommands() {
    Node::RegisterServerCommands();
    const auto onReward = [](const engine::GameServerObject& params) {
        KWLog::L(CommonLogCategories::Core)("OnRewardAction => {0}", params.Dump());
        if (ServerObjectUtils::GetString(params, "d", "") == DailyGiftAction)
            GameRequests::RequestHaveRewardAction(DailyGiftAction, 0);
    };
    SubscribeToServerExtension("lobby.onRewardAction", {*this, onReward});
}

// Buttons

void NewLobbyWidget::InitButtons(bool lockCreateButton) {
    GameRequests::RequestDailyBonus();
    ManageCreateGameButton(lockCreateButton);
    FollowPlayer();
    for (const char* button : {"ButtonPlayNow", "ButtonPlayNowClassicGame"})
        OnChildTouched(button, [] {
            if (auto* scene = CurrentScene::Get()) scene->OnPlayNowRequest();
        });
    OnChildTouched("ButtonPlayNowFastGame", [] { ICampaigns::Current().KnockDecisionPoint("LOBBY_PLAY"); });
    OnChildTouched("ButtonBuyCoins", [] { IStore::Current().OpenWithCurrency(CurrencyType::Coins); });
    OnChildTouched("ButtonMatchList", [] { OpenUnique("PopupMatchListing"); });
    OnChildTouched("ButtonFriendList", [] { IFriends::Current().ShowList(); });
    MiscExt::SetActive(GetChildButton("ButtonFriendList"), IFriends::Current().HasList());
    OnChildTouched("ButtonMiniGame2", [this] { OnButtonMiniGame2Touched(); });
    MiscExt::SetActive(GetChildButton("ButtonMiniGame2"), IQuiz::HasCurrent() && Doors::Current().IsThere("quiz"));
    Doors::Current().OnChanged.AddListener<&NewLobbyWidget::ShowQuizPrice>(this);
    ShowQuizPrice();
    ManageDailyOfferButton();
}

void NewLobbyWidget::ManageCreateGameButton(bool lockCreateButton) {
    Button* const button = GetChildButton("ButtonCreateGame");
    isCreateLocked_ = lockCreateButton;
    if (!button) return;
    button->Enable(!lockCreateButton);
    MiscExt::SetActive(GetChildSceneObject("LockedLayer", *button), lockCreateButton);
    MiscExt::SetActive(GetChildSceneObject("UnlockedLayer", *button), !lockCreateButton);
    const auto& levels = ILobbyClient::Current().LevelRanges;
    if (auto* label = GetChildLabel("LockLabel", *button); label && lockCreateButton && levels.size() > 1)
        label->SetText(MiscExt::Fmt(ILocales::Current().Get("PopupUserProfile.Level"), levels[1]));
    OnChildTouched("ButtonCreateGame", [] {
        if (auto* lobby = dynamic_cast<LobbyScene*>(CurrentScene::Get())) lobby->OpenPopupCreateGame();
    });
}

/// Presents and missions bring new levels to the lobby, too.
void NewLobbyWidget::OnPlayerChanged(const UserVariables& player, bool) {
    const auto& levels = ILobbyClient::Current().LevelRanges;
    if (isCreateLocked_ && levels.size() > 1 && player.Level() >= levels[1]) ManageCreateGameButton(false);
}

void NewLobbyWidget::ManageDailyOfferButton() {
    OnChildTouched("ButtonDailyOffer", [this] { StartRoutine(OpenDailyOffer(CurrencyType::Coins)); });
}

void NewLobbyWidget::ShowQuizPrice() {
    auto* const label = GetChildLabel("LabelQuizzTime");
    if (!label) return;
    const auto cost = IQuiz::HasCurrent() ? IQuiz::Current().NextCost() : std::nullopt;
    label->Object().SetActive(cost && cost->second > 0);
    if (!cost) return;
    label->SetText(MiscExt::ToStringLocale(cost->second));
    ShowSprite(GetChildSprite("QuizCurrency"), cost->first == CurrencyType::Credits ? "credits" : "coin");
}

void NewLobbyWidget::OnButtonMiniGame2Touched() {
    const auto* const time = GetChildSceneObject("LabelQuizzTime");
    const auto cost = time && time->IsActiveInHierarchy() ? IQuiz::Current().NextCost() : std::nullopt;
    const UserVariables& player = GameClient::Get()->Player().UserVariables;
    if (cost && !player.HasEnoughCurrency(cost->first, cost->second))
        return IStore::Current().OpenWithCurrency(cost->first);
    OpenUnique("PopupQuizz");
}

// The presents

void NewLobbyWidget::ShowPresent(const Present& present, bool isReady) {
    const std::string name = present.name;
    Button* const button = GetChildButton("Button" + name);
    if (!button) return;
    button->Enable(isReady);
    MiscExt::SetActive(GetChildSceneObject(name + "CollectedLabel"), !isReady);
    MiscExt::SetActive(GetChildSceneObject(name + "ImageDisabled"), !isReady);
    if (auto* label = GetChildLabel(present.timeLabel); label && isReady) label->SetText("");
    MiscExt::SetActive(GetChildSceneObject(name + "Image"), isReady);
}

void NewLobbyWidget::CountDown(Present& present, std::int64_t until, engine::Delegate<void()> onOver) {
    present.countdown.Stop();
    present.countdown = StartRoutine(RunCountdown(present.timeLabel, until, std::move(onOver)));
}

engine::Routine NewLobbyWidget::RunCountdown(const char* name, std::int64_t until, engine::Delegate<void()> onOver) {
    for (;;) {
        const std::int64_t seconds = (until - TimeUtils::CurrentAdjustedServerTimeMillis()) / 1000;
        if (auto* label = GetChildLabel(name)) label->SetText(TimeUtils::InHours(std::max<std::int64_t>(seconds, 0)));
        if (seconds < 1) break;
        co_await engine::Delay(1);
    }
    co_await engine::Delay(1);  // the server has to know it, too
    onOver();
}

void NewLobbyWidget::ShowDailyBonus() {
    const std::int64_t next = DailyBonusService::Current().State().NextCollect;
    const bool isReady = next < TimeUtils::CurrentAdjustedServerTimeMillis();
    bonus_.countdown.Stop();
    ShowPresent(bonus_, isReady);
    if (isReady)
        OnChildTouched("ButtonDailyBonus", [] { OpenUnique("PopupDailyBonus"); });
    else
        CountDown(bonus_, next, {});
}

void NewLobbyWidget::CheckForDailyGift() {
    giftCheck_.Stop();
    giftCheck_ = StartRoutine(CheckRepeatedly());
}

engine::Routine NewLobbyWidget::CheckRepeatedly() {
    while (GetChildButton("ButtonDailyGift")) {
        AskForDailyGift();
        co_await engine::Delay(CHECK_DAILY_GIFT_PERIOD);
    }
}

engine::Task<> NewLobbyWidget::AskForDailyGift() {
    REST::Minigames::ExtrabonusResponseWrapper state;
    try {
        state = co_await REST::Minigames::Api::GetExtrabonus();
    } catch (const std::exception&) {
        // Not to be had now. The next check is on its way, and the time that is known goes on.
        ShowPresent(gift_, false);
        co_return;
    }
    gift_.countdown.Stop();
    ShowPresent(gift_, state.CanCollect);
    if (!state.CanCollect && state.NextCollect > TimeUtils::CurrentAdjustedServerTimeMillis())
        CountDown(gift_, state.NextCollect, {*this, [this] { CheckForDailyGift(); }});
}

void NewLobbyWidget::CollectDailyGift() {
    if (IPopups::Current().IsOpen("PopupDailyBonusRoulette")) return;
    ShowPresent(gift_, false);
    OpenUnique("PopupDailyBonusRoulette", {}, {*this, [this] { CheckForDailyGift(); }});
}

}  // namespace KestrowLib
