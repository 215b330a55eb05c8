#include "client/features/accounts/popup_change_nick.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/nickname.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

using engine::Task;

constexpr const char* ItemKind = "changenickname";
/// The server isn't asked for each letter.
constexpr double CheckDelay = 2;

ServerObject AnswerOf(const AsyncExtensionRequestResult& result) {
    return result.Success() ? ServerObject(result.Result->Params()) : ServerObject();
}

std::vector<ServerObject> ObjectsOf(const ServerObject& answer, const char* key) {
    const ServerArray list = answer.GetCollection(key);
    std::vector<ServerObject> objects;
    for (std::size_t i = 0; i < list.Size(); ++i) objects.push_back(list.GetObject(i));
    return objects;
}

void SetText(const Node& node, const char* label, const std::string& text) {
    if (engine::TextRenderer* found = node.GetChildLabel(label)) found->SetText(text);
}

}  // namespace

void PopupChangeNick::Describe(engine::ClassBuilder<PopupChangeNick>& type) {
    type.Base<Popup>()
        .Inject(&PopupChangeNick::server_)
        .Field("valid", &PopupChangeNick::valid_)
        .Field("invalid", &PopupChangeNick::invalid_)
        .Field("neutral", &PopupChangeNick::neutral_);
}

void PopupChangeNick::OnAwake() {
    Popup::OnAwake();
    textField_ = GetChildWidget<InputField>("TextField");
    if (textField_) textField_->RegisterOnSubmitDelegate({*this, [](ITextField& field) { field.HideKeyboard(); }});
    const auto onTouch = [this](const char* name, Button::Callback action) {
        if (Button* button = GetChildButton(name)) button->OnTouched += std::move(action);
    };
    onTouch("ButtonHelp", Button::Callback::Free([](Button&) {
                Message options;
                options.hasButton = false;
                ShowMessage(ILocales::Current().Get("PopupChangeNick.rules"), options);
            }));
    onTouch("ButtonHasItemCancel", Button::Callback::Of<&PopupChangeNick::OnCancel>(this));
    onTouch("ButtonBuyItemCancel", Button::Callback::Of<&PopupChangeNick::OnCancel>(this));
    onTouch("ButtonConfirm", {*this, [this](Button&) {
                                  const std::string name = Typed();
                                  if (Nickname::Clean(name).size() < Nickname::MinLength)
                                      return Mark(Verdict::Invalid, "PopupChangeNick.nickInvalid", name);
                                  if (!isChanging_) ChangeName(name);
                              }});
}

void PopupChangeNick::Init(int itemUsages) {
    if (const UserVariables* player = IGameClient::Current().PlayerVariables())
        SetText(*this, "LabelActualNick", player->NickName());
    if (itemUsages == Unknown) {
        LookForItem();
        return;
    }
    itemUsages_ = itemUsages;
    ShowLayout(true);
}

void PopupChangeNick::IntroTween() {
    if (isReady_) return Popup::IntroTween();
    Transform().SetLocalScale({0, 0, 1});
}

void PopupChangeNick::ShowPopup() {
    if (std::exchange(isReady_, true)) return;
    Transform().SetLocalScale(DefaultScale());
    Popup::IntroTween();
}

void PopupChangeNick::OnCancel(Button&) {
    ShowErrorMessage("PopupChangeNick.remember", FeedbackType::Neutral);
    Close();
}

// The item

Task<> PopupChangeNick::LookForItem() {
    const std::optional<bool> isThere = co_await ShowOwnedItem();
    if (isThere == false) OfferItem();
    if (isThere) co_return;
    ShowErrorMessage("PopupChangeNick.warning");  // whoever has one isn't sold another
    Close();
}

/// Whether the player has one. Nothing when the server doesn't say so.
Task<std::optional<bool>> PopupChangeNick::ShowOwnedItem() {
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    const engine::GameServerObject query{{"s", std::int32_t(2)}, {"t", false}, {"c", account}};
    const auto result = co_await server_->Ask("store.inventory", query);
    if (!AnswerOf(result)) co_return std::nullopt;
    for (const ServerObject& entry : ObjectsOf(AnswerOf(result), "inventory")) {
        const ServerObject item = entry.GetObject("item");
        const auto kinds = item.GetStringArray("equipmentTypes");
        if (std::find(kinds.begin(), kinds.end(), ItemKind) == kinds.end()) continue;
        itemUsages_ = item.GetInt("maxUses", 0);
        ShowLayout(true);
        co_return true;
    }
    co_return false;
}

