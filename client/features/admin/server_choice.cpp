/*
 * Builds the rows that pick a server for the next start and stores the choice in the preferences.
 * The constructor shows two built-in entries, then Fetch asks a configured address for more and
 * Show fills the rows again. An index in the "Which" row is also an index into environments_, so
 * Show sets both together. Saving goes from SaveEnvironment, which asks the server first, to Use,
 * which stores and disconnects. Use and Forget leave a flag behind, and ForgetLoginOfFormerServer
 * acts on it later.
 */
#include "client/features/admin/server_choice.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/util/collections/enumerable_ext.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/admin/general_menu.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

constexpr int ServerListSeconds = 30;
constexpr const char* DemoPrefix = "demo";
// OnServerChosen and SaveEnvironment compare the chosen index with this, not the environment, so
// Show has to keep that entry second.
constexpr int Dev = 1;  ///< its place in the list, where the first is the real one

constexpr const char* ServerHasChanged = "server.changed";
constexpr const char* LoginToken = "kestrowToken";

}  // namespace

// An answer that cannot be parsed and one that is no list are both logged and then read as an
// empty list. For an item with the name "demo3" and the description " blue ", the result is called
// "demo3 (blue)" and counts as Demo.
std::vector<ServerChoice::Server> ServerChoice::Read(const std::string& answer) {
    std::vector<Server> known;
    engine::JsonError error;
    const auto list = engine::ParseJson(answer, engine::JsonNumbers::Exact, &error);
    const auto* const entries = list ? list->If<engine::ValueList>() : nullptr;
    if (!entries)
        KWLog::F(CommonLogCategories::Admin)("Unable to retrieve demo environments from {0} - exception: {1}",
                                             Settings::AdminMenuSettings::Current().BuildServer,
                                             list ? "the answer is no list" : error.message);
    for (const engine::Value& item : Extensions::EnumerableExt::NullToEmpty(entries)) {
        const auto* const entry = item.If<engine::Table>();
        // An item that is no table, or a field that holds no string, reads as empty text, so that
        // one bad entry does not stop the others.
        const auto text = [entry](const char* name) {
            const auto* const found = entry ? (*entry)[name].If<std::string>() : nullptr;
            return found ? *found : std::string();
        };
        const std::string name = text("name"), host = text("web"), description = text("description");
        if (name.empty() || !AdminGameMenu::MayBeLoggedInAt(host)) continue;
        // With blanks only, begin is npos and the name stands alone. For " blue " begin is 1 and
        // end is 4, which gives 4 characters.
        const auto begin = description.find_first_not_of(' '), end = description.find_last_not_of(' ');
        // Found anywhere in the name, but only in lower case.
        const bool isDemo = name.find(DemoPrefix) != std::string::npos;
        known.push_back(
            {begin == description.npos ? name : name + " (" + description.substr(begin, end - begin + 1) + ")", host,
             int(isDemo ? BackOfficeEnvironment::Demo : BackOfficeEnvironment::Production)});
    }
    return known;
}

// Does nothing unless the flag is set. The token is removed from both kinds of storage, and the
// flag goes last, so it stands until both are gone.
void ServerChoice::ForgetLoginOfFormerServer() {
    if (!AdminGameMenu::Get(ServerHasChanged, false)) return;
    for (const bool isSecure : {false, true}) Prefs::DeleteKey(LoginToken, isSecure);
    Prefs::DeleteKey(AdminGameMenu::GetPropKey(ServerHasChanged));
}

void ServerChoice::Forget() {
    const std::string environment = AdminGameMenu::GetPropKey(AdminGameMenu::ENV_PROP),
                      host = AdminGameMenu::GetPropKey(AdminGameMenu::HOST_URL_PROP);
    // Asked before the keys are deleted, as they could not be found afterwards. Where neither was
    // stored the flag is not set here, and the login stays.
    if (Prefs::HasKey(environment) || Prefs::HasKey(host)) AdminGameMenu::Set(ServerHasChanged, true);
    for (const std::string& key : {environment, host, std::string(ProjectSettings::HOST_URL_PROP)})
        Prefs::DeleteKey(key);
}

