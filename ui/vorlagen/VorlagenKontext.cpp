/*
 * Keeps the bindings between a template's tree and its control. Nimm checks and computes a binding
 * once before keeping it; Geaendert later computes those that depend on the changed property, and
 * RechneNeu computes them all. Parts put off by Spaeter are built in SchliesseAb or after a later
 * change. Functions called on the way can alter the lists, so loops go by index and entries are
 * copied before use. Loese ends it all, after which Nimm refuses new bindings.
 */
#include "ui/vorlagen/VorlagenKontext.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/SignalArgs.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

VorlagenKontext::VorlagenKontext(Control& control, const ControlTemplate& vorlage)
    : control_(control), vorlage_(const_cast<ControlTemplate*>(&vorlage)), plan_(vorlage.Plan) {
    // The count comes from an earlier build with the same template, noted in SchliesseAb, and
    // spares the list from growing step by step.
    bindungen_.reserve(vorlage.Plan.Anzahl);
}
VorlagenKontext::~VorlagenKontext() = default;

// Parts -----------------------------------------------------------------------------

void VorlagenKontext::MerkeTeil(std::u16string_view name, Ref<UIElement> element) {
    if (IstLeer(name))
        throw ArgumentException(u"Ein Teil braucht einen Namen.", u"name");
    if (!element)
        throw ArgumentNullException(u"element");
    // Names are unique within a template, since FindeTeil returns the first match.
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

/// The tree stands: from now on, what was put off is built when it is due.
void VorlagenKontext::SchliesseAb() {
    // Counted before the parts put off are built, so their bindings are not included.
    vorlage_->Plan.Anzahl = bindungen_.size();
    BaueAufgeschobenes();
}

void VorlagenKontext::BaueAufgeschobenes() {
    for (size_t i = 0; i < aufgeschoben_.size();) {
        const Aufgeschobenes teil = aufgeschoben_[i];
        if (!control_.GetValue(*teil.Wann)) {
            i++;
            continue;
        }
        // Removed before the call, so the part is not built twice if its function changes a
        // property and leads back here. The next entry moves to index i, which therefore stays.
        aufgeschoben_.erase(aufgeschoben_.begin() + ptrdiff_t(i));
        teil.Baue(*this);
    }
}

// Bindings ----------------------------------------------------------------------------

bool VorlagenKontext::GehoertZurVorlage(const UIElement& element) const {
    if (&element == &control_)
        return false;
    // While the tree is being built it does not hang in the control yet, so an element with
    // another topmost element is accepted too.
    return control_.Enthaelt(&element) || &element.Oberstes() != &control_.Oberstes();
}

void VorlagenKontext::PruefeControl(const Typ& erwartet) const {
    // Rufe casts the control with static_cast, which is only valid after this check.
    if (!control_.GetType().IstEin(erwartet))
        throw InvalidCastException();
}

void VorlagenKontext::Nimm(UIElement& ziel, const Bindungsart& art) {
    if (abgeloest_)
        throw InvalidOperationException(u"Die Vorlage ist schon ersetzt.");
    if (!GehoertZurVorlage(ziel))
        throw ArgumentException(u"Das Ziel gehört nicht zum Baum der Vorlage (nicht das Control selbst, kein "
                                u"fremdes Element).",
                                u"ziel");
    if (art.Eigenschaft.ReadOnly())
        throw ArgumentException(Formatiere(u"{0} ist nur lesbar.", art.Eigenschaft), u"zielEigenschaft");

    // The list keeps a pointer, so it must take what the plan returns: `art` is a temporary of the
    // caller.
    const Bindungsart& bleibende = plan_.Naechste(art);
    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] { Rechne(ziel, bleibende, true); });
    // Thrown before the binding is kept, so a binding whose first computation fails is not added.
    fehler.Wirf();
    if (!abgeloest_) // else the function has brought another template
        bindungen_.push_back({&ziel, &bleibende});
}

void VorlagenKontext::Rechne(UIElement& ziel, const Bindungsart& art, bool sofort) {
    art.Rechne(*this, {ziel, art, sofort});
}

void VorlagenKontext::Verfolge(const Bindungsart& art, void (*rufe)(void*), void* was) const {
    // What the function reads is noted in `art`, where HaengtAb finds it when the control reports
    // a change.
    control_.Verfolge([&] { rufe(was); },
                      [&](const TervanProperty<>& gelesene) { art.MerkeGelesene(gelesene); });
}

// The functions may add bindings, and even replace the template: then the lists are empty.

void VorlagenKontext::Rechne(size_t i, bool sofort, Sammler& fehler) {
    // The copy holds the target even if the function empties or enlarges the list.
    const Bindung bindung = bindungen_[i];
    SignalArgs::Versuche(fehler, [&] { Rechne(*bindung.Ziel, *bindung.Art, sofort); });
}

void VorlagenKontext::RechneNeu(bool sofort) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    for (size_t i = 0; i < bindungen_.size(); i++) {
        Rechne(i, sofort, fehler);
        // Ends a transition that is still on its way to the old value.
        if (sofort && i < bindungen_.size() && bindungen_[i].Art->Weg.Gehe)
            Rechne(i, false, fehler);
    }
    fehler.Wirf();
}

void VorlagenKontext::Geaendert(const TervanProperty<>& eigenschaft) {
    // A theme can change any resource, whatever properties were read, so all bindings are
    // computed, without transitions.
    if (&eigenschaft == &FrameworkElement::ThemeProperty)
        return RechneNeu(true);
    Sammler fehler;
    for (size_t i = 0; i < bindungen_.size(); i++)
        if (bindungen_[i].Art->HaengtAb(eigenschaft))
            Rechne(i, false, fehler);
    if (!aufgeschoben_.empty())
        SignalArgs::Versuche(fehler, [&] { BaueAufgeschobenes(); });
    // Errors wait until here, so one failing binding does not keep the others from being computed.
    fehler.Wirf();
}

void VorlagenKontext::Loese() {
    // Set first, as a Nimm still running reads it to decide whether to keep its binding. The named
    // parts remain and can still be found.
    abgeloest_ = true;
    bindungen_.clear();
    aufgeschoben_.clear();
}

} // namespace Tervan::UI::Controls
