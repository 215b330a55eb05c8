#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/screens/content/downloads/cache_controller.h"
#include "client/screens/content/downloads/download_cache.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "tests/content/content_test.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::CipherExt::GenerateFileName;
using test_support::ContentTest;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class DownloadsTest : public ContentTest {
protected:
    using TextureHandle = DownloadController::TextureHandle;

    struct Answer {
        std::string error;
        DownloadContent content;
    };

    static int WidthOf(const Answer& answer) {
        return answer.content.As<Kestrow::SDK::Graphics::TextureSharedPointer>().Data()->Data()->Width();
    }

    static DownloadController& Downloads() { return *DownloadController::Instance(); }
    std::string Url(const std::string& path) const { return backend.Url("/content/" + path); }

    /// The answer comes into the list.
    void Ask(const std::string& path, FileType type = FileType::texture, CacheType cache = CacheType::ExpireTime,
             const engine::Value& value = 3600) {
        if (!Downloads().Initialized()) Downloads().Initialize("Lobby");
        Downloads().Download(Url(path), type, cache, value,
                             {*this, [this](const std::string& error, const DownloadContent& content) {
                                  answers.push_back({error, content});
                              }});
    }
    /// Waits for the answer; empty when it was a success.
    std::string Fetch(const std::string& path, FileType type = FileType::texture,
                      CacheType cache = CacheType::ExpireTime, const engine::Value& value = 3600) {
        answers.clear();
        Ask(path, type, cache, value);
        EXPECT_TRUE(Until([&] { return !answers.empty(); })) << path;
        if (answers.empty()) answers.push_back({"no answer", {}});
        return answers.front().error;
    }
    std::vector<std::string> FilesOnDisk() const { return engine::FilesIn(folder / "data/download_cache/texture"); }

    std::vector<Answer> answers;
};

TEST_F(DownloadsTest, TakesTheNearestCopy) {
    Serve("coin.png", Png());
    ASSERT_EQ(Fetch("coin.png"), "");
    const TextureHandle shown = answers[0].content.As<Kestrow::SDK::Graphics::TextureSharedPointer>();
    ASSERT_TRUE(shown.IsValid());
    EXPECT_EQ(shown.Data()->Data()->Width(), 4);

    Ask("coin.png", FileType::texture, CacheType::None);
    ASSERT_EQ(answers.size(), 2u) << "what somebody shows is there at once";
    EXPECT_EQ(answers[1].content.handle.Data(), shown.Data());

    answers.clear();
    const std::weak_ptr<const void> picture = shown.Data()->Data();
    const_cast<TextureHandle&>(shown).Release();
    EXPECT_TRUE(picture.expired()) << "nobody shows it any more";
    EXPECT_EQ(Fetch("coin.png"), "");
    Pass(6);  // what the disk holds is written down

    Restart();
    EXPECT_EQ(Fetch("coin.png"), "");
    EXPECT_EQ(Requests("coin.png"), 1) << "the second start needs no server";

    answers.clear();
    clock->now += 3'600'000;
    EXPECT_EQ(Fetch("coin.png"), "");
    EXPECT_EQ(Requests("coin.png"), 2);
}

TEST_F(DownloadsTest, OneTransferServesAllWhoAsk) {
    Serve("coin.png", Png());
    Ask("coin.png", FileType::texture | FileType::PreloadOnly);
    Ask("coin.png");
    Ask("coin.png");
    ASSERT_TRUE(Until([&] { return answers.size() == 3; }));
    EXPECT_EQ(Requests("coin.png"), 1);
    for (const Answer& answer : answers) EXPECT_EQ(answer.error, "");
    ASSERT_TRUE(answers[2].content.handle.IsValid()) << "also those who came while it was only to be stored";

    const std::weak_ptr<const void> picture =
        answers[2].content.As<Kestrow::SDK::Graphics::TextureSharedPointer>().Data()->Data();
    answers.resize(2);
    EXPECT_FALSE(picture.expired());
    answers.clear();
    EXPECT_TRUE(picture.expired());
}

