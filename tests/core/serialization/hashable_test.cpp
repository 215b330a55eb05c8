/*
 * Checks how records turn into tables and back, mostly by comparing JSON text. A record lists its
 * members with their keys in Describe; ToHash writes them, leaving out plain members that equal
 * their default, and FromHash reads them, giving absent ones their default again. The first tests
 * cover names, kinds of values and input that does not fit, the later ones secrets, inheritance,
 * colliding keys and the typed fields, which follow rules of their own. Console capture shows
 * whether a problem was reported or passed in silence.
 */
#include "client/base/core/serialization/hashable.h"

#include <gtest/gtest.h>

#include "client/base/core/serialization/typed_field.h"
#include "client/base/core/serialization/vector_hashable.h"
#include "client/base/util/json/json_extensions.h"
#include "engine/app/application.h"
#include "tests/support/console_capture.h"

// Written as the records of the game are: in a namespace of their own, without using lines.
namespace Game::Test {

using Kestrow::SDK::Serialization::Record;

enum class Mode { Free, Ranked };
// The pointer is never read; its type alone picks the overload for Mode. The names are written in
// lower case, as "ranked", and read in any of the forms tested below: "ranked", "RANKED" or the
// number 1.
inline auto EnumNames(Mode*) { return std::vector<engine::EnumValue>{{"Free", 0}, {"Ranked", 1}}; }

struct VibrationSettings : Record<VibrationSettings> {
    bool enabled = true;
    int lastUpdate = 0;

    static void Describe(ClassBuilder<VibrationSettings>& type) {
        // The name wraps the record only when it is written by itself. As a member of another
        // record it stands under the key of that member, without "vibration".
        type.With(NameAttribute("vibration"))
            .Field("enabled", &VibrationSettings::enabled)
            .Field("lastUpdate", &VibrationSettings::lastUpdate);
    }
};

struct Everything : Record<Everything> {
    std::int64_t id = 0;
    float ratio = 0.5f;
    std::string title = "none";
    engine::Color tint = engine::Color::White();
    Mode mode = Mode::Free;
    engine::Table extra;
    std::vector<std::int64_t> ids;
    std::vector<bool> flags;
    std::vector<VibrationSettings> history;
    std::map<std::string, int> counts;
    VibrationSettings vibration;
    std::shared_ptr<VibrationSettings> other;
    int b = 0, c = 0;
    // Differs on purpose from the default of 0 declared in Describe. A fresh record therefore
    // writes its price, and reading a table without one sets it to 0, not to 5000.
    int price = 5000;

    static void Describe(ClassBuilder<Everything>& type) {
        type.Field("id", &Everything::id)
            .Field("ratio", &Everything::ratio)
            .Field("title", &Everything::title)
            .Field("tint", &Everything::tint, HashableField("FFFFFF"))
            .Field("mode", &Everything::mode)
            .Field("extra", &Everything::extra)
            .Field("ids", &Everything::ids)
            .Field("flags", &Everything::flags)
            .Field("history", &Everything::history)
            .Field("counts", &Everything::counts)
            .Field("vibration", &Everything::vibration)
            .Field("other", &Everything::other)
            .Field("a.b", &Everything::b)
            .Field("a.c", &Everything::c)
            .Field("price", &Everything::price, HashableField(0).Named("Price"));
    }
};

struct Tag : Record<Tag> {
    engine::Color tint = engine::Color::Black();
    static void Describe(ClassBuilder<Tag>& type) { type.Field("tint", &Tag::tint, HashableField("")); }
};

}  // namespace Game::Test

