#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/features/accounts/nickname.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/requests/paid_once.h"

namespace Kestrow::SDK::Sprites {
class RemoteSpriteRenderer;
}

namespace KestrowLib {

class InputField;

/// What a guest can make their own: the game's pictures behind it, a button that accepts, one that closes. Children:
/// "ButtonAccept", "ButtonClose", "Background", "Character".
class PopupChangeGuest : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupChangeGuest>& type);

    /// Without a close button the player has to choose.
    virtual void Init(bool hasCloseButton, engine::Delegate<void()> onClose, const std::vector<FastPromo>& promos);
    bool OnBackButtonPressed() override;

protected:
    virtual void AcceptButtonOnTouch() {}
    virtual std::string AssetsFolder() const = 0;
    /// The player may try again.
    void OnError(const std::string& messageKey, const engine::ValueList& arguments = {});
    Button* AcceptButton() const { return GetChildButton("ButtonAccept"); }
};

/// A new name for a guest. Children: "TextField", "LabelNewAcceptedNick", "LabelTitle", "LabelSubTitle", "LabelInfo",
/// "LabelAccept", "PopBoxEnd".
class PopupChangeNicknameGuest : public PopupChangeGuest {
public:
    static void Describe(engine::ClassBuilder<PopupChangeNicknameGuest>& type);

protected:
    void OnStart() override;
    void AcceptButtonOnTouch() override;
    std::string AssetsFolder() const override { return "PopupChangeNickname"; }

private:
    engine::Task<> ChangeTo(std::string name);
    void OnSuccess(const std::string& name);

    engine::Ref<InputField> textField_;
    std::string formerText_;
    bool isDone_ = false;
};

class PopupChangeAvatarGuest;

/// One face to choose.
class WidgetChangeAvatarGuest : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetChangeAvatarGuest>& type);

    void Init(const FastPromo& promo, PopupChangeAvatarGuest& popup);
    void SetHighlightedAvatar();
    void DeselectAvatar();
    const std::string& PromoUid() const { return promoUid_; }

private:
    void Scale(float scale);

    engine::Ref<Kestrow::SDK::Sprites::RemoteSpriteRenderer> picture_;
    engine::Ref<engine::SceneObject> highlight_;
    std::string promoUid_;
};

/// A face for a guest, one for each promotion. Children: "Avatars", whose first child is the template of a face.
class PopupChangeAvatarGuest : public PopupChangeGuest {
public:
    static void Describe(engine::ClassBuilder<PopupChangeAvatarGuest>& type);

    void Init(bool hasCloseButton, engine::Delegate<void()> onClose, const std::vector<FastPromo>& promos) override;
    void SelectAvatar(WidgetChangeAvatarGuest& avatar);

protected:
    void AcceptButtonOnTouch() override;
    std::string AssetsFolder() const override { return "PopupChangeAvatar"; }

private:
    void Load(const std::vector<FastPromo>& promos);
    void LayOut();
    engine::Task<> ChangeTo(std::string uid);
    engine::Task<std::optional<bool>> Take(std::string uid, bool again);

    engine::Ref<WidgetChangeAvatarGuest> avatarSelected_;
    std::vector<engine::Ref<WidgetChangeAvatarGuest>> avatars_;
    PaidOnce face_;
    std::string refusal_;
};

}  // namespace KestrowLib
