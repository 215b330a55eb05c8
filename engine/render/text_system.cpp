#include "engine/render/text_system.h"

#include "engine/assets/packaged_files.h"
#include "engine/data/json.h"

namespace engine {
namespace {

Table ReadRoles() {
    const auto text = ReadPackagedFile("fonts/fonts.json");
    const auto roles = text ? ParseJson(*text) : std::nullopt;
    if (const auto* table = roles ? roles->If<Table>() : nullptr) return *table;
    return Table{{"main", ValueList{"Quicksand-Bold.ttf"}}};
}

}  // namespace

TextSystem::TextSystem() : fonts_(ReadRoles()) {}

}  // namespace engine
