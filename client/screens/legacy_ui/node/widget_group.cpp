#include "client/screens/legacy_ui/node/widget_group.h"

namespace KestrowLib {

void WidgetGroup::Describe(engine::ClassBuilder<WidgetGroup>& type) { type.Base<Node>(); }

}  // namespace KestrowLib
