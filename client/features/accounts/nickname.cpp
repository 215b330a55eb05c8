#include "client/features/accounts/nickname.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/project_settings.h"
#include "engine/culture/regex.h"

namespace KestrowLib {

using Kestrow::SDK::Http::Exceptions::IsRefusal;

std::string Nickname::Clean(const std::string& typed, std::size_t maxLength) {
    static const engine::Regex Others("[^a-zA-Z0-9|._-]+");
    const std::string name = Others.Replace(typed.substr(0, typed.find_last_not_of('|') + 1), "");
    return name.substr(0, maxLength);
}

void ChangeNicknameGuestModel::Describe(ClassBuilder<ChangeNicknameGuestModel>& type) {
    type.Field("nickname", &ChangeNicknameGuestModel::Nickname).Field("valid", &ChangeNicknameGuestModel::Valid);
}

engine::Task<ChangeNicknameGuestModel> ChangeNicknameGuestManager::ChangeGuestNickname(std::string name) {
    const std::string path = RESTClient::MakePath(
        "/user/changenicknameguest/{0}/{1}", {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
    const engine::Table query{{"nickname", name}};
    for (bool isRepeated = false;; isRepeated = true) {
        try {
            co_return co_await Backend::Get<ChangeNicknameGuestModel>(path, query);
        } catch (const engine::OperationCanceledException&) {
            throw;  // somebody else plays by now
        } catch (const std::exception& error) {
            Kestrow::SDK::Diagnostics::CoreLogger::Http().Error()("Error changing nickname: {0}", error.what());
            if (isRepeated || IsRefusal(error)) throw;
        }
    }
}

const char* ChangeNicknameGuestManager::TextFor(const std::exception& error) {
    return IsRefusal(error) ? "PopupChangeNick.warning" : "LostAnswer.Unknown";
}

}  // namespace KestrowLib
