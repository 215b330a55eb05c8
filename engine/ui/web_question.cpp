#include "engine/ui/web_question.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/input/button.h"
#include "engine/render/text_renderer.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/text_field.h"

namespace engine {
namespace {

// In canvas units.
constexpr float WidestCard = 600, Margin = 24;
constexpr float Edge = 44;               ///< between the card's edge and what it holds
constexpr float Control = 94, Gap = 28;  ///< height of buttons and fields, and what lies between them
constexpr float LeastText = 100, RowHeight = 88;

constexpr std::size_t LongestText = 2000, MostChoices = 1000;  // a page may say anything

std::string Shorten(const std::string& text) {
    std::size_t end = std::min(text.size(), LongestText);
    while (end < text.size() && end > 0 && (text[end] & 0xC0) == 0x80) --end;  // whole characters
    return end < text.size() ? text.substr(0, end) + "…" : text;
}

RectTransform& RectangleOf(const Component& part) { return static_cast<RectTransform&>(part.Transform()); }

}  // namespace

void WebQuestion::Describe(ClassBuilder<WebQuestion>& type) {
    type.Base<Component>()
        .Field("card", &WebQuestion::card_)
        .Field("message", &WebQuestion::message_)
        .Field("field", &WebQuestion::field_)
        .Field("accept", &WebQuestion::accept_)
        .Field("refuse", &WebQuestion::refuse_)
        .Field("list", &WebQuestion::list_)
        .Field("row", &WebQuestion::row_);
}

void WebQuestion::Created() {
    accept_->OnTap({*this, [this] { Answer({.isAccepted = true, .text = field_->Text()}); }});
    refuse_->OnTap(Delegate<void()>::Of<&WebQuestion::Refuse>(this));
}

void WebQuestion::Ask(const WebPage::Question& question, WebPage::Reply reply) {
    Refuse();
    Object().SetActive(true);
    reply_ = std::move(reply);
    isList_ = question.kind == WebPage::Question::List;
    const bool isPrompt = question.kind == WebPage::Question::Prompt;
    message_->Object().SetActive(!isList_);
    field_->Object().Parent()->SetActive(isPrompt);
    accept_->Object().SetActive(!isList_);
    refuse_->Object().SetActive(isPrompt || question.kind == WebPage::Question::Confirm);
    list_->Object().SetActive(isList_);
    isList_ ? AddChoices(question.choices) : AskInWords(question);
}

void WebQuestion::AskInWords(const WebPage::Question& question) {
    const bool hasTwoButtons = refuse_->Object().IsActive(), hasField = field_->Object().IsActiveInHierarchy();
    const float side = std::abs(RectangleOf(*refuse_).AnchoredPosition().x);
    RectangleOf(*accept_).SetAnchoredPosition({hasTwoButtons ? side : 0, RectangleOf(*accept_).AnchoredPosition().y});
    message_->SetText(Shorten(question.text));
    field_->SetText(Shorten(question.answer));
    belowText_ = Gap + Control + Edge + (hasField ? Gap + Control : 0);

    height_ = 10'000;  // measured without an end
    Arrange();
    RectangleOf(*message_).SetSizeDelta({-2 * Edge, height_});
    height_ = Edge + std::max(message_->PreferredSize().y, LeastText) + belowText_;
    Arrange();
}

void WebQuestion::AddChoices(const std::vector<WebPage::Choice>& choices) {
    SceneObject& content = *row_->Parent();
    const std::size_t count = std::min(choices.size(), MostChoices);
    float chosenAt = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const WebPage::Choice& choice = choices[i];
        SceneObject& row = Application::Current().Scenes().Clone(*row_, &content);
        rows_.push_back(&row);
        auto& place = static_cast<RectTransform&>(row.Transform());
        place.SetAnchoredPosition({0, -RowHeight * float(i)});
        row.SetActive(true);
        auto& label = *row.FindChild("Label")->Get<TextRenderer>();
        label.SetText(Shorten(choice.label));
        if (choice.isHeading || !choice.isEnabled) label.SetAlpha(0.55f);
        row.FindChild("Mark")->SetActive(choice.isChosen);
        if (choice.isChosen) chosenAt = RowHeight * (float(i) + 0.5f);
        if (choice.isHeading || !choice.isEnabled)
            row.Get<TapButton>()->SetInteractable(false);
        else
            row.Get<TapButton>()->OnTap({*this, [this, i] { Answer({.isAccepted = true, .choice = int(i)}); }});
    }
    auto& whole = static_cast<RectTransform&>(content.Transform());
    whole.SetSizeDelta({whole.SizeDelta().x, RowHeight * float(count)});
    height_ = RowHeight * float(count) + 2 * Edge;
    Arrange();
    const float top = chosenAt - RectangleOf(*list_).Size().y / 2;
    list_->SetPosition({0, std::clamp(top, 0.f, list_->Range().y)});
}

void WebQuestion::Arrange() {
    const Vec2 room = RectangleOf(*this).Size() - Vec2{2 * Margin, 2 * Margin};
    const float height = std::min(height_, room.y);
    card_->SetSizeDelta({std::min(WidestCard, room.x), height});
    if (!isList_) RectangleOf(*message_).SetSizeDelta({-2 * Edge, height - Edge - belowText_});
}

void WebQuestion::Answer(const WebPage::Answer& answer) {
    const auto reply = std::exchange(reply_, {});
    if (!reply) return;
    for (const auto& row : std::exchange(rows_, {}))
        if (row) row->Destroy();
    Object().SetActive(false);
    reply(answer);
}

void WebQuestion::Tapped(const TouchEvent& event) {
    if (isList_ && event.area && &event.area->Object() == &Object()) Refuse();
}

}  // namespace engine
