#include "client/features/rooms/popup_create_game.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rooms/popup_play_now.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;
namespace Wallet = TandrelRudivirod::Presentation::Helpers::CurrencyHelper;

constexpr char NumPlayersKey[] = "creategame.players";
constexpr double LongestPurchase = 5, LongestSearch = LoadingCover::LongestWait;  ///< seconds
constexpr int PlayerCounts[] = {2, 3, 4};
constexpr int TwoPairs = 4;

const Settings::GameOptions& OptionsOfGame() { return Settings::DefaultGameServerSettings::Current().Options; }

std::string PlayersBox(int players) { return "CheckBoxPlayers" + std::to_string(players); }

}  // namespace

// Setting up

void PopupCreateGame::Describe(engine::ClassBuilder<PopupCreateGame>& type) { type.Base<Popup>(); }

void PopupCreateGame::ShowData(const engine::Table& data) {
    Init({.rounds = MiscExt::GetBool(data, "rounds"),
          .pairs = MiscExt::GetBool(data, "pairs", true),
          .fast = MiscExt::GetBool(data, "fast", true),
          .isPrivate = MiscExt::GetBool(data, "private", true),
          .leastStake = GameClient::Get()->MinCoinsGame(),
          .challenge = {.account = MiscExt::GetLong(data, "friendId", -1),
                        .nickname = MiscExt::GetString(data, "nickname"),
                        .isFriend = MiscExt::GetBool(data, "isFriend")}});
}

void PopupCreateGame::Init(const Offer& offer) {
    offer_ = offer;
    const GameModes& modes = GameClient::Get()->Modes();
    mode_ = modes.GetNeighbour(modes.CurrentGameModeId(), 0);
    const bool isOffered[] = {offer.isPrivate, offer.pairs, offer.rounds, offer.fast};
    for (std::size_t i = 0; i < options_.size(); ++i) {
        Option& option = options_[i];
        option.isOffered = isOffered[i];
        const bool isFree = !*option.equipment || GameClient::Get()->IsOptionFree(option.equipment);
        option.isKnown = option.item.isOwned = isFree;
    }

    const bool isChallenge = bool(offer.challenge);
    const ILocales& texts = ILocales::Current();
    SetChildText("LabelTitle", texts.Get(isChallenge ? "PopupCreateGame.challenge" : "PopupCreateGame.title"));
    SetChildText("LabelCreate", texts.Get(isChallenge ? "PopupCreateGame.challenge" : "PopupCreateGame.create"));
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ButtonCreate", [this] { CreateGame(); });
    OnChildTouched("ButtonInviteFriendsNative", [this] {
        if (friends_) friends_->ShareLink(Stake(), GetNumPlayers());
    });
    OnChildTouched("ButtonGameModePrev", [this] { TurnMode(-1); });
    OnChildTouched("ButtonGameModeNext", [this] { TurnMode(1); });
    for (const char* arrow : {"ButtonGameModePrev", "ButtonGameModeNext"})
        MiscExt::SetActive(GetChildSceneObject(arrow), modes.All().size() > 1);
    for (const int players : PlayerCounts) {
        const auto select = [this, players] {
            hasOwnChoices_ = true;
            SelectPlayers(players);
        };
        OnChildTouched(PlayersBox(players).c_str(), select);
    }
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (auto* box = BoxOf(i)) box->OnTouched = Button::Callback(*this, [this, i](Button&) { OnOptionTouched(i); });
    slider_ = GetChildWidget<StakeSlider>("Slider");
    if (slider_) {
        slider_->Offer(offer.leastStake);
        slider_->OnStakeChanged.AddListener<&PopupCreateGame::OnStakeChanged>(this);
    }
    OnStakeChanged();
    ShowOptions();
    ApplyGameMode();
    LoadPrefsConfig();
    friends_ = GetChildWidget<InvitedFriends>("Friends");
    if (friends_) friends_->Init(offer.challenge);
    LoadOptions();
    OnIntroFinished += Callback(*this, [this](Popup&) { CheckMinimumBetForRoundsGame(); });
}

void PopupCreateGame::RegisterServerCommands() {
    Popup::RegisterServerCommands();
    SubscribeToServerExtension("store.buy", ServerExtensionHandler::Of<&PopupCreateGame::OnBought>(this));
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
        ShowPrice(option, *panel);
        ++place;
    }
    ShowTotal();
}

