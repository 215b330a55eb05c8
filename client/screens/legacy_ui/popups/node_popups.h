#pragma once

#include <string>
#include <vector>

#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/react/event.h"
#include "client/screens/legacy_ui/popups/popup_requests.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

class PopupGeneric;
class PopupLoading;

/// Which button of a dialog was pressed.
enum class DialogResult { Accept, Cancel, Close };

/// Opens popups, messages, questions and the like in front of the scene that is on. Nodes have all of this; everybody
/// else writes Node:: before it.
///   ShowMessage("Friends.Invited");
///   ShowDialog("Shop.Buy", "Shop.BuyQuestion", {*this, [this](DialogResult result) { … }});
///   ShowErrorMessage("Shop.Failed");
///   ShowLoading();  …  CloseLoading();
///   OpenPopup<PopupGift>({*this, [gift](PopupGift& popup) { popup.Init(gift); }});
/// A tag tells popups of one class apart: two with the same tag are never there at once where "unique" is said.
class NodePopups {
public:
    template <class T>
    using PopupLoaded = engine::Delegate<void(T&)>;
    using Tag = PopupLoads::Tag;

    // Popups of any class. False when it doesn't open. `onPopupLoaded` sets it up before that.

    template <class T>
    static bool OpenPopup(PopupLoaded<T> onPopupLoaded = {}, PopupRequest::Callback onPreDestroy = {},
                          std::string popupTag = {}, std::string prefabName = {}) {
        return Request(MakeRequest<T>(onPopupLoaded, onPreDestroy, popupTag, prefabName));
    }
    template <class T>
    static bool OpenPopupUnique(PopupLoaded<T> onPopupLoaded = {}, PopupRequest::Callback onPreDestroy = {},
                                std::string popupTag = {}, std::string prefabName = {}) {
        PopupRequest request = MakeRequest<T>(onPopupLoaded, onPreDestroy, popupTag, prefabName);
        request.unique = true;
        return Request(std::move(request));
    }
    // From the folder of this game.
    template <class T>
    static bool OpenPopupGame(PopupLoaded<T> onPopupLoaded = {}, PopupRequest::Callback onPreDestroy = {},
                              std::string popupTag = {}, std::string prefabName = {}) {
        PopupRequest request = MakeRequest<T>(onPopupLoaded, onPreDestroy, popupTag, prefabName);
        request.root = GameRoot();
        return Request(std::move(request));
    }
    template <class T>
    static bool OpenPopupUniqueGame(PopupLoaded<T> onPopupLoaded = {}, PopupRequest::Callback onPreDestroy = {},
                                    std::string popupTag = {}, std::string prefabName = {}) {
        PopupRequest request = MakeRequest<T>(onPopupLoaded, onPreDestroy, popupTag, prefabName);
        request.unique = true;
        request.root = GameRoot();
        return Request(std::move(request));
    }
    /// With everything else that a request can say.
    static bool Request(PopupRequest request);
    template <class T>
    static PopupRequest MakeRequest(PopupLoaded<T> onPopupLoaded = {}, PopupRequest::Callback onPreDestroy = {},
                                    std::string popupTag = {}, std::string prefabName = {}) {
        PopupRequest request;
        request.type = &engine::TypeOf<T>();
        if (onPopupLoaded)
            request.onPopupLoaded =
                PopupRequest::Callback::Free([onPopupLoaded](Popup& popup) { onPopupLoaded(dynamic_cast<T&>(popup)); });
        request.onPreDestroy = std::move(onPreDestroy);
        request.popupTag = std::move(popupTag);
        request.prefabName = std::move(prefabName);
        return request;
    }
    /// Where the popups of this game lie.
    static std::string GameRoot();
    /// The folder of this game if it has a popup of this name, else that of all games.
    static std::string RootOf(const std::string& popupName);

    /// With the popup, and whether it is seen from now on: for what has to make way for popups.
    static Kestrow::SDK::React::Event<Popup&, bool>& OnPopupVisibilityChanged();

    /// The first that is open and isn't closing, of this class or derived from it.
    template <class T>
    static T* FindPopup(Tag popupTag = {}) {
        return dynamic_cast<T*>(FindPopup(engine::TypeOf<T>(), popupTag));
    }
    static Popup* FindPopup(const engine::Type& type, Tag popupTag = {});
    template <class T>
    static std::vector<T*> FindPopups() {
        std::vector<T*> all;
        for (Popup* popup : FindPopups(engine::TypeOf<T>())) all.push_back(dynamic_cast<T*>(popup));
        return all;
    }
    static std::vector<Popup*> FindPopups(const engine::Type& type);

