#include "client/rooms/popup_create_game.h"

#include <algorithm>
#include <cmath>

#include "client/connection/connection_helpers.h"
#include "client/core/extensions/misc_ext.h"
#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/core/neighbours/i_store.h"
#include "client/game_client/game_client.h"
#include "client/legacy_ui/texts/discrete_slider.h"
#include "client/legacy_ui/widgets/check_box.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/http/http_client.h"
#include "client/net/users/user_variables.h"
#include "client/rooms/stake_ladder.h"
#include "client/settings/prefs.h"
#include "client/settings/project_settings.h"
#include "client/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/util/engine/share_controller.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr char NumPlayersKey[] = "creategame.players";
constexpr char BuyingTag[] = "PopupCreateGame";
constexpr int DefaultSliderPercent = 30;  ///< of the player's coins
constexpr int LinkTimeout = 30;           ///< seconds
constexpr int PlayerCounts[] = {2, 3, 4};

std::int64_t CoinsOfPlayer() {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    return player ? player->Coins : 0;
}

const Settings::GameOptions& OptionsOfGame() { return Settings::DefaultGameServerSettings::Current().Options; }

ServerObject AnswerTo(const AsyncExtensionRequestResult& result) {
    return result.Success() ? ServerObject(result.Result->Params()) : ServerObject();
}

std::string PlayersBox(int players) { return "CheckBoxPlayers" + std::to_string(players); }

}  // namespace

// A friend

void CreateGameFriendWidget::Init(const std::string& nickname, bool isChallenged) {
    nickname_ = nickname;
    SetChildText("LabelNickname", nickname);
    auto* const box = GetChildCheckBox("CheckBoxJoin");
    if (!box) return;
    box->SetChecked(isChallenged, false);
    box->HasInput = !isChallenged;
}

bool CreateGameFriendWidget::IsInvited() const {
    const auto* const box = GetChildCheckBox("CheckBoxJoin");
    return box && box->IsChecked();
}

// Setting up

void PopupCreateGame::Describe(engine::ClassBuilder<PopupCreateGame>& type) {
    type.Base<Popup>().Field("friendTemplate", &PopupCreateGame::friendTemplate_);
}

void PopupCreateGame::ShowData(const engine::Table& data) {
    Init({.rounds = MiscExt::GetBool(data, "rounds"),
          .pairs = MiscExt::GetBool(data, "pairs", true),
          .fast = MiscExt::GetBool(data, "fast"),
          .isPrivate = MiscExt::GetBool(data, "private", true),
          .leastStake = ILobbyClient::Current().MinCoinsGame(),
          .challengedFriend = MiscExt::GetLong(data, "friendId", -1),
          .nickname = MiscExt::GetString(data, "nickname")});
}

void PopupCreateGame::Init(const Offer& offer) {
    offer_ = offer;
    modes_ = RoomModes::All();
    currentGameModeIndex_ = RoomModes::IndexOf(modes_, RoomModes::CurrentId());
    const bool isChallenge = offer.challengedFriend >= 0;
    const ILocales& texts = ILocales::Current();
    SetChildText("LabelTitle", texts.Get(isChallenge ? "PopupCreateGame.challenge" : "PopupCreateGame.title"));
    SetChildText("LabelCreate", texts.Get(isChallenge ? "PopupCreateGame.challenge" : "PopupCreateGame.create"));
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ButtonCreate", [this] { CreateGame(); });
    OnChildTouched("ButtonInviteFriendsNative", [this] { ShareLink(); });
    OnChildTouched("ButtonGameModePrev", [this] { TurnMode(-1); });
    OnChildTouched("ButtonGameModeNext", [this] { TurnMode(1); });
    for (const int players : PlayerCounts)
        OnChildTouched(PlayersBox(players).c_str(), [this, players] { SelectPlayers(players); });
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (auto* box = BoxOf(i)) box->OnTouched = Button::Callback(*this, [this, i](Button&) { OnOptionTouched(i); });
    for (const char* arrow : {"ButtonGameModePrev", "ButtonGameModeNext", "LabelMode"})
        MiscExt::SetActive(GetChildSceneObject(arrow), modes_.size() > 1);
    DrawBet();
    ShowOptions();
    ApplyGameMode();
    RefreshSocialUI();
    LoadOptions();
    OnIntroFinished += Callback(*this, [this](Popup&) { CheckMinimumBetForRoundsGame(); });
}

// The options

CheckBox* PopupCreateGame::BoxOf(std::size_t option) const {
    engine::SceneObject* const panel = GetChildSceneObject(options_[option].panel);
    return panel ? GetChildCheckBox("CheckBox", *panel) : nullptr;
}

bool PopupCreateGame::IsChosen(std::size_t option) const {
    const auto* const box = BoxOf(option);
    return options_[option].isOffered && box && box->IsChecked();
}

