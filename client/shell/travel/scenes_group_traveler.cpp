/*
 * Lets scene files start a travel to a group of scenes: the asset is a field, and the travel an
 * operation that they can call by name. The Traveler does the rest.
 */
#include "client/shell/travel/scenes_group_traveler.h"

#include "client/shell/travel/traveler.h"

namespace KestrowLib {

void ScenesGroupTraveler::Describe(engine::ClassBuilder<ScenesGroupTraveler>& type) {
    type.Base<Actor>()
        .Field("scenesGroupAsset", &ScenesGroupTraveler::scenesGroupAsset_)
        .Operation("TravelToScene", &ScenesGroupTraveler::TravelToScene);
}

void ScenesGroupTraveler::TravelToScene() {
    if (scenesGroupAsset_) Traveler::TravelToScene(Traveler::SetTravelConfig(scenesGroupAsset_));
}

}  // namespace KestrowLib
