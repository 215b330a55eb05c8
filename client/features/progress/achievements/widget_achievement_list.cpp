#include "client/features/progress/achievements/widget_achievement_list.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/progress/achievements/level_up_stats_manager.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

using Kestrow::SDK::UI::Layouts::LayoutGroup;

/// One copy of the template below the object for each of them.
template <class Widget, class Items>
void ShowEach(const Items& items, const std::shared_ptr<const SceneObject>& original, SceneObject& parent) {
    for (const auto& item : items)
        KestrowLib::IOC::ActiveContainer::Instantiate(original, &parent, engine::Vec3(), true, false)
            .template Get<Widget>()
            ->Show(item);
    parent.Get<LayoutGroup>()->Rebuild();
}

}  // namespace

void WidgetAchievement::Describe(ClassBuilder<WidgetAchievement>& type) {
    type.Base<Actor>()
        .Field("picture", &WidgetAchievement::picture_)
        .Field("title", &WidgetAchievement::title_)
        .Field("lock", &WidgetAchievement::lock_)
        .Field("spinner", &WidgetAchievement::spinner_);
}

void WidgetAchievement::OnAwake() {
    Actor::OnAwake();
    const auto touched = [this] {
        KestrowLib::KWLog::L(KestrowLib::CommonLogCategories::Achievements)("Achievement touched!");
        KestrowLib::ToastManager::Explain(achievement_.Title, achievement_.Description);
    };
    Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener({*this, touched});
}

void WidgetAchievement::Show(KestrowLib::AchievementExt achievement) {
    achievement_ = std::move(achievement);
    if (title_) title_->SetText(achievement_.Title);
    lock_->SetActive(!achievement_.Achieved);
    spinner_->SetActive(achievement_.Achieved);
    picture_->SetSprite(achievement_.ImageUrl, {*this, [this](bool success) {
                                                    if (success) spinner_->SetActive(false);
                                                }});
}

void WidgetAchievementsBar::Describe(ClassBuilder<WidgetAchievementsBar>& type) {
    type.Base<Actor>().Field("badge", &WidgetAchievementsBar::badge_);
}

engine::Task<> WidgetAchievementsBar::ShowPlayer(std::int64_t account) {
    Object().SetActive(false);
    const auto all = co_await KestrowLib::AskForAchievements(account);
    std::vector<KestrowLib::AchievementExt> farthest;
    for (const auto& category : KestrowLib::GroupAchievements(all.value_or(std::vector<KestrowLib::AchievementExt>())))
        for (const auto& block : category.Subcategories) {
            const auto last = std::ranges::find_if(block.Achievements.rbegin(), block.Achievements.rend(),
                                                   &KestrowLib::AchievementExt::Achieved);
            if (last != block.Achievements.rend()) farthest.push_back(*last);
        }
    SetAchievements(farthest);
}

void WidgetAchievementsBar::SetAchievements(const std::vector<KestrowLib::AchievementExt>& achievements) {
    while (!Object().Children().empty()) Object().Children().back()->DestroyNow();
    Object().SetActive(!achievements.empty());
    const auto count = std::ptrdiff_t(std::min(achievements.size(), Places));
    ShowEach<WidgetAchievement>(std::vector(achievements.begin(), achievements.begin() + count), badge_, Object());
    OnChanged.Invoke();
}

void WidgetAchievementSubcategory::Describe(ClassBuilder<WidgetAchievementSubcategory>& type) {
    type.Base<Actor>().Field("badge", &WidgetAchievementSubcategory::badge_);
}

void WidgetAchievementSubcategory::Show(const KestrowLib::AchievementSubcategoryData& data) {
    ShowEach<WidgetAchievement>(data.Achievements, badge_, Object());
}

void WidgetAchievementListElement::Describe(ClassBuilder<WidgetAchievementListElement>& type) {
    type.Base<Actor>()
        .Field("categoryName", &WidgetAchievementListElement::name_)
        .Field("block", &WidgetAchievementListElement::block_);
}

void WidgetAchievementListElement::Show(const KestrowLib::AchievementCategoryData& data) {
    name_->SetText(data.CategoryName);
    ShowEach<WidgetAchievementSubcategory>(data.Subcategories, block_, Object());
}

void WidgetAchievementList::Describe(ClassBuilder<WidgetAchievementList>& type) {
    type.Base<BaseUIView>()
        .Field("container", &WidgetAchievementList::container_)
        .Field("category", &WidgetAchievementList::category_)
        .Field("nextPrize", &WidgetAchievementList::nextPrize_)
        .Field("closeButton", &WidgetAchievementList::close_)
        .Field("waiting", &WidgetAchievementList::waiting_)
        .Field("failed", &WidgetAchievementList::failed_)
        .Field("retryButton", &WidgetAchievementList::retry_);
}

engine::Task<> WidgetAchievementList::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    close_->OnClick.AddListener({*this, [this] { Quit(); }});
    retry_->OnClick.AddListener({*this, [this] { Load(); }});
    Load();
    ShowNextPrize();
    return BaseUIView::Initialize(parameters);
}

engine::Task<> WidgetAchievementList::Load() {
    if (std::exchange(isLoading_, true)) co_return;
    failed_->SetActive(false);
    waiting_->SetActive(true);
    const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    const auto all = co_await KestrowLib::AskForAchievements(player);
    isLoading_ = false;
    all ? again_.Settle() : again_.Later();
    waiting_->SetActive(false);
    failed_->SetActive(!all);
    if (all)
        ShowEach<WidgetAchievementListElement>(KestrowLib::GroupAchievements(*all), category_, container_->Object());
}

engine::Task<> WidgetAchievementList::ShowNextPrize() {
    constexpr auto Ladder = KestrowLib::LevelUpType::EXTRA_PRIZE;
    auto& stats = KestrowLib::LevelUpStatsManager::Current();
    prizeAgain_.Later();
    try {
        co_await stats.UpdateLevelUpStats(Ladder);
        const auto own = stats.GetLevelUpStatsUser(Ladder);
        if (!own) co_return;
        const std::int32_t needed = co_await stats.GetNextLevelUpPointsNeeded(Ladder, own->Id);
        prizeAgain_.Settle();
        if (needed <= own->CurrentPoints) co_return;
        nextPrize_->SetText(
            KestrowLib::ILocales::Current().Get("WidgetAchievementList.NextPrize", {needed - own->CurrentPoints}));
    } catch (const std::exception& error) {
        // The wall is there without it.
        Kestrow::SDK::Diagnostics::CoreLogger::Http().Error()("Error receiving levelUp stats: {0}", error.what());
    }
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
