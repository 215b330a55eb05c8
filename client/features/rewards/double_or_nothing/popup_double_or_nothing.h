#pragma once

#include <optional>

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/records/server_object.h"
#include "client/shell/app/game_controller.h"
#include "engine/anim/turning_body.h"

namespace KestrowLib {

/// Whoever has won a match can stake the winnings on a wheel: half of its fields double them, the others take them. The
/// server decides, the wheel turns until it stands on such a field. Opened by its name it asks the server what there is
/// to win; data, {"winl": …, "nextWinl": …} with a "result" after a turn, tells it.
class PopupDoubleOrNothing : public Popup, public IShowsData {
public:
    static constexpr double SECONDS_TO_DECIDE = 14, SECONDS_TO_ANSWER = 10;

    static void Describe(engine::ClassBuilder<PopupDoubleOrNothing>& type);

    void ShowData(const engine::Table& data) override;
    void HandleResult(bool win, std::int64_t prize, std::int64_t nextPrize);
    /// While the wheel turns it can't be left.
    bool OnBackButtonPressed() override { return isTurning_ || Popup::OnBackButtonPressed(); }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;
    void RegisterServerCommands() override;

private:
    void Init(std::int64_t prize, std::int64_t nextPrize);
    void OnServer(const engine::GameServerObject& answer) { Take(answer); }
    void Take(const ServerObject& offer);
    void SayNothingIsLeft();
    void Play();
    void Turn(float speed, float drag);
    void ShowButtons(bool canPlay);
    bool IsOnField(bool win) const;
    engine::Task<> ShowOutcome();
    engine::Task<> CloseInTime();

    std::optional<MutedNotifications> muted_;  ///< the wheel tells first
    engine::Ref<engine::TurningBody> wheel_;
    engine::Ref<engine::SceneObject> won_, lost_;
    double deadline_ = 0;  ///< of the player, and then of the server
    std::int64_t prize_ = 0, nextPrize_ = 0;
    std::int32_t attempts_ = 1;
    bool isTurning_ = false, hasResult_ = false, win_ = false;
};

}  // namespace KestrowLib