TEST_F(DownloadsTest, NothingHalfIsEverUsed) {
    using Kind = CallMishap::Kind;
    const struct {
        const char* name;
        CallMishap mishap;
    } troubles[] = {{"dropped", {.kind = Kind::Dropped}},
                    {"cut", {.kind = Kind::Cut, .bytes = 40}},
                    {"shorter than it says", {.kind = Kind::Misstated, .bytes = 40}},
                    {"refused", {.kind = Kind::Refused, .status = 503}},
                    {"a web page of the network", {.kind = Kind::WebPage}}};
    Serve("coin.png", Png(16, 16));
    std::string news;  // that can't be packed into a few bytes
    for (int i = 0; i < 50; ++i) news += GenerateFileName(std::to_string(i));
    Serve("news.txt", news);
    for (const auto& [name, mishap] : troubles) {
        SCOPED_TRACE(name);
        Faults().Set("*", mishap);
        EXPECT_NE(Fetch("coin.png", FileType::texture | FileType::RetryOnce, CacheType::Version), "");
        EXPECT_FALSE(answers[0].content.HasContent());
        const bool isNoticed = mishap.kind != Kind::Misstated && mishap.kind != Kind::WebPage;  // in a mere text
        if (isNoticed) {
            EXPECT_NE(Fetch("news.txt", FileType::textFile, CacheType::Version), "");
        }
        Faults().Clear();
        Pass(8);
        EXPECT_THAT(FilesOnDisk(), IsEmpty());
        EXPECT_EQ(Fetch("coin.png", FileType::texture, CacheType::SceneLifeTime), "");
        EXPECT_EQ(Fetch("news.txt", FileType::textFile, CacheType::SceneLifeTime), "");
        EXPECT_EQ(answers[0].content.text, news);
        answers.clear();
        Downloads().Initialize(name);
        Pass(8);
        EXPECT_THAT(FilesOnDisk(), IsEmpty()) << "they belonged to the former scene";
    }
}

TEST_F(DownloadsTest, AKillInTheMiddleOfADownloadLeavesNothing) {
    Serve("large.png", Png(200, 200));
    Faults().Set("*", {.kind = CallMishap::Kind::Stalled});
    Ask("large.png");
    ASSERT_TRUE(Until([&] { return !FilesOnDisk().empty(); }));
    EXPECT_THAT(answers, IsEmpty());
    const std::string half = folder / "data/download_cache/texture/" + FilesOnDisk().front();
    const std::string whole = half.substr(0, half.rfind('.'));
    std::filesystem::copy(half, folder / "copy");
    Restart();
    // The worst that a file system could make of it.
    std::filesystem::copy(folder / "copy", whole, std::filesystem::copy_options::overwrite_existing);
    std::filesystem::copy(folder / "copy", half, std::filesystem::copy_options::overwrite_existing);
    Faults().Clear();
    EXPECT_EQ(Fetch("large.png"), "");
    EXPECT_EQ(Requests("large.png"), 2);
    answers.clear();
    Pass(8);
    EXPECT_THAT(FilesOnDisk(), ElementsAre(std::filesystem::path(whole).filename().string()));
    EXPECT_EQ(Fetch("large.png"), "");
    EXPECT_EQ(Requests("large.png"), 2);
}

TEST_F(DownloadsTest, TriesAgainWhatMayComeLater) {
    constexpr int WebPage = 200;
    const struct {
        FileType type;
        int status;
        int tries;
    } cases[] = {{FileType::texture, 404, 10},
                 {FileType::texture, 403, 1},
                 {FileType::texture, 500, 1},
                 {FileType::texture, WebPage, 10},
                 {FileType::texture | FileType::RetryTwice, 503, 2},
                 {FileType::texture | FileType::RetryOnce, 503, 1},
                 {FileType::textFile, 503, 1},
                 {FileType::assetBundle, 503, 10}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const std::string path = "file" + std::to_string(i);
        SCOPED_TRACE(std::to_string(int(cases[i].type)) + " " + std::to_string(cases[i].status));
        const auto kind = cases[i].status == WebPage ? CallMishap::Kind::WebPage : CallMishap::Kind::Refused;
        Faults().Set("*", {.kind = kind, .status = cases[i].status});
        answers.clear();
        Ask(path, cases[i].type, CacheType::None);
        Settle();
        if (cases[i].tries > 2) {
            EXPECT_EQ(Requests(path), 1);
            Pass(0.75);
            EXPECT_EQ(Requests(path), 1) << "the second try waits for a second at least";
            Pass(1.5);
            EXPECT_EQ(Requests(path), 2) << "and for two at most";
        }
        Pass(cases[i].tries > 2 ? 80 : 6, 2);
        EXPECT_EQ(Requests(path), cases[i].tries);
        ASSERT_EQ(answers.size(), 1u);
        EXPECT_NE(answers[0].error, "");
    }
}