/// The cheapest one. An item without a price is one that can't be bought for coins.
Task<> PopupChangeNick::OfferItem() {
    const engine::GameServerObject query{{"et", ItemKind}, {"zone", ""}};
    const auto result = co_await server_->Ask("store.itemsByEquipmentType", query);
    ServerObject cheapest;
    for (const ServerObject& item : ObjectsOf(AnswerOf(result), "items")) {
        const int best = cheapest.GetInt("costCoins", 0);
        if (best == 0 || item.GetInt("costCoins", 0) < best) cheapest = item;
    }
    if (!cheapest) {
        ShowErrorMessage("PopupChangeNick.warning");
        co_return Close();
    }
    const int itemId = cheapest.GetInt("id", 0);
    const struct {
        const char *button, *label, *cost, *question;
        CurrencyType currency;
    } offers[] = {
        {"ButtonBuyCoins", "LabelCostCoins", "costCoins", "PopupChangeNick.buyWithCoins", CurrencyType::Coins},
        {"ButtonBuyCredits", "LabelCostCredits", "costCredits", "PopupChangeNick.buyWithCredits",
         CurrencyType::Credits},
    };
    for (const auto& offer : offers) {
        const int price = cheapest.GetInt(offer.cost, 0);
        SetText(*this, offer.label, Extensions::MiscExt::ToStringLocale(price));
        Button* button = GetChildButton(offer.button);
        if (!button) continue;
        const auto onAnswer = [this, itemId, currency = offer.currency](DialogResult answer) {
            if (answer == DialogResult::Accept) Buy(itemId, currency);
        };
        const OnResult answered{*this, onAnswer};
        button->OnTouched +=
            {*this, [question = offer.question, price, answered](Button&) {
                 const ILocales& texts = ILocales::Current();
                 Dialog options;
                 options.locale = false;
                 ShowDialog(texts.Get("PopupChangeNick.confirmation"), texts.Get(question, {price}), answered, options);
             }};
    }
    ShowLayout(false);
}

Task<> PopupChangeNick::Buy(int itemId, CurrencyType currency) {
    LoadingCover cover;
    const engine::GameServerObject order{{"id", std::int32_t(itemId)}, {"type", CurrencyTypeConv::ToInt(currency)}};
    const PaidOnce::Step buy = [this, order] { return Order(order); };
    const PaidOnce::Step look = [this] { return ShowOwnedItem(); };
    const std::optional<bool> isBought = co_await purchase_.Try(buy, look);
    cover.Hide();
    if (isBought != true) IToasts::Current().SayWhatBecameOfIt(isBought);
}

/// What the player has now, the inventory tells.
Task<std::optional<bool>> PopupChangeNick::Order(engine::GameServerObject order) {
    const auto result = co_await server_->Ask("store.buy", order);
    const bool isRefused = AnswerOf(result) && AnswerOf(result).GetInt("id", 0) == 0;
    co_return isRefused ? std::optional(false) : std::nullopt;
}

void PopupChangeNick::ShowLayout(bool hasItem) {
    if (auto* layout = GetChildSceneObject("HasItemLayout")) layout->SetActive(hasItem);
    if (auto* layout = GetChildSceneObject("BuyItemLayout")) layout->SetActive(!hasItem);
    SetText(*this, "LabelAmount", std::to_string(itemUsages_));
    if (hasItem) SetUpNameButtons();
    ShowPopup();
}

// The name

void PopupChangeNick::SetUpNameButtons() {
    typed_ = Typed();
    Mark(Verdict::Unknown);
}

std::string PopupChangeNick::Typed() const { return textField_ ? textField_->GetText() : std::string(); }

void PopupChangeNick::OnLateUpdate() {
    Popup::OnLateUpdate();
    const std::string typed = Typed();
    if (isReady_ && typed != typed_) OnTyped(typed);
    if (checkTime_ <= 0 || engine::Application::Current().Clock().PreciseTime() < checkTime_) return;
    checkTime_ = 0;
    CheckTyped();
}

void PopupChangeNick::OnTyped(const std::string& text) {
    typed_ = text;
    Mark(Verdict::Unknown);
    ScheduleCheck();
}

void PopupChangeNick::ScheduleCheck() {
    checkTime_ = engine::Application::Current().Clock().PreciseTime() + CheckDelay;
}

