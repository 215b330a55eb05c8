#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/delegate.h"
#include "engine/base/errors.h"

namespace Kestrow::SDK::SharedPointers {

class AlreadyDisposedException : public engine::EngineException {
public:
    using EngineException::EngineException;
};

/// Counts the owners of something large, whatever it is. Owners hold a SharedPointerHandle and don't count themselves.
/// Main thread only, but for the last count, which may come from any thread.
class ISharedPointer : public virtual engine::Tracked, public std::enable_shared_from_this<ISharedPointer> {
public:
    using Callback = engine::Delegate<void(ISharedPointer&)>;

    /// -1 once it is destroyed.
    int RefCount() const { return refCount_; }
    bool IsValid() const { return refCount_ >= 0 && HasData(); }
    /// In bytes, as far as caches should count them.
    virtual std::int64_t GetSize() const { return 0; }

    /// Throws AlreadyDisposedException when it is too late.
    void IncrementRefCount();
    void DecrementRefCount();
    /// Destroys it when it has no owners, on the main thread.
    void Clear();

    /// Called after each change of the count, until it is destroyed.
    Callback OnIncrement, OnDecrement;

protected:
    virtual bool HasData() const = 0;
    virtual void DestroyData() = 0;

private:
    int refCount_ = 0;
};

/// Of assets that are kept by the hash of their content.
class IHashSharedPointer {
public:
    virtual ~IHashSharedPointer() = default;
    virtual const std::string& Hash() const = 0;
};

/// The counter of one kind of asset; T is what holds it, a std::shared_ptr or a Ref:
///   class TextureSharedPointer : public SharedPointer<std::shared_ptr<Texture>> { … };
template <class T>
class SharedPointer : public ISharedPointer {
public:
    explicit SharedPointer(T data) : data_(std::move(data)) {}

    const T& Data() const { return data_; }

protected:
    /// Frees what dropping the data doesn't free.
    virtual void Destroy() {}

private:
    bool HasData() const final { return bool(data_); }
    void DestroyData() final {
        Destroy();
        data_ = T();
    }

    T data_;
};

}  // namespace Kestrow::SDK::SharedPointers
