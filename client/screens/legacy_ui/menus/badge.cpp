#include "client/screens/legacy_ui/menus/badge.h"

#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {

void Badge::Attach(Node& owner, Corner corner, float inset) {
    const auto* scene = CurrentScene::Get();
    const auto original = scene ? scene->NotifyIconTemplate() : nullptr;
    if (!original || icon_) return;
    const engine::Vec3 size = Extensions::MiscExt::GetLocalBounds(owner).size;
    engine::SceneObject& icon = engine::Application::Current().Scenes().Clone(*original, &owner.Object());
    icon.SetName(owner.Object().Name() + "_IconPosition");
    const float x = size.x / 2 - inset;
    icon.Transform().SetLocalPosition({corner == Corner::UpperRight ? x : -x, size.y / 2 - inset, 0});
    Extensions::MiscExt::SetSortingLayerRecursively(icon, Extensions::MiscExt::GetSortingLayer(owner));
    Extensions::MiscExt::IncSortingOrderRecursively(icon, Extensions::MiscExt::GetSortingOrder(owner) + 5);
    icon_ = &icon;
    SetCount(0);
}

void Badge::MoveTo(engine::Vec3 place) {
    if (icon_) icon_->Transform().SetLocalPosition(place);
}

void Badge::SetCount(int count) {
    if (!icon_) return;
    icon_->SetActive(count > 0);
    if (auto* number = icon_->Get<NotificationIcon>()) number->SetCount(count);
}

}  // namespace KestrowLib
