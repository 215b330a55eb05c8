#pragma once

#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/screens/content/pictures/graphic_resources_data.h"
#include "client/screens/content/texts/translation.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// How hard it is to come by.
struct CollectibleType : ServerObjectWrapper<CollectibleType> {
    enum class CollectibleCategory { None, Common, Uncommon, Rare };

    std::string Uid;
    CollectibleCategory Category = CollectibleCategory::None;

    void UpdateObject(const ServerObject& source);
};

/// One of the things that a collection is made of.
struct Collectible : ServerObjectWrapper<Collectible> {
    std::string Uid;
    CollectibleType Type;
    GraphicResourcesData GraphicResources;
    Translation Translated;
    bool IsCollected = false;  ///< by the player

    void UpdateObject(const ServerObject& source);
};

/// How far the player is with the common, the uncommon or the rare ones, or with all of them.
struct UserCollectionSummary : ServerObjectWrapper<UserCollectionSummary> {
    std::string Type;
    bool PendingToBeCollected = false;

    void UpdateObject(const ServerObject& source);
};

struct Collection : ServerObjectWrapper<Collection> {
    std::string Uid;
    GraphicResourcesData GraphicResources;
    Translation Translated;
    std::vector<BenefitWrapper> Benefits;  ///< of all prizes that are still to be had, the next one first
    std::vector<Collectible> Collectibles;
    std::int32_t CollectiblesAmount = 0;
    std::vector<UserCollectionSummary> UserSummary;

    bool HasPrizeAvailable() const;
    int CountCollected() const;
    void UpdateObject(const ServerObject& source);
};

/// Sets of things that belong together. The backend knows how far the player is, and pays for what is complete.
class CollectionsManager : public virtual engine::Tracked {
public:
    static CollectionsManager& Current();

    // These calls fail with what the backend says.

    engine::Task<std::vector<Collection>> RequestAllCollections();
    engine::Task<Collection> RequestCollection(std::string uid);
    /// The prizes that wait, each once. Tells how the collection is then.
    engine::Task<Collection> CollectRewards(Collection collection);

    /// A prize was paid. The collection is as it is after that.
    Kestrow::SDK::React::Event<const Collection&> OnCollectionRewardUpdated;

private:
    engine::Task<> CountPrizes();

    AskAgain again_{{*this, [this] { CountPrizes(); }}};
};

}  // namespace KestrowLib
