#include "client/features/community/tournaments/tournament_widgets.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::Tournaments {
namespace {

constexpr engine::Color OwnColor = engine::Color::Hex(0xFFC94A), WinnerColor = engine::Color::Hex(0xC9B8F2);
constexpr engine::Color OpenColor = engine::Color::Hex(0x8467CC);
constexpr float Pale = 0.45f;

}  // namespace

std::string TextOf(const std::string& keyOrText) {
    const ILocales& locales = ILocales::Current();
    return locales.HasKey(keyOrText) ? locales.Get(keyOrText) : keyOrText;
}

// Players

void WidgetTournamentPlayer::Describe(engine::ClassBuilder<WidgetTournamentPlayer>& type) {
    type.Base<Actor>()
        .Field("avatarPlayer", &WidgetTournamentPlayer::avatarPlayer_)
        .Field("labelNickname", &WidgetTournamentPlayer::labelNickname_)
        .Field("labelLevel", &WidgetTournamentPlayer::labelLevel_)
        .Field("ring", &WidgetTournamentPlayer::ring_)
        .Field("unknown", &WidgetTournamentPlayer::unknown_)
        .Field("spriteStar", &WidgetTournamentPlayer::spriteStar_)
        .Field("spriteWinner", &WidgetTournamentPlayer::spriteWinner_)
        .Field("group", &WidgetTournamentPlayer::group_)
        .Field("lines", &WidgetTournamentPlayer::lines_)
        .Field("toNext", &WidgetTournamentPlayer::toNext_)
        .Field("turn", &WidgetTournamentPlayer::turn_);
}

void WidgetTournamentPlayer::OnAwake() {
    Actor::OnAwake();
    constexpr float Width = 6;
    const engine::Vec2 corners[] = {{}, {0, turn_}, {toNext_.x, turn_}, toNext_};
    for (std::size_t i = 0; i < std::min(lines_.size(), std::size(corners) - 1); ++i) {
        const engine::Vec2 way = corners[i + 1] - corners[i];
        auto& line = static_cast<engine::RectTransform&>(lines_[i]->Transform());
        line.SetAnchoredPosition(corners[i] + way / 2);
        line.SetSizeDelta(way.x == 0 ? engine::Vec2{Width, way.y} : engine::Vec2{std::abs(way.x) + Width, Width});
    }
}

void WidgetTournamentPlayer::Init(const TournamentPlayer* player, bool isOut) {
    if (avatarPlayer_) avatarPlayer_->Object().SetActive(player != nullptr);
    if (player && avatarPlayer_) avatarPlayer_->Show(player->IdUser);
    if (unknown_) unknown_->SetActive(!player);
    if (spriteWinner_) spriteWinner_->SetActive(player && player->Winner);
    if (labelNickname_) labelNickname_->SetText(player ? player->Nickname : "");
    if (spriteStar_) spriteStar_->SetActive(player && player->Level > 0);
    if (labelLevel_) labelLevel_->SetText(player && player->Level > 0 ? std::to_string(player->Level) : "");
    if (group_) group_->SetAlpha(isOut ? Pale : 1);
    const bool isOwn = player && player->IdUser == IGameClient::Current().GetPlayerKestrowId();
    Paint(isOwn && !isOut ? OwnColor : player && player->Winner ? WinnerColor : OpenColor);
}

void WidgetTournamentPlayer::InitNotPresented() {
    Init(nullptr);
    if (labelNickname_) labelNickname_->SetText(ILocales::Current().Get("PopupTournamentWinners.NotPresented"));
}

void WidgetTournamentPlayer::Paint(const engine::Color& color) {
    if (ring_) ring_->SetColor(color);
    for (const auto& line : lines_) line->SetColor(color);
}

// Duels

void WidgetTournamentRoundDuel::Describe(engine::ClassBuilder<WidgetTournamentRoundDuel>& type) {
    type.Base<Actor>()
        .Field("player1", &WidgetTournamentRoundDuel::player1_)
        .Field("player2", &WidgetTournamentRoundDuel::player2_);
}

void WidgetTournamentRoundDuel::Init(const TournamentGame& game) {
    const auto& players = game.Players;
    const bool isDecided = std::ranges::any_of(players, &TournamentPlayer::Winner);
    const auto show = [&](WidgetTournamentPlayer& place, std::size_t index) {
        if (index < players.size())
            place.Init(&players[index], isDecided && !players[index].Winner);
        else
            place.InitNotPresented();
    };
    show(*player1_, 0);
    show(*player2_, 1);
}

void WidgetTournamentRoundList::Show(std::vector<TournamentGame> games) {
    games_ = std::move(games);
    Refresh();
}

void WidgetTournamentRoundList::ShowCell(engine::SceneObject& cell, int index) {
    cell.Get<WidgetTournamentRoundDuel>()->Init(games_[std::size_t(index)]);
}

// Prizes

void TournamentPrizes::Describe(engine::ClassBuilder<TournamentPrizes>& type) {
    type.Base<Actor>()
        .Field("labelCoins", &TournamentPrizes::labelCoins_)
        .Field("labelCredits", &TournamentPrizes::labelCredits_)
        .Field("coins", &TournamentPrizes::coins_)
        .Field("credits", &TournamentPrizes::credits_)
        .Field("items", &TournamentPrizes::items_)
        .Field("row", &TournamentPrizes::row_);
}

void TournamentPrizes::UpdateTournamentPrizes(const Tournament& tournament) {
    coins_->SetActive(false);
    credits_->SetActive(false);
    std::size_t item = 0;
    for (const Core::Benefit& prize : tournament.Prizes) {
        const std::string amount = Extensions::MiscExt::ToStringLocale(prize.IntValue());
        if (prize.IsCoins() || prize.IsCredits()) {
            (prize.IsCoins() ? coins_ : credits_)->SetActive(true);
            (prize.IsCoins() ? labelCoins_ : labelCredits_)->SetText(amount);
        } else if (prize.IsItem() && item < items_.size()) {
            items_[item]->Object().SetActive(true);
            items_[item++]->SetSprite(prize.ItemValue()->StoreGraphic);
        }
    }
    for (; item < items_.size(); ++item) items_[item]->Object().SetActive(false);
    row_->Rebuild();
}

}  // namespace KestrowLib::Tournaments
