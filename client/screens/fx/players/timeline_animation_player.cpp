/*
 * Plays timelines as animations: TimelineAnimationPlayer picks the PlayableDirector whose timeline
 * is named like an AnimationId, and the director runs its tween sequence together with the tracks
 * on and below its object. Play collects the tracks, Frame hands them the time, and the end or a
 * Stop leads through OnEnded to OnStopped, on which the player starts the next waiting animation.
 * That chain needs OnAwake, which subscribes to OnStopped.
 */
#include "client/screens/fx/players/timeline_animation_player.h"

#include <algorithm>

#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Animation {

using Extensions::StringExtensions::EqualsIgnoreCase;

void PlayableDirector::Describe(engine::ClassBuilder<PlayableDirector>& type) {
    type.Base<TweenSequencer>()
        .Field("timeline", &PlayableDirector::timeline_)
        .Field("signals", &PlayableDirector::signals_);
}

void PlayableDirector::Play(bool loop) {
    SetLoop(loop);
    EndTracks();
    time_ = 0;
    // Collected before Execute, because Complete takes the length of the sequence from playing_.
    for (auto* track : Object().GetAllInTree<TimelineTrack>(true)) playing_.emplace_back(track);
    for (const auto& track : playing_) track->Begin();
    Execute({*this, [this](bool) { OnEnded(); }});
}

void PlayableDirector::Stop() {
    if (!TweenSequencer::IsPlaying()) return;
    TweenSequencer::Stop();
    OnEnded();
}

void PlayableDirector::OnEnded() {
    // Before OnStopped: a listener may play this director again at once, and EndTracks would then
    // end the tracks of the new play.
    EndTracks();
    OnStopped.Invoke();
}

void PlayableDirector::EndTracks() {
    // The list is emptied before the first End, so a later call, such as OnDie after Stop, ends no
    // track twice.
    for (const auto& track : std::exchange(playing_, {}))
        if (track) track->End();
}

void PlayableDirector::Frame() {
    if (playing_.empty()) return;
    const float delta = engine::Application::Current().Clock().Delta();
    // The time grows before the tracks see it, so a clip at 0 is reached in the first frame: with
    // a delta of 0.02 it lies in the span from 0 up to 0.02.
    time_ += delta;
    // Goes through a copy, since a track may set off something that plays or stops this director
    // and so changes playing_.
    for (const auto& track : std::vector(playing_))
        if (track) track->Process(time_, delta);
}

void PlayableDirector::OnDie() {
    EndTracks();
    TweenSequencer::OnDie();
}

void PlayableDirector::Complete(engine::TweenSequence& sequence) const {
    for (const auto& track : playing_) sequence.InsertCall(track->Duration(), [] {});  // it lasts as long as they do
    for (const SignalEmitter& signal : signals_)
        sequence.InsertCall(signal.Time, [self = engine::Ref(this), parameter = signal.Parameter] {
            if (!self) return;
            for (const auto* receiver : self->Object().GetAll<TimelineNotificationReceiver>())
                receiver->OnNotify(parameter);
        });
}

void TimelineNotificationReceiver::OnNotify(const engine::Value& parameter) const {
    if (const auto* text = parameter.If<std::string>()) OnAnimationEvent.Invoke({TIMELINE_EVENT_NAME, *text});
}

void TimelineAnimationPlayer::Describe(engine::ClassBuilder<TimelineAnimationPlayer>& type) {
    type.Base<Actor>().Field("playableDirectors", &TimelineAnimationPlayer::playableDirectors_);
}

void TimelineAnimationPlayer::OnAwake() {
    Actor::OnAwake();
    for (const auto& director : playableDirectors_) {
        if (!director) continue;
        director->OnStopped.AddListener<&TimelineAnimationPlayer::OnPlayableDirectorStopped>(this);
        if (!Extensions::EnumExtensions::TryParse(director->Timeline(), engine::TypeOf<AnimationId>(), true))
            AnimationLogger::Timeline().Error()(
                "Error: Found null AnimationId when creating anim data structures for GameObject: {0}",
                Object().Name());
    }
}

PlayableDirector* TimelineAnimationPlayer::FindDirector(AnimationId id) const {
    // Backwards, so that the last of several directors with the same name wins. The index is
    // unsigned, so it is tested before it is lowered: 3 directors give 2, 1, 0.
    for (std::size_t i = playableDirectors_.size(); i-- > 0;)
        if (const auto& director = playableDirectors_[i];
            director && EqualsIgnoreCase(director->Timeline(), NameOf(id)))
            return director.Get();
    return nullptr;
}

void TimelineAnimationPlayer::Play(AnimationId id, bool loop, int) {
    if (auto* director = FindDirector(id)) return director->Play(loop);
    AnimationLogger::Timeline().Error()("Error finding director for animation {0}", std::string(NameOf(id)));
}

void TimelineAnimationPlayer::PlayQueued(AnimationId id, bool loop, float, int) {
    if (!IsPlaying()) return Play(id, loop);
    animationQueue_.push_back({id, loop});
}

// With an id the queue is kept, so stopping that director lets the next waiting animation begin
// through OnStopped.
void TimelineAnimationPlayer::Stop(std::optional<AnimationId> id) {
    if (!id) animationQueue_.clear();  // else the next one would begin
    for (const auto& director : playableDirectors_)
        if (director && (!id || FindDirector(*id) == director.Get())) director->Stop();
}

bool TimelineAnimationPlayer::IsPlaying() const {
    return std::ranges::any_of(playableDirectors_,
                               [](const auto& director) { return director && director->IsPlaying(); });
}

bool TimelineAnimationPlayer::IsPlaying(AnimationId id) const {
    const auto* director = FindDirector(id);
    return director && director->IsPlaying();
}

void TimelineAnimationPlayer::OnPlayableDirectorStopped() {
    if (animationQueue_.empty())
        return AnimationLogger::Timeline().Error()("Error: Timeline animation queue is empty or null");
    // Copied, as pop_front destroys the item. With B and C waiting behind A, the end of A starts B
    // and leaves C for the end of B.
    const AnimationQueueItem next = animationQueue_.front();
    animationQueue_.pop_front();
    Play(next.id, next.loop);
}

void SignalEmitter::Describe(engine::ClassBuilder<SignalEmitter>& type) {
    type.Field("time", &SignalEmitter::Time).Field("parameter", &SignalEmitter::Parameter);
}

}  // namespace Kestrow::SDK::Animation
