#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// What the start of the game wants of those who fetch content. Until somebody does there is none, and nothing to wait
/// for. Every callback comes once.
class IStartContent : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IStartContent>& type);
    ~IStartContent() override = 0;

    /// Which catalogue of addressable content is used.
    enum class DeployMode { Pre, Pro };

    /// The servers have said where content is. The scene is the one that is on.
    virtual void Initialize(const std::string& /*scene*/) {}
    /// The game was updated: nothing that an older version has stored fits any more.
    virtual void ForgetBundles() {}

    virtual bool HasMasterBundle(const std::string& /*name*/) const { return false; }
    /// To the disk only. The error is empty for a success; a cancelled download is none.
    virtual void PreloadMasterBundle(const std::string& /*name*/, engine::Delegate<void(float)> /*onProgress*/,
                                     engine::Delegate<void(const std::string& error, bool cancelled)> onFinished) {
        onFinished({}, false);
    }

    /// The version that catalogues are made for; empty when this build takes no addressable content.
    virtual std::string PlayerVersion() const { return {}; }
    virtual void SetUpAddressables(DeployMode, const std::string& /*url*/, const std::string& /*hash*/,
                                   engine::Delegate<void()> onFinished) {
        onFinished();
    }

    /// Into the cache of downloads, for this version of the game. Tells whether it is there.
    virtual void PreloadPicture(const std::string& /*path*/, engine::Delegate<void(bool)> onFinished) {
        onFinished(false);
    }
};

/// A component that shows a picture of the content server.
class IRemotePicture {
public:
    virtual ~IRemotePicture() = default;
    /// Tells whether it is seen. Without it the component shows what it showed before.
    virtual void ShowPicture(const std::string& path, engine::Delegate<void(bool)> onShown) = 0;
    /// The one in the player's language.
    virtual void ShowLocalizedPicture(const std::string& path, engine::Delegate<void(bool)> onShown);
    /// Seconds in which it appears, and fades away; 0: at once.
    virtual float FadeSeconds() const { return 0; }
};

}  // namespace KestrowLib
