/*
 * Drives the update callbacks through real application frames and compares the order of the calls
 * as text. A handler adds its letter in the main pass and the lower-case letter in the late pass,
 * so BAc reads as B, then A, then the late c. Frame clears the text, steps the application once
 * and returns what was written.
 */
#include "client/base/core/behaviour/update_handlers.h"

#include <gmock/gmock.h>

#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

class Handler : public IUpdateHandler {
public:
    Handler(std::string& log, char name, int order = 0) : log_(log), name_(name), order_(order) {}

    void HandleUpdate() override {
        log_ += name_;
        if (onUpdate) onUpdate();
    }
    void HandleLateUpdate() override { log_ += char(std::tolower(name_)); }
    int GetUpdateOrder() const override { return order_; }
    bool CanUpdate() const override { return canUpdate; }

    std::function<void()> onUpdate;
    bool canUpdate = true;

private:
    std::string& log_;
    char name_;
    int order_;
};

class UpdateHandlersTest : public testing::Test {
protected:
    std::string Frame() {
        log_.clear();
        app_.Step();
        return log_;
    }

    test_support::TestApplication app_;
    std::string log_;
    Handler a_{log_, 'A'}, b_{log_, 'B', 5}, c_{log_, 'C', 9};
};

TEST_F(UpdateHandlersTest, CallsThoseWithPriorityFirstAndEachOnceInAPass) {
    UpdateHandlers::RegisterUpdateCallback(a_);
    UpdateHandlers::RegisterUpdateCallback(b_);
    // Registering again moves a handler instead of adding a second entry: b goes to the priority
    // group here and back behind a further down.
    UpdateHandlers::RegisterUpdateCallbackPriotity(b_);
    UpdateHandlers::RegisterUpdateCallback(c_, true);
    EXPECT_EQ(Frame(), "BAc");
    UpdateHandlers::RegisterUpdateCallback(b_);
    EXPECT_EQ(Frame(), "ABc");
    UpdateHandlers::UnregisterUpdateCallback(c_);
    b_.canUpdate = false;
    EXPECT_EQ(Frame(), "A");
}

TEST_F(UpdateHandlersTest, SortsWhenTheLastRegistrationAsksForIt) {
    UpdateHandlers::RegisterUpdateCallbackPriotity(b_);
    // With sorting the higher order comes first, so c with 9 precedes b with 5.
    UpdateHandlers::RegisterUpdateCallbackPriotity(c_, false, true);
    EXPECT_EQ(Frame(), "CB");
    UpdateHandlers::UnregisterUpdateCallback(c_);
    UpdateHandlers::RegisterUpdateCallbackPriotity(c_, false, true);
    // This registration doesn't ask for sorting, so the calls follow the order of registration: b,
    // c, a.
    UpdateHandlers::RegisterUpdateCallbackPriotity(a_);
    EXPECT_EQ(Frame(), "BCA");
}

TEST_F(UpdateHandlersTest, LeavesAPassAsItBegan) {
    auto dying = std::make_unique<Handler>(log_, 'D');
    // b is removed and c added while the pass runs, and both changes show from the next frame on,
    // but the destroyed handler is skipped at once.
    a_.onUpdate = [&] {
        UpdateHandlers::UnregisterUpdateCallback(b_);
        UpdateHandlers::RegisterUpdateCallback(c_);
        dying.reset();
    };
    for (Handler* handler : {&a_, &b_, dying.get()}) UpdateHandlers::RegisterUpdateCallback(*handler);
    EXPECT_EQ(Frame(), "AB");
    EXPECT_EQ(Frame(), "AC");
}

TEST_F(UpdateHandlersTest, KeepsAHandlerThatFailsAsLongAsItLives) {
    // The exception lands in the application's error list, once a frame, and neither stops b nor
    // removes a.
    a_.onUpdate = [] { throw engine::EngineException("broken"); };
    UpdateHandlers::RegisterUpdateCallback(a_);
    UpdateHandlers::RegisterUpdateCallback(b_);
    EXPECT_EQ(Frame(), "AB");
    EXPECT_EQ(Frame(), "AB");
    EXPECT_EQ(app_.errors.size(), 2u);
}

}  // namespace
}  // namespace KestrowLib
