/*
 * Turns the text of an opened link into a DeepLink and keeps the latest one. The constructor
 * registers the listener; from then on a link goes through OnLinkActivated to Read, which splits
 * its query into arguments and opens known wrappers. The new link replaces the former one as a
 * whole, including a promo that was set by hand.
 */
#include "client/features/online/deep_linking_service.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/text/unicode_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "engine/app/application.h"
#include "engine/data/json.h"
#include "engine/ports/opened_links.h"

namespace Kestrow::SDK::Services::DeepLinking {
namespace {

using Arguments = std::map<std::string, std::string>;
using Diagnostics::CoreLogger;

// Text that can't be parsed gives an empty map, so the lookups in Read find nothing instead of
// failing.
Arguments ReadArguments(std::string_view text) {
    using namespace UriExtensions::UriUtils;
    const auto uri = TryParseUri(EscapeWhatIsLeft(text));
    return uri ? TryParseQueryArgs(*uri) : Arguments();
}

/// What a social network hands over about the link.
std::string ReadTarget(const std::string& json) {
    const auto table = engine::ParseJsonTable(json);
    return table ? KestrowLib::Extensions::MiscExt::GetString(*table, "target_url") : std::string();
}

std::string FromHtml(const std::string& text) { return Extensions::UnicodeExtensions::FromHtmlEncodeToString(text); }
std::string AsItIs(const std::string& text) { return text; }

}  // namespace

DeepLinkingService::DeepLinkingService() {
    SetCurrent(this);
    using Listener = engine::OpenedLinks::Listener;
    engine::Application::Current().Get<engine::OpenedLinks>().SetListener(
        Listener::Of<&DeepLinkingService::OnLinkActivated>(this));
}

void DeepLinkingService::OnLinkActivated(const std::string& text) {
    CoreLogger::DeepLinking().Debug()("Deeplink received, URL: {0},", text);
    link_ = Read(text);
    isSentToGameServer_ = false;
    // Comes last, so that a listener that asks for the current link or for the sent flag already
    // gets the new state.
    OnDeepLinkProcessed.InvokeSafe();
}

KestrowLib::DeepLink DeepLinkingService::Read(std::string_view text) {
    Arguments arguments = ReadArguments(text);
    const struct {
        const char* key;
        std::string (*unwrap)(const std::string& value);
    } wrappers[] = {{"af_dp", FromHtml}, {"target_url", AsItIs}, {"al_applink_data", ReadTarget}};
    // Each wrapper is tried once, in this order, on what the one before has left: a target_url
    // inside af_dp is opened, an af_dp inside target_url is not. Opening replaces all arguments.
    // With kwPromo=A beside a target_url that holds kwPromo=B, the link gets B.
    for (const auto& [key, unwrap] : wrappers) {
        const auto wrapped = arguments.find(key);
        if (wrapped == arguments.end()) continue;
        CoreLogger::DeepLinking().Debug()("{0}:{1}", key, wrapped->second);
        // The right side is finished before the map is overwritten; after this line the iterator
        // wrapped is no longer valid.
        arguments = ReadArguments(unwrap(wrapped->second));
    }
    const auto find = [&arguments](const char* key) {
        const auto found = arguments.find(key);
        return found == arguments.end() ? std::nullopt : std::optional(found->second);
    };
    return {find("kwAffiliate"),  find("kwPromo"), find("kwMatch"),
            find("kwFriendLink"), find("brand"),   find("kwCampaign")};
}

}  // namespace Kestrow::SDK::Services::DeepLinking
