#include "client/features/rooms/match_listing.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/legacy_ui/widgets/spinner.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/currency_helper.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr char OpenGames[] = "game";
constexpr std::size_t MostMatches = 20;
constexpr float RefreshTime = 5, IdleTime = 30;  ///< seconds
/// The errors that mean that a room is no longer what was listed.
constexpr int FirstRoomError = 5, LastRoomError = 8;

const Settings::DefaultGameServerSettings& ListingSettings() { return Settings::DefaultGameServerSettings::Current(); }
float ListingTime() { return engine::Application::Current().Clock().Time(); }

}  // namespace

// A match

MatchListing::MatchListing(engine::GameServerRoomPtr room) : Room(std::move(room)) {
    if (const auto* info = Room->variables.Find<engine::GameServerObject>("r")) R.Refresh(*info);
}

bool MatchListing::PlayerCanPlayVip() const {
    const GameClient& client = *GameClient::Get();
    return client.Player().UserVariables.Level() >= client.GetMinLevelForVipMatch();
}

bool MatchListing::IsValidListing() const {
    return Room->variables.ContainsKey("r") && !R.Private && !Room->hasPassword && (!IsVip() || PlayerCanPlayVip()) &&
           R.BetCoins > ListingSettings().MinimumBetAmountMatchListing;
}

int MatchListing::StakeClass() const {
    constexpr std::int32_t UsualStakes[] = {13000, 30000, 80000, 150000};
    const auto& told = ListingSettings().BetSpriteSegments;
    const auto countReached = [this](const auto& stakes) {
        return 1 + int(std::ranges::count_if(stakes, [this](auto stake) { return R.BetCoins >= stake; }));
    };
    return told.size() == std::size(UsualStakes) ? countReached(told) : countReached(UsualStakes);
}

void MatchListing::JoinRoom() const {
    namespace Wallet = TandrelRudivirod::Presentation::Helpers::CurrencyHelper;
    if (Wallet::CheckForCoins(R.BetCoins, false)) {
        GameClient::Get()->Rooms().RequestRoomJoin(RoomName());
        return;
    }
    IPopups::Current().Close("PopupMatchListing");  // the offer, or the store, comes in its place
    Wallet::CheckForCoins(R.BetCoins, true);
}

std::string MatchListing::RoomName() const { return Room->name.starts_with('$') ? Room->name.substr(1) : Room->name; }

MatchListingProvider::Items ListMatches(const std::vector<engine::GameServerRoomPtr>& rooms) {
    MatchListingProvider::Items matches;
    for (const auto& room : rooms)
        if (auto match = std::make_shared<MatchListing>(room); match->IsValidListing()) matches.push_back(match);
    std::ranges::stable_sort(matches, std::greater(), [](const auto& match) { return match->R.BetCoins; });
    if (matches.size() > MostMatches) matches.resize(MostMatches);
    for (std::size_t i = 0; i < matches.size(); ++i) matches[i]->IsPairListing = i % 2 == 0;
    return matches;
}

// Its row

void WidgetMatchListingRow::Describe(engine::ClassBuilder<WidgetMatchListingRow>& type) {
    type.Base<ScrollListElementBase>()
        .With(UI::UIWidgetAttribute{"Rooms"})
        .Field("bgColors", &WidgetMatchListingRow::bgColors_);
}

void WidgetMatchListingRow::UpdateElements() {
    ScrollListElement::UpdateElements();
    const MatchListing* const match = Data();
    if (!match) return;
    struct Kind {
        bool isMeant;
        const char *sprite, *title;
    };
    const Kind kinds[] = {{match->IsVip(), "queen", "MiniGameInfo.Special.vip"},
                          {match->R.Special.has_value(), "special", "MiniGameInfo.Special"},
                          {match->R.Fast, "turbo", "MiniGameInfo.typeTurbo"},
                          {true, "classic", "MinigameInfo.typeNormal"}};
    const Kind& kind = *std::ranges::find_if(kinds, &Kind::isMeant);
    const ILocales& texts = ILocales::Current();
    const std::pair<const char*, std::string> labels[] = {
        {"LabelPotAmount", MiscExt::ToStringLocale(match->R.BetCoins)},
        {"LabelNumPlayers", std::to_string(match->NumPlayers())},
        {"LabelTitlePlayers", texts.Get(match->R.Pairs ? "MiniGameInfo.typePairs" : "PopupCreateGame.players")},
        {"LabelTitleMatchType", texts.Get(kind.title)}};
    for (const auto& [name, text] : labels) SetChildText(name, text);
    const std::pair<const char*, std::string> sprites[] = {
        {"SpritePotAmount", "coins-bet-" + std::to_string(match->StakeClass())}, {"SpriteMatchType", kind.sprite}};
    for (const auto& [name, sprite] : sprites)
        if (auto* picture = GetChildSprite(name))
            picture->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(sprite));
    MiscExt::SetActive(GetChildSceneObject("SpritePairsPlayers"), match->R.Pairs);
    if (auto* background = Get<engine::SpriteRenderer>(); background && bgColors_.size() == 2)
        background->SetColor(bgColors_[match->IsPairListing ? 0 : 1]);
    OnChildTouched("ButtonJoin", [this] {
        if (const MatchListing* const shown = Data()) shown->JoinRoom();
    });
}

// The list

void WidgetMatchListingContent::Describe(engine::ClassBuilder<WidgetMatchListingContent>& type) {
    type.Base<Node>()
        .Field("loadingSpinner", &WidgetMatchListingContent::loadingSpinner_)
        .Field("layoutAfk", &WidgetMatchListingContent::layoutAfk_)
        .Field("layoutNoGames", &WidgetMatchListingContent::layoutNoGames_);
}

