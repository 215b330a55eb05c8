#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/jobs/simple_mutex.h"
#include "client/base/core/react/callback_chain.h"

namespace KestrowLib::UI::Masking {

/// The values of the stencil that the masks of one area share. What is drawn later has higher ones.
class MaskingGroupInfo {
public:
    using Callbacks = Kestrow::SDK::React::CallbackChain<>;
    /// Ends the name of a group in its UUID.
    static constexpr const char* GROUP_ID_END_TAG = "/";

    MaskingGroupInfo(std::string uuid, int sortingOrder, int sortingLayer)
        : SortingOrder(sortingOrder), SortingLayer(sortingLayer), uuid_(std::move(uuid)) {}

    int SortingOrder, SortingLayer;
    /// How many surfaces lie within one another in it.
    int ExtraStencils = 0;
    /// After each sort.
    Callbacks OnOrderChangedEvent;

    const std::string& UUID() const { return uuid_; }
    /// The first of its values less 1; -1 before the first sort.
    int MaskingOrder() const { return maskingOrder_; }
    void ChangeMaskingOrder(int order);

    bool IsUsed() const { return refCounter_ > 0; }
    bool IsShared() const { return refCounter_ > 1; }
    // One more user, or one less.
    void Touch() { ++refCounter_; }
    void Untouch() { refCounter_ = std::max(refCounter_ - 1, 0); }

private:
    std::string uuid_;
    int refCounter_ = 0;
    int maskingOrder_ = -1;
};
using MaskingGroupInfoPtr = std::shared_ptr<MaskingGroupInfo>;

class GroupIDContainsEndTagException : public engine::EngineException {
public:
    GroupIDContainsEndTagException();
};

/// Gives the masked areas of the older screens their values of the stencil, in the order in which they are drawn.
class MaskingManager : public PersistentSingleton<MaskingManager> {
public:
    static void Describe(engine::ClassBuilder<MaskingManager>& type);

    /// Areas of the same name, order and layer share one. Throws for a name with the end tag in it.
    MaskingGroupInfoPtr RequestMaskingGroup(const std::string& groupID, int sortingOrder,
                                            const std::string& sortingLayerName,
                                            engine::Delegate<void()> onOrderChange);
    void ReleaseMaskingGroup(const MaskingGroupInfoPtr& info, const engine::Delegate<void()>& onFinished = {});
    /// In this frame's late pass.
    void SortMaskingGroups() { pendingSort_ = true; }
    // Sorting waits while somebody holds this, but not beyond a travel.
    void AcquireUpdateMutex() { updateMutex_.Acquire(); }
    void ReleaseUpdateMutex() { updateMutex_.Release(); }

protected:
    void OnLateUpdate() override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;

private:
    MaskingGroupInfoPtr Find(const std::string& key, int sortingOrder, int sortingLayer) const;

    std::vector<MaskingGroupInfoPtr> groups_;  ///< the oldest first
    std::vector<MaskingGroupInfoPtr> sortedGroups_;
    bool pendingSort_ = false;
    int madeCount_ = 0;
    SimpleMutex updateMutex_{"updateMutex"};
};

}  // namespace KestrowLib::UI::Masking
