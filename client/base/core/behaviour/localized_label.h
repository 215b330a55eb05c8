#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "engine/data/value.h"

namespace engine {
class TextRenderer;
}

namespace KestrowLib {

/// Shows the text under a key, and keeps it in the player's language: see ILocales for how screens use it. It writes to
/// the TextRenderer beside it, unless its fields name another one. In a scene file "key" is the whole key, "LocaleKey"
/// one below the name of the screen: for templates that several screens share.
class LocalizedLabel : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<LocalizedLabel>& type);

    /// Also holds for later changes of language, arguments and all.
    void SetLabelText(const std::string& baseKey, const engine::ValueList& arguments = {});
    /// Something without a key, such as a player's name.
    void SetPlainText(const std::string& text);
    /// With the arguments that it has; without a key the object's name is one.
    void UpdateLocale(const std::string& key);

    /// What it looks up.
    std::string GetLocalKey() const { return FullKey(localeKey_); }
    bool HasTextMesh() const { return Target() != nullptr; }

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void SetKey(const std::string& key);
    void Apply();
    void OnLocalesUpdated(const std::string& localeCode);
    engine::TextRenderer* Target() const;
    void Show(engine::TextRenderer& target, const std::string& text) const;
    std::string FullKey(const std::string& baseKey) const;
    std::string RootName() const;

    // Each counts before the next one; the name of the whole screen belongs to them, see RootName.
    engine::Ref<engine::TextRenderer> richText_, textMesh_;
    bool appliesOnAwake_ = true;    // off where the program chooses the text
    bool isKeyAbsolute_ = false;    // off, the name of the screen goes before the key
    bool overrideMaxChars_ = true;  // ends what showed the former text letter by letter
    std::string localeKey_;
    engine::ValueList textArgs_;
    bool hasText_ = false;
};

}  // namespace KestrowLib
