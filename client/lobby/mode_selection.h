#pragma once

#include "client/content/pictures/sprite_binding.h"
#include "client/lobby/item_selection_scroll.h"
#include "client/lobby/lobby_signals.h"
#include "client/lobby/modes_and_rooms.h"

namespace TandrelRudivirod::Presentation {

using GameModeViewItemData = Application::ServerRequests::RESTApi::Modes::Mode;

/// One size of table. The whole panel is its button.
class GameModeViewItem : public Actor, public engine::ISnapPanel {
public:
    static void Describe(ClassBuilder<GameModeViewItem>& type);

    void SetGameMode(const std::string& mode) { gameMode_ = mode; }
    void Select();
    void SnapChanged(bool isInMiddle) override;

protected:
    void OnAwake() override;

private:
    ServiceBridge<ISignalBus> signalBus_;
    std::string gameMode_;
};

/// The sizes of tables that the backend offers. When they don't come the player reads so and can ask again; the list
/// asks by itself when its tab opens and when the line is back.
class GameModeSelectionScroll : public ItemSelectionScroll {
public:
    static void Describe(ClassBuilder<GameModeSelectionScroll>& type);

    const std::vector<GameModeViewItemData>& Data() const { return data_; }
    /// The name of the one in the middle; empty without any.
    std::string CurrentMode() const;
    /// In place of all that changes the icon: `panel` is in the middle now.
    void OnPanelChanged(engine::Delegate<void(int)> listener);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    engine::Task<> LoadData(int load) override;
    void ClearData() override;

private:
    void LoadIfEmpty();
    void ParseModes(const engine::ValueList& modes);
    const std::shared_ptr<const SceneObject>& TemplateFor(const std::string& mode) const;
    void ShowModesError(const std::string& reason);

    std::shared_ptr<const SceneObject> twoPlayers_, fourPlayers_, pairs_;
    Ref<SceneObject> problem_;  ///< seen when there are no modes
    Ref<Kestrow::SDK::UI::Button> retryButton_;
    std::vector<GameModeViewItemData> data_;
};

/// Shows which mode is in the middle of the list: turns about its upright axis to the next picture.
class GameModeIcon : public Actor {
public:
    static void Describe(ClassBuilder<GameModeIcon>& type);

    void SwapIcon(int panel);

protected:
    void OnStart() override;

private:
    Ref<Kestrow::SDK::Sprites::SpriteBinding> icon_;
    Ref<GameModeSelectionScroll> modes_;
    float rotationDuration_ = 0.3f;
};

}  // namespace TandrelRudivirod::Presentation
