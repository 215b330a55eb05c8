#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/screens/content/pictures/graphic_resources_data.h"
#include "client/screens/content/texts/localized_sprite.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/servers/settings/i_locale_settings.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/graphics.h"
#include "tests/support/picture_downloads.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Services::Http::IDownloaderService;

struct Endpoints : IBackendWebServiceEndpointResolverService {
    std::string ResolveEndpoint(BackendWebService) const override { return "http://faces"; }
    bool IsSecureUrl(const std::string&) const override { return false; }
};

class PicturesTest : public test_support::GraphicsTest {
protected:
    PicturesTest() {
        RegisterTypes();
        test_support::StartServices({});
        IOC::ActiveContainer::Inject<IDownloaderService>(downloads);
        IOC::ActiveContainer::Inject<IBackendWebServiceEndpointResolverService>(std::make_shared<Endpoints>());
        app.AddAsset("scenes/picture.json",
                     R"({"objects": [{"name": "Box", "rect": {"size": [100, 100]}, "components": [
            {"class": "SpriteRenderer", "color": "#FF0000"}, {"class": "AvatarRemoteImage", "fadeTime": 0}]}]})");
        image = app->Scenes().LoadNow("picture")->Find("Box")->Get<AvatarRemoteImage>();
        app.Step();
    }
    ~PicturesTest() override { IOC::ActiveContainer::RemoveAll(); }

    void Ask(const std::string& resource) {
        image->SetSprite(resource, {*image, [this, resource](bool success) {
                                        heard.push_back(resource + (success ? " shows" : " doesn't"));
                                    }});
    }
    engine::SpriteRenderer& Picture() { return *image->Object().Children().front()->Get<engine::SpriteRenderer>(); }
    float PlaceholderAlpha() { return image->Get<engine::SpriteRenderer>()->Alpha(); }

    test_support::TestApplication app;
    std::shared_ptr<test_support::PictureDownloads> downloads = std::make_shared<test_support::PictureDownloads>();
    AvatarRemoteImage* image = nullptr;
    std::vector<std::string> heard;
};

TEST_F(PicturesTest, ShowTheNewestRequestInItsProportions) {
    Ask("a");
    Ask("b");
    Ask("B");
    downloads->Answer(1, 30, 20);
    downloads->Answer(0);
    EXPECT_EQ(heard, (std::vector<std::string>{"B doesn't", "b shows"}));
    EXPECT_EQ(Picture().Sprite()->texture->Width(), 30);
    EXPECT_EQ(static_cast<engine::RectTransform&>(Picture().Transform()).Size().y, 100 / 1.5f);
    EXPECT_EQ(PlaceholderAlpha(), 0);
}

TEST_F(PicturesTest, DontStandForSomethingElseForLong) {
    Ask("a");
    downloads->Answer(0);
    image->ChangeTo("b");
    app.Step(12, 0.02);
    EXPECT_EQ(Picture().Alpha(), 1) << "the next one may be at hand";
    app.Step(12, 0.02);
    EXPECT_EQ(Picture().Alpha(), 0);
    EXPECT_EQ(PlaceholderAlpha(), 1);
    downloads->Answer(1);
    image->ChangeTo("b");
    app.Step(30, 0.02);
    EXPECT_EQ(Picture().Alpha(), 1);
    EXPECT_EQ(PlaceholderAlpha(), 0);
    image->ChangeTo("c");
    downloads->Answer(2, 0);
    app.Step(30, 0.02);
    EXPECT_EQ(PlaceholderAlpha(), 1) << "also when it doesn't come";
}

TEST_F(PicturesTest, KeepWhatIsShownWhenAnotherOneFails) {
    Ask("a");
    downloads->Answer(0);
    Ask("b");
    downloads->Answer(1, 0);
    EXPECT_TRUE(Picture().Sprite());
    Ask("b");
    EXPECT_EQ(downloads->asked.size(), 3u) << "another try may go better";
    EXPECT_EQ(heard, (std::vector<std::string>{"a shows", "b doesn't"}));
}

TEST_F(PicturesTest, GiveTheirTextureBackWhileNobodySeesThem) {
    Ask("a");
    const auto texture = downloads->Answer(0);
    const auto rest = [&](int frames) {
        image->Object().SetActive(false);
        app.Step(frames);
        image->Object().SetActive(true);
    };
    rest(40);
    rest(40);
    app.Step(60);
    EXPECT_FALSE(texture.expired());
    EXPECT_EQ(downloads->asked.size(), 1u);
    rest(90);
    EXPECT_TRUE(texture.expired());
    EXPECT_EQ(PlaceholderAlpha(), 1);
    ASSERT_EQ(downloads->asked.size(), 2u);
    downloads->Answer(1);
    EXPECT_TRUE(Picture().Sprite());
    rest(90);
    heard.clear();
    Ask("a");  // it is on its way again by itself
    downloads->Answer(downloads->asked.size() - 1);
    EXPECT_EQ(heard, std::vector<std::string>{"a shows"});

    image->Object().SetActive(false);
    app.Step(90);
    Ask("b");
    downloads->Answer(downloads->asked.size() - 1);
    image->Object().SetActive(true);
    Ask("b");
    EXPECT_EQ(heard.back(), "b doesn't") << "it has come already, while nobody saw it";
}

