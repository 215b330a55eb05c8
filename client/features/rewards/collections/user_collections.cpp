/*
 * Remembers for each collection whether a prize waits and how many things the player had when they
 * last looked. UpdateUserCollection changes the record in memory and notes in isUpdated_ that
 * there is something to save. CollectionsSettingsUpdated then tells the listeners and saves, so it
 * belongs after the last update of a batch.
 */
#include "client/features/rewards/collections/user_collections.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/user_settings_manager.h"

namespace KestrowLib {

void UserCollection::Describe(ClassBuilder<UserCollection>& type) {
    type.Field("uid", &UserCollection::Uid)
        .Field("numCollectiblesCollectedChecked", &UserCollection::NumCollectiblesCollectedChecked)
        .Field("lastCheckedDate", &UserCollection::LastCheckedDate)
        .Field("hasRewardPending", &UserCollection::HasRewardPending);
}

void UserCollectionsSettings::Describe(ClassBuilder<UserCollectionsSettings>& type) {
    type.With(NameAttribute("collections"))
        .With(KestrowLib::SettingAttribute(true, "collections"))
        .Field("userCollections", &UserCollectionsSettings::userCollections_);
}

const UserCollection* UserCollectionsSettings::GetUserCollection(const std::string& uid) {
    const auto& all = Current().userCollections_;
    const auto known = std::ranges::find(all, uid, &UserCollection::Uid);
    return known == all.end() ? nullptr : &*known;
}

void UserCollectionsSettings::UpdateUserCollection(const std::string& uid, bool rewardPending,
                                                   std::int32_t numCollected) {
    UserCollectionsSettings* const settings = Instance();
    // Without settings the update is dropped.
    if (!settings) return;
    auto& all = settings->userCollections_;
    auto known = std::ranges::find(all, uid, &UserCollection::Uid);
    const bool isNew = known == all.end();
    if (isNew) known = all.insert(all.end(), UserCollection());
    // The default of -1 means that only the prize flag is news. 0 is a real count: the player
    // looked and had nothing.
    const bool isSeen = numCollected >= 0;
    // Compared before the flag is overwritten. The same flag without a count changes nothing, and
    // |= keeps what earlier updates of the batch have noted.
    settings->isUpdated_ |= isNew || isSeen || known->HasRewardPending != rewardPending;
    known->Uid = uid;
    known->HasRewardPending = rewardPending;
    if (!isSeen) return;
    known->NumCollectiblesCollectedChecked = numCollected;
    known->LastCheckedDate = TimeUtils::CurrentAdjustedServerTimeMillis();
}

void UserCollectionsSettings::CollectionsSettingsUpdated() {
    UserCollectionsSettings* const settings = Instance();
    // The mark is cleared as it is read, so a second call without a change in between neither
    // notifies nor saves.
    if (!settings || !std::exchange(settings->isUpdated_, false)) return;
    settings->NotifyPropertyChanged("userCollections");
    IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SyncSettings(SyncSettingsState::SaveOnly);
}

}  // namespace KestrowLib
