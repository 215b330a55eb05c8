#include "client/features/rooms/popup_game_duel.h"

#include "client/features/rooms/seat_names.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

// A player

void GameDuelPlayerWidget::Describe(engine::ClassBuilder<GameDuelPlayerWidget>& type) { type.Base<Node>(); }

void GameDuelPlayerWidget::Init(std::int64_t kestrowId, const std::string& nickname, std::int64_t level) {
    SetChildText("LabelNickname", nickname);
    SetChildText("LabelLevel", std::to_string(level));
    auto* const avatar = Get<Avatar>();
    const auto* const picture = Get<engine::SpriteRenderer>();
    if (!avatar || !picture) return;
    constexpr float Scale = 1.7f;
    const engine::Rect area = picture->LocalBounds();
    avatar->InitImage(kestrowId, {.scale = Scale,
                                  .scaleDefault = Scale,
                                  .position = {0.01f * area.width, 0.092f * area.height},
                                  .sortingLayerName = "Game popups",
                                  .sortingOrder = picture->SortingOrder() - 1});
}

// All of them

void PopupGameDuel::Describe(engine::ClassBuilder<PopupGameDuel>& type) { type.Base<Popup>(); }

void PopupGameDuel::OnAwake() {
    Popup::OnAwake();
    reverseCloseAnimation_ = NodeActionParallel::Create({});
    ApplyDim = false;
    Closable = false;
}

/// A table that is left meanwhile, or whose introduction was taken away, must not wait for it.
void PopupGameDuel::OnDie() {
    if (!isSceneTold_) TellScene();
    Popup::OnDie();
}

NodeActionPtr PopupGameDuel::GetOutroTween() { return NodeActionDelay::Create(0.01f); }

void PopupGameDuel::ShowData(const engine::Table&) {
    if (const auto* table = dynamic_cast<const GameScene*>(CurrentScene::Get())) Init(table->PlayerBoxes());
}

void PopupGameDuel::Init(const std::vector<engine::Ref<Node>>& playerBoxes) {
    int next = 1;
    for (const auto& box : playerBoxes) {
        const auto* const seat = dynamic_cast<const IPlayerBox*>(box.Get());
        if (!seat || !box->IsActive()) continue;
        auto* const widget = GetChildWidget<GameDuelPlayerWidget>("WidgetPlayer" + std::to_string(next));
        if (!widget) continue;
        const UserVariables& player = seat->UserVars();
        widget->Init(player.KestrowId(), NameAtTable(player), player.Level());
        ++next;
    }
}

void PopupGameDuel::RunBgAnimation(std::string_view name) {
    engine::SceneObject* const background = GetChildSceneObject(name);
    if (!background) return;
    const engine::Vec2 outside = background->Transform().LocalPosition().Xy();
    const auto come = NodeActionMoveTo::Create(ANIM_TIME, {}, false, Interpolator::BounceOutInst);
    RunAction(NodeActionSequence::Create({NodeActionDelay::Create(DELAY_INIT), come}), *background);

    const auto go = NodeActionMoveTo::Create(HIDE_ANIM_TIME, outside, false, Interpolator::Exp5In);
    const auto fade = NodeActionFadeOut::Create(HIDE_ANIM_TIME, Interpolator::Exp5In);
    go->GameObject = fade->GameObject = background;
    reverseCloseAnimation_->Add({go, fade});
}

void PopupGameDuel::RunVsAnimation(std::string_view name, float startScale, float endScale, bool closes) {
    engine::SceneObject* const sign = GetChildSceneObject(name);
    if (!sign) return;
    sign->Transform().SetLocalScale({});
    const auto appear = [sign = engine::Ref(sign), startScale, closes] {
        auto* const audio = AudioManager::Instance();
        if (closes && audio) audio->PlaySound("game-duel", true);
        if (sign) sign->Transform().SetLocalScale({startScale, startScale, 1});
    };
    NodeActions steps{NodeActionDelay::Create(1.3f), NodeActionInvoke::Create({*this, appear}),
                      NodeActionScaleTo::Create(1.2f, endScale)->SetInterpolator(Interpolator::BounceOutInst)};
    if (closes) {
        steps.push_back(NodeActionDelay::Create(1.5f));
        steps.push_back(reverseCloseAnimation_);
        steps.push_back(NodeActionInvoke::Create({*this, [this] { Close(); }}));
    }
    steps.push_back(NodeActionInvoke::Create({*this, [this] { TellScene(); }}));
    RunAction(NodeActionSequence::Create(std::move(steps)), *sign);
}

void PopupGameDuel::TellScene() {
    isSceneTold_ = true;
    if (auto* const table = dynamic_cast<GameScene*>(CurrentScene::Get())) table->OnDuelPopupFinished();
}

// One for each number of players

void PopupGameDuelVs2::Describe(engine::ClassBuilder<PopupGameDuelVs2>& type) { type.Base<PopupGameDuel>(); }

void PopupGameDuelVs2::OnStart() {
    PopupGameDuel::OnStart();
    for (const char* background : {"BgLeft", "BgRight"}) RunBgAnimation(background);
    RunVsAnimation("SpriteVs", 2.5f, 1, true);
}

void PopupGameDuelVs3::Describe(engine::ClassBuilder<PopupGameDuelVs3>& type) { type.Base<PopupGameDuel>(); }

void PopupGameDuelVs3::OnStart() {
    PopupGameDuel::OnStart();
    for (const char* background : {"BgLeft", "BgCenter", "BgRight"}) RunBgAnimation(background);
    RunVsAnimation("SpriteVsLeft", 1.8f, 0.7f, false);
    RunVsAnimation("SpriteVsRight", 1.8f, 0.7f, true);
}

void PopupGameDuelVs4::Describe(engine::ClassBuilder<PopupGameDuelVs4>& type) { type.Base<PopupGameDuel>(); }

void PopupGameDuelVs4::OnStart() {
    PopupGameDuel::OnStart();
    for (const char* background : {"BgUpLeft", "BgUpRight", "BgDownLeft", "BgDownRight"}) RunBgAnimation(background);
    RunVsAnimation("SpriteVs", 2.5f, 1, true);
}

void PopupGameDuelVsPairs::Describe(engine::ClassBuilder<PopupGameDuelVsPairs>& type) { type.Base<PopupGameDuelVs2>(); }

}  // namespace KestrowLib
