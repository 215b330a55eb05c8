#pragma once

#include "client/base/core/game_names.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/views/kit/button.h"

namespace KestrowLib {

/// Opens the popup of that name when the button on the same object is clicked: for those of the older screens that the
/// newer ones lead to.
class PopupDoor : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PopupDoor>& type);

protected:
    void OnStart() override {
        Actor::OnStart();
        if (auto* button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&PopupDoor::Open>(this);
    }

private:
    void Open() { IPopups::Current().Open({.popup = popup_, .unique = true}); }

    std::string popup_;
};

}  // namespace KestrowLib
