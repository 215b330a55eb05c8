#include "client/shell/choice_row.h"

#include "client/base/core/neighbours/i_shouter.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

void ChoiceRow::Describe(engine::ClassBuilder<ChoiceRow>& type) {
    type.Base<Actor>()
        .Field("buttons", &ChoiceRow::buttons_)
        .Field("marks", &ChoiceRow::marks_)
        .Field("key", &ChoiceRow::key_)
        .Field("chosen", &ChoiceRow::chosen_);
}

void ChoiceRow::OnStart() {
    Actor::OnStart();
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        if (buttons_[i])
            buttons_[i]->OnTap({*this, [this, i] {
                                    KestrowLib::IShouter::Current().Shout(KestrowLib::CommonShouterKeys::ButtonClick);
                                    Choose(int(i));
                                    if (!key_.empty()) KestrowLib::Prefs::Set(key_, int(i));
                                }});
    }
    const int known = key_.empty() ? chosen_ : KestrowLib::Prefs::Get(key_, chosen_);
    Choose(known >= 0 && std::size_t(known) < buttons_.size() ? known : chosen_);
}

void ChoiceRow::Choose(int index) {
    const bool changed = chosen_ != index;
    chosen_ = index;
    for (std::size_t i = 0; i < marks_.size(); ++i)
        if (marks_[i]) marks_[i]->SetActive(int(i) == index);
    if (changed) OnChosen.Invoke(index);
}

}  // namespace TandrelRudivirod::Presentation
