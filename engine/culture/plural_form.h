#pragma once

#include <string>

#include "engine/culture/culture.h"

namespace engine {

/// Which form of a word goes with so many things in a language: "one", "two", "few", "many", "zero" or, in every
/// language, "other".
std::string PluralForm(const Culture& culture, const Value& number);

}  // namespace engine
