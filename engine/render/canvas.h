#pragma once

#include <string>

#include "engine/gfx/material_parameters.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class Camera;

/// Puts a tree of rectangles in front of the main camera, as large as its view. Whatever the phone's format, all of the
/// reference size is on the screen: a canvas unit is a pixel of it. One that "turns" lies down with the phone, so that
/// things stay as large as they were. Everything below is drawn in the order of the tree.
class Canvas : public Component {
public:
    static void Describe(ClassBuilder<Canvas>& type);

    const std::string& SortingLayer() const { return sortingLayer_; }
    void SetSortingLayer(const std::string& name) { sortingLayer_ = name; }
    std::int32_t SortingOrder() const { return sortingOrder_; }
    void SetSortingOrder(const std::int32_t& order) { sortingOrder_ = order; }

    void SetReferenceSize(const Vec2& size) { referenceSize_ = size; }
    /// Which side of the reference size fills the screen exactly: 0 its width, 1 its height, a mixture in between.
    /// Below 0, as at first: whichever keeps all of it on the screen.
    void SetMatch(const float& match) { match_ = match; }
    /// In front of another camera than the main one.
    void SetCamera(Camera* camera);

    /// World units for each canvas unit.
    float Scale() const;
    /// World units for each unit of a canvas that fills a view of that size.
    static float ScaleIn(Vec2 view, Vec2 referenceSize, bool turns, float match = -1);
    /// Takes the place and size of what the camera sees now.
    void Fit();

protected:
    void Created() override { Fit(); }
    void EnabledChanged(bool enabled) override { Object().DrawRoles().canvas = enabled ? this : nullptr; }
    int PassOrder() const override { return -1000; }
    void Frame() override { Fit(); }
    void LateFrame() override { Fit(); }

private:
    std::string sortingLayer_ = "UI";
    std::int32_t sortingOrder_ = 0;
    Vec2 referenceSize_{720, 1280};
    bool turns_ = false;
    float match_ = -1;
    Ref<SceneObject> camera_;
};

/// Keeps its rectangle inside what cut-outs and round corners leave free.
class SafeArea : public Component {
public:
    static void Describe(ClassBuilder<SafeArea>& type);

protected:
    void Created() override { Frame(); }
    int PassOrder() const override { return -999; }
    void Frame() override;
};

/// Fades and switches all that is below its object.
class CanvasGroup : public Component {
public:
    static void Describe(ClassBuilder<CanvasGroup>& type);

    float Alpha() const { return alpha_; }
    void SetAlpha(const float& alpha) { alpha_ = alpha; }
    /// Off: buttons below look and act as if switched off.
    bool IsInteractable() const { return interactable_; }
    void SetInteractable(const bool& interactable) { interactable_ = interactable; }
    /// Off: touches go through to what lies behind.
    bool TakesTouches() const { return takesTouches_; }
    void SetTakesTouches(const bool& takes) { takesTouches_ = takes; }

protected:
    void EnabledChanged(bool enabled) override { Object().DrawRoles().group = enabled ? this : nullptr; }

private:
    float alpha_ = 1;
    bool interactable_ = true;
    bool takesTouches_ = true;
};

/// Shows what is below its object only within its own rectangle, or within its own picture.
class Mask : public Component {
public:
    static void Describe(ClassBuilder<Mask>& type);

    /// By the shape of the object's sprite instead of the rectangle.
    bool ByShape() const { return byShape_; }

protected:
    void EnabledChanged(bool enabled) override { Object().DrawRoles().mask = enabled ? this : nullptr; }

private:
    friend class RenderSystem;
    bool byShape_ = false;
    MaterialParameters enter_, leave_;
};

}  // namespace engine
