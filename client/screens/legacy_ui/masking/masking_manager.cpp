#include "client/screens/legacy_ui/masking/masking_manager.h"

#include <algorithm>
#include <tuple>

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "engine/render/sorting_layers.h"

namespace KestrowLib::UI::Masking {

GroupIDContainsEndTagException::GroupIDContainsEndTagException()
    : EngineException(Extensions::MiscExt::Fmt("Masking group can not contain the group id end tag of '{0}'",
                                               MaskingGroupInfo::GROUP_ID_END_TAG)) {}

void MaskingGroupInfo::ChangeMaskingOrder(int order) {
    maskingOrder_ = order;
    OnOrderChangedEvent();
}

void MaskingManager::Describe(engine::ClassBuilder<MaskingManager>& type) { type.Base<Component>(); }

/// By the whole name: "A" isn't "BA", and groups that share a value would show through each other's masks.
MaskingGroupInfoPtr MaskingManager::Find(const std::string& key, int sortingOrder, int sortingLayer) const {
    const auto isIt = [&](const MaskingGroupInfoPtr& info) {
        return info->UUID().starts_with(key) && info->SortingOrder == sortingOrder &&
               info->SortingLayer == sortingLayer;
    };
    const auto found = std::ranges::find_if(groups_, isIt);
    return found == groups_.end() ? nullptr : *found;
}

MaskingGroupInfoPtr MaskingManager::RequestMaskingGroup(const std::string& groupID, int sortingOrder,
                                                        const std::string& sortingLayerName,
                                                        engine::Delegate<void()> onOrderChange) {
    if (groupID.find(MaskingGroupInfo::GROUP_ID_END_TAG) != std::string::npos) throw GroupIDContainsEndTagException();
    const std::string key = groupID + MaskingGroupInfo::GROUP_ID_END_TAG;
    const int layer = engine::SortingLayers::IndexOf(sortingLayerName);
    const bool isKnown = std::ranges::any_of(groups_, [&](const auto& info) { return info->UUID() == key; });
    MaskingGroupInfoPtr info = isKnown ? Find(key, sortingOrder, layer) : nullptr;
    if (!info) {
        const std::string uuid = isKnown ? Extensions::MiscExt::Fmt("{0}::{1}", key, ++madeCount_) : key;
        info = groups_.emplace_back(std::make_shared<MaskingGroupInfo>(uuid, sortingOrder, layer));
        sortedGroups_.push_back(info);
    }
    info->Touch();
    info->OnOrderChangedEvent += std::move(onOrderChange);
    SortMaskingGroups();
    return info;
}

void MaskingManager::ReleaseMaskingGroup(const MaskingGroupInfoPtr& info, const engine::Delegate<void()>& onFinished) {
    if (std::ranges::find(groups_, info) != groups_.end()) {
        info->Untouch();
        if (!info->IsUsed()) {
            std::erase(groups_, info);
            std::erase(sortedGroups_, info);
        }
        SortMaskingGroups();
    }
    onFinished();
}

void MaskingManager::OnLateUpdate() {
    if (!updateMutex_.IsOpen() || !std::exchange(pendingSort_, false)) return;
    std::ranges::stable_sort(sortedGroups_, {},
                             [](const auto& info) { return std::tuple(info->SortingLayer, info->SortingOrder); });
    int order = 0;
    for (const MaskingGroupInfoPtr& info : std::vector(sortedGroups_)) {
        info->ChangeMaskingOrder(order);
        order += 1 + info->ExtraStencils;
    }
}

void MaskingManager::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    updateMutex_.Reset();
}

}  // namespace KestrowLib::UI::Masking
