#pragma once

#include <functional>

#include "client/screens/legacy_ui/controls/timer_widget.h"
#include "client/screens/legacy_ui/menus/lobby_button.h"

namespace KestrowLib {

/// Leads to something that the player can have again after a while, and shows how long that is. The backend may give it
/// a picture for each of its states.
class BonusButton : public LobbyButton {
public:
    static void Describe(engine::ClassBuilder<BonusButton>& type);

protected:
    /// The backend's picture with this ending. `showOwn` is called where there is none.
    void ShowPicture(const std::string& ending, const std::function<void()>& showOwn);
    /// Until that moment on the server's clock.
    void ShowTimer(bool isShown, std::int64_t end);

private:
    engine::Ref<engine::SceneObject> labelTitle_, labelDescription_;
    engine::Ref<TimerWidget> timer_;
};

}  // namespace KestrowLib
