#include "client/base/util/engine/share_controller.h"

#include "engine/ports/system_port.h"

namespace KestrowPlugin::ShareController {

void Share(const Content& content) {
    const std::string body = content.text.empty() ? content.url : content.text + " " + content.url;
    engine::SystemPort::Current().Share({body, content.subject, content.title, content.imagePath});
}

void ShareGameLink(const std::string& gameHost, const std::string& gameName) {
    ShareUrl(gameHost + "/home/game/" + gameName + "/redirect", gameName);
}

}  // namespace KestrowPlugin::ShareController
