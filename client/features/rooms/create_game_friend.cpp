#include "client/features/rooms/create_game_friend.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/widgets/check_box.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void CreateGameFriendWidget::Describe(engine::ClassBuilder<CreateGameFriendWidget>& type) {
    type.Base<ScrollListElementBase>().With(UI::UIWidgetAttribute{"Rooms"}).With(UI::UIWidgetPooledAttribute());
}

void CreateGameFriendWidget::UpdateElements() {
    ScrollListElement::UpdateElements();
    const InvitedFriend* const person = Data();
    if (!person) return;
    SetChildText("LabelNickname", person->name);
    if (auto* const face = GetChildWidget<WidgetUserCircleAvatar>("WidgetUserCircleAvatar"))
        face->Init(person->account);
    const bool isHere = person->isChallenged || !person->otherServer;
    SetActive(GetChildSceneObject("ButtonAction"), !isHere);
    auto* const box = GetChildCheckBox("CheckBoxJoin");
    SetActive(box, isHere);
    if (!isHere) return OfferServer(*person->otherServer);
    if (!box) return;
    box->SetChecked(person->isSelected, false);
    box->HasInput = !person->isChallenged;
    box->OnTouched = Button::Callback(
        *this, [this](Button& touched) { Data()->isSelected = dynamic_cast<CheckBox&>(touched).IsChecked(); });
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

}  // namespace KestrowLib
