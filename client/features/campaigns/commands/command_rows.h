#pragma once

#include <functional>
#include <span>
#include <string_view>

#include "client/base/core/neighbours/i_popups.h"
#include "engine/data/value.h"

/// The commands that the game has from the start, by what they are about. See ICampaignManagerCommandProcessor for what
/// they get; whatever is missing there has a default, so that none of them fails.
namespace Kestrow::SDK::Services::Campaign::Commands {

struct Row {
    std::string_view name;
    void (*run)(const engine::Table& content, const engine::Table& data);
};

/// Leads the player to another place, which closes what is open. A campaign that comes to this by itself waits until
/// the player has closed it; whoever has tapped for it, as on a letter, is led there at once. What is in the lobby
/// waits for the end of a match in either case.
void LeadWhenFree(KestrowLib::ScreenMoment moment, bool isPlayersWish, std::function<void()> lead);

/// Shows one of the game's own screens.
std::span<const Row> Screens();
/// The shop, presents and what costs something.
std::span<const Row> Money();
/// The player's account and friends, matches, messages.
std::span<const Row> Play();

}  // namespace Kestrow::SDK::Services::Campaign::Commands
