#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/tracked.h"
#include "engine/math/matrix.h"
#include "engine/math/rect.h"

namespace engine {

class SceneObject;

/// Place, rotation and scale of a scene object, relative to its parent.
class Transform : public virtual Tracked {
public:
    explicit Transform(SceneObject& object) : object_(object) {}

    SceneObject& Object() const { return object_; }
    Transform* Parent() const;
    std::size_t ChildCount() const;
    Transform& Child(std::size_t index) const;

    Vec3 LocalPosition() const { return position_; }
    Rotation LocalRotation() const { return rotation_; }
    Vec3 LocalScale() const { return scale_; }
    virtual void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Rotation& rotation);
    void SetLocalScale(Vec3 scale);

    Vec3 Position() const { return LocalToWorld().Translation(); }
    Rotation WorldRotation() const;
    /// Exact while no rotated ancestor is scaled unevenly.
    Vec3 WorldScale() const;
    void SetPosition(Vec3 position);
    void SetWorldRotation(const Rotation& rotation);
    /// Degrees about the view axis, relative to the parent.
    void SetAngle(float degrees) { SetLocalRotation(Rotation::AroundZ(degrees)); }

    const Matrix& LocalToWorld() const;
    Vec3 TransformPoint(Vec3 local) const { return LocalToWorld().TransformPoint(local); }
    Vec3 TransformDirection(Vec3 local) const { return LocalToWorld().TransformDirection(local); }
    /// The box around it in the world.
    Bounds TransformRect(const Rect& local) const;
    Vec3 InverseTransformPoint(Vec3 world) const { return LocalToWorld().AffineInverse().TransformPoint(world); }

    /// Grows with every move of this object or an ancestor: compare with a remembered one.
    std::uint64_t Version() const;

    /// The same place for another object.
    virtual std::unique_ptr<Transform> CopyFor(SceneObject& object) const;

protected:
    void MarkMoved();
    virtual void ParentChanged() {}
    void CopyPlace(const Transform& other);

private:
    friend class SceneObject;
    void MarkDirty();

    SceneObject& object_;
    Vec3 position_;
    Rotation rotation_;
    Vec3 scale_{1, 1, 1};
    std::uint64_t ownVersion_ = 1;
    mutable bool dirty_ = true;
    mutable Matrix world_;
};

}  // namespace engine
