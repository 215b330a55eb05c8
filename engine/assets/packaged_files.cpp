#include "engine/assets/packaged_files.h"

#include "engine/app/application.h"
#include "engine/assets/content_bundle.h"
#include "engine/files/files.h"

namespace engine {
namespace {

void AddFiles(const std::string& folder, std::vector<std::string>& paths) {
    const std::string whole = Application::Current().Settings().assets + "/" + folder;
    for (const std::string& name : FilesIn(whole)) paths.push_back(folder + name);
    for (const std::string& name : FoldersIn(whole)) AddFiles(folder + name + "/", paths);
}

}  // namespace

std::vector<std::string> PackagedFiles() {
    std::vector<std::string> paths;
    AddFiles("", paths);
    return paths;
}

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
