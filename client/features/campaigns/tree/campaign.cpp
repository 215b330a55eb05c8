#include "client/features/campaigns/tree/campaign.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/string_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/settings/project_settings.h"
#include "engine/data/json.h"

namespace Kestrow::SDK::Campaign::Actors {
namespace {

using engine::EngineException;
using Extensions::StringExtensions::ReplaceAll;
using KestrowLib::ProjectSettings;

/// The one that the scheme has anyway.
void DropUsualPort(UriExtensions::Uri& address) {
    const std::string_view port = address.scheme == "https" ? ":443" : ":80";
    if (address.authority->ends_with(port)) address.authority->resize(address.authority->size() - port.size());
}

}  // namespace

std::string GetHtmlActionUrl(std::string urlTemplate, const std::string& token, const engine::Table& clientData) {
    using namespace UriExtensions;
    urlTemplate = ReplaceAll(urlTemplate, "{gameName}", UriUtils::EscapeDataString(ProjectSettings::GetGameName()));
    urlTemplate =
        ReplaceAll(urlTemplate, "{environment}", UriUtils::EscapeDataString(ProjectSettings::GetEnvironmentLabel()));
    auto address = Uri::Parse(ProjectSettings::GetGameHost() + urlTemplate);
    if (!address || !address->authority || !KestrowLib::Settings::WebPageSettings::MayGetLogin(address->ToString()))
        throw EngineException("The page '" + urlTemplate + "' isn't one of the game");

    engine::Table query;
    for (const auto& [name, value] : UriUtils::TryParseQueryArgs(*address)) query.Set(name, value);
    query.Set("kestrowToken", token);
    if (!clientData.IsEmpty())
        query.Set("clientData", Extensions::JSONExtensions::ToJSONString(clientData).value_or("{}"));
    address->query = KestrowLib::Extensions::MiscExt::ToPostBody(query);
    DropUsualPort(*address);
    return address->ToString();
}

std::string AsStringJsonArray(const std::vector<const ActionDecision*>& decisions) {
    std::string list;
    for (const ActionDecision* decision : decisions)
        list += (list.empty() ? "{\"id\": " : ",{\"id\": ") + std::to_string(decision->Id) +
                ", \"url\": " + engine::WriteJson(decision->Url).value_or("\"\"") + "}";
    return "[" + list + "]";
}

Campaign::Campaign(CampaignData data, const std::string& token, const engine::Table& clientData)
    : data_(std::move(data)), current_(Build(data_.tree, 1, token, clientData)) {
    for (const auto& decision : decisions_)
        if (decision->Type() == ActionType::HTML) pages_.push_back(decision.get());
    // Whatever follows a step was built before it, so that the first one is the last.
    if (current_->Type() == ActionType::HTML) std::rotate(pages_.begin(), pages_.end() - 1, pages_.end());
}

const ActionDecision* Campaign::Build(const ActionDecisionData& node, int depth, const std::string& token,
                                      const engine::Table& clientData) {
    auto decision = std::make_unique<ActionDecision>();
    decision->Id = node.id;
    decision->Action = data_.GetActionDataById(node.idAction);
    if (!decision->Action)
        throw EngineException("Step " + std::to_string(node.id) + " has no action " + std::to_string(node.idAction));
    if (!node.url.empty()) decision->Url = GetHtmlActionUrl(node.url, token, clientData);
    if (depth == GreatestDepth && !node.ActionDecisions.empty()) throw EngineException("Its steps go too deep");
    for (const auto& [answer, next] : node.ActionDecisions)
        decision->DecisionsToMake[answer] = Build(next, depth + 1, token, clientData);
    if (decisions_.size() == MostDecisions) throw EngineException("It has too many steps");
    return decisions_.emplace_back(std::move(decision)).get();
}

const ActionDecision* Campaign::FindActionDecisionById(std::int32_t id) const {
    const auto found = std::ranges::find(decisions_, id, [](const auto& decision) { return decision->Id; });
    return found == decisions_.end() ? nullptr : found->get();
}

void Campaign::DecisionWasMade(ActionDecisionType answer) {
    if (!current_) return;
    const auto& next = current_->DecisionsToMake;
    auto found = next.find(answer);
    if (found == next.end()) found = next.find(ActionDecisionType::ALL);
    current_ = found == next.end() ? nullptr : found->second;
}

}  // namespace Kestrow::SDK::Campaign::Actors
