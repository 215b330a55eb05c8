#pragma once

#include <concepts>

#include "client/base/util/sharedpointers/shared_pointer.h"

namespace Kestrow::SDK::SharedPointers {

/// One owner of a shared pointer. Gives back what it took when it dies, and nothing that it didn't take:
///   auto handle = SharedPointerHandle<TextureSharedPointer>::MakeShareable(pointer);   // takes a reference
///   avatar.Show(handle);                                                               // a copy takes its own
/// A handle to a certain kind of pointer converts to one that holds any kind.
template <std::derived_from<ISharedPointer> P = ISharedPointer>
class SharedPointerHandle {
public:
    SharedPointerHandle() = default;
    /// Refers to the pointer without owning it.
    explicit SharedPointerHandle(std::shared_ptr<P> pointer) : pointer_(std::move(pointer)) {}
    static SharedPointerHandle MakeShareable(std::shared_ptr<P> pointer) {
        return std::move(SharedPointerHandle(std::move(pointer)).Acquire());
    }
    SharedPointerHandle MakeShareable() const { return MakeShareable(pointer_); }

    SharedPointerHandle(const SharedPointerHandle& other) : pointer_(other.pointer_) {
        if (other.references_ > 0) Acquire();
    }
    SharedPointerHandle(SharedPointerHandle&& other) noexcept { Swap(other); }
    template <std::derived_from<P> Other>
    SharedPointerHandle(SharedPointerHandle<Other> other)
        : pointer_(std::move(other.pointer_)), references_(std::exchange(other.references_, 0)) {}
    SharedPointerHandle& operator=(SharedPointerHandle other) noexcept {
        Swap(other);
        return *this;
    }
    ~SharedPointerHandle() { Release(); }

    /// Takes one more reference. Throws AlreadyDisposedException when the pointer is destroyed.
    SharedPointerHandle& Acquire() {
        if (pointer_) {
            pointer_->IncrementRefCount();
            ++references_;
        }
        return *this;
    }
    /// Gives back what it took, and refers to nothing from then on.
    void Release() {
        const auto pointer = std::exchange(pointer_, nullptr);
        for (int references = std::exchange(references_, 0); references > 0; --references) pointer->DecrementRefCount();
    }
    /// For handles that own nothing: destroys the asset when nobody else owns it either. What the handle took is not
    /// given back.
    void ReleaseAll() {
        references_ = 0;
        if (const auto pointer = std::exchange(pointer_, nullptr)) pointer->Clear();
    }

    const std::shared_ptr<P>& Data() const { return pointer_; }
    std::int64_t GetSize() const { return pointer_ ? pointer_->GetSize() : 0; }
    bool IsValid() const { return pointer_ && pointer_->IsValid(); }

private:
    template <std::derived_from<ISharedPointer> Other>
    friend class SharedPointerHandle;

    void Swap(SharedPointerHandle& other) noexcept {
        std::swap(pointer_, other.pointer_);
        std::swap(references_, other.references_);
    }

    std::shared_ptr<P> pointer_;
    int references_ = 0;
};

}  // namespace Kestrow::SDK::SharedPointers
