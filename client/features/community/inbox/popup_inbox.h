#pragma once

#include "client/features/community/friends/cell_list.h"
#include "client/features/community/inbox/user_inbox_settings.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Inbox {

/// A letter, with the button that opens it.
class InboxMessageRow : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<InboxMessageRow>& type);

    void Show(std::shared_ptr<Settings::InboxMessageItem> message);

protected:
    void OnAwake() override;

private:
    void Collect();

    engine::Ref<engine::TextRenderer> labelTitle_, labelMessage_, labelButtonCollect_;
    engine::Ref<Kestrow::SDK::UI::Button> buttonCollect_;
    engine::Ref<engine::SpriteRenderer> face_, picture_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> icon_;
    std::shared_ptr<const engine::Sprite> giftFace_, letterFace_;  ///< of the button
    std::shared_ptr<Settings::InboxMessageItem> message_;
};

class InboxMessageList : public Friends::CellList {
public:
    static void Describe(engine::ClassBuilder<InboxMessageList>& type) { type.Base<CellList>(); }

protected:
    int CellCount() const override { return int(Settings::UserInboxSettings::Messages().size()); }
    void ShowCell(engine::SceneObject& cell, int index) override {
        cell.Get<InboxMessageRow>()->Show(Settings::UserInboxSettings::Messages()[std::size_t(index)]);
    }
};

}  // namespace KestrowLib::UI::Inbox

/// The letters that wait for the player.
class PopupInbox : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupInbox>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    void OnInboxChanged(const KestrowLib::Settings::UserInboxSettingsChangedEvent& event);
    void CollectAll();
    void Updated();

    engine::Ref<KestrowLib::UI::Inbox::InboxMessageList> inboxList_;
    engine::Ref<engine::SceneObject> emptyInbox_;
    engine::Ref<Kestrow::SDK::UI::Button> collectAllButton_, buttonClose_;
};