TEST_F(DownloadsTest, ServesTheUrgentFirst) {
    Faults().Set("*", {.kind = CallMishap::Kind::Stalled});
    const auto isAsked = [&](const std::string& path) { return Requests(path) > 0; };
    for (int i = 0; i < 6; ++i) Ask("normal" + std::to_string(i));
    Ask("low", FileType::textureLow);
    Ask("high", FileType::textureHigh);
    Settle();
    EXPECT_EQ(Downloads().ActiveRequests(), 5);
    EXPECT_EQ(Downloads().PendingRequests(), 3);
    EXPECT_FALSE(isAsked("normal5"));
    for (int i = 0; i < 7; ++i) Ask("bundle" + std::to_string(i), FileType::assetBundle, CacheType::None);
    EXPECT_EQ(Downloads().ActiveRequests(), 10) << "bundles may go beyond the limit, but not without end";
    EXPECT_EQ(Downloads().PendingRequests(), 5);

    // Without a byte for half a minute a transfer counts as failed.
    Faults().Clear();
    std::vector<std::string> order;
    Pass(31, 1);
    EXPECT_TRUE(isAsked("high"));
    Pass(40, 1);
    EXPECT_TRUE(isAsked("normal5"));
}

TEST_F(DownloadsTest, StartsNothingWhileAsleep) {
    Serve("coin.png", Png());
    Downloads().Sleep();
    Downloads().Sleep();
    Ask("coin.png");
    Downloads().Wakeup();
    Settle();
    EXPECT_EQ(Requests("*"), 0);
    Downloads().Wakeup();
    Downloads().Wakeup();  // once too often
    EXPECT_FALSE(Downloads().IsAsleep());
    EXPECT_TRUE(Until([&] { return answers.size() == 1; }));
}

TEST_F(DownloadsTest, AChangedPictureIsFetchedAnew) {
    Serve("avatar.png", Png(4, 4));
    ASSERT_EQ(Fetch("avatar.png", FileType::texture, CacheType::ExpireTimeMem), "");
    std::vector<std::string> cleared;
    const Events::EventDelegate<OnDownloadCacheCleared> onCleared(
        *this, [&](const OnDownloadCacheCleared& event) { cleared.push_back(event.FileName); });
    Events::GlobalEventManager::AddListener(onCleared);
    answers.clear();
    SceneTravel::Transition("Lobby", "Game");  // so that it has to come from the disk

    Serve("avatar.png", Png(8, 8));
    Ask("avatar.png");  // the old one is on its way
    Downloads().ClearFromCache(Url("avatar.png"));
    Downloads().ClearFromCache("");
    EXPECT_THAT(cleared, ElementsAre(GenerateFileName(Url("avatar.png"))));
    Ask("avatar.png", FileType::texture, CacheType::ExpireTimeMem);
    ASSERT_TRUE(Until([&] { return answers.size() == 2; }));
    EXPECT_TRUE(std::ranges::any_of(answers, [](const Answer& answer) { return WidthOf(answer) == 8; }));
    answers.clear();
    Pass(8);
    EXPECT_EQ(Requests("avatar.png"), 2);
    EXPECT_EQ(Fetch("avatar.png"), "");
    EXPECT_EQ(Requests("avatar.png"), 2) << "the new file wasn't deleted in place of the old one";
}

