/*
 * Shows, hides and opens the lobby's doors and marks those behind which something waits. PopupDoor
 * and DoorBadge read their state from Doors once on waking and again whenever its OnChanged fires.
 * DoorNod instead looks once after its row has become active. The badge count ties them together:
 * it lights the door, fills the number and picks the door that nods.
 */
#include "client/features/lobby/popup_door.h"

#include <cmath>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/shell/travel/traveler.h"
#include "engine/anim/tween.h"

namespace KestrowLib {
namespace {

constexpr int LargestNumber = 99;
constexpr float NodSeconds = 0.3f, NodDegrees = 8;

}  // namespace

void PopupDoor::Describe(engine::ClassBuilder<PopupDoor>& type) {
    type.Base<Actor>()
        .Field("door", &PopupDoor::door_)
        .Field("popup", &PopupDoor::popup_)
        .Field("icons", &PopupDoor::icons_)
        .Field("icon", &PopupDoor::icon_)
        .Field("labels", &PopupDoor::labels_)
        .Field("text", &PopupDoor::text_)
        .Field("lit", &PopupDoor::lit_)
        .Field("unlit", &PopupDoor::unlit_);
}

void PopupDoor::OnAwake() {
    Actor::OnAwake();
    if (auto* button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&PopupDoor::Open>(this);
    if (auto* button = Get<Button>()) button->OnTouched += Button::Callback(*this, [this](Button&) { Open(); });
    // Without an icon or a text of its own the door keeps what the template shows.
    for (const auto& icon : icons_)
        if (icon && icon_) icon->SetSprite(icon_);
    for (const auto& label : labels_)
        if (label && !text_.empty()) label->SetLabelText(text_);
    Doors::Current().OnChanged.AddListener<&PopupDoor::Refresh>(this);
    Refresh();
}

void PopupDoor::Open() {
    // A door name goes before a popup class when both are given; Refresh decides by the same rule.
    if (door_.empty())
        IPopups::Current().Open({.popup = popup_, .unique = true});
    else
        Doors::Current().Open(door_);
}

void PopupDoor::Refresh() {
    const bool isThere = door_.empty() ? IPopups::Current().Exists(popup_) : Doors::Current().IsThere(door_);
    // A door that has just a popup has no badge, so it always looks unlit.
    const bool waits = !door_.empty() && Doors::Current().Badge(door_) > 0;
    if (lit_) lit_->SetActive(waits);
    if (unlit_) unlit_->SetActive(!waits);
    // The layout is rebuilt just when the door appears or disappears, not at each change of a
    // badge.
    if (Object().IsActive() == isThere) return;
    Object().SetActive(isThere);
    engine::SceneObject* const row = Object().Parent();
    if (auto* const group = row ? row->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>() : nullptr) group->Rebuild();
}

void DoorNod::Frame() {
    // While the player travels the nod stays due, so it is seen on arrival.
    if (!isDue_ || Traveler::IsTraveling()) return;
    // Cleared before the search: if nothing waits now, a badge that comes later makes no door nod
    // until the row is activated again.
    isDue_ = false;
    for (PopupDoor* const door : Object().GetAllInTree<PopupDoor>()) {
        if (door->Door().empty() || Doors::Current().Badge(door->Door()) == 0) continue;
        engine::Transform& place = door->Transform();
        // One full sine wave: a quarter through it stands at 8 degrees, at three quarters at -8,
        // and at the end it is upright again.
        const auto turn = [&place](float part) { place.SetAngle(NodDegrees * std::sin(part * 2 * engine::Pi)); };
        engine::Animate(place, NodSeconds, {}, turn).SetEase(engine::Ease::Linear);
        return;
    }
}

// The number

void DoorBadge::Describe(engine::ClassBuilder<DoorBadge>& type) {
    type.Base<Actor>().Field("door", &DoorBadge::door_).Field("number", &DoorBadge::number_);
}

void DoorBadge::OnAwake() {
    Actor::OnAwake();
    const auto* const around = Object().GetInAncestors<PopupDoor>();
    // An own name wins, so a badge inside one door can count for another.
    if (door_.empty() && around) door_ = around->Door();
    Doors::Current().OnChanged.AddListener<&DoorBadge::Refresh>(this);
    Refresh();
}

void DoorBadge::Refresh() {
    const int count = door_.empty() ? 0 : Doors::Current().Badge(door_);
    // As shown_ starts at -1, the first call gets past this even with a count of 0 and hides the
    // badge.
    if (std::exchange(shown_, count) == count) return;
    Object().SetActive(count > 0);
    // 99 is shown as "99", 100 as "99+".
    if (number_) number_->SetText(count > LargestNumber ? std::to_string(LargestNumber) + "+" : std::to_string(count));
    if (count == 0 || !IsRunning()) return;
    // A pop still under way would pull against the new one, which starts at half size.
    engine::KillTweensOf(Transform());
    Transform().SetLocalScale({0.5f, 0.5f, 1});
    engine::ScaleTo(Transform(), engine::Vec3{1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

}  // namespace KestrowLib
