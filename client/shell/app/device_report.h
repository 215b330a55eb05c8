#pragma once

#include <string>

namespace KestrowLib {

/// The game and the device in several lines, for a letter to the people who help players. The device stands in it with
/// a short tag: enough to tell two apart, not enough to be taken for one of them.
std::string DeviceReport(const std::string& backOffice);

}  // namespace KestrowLib
