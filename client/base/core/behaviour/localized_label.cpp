/*
 * Looks up a text by its key, shows it and looks it up again when the locales change. Absolute
 * keys are applied on awake, relative ones on start, and both ways end in SetLabelText. That
 * stores the key and arguments which OnLocalesUpdated needs to repeat the lookup. Plain text
 * clears the key, so a later change of locales leaves it alone.
 */
#include "client/base/core/behaviour/localized_label.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Kestrow::SDK::Diagnostics::CoreLogger;

void LocalizedLabel::Describe(engine::ClassBuilder<LocalizedLabel>& type) {
    type.Base<Actor>()
        .Property("key", nullptr, &LocalizedLabel::SetKey)
        .Field("LocaleKey", &LocalizedLabel::localeKey_)
        .Field("IsKeyAbsolute", &LocalizedLabel::isKeyAbsolute_)
        .Field("OnAwake", &LocalizedLabel::appliesOnAwake_)
        .Field("overrideMaxChars", &LocalizedLabel::overrideMaxChars_)
        .Field("richText", &LocalizedLabel::richText_)
        .Field("textMesh", &LocalizedLabel::textMesh_);
}

void LocalizedLabel::SetKey(const std::string& key) {
    localeKey_ = key;
    isKeyAbsolute_ = true;
    // An empty key turns the first lookup off; otherwise UpdateLocale would take the object's name
    // for a key.
    appliesOnAwake_ = !key.empty();
}

void LocalizedLabel::OnAwake() {
    Actor::OnAwake();
    ILocales::Current().OnLocalesUpdated.AddListener<&LocalizedLabel::OnLocalesUpdated>(this);
    if (isKeyAbsolute_) Apply();  // already here, so that no frame shows the label without its text
}

void LocalizedLabel::OnStart() {
    Actor::OnStart();
    if (!isKeyAbsolute_) Apply();  // a template has its place in the screen by now
}

void LocalizedLabel::Apply() {
    // A label that was given its text before this point is looked up again, even with
    // appliesOnAwake_ off.
    if (appliesOnAwake_ || hasText_) UpdateLocale(localeKey_);
}

void LocalizedLabel::OnLocalesUpdated(const std::string&) {
    if (hasText_ || !localeKey_.empty()) UpdateLocale(localeKey_);
}

void LocalizedLabel::UpdateLocale(const std::string& key) {
    // Passes a copy of the arguments, because SetLabelText assigns to textArgs_ while it still
    // reads its parameter. When the object's name stands in for an empty key, it becomes the
    // stored key.
    SetLabelText(key.empty() ? Object().Name() : key, engine::ValueList(textArgs_));
}

void LocalizedLabel::SetLabelText(const std::string& baseKey, const engine::ValueList& arguments) {
    engine::TextRenderer* const target = Target();
    // Leaves before anything is stored: without a target the label keeps its former key and
    // arguments.
    if (!target) {
        CoreLogger::UI().Error()("LocalizedLabel doesn't have a text mesh component: {0}", Object().Path());
        return;
    }
    const std::string text = ILocales::Current().Get(FullKey(baseKey), arguments);
    localeKey_ = baseKey;
    textArgs_ = arguments;
    hasText_ = true;
    Show(*target, text);
}

void LocalizedLabel::SetPlainText(const std::string& text) {
    localeKey_.clear();
    hasText_ = false;
    if (engine::TextRenderer* const target = Target()) Show(*target, text);
}

void LocalizedLabel::Show(engine::TextRenderer& target, const std::string& text) const {
    target.SetText(text);
    // A renderer named by textMesh_ keeps the visible length that it has.
    if (overrideMaxChars_ && &target != textMesh_.Get()) target.SetVisibleLength(-1);  // nor cuts what others show here
}

engine::TextRenderer* LocalizedLabel::Target() const {
    if (richText_) return richText_.Get();
    return textMesh_ ? textMesh_.Get() : Get<engine::TextRenderer>();
}

std::string LocalizedLabel::FullKey(const std::string& baseKey) const {
    return isKeyAbsolute_ ? baseKey : RootName() + "." + baseKey;
}

// Walks up to the top without stopping at a match, so the outermost one wins. With a renderer
// named in the fields every ancestor counts, which gives the topmost object; otherwise only those
// with a nodeClass component do, and without any the label's own object stays. A root
// "Lobby(Clone)" is cut at its first parenthesis, so the base key "title" becomes "Lobby.title".
std::string LocalizedLabel::RootName() const {
    const engine::SceneObject* root = &Object();
    const bool countsAny = richText_ || textMesh_;
    for (const engine::SceneObject* object = root->Parent(); object; object = object->Parent()) {
        const auto isNode = [](const auto& component) {
            return nodeClass && component->GetType().IsAssignableTo(*nodeClass);
        };
        if (countsAny || std::ranges::any_of(object->Components(), isNode)) root = object;
    }
    const std::string& name = root->Name();
    return name.find("(Clone)") == std::string::npos ? name : name.substr(0, name.find('('));
}

}  // namespace KestrowLib
