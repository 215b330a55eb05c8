#pragma once

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "engine/app/application.h"
#include "engine/assets/data_asset.h"

namespace KestrowLib {

/// Base of the settings and parameters that come with the game as data assets:
///   class ParticlesParams : public ScrtiptableAsset<ParticlesParams> { … };
///   const auto fire = ParticlesParams::LoadAsset("Particles/fire");
template <class T>
class ScrtiptableAsset : public engine::DataAsset {
public:
    /// Of the files of this family.
    static constexpr int ASSET_VERSION = 1;
    static constexpr int GetVersion() { return ASSET_VERSION; }

    /// None when there is no such asset where the path leads.
    static std::shared_ptr<T> LoadAsset(const std::string& path) {
        return engine::Application::Current().Assets().Load<T>(IRedirector::Current().Redirect(path));
    }

protected:
    /// All fields of its file are set. What it throws is logged, and the asset counts as loaded.
    virtual void OnAwake() {}
    /// Nobody holds it any more. What it throws is logged as well.
    virtual void OnDie() {}

private:
    void Loaded() final { RunLifeCycle(&ScrtiptableAsset::OnAwake); }
    void Ending() final { RunLifeCycle(&ScrtiptableAsset::OnDie); }
    void RunLifeCycle(void (ScrtiptableAsset::*lifeCycleMethod)()) {
        try {
            (this->*lifeCycleMethod)();
        } catch (...) {
            KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to run LifeCycleMethod");
        }
    }
};

}  // namespace KestrowLib
