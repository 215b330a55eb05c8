#include "engine/anim/clip_player.h"

#include <algorithm>

#include "engine/app/application.h"

namespace engine {

void ClipPlayer::Describe(ClassBuilder<ClipPlayer>& type) {
    type.Base<Component>().Field("clips", &ClipPlayer::clips_).Field("playOnStart", &ClipPlayer::playOnStart_);
}

void ClipPlayer::FirstFrame() {
    if (playOnStart_ && !IsPlaying()) Play();
}

void ClipPlayer::Add(Clip clip, std::string name) {
    if (!clip) return;
    if (name.empty()) name = clip->Name();
    std::erase_if(named_, [&](const auto& known) { return known.first == name; });
    named_.emplace_back(std::move(name), std::move(clip));
}

bool ClipPlayer::Play(std::string_view name, float speed) {
    Clip clip = name.empty() ? DefaultClip() : nullptr;
    for (const auto& [added, known] : named_)
        if (!clip && added == name) clip = known;
    for (const Clip& known : clips_)
        if (!clip && known && known->Name() == name) clip = known;
    if (!clip) return false;
    speed_ = speed;
    motion_ = std::make_shared<ClipMotion>(clip, Object());
    motion_->SetTime(speed < 0 ? clip->Length : 0);
    return true;
}

std::string ClipPlayer::Current() const { return motion_ ? motion_->Clip()->Name() : std::string(); }

void ClipPlayer::SetNormalizedTime(float time) {
    if (motion_) motion_->SetTime(time * motion_->Clip()->Length);
}

void ClipPlayer::Frame() {
    const auto moving = motion_;  // an event of the clip may play another one
    if (!moving) return;
    const bool hasEnded = moving->Advance(Application::Current().Clock().Delta() * speed_);
    if (hasEnded && motion_ == moving) Stop();
}

}  // namespace engine
