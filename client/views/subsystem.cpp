#include "client/core/ioc/bucket.h"
#include "client/subsystems.h"
#include "client/views/generic_popup.h"
#include "client/views/legacy_popup_view.h"

namespace {

using namespace Kestrow::SDK::Views;

void AddTypes(engine::TypeRegistry& types) { types.Add<GenericPopup, LegacySpritePopupView, PanelInputActor>(); }

void AddServices(KestrowLib::IOC::BucketBuilder& services) { services.Add<IUIViewService, UIViewService>(); }

}  // namespace

const Subsystem Subsystems::Views{.addTypes = AddTypes, .addServices = AddServices};
