#include "client/servers/connection/connection_issue_notifier.h"

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/base/util/text/open_utils.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr int Withdrawn = -1;
constexpr char LoadingTag[] = "Reconnecting";

/// What the player reads; what the servers said is for the log.
const char* MessageKey(RequestErrorCode code) {
    switch (code) {
        case RequestErrorCode::InitializationError:
            return "connection.error.initialization";
        case RequestErrorCode::Maintenance:
            return "connection.error.maintenance";
        case RequestErrorCode::LoginError:
        case RequestErrorCode::MergeError:
            return "connection.error.registration";
        case RequestErrorCode::Unauthorized:
        case RequestErrorCode::Forbidden:
        case RequestErrorCode::BadRequest:
            return "connection.error.login";
        default:
            return "connection.error.default";
    }
}

/// The page that helps, for errors that have one.
const char* GuideKey(RequestErrorCode code) {
    switch (code) {
        case RequestErrorCode::InitializationError:
            return "connection.error.guide.url";
        case RequestErrorCode::LoginError:
        case RequestErrorCode::MergeError:
            return "connection.login.guide.url";
        default:
            return nullptr;
    }
}

/// Of the button that leaves everything as it is.
const char* IgnoreKey(RequestErrorCode code) {
    switch (code) {
        case RequestErrorCode::SpecifiedInMessage:
            return "connection.waiting.button";
        case RequestErrorCode::LoginError:
            return "Generic.Cancel";
        default:
            return "Generic.Continue";
    }
}

const char* MessageKey(RequestIssueCode issue) {
    switch (issue) {
        case RequestIssueCode::MergeNewUser:
            return "connection.error.merge";
        case RequestIssueCode::MergeLeavesMatch:
            return "connection.error.merge.match";
        case RequestIssueCode::DisconnectingToLoginScene:
            return "connection.error.gameserver";
        case RequestIssueCode::ReconnectingToGameServer:
        case RequestIssueCode::RefreshingSession:
            return "connection.error.reconnect";
        default:
            return "";
    }
}

/// The first one accepts. Where the connection ends there is nothing to choose.
std::vector<const char*> Buttons(RequestIssueCode issue) {
    if (issue == RequestIssueCode::DisconnectingToLoginScene) return {"GenericPopup.Confirm"};
    return {"GenericPopup.Confirm", "GenericPopup.Cancel"};
}

}  // namespace

void ConnectionIssueNotifier::Describe(engine::ClassBuilder<ConnectionIssueNotifier>& type) {
    type.Implements<IConnectionIssueNotifier>().Inject(&ConnectionIssueNotifier::dialogs_);
}

void ConnectionIssueNotifier::RemoveNotifications() {
    ++dialog_;
    Withdraw();
}

/// Whoever asked hears of it at once, and may ask something else.
void ConnectionIssueNotifier::Withdraw() {
    if (const auto former = std::move(open_)) former->answer.Complete(Withdrawn);
}

engine::Task<int> ConnectionIssueNotifier::Ask(Question question, bool waitsForTravel) {
    const int dialog = ++dialog_;
    Withdraw();
    if (waitsForTravel) co_await engine::Until([] { return !ITraveler::Current().IsOnTheWay(); });
    if (dialog != dialog_) co_return Withdrawn;
    const ILocales& texts = ILocales::Current();
    std::vector<std::string> buttons;
    for (const char* key : question.buttons) buttons.push_back(texts.Get(key));
    const std::string message = question.message.empty() ? std::string() : texts.Get(question.message);
    open_ = std::make_unique<OpenDialog>();
    engine::CompletionSource<int> answer = open_->answer;
    const auto answered = [answer](int button) mutable { answer.Complete(button); };
    dialogs_->Ask(texts.Get(question.title), message, buttons, {*open_, answered});
    const int button = co_await answer.Task();
    if (dialog == dialog_) open_.reset();
    co_return button;
}

void ConnectionIssueNotifier::NotifyError(const RequestError& error, engine::Delegate<void()> onClosed,
                                          engine::Delegate<void()> onIgnored) {
    TellError(error, std::move(onClosed), std::move(onIgnored));
}

engine::Task<> ConnectionIssueNotifier::TellError(RequestError error, engine::Delegate<void()> onClosed,
                                                  engine::Delegate<void()> onIgnored) {
    const char* const guide = GuideKey(error.ErrorCode);
    const bool hasOwnText = error.ErrorCode == RequestErrorCode::SpecifiedInMessage;
    Question question{"connection.error.popup.title",
                      hasOwnText ? error.ErrorMessage : MessageKey(error.ErrorCode),
                      {onClosed ? "Generic.Reconnect" : "Generic.Accept"}};
    if (onIgnored) question.buttons.push_back(IgnoreKey(error.ErrorCode));
    if (guide) question.buttons.push_back("connection.link.button");
    const int button = co_await Ask(question, true);
    if (guide && button + 1 == int(question.buttons.size())) Utils::OpenInBrowser(ILocales::Current().Get(guide));
    button != 0 && onIgnored ? onIgnored() : onClosed();
}

void ConnectionIssueNotifier::NotifyIssue(RequestIssueCode issue, engine::Delegate<void()> onAccepted,
                                          engine::Delegate<void()> onCancelled) {
    TellIssue(issue, std::move(onAccepted), std::move(onCancelled));
}

engine::Task<> ConnectionIssueNotifier::TellIssue(RequestIssueCode issue, engine::Delegate<void()> onAccepted,
                                                  engine::Delegate<void()> onCancelled) {
    const bool isMerge = issue == RequestIssueCode::MergeNewUser || issue == RequestIssueCode::MergeLeavesMatch;
    const Question question{isMerge ? "connection.issue.popup.title" : "connection.error.popup.title",
                            MessageKey(issue), Buttons(issue)};
    const int button = co_await Ask(question, false);
    button == 0 ? onAccepted() : onCancelled();
}

void ConnectionIssueNotifier::ShowLoading(bool show) {
    if (show)
        ILoadingPopup::Current().ShowLoadingPopup(LoadingTag, ILocales::Current().Get("connection.reconnecting"));
    else
        ILoadingPopup::Current().HideLoadingPopup(LoadingTag);
}

}  // namespace KestrowLib
