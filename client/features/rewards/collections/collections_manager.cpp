/*
 * Asks the backend for collections and turns its answers into Collection values. An answer about
 * one collection goes through TakeStatus, which joins the collection with what the player owns.
 * The answer about all of them is put together in RequestAllCollections, which also sets the badge
 * on the door. Both note in UserCollectionsSettings whether a prize waits, and save once per
 * answer. Collecting posts the waiting prizes one after another and then has everything counted
 * again, so that the badge follows.
 */
#include "client/features/rewards/collections/collections_manager.h"

#include <algorithm>

#include "client/features/lobby/doors.h"
#include "client/features/rewards/collections/user_collections.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/logged_call.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

/// What comes from outside is escaped piece by piece.
std::string PathOf(const char* call, std::initializer_list<std::string_view> more) {
    // The two halves are filled in separately, so {0} in `call` is the first piece of `more` and
    // not the name of the game. "status/{0}" with a uid becomes
    // /collections/game/environment/status/uid.
    return RESTClient::MakePath("/collections/{0}/{1}/",
                                {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()}) +
           RESTClient::MakePath(call, more);
}

/// With what the player has of it. The device remembers whether a prize waits.
Collection TakeStatus(const ServerObject& status) {
    Collection collection = Collection::CreateOrEmpty(status.GetObject("collection"));
    // The summary lies beside the collection in the answer, not inside it. It has to be read after
    // the collection is made, because Collection::UpdateObject clears UserSummary.
    status.Read("collectionUserSummary", collection.UserSummary);
    const engine::Table owned = status.GetHash("userCollectibles");
    // Being a key in the table is enough to count as owned; the value isn't looked at.
    for (Collectible& collectible : collection.Collectibles) collectible.IsCollected = owned.Contains(collectible.Uid);
    UserCollectionsSettings::UpdateUserCollection(collection.Uid, collection.HasPrizeAvailable());
    UserCollectionsSettings::CollectionsSettingsUpdated();
    return collection;
}

}  // namespace

void CollectibleType::UpdateObject(const ServerObject& source) {
    static constexpr const char* names[] = {"", "COMMON", "UNCOMMON", "RARE"};
    Uid = source.GetString("uid");
    // The position in `names` is the value of the category, so both must keep the same order:
    // "UNCOMMON" is at 2, and Uncommon is 2. A uid that isn't in the list becomes None.
    const auto* const name = std::ranges::find(names, Uid);
    Category = CollectibleCategory(name == std::end(names) ? 0 : name - std::begin(names));
}

void Collectible::UpdateObject(const ServerObject& source) {
    Uid = source.GetString("uid");
    source.Read("type", Type);
    source.Read("graphicResources", GraphicResources);
    source.Read("translated", Translated);
}

void UserCollectionSummary::UpdateObject(const ServerObject& source) {
    Type = source.GetString("type.uid");
    PendingToBeCollected = source.GetBool("pendingToBeCollected", false);
}

void Collection::UpdateObject(const ServerObject& source) {
    Uid = source.GetString("uid");
    source.Read("graphicResources", GraphicResources);
    source.Read("translated", Translated);
    source.Read("collectibles", Collectibles);
    // Without an amount the number of collectibles stands in, so they have to be read before this.
    CollectiblesAmount = source.GetInt("collectiblesAmount", std::int32_t(Collectibles.size()));
    UserSummary.clear();
    Benefits.clear();
    const ServerArray prizes = source.GetCollection("collectionPrizes");
    for (std::size_t i = 0; i < prizes.Size(); ++i) {
        // The benefits of all prizes end up in one list, in the order of the prizes. Two prizes
        // with one and two benefits give three entries, and where one prize ends can't be told any
        // more.
        const auto benefits = BenefitWrapper::CreateFromArray(prizes.GetObject(i).GetCollection("benefits"));
        Benefits.insert(Benefits.end(), benefits.begin(), benefits.end());
    }
}

bool Collection::HasPrizeAvailable() const {
    return std::ranges::any_of(UserSummary, &UserCollectionSummary::PendingToBeCollected);
}

// Only TakeStatus sets IsCollected. For a collection from RequestAllCollections this gives 0,
// whatever the player has.
int Collection::CountCollected() const { return int(std::ranges::count_if(Collectibles, &Collectible::IsCollected)); }

CollectionsManager& CollectionsManager::Current() { return engine::Application::Current().Get<CollectionsManager>(); }

// The list itself is dropped here; the flags and the badge that the request sets on its way are
// what counts.
engine::Task<> CollectionsManager::CountPrizes() {
    try {
        co_await RequestAllCollections();
    } catch (const std::exception&) {
        // They are counted again.
    }
}

engine::Task<std::vector<Collection>> CollectionsManager::RequestAllCollections() {
    const std::string path = PathOf("status/", {});
    const std::function<void(const std::exception&)> onFailure = [this](const std::exception& error) {
        KWLog::E(CommonLogCategories::HTTP)("Error receiving collections: {0}", error.what());
        again_.Later();
    };
    const auto call = Backend::Logged(Backend::Get<engine::Table>(path), onFailure);
    const engine::Table answer = co_await call;
    again_.Settle();
    const ServerObject status(answer);
    std::vector<Collection> all;
    const ServerArray groups = status.GetCollection("groups");
    for (std::size_t i = 0; i < groups.Size(); ++i) {
        std::vector<Collection> ofGroup;
        groups.GetObject(i).Read("collections", ofGroup);
        all.insert(all.end(), ofGroup.begin(), ofGroup.end());
    }
    const engine::Table summaries = status.GetHash("userSummaryByCollection");
    for (Collection& collection : all) ServerArray(summaries[collection.Uid]).Read(collection.UserSummary);
    // The flags change in memory first and are saved by the one call after the loop.
    for (const Collection& collection : all)
        UserCollectionsSettings::UpdateUserCollection(collection.Uid, collection.HasPrizeAvailable());
    UserCollectionsSettings::CollectionsSettingsUpdated();
    // This counts collections, not prizes: one with two waiting prizes adds 1.
    Doors::Current().SetBadge("collections", int(std::ranges::count_if(all, &Collection::HasPrizeAvailable)));
    co_return all;
}

engine::Task<Collection> CollectionsManager::RequestCollection(std::string uid) {
    const std::string path = PathOf("status/{0}", {uid});
    const auto call = Backend::Logged(Backend::Get<engine::Table>(path), "Error receiving collection " + uid + " ");
    const engine::Table answer = co_await call;
    co_return TakeStatus(answer);
}

engine::Task<Collection> CollectionsManager::CollectRewards(Collection collection) {
    // A copy, because `collection` is replaced within the loop, and its own summaries would vanish
    // while they are walked through.
    const std::vector<UserCollectionSummary> summaries = collection.UserSummary;
    for (const UserCollectionSummary& summary : summaries) {
        if (!summary.PendingToBeCollected) continue;
        const std::string path = PathOf("collect/{0}/{1}", {collection.Uid, summary.Type});
        const auto call = Backend::Logged(Backend::Post<engine::Table>(path), "Error receiving collection reward");
        // A failure leaves the loop as an exception. The prizes before it have been announced by
        // then, those after it aren't asked for, and nothing is counted again here.
        const engine::Table answer = co_await call;
        collection = TakeStatus(answer);
        OnCollectionRewardUpdated.InvokeSafe(collection);
    }
    // Not awaited, so the caller has its collection without waiting for the whole list.
    CountPrizes();
    co_return collection;
}

}  // namespace KestrowLib
