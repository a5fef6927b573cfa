/*
 * Turns the four kinds of triggers into C#: a chain of conditions in a variable, the setters on
 * that variable, then its handover to the owner. BaueTrigger and BaueAusloeser first gather
 * conditions and setter nodes without writing the trigger, and SchreibeTrigger puts out the lines
 * once the conditions are complete. Conditions come from EigenschaftsBedingung for properties and
 * DatenBedingung for paths into the data, and both read the compared value through TriggerWert. A
 * condition that fails drops the whole trigger, while a setter that fails is left out on its own.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

namespace {

// Used for the triggers with conditions or data. The plain Trigger goes through the same helpers
// with LX0700, which is why several of them take the id as a parameter.
constexpr std::u16string_view Id = u"LX0701";

} // namespace

void Stilbau::BaueTrigger(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                          Rahmen& rahmen) {
    constexpr std::u16string_view id = u"LX0700";
    // Tested ahead of EigenschaftsBedingung, whose own message for the same case speaks of a
    // Condition in a MultiTrigger.
    if (!knoten.Attribut(u"", u"Property") || !knoten.Attribut(u"", u"Value"))
        return seite_.MeldeAn(id, knoten, u"Ein Trigger braucht Property und Value.");
    NurAttribute(id, knoten, {u"Property", u"Value"});
    auto bedingung = EigenschaftsBedingung(knoten, zieltyp, rahmen, id);
    if (!bedingung)
        return;
    std::vector<const LxKnoten*> setter;
    // Setters may stand directly in the trigger or in Trigger.Setters, and both land in one list
    // in document order. Other elements are gathered as well; BaueSetter reports them.
    for (const LxKnoten& kind : knoten.Kinder) {
        if (KeinText(kind, u"Trigger", id))
            continue;
        if (kind.Ns == MarkupNamensraum && kind.Name == u"Trigger.Setters")
            SammleSetter(kind, id, setter);
        else
            setter.push_back(&kind);
    }
    SchreibeTrigger(knoten, {{*bedingung}}, setter, besitzer, zieltyp, rahmen);
}

void Stilbau::BaueAusloeser(const LxKnoten& knoten, std::u16string_view besitzer, const Steckbrief& zieltyp,
                            Rahmen& rahmen) {
    const std::u16string_view art = knoten.Name;
    // The names of the container elements follow from the trigger's own: MultiTrigger gives
    // MultiTrigger.Conditions and MultiTrigger.Setters.
    const std::u16string liste = Verbinde(art, u".Conditions"), setters = Verbinde(art, u".Setters");
    const bool istDaten = art == u"DataTrigger";
    std::vector<Bedingung> bedingungen;
    // A DataTrigger carries its single condition in its own attributes. The two Multi kinds keep
    // theirs in child elements and so take no attributes.
    if (istDaten) {
        NurAttribute(Id, knoten, {u"Binding", u"Value"});
        auto bedingung = DatenBedingung(knoten, rahmen);
        if (!bedingung)
            return;
        bedingungen.push_back(std::move(*bedingung));
    } else {
        KeineAttribute(knoten, Id);
    }

    std::vector<const LxKnoten*> setter;
    // Set once the list of conditions has been read. A second list is reported and ignored, and
    // the trigger is still built from the first.
    bool gelesen = false;
    for (const LxKnoten& kind : knoten.Kinder) {
        if (KeinText(kind, art, Id))
            continue;
        const std::u16string_view name = kind.Ns == MarkupNamensraum ? kind.Name : u"";
        // For a DataTrigger such a list isn't allowed; it falls through to the message at the end.
        if (name == liste && !istDaten) {
            if (gelesen)
                seite_.MeldeAn(Id, kind, art, u" hat nur ein ", name, u"; alle Bedingungen stehen darin.");
            else if (!LiesBedingungen(kind, art, zieltyp, rahmen, bedingungen))
                return;
            gelesen = true;
        } else if (name == setters) {
            SammleSetter(kind, Id, setter);
        } else if (name == u"Setter") {
            setter.push_back(&kind);
        } else {
            seite_.MeldeAn(Id, kind, u"In ", art, u" stehen ", istDaten ? u"" : liste + u", ", u"Setter und ",
                           setters, u".");
        }
    }
    // Catches a missing list and one without a Condition, and so makes sure that SchreibeTrigger
    // has a first link. A DataTrigger already has its condition at this point.
    if (bedingungen.empty())
        return seite_.MeldeAn(Id, knoten, art, u" braucht mindestens eine Condition in ", liste, u".");
    SchreibeTrigger(knoten, bedingungen, setter, besitzer, zieltyp, rahmen);
}

void Stilbau::SammleSetter(const LxKnoten& setters, std::u16string_view id,
                           std::vector<const LxKnoten*>& setter) {
    KeineAttribute(setters, id);
    // The nodes aren't checked for being setters, since BaueSetter does that when they are
    // written.
    for (const LxKnoten& kind : setters.Kinder)
        if (!KeinText(kind, setters.Name, id))
            setter.push_back(&kind);
}

void Stilbau::SchreibeTrigger(const LxKnoten& knoten, std::span<const Bedingung> bedingungen,
                              std::span<const LxKnoten* const> setter, std::u16string_view besitzer,
                              const Steckbrief& zieltyp, Rahmen& rahmen) {
    // The first condition opens the chain and the rest are joined by points: two of them give
    // Trigger.Wenn<…>(…).Und<…>(…). Indexing with 0 relies on the callers never passing an empty
    // span.
    std::u16string kette = u"global::Tervan.UI.Trigger." + bedingungen[0].Erste;
    for (const Bedingung& bedingung : bedingungen.subspan(1))
        kette.append(u".").append(bedingung.Weitere);
    const std::u16string variable = seite_.NeueVariable();
    seite_.schreiber_.Zeile({u"var ", variable, u" = ", kette, u";"}, knoten.Ort, knoten.Name.size());
    // The setters are written between the declaration and Mit, so they need the variable first and
    // the owner gets the trigger with its setters in place.
    for (const LxKnoten* s : setter)
        BaueSetter(*s, variable, zieltyp, rahmen);
    seite_.schreiber_.Zeile({besitzer, u".Mit(", variable, u");"}, knoten.Ort, knoten.Name.size());
}

// Conditions ----------------------------------------------------------------------------------

/// False when one of them can't be built: then the trigger would hold too often.
bool Stilbau::LiesBedingungen(const LxKnoten& liste, std::u16string_view art, const Steckbrief& zieltyp,
                              const Rahmen& rahmen, std::vector<Bedingung>& bedingungen) {
    // Decides for the whole list whether its conditions compare data or properties; the two can't
    // be mixed in one trigger.
    const bool istDaten = art == u"MultiDataTrigger";
    KeineAttribute(liste, Id);
    for (const LxKnoten& kind : liste.Kinder) {
        if (KeinText(kind, liste.Name, Id))
            continue;
        // A foreign element is reported and skipped without giving up the trigger, unlike a
        // Condition that can't be built.
        if (kind.Ns != MarkupNamensraum || kind.Name != u"Condition") {
            seite_.MeldeAn(Id, kind, u"In ", liste.Name, u" stehen Condition-Elemente.");
            continue;
        }
        // Asked before the condition is read: with 64 gathered, the next one is reported and the
        // whole trigger is given up.
        if (!PruefeAnzahl(kind, art, bedingungen.size()))
            return false;
        NurAttribute(Id, kind, {istDaten ? u"Binding" : u"Property", u"Value"});
        auto bedingung =
            istDaten ? DatenBedingung(kind, rahmen) : EigenschaftsBedingung(kind, zieltyp, rahmen, Id);
        if (!bedingung)
            return false;
        bedingungen.push_back(std::move(*bedingung));
    }
    return true;
}

bool Stilbau::PruefeAnzahl(const LxKnoten& weitere, std::u16string_view art, size_t anzahl) {
    constexpr size_t hoechstens = 64;
    // The count grows by one at a time, so equality is enough to report the step past the limit:
    // 63 passes and allows the 64th, 64 gives the message and false.
    if (anzahl == hoechstens)
        seite_.MeldeAn(Id, weitere, Formatiere(u"Ein {0} hat höchstens {1} Bedingungen.", art, hoechstens));
    return anzahl < hoechstens;
}

std::optional<Stilbau::Bedingung> Stilbau::EigenschaftsBedingung(const LxKnoten& knoten,
                                                                 const Steckbrief& zieltyp,
                                                                 const Rahmen& rahmen,
                                                                 std::u16string_view id) {
    const LxAttribut* eigenschaft = knoten.Attribut(u"", u"Property");
    const LxAttribut* value = knoten.Attribut(u"", u"Value");
    if (!eigenschaft || !value) {
        seite_.MeldeAn(id, knoten, u"Eine Condition im MultiTrigger braucht Property und Value.");
        return std::nullopt;
    }
    const Ziel* ziel = StilEigenschaft(*eigenschaft, zieltyp, rahmen);
    // The value is read as the property's type, so without a property it isn't looked at. Both
    // failures have an empty wert, and ziel is set beyond the next check.
    auto wert = ziel ? TriggerWert(*value, *ziel->Typ, ziel, rahmen, id) : std::nullopt;
    if (!wert)
        return std::nullopt;
    // Made once for both forms: a type T with field F and value v gives Wenn<T>(F, v) and
    // Und<T>(F, v). The caller picks one by the position in the chain.
    const std::u16string rest =
        Verbinde(u"<", ziel->Typ->Voll, u">(", ziel->FeldAusdruck, u", ", *wert, u")");
    return Bedingung{u"Wenn" + rest, u"Und" + rest};
}

std::optional<Stilbau::Bedingung> Stilbau::DatenBedingung(const LxKnoten& knoten, const Rahmen& rahmen) {
    const LxAttribut* binding = knoten.Attribut(u"", u"Binding");
    const LxAttribut* value = knoten.Attribut(u"", u"Value");
    if (!binding || !value) {
        seite_.MeldeAn(Id, knoten, knoten.Name, u" braucht Binding und Value.");
        return std::nullopt;
    }
    Textfehler fehler;
    auto e = ErweiterungsLeser::IstErweiterung(binding->Wert) ? ErweiterungsLeser::Lies(binding->Wert, fehler)
                                                              : std::nullopt;
    // Just the extension Binding without a prefix is accepted; plain text, unreadable text and
    // other extensions get the same message.
    if (!e || !e->Praefix.empty() || e->Name != u"Binding") {
        seite_.MeldeAmWert(Id, *binding, u"Binding braucht {Binding Pfad}.");
        return std::nullopt;
    }
    // Path is the one named argument that may stand here, so {Binding Path=Name} goes on, while
    // one with Mode=OneWay is refused.
    for (const auto& [name, argument] : e->Benannt)
        if (name != u"Path") {
            seite_.Melde(Id, seite_.Verschiebe(*binding, argument.Anfang), name.size(), u"In einem ",
                         knoten.Name, u" kennt Binding nur den Pfad, nicht „", name, u"“.");
            return std::nullopt;
        }
    auto pfad = seite_.pfade_.Lies(*e, *binding, Id, binding->Wert.size());
    if (!pfad)
        return std::nullopt;
    // Without a data type the path can't be checked. When DatenUngueltig is set the condition
    // still fails, but no message is added here.
    if (!rahmen.Daten) {
        if (!rahmen.DatenUngueltig)
            seite_.MeldeAmWert(
                u"LX0600", *binding, u"Ein ", knoten.Name,
                u" braucht x:DataType (am Style oder einem Vorfahren), damit der Pfad beim Bauen "
                u"geprüft werden kann.");
        return std::nullopt;
    }
    if (!rahmen.Daten->Typ.IsReferenceType()) {
        seite_.MeldeAmWert(u"LX0600", *binding, u"Die Daten sind eine Klasse; ", rahmen.Daten->Anzeige(),
                           u" ist ein Werttyp.");
        return std::nullopt;
    }
    // The question mark is taken off, so both the path and the written Daten<…> start from the
    // plain class.
    const Steckbrief& daten = rahmen.Daten->OhneFragezeichen();
    auto stufen = seite_.pfade_.Baue(*pfad, daten, nullptr, Bindungspfade::Schreibt::Nein, u"OneWay");
    // The value is read as the type at the end of the path. The null stands for the missing
    // property, as the comparison is with data.
    auto wert = stufen ? TriggerWert(*value, *stufen->Typ, nullptr, rahmen, Id) : std::nullopt;
    if (!wert)
        return std::nullopt;
    const std::u16string rest = Verbinde(u"Daten<", daten.Voll, u", ", stufen->Typ->Voll, u">(",
                                         stufen->Ausdruck, u", ", *wert, u")");
    return Bedingung{u"Wenn" + rest, u"Und" + rest};
}

std::optional<std::u16string> Stilbau::TriggerWert(const LxAttribut& a, const Steckbrief& typ,
                                                   const Ziel* ziel, const Rahmen& rahmen,
                                                   std::u16string_view id) {
    const Erweiterung* e = nullptr;
    // e stays null for plain text, which FesterWert reads directly. An extension that can't be
    // read ends here, so that it isn't mistaken for text.
    if (ErweiterungsLeser::IstErweiterung(a.Wert) && !(e = seite_.LiesErweiterung(a)))
        return std::nullopt;
    // A trigger compares with a value that is fixed when the code is written, so a dynamic
    // reference is refused here, whereas StilWert turns it into a key.
    if (!e || !seite_.IstDynamisch(*e))
        return seite_.FesterWert(e, a, typ, ziel, rahmen);
    seite_.Melde(id, seite_.Verschiebe(a, e->Anfang), e->Name.size() + 1,
                 u"Der Wert eines Triggers ist fest; DynamicResource gibt es nur im Setter.");
    return std::nullopt;
}

} // namespace Tervan::UI::Larix
