#include "client/features/lobby/info_popup.h"

namespace TandrelRudivirod::Presentation {

void InfoPopup::Describe(ClassBuilder<InfoPopup>& type) {
    type.Base<BaseUIView>().Field("closeButton", &InfoPopup::closeButton_);
}

}  // namespace TandrelRudivirod::Presentation
