#include "client/base/core/ioc/bucket.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/dropdown.h"
#include "client/screens/views/kit/effects.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/screens/views/kit/other_place.h"
#include "client/screens/views/kit/procedural_image.h"
#include "client/screens/views/kit/scroll_coordination.h"
#include "client/screens/views/kit/scroll_view.h"
#include "client/screens/views/legacy_popup_view.h"
#include "client/screens/views/named_screens.h"
#include "client/subsystems.h"

namespace {

using namespace Kestrow::SDK::Views;

void AddTypes(engine::TypeRegistry& types) {
    types.Add<GenericPopup, LegacyPopupView, LegacySpritePopupView, PanelInputActor>();
    using namespace Kestrow::SDK::UI;
    types.Add<Button, Dropdown, DropdownList, DropdownOption, Effects::Flippable, Effects::GradientEffect,
              FreeTransformProceduralImage, Layouts::CircleLayoutGroup, Layouts::GridLayoutGroup,
              Layouts::HorizontalLayoutGroup, Layouts::VerticalLayoutGroup, ProceduralImage, RoundProceduralImage,
              ScrollConflictResolver, ScrollLinker, ScrollView, SingleCornerProceduralImage, UniformProceduralImage>();
    using namespace TandrelRudivirod::Presentation;
    types.Add<FittedScale, LyingPlace, NarrowPlace, TurnFade, WidePlace>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) { services.Add<IUIViewService, UIViewService>(); }

void StartServices() { NamedScreens::Start(); }

}  // namespace

const Subsystem Subsystems::Views{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
