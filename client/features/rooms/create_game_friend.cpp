#include "client/features/rooms/create_game_friend.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/widgets/check_box.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void CreateGameFriendWidget::Describe(engine::ClassBuilder<CreateGameFriendWidget>& type) { type.Base<Node>(); }

void CreateGameFriendWidget::Init(const Person& person, bool isSelected, bool isChallenged) {
    nickname_ = person.nickname;
    SetChildText("LabelNickname", person.name);
    if (auto* const face = GetChildWidget<WidgetUserCircleAvatar>("WidgetUserCircleAvatar")) face->Init(person.account);
    const bool isHere = isChallenged || !person.otherServer;
    SetActive(GetChildSceneObject("ButtonAction"), !isHere);
    auto* const box = GetChildCheckBox("CheckBoxJoin");
    SetActive(box, isHere);
    if (!isHere) return OfferServer(*person.otherServer);
    if (!box) return;
    box->SetChecked(isSelected || isChallenged, false);
    box->HasInput = !isChallenged;
}

void CreateGameFriendWidget::OfferServer(const HostItem& server) {
    SetChildText("LabelAction", ILocales::Current().Get("PopupMenuOptions.ChangeRoom", {server.Name}));
    const auto onMoved = [](bool success) {
        if (!success) ShowErrorMessage("PopupConfiguration.RoomNotAvailable");
    };
    OnChildTouched("ButtonAction", [id = server.Id, onMoved] {
        IConnectionStateService::Current().MigrateHost(id, engine::Delegate<void(bool)>::Free(onMoved));
    });
}

bool CreateGameFriendWidget::IsSelected() const {
    const auto* const box = GetChildCheckBox("CheckBoxJoin");
    return box && box->IsActive() && box->IsChecked();
}

}  // namespace KestrowLib
