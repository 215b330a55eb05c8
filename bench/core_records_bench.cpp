/*
 * Times the way of a record to a table and back, and that of a large table to JSON text and back.
 * Profile supplies the data for all four benchmarks: Example() fills one, ToHash() turns it into a
 * table, and LargeJson() strings many such tables together. Each benchmark prepares its input
 * before its loop, so only the conversion itself is timed. The two JSON benchmarks also report
 * their throughput in bytes.
 */
#include <benchmark/benchmark.h>

#include "client/base/core/serialization/hashable.h"
#include "client/base/util/json/json_extensions.h"

namespace {

using Kestrow::SDK::Serialization::Record;
using namespace Kestrow::SDK::Extensions;

enum class Language { English, Spanish };
// The pointer is unnamed and never read; its type alone picks the overload for this enum. The
// numbers have to follow the order of the enumerators: English is 0 and Spanish is 1.
auto EnumNames(Language*) { return std::vector<engine::EnumValue>{{"English", 0}, {"Spanish", 1}}; }

/// 20 members of the kinds that settings and models are made of.
struct Profile : Record<Profile> {
    std::int64_t id = 0, coins = 0;
    int level = 1, wins = 0, losses = 0, streak = 0, avatar = 0, frame = 0;
    float volume = 1, music = 1;
    bool sound = true, vibration = true, chat = true, isGuest = false;
    std::string name, country, title;
    Language language = Language::English;
    std::vector<int> badges;
    engine::Color tint = engine::Color::White();

    // Ties each member to its key in the table. A new member needs a line here as well, or this
    // description doesn't cover it.
    static void Describe(ClassBuilder<Profile>& type) {
        type.Field("id", &Profile::id)
            .Field("coins", &Profile::coins)
            .Field("level", &Profile::level)
            .Field("wins", &Profile::wins)
            .Field("losses", &Profile::losses)
            .Field("streak", &Profile::streak)
            .Field("avatar", &Profile::avatar)
            .Field("frame", &Profile::frame)
            .Field("volume", &Profile::volume)
            .Field("music", &Profile::music)
            .Field("sound", &Profile::sound)
            .Field("vibration", &Profile::vibration)
            .Field("chat", &Profile::chat)
            .Field("isGuest", &Profile::isGuest)
            .Field("name", &Profile::name)
            .Field("country", &Profile::country)
            .Field("title", &Profile::title)
            .Field("language", &Profile::language)
            .Field("badges", &Profile::badges)
            .Field("tint", &Profile::tint);
    }
};

// Members not set here keep their defaults, so the record mixes filled and untouched values, such
// as an empty title and zero wins.
Profile Example() {
    Profile profile;
    profile.id = 123456789012345;
    profile.coins = 250000;
    profile.level = 42;
    profile.name = "Somebody with a name";
    profile.country = "ES";
    profile.language = Language::Spanish;
    profile.badges = {1, 2, 3};
    return profile;
}

void WriteRecord(benchmark::State& state) {
    const Profile profile = Example();
    for (auto _ : state) benchmark::DoNotOptimize(profile.ToHash(true, true));
}
BENCHMARK(WriteRecord);

void ReadRecord(benchmark::State& state) {
    const engine::Table table = Example().ToHash(true, true);
    Profile profile;
    // The same profile is filled again and again, so from the second pass on it already holds the
    // values that it is given.
    for (auto _ : state) profile.FromHash(table, true);
}
BENCHMARK(ReadRecord);

/// An answer of about a megabyte: a list of records, as the backend sends it.
std::string LargeJson() {
    engine::ValueList players;
    Profile profile = Example();
    std::size_t length = 0;
    while (length < 1'000'000) {
        // A new id for each record, so that no two in the list are equal.
        ++profile.id;
        players.push_back(profile.ToHash(true, true));
        // The 1 is for the comma between two records. The loop ends with the first record that
        // reaches a million, so the text runs over by less than one record, plus the few
        // characters of the object around the list.
        length += JSONExtensions::ToJSONString(players.back())->size() + 1;
    }
    return *JSONExtensions::ToJSONString(engine::Table{{"players", std::move(players)}});
}

void ParseJson(benchmark::State& state) {
    const std::string json = LargeJson();
    for (auto _ : state) benchmark::DoNotOptimize(JSONExtensions::FromJSONString(json));
    state.SetBytesProcessed(std::int64_t(state.iterations() * json.size()));
}
BENCHMARK(ParseJson)->Unit(benchmark::kMillisecond);

void WriteJson(benchmark::State& state) {
    const engine::Table table = *JSONExtensions::FromJSONString(LargeJson());
    std::size_t size = 0;
    // The table doesn't change, so the last size holds for every pass and can be multiplied by the
    // iterations below.
    for (auto _ : state) size = JSONExtensions::ToJSONString(table)->size();
    state.SetBytesProcessed(std::int64_t(state.iterations() * size));
}
BENCHMARK(WriteJson)->Unit(benchmark::kMillisecond);

}  // namespace
