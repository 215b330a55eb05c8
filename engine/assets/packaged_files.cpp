#include "engine/assets/packaged_files.h"

#include "engine/app/application.h"
#include "engine/assets/content_bundle.h"
#include "engine/files/files.h"

namespace engine {

std::string PackagedFilePath(const std::string& path) {
    return PathInside(Application::Current().Settings().assets, path).value_or("");
}

bool PackagedFileExists(const std::string& path) {
    return FileExists(PackagedFilePath(path)) || Application::Current().Get<OpenBundles>().Find(path);
}

std::optional<std::string> ReadPackagedFile(const std::string& path) {
    if (auto content = ReadWholeFile(PackagedFilePath(path))) return content;
    const auto bundled = Application::Current().Get<OpenBundles>().Find(path);
    return bundled ? std::optional<std::string>(*bundled) : std::nullopt;
}

}  // namespace engine
