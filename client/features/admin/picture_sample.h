#pragma once

#include <string>
#include <vector>

#include "client/screens/content/pictures/remote_sprite_renderer.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/texts/text_field.h"

namespace KestrowLib {

/// Pictures of the content server, tried by hand: each of two fields has a button that shows what lies at its address.
/// Whichever was asked for last has to be seen in the end. "Told" says how it went.
class TestRemoteSpriteRenderer : public Popup {
public:
    static void Describe(engine::ClassBuilder<TestRemoteSpriteRenderer>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void Load(const std::string& address);

    std::vector<engine::Ref<RichTextWidgets::TextField>> urls_;
    std::vector<engine::Ref<Button>> loadButtons_;
    std::vector<std::string> examples_;
    engine::Ref<Kestrow::SDK::Sprites::RemoteSpriteRenderer> remoteSpriteRenderer_;
};

}  // namespace KestrowLib
