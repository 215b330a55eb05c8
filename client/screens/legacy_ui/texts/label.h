#pragma once

#include <string>

#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/legacy_ui/texts/counting_number.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"

namespace KestrowLib {

/// A text of the older screens that takes no room for itself.
class Label : public Node, public IText {
public:
    static void Describe(engine::ClassBuilder<Label>& type);

    /// Empty while there is nothing that shows a text.
    std::string GetText() const override { return Mesh() ? Mesh()->Text() : ""; }
    void SetText(const std::string& text) override {
        if (Mesh()) Mesh()->SetText(text);
    }
    /// Shows no more than the beginning.
    void SetMaxChars(int limit) override {
        if (Mesh()) Mesh()->SetVisibleLength(limit > 0 ? limit : -1);
    }

    engine::Color GetColor() const;
    void SetColor(const engine::Color& color);
    void SetOutlineColor(const engine::Color& color);

protected:
    engine::TextRenderer* Mesh() const { return Object().Get<engine::TextRenderer>(); }
};

/// A number that counts from the old value to the new one:  coins_->SetNextValue(1500);
class LabelAnimatedNumber : public Label {
public:
    static void Describe(engine::ClassBuilder<LabelAnimatedNumber>& type);

    void SetNextValue(std::int64_t number);
    /// At once, without decimals, and nobody is told.
    void ForceValue(std::int64_t number);

    float Duration = 1;  ///< seconds of one count
    int Decimals = 0;
    Kestrow::SDK::React::CallbackChain<> OnNextValueFinished, OnValueUpdated;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(double number);

    CountingNumber number_;
};

/// Makes the text beside it smaller, or larger, until it fills the room of the text that its template was made with.
class ScaleableLabel : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ScaleableLabel>& type);

protected:
    void Created() override;
    void Frame() override;

private:
    engine::Ref<engine::TextRenderer> mesh_;
    std::string labelText_;          // in place of that of the template
    bool initialScaleIsMin_ = true;  // it never becomes larger than it was made
    std::string oldText_;
    engine::Vec2 room_;
    float initialSize_ = 0;
};

/// The outline of the text beside it. Limits are those of the letters' shapes: an edge at 0.5 is where a font draws it,
/// less is further out.
class OutlineFont : public Node {
public:
    static void Describe(engine::ClassBuilder<OutlineFont>& type);

    engine::Color FontColor = engine::Color::White(), OutlineColor = engine::Color::Black();
    float OutlineLimit = 0.4f;

protected:
    void OnActiveChanged(bool enabled) override;
    void Frame() override { Apply(); }

private:
    void Apply();
};

/// A text on a canvas that can be tapped, such as a link. It needs a TouchArea.
class InteractableText : public engine::Component, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<InteractableText>& type);
    void Tapped(const engine::TouchEvent&) override {
        for (const engine::EventCall& call : onClick_) call();
    }

private:
    std::vector<engine::EventCall> onClick_;
};

}  // namespace KestrowLib
