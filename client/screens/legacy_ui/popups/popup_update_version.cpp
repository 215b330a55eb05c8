#include "client/screens/legacy_ui/popups/popup_update_version.h"

#include "client/base/util/text/open_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/app/application.h"

namespace KestrowLib {

void PopupUpdateVersion::Describe(engine::ClassBuilder<PopupUpdateVersion>& type) { type.Base<Popup>(); }

void PopupUpdateVersion::Init() {
    Closable = false;
    GetChildButton("ButtonExit")->OnTouched +=
        Button::Callback::Free([](Button&) { engine::Application::Current().Quit(); });
    GetChildButton("ButtonUpdate")->OnTouched += Button::Callback::Free([](Button&) { Utils::OpenAppPage(); });
}

}  // namespace KestrowLib
