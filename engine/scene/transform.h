#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/tracked.h"
#include "engine/math/matrix.h"
#include "engine/math/rect.h"

namespace engine {

class RectTransform;
class SceneObject;

/// Place, rotation and scale of a scene object, relative to its parent.
class Transform : public virtual Tracked {
public:
    explicit Transform(SceneObject& object) : object_(object) {}

    SceneObject& Object() const { return object_; }
    /// Itself when it is a rectangle, else none. Asked many times a frame: a cast would take thirty times as long.
    virtual RectTransform* AsRect() { return nullptr; }
    virtual const RectTransform* AsRect() const { return nullptr; }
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
    /// From its own space to that of another object in the same tree. What lies above both doesn't count: it may have
    /// no size at all.
    Matrix To(const Transform& other) const;
    /// To a place in the space of another object in the same tree.
    void SetPositionIn(const Transform& space, Vec3 position);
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
    friend class OwnSpace;
    void MarkDirty() const;
    Matrix LocalToParent() const { return Matrix::Transform(position_, rotation_, scale_); }

    SceneObject& object_;
    Vec3 position_;
    Rotation rotation_;
    Vec3 scale_{1, 1, 1};
    std::uint64_t ownVersion_ = 1;
    mutable bool dirty_ = true;
    mutable bool isOrigin_ = false;
    mutable Matrix world_;
};

/// While it lives, an object's own space is the world for all that is below it: whoever measures there gets the same,
/// however small what lies above has become, as in a window that is still growing. Only for measuring: nothing else may
/// happen meanwhile.
///   const OwnSpace space(list.Transform());
///   return row.WorldBounds();  // in the list
class OwnSpace {
public:
    explicit OwnSpace(const Transform& origin) : origin_(origin), wasOrigin_(origin.isOrigin_) { Set(true); }
    ~OwnSpace() { Set(wasOrigin_); }
    OwnSpace(const OwnSpace&) = delete;
    OwnSpace& operator=(const OwnSpace&) = delete;

private:
    void Set(bool isOrigin) const;

    const Transform& origin_;
    const bool wasOrigin_;
};

}  // namespace engine
