#pragma once

#include <memory>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "engine/assets/data_asset.h"

namespace Kestrow::SDK::Audio {

/// The sound of one thing that happens to a button; empty for none.
struct UIAudioPresetKey {
    static void Describe(engine::ClassBuilder<UIAudioPresetKey>& type);
    std::string Key;
};

/// How a kind of buttons sounds.
struct UIAudioPreset {
    static void Describe(engine::ClassBuilder<UIAudioPreset>& type);
    UIAudioPresetKey OnClick, OnEnter, OnExit, OnDown, OnUp;
};

/// One for many buttons: {"class": "UIAudioPresetAsset", "uiAudioPreset": {"onClick": {"key": "…"}}}
class UIAudioPresetAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<UIAudioPresetAsset>& type);
    const Audio::UIAudioPreset& UIAudioPreset() const { return preset_; }

private:
    Audio::UIAudioPreset preset_;
};

/// How this game sounds where nobody says otherwise.
class IAudioSettingsProvider : public KestrowLib::IOC::IService {
public:
    /// May be none.
    virtual std::shared_ptr<UIAudioPresetAsset> DefaultUIAudioPreset() = 0;
};
class AudioSettingsProvider : public IAudioSettingsProvider {
public:
    std::shared_ptr<UIAudioPresetAsset> DefaultUIAudioPreset() override;
};

/// The shouter of the scene that is on, for what takes its services from the container. None, and no callback, without
/// a scene.
class IShouterService : public KestrowLib::IOC::IService {
public:
    virtual engine::AudioSource* Shout(const KestrowLib::ShoutKey& shout,
                                       KestrowLib::IShouter::OnFinished onFinished = {}, float timeOut = -1,
                                       bool fadeInOut = false) = 0;
};
class ShouterService : public IShouterService {
public:
    engine::AudioSource* Shout(const KestrowLib::ShoutKey& shout, KestrowLib::IShouter::OnFinished onFinished,
                               float timeOut, bool fadeInOut) override;
};

/// The sounds of buttons. Without a preset of their own they have those of the game.
class IUIAudioService : public KestrowLib::IOC::IService {
public:
    virtual void PlayOnClick(const UIAudioPreset* preset = nullptr) = 0;
    virtual void PlayOnDown(const UIAudioPreset* preset = nullptr) = 0;
    virtual void PlayOnEnter(const UIAudioPreset* preset = nullptr) = 0;
    virtual void PlayOnExit(const UIAudioPreset* preset = nullptr) = 0;
    virtual void PlayOnUp(const UIAudioPreset* preset = nullptr) = 0;
};
class UIAudioServiceAdapter : public IUIAudioService {
public:
    static void Describe(engine::ClassBuilder<UIAudioServiceAdapter>& type);

    void PlayOnClick(const UIAudioPreset* preset) override { Play(preset, &UIAudioPreset::OnClick); }
    void PlayOnDown(const UIAudioPreset* preset) override { Play(preset, &UIAudioPreset::OnDown); }
    void PlayOnEnter(const UIAudioPreset* preset) override { Play(preset, &UIAudioPreset::OnEnter); }
    void PlayOnExit(const UIAudioPreset* preset) override { Play(preset, &UIAudioPreset::OnExit); }
    void PlayOnUp(const UIAudioPreset* preset) override { Play(preset, &UIAudioPreset::OnUp); }

private:
    void Play(const UIAudioPreset* preset, UIAudioPresetKey UIAudioPreset::*moment);

    KestrowLib::IOC::ServiceBridge<IAudioSettingsProvider> audioSettingsProvider_;
    KestrowLib::IOC::ServiceBridge<IShouterService> shouterService_;
    std::shared_ptr<UIAudioPresetAsset> default_;
};

}  // namespace Kestrow::SDK::Audio
