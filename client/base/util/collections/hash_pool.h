#pragma once

#include "client/base/util/collections/object_pool.h"
#include "engine/base/disposable.h"
#include "engine/base/errors.h"
#include "engine/data/value.h"

namespace Kestrow::SDK::Caching {

/// An object was given back to its pool twice.
class DuplicatedObjectException : public engine::EngineException {
public:
    using EngineException::EngineException;
};

/// Stands where there is no table; it stays empty.
class EmptyHash : public engine::Table {
public:
    [[noreturn]] bool Add(std::string_view, const engine::Value&) const {
        throw engine::EngineException("An empty has is immutable");
    }
};

/// A borrowed table that can be given back before its holder ends.
class HashtableDisposable : public engine::IDisposable {
public:
    using Borrowed = ObjectPool<engine::Table>::Borrowed;

    explicit HashtableDisposable(Borrowed table) : table_(std::move(table)) {}
    engine::Table& operator*() const { return *table_; }
    engine::Table* operator->() const { return table_.get(); }
    void Dispose() override {
        if (!table_) throw DuplicatedObjectException("Trying to return already returned object: HashtableDisposable");
        table_.reset();
    }

private:
    Borrowed table_;
};

/// Tables that are needed for a moment.
class HashPool {
public:
    static inline const EmptyHash Empty;

    static HashtableDisposable::Borrowed Request() { return Pool().Request(); }
    static HashtableDisposable RequestDisposable() { return HashtableDisposable(Request()); }

private:
    static ObjectPool<engine::Table>& Pool() {
        static ObjectPool<engine::Table> pool([](engine::Table& table) { table.Clear(); });
        return pool;
    }
};

}  // namespace Kestrow::SDK::Caching
