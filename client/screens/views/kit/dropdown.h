#pragma once

#include <string>
#include <vector>

#include "client/screens/views/kit/scroll_view.h"

namespace engine {
class TextRenderer;
}

namespace Kestrow::SDK::UI {

class DropdownList;

/// A choice among several texts, of which one is seen. A tap shows them all, in front of everything else on its canvas;
/// a tap beside them and the back key close the list. Its template is templates/widgets/dropdown, as wide as you like:
///   language_->SetOptions({"ES", "EN", "PT"});
///   language_->OnValueChanged.AddListener<&HelpDesk::OnLanguage>(this);
/// Who switches the Button on its object off switches the choice off.
class Dropdown : public UIActor {
public:
    static void Describe(engine::ClassBuilder<Dropdown>& type);

    /// The player has chosen another one, with its place. Nobody is told of what the program chooses.
    React::Event<int> OnValueChanged;

    const std::vector<std::string>& Options() const { return options_; }
    /// In place of the former ones.
    void SetOptions(std::vector<std::string> options, int value = 0);
    /// Behind them. The first one that there ever is is chosen.
    void AddOptions(const std::vector<std::string>& options);

    /// The place of the chosen one; -1 without options.
    int Value() const { return value_; }
    /// Beyond the ends it is the first or the last one.
    void SetValue(int value);
    /// Of the chosen one; empty without options.
    std::string Text() const;

    void Show();
    void Hide();
    bool IsOpen() const { return bool(list_); }
    /// As the player does it.
    void Choose(int value);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    engine::Ref<engine::TextRenderer> label_;
    std::shared_ptr<const engine::SceneObject> listTemplate_;
    std::vector<std::string> options_;
    int value_ = -1;
    engine::Ref<DropdownList> list_;
};

/// The open list of a Dropdown: a sheet over the whole canvas, with the options on a card.
class DropdownList : public UIActor, public IScrollViewController, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<DropdownList>& type);

    void Open(Dropdown& owner);
    void Choose(int value);

    int Count(const BaseScrollView&) const override { return int(owner_->Options().size()); }
    float Size(const BaseScrollView&, int) const override { return optionHeight_; }
    IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int viewIndex) override;

    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnActiveChanged(bool active) override;
    void LateFrame() override;

private:
    void Place();
    bool TakeBackKey();

    engine::Ref<Dropdown> owner_;
    engine::Ref<engine::SceneObject> card_, option_;
    engine::Ref<BaseScrollView> scrollView_;
    float leastWidth_ = 0, border_ = 0, optionHeight_ = 0;
};

class DropdownOption : public ScrollViewItem<DropdownOption> {
public:
    static void Describe(engine::ClassBuilder<DropdownOption>& type);

    void Show(const std::string& text, bool isChosen);

protected:
    void OnAwake() override;

private:
    void OnClick() { Object().GetInAncestors<DropdownList>()->Choose(DataIndex); }

    engine::Ref<engine::TextRenderer> label_;
    engine::Ref<engine::SceneObject> mark_;  ///< seen on the chosen one
};

}  // namespace Kestrow::SDK::UI
