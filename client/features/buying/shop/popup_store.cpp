#include "client/features/buying/shop/popup_store.h"

namespace KestrowLib {

void PopupStore::Describe(engine::ClassBuilder<PopupStore>& type) { type.Base<Popup>(); }

}  // namespace KestrowLib