TEST_F(DownloadsTest, APictureThatChangesOnItsWayIsFetchedAnew) {
    std::string name;
    // Sometimes it comes too fast.
    for (int i = 0; name.empty() || !answers.empty(); ++i) {
        ASSERT_LT(i, 100);
        answers.clear();
        name = "avatar" + std::to_string(i) + ".png";
        Serve(name, Png(4, 4));
        Ask(name);
        ASSERT_TRUE(Until([&] { return Requests(name) == 1; }));
    }
    Serve(name, Png(8, 8));
    Downloads().ClearFromCache(Url(name));
    Ask(name);
    ASSERT_TRUE(Until([&] { return answers.size() == 2; }));
    for (const Answer& answer : answers) EXPECT_EQ(WidthOf(answer), 8);
    answers.clear();
    SceneTravel::Transition("Lobby", "Game");
    ASSERT_EQ(Fetch(name), "");
    EXPECT_EQ(WidthOf(answers[0]), 8);
    EXPECT_EQ(Requests(name), 2);
}

TEST_F(DownloadsTest, PicturesComeWithoutADisk) {
    Serve("coin.png", Png());
    Serve("news.txt", "news");
    Downloads().Initialize("Lobby");
    std::filesystem::remove_all(folder / "data/download_cache/texture");
    Write(folder / "data/download_cache/texture", "a file in place of the folder");
    EXPECT_EQ(Fetch("news.txt", FileType::textFile), "");
    EXPECT_EQ(answers[0].content.text, "news");
    ASSERT_EQ(Fetch("coin.png", FileType::texture, CacheType::ApplicationLifeTimeMem), "");
    EXPECT_TRUE(answers[0].content.handle.IsValid());
    const int requests = Requests("coin.png");
    EXPECT_EQ(Fetch("coin.png", FileType::texture, CacheType::ApplicationLifeTimeMem), "");
    EXPECT_EQ(Requests("coin.png"), requests) << "the memory still has it";
}

TEST_F(DownloadsTest, ATravelLetsGoOfWhatNobodyShows) {
    Serve("old.png", Png());
    Serve("kept.png", Png());
    ASSERT_EQ(Fetch("old.png", FileType::texture, CacheType::SceneLifeTimeMem), "");
    const auto old = answers[0].content.handle.Data();
    ASSERT_EQ(Fetch("kept.png", FileType::texture, CacheType::ExpireTimeMem), "");
    const auto kept = std::move(answers[0].content);
    answers.clear();
    EXPECT_TRUE(old->IsValid()) << "the memory holds it";

    SceneTravel::Transition("Lobby", "Game");
    EXPECT_FALSE(old->IsValid());
    EXPECT_TRUE(kept.handle.IsValid()) << "something that outlives the scene shows it";
    SceneTravel::Complete("Lobby", "Game");
    EXPECT_EQ(Fetch("kept.png"), "");
    EXPECT_EQ(Requests("kept.png"), 1);
    EXPECT_EQ(Fetch("old.png"), "");
    EXPECT_EQ(Requests("old.png"), 2) << "it belonged to the former scene";
}

TEST_F(DownloadsTest, KnowsWherePicturesAndTextsLie) {
    ASSERT_TRUE(Until([&] { return true; }));
    Downloads().Initialize("Lobby");
    int done = 0;
    const DownloadController::ImageCompletion onImage(*this, [&](bool, const TextureHandle&) { ++done; });
    const DownloadController::TextCompletion onText(*this, [&](bool, const std::string&) { ++done; });
    Faults().Set("*", {.kind = CallMishap::Kind::Refused, .status = 403});
    Downloads().DownloadImage("a/b/c.jpg", CacheType::None, {}, onImage, true);
    Downloads().DownloadImage("a/d/", CacheType::None, {}, onImage);
    Downloads().DownloadImage(Url("x.png"), CacheType::None, {}, onImage, true);
    Downloads().DownloadTextFile("texts/news", CacheType::None, {}, onText);
    Downloads().DownloadTextFile("texts/atlas.json", CacheType::None, {}, onText);
    ASSERT_TRUE(Until([&] { return done == 5; }));
    std::vector<std::string> paths;
    for (const auto& [path, count] : Faults().Requests()) paths.push_back(path);
    EXPECT_THAT(paths, ElementsAre("/content/a/b/c/mobilehd/image.png", "/content/a/b/c/mobilehd/imageEn.png",
                                   "/content/a/b/mobilehd/cEn.jpg", "/content/a/d/mobilehd/image.png",
                                   "/content/texts/atlas.json", "/content/texts/news.txt", "/content/x.png"));
    const engine::Table query = backend.Calls().front().query;
    EXPECT_EQ(query["version"], engine::Value("4"));
    for (const char* name : {"server_version", "game_version", "platform"}) EXPECT_TRUE(query.Contains(name)) << name;
}

