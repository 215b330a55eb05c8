/*
 * Leaves the player two ways on, quitting the application or opening the app page; Closable is
 * off, and neither handler closes the popup itself.
 */
#include "client/legacy_ui/popups/popup_update_version.h"

#include "client/legacy_ui/widgets/button.h"
#include "client/util/text/open_utils.h"
#include "engine/app/application.h"

namespace KestrowLib {

void PopupUpdateVersion::Init() {
    Closable = false;
    GetChildButton("ButtonExit")->OnTouched +=
        Button::Callback::Free([](Button&) { engine::Application::Current().Quit(); });
    GetChildButton("ButtonUpdate")->OnTouched += Button::Callback::Free([](Button&) { Utils::OpenAppPage(); });
}

}  // namespace KestrowLib
