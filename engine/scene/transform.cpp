/*
 * Holds an object's place relative to its parent and works out its world matrix on demand. Setters
 * that change something raise ownVersion_ and mark the object and all below it dirty; LocalToWorld
 * later rebuilds what is dirty and keeps the result. OwnSpace sets isOrigin_ for a while, which
 * ends the way up to the world at that object.
 */
#include "engine/scene/transform.h"

#include "engine/scene/scene_object.h"

namespace engine {

Transform* Transform::Parent() const { return object_.Parent() ? &object_.Parent()->Transform() : nullptr; }
std::size_t Transform::ChildCount() const { return object_.Children().size(); }
Transform& Transform::Child(std::size_t index) const { return object_.Children().at(index)->Transform(); }

void Transform::SetLocalPosition(Vec3 position) {
    // An equal value mustn't count as a move: it would raise the version and cost new matrices for
    // the whole tree below.
    if (position_ == position) return;
    position_ = position;
    MarkMoved();
}

void Transform::SetLocalRotation(const Rotation& rotation) {
    if (rotation_ == rotation) return;
    rotation_ = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (scale_ == scale) return;
    scale_ = scale;
    MarkMoved();
}

Rotation Transform::WorldRotation() const {
    if (isOrigin_) return {};
    const Transform* parent = Parent();
    return parent ? parent->WorldRotation() * rotation_ : rotation_;
}

Vec3 Transform::WorldScale() const {
    if (isOrigin_) return {1, 1, 1};
    const Transform* parent = Parent();
    return parent ? parent->WorldScale() * scale_ : scale_;
}

void Transform::SetPosition(Vec3 position) {
    const Transform* parent = Parent();
    // Under an unrotated parent at (10, 0, 0) with scale 2, the world position (14, 0, 0) becomes
    // the local (2, 0, 0).
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetWorldRotation(const Rotation& rotation) {
    const Transform* parent = Parent();
    SetLocalRotation(parent ? parent->WorldRotation().Inverse() * rotation : rotation);
}

Bounds Transform::TransformRect(const Rect& local) const {
    Bounds box{TransformPoint(local.Min()), {}};
    // All four corners are needed: of a square turned by 45 degrees, two opposite ones alone can
    // give a box without width or height.
    for (const Vec2 corner : {local.Max(), Vec2{local.x, local.Max().y}, Vec2{local.Max().x, local.y}})
        box = box.Union({TransformPoint(corner), {}});
    return box;
}

const Matrix& Transform::LocalToWorld() const {
    if (!dirty_) return world_;
    const Transform* parent = Parent();
    // Asking the parent cleans the ancestors as well, which MarkDirty relies on. An origin skips
    // its parent and may be clean below a dirty one, until OwnSpace marks it again.
    world_ = isOrigin_ ? Matrix() : parent ? parent->LocalToWorld() * LocalToParent() : LocalToParent();
    dirty_ = false;
    return world_;
}

// Looks for the nearest common ancestor: up leads from here to above, down from the other to
// below. For two siblings only their own two local matrices are used.
Matrix Transform::To(const Transform& other) const {
    Matrix up;
    for (const Transform* above = this; above; above = above->Parent()) {
        Matrix down;
        for (const Transform* below = &other; below; below = below->Parent()) {
            if (below == above) return down.AffineInverse() * up;
            down = below->LocalToParent() * down;
        }
        up = above->LocalToParent() * up;
    }
    // Without a common ancestor, up has reached the world.
    return other.LocalToWorld().AffineInverse() * up;
}

void Transform::SetPositionIn(const Transform& space, Vec3 position) {
    const Transform* parent = Parent();
    SetLocalPosition(parent ? space.To(*parent).TransformPoint(position) : space.TransformPoint(position));
}

void OwnSpace::Set(bool isOrigin) const {
    origin_.isOrigin_ = isOrigin;
    // Nothing has moved, so versions stay; but matrices kept below belong to the other space.
    origin_.MarkDirty();
}

// A new child of a new root has 1 + 1 = 2, and 3 once either has moved.
std::uint64_t Transform::Version() const {
    const Transform* parent = Parent();
    return ownVersion_ + (parent ? parent->Version() : 0);
}

std::unique_ptr<Transform> Transform::CopyFor(SceneObject& object) const {
    auto copy = std::make_unique<Transform>(object);
    copy->CopyPlace(*this);
    return copy;
}

void Transform::CopyPlace(const Transform& other) {
    position_ = other.position_;
    rotation_ = other.rotation_;
    scale_ = other.scale_;
    dirty_ = true;
}

void Transform::MarkMoved() {
    ++ownVersion_;
    MarkDirty();
}

void Transform::MarkDirty() const {
    // A clean descendant has clean ancestors, so below a dirty one there is nothing left to mark.
    if (dirty_) return;
    dirty_ = true;
    for (const auto& child : object_.Children()) child->Transform().MarkDirty();
}

}  // namespace engine
