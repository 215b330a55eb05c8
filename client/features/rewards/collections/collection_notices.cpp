#include "client/features/rewards/collections/collection_notices.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/features/rewards/collections/user_collections.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {

std::optional<NotificationProgressBenefitData> PrizeOf(const Collection& collection) {
    if (collection.Benefits.empty()) return {};
    const BenefitWrapper& benefit = collection.Benefits.front();
    const auto* const graphic =
        benefit.Item && benefit.Item->StoreGraphicApiRest ? &*benefit.Item->StoreGraphicApiRest : nullptr;
    const std::string text = benefit.StringValue();
    return NotificationProgressBenefitData{
        .BenefitDesc = benefit.GiveDesc(),
        .BenefitPath = graphic ? graphic->Path : "",
        .BenefitAmount = benefit.Amount(),
        .BenefitValue = text.empty() ? engine::Value(benefit.IntValue()) : engine::Value(text)};
}

void NotificationsCollectionsProgressManager::Start() {
    // The first comparison also counts the prizes that wait.
    ConnectionEvents::OnLoginComplete.AddListener({*this, [this] { Compare(false); }});
    IOC::ActiveContainer::Resolve<Events::ICommandService>()
        ->Register<&NotificationsCollectionsProgressManager::OnGranted>(this);
}

engine::Task<> NotificationsCollectionsProgressManager::Compare(bool hasNews) {
    due_ = hasNews || due_.value_or(false);
    if (std::exchange(isComparing_, true)) co_return;
    while (due_) {
        const bool isNews = *std::exchange(due_, std::nullopt);
        try {
            co_await CompareAll(isNews);
        } catch (const std::exception&) {
            // The next thing that comes tells of this one, too.
        }
    }
    isComparing_ = false;
}

engine::Task<> NotificationsCollectionsProgressManager::CompareAll(bool hasNews) {
    CollectionsManager& collections = CollectionsManager::Current();
    const std::vector<Collection> all = co_await collections.RequestAllCollections();
    struct Asked {
        std::string uid;
        bool isNew;
        int before;
        engine::Task<Collection> answer;
    };
    std::vector<Asked> asked;  // all at once: many players have a slow line
    for (const Collection& each : all) {
        const UserCollection* const known = UserCollectionsSettings::GetUserCollection(each.Uid);
        const bool isNew = !known || known->LastCheckedDate == 0;
        if (!isNew && !hasNews) continue;
        const int before = isNew ? 0 : known->NumCollectiblesCollectedChecked;
        asked.push_back({each.Uid, isNew, before, collections.RequestCollection(each.Uid)});
    }
    for (const auto& [uid, isNew, before, answer] : asked) {
        try {
            const Collection collection = co_await answer;
            const int now = collection.CountCollected();
            if (!isNew && now <= before) continue;
            if (!isNew) AddNotification(collection, before);
            UserCollectionsSettings::UpdateUserCollection(uid, collection.HasPrizeAvailable(), now);
        } catch (const std::exception&) {
            // The next comparison that looks at it tells of it.
        }
    }
    UserCollectionsSettings::CollectionsSettingsUpdated();
}

void NotificationsCollectionsProgressManager::AddNotification(const Collection& collection, int before) {
    auto* const notices = NotificationProgressManager::Instance();
    if (!notices) return;
    const std::string& path = collection.GraphicResources.Path;
    notices->AddNotification({.Template = engine::Application::Current().Assets().Load<const engine::SceneObject>(
                                  "templates/rewards/collection_notice"),
                              .Uid = collection.Uid,
                              .Title = collection.Translated.ShortDescription,
                              .LogoPath = path.empty() ? path : path + "/tab",
                              .TotalElements = collection.CollectiblesAmount,
                              .ProgressBefore = before,
                              .ProgressAfter = collection.CountCollected(),
                              .Benefit = PrizeOf(collection)});
}

void CollectionNotificationProgressWidget::Describe(engine::ClassBuilder<CollectionNotificationProgressWidget>& type) {
    type.Base<NotificationProgressWidget>();
}

void CollectionNotificationProgressWidget::OnStart() {
    NotificationProgressWidget::OnStart();
    OnTouched += Callback::Of<&CollectionNotificationProgressWidget::OnNotificationTouched>(this);
}

void CollectionNotificationProgressWidget::OnNotificationTouched(Button&) {
    if (auto* const scene = CurrentScene::Get()) scene->ShowCollection(Data().Uid);
}

}  // namespace KestrowLib
