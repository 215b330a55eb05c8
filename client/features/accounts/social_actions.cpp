#include "client/features/accounts/social_actions.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/app/application.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using Extensions::MiscExt::Fmt;
using Kestrow::SDK::Extensions::SafeInvoke;

// Both a key of its own, for the whole sentence, and the prefix of the keys for the single
// permissions.
constexpr const char* PermissionError = "Facebook.PermissionError";

std::string Text(const std::string& key, const engine::ValueList& arguments = {}) {
    return ILocales::Current().Get(key, arguments);
}

std::string Join(const std::vector<std::string>& texts) {
    std::string all;
    for (const std::string& text : texts) all += (all.empty() ? "" : ", ") + text;
    return all;
}

/// What the player is to share, in their own words.
std::string PermissionText(const std::string& scope) {
    // For "user_friends" the text under "Facebook.PermissionError.user_friends" is looked up, and
    // the joined names then fill the argument of the sentence.
    std::vector<std::string> names;
    for (const std::string& name : SplitPermissions(scope))
        names.push_back(Text(Fmt("{0}.{1}", PermissionError, name)));
    return Text(PermissionError, {Join(names)});
}

/// Offers to make one account of the guest's and one elsewhere.
void ShowLoginReminder(const std::string& path, const std::string& localKey, PopupSystem::CustomType type,
                       LoginPlatform platform) {
    // The guest's own reminder has precedence: when it reports true, no second popup is opened.
    if (GuestUIControler::ShowLoginReminder(path, GuestUIMessages::LoginReminder)) return;
    PopupSystem::Options options{.type = type};
    options.onAccept = PopupSystem::OnAccept::Free([platform](bool accepted, bool) {
        if (accepted) ConnectionHelpers::MergeByPlatform(platform);
    });
    const std::string text = Text(localKey);
    // Text and options are captured by value, so the delegate doesn't depend on the locals of this
    // function.
    const auto init = [text, options](PopupSystem& popup) { popup.Init(text, options); };
    Node::OpenPopup<PopupSystem>(engine::Delegate<void(PopupSystem&)>::Free(init));
}

// Takes its arguments by value, because a coroutine may still run when the caller's own variables
// are gone. After a ConnectionException onLogin isn't called, silent or not; `silent` only keeps
// the failure out of the log.
Task<> LogInWith(std::string qualifier, engine::Delegate<void()> onLogin, bool silent) {
    const auto qualified = IOC::ServiceQualifierAttribute::Qualify({qualifier});
    try {
        co_await IOC::ActiveContainer::Resolve<ISocialPlatformService>(qualified)->LoginIfNotLogged();
    } catch (const ConnectionException& error) {
        if (!silent)
            ConnectionLogger::Service().Error()("Request Error. Code: {0} Message: {1}", error.Error.ErrorCode,
                                                error.what());
        co_return;
    }
    // Stands outside the try block, so an exception from the callback isn't mistaken for a failed
    // login.
    onLogin();
}

/// How many were invited. The network tells a refusal in several ways.
std::size_t CountInvited(const std::string& rawResult) {
    const auto result = engine::ParseJsonTable(rawResult);
    if (!result) return 0;
    // The mere presence of a key counts, whatever its value. {"cancelled":true} therefore gives 0
    // before "to" is looked at, as does text that can't be parsed.
    for (const char* refusal : {"error_code", "cancelled", "error", "error_message"})
        if (result->Contains(refusal)) return 0;
    const auto* to = (*result)["to"].If<std::string>();
    // The ids come as one text, so the splitter for permission lists is used for them too.
    return to ? SplitPermissions(*to).size() : 0;
}

}  // namespace

FacebookController& FacebookController::Current() { return engine::Application::Current().Get<FacebookController>(); }

// There are three outcomes: a linked player goes through LogInWith and on to onLogin, another one
// sees the reminder, and with `silent` nothing happens. In the last two onLogin is never called,
// so callers can't wait for it.
void FacebookController::EnsureLoggedIn(OnDone onLogin, const std::string& path, const std::string& localKey,
                                        bool silent) {
    if (ConnectionHelpers::IsLoggedWithFacebook())
        LogInWith("Facebook", std::move(onLogin), silent);
    else if (!silent)
        ShowLoginReminder(path, localKey, PopupSystem::FacebookLoginReminer, LoginPlatform::Facebook);
}

// Differs from the Facebook variant in the service, the type of the popup and the platform to
// merge with.
void GooglePlayController::EnsureGooglePlayLoggedIn(engine::Delegate<void()> onLogin, const std::string& path,
                                                    const std::string& localKey, bool silent) {
    if (ConnectionHelpers::IsLoggedWithGooglePlay())
        LogInWith("GooglePlay", std::move(onLogin), silent);
    else if (!silent)
        ShowLoginReminder(path, localKey, PopupSystem::SimpleMessage, LoginPlatform::GooglePlay);
}

// Permissions

