#include "client/features/community/panel/older_friend_list.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/friend.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {

void WidgetFriendBar::Describe(engine::ClassBuilder<WidgetFriendBar>& type) {
    type.Base<OlderBar>()
        .Field("selectedColor", &WidgetFriendBar::selectedColor_)
        .Field("unselectedColor", &WidgetFriendBar::unselectedColor_);
}

void WidgetFriendBar::OnAwake() {
    OlderBar::OnAwake();
    if (const auto* const name = GetChildLabel("LabelRealName")) hereColor_ = name->Color();
    if (const auto* const game = GetChildSprite("SpriteGame")) anyGame_ = game->Sprite();
}

void WidgetFriendBar::Init(const FriendExtract& shown) {
    const bool isSomebodyElse = std::exchange(friend_, shown).Id != shown.Id;
    const Friend person(shown);
    const auto show = [this](const char* part, bool isShown) {
        if (auto* const object = GetChildSceneObject(part)) object->SetActive(isShown);
    };
    if (auto* const name = GetChildLabel("LabelRealName")) {
        name->SetText(person.GetDisplayName());
        name->SetColor(shown.IsOnline ? hereColor_ : engine::Color{1, 0, 0, 1});
    }
    SetChildText("LabelNickname", shown.Nickname);
    show("LabelNickname", person.ShouldShowRealName() && !shown.Nickname.empty());
    show("SpriteFacebook", person.Auth == Friend::AuthType::Facebook);
    show("SpriteFavourite", shown.Favourite);
    show("GridPlaying", shown.IsOnline);
    if (auto* const game = shown.IsOnline ? GetChildSprite("SpriteGame") : nullptr) {
        game->SetSprite(anyGame_);  // the bar may have shown that of another one
        ShowSprite(game, std::to_string(shown.VideoGame));
    }
    for (const char* const grid : {"GridBottom", "GridNick", "GridPlaying"})
        if (auto* const layout = GetChildWidget<GridLayout>(grid)) layout->Layout();
    if (isSomebodyElse) ShowFace();
}

void WidgetFriendBar::ShowFace() {
    constexpr float PartOfDefault = 0.66f;
    auto* const avatar = GetChildWidget<Avatar>("Avatar");
    const auto* const place = GetChildSprite("DefaultAvatar");
    if (!avatar || !place) return;
    const engine::Vec3 scale = place->Transform().LocalScale();
    avatar->InitImage(friend_.Id, {.scale = PartOfDefault * scale.x,
                                   .scaleDefault = PartOfDefault * scale.y,
                                   .position = place->Transform().LocalPosition(),
                                   .sortingLayerName = place->SortingLayer(),
                                   .sortingOrder = place->SortingOrder() + 1});
}

void WidgetFriendBar::Tint(const engine::Color& color) {
    if (auto* const bar = Get<engine::SpriteRenderer>()) bar->SetColor(color);
}

void ContentFriendList::Describe(engine::ClassBuilder<ContentFriendList>& type) {
    type.Base<OlderBarList>().Field("templateFriendBarWidget", &ContentFriendList::templateFriendBarWidget_);
}

void ContentFriendList::OnAwake() {
    OlderBarList::OnAwake();
    FindRegion("ScrollFriends");
}

void ContentFriendList::Init(WidgetFriendMenu& menu) {
    menu_ = &menu;
    menu.OnClosed().AddListener<&ContentFriendList::BarUnselected>(this);
}

void ContentFriendList::UpdateFriends(const std::vector<FriendExtract>& friends) {
    for (std::size_t i = 0; i < friends.size(); ++i) {
        OlderBar* const bar =
            i < Bars().size() ? Bars()[i].Get() : AddBar(templateFriendBarWidget_.get(), "WidgetFriendBar");
        if (bar) dynamic_cast<WidgetFriendBar&>(*bar).Init(friends[i]);
    }
}

void ContentFriendList::BarSelected(OlderBar& bar) {
    OlderBarList::BarSelected(bar);
    if (menu_) menu_->ActiveFriendMenu(dynamic_cast<WidgetFriendBar&>(bar).FriendInfo(), bar.Object(), bar.Object());
}

void ContentFriendList::BarUnselected() {
    OlderBarList::BarUnselected();
    if (menu_ && menu_->IsOpen()) menu_->Close();
}

}  // namespace KestrowLib::UI::Friends
