/*
 * Ties a reference to the life of a component: the handle is given back on request or when the
 * component is destroyed.
 */
#pragma once

#include "client/base/util/sharedpointers/shared_pointer_handle.h"
#include "engine/scene/scene_object.h"

namespace Kestrow::SDK::SharedPointers {

/// Keeps an asset for as long as a scene object lives.
class SharedPointerComponent : public engine::Component {
public:
    const SharedPointerHandle<>& PointerHandle() const { return pointerHandle_; }
    // The handle that was held before gives back its references as it is replaced.
    void SetPointerHandle(SharedPointerHandle<> handle) { pointerHandle_ = std::move(handle); }

    void Release() { pointerHandle_.Release(); }
    void DestroySharedPointer() {
        // Destroyed may release again; an emptied handle has nothing left to give back.
        Release();
        engine::SceneObject::Destroy(*this);
    }

protected:
    void Destroyed() override { Release(); }

private:
    SharedPointerHandle<> pointerHandle_;
};

}  // namespace Kestrow::SDK::SharedPointers