void WidgetMatchListingContent::OnAwake() {
    Node::OnAwake();
    list_ = Get<WidgetMatchListingList>();
    MiscExt::SetActive(layoutAfk_, false);
    MiscExt::SetActive(layoutNoGames_, false);
}

void WidgetMatchListingContent::OnStart() {
    Node::OnStart();
    if (auto* refresh = layoutAfk_ ? GetChildButton("ButtonRefresh", layoutAfk_) : nullptr)
        refresh->OnTouched += Button::Callback(*this, [this](Button&) { Subscribe(true); });
}

void WidgetMatchListingContent::RegisterServerCommands() {
    Node::RegisterServerCommands();
    using Handler = ServerCommandHandler;
    SubscribeToServerEvent("roomGroupSubscribe", Handler::Of<&WidgetMatchListingContent::OnGroupSubscribed>(this));
    SubscribeToServerEvent("error", Handler::Of<&WidgetMatchListingContent::OnError>(this));
}

void WidgetMatchListingContent::Init(const std::string& groupName) {
    groupName_ = groupName;
    UpdateHandlers::RegisterUpdateCallback(*this);
    Subscribe(true);
}

void WidgetMatchListingContent::Subscribe(bool subscribes) {
    isAfk_ = !subscribes;
    isSubscribed_ = subscribes;
    lastInteraction_ = ListingTime();
    nextRefresh_ = lastInteraction_ + RefreshTime;
    GameClient& client = *GameClient::Get();
    subscribes ? client.RequestSubscribeGroup(groupName_) : client.RequestUnsubscribeGroup(groupName_);
    ShowNotices();
}

void WidgetMatchListingContent::OnGroupSubscribed(const ServerCommand& command) {
    const auto& parameters = command.ClientEvent()->parameters;
    if (!groupName_.empty() && ServerObjectUtils::GetString(parameters, "groupId", "") == groupName_)
        RetrieveValidMatchingsOrdered();
}

/// The player wanted into a room that has filled up, or is gone.
void WidgetMatchListingContent::OnError(const ServerCommand& command) {
    const int id = ServerObjectUtils::GetInt(command.Params(), "idMessage", -1);
    if (id >= FirstRoomError && id <= LastRoomError) RetrieveValidMatchingsOrdered();
}

void WidgetMatchListingContent::RetrieveValidMatchingsOrdered() {
    if (isAfk_ || groupName_.empty()) return;
    nextRefresh_ = ListingTime() + RefreshTime;  // also where nothing is open: somebody may make a game
    // Who had to log in again follows nothing any more, and some servers have no group without a room.
    if (!IGameServerClient::Current().IsInRoomsGroup(groupName_)) GameClient::Get()->RequestSubscribeGroup(groupName_);
    matches_->Clear();
    matches_->AddRange(ListMatches(IGameServerClient::Current().GetSubscribedGroupRoomListByGroupName(groupName_)));
    MiscExt::SetActive(loadingSpinner_, false);
    if (list_) {
        list_->SetData(matches_);
        matches_->NotifyChanged();
    }
    ShowNotices();
}

void WidgetMatchListingContent::ShowNotices() {
    const bool isLoading = loadingSpinner_ && loadingSpinner_->Object().IsActive();
    const bool isEmpty = !isAfk_ && !isLoading && matches_->Count() == 0;
    // Something to look at has come: the player gets the time for it.
    if (!isEmpty && layoutNoGames_ && layoutNoGames_->IsActive()) lastInteraction_ = ListingTime();
    MiscExt::SetActive(layoutAfk_, isAfk_);
    MiscExt::SetActive(layoutNoGames_, isEmpty);
    if (list_) list_->HasInput = !isAfk_ && !isEmpty;
}

void WidgetMatchListingContent::OnUpdate() {
    Node::OnUpdate();
    if (isAfk_) return;
    const float now = ListingTime();
    if (!engine::Application::Current().Get<engine::Input>().Pointers().empty()) lastInteraction_ = now;
    if (now - lastInteraction_ > IdleTime)
        Subscribe(false);
    else if (now >= nextRefresh_)
        RetrieveValidMatchingsOrdered();
}

void WidgetMatchListingContent::OnDie() {
    Node::OnDie();
    auto* const client = GameClient::Get();
    if (std::exchange(isSubscribed_, false) && client) client->RequestUnsubscribeGroup(groupName_);
}

// The popup

void PopupMatchListing::Describe(engine::ClassBuilder<PopupMatchListing>& type) { type.Base<Popup>(); }

void PopupMatchListing::OnAwake() {
    Popup::OnAwake();
    OnChildTouched("ButtonClose", [this] { Close(); });
    const auto* const older = dynamic_cast<const LobbyScene*>(CurrentScene::Get());
    MiscExt::SetActive(GetChildButton("ButtonNewGame"), !older || older->CanCreateGame());
    OnChildTouched("ButtonNewGame", [this] {
        Close();
        if (auto* const lobby = dynamic_cast<LobbyScene*>(CurrentScene::Get())) return lobby->OpenPopupCreateGame();
        IPopups::Current().Open({.popup = "PopupCreateGame", .unique = true});
    });
}

void PopupMatchListing::IntroTweenFinished() {
    Popup::IntroTweenFinished();
    if (auto* content = GetChildWidget<WidgetMatchListingContent>("WidgetMatchListingContent"))
        content->Init(OpenGames);
}

void WidgetMatchListingList::Describe(engine::ClassBuilder<WidgetMatchListingList>& type) {
    type.Base<ScrollListBase>();
}

}  // namespace KestrowLib
