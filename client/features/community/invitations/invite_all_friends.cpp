#include "client/features/community/invitations/invite_all_friends.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/features/accounts/social_actions.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::InviteAllFriends {
namespace {

constexpr std::ptrdiff_t MostInvitedAtOnce = 50;

/// Nobody invites, or is paid, for whoever has played before.
void StopIfGone(int player) {
    if (player != ILoginState::Current().PlayerNumber()) throw Kestrow::SDK::Http::Exceptions::PlayerGoneException();
}

/// With the former question, which may have taken him out of the game, and with what came of it.
engine::Task<> PlayerIsDone() {
    const int player = ILoginState::Current().PlayerNumber();
    co_await engine::Until([] {
        return !FacebookController::Current().IsSendingInvitation() &&
               !IGameServerClient::Current().IsPauseInProgress();
    });
    StopIfGone(player);
}

}  // namespace

std::vector<std::string> ReadIds(const std::string& json) {
    std::vector<std::string> ids;
    const ServerArray people = ServerObject::FromJson(json).GetCollection("data");
    for (std::size_t i = 0; i < people.Size(); ++i)
        if (std::string id = people.GetObject(i).GetString("id"); !id.empty()) ids.push_back(std::move(id));
    return ids;
}

engine::Task<std::vector<std::string>> Load() {
    if (!IOC::ActiveContainer::Resolve<IFacebookSigningService>()->IsLoggedIn()) co_return std::vector<std::string>();
    engine::CompletionSource<std::string> answer;
    const auto onFriends = [answer](const SocialResult& result) mutable {
        answer.Complete(result.Error.empty() ? result.RawResult : "");
    };
    const auto onFail = [answer]() mutable {
        KWLog::E(CommonLogCategories::Campaigns)("Failed to load friends");
        answer.Complete("");
    };
    FacebookController::Current().ListInvitableFriends(FacebookController::OnResult::Free(onFriends),
                                                       FacebookController::OnDone::Free(onFail));
    const std::string json = co_await answer.Task();
    co_return ReadIds(json);
}

std::vector<std::vector<std::string>> Group(const std::vector<std::string>& friends) {
    std::vector<std::vector<std::string>> groups;
    for (auto first = friends.begin(); first != friends.end();) {
        const auto end = first + std::min(MostInvitedAtOnce, friends.end() - first);
        groups.emplace_back(first, end);
        first = end;
    }
    return groups;
}

engine::Task<bool> Send(std::vector<std::string> group) {
    const int player = ILoginState::Current().PlayerNumber();
    co_await PlayerIsDone();
    engine::CompletionSource<bool> answer;
    const auto onSent = [answer](bool isSent) mutable { answer.Complete(isSent); };
    FacebookController::Current().SendInvitation(ILocales::Current().Get("Facebook.Invitation"), group,
                                                 FacebookController::OnAnswered::Free(onSent));
    const bool isSent = co_await answer.Task();
    StopIfGone(player);
    co_return isSent;
}

engine::Task<> Run(std::vector<std::string> friends, engine::Delegate<void()> onAsked,
                   engine::Delegate<void(int invitations)> onInvited) {
    const auto groups = Group(friends);
    std::vector<engine::Task<bool>> answers;
    for (const std::vector<std::string>& group : groups) {
        co_await PlayerIsDone();
        answers.push_back(Send(group));
    }
    onAsked();
    co_await PlayerIsDone();
    const bool isAnySent = std::ranges::any_of(answers, [](const auto& answer) { return answer.Result(); });
    if (isAnySent) onInvited(int(groups.size()));
}

}  // namespace KestrowLib::InviteAllFriends
