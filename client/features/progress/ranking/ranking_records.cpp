#include "client/features/progress/ranking/ranking_records.h"

#include <cstdlib>
#include <map>

namespace KestrowLib {

void UserRank::UpdateObject(const ServerObject& source) {
    IdUser = source.GetLong("idUser", -1);
    Nickname = source.GetString("nickname", "JohnDoe");
    WeekTrophies = source.GetInt("weekTrophies", 0);
    Position = source.GetInt("position", -1);
}

void TrophiesLeague::UpdateObject(const ServerObject& source) {
    League = std::int16_t(source.GetInt("league", -1));
    const engine::Table given = source.GetHash("benefitsByPos");
    std::map<int, BenefitWrapper> byPosition;
    for (const auto& [position, benefit] : given)
        if (const auto* const entries = benefit.If<engine::Table>())
            byPosition[std::atoi(position.c_str())] = BenefitWrapper::CreateOrEmpty(*entries);
    BenefitsByPos.clear();
    for (auto& [position, benefit] : byPosition) BenefitsByPos.push_back(std::move(benefit));
}

void TrophiesLeaguePagination::UpdateObject(const ServerObject& source) {
    source.Read("values", Values);
    EndOfLeagues = source.GetLong("endOfLeagues", -1);
}

/// The backend's may be larger than its type says, and items may come without one.
RankingPrize::RankingPrize(const Core::IGive* benefit) {
    using Core::BenefitDesc;
    const BenefitDesc what = benefit ? benefit->GiveDesc() : BenefitDesc::Unkown;
    const auto* const told = dynamic_cast<const BenefitWrapper*>(benefit);
    IsCredits = what == BenefitDesc::LobbyCredits;
    if (IsCredits || what == BenefitDesc::LobbyCoins)
        Money = told ? told->Value() : benefit->CastedValue<std::int64_t>();
    if (what == BenefitDesc::LobbyItem)
        Item = told ? told->Item : benefit->CastedValue<std::shared_ptr<KestrowLib::Item>>();
    if (Item) Picture = Item->StoreGraphicApiRest ? Item->StoreGraphicApiRest->Path : Item->StoreGraphic;
}

}  // namespace KestrowLib
