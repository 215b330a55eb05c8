#include "client/features/accounts/guest_popups.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/screens/content/pictures/remote_sprite_renderer.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

using engine::Task;

constexpr const char* Pictures = "graphicsResources/mobile/{0}/{1}/{2}";
constexpr float HighlightedScale = 1.2f, ScaleSeconds = 0.8f, DoneScaleSeconds = 0.9f;
constexpr float AvatarDistance = 190;
constexpr std::size_t AvatarsPerRow = 3, RowsThatFit = 3;

bool IsFace(const Item& item) {
    const auto isAvatar = [](const auto& type) { return type.Type() == EquipmentTypeApiRest::TypeEnum::Avatar; };
    return item.StoreGraphicApiRest && std::ranges::any_of(item.EquipmentTypesApiRest, isAvatar);
}

}  // namespace

void PopupChangeGuest::Describe(engine::ClassBuilder<PopupChangeGuest>& type) { type.Base<Popup>(); }

void PopupChangeGuest::Init(bool hasCloseButton, engine::Delegate<void()> onClose, const std::vector<FastPromo>&) {
    Closable = hasCloseButton;
    for (const char* name : {"Background", "Character"})
        if (auto* picture = GetChildWidget<Kestrow::SDK::Sprites::RemoteSpriteRenderer>(name))
            picture->SetSprite(
                Extensions::MiscExt::Fmt(Pictures, ProjectSettings::GetGameName(), AssetsFolder(), name));
    if (Button* close = GetChildButton("ButtonClose")) {
        close->Object().SetActive(hasCloseButton);
        close->OnTouched += {*this, [this](Button&) { Close(); }};
    }
    if (Button* accept = AcceptButton()) accept->OnTouched += {*this, [this](Button&) { AcceptButtonOnTouch(); }};
    OnClosed += Callback::Free([onClose](Popup&) { onClose(); });
}

bool PopupChangeGuest::OnBackButtonPressed() { return !Closable || Popup::OnBackButtonPressed(); }

void PopupChangeGuest::OnError(const std::string& messageKey, const engine::ValueList& arguments) {
    ShowErrorMessage(ILocales::Current().Get(messageKey, arguments), FeedbackType::Error, false);
    if (Button* accept = AcceptButton()) accept->Enable();
}

// The name

void PopupChangeNicknameGuest::Describe(engine::ClassBuilder<PopupChangeNicknameGuest>& type) {
    type.Base<PopupChangeGuest>();
}

void PopupChangeNicknameGuest::OnStart() {
    PopupChangeGuest::OnStart();
    textField_ = GetChildWidget<InputField>("TextField");
    if (!textField_) return;
    formerText_ = textField_->GetText();
    textField_->RegisterOnSubmitDelegate({*this, [](ITextField& field) { field.HideKeyboard(); }});
}

void PopupChangeNicknameGuest::AcceptButtonOnTouch() {
    if (isDone_) return Close();
    const std::string name = textField_ ? Nickname::Clean(textField_->GetText()) : std::string();
    if (name.size() >= Nickname::MinLength && name != formerText_) {
        AcceptButton()->Disable();
        ChangeTo(name);
    } else if (engine::TextRenderer* info = GetChildLabel("LabelInfo")) {
        info->SetText(ILocales::Current().Get("PopupChangeNick.nickInvalid", {name}));
    }
}

Task<> PopupChangeNicknameGuest::ChangeTo(std::string name) {
    ChangeNicknameGuestModel answer;
    std::string problem;
    try {
        answer = co_await ChangeNicknameGuestManager::ChangeGuestNickname(name);
        if (!answer.Valid) problem = "PopupChangeNick.nickInUse";
    } catch (const std::exception& error) {  // the log has it
        problem = ChangeNicknameGuestManager::TextFor(error);
    }
    if (problem.empty())
        OnSuccess(answer.Nickname.empty() ? name : answer.Nickname);
    else
        OnError(problem, {name});
}

void PopupChangeNicknameGuest::OnSuccess(const std::string& name) {
    isDone_ = true;
    textField_->Object().SetActive(false);
    const struct {
        const char *label, *key;
    } texts[] = {{"LabelAccept", "Generic.Play"},
                 {"LabelTitle", "PopupChangeNicknameGuest.Posttitle"},
                 {"LabelSubTitle", "PopupChangeNicknameGuest.Postsubtitle"}};
    for (const auto& text : texts)
        if (auto* label = GetChildLabel(text.label)) label->SetText(ILocales::Current().Get(text.key, {name}));
    if (auto* label = GetChildLabel("LabelNewAcceptedNick")) label->SetText(name);
    if (auto* rule = GetChildSceneObject("LabelInfo")) rule->SetActive(false);
    if (Button* accept = AcceptButton()) accept->Enable();
    if (auto* end = GetChildSceneObject("PopBoxEnd"))
        RunAction(NodeActionScaleTo::Create(DoneScaleSeconds, 1)->SetInterpolator(Interpolator::Elastic05OutInst),
                  *end);
    ConnectionHelpers::ReloginToGameServer();
}

// The face

