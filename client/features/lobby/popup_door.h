#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// A button, of either family, that leads to another screen. While nobody has built that, the button is hidden, and a
/// layout group around it closes up:
///   {"class": "PopupDoor", "door": "post"}                  one of Doors, with its badge
///   {"class": "PopupDoor", "popup": "PopupMatchListing"}    any other screen, by its class
/// A template made for many doors has its icon and its text set here, and may look different while something waits.
class PopupDoor : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PopupDoor>& type);

    const std::string& Door() const { return door_; }

protected:
    void OnAwake() override;

private:
    void Open();
    void Refresh();

    std::string door_, popup_;
    std::vector<engine::Ref<engine::SpriteRenderer>> icons_;
    std::shared_ptr<const engine::Sprite> icon_;
    std::vector<engine::Ref<LocalizedLabel>> labels_;
    std::string text_;
    engine::Ref<engine::SceneObject> lit_, unlit_;  ///< seen while something waits behind the door, and else
};

/// On a row of doors: when the player comes to it, the first one behind which something waits nods once.
class DoorNod : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<DoorNod>& type) { type.Base<Actor>(); }

protected:
    void OnActiveChanged(bool active) override { isDue_ = active; }
    void Frame() override;

private:
    bool isDue_ = false;
};

/// The number on a door, or on a way to it. Without a name it is that of the door around it.
class DoorBadge : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<DoorBadge>& type);

protected:
    void OnAwake() override;

private:
    void Refresh();

    std::string door_;
    engine::Ref<engine::TextRenderer> number_;
    int shown_ = -1;
};

}  // namespace KestrowLib
