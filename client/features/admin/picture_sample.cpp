/*
 * A popup that pairs each address field with the button of the same index and loads the picture
 * into one shared renderer. OnAwake connects the buttons, OnStart fills in the example addresses,
 * and Load reports the outcome.
 */
#include "client/features/admin/picture_sample.h"

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

void TestRemoteSpriteRenderer::Describe(engine::ClassBuilder<TestRemoteSpriteRenderer>& type) {
    type.Base<Popup>()
        .Field("urls", &TestRemoteSpriteRenderer::urls_)
        .Field("loadButtons", &TestRemoteSpriteRenderer::loadButtons_)
        .Field("examples", &TestRemoteSpriteRenderer::examples_)
        .Field("remoteSpriteRenderer", &TestRemoteSpriteRenderer::remoteSpriteRenderer_);
}

void TestRemoteSpriteRenderer::OnAwake() {
    Popup::OnAwake();
    OnChildTouched("ButtonClose", [this] { Close(); });
    // The shorter list sets the limit: with two fields and one button, only the first pair works.
    for (std::size_t i = 0; i < std::min(urls_.size(), loadButtons_.size()); ++i)
        loadButtons_[i]->OnTouched += Button::Callback(*this, [this, i](Button&) { Load(urls_[i]->GetText()); });
}

void TestRemoteSpriteRenderer::OnStart() {
    Popup::OnStart();
    for (std::size_t i = 0; i < std::min(urls_.size(), examples_.size()); ++i) urls_[i]->SetText(examples_[i]);
}

void TestRemoteSpriteRenderer::Load(const std::string& address) {
    SetChildText("Told", "…");
    // The callback holds its own copy of the address, so the message names what was asked for even
    // if the field has changed since.
    remoteSpriteRenderer_->SetSprite(address, {*this, [this, address](bool isShown) {
                                                   SetChildText("Told",
                                                                address + (isShown ? " is there" : " doesn't show"));
                                               }});
}

}  // namespace KestrowLib
