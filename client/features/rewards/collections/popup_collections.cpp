/*
 * Fills the popup with one row per collection and lets the player collect from a row. Load first
 * asks for the list, which gives only the order and the uids, and AddRows then asks for each
 * collection by itself. missing_ holds the uids that have no row yet; while there are some, again_
 * calls AddRows later. The first row switches waiting_ off, and Load takes that as the sign that
 * something came. A row draws itself anew from a whole Collection, at first and after each answer
 * to collecting.
 */
#include "client/features/rewards/collections/popup_collections.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/rewards/collections/collection_notices.h"
#include "client/features/rewards/collections/user_collections.h"
#include "client/screens/views/named_screens.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

using KestrowLib::CollectionsManager;
using KestrowLib::UserCollectionsSettings;

/// What things stand on, by how hard they are to come by.
constexpr engine::Color Common = engine::Color::Hex(0xE4D9F7);
// Indexed by CollectibleCategory: None and Common share the first colour, Uncommon is at 2 and
// Rare at 3. A new category needs an entry here.
constexpr engine::Color Grounds[] = {Common, Common, engine::Color::Hex(0xCFE2FE), engine::Color::Hex(0xFFE9B5)};
constexpr float VeilAlpha = 0.75f;

}  // namespace

void CollectionRow::Describe(ClassBuilder<CollectionRow>& type) {
    type.Base<Actor>()
        .Field("collectionName", &CollectionRow::name_)
        .Field("progress", &CollectionRow::progress_)
        .Field("pictures", &CollectionRow::pictures_)
        .Field("missing", &CollectionRow::missing_)
        .Field("prize", &CollectionRow::prize_)
        .Field("prizePicture", &CollectionRow::prizePicture_)
        .Field("prizeText", &CollectionRow::prizeText_)
        .Field("collect", &CollectionRow::collect_);
}

void CollectionRow::OnAwake() {
    Actor::OnAwake();
    collect_->OnClick.AddListener({*this, [this] { Collect(); }});
}

// Runs again on the same row after collecting, so everything that can be on or off is set both
// ways.
void CollectionRow::Show(KestrowLib::Collection collection) {
    collection_ = std::move(collection);
    const auto& all = collection_.Collectibles;
    name_->SetText(collection_.Translated.ShortDescription);
    progress_->SetText(std::to_string(collection_.CountCollected()) + "/" + std::to_string(all.size()));
    // The loop goes over the places in the row, not over the collectibles. With six places and
    // four collectibles the last two places are hidden; with eight collectibles two have no
    // picture but still count in the progress text. missing_ needs an entry for each place that is
    // filled.
    for (std::size_t i = 0; i < pictures_.size(); ++i) {
        pictures_[i]->Object().Parent()->SetActive(i < all.size());
        // Beyond this point all[i] has to exist.
        if (i >= all.size()) continue;
        pictures_[i]->SwitchTo(all[i].GraphicResources.Path);
        missing_[i]->SetActive(!all[i].IsCollected);
        const engine::Color ground = Grounds[std::size_t(all[i].Type.Category)];
        pictures_[i]->Object().Parent()->Get<engine::SpriteRenderer>()->SetColor(ground);
        missing_[i]->Get<engine::SpriteRenderer>()->SetColor(ground.WithAlpha(VeilAlpha));
    }
    collect_->Object().SetActive(collection_.HasPrizeAvailable());
    ShowPrize();
}

void CollectionRow::ShowPrize() {
    const auto prize = KestrowLib::PrizeOf(collection_);
    prize_->SetActive(prize.has_value());
    if (!prize) return;
    prizeText_->SetText(prize->AmountText());
    // An item has its picture at a path of its own; any other prize takes a sprite from the assets
    // by name.
    if (prize->IsItem()) return prizePicture_->SwitchTo(prize->BenefitPath);
    prizePicture_->ShowParent();
    prizePicture_->Get<engine::SpriteRenderer>()->SetSprite(
        engine::Application::Current().Assets().Load<const engine::Sprite>(prize->SpriteName()));
}

engine::Task<> CollectionRow::Collect() {
    // Off until the end, so that a second touch can't start collecting again while an answer is
    // awaited.
    collect_->ToggleInteractable(false);
    CollectionsManager& collections = CollectionsManager::Current();
    const auto prizes = collections.CollectRewards(collection_);
    const bool isCollected = co_await Follow(prizes);
    if (!isCollected) {  // they may be paid all the same, only nobody heard it
        const auto status = collections.RequestCollection(collection_.Uid);
        const bool isKnown = co_await Follow(status);
        // Silent when the second answer shows that no prize waits any more. If one still waits,
        // the message gets false; if this request failed too, it gets no value, as nobody knows.
        if (!isKnown || collection_.HasPrizeAvailable())
            KestrowLib::IToasts::Current().SayWhatBecameOfIt(isKnown ? std::optional(false) : std::nullopt);
    }
    // Reached after failed requests too, because Follow turns their exceptions into false.
    collect_->ToggleInteractable(true);
}

