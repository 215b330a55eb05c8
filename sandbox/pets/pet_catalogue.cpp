#include "sandbox/pets/pet_catalogue.h"

#include <algorithm>
#include <cmath>

#include "sandbox/backend/json_reading.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr const char* Multiplier = "CURRENCY_MULTIPLIER";

double FractionIn(const Object& table, const char* key) { return table[key].ToDouble(); }

/// Of a pet of that level. Before the skill is there, what it will begin with.
double BoostAt(const Object& skill, std::int64_t level) {
    const std::int64_t levels = std::max<std::int64_t>(0, level - NumberIn(skill, "level"));
    return FractionIn(skill, "boost") + FractionIn(skill, "step") * double(levels);
}

}  // namespace

PetCatalogue::PetCatalogue(const std::string& file, std::string language) : language_(std::move(language)) {
    const Object catalogue = ReadJsonTable(file);
    if (const auto* const pets = catalogue["pets"].If<ValueList>()) pets_ = *pets;
    energy_ = TableOf(catalogue["energy"]);
    levelUp_ = TableOf(catalogue["levelUp"]);
    skills_ = TableOf(catalogue["skills"]);
}

const Object& PetCatalogue::Find(const std::string& uid) const {
    for (const Value& pet : pets_)
        if (TextIn(TableOf(pet), "uid") == uid) return TableOf(pet);
    return TableOf({});
}

std::string PetCatalogue::Translate(const Value& texts) const { return InLanguage(TableOf(texts), language_); }

PetCatalogue::Price PetCatalogue::PriceAfter(std::int64_t level) const {
    return {level * NumberIn(levelUp_, "coins"), level * NumberIn(levelUp_, "paws")};
}

std::int64_t PetCatalogue::Raise(const Object& pet, std::int64_t level, const std::string& currency,
                                 std::int64_t reward) const {
    double raised = double(reward);
    const auto* const skills = pet["skills"].If<ValueList>();
    for (const Value& known : skills ? *skills : ValueList()) {
        const Object& skill = TableOf(known);
        const Object& kind = TableOf(skills_[TextIn(skill, "uid")]);
        if (TextIn(kind, "currency") != currency || level < NumberIn(skill, "level") || reward <= 0) continue;
        const double boost = BoostAt(skill, level);
        raised = TextIn(kind, "type") == Multiplier ? raised * boost : raised + boost;
    }
    return std::int64_t(std::floor(raised));
}

Object PetCatalogue::Describe(const Object& pet, std::int64_t level) const {
    const std::string uid = TextIn(pet, "uid");
    return {{"uid", uid},
            {"path", "pets/" + uid},
            {"archetype", TextIn(pet, "archetype")},
            {"energyCost", NumberIn(pet, "energy")},
            {"maxLevel", NumberIn(pet, "maxLevel")},
            {"translated", Object{{"name", TextIn(pet, "name")},
                                  {"description", Translate(pet["description"])},
                                  {"unlockDescription", Translate(pet["unlock"])}}},
            {"rarity", Object{{"uid", TextIn(pet, "rarity")}}},
            {"passives", DescribeSkills(pet, level)}};
}

ValueList PetCatalogue::DescribeSkills(const Object& pet, std::int64_t level) const {
    ValueList described;
    const auto* const skills = pet["skills"].If<ValueList>();
    for (const Value& known : skills ? *skills : ValueList()) {
        const Object& skill = TableOf(known);
        const std::string uid = TextIn(skill, "uid");
        const Object& kind = TableOf(skills_[uid]);
        described.push_back(Object{{"uid", uid},
                                   {"unlockLevel", NumberIn(skill, "level")},
                                   {"path", "pets/skills/" + uid},
                                   {"type", TextIn(kind, "type")},
                                   {"currencyType", TextIn(kind, "currency")},
                                   {"translated", Object{{"description", Translate(kind["text"])}}},
                                   {"currentBoost", BoostAt(skill, level)},
                                   {"nextLevelBoost", BoostAt(skill, level + 1)},
                                   {"locked", level < NumberIn(skill, "level")}});
    }
    return described;
}

Object PetCatalogue::DescribeLevel(std::int64_t level) const {
    const auto amount = [](const char* currency, std::int64_t number) {
        return Object{{"currencyType", currency}, {"amount", number}};
    };
    const Price price = PriceAfter(level);
    return {{"level", level},
            {"costsToLevelUp", ValueList{amount("COINS", price.coins), amount("GENERIC_2", price.experience)}},
            {"gainsToLevelUp", ValueList{amount("POINTS", NumberIn(levelUp_, "gain"))}}};
}

}  // namespace sandbox
