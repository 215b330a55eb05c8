#pragma once

#include <string>
#include <vector>

#include "client/features/accounts/social_ports.h"
#include "client/servers/connection/social/social_logins.h"

namespace KestrowLib {

/// What the player does with friends of the social network. First comes the login: whoever plays without it is offered
/// to link an account, and the action is forgotten.
///   FacebookController::Current().SendInvitation("Play with me", ids, {*this, [this](bool sent) { … }});
class FacebookController : public virtual engine::Tracked {
public:
    using OnDone = engine::Delegate<void()>;
    using OnAnswered = engine::Delegate<void(bool success)>;
    using OnResult = engine::Delegate<void(const SocialResult&)>;

    static FacebookController& Current();

    /// Calls back once the player is logged in there. Others are told, by the text under the key, unless `silent`.
    /// The path names what they wanted to do.
    void EnsureLoggedIn(OnDone onLogin, const std::string& path, const std::string& localKey, bool silent = false);

    struct ScopeOptions {
        bool showError = false;       ///< says what is missing when the player refuses
        bool verify = false;          ///< asks before the network does, until the player has said yes once
        std::string verifyMessage{};  ///< empty: the common one
    };
    /// Runs the action when the player shares what it needs, and asks for what is missing.
    void CheckScopeAndRun(const std::string& scope, OnDone action, OnDone onFail, ScopeOptions options);
    void CheckScopeAndRun(const std::string& scope, OnDone action, OnDone onFail = {}) {
        CheckScopeAndRun(scope, std::move(action), std::move(onFail), {});
    }

    void ListInvitableFriends(OnResult onFriends, OnDone onFail);
    /// One at a time: the next one waits for the player to be done. Without ids they choose friends themselves.
    void SendInvitation(const std::string& message, const std::vector<std::string>& to, OnAnswered onSent = {});
    void OpenAppRequest(const std::string& message) { SendInvitation(message, {}); }
    /// Also while the player reads what became of the last one.
    bool IsSendingInvitation() const;

    void PostFeed(const std::string& title, const std::string& description, OnResult onResult);
    /// Nothing happens when the player doesn't share that already.
    void PostOpenGraphStory(const std::string& action, const engine::Table& story);
    /// Praises the game. Without a listener the game server hears that the player has done it.
    void ShareStandard(OnResult onResult = {});
    static std::string GetGamePictureUrl();

private:
    engine::Task<> LogIn(OnDone onLogin, bool silent);
    engine::Task<> AskForScope(std::string scope, OnDone action, OnDone onFail, bool showError);
    engine::Task<> Invite(std::string message, std::vector<std::string> to, OnAnswered onSent);
    engine::Task<> Share(std::string title, std::string description, OnResult onResult);
    engine::Task<> CallMe(std::string query, HttpMethod method, engine::Table formData, OnResult onResult);

    bool isSendingInvitation_ = false;
};

/// The first step of a login, for the games services.
namespace GooglePlayController {

void EnsureGooglePlayLoggedIn(engine::Delegate<void()> onLogin, const std::string& path, const std::string& localKey,
                              bool silent = false);

}  // namespace GooglePlayController
}  // namespace KestrowLib
