#include "client/screens/legacy_ui/popups/node_popups.h"

#include "client/screens/content/resources/redirector.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {

bool NodePopups::Request(PopupRequest request) {
    return PopupRequestHandler::Current().HandleOpenRequest(std::move(request)) !=
           PopupRequestHandler::RequestResult::Discarded;
}

std::string NodePopups::GameRoot() { return ProjectSettings::GetResourceFolder(false) + "/Prefabs/Popups"; }

std::string NodePopups::RootOf(const std::string& popupName) {
    return Redirector::PopupGameExists(popupName) ? GameRoot() : PopupRequest().root;
}

Kestrow::SDK::React::Event<Popup&, bool>& NodePopups::OnPopupVisibilityChanged() {
    return PopupStack::Current().visibilityChanged;
}

std::vector<Popup*> NodePopups::FindPopups(const engine::Type& type) {
    std::vector<Popup*> found;
    for (const auto& popup : PopupStack::Current().popups)
        if (popup && type.Cast(popup.Get())) found.push_back(popup.Get());
    return found;
}

Popup* NodePopups::FindPopup(const engine::Type& type, Tag popupTag) {
    for (Popup* popup : FindPopups(type))
        if (!popup->IsClosing() && (!popupTag || popup->Tag == *popupTag)) return popup;
    return nullptr;
}

void NodePopups::ClosePopup(const engine::Type& type, Tag popupTag) {
    PopupRequestHandler::Current().Forget(type, popupTag);
    PopupLoads::Cancel(type, popupTag);
    for (Popup* popup : FindPopups(type))
        if (!popupTag || popup->Tag == *popupTag) popup->Close();
}

bool NodePopups::IsPopupOpen(const engine::Type& type, Tag popupTag) {
    return PopupLoads::IsLoading(type, popupTag) || FindPopup(type, popupTag);
}

}  // namespace KestrowLib