void FacebookController::CheckScopeAndRun(const std::string& scope, OnDone action, OnDone onFail,
                                          ScopeOptions options) {
    const auto permissions = IOC::ActiveContainer::Resolve<IFacebookPermissionService>();
    // The shortest way: with everything granted, the action runs at once and no dialog appears.
    if (permissions->ArePermissionsGranted(scope)) return SafeInvoke(action);
    // Everything is copied into the closure, since it may run only after the player has answered
    // the question below.
    const auto ask = [this, scope, action, onFail, showError = options.showError] {
        AskForScope(scope, action, onFail, showError);
    };
    // Our own question is put only when the caller wants it and the service agrees that it is due;
    // otherwise the network's dialog comes straight away.
    if (!options.verify || !permissions->ShouldAskForPermission(scope)) return ask();
    const auto onAnswer = [ask, onFail, scope](bool accepted, bool remember) {
        // A no to our question ends here: the network isn't asked, and showError has no effect.
        if (!accepted) return onFail();
        if (remember) IOC::ActiveContainer::Resolve<IFacebookPermissionService>()->SaveAcceptedPermissions(scope);
        ask();
    };
    Node::ShowMessageRemember(options.verifyMessage.empty() ? PermissionText(scope) : options.verifyMessage, {},
                              {*this, onAnswer});
}

Task<> FacebookController::AskForScope(std::string scope, OnDone action, OnDone onFail, bool showError) {
    const auto network = IOC::ActiveContainer::Resolve<IFacebookSigningService>();
    bool isGranted = false;
    try {
        co_await network->Login(scope);
        // A login that returns doesn't prove that the player shared everything, so the permissions
        // are checked again. An exception leaves isGranted false and ends in the same branch as a
        // refusal.
        isGranted = IOC::ActiveContainer::Resolve<IFacebookPermissionService>()->ArePermissionsGranted(scope);
    } catch (const ConnectionException& error) {
        ConnectionLogger::Facebook().Info()("{0} isn't shared: {1}", scope, error.what());
    }
    // Not awaited: the action below neither waits for this login nor depends on its outcome.
    if (isGranted && ConnectionHelpers::IsLoggedWithFacebook())
        LogInWith("Facebook", {}, true);  // the backend hears of it
    if (isGranted) co_return SafeInvoke(action);
    if (showError) Node::ShowMessage(PermissionText(scope));
    onFail();
}

// Friends

Task<> FacebookController::CallMe(std::string query, HttpMethod method, Table formData, OnResult onResult) {
    const std::string path = "me/" + query;
    const auto service = IOC::ActiveContainer::Resolve<IFacebookService>();
    const SocialResult result = co_await service->API(path, method, formData);
    if (!result.Error.empty())
        ConnectionLogger::Facebook().Error()("API request ({0}) '{1}' failed with error '{2}'", method, path,
                                             result.Error);
    // Called after a failure as well, so listeners have to look at Error before they read
    // RawResult.
    onResult(result);
}

// onFail stands only for the missing permission. When the call itself fails, onFriends gets a
// result with Error set.
void FacebookController::ListInvitableFriends(OnResult onFriends, OnDone onFail) {
    const auto list = [this, onFriends] {
        CallMe("invitable_friends?fields=name,id,picture.width(100)&limit=1000", HttpMethod::GET, {}, onFriends);
    };
    CheckScopeAndRun("user_friends", {*this, list}, std::move(onFail));
}

// Every open PopupError counts, even one that has nothing to do with an invitation.
bool FacebookController::IsSendingInvitation() const { return isSendingInvitation_ || Node::IsPopupOpen<PopupError>(); }

void FacebookController::SendInvitation(const std::string& message, const std::vector<std::string>& to,
                                        OnAnswered onSent) {
    // Raised before the dialog opens, so IsSendingInvitation() holds from here until Invite has
    // its answer.
    isSendingInvitation_ = true;
    Invite(message, to, std::move(onSent));
}

Task<> FacebookController::Invite(std::string message, std::vector<std::string> to, OnAnswered onSent) {
    const auto service = IOC::ActiveContainer::Resolve<IFacebookService>();
    const SocialResult result = co_await service->AppRequest(message, to);
    // Lowered before onSent is called, so the listener may start the next invitation from there.
    isSendingInvitation_ = false;
    const std::size_t sent = result.Error.empty() ? CountInvited(result.RawResult) : 0;
    // A player who closes the dialog ends up here too: there is no error then, but nobody was
    // invited, and onSent hears false.
    if (sent == 0) {
        ConnectionLogger::Facebook().Error()("Error inviting friends:{0}", result.Error);
        co_return onSent(false);
    }
    Node::ShowErrorMessage(Text("PopupError.InviteFriendsSuccess", {int(sent)}), FeedbackType::Ok, false);
    // The mission advances by the number of people, not by one for each dialog: three invited
    // friends count as 3.
    MissionsManager::Get().CreateNewAtoms(MissionsManager::TypeAtom::InviteFriends, int(sent));
    onSent(true);
}

// Shares

