#pragma once

#include <string>

#include "engine/assets/data_asset.h"
#include "engine/base/ref.h"
#include "engine/types/type_of.h"

namespace engine {

class SceneObject;

/// What a file wants done at an event. The component or data asset that raises it has a described field
/// `std::vector<EventCall>`:
///   "editorEvent": [{"target": "../Door", "member": "open"}, {"asset": "events/visitor", "member": "invoke"}]
/// A call runs the operation of that name, or sets the property or field to the value that comes with the event. The
/// member is one of the asset, or of the target or the first of its components that has it.
struct EventCall {
    Ref<SceneObject> target;
    std::shared_ptr<DataAsset> asset;
    std::string member;

    static void Describe(ClassBuilder<EventCall>& type) {
        type.Field("target", &EventCall::target).Field("asset", &EventCall::asset).Field("member", &EventCall::member);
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
