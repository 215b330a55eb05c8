#pragma once

#include <functional>

#include "client/features/community/friends/cell_list.h"
#include "client/features/community/help_desk/zendesk_api_requests.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::Model::Zendesk {

enum class ZendeskItemType { Category, Section, Article, ContactUs };

/// What a line of the menu leads to.
struct ZendeskEntry {
    ZendeskItemType ItemType = ZendeskItemType::Category;
    std::int64_t Id = -1;
    std::string Title;
    std::string Body = {};  ///< of an article
};
using ZendeskEntries = std::vector<ZendeskEntry>;

/// One line.
class ZendeskItem : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ZendeskItem>& type);

    void Init(const ZendeskEntry& entry, std::function<void(const ZendeskEntry&)> onRequested);

protected:
    void OnAwake() override;

private:
    engine::Ref<engine::TextRenderer> title_;
    engine::Ref<engine::SpriteRenderer> icon_;
    engine::Ref<Kestrow::SDK::UI::Button> button_;
    std::vector<std::shared_ptr<const engine::Sprite>> icons_;  ///< in the order of the types
    ZendeskEntry entry_;
    std::function<void(const ZendeskEntry&)> onRequested_;
};

class ZendeskList : public UI::Friends::CellList {
public:
    static void Describe(engine::ClassBuilder<ZendeskList>& type) { type.Base<CellList>(); }

    /// From the first one on.
    void Show(ZendeskEntries entries);
    std::function<void(const ZendeskEntry&)> OnButtonClick;

protected:
    int CellCount() const override { return int(entries_.size()); }
    void ShowCell(engine::SceneObject& cell, int index) override;

private:
    ZendeskEntries entries_;
};

}  // namespace KestrowLib::Model::Zendesk
