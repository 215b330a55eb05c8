/*
 * Keeps the views bound to a provider, tells them of changes, and carries the dirty mark up
 * through the parents.
 */
#include "client/screens/legacy_ui/lists/data_provider.h"

namespace KestrowLib::UITypes {

std::vector<engine::EnumValue> EnumNames(ScrollDirection*) { return {{"Vertical", 0}, {"Horizontal", 1}, {"Free", 2}}; }

std::vector<engine::EnumValue> EnumNames(ScrollLimitType*) {
    return {{"Unrestricted", 0}, {"Elastic", 1}, {"Clamped", 2}};
}

void DataBindingLink::Bind(IDataBinding& binding) {
    std::erase_if(bindings_, [](const auto& each) { return !each; });
    if (std::find(bindings_.begin(), bindings_.end(), &binding) == bindings_.end()) bindings_.push_back(&binding);
}

void DataBindingLink::Unbind(IDataBinding& binding) { std::erase(bindings_, &binding); }

void DataBindingLink::NotifyChanged() {
    // Walks a copy, since Updated may bind or unbind views and so change bindings_ during the
    // loop.
    for (const auto& binding : std::vector(bindings_))
        if (binding) binding->Updated();
}

void DataProvider::SetDirty(bool dirty) {
    isDirty_ = dirty;
    // Clearing a child doesn't clear a dirty parent: that one gets true again and has to be
    // cleared itself.
    if (parent_) parent_->SetDirty(dirty || parent_->IsDirty());
}

}  // namespace KestrowLib::UITypes
