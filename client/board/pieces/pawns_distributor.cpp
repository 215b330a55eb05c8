/*
 * Keeps the pawns of one square and works out where each stands. AddPawn and RemovePawn change
 * only the list; the remaining pawns move at the next Redistribute. That call either places all of
 * them or, from a set number on, shows one pawn for each seat and parks the others far off the
 * board.
 */
#include "client/board/pieces/pawns_distributor.h"

#include <algorithm>
#include <map>

#include "client/board/pieces/board_items_ordering_service.h"
#include "client/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// Where the pawns below the top of a stack wait.
constexpr engine::Vec3 OutOfScreen{7000, 0, 0};

}  // namespace

bool PawnsDistributor::Contains(const engine::Transform* pawn) const {
    return pawn &&
           std::any_of(targets_.begin(), targets_.end(), [&](const Pawn& t) { return t.PawnTransform == pawn; });
}

void PawnsDistributor::AddPawn(const Pawn& pawn) {
    // A pawn without a transform or one already in the list is ignored, so each counts once.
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
    // One that waited out of sight walks from its square.
    if (found->PawnTransform->Position().x >= OutOfScreen.x / 2) found->PawnTransform->SetPosition(area_.Center());
    // The pawn leaves alone, so the number of its former stack is cleared.
    ShowAmount(*found, 1);
    targets_.erase(found);
}

void PawnsDistributor::ShowAmount(const Pawn& pawn, int amount) {
    if (!pawn.StackAmountTmp) return;
    pawn.StackAmountTmp->SetText(amount > 1 ? std::to_string(amount) : "");
}

// Pawns of the seats 2, 0 and 2 give two visible ones: the first of seat 2 with the number 2, and
// that of seat 0 without a number.
std::vector<PawnsDistributor::Pawn> PawnsDistributor::StackPawns() {
    std::vector<Pawn> shown;
    std::map<int, std::pair<std::size_t, int>> stacks;  // by seat: its visible pawn, and how many it stands for
    for (const Pawn& pawn : targets_) {
        // For a new seat, shown.size() is the index that the push_back below is about to fill.
        const auto [stack, isNew] = stacks.try_emplace(pawn.PlayerIndex, shown.size(), 0);
        if (isNew)
            shown.push_back(pawn);
        else
            pawn.PawnTransform->SetPosition(OutOfScreen);
        // Runs for every pawn, so the text climbs with the count and ends at the full number.
        ShowAmount(shown[stack->second.first], ++stack->second.second);
    }
    return shown;
}

/// From back to front, as the spots are.
void PawnsDistributor::SetCustomLayer(const Pawn& pawn, int order) {
    if (pawn.PawnRenderer) pawn.PawnRenderer->SetSortingOrder(order);
    for (const auto& circle : {pawn.SelectedCircle, pawn.SelectableCircle})
        if (circle) circle->SetSortingOrder(order);
}

void PawnsDistributor::Redistribute(IBoardItemsOrderingService& order) {
    // Pawns that are gone must neither count towards the stacking limit nor be touched below.
    std::erase_if(targets_, [](const Pawn& pawn) { return !pawn.PawnTransform; });
    // A limit of 0 or less turns stacking off.
    const bool stacked = stackSamePlayerFrom_ > 0 && int(targets_.size()) >= stackSamePlayerFrom_;
    const std::vector<Pawn> shown = stacked ? StackPawns() : targets_;
    const bool vertical = area_.width < area_.height;
    // The max keeps an empty square from dividing by zero.
    const float step = (vertical ? area_.height : area_.width) / float(std::max<std::size_t>(1, shown.size()));
    for (std::size_t i = 0; i < shown.size(); ++i) {
        // Clears a number left over from an earlier stacking.
        if (!stacked) ShowAmount(shown[i], 1);
        engine::Vec2 place = area_.Center();
        // Pawns beyond the last spot fall back to the spread over the area, still by their own
        // index.
        if (i < spots_.size()) {
            place = spots_[i];
            SetCustomLayer(shown[i], int(i));
        } else if (vertical) {
            place.y = area_.y + step * (float(i) + 0.5f);
        } else {
            // Half a step centres each pawn in its share: an area from 0 to 4 with two pawns puts
            // them at 1 and 3.
            place.x = area_.x + step * (float(i) + 0.5f);
        }
        shown[i].PawnTransform->SetPosition({place, shown[i].PawnTransform->Position().z});
    }
    // Comes last, because the order is worked out from the positions just set.
    order.Reorder();
}

}  // namespace TandrelRudivirod::Presentation
