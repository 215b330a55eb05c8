#pragma once

#include "client/shell/neighbours/i_start_content.h"

namespace KestrowLib {

/// Gives the start of the game its pictures and bundles.
class StartContent : public IStartContent {
public:
    void Initialize(const std::string& scene) override;
    void ForgetBundles() override;

    bool HasMasterBundle(const std::string& name) const override;
    void PreloadMasterBundle(const std::string& name, engine::Delegate<void(float)> onProgress,
                             engine::Delegate<void(const std::string& error, bool cancelled)> onFinished) override;
    std::string PlayerVersion() const override;
    void SetUpAddressables(DeployMode mode, const std::string& url, const std::string& hash,
                           engine::Delegate<void()> onFinished) override;
    void PreloadPicture(const std::string& path, engine::Delegate<void(bool)> onFinished) override;
};

}  // namespace KestrowLib
