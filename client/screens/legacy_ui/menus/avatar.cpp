#include "client/screens/legacy_ui/menus/avatar.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/engine/render_utils.h"
#include "client/screens/content/pictures/avatar_address.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void Avatar::Describe(engine::ClassBuilder<Avatar>& type) {
    type.Base<Button>()
        .Inject(&Avatar::endpointResolver_)
        .Field("avatarSize", &Avatar::AvatarSize)
        .Field("avatarImageOffset", &Avatar::AvatarImageOffset)
        .Field("touchable", &Avatar::Touchable);
}

void Avatar::OnAwake() {
    Button::OnAwake();
    spriteDefault_ = GetChildSceneObject("AvatarDefault");
    AddEventListener<&Avatar::Refresh>(this);
}

void Avatar::InitImage(std::int64_t kestrowId, const Look& look, Completed onCompleted) {
    if (kestrowId == 0) return ShowNobody();
    if (kestrowId == kestrowId_ && look == look_) return;
    const float size = AvatarSize > 0 ? AvatarSize : 150;
    InitImage(AvatarAddress::OfGame(kestrowId, PictureHost(), int(size)), look, size, kestrowId,
              std::move(onCompleted));
}

/// Where nobody has named an avatar service the game's own host has them.
std::string Avatar::PictureHost() const {
    try {
        const std::string host =
            endpointResolver_ ? endpointResolver_->ResolveEndpoint(BackendWebService::VeZavera) : "";
        if (!host.empty()) return host;
    } catch (const engine::MissingReferenceException& error) {
        KWLog::L(CommonLogCategories::UI)(":avatar: {0}", error.what());
    }
    return IProjectSettings::Current().GetGameHost();
}

void Avatar::InitImage(const std::string& url, const Look& look, float imageSize, std::int64_t kestrowId,
                       Completed onCompleted) {
    if (kestrowId != kestrowId_) {  // the name beside it is another one already
        pictureColor_ = PictureColor();
        DestroyPic();
    }
    kestrowId_ = kestrowId;
    look_ = look;
    if (spriteDefault_) spriteDefault_->Transform().SetLocalScale({look.scaleDefault, look.scaleDefault, 0});
    Enable(Touchable);
    if (Touchable)
        OnTouched = Callback(*this, [kestrowId](Button&) {
            if (auto* scene = CurrentScene::Get()) scene->OpenPlayerProfile(kestrowId);
        });
    currentURL_ = url;
    imageSize_ = imageSize;
    Download(std::move(onCompleted));
}

/// The player has another face now.
void Avatar::Refresh(const OnDownloadCacheCleared& event) {
    if (event.IsOf(currentURL_)) Download({});
}

void Avatar::Download(Completed onCompleted) {
    auto* const downloads = DownloadController::Instance();
    if (!downloads) return;
    const auto take = [this, url = currentURL_, onCompleted](const std::string&, const DownloadContent& content) {
        if (currentURL_ == url) OnPicture(content, onCompleted);
    };
    downloads->Download(currentURL_, FileType::texture, CacheType::ApplicationLifeTimeMem, {}, {*this, take});
}

engine::Color Avatar::PictureColor() const {
    const auto* shown = picture_ ? picture_->Get<engine::Renderer>() : nullptr;
    return shown ? shown->Color() : pictureColor_;
}

void Avatar::OnPicture(const DownloadContent& content, const Completed& onCompleted) {
    pictureColor_ = PictureColor();
    DestroyPic();
    const auto texture = content.As<Kestrow::SDK::Graphics::TextureSharedPointer>();
    if (!texture.IsValid()) {
        KWLog::W(CommonLogCategories::UI)(":avatar: Failed to download avatar");
        return onCompleted(false, nullptr);
    }
    remoteTexture_ = texture;
    ActivateDefault(false);
    const auto& picture = texture.Data()->Data();
    auto& renderer = RenderUtils::CreateSpriteFromTexture(picture);
    engine::SceneObject& object = renderer.Object();
    picture_ = &object;
    renderer.SetColor(pictureColor_);
    object.SetParent(&Object(), false);
    const bool isMoved = AvatarImageOffset.x != 0 || AvatarImageOffset.y != 0;
    object.Transform().SetLocalPosition(isMoved ? engine::Vec3(AvatarImageOffset) : look_.position);
    object.Transform().SetLocalScale(
        {look_.scale * imageSize_ / float(picture->Width()), look_.scale * imageSize_ / float(picture->Height()), 1});
    object.Transform().SetAngle(look_.rotation);
    Extensions::MiscExt::SetSortingLayer(object, look_.sortingLayerName);
    Extensions::MiscExt::SetSortingOrder(object, look_.sortingOrder);
    if (engine::SceneObject* const shape = GetChildSceneObject("Shape")) object.SetParent(shape);
    onCompleted(true, &object);
}

void Avatar::DestroyPic() {
    remoteTexture_.Release();
    if (picture_) picture_->Destroy();
    picture_ = nullptr;
    ActivateDefault(true);
}

void Avatar::ShowNobody() {
    kestrowId_ = 0;
    currentURL_.clear();
    DestroyPic();
    pictureColor_ = engine::Color::White();
}

void Avatar::ResetState() {
    OnTouched.Clear();
    Disable();
    ShowNobody();
}

void Avatar::ActivateDefault(bool active) {
    if (spriteDefault_) spriteDefault_->SetActive(active);
}

void UserAvatarWidget::Describe(engine::ClassBuilder<UserAvatarWidget>& type) { type.Base<WidgetContainer>(); }

void UserAvatarWidget::OnStart() {
    WidgetContainer::OnStart();
    FollowPlayer();
}

void UserAvatarWidget::OnPlayerChanged(const UserVariables& player, bool) {
    if (player.NickName() == prevName_) return;
    prevName_ = player.NickName();
    if (auto* name = GetWidget<engine::TextRenderer>("LabelPlayerName")) name->SetText(prevName_);
    if (auto* thumb = GetWidget<Avatar>("ImagePlayerAvatar")) SetAvatar(*thumb);
}

void UserAvatarWidget::SetAvatar(Avatar& thumb) {
    const engine::Vec3 size = Extensions::MiscExt::GetLocalBounds(thumb).size;
    thumb.InitImage(IGameClient::Current().GetPlayerKestrowId(),
                    {.scale = 0.56f,
                     .scaleDefault = 0.56f,
                     .position = {size.x * 0.05f, size.y * 0.055f, 0},
                     .sortingOrder = Extensions::MiscExt::GetSortingOrder(thumb) - 1});
}

void WidgetUserCircleAvatar::Describe(engine::ClassBuilder<WidgetUserCircleAvatar>& type) {
    type.Base<Node>().Field("useLocalPlayerAvatar", &WidgetUserCircleAvatar::useLocalPlayerAvatar_);
}

void WidgetUserCircleAvatar::OnStart() {
    Node::OnStart();
    FollowPlayer();
}

void WidgetUserCircleAvatar::OnPlayerChanged(const UserVariables&, bool) {
    if (useLocalPlayerAvatar_) Init(IGameClient::Current().GetPlayerKestrowId());
}

void WidgetUserCircleAvatar::Init(std::int64_t userId) {
    if (std::exchange(lastCachedId_, userId) == userId) return;
    if (auto* const face = GetChildWidget<AvatarRemoteSprite>("SpriteRemoteUserAvatar"))
        face->SetAvatarSprite(userId, AvatarType::MediumAvatar);
}

}  // namespace KestrowLib
