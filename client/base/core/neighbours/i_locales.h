#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
#include "client/base/core/react/event.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

/// The player's language: the string tables and the culture for numbers and dates. Without string tables every key
/// stands for itself, and the culture is that of the device.
///
/// Every text that a player reads lies under a key in assets/texts, in English, Spanish and Arabic. Keys name the
/// screen and the text, "StartMenu.Play"; their letter case doesn't matter. How a text comes onto the screen:
///
/// One that never changes is named in the scene or template, beside its TextRenderer, and needs no code:
///   "components": [{"class": "TextRenderer", "fontSize": 28}, {"class": "LocalizedLabel", "key": "StartMenu.Play"}]
///
/// One that the code chooses, or fills, goes to the same label, which keeps it in the player's language from then on:
///   "components": [{"class": "TextRenderer", "fontSize": 28}, {"class": "LocalizedLabel", "key": ""}]
///   #include "client/base/core/behaviour/localized_label.h"
///   engine::Ref<KestrowLib::LocalizedLabel> label_;            // a field of the component, set in the scene file
///   label_->SetLabelText("Match.WaitingForPlayers", {2, 4});   // the table says "Waiting for players {0} / {1}"
///
/// Elsewhere, for a text that is asked for and used at once, such as the message of a dialog:
///   popups.ShowMessage(ILocales::Current().Get("PopupConfiguration.MigrateSameServer", {host}), feedback);
/// What keeps such a text for longer hears of changes by OnLocalesUpdated.
///
/// Numbers and dates are written by CI(): in a table as "{0:N0}", in code as MiscExt::ToStringLocale(coins). Never put
/// a sentence together from pieces: other languages order them in another way. Names and whatever else players wrote go
/// into a TextRenderer as they are, with "richText": false.
class ILocales : public Neighbour<ILocales> {
public:
    /// The text under the key with its numbered places filled; the key itself when there is none.
    virtual std::string Get(std::string_view key, const engine::ValueList& /*arguments*/ = {}) const {
        return std::string(key);
    }
    virtual bool HasKey(std::string_view /*key*/) const { return false; }
    virtual engine::Culture CI() const { return engine::Culture::Current(); }
    /// The languages that push messages are written in: "es", "en".
    virtual std::vector<std::string> NotificationLocales() const { return {}; }
    /// Of the language alone: "es".
    virtual std::string LocaleCode() const { return CI().Name().substr(0, CI().Name().find('-')); }

    /// The language has changed, or texts have: with the code of the language. One for all, so that what is on the
    /// screen before there are any texts hears of them.
    static inline Kestrow::SDK::React::Event<const std::string&> OnLocalesUpdated;
};

}  // namespace KestrowLib
