#include "client/features/campaigns/older/campaign_generic_widget.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/campaigns/older/lottery_tickets.h"
#include "client/features/community/invitations/invite_all_friends.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr int LastTicket = 99999;
constexpr int LotteryIsOpen = 100001;  ///< as the game server says it
constexpr std::pair UsualPrice{CurrencyType::Coins, std::int64_t(20000)};

/// Prices are tried out on groups of players.
std::pair<CurrencyType, std::int64_t> PriceOfTicket() {
    const auto* const prices =
        Settings::DefaultGameServerSettings::GetDeleteCurrencyByName(CampaignGenericWidget::CHRISTMAS_DEL_CURENCY);
    const auto* const player = IGameClient::Current().PlayerVariables();
    if (!prices || prices->Configurations.empty() || !player) return UsualPrice;
    const int group = player->GetTestANIndex(std::int32_t(prices->Configurations.size()));
    const auto& price = prices->Configurations[std::size_t(std::max(group, 0))];
    return {CurrencyType(price.Currency), price.Amount};
}

void OpenPage(const std::string& url) {
    if (!url.empty()) Utils::OpenInWebView(url);
}

}  // namespace

void CampaignGenericWidget::Describe(engine::ClassBuilder<CampaignGenericWidget>& type) { type.Base<Node>(); }

bool CampaignGenericWidget::CheckExtraInfo(std::string_view key) const {
    return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(extraInfo_, key);
}

void CampaignGenericWidget::Init(PopupCampaign& popup, const std::string& title, const std::string& message,
                                 const std::string& image) {
    popup_ = &popup;
    action_ = popup.A();
    image_ = image;
    extraInfo_ = engine::Culture::Invariant().ToLower(popup.Campaign().GetString("extraInfo"));
    MiscExt::SetActive(GetChildSceneObject("ChangeNicknameLayout"), false);
    for (const auto& [name, text] : {std::pair("LabelTitle", title), std::pair("LabelDescription", message)}) {
        SetChildText(name, text);
        MiscExt::SetActive(GetChildLabel(name), !text.empty());
    }
    Button* const accept = OnChildTouched("ButtonAccept", [this] { MoveToDestination(); });
    if (accept) accept->ShowPrice(false);
    const bool isVip = CheckExtraInfo(EXTRA_INFO_NICKNAME_VIP);
    if (isVip || CheckExtraInfo(EXTRA_INFO_NICKNAME)) ShowNickname(isVip);
    if (CheckExtraInfo(EXTRA_INFO_CHRISTMAS_LOTTERY)) {
        lotteryPrice_ = PriceOfTicket();
        if (accept) accept->SetPrice(lotteryPrice_);
    }
    const std::string key = MiscExt::Fmt("PopupCampaign.{0}.AcceptButton", extraInfo_);
    const bool hasOwnText = !extraInfo_.empty() && ILocales::Current().HasKey(key);
    if (accept) accept->SetLabel(ILocales::Current().Get(hasOwnText ? key : "Generic.Accept"));
}

void CampaignGenericWidget::ShowNickname(bool isVip) {
    MiscExt::SetActive(GetChildSceneObject("ChangeNicknameLayout"), true);
    MiscExt::SetActive(GetChildSceneObject("GenericLayout"), false);
    SetChildText("LabelUserName", IGameClient::Current().PlayerVariables()->NickName());
    OnChildTouched("ButtonAcceptName", [this] { Close(); });
    OnChildTouched("ButtonMoreInfo", [this] { OpenPage(action_.GetString("url")); });
    OnChildTouched("ButtonChangeName", [this] {
        OpenPopup<PopupChangeNick>(PopupLoaded<PopupChangeNick>::Free([](PopupChangeNick& popup) { popup.Init(-1); }));
        Close();
    });
    if (isVip) return;
    MiscExt::SetActive(GetChildSceneObject("ButtonChangeName"), false);
    for (const std::string name : {"Accept", "MoreInfo"}) {
        const auto* const place = GetChildTransform(name + "ButtonVirtualPos");
        auto* const button = GetChildTransform(name == "Accept" ? "ButtonAcceptName" : "ButtonMoreInfo");
        if (place && button) button->SetLocalPosition(place->LocalPosition());
    }
}

