#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/features/older_table/end_game_base.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// How a match ended for one player, as older tables are told it.
struct MatchResult : ServerObjectWrapper<MatchResult> {
    std::int64_t IdUser = -1;  ///< the account
    bool IsWinner = false;
    std::string Reason;  ///< the beginning of a key: "abandon.lose"
    std::int64_t Coins = -1, PiggyCoins = -1, Points = -1;
    std::int32_t Trophies = -1;

    void UpdateObject(const ServerObject& source);
    /// For the log.
    std::string ToString() const;
};

/// What the end of a match means to the local player: won or lost, why, and what it brings. All that it shows is named
/// in its template.
class PopupBasicEndGame : public PopupEndGameBase {
public:
    struct AvatarLayout {
        engine::Ref<engine::SceneObject> avatar;
        engine::Ref<AvatarRemoteSprite> spriteAvatar;
        engine::Ref<engine::SceneObject> spriteCrown;

        static void Describe(engine::ClassBuilder<AvatarLayout>& type);
        void Show(const MatchResult& result) const;
    };
    struct BenefitsLayout {
        engine::Ref<engine::SceneObject> benefitsCoins, benefitsExperience, benefitsTrophy;
        engine::Ref<engine::TextRenderer> benefitsExpAmountLabel, benefitsTrophyAmountLabel, benefitsCoinAmountLabel;
        engine::Ref<engine::SpriteRenderer> benefitsTrophySprite;

        static void Describe(engine::ClassBuilder<BenefitsLayout>& type);
    };

    static void Describe(engine::ClassBuilder<PopupBasicEndGame>& type);

    /// Shows the results of all players. Without one for the local player the popup stays empty.
    void Init(const std::vector<MatchResult>& matchResults);

protected:
    void OnAwake() override;
    void HideButtonContinue() override;

private:
    void InitAvatars(const MatchResult& own, const MatchResult* partner);
    void InitTranslations(const MatchResult& own);
    void InitBenefits(const MatchResult& own);
    void InitBottomButtons();

    engine::Ref<engine::SceneObject> benefitsContainer_, playerContainer_;
    AvatarLayout avatarLayoutMain_, avatarLayoutPair_;
    BenefitsLayout benefitsLayout_;
    engine::Ref<engine::SpriteRenderer> bandOutcomeBg_;
    engine::Ref<engine::TextRenderer> bandOutcomeLabel_, outcomeReasonLabel_;
    engine::Ref<GridLayout> buttonsContainer_;
    engine::Ref<Button> buttonBackToLobby_, buttonPlayAgain_;
    engine::Ref<engine::TextRenderer> toLobbyButtonLabel_, rematchButtonLabel_;
};

}  // namespace KestrowLib
