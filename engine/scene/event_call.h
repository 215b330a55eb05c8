#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/types/type_of.h"

namespace engine {

class SceneObject;

/// What a scene file wants done at an event. A component that raises one has a described field
/// `std::vector<EventCall>`, which the file fills:
///   "editorEvent": [{"target": "../Door", "member": "open"}, {"target": "../Lamp", "member": "active"}]
/// A call runs the operation of that name, or sets the property or field to the value that comes with the event. The
/// member is one of the target itself or of the first of its components that has it.
struct EventCall {
    Ref<SceneObject> target;
    std::string member;

    static void Describe(ClassBuilder<EventCall>& type) {
        type.Field("target", &EventCall::target).Field("member", &EventCall::member);
    }

    void operator()() const { Run(TypeOf<void>(), nullptr); }
    template <class T>
    void operator()(const T& value) const {
        Run(TypeOf<T>(), &value);
    }

private:
    void Run(const Type& type, const void* value) const;
};

}  // namespace engine
