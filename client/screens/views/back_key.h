#pragma once

namespace KestrowLib {
class Popup;
}

namespace Kestrow::SDK::Views {

class BaseUIView;

/// The back key is for what lies on top. That isn't always what opened last: questions and messages have a layer of
/// their own, above the popups and views that open later. True when such a one is open above this screen.
bool IsBelowAnother(const KestrowLib::Popup& popup);
bool IsBelowAnother(const BaseUIView& view);
/// For popups that look after themselves: whatever opened last, this one doesn't cover the other.
bool IsInLowerLayer(const KestrowLib::Popup& popup, const KestrowLib::Popup& other);

}  // namespace Kestrow::SDK::Views
