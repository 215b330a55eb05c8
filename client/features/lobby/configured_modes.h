#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/views/kit/scroll_view.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

struct ModeViewItemData {
    std::string ModeName;
};

/// A mode in the list below, called what players call it. With a Button on its object it takes the player to a table of
/// that mode. Its background says how wide it is.
class ModeViewItem : public Kestrow::SDK::UI::ScrollViewItem<ModeViewItem> {
public:
    static void Describe(ClassBuilder<ModeViewItem>& type);

    void SetData(const ModeViewItemData& mode);
    /// Along a horizontal list.
    float Width() const { return background_ ? background_->Size().x : 0; }

protected:
    void OnAwake() override;

private:
    void Play();

    Ref<engine::TextRenderer> text_;
    Ref<engine::RectTransform> background_;
    std::string mode_;
};

/// The modes that the server has configured by their names, in a plain list: a simpler view than the panels of the
/// lobby. Lies on the object of its ScrollView:
///   {"class": "ScrollView", "vertical": false}, {"class": "ModeSelectionScroll", "modeTemplate": "templates/mode"}
class ModeSelectionScroll : public Kestrow::SDK::UI::UIActor, public Kestrow::SDK::UI::IScrollViewController {
public:
    static void Describe(ClassBuilder<ModeSelectionScroll>& type);

    void ClearData();

    int Count(const Kestrow::SDK::UI::BaseScrollView&) const override { return int(data_.size()); }
    float Size(const Kestrow::SDK::UI::BaseScrollView&, int) const override { return width_; }
    Kestrow::SDK::UI::IScrollViewItem& GetViewItem(Kestrow::SDK::UI::BaseScrollView& list, int dataIndex,
                                                   int viewIndex) override;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    std::shared_ptr<const SceneObject> modeTemplate_;
    Ref<Kestrow::SDK::UI::ScrollView> scrollView_;
    float width_ = 0;
    std::vector<ModeViewItemData> data_;
};

}  // namespace TandrelRudivirod::Presentation
