/*
 * Decides what a web address may do: be shown in the game, command it, or receive the login.
 * Addresses are compared by origin, never by a part of their text, and what has no usable origin
 * matches nothing. The hosts come from the settings, the game's own servers and the backend
 * endpoints. Apply hands IsKnown to the engine as the rule for showing pages.
 */
#include "client/screens/web_pages/web_page_settings.h"

#include <algorithm>

#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/uri_utils.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/ui/web_view.h"
#include "engine/web/web_address.h"

namespace KestrowLib::Settings {
namespace {

using Kestrow::SDK::UriExtensions::Uri;

/// Scheme, host and port; empty for what has none. Somebody's name before the host hides where an address leads.
std::string OriginOf(const std::string& address) {
    const auto uri = Uri::Parse(address);
    if (!uri || !uri->authority || uri->authority->empty() || uri->authority->find('@') != std::string::npos) return {};
    if (uri->scheme != "http" && uri->scheme != "https") return {};
    return uri->scheme + "://" + engine::Culture::Invariant().ToLower(*uri->authority);
}

bool IsSameOrigin(const std::string& a, const std::string& b) {
    const std::string origin = OriginOf(a);
    // Two addresses without an origin both give an empty text, and must not count as the same.
    return !origin.empty() && origin == OriginOf(b);
}

bool Fits(const std::string& origin, const std::string& host) {
    constexpr std::string_view Scheme = "https://";
    if (!origin.starts_with(Scheme) || host.empty()) return false;
    const std::string_view name = std::string_view(origin).substr(Scheme.size());
    // "*.example.com" fits "a.example.com" but not "example.com", since the dot is compared too.
    // Only the origin is in lower case, so hosts must be written that way, and with the port if
    // there is one.
    return host.starts_with("*.") ? name.ends_with(std::string_view(host).substr(1)) : name == host;
}

bool IsOfContentServer(const std::string& address) {
    return IsSameOrigin(address, Kestrow::SDK::UriExtensions::UriUtils::GetCDNUrl());
}

/// By https, or from this very device.
bool IsSafeOnItsWay(const std::string& address) {
    const auto page = engine::WebAddress::Parse(address);
    return page && (page->scheme == "https" || page->IsLoopback());
}

bool IsOneOf(const std::vector<std::string>& hosts, const std::string& origin) {
    return std::ranges::any_of(hosts, [&](const std::string& host) { return Fits(origin, host); });
}

}  // namespace

void WebPageSettings::Describe(ClassBuilder<WebPageSettings>& type) {
    type.With(NameAttribute("WebPages"))
        .Field("hosts", &WebPageSettings::Hosts)
        .Field("login_hosts", &WebPageSettings::LoginHosts)
        .Field("maker_host", &WebPageSettings::makerHost_);
}

std::string WebPageSettings::MakerHost() {
    const std::string& host = Current().makerHost_;
    return host.empty() ? ProjectSettings::GetGameHost() : host;
}

void WebPageSettings::OpenMakerPage(const std::string& key) {
    Utils::OpenInBrowser(ILocales::Current().Get(key, {MakerHost()}));
}

bool WebPageSettings::MayCommandGame(const std::string& address) {
    // Stricter than IsKnown: being a listed host isn't enough.
    return IsOfContentServer(address) && IsSafeOnItsWay(address);
}

bool WebPageSettings::MayGetLogin(const std::string& address) {
    const auto page = engine::WebAddress::Parse(address);
    const auto game = engine::WebAddress::Parse(ProjectSettings::GetGameHost());
    // For the game's own origin the way there decides alone, and the list isn't asked. Listed
    // hosts need https, which Fits demands.
    if (page && game && page->HasOriginOf(*game)) return IsSafeOnItsWay(address);
    return IsOneOf(Current().LoginHosts, OriginOf(address));
}

bool WebPageSettings::IsKnown(const std::string& address) {
    const std::string origin = OriginOf(address);
    if (origin.empty()) return false;
    if (IsSameOrigin(address, ProjectSettings::GetGameHost()) || IsSameOrigin(address, MakerHost()) ||
        IsOfContentServer(address))
        return true;
    // Endpoints whose value isn't a text are passed over.
    for (const auto& [name, endpoint] : IBackendEndpoints::Current().Endpoints())
        if (const auto* server = endpoint.If<std::string>(); server && IsSameOrigin(address, *server)) return true;
    return IsOneOf(Current().Hosts, origin) || IsOneOf(Current().LoginHosts, origin);
}

void WebPageSettings::Apply() {
    // The rules keep plain pointers to static functions, so settings are read anew at each
    // question.
    engine::WebRules& rules = engine::Application::Current().Get<engine::WebRules>();
    rules.mayShow = &WebPageSettings::IsKnown;
    rules.openOutside = &Utils::OpenInBrowser;
}

}  // namespace KestrowLib::Settings