void WidgetChangeAvatarGuest::Describe(engine::ClassBuilder<WidgetChangeAvatarGuest>& type) {
    type.Base<Button>()
        .Field("picture", &WidgetChangeAvatarGuest::picture_)
        .Field("highlight", &WidgetChangeAvatarGuest::highlight_);
}

void WidgetChangeAvatarGuest::Init(const FastPromo& promo, PopupChangeAvatarGuest& popup) {
    promoUid_ = promo.Uid;
    DeselectAvatar();
    OnTouched += {popup, [this, &popup](Button&) {
                      popup.SelectAvatar(*this);
                      SetHighlightedAvatar();
                  }};
    for (const BenefitQuantity& gift : promo.Benefits) {
        const auto* const face = gift.Benefit ? gift.Benefit->Item.get() : nullptr;
        if (!face || !IsFace(*face)) continue;
        if (picture_) picture_->SetSprite(face->StoreGraphicApiRest->Path);
        return;  // the first one counts
    }
}

void WidgetChangeAvatarGuest::SetHighlightedAvatar() {
    Disable();
    if (highlight_) highlight_->SetActive(true);
    Scale(HighlightedScale);
}

void WidgetChangeAvatarGuest::DeselectAvatar() {
    if (highlight_) highlight_->SetActive(false);
    if (Disabled()) Scale(1);
    Enable();
}

void WidgetChangeAvatarGuest::Scale(float scale) {
    RunAction(NodeActionScaleTo::Create(ScaleSeconds, scale)->SetInterpolator(Interpolator::Elastic06OutInst));
}

void PopupChangeAvatarGuest::Describe(engine::ClassBuilder<PopupChangeAvatarGuest>& type) {
    type.Base<PopupChangeGuest>();
}

void PopupChangeAvatarGuest::Init(bool hasCloseButton, engine::Delegate<void()> onClose,
                                  const std::vector<FastPromo>& promos) {
    PopupChangeGuest::Init(hasCloseButton, std::move(onClose), promos);
    OnOpen += {*this, [this, promos](Popup&) { Load(promos); }};
}

void PopupChangeAvatarGuest::Load(const std::vector<FastPromo>& promos) {
    engine::SceneObject* grid = GetChildSceneObject("Avatars");
    if (!grid || grid->Children().empty()) return;
    engine::SceneObject& avatarTemplate = *grid->Children().front();
    avatarTemplate.SetActive(false);
    for (const FastPromo& promo : promos) {
        auto& avatar = *InstantiateObject(avatarTemplate, grid).Get<WidgetChangeAvatarGuest>();
        avatar.Object().SetActive(true);
        avatars_.emplace_back(&avatar);
        avatar.Init(promo, *this);
    }
    LayOut();
}

/// In rows around the middle, as large as the popup allows.
void PopupChangeAvatarGuest::LayOut() {
    const std::size_t rows = (avatars_.size() + AvatarsPerRow - 1) / AvatarsPerRow;
    const float scale = rows > RowsThatFit ? float(RowsThatFit) / float(rows) : 1;
    if (engine::SceneObject* group = GetChildSceneObject("Avatars"))
        group->Transform().SetLocalScale({scale, scale, 1});
    for (std::size_t i = 0; i < avatars_.size(); ++i) {
        const std::size_t row = i / AvatarsPerRow;
        const std::size_t inRow = std::min(AvatarsPerRow, avatars_.size() - row * AvatarsPerRow);
        const float column = float(i % AvatarsPerRow) - float(inRow - 1) / 2;
        if (avatars_[i])
            avatars_[i]->Transform().SetLocalPosition({column * AvatarDistance, -float(row) * AvatarDistance});
    }
}

void PopupChangeAvatarGuest::SelectAvatar(WidgetChangeAvatarGuest& avatar) {
    if (avatarSelected_) avatarSelected_->DeselectAvatar();
    avatarSelected_ = &avatar;
}

void PopupChangeAvatarGuest::AcceptButtonOnTouch() {
    if (!avatarSelected_) return;
    AcceptButton()->Disable();
    ChangeTo(avatarSelected_->PromoUid());
}

Task<> PopupChangeAvatarGuest::ChangeTo(std::string uid) {
    const PaidOnce::Step take = [this, uid] { return Take(uid, false); },
                         look = [this, uid] { return Take(uid, true); };
    const std::optional<bool> isTaken = co_await face_.Try(take, look);
    // Another face is in use now, perhaps also when the answer got lost.
    using Kestrow::SDK::Services::Feature::Items::Inventory::IInventoryLoader;
    IOC::ActiveContainer::Resolve<IInventoryLoader>().Service().Outdate();
    if (isTaken != true) co_return OnError(isTaken ? refusal_ : "PopupError.ConnectionLost");
    Close();
}

/// Whoever asks again learns whether they have it.
Task<std::optional<bool>> PopupChangeAvatarGuest::Take(std::string uid, bool again) {
    try {
        const FastPromoResponse answer = co_await OpenPromo(uid);
        refusal_ = answer.StatusKey();
        const bool isThereAlready = answer.Status == FastPromoResponse::PromoStatus::KO_ALREADY_GRANTED;
        co_return answer.IsGranted() || (again && isThereAlready);
    } catch (const std::exception&) {  // the log has it
        co_return std::nullopt;
    }
}

}  // namespace KestrowLib
