#include "client/features/older_table/top_menus.h"

#include "client/servers/net/facade/room_info.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

namespace {

constexpr int MenuSeats = 4, Badges = 3;

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

int BaseSortingLayer() {
    const auto* const scene = CurrentScene::Get();
    return scene ? scene->TopMenuBaseSortingLayer() : 0;
}

}  // namespace

// Its life

void BaseTopMenu::Describe(engine::ClassBuilder<BaseTopMenu>& type) { type.Base<Node>(); }

void BaseTopMenu::OnAwake() {
    Node::OnAwake();
    InitBoxes();
    for (int i = 0; i < Badges; ++i) duelIcons_.emplace_back(GetChildSceneObject(Numbered("VS", i)));
    for (int i = 0; i < 2; ++i) {
        pairLabels_[std::size_t(i)] = GetChildLabel(Numbered("LabelNumPointsPair", i));
        SetActive(pairLabels_[std::size_t(i)], false);
    }
}

void BaseTopMenu::InitBoxes() {
    auto* const table = dynamic_cast<GameScene*>(CurrentScene::Get());
    for (int i = 0; i < MenuSeats; ++i) {
        playerBoxes_.emplace_back(GetChildWidget<WidgetSmallPlayerBox>(Numbered("PlayerBox", i)));
        WidgetPlayerBox* const box = playerBoxes_.back().Get();
        if (!box) continue;
        box->Init(table);
        SetActive(GetChildSceneObject("SpriteTurnFeedback", *box), false);
    }
    if (playerBoxes_.front()) offScreenPosition_ = playerBoxes_.front()->Transform().LocalPosition();
}

void BaseTopMenu::OnStart() {
    Node::OnStart();
    Extensions::MiscExt::IncSortingOrderRecursively(Object(), BaseSortingLayer());
}

WidgetSmallPlayerBox* BaseTopMenu::BoxAt(int pos) const {
    if (pos < 0 || pos >= int(playerBoxes_.size())) return nullptr;
    return static_cast<WidgetSmallPlayerBox*>(playerBoxes_[std::size_t(pos)].Get());
}

void BaseTopMenu::Init(const TopMenuGame& game) {
    game_ = game;
    PlaceBoxes();
}

void BaseTopMenu::ClearGameState() {
    for (const auto& box : playerBoxes_)
        if (box) box->ClearGameState();
    ResetPositions();
}

// Places

void BaseTopMenu::ResetPositions() {
    for (const auto& box : playerBoxes_)
        if (box) box->Transform().SetLocalPosition(offScreenPosition_);
    for (const auto& badge : duelIcons_) {
        if (badge) badge->Transform().SetLocalPosition(offScreenPosition_);
        SetActive(badge, false);
    }
}

void BaseTopMenu::PlaceBoxes() {
    ResetPositions();
    for (const auto& label : pairLabels_) SetActive(label, game_.pairs);
    const std::string name = game_.pairs ? "4PPair" : std::to_string(game_.numPlayersGame) + "P";
    engine::SceneObject* const layout = GetChildSceneObject(LayoutsPath() + name);
    if (!layout) return;
    const auto place = [layout](engine::SceneObject& object, const std::string& where) {
        if (const auto* const target = Children::Find(*layout, where))
            object.Transform().SetLocalPosition(target->Transform().LocalPosition());
    };
    int count = 0;
    for (const auto& box : playerBoxes_) {
        if (!box || !box->IsActive()) continue;
        place(box->Object(), Numbered("PositionP", game_.pairs ? box->TablePosition() : count));
        SetActive(GetChildSceneObject("LabelNumPoints", *box), !game_.pairs);
        ++count;
    }
    const int badges = game_.pairs ? 1 : game_.numPlayersGame - 1;
    for (int i = 0; i < Badges; ++i) {
        const auto& badge = duelIcons_[std::size_t(i)];
        SetActive(badge, i < badges);
        if (badge && i < badges) place(*badge, Numbered("PositionVS", i));
    }
}

// What the table tells

void BaseTopMenu::UpdatePoints(const std::vector<std::int32_t>& finalPoints) {
    if (!game_.pairs) return;
    for (std::size_t pair = 0; pair < 2; ++pair) {
        const std::size_t shown = game_.inverse ? 1 - pair : pair;
        const int partner = game_.communityBoard ? 0 : PointsAt(finalPoints, shown + 2);
        if (pairLabels_[pair]) pairLabels_[pair]->SetText(std::to_string(PointsAt(finalPoints, shown) + partner));
    }
}

void BaseTopMenu::ShowTurnFeedback(int boxIndex) {
    for (int i = 0; i < int(playerBoxes_.size()); ++i)
        if (const auto* const box = BoxAt(i)) SetActive(GetChildSceneObject("SpriteTurnFeedback", *box), i == boxIndex);
}

void BaseTopMenu::UpdatePlayerBoxes(const UserVariables& userVariables, int pos) {
    if (auto* const box = BoxAt(pos))
        box->UpdateUserVariables(userVariables, RoomInfo::Current().Pairs, BaseSortingLayer() - 1);
}

// The older one

void TopMenu::Describe(engine::ClassBuilder<TopMenu>& type) { type.Base<BaseTopMenu>(); }

void TopMenu::InitTopMenuPlayerBoxesPositions(int numPlayers, bool pairs) {
    TopMenuGame game = Game();
    game.numPlayersGame = numPlayers;
    game.pairs = pairs;
    Init(game);
}

void TopMenu::UpdatePotPlayer(int pos, bool hasPot) {
    if (auto* const box = BoxAt(pos)) box->UpdatePot(hasPot);
}

// The newer one

void NewTopMenu::Describe(engine::ClassBuilder<NewTopMenu>& type) { type.Base<BaseTopMenu>(); }

void NewTopMenu::OnAwake() {
    BaseTopMenu::OnAwake();
    ranking_ = GetChildWidget<MiniGameRanking>("MiniGameRanking");
    info_ = GetChildWidget<MiniGameInfo>("MiniGameInfo");
}

void NewTopMenu::Init(const TopMenuGame& game) {
    BaseTopMenu::Init(game);
    UpdateBag(game.bagCoins);
    InitRanking();
}

void NewTopMenu::UpdateBag(std::int64_t coins) {
    if (info_) info_->UpdateLabels(Game().fast, Game().pairs, coins);
}

void NewTopMenu::InitRanking() {
    if (ranking_) ranking_->Init(Boxes(), {Game().descendentRanking, Game().communityBoard, Game().pairs});
}

void NewTopMenu::UpdatePoints(const std::vector<std::int32_t>& finalPoints) {
    if (ranking_) ranking_->UpdateData(finalPoints);
    BaseTopMenu::UpdatePoints(finalPoints);
}

void NewTopMenu::UpdatePlayerBoxes(const UserVariables& userVariables, int pos) {
    BaseTopMenu::UpdatePlayerBoxes(userVariables, pos);
    PlaceBoxes();
    const auto* const box = BoxAt(pos);
    if (ranking_ && box) ranking_->UpdatePlayerBoxesData(*box, pos);
}

void NewTopMenu::ClearGameState() {
    if (ranking_) ranking_->ClearGameState();
    BaseTopMenu::ClearGameState();
}

std::vector<WidgetPlayerBox*> NewTopMenu::GetActiveBoxes() const {
    std::vector<WidgetPlayerBox*> active;
    for (const auto& box : Boxes())
        if (box && box->IsActive()) active.push_back(box.Get());
    return active;
}

}  // namespace KestrowLib
