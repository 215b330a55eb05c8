#pragma once

#include "engine/data/value.h"

/// Lays one table over another, at any depth: what the source says holds, what only the target has stays. The two are
/// not changed.
namespace KestrowLib::MergeUtils {

/// What becomes of a list that both have.
enum MergeOptions {
    DefaultOptions,        ///< the source's items after the target's
    ArrayOverrideOptions,  ///< the source's items alone
    ArrayCombineOptions,   ///< item over item; what the longer one has more stays
};

engine::Table DeepMerge(const engine::Table& target, const engine::Table& source,
                        MergeOptions options = DefaultOptions);
/// A plain value in the source adds nothing to a table, and a table takes the place of a plain value.
engine::Value DeepMerge(const engine::Value& target, const engine::Value& source,
                        MergeOptions options = DefaultOptions);

}  // namespace KestrowLib::MergeUtils
