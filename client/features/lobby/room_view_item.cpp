/*
 * Shows one room in the scrolling list and takes the player from a tap to its table. SetData
 * copies the offer and draws everything from that copy; afterwards ShowAccess alone is repeated,
 * whenever focus, player or a running attempt to play changes. A tap goes through ShowPetSelector,
 * which checks lock and coins, and then to the pet choice or straight to PlayRoom. processingPlay_
 * keeps a second attempt from starting meanwhile.
 */
#include "client/features/lobby/room_view_item.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/product.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/i_pet_selector.h"
#include "client/features/lobby/info_popup.h"
#include "client/shell/currency_helper.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

void ShowAll(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (const auto& object : objects)
        if (object) object->SetActive(isShown);
}
void ShowOne(const Ref<SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

}  // namespace

// Picture path and mode are translated here once, so the panel works with a cleaned path and an
// enum, not with the backend's strings.
RoomViewItemData::RoomViewItemData(const RoomOffer& room)
    : Token(room.Token),
      Id(room.UniqueId),
      Graphic(room.GraphicResources()),
      SpecialEvent(room.SpecialEvent),
      Price(room.Price),
      Locked(room.Locked),
      Level(room.Level),
      GameMode(room.Mode()),
      GraphicStickers(room.CommonGraphicResources) {}

void RoomViewItem::Describe(ClassBuilder<RoomViewItem>& type) {
    using Self = RoomViewItem;
    type.Base<ScrollViewItem>()
        .Inject(&Self::features_)
        .Inject(&Self::views_)
        .Inject(&Self::rules_)
        .Field("nameImage", &Self::nameImage_)
        .Field("priceText", &Self::priceText_)
        .Field("prizeText", &Self::prizeText_)
        .Field("buttons", &Self::buttons_)
        .Field("playButton", &Self::playButton_)
        .Field("coinsButton", &Self::coinsButton_)
        .Field("infoButton", &Self::infoButton_)
        .Field("playLabel", &Self::playLabel_)
        .Field("masks", &Self::masks_)
        .Field("objectsToDisable", &Self::objectsToDisable_)
        .Field("lockObject", &Self::lockObject_)
        .Field("lockNote", &Self::lockNote_)
        .Field("pawnTitle", &Self::pawnTitle_)
        .Field("pawnSubtitle", &Self::pawnSubtitle_)
        .Field("mode2players", &Self::mode2players_)
        .Field("mode4players", &Self::mode4players_)
        .Field("modePairsPlayers", &Self::modePairsPlayers_)
        .Field("stickerSlot01", &Self::stickerSlot01_)
        .Field("stickerSlot02", &Self::stickerSlot02_)
        .Field("stickerSlot03", &Self::stickerSlot03_)
        .Field("stickerSlot04", &Self::stickerSlot04_)
        .Field("priceColor", &Self::priceColor_)
        .Field("shortColor", &Self::shortColor_);
}

void RoomViewItem::OnAwake() {
    ScrollViewItem::OnAwake();
    // Both buttons take the same way. The coins button is seen while coins are short, so its tap
    // normally ends at the coin check in ShowPetSelector.
    for (const auto& button : {playButton_, coinsButton_})
        if (button) button->OnClick.AddListener<&RoomViewItem::ShowPetSelector>(this);
    if (infoButton_) infoButton_->OnClick.AddListener<&RoomViewItem::ShowInfo>(this);
}

void RoomViewItem::OnStart() {
    ScrollViewItem::OnStart();
    // From here on OnPlayerChanged keeps price colour and buttons up to date.
    FollowPlayer();
}

// What it shows

std::int64_t RoomViewItem::PrizeOf(const RoomViewItemData& data) {
    // With a stake of 100 the prize is 400 at a table of four, and 200 for two, for pairs and for
    // an unknown mode.
    const int times = data.GameMode == GameMode::FOUR ? 2 * MULTIPLIER : MULTIPLIER;
    return KestrowLib::Extensions::MiscExt::Product(data.Price, times);
}

void RoomViewItem::SetData(const RoomViewItemData& data) {
    // Comes first, because the methods below read data_ and not the argument.
    data_ = data;
    using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;
    if (priceText_) priceText_->SetText(ToStringLocaleShortened(data_.Price));
    if (prizeText_) prizeText_->SetText(ToStringLocaleShortened(PrizeOf(data)));
    ShowBadge();
    ShowPictures();
    ShowLock();
    // Without a fade: a panel that gets new data should look right at once.
    ShowAccess(0);
}

// At most one badge is seen; an unknown mode shows none.
void RoomViewItem::ShowBadge() {
    ShowOne(mode2players_, data_.GameMode == GameMode::TWO);
    ShowOne(mode4players_, data_.GameMode == GameMode::FOUR);
    ShowOne(modePairsPlayers_, data_.GameMode == GameMode::PAIRS);
}