void PopupChangeNick::CheckTyped() {
    const auto known = nicksTested_.find(typed_);
    if (known != nicksTested_.end())
        return known->second ? Mark(Verdict::Valid, "PopupChangeNick.nickValid", typed_)
                             : Mark(Verdict::Invalid, "PopupChangeNick.nickInUse", typed_);
    if (engine::Utf16Length(typed_) > Nickname::MaxLength)
        return Mark(Verdict::Invalid, "PopupChangeNick.MaxLenght", std::to_string(Nickname::MaxLength));
    if (Nickname::Clean(typed_).size() < Nickname::MinLength)
        return Mark(Verdict::Invalid, "PopupChangeNick.nickInvalid", typed_);
    TestName(typed_);
}

Task<> PopupChangeNick::TestName(std::string name) {
    const engine::GameServerObject query{{"nickname", name}, {"test", true}};
    const auto result = co_await server_->Ask("lobby.changeNickname", query);
    const ServerObject answer = AnswerOf(result);
    if (!answer) {
        if (name == typed_) ScheduleCheck();
        co_return;
    }
    const bool isValid = answer.GetBool("valid", false), isRepeated = answer.GetBool("repeated", false);
    nicksTested_.emplace(name, isValid && !isRepeated);
    if (name != typed_) co_return;  // the player has typed on
    if (!answer.GetBool("bought", false)) co_return Mark(Verdict::Invalid, "PopupChangeNick.warning");
    if (isRepeated) co_return Mark(Verdict::Invalid, "PopupChangeNick.nickInUse", name);
    Mark(isValid ? Verdict::Valid : Verdict::Invalid,
         isValid ? "PopupChangeNick.nickValid" : "PopupChangeNick.nickInvalid", name);
}

Task<> PopupChangeNick::ChangeName(std::string name) {
    isChanging_ = true;
    LoadingCover cover;
    answer_ = {};
    const PaidOnce::Step change = [this, name] { return Rename(name); };
    const PaidOnce::Step look = [this, name] { return IsCalled(name); };
    const std::optional<bool> isDone = co_await change_.Try(change, look);
    cover.Hide();
    isChanging_ = false;
    if (isDone == true) co_return OnRenamed();
    if (!answer_) co_return IToasts::Current().SayWhatBecameOfIt(isDone);
    if (!answer_.GetBool("bought", false)) co_return Mark(Verdict::Invalid, "PopupChangeNick.warning");
    if (answer_.GetBool("repeated", false)) co_return Mark(Verdict::Invalid, "PopupChangeNick.nickInUse", name);
    if (!answer_.GetBool("valid", false)) Mark(Verdict::Invalid, "PopupChangeNick.nickInvalid", name);
}

Task<std::optional<bool>> PopupChangeNick::Rename(std::string name) {
    const engine::GameServerObject wish{{"nickname", name}, {"test", false}};
    const auto result = co_await server_->Ask("lobby.changeNickname", wish);
    answer_ = AnswerOf(result);
    if (!answer_) co_return std::nullopt;
    co_return answer_.GetBool("completed", false);
}

/// The same name once more would use up another change.
Task<std::optional<bool>> PopupChangeNick::IsCalled(std::string name) {
    const engine::GameServerObject query{{"id", IGameClient::Current().GetPlayerKestrowId()}};
    const auto result = co_await server_->Ask("lobby.userVariables", query);
    const ServerObject player = AnswerOf(result);
    if (!player) co_return std::nullopt;
    co_return player.GetString("realName") == name;
}

/// The game server tells the new name at the next login.
void PopupChangeNick::OnRenamed() {
    Message options;
    options.title = ILocales::Current().Get("PopupChangeNick.title");
    options.onAccept = engine::Delegate<void(bool)>::Free([](bool) { ConnectionHelpers::ReloginToGameServer(); });
    ShowMessage(ILocales::Current().Get("PopupChangeNick.changeSuccess"), options);
    Close();
}

void PopupChangeNick::Mark(Verdict verdict, const char* key, const std::string& argument) {
    if (Button* confirm = GetChildButton("ButtonConfirm")) confirm->Enable(verdict == Verdict::Valid);
    if (textField_)
        textField_->SetTextColor(verdict == Verdict::Valid     ? valid_
                                 : verdict == Verdict::Invalid ? invalid_
                                                               : neutral_);
    const bool isKnown = verdict != Verdict::Unknown;
    if (engine::TextRenderer* info = GetChildLabel("LabelInfo")) {
        info->Object().SetActive(isKnown);
        if (isKnown) info->SetText(ILocales::Current().Get(key, {argument}));
    }
    if (engine::SpriteRenderer* tick = GetChildSprite("SpriteTick")) {
        tick->Object().SetActive(isKnown);
        const char* picture = verdict == Verdict::Valid ? "icon_check" : "icon_close";
        if (isKnown) tick->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(picture));
    }
}

}  // namespace KestrowLib
