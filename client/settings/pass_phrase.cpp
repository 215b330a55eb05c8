#include "client/settings/pass_phrase.h"

#include <openssl/rand.h>

#include "client/settings/project_settings.h"
#include "client/util/text/cipher_ext.h"
#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/files/files.h"

namespace KestrowLib {
namespace {

constexpr int RandomBytes = 48;  // 64 characters of Base64

std::string WithoutLineEnd(std::string text) {
    text.erase(text.find_last_not_of("\r\n") + 1);
    return text;
}

std::string MakePassPhrase(const std::string& path) {
    std::string bytes(RandomBytes, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), RandomBytes) != 1)
        throw engine::EngineException("No pass phrase: the system gives no random bytes");
    std::string made = Kestrow::SDK::Extensions::CipherExt::ToBase64(bytes);
    engine::FileProblem problem = engine::MakeFolders(engine::Application::Current().Settings().data);
    if (!problem) problem = engine::ReplaceFile(path, made);
    if (problem) throw engine::EngineException("The new pass phrase can't be kept: " + *problem);
    return made;
}

}  // namespace

std::string LoadPassPhrase() {
    if (const auto packaged = engine::ReadPackagedFile("settings/pass_phrase.txt")) return WithoutLineEnd(*packaged);
    const std::string path = engine::Application::Current().Settings().data + "/pass_phrase.txt";
    engine::FileProblem problem;
    if (const auto own = engine::ReadTextFile(path, &problem)) return WithoutLineEnd(*own);
    if (problem) throw engine::EngineException("The pass phrase can't be read: " + *problem);
    if (ProjectSettings::GetBuildType() == BuildType::Release)
        throw engine::EngineException("This build came without settings/pass_phrase.txt");
    return MakePassPhrase(path);
}

}  // namespace KestrowLib
