#pragma once

#include "client/base/core/ioc/active_container.h"
#include "client/match/board/input/board_touch.h"
#include "client/match/board/pawns/pawn_instances_provider.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/turn/dice/dice_roll_manager.h"
#include "client/match/turn/dice/re_roll_manager.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/base/random.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"

namespace test_support {

/// Somebody in front of the screen of a match who taps whatever it offers, and notices pawns that don't stand where the
/// server has them when a turn ends.
class TouchPlayer : public virtual engine::Tracked {
public:
    explicit TouchPlayer(std::uint64_t seed) : random_(seed) {
        using namespace TandrelRudivirod::Domain;
        auto& signals = Get<Kestrow::SDK::React::ISignalBus>();
        signals.Subscribe<&TouchPlayer::OnStartedGame>(this);
        signals.Subscribe<&TouchPlayer::OnStartedTurn>(this);
        signals.Subscribe<&TouchPlayer::OnEndedTurn>(this);
        signals.Subscribe<&TouchPlayer::OnFinishedMovement>(this);
        signals.Subscribe<&TouchPlayer::OnKillCompleted>(this);
        signals.Subscribe<&TouchPlayer::OnAutoMove>(this);
        signals.Subscribe<&TouchPlayer::OnFinishedGame>(this);
    }

    /// The dice, a pawn or a movement: whatever can be tapped now. Call it now and then.
    void Tap() {
        using namespace TandrelRudivirod::Presentation;
        for (auto* dice : engine::Application::Current().Scenes().FindAll<Dices::DiceRollManager>())
            if (dice->CanRollDices()) return dice->ClickRollDicesAsLocalPlayer();
        const bool isHere = engine::Application::Current().Scenes().Find("match");
        if (!isPlaying || !isHere || RollsAgain() || KeepsRoll()) return;
        auto& input = Get<IBoardInput>();
        IBoardInput::Items offers = input.SelectableObjects();
        std::erase_if(offers, [&](const auto& item) { return !item || item->Priority() > offers.front()->Priority(); });
        if (offers.empty()) return;
        const auto& offer = offers[std::size_t(random_.Below(int(offers.size())))];
        const engine::Vec3 place = offer->ClickCenters().front()->Position();
        if (!IsInReach(place)) ++outOfReach;
        input.Touch(place);
    }

    bool isPlaying = false;
    bool isFinished = false;
    int turns = 0;
    int movements = 0;
    int kills = 0;
    /// Turns that the server had to play, because the screen offered nothing in time.
    int absences = 0;
    std::vector<std::string> misplaced;
    /// Pawns and movements that were offered where a touch doesn't get to the board.
    int outOfReach = 0;

private:
    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    static bool IsInReach(engine::Vec3 place) {
        const auto& touches = engine::Application::Current().Get<engine::TouchSystem>();
        const auto* area = touches.FindUnder(engine::Camera::Main()->WorldToScreen(place));
        return area && area->Object().Get<TandrelRudivirod::Presentation::BoardTouch>();
    }

    /// Takes one in four of the chances to pay for other dice.
    bool RollsAgain() {
        using TandrelRudivirod::Presentation::Dices::ReRollManager;
        for (auto* offer : engine::Application::Current().Scenes().FindAll<ReRollManager>())
            for (auto* button : offer->Object().GetAllInTree<engine::TapButton>())
                if (button->IsInteractable() && random_.Below(4) == 0) {
                    button->Tap();
                    return true;
                }
        return false;
    }

    /// And one in four to keep these, where nothing is to be chosen.
    bool KeepsRoll() {
        const auto* const plate = engine::Application::Current().Scenes().FindObject("Safe/Hint/Plate");
        auto* const button = plate ? plate->Get<engine::TapButton>() : nullptr;
        if (!button || !button->IsInteractable() || random_.Below(4) != 0) return false;
        button->Tap();
        return true;
    }

    void OnStartedGame(const TandrelRudivirod::Domain::Signals::Game::StartedGameSignal&) {
        isFinished = isTurnEnding_ = false;
        turns = movements = kills = absences = outOfReach = 0;
        misplaced.clear();
    }
    void OnStartedTurn(const TandrelRudivirod::Domain::Signals::Game::StartedTurnSignal&) {
        using TandrelRudivirod::Domain::StateMachines::Pawns::IPawnInstancesProvider;
        ++turns;
        isPlaying = true;
        isTurnEnding_ = false;
        for (const auto& pawn : Get<IPawnInstancesProvider>().GetInstances())
            pawn.Controller->PositionSynced.AddListener<&TouchPlayer::OnPutElsewhere>(this);
    }
    void OnEndedTurn(const TandrelRudivirod::Domain::Signals::Game::EndedTurnSignal&) { isTurnEnding_ = true; }
    void OnPutElsewhere(const TandrelRudivirod::Domain::Models::SquareId& square) {
        if (isTurnEnding_) misplaced.push_back(square.ToString());
    }
    void OnFinishedMovement(const TandrelRudivirod::Domain::Signals::Game::FinishedMovementSignal&) { ++movements; }
    void OnKillCompleted(const TandrelRudivirod::Domain::Signals::Game::KillAnimationCompletedSignal&) { ++kills; }
    void OnAutoMove(const TandrelRudivirod::Domain::Signals::Game::AutoMoveStateStartedSignal&) { ++absences; }
    void OnFinishedGame(const TandrelRudivirod::Domain::Signals::Game::FinishedGameSignal&) {
        isFinished = true;
        isPlaying = false;
    }

    engine::Random random_;
    bool isTurnEnding_ = false;
};

}  // namespace test_support
