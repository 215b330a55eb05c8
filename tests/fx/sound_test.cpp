#include <gtest/gtest.h>

#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/fx/sound/common_sfx.h"
#include "client/screens/fx/sound/shouter.h"
#include "client/screens/fx/sound/shouter_bank_from_bundle.h"
#include "client/screens/legacy_ui/effects/sound_nodes.h"
#include "client/subsystems.h"
#include "tests/support/files.h"

namespace KestrowLib {
namespace {

using engine::AudioSource;
using TandrelRudivirod::Application::Shouter::ZuruvevShouter;
using TandrelRudivirod::Application::Shouter::ZuruvevShouterKeys;

/// The game's own sounds, on a device without a loudspeaker.
class Sounds : public testing::Test {
protected:
    Sounds() : audio(*AudioManager::Instance()), shouter(ZuruvevShouter::Instance()) { Run(0.1f); }

    void Run(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.05f) app.Step(0.05);
    }
    std::vector<AudioSource*> Playing() const {
        std::vector<AudioSource*> playing = audio.Object().GetAll<AudioSource>();
        std::erase_if(playing, [](const AudioSource* source) { return !source->IsPlaying(); });
        return playing;
    }
    /// "background-game 0.3, …": what is heard.
    std::string Heard() const {
        std::string heard;
        for (const AudioSource* source : Playing())
            if (source->Volume() > 0)
                heard += source->Clip()->Name() + " " + std::to_string(source->Volume()).substr(0, 4) + ", ";
        return heard;
    }
    static IShouter::OnFinished Note(std::string& log, std::string word) {
        return IShouter::OnFinished::Free([&log, word = std::move(word)] { log += word; });
    }

