#include "client/screens/legacy_ui/popups/popup_loading_register_product.h"

namespace KestrowLib {

void PopupLoadingRegisterProduct::Describe(engine::ClassBuilder<PopupLoadingRegisterProduct>& type) {
    type.Base<PopupLoading>();
}

}  // namespace KestrowLib
