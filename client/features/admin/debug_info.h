#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/admin/debug_user_settings.h"

namespace TandrelRudivirod::Presentation::Helpers {

/// What testers see over all scenes once they switch it on: where the game is, and how fast it draws.
class DebugInfo : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<DebugInfo>& type);

    /// Makes it, hidden, if there is none yet.
    static void MakeReady();
    static void Hide();

protected:
    void OnAwake() override;
    void OnDie() override;
    void Frame() override;

private:
    void OnToggle(const DebugToggleSignal& signal);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signalBusService_;
    Kestrow::SDK::React::SignalToken debugToken_;
    engine::Ref<engine::SceneObject> panel_;
    engine::Ref<engine::TextRenderer> text_;
    int frames_ = 0;
    double nextText_ = 0, lastText_ = 0;
};

}  // namespace TandrelRudivirod::Presentation::Helpers
