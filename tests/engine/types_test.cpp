#include <gtest/gtest.h>

#include "engine/data/json.h"
#include "engine/types/type_of.h"

namespace engine {
namespace {

enum class Mood { Calm, Angry };
auto EnumNames(Mood*) { return std::vector<EnumValue>{{"Calm", 0}, {"Angry", 1}}; }

struct Label : Attribute {
    explicit Label(std::string t) : text(std::move(t)) {}
    std::string text;
};

struct ISinger : virtual Tracked {
    virtual int Sing() = 0;
};

class Animal : public virtual Tracked {
public:
    static void Describe(ClassBuilder<Animal>& type) { type.With(Label("animal")).Field("legs", &Animal::legs_); }

protected:
    int legs_ = 4;
};

class Bird : public Animal, public ISinger {
public:
    Bird() = default;
    explicit Bird(int legs) { legs_ = legs; }
    int Sing() override { return int(songs_.size()); }
    Mood GetMood() const { return mood_; }
    void SetMood(const Mood& mood) { mood_ = mood; }

    static void Describe(ClassBuilder<Bird>& type) {
        type.Base<Animal>()
            .Constructor<int>({"legs"})
            .Field("songs", &Bird::songs_, Label("list"))
            .Field("friend", &Bird::friend_)
            .Property("mood", &Bird::GetMood, &Bird::SetMood);
    }

private:
    std::vector<std::string> songs_;
    Ref<Animal> friend_;
    Mood mood_ = Mood::Calm;
};

struct Twin : Tracked {
    static void Describe(ClassBuilder<Twin>& type) { type.Field("call", &Twin::call).Operation("call", &Twin::Call); }
    void Call() {}
    int call = 0;
};

TEST(Types, RefuseTwoMembersOfOneName) { EXPECT_THROW(TypeOf<Twin>(), EngineException); }

TEST(Types, DescribeClassesWithBasesMembersAndDeclarations) {
    const Type& bird = TypeOf<Bird>();
    EXPECT_EQ(bird.Name(), "Bird");
    EXPECT_EQ(bird.FullName(), "engine.Bird");
    EXPECT_TRUE(bird.IsAssignableTo(TypeOf<ISinger>()));  // told by nobody
    EXPECT_FALSE(TypeOf<Animal>().IsAssignableTo(bird));
    EXPECT_TRUE(TypeOf<ISinger>().IsInterface());
    EXPECT_EQ(bird.FindAttribute<Label>()->text, "animal");
    EXPECT_EQ(bird.FindMember("legs")->declaringType, &TypeOf<Animal>());

    std::shared_ptr<void> arguments[] = {std::make_shared<int>(2)};
    const auto made = bird.Constructors()[0].create(arguments);
    const Member& legs = *bird.FindMember("legs");
    EXPECT_EQ(*static_cast<int*>(legs.address(legs.declaringType->Cast(made.get()))), 2);

    const Member& mood = *bird.FindMember("mood");
    Mood value = Mood::Angry;
    mood.write(bird.Cast(made.get()), &value);
    EXPECT_EQ(dynamic_cast<Bird&>(*made).GetMood(), Mood::Angry);
    EXPECT_EQ(mood.type->EnumValues()[1].name, "Angry");

    const Member& mate = *bird.FindMember("friend");
    const auto other = bird.Create();
    void* reference = mate.address(bird.Cast(made.get()));
    EXPECT_TRUE(mate.type->WriteObject(reference, other.get()));
    EXPECT_EQ(mate.type->ReadObject(reference), other.get());
}

TEST(Json, KeepsLargeIntegersOrderAndText) {
    const std::string text = R"({"b":9007199254740993,"a":[1.5,true,null,"x\"\n\u00e9"],"c":{}})";
    const auto value = ParseJson(text);
    ASSERT_TRUE(value);
    EXPECT_EQ(*(*value->If<Table>())["b"].If<std::int64_t>(), 9007199254740993);
    EXPECT_EQ(WriteJson(*value), "{\"b\":9007199254740993,\"a\":[1.5,true,null,\"x\\\"\\n\u00e9\"],\"c\":{}}");
    EXPECT_TRUE(ParseJson("7", JsonNumbers::Doubles)->If<double>());
}

TEST(Json, RefusesWhatIsBroken) {
    JsonError error;
    for (const std::string text : {"", "{", "{\"a\":1,}", "[1] 2", "[\xff]"}) EXPECT_FALSE(ParseJson(text)) << text;
    EXPECT_FALSE(ParseJson("{\n\n!", JsonNumbers::Exact, &error));
    EXPECT_EQ(error.line, 3);
    EXPECT_FALSE(ParseJson(std::string(100000, '[')));
    EXPECT_FALSE(WriteJson(std::numeric_limits<double>::infinity()));
    EXPECT_EQ(WriteJson("a\xff"), "\"a\xEF\xBF\xBD\"");
}

// As a server leaves it that cuts names by their bytes. The rest of its answer is as good as ever.
TEST(Json, ReplacesCharactersThatAreNone) {
    const auto value = ParseJson("[\"Ana \\uD83D\",\"\\uDE00b\",\"c\xF0\x9F\",\"\\uD83D\\uDE00 \\\\uD83D\",7]");
    ASSERT_TRUE(value);
    EXPECT_EQ(WriteJson(*value), "[\"Ana \uFFFD\",\"\uFFFDb\",\"c\uFFFD\uFFFD\",\"\U0001F600 \\\\uD83D\",7]");
}

TEST(Table, KeepsOrderThroughRemovalsAndGrowth) {
    Table table;
    for (int i = 0; i < 100; ++i) table.Set("k" + std::to_string(i), i);
    for (int i = 0; i < 100; i += 2) EXPECT_TRUE(table.Remove("k" + std::to_string(i)));
    int expected = 1;
    for (const auto& [key, value] : table) {
        EXPECT_EQ(value, Value(expected));
        EXPECT_EQ(table.Find(key), &value);
        expected += 2;
    }
    EXPECT_EQ(expected, 101);
}

TEST(Value, CopiesDoNotShareChanges) {
    Value original = Table{{"list", ValueList{1, 2}}};
    Value copy = original;
    copy.If<Table>()->Find("list")->If<ValueList>()->push_back(3);
    EXPECT_EQ((*original.If<Table>())["list"], Value(ValueList{1, 2}));
    EXPECT_FALSE(Value(0) == Value(0.f));

    const Table first{{"a", 1}, {"b", 2}};
    Table second = first, third = first;
    second["a"] = 3;
    EXPECT_TRUE(third.Remove("a"));
    EXPECT_EQ(first, (Table{{"b", 2}, {"a", 1}}));
    EXPECT_EQ(second, (Table{{"a", 3}, {"b", 2}}));
    EXPECT_EQ(third, (Table{{"b", 2}}));
}

}  // namespace
}  // namespace engine
