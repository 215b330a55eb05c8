#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/base/core/extensions/container_extensions.h"
#include "engine/base/errors.h"

namespace KestrowLib::States {

class Atom;
class DataState;
class Transition;

/// What has been built in one scope, by name: whatever is named twice is built once.
class StateBuilderContextFrame {
public:
    /// None when there is no such element.
    template <class Element>
    std::shared_ptr<const Element> TryGet(const std::string& name) const {
        return Kestrow::SDK::Containers::GetOrDefault(std::get<Elements<Element>>(elements_), name);
    }
    /// Throws when the name is taken by an element of another kind.
    template <class Element>
    void Add(const std::string& name, std::shared_ptr<const Element> element) {
        if (!std::get<Elements<Element>>(elements_).emplace(name, std::move(element)).second)
            throw engine::EngineException("There is another element with the name '" + name + "'");
    }

private:
    template <class Element>
    using Elements = std::map<std::string, std::shared_ptr<const Element>>;

    std::tuple<Elements<Atom>, Elements<Transition>, Elements<DataState>> elements_;
};

/// A scope for builders, as long as it lives: the innermost one counts.
class StateBuilderContext {
public:
    explicit StateBuilderContext(std::shared_ptr<StateBuilderContextFrame> frame = nullptr);
    ~StateBuilderContext();
    StateBuilderContext(const StateBuilderContext&) = delete;

    /// None outside of every scope.
    static StateBuilderContextFrame* Current();
};

}  // namespace KestrowLib::States
