/*
 * Makes text boxes through the maker that was set, or else out of the engine's own scene objects.
 * Such a box is a persistent canvas with one text field on it, inactive until it is shown, and
 * what the field reports is passed on to the caller's events. The options are applied once, while
 * the box is built, except for the font size, which each move converts anew.
 */
#include "engine/ports/edit_box.h"

#include <utility>

#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/render/sorting_layers.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/text_field.h"

namespace engine {
namespace {

constexpr std::int32_t InFront = 32'000;
constexpr float LetterHeight = 0.5f;  ///< of the box

// An empty function stands for the desk's own box. Being a local static, it exists from the first
// call on, however early that comes.
EditBox::Maker& CurrentMaker() {
    static EditBox::Maker maker;
    return maker;
}

class DeskEditBox : public EditBox, public virtual Tracked {
public:
    DeskEditBox(const Options& options, Events events) : options_(options), events_(std::move(events)) {
        SceneObject& canvas = SceneObject::Create("EditBox");
        canvas.MakePersistent();
        canvas_ = &canvas;
        auto& place = canvas.Add<Canvas>();
        if (!SortingLayers::Names().empty()) place.SetSortingLayer(SortingLayers::Names().back());
        place.SetSortingOrder(InFront);
        SceneObject& box = SceneObject::Create("Field", canvas);
        box.MakeTransform<RectTransform>();
        box.Add<ShapeRenderer>().SetColor(options.background);
        TextField& field = box.Add<TextField>();
        field_ = &field;
        field.SetPlaceholder(options.placeholder);
        field.SetColor(options.text);
        field.SetLongest(options.longest);
        field.SetLines(options.hasLines);
        field.SetSecret(options.isSecret);
        field.SetKeyboard(options.keyboard);
        field.SetStaysOpen(true);
        // With fully transparent letters the game draws the text itself, so typing may only add at
        // the end.
        field.SetAppends(options.text.a == 0);
        Connect(field);
        // Only works once field_ is set, as Move returns early without it.
        Move(options.area);
        canvas.SetActive(false);
        // Put off because the caller has no pointer to the box before Create returns. The Ref lets
        // the call lapse if the box is gone by then.
        TaskScheduler::Current().Call(0, [self = Ref<DeskEditBox>(this)] {
            if (self && self->events_.ready) self->events_.ready();
        });
    }
    ~DeskEditBox() override {
        if (canvas_) canvas_->Destroy();
    }

    void Show(bool shown) override {
        if (canvas_) canvas_->SetActive(shown);
    }
    void Focus(bool focused) override {
        if (field_) focused ? field_->Focus() : field_->Unfocus();
    }
    void SetText(const std::string& text) override {
        if (field_) field_->SetText(text);
    }
    void Move(const Rect& area) override {
        if (!field_) return;
        auto& rectangle = dynamic_cast<RectTransform&>(field_->Transform());
        // The area counts down from the top, anchors count up from the bottom, so y is turned
        // over: y 0.1 with height 0.2 gives anchors from 0.7 to 0.9. Zero delta and position then
        // make the box fill them exactly.
        rectangle.SetAnchorMin({area.x, 1 - area.Max().y});
        rectangle.SetAnchorMax({area.Max().x, 1 - area.y});
        rectangle.SetSizeDelta({0, 0});
        rectangle.SetAnchoredPosition({0, 0});
        const auto& screen = Application::Current().Get<Screen>();
        // Canvas units per pixel: a box 0.1 high on a screen of 1000 pixels covers 100; if it
        // measures 50 units, the factor is 0.5 and font size 30 becomes 15. The lower bound of 1
        // avoids dividing by zero for a flat box.
        const float unit = rectangle.Size().y / std::max(area.height * float(screen.Height()), 1.f);  // of a pixel
        field_->Style().size = options_.fontSize > 0 ? options_.fontSize * unit : rectangle.Size().y * LetterHeight;
    }

private:
    void Connect(TextField& field) {
        field.OnChanged({*this, [this](const std::string& text) {
                             if (events_.changed) events_.changed(text);
                         }});
        field.OnSubmitted({*this, [this](const std::string&) {
                               if (events_.returned) events_.returned();
                           }});
        field.OnFocus({*this, [this](bool focused) {
                           if (events_.focused) events_.focused(focused);
                           // The keyboard's height goes out as a share of the screen: 400 of 1000
                           // pixels is 0.4.
                           const float height = float(Application::Current().Get<ScreenKeyboard>().Height());
                           const float screen = float(Application::Current().Get<Screen>().Height());
                           if (events_.keyboard) events_.keyboard(focused, height / screen);
                       }});
    }

    Options options_;
    Events events_;
    Ref<SceneObject> canvas_;
    Ref<TextField> field_;
};

}  // namespace

std::shared_ptr<EditBox> EditBox::Create(const Options& options, Events events) {
    if (CurrentMaker()) return CurrentMaker()(options, std::move(events));
    return std::make_shared<DeskEditBox>(options, std::move(events));
}

void EditBox::SetMaker(Maker maker) { CurrentMaker() = std::move(maker); }

}  // namespace engine