TEST_F(DownloadsTest, ReadsNoFilesButThoseOfTheGame) {
    AddAsset("texts/about.txt", "about");
    Write(folder / "data/secret.txt", "secret");
    const auto read = [&](const std::string& url) {
        std::optional<std::string> answer;
        Downloads().DownloadTextFile(url, CacheType::None, {}, {*this, [&](bool success, const std::string& text) {
                                                                    answer = success ? text : "no";
                                                                }});
        EXPECT_TRUE(Until([&] { return answer.has_value(); }));
        return *answer;
    };
    const std::string assets = folder / "assets";
    EXPECT_EQ(read("file://" + assets + "/texts/about.txt"), "about");
    EXPECT_EQ(read("file://" + (folder / "data/secret.txt")), "no");
    EXPECT_EQ(read("FILE://" + (folder / "data/secret.txt")), "no");
    EXPECT_EQ(read(folder / "data/secret.txt"), "no");
    EXPECT_EQ(read("file://" + assets + "/../data/secret.txt"), "no");
}

// The files on the disk and what says how long they count.

class DownloadCacheTest : public ContentTest {
protected:
    void Put(const std::string& name, CacheType type, const std::string& value = {}) {
        Write(cache->PathOf(name, FileType::texture), "content");
        cache->UpdateCache(name, FileType::texture, type, value);
    }
    bool Has(const std::string& name) { return cache->CheckCache(name, FileType::texture); }
    void FlushNow() {
        cache->Flush(0);
        cache->Update(2, true);
    }
    void Reopen() {
        FlushNow();
        cache.emplace();
        cache->Initialize("Lobby");
    }
    engine::Table Stored() {
        return *engine::ParseJson(test_support::ReadFile(folder / "data/download_cache/cache.json"))
                    ->If<engine::Table>();
    }
    std::size_t FileCount() { return engine::FilesIn(folder / "data/download_cache/texture").size(); }

    std::optional<DownloadCache> cache = DownloadCache();
};

TEST_F(DownloadCacheTest, EachFileCountsAsLongAsItShould) {
    cache->Initialize("Lobby");
    engine::Application::Current().Get<engine::Preferences>().Set("num_sessions", 7);
    const auto putAll = [&] {
        Put("hour", CacheType::ExpireTime, "3600");
        Put("run", CacheType::ApplicationLifeTimeMem);
        Put("scene", CacheType::SceneLifeTime);
        Put("version", CacheType::Version);
        Put("senseless", CacheType::ExpireTime, "soon");
    };
    const auto valid = [&] {
        std::string names;
        for (const char* name : {"hour", "run", "scene", "version", "senseless"})
            if (Has(name)) names += std::string(name) + " ";
        return names;
    };
    putAll();
    Reopen();
    EXPECT_EQ(valid(), "hour run scene version ");
    EXPECT_EQ(*Stored()["cache_texture"].If<engine::Table>()->Find("run")->If<engine::Table>(),
              (engine::Table{{"type", "ApplicationLifeTimeMem"}, {"value", "7"}}));
    clock->now += 3'000'000;
    cache->UpdateCache("hour", FileType::texture, CacheType::ExpireTime, "3600");
    clock->now += 3'000'000;
    EXPECT_EQ(valid(), "hour run scene version ") << "its hour began anew when it was used";
    clock->now += 600'000;
    EXPECT_EQ(valid(), "run scene version ");
    cache->Initialize("Game");
    EXPECT_EQ(valid(), "run version ");
    engine::Application::Current().Get<engine::Preferences>().Set("num_sessions", 8);
    EXPECT_EQ(valid(), "version ");
    Reopen();
    FlushNow();
    EXPECT_EQ(FileCount(), 1u) << "the others are deleted";
}

