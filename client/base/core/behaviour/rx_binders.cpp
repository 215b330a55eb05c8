#include "client/base/core/behaviour/rx_binders.h"

#include "client/base/core/extensions/misc_ext.h"

namespace Kestrow::SDK::React {

using KestrowLib::Extensions::MiscExt::ToStringLocale;
using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;

std::string RxDoubleToTextLabelBinder::ToText(const double& value) const { return ToStringLocale(value); }
std::string RxFloatToTextLabelBinder::ToText(const float& value) const { return ToStringLocale(double(value)); }
std::string RxIntToTextLabelBinder::ToText(const std::int32_t& value) const { return ToStringLocaleShortened(value); }
std::string RxLongToTextLabelBinder::ToText(const std::int64_t& value) const { return ToStringLocaleShortened(value); }

}  // namespace Kestrow::SDK::React
