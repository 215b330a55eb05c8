#pragma once

#include <type_traits>

#include "client/base/core/events/global_event_manager.h"
#include "client/servers/settings/i_settings_group.h"
#include "client/servers/settings/settings_changed_event.h"

namespace KestrowLib {

/// A record of settings that belong together, shipped with the game, sent by the server or kept for the player:
///   class AudioUserSettings : public SettingsGroup<AudioUserSettings, AudioUserSettingsChangedEvent> {
///   public:
///       static void Describe(ClassBuilder<AudioUserSettings>& type) {
///           type.With(NameAttribute("audio")).With(SettingAttribute(true)).Field("music", &AudioUserSettings::music_);
///       }
///       bool IsMusicOn() const { return music_; }
///       void SetMusicOn(bool isOn) { SetProperty(music_, isOn); }
///   private:
///       bool music_ = true;
///   };
/// A settings definition registers it, loads it and saves it when it has changed. Everybody else reads
/// AudioUserSettings::Instance() and hears of changes by its event.
template <class Self, class TEvent = NoopChangedEvent<Self>>
class SettingsGroup : public Kestrow::SDK::Serialization::Record<Self, ISettingsGroup> {
public:
    /// None before a definition has registered it.
    static Self* Instance() { return instance_.Get(); }
    /// For reading at any time: before there is one, what a new group holds.
    static const Self& Current() {
        static const Self initial;
        return instance_ ? *instance_ : initial;
    }

    ISettingsGroup& Initialize(ISettingsDefinition& definition) override {
        instance_ = static_cast<Self*>(this);
        return ISettingsGroup::Initialize(definition);
    }

private:
    void SendChangedEvents() override {
        if constexpr (!std::is_same_v<TEvent, NoopChangedEvent<Self>>) {
            Events::GlobalEventManager::TriggerEvent(GlobalSettingsChangedEvent(this->Name(), this));
            if constexpr (!std::is_same_v<TEvent, GlobalSettingsChangedEvent>)
                Events::GlobalEventManager::TriggerEvent(TEvent(this->Name(), static_cast<Self*>(this)));
        }
    }

    static inline engine::Ref<Self> instance_;
};

}  // namespace KestrowLib
