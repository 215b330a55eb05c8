#include "client/features/game_client/game_modes.h"

#include <algorithm>
#include <map>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/engine/number_utils.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/game_modes_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"

namespace KestrowLib {
namespace {

constexpr const char* LastModeKey = "lastmode";
constexpr std::int32_t NoMode = -1;

}  // namespace

void GameModes::Describe(engine::ClassBuilder<GameModes>&) {}

void GameModes::PostInjection() { AddEventListener<&GameModes::OnSettingsSynced>(this); }

/// Also when the server couldn't be reached: then the modes are those that it named last.
void GameModes::OnSettingsSynced(const SyncCompleteEvent& event) {
    const bool isFromServer = dynamic_cast<const Settings::IServerSettingsManager*>(event.Manager.Get());
    if (isFromServer && event.State == SyncSettingsState::CompleteSync) InitGameModes();
}

void GameModes::InitGameModes() {
    modes_.clear();
    for (const auto& mode : Settings::GameModesSettings::Current().AvailableModes)
        modes_.push_back(std::make_shared<GameMode>(GameMode::CreateOrEmpty(mode)));
    if (modes_.empty()) modes_.push_back(std::make_shared<GameMode>(GameMode::CreateOrEmpty(engine::Table())));
    std::stable_sort(modes_.begin(), modes_.end(), [](const Mode& a, const Mode& b) { return a->Id < b->Id; });
}

GameModes::Mode GameModes::GetGameMode(std::string_view name) const {
    const auto found = std::find_if(modes_.begin(), modes_.end(), [&](const Mode& mode) { return mode->Name == name; });
    return found == modes_.end() ? nullptr : *found;
}

GameModes::Mode GameModes::GetGameMode(std::int32_t id) const {
    const auto found = std::find_if(modes_.begin(), modes_.end(), [&](const Mode& mode) { return mode->Id == id; });
    return found == modes_.end() ? nullptr : *found;
}

GameModes::Mode GameModes::GetNeighbour(std::int32_t id, int step) const {
    if (modes_.empty()) return std::make_shared<GameMode>(GameMode::CreateOrEmpty(engine::Table()));
    const auto found = std::ranges::find(modes_, id, &GameMode::Id);
    const int place = found == modes_.end() ? 0 : int(found - modes_.begin());
    return modes_[std::size_t(Utils::Mod(place + step, int(modes_.size())))];
}

std::int32_t GameModes::CurrentGameModeId() const {
    const std::int32_t id = Prefs::Get(LastModeKey, NoMode);
    return id < 0 ? GetDefaultGameMode() : id;
}

void GameModes::SetCurrentGameModeId(std::int32_t id) {
    if (id != CurrentGameModeId()) Prefs::Set(LastModeKey, id);
}

GameModes::Mode GameModes::LastGameMode() {
    if (modes_.empty()) return nullptr;  // the player's choice is kept until it can be looked up
    if (const Mode current = GetGameMode(CurrentGameModeId())) return current;
    const Mode substitute = GetGameMode(GetDefaultGameMode());
    SetCurrentGameModeId(substitute ? substitute->Id : NoMode);
    return substitute;
}

std::int32_t GameModes::GetDefaultGameMode(std::int32_t defaultId) const {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    std::map<std::string, std::int32_t> tested, usual;
    for (const auto& mode : Settings::GameModesSettings::Current().DefaultMode) {
        const bool isTested = player && mode.CheckTestAN(*player);
        (isTested ? tested : usual)[mode.Locale] = mode.GameModeId;
    }
    if (tested.empty() && usual.empty()) return defaultId;
    const Locales& locales = Locales::Instance();
    return locales.GetCultureValue(tested, locales.GetCultureValue(usual, defaultId));
}

std::string GameModes::GetLoadingPopupPath() {
    const std::string usual = "PopupLoading";
    const Mode mode = LastGameMode();
    if (!mode || mode->Name.empty()) return usual;
    const std::string own = usual + Extensions::MiscExt::ToTitleCase(mode->Name);
    return Redirector::PopupGameExists(own) || Redirector::PopupExists(own) ? own : usual;
}

}  // namespace KestrowLib
