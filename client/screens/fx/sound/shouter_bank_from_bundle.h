#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/screens/content/scene_content.h"
#include "client/screens/fx/sound/shouter_bank.h"
#include "client/screens/fx/sound/sound_manager.h"

namespace KestrowLib {

class CommonShouterBankFromBundle;

/// Lies beside a BundleDescriptor, on a template of a content bundle or of the game itself, and says which of its clips
/// belong to which key:
///   {"class": "ZuruvevShouterBankBundle", "shouterBank": {"kestrowlib.commonshouterkeys.buttonclick": "tap_1;tap_2"}}
class ShouterBankBundle : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ShouterBankBundle>& type);

    /// In lower case: those of all games, and of this one.
    std::vector<std::string> GetKeys() const;
    /// The names of a key's clips.
    std::vector<std::string> GetBank(const std::string& key) const;

    /// Has the bank that was made of it taken out of the shouter.
    void Unregister();
    void SetBank(CommonShouterBankFromBundle& bank) { bank_ = &bank; }

protected:
    virtual std::vector<std::string> GetBankKeys() const { return {}; }
    void Destroyed() override { Unregister(); }

private:
    engine::Table shouterBank_;
    engine::Ref<CommonShouterBankFromBundle> bank_;
};

/// Sounds of content that comes and goes. Holds the clips while it is registered.
class CommonShouterBankFromBundle : public ShouterBank {
public:
    explicit CommonShouterBankFromBundle(ShouterBankBundle* bundle);

    std::vector<std::string> GetKeys() const override;
    int GetNumClipsForShout(const ShoutKey& key) const override;
    std::string ToString() const override;
    void OnBundleDestroyed();

    /// Of a packaged template by its path, or of a loaded bundle by its name. None when it has no sounds.
    static std::shared_ptr<CommonShouterBankFromBundle> CreateOrNull(const std::string& bankName);
    static std::shared_ptr<CommonShouterBankFromBundle> CreateOrNull(
        const std::shared_ptr<engine::SceneObject>& holder);

protected:
    bool InitBank() override;
    void CleanupBank() override { audioCache_.clear(); }
    Clip LoadClip(const std::string& key, std::size_t index) const override { return audioCache_.at(key)[index]; }

private:
    engine::Ref<ShouterBankBundle> bundle_;
    std::shared_ptr<const engine::SceneObject> holder_;  ///< the template that the bundle's component lies on
    std::string name_;
    std::map<std::string, std::vector<Clip>> audioCache_;
};

/// The sounds that came with the content of the scene.
class SceneSounds : public ISceneSounds {
public:
    SceneSounds() { SetCurrent(this); }
    engine::Task<> Open(std::vector<std::string> bundles,
                        std::vector<std::shared_ptr<engine::SceneObject>> templates) override;
    void Release() override;

private:
    std::vector<IShouter::Bank> banks_;
};

}  // namespace KestrowLib

namespace TandrelRudivirod::Application::Shouter {

class ZuruvevShouterBankBundle : public KestrowLib::ShouterBankBundle {
public:
    static void Describe(engine::ClassBuilder<ZuruvevShouterBankBundle>& type);

protected:
    std::vector<std::string> GetBankKeys() const override {
        return KestrowLib::Extensions::MiscExt::EnumNames<ZuruvevShouterKeys>();
    }
};

}  // namespace TandrelRudivirod::Application::Shouter