    /// Also those that are still on their way, or wait.
    template <class T>
    static void ClosePopup(Tag popupTag = {}) {
        ClosePopup(engine::TypeOf<T>(), popupTag);
    }
    static void ClosePopup(const engine::Type& type, Tag popupTag = {});

    template <class T>
    static bool IsPopupLoading(Tag popupTag = {}) {
        return PopupLoads::IsLoading(engine::TypeOf<T>(), popupTag);
    }
    static int NumPopupLoading() { return PopupLoads::Count(); }
    /// Open, or on its way.
    template <class T>
    static bool IsPopupOpen(Tag popupTag = {}) {
        return IsPopupOpen(engine::TypeOf<T>(), popupTag);
    }
    static bool IsPopupOpen(const engine::Type& type, Tag popupTag = {});

    // While something must not be interrupted popups wait, or stay away.

    static void StartQueuingPopups() { PopupRequestHandler::Current().StartQueuing(); }
    static void StopQueuingPopups() { PopupRequestHandler::Current().StartAccepting(); }
    static void StartDiscardingPopups() { PopupRequestHandler::Current().StartDiscarding(); }
    static void StopDiscardingPopups() { PopupRequestHandler::Current().StartAccepting(); }

    // Messages.

    struct Message {
        std::string title = {};
        engine::Delegate<void(bool accept)> onAccept = {};
        std::string popupTag = {};
        bool hasButton = true;
        bool autoClose = false;  ///< after five seconds
        bool hasCloseButton = true;
    };
    /// One with each tag at a time.
    static void ShowMessage(const std::string& message, Message options);
    static void ShowMessage(const std::string& message) { ShowMessage(message, {}); }
    static void CloseMesssage(const std::string& popupTag);

    /// With a box for "don't ask again".
    static void ShowMessageRemember(const std::string& message, const std::string& title = {},
                                    engine::Delegate<void(bool accept, bool remember)> onAccept = {},
                                    const std::string& popupTag = {}, bool hasCloseButton = true);
    /// Asks first, unless the player doesn't want to be asked for this key any more.
    static void CheckReminderAndRun(const std::string& message, const std::string& key, engine::Delegate<void()> action,
                                    const std::string& title = {}, const std::string& popupTag = {});
    static void ForgetReminder(const std::string& key);

    // Questions. Texts are keys of the string tables unless `locale` is off.

    struct Dialog {
        bool hasCancel = true;
        bool locale = true;
        std::string popupTag = {};
        std::string acceptTxtBtn = {}, cancelTxtBtn = {};  ///< keys, or the texts themselves
        bool hasClose = true;
        engine::Delegate<void(PopupGeneric&)> onInit = {};
        bool closeOnResult = true;  ///< while the splash screen shows; else it closes anyway
        engine::Delegate<void()> onClosed = {};
        std::string popupName = {};  ///< another template, with buttons of its own
    };
    using OnResult = engine::Delegate<void(DialogResult)>;
    static void ShowDialog(const std::string& title, const std::string& message, OnResult onResult, Dialog options);
    static void ShowDialog(const std::string& title, const std::string& message, OnResult onResult = {}) {
        ShowDialog(title, message, std::move(onResult), {});
    }
    static void CloseDialog(const std::string& popupTag);
    /// With one button, which tries again.
    static void ShowErrorDialog(engine::Delegate<void()> onRetry, const std::string& title, const std::string& message,
                                bool locale = true, const std::string& popupTag = {});

    /// What went wrong, or right, until the player taps. Also while the splash screen shows.
    static void ShowErrorMessage(const std::string& text, FeedbackType type = FeedbackType::Error, bool locale = true,
                                 const std::string& popupTag = {}, engine::Delegate<void()> onClosed = {});

    // The player has to wait.

    struct Loading {
        std::string message = {};  ///< empty: "Loading"
        std::string popupTag = {};
        /// When it is made, and when it is up. Newer scenes have no popup for it: only the latter, with nothing.
        engine::Delegate<void(PopupLoading*)> onLoaded = {}, onFinished = {};
        std::string optionalMessage = {};
        bool locale = true;
    };
    static bool ShowLoading(Loading options);
    static bool ShowLoading() { return ShowLoading({}); }
    /// Without a tag that which was opened without one.
    static void CloseLoading(const std::string& popupTag = {});
    static bool IsLoadingShown();
};

}  // namespace KestrowLib
