/*
 * Fills the rows of a player list and fits them into the drawing order and mask around them. New
 * data reaches UpdateElements, which sets the tap, name and colour and then asks for the avatar,
 * with the spinner running until the answer. The list calls UpdateSortingAndMasking on a row from
 * PostSpawn. Rows are pooled, so whatever answers late must check whom the row shows by then.
 */
#include "client/screens/legacy_ui/lists/user_row.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_private_chats.h"
#include "client/screens/legacy_ui/masking/masking_group.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/legacy_ui/widgets/spinner.h"

namespace KestrowLib {
namespace {

constexpr engine::Color ColorOfUsers{188 / 255.f, 222 / 255.f, 250 / 255.f, 1};
constexpr engine::Color ColorOfFriends{177 / 255.f, 235 / 255.f, 171 / 255.f, 1};
constexpr std::int32_t SecondsOfADay = 86400;
constexpr int LinesOfAConversation = 5;

}  // namespace

void GenericUserPooledElement::Describe(engine::ClassBuilder<GenericUserPooledElement>& type) {
    type.Base<ScrollListElementBase>()
        .Field("avatar", &GenericUserPooledElement::avatar_)
        .Field("userName", &GenericUserPooledElement::userName_)
        .Field("spinner", &GenericUserPooledElement::spinner_)
        .Field("button", &GenericUserPooledElement::button_)
        .Field("background", &GenericUserPooledElement::background_);
}

void ChatUserPooledElement::Describe(engine::ClassBuilder<ChatUserPooledElement>& type) {
    // The default pooling attribute turns on both the kept template and the reuse of objects.
    type.Base<GenericUserPooledElement>().With(UI::UIWidgetAttribute{"Chats"}).With(UI::UIWidgetPooledAttribute());
}

void GenericUserPooledElement::OnAwake() {
    ScrollListElement::OnAwake();
    EnableSpinner(false);
}

void GenericUserPooledElement::EnableSpinner(bool enable) {
    if (!spinner_) return;
    // Made active before Play is called on it.
    spinner_->Object().SetActive(enable);
    enable ? spinner_->Play() : spinner_->Stop();
}

void GenericUserPooledElement::UpdateElements() {
    ScrollListElement::UpdateElements();
    const ChatUserItem* user = Data();
    if (!user) return;
    if (button_)
        button_->OnTouched =
            Button::Callback(*this, [id = user->Id](Button&) { IGameClient::Current().RequestUserProfile(id); });
    if (userName_) userName_->SetText(user->NickName);
    if (background_) background_->SetColor(user->IsFriend ? ColorOfFriends : ColorOfUsers);
    LoadAvatar();
}

void GenericUserPooledElement::LoadAvatar() {
    if (!avatar_ || !Data()) return;
    // Runs before the request: if the callback came at once, a later start would leave the spinner
    // turning.
    EnableSpinner(true);
    avatar_->SetCaching(CacheType::ExpireTimeMem, SecondsOfADay);
    const std::int64_t id = Data()->Id;
    avatar_->SetAvatarSprite(id, AvatarType::SmallAvatar, {*this, [this, id](bool) {
                                                               // If the row went from player 7 to player 9
                                                               // meanwhile, the answer for 7 is ignored and the one
                                                               // for 9 stops the spinner. The flag is not looked
                                                               // at, so either result ends the wait.
                                                               if (Data() && Data()->Id == id) EnableSpinner(false);
                                                           }});
}

void GenericUserPooledElement::LoadConverstation() {
    if (!Data()) return;
    IPrivateChats& chats = IPrivateChats::Current();
    chats.RequestHistory(Data()->Id, LinesOfAConversation, chats.CachedSince(Data()->Id));
    chats.StartPrivateChat(Data()->Id, Data()->NickName);
}

void GenericUserPooledElement::UpdateSortingAndMasking() {
    // Both steps depend on what surrounds the row, so it must already hang in its list. Where no
    // ground is found, "UI" is used.
    PutOn(Ground::Of(Object()).value_or(Ground{"UI"}));
    UI::Masking::MaskingGroup::Join(Object());
}

void GenericUserPooledList::Describe(engine::ClassBuilder<GenericUserPooledList>& type) {
    type.Base<ScrollListPooledBase>();
}

void GenericUserPooledList::OnStart() {
    ScrollListPooled::OnStart();
    if (const auto* renderer = Get<engine::Renderer>()) SetDefaultZ(renderer->SortingOrder());
}

void GenericUserPooledList::PostSpawn(UI::ScrollListElementBase& row) {
    // A row of another class would throw std::bad_cast here.
    dynamic_cast<GenericUserPooledElement&>(row).UpdateSortingAndMasking();
}

}  // namespace KestrowLib
