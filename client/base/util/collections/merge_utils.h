#pragma once

#include "engine/data/value.h"

namespace KestrowLib {

/// How two values become one. Derive from DefaultMergeOptions for a rule of your own.
class IMergeOptions {
public:
    virtual ~IMergeOptions() = default;

    /// Whether the result gets copies made by EmptyTarget of the tables and lists that it takes over.
    virtual bool Clone() const = 0;
    /// What such a copy begins with.
    virtual engine::Value EmptyTarget(const engine::Value& value) const = 0;
    /// What becomes of a list that both have.
    virtual engine::ValueList ArrayMerge(const engine::ValueList& target, const engine::ValueList& source) const = 0;
    /// Whether such a value is laid over the other one entry by entry; if not, it takes its place.
    virtual bool IsMergeableObject(const engine::Value& value) const = 0;
};

/// The source's items after the target's. Tables and lists are merged.
class DefaultMergeOptions : public IMergeOptions {
public:
    bool Clone() const override { return true; }
    engine::Value EmptyTarget(const engine::Value& value) const override;
    engine::ValueList ArrayMerge(const engine::ValueList& target, const engine::ValueList& source) const override;
    bool IsMergeableObject(const engine::Value& value) const override { return value.IsTable() || value.IsList(); }
};

/// The source's items alone.
class ArrayOverrideMergeOptions : public DefaultMergeOptions {
public:
    engine::ValueList ArrayMerge(const engine::ValueList& target, const engine::ValueList& source) const override;
};

/// Item over item; what the longer list has more stays.
class ArrayCombineMergeOptions : public DefaultMergeOptions {
public:
    engine::ValueList ArrayMerge(const engine::ValueList& target, const engine::ValueList& source) const override;
};

/// Lays one table over another, at any depth: what the source says holds, what only the target has stays. The two are
/// not changed.
namespace MergeUtils {

inline const DefaultMergeOptions DefaultOptions{};
inline const ArrayOverrideMergeOptions ArrayOverrideOptions{};
inline const ArrayCombineMergeOptions ArrayCombineOptions{};

/// The value laid over the empty target that the options have for it.
engine::Value Clone(const engine::Value& value, const IMergeOptions& options = DefaultOptions);
/// The value itself where the options don't want copies, or don't look into it.
engine::Value CloneUnlessOtherwiseSpecified(const engine::Value& value, const IMergeOptions& options = DefaultOptions);

engine::Table DeepMerge(const engine::Table& target, const engine::Table& source,
                        const IMergeOptions& options = DefaultOptions);
/// A plain value in the source adds nothing to a table, and a table takes the place of a plain value.
engine::Value DeepMerge(const engine::Value& target, const engine::Value& source,
                        const IMergeOptions& options = DefaultOptions);

}  // namespace MergeUtils
}  // namespace KestrowLib
