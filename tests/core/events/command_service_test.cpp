/*
 * Checks how commands are passed on. Plain events reach their listeners during Trigger; a request
 * holds back later ones of its own class until its Next is called, which sends the response and
 * lets the following one go. Shop writes what it hears to a journal, with ? for a request and !
 * for a response.
 */
#include "client/base/core/events/command_service.h"

#include <gtest/gtest.h>

#include "tests/support/console_capture.h"

namespace KestrowLib::Events {
namespace {

struct Level : IManagedEvent {
    explicit Level(int l) : level(l) {}
    int level;
};
struct Bought : IEventResponse {
    explicit Bought(std::string i) : item(std::move(i)) {}
    std::string item;
};
struct Buy : IEventWithResponse<Bought> {
    explicit Buy(std::string i) : item(std::move(i)) {}
    Bought Response() const override {
        if (item == "lost") throw std::runtime_error("lost");
        return Bought(item);
    }
    std::string item;
};
// A class of its own, so its requests don't wait for those of Buy.
struct OtherBuy : Buy {
    using Buy::Buy;
};

struct Shop : virtual engine::Tracked {
    void OnLevel(const Level& event) { journal += "level" + std::to_string(event.level) + " "; }
    void OnBuy(const Buy& request) {
        journal += request.item + "? ";
        // Kept before the throw, so that a test can call it late or twice.
        next = request.Next;
        if (request.item == "bad") throw std::runtime_error("bad");
        if (request.item == "fast") next();
    }
    void OnOther(const OtherBuy& request) { journal += "other " + request.item + "? "; }
    void OnBought(const Bought& response) {
        journal += response.item + "! ";
        next();  // once too often: must not reach the one after it
    }
    std::string Take() { return std::exchange(journal, {}); }

    std::string journal;
    engine::Delegate<void()> next;
};

class CommandServiceTest : public testing::Test {
protected:
    void Buying(const std::string& item) { service.Trigger(std::make_shared<Buy>(item)); }

    CommandService service;
    Shop shop;
};

TEST_F(CommandServiceTest, PlainRecordsReachTheirListenersAtOnce) {
    service.Trigger(Level(1));
    service.Register<&Shop::OnLevel>(&shop);
    // Registering twice still gives one call.
    service.Register<&Shop::OnLevel>(&shop);
    service.Trigger(Level(2));
    EXPECT_EQ(shop.Take(), "level2 ");
    service.Unregister<&Shop::OnLevel>(&shop);
    service.Trigger(Level(3));
    EXPECT_EQ(shop.Take(), "");
}

TEST_F(CommandServiceTest, RequestsOfOneClassWaitForOneAnother) {
    service.Register<&Shop::OnBuy>(&shop);
    service.Register<&Shop::OnOther>(&shop);
    service.Register<&Shop::OnBought>(&shop);
    Buying("a");
    Buying("fast");
    Buying("b");
    service.Trigger(std::make_shared<OtherBuy>("c"));
    EXPECT_EQ(shop.Take(), "a? other c? ");
    const auto nextOfA = shop.next;
    // Finishing a lets fast go, which finishes inside its own handler and so lets b go within the
    // same call; b then waits for its Next.
    nextOfA();
    EXPECT_EQ(shop.Take(), "a! fast? fast! b? ");
    nextOfA();
    EXPECT_EQ(shop.Take(), "");
    shop.next();
    EXPECT_EQ(shop.Take(), "b! ");
}

TEST_F(CommandServiceTest, AnUnheardOrFailedRequestDoesNotBlockItsClass) {
    const test_support::ConsoleCapture console;
    service.Register<&Shop::OnBought>(&shop);
    // Without a listener this request gets no response and doesn't hold up bad, which is sent as
    // soon as it is triggered.
    Buying("unheard");
    service.Register<&Shop::OnBuy>(&shop);
    Buying("bad");
    const auto nextOfBad = shop.next;
    // The exception ended bad, so good goes at once, and calling Next of bad afterwards does
    // nothing.
    Buying("good");
    nextOfBad();
    EXPECT_EQ(shop.Take(), "bad? good? ");
    shop.next();
    EXPECT_EQ(shop.Take(), "good! ");

    Buying("lost");
    Buying("next");
    shop.next();  // later, and its response can't be made
    EXPECT_EQ(shop.Take(), "lost? next? ");
    shop.next();
    EXPECT_EQ(shop.Take(), "next! ");
}

}  // namespace
}  // namespace KestrowLib::Events
