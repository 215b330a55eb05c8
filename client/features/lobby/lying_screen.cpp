#include "client/features/lobby/lying_screen.h"

#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"

namespace TandrelRudivirod::Presentation {

void LyingCanvas::Describe(ClassBuilder<LyingCanvas>& type) { type.Base<Actor>().Field("size", &LyingCanvas::size_); }

void LyingCanvas::Frame() {
    const bool lies = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    if (lies_ == lies) return;
    lies_ = lies;
    auto* const canvas = Get<engine::Canvas>();
    if (!canvas) return;
    canvas->SetReferenceSize(lies_ ? size_ : engine::Vec2{720, 1280});
    canvas->Fit();
}

}  // namespace TandrelRudivirod::Presentation