void PopupCreateGame::ShowPrice(const Option& option, engine::SceneObject& panel) const {
    const bool hasPrice = option.isKnown && !option.item.isOwned;
    for (const char* part : {"LabelPrice", "SpriteCurrency"})
        MiscExt::SetActive(GetChildSceneObject(part, panel), hasPrice);
    if (!hasPrice) return;
    if (auto* label = GetChildLabel("LabelPrice", panel))
        label->SetText(ILocales::Current().Get("PopupCreateGame.once", {option.item.price}));
    const auto picture = engine::Application::Current().Assets().Load<const engine::Sprite>(
        OptionsOfGame().CreateGameItemsPreferCredits ? "credits" : "coin");
    if (auto* sprite = GetChildSprite("SpriteCurrency", panel); sprite && picture) sprite->SetSprite(picture);
}

engine::Task<> PopupCreateGame::LoadOptions() {
    for (std::size_t i = 0; i < options_.size(); ++i) {
        Option& option = options_[i];
        if (!option.isOffered || option.isKnown) continue;
        // Until the store answers the option stays, without a price, and whoever wants it waits.
        const std::string equipment = option.equipment;
        std::optional<RoomItem> item = co_await FindRoomItem(equipment);
        for (; !item; item = co_await FindRoomItem(equipment)) co_await engine::Delay(1);
        option.isOffered = item->id != 0;
        option.item = *item;
        option.isKnown = true;
        ShowOptions();
        // Who has paid for it once wants it.
        if (option.item.isOwned && !hasOwnChoices_) {
            Choose(i, i != PrivateGame);
            if (i == PairsGame && IsAllowed(TwoPairs)) SelectPlayers(TwoPairs);
        }
        ShowPlayers();
        IsAllowed(GetNumPlayers()) ? ResolveConflicts() : SelectPlayers(FirstAllowed());
    }
}

// Mode and players

void PopupCreateGame::TurnMode(int step) {
    mode_ = GameClient::Get()->Modes().GetNeighbour(mode_->Id, step);
    ApplyGameMode();
}

/// The first of the mode's numbers is chosen.
void PopupCreateGame::ApplyGameMode() {
    ShowPlayers();
    SelectPlayers(FirstAllowed());
    const bool hasName = GameClient::Get()->Modes().All().size() > 1 && !mode_->LocaleKey.empty();
    MiscExt::SetActive(GetChildSceneObject("LabelMode"), hasName);
    if (hasName) SetChildText("LabelMode", ILocales::Current().Get(mode_->LocaleKey));
}

/// Three play only among friends in some modes.
bool PopupCreateGame::IsAllowed(int players) const {
    if (players == 3 && mode_->ThreePlayersOnlyInPrivate && !options_[PrivateGame].isOffered) return false;
    return std::ranges::count(PlayerCounts, players) > 0 && std::ranges::count(mode_->AllowedNumPlayers, players) > 0;
}

int PopupCreateGame::FirstAllowed() const {
    const auto& allowed = mode_->AllowedNumPlayers;
    const auto first = std::ranges::find_if(allowed, [this](int players) { return IsAllowed(players); });
    return first == allowed.end() ? 0 : *first;
}

void PopupCreateGame::ShowPlayers() const {
    for (const int players : PlayerCounts)
        MiscExt::SetActive(GetChildSceneObject(PlayersBox(players)), IsAllowed(players));
}

int PopupCreateGame::GetNumPlayers() const {
    if (IsChosen(PairsGame)) return TwoPairs;
    for (const int players : PlayerCounts) {
        const auto* const box = GetChildCheckBox(PlayersBox(players));
        if (box && box->IsChecked()) return players;
    }
    return 2;
}

void PopupCreateGame::SelectPlayers(int chosen) {
    for (const int players : PlayerCounts)
        if (auto* box = GetChildCheckBox(PlayersBox(players))) box->SetChecked(players == chosen, false);
    if (chosen != TwoPairs) Choose(PairsGame, false);
    ResolveConflicts();
}

