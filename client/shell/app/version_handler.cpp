#include "client/shell/app/version_handler.h"

namespace TandrelRudivirod::Presentation::GameData {

void VersionHandler::Describe(engine::ClassBuilder<VersionHandler>& type) {
    type.Base<Actor>().Field("label", &VersionHandler::label_);
}

}  // namespace TandrelRudivirod::Presentation::GameData
