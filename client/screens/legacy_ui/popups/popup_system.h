#pragma once

#include <string>

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/check_box.h"

namespace KestrowLib {

/// A short text with a button: a message, or an error of the game server, some of which lead to the store. Children:
/// "LabelTitle", "LabelText", "ButtonBuy" with "ButtonBuyText", "ButtonClose", "ButtonFacebook", "CheckBoxRemember".
class PopupSystem : public Popup {
public:
    /// Besides these the number of an error.
    enum CustomType {
        FacebookLoginReminer = -100,
        SimpleMessage,
        GrantPromo,
        LobbyCoins,
        LobbyCredits,
        LobbyDestroyCoins,
        GuestLoginAdvice,
    };
    using OnAccept = engine::Delegate<void(bool accept, bool remember)>;

    struct Options {
        int type = -1;
        std::string title = {};
        bool remember = false;  ///< asks whether to remember the answer
        OnAccept onAccept = {};
        bool hasButton = true;
        bool autoClose = false;  ///< after five seconds
        bool hasCloseButton = true;
        int currencyType = 0;  ///< what is missing, for errors that don't say it: 0 coins, 1 credits
    };

    static void Describe(engine::ClassBuilder<PopupSystem>& type);

    /// Once, before it opens.
    void Init(const std::string& text, const Options& options);

protected:
    void OnAwake() override;

private:
    void ShowCurrencyButton(bool credits);
    void ShowDefaultButtons(const Options& options);
    void ShowAcceptButton();
    void Answer(bool accept);
    void OnAcceptTouched(Button&) { Answer(true); }
    void OnCloseTouched(Button&) { Answer(false); }

    engine::Ref<CheckBox> checkBoxRemember_;
    engine::Ref<Button> buttonClose_, buttonBuy_, buttonFacebook_;
    engine::Ref<engine::TextRenderer> labelTitle_, textLabel_, buttonBuyText_;
    OnAccept onAccept_;
};

}  // namespace KestrowLib
