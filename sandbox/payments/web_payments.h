#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/data/value.h"

namespace sandbox {

class BackendServices;
class PlayerRecords;
class Store;

/// Payments on pages of the web: a checkout, a provider that puts what is chosen there on the phone bill, and the
/// maker's own store, which leads to the same checkout. Each order is signed, belongs to the player who began it, and
/// is delivered once, whatever becomes of the game meanwhile.
class WebPayments {
public:
    WebPayments(BackendServices& services, Store& store, PlayerRecords& players, std::string pagesFolder,
                std::string address);

private:
    enum class Place { Game, WebStore, PhoneBill };
    struct Order {
        std::int64_t account;
        engine::Table pack;  ///< empty until it is chosen
        std::string language;
        Place begun =
            Place::Game;  ///< the game itself tells how its orders end, the other places' pages do it for them
    };

    void AddCheckout(BackendServices& services);
    void AddPhoneBills(BackendServices& services);
    std::string Begin(Order wanted);
    std::string Proof(const std::string& order) const;
    /// None for one that isn't signed by us.
    const Order* Find(const std::string& order, const std::string& proof) const;
    /// What the page tells of it then.
    std::string Pay(const std::string& name, const Order& order);
    /// With its places filled: "{{price}}".
    std::string Page(const std::string& name, const engine::Table& texts) const;
    std::string OrderPage(const std::string& order) const;

    Store& store_;
    PlayerRecords& players_;
    const std::string pages_, address_, key_;
    std::map<std::string, Order> orders_;
};

}  // namespace sandbox
