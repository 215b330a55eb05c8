#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/rewards/popup_with_tiles.h"
#include "client/servers/net/requests/ask_again.h"

namespace KestrowLib {

/// Ways to coins that cost nothing: friends, a story for the social network as long as the game server pays for one,
/// offers, videos. With the data {"ad": true} there are videos, if the network has any.
class PopupFreeCoins : public PopupWithTiles, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupFreeCoins>& type);

    void ShowData(const engine::Table& data) override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;

private:
    void SetButtonInputs();
    void AskForReward();
    void CheckIfRewardIsAvailable(const engine::GameServerObject& answer);
    void ShowButton(const char* name, bool isShown);

    bool isAdOptionEnabled_ = false;
    AskAgain again_{engine::Delegate<void()>::Of<&PopupFreeCoins::AskForReward>(this)};
};

}  // namespace KestrowLib
