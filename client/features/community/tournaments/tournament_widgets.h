#pragma once

#include "client/features/community/friends/cell_list.h"
#include "client/features/community/profile/player_face.h"
#include "client/features/game_client/tournament.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::Tournaments {

/// Somebody who plays for the cup. What the template lacks isn't shown.
class WidgetTournamentPlayer : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<WidgetTournamentPlayer>& type);

    /// None: nobody knows yet who that will be. Whoever is out is pale.
    void Init(const TournamentPlayer* player, bool isOut = false);
    /// The place stays empty.
    void InitNotPresented();

protected:
    void OnAwake() override;

private:
    void Paint(const engine::Color& color);

    engine::Ref<PlayerFace> avatarPlayer_;
    engine::Ref<engine::TextRenderer> labelNickname_, labelLevel_;
    engine::Ref<engine::SpriteRenderer> ring_;
    engine::Ref<engine::SceneObject> unknown_, spriteWinner_, spriteStar_;  ///< the star has the level on it
    engine::Ref<engine::CanvasGroup> group_;
    std::vector<engine::Ref<engine::Renderer>> lines_;  ///< to the next round: up, across, and on
    engine::Vec2 toNext_;                               ///< where that is, from here
    float turn_ = 0;                                    ///< how far up they go across
};

class WidgetTournamentRoundDuel : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<WidgetTournamentRoundDuel>& type);

    void Init(const TournamentGame& game);

private:
    engine::Ref<WidgetTournamentPlayer> player1_, player2_;
};

class WidgetTournamentRoundList : public UI::Friends::CellList {
public:
    static void Describe(engine::ClassBuilder<WidgetTournamentRoundList>& type) { type.Base<CellList>(); }

    void Show(std::vector<TournamentGame> games);

protected:
    int CellCount() const override { return int(games_.size()); }
    void ShowCell(engine::SceneObject& cell, int index) override;

private:
    std::vector<TournamentGame> games_;
};

/// What can be won: as many coins and credits, and up to three pictures of things.
class TournamentPrizes : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<TournamentPrizes>& type);

    void UpdateTournamentPrizes(const Tournament& tournament);

private:
    engine::Ref<engine::TextRenderer> labelCoins_, labelCredits_;
    engine::Ref<engine::SceneObject> coins_, credits_;
    std::vector<engine::Ref<Kestrow::SDK::UI::RemoteImage>> items_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> row_;
};

/// As servers word it: a key of the string tables, or the text itself.
std::string TextOf(const std::string& keyOrText);

}  // namespace KestrowLib::Tournaments
