#include "client/screens/legacy_ui/pictures/sprite_utils.h"

#include "client/screens/content/resources/redirector.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

std::shared_ptr<engine::SpriteCollection> SpriteUtils::GetCollectionCurrencies() {
    constexpr const char* Path = "Prefabs/Widgets/GameCurrenciesPrefab";
    struct Currencies {
        std::shared_ptr<engine::SpriteCollection> icons;
    };
    auto& icons = engine::Application::Current().Get<Currencies>().icons;
    if (!icons && Redirector::GameExists(Path)) icons = Redirector::LoadResourceGame<engine::SpriteCollection>(Path);
    return icons;
}

void SpriteUtils::SetSpriteCurrency(engine::SpriteRenderer& sprite, const std::string& spriteName) {
    const auto own = Settings::BaseGameSettings::Current().UseCustomCurrencies ? GetCollectionCurrencies() : nullptr;
    auto icon =
        own ? own->Find(spriteName) : engine::Application::Current().Assets().Load<const engine::Sprite>(spriteName);
    if (icon) sprite.SetSprite(std::move(icon));
}

void ShowSprite(engine::SpriteRenderer* picture, const std::string& name) {
    auto sprite = engine::Application::Current().Assets().Load<const engine::Sprite>(name);
    if (picture && sprite) picture->SetSprite(std::move(sprite));
}

}  // namespace KestrowLib
