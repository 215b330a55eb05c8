#include "client/features/minigames/records/minigame_records.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/util/collections/enumerable_ext.h"
#include "engine/data/json.h"

namespace KestrowLib::REST::Minigames {
namespace {

using engine::Value;
using engine::ValueList;
using Kestrow::SDK::Extensions::ConvertValue;

template <class Type>
struct NamedType {
    const char* name;
    Type type;
};

template <class Type, std::size_t N>
Type FindType(const NamedType<Type> (&types)[N], const std::string& name) {
    for (const auto& each : types)
        if (each.name == name) return each.type;
    return Type::UNSUPPORTED;
}

template <class T>
std::optional<T> ReadOptional(const ServerObject& source, const char* key,
                              T (ServerObject::*get)(std::string_view, T) const) {
    return source.ContainsKey(key) ? std::optional((source.*get)(key, T())) : std::nullopt;
}
std::optional<std::int64_t> ReadLong(const ServerObject& source, const char* key) {
    return ReadOptional<std::int64_t>(source, key, &ServerObject::GetLong);
}
std::optional<std::int32_t> ReadInt(const ServerObject& source, const char* key) {
    return ReadOptional<std::int32_t>(source, key, &ServerObject::GetInt);
}
std::optional<std::string> ReadText(const ServerObject& source, const char* key) {
    return ReadOptional<std::string>(source, key, &ServerObject::GetString);
}

/// `name` is what the log calls a list of lists; bets are numbers and have none.
void TellOdd(const char* name, const Value& element, const std::exception& error) {
    const std::string text = engine::WriteJson(element).value_or("?");
    if (!name)
        KWLog::F(CommonLogCategories::Minigames)("Expecting float value in 'bets' key, found: {0}", text);
    else if (!element.IsList())
        KWLog::W(CommonLogCategories::Minigames)("Expecting an array in content of '{0}'", name);
    else
        KWLog::W(CommonLogCategories::Minigames)("Wrong values in '{0}' item: {1}\nException: {2}", name, text,
                                                 error.what());
}

/// One entry for each element that `read` makes something of: one that is odd costs nothing but itself.
template <class Entry, class Read>
std::optional<std::vector<Entry>> ReadList(const ServerObject& source, const char* key, const char* name, Read read) {
    if (!source.ContainsKey(key)) return std::nullopt;
    const engine::Table table = source.ToHash();
    const auto* const list = table[key].If<ValueList>();
    std::vector<Entry> entries;
    if (!list) KWLog::W(CommonLogCategories::Minigames)("Expecting array in '{0}'", key);
    for (const Value& element : Extensions::EnumerableExt::NullToEmpty(list)) try {
            entries.push_back(read(element));
        } catch (const engine::InvalidCastException& error) {
            TellOdd(name, element, error);
        }
    return entries;
}

const Value& At(const ValueList& list, std::size_t index) {
    static const Value none;
    return index < list.size() ? list[index] : none;
}

AvailableBetWrapper ReadBet(const Value& element) {
    const auto values = ConvertValue<ValueList>(element);
    return {ConvertValue<std::int64_t>(At(values, 0)), CurrencyType(ConvertValue<std::int32_t>(At(values, 1)))};
}

PaytableCombinationWrapper ReadCombination(const Value& element, double divisor) {
    constexpr std::size_t Symbols = 3;
    const auto values = ConvertValue<ValueList>(element);
    PaytableCombinationWrapper combination;
    if (values.size() <= Symbols) return combination;
    for (std::size_t i = 0; i < Symbols; ++i) combination.Symbols.push_back(ConvertValue<std::int32_t>(values[i]));
    combination.Multiplier = ConvertValue<std::int32_t>(values[Symbols]) / divisor;
    return combination;
}

}  // namespace

void MinigameWrapper::UpdateObject(const ServerObject& source) {
    using enum ListedMinigameType;
    static constexpr NamedType<ListedMinigameType> types[] = {
        {"CUBE", CUBE}, {"SHOOT", SHOOT}, {"SLOTS", SLOTS}, {"EXTRA_BONUS", EXTRA_BONUS}, {"WHEEL", WHEEL}};
    Id = source.GetInt("id", -1);
    Uid = source.GetString("uid");
    Active = source.GetBool("active", false);
    Type = FindType(types, source.GetString("type"));
}

void ListMinigamesResponseWrapper::UpdateObject(const ServerObject& source) {
    if (source.ContainsKey("minigames") && !source.GetCollection("minigames"))
        KWLog::E(CommonLogCategories::Minigames)("Error parsing minigames property");
    source.Read("minigames", Minigames);
}

void MinigameConfigWrapper::UpdateObject(const ServerObject& source) {
    MinBet = ReadLong(source, "minBet");
    MaxBet = ReadLong(source, "maxBet");
    Bets = ReadList<double>(source, "bets", nullptr, [](const Value& bet) { return ConvertValue<double>(bet); });
    Bet = ReadLong(source, "bet");
    CurrencyTypeBet = source.GetEnum("currencyTypeBet", CurrencyType::COINS);
    LimitThermometer = ReadInt(source, "limitThermometer");
    TimeThermometer = ReadLong(source, "timeThermometer");
    TypeOfBet = source.GetEnum("betType", BetType::FIXED);
    AvailableBets = ReadList<AvailableBetWrapper>(source, "availableBets", "availableBets", ReadBet);
    const std::int32_t divisor = source.GetInt("prizeDivisor", 1);
    const auto readCombination = [divisor](const Value& combination) {
        return ReadCombination(combination, divisor == 0 ? 1 : divisor);
    };
    PaytableData =
        ReadList<PaytableCombinationWrapper>(source, "payTableData", "PaytableCombinationsList", readCombination);
}

void UserExtractWrapper::UpdateObject(const ServerObject& source) {
    IdUser = source.GetLong("idUser", -1);
    IdVideoGame = source.GetInt("idVideoGame", -1);
    Nickname = source.GetString("nickname");
    Locale = source.GetString("locale");
    const std::pair<std::int64_t&, const char*> balances[] = {
        {Coins, "coins"}, {Credits, "credits"}, {Points, "points"}, {WeekPoints, "weekPoints"}};
    for (const auto& [balance, key] : balances) balance = source.GetLong(key, -1);
    const std::pair<std::int32_t&, const char*> counts[] = {{WeekGames, "weekGames"},
                                                            {WeekTrophies, "weekTrophies"},
                                                            {WeekWonGames, "weekWonGames"},
                                                            {Games, "games"},
                                                            {WonGames, "wonGames"}};
    for (const auto& [count, key] : counts) count = source.GetInt(key, -1);
    WeekStartTrophies = ReadInt(source, "weekStartTrophies");
    Gender = ReadText(source, "gender");
    DeviceType = ReadText(source, "deviceType");
    Online = source.GetBool("online", false);
}

void MinigameRankingWrapper::UpdateObject(const ServerObject& source) {
    Choice = source.GetInt("choice", -1);
    Quantity = source.GetLong("quantity", -1);
}

void ConfigMinigameResponseWrapper::UpdateObject(const ServerObject& source) {
    using enum MinigameType;
    static constexpr NamedType<MinigameType> types[] = {
        {"CUBE", CUBE}, {"SHOOT", SHOOT}, {"SLOTS", SLOTS}, {"EXTRA_BONUS", EXTRA_BONUS}, {"WHEEL", WHEEL}};
    Uid = source.GetString("miniGameUid");
    source.Read("minigameconfig", Config);
    Type = FindType(types, source.GetString("miniGameType"));
    source.Read("prizes", Prizes);
    Thermometer = ReadInt(source, "thermometer");
    source.Read("extract", Extract);
    source.Read("ranking", Ranking);
}

void SpinWrapper::UpdateObject(const ServerObject& source) {
    Bet = source.GetLong("bet", 0);
    Prize = source.GetLong("prize", 0);
    SpinResult = source.GetIntArray("spinResult");
}

void PlayMinigameResponseWrapper::UpdateObject(const ServerObject& source) {
    source.Read("prize", Prize);
    source.Read("spin", Spin);
    PrizeAmount = ReadLong(source, "prizeAmount");
    const auto type = ReadInt(source, "prizeAmountType");
    PrizeAmountType = type ? std::optional(CurrencyType(*type)) : std::nullopt;
    source.Read("extract", Extract);
    Thermometer = ReadInt(source, "thermometer");
    source.Read("thermometerPrize", ThermometerPrize);
    source.Read("prizes", Prizes);
}

std::int64_t ExtrabonusResponseWrapper::TimeToWait() const {
    constexpr std::int64_t PauseWhenLate = 30'000;
    const std::int64_t left = NextCollect - TimeUtils::CurrentAdjustedServerTimeMillis();
    return left > 0 ? left : PauseWhenLate;
}

void ExtrabonusResponseWrapper::UpdateObject(const ServerObject& source) {
    LastCollect = source.GetLong("lastCollect", -1);
    NextCollect = source.GetLong("nextCollect", -1);
    CanCollect = source.GetBool("canCollect", false);
    TimeBetweenCollect = source.GetLong("timeBetweenCollect", -1);
}

}  // namespace KestrowLib::REST::Minigames

