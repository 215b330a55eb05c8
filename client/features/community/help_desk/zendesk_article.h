#pragma once

#include "client/base/core/behaviour/actor.h"
#include "engine/render/text_renderer.h"
#include "engine/ui/scroll_area.h"

namespace KestrowLib::Model::Zendesk {

/// An article to read.
class ZendeskArticle : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ZendeskArticle>& type);

    void Init(const std::string& title, const std::string& body);
    /// Of all tags only those for bold and italic letters stay.
    static std::string HtmlToRichText(std::string text);

protected:
    void LateFrame() override;

private:
    engine::Ref<engine::TextRenderer> title_, body_;
    engine::Ref<engine::ScrollArea> scrollArea_;
};

}  // namespace KestrowLib::Model::Zendesk
