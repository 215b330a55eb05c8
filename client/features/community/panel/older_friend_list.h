#pragma once

#include "client/features/community/friends/widget_friend_menu.h"
#include "client/features/community/panel/older_bars.h"

namespace KestrowLib::UI::Friends {

/// A friend in the list of older screens. Children that it knows: "LabelRealName", "LabelNickname", "SpriteFacebook",
/// "SpriteFavourite", "GridPlaying" with "SpriteGame", "GridNick", "GridBottom", and "Avatar", whose picture lies where
/// "DefaultAvatar" is.
class WidgetFriendBar : public OlderBar {
public:
    static void Describe(engine::ClassBuilder<WidgetFriendBar>& type);

    void Init(const FriendExtract& shown);
    const FriendExtract& FriendInfo() const { return friend_; }

    void Select() override { Tint(selectedColor_); }
    void Unselect() override { Tint(unselectedColor_); }

protected:
    void OnAwake() override;

private:
    void Tint(const engine::Color& color);
    void ShowFace();

    engine::Color selectedColor_, unselectedColor_;
    engine::Color hereColor_;                        ///< of the name, as the template has it
    std::shared_ptr<const engine::Sprite> anyGame_;  ///< the template's, for games without a picture
    FriendExtract friend_;
};

/// The list itself: a tab with the list "ScrollFriends", for screens that have friends to show:
///   tab->Init(menu);
///   tab->UpdateFriends(FriendListManager::Get().FriendList());
/// The menu opens for the chosen one.
class ContentFriendList : public OlderBarList {
public:
    static void Describe(engine::ClassBuilder<ContentFriendList>& type);

    void Init(WidgetFriendMenu& menu);
    /// The bars that there are take the first of them. Whatever bars are left over stay as they are.
    void UpdateFriends(const std::vector<FriendExtract>& friends);

    void BarSelected(OlderBar& bar) override;
    void BarUnselected() override;

protected:
    void OnAwake() override;

private:
    std::shared_ptr<engine::SceneObject> templateFriendBarWidget_;
    engine::Ref<WidgetFriendMenu> menu_;
};

}  // namespace KestrowLib::UI::Friends
