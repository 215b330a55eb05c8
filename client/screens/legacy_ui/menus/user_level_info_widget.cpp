/*
 * Writes the player's level, progress and points into parts of the template that are found by
 * name; a part the template lacks is passed over. OnStart begins to follow the player, and
 * OnPlayerChanged hands what arrives to SetUIElements. The points of the last refresh are kept
 * between calls, so that a rise opens the popup for added experience.
 */
#include "client/screens/legacy_ui/menus/user_level_info_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

namespace {
constexpr engine::Color LEVEL_BAR_PRIMARY_COLOR{132 / 255.f, 201 / 255.f, 252 / 255.f, 1};
}

void UserLevelInfoWidget::Describe(engine::ClassBuilder<UserLevelInfoWidget>& type) {
    type.Base<WidgetContainer>().Field("useDefaultColors", &UserLevelInfoWidget::useDefaultColors_);
}

void UserLevelInfoWidget::OnStart() {
    WidgetContainer::OnStart();
    if (auto* added = GetChildSceneObject("LabelExpAdded")) added->SetActive(false);
    FollowPlayer();
}

void UserLevelInfoWidget::ShowIn(const char* label, const std::string& text) const {
    if (auto* shown = GetChildLabel(label)) shown->SetText(text);
}

void UserLevelInfoWidget::SetUIElements(const UserVariables& player) {
    using Extensions::MiscExt::ToStringLocale;
    ShowIn("levelStarLabel", std::to_string(player.Level()));
    ShowIn("levelUpPercentage", Extensions::MiscExt::Percentage(float(player.NextLevelPct()) / 100));
    ShowIn("LabelTotalPoints", ToStringLocale(player.UserPoints()));
    ShowIn("LabelNextLevel", ToStringLocale(player.LevelPointsMax));
    if (auto* bar = GetChildWidget<ProgressBarMask>("levelBar"))
        bar->UpdateProgress(player.NextLevelPct(), 100, cacheUserPoints_ != -1);
    if (auto* bar = GetChildSprite("levelBarBar")) {
        bar->SetMode(engine::SpriteMode::Filled);
        // The fill is a fraction: 35 percent becomes 0.35.
        bar->SetFillAmount(float(player.NextLevelPct()) / 100);
        if (useDefaultColors_) bar->SetColor(LEVEL_BAR_PRIMARY_COLOR);
    }
    // Exchanged only after the bar above has compared the old value with -1, which stands for
    // nothing shown yet. From 500 to 650 points the popup gets 150; first data, equal or lower
    // points open none.
    const std::int64_t known = std::exchange(cacheUserPoints_, player.UserPoints());
    if (known == -1 || player.UserPoints() <= known) return;
    IGameClient::Current().OpenPopupCurrencyAdded(CurrencyType::Exp, player.UserPoints() - known);
}

}  // namespace KestrowLib
