#include "client/base/util/collections/merge_utils.h"

namespace KestrowLib {

using engine::Table;
using engine::Value;
using engine::ValueList;

Value DefaultMergeOptions::EmptyTarget(const Value& value) const {
    return value.IsList() ? Value(ValueList()) : Value(Table());
}

ValueList DefaultMergeOptions::ArrayMerge(const ValueList& target, const ValueList& source) const {
    ValueList merged = target;
    for (const Value& item : source) merged.push_back(MergeUtils::CloneUnlessOtherwiseSpecified(item, *this));
    return merged;
}

ValueList ArrayOverrideMergeOptions::ArrayMerge(const ValueList&, const ValueList& source) const { return source; }

ValueList ArrayCombineMergeOptions::ArrayMerge(const ValueList& target, const ValueList& source) const {
    ValueList merged = target;
    for (std::size_t i = 0; i < source.size(); ++i) {
        if (i >= target.size())
            merged.push_back(source[i]);
        else if (!target[i].IsNothing() && IsMergeableObject(source[i]))
            merged[i] = MergeUtils::DeepMerge(target[i], source[i], *this);
        else
            merged[i] = source[i];
    }
    return merged;
}

Value MergeUtils::Clone(const Value& value, const IMergeOptions& options) {
    return DeepMerge(options.EmptyTarget(value), value, options);
}

Value MergeUtils::CloneUnlessOtherwiseSpecified(const Value& value, const IMergeOptions& options) {
    return options.Clone() && options.IsMergeableObject(value) ? Clone(value, options) : value;
}

Table MergeUtils::DeepMerge(const Table& target, const Table& source, const IMergeOptions& options) {
    Table merged = target;
    for (const auto& [key, value] : source) {
        // The marks belong to the key: "!a" removes an entry "!a", "+a" replaces an entry "+a" as a whole.
        if (key.starts_with('!')) {
            merged.Remove(key);
            continue;
        }
        const bool isMerged = !key.starts_with('+') && options.IsMergeableObject(value);
        const Value* present = isMerged ? target.Find(key) : nullptr;
        merged.Set(key, present ? DeepMerge(*present, value, options) : CloneUnlessOtherwiseSpecified(value, options));
    }
    return merged;
}

Value MergeUtils::DeepMerge(const Value& target, const Value& source, const IMergeOptions& options) {
    const auto* targetList = target.If<ValueList>();
    const auto* sourceList = source.If<ValueList>();
    if (targetList && sourceList) return options.ArrayMerge(*targetList, *sourceList);
    if (targetList || sourceList) return CloneUnlessOtherwiseSpecified(source, options);
    const auto* targetTable = target.If<Table>();
    const auto* sourceTable = source.If<Table>();
    return DeepMerge(targetTable ? *targetTable : Table(), sourceTable ? *sourceTable : Table(), options);
}

}  // namespace KestrowLib
