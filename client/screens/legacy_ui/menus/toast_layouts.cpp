#include "client/screens/legacy_ui/menus/toast_layouts.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib::ToastLayouts {
namespace {

/// The layout of that name, alone, as a node.
Node& OnlyShow(WidgetToast& toast, const char* name) {
    engine::SceneObject* layout = nullptr;
    for (const auto& child : toast.Object().Children()) {
        const bool isIt = child->Name() == name;
        if (isIt) layout = child.get();
        if (isIt || child->Name().starts_with("Layout")) child->SetActive(isIt);
    }
    if (!layout) throw engine::MissingReferenceException(std::string("The toast has no ") + name);
    return layout->GetOrAdd<Node>();
}

void SetActive(const Node& layout, const char* name, bool isActive) {
    if (auto* object = layout.GetChildSceneObject(name)) object->SetActive(isActive);
}

Buttons ShowMessage(WidgetToast& toast, const MessageToastData& data) {
    const Node& layout = OnlyShow(toast, data.Title.empty() ? "LayoutText" : "LayoutMessage");
    if (auto* icon = layout.GetChildSprite("SpriteIcon"))
        icon->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(data.IconName));
    layout.SetChildText("LabelTitle", data.Title);
    layout.SetChildText("LabelMessage", data.Message);
    return {};
}

Buttons ShowDecision(WidgetToast& toast, const DecisionToastData& data) {
    Node& layout = OnlyShow(toast, "LayoutDecision");
    layout.SetChildText("LabelMessage", data.Message);
    return {layout.OnChildTouched("ButtonAccept", [accepted = data.OnAccepted] { accepted(); }),
            layout.OnChildTouched("ButtonCancel", [rejected = data.OnRejected] { rejected(); })};
}

Buttons ShowFriend(WidgetToast& toast, const FriendToastData& data) {
    Node& layout = OnlyShow(toast, "LayoutFriend");
    layout.SetChildText("LabelFriendName", data.friendNickname);
    if (auto* const face = layout.GetChildWidget<AvatarRemoteSprite>("SpriteRemoteUserAvatar"))
        face->SetAvatarSprite(data.friendId, AvatarType::MediumAvatar);
    const auto openProfile = [id = data.friendId] {
        if (auto* scene = CurrentScene::Get()) scene->OpenPlayerProfile(id);
    };
    return {layout.OnChildTouched("ButtonProfile", openProfile),
            layout.OnChildTouched("SpriteRemoteUserAvatar", openProfile)};
}

void Post(const ToastAchievement& achievement) {
    ISocialStories::Current().PostFeed(achievement.Title, achievement.Description);
}

Buttons ShowAchievement(WidgetToast& toast, const AchievementToastData& data) {
    const ToastAchievement& achievement = data.Achievement;
    Node& layout = OnlyShow(toast, "LayoutAchievement");
    layout.SetChildText("LabelAchievementName", achievement.Title);
    layout.SetChildText("LeftPoints/LabelPoints", Extensions::MiscExt::ToStringLocale(achievement.Points));
    SetActive(layout, "LeftPoints/LabelPoints", achievement.Points != 0);
    layout.SetChildText("RightCoins/LabelCoins",
                        achievement.Coins ? Extensions::MiscExt::ToStringLocale(*achievement.Coins) : "");
    SetActive(layout, "RightCoins", achievement.Coins.has_value());
    if (auto* holder = layout.GetChildSceneObject("SpriteAchievement"); holder && !achievement.ImageUrl.empty())
        layout.DownloadImage(achievement.ImageUrl, holder);
    if (achievement.IsSharedAtOnce) engine::TaskScheduler::Current().Call(1, [achievement] { Post(achievement); });
    return {layout.OnChildTouched("ButtonShare", [achievement] { Post(achievement); })};
}

}  // namespace

Buttons Show(WidgetToast& toast, const ToastData& data) {
    if (const auto* message = dynamic_cast<const MessageToastData*>(&data)) return ShowMessage(toast, *message);
    if (const auto* decision = dynamic_cast<const DecisionToastData*>(&data)) return ShowDecision(toast, *decision);
    if (const auto* newcomer = dynamic_cast<const FriendToastData*>(&data)) return ShowFriend(toast, *newcomer);
    if (const auto* done = dynamic_cast<const AchievementToastData*>(&data)) return ShowAchievement(toast, *done);
    return {};
}

}  // namespace KestrowLib::ToastLayouts