// Getting ready

void CampaignGenericWidget::PostInit() {
    SubscribeToServerExtension("lobby.haveRewardAction",
                               ServerExtensionHandler::Of<&CampaignGenericWidget::OnRewardAction>(this));
    const bool isNickname = CheckExtraInfo(EXTRA_INFO_NICKNAME) || CheckExtraInfo(EXTRA_INFO_NICKNAME_VIP);
    if (CheckExtraInfo(EXTRA_INFO_INVITE_ALL)) {
        GameRequests::RequestHaveRewardAction(INVITE_ALL_REWARD_ACTION, 1);
    } else if (CheckExtraInfo(EXTRA_INFO_CHRISTMAS_LOTTERY)) {
        ShowLottery();
    } else if (extraInfo_.empty() || isNickname || CheckExtraInfo(EXTRA_INFO_USE_WEBVIEW)) {
        FinishWith(true);
    } else {
        KWLog::W(CommonLogCategories::Campaigns)("Campaing might be broken, unkown extraInfo:{0} found.", extraInfo_);
        FinishWith(false);
    }
}

void CampaignGenericWidget::FinishWith(bool canShow) {
    canShow_ = canShow;
    isReady_ = true;
}

void CampaignGenericWidget::OnRewardAction(const engine::GameServerObject& answer) {
    const ServerObject reward(answer);
    const std::string name = reward.GetString("d");
    if (isReady_) return;
    if (name == INVITE_ALL_REWARD_ACTION && CheckExtraInfo(EXTRA_INFO_INVITE_ALL)) {
        if (reward.GetCollection("benefits"))
            OfferInvitations();
        else
            FinishWith(false);
    } else if (name == CHRISTMAS_REWARD_ACTION && CheckExtraInfo(EXTRA_INFO_CHRISTMAS_LOTTERY)) {
        OnChildTouched("ButtonAccept", [this] { AskForTicket(); });
        FinishWith(selector_ && reward.GetInt("required", 0) == LotteryIsOpen);
    }
}

void CampaignGenericWidget::OnReady() { DownloadImage(image_, GetChildSceneObject("SpriteCampaignImage")); }

void CampaignGenericWidget::Close() {
    if (popup_) popup_->Close(true);
}

// Where it leads

void CampaignGenericWidget::MoveToDestination() {
    using enum CampaignDestination;
    const std::string url = action_.GetString("url");
    switch (CampaignDestination(action_.GetByte("d", std::uint8_t(UNKNOWN)))) {
        case ACHIEVEMENT:
            Doors::Current().Open("achievements");
            break;
        case RANK:
            Doors::Current().Open("ranking");
            break;
        case COINS:
            IStore::Current().OpenWithCurrency(CurrencyType::Coins);
            break;
        case CREDITS:
            IStore::Current().OpenWithCurrency(CurrencyType::Credits);
            break;
        case HELP:
            OpenPage(ILocales::Current().Get("game.url_help"));
            break;
        case INVITE:
            Doors::Current().Open("invite");
            break;
        case SHARE:
            FacebookController::Current().ShareStandard();
            break;
        case PLAY:
            ILobbyClient::Current().RequestPlayNow();
            break;
        case URL:
            if (CheckExtraInfo(EXTRA_INFO_USE_WEBVIEW))
                OpenPage(url);
            else if (!url.empty())
                Utils::OpenInBrowser(url);
            break;
        default:
            break;
    }
    Close();
}