ServerChoice::ServerChoice(AdminRows& rows) {
    rows.Title("Server, from the next start on");
    server_ = &rows.Add("Which").WithChoice({}, 0).WithButton("Save", {*this, [this] { SaveEnvironment(); }});
    server_->Choice().OnValueChanged.AddListener<&ServerChoice::OnServerChosen>(this);
    host_ = &rows.Add("Address").WithField("").WithButton("Reset", {*this, [this] { ResetEnvironment(); }});
    // Both rows must exist by now: Show writes to them, and OnServerChosen hides or shows the
    // address.
    Show({});
    Fetch();
}

/// The two that are known anyway can be chosen at once, and also when nobody answers.
void ServerChoice::Fetch() {
    const std::string& address = Settings::AdminMenuSettings::Current().BuildServer;
    if (address.empty()) return;
    // The address is captured as a copy, because the answer can come after Fetch has returned.
    // After an error the two built-in entries simply stay.
    const auto answered = [this, address](const WebResponse& response) {
        if (response.HasError())
            KWLog::E(CommonLogCategories::Admin)("Unable to retrieve demo environments from {0} - error: {1}", address,
                                                 response.Error());
        else
            Show(Read(response.Data()));
    };
    HTTPClient::GetStatic(address, {*this, answered}, ServerListSeconds);
}

// A current host that matches no entry is taken as the developer's, and goes into the address
// field.
void ServerChoice::Show(const std::vector<Server>& known) {
    const std::string current = ProjectSettings::GetGameHost();
    environments_ = {{"Production", ProjectSettings::GetGameHost(BackOfficeEnvironment::Production),
                      int(BackOfficeEnvironment::Production)},
                     {"Dev", "", int(BackOfficeEnvironment::Dev)}};
    environments_.insert(environments_.end(), known.begin(), known.end());
    std::vector<std::string> names;
    int chosen = Dev;
    for (const Server& server : environments_) {
        // The size before push_back is the index of this entry: if the third one matches, two
        // names are there and chosen becomes 2. After that the later ones are not compared.
        if (chosen == Dev && Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(server.host, current))
            chosen = int(names.size());
        names.push_back(server.name);
    }
    server_->Choice().SetOptions(names, chosen);
    host_->SetText(chosen == Dev ? current : ProjectSettings::GetGameHost(BackOfficeEnvironment::Dev));
    // Called directly, so the address line is right whether or not SetOptions reports a change.
    OnServerChosen(chosen);
}

/// Only that of a developer can be written by hand.
void ServerChoice::OnServerChosen(int chosen) { host_->Field().Object().Parent()->SetActive(chosen == Dev); }

void ServerChoice::SaveEnvironment() {
    // A negative value, where nothing is chosen, counts as the first entry.
    const int chosen = std::max(0, server_->Choice().Value());
    const Server server = environments_[std::size_t(chosen)];
    const std::string host = chosen == Dev ? host_->Text() : server.host;
    // Without a host there is nobody to ask, so the choice is stored at once.
    if (host.empty()) return Use(server.environment, host);
    if (!AdminGameMenu::MayBeLoggedInAt(host)) return host_->SetLabel("Only https, or this device");
    const auto answered = [this, environment = server.environment, host](const WebResponse& response) {
        server_->EnableButton(true);
        // An answer without an error is not enough, since other servers answer too: it must also
        // give a result hash.
        if (response.HasError() || !response.GetResultHash())
            return host_->SetLabel("No server of the game answers there");
        Use(environment, host);
    };
    // Disabled before the request goes out and enabled first thing in the answer, so no second
    // save starts while one is waiting.
    server_->EnableButton(false);
    HTTPClient::GetStatic(host + "/api/globalProperties", {*this, answered}, ServerListSeconds);
}

// The wipe has to come first, or it would take the new choice and the flag with it. The disconnect
// comes last, when all of it is written.
void ServerChoice::Use(int environment, const std::string& host) {
    Prefs::DeleteAll();  // nobody takes the account of one server to another
    AdminGameMenu::Set(AdminGameMenu::ENV_PROP, environment);
    AdminGameMenu::Set(AdminGameMenu::HOST_URL_PROP, host);
    Prefs::Set(ProjectSettings::HOST_URL_PROP, host);
    AdminGameMenu::Set(ServerHasChanged, true);
    IConnectionStateService::Current().FullDisconnect(false);
}

void ServerChoice::ResetEnvironment() {
    Forget();
    Prefs::ClearPersistentStorage();
    IConnectionStateService::Current().FullDisconnect(false);
}

}  // namespace KestrowLib
