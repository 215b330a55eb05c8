#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/buying/records/currency_pack.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace KestrowLib {

/// A pack, and by which way it is to be paid.
struct ChosenPayment {
    Model::Store::CurrencyPack Pack;
    std::string Method;
};

/// Where the player's country can also pay on the web, the player chooses. None when they don't want to pay at all. The
/// web is left out when it has nothing like the pack, or doesn't say so in time.
engine::Task<std::optional<ChosenPayment>> ChoosePayment(ChosenPayment usual,
                                                         std::vector<Model::Store::PaymentCountryMethodPlatform> ways);

}  // namespace KestrowLib

/// A question with two answers, each with a line that says more.
class PopupPaymentMethod : public Kestrow::SDK::Views::BaseUIView {
public:
    struct Texts {
        std::string Question, Answer1, Answer2, MoreInfo1 = {}, MoreInfo2 = {};
    };
    enum class Answer { None, First, Second };

    static void Describe(engine::ClassBuilder<PopupPaymentMethod>& type);
    /// None when it was closed.
    static engine::Task<Answer> Ask(Texts texts);
    static engine::Task<Answer> AskYesNo(std::string question);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    static constexpr const char* TEXTS = "PopupPaymentMethod.Texts";
    static constexpr const char* ON_ANSWER = "PopupPaymentMethod.OnAnswer";

    void End(Answer answer);

    engine::Ref<Kestrow::SDK::UI::Button> buttonClose_, button1_, button2_;
    engine::Ref<KestrowLib::LocalizedLabel> labelText_, labelButton1_, labelButton2_, labelMoreInfo1_, labelMoreInfo2_;
    std::shared_ptr<Answer> onAnswer_;  ///< where it is to be written
};