namespace Kestrow::SDK::Serialization {
namespace {

using engine::Table;
using engine::Value;
using engine::ValueList;
using Game::Test::Everything;
using Game::Test::Tag;
using Game::Test::VibrationSettings;

std::string Json(const Table& table) { return *Extensions::JSONExtensions::ToJSONString(table); }
Table Parse(std::string_view json) { return *Extensions::JSONExtensions::FromJSONString(json); }

TEST(Hashable, NamedRecordsStandUnderTheirName) {
    VibrationSettings settings;
    // Both members equal their defaults and are left out, but the name stays, with an empty object
    // under it.
    EXPECT_EQ(Json(settings.ToHash()), R"({"vibration":{}})");
    settings.lastUpdate = 7;
    EXPECT_EQ(Json(settings.ToHash()), R"({"vibration":{"lastupdate":7}})");
    // With both flags set the defaults are written as well and the enclosing name is dropped.
    EXPECT_EQ(Json(settings.ToHash(true, true)), R"({"enabled":true,"lastupdate":7})");

    // The key "lastUpdate" is not found, so the member counts as absent and the 7 set above gives
    // way to the default 0.
    settings.FromHash(Parse(R"({"vibration":{"enabled":false,"lastUpdate":9}})"));
    EXPECT_FALSE(settings.enabled);
    EXPECT_EQ(settings.lastUpdate, 0) << "the key is looked up in lower case";
    settings.FromHash({});
    EXPECT_TRUE(settings.enabled);

    // The new name belongs to this one object and holds for reading and writing alike; the entry
    // under the declared name is then ignored.
    settings.SetName("haptics");
    settings.FromHash(Parse(R"({"haptics":{"lastupdate":3},"vibration":{"lastupdate":4}})"));
    EXPECT_EQ(settings.lastUpdate, 3);
    EXPECT_EQ(Json(settings.ToHash()), R"({"haptics":{"lastupdate":3}})");
}

TEST(Hashable, EveryKindOfMemberComesBackFromItsOwnJson) {
    Everything record;
    // Brings the price to its declared default; otherwise it would be the one member written.
    record.price = 0;
    EXPECT_EQ(Json(record.ToHash()), "{}");

    // This is 2^53 + 1, the first whole number that a double can not hold. Such members are
    // written as strings so that no digit is lost, as are the numbers in ids.
    record.id = 9007199254740993;
    record.ratio = 0.25f;
    record.title = "caf\u00e9";
    record.tint = {1, 0, 0, 1};
    record.mode = Game::Test::Mode::Ranked;
    record.extra = {{"x", 1.0}};
    record.ids = {1, -9007199254740993};
    record.flags = {true, false};
    record.history.resize(2);
    record.history[1].enabled = false;
    record.counts = {{"Wins", 3}};
    record.vibration.lastUpdate = 5;
    record.other = std::make_shared<VibrationSettings>(record.vibration);
    record.b = 1;
    record.c = 2;
    const std::string json = Json(record.ToHash());
    // The free-form table becomes a string of JSON inside the JSON. The first history entry is all
    // defaults and shrinks to {}, yet keeps its place in the list. Keys of a map, such as "Wins",
    // keep their case, unlike the keys of members.
    EXPECT_EQ(json, R"({"id":"9007199254740993","ratio":0.25,"title":"café","tint":"FF0000","mode":"ranked",)"
                    R"("extra":"{\"x\":1}","ids":["1","-9007199254740993"],"flags":[true,false],)"
                    R"("history":[{},{"enabled":false}],"counts":{"Wins":3},"vibration":{"lastupdate":5},)"
                    R"("other":{"lastupdate":5},"a":{"b":1,"c":2}})");

    const auto read = Hashable::CreateOrNull<Everything>(Parse(json));
    EXPECT_EQ(Json(read.ToHash()), json);
    // Compared as values too, since equal text alone would not show that the long numbers and the
    // table came back whole.
    EXPECT_EQ(read.ids, record.ids);
    EXPECT_EQ(read.extra, record.extra);
}

TEST(Hashable, ReadsTheOtherFormsThatTheBackendSends) {
    Everything record;
    // A plain number for the id, eight digits for a colour with alpha, a table for extra and a
    // string of JSON for a nested record are accepted beside the forms that ToHash writes.
    record.FromHash(
        Parse(R"({"id":5,"tint":"FF000080","mode":"RANKED","extra":{"y":2},"vibration":"{\"lastupdate\":4}"})"));
    EXPECT_EQ(record.id, 5);
    // The last two digits are the alpha: 80 in hexadecimal is 128 of 255.
    EXPECT_FLOAT_EQ(record.tint.a, 128 / 255.f);
    EXPECT_EQ(record.mode, Game::Test::Mode::Ranked);
    EXPECT_EQ(record.extra, (Table{{"y", 2.0}}));
    EXPECT_EQ(record.vibration.lastUpdate, 4);
    EXPECT_EQ(record.price, 0) << "the declared default, not the initial value";
    // No default is declared for the title, so its initial value serves as one.
    EXPECT_EQ(record.title, "none");

    // Reads a table holding nothing but a tint, which resets the other members on the way.
    const auto tint = [&](Value value) {
        record.FromHash({{"tint", std::move(value)}});
        return record.tint;
    };
    // The list holds channels from 0 to 255, so 255 becomes 1, and a missing alpha counts as
    // opaque.
    EXPECT_EQ(tint(ValueList{0, 255.0, 0}), (engine::Color{0, 1, 0, 1}));
    EXPECT_EQ(tint("#00FF00FF"), (engine::Color{0, 1, 0, 1}));
    // Six digits after the # do not give green; the tint ends up as the declared white.
    EXPECT_EQ(tint("#00FF00"), engine::Color::White());
    // An explicit null is not the same as a missing key: it gives a default-constructed colour
    // instead of the declared default.
    EXPECT_EQ(tint(nullptr), engine::Color());
    record.FromHash({{"mode", 1.0}});
    EXPECT_EQ(record.mode, Game::Test::Mode::Ranked);
    EXPECT_EQ(Json(Tag().ToHash()), R"({"tint":"000000"})") << "no colour is declared that it could be equal to";
}

TEST(Hashable, WhatDoesNotFitIsReportedAndKeepsItsValue) {
    Everything record;
    record.b = 8;
    record.ids = {1, 2};
    test_support::ConsoleCapture console;
    // Three values do not fit: the text "x8" for an int, "six" in a list of numbers and 7 for a
    // string. A list is taken whole or not at all, so the valid 5 is dropped along with "six". The
    // c beside the failing b is still read.
    record.FromHash(Parse(R"({"a":{"b":"x8","c":3},"ids":[5,"six"],"title":7})"));
    EXPECT_EQ(record.b, 8);
    EXPECT_EQ(record.c, 3);
    EXPECT_EQ(record.ids, (std::vector<std::int64_t>{1, 2}));
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 3u);
    // The reports follow the order of Describe, title, ids, a.b, which puts the last one at index
    // 2.
    EXPECT_NE(lines[2].text.find("Failed to set value x8 into member a.b of Everything. Error: "), std::string::npos);
}

TEST(Hashable, WhatCanNotBeWrittenCountsAsItsDefault) {
    Everything record;
    // JSON has no NaN, so the table can not be turned into text. The member is left out with one
    // report, and the rest of the record is still written.
    record.extra = {{"ratio", std::numeric_limits<double>::quiet_NaN()}};
    record.c = 3;
    test_support::ConsoleCapture console;
    EXPECT_EQ(Json(record.ToHash()), R"({"a":{"c":3},"price":5000})");
    EXPECT_EQ(console.Take().size(), 1u);
}

struct Login : Record<Login> {
    std::string token;
    int pin = 0;