/// Pairs are four players, and some modes have nothing else for four.
void PopupCreateGame::ResolveConflicts() {
    const int players = GetNumPlayers();
    if (players == TwoPairs && mode_->ForcePairs) Choose(PairsGame, true);
    if (players == 3 && mode_->ThreePlayersOnlyInPrivate) {
        isPrivateForThree_ = isPrivateForThree_ || !IsChosen(PrivateGame);
        Choose(PrivateGame, true);
    } else if (std::exchange(isPrivateForThree_, false)) {
        Choose(PrivateGame, false);
    }
    ShowTotal();
}

void PopupCreateGame::OnOptionTouched(std::size_t option) {
    hasOwnChoices_ = true;
    if (option == RoundsGame) return CheckMinimumBetForRoundsGame();
    if (option != PairsGame || !IsChosen(PairsGame)) return ResolveConflicts();
    SelectPlayers(IsAllowed(TwoPairs) ? TwoPairs : FirstAllowed());
}

// The stake

void PopupCreateGame::OnStakeChanged() {
    SetChildText("LabelBetPrice", MiscExt::ToStringLocale(Stake()));
    ShowTotal();
    CheckMinimumBetForRoundsGame();
}

/// Matches of several rounds have a least stake of their own.
void PopupCreateGame::CheckMinimumBetForRoundsGame() {
    const std::int64_t least = OptionsOfGame().RoundsGameMinimumBet;
    if (least <= 0 || !IsChosen(RoundsGame)) return;
    if (GameClient::Get()->Player().UserVariables.Coins < least) {
        Choose(RoundsGame, false);
        const ILocales& texts = ILocales::Current();
        return ShowDialog(texts.Get("PopupGeneric.RoundsGameNotEnoughCoinsTitle"),
                          texts.Get("PopupGeneric.RoundsGameNotEnoughCoinsDesc", {least}),
                          OnResult::Of<&PopupCreateGame::BuyCoins>(this), {.hasCancel = false, .locale = false});
    }
    if (Stake() < least && slider_) slider_->Raise(least);
}

/// The store may lie below.
void PopupCreateGame::BuyCoins(DialogResult result) {
    if (result != DialogResult::Accept) return;
    Close();
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
}

// The choices of the last time. The game may offer others by now.

void PopupCreateGame::LoadPrefsConfig() {
    const auto isStored = [](const Option& option) { return *option.storedAs && Prefs::HasKey(option.storedAs); };
    hasOwnChoices_ = Prefs::HasKey(NumPlayersKey) || std::ranges::any_of(options_, isStored);
    if (!hasOwnChoices_) return;
    const int players = Prefs::Get(NumPlayersKey, std::int32_t(2));
    if (IsAllowed(players)) SelectPlayers(players);
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (*options_[i].storedAs) Choose(i, Prefs::Get(options_[i].storedAs, std::int32_t(0)) == 1);
    if (IsChosen(PairsGame)) OnOptionTouched(PairsGame);
    ResolveConflicts();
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
    if (friends_) room.invitees = friends_->Nicknames();
    if (GameClient::Get()->Modes().All().size() > 1) room.gameMode = mode_->Name;
    return room;
}

PopupCreateGame::Cost PopupCreateGame::TotalCost() const {
    Cost cost{.coins = Stake()};
    for (std::size_t i = 0; i < options_.size(); ++i)
        if (IsChosen(i) && !options_[i].item.isOwned)
            (OptionsOfGame().CreateGameItemsPreferCredits ? cost.credits : cost.coins) += options_[i].item.price;
    return cost;
}

void PopupCreateGame::ShowTotal() {
    const Cost cost = TotalCost();
    const char* const key = cost.credits > 0 ? "PopupCreateGame.totalWithCredits" : "PopupCreateGame.total";
    SetChildText("LabelTotal", ILocales::Current().Get(key, {cost.coins, cost.credits}));
}

/// Nothing is bought for a room that the player can't pay for in the end.
bool PopupCreateGame::IsPaidFor() {
    const auto [coins, credits] = TotalCost();
    const bool hasCoins = Wallet::CheckForCoins(coins, false);
    if (hasCoins && Wallet::CheckForCredits(credits, false)) return true;
    const ILocales& texts = ILocales::Current();
    IToasts::Current().FireErrorToast("", hasCoins ? texts.Get("PopupCreateGame.needsCredits", {credits})
                                                   : texts.Get("PopupCreateGame.needsCoins", {coins}));
    Close();  // the offer, or the store, comes in its place
    hasCoins ? Wallet::CheckForCredits(credits, true) : Wallet::CheckForCoins(coins, true);
    return false;
}

