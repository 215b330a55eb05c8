#include "engine/ports/video_ads.h"

#include <gmock/gmock.h>

#include "engine/input/button.h"
#include "engine/register_types.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using Result = VideoAds::Result;
using testing::ElementsAre;

TEST(VideoAds, EndOnceWhateverHappens) {
    RegisterEngineTypes();
    test_support::TestApplication app;
    app.AddAsset("templates/video_ad.json", R"({"objects": [{"name": "Ad", "components": [
        {"class": "VideoAdStandIn", "seconds": 3, "count": "Count", "skip": "Skip", "fail": "Fail"}], "children": [
        {"name": "Count", "components": [{"class": "TextRenderer"}]},
        {"name": "Skip", "components": [{"class": "TapButton"}]},
        {"name": "Fail", "components": [{"class": "TapButton"}]}]}]})");
    app.AddAsset("scenes/match.json", R"({"objects": []})");
    VideoAds& ads = VideoAds::Current();
    std::vector<Result> results;
    int begun = 0;
    const auto show = [&] {
        ads.Show("rewardedVideo", Delegate<void()>::Free([&] { ++begun; }),
                 Delegate<void(Result)>::Free([&](Result result) { results.push_back(result); }));
    };
    show();
    EXPECT_THAT(std::exchange(results, {}), ElementsAre(Result::Failed)) << "nobody has started it";
    ads.Start("game", true);

    const auto tap = [&](const char* name) { app->Scenes().FindObject(name)->Get<TapButton>()->Tap(); };
    const struct {
        std::function<void()> act;
        Result result;
    } ways[] = {{[] {}, Result::Finished},
                {[&] { app->Scenes().Load("match"); }, Result::Finished},
                {[&] { tap("Skip"); }, Result::Skipped},
                {[&] { tap("Fail"); }, Result::Failed},
                {[&] { app->Get<Input>().PressKey(Key::Escape); }, Result::Skipped},
                {[&] { app->Scenes().FindObject("Ad")->DestroyNow(); }, Result::Failed}};
    for (const auto& [act, result] : ways) {
        EXPECT_EQ(ads.StateOf("rewardedVideo"), VideoAds::State::Ready);
        show();
        app.Step(60);
        EXPECT_EQ(ads.StateOf("rewardedVideo"), VideoAds::State::Waiting);
        show();
        EXPECT_THAT(std::exchange(results, {}), ElementsAre(Result::Failed)) << "one at a time";
        act();
        app.Step(150);
        EXPECT_THAT(std::exchange(results, {}), ElementsAre(result));
    }
    EXPECT_EQ(begun, int(std::size(ways)));
}

}  // namespace
}  // namespace engine
