#pragma once

#include <string>

#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Asks for an address or a number. Children: "TextFieldMail", "ButtonClose", "ButtonLogin".
class PopupLogin : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupLogin>& type);
    const std::string& EmailOrPhone() const { return emailOrPhone_; }

protected:
    void OnStart() override;

private:
    std::string emailOrPhone_;
};

/// Asks a new player for an address or a number, a name and more. Children: "TextFieldMail", "TextFieldName",
/// "CheckBoxFemale", "CheckBoxMale", "ButtonCreate", "ButtonEula", "ButtonClose".
class PopupSignUp : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupSignUp>& type);

    /// What stands before the "@"; empty without one.
    static std::string ParseNameFromMail(const std::string& mail);
    /// A number has its country's code in front.
    const std::string& EmailOrPhone() const { return emailOrPhone_; }
    const std::string& Username() const { return username_; }

protected:
    void OnStart() override;

private:
    void SignUp();
    bool Validate();
    void CompleteNumber();
    void ShowGender(bool male);

    std::string emailOrPhone_, username_;
    bool male_ = false, isPhone_ = false;
};

}  // namespace KestrowLib
