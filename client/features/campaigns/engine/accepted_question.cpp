#include "client/features/campaigns/engine/accepted_question.h"

#include "client/servers/settings/prefs.h"

namespace Kestrow::SDK::Campaign {

using KestrowLib::Prefs;

AcceptedQuestion::AcceptedQuestion(std::int64_t player, const std::string& moment)
    : key_("campaigns.accepted." + std::to_string(player) + "." + moment) {}

bool AcceptedQuestion::IsOpen() const { return Prefs::HasKey(key_); }

void AcceptedQuestion::Remember() const {
    Prefs::Set(key_, true);
    Prefs::Save(true);
}

void AcceptedQuestion::Forget() const {
    if (!IsOpen()) return;
    Prefs::DeleteKey(key_);
    Prefs::Save(true);
}

}  // namespace Kestrow::SDK::Campaign
