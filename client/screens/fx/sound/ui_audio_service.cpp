/*
 * Brings the events of a button to the shouter. The adapter picks a preset, its own or the default
 * of the project, takes the key for the event from it and hands that to the shouter service, which
 * passes it to the shouter of the current scene.
 */
#include "client/screens/fx/sound/ui_audio_service.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Audio {

void UIAudioPreset::Describe(engine::ClassBuilder<UIAudioPreset>& type) {
    type.Field("onClick", &UIAudioPreset::OnClick)
        .Field("onEnter", &UIAudioPreset::OnEnter)
        .Field("onExit", &UIAudioPreset::OnExit)
        .Field("onDown", &UIAudioPreset::OnDown)
        .Field("onUp", &UIAudioPreset::OnUp);
}

std::shared_ptr<UIAudioPresetAsset> AudioSettingsProvider::DefaultUIAudioPreset() {
    const std::string& path = KestrowLib::ProjectSettings::DefaultUIAudioPreset();
    return path.empty() ? nullptr : engine::Application::Current().Assets().Load<UIAudioPresetAsset>(path);
}

engine::AudioSource* ShouterService::Shout(const KestrowLib::ShoutKey& shout,
                                           KestrowLib::IShouter::OnFinished onFinished, float timeOut, bool fadeInOut) {
    if (!KestrowLib::ICurrentScene::HasCurrent()) return nullptr;
    return KestrowLib::IShouter::Current().Shout(shout, std::move(onFinished), timeOut, fadeInOut);
}

void UIAudioServiceAdapter::Describe(engine::ClassBuilder<UIAudioServiceAdapter>& type) {
    type.Inject(&UIAudioServiceAdapter::audioSettingsProvider_).Inject(&UIAudioServiceAdapter::shouterService_);
}

// The member pointer selects the event, so that the five public methods share the fallback and the
// check for an empty key.
void UIAudioServiceAdapter::Play(const UIAudioPreset* preset, UIAudioPresetKey UIAudioPreset::*moment) {
    if (!preset) {
        // Loaded at the first need and then kept. A failed load isn't remembered: the next call
        // without a preset tries again and logs again.
        if (!default_) default_ = audioSettingsProvider_->DefaultUIAudioPreset();
        if (!default_)
            return Diagnostics::CoreLogger::UI().Error()(
                "There is no default UI audio preset defined in Project Settings (Kestrow -> Game -> Game Settings -> "
                "UI Audio -> Default UI Audio Preset)");
        preset = &default_->UIAudioPreset();
    }
    // An empty key means silence. A preset that was passed in doesn't fall back to the default for
    // an event that it leaves empty.
    if (const std::string& key = (preset->*moment).Key; !key.empty()) shouterService_->Shout(key);
}

void UIAudioPresetKey::Describe(engine::ClassBuilder<UIAudioPresetKey>& type) {
    type.Field("key", &UIAudioPresetKey::Key);
}

void UIAudioPresetAsset::Describe(engine::ClassBuilder<UIAudioPresetAsset>& type) {
    type.Base<DataAsset>().Field("uiAudioPreset", &UIAudioPresetAsset::preset_);
}

}  // namespace Kestrow::SDK::Audio
