#include "client/shell/neighbours/i_travel_content.h"

namespace KestrowLib {

void TravelResources::Describe(engine::ClassBuilder<TravelResources>& type) {
    type.Field("tags", &TravelResources::tags)
        .Field("mode", &TravelResources::mode)
        .Field("load_in_travel", &TravelResources::loadInTravel);
}

}  // namespace KestrowLib
