#include "client/match/board/input/selectable_board_piece.h"

#include "client/base/core/extensions/callback_extensions.h"

namespace TandrelRudivirod::Presentation {

void SelectableBoardPiece::Describe(ClassBuilder<SelectableBoardPiece>& type) {
    type.Base<Actor>().Field("baseSprite", &SelectableBoardPiece::baseSprite_);
}

void SelectableBoardPiece::Select() {
    isSelected_ = true;
    Kestrow::SDK::Extensions::SafeInvoke(onSelectedBoardPiece_);
}

}  // namespace TandrelRudivirod::Presentation
