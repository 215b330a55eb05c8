#include "client/servers/settings/user_settings_provider.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/json/json_extensions.h"
#include "client/servers/settings/setting_attribute.h"
#include "client/servers/settings/user_config_api_requests.h"

namespace KestrowLib {

using engine::Table;
using Kestrow::SDK::Extensions::JSONExtensions::ToJSONString;
using UserConfigApiRequests::OnError;

void DefaultUserSettingsProvider::Push(const std::string& bucket, const Table& settings, OnPushed onFinished) {
    const auto onSuccess = engine::Delegate<void()>::Free([=] {
        KWLog::L(CommonLogCategories::UserSettings)("Remote user settings {0} updated.", bucket);
        onFinished(true);
    });
    const auto onError = OnError::Free([=](const std::string& error) {
        KWLog::E(CommonLogCategories::UserSettings)("Failed to upload user prefs {0} with error {1}", bucket, error);
        if (IGameClient::Current().IsPlayerAdmin())
            KWLog::E(CommonLogCategories::UserSettings)(" Prefs: {0}", ToJSONString(settings).value_or(""));
        onFinished(false);
    });
    UserConfigApiRequests::PostUserPrefs(bucket, onSuccess, onError, settings);
}

void DefaultUserSettingsProvider::Pull(const std::string& bucket, OnPulled onFinished) {
    const auto onError = OnError::Free([=](const std::string& error) {
        KWLog::E(CommonLogCategories::UserSettings)("Failed to download user prefs: {0}", error);
        onFinished(false, {}, bucket);
    });
    const auto onFound =
        engine::Delegate<void(const Table&)>::Free([=](const Table& answer) { onFinished(true, answer, bucket); });
    const auto onAnswer = engine::Delegate<void(const Table&)>::Free([=](const Table& answer) {
        if (!answer.IsEmpty()) return onFound(answer);
        UserConfigApiRequests::GetUserPrefs(SettingAttribute::BucketWithoutVersion(bucket), onFound, onError);
    });
    UserConfigApiRequests::GetUserPrefs(bucket, onAnswer, onError);
}

}  // namespace KestrowLib
