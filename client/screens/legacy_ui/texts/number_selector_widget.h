#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "client/base/util/collections/interval.h"
#include "client/screens/legacy_ui/lists/ui_widget.h"
#include "client/screens/legacy_ui/widgets/option_button.h"

namespace KestrowLib::UI::Widgets {

/// A number of some digits, each of which the player turns like a wheel. A wheel refuses what would lead out of the
/// interval, unless the number has been outside anyway.
class NumberSelectorWidget : public UIWidget {
public:
    static void Describe(engine::ClassBuilder<NumberSelectorWidget>& type);

    /// From its template, ready to use. None when there is no such template.
    static engine::Task<NumberSelectorWidget*> CreateWidget(Interval<int> interval,
                                                            engine::Ref<engine::SceneObject> parent,
                                                            std::string customName = {});

    /// As many wheels as its longest number has digits; they begin with 1, 2, 3 …
    void Init(const Interval<int>& interval);
    int Value() const;
    bool IsValid() const;

private:
    bool Accept(int, const OptionButton::Item&);
    /// Ten wheels can show more than an int holds.
    std::int64_t Shown() const;

    std::shared_ptr<const engine::SceneObject> template_;  // of one wheel
    engine::Ref<engine::SceneObject> content_;
    float distance_ = 100;  // from wheel to wheel
    Interval<int> interval_{0, 0};
    std::vector<engine::Ref<OptionButton>> wheels_;
    bool wasValid_ = false;
};

}  // namespace KestrowLib::UI::Widgets
