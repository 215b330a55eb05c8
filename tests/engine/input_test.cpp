/*
 * Checks who gets the back key. Handlers are asked from the newest to the oldest until one takes
 * the key; only if none does is it seen as an ordinary key press. The test presses Escape again
 * and again while windows come, go, remove each other and throw, and reads the order of the
 * questions from a string of their names.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

#include "tests/support/console_capture.h"

namespace engine {
namespace {

// Registers itself and never takes itself off the list; the test expects a destroyed window not to
// be asked again.
struct Window : Tracked {
    Window(Input& input, std::string& asked, char name, bool takes)
        : input(input), asked(asked), name(name), takes(takes) {
        input.OnBack(Delegate<bool()>::Of<&Window::Back>(this));
    }
    bool Back() {
        // The name is noted before anything else, so a handler that throws is recorded too.
        asked += name;
        if (closes) input.RemoveOnBack(Delegate<bool()>::Of<&Window::Back>(closes));
        if (name == 'x') throw std::runtime_error("no way back");
        return takes;
    }
    Input& input;
    std::string& asked;
    char name;
    bool takes;
    Window* closes = nullptr;
};

TEST(BackKey, GoesToTheNewestThatTakesItAndToNobodyElse) {
    Input input;
    std::string asked;
    const auto press = [&] {
        asked.clear();
        input.PressKey(Key::Escape);
        // A pressed key counts only from the next frame on.
        input.BeginFrame(0);
        return input.WentDown(Key::Escape);
    };
    EXPECT_TRUE(press());  // nobody is there: whoever looks at keys sees it
    Window match(input, asked, 'm', true), hidden(input, asked, 'h', false);
    auto question = std::make_unique<Window>(input, asked, 'q', true);
    EXPECT_FALSE(press());
    EXPECT_EQ(asked, "q");
    EXPECT_TRUE(input.WentBack()) << "for those who only count";
    question = nullptr;
    EXPECT_FALSE(press());
    EXPECT_EQ(asked, "hm");
    // From now on this window removes the older one in the middle of being asked. That one must
    // then not be asked in the same round.
    hidden.closes = &match;
    EXPECT_TRUE(press());
    EXPECT_EQ(asked, "h");

    const test_support::ConsoleCapture console;
    // Throwing counts as not taking the key, in spite of takes, and the next handler still gets
    // its turn.
    Window faulty(input, asked, 'x', true);
    EXPECT_TRUE(press());
    EXPECT_EQ(asked, "xh");
    EXPECT_EQ(console.Lines().size(), 1u);

    input.BeginFrame(0);
    EXPECT_FALSE(input.WentDown(Key::Escape));
}

}  // namespace
}  // namespace engine