TEST_F(DownloadCacheTest, DropsWhatItCantTrust) {
    cache->Initialize("Lobby");
    Put("good", CacheType::Version);
    FlushNow();
    const auto good = Stored();
    const struct {
        const char* name;
        std::string descriptor;
        bool isKept;
    } cases[] = {
        {"as it was", engine::WriteJson(good).value(), true},
        {"an older format", "{\"version\": 3, \"cache_texture\": {\"good\": {\"type\": \"InMemory\"}}}", false},
        {"half a file", engine::WriteJson(good).value().substr(0, 60), false},
        {"other kinds of values", "{\"version\": 4, \"cache_texture\": [1]}", false},
        {"an unknown type", "{\"version\": 4, \"cache_texture\": {\"good\": {\"type\": \"Forever\"}}}", false}};
    for (const auto& [name, descriptor, isKept] : cases) {
        SCOPED_TRACE(name);
        Write(cache->PathOf("good", FileType::texture), "content");
        Write(folder / "data/download_cache/cache.json", descriptor);
        Write(folder / "data/download_cache/junk/file", "?");
        Write(folder / "data/download_cache/Texture/file", "?");
        cache.emplace();
        cache->Initialize("Lobby");
        EXPECT_EQ(Has("good"), isKept);
        FlushNow();
        EXPECT_EQ(FileCount(), isKept ? 1u : 0u);
        EXPECT_EQ(Stored()["version"].ToInt64(), 4);
        EXPECT_FALSE(engine::FolderExists(folder / "data/download_cache/junk"));
        EXPECT_TRUE(engine::FolderExists(folder / "data/download_cache/Texture"));
    }
    Put("empty", CacheType::Version);
    Write(cache->PathOf("empty", FileType::texture), "");
    EXPECT_FALSE(Has("empty")) << "a loss of power leaves such files";
}

TEST_F(DownloadCacheTest, DeletesLittleByLittleAndNeverWhatIsWantedAgain) {
    cache->Initialize("Lobby");
    cache->PurgeRate = 5;
    for (char name = 'a'; name <= 'j'; ++name) Put({name}, CacheType::Version);
    for (char name = 'a'; name <= 'j'; ++name) cache->RemoveCache({name}, FileType::texture, true);
    Put("j", CacheType::Version);
    cache->Flush(0);
    cache->Update(5, false);
    EXPECT_EQ(FileCount(), 10u) << "not while something is being downloaded";
    cache->Update(0, true);
    EXPECT_EQ(FileCount(), 4u);
    EXPECT_TRUE(Has("j"));
    cache->Update(5, true);
    EXPECT_EQ(FileCount(), 1u) << "the rest goes without being asked for";
}

TEST_F(DownloadCacheTest, GoesOnWithoutADisk) {
    Write(folder / "data/download_cache", "a file in place of the folder");
    cache->Initialize("Lobby");
    EXPECT_TRUE(cache->HasDiskErrors());
    EXPECT_FALSE(Has("good"));
    FlushNow();
    std::filesystem::remove(folder / "data/download_cache");
    cache->Initialize("Game");
    EXPECT_FALSE(cache->HasDiskErrors());
    Put("good", CacheType::Version);
    EXPECT_TRUE(Has("good"));
}

TEST_F(DownloadCacheTest, KeepsOtherThingsForThePlayerToo) {
    const std::string base = CacheController::GetDownloadBasePath();
    EXPECT_EQ(CacheController::LoadCacheDescriptor(), engine::Table());
    ASSERT_TRUE(CacheController::CreateDirectory(base + "/chats"));
    EXPECT_TRUE(CacheController::SaveCacheDescriptor({{"chats", 3}}));
    const engine::Table stored = CacheController::LoadCacheDescriptor();
    EXPECT_EQ(stored["touched"].ToInt64(), clock->now / 1000);
    EXPECT_EQ(stored["game_version"].ToInt64(), -1);
    EXPECT_EQ((*stored["meta"].If<engine::Table>())["chats"].ToInt64(), 3);
    Write(base + "/file", "");
    EXPECT_FALSE(CacheController::CreateDirectory(base + "/file/chats"));
    EXPECT_FALSE(CacheController::SaveDescriptor({}, base + "/none/cache.json"));
}

}  // namespace
}  // namespace KestrowLib
