#include "client/screens/views/kit/ui_actor.h"

namespace Kestrow::SDK::UI {

void UIActor::Describe(engine::ClassBuilder<UIActor>& type) { type.Base<Actor>(); }

}  // namespace Kestrow::SDK::UI
