#pragma once

#include "client/base/core/game_names.h"
#include "client/base/core/react/event.h"
#include "client/features/progress/achievements/achievement.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// The badge of an achievement, under a lock until the player has it. A tap tells what it is for.
class WidgetAchievement : public Actor {
public:
    static void Describe(ClassBuilder<WidgetAchievement>& type);
    void Show(KestrowLib::AchievementExt achievement);

protected:
    void OnAwake() override;

private:
    KestrowLib::AchievementExt achievement_;
    Ref<Kestrow::SDK::UI::RemoteImage> picture_;
    Ref<engine::TextRenderer> title_;  ///< there may be none
    Ref<SceneObject> lock_;
    Ref<SceneObject> spinner_;  ///< until the picture has come
};

/// A row of badges for a player's card: the farthest that this player has come in each sort of achievement. Without any
/// it isn't there.
class WidgetAchievementsBar : public Actor {
public:
    static constexpr std::size_t Places = 4;

    static void Describe(ClassBuilder<WidgetAchievementsBar>& type);
    /// Asks the game server for them.
    engine::Task<> ShowPlayer(std::int64_t account);
    void SetAchievements(const std::vector<KestrowLib::AchievementExt>& achievements);
    /// The list is there now, or not any more.
    Kestrow::SDK::React::Event<> OnChanged;

private:
    std::shared_ptr<const SceneObject> badge_;
};

/// Achievements that belong together, in rows.
class WidgetAchievementSubcategory : public Actor {
public:
    static void Describe(ClassBuilder<WidgetAchievementSubcategory>& type);
    void Show(const KestrowLib::AchievementSubcategoryData& data);

private:
    std::shared_ptr<const SceneObject> badge_;
};

/// A category: its name, and a block for each subcategory.
class WidgetAchievementListElement : public Actor {
public:
    static void Describe(ClassBuilder<WidgetAchievementListElement>& type);
    void Show(const KestrowLib::AchievementCategoryData& data);

private:
    Ref<engine::TextRenderer> name_;
    std::shared_ptr<const SceneObject> block_;
};

/// The wall of achievements, and how far it is to the next prize for the player's points.
class WidgetAchievementList : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<WidgetAchievementList>& type);
    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    engine::Task<> Load();
    engine::Task<> ShowNextPrize();

    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> container_;
    std::shared_ptr<const SceneObject> category_;
    Ref<engine::TextRenderer> nextPrize_;
    Ref<Kestrow::SDK::UI::Button> close_;
    Ref<SceneObject> waiting_, failed_;
    Ref<Kestrow::SDK::UI::Button> retry_;
    bool isLoading_ = false;
    KestrowLib::AskAgain again_{{*this, [this] { Load(); }}}, prizeAgain_{{*this, [this] { ShowNextPrize(); }}};
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
