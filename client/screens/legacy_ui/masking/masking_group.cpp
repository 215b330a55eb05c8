/*
 * Gives renderers the stencil values that decide which mask they are drawn within. A MaskingGroup
 * collects masks, works out their common sorting order and layer, and requests a shared info_ from
 * the manager; each mask's value is then computed from the order in that info_ and from how deep
 * the mask is nested. Groups of one name can be merged into the topmost, which takes over the
 * masks and destroys the rest. Initialize must run before values can be set, because without info_
 * the updates return at once.
 */
#include "client/screens/legacy_ui/masking/masking_group.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "engine/render/sorting_layers.h"

namespace KestrowLib::UI::Masking {
namespace {

using engine::SceneObject;

constexpr float CompareEqualForTexts = 3;

// Counts from the object itself up to the root, and several on one object each count. A null
// object gives 0.
template <class T>
int CountAround(const SceneObject* object) {
    int count = 0;
    for (; object; object = object->Parent()) count += int(object->GetAll<T>().size());
    return count;
}

/// From the object up, the nearest first.
std::vector<MaskingGroup*> GroupsAround(const SceneObject* object, const std::string& groupID) {
    std::vector<MaskingGroup*> found;
    for (; object; object = object->Parent())
        for (MaskingGroup* group : object->GetAll<MaskingGroup>())
            if (group->GroupID() == groupID) found.push_back(group);
    return found;
}

}  // namespace

// A mask

void SceneObjectMask::Created() {
    // A text gets its stencil values through its mesh parameters in SetStencilValue, so it needs
    // no stencil shader.
    if (!Get<RichTextWidgets::RichTextWidget>()) GetStencilShader();
    InitSortingValues();
}

void SceneObjectMask::EnabledChanged(bool enabled) {
    if (enabled && Group) Group->UpdateSceneObjectStencilValue(*this);
}

void SceneObjectMask::InitSortingValues() {
    const engine::Renderer* renderer = GetRenderer();
    if (!renderer) return;
    SortingOrder = renderer->SortingOrder();
    SortingLayer = renderer->SortingLayer();
    // The group's order is a maximum over its masks, so a change in one means working it out
    // again.
    if (Group) Group->InitSortingValues();
}

void SceneObjectMask::UpdateSortingOrderValue(std::string_view layer) {
    if (Group) Group->UpdateSortingOrderValue(layer);
}

void SceneObjectMask::SetStencilValue(int value) {
    auto* text = Get<RichTextWidgets::RichTextWidget>();
    if (!text) return GetStencilShader().UpdateCustomParams(value);
    text->TextMesh().Parameters().Set("_Stencil", float(value));
    text->TextMesh().Parameters().Set("_StencilComp", CompareEqualForTexts);
}

MaskingGroup* SceneObjectMask::GetMostTopParent() const {
    // GroupsAround lists the nearest first, so the last one is the topmost of that name.
    return Group ? Extensions::MiscExt::GetLastOrDefault(GroupsAround(&Object(), Group->GroupID())) : nullptr;
}

MaskingGroup* SceneObjectMask::GetParentGroupFromRoot() const {
    if (!Group) return nullptr;
    SceneObject* root = &Object();
    while (root->Parent()) root = root->Parent();
    return &GetOrAddMaskingGroup(*root, Group->GroupID());
}

MaskingGroup& SceneObjectMask::GetOrAddMaskingGroup(SceneObject& object, const std::string& groupID) {
    for (MaskingGroup* group : object.GetAll<MaskingGroup>())
        if (group->GroupID() == groupID) return *group;
    auto& group = object.Add<MaskingGroup>();
    // The name must be set before Initialize, which requests the group under it. OnAwake does not
    // initialize a group whose name is still empty.
    group.SetGroupID(groupID);
    group.Initialize();
    return group;
}

void SceneObjectMaskSurface::FirstFrame() {
    if (Group) Group->ConvertToSurfaceMasked(Object());
}

// A group

void MaskingGroup::Describe(engine::ClassBuilder<MaskingGroup>& type) {
    type.Base<Node>()
        .Field("groupID", &MaskingGroup::groupID_)
        .Field("sortingLayerName", &MaskingGroup::sortingLayerName_)
        .Field("sceneObjects", &MaskingGroup::masks_)
        .Field("nestedGroupList", &MaskingGroup::nestedGroupList_);
}

/// One that is made at run time gets its name first.
void MaskingGroup::OnAwake() {
    Node::OnAwake();
    if (!groupID_.empty()) Initialize();
}

void MaskingGroup::OnStart() {
    Node::OnStart();
    // The list is emptied as it is handed over, since Absorb destroys the groups in it. With an
    // empty list Absorb returns early, hence the separate update below.
    Absorb(std::exchange(nestedGroupList_, {}));
    UpdateExtraStencilValue();
}

void MaskingGroup::OnDie() {
    // Takes the group's callback out of the info before the group is gone.
    Release();
    Node::OnDie();
}

void MaskingGroup::Initialize() {
    // Only the first call does the work, so Absorb can call this on groups in any state.
    if (std::exchange(initialized_, true)) return;
    auto drawn = Object().GetAllInTree<engine::Renderer>();
    if (drawn.empty()) drawn = Object().GetAllInTree<engine::Renderer>(true);
    cachedRenderer_ = Extensions::MiscExt::GetFirstOrDefault(drawn);
    // Masks listed in the fields win. Otherwise the tree is searched for masks that have no group
    // yet and whose enclosing group is this one, so those of a nested group stay with it.
    if (masks_.empty())
        for (SceneObjectMask* mask : Object().GetAllInTree<SceneObjectMask>(true))
            if (!mask->Group && mask->Object().GetInAncestors<MaskingGroup>() == this) masks_.emplace_back(mask);
    for (const auto& mask : masks_)
        if (mask) mask->Group = this;
    // InitSortingValues overwrites the name with the layer of a mask, so a layer that was set
    // beforehand is put back after it.
    const std::string layer = sortingLayerName_;
    InitSortingValues();
    if (!layer.empty()) sortingLayerName_ = layer;
    if (cachedRenderer_) {
        if (sortingLayerName_.empty()) sortingLayerName_ = cachedRenderer_->SortingLayer();
        // The base is the reference from which UpdateSortingOrderValue later measures how far the
        // renderer has shifted.
        currentSortingOrder_ = baseSortingOrder_ = cachedRenderer_->SortingOrder();
    }
    lastSortingOrder_ = sortingOrder_;
    Request(sortingOrder_);
    UpdateExtraStencilValue();
}

void MaskingGroup::Request(int sortingOrder) {
    const auto onSorted = engine::Delegate<void()>::Of<&MaskingGroup::RefreshMaskingGroup>(this);
    // Without a manager info_ stays null, which the methods that use it check for.
    if (auto* manager = MaskingManager::Instance())
        info_ = manager->RequestMaskingGroup(groupID_, sortingOrder, sortingLayerName_, onSorted);
}

void MaskingGroup::Release() {
    if (!info_) return;
    // The delegate must name the same method and object as in Request to be found. Clearing info_
    // at the end makes a second call do nothing, as when Absorb releases a group that then dies.
    info_->OnOrderChangedEvent.Remove(engine::Delegate<void()>::Of<&MaskingGroup::RefreshMaskingGroup>(this));
    if (auto* manager = MaskingManager::Instance()) manager->ReleaseMaskingGroup(info_);
    info_ = nullptr;
}

void MaskingGroup::AddNewMask(SceneObjectMask& mask) {
    // The order can only rise here. The mask is not checked for being listed already, and its
    // stencil value is not written; both are left to the caller.
    sortingOrder_ = std::max(sortingOrder_, mask.SortingOrder);
    mask.Group = this;
    masks_.emplace_back(&mask);
}

void MaskingGroup::InitSortingValues() {
    sortingOrder_ = 0;
    bool isFirst = true;
    for (const auto& mask : masks_) {
        const engine::Renderer* renderer = mask ? mask->GetRenderer() : nullptr;
        if (!renderer) continue;
        // The first renderer replaces the starting 0 instead of being compared with it, so orders
        // of -5 and -3 give -3 and not 0. The layer is that of the last mask with a renderer.
        sortingOrder_ = std::exchange(isFirst, false) ? renderer->SortingOrder()
                                                      : std::max(sortingOrder_, int(renderer->SortingOrder()));
        sortingLayerName_ = renderer->SortingLayer();
    }
}

void MaskingGroup::OnSpawned() {
    const auto groups = GroupsAround(&Object(), groupID_);
    if (groups.size() < 2) return;
    // The topmost group takes in all the others of its name, this one included, so nothing should
    // rely on this group afterwards.
    groups.back()->Absorb({groups.begin(), groups.end() - 1});
}

void MaskingGroup::Join(SceneObject& row) {
    if (auto* own = row.Get<MaskingGroup>()) return own->OnSpawned();
    MaskingGroup* const around = row.GetInAncestors<MaskingGroup>();
    if (!around) return;
    for (SceneObjectMask* mask : row.GetAllInTree<SceneObjectMask>(true)) {
        // A reused row may have joined before; skipping its masks keeps them from being listed
        // twice.
        if (mask->Group == around) continue;
        // Leaves the former group first, so that two groups never write values to one mask.
        if (mask->Group) std::erase(mask->Group->masks_, mask);
        around->AddNewMask(*mask);
        around->UpdateSceneObjectStencilValue(*mask);
    }
}

void MaskingGroup::Absorb(const std::vector<engine::Ref<MaskingGroup>>& groups) {
    if (groups.empty()) return;
    // Makes sure both sides have tried to get their info_ before the two are compared.
    Initialize();
    for (const auto& group : groups) {
        if (!group || group == this) continue;
        group->Initialize();
        for (const auto& mask : std::exchange(group->masks_, {}))
            if (mask) AddNewMask(*mask);
        sortingOrder_ = std::max(sortingOrder_, group->sortingOrder_);
        if (info_ && group->info_) {
            // Layers are compared by index and the higher one wins: 2 and 4 give 4, whose name is
            // then looked up for later requests.
            info_->SortingLayer = std::max(info_->SortingLayer, group->info_->SortingLayer);
            info_->SortingOrder = std::max(info_->SortingOrder, group->info_->SortingOrder);
            sortingLayerName_ = engine::SortingLayers::Names()[std::size_t(info_->SortingLayer)];
        }
        // The masks have been handed over by now, so only the request and the component itself
        // remain to be given up.
        group->Release();
        SceneObject::Destroy(*group);
    }
    std::erase_if(masks_, [](const auto& mask) { return !mask; });
    UpdateExtraStencilValue();
}

void MaskingGroup::UpdateSortingOrderValue(std::string_view layer) {
    if (!info_ || !cachedRenderer_) return;
    const int order = cachedRenderer_->SortingOrder();
    const std::string layerName = layer.empty() ? sortingLayerName_ : std::string(layer);
    if (order == currentSortingOrder_ && sortingOrder_ == lastSortingOrder_ && layerName == sortingLayerName_) return;
    currentSortingOrder_ = order;
    lastSortingOrder_ = sortingOrder_;
    sortingLayerName_ = layerName;
    // The masks' order moves along with the renderer: order 10, with a renderer that went from 20
    // to 25, gives 15.
    const int shifted = sortingOrder_ + currentSortingOrder_ - baseSortingOrder_;
    // Other groups use a shared info too, and changing it in place would move them as well. This
    // group therefore lets go and requests its own place, taking the extra stencils along.
    if (info_->IsShared()) {
        const int extraStencils = info_->ExtraStencils;
        Release();
        Request(shifted);
        if (info_) info_->ExtraStencils = extraStencils;
    } else {
        info_->SortingOrder = shifted;
        info_->SortingLayer = engine::SortingLayers::IndexOf(layerName);
    }
    if (auto* manager = MaskingManager::Instance()) manager->SortMaskingGroups();
}

void MaskingGroup::ConvertToSurfaceMasked(SceneObject& object) {
    auto* surface = object.Get<StencilSurface>();
    // Counting starts at the parent, so the object's own surface does not make it look nested.
    const SceneObject* above = object.Parent();
    const bool isInside = CountAround<StencilSurface>(above) + CountAround<StencilSurfaceMasked>(above) > 0;
    if (surface && isInside && !object.Get<SceneObjectMaskSurfaceMasked>()) {
        // The old mask leaves the list and loses its group before it is destroyed, so its
        // callbacks no longer reach this group.
        std::erase_if(masks_, [&](const auto& mask) { return !mask || &mask->Object() == &object; });
        if (auto* former = object.Get<SceneObjectMask>()) {
            former->Group = nullptr;
            SceneObject::Destroy(*former);
        }
        SceneObject::Destroy(*surface);
        AddNewMask(object.Add<SceneObjectMaskSurfaceMasked>());
    }
    UpdateExtraStencilValue();
    RefreshMaskingGroup();
}

// The values

void MaskingGroup::RefreshMaskingGroup() {
    // Goes through a copy, so a change to masks_ during the updates cannot upset the loop.
    for (const auto& mask : std::vector(masks_))
        if (mask) UpdateSceneObjectStencilValue(*mask);
}

void MaskingGroup::UpdateSceneObjectStencilValue(SceneObjectMask& mask) const {
    if (!info_) return;
    const int around = CountAround<StencilSurfaceMasked>(&mask.Object());
    const int own = mask.GetMaskType() == MaskType::SurfaceMasked ? 1 : 0;
    // With a masking order of 4, content within one masked surface gets 4 + 1 + 1 = 6. The masked
    // surface itself is in that count too, so 1 is taken off and it gets 5, the value of the level
    // around it.
    mask.SetStencilValue(info_->MaskingOrder() + 1 + around - own);
}

void MaskingGroup::UpdateExtraStencilValue() {
    if (!info_) return;
    // Starts again from zero, so the number can also shrink when masks leave. Masks at depths 0, 2
    // and 1 give 2, and the manager then sorts the groups with that.
    info_->ExtraStencils = 0;
    for (const auto& mask : masks_)
        if (mask)
            info_->ExtraStencils = std::max(info_->ExtraStencils, CountAround<StencilSurfaceMasked>(&mask->Object()));
    if (auto* manager = MaskingManager::Instance()) manager->SortMaskingGroups();
}

void RenderService::MaskRenderer(engine::Renderer& renderer, const SceneObject& parentWithMask) {
    const auto* parentMask = parentWithMask.Get<SceneObjectMask>();
    // A renderer that already has a mask is left alone, so a second call adds nothing.
    if (!parentMask || !parentMask->Group || renderer.Get<SceneObjectMask>()) return;
    auto& mask = renderer.Object().Add<SceneObjectMaskContent>();
    parentMask->Group->AddNewMask(mask);
    // AddNewMask only lists the mask, so its value is written here.
    parentMask->Group->UpdateSceneObjectStencilValue(mask);
}

void SceneObjectMask::Describe(engine::ClassBuilder<SceneObjectMask>& type) { type.Base<Component>(); }

void SceneObjectMaskContent::Describe(engine::ClassBuilder<SceneObjectMaskContent>& type) {
    type.Base<SceneObjectMask>();
}

void SceneObjectMaskSurface::Describe(engine::ClassBuilder<SceneObjectMaskSurface>& type) {
    type.Base<SceneObjectMask>();
}

void SceneObjectMaskSurfaceMasked::Describe(engine::ClassBuilder<SceneObjectMaskSurfaceMasked>& type) {
    type.Base<SceneObjectMask>();
}

}  // namespace KestrowLib::UI::Masking
