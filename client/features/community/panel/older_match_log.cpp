#include "client/features/community/panel/older_match_log.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {

void WidgetMatchLogBar::Describe(engine::ClassBuilder<WidgetMatchLogBar>& type) {
    type.Base<OlderBar>()
        .Field("winColor", &WidgetMatchLogBar::winColor_)
        .Field("lossColor", &WidgetMatchLogBar::lossColor_)
        .Field("selectedColors", &WidgetMatchLogBar::selectedColors_)
        .Field("winColors", &WidgetMatchLogBar::winColors_)
        .Field("lossColors", &WidgetMatchLogBar::lossColors_);
}

bool WidgetMatchLogBar::IsLocalPlayerWinner() const {
    const auto* const own = match_.LocalPlayer();
    return own && own->HasWon();
}

void WidgetMatchLogBar::Init(const Model::Match::Game& match) {
    match_ = match;
    const bool hasWon = IsLocalPlayerWinner();
    if (auto* const title = GetChildLabel("LabelTitle")) {
        title->SetText(ILocales::Current().Get(hasWon ? "Friends.Match.Winner" : "Friends.Match.Looser"));
        title->SetColor(hasWon ? winColor_ : lossColor_);
    }
    SetChildText("LabelPriceAmount", Extensions::MiscExt::ToStringLocale(match.Coins));
    if (auto* const versus = GetChildSceneObject("SpriteVersus")) versus->SetActive(match.Pairs);
    if (auto* const price = GetChildSceneObject("GridPrice")) price->SetActive(hasWon);
    ShowSprite(GetChildSprite("SpriteGameIcon"), std::to_string(match.VideoGame));
    Unselect();
}

void WidgetMatchLogBar::Tint(const std::vector<engine::Color>& colors) {
    if (colors.size() < 2) return;
    if (auto* const title = GetChildSprite("TitleBar")) title->SetColor(colors[0]);
    if (auto* const bar = Get<engine::SpriteRenderer>()) bar->SetColor(colors[1]);
}

void ContentMatchLog::Describe(engine::ClassBuilder<ContentMatchLog>& type) {
    type.Base<OlderBarList>().Field("templateMatchLogBarWidget", &ContentMatchLog::templateMatchLogBarWidget_);
}

void ContentMatchLog::OnAwake() {
    OlderBarList::OnAwake();
    FindRegion("ScrollMatchLog");
}

void ContentMatchLog::UpdateMatches(const std::vector<Model::Match::Game>& matches) {
    for (const Model::Match::Game& match : matches)
        if (auto* const bar = AddBar(templateMatchLogBarWidget_.get(), "WidgetMatchLogBar"))
            dynamic_cast<WidgetMatchLogBar&>(*bar).Init(match);
}

}  // namespace KestrowLib::UI::Friends
