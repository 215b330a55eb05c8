#pragma once

#include <algorithm>
#include <exception>
#include <optional>
#include <vector>

#include "client/base/core/extensions/hashtable_extensions.h"

namespace Kestrow::SDK::Extensions::ListExtensions {

/// False, and no change, when the list holds an equal item.
template <class T>
bool AddUnique(std::vector<T>& l, T item) {
    if (std::find(l.begin(), l.end(), item) != l.end()) return false;
    l.push_back(std::move(item));
    return true;
}

template <class T, class Range>
void AddUniqueRange(std::vector<T>& l, const Range& itemList) {
    for (const T& item : itemList) AddUnique(l, item);
}

/// Each item at its first place only. Empty ones go too, unless they are wanted.
template <class T>
std::vector<T> RemoveDuplicates(const std::vector<T>& l, bool removeEmpty = true) {
    std::vector<T> unique;
    for (const T& item : l)
        if (!removeEmpty || !(item == T())) AddUnique(unique, item);
    return unique;
}

void LogFailedList(const std::exception& error);

/// Items of one type; nothing when one of them doesn't convert.
template <class T>
std::optional<std::vector<T>> To(const engine::ValueList& arrayList) {
    try {
        std::vector<T> typed;
        typed.reserve(arrayList.size());
        for (const engine::Value& item : arrayList) typed.push_back(ConvertValue<T>(item));
        return typed;
    } catch (const std::exception& error) {
        LogFailedList(error);
        return {};
    }
}

/// Fills a list that is there already, item by item. Throws an engine::InvalidCastException at an item of another type;
/// one that holds nothing becomes the default value.
template <class T>
void CastAll(const engine::ValueList& from, std::vector<T>& to) {
    if (to.size() > from.size()) to.erase(to.begin(), to.end() - std::ptrdiff_t(from.size()));
    to.resize(from.size());
    for (std::size_t i = 0; i < from.size(); ++i) {
        const T* held = from[i].If<T>();
        if (!held && !from[i].IsNothing()) ThrowInvalidCast(from[i], "an item of the list");
        to[i] = held ? *held : T();
    }
}

/// The item as it stands; the default beyond the list and for an item of another type. An item that holds nothing reads
/// as an empty text, table or list.
template <class T>
T GetOrDefault(const engine::ValueList& a, int idx, T defaultValue = {}) {
    if (idx < 0 || std::size_t(idx) >= a.size()) return defaultValue;
    const engine::Value& item = a[std::size_t(idx)];
    if (HashtableExtensions::CanBeEmpty<T> && item.IsNothing()) return T();
    const T* held = item.If<T>();
    return held ? *held : defaultValue;
}

}  // namespace Kestrow::SDK::Extensions::ListExtensions
