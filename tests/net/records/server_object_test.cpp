#include <gtest/gtest.h>

#include "client/base/core/serialization/hashable.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Table;
using engine::ValueList;

enum class Suit { Hearts = 3, Spades = -1 };
std::vector<engine::EnumValue> EnumNames(Suit*) { return {{"Hearts", 3}, {"Spades", -1}}; }

struct Item : ServerObjectWrapper<Item> {
    int Id = 0;
    void UpdateObject(const ServerObject& source) { Id = source.GetInt("id", -1); }
};

TEST(ServerObject, ReadsBothFormsAlike) {
    const ServerObject sources[] = {
        GameServerObject{{"b", true},
                         {"i", 7},
                         {"l", std::int64_t(1) << 40},
                         {"d", 0.5},
                         {"t", "text"},
                         {"suit", "Hearts"},
                         {"suits", std::vector<std::string>{"hearts", "SPADES"}},
                         {"strangers", std::vector<std::string>{"Hearts", "Acorns"}},
                         {"ints", std::vector<std::int32_t>{1, 2}},
                         {"colour", "FF000080"},
                         {"object", GameServerObject{{"id", 5}}},
                         {"array", GameServerArray::Of(GameServerObject{{"id", 6}}, GameServerObject())},
                         {"matrix", GameServerArray::Of(GameServerArray::Of(GameServerObject{{"id", 1}}), 3,
                                                        GameServerArray::Of(GameServerObject{{"id", 2}}))}},
        ServerObject::FromJson(R"({"b": true, "i": 7, "l": 1099511627776, "d": 0.5, "t": "text", "suit": "Hearts",
            "suits": ["hearts", "SPADES"], "strangers": ["Hearts", "Acorns"], "ints": [1, "2"], "colour": "FF000080",
            "object": {"id": 5}, "array": [{"id": 6}, {}], "matrix": [[{"id": 1}], 3, [{"id": 2}]]})")};
    for (const ServerObject& source : sources) {
        SCOPED_TRACE(source.GetDump());
        EXPECT_TRUE(source.GetBool("b", false));
        EXPECT_EQ(source.GetInt("i", 0), 7);
        EXPECT_EQ(source.GetLong("l", 0), std::int64_t(1) << 40);
        EXPECT_EQ(source.GetDouble("d", 0), 0.5);
        EXPECT_EQ(source.GetString("t"), "text");
        EXPECT_EQ(source.GetEnumStr("suit", Suit::Spades), Suit::Hearts);
        EXPECT_THROW(source.GetEnumStr("t", Suit::Spades), engine::EngineException);
        EXPECT_EQ(source.GetEnumFromStr("t", Suit::Spades), Suit::Hearts) << "the lowest member, -1 counts as high";
        EXPECT_EQ(source.GetEnumListFromStrArray<Suit>("suits"), (std::vector{Suit::Hearts, Suit::Spades}));
        EXPECT_FALSE(source.GetEnumListFromStrArray<Suit>("strangers"));
        EXPECT_FALSE(source.GetEnumListFromStrArray<Suit>("missing"));
        EXPECT_EQ(source.GetIntArray("ints"), (std::vector{1, 2}));
        EXPECT_EQ(source.GetIntArray("missing", {9}), std::vector{9});
        EXPECT_EQ(source.GetColor("colour", {}), engine::Color(1, 0, 0, 128 / 255.f));

        Item item;
        source.Read("object", item);
        EXPECT_EQ(item.Id, 5);
        source.Read("missing", item);
        EXPECT_EQ(item.Id, -1);
        std::vector<std::vector<Item>> matrix;
        source.Read("matrix", matrix);
        ASSERT_EQ(matrix.size(), 2u) << "what is no array is left out";
        EXPECT_EQ(matrix[1].at(0).Id, 2);
        EXPECT_EQ(Item::CreateFromArray(source.GetCollection("array")).at(1).Id, -1);
    }
}

TEST(ServerObject, GivesDefaultsForWhatItCannotRead) {
    const ServerObject sources[] = {{}, GameServerObject(nullptr), GameServerObject(), ServerObject::FromJson("[1]")};
    for (const ServerObject& source : sources) {
        EXPECT_EQ(source.GetInt("i", 3), 3);
        EXPECT_EQ(source.GetString("t", "none"), "none");
        EXPECT_EQ(source.ToJson(), "{}");
        EXPECT_TRUE(source.ToHash().IsEmpty());
        EXPECT_TRUE(source.GetCollection("array").IsEmpty());
        EXPECT_FALSE(source.GetObject("object"));
    }
    EXPECT_FALSE(Item::CreateOrNull({}));
    EXPECT_TRUE(Item::CreateOrNull(GameServerObject()));
}

TEST(ServerObject, TellsNoNumberFromZeroInTables) {
    const ServerObject table = ServerObject::FromJson(R"({"n": null, "t": "x", "half": 2.5, "list": [1, {}]})");
    EXPECT_EQ(table.GetInt("half", std::nullopt), 2) << "half to even";
    for (const char* key : {"n", "t", "missing"}) {
        EXPECT_EQ(table.GetInt(key, std::nullopt), std::nullopt) << key;
        EXPECT_EQ(table.GetInt(key, 3), 3) << key;
    }
    EXPECT_EQ(table.GetString("n", "default"), "") << "a text that is none";
    EXPECT_TRUE(table.GetIntArray("list", {7}).empty());
    EXPECT_FALSE(table.GetEnumListFromStrArray<Suit>("list"));
    EXPECT_EQ(ServerObject(GameServerObject()).GetInt("missing", std::nullopt), 0);
}

// Backend keys with dots lead into nested tables unless a whole key is there.
TEST(ServerObject, FollowsDottedKeysInTables) {
    Table table{{"a", Table{{"b", 3}}}};
    EXPECT_EQ(ServerObject(table).GetInt("a.b", 0), 3);
    table.Set("a.b", 5);
    EXPECT_EQ(ServerObject(table).GetInt("a.b", 0), 5);
}

TEST(ServerObjectWrapper, KeepsSharedRecordsInTheirPlaces) {
    const auto send = [](std::initializer_list<int> ids) {
        ValueList list;
        for (int id : ids) list.push_back(Table{{"id", id}});
        return ServerArray(engine::Value(list));
    };
    std::vector<std::shared_ptr<Item>> items;
    send({1, 2, 3}).Read(items);
    const auto first = items[0];
    send({4, 5}).Read(items);
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0], first);
    EXPECT_EQ(first->Id, 4);
    send({6, 7, 8}).Read(items);
    EXPECT_EQ(items.at(2)->Id, 8);
}

TEST(ServerObjectWrapper, TellsTheDataProviderOfEachRefresh) {
    struct Provider {
        bool isDirty = false;
        void SetDirty(bool dirty) { isDirty = dirty; }
    };
    struct Friend : ServerObjectWrapper<Friend, Provider> {
        void UpdateObject(const ServerObject&) {}
    };
    Friend record;
    EXPECT_FALSE(record.isDirty);
    record.Refresh();
    EXPECT_TRUE(record.isDirty);
}

}  // namespace
}  // namespace KestrowLib
