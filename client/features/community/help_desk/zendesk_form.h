#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/screens/views/kit/button.h"
#include "engine/tasks/task.h"
#include "engine/ui/text_field.h"

namespace KestrowLib::Model::Zendesk {

/// A letter to the people who help players. What was written stays until the letter has arrived.
class ZendeskForm : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ZendeskForm>& type);

    /// Ready to be written on, with nothing said about it yet.
    void Show();

protected:
    void OnAwake() override;

private:
    bool CheckFormData();
    engine::Task<> Send();
    void ShowConfirmation(bool isShown);

    engine::Ref<engine::TextField> emailField_, descriptionField_;
    engine::Ref<Kestrow::SDK::UI::Button> sendButton_;
    engine::Ref<LocalizedLabel> emailCheck_, descriptionCheck_, confirmationText_;
    engine::Ref<engine::SceneObject> formContainer_, confirmationContainer_;
    bool isSending_ = false;
};

}  // namespace KestrowLib::Model::Zendesk
