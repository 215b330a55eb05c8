#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/tint/tint_data.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The marks of the two pairs on a player's face.
class PlayerBoxAvatar : public Actor {
public:
    static void Describe(ClassBuilder<PlayerBoxAvatar>& type);
    void ConfigureTeam(bool teamA, bool teamB) {
        if (teamAIndicator_) teamAIndicator_->SetActive(teamA);
        if (teamBIndicator_) teamBIndicator_->SetActive(teamB);
    }

private:
    Ref<SceneObject> teamAIndicator_, teamBIndicator_;
};

/// Paints pictures in the colours of a seat, each group in the one that it names.
class PlayerColorAdder : public Actor {
public:
    struct ToColorList {
        static void Describe(ClassBuilder<ToColorList>& type);
        std::vector<Ref<engine::SpriteRenderer>> ImagesToPaint;
        std::string ColorId;
    };

    static void Describe(ClassBuilder<PlayerColorAdder>& type);
    void Setup(int zone) {
        playerZone_ = zone;
        Paint();
    }
    /// White where the seat has no such colour.
    void Paint();

private:
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> playerColorsDefinition_;
    std::vector<ToColorList> colorsGroup_;
    int playerZone_ = -1;
};

}  // namespace TandrelRudivirod::Presentation
