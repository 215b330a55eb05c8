#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace engine {
class Transform;
}

namespace KestrowLib {

class Popup;
using PopupCallback = engine::Delegate<void(Popup&)>;

enum class MinigameType { MiniGamePopup, MiniGameLobby, MiniTandrelSlot };

/// How a page of the web is shown.
struct WebViewOptions {
    bool transparent = false;
    bool showCloseButton = true;
    bool showDim = true;
    bool fullscreen = true;
    bool enableEscapeKey = true;  ///< without it the back key closes only a page that hasn't come yet
};

/// When a screen may come. What the player hasn't asked for waits for its turn, see ScreenQueue.
enum class ScreenMoment { Now, InLobby, InLobbyOrMatch };

/// A screen wanted by somebody who doesn't know its class:
///   IPopups::Current().Open({.popup = "PopupUserProfile", .data = {{"id", account}}, .unique = true});
struct PopupWish {
    std::string popup;        ///< the name of its class: that of a popup, or of a view
    engine::Table data = {};  ///< what it shows; the popup is an IShowsData then
    std::string tag = {};
    bool unique = false;      ///< not while such a popup is there, or on its way
    bool ofThisGame = false;  ///< this game may have a template of its own for it
    engine::Delegate<void()> onClosed = {};
    ScreenMoment moment = ScreenMoment::Now;
    float delay = 0;  ///< of one that waits for its moment, in seconds: what comes after it waits, too
};

/// A popup or a view that is opened by its name takes what it shows as data.
class IShowsData {
public:
    virtual ~IShowsData() = default;
    virtual void ShowData(const engine::Table& data) = 0;
};

/// The popups that the shared libraries open in the scene that is on. Without a scene nothing opens.
class IPopups : public Neighbour<IPopups> {
public:
    /// Has anybody built it?
    virtual bool Exists(const std::string& /*popup*/) const { return false; }
    /// False when it doesn't open.
    virtual bool Open(const PopupWish& /*wish*/) { return false; }
    virtual bool IsOpen(const std::string& /*popup*/) const { return false; }
    virtual void Close(const std::string& /*popup*/) {}
    /// To the one that is open, if any.
    virtual void ShowData(const std::string& /*popup*/, const engine::Table& /*data*/) {}
    virtual void OpenMiniGameView(MinigameType /*type*/, const std::string& /*minigameUid*/, engine::Transform* /*box*/,
                                  PopupCallback /*onClose*/, PopupCallback /*onOpen*/) {}
};

}  // namespace KestrowLib
