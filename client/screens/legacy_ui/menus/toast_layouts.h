#pragma once

#include "client/screens/legacy_ui/menus/widget_toast.h"

/// The children of a toast's template, one for each kind of data, of which one shows.
namespace KestrowLib::ToastLayouts {

/// The buttons that a tap on the toast may be meant for.
struct Buttons {
    Button* button = nullptr;
    Button* extraButton = nullptr;
};

/// Shows the layout for the data and fills it.
Buttons Show(WidgetToast& toast, const ToastData& data);

}  // namespace KestrowLib::ToastLayouts
