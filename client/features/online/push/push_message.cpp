#include "client/features/online/push/push_message.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/date/date_utils.h"
#include "client/features/online/online_system_logger.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/project_settings.h"

namespace Kestrow::SDK::Services::OnlineSystem {
namespace {

using KestrowLib::ProjectSettings;
using KestrowLib::Extensions::MiscExt::GetString;
using KestrowLib::RESTClient::MakePath;
using promos::PromoStatus;

/// Refusals that no later time changes. The gift may have been the player's before the game heard of it.
bool IsFinal(PromoStatus status) {
    return status == PromoStatus::KO_ALREADY_GRANTED || status == PromoStatus::KO_EXPIRED ||
           status == PromoStatus::KO_INVALID_PROMO;
}

/// By the letter's own key: what it has brought without an answer isn't called somebody else's the next time.
engine::Task<MessageOutcome> OpenGift(std::string promo, std::string letter) {
    try {
        const KestrowLib::FastPromoResponse answer = co_await KestrowLib::OpenPromo(promo, letter);
        if (answer.IsGranted()) co_return MessageOutcome();
        OnlineSystemLogger::Messaging().Error()("The gift {0} didn't open: {1}", promo, answer.StatusKey());
        co_return MessageOutcome{false, IsFinal(answer.Status), answer.StatusKey()};
    } catch (const std::exception& error) {
        OnlineSystemLogger::Messaging().Error()("The gift {0} didn't open: {1}", promo, error.what());
    }
    co_return MessageOutcome{false, false};
}

/// What hangs on the campaign is the player's own business.
engine::Task<> ShowCampaign(engine::Table data) {
    engine::CompletionSource<> isOver;
    const auto onComplete = [isOver](bool) mutable { isOver.Complete(); };
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("PUSH", data, engine::Delegate<void(bool)>::Free(onComplete));
    co_await isOver.Task();
}

engine::Task<> Send(OnlineMessageStat stat, engine::Table data) {
    const std::string name = KestrowLib::Extensions::MiscExt::Name(stat, false, false);
    const std::string game = ProjectSettings::GetGameName(), environment = ProjectSettings::GetEnvironmentLabel();
    try {
        const std::string path = MakePath("/fcm/{0}/{1}/stat/{2}", {game, environment, name});
        co_await KestrowLib::Backend::PostJson(path, data);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (...) {
        OnlineSystemLogger::Messaging().Fatal(std::current_exception())("Failed to send stat {0}", name);
    }
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(OnlineMessageStat*) {
    return {{"PROCESSED", 0}, {"IGNORED", 1}, {"CTA", 2}, {"EXPIRED", 3}};
}

OnlineSystemPushMessageHandle::OnlineSystemPushMessageHandle(std::string id, engine::Table data)
    : Id(std::move(id)),
      Data(std::move(data)),
      Title(GetString(Data, "title")),
      Body(GetString(Data, "body")),
      Icon(GetString(Data, "icon")),
      Caption(GetString(Data, "caption")),
      Promo(GetString(Data, "kwPromo")),
      IdUser(KestrowLib::Extensions::MiscExt::GetLong(Data, "idUser")),
      ShowOnOpen(KestrowLib::Extensions::MiscExt::GetBool(Data, "showOnOpen")) {
    try {
        if (Data.Contains("expiresUTC"))
            expires_ = Date::DateUtils::GetUtcTimeFromString(GetString(Data, "expiresUTC"));
    } catch (const std::exception&) {
        // A date that nobody can read ends nothing.
    }
}

bool OnlineSystemPushMessageHandle::IsExpired() const {
    return expires_ && *expires_ < Date::DateUtils::GetUtcTimeNow();
}

bool OnlineSystemPushMessageHandle::IsForPlayer() const {
    return IdUser == KestrowLib::IGameClient::Current().GetPlayerKestrowId();
}

engine::Task<MessageOutcome> OnlineSystemPushMessageHandle::CallToAction() {
    if (!IsForPlayer()) co_return MessageOutcome{false, false};
    Count(OnlineMessageStat::CTA);
    MessageOutcome outcome;
    if (HasGift()) outcome = co_await OpenGift(Promo, Id);
    if (HasCampaign() && IsForPlayer()) co_await ShowCampaign(Data);  // somebody else may have come meanwhile
    co_return outcome;
}

void OnlineSystemPushMessageHandle::Count(OnlineMessageStat stat) const { Send(stat, Data); }

}  // namespace Kestrow::SDK::Services::OnlineSystem
