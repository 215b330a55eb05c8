#pragma once

#include <exception>
#include <string>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/engine/scrtiptable_asset.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

/// Settings that come with the game as one data asset, "settings/<class>.json", which is loaded once:
///   class FacebookSettings : public BaseSettings<FacebookSettings> { … };
///   FacebookSettings::GetInstance().AppId();
template <class T>
class BaseSettings : public ScrtiptableAsset<T> {
public:
    static constexpr int VERSION = 1;

    /// Throws an engine::MissingReferenceException when the game came without it.
    static const T& GetInstance() {
        std::shared_ptr<T>& instance = engine::Application::Current().Get<Cache>().instance;
        if (!instance) instance = ScrtiptableAsset<T>::LoadAsset("settings/" + engine::TypeOf<T>().Name());
        if (!instance) ThrowMissing();
        return *instance;
    }

private:
    struct Cache {
        std::shared_ptr<T> instance;
    };
    [[noreturn]] static void ThrowMissing() {
        const engine::MissingReferenceException error("There are no " + engine::TypeOf<T>().Name());
        KWLog::F(CommonLogCategories::Settings, std::make_exception_ptr(error))("Failed to load settings file");
        throw error;
    }
};

}  // namespace KestrowLib
