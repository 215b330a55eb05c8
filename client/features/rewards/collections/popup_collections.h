#pragma once

#include <optional>

#include "client/base/core/game_names.h"
#include "client/features/rewards/collections/collections_manager.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// One collection: what the player has of it, and a button while a prize waits.
class CollectionRow : public Actor {
public:
    static void Describe(ClassBuilder<CollectionRow>& type);

    void Show(KestrowLib::Collection collection);

protected:
    void OnAwake() override;

private:
    void ShowPrize();
    engine::Task<> Collect();
    /// Shows what is told. False when nothing is.
    engine::Task<bool> Follow(engine::Task<KestrowLib::Collection> answer);

    KestrowLib::Collection collection_;
    Ref<engine::TextRenderer> name_, progress_;
    std::vector<Ref<Kestrow::SDK::UI::RemoteImage>> pictures_;
    std::vector<Ref<SceneObject>> missing_;  ///< over those pictures that the player doesn't have
    Ref<SceneObject> prize_;
    Ref<Kestrow::SDK::UI::RemoteImage> prizePicture_;
    Ref<engine::TextRenderer> prizeText_;
    Ref<Kestrow::SDK::UI::Button> collect_;
};

class PopupCollections : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<PopupCollections>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    /// The collection `first` stands above the others.
    engine::Task<> Load(std::string first);
    engine::Task<> AddRows();
    static engine::Task<std::optional<KestrowLib::Collection>> Ask(std::string uid);
    void AddRow(KestrowLib::Collection whole);

    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> container_;
    std::shared_ptr<const SceneObject> rowTemplate_;
    Ref<Kestrow::SDK::UI::Button> close_;
    Ref<SceneObject> waiting_;
    std::vector<std::string> missing_;  ///< collections without a row
    KestrowLib::AskAgain again_{{*this, [this] { AddRows(); }}};
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
