#pragma once

#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/game_screen.h"

namespace test_support {

struct Named : KestrowLib::UITypes::DataProvider {
    explicit Named(std::string text) : name(std::move(text)) {}
    std::string name;
    float height = 104;
};
using NamedList = KestrowLib::UITypes::ListDataProvider<Named>;

inline std::shared_ptr<NamedList> MakeNames(int count) {
    NamedList::Items names;
    for (int i = 0; i < count; ++i) names.push_back(std::make_shared<Named>("Friend " + std::to_string(i)));
    return std::make_shared<NamedList>(names);
}

/// A name and a button.
class NameRow : public KestrowLib::UI::ScrollListElement<Named> {
public:
    static void Describe(engine::ClassBuilder<NameRow>& type) { type.Base<ScrollListElementBase>(); }
    static inline int clicks = 0;

protected:
    void CacheUiElements() override {
        engine::Application& app = engine::Application::Current();
        auto& button =
            app.Scenes().Clone(*app.Assets().Load<engine::SceneObject>("templates/widgets/button_gold"), &Object());
        button.Transform().SetLocalPosition({170, 0, 0});
        button.Transform().SetLocalScale({0.8f, 0.8f, 1});
        button.Get<KestrowLib::Button>()->OnTouched +=
            KestrowLib::Button::Callback::Free([](KestrowLib::Button&) { ++clicks; });
    }
    void UpdateElements() override {
        ScrollListElement::UpdateElements();
        GetChildLabel("LabelName")->SetText(Data()->name);
        dynamic_cast<engine::RectTransform&>(Transform()).SetSize({600, Data()->height});
    }
};

class NameList : public KestrowLib::UI::ScrollListPooled<NameRow> {
public:
    static void Describe(engine::ClassBuilder<NameList>& type) { type.Base<ScrollListPooledBase>(); }

    /// As the finger finds it in the middle of the screen.
    static NameList& Add(GameScreen& screen, int names, engine::SceneObject* parent = nullptr) {
        engine::SceneObject& object = screen.Add("templates/widgets/list", {}, parent);
        auto& list = object.Add<NameList>();
        list.Padding = {0, 12};
        list.Limit = ScrollLimitType::Elastic;
        list.SetData(MakeNames(names));
        if (!parent) screen.Step(3);
        return list;
    }
    const NameRow& First() const { return static_cast<const NameRow&>(*GetListElementViews().front()); }
    const NameRow& Last() const { return static_cast<const NameRow&>(*GetListElementViews().back()); }

protected:
    engine::Task<KestrowLib::UI::UIWidgetManager::Loaded> LoadElementTemplate() override {
        KestrowLib::UI::UIWidgetManager::Loaded loaded;
        loaded.original =
            engine::Application::Current().Assets().Load<engine::SceneObject>("templates/widgets/list_row");
        loaded.original->GetOrAdd<NameRow>();
        auto& pools = *KestrowLib::SceneObjectPool::Instance();
        loaded.pool = pools.GetPoolByTemplate(loaded.original.get());
        if (!loaded.pool)
            loaded.pool = pools.InitPool(loaded.original.get(), {-1, -1, KestrowLib::PoolBehaviorType::UIDefault});
        co_return loaded;
    }
};

/// A card that comes up with the usual intro, out of nothing. Who fills it opens it.
class CardPopup : public KestrowLib::Popup {
public:
    static void Describe(engine::ClassBuilder<CardPopup>& type) { type.Base<Popup>(); }

    static CardPopup& Make(GameScreen& screen, float scale = 1) {
        engine::SceneObject& object = engine::SceneObject::Create("Popup");
        object.MakeTransform<engine::RectTransform>().SetSize({680, 880});
        screen.Add("templates/widgets/card", {}, &object);
        auto& popup = object.Add<CardPopup>();
        KestrowLib::Extensions::MiscExt::SetSortingLayerRecursively(object, "Game popups");
        object.Transform().SetLocalScale({scale, scale, 1});
        popup.OnOpen += Callback::Free([](Popup& opened) { opened.IntroTween(); });
        popup.OnClosed += Callback::Free([](Popup& closed) {
            if (!closed.HasDied()) closed.OutroTween();
        });
        popup.PreInit();
        return popup;
    }
    const engine::Renderer& Face() const { return *GetChildSprite("Face"); }
};

}  // namespace test_support
