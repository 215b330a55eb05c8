#include "client/base/util/collections/merge_utils.h"

namespace KestrowLib::MergeUtils {
namespace {

using engine::Table;
using engine::Value;
using engine::ValueList;

bool IsMergeable(const Value& value) { return value.IsTable() || value.IsList(); }

ValueList MergeLists(const ValueList& target, const ValueList& source, MergeOptions options) {
    if (options == ArrayOverrideOptions) return source;
    ValueList merged = target;
    if (options == DefaultOptions) {
        merged.insert(merged.end(), source.begin(), source.end());
        return merged;
    }
    for (std::size_t i = 0; i < source.size(); ++i) {
        if (i >= target.size())
            merged.push_back(source[i]);
        else
            merged[i] =
                !target[i].IsNothing() && IsMergeable(source[i]) ? DeepMerge(target[i], source[i], options) : source[i];
    }
    return merged;
}

}  // namespace

Table DeepMerge(const Table& target, const Table& source, MergeOptions options) {
    Table merged = target;
    for (const auto& [key, value] : source) {
        // The marks belong to the key: "!a" removes an entry "!a", "+a" replaces an entry "+a" as a whole.
        if (key.starts_with('!')) {
            merged.Remove(key);
            continue;
        }
        const Value* present = IsMergeable(value) && !key.starts_with('+') ? target.Find(key) : nullptr;
        merged.Set(key, present ? DeepMerge(*present, value, options) : value);
    }
    return merged;
}

Value DeepMerge(const Value& target, const Value& source, MergeOptions options) {
    const auto* targetList = target.If<ValueList>();
    const auto* sourceList = source.If<ValueList>();
    if (targetList && sourceList) return MergeLists(*targetList, *sourceList, options);
    if (targetList || sourceList) return source;
    const auto* targetTable = target.If<Table>();
    const auto* sourceTable = source.If<Table>();
    return DeepMerge(targetTable ? *targetTable : Table(), sourceTable ? *sourceTable : Table(), options);
}

}  // namespace KestrowLib::MergeUtils
