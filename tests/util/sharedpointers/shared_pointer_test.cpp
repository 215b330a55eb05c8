/*
 * Checks the counting of shared pointers: handles made by MakeShareable own a count, handles built
 * directly from a pointer do not. When the last count goes, Destroy runs once, on the main thread,
 * and the pointer can't be shared again. The component at the end ties one such handle to the life
 * of a scene object.
 */
#include <gtest/gtest.h>

#include <thread>

#include "client/base/core/jobs/task_runner.h"
#include "client/base/util/sharedpointers/shared_pointer_component.h"
#include "tests/support/test_application.h"

namespace Kestrow::SDK::SharedPointers {
namespace {

class Picture : public SharedPointer<std::shared_ptr<int>> {
public:
    using SharedPointer::SharedPointer;
    std::int64_t GetSize() const override { return 100; }
    int destroyed = 0;

protected:
    void Destroy() override { ++destroyed; }
};
using Handle = SharedPointerHandle<Picture>;

std::shared_ptr<Picture> MakePicture() { return std::make_shared<Picture>(std::make_shared<int>(7)); }

TEST(SharedPointer, LivesUntilItsLastOwnerLetsGo) {
    const auto picture = MakePicture();
    std::vector<int> counts;
    // Runs after the count went down, so the list holds the remaining owners: 2 and 1 at the end
    // of the block, then 0.
    picture->OnDecrement = ISharedPointer::Callback::Free([&](ISharedPointer& p) { counts.push_back(p.RefCount()); });

    Handle first = Handle::MakeShareable(picture);
    {
        const Handle second = first, third = first.MakeShareable();
        EXPECT_EQ(picture->RefCount(), 3);
    }
    EXPECT_TRUE(first.IsValid());
    first.Release();
    // A handle gives its count back once; this second call must add nothing to the list.
    first.Release();
    EXPECT_EQ(counts, (std::vector<int>{2, 1, 0}));
    EXPECT_EQ(picture->destroyed, 1);
    // The value -1 marks a destroyed pointer and differs from 0, which a pointer without owners
    // has.
    EXPECT_EQ(picture->RefCount(), -1);
    EXPECT_FALSE(picture->Data());
    EXPECT_THROW(Handle::MakeShareable(picture), AlreadyDisposedException);
    EXPECT_FALSE(first.IsValid());
}

TEST(SharedPointer, IsDestroyedOnTheMainThreadWhereverItIsLetGo) {
    test_support::TestApplication app;
    // Creates the runner on this thread before another one needs it to pass work here.
    KestrowLib::TaskRunner::Instance();
    const auto picture = MakePicture();
    Handle owner = Handle::MakeShareable(picture);
    // The join ends the other thread before destroyed is read, so 0 means that the work is waiting
    // for Step.
    std::thread([&] { owner.Release(); }).join();
    EXPECT_EQ(picture->destroyed, 0);
    app.Step();
    EXPECT_EQ(picture->destroyed, 1);
}

TEST(SharedPointer, AHandleGivesBackOnlyWhatItTook) {
    const auto picture = MakePicture();
    const Handle owner = Handle::MakeShareable(picture);
    {
        Handle guest(picture);
        // A copy of a handle without a count has none either, so releasing it leaves the owner's
        // count at 1.
        Handle copy = guest;
        copy.Release();
    }
    EXPECT_EQ(picture->RefCount(), 1);
    // ReleaseAll spares a pointer that others own; the unowned one below, with count 0, is
    // destroyed.
    Handle(picture).ReleaseAll();
    EXPECT_TRUE(owner.IsValid());

    const auto unowned = MakePicture();
    Handle(unowned).ReleaseAll();
    EXPECT_EQ(unowned->destroyed, 1);
}

TEST(SharedPointerComponent, KeepsOneHandleForAsLongAsItsObjectLives) {
    engine::Application application({});
    const auto a = MakePicture(), b = MakePicture();
    engine::SceneObject& object = engine::SceneObject::Create("music");
    auto& component = object.Add<SharedPointerComponent>();
    component.SetPointerHandle(Handle::MakeShareable(a));
    // Setting the handle it already holds must not destroy the picture by releasing the old count
    // first.
    component.SetPointerHandle(component.PointerHandle());
    EXPECT_EQ(a->RefCount(), 1);
    component.SetPointerHandle(Handle::MakeShareable(b));
    EXPECT_EQ(a->destroyed, 1);
    object.DestroyNow();
    EXPECT_EQ(b->destroyed, 1);
}

}  // namespace
}  // namespace Kestrow::SDK::SharedPointers
