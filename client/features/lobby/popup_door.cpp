#include "client/features/lobby/popup_door.h"

namespace KestrowLib {

void PopupDoor::Describe(engine::ClassBuilder<PopupDoor>& type) {
    type.Base<Actor>().Field("popup", &PopupDoor::popup_);
}

}  // namespace KestrowLib
