#pragma once

#include <string>
#include <vector>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/screens/legacy_ui/masking/masking_manager.h"
#include "client/screens/legacy_ui/masking/stencil_shaders.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib::UI::Masking {

class MaskingGroup;

enum class MaskType {
    Content,       ///< is clipped
    Surface,       ///< clips
    SurfaceMasked  ///< clips, and is clipped by another one
};

/// Has its object take part in a MaskingGroup.
class SceneObjectMask : public engine::Component, public IMaskingMember {
public:
    static constexpr float DefaultAlphaCutOff = 0.01f;
    static void Describe(engine::ClassBuilder<SceneObjectMask>& type);

    virtual MaskType GetMaskType() const = 0;
    virtual StencilShader& GetStencilShader() const = 0;
    engine::Renderer* GetRenderer() const { return Get<engine::Renderer>(); }

    engine::Ref<MaskingGroup> Group;
    int SortingOrder = 0;
    std::string SortingLayer;
    /// As its renderer has them now.
    void InitSortingValues();
    void UpdateSortingOrderValue(std::string_view layer) override;
    void SetStencilValue(int value);

    /// The outermost group above it that bears the name of its own; none.
    MaskingGroup* GetMostTopParent() const;
    /// The group on the root of its tree, made if need be.
    MaskingGroup* GetParentGroupFromRoot() const;
    static MaskingGroup& GetOrAddMaskingGroup(engine::SceneObject& object, const std::string& groupID);

protected:
    void Created() override;
    void EnabledChanged(bool enabled) override;
};

class SceneObjectMaskContent : public SceneObjectMask {
public:
    static void Describe(engine::ClassBuilder<SceneObjectMaskContent>& type);
    MaskType GetMaskType() const override { return MaskType::Content; }
    StencilShader& GetStencilShader() const override { return Object().GetOrAdd<StencilContent>(); }
};

class SceneObjectMaskSurface : public SceneObjectMask {
public:
    static void Describe(engine::ClassBuilder<SceneObjectMaskSurface>& type);
    MaskType GetMaskType() const override { return MaskType::Surface; }
    StencilShader& GetStencilShader() const override { return Object().GetOrAdd<StencilSurface>(); }

protected:
    void FirstFrame() override;
};

class SceneObjectMaskSurfaceMasked : public SceneObjectMask {
public:
    static void Describe(engine::ClassBuilder<SceneObjectMaskSurfaceMasked>& type);
    MaskType GetMaskType() const override { return MaskType::SurfaceMasked; }
    StencilShader& GetStencilShader() const override { return Object().GetOrAdd<StencilSurfaceMasked>(); }
};

/// An area of an older screen that shows its content only within a shape, of any form and wherever both lie in the tree
/// (a Mask of the engine clips what is below it):
///   {"name": "Ranking", "components": [{"class": "MaskingGroup", "groupID": "Ranking"}], "children": [
///       {"name": "Window", "components": [{"class": "SpriteRenderer", …}, {"class": "SceneObjectMaskSurface"}]},
///       {"name": "Row", "components": [{"class": "SpriteRenderer", …}, {"class": "SceneObjectMaskContent"}]}]}
/// The surface has to be drawn before the content. Masks that belong to no other group are its own.
class MaskingGroup : public Node {
public:
    static void Describe(engine::ClassBuilder<MaskingGroup>& type);

    const std::string& GroupID() const { return groupID_; }
    void SetGroupID(std::string groupID) { groupID_ = std::move(groupID); }
    /// None before it was initialized, and without a manager.
    const MaskingGroupInfoPtr& Info() const { return info_; }
    const std::vector<engine::Ref<SceneObjectMask>>& SceneObjects() const { return masks_; }

    /// Once; on its creation.
    void Initialize();
    void AddNewMask(SceneObjectMask& mask);
    /// For rows that were put into a list: becomes a part of the outermost group of its name around it.
    void OnSpawned();
    /// The same for the row itself, also when it has been in another list before.
    static void Join(engine::SceneObject& row);
    /// They become parts of this one.
    void Absorb(const std::vector<engine::Ref<MaskingGroup>>& groups);

    /// What it lies on is drawn in another order now, or in this layer.
    void UpdateSortingOrderValue(std::string_view layer = {});
    /// Measures its masks anew.
    void InitSortingValues();
    /// A surface of another surface's content clips within that.
    void ConvertToSurfaceMasked(engine::SceneObject& object);

    // The values of its masks.
    void RefreshMaskingGroup();
    void UpdateSceneObjectStencilValue(SceneObjectMask& mask) const;
    void UpdateExtraStencilValue();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;

private:
    void Request(int sortingOrder);
    void Release();

    std::string groupID_;
    std::string sortingLayerName_;
    std::vector<engine::Ref<SceneObjectMask>> masks_;
    std::vector<engine::Ref<MaskingGroup>> nestedGroupList_;
    MaskingGroupInfoPtr info_;
    engine::Ref<engine::Renderer> cachedRenderer_;
    int sortingOrder_ = 0, lastSortingOrder_ = 0;
    int currentSortingOrder_ = 0, baseSortingOrder_ = 0;
    bool initialized_ = false;
};

/// Masks what is made at run time within something masked, such as a picture that has arrived.
class RenderService {
public:
    static void MaskRenderer(engine::Renderer& renderer, const engine::SceneObject& parentWithMask);
};

}  // namespace KestrowLib::UI::Masking
