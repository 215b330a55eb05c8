#include "client/features/campaigns/older/invite_all_friends.h"

#include <memory>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/campaigns/older/campaign_generic_widget.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/requests/requests.h"

namespace KestrowLib::InviteAllFriends {
namespace {

constexpr double SecondsBetweenLooks = 0.5;

engine::Task<> PlayerIsDone() {
    while (FacebookController::Current().IsSendingInvitation()) co_await engine::Delay(SecondsBetweenLooks);
}

}  // namespace

engine::Task<std::vector<std::string>> Load() {
    std::vector<std::string> friends;
    if (!IOC::ActiveContainer::Resolve<IFacebookSigningService>()->IsLoggedIn()) co_return friends;
    engine::CompletionSource<std::string> answer;
    const auto onFriends = [answer](const SocialResult& result) mutable {
        answer.Complete(result.Error.empty() ? result.RawResult : "");
    };
    const auto onFail = [answer]() mutable {
        KWLog::E("Campaigns")("Failed to load friends");
        answer.Complete("");
    };
    FacebookController::Current().ListInvitableFriends(FacebookController::OnResult::Free(onFriends),
                                                       FacebookController::OnDone::Free(onFail));
    const std::string json = co_await answer.Task();
    const ServerArray people = ServerObject::FromJson(json).GetCollection("data");
    for (std::size_t i = 0; i < people.Size(); ++i)
        if (std::string id = people.GetObject(i).GetString("id"); !id.empty()) friends.push_back(std::move(id));
    co_return friends;
}

engine::Task<> Run(std::vector<std::string> friends, engine::Delegate<void()> onAsked) {
    const auto isAnySent = std::make_shared<bool>(false);
    int invitations = 0;
    for (std::size_t first = 0; first < friends.size(); first += FacebookController::MostInvitedAtOnce) {
        co_await PlayerIsDone();
        const auto begin = friends.begin() + std::ptrdiff_t(first);
        const auto end =
            friends.begin() + std::ptrdiff_t(std::min(first + FacebookController::MostInvitedAtOnce, friends.size()));
        const std::vector<std::string> some(begin, end);
        const auto onSent = [isAnySent](bool success) { *isAnySent |= success; };
        FacebookController::Current().SendInvitation(ILocales::Current().Get("Facebook.Invitation"), some,
                                                     FacebookController::OnAnswered::Free(onSent));
        ++invitations;
    }
    onAsked();
    co_await PlayerIsDone();
    if (*isAnySent) GameRequests::RequestLobbyAction(CampaignGenericWidget::INVITE_ALL_REWARD_ACTION, invitations);
}

}  // namespace KestrowLib::InviteAllFriends