namespace KestrowLib::Model::Minigame {

using Extensions::MiscExt::Fmt;

void GraphicResourceModel::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    Name = source.GetString("name");
    Path = source.GetString("path");
}

std::string GraphicResourceModel::ToString() const { return Fmt("[Id: {0}, Name: {1}, Path: {2}]", Id, Name, Path); }

void MinigameModel::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    Uid = source.GetString("uid");
    Active = source.GetBool("active", false);
    source.Read("graphicResources", GraphicResource);
    static constexpr const char* names[] = {"CUBE", "SHOOT", "SLOTS", "BINGO", "EXTRA_BONUS", "CHEST", "WHEEL"};
    const auto* const name = std::ranges::find(names, source.GetString("type"));
    MinigameType = name == std::end(names) ? Type::UNSUPPORTED : Type(name - std::begin(names));
}

std::string MinigameModel::ToString() const {
    return Fmt("[Id: {0}, Uid: {1}, Active: {2}, GraphicResource: {3}]", Id, Uid, Active, GraphicResource.ToString());
}

}  // namespace KestrowLib::Model::Minigame

namespace KestrowLib::Minigames {

MinigameReward MinigameReward::Of(const REST::Minigames::PlayMinigameResponseWrapper& play) {
    if (play.Prize)
        return {.Amount = play.Prize->Value(), .Prize = play.Prize, .BenefitType = play.Prize->BenefitType()};
    if (play.Spin) return {.Amount = play.Spin->Prize, .SpinResult = play.Spin->SpinResult};
    return {};
}

}  // namespace KestrowLib::Minigames
