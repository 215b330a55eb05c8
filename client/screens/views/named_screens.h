#pragma once

#include <map>

#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/screens/views/ui_view.h"

namespace Kestrow::SDK::Views {

/// Opens screens of both families by the names of their classes: older popups, and views, which find what they show as
/// an engine::Table in their parameter "data". What the player hasn't asked for goes through the ScreenQueue.
class NamedScreens : public KestrowLib::NamedPopups {
public:
    static constexpr const char* DATA_KEY = "data";

    /// From now on IPopups is one of these.
    static void Start();

    bool Exists(const std::string& screen) const override;
    bool Open(const KestrowLib::PopupWish& wish) override;
    bool IsOpen(const std::string& screen) const override;
    void Close(const std::string& screen) override;

private:
    /// By the names of their classes; alive from the wish to the end of the view.
    std::map<std::string, std::weak_ptr<IUIViewRequest>> views_;
};

}  // namespace Kestrow::SDK::Views
