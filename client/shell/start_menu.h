#pragma once

#include "client/core/behaviour/actor.h"
#include "client/core/ioc/service_bridge.h"
#include "client/core/react/i_signal_bus.h"
#include "client/shell/choice_row.h"
#include "client/shell/guest_session.h"
#include "client/shell/progress_bar.h"
#include "client/shell/start_signals.h"
#include "engine/render/canvas.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The front of the game: a bar while it starts, then the choice of a game and a table.
class StartMenu : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<StartMenu>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnProgress(const StartProgressSignal& signal);
    void OnPlay();

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Application::IGuestSession> session_;
    engine::Ref<ProgressBar> progress_;
    engine::Ref<engine::CanvasGroup> menu_;
    engine::Ref<engine::TextRenderer> message_;
    engine::Ref<engine::TextRenderer> version_;
    engine::Ref<ChoiceRow> games_;
    engine::Ref<ChoiceRow> tables_;
    engine::Ref<engine::TapButton> play_;
    bool open_ = false;
};

}  // namespace TandrelRudivirod::Presentation
