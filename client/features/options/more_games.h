#pragma once

#include "client/features/options/sliding_popup.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// The makers' other games, each with its page in the store. The list is what the server sends: {"gameName",
/// "android"}.
class PopupMoreGames : public SlidingPopup {
public:
    static void Describe(engine::ClassBuilder<PopupMoreGames>& type);
    void Init(const engine::ValueList& games);

private:
    std::string moreGamesWidgetTemplate_;
};

/// One of them. It can be touched once its picture is there.
class MoreGamesWidget : public Button {
public:
    static void Describe(engine::ClassBuilder<MoreGamesWidget>& type);
    void Init(const std::string& gameName, const std::string& storeId);
};

}  // namespace KestrowLib