    static void Describe(ClassBuilder<Login>& type) {
        type.Field("t", &Login::token, SecretAttribute()).Field("p", &Login::pin, SecretAttribute());
    }
};

TEST(Hashable, SecretsStayOutOfLogsAndDumps) {
    Login login;
    test_support::ConsoleCapture console;
    // The text for the pin can not become an int, so this provokes an error report, which would
    // normally quote the value.
    login.FromHash({{"t", "hunter2"}, {"p", "hunter3"}});
    EXPECT_EQ(login.token, "hunter2");
    // The report and the dump are searched together, since either could give a secret away. The
    // dump still shows the type of a hidden member.
    const std::string said = console.Take().at(0).text + login.GetDump();
    EXPECT_EQ(said.find("hunter"), std::string::npos) << said;
    EXPECT_NE(said.find("type(int) value(<hidden>)"), std::string::npos) << said;
}

struct Base : Record<Base> {
    int id = 1, only = 2;
    static void Describe(ClassBuilder<Base>& type) {
        // Switches off the lower-casing of keys for this class alone; Derived, which does not
        // repeat the attribute, writes "id" and "only".
        type.With(CaseBehaviourAttribute(CaseBehaviourType::None)).Field("Id", &Base::id).Field("Only", &Base::only);
    }
};
struct Derived : Record<Derived, Base> {
    int own = 3;
    int Twice() const { return own * 2; }
    void SetTwice(int twice) { own = twice / 2; }
    static void Describe(ClassBuilder<Derived>& type) {
        // Takes over the key "Id" from the base: Derived writes and reads own under it, and the id
        // of Base no longer appears.
        type.Base<Base>().Field("Id", &Derived::own).Property("Twice", &Derived::Twice, &Derived::SetTwice);
    }
};

TEST(Hashable, DerivedRecordsAddToTheirBase) {
    EXPECT_EQ(Json(Base().ToHash(true, true)), R"({"Id":1,"Only":2})");
    Derived derived;
    EXPECT_EQ(Json(derived.ToHash(true, true)), R"({"twice":6,"id":3,"only":2})") << "the case rule is not inherited";
    // Either order of reading gives the same result, since "id" sets own to 4 and "twice" sets it
    // to 8 / 2 = 4.
    derived.FromHash({{"id", 4}, {"only", 5}, {"twice", 8}});
    EXPECT_EQ(derived.own, 4);
    EXPECT_EQ(derived.only, 5);
}

struct Clash : Record<Clash> {
    int a = 1, b = 1;
    // Mutable because PostHash is const and still has to count its calls.
    mutable int finished = 0;
    // The two keys differ only in case and both become "id" when written.
    static void Describe(ClassBuilder<Clash>& type) { type.Field("Id", &Clash::a).Field("id", &Clash::b); }

protected:
    Table PostHash(bool, Table data) const override {
        ++finished;
        return data;
    }
};

TEST(Hashable, KeysThatCoincideFailTheWrite) {
    const Clash clash;
    EXPECT_THROW(clash.ToHash(true, true), engine::EngineException);
    // PostHash has run by the time the write fails, so the collision does not stop the record's
    // own hook.
    EXPECT_EQ(clash.finished, 1);
}

struct Provider : Record<Provider> {
    engine::Ref<engine::Tracked> injected;
    HashableFieldBool enabled = true;
    HashableFieldInt count = 1;
    Vector2Hashable place;
    static void Describe(ClassBuilder<Provider>& type) {
        // An injected member is no part of the record's data: it appears in none of the tables
        // below.
        type.Inject(&Provider::injected)
            .Field("enabled", &Provider::enabled, HashableField(true))
            .Field("count", &Provider::count, HashableField(1))
            .Field("place", &Provider::place);
    }
};

TEST(TypedFields, AreAlwaysWrittenAndReadWithoutConversion) {
    Provider provider;
    // These members equal their defaults and are written all the same, unlike plain ones.
    EXPECT_EQ(Json(provider.ToHash()), R"({"enabled":true,"count":1,"place":{"x":0,"y":0}})");
    test_support::ConsoleCapture console;
    provider.FromHash(Parse(R"({"enabled":false,"count":2,"place":{"x":2}})"));
    EXPECT_FALSE(provider.enabled.Field);
    // The 2 from the JSON is not converted for the int field, so the count stays at 1 and one line
    // is reported. The missing y of the place becomes 0.
    EXPECT_EQ(provider.count.Field, 1);
    EXPECT_EQ(console.Take().size(), 1u);
    EXPECT_EQ(provider.place.Vector(), (engine::Vec2{2, 0}));
    provider.FromHash({});
    EXPECT_TRUE(provider.enabled.Field);

    engine::Application tool({});
    engine::Application::SetPlaying(false);
    // Outside of play a typed field is written only if its Override is set, so enabled disappears
    // and count remains. The place is not such a field and is written regardless.
    provider.count.Override = true;
    EXPECT_EQ(Json(provider.ToHash()), R"({"count":1,"place":{"x":0,"y":0}})");
}

struct Champion : Record<Champion> {
    HashableFieldLong since = 5;
    HashableFieldHashable settings;
    HashableFieldString title = std::string("none");
    static void Describe(ClassBuilder<Champion>& type) {
        type.Field("since", &Champion::since)
            .Field("settings", &Champion::settings)
            .Field("title", &Champion::title, HashableField(nullptr));
    }
};

TEST(TypedFields, HoldRecordsLongNumbersAndNothing) {
    Champion champion;
    test_support::ConsoleCapture console;
    // Even a small long is written as a string, and an empty record field as null, not left out.
    EXPECT_EQ(Json(champion.ToHash()), R"({"since":"5","settings":null,"title":"none"})");
    const auto settings = std::make_shared<VibrationSettings>();
    settings->lastUpdate = 2;
    champion.settings.Field = settings;
    champion.since.Field = 9007199254740993;
    // The held record is written without its own name "vibration", as any nested one is.
    EXPECT_EQ(Json(champion.ToHash()), R"({"since":"9007199254740993","settings":{"lastupdate":2},"title":"none"})");
    // Since returns to its initial 5, as no default is declared for it. The title has null
    // declared as its default and therefore does not return to "none".
    champion.FromHash({});
    EXPECT_EQ(champion.since.Field, 5);
    EXPECT_EQ(champion.settings.Field, nullptr);
    EXPECT_EQ(champion.title.Field, "");
    EXPECT_TRUE(console.Take().empty());
}

TEST(Hashable, FillsDictionariesOfRecords) {
    // The entries are read without the record's name around them, and a null entry yields a record
    // of defaults.
    const auto records =
        Hashable::CreateFromDictionary<VibrationSettings>(Parse(R"({"a":{"lastupdate":1},"b":null})"), true);
    EXPECT_EQ(records.at("a").lastUpdate, 1);
    EXPECT_EQ(records.at("b").lastUpdate, 0);
    // An entry that is a number and not a table throws instead of being reported and skipped.
    EXPECT_THROW(Hashable::CreateFromDictionary<VibrationSettings>({{"a", 1}}), engine::InvalidCastException);
}

}  // namespace
}  // namespace Kestrow::SDK::Serialization
