#pragma once

#include <string_view>

/// The named characters of HTML 4.01, up to "perp".
namespace Kestrow::SDK::Extensions::HtmlEntities {

/// For a name without "&" and ";". Capital letters count: Alpha is not alpha. 0 for an unknown name.
char16_t Lookup(std::string_view entity);

}  // namespace Kestrow::SDK::Extensions::HtmlEntities
