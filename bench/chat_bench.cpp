// What a talk of 2,000 lines costs in a frame: at rest, and while it is flung from end to end.

#include "bench/frames_of_list.h"
#include "client/features/chat/lines/message_list.h"
#include "tests/support/picture_downloads.h"

namespace {

using namespace KestrowLib;

// Differs from its base class in one point only: where the row template is loaded from.
class TalkList : public ChatMessagePooledList {
public:
    static void Describe(engine::ClassBuilder<TalkList>& type) { type.Base<ChatMessagePooledList>(); }

protected:
    engine::Task<UI::UIWidgetManager::Loaded> LoadElementTemplate() override {
        UI::UIWidgetManager::Loaded loaded;
        loaded.original = engine::Application::Current().Assets().Load<engine::SceneObject>(
            "templates/chats/chatmessagepooledelement");
        // InitPool takes the raw pointer out of loaded.original, so the template has to be loaded
        // first. With no co_await in the body, nothing is waited for between the two steps.
        loaded.pool =
            SceneObjectPool::Instance()->InitPool(loaded.original.get(), {15, -1, PoolBehaviorType::UIDefault});
        co_return loaded;
    }
};

std::shared_ptr<ChatMessageListProvider> Say(int lines) {
    const char* const words[] = {"Good luck!", "مرحبًا! من يلعب جولة سريعة؟",
                                 "I'm at the table with the garden, and there is a seat left for whoever comes first."};
    auto talk = std::make_shared<ChatMessageListProvider>(0);
    for (int i = 0; i < lines; ++i)
        talk->Add(ChatMessageItemFactory::CreateUser(1 + i % 2, "Ada", words[i % std::size(words)]));
    return talk;
}

void Measure(benchmark::State& state, bool isScrolling) {
    test_support::GameScreen screen;
    // Both services are injected before the list is added to the screen, so that they can be
    // resolved from its creation on.
    IOC::ActiveContainer::Inject<Settings::IFeatureService>(std::make_shared<Settings::FeatureService>());
    IOC::ActiveContainer::Inject<Kestrow::SDK::Services::Http::IDownloaderService>(
        std::make_shared<test_support::PictureDownloads>());
    auto& list = screen.Add("templates/widgets/list", {}).Add<TalkList>();
    list.SetData(Say(2'000));
    MeasureFrames(state, screen, list, isScrolling);
}

BENCHMARK_CAPTURE(Measure, at_rest, false);
BENCHMARK_CAPTURE(Measure, scrolling, true);

}  // namespace
