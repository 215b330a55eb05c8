#include "client/features/progress/achievements/trophy_info_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

void TrophyInfoWidget::Describe(ClassBuilder<TrophyInfoWidget>& type) {
    type.Base<Actor>().Field("amount", &TrophyInfoWidget::amount_);
}

void TrophyInfoWidget::OnAwake() {
    Actor::OnAwake();
    Object().SetActive(KestrowLib::Settings::DefaultGameServerSettings::Current().NewRankingActive);
    const std::int64_t trophies = KestrowLib::GameClient::Get()->Player().UserVariables.Trophies;
    amount_->SetText(KestrowLib::Extensions::MiscExt::ToStringLocale(trophies));
    Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener({*this, [] { KestrowLib::Doors::Current().Open("ranking"); }});
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
