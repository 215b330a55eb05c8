#include "client/features/community/help_desk/zendesk_article.h"

#include "client/base/util/text/string_extensions.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::Model::Zendesk {
namespace {

constexpr std::pair<std::string_view, std::string_view> KnownTags[] = {
    {"<strong>", "<b>"}, {"</strong>", "</b>"}, {"<em>", "<i>"}, {"</em>", "</i>"}};
constexpr std::string_view Kept[] = {"<b>", "</b>", "<i>", "</i>", "<B>", "</B>", "<I>", "</I>"};

/// Around and between title and text, in canvas units.
constexpr float Margin = 28;

}  // namespace

void ZendeskArticle::Describe(engine::ClassBuilder<ZendeskArticle>& type) {
    type.Base<Actor>()
        .Field("title", &ZendeskArticle::title_)
        .Field("body", &ZendeskArticle::body_)
        .Field("scrollArea", &ZendeskArticle::scrollArea_);
}

void ZendeskArticle::Init(const std::string& title, const std::string& body) {
    title_->SetText(title);
    body_->SetText(HtmlToRichText(body));
    scrollArea_->SetVelocity({});
    scrollArea_->SetPosition({});
}

std::string ZendeskArticle::HtmlToRichText(std::string text) {
    for (const auto& [html, rich] : KnownTags)
        text = Kestrow::SDK::Extensions::StringExtensions::ReplaceAll(std::move(text), html, rich);
    for (std::size_t start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        const std::size_t end = text.find('>', start);
        if (end == text.npos) break;
        const std::string_view tag = std::string_view(text).substr(start, end + 1 - start);
        if (std::find(std::begin(Kept), std::end(Kept), tag) != std::end(Kept))
            start = end;
        else
            text.erase(start, end + 1 - start);
    }
    return text;
}

/// The text is as high as it needs at this width, and what scrolls as high as both.
void ZendeskArticle::LateFrame() {
    auto& title = dynamic_cast<engine::RectTransform&>(title_->Transform());
    auto& body = dynamic_cast<engine::RectTransform&>(body_->Transform());
    const float titleHeight = title_->PreferredSize().y, bodyHeight = body_->PreferredSize().y;
    title.SetSizeDelta({title.SizeDelta().x, titleHeight});
    title.SetAnchoredPosition({0, -Margin});
    body.SetSizeDelta({body.SizeDelta().x, bodyHeight});
    body.SetAnchoredPosition({0, -2 * Margin - titleHeight});
    engine::RectTransform& content = *scrollArea_->Content();
    content.SetSizeDelta({content.SizeDelta().x, titleHeight + bodyHeight + 3 * Margin});
}

}  // namespace KestrowLib::Model::Zendesk
