#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/app/application.h"
#include "engine/files/preferences.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::SafeInvoke;

namespace {

constexpr auto Horizontal = NativeDialog::DialogLayouts::Horizontal;

std::string Localize(const std::string& key) { return ILocales::Current().Get(key); }
std::string Localize(const std::string& text, bool isKey) { return isKey ? Localize(text) : text; }

/// A text for a button: a key, a text, or nothing for the usual one.
std::string ButtonText(const std::string& text, const char* usualKey) {
    if (text.empty()) return Localize(usualKey);
    return Localize(text, ILocales::Current().HasKey(text));
}

/// Of which there is one with each tag.
template <class T>
bool OpenUnique(std::function<void(T&)> setUp, const std::string& tag, const std::string& name = {}) {
    PopupRequest request =
        NodePopups::MakeRequest<T>(NodePopups::PopupLoaded<T>::Free(std::move(setUp)), {}, tag, name);
    request.unique = true;
    request.root = NodePopups::RootOf(request.Name());
    return NodePopups::Request(std::move(request));
}

std::string ReminderKey(const std::string& key) { return "game.reminder.key." + key; }
engine::Preferences& Reminders() { return engine::Application::Current().Get<engine::Preferences>(); }

void Remember(const std::string& key, bool isRemembered) {
    if (isRemembered)
        Reminders().Set(ReminderKey(key), 1);
    else
        Reminders().Delete(ReminderKey(key));
    Prefs::RequestSave();
}

/// Newer scenes have no popup for those who wait, but the cover that travels have.
ILoadingPopup* CoverOfScene() {
    const bool isNewer = dynamic_cast<Core::ScenesLogic::Scene*>(CurrentScene::Get());
    return isNewer ? &ILoadingPopup::Current() : nullptr;
}

template <class T>
NodePopups::PopupLoaded<T> SetUp(std::function<void(T&)> function) {
    return NodePopups::PopupLoaded<T>::Free(std::move(function));
}

}  // namespace

// Messages

void NodePopups::ShowMessage(const std::string& message, Message options) {
    PopupSystem::Options system{.type = PopupSystem::SimpleMessage, .title = options.title};
    system.onAccept = PopupSystem::OnAccept::Free([answer = options.onAccept](bool accept, bool) { answer(accept); });
    system.hasButton = options.hasButton;
    system.autoClose = options.autoClose;
    system.hasCloseButton = options.hasCloseButton;
    OpenUnique<PopupSystem>([message, system](PopupSystem& popup) { popup.Init(message, system); }, options.popupTag);
}

void NodePopups::CloseMesssage(const std::string& popupTag) {
    if (!popupTag.empty()) ClosePopup<PopupSystem>(popupTag);
}

void NodePopups::ShowMessageRemember(const std::string& message, const std::string& title,
                                     engine::Delegate<void(bool, bool)> onAccept, const std::string& popupTag,
                                     bool hasCloseButton) {
    const PopupSystem::Options system{.type = PopupSystem::SimpleMessage,
                                      .title = title,
                                      .remember = true,
                                      .onAccept = std::move(onAccept),
                                      .hasCloseButton = hasCloseButton};
    OpenPopup(SetUp<PopupSystem>([message, system](PopupSystem& popup) { popup.Init(message, system); }), {}, popupTag);
}

void NodePopups::CheckReminderAndRun(const std::string& message, const std::string& key,
                                     engine::Delegate<void()> action, const std::string& title,
                                     const std::string& popupTag) {
    if (Reminders().Has(ReminderKey(key))) return action();
    const auto onAnswer = [key, action](bool accept, bool remember) {
        if (!accept) return;
        action();
        Remember(key, remember);
    };
    ShowMessageRemember(message, title, engine::Delegate<void(bool, bool)>::Free(onAnswer), popupTag);
}

void NodePopups::ForgetReminder(const std::string& key) { Remember(key, false); }

void NodePopups::ShowErrorMessage(const std::string& text, FeedbackType type, bool locale, const std::string& popupTag,
                                  engine::Delegate<void()> onClosed) {
    if (SplashScreen::IsSplashVisible())
        return static_cast<void>(NativeDialog::ShowDialog(Horizontal, Localize("PopupError.GenericTitle"),
                                                          Localize(text), {}, std::move(onClosed),
                                                          {Localize("Generic.Accept")}));
    const auto setUp = [shown = Localize(text, locale), type, onClosed](PopupError& popup) {
        popup.SetText(shown).SetFeedback(type);
        popup.OnClosed += Popup::Callback::Free([onClosed](Popup&) { onClosed(); });
    };
    OpenPopup(SetUp<PopupError>(setUp), {}, popupTag);
}

// Questions

