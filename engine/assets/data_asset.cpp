#include "engine/assets/data_asset.h"

#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/scene/field_reader.h"
#include "engine/types/type_of.h"

namespace engine {

std::shared_ptr<DataAsset> LoadDataAsset(const std::string& path) {
    const auto complain = [&](const std::string& where, const std::string& problem) {
        LogError(path + ".json" + where + ": " + problem);
        return nullptr;
    };
    const auto text = ReadPackagedFile(path + ".json");
    if (!text) return complain("", "the file is missing or can't be read");
    JsonError error;
    const auto document = ParseJson(*text, JsonNumbers::Exact, &error);
    if (!document) return complain(", line " + std::to_string(error.line), error.message);
    const auto* values = document->If<Table>();
    const auto* typeName = values ? (*values)["class"].If<std::string>() : nullptr;
    if (!typeName) return complain("", "expected {\"class\": …}");
    const Type* type = TypeRegistry::Instance().Find(*typeName);
    if (!type || !type->IsAssignableTo(TypeOf<DataAsset>()) || !type->CanCreate())
        return complain("", "there is no data asset class '" + *typeName + "'");

    const auto asset = std::dynamic_pointer_cast<DataAsset>(type->Create());
    asset->SetName(path.substr(path.rfind('/') + 1));
    FieldReader fields(complain);
    fields.ReadMembers(*type, *asset, *values, "", {"class"});
    fields.Connect([](Tracked&, const std::string&, const Type&) { return nullptr; });  // it belongs to no scene
    asset->Loaded();
    return {asset.get(), [held = asset](DataAsset* ending) mutable {
                ending->Ending();  // not from its destructor, which knows only the base
                held.reset();
            }};
}

}  // namespace engine
