#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib::Settings {

/// A switch of the game that may be on for some players only. Its values are those of a test: the player's account
/// number says which one counts. With groups, each group has an equal share of the values in turn, and the feature is
/// on when every group's value is.
class Feature : public Kestrow::SDK::Serialization::Record<Feature> {
public:
    Feature() = default;
    Feature(std::string name, bool enabled) : name_(std::move(name)), enabled_({enabled}) {}

    const std::string& FeatureName() const { return name_; }
    bool Enabled() const;
    /// The same for everybody.
    void SetEnabled(bool value) { enabled_ = {value}; }
    bool EnabledForAllGroups() const;
    bool IsEnabledForGroup(const std::string& group) const;

    static void Describe(ClassBuilder<Feature>& type);

private:
    /// The player's value among those from `start` on.
    bool ValueFor(std::size_t start, std::size_t count) const;

    std::string guid_;
    std::string name_;
    std::vector<std::string> groups_;
    std::vector<bool> enabled_;
};

/// The first feature of this name, or none.
template <class Features>
auto FindFeature(Features& features, const std::string& name) {
    const auto found = std::ranges::find(features, name, &Feature::FeatureName);
    return found == features.end() ? nullptr : &*found;
}

}  // namespace KestrowLib::Settings
