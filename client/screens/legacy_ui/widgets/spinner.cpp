#include "client/screens/legacy_ui/widgets/spinner.h"

#include "engine/app/application.h"

namespace KestrowLib {

using engine::Application;

void Spinner::Describe(engine::ClassBuilder<Spinner>& type) {
    type.Base<Component>()
        .Field("stepAngle", &Spinner::stepAngle_)
        .Field("timeStep", &Spinner::timeStep_)
        .Field("axis", &Spinner::axis_)
        .Field("playOnAwake", &Spinner::playOnAwake_)
        .Field("startWithRandomAngle", &Spinner::startWithRandomAngle_);
}

void Spinner::Created() {
    if (startWithRandomAngle_) Turn(Application::Current().Random().Between(0.f, 360.f));
    if (playOnAwake_) Play();
}

void Spinner::Play() {
    isPlaying_ = true;
    SetEnabled(true);
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void Spinner::Stop() {
    isPlaying_ = false;
    SetEnabled(false);
    UpdateHandlers::UnregisterUpdateCallback(*this);
}

void Spinner::HandleUpdate() {
    const float seconds = Application::Current().Clock().Delta();
    if (timeStep_ <= 0) return Turn(stepAngle_ * seconds);
    time_ += seconds;
    if (time_ < timeStep_) return;
    Turn(stepAngle_);
    time_ = 0;
}

void Spinner::Turn(float degrees) {
    Transform().SetLocalRotation(Transform().LocalRotation() * engine::Rotation::AroundAxis(axis_, degrees));
}

}  // namespace KestrowLib
