#include "client/match/board/pieces/pawns_distributor.h"

#include <algorithm>
#include <map>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/board/pieces/board_items_ordering_service.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// Where the pawns below the top of a stack wait.
constexpr engine::Vec3 OutOfScreen{7000, 0, 0};

/// Beside stacks a pawn that stands for itself has a number too.
void ShowAmount(const Domain::Providers::PawnElements& pawn, const std::string& amount) {
    if (pawn.StackAmountTmp) pawn.StackAmountTmp->SetText(amount);
}

void Animate(const Domain::Providers::PawnElements& pawn, const std::string& animation) {
    if (!animation.empty() && pawn.PawnRenderer) pawn.PawnRenderer->Play(animation);
}

void MoveTo(const Domain::Providers::PawnElements& pawn, engine::Vec2 place) {
    pawn.PawnTransform->SetPosition({place, pawn.PawnTransform->Position().z});
}

}  // namespace

PawnsDistributor::PawnsDistributor(PawnsDistribution distribution) : how_(std::move(distribution)) {
    std::stable_sort(how_.customPositionsGroups.begin(), how_.customPositionsGroups.end(),
                     [](const auto& a, const auto& b) { return a.minAmountOfPawns < b.minAmountOfPawns; });
}

bool PawnsDistributor::Contains(const engine::Transform* pawn) const {
    return pawn &&
           std::any_of(targets_.begin(), targets_.end(), [&](const Pawn& t) { return t.PawnTransform == pawn; });
}

void PawnsDistributor::AddPawn(const Pawn& pawn) {
    if (pawn.PawnTransform && !Contains(pawn.PawnTransform.Get())) targets_.push_back(pawn);
}

void PawnsDistributor::RemovePawn(const engine::Transform* pawn) {
    const auto found =
        std::find_if(targets_.begin(), targets_.end(), [&](const Pawn& t) { return pawn && t.PawnTransform == pawn; });
    if (found == targets_.end()) {
        RudivirodLogger::Rudivirod().Warning()(
            "We are trying to remove a pawn that is not contained in the distributor");
        return;
    }
    // It sets out from the middle of its square, also when it waited out of sight.
    const bool isParked = found->PawnTransform->Position().x >= OutOfScreen.x / 2;
    if (isParked || int(targets_.size()) <= how_.stackSamePlayerFrom) MoveTo(*found, Center());
    ShowAmount(*found, {});
    targets_.erase(found);
}

void PawnsDistributor::Redistribute(IBoardItemsOrderingService& order) {
    std::erase_if(targets_, [](const Pawn& pawn) { return !pawn.PawnTransform; });
    const bool stacked = how_.stackSamePlayerFrom > 0 && int(targets_.size()) >= how_.stackSamePlayerFrom;
    const Pawns shown = stacked ? StackPawns() : targets_;

    const CustomPositionsGroup* group = nullptr;
    for (const auto& candidate : how_.customPositionsGroups)
        if (candidate.minAmountOfPawns <= int(shown.size())) group = &candidate;
    if (group)
        DistributeWithCustomPositions(shown, group->customPositions);
    else
        DistributeOverArea(shown, stacked);
    order.Reorder();
}

PawnsDistributor::Pawns PawnsDistributor::StackPawns() {
    Pawns shown;
    std::map<int, std::pair<std::size_t, int>> stacks;  // by seat: its visible pawn, and how many it stands for
    for (const Pawn& pawn : targets_) {
        const auto [stack, isNew] = stacks.try_emplace(pawn.PlayerIndex, shown.size(), 0);
        if (isNew) {
            shown.push_back(pawn);
            Animate(pawn, how_.customAnimationIdWhenStacked);
        } else {
            pawn.PawnTransform->SetPosition(OutOfScreen);
        }
        ShowAmount(shown[stack->second.first], std::to_string(++stack->second.second));
    }
    return shown;
}

void PawnsDistributor::DistributeOverArea(const Pawns& shown, bool stacked) {
    const engine::Rect& area = how_.area;
    const bool vertical = area.width < area.height;
    const float step = (vertical ? area.height : area.width) / float(std::max<std::size_t>(1, shown.size()));
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const float along = step * (float(i) + 0.5f);
        MoveTo(shown[i], vertical ? engine::Vec2{area.Center().x, area.y + along}
                                  : engine::Vec2{area.x + along, area.Center().y});
        if (stacked) continue;
        ShowAmount(shown[i], {});
        Animate(shown[i], how_.customAnimationIdWhenRegular);
    }
}

/// Whoever finds no place left stays where it is.
void PawnsDistributor::DistributeWithCustomPositions(const Pawns& shown, const std::vector<engine::Vec2>& places) {
    const std::size_t count = std::min(shown.size(), places.size());
    for (std::size_t i = 0; i < count; ++i) {
        MoveTo(shown[i], places[i]);
        if (how_.customLayer) SetCustomLayer(shown[i], int(how_.inverseOrder ? shown.size() - i : i));
    }
}

void PawnsDistributor::SetCustomLayer(const Pawn& pawn, int index) const {
    const auto sort = [&](engine::Renderer* part) {
        if (!part) return;
        part->SetSortingLayer(how_.layer);
        part->SetSortingOrder(how_.originalSortingOrder - index * how_.multiplyFactor);
    };
    sort(pawn.PawnRenderer.Get());
    sort(pawn.SelectedCircle.Get());
    sort(pawn.SelectableCircle.Get());
}

}  // namespace TandrelRudivirod::Presentation
