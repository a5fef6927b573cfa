#include "ui/vorlagen/VorlagenKontext.h"

#include "basis/Meldung.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

// Parts -----------------------------------------------------------------------------

void VorlagenKontext::MerkeTeil(std::u16string_view name, Ref<UIElement> element) {
    if (IstLeer(name))
        throw ArgumentException(u"Ein Teil braucht einen Namen.", u"name");
    if (!element)
        throw ArgumentNullException(u"element");
    if (FindeTeil(name))
        throw ArgumentException(Formatiere(u"Der Teil „{0}“ ist in dieser Vorlage schon vergeben.", name),
                                u"name");
    teile_.emplace_back(name, std::move(element));
}

UIElement* VorlagenKontext::FindeTeil(std::u16string_view name) const {
    for (const auto& [eigener, element] : teile_)
        if (eigener == name)
            return element.get();
    return nullptr;
}

// Bindings ----------------------------------------------------------------------------

bool VorlagenKontext::GehoertZurVorlage(const UIElement& element) const {
    if (&element == &control_)
        return false;
    return control_.Enthaelt(&element) || &element.Oberstes() != &control_.Oberstes();
}

void VorlagenKontext::PruefeControl(const Typ& erwartet) const {
    if (!control_.GetType().IstEin(erwartet))
        throw InvalidCastException();
}

void VorlagenKontext::Nimm(UIElement& ziel, const TervanProperty<>& eigenschaft, const Bindungsweg& weg,
                           Abhaengigkeiten abhaengigkeiten, Rechnung rechne) {
    if (abgeloest_)
        throw InvalidOperationException(u"Die Vorlage ist schon ersetzt.");
    if (!GehoertZurVorlage(ziel))
        throw ArgumentException(u"Das Ziel gehört nicht zum Baum der Vorlage (nicht das Control selbst, kein "
                                u"fremdes Element).",
                                u"ziel");
    if (eigenschaft.ReadOnly())
        throw ArgumentException(Formatiere(u"{0} ist nur lesbar.", eigenschaft), u"zielEigenschaft");

    Bindung bindung{&ziel, &eigenschaft, rechne, {}};
    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] { rechne(control_, bindung); });
    fehler.Wirf();
    if (abgeloest_)
        return; // the function has brought another template
    for (const TervanProperty<>& abhaengigkeit : abhaengigkeiten)
        abhaengigkeiten_.push_back({&abhaengigkeit, bindungen_.size()});
    bindung.Weg = weg;
    bindungen_.push_back(std::move(bindung));
}

// The functions may add bindings, and even replace the template: then the lists are empty.

void VorlagenKontext::Rechne(size_t i, Sammler& fehler) {
    const Bindung bindung = bindungen_[i];
    SignalArgs::Versuche(fehler, [&] { bindung.Rechne(control_, bindung); });
}

void VorlagenKontext::RechneNeu() {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    for (size_t i = 0; i < bindungen_.size(); i++)
        Rechne(i, fehler);
    fehler.Wirf();
}

void VorlagenKontext::Geaendert(const TervanProperty<>& eigenschaft) {
    if (&eigenschaft == &FrameworkElement::ThemeProperty)
        return RechneNeu();
    Sammler fehler;
    for (size_t i = 0; i < abhaengigkeiten_.size(); i++)
        if (abhaengigkeiten_[i].Eigenschaft == &eigenschaft)
            Rechne(abhaengigkeiten_[i].Bindung, fehler);
    fehler.Wirf();
}

void VorlagenKontext::Loese() {
    abgeloest_ = true;
    abhaengigkeiten_.clear();
    bindungen_.clear();
}

} // namespace Tervan::UI::Controls
