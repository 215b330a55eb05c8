/*
 * Shows the announcements of a match as popups, one class at a time from its own queue. Speak
 * opens a popup at once or lets the message wait while one of that type is open, and each popup
 * that dies starts the next message in OnDie. The queue travels by reference from Speak through
 * the loading callback into the popup, so it has to outlive them; Announcer keeps it with the
 * application. The scene is looked up anew for each message, and outside a match nothing is shown.
 */
#include "client/screens/legacy_ui/controls/announcer.h"

#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

/// The scene, if it is a match of the older family.
Node* MatchScene() {
    auto* scene = CurrentScene::Get();
    return scene && scene->BaseScene().IsGame() ? dynamic_cast<Node*>(&scene->Host()) : nullptr;
}

}  // namespace

void AnnouncerBase::Describe(engine::ClassBuilder<AnnouncerBase>& type) { type.Base<Popup>(); }

void AnnouncerBase::Speak(const engine::Type& type, Queue& waiting, EPendingMessage message) {
    if (!MatchScene()) return;
    if (IsPopupOpen(type))
        waiting.push_back(std::move(message));
    else
        SpeakNow(type, waiting, std::move(message));
}

void AnnouncerBase::SpeakNow(const engine::Type& type, Queue& waiting, EPendingMessage message) {
    Node* scene = MatchScene();
    // The queue outlives the scene, so whatever still waits when the match is gone is dropped here
    // rather than told in the next one.
    if (!scene) return waiting.clear();
    // Runs before the delay, when there is no popup yet; that is why this delegate gets none,
    // unlike OnOpen and OnClose.
    message.OnStartShow();
    if (message.ShowDelay <= 0) return Open(type, waiting, message);
    // The scene runs the delay because the popup doesn't exist yet. The message is copied into the
    // callback, while type and queue are held by reference and must still be there when it fires.
    scene->RunAction(
        NodeActionDelay::Create(message.ShowDelay)->OnFinish({*scene, [&type, &waiting, message](NodeAction&) {
                                                                  Open(type, waiting, message);
                                                              }}));
}

void AnnouncerBase::Open(const engine::Type& type, Queue& waiting, const EPendingMessage& message) {
    ClosePopup(type);
    PopupRequest request;
    request.type = &type;
    request.root = GameRoot();
    // Loading may end after this function has returned, so the message is captured by value. The
    // popup also gets the queue, without which OnDie couldn't go on to the next message. The
    // template must hold an AnnouncerBase, or the cast to a reference throws.
    request.onPopupLoaded = PopupRequest::Callback::Free([&waiting, message](Popup& popup) {
        auto& announcer = dynamic_cast<AnnouncerBase&>(popup);
        announcer.waiting_ = &waiting;
        announcer.Init(message);
    });
    Request(std::move(request));
}

void AnnouncerBase::OnAwake() {
    Popup::OnAwake();
    spriteDude_ = GetChildSprite("SpriteDude");
    speakerPanel_ = GetChildTransform("SpeakerPanel");
    labelMessage_ = GetChildLabel("LabelMessage");
}

// Has to come before IntroTween, which takes the sound, the lifetime and OnOpen from message_.
// Children that the template lacks are passed over.
void AnnouncerBase::Init(EPendingMessage message) {
    message_ = std::move(message);
    if (labelMessage_) labelMessage_->SetText(message_.Message);
    ApplyDim = message_.ApplyDim;
    SetEatingInput(message_.EatInput);
    if (message_.SpeakerPosition && speakerPanel_) speakerPanel_->SetPosition(message_.SpeakerPosition->Position());
    if (spriteDude_) spriteDude_->Object().SetActive(message_.ShowDude);
}

void AnnouncerBase::IntroTween() {
    constexpr float SecondsToSound = 0.8f;
    Popup::IntroTween();
    // Sound and closing are both timed from here: with the default LifeTime of 2 the sound starts
    // at 0.8 seconds and has 1.2 left. A shorter life than 0.8 means that PlayAudio finds the
    // popup closing and stays silent.
    if (!message_.Audio.empty() && message_.AudioVolume > 0)
        RunAction(NodeActionDelay::Create(SecondsToSound)->OnFinish({*this, [this](NodeAction&) { PlayAudio(); }}));
    message_.OnOpen(*this);
    RunAction(NodeActionDelay::Create(message_.LifeTime)->OnFinish({*this, [this](NodeAction&) { Close(); }}));
}

void AnnouncerBase::PlayAudio() const {
    if (IsClosing()) return;
    const auto [key, isCommon] = AudioManager::ParseSoundKey(message_.Audio);
    AudioManager::Instance()->PlaySound(key, isCommon, message_.AudioVolume);
}

void AnnouncerBase::OnDie() {
    // The message is moved out and popped first, since SpeakNow may clear the queue. Speak would
    // not do here: it would put the message back at the end if this popup still counted as open.
    // GetType gives the actual class, so the next one uses the same template.
    if (waiting_ && !waiting_->empty()) {
        EPendingMessage next = std::move(waiting_->front());
        waiting_->pop_front();
        SpeakNow(GetType(), *waiting_, std::move(next));
    }
    message_.OnClose(*this);
    Popup::OnDie();
}

}  // namespace KestrowLib
