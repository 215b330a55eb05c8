#include "client/features/pets/tab/pet_list.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/rest/loading_cover.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using Domain::Pets::PetStatusPtr;
using KestrowLib::IOC::ActiveContainer;

namespace {

/// Until the backend has put the pets of two accounts together.
constexpr float SecondsAfterMerge = 1;

void RebuildLayout(SceneObject& container) {
    if (auto* const layout = container.Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()) layout->Rebuild();
}

}  // namespace

// The tiles

void PetBoxes::Make(const Domain::Pets::IPetsRxDataBase::PetStatuses& pets,
                    const std::shared_ptr<const SceneObject>& box, SceneObject& container,
                    const std::string& selected) {
    while (!container.Children().empty()) container.Children().back()->DestroyNow();
    boxes_.clear();
    selected_ = nullptr;
    auto ordered = pets;
    std::ranges::stable_partition(ordered, [](const PetStatusPtr& pet) { return pet->Available.Value(); });
    for (const PetStatusPtr& pet : ordered) {
        SceneObject& made = ActiveContainer::Instantiate(box, &container, {}, true, false);
        made.SetName("PetSelectorBox" + std::to_string(boxes_.size()));
        auto* const tile = made.Get<PetSelectorBox>();
        if (!tile) throw engine::EngineException("Missing PetSelectorBox component on " + box->Name());
        tile->Initialize(pet);
        boxes_.emplace_back(tile);
    }
    RebuildLayout(container);
    const auto isWanted = [&](const auto& tile) {
        return selected.empty() ? tile->Pet()->UserSummary.Active.Value() : tile->Uid() == selected;
    };
    const auto wanted = std::ranges::find_if(boxes_, isWanted);
    if (!boxes_.empty()) selected_ = wanted == boxes_.end() ? boxes_.front() : *wanted;
    if (selected_) selected_->Select(false);
}

void PetBoxes::Select(PetSelectorBox& box) {
    for (const auto& other : boxes_)
        if (other && other.Get() != &box) other->Deselect();
    selected_ = &box;
}

// The tab

void PetList::Describe(ClassBuilder<PetList>& type) {
    using Self = PetList;
    type.Base<Actor>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Inject(&Self::features_)
        .Inject(&Self::lobby_)
        .Field("boxTemplate", &Self::boxTemplate_)
        .Field("comingSoonTemplate", &Self::comingSoonTemplate_)
        .Field("container", &Self::container_)
        .Field("scroll", &Self::scroll_)
        .Field("detail", &Self::detail_)
        .Field("comingSoon", &Self::comingSoon_)
        .Field("waiting", &Self::waiting_)
        .Field("failed", &Self::failed_)
        .Field("content", &Self::content_)
        .Field("showComingSoon", &Self::showComingSoon_)
        .Field("comingSoonCount", &Self::comingSoonCount_)
        .Operation("retry", &Self::Retry);
}

void PetList::OnAwake() {
    Actor::OnAwake();
    signals_->Subscribe<&PetList::OnBoxSelected>(this);
    signals_->Subscribe<&PetList::OnBenefit>(this);
    lobby_->LevelUpReceived.AddListener<&PetList::OnLevelUp>(this);
    KestrowLib::ConnectionEvents::OnPostMerge.AddListener<&PetList::OnPostMerge>(this);
}

void PetList::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (!active) return;
    boxes_ = {};
    LoadPets(false);
    if (scroll_) scroll_->SetNormalizedPosition({0, 1});
}

void PetList::Show(const Ref<SceneObject>& shown) {
    for (const auto* part : {&comingSoon_, &waiting_, &failed_, &content_})
        if (*part) (*part)->SetActive(part->Get() == shown.Get());
}

void PetList::Retry() {
    again_.Settle();
    LoadPets(false);
}

void PetList::LoadIfSeen() {
    if (IsActive()) LoadPets(false);
}

engine::Task<> PetList::LoadPets(bool forceBuild) {
    if (!features_->IsEnabled("pets.enabled")) {
        Show(comingSoon_);
        co_return;
    }
    if (pets_->Pets().empty() && !again_.IsMissing()) Show(waiting_);
    if (std::exchange(isLoading_, true)) {
        if (forceBuild) pets_->TryBuild(true);  // what is on its way is old by now
        co_return;
    }
    try {
        co_await pets_->Build(forceBuild);
    } catch (const std::exception& error) {
        RudivirodLogger::Rudivirod().Warning()("The pets can't be reached: {0}", error.what());
    }
    isLoading_ = false;
    const bool isMissing = pets_->Pets().empty();
    isMissing ? again_.Later() : again_.Settle();
    Show(isMissing ? failed_ : content_);
    ShowPets();
}

void PetList::ShowPets() {
    if (!container_ || !boxTemplate_) return;
    const PetSelectorBox* const shown = boxes_.Selected();
    boxes_.Make(pets_->Pets(), boxTemplate_, *container_, shown ? shown->Uid() : "");
    AddComingSoon();
    if (!boxes_.Selected())
        RudivirodLogger::Rudivirod().Warning()(
            "No available pets. Check with backend, you should always have at least one available pet.");
    else if (detail_)
        detail_->LoadPet(boxes_.Selected()->Pet());
}

void PetList::AddComingSoon() {
    if (!showComingSoon_ || !comingSoonTemplate_) return;
    for (int i = 0; i < comingSoonCount_; ++i)
        ActiveContainer::Instantiate(comingSoonTemplate_, container_.Get(), {}, true, false);
    RebuildLayout(*container_);
}

void PetList::OnBoxSelected(const PetBoxSelectedSignal& signal) {
    if (!IsActive() || !signal.SelectedPet) return;
    boxes_.Select(*signal.SelectedPet);
    if (detail_) detail_->LoadPet(signal.SelectedPet->Pet());
}

void PetList::OnLevelUp(const engine::GameServerObject& levelUp) {
    if (!IsActive()) return;
    levelUp_.Refresh(levelUp);
    if (std::ranges::any_of(levelUp_.Benefits, [](const auto& benefit) { return benefit->IsPetUnlock(); }))
        LoadPets(true);
}

/// A present.
void PetList::OnBenefit(const Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived& signal) {
    if (IsActive() && signal.BenefitDesc == Kestrow::SDK::ApiRest::Common::Models::BenefitDesc::PetUnlock)
        LoadPets(true);
}

// Two accounts have become one

void PetList::OnPostMerge() {
    using KestrowLib::UserMergeResponse;
    const auto merge = ActiveContainer::Resolve<KestrowLib::IConnectionData>()->MergeResult();
    if (IsActive() && merge != UserMergeResponse::NOTHING_TO_MERGE) ReloadAfterMerge();
}

engine::Task<> PetList::ReloadAfterMerge() {
    const KestrowLib::LoadingCover cover;
    co_await engine::Delay(SecondsAfterMerge);
    boxes_ = {};
    LoadPets(true);
}

}  // namespace TandrelRudivirod::Presentation
