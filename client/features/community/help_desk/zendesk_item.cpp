#include "client/features/community/help_desk/zendesk_item.h"

namespace KestrowLib::Model::Zendesk {

void ZendeskItem::Describe(engine::ClassBuilder<ZendeskItem>& type) {
    type.Base<Actor>()
        .Field("title", &ZendeskItem::title_)
        .Field("icon", &ZendeskItem::icon_)
        .Field("icons", &ZendeskItem::icons_)
        .Field("button", &ZendeskItem::button_);
}

void ZendeskItem::OnAwake() {
    Actor::OnAwake();
    button_->OnClick.AddListener({*this, [this] {
                                      const auto onRequested = onRequested_;  // the next page takes this line
                                      const ZendeskEntry entry = entry_;
                                      if (onRequested) onRequested(entry);
                                  }});
}

void ZendeskItem::Init(const ZendeskEntry& entry, std::function<void(const ZendeskEntry&)> onRequested) {
    entry_ = entry;
    onRequested_ = std::move(onRequested);
    title_->SetText(entry.Title);
    if (const std::size_t type = std::size_t(entry.ItemType); type < icons_.size()) icon_->SetSprite(icons_[type]);
}

void ZendeskList::Show(ZendeskEntries entries) {
    entries_ = std::move(entries);
    Refresh();
    List().SetScrollPosition(0);
}

void ZendeskList::ShowCell(engine::SceneObject& cell, int index) {
    cell.Get<ZendeskItem>()->Init(entries_[std::size_t(index)], OnButtonClick);
}

}  // namespace KestrowLib::Model::Zendesk
