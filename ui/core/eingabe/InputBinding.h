#pragma once

#include "ui/core/TervanObject.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/core/eingabe/KeyGesture.h"

namespace Tervan::UI::Eingabe {

class KeyEventArgs;

/// What an element does for a piece of input.
class InputBinding : public TervanObject {
    TERVAN_KLASSE(InputBinding, TervanObject, u"Tervan.UI.Eingabe")

public:
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)

    /// Runs the command if it can run.
    bool Fuehre();
};

class KeyBinding : public InputBinding {
    TERVAN_KLASSE(KeyBinding, InputBinding, u"Tervan.UI.Eingabe")

public:
    KeyBinding() = default;
    KeyBinding(KeyGesture geste, Ref<Befehle::ICommand> befehl) : geste_(geste), befehl_(std::move(befehl)) {}

    TERVAN_EIGENSCHAFT(KeyGesture, Gesture)
    Eingabe::Key Key() const { return Gesture().Key; }
    void SetKey(Eingabe::Key taste) { SetGesture({taste, Gesture().Modifiers}); }
    ModifierKeys Modifiers() const { return Gesture().Modifiers; }
    void SetModifiers(ModifierKeys modifikatoren) { SetGesture({Gesture().Key, modifikatoren}); }

protected:
    void Aufbau() override;

private:
    const KeyGesture geste_;
    const Ref<Befehle::ICommand> befehl_;
};

/// The bindings of an element, in the order in which they are tried.
class InputBindingCollection {
public:
    size_t size() const { return bindungen_.size(); }
    InputBinding& operator[](size_t ort) const { return *bindungen_[ort]; }
    void Add(Ref<InputBinding> item) { Insert(size(), std::move(item)); }
    void Insert(size_t index, Ref<InputBinding> item);
    void RemoveAt(size_t index);
    void Clear() { bindungen_.clear(); }

    /// Runs the first binding for these keys whose command can run.
    bool Fuehre(const KeyEventArgs& e);

private:
    std::vector<Ref<InputBinding>> bindungen_;
};

} // namespace Tervan::UI::Eingabe
