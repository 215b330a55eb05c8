#include "client/servers/settings/server/tandrel_rudivirod_game_tutorial_settings.h"

namespace TandrelRudivirod::Domain {

void PawnIdHash::Describe(ClassBuilder<PawnIdHash>& type) {
    type.Field("zone", &PawnIdHash::Zone).Field("uid", &PawnIdHash::UId);
}

void SquareIdHash::Describe(ClassBuilder<SquareIdHash>& type) {
    type.Field("zone", &SquareIdHash::Zone).Field("position", &SquareIdHash::Position);
}

void PawnStateHash::Describe(ClassBuilder<PawnStateHash>& type) {
    type.Field("pawnId", &PawnStateHash::PawnId).Field("square", &PawnStateHash::Square);
}

void GameMovementHash::Describe(ClassBuilder<GameMovementHash>& type) {
    type.Field("pawnState", &GameMovementHash::PawnState);
}

void TandrelRudivirodGameTutorialSettings::Describe(ClassBuilder<TandrelRudivirodGameTutorialSettings>& type) {
    type.With(NameAttribute("tutorial_game_settings"))
        .With(SettingAttribute())
        .Field("movementSteps", &TandrelRudivirodGameTutorialSettings::MovementSteps);
}

}  // namespace TandrelRudivirod::Domain
