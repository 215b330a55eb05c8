#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace KestrowLib {

class Popup;

/// Which popup to open, and how. Node::OpenPopup<T> writes it.
struct PopupRequest {
    using Callback = engine::Delegate<void(Popup&)>;

    const engine::Type* type = nullptr;
    /// The folder of its template.
    std::string root = "Prefabs/Popups";
    /// Sets it up before it opens, and hears when it goes.
    Callback onPopupLoaded, onPreDestroy;
    std::string popupTag;
    /// The name of its template; empty: that of its class.
    std::string prefabName;
    /// Not while such a popup with this tag is there, or on its way.
    bool unique = false;
    /// Its place in the world.
    engine::Vec2 position;

    std::string Name() const;
};

/// The one gate of all popups: while something must not be interrupted they wait, or stay away.
class PopupRequestHandler {
public:
    enum class HandlerState { Accept, Queue, Discard };
    enum class RequestResult { Accepted, Queued, Discarded };

    static PopupRequestHandler& Current();

    RequestResult HandleOpenRequest(PopupRequest request);

    /// Those that wait open now: the first one inside this call, then one in each frame.
    void StartAccepting();
    void StartQueuing() { state_ = HandlerState::Queue; }
    /// Those that wait go on waiting, unless they are discarded as well.
    void StartDiscarding(bool discardQueued = false);
    /// Those of this class that wait don't open any more.
    void Forget(const engine::Type& type, std::optional<std::string_view> tag);
    HandlerState State() const { return state_; }

private:
    engine::Routine Drain();

    HandlerState state_ = HandlerState::Accept;
    std::deque<PopupRequest> requests_;
};

/// Carries requests out, in the scene that is on.
class PopupFactory {
public:
    /// False without a scene, and for a unique one that is there already.
    static bool Show(PopupRequest request);
};

/// The popups whose templates are being loaded: they count as open.
class PopupLoads {
public:
    using Tag = std::optional<std::string_view>;  ///< none: any

    /// Loads it as a routine of the host, makes it and sets it up; who sets it up also opens it.
    static void Start(engine::Component& host, PopupRequest request);
    /// The same, and opens it.
    static void StartAndOpen(engine::Component& host, PopupRequest request);
    /// They end without a popup.
    static void Cancel(const engine::Type& type, Tag tag);
    static bool IsLoading(const engine::Type& type, Tag tag);
    static int Count();
};

}  // namespace KestrowLib
