/*
 * Turns the server's player records into seated players and makes their nicknames fit on one line,
 * trimmed and cut to 20 UTF-16 units.
 */
#include "client/servers/net/users/player_status.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/culture/unicode.h"

std::string KestrowLib::PlayerStatusDataWrapper::ShownName() const {
    constexpr std::size_t LongestName = 20;
    std::u16string name = engine::ToUtf16(NickName);
    // Line breaks and control characters turn into spaces before Trim, so those at either end
    // vanish with it.
    for (char16_t& c : name) {
        const bool breaksLine = c < u' ' || (c >= 0x7F && c <= 0x9F) || c == 0x2028 || c == 0x2029;
        if (breaksLine) c = u' ';
    }
    const std::string line = engine::ToUtf8(name);
    const std::string_view whole = engine::Trim(line);
    const std::string_view start = engine::CutToUtf16Length(whole, LongestName);
    // The ellipsis comes on top of the limit: 25 plain letters become 20 and "…".
    return start.size() == whole.size() ? std::string(whole) : std::string(engine::Trim(start)) + "…";
}

void KestrowLib::PlayerStatusDataWrapper::UpdateObject(const ServerObject& source) {
    PlayerId = source.GetInt("playerId", 0);
    Position = source.GetByte("position", 0);
    KestrowId = source.GetLong("kwId", -1);
    NickName = source.GetString("nickname");
    Level = source.GetShort("level", 0);
    IsNpc = source.GetBool("isNpc", false);
    CanAcceptWin = source.GetBool("canAcceptWin", false);
}

void TandrelRudivirod::Domain::Models::PlayerStatus::UpdateObject(const KestrowLib::ServerObject& source) {
    // Read first, then filtered: with Seats at 4, positions 0 to 3 stay and the rest are dropped
    // and logged.
    source.Read("players", Players);
    const auto refused = std::erase_if(Players, [](const auto& player) { return player.Position >= Seats; });
    if (refused > 0)
        KestrowLib::KWLog::W(KestrowLib::CommonLogCategories::GameServer)("{0} players without a seat", int(refused));
}
