#include "client/screens/legacy_ui/popups/popup_services.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr char TravelTag[] = "Travel";

/// None when no folder of this program has such a popup.
const engine::Type* FindPopupClass(const std::string& name) {
    const engine::Type* const type = engine::TypeRegistry::Instance().Find(name);
    return type && type->IsAssignableTo(engine::TypeOf<Popup>()) ? type : nullptr;
}

void Fill(Popup& popup, const engine::Table& data) {
    if (auto* const reader = dynamic_cast<IShowsData*>(&popup)) reader->ShowData(data);
}

}  // namespace

void StartPopupServices() {
    static NamedPopups popups;
    static TravelPopup travelPopup;
    IPopups::SetCurrent(&popups);
    IMessages::SetCurrent(&popups);
    ITravelPopup::SetCurrent(&travelPopup);
}

// By name

bool NamedPopups::Exists(const std::string& popup) const { return FindPopupClass(popup) != nullptr; }

bool NamedPopups::Open(const PopupWish& wish) {
    PopupRequest request;
    request.type = FindPopupClass(wish.popup);
    if (!request.type) return false;
    request.unique = wish.unique;
    request.popupTag = wish.tag;
    if (wish.ofThisGame) request.root = NodePopups::RootOf(request.Name());
    request.onPopupLoaded = PopupRequest::Callback::Free([data = wish.data](Popup& popup) { Fill(popup, data); });
    request.onPreDestroy = PopupRequest::Callback::Free([onClosed = wish.onClosed](Popup&) { onClosed(); });
    return NodePopups::Request(std::move(request));
}

bool NamedPopups::IsOpen(const std::string& popup) const {
    const engine::Type* const type = FindPopupClass(popup);
    return type && NodePopups::IsPopupOpen(*type);
}

void NamedPopups::Close(const std::string& popup) {
    if (const engine::Type* const type = FindPopupClass(popup)) NodePopups::ClosePopup(*type);
}

void NamedPopups::ShowData(const std::string& popup, const engine::Table& data) {
    const engine::Type* const type = FindPopupClass(popup);
    if (Popup* const open = type ? NodePopups::FindPopup(*type) : nullptr) Fill(*open, data);
}

void NamedPopups::OpenMiniGameView(MinigameType type, const std::string& minigameUid, engine::Transform*,
                                   PopupCallback onClose, PopupCallback onOpen) {
    PopupRequest request;
    request.type = FindPopupClass("PopupMiniGameWebview");
    if (!request.type) return;
    request.unique = true;
    const engine::Table data{{"type", std::int64_t(type)}, {"uid", minigameUid}};
    request.onPopupLoaded = PopupRequest::Callback::Free([data, onOpen](Popup& popup) {
        Fill(popup, data);
        onOpen(popup);
    });
    request.onPreDestroy = std::move(onClose);
    NodePopups::Request(std::move(request));
}

void NamedPopups::ShowMessage(const std::string& text, FeedbackType type) {
    NodePopups::ShowErrorMessage(text, type, false);
}

// Without a scene

void NativeDialogs::Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
                        engine::Delegate<void(int button)> onAnswer) {
    const auto answer = [onAnswer](NativeDialog&, engine::TapButton&, int button) {
        onAnswer(button);
        return true;
    };
    using Layouts = NativeDialog::DialogLayouts;
    NativeDialog* const dialog =
        NativeDialog::ShowDialog(buttons.size() > 2 ? Layouts::Vertical : Layouts::Horizontal, title, message,
                                 NativeDialog::Callback::Free(answer), {}, buttons);
    if (dialog) dialog->CloseWhen([onAnswer] { return !onAnswer.IsAlive(); });
}

// During a travel

engine::Task<> TravelPopup::Show(std::string message, bool isDark) {
    isUp_ = false;
    const auto setUp = [this, message, isDark](PopupLoading& popup) {
        KWLog::L(CommonLogCategories::Traveler)("[{0}] Spawning new loading popup", Traveler::LastScene());
        popup_ = &popup;
        popup.SetText(message);
        popup.SetDim(isDark);
        popup.Object().MakePersistent();
        popup.OnIntroFinished += Popup::Callback(*this, [this](Popup&) { isUp_ = true; });
    };
    const auto isLoading = [] { return NodePopups::IsPopupLoading<PopupLoading>(TravelTag); };
    PopupRequest request = NodePopups::MakeRequest<PopupLoading>({*this, setUp}, {}, TravelTag,
                                                                 IGameClient::Current().GetLoadingPopupPath());
    request.root = NodePopups::RootOf(request.Name());
    if (!NodePopups::Request(std::move(request))) co_return;
    co_await engine::Until([isLoading] { return !isLoading(); });
    co_await engine::Until([this] { return isUp_ || !popup_; });
    if (popup_ && popup_->Dim()) popup_->Dim()->MakePersistent();
}

engine::Task<> TravelPopup::Hide() {
    NodePopups::ClosePopup<PopupLoading>(TravelTag);  // also one that hasn't come yet
    co_await engine::Until([this] { return !popup_; });
}

bool TravelPopup::LoadTemplates() { return popup_ && popup_->LoadTemplateLoaders(); }

void TravelPopup::SetProgress(float progress) {
    if (popup_) popup_->SetProgress(progress);
}

}  // namespace KestrowLib
