/*
 * Runs commands for key presses. A collection tries its bindings in order, and one whose command
 * is absent or can't run now returns false, which lets the next have its turn.
 */
#include "ui/core/eingabe/InputBinding.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::UI::Eingabe {

TERVAN_DEFINIERE(InputBinding, CommandProperty);
TERVAN_DEFINIERE(InputBinding, CommandParameterProperty);
TERVAN_DEFINIERE(KeyBinding, GestureProperty);

bool InputBinding::Fuehre() {
    const Ref<Befehle::ICommand> befehl = Command();
    const Ref<Objekt> parameter = CommandParameter();
    if (!befehl || !befehl->CanExecute(parameter.get()))
        return false;
    befehl->Execute(parameter.get());
    return true;
}

// The constructor only stores gesture and command; they become properties here, after the base is
// set up, and unset ones are left alone.
void KeyBinding::Aufbau() {
    InputBinding::Aufbau();
    if (geste_ != KeyGesture())
        SetGesture(geste_);
    if (befehl_)
        SetCommand(befehl_);
}

void InputBindingCollection::Insert(size_t index, Ref<InputBinding> item) {
    if (!item)
        throw ArgumentNullException(u"item");
    if (index > size())
        throw ArgumentOutOfRangeException(u"index");
    bindungen_.insert(bindungen_.begin() + index, std::move(item));
}

void InputBindingCollection::RemoveAt(size_t index) {
    if (index >= size())
        throw ArgumentOutOfRangeException(u"index");
    bindungen_.erase(bindungen_.begin() + index);
}

bool InputBindingCollection::Fuehre(const KeyEventArgs& e) {
    const KeyGesture gedrueckt{e.Key, e.Modifikatoren};
    for (size_t i = 0; i < bindungen_.size(); i++) { // a command may change the list
        // The reference keeps the binding alive even if its command removes it from the list, and
        // the size is read anew in each round.
        const Ref<InputBinding> bindung = bindungen_[i];
        auto* taste = Als<KeyBinding>(bindung);
        if (taste && gedrueckt.Key != Key::None && taste->Gesture() == gedrueckt && taste->Fuehre())
            return true;
    }
    return false;
}

} // namespace Tervan::UI::Eingabe
