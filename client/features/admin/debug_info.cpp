/*
 * Keeps one persistent overlay, found by its object name, that shows the active scene's name and
 * the frame rate. A DebugToggleSignal on the signal bus turns its panel on or off. Frames are
 * counted all the time, but the text is written only while the panel is active, at most twice a
 * second.
 */
#include "client/features/admin/debug_info.h"

#include "client/base/core/ioc/active_container.h"
#include "client/screens/content/resources/redirector.h"

namespace TandrelRudivirod::Presentation::Helpers {
namespace {

constexpr double SecondsBetweenTexts = 0.5;

}  // namespace

void DebugInfo::Describe(engine::ClassBuilder<DebugInfo>& type) {
    type.Base<Actor>()
        .Inject(&DebugInfo::signalBusService_)
        .Field("panel", &DebugInfo::panel_)
        .Field("text", &DebugInfo::text_);
}

void DebugInfo::MakeReady() {
    if (engine::Application::Current().Scenes().FindObject("DebugInfo")) return;
    const auto original = KestrowLib::Redirector::LoadResource<engine::SceneObject>("AdminMenu/DebugInfo");
    if (original) KestrowLib::IOC::ActiveContainer::Instantiate(original.get()).MakePersistent();
}

void DebugInfo::Hide() {
    if (auto* const object = engine::Application::Current().Scenes().FindObject("DebugInfo"))
        object->Get<DebugInfo>()->panel_->SetActive(false);
}

void DebugInfo::OnAwake() {
    Actor::OnAwake();
    debugToken_ = signalBusService_->Subscribe<&DebugInfo::OnToggle>(this);
}

void DebugInfo::OnToggle(const DebugToggleSignal& signal) { panel_->SetActive(signal.Enabled); }

void DebugInfo::Frame() {
    ++frames_;
    const double now = engine::RealSeconds();
    if (!panel_->IsActive() || now < nextText_) return;
    // Frames and time both count from the last text, also while the panel is hidden, so they stay
    // in step: 30 frames in 0.5 seconds give 60. The check avoids dividing by zero when the clock
    // still reads 0.
    const int rate = now > lastText_ ? int(std::exchange(frames_, 0) / (now - lastText_) + 0.5) : 0;
    lastText_ = now;
    nextText_ = now + SecondsBetweenTexts;
    text_->SetText(engine::Application::Current().Scenes().Active().Name() + "  " + std::to_string(rate) + "/s");
}

void DebugInfo::OnDie() {
    signalBusService_->Unsubscribe(debugToken_);
    Actor::OnDie();
}

}  // namespace TandrelRudivirod::Presentation::Helpers
