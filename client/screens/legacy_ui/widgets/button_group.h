#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Beside a button: shows whether it is the chosen one, and tells its group of taps.
class SelectableButton : public Node {
public:
    static void Describe(engine::ClassBuilder<SelectableButton>& type);

    /// From the next frame on.
    virtual void SetSelected(bool selected);

    bool Disabled = false;
    Kestrow::SDK::React::CallbackChain<SelectableButton&> OnTouched;

protected:
    void OnAwake() override;
    virtual void OnButtonTouched(Button& button);

private:
    engine::Routine ShowSprite(std::string name);

    std::string selectedSprite_, nonSelectedSprite_;
    engine::Ref<Button> button_;
};

/// Buttons of which one is chosen at a time.
class ButtonGroup : public Node {
public:
    static void Describe(engine::ClassBuilder<ButtonGroup>& type);

    /// Hears the index of each button that is chosen, also when it was chosen before.
    Kestrow::SDK::React::CallbackChain<int> OnSelectionChanged;

    /// Leaves the former one lit; the player's taps don't.
    void SelectButton(int buttonIndex);
    void SelectButton(SelectableButton& button);
    void SelectInitialButton();
    void SetAllButtonsNormal();

    /// -1 for one that isn't a member.
    int GetButtonIndex(const SelectableButton* button) const;
    int GetSelectedIndex() const { return GetButtonIndex(GetSelected()); }
    SelectableButton* GetSelected() const { return selectedButton_.Get(); }
    SelectableButton* GetButtonAt(int index) const;
    int GetNumberOfButtons() const { return int(buttons_.size()); }

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnMemberTouched(SelectableButton& button);

    int initiallySelected_ = 0;
    std::vector<engine::Ref<SelectableButton>> buttons_;
    engine::Ref<SelectableButton> selectedButton_;
};

}  // namespace KestrowLib
