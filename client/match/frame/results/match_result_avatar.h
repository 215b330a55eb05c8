#pragma once

#include <optional>

#include "client/base/core/game_names.h"
#include "client/match/frame/results/end_game_reward.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Somebody who has played the match, among the winners or the others.
class MatchResultAvatar : public Actor {
public:
    static void Describe(ClassBuilder<MatchResultAvatar>& type);

    /// Whose face it is, and which of the two signs of pairs they wear, if any.
    struct Look {
        std::int64_t account = -1;
        bool isWinner = false;
        bool teamA = false, teamB = false;
        std::optional<double> coins{};  ///< that they have won
    };
    /// Shows the object, which is off until then.
    void Initialize(const Look& look);
    void ShowCoins(double coins);

private:
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    Ref<KestrowLib::AvatarRemoteImage> remoteImage_;
    Ref<engine::TextRenderer> userNickname_, userLevel_, prizeText_;
    Ref<SceneObject> teamALabel_, teamBLabel_, trophyIcon_, prizePanel_;
};

}  // namespace TandrelRudivirod::Presentation
