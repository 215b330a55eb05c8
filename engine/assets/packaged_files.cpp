#include "engine/assets/packaged_files.h"

#include "engine/app/application.h"
#include "engine/files/files.h"

namespace engine {

std::string PackagedFilePath(const std::string& path) {
    return PathInside(Application::Current().Settings().assets, path).value_or("");
}

bool PackagedFileExists(const std::string& path) { return FileExists(PackagedFilePath(path)); }

std::optional<std::string> ReadPackagedFile(const std::string& path) { return ReadWholeFile(PackagedFilePath(path)); }

}  // namespace engine
