#pragma once

/// Collections of std::weak_ptr or Ref. A value that isn't there is never put into them.
namespace Kestrow::SDK::Containers::WeakReferenceExtensions {

template <class Collection, class Value>
void Add(Collection& collection, const Value& value) {
    if (value) collection.push_back(value);
}

/// In the place of what stands under the key.
template <class Dictionary, class Value>
void Set(Dictionary& dictionary, const typename Dictionary::key_type& key, const Value& value) {
    if (value) dictionary.insert_or_assign(key, value);
}

}  // namespace Kestrow::SDK::Containers::WeakReferenceExtensions
