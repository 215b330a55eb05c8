#include "client/lobby/room_view_item.h"

#include "client/core/diagnostics/rudivirod_logger.h"
#include "client/core/neighbours/i_campaigns.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/lobby/i_pet_selector.h"
#include "client/net/users/user_variables.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// How long the game server may take to send a player whom it let in.
constexpr float SecondsToTheTable = 5;

void ShowAll(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (const auto& object : objects)
        if (object) object->SetActive(isShown);
}
void ShowOne(const Ref<SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

}  // namespace

RoomViewItemData::RoomViewItemData(const RoomOffer& room)
    : Token(room.Token),
      Id(room.UniqueId),
      Graphic(room.GraphicResources()),
      SpecialEvent(room.SpecialEvent),
      Price(room.Price),
      Locked(room.Locked),
      GameMode(room.Mode()),
      GraphicStickers(room.CommonGraphicResources) {}

void RoomViewItem::Describe(ClassBuilder<RoomViewItem>& type) {
    using Self = RoomViewItem;
    type.Base<Actor>()
        .Inject(&Self::features_)
        .Inject(&Self::playRequest_)
        .Inject(&Self::rules_)
        .Field("nameImage", &Self::nameImage_)
        .Field("priceText", &Self::priceText_)
        .Field("prizeText", &Self::prizeText_)
        .Field("buttons", &Self::buttons_)
        .Field("playButton", &Self::playButton_)
        .Field("playLabel", &Self::playLabel_)
        .Field("masks", &Self::masks_)
        .Field("objectsToDisable", &Self::objectsToDisable_)
        .Field("lockObject", &Self::lockObject_)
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
    Actor::OnAwake();
    if (playButton_) playButton_->OnClick.AddListener<&RoomViewItem::ShowPetSelector>(this);
    if (auto* player = KestrowLib::IGameClient::Current().PlayerVariables())
        player->OnValuesChanged.AddListener<&RoomViewItem::OnValuesChanged>(this);
}

// What it shows

std::int64_t RoomViewItem::PrizeOf(const RoomViewItemData& data) {
    return data.Price * (data.GameMode == GameMode::FOUR ? 2 * MULTIPLIER : MULTIPLIER);
}

void RoomViewItem::SetData(const RoomViewItemData& data) {
    data_ = data;
    using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;
    if (priceText_) priceText_->SetText(ToStringLocaleShortened(data_.Price));
    if (prizeText_) prizeText_->SetText(ToStringLocaleShortened(PrizeOf(data)));
    ShowBadge();
    ShowPictures();
    ShowLock();
    ShowAccess(0);
}

void RoomViewItem::ShowBadge() {
    ShowOne(mode2players_, data_.GameMode == GameMode::TWO);
    ShowOne(mode4players_, data_.GameMode == GameMode::FOUR);
    ShowOne(modePairsPlayers_, data_.GameMode == GameMode::PAIRS);
}

void RoomViewItem::ShowPictures() {
    const auto show = [](const Ref<Picture>& picture, const std::string& path) {
        if (!picture || path.empty()) return;
        picture->Initialize();
        picture->SetSprite(path);
    };
    const std::pair<const Ref<Picture>&, const std::string&> stickers[] = {
        {stickerSlot01_, data_.GraphicStickers.LabelSlot01},
        {stickerSlot02_, data_.GraphicStickers.LabelSlot02},
        {stickerSlot03_, data_.GraphicStickers.LabelSlot03},
        {stickerSlot04_, data_.GraphicStickers.LabelSlot04}};
    for (const auto& [slot, path] : stickers) {
        if (slot) slot->Object().SetActive(!path.empty());
        show(slot, path);
    }
    show(nameImage_, data_.Graphic);
}

void RoomViewItem::ShowLock() {
    ShowAll(masks_, data_.Locked);
    ShowAll(objectsToDisable_, !data_.Locked);
    ShowOne(lockObject_, data_.Locked);
    ShowOne(pawnTitle_, !data_.Locked);
    ShowOne(pawnSubtitle_, !data_.Locked);
}

bool RoomViewItem::HasCoins() const {
    const auto* player = KestrowLib::IGameClient::Current().PlayerVariables();
    return player && player->Coins >= data_.Price;
}

/// Follows what the player owns: a gain opens the room.
void RoomViewItem::ShowAccess(float seconds) {
    const bool hasCoins = HasCoins();
    const bool canPlay = hasCoins && !data_.Locked;
    for (const auto& button : buttons_)
        if (button && button != playButton_) button->ToggleInteractable(isInMiddle_);
    if (playButton_) playButton_->ToggleInteractable(canPlay && isInMiddle_ && !processingPlay_);
    if (playLabel_)
        playLabel_->SetLabelText(data_.Locked ? "Lobby.Room.Locked"
                                 : hasCoins   ? "Lobby.Room.Play"
                                              : "Lobby.Room.Short");
    if (!priceText_) return;
    engine::KillTweensOf(*priceText_);
    const engine::Color& color = hasCoins ? priceColor_ : shortColor_;
    if (seconds > 0)
        engine::ColorTo(*priceText_, color, seconds);
    else
        priceText_->SetColor(color);
}

void RoomViewItem::SnapChanged(bool isInMiddle) {
    isInMiddle_ = isInMiddle;
    ShowAccess(0);
}

// The way to the table

void RoomViewItem::ShowPetSelector() {
    if (data_.Locked || processingPlay_) return;
    if (!HasCoins()) {
        const auto* player = KestrowLib::IGameClient::Current().PlayerVariables();
        KestrowLib::ICampaigns::Current().KnockDecisionPoint(
            "NO_COINS", {{"scene", engine::Application::Current().Scenes().Active().Name()},
                         {"amount_needed", data_.Price},
                         {"amount_wallet", player ? player->Coins : 0}});
        return;
    }
    const bool choosesPet =
        features_->IsEnabled("pets.enabled") && IPetSelector::Current().Open(data_.Token, data_.Price);
    if (!choosesPet) Play();
}

void RoomViewItem::SetProcessing(bool isProcessing) {
    processingPlay_ = isProcessing;
    ShowAccess(0);
    OnProcessingChanged.InvokeSafe(isProcessing);
}

engine::Task<> RoomViewItem::PlayRoom() {
    if (processingPlay_) co_return;
    SetProcessing(true);
    const Domain::Requests::PlayGameRequestData wish{data_.Token, rules_->SelectedGameMode()};
    try {
        const bool isAccepted = co_await playRequest_->SendAsync(wish);
        if (isAccepted) {
            // The server puts the player into the match, and the scene follows. It may change its mind.
            co_await engine::Delay(SecondsToTheTable);
            co_await engine::Until([] { return !KestrowLib::Traveler::IsTraveling(); });
        }
    } catch (const std::exception& error) {
        RudivirodLogger::Rudivirod().Warning()("The room can't be played: {0}", error.what());
    }
    KestrowLib::IToasts::Current().FireErrorToast(KestrowLib::ILocales::Current().Get("Lobby.NoTable.Title"),
                                                  KestrowLib::ILocales::Current().Get("Lobby.NoTable.Message"));
    SetProcessing(false);
}

}  // namespace TandrelRudivirod::Presentation