void RoomViewItem::ShowPictures() {
    const auto show = [](const Ref<Picture>& picture, const std::string& path) {
        // An empty path leaves the picture untouched. For the stickers that doesn't matter, as
        // their slot is hidden then.
        if (!picture || path.empty()) return;
        picture->Initialize();
        picture->SetSprite(path);
    };
    // Pairs of references, so neither slots nor paths are copied; they stay valid because the
    // array doesn't outlive this call.
    const std::pair<const Ref<Picture>&, const std::string&> stickers[] = {
        {stickerSlot01_, data_.GraphicStickers.LabelSlot01},
        {stickerSlot02_, data_.GraphicStickers.LabelSlot02},
        {stickerSlot03_, data_.GraphicStickers.LabelSlot03},
        {stickerSlot04_, data_.GraphicStickers.LabelSlot04}};
    for (const auto& [slot, path] : stickers) {
        // Set both ways, so a slot hidden for one room comes back for the next that has a sticker.
        if (slot) slot->Object().SetActive(!path.empty());
        show(slot, path);
    }
    show(nameImage_, data_.Graphic);
}

void RoomViewItem::ShowLock() {
    ShowAll(masks_, data_.Locked);
    ShowAll(objectsToDisable_, !data_.Locked);
    ShowOne(lockObject_, data_.Locked);
    const auto* const client = KestrowLib::GameClient::Get();
    // Level 0 means that the backend named none, so the note keeps its text. Otherwise it gets the
    // level needed and the player's own, such as 10 and 4.
    if (lockNote_ && data_.Level > 0 && client)
        lockNote_->SetLabelText("Lobby.Room.OpensAt", {data_.Level, client->Player().UserVariables.Level()});
    ShowOne(pawnTitle_, !data_.Locked);
    ShowOne(pawnSubtitle_, !data_.Locked);
}

// Passes false, as this runs at every refresh; the check made on a tap passes true.
bool RoomViewItem::HasCoins() const { return Helpers::CurrencyHelper::CheckForCoins(data_.Price, false); }

/// Follows what the player owns: a gain opens the room.
void RoomViewItem::ShowAccess(float seconds) {
    const bool hasCoins = HasCoins();
    // A locked room never counts as short, since coins wouldn't open it. It keeps the play button,
    // which can't be pressed and reads as locked.
    const bool isShort = !hasCoins && !data_.Locked;
    for (const auto& button : buttons_)
        if (button) button->ToggleInteractable(isInMiddle_ && hasCoins);
    if (playButton_) {
        // processingPlay_ keeps the button disabled between the tap and the outcome.
        playButton_->ToggleInteractable(hasCoins && !data_.Locked && !processingPlay_);
        // With a price of 500 and 300 coins in an open room, the coins button takes this place. If
        // the panel has no coins button, the play button stays in sight, disabled.
        playButton_->Object().SetActive(!isShort || !coinsButton_);
    }
    if (coinsButton_) coinsButton_->Object().SetActive(isShort);
    if (playLabel_) playLabel_->SetLabelText(data_.Locked ? "Lobby.Room.Locked" : "Lobby.Room.Play");
    if (!priceText_) return;
    // A fade still running would paint over the colour chosen now.
    engine::KillTweensOf(*priceText_);
    const engine::Color& color = hasCoins ? priceColor_ : shortColor_;
    // A change of the player fades in 0.2 seconds; new data, focus and the steps of playing pass 0
    // and switch at once.
    if (seconds > 0)
        engine::ColorTo(*priceText_, color, seconds);
    else
        priceText_->SetColor(color);
}

void RoomViewItem::SetFocus(bool isInMiddle) {
    isInMiddle_ = isInMiddle;
    ShowAccess(0);
}

// What can be done here

void RoomViewItem::ShowPetSelector() {
    // The order matters: coins are checked last, so a locked room or a second tap ends before the
    // check that passes true.
    if (data_.Locked || processingPlay_ || !Helpers::CurrencyHelper::CheckForCoins(data_.Price, true)) return;
    // Open isn't even called when the feature is off. If it returns false the game starts without
    // a choice of pet; if true, nothing more happens here.
    const bool choosesPet =
        features_->IsEnabled("pets.enabled") && IPetSelector::Current().Open(data_.Token, data_.Price);
    if (!choosesPet) Play();
}

/// What comes of it, the player learns on the way. Who has got a seat wants no second one.
engine::Task<> RoomViewItem::PlayRoom() {
    auto* const client = KestrowLib::GameClient::Get();
    // The client is tested first, so the flag isn't left set when there is none. The exchange lets
    // the first call through and turns back later ones.
    if (!client || std::exchange(processingPlay_, true)) co_return;
    // Disables the play button before the wait begins.
    ShowAccess(0);
    // Put together before the wait, so a later SetData can't change which room is being joined.
    const Domain::Requests::PlayGameRequestData table{data_.Token, rules_->SelectedGameMode()};
    const KestrowLib::RoomTrip trip = co_await client->Rooms().PlayAtTable(table);
    // Stays true once the player is in a match, so the button remains disabled; after a refusal it
    // becomes false and the room can be tried again.
    processingPlay_ = trip.IsInMatch();
    ShowAccess(0);
}

void RoomViewItem::ShowInfo() {
    const auto request = views_->CreateViewRequest<InfoPopup>();
    // Has to be added before Execute sends the request off.
    request->AddParameter("OverridePath", std::string("Assets/Game/Scenes/Popups"));
    request->Execute(views_.Service());
}

}  // namespace TandrelRudivirod::Presentation