    static inline const bool areTypesKnown = (RegisterTypes(), true);
    test_support::TemporaryFolder folder;
    engine::Application app{{.assets = "assets", .data = folder / "data"}};
    AudioManager& audio;
    IShouter& shouter;
};

TEST_F(Sounds, EveryNamedSoundIsThereAndKeysIgnoreCase) {
    for (const auto& key : Extensions::MiscExt::EnumNames<CommonShouterKeys>()) EXPECT_TRUE(shouter.HasShout(key));
    for (const auto& key : Extensions::MiscExt::EnumNames<ZuruvevShouterKeys>()) {
        EXPECT_TRUE(shouter.HasShout(key)) << key;
        EXPECT_TRUE(IShouter::Current().Shout(key)) << key;
    }
    EXPECT_EQ(ShoutKey(ZuruvevShouterKeys::DiceRoll).Text(),
              "tandrelrudivirod.application.shouter.zuruvevshouterkeys.diceroll");
    EXPECT_EQ(ShoutKey(CommonSFXKeys::SFX_030).Text(), "kestrowlib.commonsfxkeys.sfx_030");
    EXPECT_TRUE(shouter.HasShout("KestrowLib.CommonShouterKeys.ButtonClick"));
    EXPECT_FALSE(shouter.HasShout(CommonSFXKeys::SFX_030));
}

/// Nobody hears the others.
TEST_F(Sounds, AllOfAMatchAreListedByTheServer) {
    const std::string listed = test_support::ReadFile("sandbox/data/global_properties.json");
    for (const auto& name : Extensions::MiscExt::EnumNames<ZuruvevShouterKeys>(false, false))
        EXPECT_NE(listed.find("{\"uid\": \"" + name + "\", \"enabled\": true}"), listed.npos) << name;
}

TEST_F(Sounds, LobbyAndMatchMusicCrossOver) {
    EXPECT_TRUE(shouter.ShoutMusic(CommonShouterKeys::BackgroundMusic, -1));
    Run(1.1f);
    EXPECT_EQ(Heard(), "background 0.30, ");
    const auto* lobby = shouter.GetCurrentMusic();
    shouter.ShoutMusic(CommonShouterKeys::BackgroundMusic, -1);
    Run(0.1f);
    EXPECT_EQ(shouter.GetCurrentMusic(), lobby) << "the same music goes on";

    shouter.ShoutMusic(CommonShouterKeys::BackgroundMusicGame, -1);
    Run(0.1f);
    EXPECT_EQ(Playing().size(), 2u);
    Run(1.1f);
    EXPECT_EQ(Heard(), "background-game 0.30, ");

    shouter.ShoutMusic(CommonShouterKeys::BackgroundMusicGame, 0.6f);
    Run(1.1f);
    EXPECT_EQ(Heard(), "background-game 0.60, ");
    shouter.EnableMusic(false);
    EXPECT_TRUE(shouter.ShoutMusic(CommonShouterKeys::BackgroundMusic, -1));
    Run(0.5f);
    EXPECT_EQ(Playing().size(), 0u);
}

TEST_F(Sounds, MusicThatIsOffGoesOnInSilenceWithOneSource) {
    shouter.ShoutMusic(CommonShouterKeys::BackgroundMusic, -1);
    Run(1.1f);
    audio.SetMusicEnabled(false);
    Run(1.1f);
    EXPECT_EQ(Heard(), "");
    for (int match = 0; match < 10; ++match) {
        shouter.ShoutMusic(CommonShouterKeys::BackgroundMusicGame, -1);
        Run(0.2f);
        shouter.ShoutMusic(CommonShouterKeys::BackgroundMusic, -1);
        Run(0.2f);
        EXPECT_EQ(Playing().size(), 1u);
    }
    audio.SetMusicEnabled(true);
    Run(1.1f);
    EXPECT_EQ(Heard(), "background 0.30, ");

    audio.Mute();
    audio.SetMusicEnabled(false);
    audio.UnMute();
    Run(1.1f);
    EXPECT_EQ(Heard(), "") << "also when it was switched off while nothing could fade";
}

TEST_F(Sounds, EffectsFollowTheirSwitchAndTheMute) {
    audio.PlayIntroTheme();
    auto* const loop = shouter.ShoutLoop(CommonShouterKeys::CoinsLoop, 0.4f);
    shouter.Shout(ZuruvevShouterKeys::Victory);
    EXPECT_EQ(Heard(), "kestrow-intro 0.50, coins_loop 0.40, victory 0.50, ");
    audio.SetSfxEnabled(false);
    EXPECT_EQ(Heard(), "kestrow-intro 0.50, ") << "it is never cut short";
    EXPECT_TRUE(loop->IsPlaying());
    EXPECT_FALSE(shouter.Shout(ZuruvevShouterKeys::Victory));
    EXPECT_FALSE(audio.PlaySound("btn-click", true));
    audio.SetSfxEnabled(true);
    EXPECT_EQ(loop->Volume(), 0);
    audio.PlayFade(loop, 0, 0.4f);
    Run(0.5f);
    audio.SetSfxEnabled(false);
    Run(0.6f);
    EXPECT_EQ(loop->Volume(), 0) << "one that was about to come in stays out";
    audio.SetSfxEnabled(true);

    audio.Mute();
    audio.Mute();
    audio.UnMute();
    EXPECT_FALSE(audio.PlaySound("btn-click", true));
    audio.ClearMute();
    EXPECT_TRUE(audio.PlaySound("btn-click", true));
    EXPECT_FALSE(audio.PlaySound("nothing", true));
}

TEST_F(Sounds, AnHourOfPlayNeverRunsOutOfVoices) {
    std::size_t most = 0;
    for (int match = 0; match < 12; ++match) {
        shouter.ShoutMusic(match % 2 ? CommonShouterKeys::BackgroundMusic : CommonShouterKeys::BackgroundMusicGame, -1);
        for (int turn = 0; turn < 100; ++turn) {
            shouter.ShoutLoop(ZuruvevShouterKeys::TimeRunning, -1);
            shouter.Shout(ZuruvevShouterKeys::DiceRoll);
            shouter.Shout(CommonShouterKeys::CoinsAdded, {}, -1, true);
            for (int step = 0; step < 6; ++step) {
                EXPECT_TRUE(shouter.Shout(ZuruvevShouterKeys::PawnMovement01));
                app.Step(0.25);
            }
            shouter.StopShoutLoop(ZuruvevShouterKeys::TimeRunning, true, 0.25f);
            app.Step(1.5);
            most = std::max(most, audio.Object().GetAll<AudioSource>().size());
        }
        SceneTravel::Complete("GameScene", "LobbyScene");
    }
    EXPECT_LT(most, 20u);
    Run(3);
    EXPECT_EQ(app.Get<engine::Audio>().CountVoices(), 1u) << "the music";
    EXPECT_EQ(audio.Object().GetAll<AudioSource>().size(), 1u);
}

TEST_F(Sounds, QueuedShoutsFollowOneAnotherWhateverFails) {
    std::string log;
    const auto queue = [&](const ShoutKey& key, const std::string& name) {
        using Played = decltype(QueuedShout::onPlayed);
        using Finished = decltype(QueuedShout::onFinished);
        shouter.QueueShout({.Shout = key,
                            .onPlayed = Played::Free(
                                [&log, name](const QueuedShout&, AudioSource* s) { log += name + (s ? "+" : "?"); }),
                            .onFinished = Finished::Free([&log, name](const QueuedShout&) {
                                log += name + "-";
                                if (name == "a") throw std::runtime_error("a listener that fails");
                            })});
    };
    queue(CommonShouterKeys::Welcome, "a");
    queue("nobody.knows.this", "b");
    queue(CommonShouterKeys::WelcomeGame, "c");
    EXPECT_EQ(log, "a+");
    Run(0.3f);
    EXPECT_EQ(log, "a+");
    Run(10);
    EXPECT_EQ(log, "a+a-b-c+b?c-");

    log.clear();
    shouter.Shout("nobody.knows.this", Note(log, "at once"));
    EXPECT_EQ(log, "at once");
}

/// One clip for a button, as content from outside brings it.
class OtherBank : public ShouterBankFromResources {
    bool IsGameBank() const override { return true; }
    bool InitBank() override {
        AddToBank(CommonShouterKeys::ButtonClick, {"refused"});
        return true;
    }
};

TEST_F(Sounds, TheLastBankOfAKeyCountsWhileItIsThere) {
    const auto bank = std::make_shared<OtherBank>();
    EXPECT_TRUE(shouter.RegisterBank(bank));
    EXPECT_FALSE(shouter.RegisterBank(bank));
    EXPECT_EQ(shouter.Shout(CommonShouterKeys::ButtonClick)->Clip()->Name(), "refused");
    engine::Ref<AudioSource> loop = shouter.ShoutLoop("KESTROWLIB.CommonShouterKeys.ButtonClick", -1);
    EXPECT_TRUE(shouter.UnregisterBank(bank));
    Run(0.5f);
    EXPECT_FALSE(loop) << "its loops end with the bank";
    EXPECT_EQ(shouter.Shout(CommonShouterKeys::ButtonClick)->Clip()->Name(), "btn-click");
    EXPECT_FALSE(shouter.UnregisterBank(bank));
    EXPECT_EQ(bank->GetSoundResourcePath(CommonShouterKeys::ButtonClick, 0), "") << "it has let go of its table";
}

TEST_F(Sounds, ABundleServesTheKeysWhoseClipsItHas) {
    auto& object = engine::SceneObject::Create("bundle");
    auto& bundle = object.Add<TandrelRudivirod::Application::Shouter::ZuruvevShouterBankBundle>();
    const auto bank = std::make_shared<CommonShouterBankFromBundle>(&bundle);
    EXPECT_FALSE(shouter.RegisterBank(bank)) << "it has no clips";
    EXPECT_FALSE(shouter.RegisterBank(std::make_shared<CommonShouterBankFromBundle>(nullptr)));

    const auto packaged = CommonShouterBankFromBundle::CreateOrNull("templates/sounds/rudivirod");
    EXPECT_TRUE(shouter.RegisterBank(packaged));
    EXPECT_EQ(packaged->GetNumClipsForShout(ProgressSFXKeys::PROGRESS_001), 6);
    EXPECT_EQ(shouter.Shout(ProgressSFXKeys::PROGRESS_001, 4)->Clip()->Name(), "pawn_hop_5");
    EXPECT_FALSE(shouter.Shout(ProgressSFXKeys::PROGRESS_001, 6));
}

TEST_F(Sounds, TheContentOfASceneBringsSoundsAndTakesThemAway) {
    const auto holder = Redirector::LoadResource<engine::SceneObject>("templates/sounds/rudivirod");
    auto& unloaded = engine::SceneObject::Create("unloaded");
    unloaded.Add<BundleDescriptor>().Audios = holder->Get<BundleDescriptor>()->Audios;
    unloaded.Add<TandrelRudivirod::Application::Shouter::ZuruvevShouterBankBundle>();
    ISceneSounds::Current().Open({"no_such_bundle"}, {unloaded.shared_from_this(), holder, nullptr});
    const auto bank = shouter.GetShouterBank(CommonShouterKeys::Welcome);
    unloaded.Get<ShouterBankBundle>()->Unregister();  // ahead of the rest
    ISceneSounds::Current().Release();
    EXPECT_TRUE(shouter.GetShouterBank(CommonShouterKeys::Welcome));
    EXPECT_NE(shouter.GetShouterBank(CommonShouterKeys::Welcome), bank) << "that which came with the game";
}

TEST_F(Sounds, TheOlderMusicPlaysAPieceByItsFile) {
    EXPECT_FALSE(audio.PlayBackgroundMusic(""));
    EXPECT_FALSE(audio.PlayBackgroundMusic("Common/Audio/nothing"));
    EXPECT_TRUE(audio.PlayBackgroundMusic("rudivirod/Audio/background.ogg", 0.2f));
    Run(1.1f);
    EXPECT_TRUE(audio.PlayBackgroundMusic("rudivirod/Audio/musicWheel"));
    Run(1.1f);
    EXPECT_EQ(Heard(), "musicWheel 0.30, ");
    audio.StopBackgroundMusic();
    Run(0.5f);
    EXPECT_FALSE(audio.IsBackgroundPlaying());
    EXPECT_TRUE(audio.PlayBackgroundMusic("rudivirod/Audio/musicWheel"));
    Run(1.1f);
    EXPECT_EQ(Heard(), "musicWheel 0.30, ");
}

TEST_F(Sounds, ANodesMusicRepeatsAndItsEffectsDont) {
    for (const bool isEffect : {true, false}) {
        auto& node = engine::SceneObject::Create("jukebox").Add<AudioNode>();
        node.Init("background", false, isEffect);
        node.SwitchToOther("nothing", "victory", 0.7f);
        EXPECT_EQ(Heard(), "victory 0.70, ");
        EXPECT_EQ(node.source()->IsLooping(), !isEffect);
        node.SwitchToOther("nothing");
        EXPECT_EQ(Heard(), "victory 0.70, ") << "it keeps what it has";
        node.Stop();
    }
}

}  // namespace
}  // namespace KestrowLib