engine::Task<> CampaignGenericWidget::OfferInvitations() {
    friends_ = co_await InviteAllFriends::Load();
    const auto onInvited = [](int invitations) {
        GameRequests::RequestLobbyAction(INVITE_ALL_REWARD_ACTION, invitations);
    };
    OnChildTouched("ButtonAccept", [this, onInvited] {
        InviteAllFriends::Run(std::exchange(friends_, {}), {*this, [this] { Close(); }},
                              engine::Delegate<void(int)>::Free(onInvited));
    });
    FinishWith(true);
}

// The lottery

engine::Task<> CampaignGenericWidget::ShowLottery() {
    const Interval<int> tickets{0, LastTicket};
    const engine::Ref<engine::SceneObject> parent = &Object();
    const std::string name = "LotteryNumberSelectorWidget";
    selector_ = co_await UI::Widgets::NumberSelectorWidget::CreateWidget(tickets, parent, name);
    if (selector_) selector_->Transform().SetLocalPosition({0, 120, 0});
    if (auto* const layer = popup_ ? popup_->Get<SortingLayer>() : nullptr) layer->UpdateSortingLayers();
    MiscExt::SetActive(GetChildSceneObject("SpriteCampaignImage"), !selector_);  // it stands there
    LotteryTickets::Current().OnBought.AddListener<&CampaignGenericWidget::Close>(this);
    GameRequests::RequestHaveRewardAction(CHRISTMAS_REWARD_ACTION, CHRISTMAS_REWARD_ACTION_USAGE);
}

/// The button that shows what it costs is the question.
void CampaignGenericWidget::AskForTicket() {
    if (!selector_ || !lotteryPrice_ || isPaying_) return;
    const int ticket = selector_->Value();
    if (!selector_->IsValid()) {
        const std::string text = ILocales::Current().Get("PopupCampaign.ChristmasLottery.Errors.InvalidTicket");
        return ShowErrorMessage(MiscExt::Fmt(text, 0, LastTicket), FeedbackType::Error, false);
    }
    const Button* const accept = GetChildButton("ButtonAccept");
    if (accept && accept->HasPrice()) return void(BuyTicket(ticket));
    const auto& [currency, amount] = *lotteryPrice_;
    const ILocales& texts = ILocales::Current();
    const std::string question = MiscExt::Fmt(
        texts.Get("PopupCampaign.ChristmasLottery.Confirmation.Message"), ticket, MiscExt::ToStringLocale(amount),
        texts.Get("Generic.Currency." + Kestrow::SDK::Extensions::EnumExtensions::ToString(currency), {amount}));
    const auto onResult = [this, ticket](DialogResult result) {
        if (result == DialogResult::Accept) BuyTicket(ticket);
    };
    ShowDialog(texts.Get("PopupCampaign.ChristmasLottery.Confirmation.Title"), question, {*this, onResult},
               {.locale = false});
}

/// Whoever has bought one leaves, see LotteryTickets::OnBought.
engine::Task<> CampaignGenericWidget::BuyTicket(int ticket) {
    const LotteryTickets::Price price = *lotteryPrice_;
    isPaying_ = true;
    LoadingCover cover;
    const std::optional<bool> isBought = co_await LotteryTickets::Current().Buy(ticket, price);
    cover.Hide();
    isPaying_ = false;
    if (isBought == true) co_return;
    const auto* const player = IGameClient::Current().PlayerVariables();
    const bool isTooExpensive = player && !player->HasEnoughCurrency(price.first, price.second);
    if (isBought && isTooExpensive) co_return OpenStoreOf(price.first);
    IToasts::Current().SayWhatBecameOfIt(isBought);
}

void CampaignGenericWidget::OpenStoreOf(CurrencyType currency) {
    if (currency == CurrencyType::Coins || currency == CurrencyType::Credits)
        IStore::Current().OpenWithCurrency(currency);
    else
        GameRequests::RequestCurrencyPacks(currency);
}

}  // namespace KestrowLib
