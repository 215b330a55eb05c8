#include "client/screens/views/back_key.h"

#include <algorithm>

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/legacy_popup_view.h"
#include "engine/render/canvas.h"
#include "engine/render/renderer.h"
#include "engine/render/sorting_layers.h"

namespace Kestrow::SDK::Views {
namespace {

using engine::SortingLayers;
using KestrowLib::Popup;
using KestrowLib::PopupStack;

/// As it is drawn: a popup that a view hosts lies in the layer of that view.
int LayerOf(const Popup& popup) {
    const auto drawn = popup.Object().GetAllInTree<engine::Renderer>(true);
    return drawn.empty() ? 0 : SortingLayers::IndexOf(drawn.front()->SortingLayer());
}

int LayerOf(const engine::Canvas& canvas) { return SortingLayers::IndexOf(canvas.SortingLayer()); }

/// Hosts leave the key to their popups.
bool HasView(const engine::Canvas& canvas) {
    const auto views = canvas.Object().GetAllInTree<BaseUIView>();
    return std::ranges::any_of(views, [](const auto* view) { return !dynamic_cast<const BaseLegacyPopupView*>(view); });
}

bool IsAnyAbove(int layer) {
    const PopupStack& stack = PopupStack::Current();
    const auto isPopupAbove = [layer](const auto& popup) {
        return popup && !popup->IsClosing() && popup->IsInputEnabled() && LayerOf(*popup) > layer;
    };
    const auto isViewAbove = [layer](const auto& canvas) {
        return canvas && LayerOf(*canvas) > layer && HasView(*canvas);
    };
    return std::ranges::any_of(stack.popups, isPopupAbove) || std::ranges::any_of(stack.canvasesInFront, isViewAbove);
}

}  // namespace

bool IsInLowerLayer(const Popup& popup, const Popup& other) { return LayerOf(popup) < LayerOf(other); }

bool IsBelowAnother(const Popup& popup) { return IsAnyAbove(LayerOf(popup)); }

bool IsBelowAnother(const BaseUIView& view) {
    const auto* const canvas = view.Object().GetInAncestors<engine::Canvas>();
    return canvas && IsAnyAbove(LayerOf(*canvas));
}

}  // namespace Kestrow::SDK::Views
