/*
 * Checks how a bucket collects registrations of services and tells several implementations of one
 * service apart by their qualifiers. Adding a second one with the same qualifier is refused unless
 * replacing is allowed. The rest covers what containers build on: qualifiers as numbers, pairs and
 * triples as keys with matching equality and hash, and helpers that look up or create entries.
 */
#include "client/base/core/ioc/bucket.h"

#include "client/base/core/extensions/container_extensions.h"
#include "tests/core/ioc/services.h"

namespace KestrowLib::IOC {
namespace {

enum class Platform { Facebook, Apple };
// Supplies the names that qualifiers use as text, so Platform::Facebook can equal "FACEBOOK".
auto EnumNames(Platform*) { return std::vector<engine::EnumValue>{{"Facebook", 0}, {"Apple", 1}}; }

struct ILogin : IService {};
struct Guest : ILogin {};
struct OtherGuest : ILogin {};
struct FacebookLogin : ILogin {
    static void Describe(engine::ClassBuilder<FacebookLogin>& type) {
        type.With(ServiceQualifierAttribute(Platform::Facebook));
    }
};
struct AppleLogin : FacebookLogin {
    static void Describe(engine::ClassBuilder<AppleLogin>& type) {
        // Its own qualifier takes the place of the inherited one, so it can stand beside
        // FacebookLogin.
        type.Base<FacebookLogin>().With(ServiceQualifierAttribute(Platform::Apple));
    }
};
struct FacebookWebLogin : FacebookLogin {
    // Adds no qualifier and inherits Facebook's, so it competes with FacebookLogin for the same
    // place.
    static void Describe(engine::ClassBuilder<FacebookWebLogin>& type) { type.Base<FacebookLogin>(); }
};

std::string Implementations(const Bucket& bucket) {
    std::string names;
    // Follows the order of the bucket, so the texts below check places as well as contents.
    for (const Registration& registration : bucket) names += registration.implementation->Name() + " ";
    return names;
}

TEST(Bucket, QualifiersTellImplementationsApartAndReplacingKeepsThePlace) {
    BucketBuilder builder;
    builder.Add<ILogin, Guest>().Add<ILogin, FacebookLogin>().Add<ILogin, AppleLogin>();
    EXPECT_EQ(Implementations(builder.Create()), "Guest FacebookLogin AppleLogin ");
    // The false allows replacing. OtherGuest takes over from Guest, as neither has a qualifier,
    // and FacebookWebLogin from FacebookLogin; the order does not change.
    builder.Add<ILogin, OtherGuest>(false).Add<ILogin, FacebookWebLogin>(false);
    EXPECT_EQ(Implementations(builder.Create()), "OtherGuest FacebookWebLogin AppleLogin ");
    using engine::TypeOf;
    const engine::Type& login = TypeOf<ILogin>();
    // The second argument lends its qualifier to the search. Asking with FacebookLogin finds
    // whatever is now registered under that qualifier.
    EXPECT_EQ(builder.Create().GetImplementations(login, &TypeOf<FacebookLogin>()).implementation,
              &TypeOf<FacebookWebLogin>());
    // Finding nothing gives a registration without an implementation, not an exception.
    EXPECT_EQ(Bucket().GetImplementations(login, nullptr).implementation, nullptr);
}

TEST(Bucket, RefusesWhatIsNoServiceOrAlreadyThere) {
    BucketBuilder builder;
    builder.Add<ILogin, Guest>();
    // Returns the message of the exception that Add throws.
    const auto add = [&](const engine::Type& service, const engine::Type& implementation) {
        return MessageOf<Exceptions::ContainerException>([&] { builder.Add(service, implementation); });
    };
    using engine::TypeOf;
    EXPECT_EQ(add(TypeOf<Guest>(), TypeOf<Guest>()),
              "Can not register a service that is not an interface of IService: KestrowLib.IOC.Guest");
    EXPECT_EQ(add(TypeOf<ILogin>(), TypeOf<Bucket>()),
              "Type 'KestrowLib.IOC.Bucket' is not an implementation of an 'KestrowLib.IOC.ILogin'");
    // An interface does not count as its own implementation.
    EXPECT_EQ(add(TypeOf<ILogin>(), TypeOf<ILogin>()),
              "Type 'KestrowLib.IOC.ILogin' is not an implementation of an 'KestrowLib.IOC.ILogin'");
    EXPECT_EQ(MessageOf<Exceptions::DuplicateServiceImplemenattion>([&] { builder.Add<ILogin, OtherGuest>(); }),
              "Duplicate service implementation detected for service 'KestrowLib.IOC.ILogin' with type "
              "'KestrowLib.IOC.OtherGuest'. Already using 'KestrowLib.IOC.Guest'. Consider using qualifiers.");
    // The refused calls have left the bucket as it was.
    EXPECT_EQ(Implementations(builder.Create()), "Guest ");
}

TEST(Qualifier, IsTheTextOfItsValuesWhateverTheirCaseAndOrder) {
    const auto qualify = [](std::vector<ServiceQualifierAttribute::Text> values) {
        return ServiceQualifierAttribute::Qualify(values);
    };
    EXPECT_EQ(qualify({}), 0);
    EXPECT_EQ(qualify({Platform::Facebook}), qualify({"FACEBOOK"}));
    // Numbers and bools count as their text, and the null adds nothing.
    EXPECT_EQ(qualify({"x", nullptr, 7, true, 1.5}), qualify({"1.5", "True", "7", "X"}));
    EXPECT_NE(qualify({"x"}), qualify({"y"}));
    // Equal values cancel each other out, which leaves the same 0 as no values at all.
    EXPECT_EQ(qualify({"x", "x"}), 0);
}

TEST(Pair, IsAKeyByValue) {
    using Kestrow::SDK::Containers::Pair;
    using Numbers = Pair<std::int32_t, std::int32_t>;
    EXPECT_FALSE(Numbers(3, 5) == Numbers(5, 3));
    // The parts are combined by XOR, 3 ^ 5 = 6. The swapped pair has the same hash, so equality
    // has to tell them apart.
    EXPECT_EQ(Numbers(3, 5).GetHashCode(), 6);
    const float nan = std::nanf("");
    // Unlike with ==, a NaN equals itself here, or such a key could not be found again. Equal keys
    // need equal hashes, so both zeros, and NaNs of either sign, must hash alike.
    EXPECT_EQ((Pair<float, float>(nan, 0.f)), (Pair<float, float>(nan, -0.f)));
    EXPECT_EQ((Pair<float, float>(nan, 0.f).GetHashCode()), (Pair<float, float>(-nan, -0.f).GetHashCode()));
    // A 64-bit part is folded, upper half 5 with lower half 1, and Apple adds its value 1.
    EXPECT_EQ((Pair<Platform, std::int64_t>(Platform::Apple, (5ll << 32) + 1).GetHashCode()), 1 ^ 5 ^ 1);

    using Kestrow::SDK::Containers::Tuple3;
    const Tuple3<std::string, int, std::string> triple{"a", 1, "b"};
    EXPECT_EQ(triple, (Tuple3<std::string, int, std::string>{"a", 1, "b"}));
    EXPECT_NE(triple, (Tuple3<std::string, int, std::string>{"a", 2, "b"}));
    EXPECT_EQ((Tuple3<int, int, float>{1, 2, -0.f}.GetHashCode()), 3);
}

TEST(ContainerExtensions, GetWhatIsThereOrMakeIt) {
    using namespace Kestrow::SDK::Containers;
    std::map<std::string, std::shared_ptr<PairMutable<int, bool>>> pairs;
    EXPECT_EQ(GetOrDefault(pairs, "a"), nullptr);
    // Looking up must not insert anything, in contrast to GetOrCreate below.
    EXPECT_TRUE(pairs.empty());
    GetOrCreate(pairs, "a")->First = 5;
    EXPECT_EQ(GetOrCreate(pairs, "a")->First, 5);
    // A created pair starts with zeroed members, and later calls return the same one.
    EXPECT_FALSE(GetOrCreate(pairs, "a")->Second);

    // FloatComparer serves as both hash and equality, which lets 0 and -0 share one entry.
    std::unordered_map<float, int, FloatComparer, FloatComparer> byTime;
    ++GetOrCreate(byTime, 0.f);
    ++GetOrCreate(byTime, -0.f);
    EXPECT_EQ(byTime.size(), 1u);
}

}  // namespace
}  // namespace KestrowLib::IOC
