#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace engine {
class Transform;
}

namespace KestrowLib {

class Popup;
using PopupCallback = engine::Delegate<void(Popup&)>;

enum class MinigameType { MiniGamePopup, MiniGameLobby, MiniTandrelSlot };

struct WebViewOptions {
    bool transparent = false;
    bool showCloseButton = true;
    bool showDim = true;
    bool fullscreen = true;
    bool enableEscapeKey = false;
};

/// The popups that the shared libraries open in the scene that is on. Without a scene nothing opens.
class IPopups : public Neighbour<IPopups> {
public:
    virtual void OpenWebView(const std::string& /*url*/, const WebViewOptions& /*options*/) {}
    virtual void OpenMiniGameView(MinigameType /*type*/, const std::string& /*minigameUid*/, engine::Transform* /*box*/,
                                  PopupCallback /*onClose*/, PopupCallback /*onOpen*/) {}
};

}  // namespace KestrowLib
