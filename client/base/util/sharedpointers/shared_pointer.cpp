/*
 * Counts references and hands the destruction of the data to the main thread once the count
 * returns to zero. Taking a reference checks validity first; giving one back tells the listeners
 * and then tries to clear.
 */
#include "client/base/util/sharedpointers/shared_pointer.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/jobs/task_runner.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::SharedPointers {

using namespace KestrowLib;

void ISharedPointer::IncrementRefCount() {
    if (!IsValid())
        throw AlreadyDisposedException("Cannot increment reference count on operation " +
                                       engine::ReadableTypeName(typeid(*this)) +
                                       " because it has already been destroyed");
    ++refCount_;
    Extensions::SafeInvoke(OnIncrement, *this);
}

void ISharedPointer::DecrementRefCount() {
    --refCount_;
    // Listeners run before Clear, so they still find the data, and one that takes a reference here
    // keeps it alive.
    Extensions::SafeInvoke(OnDecrement, *this);
    Clear();
}

void ISharedPointer::Clear() {
    if (refCount_ != 0 || !HasData()) return;
    // Marks it as destroyed before the task runs, so that a second Clear stops at the check above.
    refCount_ = -1;
    // Without a runner the destruction would wait for a frame, also on the main thread.
    if (engine::Application::IsPlaying() && engine::Application::IsMainThread()) TaskRunner::Instance();
    // The captured shared_ptr keeps this object alive until the task has run.
    TaskRunner::RunOnMainThread(engine::Delegate<void()>::Free([self = shared_from_this()] {
        if (self->HasData()) self->DestroyData();
    }));
    OnIncrement = OnDecrement = nullptr;
}

}  // namespace Kestrow::SDK::SharedPointers