void PopupCreateGame::Choose(std::size_t option, bool isChosen) {
    if (auto* box = BoxOf(option)) box->SetChecked(isChosen && options_[option].isOffered, false);
}

/// Those that can be had stand side by side.
void PopupCreateGame::ShowOptions() {
    int place = 0;
    for (const Option& option : options_) {
        engine::SceneObject* const panel = GetChildSceneObject(option.panel);
        if (!panel) continue;
        panel->SetActive(option.isOffered);
        const auto* position = GetChildTransform("GameConfigVirtualPosition" + std::to_string(place));
        if (!option.isOffered || !position) continue;
        panel->Transform().SetLocalPosition(position->LocalPosition());
        for (const char* part : {"LabelPrice", "SpriteCurrency"})
            MiscExt::SetActive(GetChildSceneObject(part, *panel), !option.isOwned);
        ++place;
    }
}

engine::Task<> PopupCreateGame::LoadOptions() {
    const bool isWanted[] = {offer_.isPrivate, offer_.pairs, offer_.rounds, offer_.fast};
    for (std::size_t i = 0; i < options_.size(); ++i) {
        if (!isWanted[i]) continue;
        Option& option = options_[i];
        const std::string equipment = option.equipment;
        option.isOwned = equipment.empty() || ILobbyClient::Current().IsOptionFree(equipment);
        if (option.isOwned)
            option.isOffered = true;
        else
            option.isOffered = co_await FindItem(i);
        ShowOptions();
    }
    LoadPrefsConfig();
    ApplyGameMode();
}

/// What the option costs, and whether the player has it already. Without an item it can't be had.
engine::Task<bool> PopupCreateGame::FindItem(std::size_t index) {
    auto& server = IOC::ActiveContainer::Resolve<IGameServerClient>().Service();
    const std::string equipment = options_[index].equipment;
    const engine::GameServerObject query{{"et", equipment}, {"zone", ""}};
    const auto result = co_await server.Ask("store.itemsByEquipmentType", query);
    const ServerArray items = AnswerTo(result).GetCollection("items");
    if (items.Size() == 0) co_return false;
    const ServerObject item = items.GetObject(0);
    options_[index].itemId = item.GetInt("id", 0);
    engine::SceneObject* const panel = GetChildSceneObject(options_[index].panel);
    if (panel) {
        const bool inCredits = OptionsOfGame().CreateGameItemsPreferCredits;
        const std::int32_t price = item.GetInt(inCredits ? "costCredits" : "costCoins", 0);
        if (auto* label = GetChildLabel("LabelPrice", *panel)) label->SetText(MiscExt::ToStringLocale(price));
        const auto picture =
            engine::Application::Current().Assets().Load<const engine::Sprite>(inCredits ? "credits" : "coin");
        if (auto* sprite = GetChildSprite("SpriteCurrency", *panel); sprite && picture) sprite->SetSprite(picture);
    }
    options_[index].isOwned = co_await IsInInventory(equipment);
    co_return true;
}

engine::Task<bool> PopupCreateGame::IsInInventory(std::string equipment) {
    auto& server = IOC::ActiveContainer::Resolve<IGameServerClient>().Service();
    const engine::GameServerObject query{{"s", std::int32_t(1)}, {"t", false}, {"et", equipment}};
    const auto result = co_await server.Ask("store.inventory", query);
    const ServerArray inventory = AnswerTo(result).GetCollection("inventory");
    for (std::size_t i = 0; i < inventory.Size(); ++i) {
        const auto kinds = inventory.GetObject(i).GetObject("item").GetStringArray("equipmentTypes");
        if (!kinds.empty() && kinds.front() == equipment) co_return true;
    }
    co_return false;
}

engine::Task<bool> PopupCreateGame::Buy(std::size_t index) {
    auto& server = IOC::ActiveContainer::Resolve<IGameServerClient>().Service();
    const std::int32_t item = options_[index].itemId;
    const CurrencyType currency =
        OptionsOfGame().CreateGameItemsPreferCredits ? CurrencyType::Credits : CurrencyType::Coins;
    const engine::GameServerObject order{{"id", item}, {"type", CurrencyTypeConv::ToInt(currency)}};
    const auto result = co_await server.Ask("store.buy", order);
    options_[index].isOwned = AnswerTo(result).GetInt("id", -1) == item;
    ShowOptions();
    co_return options_[index].isOwned;
}

// Mode and players

void PopupCreateGame::TurnMode(int step) {
    currentGameModeIndex_ = RoomModes::Step(modes_, currentGameModeIndex_, step);
    ApplyGameMode();
}

bool PopupCreateGame::IsAllowed(int players) const {
    if (players == 3 && Mode().ThreePlayersOnlyInPrivate && !options_[PrivateGame].isOffered) return false;
    return std::ranges::find(Mode().AllowedNumPlayers, players) != Mode().AllowedNumPlayers.end();
}