void NodePopups::ShowDialog(const std::string& title, const std::string& message, OnResult onResult, Dialog options) {
    const bool hasOwnButtons = !options.popupName.empty();
    if (hasOwnButtons) options.hasCancel = options.hasClose = false;
    const std::string accept = ButtonText(options.acceptTxtBtn, "Generic.Accept");
    const std::string cancel = hasOwnButtons ? std::string() : ButtonText(options.cancelTxtBtn, "Generic.Cancel");
    const std::string shownTitle = Localize(title, options.locale), shownMessage = Localize(message, options.locale);

    if (SplashScreen::IsSplashVisible() || !CurrentScene::Get()) {
        const auto onPressed = [onResult, closes = options.closeOnResult](NativeDialog&, engine::TapButton&,
                                                                          int index) {
            SafeInvoke(onResult, index == 0 ? DialogResult::Accept : DialogResult::Cancel);
            return closes;
        };
        const bool hasSecond = options.hasCancel || options.hasClose;
        return static_cast<void>(NativeDialog::ShowDialog(Horizontal, shownTitle, shownMessage,
                                                          NativeDialog::Callback::Free(onPressed), options.onClosed,
                                                          {accept, hasSecond ? cancel : std::string()}));
    }
    CloseDialog(options.popupTag);
    const auto setUp = [=](PopupGeneric& popup) {
        popup.Init(shownTitle, shownMessage, 2, accept, cancel);
        const auto answer = [&popup, onResult](DialogResult result) {
            return Button::Callback{popup, [&popup, onResult, result](Button&) {
                                        SafeInvoke(onResult, result);
                                        popup.Close();
                                    }};
        };
        popup.ButtonAccept()->OnTouched = answer(DialogResult::Accept);
        if (options.hasCancel) {
            popup.ButtonCancel()->OnTouched = answer(DialogResult::Cancel);
        } else if (!hasOwnButtons) {
            popup.ButtonCancel()->Object().SetActive(false);
            engine::Transform& place = popup.ButtonAccept()->Transform();
            place.SetLocalPosition({0, place.LocalPosition().y});
        }
        if (options.hasClose)
            popup.ButtonClose()->OnTouched = answer(DialogResult::Close);
        else if (!hasOwnButtons)
            popup.ButtonClose()->Object().SetActive(false);
        popup.OnClosed += Popup::Callback::Free([onClosed = options.onClosed](Popup&) { SafeInvoke(onClosed); });
        SafeInvoke(options.onInit, popup);
    };
    const bool isKnown = Redirector::PopupGameExists(options.popupName) || Redirector::PopupExists(options.popupName);
    OpenUnique<PopupGeneric>(setUp, options.popupTag, isKnown ? options.popupName : std::string());
}

void NodePopups::CloseDialog(const std::string& popupTag) {
    if (!popupTag.empty()) ClosePopup<PopupGeneric>(popupTag);
}

void NodePopups::ShowErrorDialog(engine::Delegate<void()> onRetry, const std::string& title, const std::string& message,
                                 bool locale, const std::string& popupTag) {
    ShowDialog(title, message, OnResult::Free([onRetry](DialogResult) { SafeInvoke(onRetry); }),
               {.hasCancel = false, .locale = locale, .popupTag = popupTag, .hasClose = false});
}

// Loading

bool NodePopups::ShowLoading(Loading options) {
    if (ILoadingPopup* const cover = CoverOfScene()) {
        cover->ShowLoadingPopup(options.popupTag,
                                options.message.empty() ? std::string() : Localize(options.message, options.locale),
                                engine::Delegate<void()>::Free([onShown = options.onFinished] { onShown(nullptr); }));
        return true;
    }
    const auto setUp = [options](PopupLoading& popup) {
        const std::string message = options.message.empty() ? "PopupLoading.loading" : options.message;
        if (options.locale)
            popup.SetTextLocale(message, options.optionalMessage);
        else
            popup.SetText(message, options.optionalMessage);
        options.onLoaded(&popup);
        popup.OnIntroFinished += {popup, [&popup, onFinished = options.onFinished](Popup&) { onFinished(&popup); }};
    };
    return OpenUnique<PopupLoading>(setUp, options.popupTag, IGameClient::Current().GetLoadingPopupPath());
}

void NodePopups::CloseLoading(const std::string& popupTag) {
    if (ILoadingPopup* const cover = CoverOfScene()) return cover->HideLoadingPopup(popupTag);
    ClosePopup<PopupLoading>(popupTag);
}

bool NodePopups::IsLoadingShown() {
    const ILoadingPopup* const cover = CoverOfScene();
    return cover ? cover->IsLoadingShown() : IsPopupOpen<PopupLoading>();
}

}  // namespace KestrowLib
