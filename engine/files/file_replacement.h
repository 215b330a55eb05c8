#pragma once

#include <string>
#include <string_view>

#include "engine/files/files.h"

namespace engine {

/// A new content for a file, written piece by piece beside it, as a download is. The file itself changes in Commit()
/// alone; without that everything stays as it was.
class FileReplacement {
public:
    explicit FileReplacement(std::string path);
    ~FileReplacement();
    FileReplacement(const FileReplacement&) = delete;

    /// After a failed write the rest may be written too; Commit() answers the first problem.
    void Write(std::string_view piece);
    [[nodiscard]] FileProblem Commit(FileSafety safety = FileSafety::PowerLoss);
    const FileProblem& Problem() const { return problem_; }

private:
    void Fail();

    std::string path_;
    std::string beside_;
    int file_;
    FileProblem problem_;
};

}  // namespace engine
