#pragma once

#include <string>

namespace engine {

/// The machine that the program runs on, as far as the system tells: for logs and reports. What is unknown is 0 or
/// empty. See Screen for its display.
struct DeviceFacts {
    int memoryMegabytes = 0;
    int graphicsMemoryMegabytes = 0;
    std::string processor;
    int processorCount = 0;
    std::string model;
    std::string name;
    std::string type;    ///< "Desktop", "Handheld"
    std::string system;  ///< with its version

    /// Found out once.
    static const DeviceFacts& Get();
};

}  // namespace engine
