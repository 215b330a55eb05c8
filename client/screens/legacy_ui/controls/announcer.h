#pragma once

#include <deque>

#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/app/application.h"

namespace KestrowLib {

/// Something short that a match says to the player: a text, perhaps with a speaker and a sound, for a few seconds. Each
/// kind has a class of its own and a template of that name, and shows one announcement after the other:
///   class AnnouncerDude : public Announcer<AnnouncerDude> {
///       static void Describe(engine::ClassBuilder<AnnouncerDude>& type) { type.Base<AnnouncerBase>(); }
///   };
///   AnnouncerDude::Speak({.Message = "Match.LastRound"_text, .Audio = "Common/Audio/pointsAdded"});
/// Children that it knows: "LabelMessage", "SpriteDude" and "SpeakerPanel".
class AnnouncerBase : public Popup {
public:
    struct EPendingMessage {
        std::string Message;
        std::string Audio = {};  ///< see AudioManager::ParseSoundKey
        float AudioVolume = 0.5f;
        float ShowDelay = 0;  ///< seconds
        float LifeTime = 2;
        bool ShowDude = true;
        bool ApplyDim = true;
        bool EatInput = true;
        engine::Ref<engine::Transform> SpeakerPosition = {};  ///< where the speaker stands
        engine::Delegate<void()> OnStartShow = {};            ///< before the delay
        engine::Delegate<void(AnnouncerBase&)> OnOpen = {}, OnClose = {};
    };

    static void Describe(engine::ClassBuilder<AnnouncerBase>& type);

    void Init(EPendingMessage message);
    const EPendingMessage& Message() const { return message_; }

    bool CheckOutside(engine::Vec2) const override { return true; }
    void IntroTween() override;

protected:
    void OnAwake() override;
    float DimAmount() const override { return 0.6f; }
    void OnDie() override;

    /// Of one class, in the order in which they were asked for.
    using Queue = std::deque<EPendingMessage>;
    static void Speak(const engine::Type& type, Queue& waiting, EPendingMessage message);

private:
    static void SpeakNow(const engine::Type& type, Queue& waiting, EPendingMessage message);
    static void Open(const engine::Type& type, Queue& waiting, const EPendingMessage& message);
    void PlayAudio() const;

    EPendingMessage message_;
    Queue* waiting_ = nullptr;
    engine::Ref<engine::SpriteRenderer> spriteDude_;
    engine::Ref<engine::Transform> speakerPanel_;
    engine::Ref<engine::TextRenderer> labelMessage_;
};

template <class T>
class Announcer : public AnnouncerBase {
public:
    /// In a match; elsewhere nobody hears it.
    static void Speak(EPendingMessage message) {
        struct Waiting {
            Queue queue;
        };
        AnnouncerBase::Speak(engine::TypeOf<T>(), engine::Application::Current().Get<Waiting>().queue,
                             std::move(message));
    }
};

}  // namespace KestrowLib
