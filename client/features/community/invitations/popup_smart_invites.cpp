#include "client/features/community/invitations/popup_smart_invites.h"

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/invitations/popup_invite_friends.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/shell/app/share_controller.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

void SmartInvitesProviderButton::Init(const std::string& providerId) {
    providerId_ = providerId;
    if (auto* const icon = GetChildSprite("ProviderIconSprite"))
        icon->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(providerId));
    if (auto* const name = GetChildWidget<LocalizedLabel>("ProviderNameLabel")) name->SetLabelText(providerId);
}

void SmartInvitesProviderButton::OnAwake() {
    Button::OnAwake();
    OnTouched += Callback(*this, [this](Button&) { OnProviderTouched.InvokeSafe(providerId_); });
}

void PopupSmartInvites::OnAwake() {
    Popup::OnAwake();
    for (SmartInvitesProviderButton* const button : Object().GetAllInTree<SmartInvitesProviderButton>()) {
        button->Init(button->Object().Name());
        button->OnProviderTouched.AddListener<&PopupSmartInvites::Choose>(this);
    }
    GameClient::Get()->OnFriendsInvited.AddListener({*this, [this](int) { Close(); }});
}

/// Whoever knows nobody in the network, or doesn't want to log in there, comes back to choose another way.
void PopupSmartInvites::Choose(const std::string& provider) {
    if (provider == Link)
        ShareLink();
    else
        PopupInviteFriends::Open();
}

engine::Task<> PopupSmartInvites::ShareLink() {
    std::string link;
    {
        const LoadingCover cover;
        link = co_await FriendListManager::Get().MakeFriendLink();
    }
    if (link.empty()) co_return IToasts::Current().SayThatItFailed();
    KestrowPlugin::ShareController::ShareUrl(link, ILocales::Current().Get("Facebook.Invitation"));
    Close();
}

}  // namespace KestrowLib
