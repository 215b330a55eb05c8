#pragma once

#include "client/base/core/statemachine/dda/game_event.h"

namespace Kestrow::SDK::DDA {

/// A shared value: a game event that is raised whenever it changes.
template <class T>
class BaseVariable : public BaseGameEvent<T> {
public:
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        BaseGameEvent<T>::Describe(type);
        type.Field("rawValue", &BaseVariable::rawValue_)
            .Field("isReadOnly", &BaseVariable::isReadOnly_)
            .Field("editorEvent", &BaseVariable::calls_)
            .Property("value", nullptr, &BaseVariable::SetValue);
    }

    /// Raised with the listeners, unless the event is a safe one.
    React::Event<T> EditorEvent;

    const T& Value() const { return rawValue_; }
    /// Throws a ReadOnlyException when the variable is read-only.
    void SetValue(const T& value) {
        if (isReadOnly_) throw ReadOnlyException("Variable", this->Name());
        const T clamped = Clamp(value);
        if (clamped == rawValue_) return;
        rawValue_ = clamped;
        this->Invoke(clamped);
    }
    bool IsReadOnly() const { return isReadOnly_; }
    /// Whether the kind knows limits at all.
    virtual bool IsTypeClampable() const { return false; }

protected:
    void Loaded() override { AddCalls(EditorEvent, calls_); }
    virtual T Clamp(const T& value) const { return value; }
    void InvokeEvent(T value) override {
        BaseGameEvent<T>::InvokeEvent(value);
        if (!this->IsSafeInvoke()) EditorEvent.Invoke(value);
    }

private:
    T rawValue_{};
    bool isReadOnly_ = false;
    std::vector<engine::EventCall> calls_;
};

/// Can keep its value between two others.
template <class T>
class ClampableVariable : public BaseVariable<T> {
public:
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        BaseVariable<T>::Describe(type);
        type.Field("minValue", &ClampableVariable::minValue_)
            .Field("maxValue", &ClampableVariable::maxValue_)
            .Field("isClampable", &ClampableVariable::isClampable_);
    }
    bool IsTypeClampable() const override { return true; }

protected:
    T Clamp(const T& value) const override {
        if (!isClampable_) return value;
        return value < minValue_ ? minValue_ : maxValue_ < value ? maxValue_ : value;
    }

private:
    T minValue_{};
    T maxValue_{};
    bool isClampable_ = false;
};

}  // namespace Kestrow::SDK::DDA
