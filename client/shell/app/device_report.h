#pragma once

#include <string>

namespace KestrowLib {

/// The game and the device in several lines, for a letter to the people who help players. The device stands in it with
/// a short tag: enough to tell two apart, not enough to be taken for one of them.
std::string DeviceReport(const std::string& backOffice);
/// The device's part of it alone: lines that begin with a line break each.
std::string DeviceLines();

}  // namespace KestrowLib