void PopupCreateGame::ApplyGameMode() {
    int first = 0;
    const int chosen = GetNumPlayers();
    for (const int players : PlayerCounts) {
        const bool isAllowed = IsAllowed(players);
        MiscExt::SetActive(GetChildSceneObject(PlayersBox(players)), isAllowed);
        if (isAllowed && first == 0) first = players;
    }
    if (!Mode().Name.empty()) SetChildText("LabelMode", ILocales::Current().Get(Mode().LocaleKey));
    SelectPlayers(IsAllowed(chosen) ? chosen : first);
}

int PopupCreateGame::GetNumPlayers() const {
    for (const int players : PlayerCounts) {
        const auto* const box = GetChildCheckBox(PlayersBox(players));
        if (box && box->IsActive() && box->IsChecked()) return players;
    }
    return 2;
}

void PopupCreateGame::SelectPlayers(int chosen) {
    for (const int players : PlayerCounts)
        if (auto* box = GetChildCheckBox(PlayersBox(players))) box->SetChecked(players == chosen, false);
    ResolveConflicts();
}

/// Pairs are four players, and three play among friends in some modes.
void PopupCreateGame::ResolveConflicts() {
    const int players = GetNumPlayers();
    if (players != 4)
        Choose(PairsGame, false);
    else if (Mode().ForcePairs)
        Choose(PairsGame, true);
    if (players == 3 && Mode().ThreePlayersOnlyInPrivate) Choose(PrivateGame, true);
}

void PopupCreateGame::OnOptionTouched(std::size_t option) {
    if (option == RoundsGame) return CheckMinimumBetForRoundsGame();
    if (option == PairsGame && IsChosen(PairsGame) && IsAllowed(4)) return SelectPlayers(4);
    ResolveConflicts();
}

// The stake

void PopupCreateGame::DrawBet() {
    const std::int64_t coins = CoinsOfPlayer();
    stakes_ = StakeLadder::Build(offer_.leastStake, coins);
    stake_ = StakeLadder::FirstChoice(stakes_, offer_.leastStake, coins, DefaultSliderPercent);
    slider_ = GetChildWidget<DiscreteSlider>("Slider");
    if (slider_) {
        // Its places, not the stakes themselves: large ones are no exact floats.
        std::vector<float> places;
        for (std::size_t i = 0; i < stakes_.size(); ++i) places.push_back(float(i));
        slider_->SetValues(std::move(places));
        slider_->SetValue(float(stake_));
        slider_->OnValueChanged = DiscreteSlider::Callback::Of<&PopupCreateGame::OnStakeChanged>(this);
    }
    ShowStake();
}

void PopupCreateGame::OnStakeChanged(float, float, float position) {
    const auto place = std::size_t(std::clamp<long>(std::lround(position), 0, long(stakes_.size()) - 1));
    stake_ = stakes_[place] <= CoinsOfPlayer() ? place : 0;
    if (stake_ != place && slider_) slider_->SetValue(float(stake_));
    ShowStake();
    CheckMinimumBetForRoundsGame();
}

void PopupCreateGame::ShowStake() { SetChildText("LabelBetPrice", MiscExt::ToStringLocale(Stake())); }

/// Matches of several rounds have a least stake of their own.
void PopupCreateGame::CheckMinimumBetForRoundsGame() {
    const std::int64_t least = OptionsOfGame().RoundsGameMinimumBet;
    if (least <= 0 || !IsChosen(RoundsGame) || Stake() >= least) return;
    if (CoinsOfPlayer() < least) {
        Choose(RoundsGame, false);
        const ILocales& texts = ILocales::Current();
        const auto buyCoins = [](DialogResult result) {
            if (result == DialogResult::Accept) IStore::Current().OpenWithCurrency(CurrencyType::Coins);
        };
        return ShowDialog(texts.Get("PopupGeneric.RoundsGameNotEnoughCoinsTitle"),
                          texts.Get("PopupGeneric.RoundsGameNotEnoughCoinsDesc", {least}), OnResult::Free(buyCoins),
                          {.hasCancel = false, .locale = false});
    }
    auto place = std::ranges::lower_bound(stakes_, least);
    if (place == stakes_.end() || *place > CoinsOfPlayer()) place = stakes_.insert(place, least);
    const auto index = std::size_t(place - stakes_.begin());
    if (slider_ && slider_->Values().size() != stakes_.size()) {
        std::vector<float> places = slider_->Values();
        places.push_back(float(places.size()));
        slider_->SetValues(std::move(places));
    }
    stake_ = index;
    if (slider_) slider_->SetValue(float(index));
    ShowStake();
}

// Friends