std::string FacebookController::GetGamePictureUrl() {
    // The slash after the server's address comes from the pattern, and the file is named after the
    // game: for "demo" the path ends in "/images/logos/demo.png".
    return Fmt("{0}/images/logos/{1}.png",
               Settings::DefaultGameServerSettings::Current().Configuration.StaticContentServerUrl,
               ProjectSettings::GetGameName());
}

void FacebookController::PostFeed(const std::string& title, const std::string& description, OnResult onResult) {
    // The texts are copied because the login may outlast the references. A player without a linked
    // account gets the reminder, and onResult is never called.
    EnsureLoggedIn({*this, [=, this] { Share(title, description, onResult); }}, "facebook.loginreminder.share",
                   "PopupSystem.FacebookShareReminder");
}

Task<> FacebookController::Share(std::string title, std::string description, OnResult onResult) {
    const std::string page = FacebookRuntimeSettings::Current()->AppPage;
    const auto service = IOC::ActiveContainer::Resolve<IFacebookService>();
    const std::string picture = GetGamePictureUrl();
    const SocialResult result = co_await service->ShareLink(page, title, description, picture);
    onResult(result);
}

void FacebookController::PostOpenGraphStory(const std::string& action, const Table& story) {
    const auto post = [this, action, story] {
        // Checked after the login and without asking for what is missing, so a story never
        // interrupts the player with a question about permissions.
        if (!IOC::ActiveContainer::Resolve<IFacebookPermissionService>()->ArePermissionsGranted("publish_actions"))
            return;
        CallMe(action, HttpMethod::POST, story, {});
    };
    EnsureLoggedIn({*this, post}, "facebook.loginreminder", "PopupSystem.FacebookLoginReminder", true);
}

void FacebookController::ShareStandard(OnResult onResult) {
    const std::string name = StringUtils::Capitalize(ProjectSettings::GetGameName());
    const auto tellServer = [](const SocialResult& result) {
        // Only a share that went through is reported; an error or a cancelled dialog is not.
        if (result.IsShared()) GameRequests::RequestLobbyAction("social.share", 1);
    };
    // A caller's own listener takes the place of tellServer, so in that case the game server isn't
    // told from here.
    PostFeed(Text("FacebookFeed.placeholder1-title", {name}), Text("FacebookFeed.placeholder1-body", {name}),
             onResult ? onResult : OnResult::Free(tellServer));
}

// The stand-in

void FacebookDialogsStandIn::Describe(engine::ClassBuilder<FacebookDialogsStandIn>& type) {
    type.Implements<IFacebookService>().Inject(&FacebookDialogsStandIn::dialogs_);
}

Task<SocialResult> FacebookDialogsStandIn::Ask(std::string text, std::string answer) {
    // Turns the callback of the dialog into something to await: the coroutine rests until a button
    // completes it.
    engine::CompletionSource<int> chosen;
    dialogs_->Ask(Text("Social.StandIn.Title"), text, {Text("Generic.Accept"), Text("Generic.Cancel")},
                  engine::Delegate<void(int)>::Free([chosen](int button) mutable { chosen.Complete(button); }));
    const int button = co_await chosen.Task();
    // The index follows the order of the buttons above: 0 accepts, anything else cancels. The
    // refusal is written without spaces because IsShared() searches for exactly that text, while
    // CountInvited looks for the key.
    co_return SocialResult{{}, button == 0 ? answer : R"({"cancelled":true})"};
}

Task<SocialResult> FacebookDialogsStandIn::AppRequest(std::string message, std::vector<std::string> to) {
    // Without ids a single "1" plays the friend chosen in the dialog, so CountInvited arrives at
    // one. The ids "7" and "8" become "7, 8".
    const Table answer{{"to", to.empty() ? std::string("1") : Join(to)}};
    return Ask(message, engine::WriteJson(answer).value_or(""));
}
Task<SocialResult> FacebookDialogsStandIn::ShareLink(std::string, std::string title, std::string description,
                                                     std::string) {
    // Has neither an error nor "cancelled" in it, so IsShared() is true. The link and the picture
    // aren't shown.
    return Ask(title + "\n" + description, R"({"postId":"1"})");
}
Task<SocialResult> FacebookDialogsStandIn::FeedShare(std::string, std::string, std::string name, std::string,
                                                     std::string description, std::string, std::string) {
    return Ask(name + "\n" + description, R"({"postId":"1"})");
}
/// Some people who could be invited; of everything else there is nothing.
Task<SocialResult> FacebookDialogsStandIn::API(std::string query, HttpMethod, Table) {
    std::string people;
    // Each name serves as the id too: the first entry is {"id":"Amal","name":"Amal"}, and the
    // later ones start with a comma. Other queries skip the loop and get {"data":[]}.
    if (query.find("invitable_friends") != query.npos)
        for (const char* const name : {"Amal", "Bea", "Chidi", "Dario", "Elif", "Fatou", "Goran", "Hana"})
            people +=
                (people.empty() ? R"({"id":")" : R"(,{"id":")") + std::string(name) + R"(","name":")" + name + R"("})";
    return Task<SocialResult>::Done(SocialResult{{}, "{\"data\":[" + people + "]}"});
}

}  // namespace KestrowLib
