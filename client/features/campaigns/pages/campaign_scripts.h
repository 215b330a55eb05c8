#pragma once

#include <string>

#include "engine/data/value.h"

/// What the game says to the page of campaigns, as scripts that the page runs.
namespace Kestrow::SDK::Campaign::CampaignWebViewUtils {

/// Where the page lies: on the server of the static content.
std::string BuildURL();

/// The script that hands a page all steps of a campaign: `decisions` is their JSON.
std::string BuildStringCarrousel(const std::string& decisions, const engine::Table& metaData);
std::string BuildStringActionDecision(std::int32_t decision);
/// What it has asked about a pack.
std::string BuildStringPackUpdateRequest(std::int32_t decision, const engine::Table& data);
/// Any of these, so that the page tells by this name how it went.
std::string BuildStringJavaScript(const std::string& code, const std::string& zoneId);
inline constexpr const char* AskForNextMessage = "askForNextMessage();";

}  // namespace Kestrow::SDK::Campaign::CampaignWebViewUtils
