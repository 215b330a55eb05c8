#pragma once

#include <optional>
#include <string>

#include "client/base/util/sharedpointers/shared_pointer.h"
#include "client/screens/content/downloads/file_type.h"
#include "engine/base/errors.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// A file type that says nothing of what the file is.
class UnkownFileTypeException : public engine::EngineException {
public:
    explicit UnkownFileTypeException(FileType type);
};

enum class FileKind { AudioClip, AssetBundle, Texture, Text };
/// Throws an UnkownFileTypeException.
FileKind KindOf(FileType type);

/// Bytes that one from outside may have.
std::size_t LongestFile(FileKind kind);

/// Who has made a file. Pictures from outside are unpacked with more care, see engine::Image::DecodeFromOutside.
enum class FileOrigin { Game, Outside };

/// A file made into what it holds, or why it can't be.
struct LoadedFile {
    std::string error;
    std::shared_ptr<Kestrow::SDK::SharedPointers::ISharedPointer> shared;
    std::optional<std::string> text;
};
/// Unpacks large things beside the frame. `hash` is the name that the content goes by.
engine::Task<LoadedFile> LoadFile(FileKind kind, FileOrigin origin, std::string path, std::string hash);
/// The same for what a file from outside would hold.
engine::Task<LoadedFile> LoadContent(FileKind kind, std::string content, std::string hash);

}  // namespace KestrowLib
