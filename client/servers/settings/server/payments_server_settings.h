/*
 * Holds the payment settings: a general switch, the mobile phone payment and the receipt time. The
 * group owns both inner records by value, so they exist with their defaults even before anything
 * is read.
 */
#pragma once

#include <cstdint>
#include <string>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// The payment by mobile phone, on a page of its provider.
struct PaymentFortumoConfiguration : Record<PaymentFortumoConfiguration> {
    // Separate from the switch of the whole group; both start out off, and neither changes the
    // other.
    bool Enabled = false;
    std::string Url;

    static void Describe(ClassBuilder<PaymentFortumoConfiguration>& type);
};

struct PaymentConfigurationHash : Record<PaymentConfigurationHash> {
    std::int32_t ReceiptExpireTime = 5;

    static void Describe(ClassBuilder<PaymentConfigurationHash>& type);
};

// Names the group before its definition, because the group takes this event as a template
// argument.
struct PaymentSettingsChangedEvent : BaseSettingsChangedEvent<class PaymentsServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class PaymentsServerSettings : public SettingsGroup<PaymentsServerSettings, PaymentSettingsChangedEvent> {
public:
    bool Enabled = false;
    PaymentFortumoConfiguration FortumoConfiguration;
    PaymentConfigurationHash Configuration;

    static void Describe(ClassBuilder<PaymentsServerSettings>& type);
};

}  // namespace KestrowLib::Settings
