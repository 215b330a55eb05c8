#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A row of choices of which one is seen, with a button to either side that goes on to the next, and perhaps one that
/// takes it. Children: "ButtonLeft", "ButtonRight", "ButtonSubmit", "LabelValue".
class OptionButton : public Widget {
public:
    class IOptionItem {
    public:
        virtual ~IOptionItem() = default;
        virtual engine::Value GetValue() const = 0;
        virtual std::string GetLabel() const = 0;
    };
    using Item = std::shared_ptr<IOptionItem>;
    using OnItemValidateChanged = engine::Delegate<bool(int index, const Item& item)>;

    static void Describe(engine::ClassBuilder<OptionButton>& type);

    /// Any of them may refuse a choice.
    std::vector<OnItemValidateChanged> OnValidateChanged;
    Kestrow::SDK::React::CallbackChain<int, const Item&> OnChanged, OnSubmit;

    /// Beyond either end it begins again at the other.
    void Select(int index);
    int SelectedIndex() const { return selectedIndex_; }
    /// None while there is nothing to choose from.
    Item SlelectedItem() const;

    void Add(Item item, bool select = false);
    void Insert(int index, Item item, bool select = false);
    void AddRange(const std::vector<Item>& items);
    bool Remove(const Item& item);
    bool RemoveAt(int index);
    void Clear();
    bool Contains(const Item& item) const { return IndexOf(item) >= 0; }
    int IndexOf(const Item& item) const;
    const std::vector<Item>& Options() const { return options_; }

    virtual void Enable(bool enable);
    /// Shows what is chosen, and which ways there are.
    void UpdateOptionButton();

protected:
    void OnAwake() override;

private:
    void OnLeftButtonClicked(Button&);
    void OnRightButtonClicked(Button&);
    void OnSumitButtonClicked(Button&);
    void Sanitise();
    /// Which buttons lead anywhere.
    void ShowWays();

    std::vector<Item> options_;
    engine::Ref<Button> submit_, left_, right_;
    engine::Ref<engine::TextRenderer> labelValue_;
    bool cycle_ = true;
    bool enableOnAwake_ = true;
    bool isEnabled_ = false;
    int defaultIndex_ = -1;
    int selectedIndex_ = -1;
};

}  // namespace KestrowLib
