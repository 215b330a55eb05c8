#pragma once

#include <memory>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/react/rx_property.h"
#include "engine/render/text_renderer.h"

namespace Kestrow::SDK::React {

/// Shows a reactive property: OnValueChanged gets its value when it is bound, with every change and when the object is
/// switched on again. The property needn't outlive the binder.
template <class T>
class RxActorBinder : public Behaviour::Actor {
public:
    /// Ends the former binding.
    void Bind(RxProperty<T>& property) {
        binding_ = std::make_unique<engine::Tracked>();
        property_ = &property;
        property.Subscribe({*binding_, [this](const T& value) { OnValueChanged(value); }});
        OnValueChanged(property.Value());
    }
    void Dispose() { binding_.reset(); }
    /// Also after its end.
    bool IsBound() const { return property_.WasSet(); }
    /// Of the bound property.
    T GetValue() const { return property_ ? property_->Value() : T(); }

protected:
    virtual void OnValueChanged(const T& newValue) = 0;
    void OnActiveChanged(bool active) override {
        if (active && property_) OnValueChanged(property_->Value());
        Actor::OnActiveChanged(active);
    }
    void OnDie() override {
        Dispose();
        Actor::OnDie();
    }

private:
    std::unique_ptr<engine::Tracked> binding_;  ///< the subscription lives as long as this
    engine::Ref<const RxProperty<T>> property_;
};

/// Writes the property's value into a label of the scene.
template <class T>
class RxTextLabelBinder : public RxActorBinder<T> {
public:
    static void Describe(engine::ClassBuilder<RxTextLabelBinder>& type) {
        type.template Base<Behaviour::Actor>().Field("value", &RxTextLabelBinder::label_);
    }
    /// Writes this into the label as it is and leaves the property alone.
    void SetValue(const T& newValue) {
        if (label_) label_->SetText(Extensions::ConvertToText(newValue));
    }

protected:
    virtual std::string ToText(const T& value) const = 0;
    void OnValueChanged(const T& newValue) override {
        if (label_) label_->SetText(ToText(newValue));
    }

private:
    engine::Ref<engine::TextRenderer> label_;
};

/// With groups, as the player writes numbers: "12,345".
class RxDoubleToTextLabelBinder : public RxTextLabelBinder<double> {
    std::string ToText(const double& value) const override;
};
class RxFloatToTextLabelBinder : public RxTextLabelBinder<float> {
    std::string ToText(const float& value) const override;
};
/// Short: "12k".
class RxIntToTextLabelBinder : public RxTextLabelBinder<std::int32_t> {
    std::string ToText(const std::int32_t& value) const override;
};
class RxLongToTextLabelBinder : public RxTextLabelBinder<std::int64_t> {
    std::string ToText(const std::int64_t& value) const override;
};
class RxStringToTextLabelBinder : public RxTextLabelBinder<std::string> {
    std::string ToText(const std::string& value) const override { return value; }
};

}  // namespace Kestrow::SDK::React
