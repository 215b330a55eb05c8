#pragma once

#include "client/base/core/game_names.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// On a popup over the lobby: it goes when the player is led to a tab, as to the shop, which it would hide.
class ClosesWithTab : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ClosesWithTab>& type) {
        type.Base<Actor>().Inject(&ClosesWithTab::signals_);
    }

protected:
    void OnStart() override {
        Actor::OnStart();
        signals_->Subscribe<&ClosesWithTab::OnOpenTab>(this);
    }

private:
    void OnOpenTab(const TandrelRudivirod::Presentation::OpenTabSignal&) {
        if (auto* const popup = Get<Popup>(); popup && !popup->IsClosing()) popup->Close();
    }

    IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

}  // namespace KestrowLib
