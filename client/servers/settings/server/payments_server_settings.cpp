/*
 * Binds the keys of the payment settings to their members; PaymentsServerSettings is the group
 * read under "payments" and takes in the two smaller records.
 */
#include "client/servers/settings/server/payments_server_settings.h"

namespace KestrowLib::Settings {

void PaymentFortumoConfiguration::Describe(ClassBuilder<PaymentFortumoConfiguration>& type) {
    type.Field("enabled", &PaymentFortumoConfiguration::Enabled).Field("url", &PaymentFortumoConfiguration::Url);
}

void PaymentConfigurationHash::Describe(ClassBuilder<PaymentConfigurationHash>& type) {
    type.Field("receipt_expire_time", &PaymentConfigurationHash::ReceiptExpireTime);
}

void PaymentsServerSettings::Describe(ClassBuilder<PaymentsServerSettings>& type) {
    // The keys "fortumo" and "configuration" each hold a nested record, so their inner keys are
    // those listed in the Describe methods above.
    type.With(NameAttribute("payments"))
        .With(SettingAttribute())
        .Field("enabled", &PaymentsServerSettings::Enabled)
        .Field("fortumo", &PaymentsServerSettings::FortumoConfiguration)
        .Field("configuration", &PaymentsServerSettings::Configuration);
}

}  // namespace KestrowLib::Settings
