/*
 * Fills the fields of the extra bonus wheel with prizes, stops it at the one that was won and dims
 * its spin button meanwhile. SetBenefits orders the prizes, hands one to each field and keeps the
 * list, so it has to run before StopAtPrize can find a prize by its index. Each field derives its
 * picture and its label from the prize it holds. Once a field is selected the wheel highlights and
 * the button goes dark, until ResetState undoes both.
 */
#include "client/features/rewards/wheel/daily_bonus_roulette.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "engine/app/application.h"

namespace KestrowLib {

using BenefitTypes = BenefitWrapper::BenefitTypes;
using Extensions::MiscExt::SetActive;

// Money is matched by the benefit's type first, and after that only the item's sort counts.
std::string BenefitSpriteName(const BenefitWrapper& benefit) {
    using enum BenefitTypes;
    constexpr std::pair<BenefitTypes, const char*> money[] = {
        {COINS, "Benefit_coin"}, {CREDITS, "Benefit_credit"}, {POINTS, "Benefit_points"}};
    for (const auto& [type, name] : money)
        if (benefit.BenefitType() == type) return name;
    using Sort = EquipmentTypeApiRest::TypeEnum;
    constexpr std::pair<Sort, const char*> items[] = {{Sort::GiftCard, "Benefit_item_card"},
                                                      {Sort::Pairs, "Benefit_item_pairs"},
                                                      {Sort::Turbo, "Benefit_item_turbo"}};
    const bool hasSort = benefit.Item && !benefit.Item->EquipmentTypesApiRest.empty();
    // The first equipment type alone decides. An item without any becomes Unsupported, which isn't
    // in the table, and so ends at the generic picture.
    const Sort sort = hasSort ? benefit.Item->EquipmentTypesApiRest.front().Type() : Sort::Unsupported;
    for (const auto& [each, name] : items)
        if (sort == each) return name;
    return "Benefit_item_generic";
}

std::int64_t CountOfItems(const BenefitWrapper& benefit) {
    // Two items of 3 uses each make 6; with MaxUses 0 or below each counts once, which makes 2.
    // The cast comes before the multiplication, so the product isn't cut to int.
    return std::int64_t(benefit.Item ? std::max(1, benefit.Item->MaxUses) : 1) * benefit.Amount();
}

// A field

void DailyBonusRouletteSlice::Describe(engine::ClassBuilder<DailyBonusRouletteSlice>& type) {
    type.Base<RouletteSlice>()
        .Field("highlightedSticks", &DailyBonusRouletteSlice::highlightedSticks_)
        .Field("prizeLabel", &DailyBonusRouletteSlice::prizeLabel_)
        .Field("vipPreset", &DailyBonusRouletteSlice::vipPreset_)
        .Field("vipHighlightedPreset", &DailyBonusRouletteSlice::vipHighlightedPreset_);
}

void DailyBonusRouletteSlice::OnAwake() {
    RouletteSlice::OnAwake();
    SetActive(highlightedSticks_, false);
}

void DailyBonusRouletteSlice::SetPrize(const BenefitWrapper& prize) {
    prize_ = prize;
    UpdateSlice();
}

void DailyBonusRouletteSlice::UpdateSlice() {
    RouletteSlice::UpdateSlice();
    // SetPrizeSprite reads the prize without a check, so a field that has none yet must not get
    // there.
    if (prize_) SetPrizeSprite();
}

std::string DailyBonusRouletteSlice::GetLabelText() const {
    using Extensions::MiscExt::ToStringLocale;
    if (!prize_) return "0";
    // Money shows its value, and things show their count of uses, such as "x6".
    if (prize_->BenefitType() != BenefitTypes::ITEM) return ToStringLocale(prize_->Value());
    return "x" + ToStringLocale(CountOfItems(*prize_));
}

void DailyBonusRouletteSlice::SetPrizeSprite() {
    ShowSprite(GetChildSprite("SpritePrizeIcon"), BenefitSpriteName(*prize_));
}

void DailyBonusRouletteSlice::SetVipTextPreset(bool isHighlighted) {
    if (prizeLabel_) prizeLabel_->SetPreset(isHighlighted ? vipHighlightedPreset_ : vipPreset_);
}

// Place 1 gets the first special panel and any other number the second.
void DailyBonusRouletteSlice::SetBestSlice(int place) {
    ShowSprite(Get<engine::SpriteRenderer>(), place == 1 ? "panel-special1" : "panel-special2");
    SetColors({engine::Color::White()});
    SetVipTextPreset(true);
    SetActive(highlightedSticks_, true);
}

void DailyBonusRouletteSlice::SetColors(const std::vector<engine::Color>& colors) {
    // With all three lists the same, the field keeps its colours whether it is selected or not.
    normalColor_ = currentColor_ = selectedColor_ = colors;
}

// The wheel

void DailyBonusRoulette::Describe(engine::ClassBuilder<DailyBonusRoulette>& type) { type.Base<Roulette>(); }

void DailyBonusRoulette::OnAwake() {
    Roulette::OnAwake();
    // The code here checks this for null before each use, so a wheel without such a child merely
    // has nothing to darken.
    spinButton_ = GetChildButton("SpinButton");
    // Before anybody hears that it has ended: who has won nothing gets a fresh wheel at once.
    OnSliceSelected.AddListener({*this, [this](RouletteSlice*) { HighlightSelectedSlice(); }});
}

DailyBonusRouletteSlice* DailyBonusRoulette::Slice(int index) const {
    const bool isThere = Extensions::MiscExt::InRange(SliceList(), index);
    // Null stands both for an index outside the wheel and for a field of another class, so callers
    // have to check.
    return isThere ? dynamic_cast<DailyBonusRouletteSlice*>(SliceList()[std::size_t(index)]) : nullptr;
}

/// Another number than expected is shown as well as it can be: empty fields would be spun for a "0".
DailyBonusRoulette::Prizes DailyBonusRoulette::SetBenefits(Prizes prizes, bool isPaidFor) {
    if (int(prizes.size()) != Slices())
        KWLog::W(CommonLogCategories::Minigames)(
            "Server gave us a wheel that has not the same number of slices that our Roulett! Server:{0} expected:{1}",
            int(prizes.size()), Slices());
    // Has to come before the fields are filled, or they would show the old order.
    if (isPaidFor) RelocateBestPrizes(prizes);
    // With 8 fields and 3 prizes the fields show prizes 0, 1, 2, 0, 1, 2, 0, 1. The check for an
    // empty list also keeps the remainder from dividing by zero.
    for (int i = 0; i < Slices() && !prizes.empty(); ++i)
        if (auto* const slice = Slice(i)) slice->SetPrize(prizes[std::size_t(i) % prizes.size()]);
    // Kept as reordered, so an index into the list that was passed in may mean another prize here.
    return prizes_ = std::move(prizes);
}

void DailyBonusRoulette::StopAtPrize(int prizeIndex) {
    if (!Extensions::MiscExt::InRange(prizes_, prizeIndex)) return StopAtRandom();
    // On 8 fields prize 9 belongs to field 1, which has shown prize 1 until now. The field
    // therefore gets prize 9 before the wheel stops there.
    const int field = prizeIndex % Slices();
    if (auto* const slice = Slice(field)) slice->SetPrize(prizes_[std::size_t(prizeIndex)]);
    StopAt(field);
}

/// The two that pay the most coins change places with whatever is there.
void DailyBonusRoulette::RelocateBestPrizes(Prizes& prizes) {
    // Coins of 10, 500, 300, 5, 1, 2, 20, 8 become 500, 10, 20, 5, 1, 2, 300, 8: first 500 and 10
    // change places, then 300 and 20.
    for (const int place : {BestSlice, SecondBestSlice}) {
        std::size_t best = prizes.size();
        for (std::size_t i = 0; i < prizes.size(); ++i) {
            // The second round must pass over the winner of the first, or it would carry it off to
            // the other place.
            const bool isTaken = place == SecondBestSlice && i == std::size_t(BestSlice);
            if (isTaken || prizes[i].BenefitType() != BenefitTypes::COINS) continue;
            if (best == prizes.size() || prizes[i].Value() > prizes[best].Value()) best = i;
        }
        // Without another coin prize, or with fewer than 7 prizes for the second place, the rest
        // stays as it is.
        if (best == prizes.size() || std::size_t(place) >= prizes.size()) return;
        std::swap(prizes[best], prizes[std::size_t(place)]);
    }
}

void DailyBonusRoulette::HighlightSelectedSlice() {
    for (RouletteSlice* const slice : SliceList()) slice->HighlightSelectedSlice();
    auto* const picture = spinButton_ ? spinButton_->Get<engine::SpriteRenderer>() : nullptr;
    // A colour that is already kept means the button is dark. Going on would keep the dark colour
    // as the original and darken it once more.
    if (!picture || originalColor_) return;
    originalColor_ = picture->Color();
    picture->SetColor(Kestrow::SDK::Extensions::ColorExtensions::MakeDarker(picture->Color(), 0.5f));
}

void DailyBonusRoulette::ResetState() {
    // Taking the colour out marks the button as lit again, so a second reset leaves its colour
    // alone.
    const auto color = std::exchange(originalColor_, std::nullopt);
    if (auto* const picture = spinButton_ ? spinButton_->Get<engine::SpriteRenderer>() : nullptr; picture && color)
        picture->SetColor(*color);
    for (RouletteSlice* const slice : SliceList()) slice->ResetSlice();
}

}  // namespace KestrowLib
