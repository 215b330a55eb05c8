#include <SDL_hints.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/audio/audio_source.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using test_support::TestApplication;

std::shared_ptr<AudioClip> Load(const std::string& name) {
    return AudioClip::Decode(name, test_support::ReadFile("assets/rudivirod/Audio/" + name + ".ogg"));
}

/// A second of silence: frames of 128 kilobits without any coefficients.
std::string SilentMpeg() {
    std::string file;
    for (int frame = 0; frame < 38; ++frame) file += "\xFF\xFB\x90\x44" + std::string(413, '\0');
    return file;
}

TEST(Audio, KnowsItsClipsAndRefusesWhatIsNone) {
    TestApplication app;
    const auto roll = Load("dice_roll");
    EXPECT_NEAR(roll->Length(), 0.73f, 0.01f);
    const auto downloaded = AudioClip::Decode("theme", SilentMpeg());
    ASSERT_TRUE(downloaded);
    EXPECT_NEAR(downloaded->Length(), 1, 0.05f);
    EXPECT_FALSE(AudioClip::Decode("page", "<html>not found</html>"));
    EXPECT_FALSE(AudioClip::Decode("cut", "OggS"));
    EXPECT_FALSE(app->Assets().Load<AudioClip>("sounds/missing"));
}

TEST(Audio, TakesItsTimeWithoutADevice) {
    TestApplication app;
    auto& source = SceneObject::Create("die").Add<AudioSource>();
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "it has no clip";
    source.SetClip(Load("dice_roll"));
    source.Play();
    app.Step(30);
    EXPECT_TRUE(source.IsPlaying());
    app->Pause(true);
    app.Step(60);
    EXPECT_TRUE(source.IsPlaying());
    app->Pause(false);
    app.Step(20);
    EXPECT_FALSE(source.IsPlaying());

    source.SetLooping(true);
    source.Play();
    app.Step(600);
    EXPECT_TRUE(source.IsPlaying());
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    app.Step(2);
    EXPECT_EQ(app->Get<Audio>().CountVoices(), 0u);
}

TEST(Audio, PlaysOnADeviceOfItsOwnTime) {
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    TestApplication app;
    ASSERT_TRUE(app->Get<Audio>().Open());
    auto& source = SceneObject::Create("die").Add<AudioSource>();
    auto& music = SceneObject::Create("music").Add<AudioSource>();
    music.SetClip(AudioClip::Decode("theme", SilentMpeg()));
    music.SetLooping(true);
    music.Play();
    source.SetClip(Load("pawn_hop_1"));
    source.Play();
    for (int i = 0; i < 500 && source.IsPlaying(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_TRUE(music.IsPlaying());
    app.Step();
    EXPECT_EQ(app->Get<Audio>().CountVoices(), 1u);
}

}  // namespace
}  // namespace engine
