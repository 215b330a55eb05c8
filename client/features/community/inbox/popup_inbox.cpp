#include "client/features/community/inbox/popup_inbox.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_popups.h"
#include "engine/app/application.h"

using KestrowLib::Settings::UserInboxSettings;

namespace KestrowLib::UI::Inbox {

void InboxMessageRow::Describe(engine::ClassBuilder<InboxMessageRow>& type) {
    type.Base<Actor>()
        .Field("labelTitle", &InboxMessageRow::labelTitle_)
        .Field("labelMessage", &InboxMessageRow::labelMessage_)
        .Field("labelButtonCollect", &InboxMessageRow::labelButtonCollect_)
        .Field("buttonCollect", &InboxMessageRow::buttonCollect_)
        .Field("face", &InboxMessageRow::face_)
        .Field("giftFace", &InboxMessageRow::giftFace_)
        .Field("letterFace", &InboxMessageRow::letterFace_)
        .Field("picture", &InboxMessageRow::picture_)
        .Field("icon", &InboxMessageRow::icon_);
}

void InboxMessageRow::OnAwake() {
    Actor::OnAwake();
    KWLog::W(CommonLogCategories::Inbox)("Cache any UI Elements the inbox message needs");
    buttonCollect_->OnClick.AddListener<&InboxMessageRow::Collect>(this);
}

void InboxMessageRow::Show(std::shared_ptr<Settings::InboxMessageItem> message) {
    KWLog::W(CommonLogCategories::Inbox)("Update UI Elements of the inbox message");
    message_ = std::move(message);
    labelTitle_->SetText(message_->LocaleTitle());
    labelMessage_->SetText(message_->LocaleBody());
    labelButtonCollect_->SetText(message_->LocaleCaption());
    const bool hasGift = message_->Handle()->HasGift();
    face_->SetSprite(hasGift ? giftFace_ : letterFace_);
    labelButtonCollect_->SetColor(hasGift ? engine::Color::Hex(0x2B2140) : engine::Color::White());
    buttonCollect_->ToggleInteractable(!UserInboxSettings::Instance()->IsUnderWay(*message_));

    // The game has the usual pictures; any other one comes from outside.
    const std::string icon = message_->LocaleIcon();
    auto own = engine::Application::Current().Assets().Load<const engine::Sprite>(icon);
    picture_->SetSprite(own);
    icon_->SwitchTo(own ? std::string() : icon);
}

void InboxMessageRow::Collect() {
    buttonCollect_->ToggleInteractable(false);
    UserInboxSettings::Instance()->CallToAction({message_});
}

}  // namespace KestrowLib::UI::Inbox

void PopupInbox::Describe(engine::ClassBuilder<PopupInbox>& type) {
    type.Base<BaseUIView>()
        .Field("inboxList", &PopupInbox::inboxList_)
        .Field("emptyInbox", &PopupInbox::emptyInbox_)
        .Field("collectAllButton", &PopupInbox::collectAllButton_)
        .Field("buttonClose", &PopupInbox::buttonClose_);
}

engine::Task<> PopupInbox::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    collectAllButton_->OnClick.AddListener<&PopupInbox::CollectAll>(this);
    KestrowLib::Events::GlobalEventManager::AddListener<&PopupInbox::OnInboxChanged>(this);
    KestrowLib::IPopups::Current().Close("PopupMenuOptions");
    Updated();
    return BaseUIView::Initialize(parameters);
}

void PopupInbox::OnInboxChanged(const KestrowLib::Settings::UserInboxSettingsChangedEvent&) { Updated(); }

void PopupInbox::CollectAll() {
    collectAllButton_->ToggleInteractable(false);
    UserInboxSettings::Instance()->BulkCallToAction({},
                                                    {*this, [this] { collectAllButton_->ToggleInteractable(true); }});
    inboxList_->Refresh();
}

void PopupInbox::Updated() {
    const std::size_t count = UserInboxSettings::Messages().size();
    emptyInbox_->SetActive(count == 0);
    collectAllButton_->Object().SetActive(count > 1);
    inboxList_->Refresh();
}
