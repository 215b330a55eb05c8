#pragma once

#include <vector>

#include "engine/input/touch.h"
#include "engine/ports/web_engine.h"
#include "engine/scene/rect_transform.h"

namespace engine {

class ScrollArea;
class TapButton;
class TextField;
class TextRenderer;

/// What a page wants to know: a card with a text and buttons, or with the choices of a drop-down list, in front of the
/// page, which stands still meanwhile. Its parts are those of the template: the field lies in a frame of its own, the
/// list holds the pattern of a row, with a "Label" and a "Mark" for what is chosen already.
class WebQuestion : public Component, public ITouchHandler {
public:
    static void Describe(ClassBuilder<WebQuestion>& type);

    /// One that is still open is refused.
    void Ask(const WebPage::Question& question, WebPage::Reply reply);
    void Refuse() { Answer({}); }
    bool IsOpen() const { return bool(reply_); }

    /// Beside a list: what was chosen stays.
    void Tapped(const TouchEvent& event) override;

protected:
    void Created() override;
    void LateFrame() override { Arrange(); }

private:
    void Answer(const WebPage::Answer& answer);
    void AskInWords(const WebPage::Question& question);
    void AddChoices(const std::vector<WebPage::Choice>& choices);
    /// As large as it wants to be, where there is room.
    void Arrange();

    Ref<RectTransform> card_;
    Ref<TextRenderer> message_;
    Ref<TextField> field_;
    Ref<TapButton> accept_, refuse_;
    Ref<ScrollArea> list_;
    Ref<SceneObject> row_;
    std::vector<Ref<SceneObject>> rows_;
    WebPage::Reply reply_;
    bool isList_ = false;
    float height_ = 0;     ///< that the card wants
    float belowText_ = 0;  ///< from the text's lower edge to the card's
};

}  // namespace engine
