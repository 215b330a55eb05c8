#include "client/base/core/diagnostics/common_log_categories.h"

#include "client/base/util/collections/enum_extensions.h"

namespace KestrowLib {

std::vector<engine::EnumValue> EnumNames(CommonLogCategories*) { return NAMES_OF_LIST(KW_LOG_CATEGORIES); }

}  // namespace KestrowLib
