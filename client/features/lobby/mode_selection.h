#pragma once

#include "client/features/lobby/item_selection_scroll.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/features/lobby/modes_and_rooms.h"
#include "client/screens/content/pictures/sprite_binding.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/ask_again.h"

namespace TandrelRudivirod::Presentation {

using GameModeViewItemData = Application::ServerRequests::RESTApi::Modes::Mode;

/// One size of table. The whole panel is its button.
class GameModeViewItem : public Kestrow::SDK::UI::ScrollViewItem<GameModeViewItem>, public IFocusPanel {
public:
    static void Describe(ClassBuilder<GameModeViewItem>& type);

    void SetGameMode(const std::string& mode) { gameMode_ = mode; }
    void Select();
    void OnFocus() override { Show(true, act_); }
    void OnUnfocus() override { Show(false, act_); }
    void OnBeside() override { Show(true, beside_); }

protected:
    void OnAwake() override;

private:
    void Show(bool canBeTouched, const std::shared_ptr<const engine::Sprite>& look);

    ServiceBridge<ISignalBus> signalBus_;
    std::string gameMode_;
    Ref<engine::SpriteRenderer> choose_;                  ///< what looks like the button
    std::shared_ptr<const engine::Sprite> act_, beside_;  ///< only one of those in view shines
};

/// The sizes of tables that the backend offers. When they don't come the player reads so and can ask again; the list
/// asks by itself when its tab opens, and now and then.
class GameModeSelectionScroll : public ItemSelectionScroll {
public:
    static void Describe(ClassBuilder<GameModeSelectionScroll>& type);

    const std::vector<GameModeViewItemData>& Data() const { return data_; }
    /// The name of the one in the middle; empty without any.
    std::string CurrentMode() const;
    int Count(const BaseScrollView&) const override { return twoPlayers_ ? int(data_.size()) : 0; }
    IScrollViewItem& GetViewItem(BaseScrollView& row, int dataIndex, int viewIndex) override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    engine::Task<> LoadData(int load) override;
    void ClearData() override;

private:
    void OnSelectedMode(const SelectModeSignal& signal);
    void LoadIfEmpty();
    void Retry();
    void ParseModes(const engine::ValueList& modes);
    void ShowModes();
    const SceneObject& TemplateFor(const std::string& mode) const;
    void ShowModesError(const std::string& reason);

    ServiceBridge<ISignalBus> signalBus_;
    std::shared_ptr<const SceneObject> twoPlayers_, fourPlayers_, pairs_;  ///< panels; the first one for all others
    Ref<SceneObject> problem_;                                             ///< seen when there are no modes
    Ref<Kestrow::SDK::UI::Button> retryButton_;
    std::vector<GameModeViewItemData> data_;
    KestrowLib::AskAgain again_{engine::Delegate<void()>::Of<&GameModeSelectionScroll::LoadIfEmpty>(this)};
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
