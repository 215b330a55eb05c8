#include "client/features/options/more_games.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/open_utils.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void PopupMoreGames::Describe(engine::ClassBuilder<PopupMoreGames>& type) {
    type.Base<Popup>().Field("moreGamesWidgetTemplate", &PopupMoreGames::moreGamesWidgetTemplate_);
}

void PopupMoreGames::Init(const engine::ValueList& games) {
    const auto row = engine::Application::Current().Assets().Load<const engine::SceneObject>(moreGamesWidgetTemplate_);
    engine::SceneObject* const content = GetChildSceneObject("Content");
    const engine::Culture& culture = engine::Culture::Invariant();
    const std::string thisGame = culture.ToLower(ProjectSettings::GetGameName());
    for (const engine::Value& entry : games) {
        const auto* game = entry.If<engine::Table>();
        const auto* storeId = game ? (*game)["android"].If<std::string>() : nullptr;
        const std::string name = game ? Extensions::MiscExt::GetString(*game, "gameName") : std::string();
        if (!storeId || !row || culture.ToLower(name) == thisGame) continue;
        engine::SceneObject& object = IOC::ActiveContainer::Instantiate(row, content);
        object.Get<MoreGamesWidget>()->Init(name, *storeId);
    }
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    content->Get<GridLayout>()->LayoutLater();
    if (auto* const layer = Get<SortingLayer>()) layer->UpdateSortingLayers();
    UpdateSortingOrder();
}

void MoreGamesWidget::Describe(engine::ClassBuilder<MoreGamesWidget>& type) { type.Base<Button>(); }

void MoreGamesWidget::Init(const std::string& gameName, const std::string& storeId) {
    const auto onLoaded = [this, gameName, storeId](bool success) {
        if (!success) return;
        const std::string key = "PopupMoreGames." + gameName;
        engine::TextRenderer* const label = GetChildLabel("LabelName");
        label->SetText(ILocales::Current().Get(key));
        label->Object().SetActive(true);
        OnTouched += Callback::Free([storeId](Button&) { Utils::OpenAppStore(storeId); });
    };
    GetChildWidget<GameRemoteSprite>("Logo")->Load(gameName, {*this, onLoaded},
                                                   GameRemoteSprite::SpriteType::MoreGames);
}

}  // namespace KestrowLib
