#include "client/features/older_table/end_game_rows.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

namespace {

constexpr int RoundLabels = 3;
constexpr const char* Medals[] = {"avatar_oro", "avatar_plata", "avatar_bronce"};

constexpr engine::Color RoundColor(int alpha) { return {217 / 255.f, 211 / 255.f, 218 / 255.f, float(alpha) / 255}; }
constexpr engine::Color COLOR_PLAYED = RoundColor(255), COLOR_NOT_PLAYED = RoundColor(178);

/// Labels for three rounds, by what `text` gives for each; empty: nothing is known of that round. With no rounds at all
/// they stay as they are.
void ShowRounds(const Node& row, const std::string& label, int numRound, const std::function<std::string(int)>& text) {
    for (int round = 1; numRound >= 1 && round <= RoundLabels; ++round) {
        engine::TextRenderer* const shown = row.GetChildLabel(label + std::to_string(round));
        const std::string points = text ? text(round - 1) : "";
        if (shown && !points.empty()) shown->SetText(points);
        if (!text || round > numRound) SetActive(shown, false);
    }
}

}  // namespace

engine::SceneObject& AddRow(Node& owner, const engine::SceneObject& original, engine::SceneObject* anchor) {
    engine::SceneObject& row = owner.InstantiateObject(original, anchor);
    const auto drawn = owner.Object().GetAllInTree<engine::Renderer>(true);
    if (!drawn.empty()) Extensions::MiscExt::SetSortingLayerRecursively(row, drawn.front()->SortingLayer());
    return row;
}

// A player

void WidgetEndGamePlayer::Describe(engine::ClassBuilder<WidgetEndGamePlayer>& type) { type.Base<Node>(); }

void WidgetEndGamePlayer::OnAwake() {
    Node::OnAwake();
    avatar_ = GetChildWidget<AvatarRemoteSprite>("SpriteAvatar");
    spriteCrown_ = GetChildSceneObject("SpriteCrown");
    labelName_ = GetChildLabel("LabelName");
    labelTotalPoints_ = GetChildLabel("LabelTotalPoints");
}

void WidgetEndGamePlayer::RegisterServerCommands() {
    Node::RegisterServerCommands();
    SubscribeToServerExtension("lobby.basicVariables",
                               ServerExtensionHandler::Of<&WidgetEndGamePlayer::OnBasicVariables>(this));
}

void WidgetEndGamePlayer::OnBasicVariables(const engine::GameServerObject& params) {
    if (ServerObjectUtils::GetLong(params, "id", 0) == Player.KestrowId)
        SetNick(ServerObjectUtils::GetString(params, "nickname", Player.Nickname));
}

void WidgetEndGamePlayer::SetNick(const std::string& nick) {
    if (labelName_) labelName_->SetText(nick);
}

void WidgetEndGamePlayer::Init(const PlayerPoints& player, const EndGameRow& row, bool pairs) {
    Player = player;
    SetDefaultZ(row.defaultZ);
    if (player.Nickname.empty()) ILobbyClient::Current().RequestBasicVariables(player.KestrowId);
    SetNick(player.Nickname);
    if (avatar_) avatar_->SetAvatarSprite(player.KestrowId, AvatarType::MediumAvatar);
    ShowMedal(row, pairs);
    SetActive(spriteCrown_, row.endGame && row.position == 1);
    ShowPoints(row, pairs);
}

void WidgetEndGamePlayer::ShowMedal(const EndGameRow& row, bool pairs) {
    engine::SpriteRenderer* const medal = GetChildSprite("SpriteIconPosition");
    const bool hasOne = row.position >= 1 && row.position <= 3 && !pairs && row.hasPoints && row.endGame;
    if (hasOne) ShowSprite(medal, Medals[row.position - 1]);
    SetActive(medal, hasOne);
}

void WidgetEndGamePlayer::ShowPoints(const EndGameRow& row, bool pairs) {
    if (!row.hasPoints || pairs) {
        SetActive(labelTotalPoints_, false);
        return ShowRounds(*this, "LabelPointsRound", row.numRound, {});
    }
    if (labelTotalPoints_)
        labelTotalPoints_->SetText(ILocales::Current().Get("PopupEndGame.NumPoints", {Player.FinalPoints}));
    ShowRounds(*this, "LabelPointsRound", row.numRound, [this](int round) {
        return std::size_t(round) < Player.RoundPoints.size() ? std::to_string(Player.RoundPoints[std::size_t(round)])
                                                              : "";
    });
}

// A pair

void WidgetEndGameDoublePlayer::Describe(engine::ClassBuilder<WidgetEndGameDoublePlayer>& type) { type.Base<Node>(); }

void WidgetEndGameDoublePlayer::Init(const PlayerPair& pair, const EndGameRow& row) {
    using Extensions::MiscExt::ToStringLocale;
    SetDefaultZ(row.defaultZ);
    if (auto* const player = GetChildWidget<WidgetEndGamePlayer>("Player1")) player->Init(pair.first, row, true);
    if (auto* const player = GetChildWidget<WidgetEndGamePlayer>("Player2")) player->Init(pair.second, row, true);
    engine::TextRenderer* const total = GetChildLabel("LabelTotalPairsPoints");
    if (!row.hasPoints) {
        SetActive(total, false);
        return ShowRounds(*this, "LabelPairsPointsRound", row.numRound, {});
    }
    if (total) total->SetText(ILocales::Current().Get("PopupEndGame.NumPoints", {SumOf(pair)}));
    const auto &first = pair.first.RoundPoints, &second = pair.second.RoundPoints;
    ShowRounds(*this, "LabelPairsPointsRound", row.numRound, [&](int index) -> std::string {
        const auto round = std::size_t(index);
        if (round >= first.size() || round >= second.size()) return "";
        return ToStringLocale(std::int64_t(first[round]) + second[round]);
    });
}

// A round

void EndRoundRoundWidget::Describe(engine::ClassBuilder<EndRoundRoundWidget>& type) { type.Base<Node>(); }

void EndRoundRoundWidget::Init(int numRound, int pos) {
    const bool isPlayed = numRound >= pos;
    if (auto* const title = GetChildLabel("LabelRoundTitle"))
        title->SetText(ILocales::Current().Get("PopupEndRound.NumRound", {pos}));
    if (auto* const card = Get<engine::SpriteRenderer>()) card->SetColor(isPlayed ? COLOR_PLAYED : COLOR_NOT_PLAYED);
    SetActive(GetChildSceneObject("SpriteCheck"), isPlayed);
    SetActive(GetChildSceneObject("SpriteClock"), !isPlayed);
}

}  // namespace KestrowLib
