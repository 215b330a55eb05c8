#include "client/features/accounts/guest_restrictions.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/server/guest_login_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using Events::GlobalEventManager;
using Settings::GuestLoginSettings;
using UI::Events::ButtonClickValidateEvent;

constexpr const char* ChatPath = "chatmessage";
constexpr float NewsSeconds = 6;

/// Hides its object, and again whenever something else shows it while a guest plays.
class HiddenFromGuests : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<HiddenFromGuests>& type) { type.Base<Component>(); }

protected:
    void EnabledChanged(bool isEnabled) override;
};

/// Listens to the older screens while a guest plays.
class Validators : public engine::Tracked {
public:
    void Listen() {
        GlobalEventManager::AddListener<&Validators::ButtonClickValidator>(this);
        GlobalEventManager::AddListener<&Validators::ChatSendValidator>(this);
        GlobalEventManager::AddListener<&Validators::OnWidgetAwake>(this);
        ConnectionEvents::OnPostMerge.AddListener<&Validators::OnMerged>(this);
    }
    /// The guest's coins and friends belong to an account of a network now.
    bool IsLinked() const { return isLinked_; }

private:
    void ButtonClickValidator(const ButtonClickValidateEvent& event) {
        const std::string path = event.Widget->Path();
        const bool isPermitted = GuestLoginSettings::Current().IsButtonPermitted(path);
        event.Validate(isPermitted);
        if (!isPermitted) GuestUIControler::ShowLoginReminder(path, GuestUIMessages::ChatReminder);
    }
    void ChatSendValidator(const ChatSendValidateEvent& event) {
        const bool isAvailable = GuestLoginSettings::Current().IsChatAvailable;
        event.Validate(isAvailable);
        if (!isAvailable) GuestUIControler::ShowLoginReminder(ChatPath, GuestUIMessages::ChatReminder);
    }
    /// Only ever hides: the widget may have gone already for a reason of its own.
    void OnWidgetAwake(const OnWidgetAwakeEvent& event) {
        if (!GuestLoginSettings::Current().IsWidgetEnabled(event.Widget->Path()))
            event.Widget->Object().GetOrAdd<HiddenFromGuests>();
    }
    /// Campaigns speak to guests whose account has another player.
    void OnMerged() {
        const UserMergeResponse result = IOC::ActiveContainer::Resolve<IConnectionData>()->MergeResult();
        isLinked_ = result == UserMergeResponse::NEW_USER || result == UserMergeResponse::NOTHING_TO_MERGE;
    }

    bool isLinked_ = false;
};

std::unique_ptr<Validators>& CurrentValidators() {
    return engine::Application::Current().Get<std::unique_ptr<Validators>>();
}

void HiddenFromGuests::EnabledChanged(bool isEnabled) {
    if (isEnabled && CurrentValidators()) Object().SetActive(false);
}

/// The lobby comes anew: only its widgets know which of them there would be now.
engine::Task<> ShowWhatWasHidden() {
    ITraveler& traveler = ITraveler::Current();
    const bool isAnyHidden = engine::Application::Current().Scenes().FindFirst<HiddenFromGuests>(true) != nullptr;
    if (isAnyHidden && !CurrentValidators()) traveler.TravelToScene(traveler.Destination());
    return engine::Task<>::Done();
}

engine::Task<> TellOfLink() {
    const ILocales& texts = ILocales::Current();
    IToasts::Current().AddNews(texts.Get("connection.issue.popup.title"), texts.Get("GuestLogin.Linked"), NewsSeconds);
    return engine::Task<>::Done();
}

/// The moment at which a campaign may speak; empty where none may.
const char* DecisionPoint(GuestUIMessages message) {
    switch (message) {
        case GuestUIMessages::FacebookUserExists:
            return "GUEST_CANT_MERGE";
        case GuestUIMessages::FacebookMergeAdvice:
            return "";
        default:
            return "GUEST_FORBIDDEN_ACTION";
    }
}

void ShowDefaultGuestMessage(GuestUIMessages message, GuestUIControler::OnAnswered onAnswer, bool cancelable) {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    const ILocales& texts = ILocales::Current();
    const std::string title = texts.Get("GuestLogin.DialogTitle"), text = texts.Get("GuestLogin." + ToString(message));
    if (SplashScreen::IsSplashVisible()) {  // a popup would lie below it
        std::vector<std::string> buttons{texts.Get("Generic.Accept")};
        if (cancelable) buttons.push_back(texts.Get("Generic.Cancel"));
        const auto answered = [onAnswer](int button) { onAnswer(button == 0); };
        return IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(title, text, buttons,
                                                                    engine::Delegate<void(int)>::Free(answered));
    }
    PopupSystem::Options options{.type = PopupSystem::GuestLoginAdvice, .title = title};
    options.hasCloseButton = cancelable;
    options.onAccept = PopupSystem::OnAccept::Free([onAnswer](bool accepted, bool) { onAnswer(accepted); });
    const auto init = [text, options](PopupSystem& popup) { popup.Init(text, options); };
    Node::OpenPopup<PopupSystem>(engine::Delegate<void(PopupSystem&)>::Free(init));
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(GuestUIMessages*) {
    return {{"LoginReminder", 0},       {"ChatReminder", 1},       {"BenefitReminder", 2},
            {"FacebookMergeAdvice", 3}, {"FacebookUserExists", 4}, {"Advice", 5}};
}

void GuestUIControler::RegisterUIHooks() {
    auto& validators = CurrentValidators();
    if (validators) return;
    validators = std::make_unique<Validators>();
    validators->Listen();
}

void GuestUIControler::UnRegisterUIHooks() {
    const auto validators = std::exchange(CurrentValidators(), nullptr);
    if (!validators) return;
    auto& queue = Kestrow::SDK::Views::ScreenQueue::Current();
    queue.Add(queue, ShowWhatWasHidden, ScreenMoment::InLobby);
    // Not before: the way into the new lobby takes all news of the old one away.
    if (validators->IsLinked()) queue.Add(queue, TellOfLink, ScreenMoment::InLobby);
}

bool GuestUIControler::ShowLoginReminder(const std::string& path, GuestUIMessages message) {
    if (!ILoginState::Current().IsGuest()) return false;
    const auto merge = [](bool accepted) {
        if (accepted) ConnectionHelpers::MergeToFacebook();
    };
    ShowGuestMessage(message, OnAnswered::Free(merge), true, {{"path", path}});
    return true;
}

void GuestUIControler::ShowGuestMessage(GuestUIMessages message, OnAnswered onAnswer, bool cancelable,
                                        const engine::Table& clientData) {
    ILoadingPopup::Current().HideLoadingPopup();
    const std::string point = DecisionPoint(message);
    if (point.empty()) return ShowDefaultGuestMessage(message, std::move(onAnswer), cancelable);
    const bool isForbidden = message != GuestUIMessages::FacebookUserExists;
    if (isForbidden && ICurrentScene::Current().IsGame())
        return Node::ShowErrorMessage("GuestLogin.ActionForbiddenMergeNotInGame");

    const auto onKnocked = [message, onAnswer, cancelable](bool isProcessed) {
        if (!isProcessed) ShowDefaultGuestMessage(message, onAnswer, cancelable);
    };
    ICampaigns::Current().KnockDecisionPoint(point, isForbidden ? clientData : engine::Table(),
                                             engine::Delegate<void(bool)>::Free(onKnocked));
}

}  // namespace KestrowLib
