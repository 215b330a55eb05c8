#include "client/features/community/panel/older_match_log.h"

#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {

void WidgetMatchLogBar::Describe(engine::ClassBuilder<WidgetMatchLogBar>& type) {
    type.Base<Button>()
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
        title->SetText(hasWon ? "Winner" : "Looser");
        title->SetColor(hasWon ? winColor_ : lossColor_);
    }
    SetChildText("LabelPriceAmount", std::to_string(match.Coins));
    if (auto* const versus = GetChildSceneObject("SpriteVersus")) versus->SetActive(match.Pairs);
    if (auto* const price = GetChildSceneObject("GridPrice")) price->SetActive(hasWon);
    if (auto* const game = GetChildSprite("SpriteGameIcon"))
        game->SetSprite(
            engine::Application::Current().Assets().Load<const engine::Sprite>(std::to_string(match.VideoGame)));
    Unselect();
}

void WidgetMatchLogBar::Tint(const std::vector<engine::Color>& colors) {
    if (colors.size() < 2) return;
    if (auto* const title = GetChildSprite("TitleBar")) title->SetColor(colors[0]);
    if (auto* const bar = Get<engine::SpriteRenderer>()) bar->SetColor(colors[1]);
}

void ContentMatchLog::Describe(engine::ClassBuilder<ContentMatchLog>& type) {
    type.Base<TabContent>().Field("templateMatchLogBarWidget", &ContentMatchLog::templateMatchLogBarWidget_);
}

void ContentMatchLog::OnAwake() {
    TabContent::OnAwake();
    scrollRegion_ = GetChildWidget<ScrollRegion>("ScrollMatchLog");
    const auto unselect = [this](ScrollRegion&, engine::Vec2) { BarUnselected(); };
    if (scrollRegion_) scrollRegion_->OnDrag += ScrollRegion::Callbacks::Callback(*this, unselect);
}

void ContentMatchLog::UpdateMatches(const std::vector<Model::Match::Game>& matches) {
    if (!scrollRegion_ || !templateMatchLogBarWidget_) return;
    for (const Model::Match::Game& match : matches) InstantiateMatchBar().Init(match);
}

/// Each says by its child "NextPosition" where the next one begins.
WidgetMatchLogBar& ContentMatchLog::InstantiateMatchBar() {
    engine::SceneObject& content = *GetChildSceneObject("Content", *scrollRegion_);
    engine::SceneObject* place = &content;
    if (!matchBars_.empty()) {
        auto* const next = matchBars_.back()->GetChildSceneObject("NextPosition");
        if (next) place = next;
    }
    engine::SceneObject& object = InstantiateObject(*templateMatchLogBarWidget_, place);
    object.SetParent(&content);
    object.Transform().SetLocalScale({1, 1, 1});
    object.SetName("WidgetMatchLogBar0" + std::to_string(matchBars_.size()));
    auto& bar = *object.Get<WidgetMatchLogBar>();
    bar.OnTouched += Button::Callback(
        *this, [this, &bar](Button&) { selectedBar_.Get() == &bar ? BarUnselected() : BarSelected(bar); });
    matchBars_.emplace_back(&bar);
    return bar;
}

void ContentMatchLog::BarSelected(WidgetMatchLogBar& bar) {
    BarUnselected();
    selectedBar_ = &bar;
    bar.Select();
}

void ContentMatchLog::BarUnselected() {
    if (selectedBar_) selectedBar_->Unselect();
    selectedBar_ = nullptr;
}

/// It begins at its top when it is seen again.
void ContentMatchLog::OnTabChangedCompleted(bool active) {
    TabContent::OnTabChangedCompleted(active);
    BarUnselected();
    if (!active && scrollRegion_) scrollRegion_->SetScrollPosition(1, UITypes::Axis2D::Y);
}

}  // namespace KestrowLib::UI::Friends
