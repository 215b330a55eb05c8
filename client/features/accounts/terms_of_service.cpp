/*
 * Asks the player to accept the terms and passes the acceptance on to the backend. The two steps
 * are apart: the answer is first stored in the preferences, and a mark there stays until a request
 * has succeeded. Both a completed login and Accept try to send what is still marked, so a failed
 * attempt is made up for later.
 */
#include "client/features/accounts/terms_of_service.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {
namespace {

// The values are the positions of the buttons in Ask, whose index is cast to this type; the two
// orders must stay the same.
enum class Choice { Accept, Terms, Privacy };
/// The player has agreed, and the backend doesn't know it yet.
constexpr const char* UnsentKey = "terms.unsent";
// Stays after sending, unlike the mark above, and keeps the dialog from coming back.
constexpr const char* AcceptedKey = "terms.accepted";

}  // namespace

void TermsOfService::Describe(engine::ClassBuilder<TermsOfService>& type) {
    type.Inject(&TermsOfService::dialogs_).Inject(&TermsOfService::analytics_);
}

/// Players who are known don't come past the terms again.
void TermsOfService::PostInjection() {
    ConnectionEvents::OnLoginComplete.AddListener<&TermsOfService::TellBackend>(this);
}

void TermsOfService::Show(Callback onFinished) {
    if (Prefs::Get(AcceptedKey, false)) {
        Prefs::Set(UnsentKey, true);  // the next account may be another one
        return onFinished();
    }
    // Logged here and not in Ask, so coming back from a page doesn't count as another request.
    Log("tos_request");
    Ask(std::move(onFinished));
}

/// Again after a look at the pages, until the player agrees.
void TermsOfService::Ask(Callback onFinished) {
    const ILocales& texts = ILocales::Current();
    const auto onAnswer = [this, onFinished](int button) {
        if (Choice(button) == Choice::Accept) {
            OnAccepted();
            return onFinished();
        }
        // No button refuses. Index 1 opens the terms and 2 the privacy page; then the same
        // question is put again with the same callback.
        const bool isTerms = Choice(button) == Choice::Terms;
        Log(isTerms ? "tos_decision_terms" : "tos_decision_privacy");
        Settings::WebPageSettings::OpenMakerPage(isTerms ? "system.tos.url" : "system.privacy.url");
        Ask(onFinished);
    };
    dialogs_->Ask(
        texts.Get("system.tos.title"), texts.Get("system.tos.message"),
        {texts.Get("System.Buttons.Accept"), texts.Get("system.tos.button"), texts.Get("system.privacy.button")},
        {*this, onAnswer});
}

void TermsOfService::OnAccepted() {
    Log("tos_decision_accept");
    // Both are stored before anyone is told, so listeners already find the new state.
    Prefs::Set(UnsentKey, true);
    Prefs::Set(AcceptedKey, true);
    ConnectionHelpers::AcceptToS();
    const Events::TermsOfServiceAcceptedEvent accepted;
    Events::GlobalEventManager::TriggerEvent(accepted);
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Trigger(accepted);
}

void TermsOfService::Accept(Callback onFinished) {
    // Only starts the sending: onFinished doesn't wait for the backend and isn't told of a
    // failure.
    TellBackend();
    onFinished();
}

void TermsOfService::TellBackend() {
    // A login and Accept may come close together; while one request is under way, the second call
    // does nothing.
    if (Prefs::Get(UnsentKey, false) && !isSending_) Send();
}

engine::Task<> TermsOfService::Send() {
    isSending_ = true;
    const std::string game = ProjectSettings::GetGameName(), environment = ProjectSettings::GetEnvironmentLabel();
    try {
        const std::string path = RESTClient::MakePath("/user/tos/{0}/{1}/accept", {game, environment});
        co_await Backend::Post(path);
        // Reached only when the request went through. After an exception the mark remains, and the
        // next login tries again.
        Prefs::DeleteKey(UnsentKey);
    } catch (const engine::OperationCanceledException&) {
        // The next player's login tells it.
    } catch (const std::exception& error) {
        Kestrow::SDK::Diagnostics::CoreLogger::Core().Error()(
            "The backend doesn't know that the terms are accepted: {0}", error.what());
    }
    // Both handlers lead here as well; otherwise one failure would block all later attempts.
    isSending_ = false;
}

void TermsOfService::Log(const char* event) {
    analytics_->LogEvent(event, {analytics_->CreateDeviceIdParameter(), analytics_->CreateSessionIdParameter()});
}

}  // namespace KestrowLib