TEST_F(PicturesTest, AreFacesByTheIdOfThePlayer) {
    bool shows = true;
    const AvatarRemoteImage::Finished finished(*image, [&](bool success) { shows = success; });
    image->SetAvatarSprite(0, AvatarType::BigAvatar, finished);
    EXPECT_FALSE(shows);
    EXPECT_TRUE(downloads->asked.empty());
    image->SetAvatarSprite(7, AvatarType::BigAvatar, finished);
    EXPECT_EQ(downloads->asked.at(0).first, "http://faces/user/7?width=300&height=300");
    downloads->Answer(0, 0);
    EXPECT_FALSE(shows);
    image->SetAvatarSprite(7, AvatarType::BigAvatar, finished);
    downloads->Answer(1);
    EXPECT_TRUE(std::exchange(shows, false));
    image->SetAvatarSprite(7, AvatarType::BigAvatar, finished);
    EXPECT_TRUE(shows) << "it is there already";

    // A row of a list that is used again: the face before must not be seen beside another name.
    image->SetAvatarSprite(8, AvatarType::BigAvatar);
    EXPECT_FALSE(Picture().Sprite());
    EXPECT_EQ(PlaceholderAlpha(), 1);
    image->SetAvatarSprite(0, AvatarType::BigAvatar);
    downloads->Answer(2);
    EXPECT_FALSE(Picture().Sprite()) << "nobody's";
    image->SetAvatarSprite(9, AvatarType::BigAvatar);
    downloads->Answer(3, 0);
    EXPECT_EQ(PlaceholderAlpha(), 1) << "who has no face gets the usual one";
}

TEST_F(PicturesTest, LeaveTheirPlaceForGood) {
    Ask("a");
    image->ShowParent();
    downloads->Answer(0);
    EXPECT_TRUE(image->Object().Children().empty()) << "it comes too late";
    Ask("a");
    downloads->Answer(1);
    EXPECT_TRUE(Picture().Sprite());
    image->ShowParent();
    image->Object().SetActive(false);
    app.Step(90);
    image->Object().SetActive(true);
    EXPECT_EQ(downloads->asked.size(), 2u) << "nobody has asked for it again";
    EXPECT_EQ(PlaceholderAlpha(), 1);
    Ask("a");
    downloads->Answer(2);
    EXPECT_TRUE(Picture().Sprite());
    EXPECT_EQ(PlaceholderAlpha(), 0);
}

TEST_F(PicturesTest, KeepTheirLanguageWhenTheyAreAskedForAgain) {
    image->SetSpriteFallback("logo/es", "logo/en");
    image->SetSpriteFallback("logo/es", "logo/en");
    downloads->Answer(0);
    image->SetSpriteFallback("logo/es", "logo/en");
    EXPECT_EQ(downloads->asked.size(), 1u);
    EXPECT_EQ(image->Resource(), "logo/es");
}

TEST_F(PicturesTest, WithWritingFollowTheLanguage) {
    struct Language : ILocales, ILocaleSettings {
        Language() {
            ILocales::SetCurrent(this);
            ILocaleSettings::SetCurrent(this);
        }
        std::string LocaleCode() const override { return code; }
        std::string FallbackLocaleCode() const override { return "en"; }
        void ChangeTo(const std::string& newCode) {
            code = newCode;
            OnLocalesUpdated.InvokeSafe(code);
        }
        std::string code = "es";
    } language;
    std::map<std::string, std::shared_ptr<const engine::Sprite>> sprites;
    for (const char* name : {"sign_en", "sign_es"}) {
        const auto sprite = engine::Sprite::Whole(std::make_shared<engine::Texture>(name, engine::Image(4, 4)));
        sprite->name = name;
        sprites[name] = sprite;
    }
    app->Assets().SetLoader<const engine::Sprite>([&](const std::string& name) {
        const auto found = sprites.find(name);
        return found == sprites.end() ? nullptr : found->second;
    });
    engine::SceneObject& sign = engine::SceneObject::Create("Sign");
    auto& renderer = sign.Add<engine::SpriteRenderer>();
    renderer.SetSprite(sprites["sign_en"]);
    sign.Add<LocalizedSprite>();
    EXPECT_EQ(renderer.Sprite()->name, "sign_es");
    renderer.SetSprite(sprites["sign_en"]);
    app.Step();
    EXPECT_EQ(renderer.Sprite()->name, "sign_es") << "whoever sets it need not know";
    language.ChangeTo("de");
    EXPECT_EQ(renderer.Sprite()->name, "sign_en") << "there is none in German";
    sign.SetActive(false);
    language.ChangeTo("es");
    sign.SetActive(true);
    EXPECT_EQ(renderer.Sprite()->name, "sign_es") << "changed while it was off";
}

TEST(GraphicResources, LoseTheSlashAtTheirEnd) {
    const auto data = GraphicResourcesData::CreateOrEmpty(ServerObject::FromJson(R"({"path": "items/hat/"})"));
    EXPECT_EQ(data.ToString(), "[id: -1, name: , path: items/hat, triggerTime: -1, duration: -1, animation: False]");
}

}  // namespace
}  // namespace KestrowLib
