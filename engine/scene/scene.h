#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/tracked.h"

namespace engine {

class SceneObject;

/// A set of root objects that were loaded together and go together.
class Scene : public virtual Tracked {
public:
    explicit Scene(std::string name) : name_(std::move(name)) {}

    const std::string& Name() const { return name_; }
    const std::vector<std::shared_ptr<SceneObject>>& Roots() const { return roots_; }
    /// A root object by name, or a path root/child; none when missing.
    SceneObject* Find(std::string_view path) const;

private:
    friend class SceneObject;
    friend class SceneManager;

    std::string name_;
    std::vector<std::shared_ptr<SceneObject>> roots_;
};

}  // namespace engine