engine::Task<bool> CollectionRow::Follow(engine::Task<KestrowLib::Collection> answer) {
    try {
        KestrowLib::Collection whole = co_await answer;
        Show(std::move(whole));
        co_return true;
    } catch (const std::exception&) {
        co_return false;
    }
}

void PopupCollections::Describe(ClassBuilder<PopupCollections>& type) {
    type.Base<BaseUIView>()
        .Field("container", &PopupCollections::container_)
        .Field("rowTemplate", &PopupCollections::rowTemplate_)
        .Field("closeButton", &PopupCollections::close_)
        .Field("waiting", &PopupCollections::waiting_);
}

engine::Task<> PopupCollections::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    close_->OnClick.AddListener({*this, [this] { Quit(); }});
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    const auto* const uid = data["uid"].If<std::string>();
    // Not awaited: the popup goes on opening while the collections are fetched.
    Load(uid ? *uid : std::string());
    return BaseUIView::Initialize(parameters);
}

engine::Task<> PopupCollections::Load(std::string first) {
    bool hasFailed = false;
    try {
        std::vector<KestrowLib::Collection> all = co_await CollectionsManager::Current().RequestAllCollections();
        // The others keep their order: with c as `first`, a b c d becomes c a b d. If none
        // matches, nothing moves.
        std::ranges::stable_partition(all, [&](const auto& collection) { return collection.Uid == first; });
        // The uids are enough, since the list doesn't say which things the player has. The full
        // status comes with AddRows.
        for (const KestrowLib::Collection& collection : all) missing_.push_back(collection.Uid);
    } catch (const std::exception&) {
        // Only noted here, because a coroutine can't await inside a catch block.
        hasFailed = true;
    }
    co_await AddRows();
    const bool isEmpty = waiting_->IsActive();
    // With a row on screen the popup stays, even if others are still missing. Without one it
    // closes if the list failed or if it named collections and none of them came; an empty list
    // doesn't close it.
    if (!isEmpty || (!hasFailed && missing_.empty())) co_return;
    KestrowLib::IToasts::Current().SayThatItFailed();
    Quit();
}

/// Those that don't come now follow as soon as they can.
engine::Task<> PopupCollections::AddRows() {
    std::vector<engine::Task<std::optional<KestrowLib::Collection>>> answers;
    // All are asked for before the first answer is awaited. The rows still come in the order of
    // missing_, because the answers are taken in that order.
    for (const std::string& uid : missing_) answers.push_back(Ask(uid));
    for (const auto& answer : answers) {
        std::optional<KestrowLib::Collection> whole = co_await answer;
        // Two runs of AddRows can overlap and ask for the same uid. Whichever answer comes second
        // finds nothing to erase and adds no second row.
        if (whole && std::erase(missing_, whole->Uid) > 0) AddRow(std::move(*whole));
    }
    // AddRow only marks the collections as seen; this saves them together.
    UserCollectionsSettings::CollectionsSettingsUpdated();
    missing_.empty() ? again_.Settle() : again_.Later();
}

/// Nothing when it fails. The player may have closed the popup by then.
engine::Task<std::optional<KestrowLib::Collection>> PopupCollections::Ask(std::string uid) {
    // Static and with its own copy of the uid, so nothing of the popup is touched after the wait.
    try {
        const auto answer = CollectionsManager::Current().RequestCollection(uid);
        KestrowLib::Collection whole = co_await answer;
        co_return whole;
    } catch (const std::exception&) {
        co_return std::nullopt;
    }
}

void PopupCollections::AddRow(KestrowLib::Collection whole) {
    waiting_->SetActive(false);
    // Passing the count marks the collection as looked at. It has to come before `whole` is moved
    // into the row.
    UserCollectionsSettings::UpdateUserCollection(whole.Uid, whole.HasPrizeAvailable(), whole.CountCollected());
    SceneObject& row =
        KestrowLib::IOC::ActiveContainer::Instantiate(rowTemplate_, &container_->Object(), engine::Vec3(), true, false);
    row.Get<CollectionRow>()->Show(std::move(whole));
    // After Show, so that the layout is worked out with the row already filled.
    container_->Rebuild();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