void PopupCreateGame::RefreshSocialUI() {
    for (const auto& row : std::exchange(listFriends_, {}))
        if (row) row->Object().Destroy();
    engine::SceneObject* const slots = GetChildSceneObject("VirtualListFriends");
    const std::vector<FriendExtract> friends = IFriends::Current().List();
    const bool isChallenge = offer_.challengedFriend >= 0;
    MiscExt::SetActive(GetChildSceneObject("PanelRight"), isChallenge || !friends.empty());
    MiscExt::SetActive(GetChildSceneObject("LabelNoFriends"), !isChallenge && friends.empty());
    const auto online = std::ranges::count_if(friends, &FriendExtract::IsOnline);
    SetChildText("LabelDisconnectedFriends",
                 ILocales::Current().Get("PopupCreateGame.online", {int(friends.size()) - int(online)}));
    if (!slots || !friendTemplate_) return;

    std::vector<std::string> names;
    if (isChallenge) names.push_back(offer_.nickname);
    for (const FriendExtract& each : friends)
        if (!isChallenge && each.IsOnline) names.push_back(each.Nickname);
    const auto places = slots->Children();
    for (std::size_t i = 0; i < std::min(names.size(), places.size()); ++i) {
        auto* const row = InstantiateObject(*friendTemplate_, &*places[i]).Get<CreateGameFriendWidget>();
        if (!row) continue;
        row->Init(names[i], isChallenge);
        listFriends_.emplace_back(row);
    }
}

void PopupCreateGame::ShareLink() {
    const std::string url = MiscExt::Fmt("{0}/api/user/match/{1}/{2}/link", ProjectSettings::GetGameHost(),
                                         ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel());
    HTTPClient::GetStatic(url, {{"coins", std::to_string(Stake())}, {"players", std::to_string(GetNumPlayers())}},
                          HTTPClient::Completion::Of<&PopupCreateGame::OnLink>(this), LinkTimeout,
                          {{"Authorization", "Bearer " + ConnectionHelpers::GetAuthTokenString()}});
}

void PopupCreateGame::OnLink(const WebResponse& response) {
    const std::string link =
        response.HasError() ? std::string() : ServerObject::FromJson(response.Data()).GetString("url");
    if (link.starts_with("https://") || link.starts_with("http://"))
        KestrowPlugin::ShareController::ShareUrl(link, ILocales::Current().Get("PopupCreateGame.shareTitle"));
    else
        ShowErrorMessage("KWLoginError.error5");
}

// The choices of the last time

void PopupCreateGame::LoadPrefsConfig() {
    if (!Prefs::HasKey(NumPlayersKey) || std::exchange(usingPrefs_, true)) return;
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (*options_[i].storedAs) Choose(i, Prefs::Get(options_[i].storedAs, std::int32_t(0)) == 1);
    const int players = Prefs::Get(NumPlayersKey, std::int32_t(2));
    if (IsAllowed(players)) SelectPlayers(players);
}

void PopupCreateGame::StorePrefsConfig() const {
    Prefs::Set(NumPlayersKey, std::int32_t(GetNumPlayers()));
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (*options_[i].storedAs) Prefs::Set(options_[i].storedAs, std::int32_t(IsChosen(i)));
}

// The room

NewRoom PopupCreateGame::DescribeRoom() const {
    NewRoom room{.numUsers = std::int32_t(GetNumPlayers()),
                 .coins = Stake(),
                 .isPrivate = IsChosen(PrivateGame),
                 .pairs = IsChosen(PairsGame),
                 .fast = IsChosen(FastGame),
                 .rounds = IsChosen(RoundsGame)};
    for (const auto& row : listFriends_)
        if (row && row->IsInvited()) room.invitees.push_back(row->Nickname());
    if (modes_.size() > 1) room.gameMode = Mode().Name;
    return room;
}

/// What has to be bought is bought first, one after the other.
engine::Task<> PopupCreateGame::CreateGame() {
    if (std::exchange(isCreating_, true)) co_return;
    StorePrefsConfig();
    RoomModes::SetCurrentId(Mode().Id);
    if (Prefs::Get(RoomModes::PLAYNOW_KEY, Mode().Id) != Mode().Id) Prefs::DeleteKey(RoomModes::PLAYNOW_KEY);
    for (std::size_t i = 0; i < options_.size(); ++i) {
        if (!IsChosen(i) || options_[i].isOwned) continue;
        ShowLoading({.popupTag = BuyingTag});
        const bool isBought = co_await Buy(i);
        CloseLoading(BuyingTag);
        if (isBought) continue;
        isCreating_ = false;
        co_return ShowErrorMessage("PopupCreateGame.notBought");
    }
    const NewRoom room = DescribeRoom();
    co_await GameClient::Get()->Rooms().RequestNewRoom(room);
    isCreating_ = false;
}

}  // namespace KestrowLib
