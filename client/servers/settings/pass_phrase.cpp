#include "client/servers/settings/pass_phrase.h"

#include <openssl/rand.h>

#include "client/base/util/text/cipher_ext.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"

namespace KestrowLib {
namespace {

constexpr int RandomBytes = 48;  // 64 characters of Base64

std::string WithoutLineEnd(std::string text) {
    text.erase(text.find_last_not_of("\r\n") + 1);
    return text;
}

std::string MakePassPhrase() {
    std::string bytes(RandomBytes, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), RandomBytes) != 1)
        throw engine::EngineException("No pass phrase: the system gives no random bytes");
    return Kestrow::SDK::Extensions::CipherExt::ToBase64(bytes);
}

const std::string& Folder() { return engine::Application::Current().Settings().data; }

/// That of this device; empty when there is none, also when a full disk has left an empty file.
std::string ReadOwn(engine::FileProblem& problem) {
    return WithoutLineEnd(engine::ReadTextFile(Folder() + "/pass_phrase.txt", &problem).value_or(""));
}

}  // namespace

PassPhrase LoadPassPhrase() {
    const std::string packaged = WithoutLineEnd(engine::ReadPackagedFile("settings/pass_phrase.txt").value_or(""));
    if (!packaged.empty()) return {packaged, {}};
    engine::FileProblem problem;
    const std::string own = ReadOwn(problem);
    if (!own.empty()) return {own, {}};
    if (ProjectSettings::GetBuildType() == BuildType::Release)
        throw engine::EngineException("This build came without settings/pass_phrase.txt");
    const std::string made = MakePassPhrase();
    return {made, KeepPassPhrase(made)};
}

engine::FileProblem KeepPassPhrase(const std::string& passPhrase) {
    engine::FileProblem problem;
    const std::string own = ReadOwn(problem);
    if (problem || own == passPhrase) return problem;
    if (!own.empty()) return "This device has another pass phrase";
    problem = engine::MakeFolders(Folder());
    return problem ? problem : engine::ReplaceFile(Folder() + "/pass_phrase.txt", passPhrase);
}

}  // namespace KestrowLib
