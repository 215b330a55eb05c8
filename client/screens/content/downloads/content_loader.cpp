#include "client/screens/content/downloads/content_loader.h"

#include <functional>

#include "client/base/util/text/path_utils.h"
#include "client/screens/content/downloads/shared_content.h"
#include "engine/files/files.h"
#include "engine/gfx/image.h"
#include "engine/tasks/background.h"

namespace KestrowLib {
namespace {

using namespace Kestrow::SDK;

template <class Pointer, class Content>
LoadedFile Share(std::shared_ptr<Content> content, const std::string& hash, const std::string& error) {
    if (!content) return {.error = error};
    return {.shared = std::make_shared<Pointer>(std::move(content), hash)};
}

engine::Task<LoadedFile> LoadTexture(std::function<std::optional<engine::Image>()> decode, std::string hash) {
    const std::optional<engine::Image> image = co_await engine::InBackground(decode);
    const auto texture = image ? std::make_shared<engine::Texture>(hash, *image) : nullptr;
    co_return Share<Graphics::TextureSharedPointer>(texture, hash, "It is no picture: " + hash);
}

using ReadBundle = std::function<std::shared_ptr<engine::ContentBundle>(std::string* problem)>;

engine::Task<LoadedFile> LoadBundle(ReadBundle readBundle, std::string hash) {
    struct Read {
        std::shared_ptr<engine::ContentBundle> bundle;
        std::string problem;
    };
    const auto read = [readBundle] {
        Read result;
        result.bundle = readBundle(&result.problem);
        return result;
    };
    const Read result = co_await engine::InBackground(read);
    if (result.bundle) result.bundle->Join(hash);
    co_return Share<Bundles::AssetBundleSharedPointer>(result.bundle, hash, result.problem);
}

}  // namespace

UnkownFileTypeException::UnkownFileTypeException(FileType type)
    : EngineException("Unknown root FileType: " + std::to_string(std::int32_t(type))) {}

FileKind KindOf(FileType type) {
    if (IsFileType(type, FileType::audioClip)) return FileKind::AudioClip;
    if (IsFileType(type, FileType::assetBundle)) return FileKind::AssetBundle;
    if (IsFileType(type, FileType::texture)) return FileKind::Texture;
    if (IsFileType(type, FileType::textFile)) return FileKind::Text;
    throw UnkownFileTypeException(type);
}

std::size_t LongestFile(FileKind kind) {
    constexpr std::size_t Megabyte = 1 << 20;
    if (kind == FileKind::AssetBundle) return 256 * Megabyte;
    return (kind == FileKind::AudioClip ? 32 : kind == FileKind::Texture ? 16 : 8) * Megabyte;
}

engine::Task<LoadedFile> LoadFile(FileKind kind, FileOrigin origin, std::string path, std::string hash) {
    if (kind == FileKind::Texture) {
        const auto read = [path, origin]() -> std::optional<engine::Image> {
            if (origin == FileOrigin::Game) return engine::Image::Load(path);
            const auto file = engine::ReadWholeFile(path);
            return file ? engine::Image::DecodeFromOutside(*file, path) : std::nullopt;
        };
        return LoadTexture(read, std::move(hash));
    }
    if (kind == FileKind::AssetBundle) {
        const auto read = [path](std::string* problem) { return engine::ContentBundle::Read(path, problem); };
        return LoadBundle(read, std::move(hash));
    }
    engine::FileProblem problem;
    auto content = engine::ReadWholeFile(path, &problem);
    if (!content) return engine::Task<LoadedFile>::Done({.error = problem.value_or("There is no file " + path)});
    return LoadContent(kind, std::move(*content), std::move(hash));
}

engine::Task<LoadedFile> LoadContent(FileKind kind, std::string content, std::string hash) {
    if (kind == FileKind::Texture) {
        const auto decode = [content = std::move(content), hash] {
            return engine::Image::DecodeFromOutside(content, hash);
        };
        return LoadTexture(decode, hash);
    }
    if (kind == FileKind::Text) return engine::Task<LoadedFile>::Done({.text = std::move(content)});
    if (kind == FileKind::AssetBundle) {
        const auto read = [content = std::move(content)](std::string* problem) {
            return engine::ContentBundle::ReadBytes(content, problem);
        };
        return LoadBundle(read, std::move(hash));
    }
    const auto clip = engine::AudioClip::Decode(hash, std::move(content));
    return engine::Task<LoadedFile>::Done(Share<Audio::AudioClipSharedPointer>(clip, hash, "It is no sound: " + hash));
}

}  // namespace KestrowLib
