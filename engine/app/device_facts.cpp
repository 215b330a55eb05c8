#include "engine/app/device_facts.h"

#include <SDL_cpuinfo.h>
#include <sys/utsname.h>

#include <string_view>

#include "engine/files/files.h"

namespace engine {
namespace {

/// The rest of the line behind "name<tab>: ", or of the first line when there is no name.
std::string LineOf(const std::string& file, std::string_view name = {}) {
    const std::string text = ReadWholeFile(file).value_or("");
    std::string_view rest = text;
    if (!name.empty()) {
        rest.remove_prefix(std::min(rest.find(name), rest.size()));
        rest.remove_prefix(std::min(rest.find_first_not_of(": \t", name.size()), rest.size()));
    }
    return std::string(rest.substr(0, rest.find('\n')));
}

DeviceFacts FindOut() {
    DeviceFacts facts;
    facts.memoryMegabytes = SDL_GetSystemRAM();
    facts.processorCount = SDL_GetCPUCount();
    facts.processor = LineOf("/proc/cpuinfo", "model name");
    facts.model = LineOf("/sys/class/dmi/id/product_name");
#if defined(__ANDROID__) || defined(__IPHONEOS__)
    facts.type = "Handheld";
#else
    facts.type = "Desktop";
#endif
    if (utsname system{}; ::uname(&system) == 0) {
        facts.name = system.nodename;
        facts.system = std::string(system.sysname) + " " + system.release + " " + system.machine;
    }
    return facts;
}

}  // namespace

const DeviceFacts& DeviceFacts::Get() {
    static const DeviceFacts facts = FindOut();
    return facts;
}

}  // namespace engine
