/*
 * Reads, writes, copies and deletes files, and turns failures into a log line with an empty or
 * false result. Tables go through JSON and then through the same text functions, with Base64 as an
 * optional last layer on disk. A missing file is an ordinary case here: reading it is logged more
 * mildly than an error, and copying or deleting it ends silently.
 */
#include "client/base/util/text/file_utils.h"

#include <istream>
#include <ostream>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/cipher_ext.h"
#include "engine/base/errors.h"

namespace KestrowLib::Utils {

using namespace Kestrow::SDK::Extensions;

std::optional<std::string> ReadTextFromFile(const std::string& filename, bool base64) {
    engine::FileProblem problem;
    const auto text = engine::ReadTextFile(filename, &problem);
    // No text and no problem together mean that the file isn't there.
    if (!text && !problem) {
        KWLog::L(CommonLogCategories::IO)("Failed to read text from file that does not exist: {0}", filename);
        return {};
    }
    try {
        // Thrown to share the handler below with Base64 that can't be decoded, so both end in the
        // same log line.
        if (!text) throw engine::EngineException(*problem);
        return base64 ? CipherExt::FromBase64(*text) : *text;
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::IO)("Failed to read text from file: {0}", error);
        return {};
    }
}

std::optional<engine::Table> ReadHashFromFile(const std::string& filename, bool base64) {
    const auto text = ReadTextFromFile(filename, base64);
    // Text that was read but isn't a JSON object gives nothing without a log line.
    return text ? JSONExtensions::FromJSONString(*text) : std::nullopt;
}

bool WriteToFile(const std::string& filename, std::string_view text, bool base64) {
    const auto problem = engine::ReplaceFile(filename, base64 ? CipherExt::ToBase64(text) : std::string(text));
    if (problem) KWLog::E(CommonLogCategories::IO)("Failed to write text to file: {0}", *problem);
    return !problem;
}

bool WriteToFile(const std::string& filename, const engine::Table& hash, bool base64) {
    // The table is converted before the file is touched, so one that JSON can't hold leaves the
    // old content alone.
    if (const auto text = JSONExtensions::ToJSONString(hash)) return WriteToFile(filename, *text, base64);
    KWLog::E(CommonLogCategories::IO)("Failed to write text to file: {0}",
                                      "the table for " + filename + " holds what JSON can't");
    return false;
}

bool CopyTo(const std::string& inputPath, const std::string& outputPath) {
    if (!engine::FileExists(inputPath)) return false;
    const auto problem = engine::CopyFile(inputPath, outputPath);
    if (problem)
        KWLog::F(CommonLogCategories::Core, std::make_exception_ptr(engine::EngineException(*problem)))(
            "Failed to copy stream from {0} to {1}", inputPath, outputPath);
    return !problem;
}

void CopyTo(std::istream& input, std::ostream& output) {
    // The last read usually falls short and fails, yet gcount still tells what arrived: 40000
    // bytes are written as 32768 and then 7232, and the next read gets 0 and ends the loop.
    char block[32768];
    while (input.read(block, sizeof block).gcount() > 0) output.write(block, input.gcount());
}

void CreateDirs(const std::string& path) {
    // An empty path, such as the parent of a bare file name, needs no folder.
    if (path.empty()) return;
    if (const auto problem = engine::MakeFolders(path))
        KWLog::E(CommonLogCategories::IO)("Failed to create the folder: {0}", *problem);
}

void DeleteFile(const std::string& fileName) {
    if (!engine::FileExists(fileName)) return;
    if (const auto problem = engine::Remove(fileName))
        KWLog::E(CommonLogCategories::IO)("Failed to delete the file: {0}", *problem);
}

}  // namespace KestrowLib::Utils