/// To whoever asked for it. What comes late counts, too: nothing is paid for twice.
void PopupCreateGame::OnBought(const engine::GameServerObject& answer) {
    const std::int32_t id = ServerObjectUtils::GetInt(answer, "id", 0);
    isRefused_ = id == 0;
    for (Option& option : options_) option.item.isOwned |= !isRefused_ && option.item.id == id;
    ShowOptions();
}

/// Nobody is asked for the price of what an earlier try has paid.
engine::Task<> PopupCreateGame::ClearDoubts() {
    for (std::size_t i = 0; i < options_.size(); ++i) {
        const PaidOnce::Step look = [this, i] { return LookUp(i); };
        co_await options_[i].purchase.Settle(look);
    }
    ShowOptions();
}

/// One after the other, each once the store has named the one before. What was bought stays the player's.
engine::Task<std::optional<bool>> PopupCreateGame::BuyOptions() {
    for (std::size_t i = 0; i < options_.size(); ++i) {
        if (!IsChosen(i) || options_[i].item.isOwned) continue;
        const PaidOnce::Step buy = [this, i] { return Buy(i); }, look = [this, i] { return LookUp(i); };
        const std::optional<bool> isBought = co_await options_[i].purchase.Try(buy, look);
        ShowOptions();
        if (isBought != true) co_return isBought;
    }
    co_return true;
}

engine::Task<std::optional<bool>> PopupCreateGame::Buy(std::size_t option) {
    const CurrencyType currency =
        OptionsOfGame().CreateGameItemsPreferCredits ? CurrencyType::Credits : CurrencyType::Coins;
    isRefused_ = false;
    if (!GameRequests::RequestStoreBuy(options_[option].item.id, currency)) co_return false;
    const std::function<bool()> isAnswered = [this, option] { return options_[option].item.isOwned || isRefused_; };
    co_await engine::UntilOrAfter(LongestPurchase, isAnswered);
    if (!isAnswered()) co_return std::nullopt;
    co_return options_[option].item.isOwned;
}

/// The store knows what the player has.
engine::Task<std::optional<bool>> PopupCreateGame::LookUp(std::size_t option) {
    const std::string equipment = options_[option].equipment;
    const auto item = co_await FindRoomItem(equipment);
    if (!item) co_return std::nullopt;
    options_[option].item = *item;
    co_return item->isOwned;
}

engine::Task<> PopupCreateGame::CreateGame() {
    if (std::exchange(isCreating_, true)) co_return;
    LoadingCover cover;
    const bool isPrivate = IsChosen(PrivateGame);
    const std::function<bool()> isKnown = [this] {
        for (std::size_t i = 0; i < options_.size(); ++i)
            if (IsChosen(i) && !options_[i].isKnown) return false;
        return true;
    };
    co_await engine::UntilOrAfter(LongestSearch, isKnown);
    StorePrefsConfig();
    GameModes& modes = GameClient::Get()->Modes();
    modes.SetCurrentGameModeId(mode_->Id);
    if (Prefs::Get(PopupPlayNow::PLAYNOW_KEY, mode_->Id) != mode_->Id) Prefs::DeleteKey(PopupPlayNow::PLAYNOW_KEY);
    co_await ClearDoubts();
    const bool isPaidFor = IsPaidFor();
    std::optional<bool> isBought = false;
    const bool isAsWished = isPrivate == IsChosen(PrivateGame);  // the store may sell none, and strangers would come
    if (isPaidFor && isKnown() && isAsWished) isBought = co_await BuyOptions();
    cover.Hide();
    if (isBought == true) {
        const NewRoom room = DescribeRoom();
        co_await GameClient::Get()->Rooms().RequestNewRoom(room);
    } else if (isPaidFor) {
        ShowErrorMessage(isBought ? "PopupCreateGame.notBought" : "LostAnswer.Unknown");
    }
    isCreating_ = false;
}

}  // namespace KestrowLib
