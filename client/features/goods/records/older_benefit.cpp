/*
 * Fills benefit records from server objects of differing shape and gives out their values by kind.
 * Benefit settles its kind first and reads its value once, from a key that depends on that kind;
 * its getters convert the stored value. BenefitWrapper keeps the source object instead and reads
 * "value" from it when asked. Until UpdateObject has run, the getters have only defaults to tell.
 */
#include "client/features/goods/records/older_benefit.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/engine/color_extensions.h"

namespace KestrowLib::Core {
namespace {

namespace BenefitUtils = Kestrow::SDK::ApiRest::Common::Models::BenefitUtils;

/// Servers may send what is no such thing.
template <class T>
T ConvertOr(const engine::Value& value, T otherwise) {
    // An empty value gives the fallback without a conversion, and a failed cast gives it too, so
    // the typed getters can be called whatever the kind is. Other exceptions pass through.
    try {
        return value.IsNothing() ? otherwise : Kestrow::SDK::Extensions::ConvertValue<T>(value);
    } catch (const engine::InvalidCastException&) {
        return otherwise;
    }
}

// The kind picks the key: for Int, a record with "int" 5 and "str" "x" gives 5 and the text is
// ignored. A missing number reads as 0, while kinds without a case give an empty value.
engine::Value ReadValue(const ServerObject& source, BenefitTypeEnum type) {
    switch (type) {
        case BenefitTypeEnum::Graphic:
            return source.GetString("g");
        case BenefitTypeEnum::Int:
            return source.GetInt("int", 0);
        case BenefitTypeEnum::String:
            return source.GetString("str");
        case BenefitTypeEnum::Double:
            return source.GetDouble("d", 0);
        case BenefitTypeEnum::Item:
            // The item is stored as a pointer to Tracked, since ItemValue asks the value for that
            // very type before it casts down.
            if (const auto item = Item::CreateOrNull(source.GetObject("item")))
                return std::shared_ptr<engine::Tracked>(item);
            return {};
        default:
            return {};
    }
}

}  // namespace

void Benefit::UpdateObject(const ServerObject& source) {
    const std::int32_t type = source.GetInt("t", -1);
    // The range is checked before the cast: a missing "t" reads as -1 and becomes Unknown, as does
    // a number above Double.
    const bool isKnown = type >= 0 && type <= std::int32_t(BenefitTypeEnum::Double);
    BenefitType = isKnown ? BenefitTypeEnum(type) : BenefitTypeEnum::Unknown;
    DescriptionRaw = source.GetString("de");
    Description = BenefitUtils::GetBenefitDesc(DescriptionRaw);
    IdInventoryItem = source.GetLong("ii", 0);
    // ReadValue chooses its key by BenefitType, so the kind has to be set by now.
    value_ = ReadValue(source, BenefitType);
    id_ = source.GetInt("id", 0);
    amount_ = source.GetInt("amount", 1);
    itemAmount_ = source.GetInt("itemAmount", 0);
    text_ = source.GetString("tr");
}

std::int32_t Benefit::IntValue() const { return ConvertOr<std::int32_t>(value_, 0); }
double Benefit::DoubleValue() const { return ConvertOr<double>(value_, 0); }
std::string Benefit::StringValue() const { return ConvertOr<std::string>(value_, ""); }
// Null when the value holds no tracked object, or one that isn't an Item; callers have to check.
std::shared_ptr<Item> Benefit::ItemValue() const {
    const auto* object = value_.If<std::shared_ptr<engine::Tracked>>();
    return object ? std::dynamic_pointer_cast<Item>(*object) : nullptr;
}

engine::Color Benefit::GetColorValue(const engine::Color& defaultColor) const {
    return Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML(StringValue(), defaultColor);
}

// The id is stored whatever the kind, but Action and Unknown hide it here.
std::int32_t Benefit::GetId() const {
    return BenefitType == BenefitTypeEnum::Action || BenefitType == BenefitTypeEnum::Unknown ? -1 : id_;
}

// IsItem has already made sure that ItemValue isn't null, so the pointer can be followed without
// another check.
std::string Benefit::GetLocalText() const { return IsItem() ? ItemValue()->Description : text_; }
std::string Benefit::GetLocalTitleText() const { return IsItem() ? ItemValue()->Title : ""; }

std::string Benefit::ToString() const {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    const auto item = ItemValue();
    return "[" + ToString(engine::TypeOf<BenefitDesc>(), int(Description)) + "] - [" +
           (item ? item->ToString() : StringValue()) + "]";
}

}  // namespace KestrowLib::Core

namespace KestrowLib {

void BenefitWrapper::UpdateObject(const ServerObject& source) {
    // Kept because Value, IntValue, StringValue and HeldValue read from it later.
    source_ = source;
    Id = source.GetInt("id", -1);
    Name = source.GetString("name");
    Description = source.GetString("description");
    BenefitValue = Core::BenefitUtils::GetBenefitTypeEnum(source.GetString("type"));
    // A kind that isn't recognised counts as a number, so with "value" 50 IntValue gives 50
    // instead of 0.
    if (BenefitValue == BenefitValueType::Unknown) BenefitValue = BenefitValueType::Int;
    Item = KestrowLib::Item::CreateOrNull(source.GetObject("item"));
    amount_ = source.GetInt("amount", 1);
}

// Answers only for its own kind, unlike Value, which reads the number without looking at the kind.
std::int32_t BenefitWrapper::IntValue() const {
    return BenefitValue == BenefitValueType::Int ? source_.GetInt("value", 0) : 0;
}
std::string BenefitWrapper::StringValue() const {
    return BenefitValue == BenefitValueType::String ? source_.GetString("value") : "";
}

BenefitWrapper::BenefitTypes BenefitWrapper::BenefitType() const {
    // The position in this list is cast to BenefitTypes, so both must keep the same order:
    // "lobby.item" stands at 3, which is ITEM. The whole text has to match.
    constexpr std::string_view keys[] = {"lobby.coins", "lobby.credits", "lobby.points",
                                         "lobby.item",  "lobby.lives",   "lobby.maxLives"};
    const auto found = std::find(std::begin(keys), std::end(keys), Description);
    return found == std::end(keys) ? BenefitTypes::UNSUPPORTED : BenefitTypes(found - std::begin(keys));
}

Core::BenefitDesc BenefitWrapper::GiveDesc() const { return Core::BenefitUtils::GetBenefitDesc(Description); }

engine::Value BenefitWrapper::HeldValue() const {
    // Turns a null pointer into an empty value, so that a missing object doesn't look like a held
    // one.
    const auto held = [](std::shared_ptr<engine::Tracked> object) {
        return object ? engine::Value(std::move(object)) : engine::Value();
    };
    switch (BenefitValue) {
        case BenefitValueType::Graphic:
            return held(GraphicResourcesData::CreateOrNull(source_.GetObject("graphic")));
        case BenefitValueType::Item:
            return held(Item);
        case BenefitValueType::Int:
            return IntValue();
        case BenefitValueType::String:
            return StringValue();
        case BenefitValueType::Double:
            return source_.GetDouble("value", 0);
        default:
            return {};
    }
}

void BenefitSummary::UpdateObject(const ServerObject& source) {
    Type = Core::BenefitUtils::GetBenefitTypeEnum(source.GetString("type"));
    // -1 stands for a missing "intVal", so a sent -1 also falls back to "value". An "intVal" of 0
    // is kept.
    const std::int32_t number = source.GetInt("intVal", -1);
    IntVal = number == -1 ? source.GetInt("value", 0) : number;
    Item = source.GetObject("item");
}

}  // namespace KestrowLib
