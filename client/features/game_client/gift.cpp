#include "client/features/game_client/gift.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

/// In the order of ReasonType.
constexpr const char* GiftReasons[] = {
    "give.admin",        "give.levelUp",        "give.affiliate",          "give.server",
    "give.friend.buy",   "give.friend.payment", "give.friend.inventary",   "give.rankweek.winner",
    "bingo.card.gift",   "give.request",        "restaurant.freespin",     "give.tournament.winner",
    "give.subscription", "give.fastPromo",      "give.luckyBall",          "give.action",
    "give.minigame",     "wof.mysteryPrize",    "tandrelSlots.free.spins", "give.bingotournament.winner"};

Gift::ReasonType ReadGiftReason(const std::string& text) {
    const auto isText = [&](const char* reason) {
        return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(reason, text);
    };
    const auto* const found = std::find_if(std::begin(GiftReasons), std::end(GiftReasons), isText);
    return found == std::end(GiftReasons) ? Gift::ReasonType::Unkown : Gift::ReasonType(found - GiftReasons);
}

/// The text of the reason's own, if the tables have one.
std::string TextOfReason(const char* prefix, const std::string& reason, const char* usualKey) {
    const ILocales& texts = ILocales::Current();
    const std::string own = prefix + reason;
    return texts.Get(texts.HasKey(own) ? own : usualKey);
}

}  // namespace

void Gift::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", -1);
    ReasonRaw = source.GetString("r");
    Reason = ReadGiftReason(ReasonRaw);
    Message = source.GetString("m");
    Amount = source.GetInt("ag", -1);
    IsPetition = source.GetBool("rq", false);
    source.Read("b", Benefit);
}

std::string Gift::GetLocalTitle() const {
    std::string title = Benefit ? Benefit->GetLocalTitleText() : std::string();
    if (title.empty()) title = TextOfReason("Gifts.Title.", ReasonRaw, "Gifts.TitleGeneric");
    return Amount >= 2 ? Extensions::MiscExt::Fmt("{0} (x{1})", title, Amount) : title;
}

std::string Gift::GetLocalDescription() const {
    if (!Message.empty()) return Message;
    const std::string text = Benefit ? Benefit->GetLocalText() : std::string();
    return text.empty() ? TextOfReason("Gifts.Description.", ReasonRaw, "Gifts.Benefit.Generic") : text;
}

void Gift::Accept() {
    if (std::exchange(IsUsed, true)) return;
    KWLog::L(CommonLogCategories::Gifts)("Accepting gift: {0}, {1}", Id, ReasonRaw);
    GameRequests::RequestAcceptGift(Id, true);
    OnAccepted();
}

void Gift::AcceptWithDialog() {
    if (IsUsed || !CurrentScene::Get()) return;
    const auto onAnswer = [this](bool isAccepted) {
        if (isAccepted) Accept();
    };
    NodePopups::ShowMessage(GetLocalDescription(), {.title = GetLocalTitle(), .onAccept = {*this, onAnswer}});
}

}  // namespace KestrowLib
