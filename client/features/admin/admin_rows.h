#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/dropdown.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/render/text_renderer.h"
#include "engine/ui/text_field.h"

namespace KestrowLib {

/// A line of a panel of the tools: what it is about, perhaps a switch, a choice or a field, and perhaps a button. Only
/// what is asked for shows, and the text gets the room that is left. Its template is templates/admin/row.
class AdminRow : public Kestrow::SDK::UI::UIActor {
public:
    using Button = Kestrow::SDK::UI::Button;
    using Dropdown = Kestrow::SDK::UI::Dropdown;

    static void Describe(engine::ClassBuilder<AdminRow>& type);

    void SetLabel(const std::string& text);
    const std::string& Label() const { return label_->Text(); }
    void SetColor(const engine::Color& color) { label_->SetColor(color); }
    /// What looks like a tag in it is shown as it stands.
    void SetPlain();

    /// The switch follows the player's tap at once, and tells of it.
    AdminRow& WithSwitch(bool isOn, engine::Delegate<void(bool)> onChanged);
    template <class Function>
    AdminRow& WithSwitch(bool isOn, const engine::Tracked& owner, Function onChanged) {
        return WithSwitch(isOn, engine::Delegate<void(bool)>(owner, std::move(onChanged)));
    }
    bool IsOn() const { return isOn_; }
    void SetOn(bool isOn);

    AdminRow& WithChoice(const std::vector<std::string>& options, int chosen);
    Dropdown& Choice() { return *choice_; }

    AdminRow& WithField(const std::string& text);
    const std::string& Text() const { return field_->Text(); }
    void SetText(const std::string& text) { field_->SetText(text); }
    engine::TextField& Field() { return *field_; }

    AdminRow& WithButton(const std::string& text, engine::Delegate<void()> onClick);
    template <class Function>
    AdminRow& WithButton(const std::string& text, const engine::Tracked& owner, Function onClick) {
        return WithButton(text, engine::Delegate<void()>(owner, std::move(onClick)));
    }
    void EnableButton(bool isEnabled) { button_->ToggleInteractable(isEnabled); }
    void ShowButton(bool isShown) { button_->Object().SetActive(isShown); }

protected:
    void LateFrame() override;

private:
    void Flip();
    /// The label's width, and with several lines the row's height.
    void Fit();

    engine::Ref<engine::TextRenderer> label_, buttonText_;
    engine::Ref<Button> switch_, button_;
    engine::Ref<engine::SceneObject> knob_;
    engine::Ref<Dropdown> choice_;
    engine::Ref<engine::TextField> field_;
    engine::Delegate<void(bool)> onSwitched_;
    bool isOn_ = false;
    float fittedWidth_ = 0;
};

/// Writes the lines of a panel, from the top down:
///   rows.Title("Environment");
///   rows.Add("Host").WithField(host).WithButton("Save", *this, [this] { Save(); });
class AdminRows {
public:
    AdminRows() = default;
    /// The list that they come into: its layout group places them.
    explicit AdminRows(engine::SceneObject& list) : list_(&list) {}

    AdminRow& Title(const std::string& text);
    AdminRow& Add(const std::string& label);
    void Clear();
    /// After rows were added, or have changed their height.
    void Arrange();

private:
    engine::Ref<engine::SceneObject> list_;
};

}  // namespace KestrowLib
