/*
 * Reads a resource dictionary into a Woerterbuch: its class, its entries with their types, the
 * paths of merged dictionaries and the keys that can't be used. LiesWoerterbuch runs LiesTabelle
 * on an Uebersetzer of its own, and LiesTabelle hands styles and control templates on to
 * LiesStileintrag. Types go into the table as metadata names, so Metadatenname decides whether an
 * entry is usable.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix {

namespace {

/// Empty when the compilation doesn't find the type again by this name.
std::u16string Metadatenname(const Steckbrief& typ, Typkunde& kunde) {
    auto benannt = typ.Typ.As<CSharp::INamedTypeSymbol>();
    if (!benannt || benannt.IsGenericType())
        return {};
    // Walks outwards through the containing types, joined by a plus sign, and then puts the
    // namespace in front: B inside A in namespace N gives N.A+B.
    std::u16string name = benannt.MetadataName();
    CSharp::INamedTypeSymbol aeusserer = benannt;
    for (; aeusserer.ContainingType(); aeusserer = aeusserer.ContainingType())
        name = Verbinde(aeusserer.ContainingType().MetadataName(), u"+", name);
    if (auto raum = aeusserer.ContainingNamespace(); raum && !raum.IsGlobalNamespace())
        name = Verbinde(raum.ToDisplayString(), u".", name);
    // The name alone proves nothing, as another assembly may hold a type of the same name; so the
    // type found by it is compared with the one at hand.
    const Steckbrief* wieder = kunde.Finde(name);
    return wieder && wieder->IstGleich(typ) ? name : std::u16string();
}

} // namespace

Woerterbuch Uebersetzer::LiesWoerterbuch(const Dokument& dokument, const CSharp::Compilation& compilation,
                                         const CancellationToken& abbruch) {
    Woerterbuch tabelle{.Pfad = dokument.Pfad};
    // A document with another root is no error: its table just holds the path.
    if (!dokument.Wurzel || dokument.Wurzel->Ns != MarkupNamensraum ||
        dokument.Wurzel->Name != u"ResourceDictionary")
        return tabelle;
    Uebersetzer leser({.Dokument = dokument}, compilation, abbruch, nullptr, false);
    const Stille stille(leser);
    try {
        leser.LiesTabelle(*dokument.Wurzel, tabelle);
    } catch (const OperationCanceledException&) {
        throw;
    } catch (...) {
        // LiesTabelle sets Klasse before it reads the entries, so a failure could leave a
        // half-filled table. Only the path is kept then; a cancellation goes on to the caller.
        tabelle = {.Pfad = dokument.Pfad};
    }
    return tabelle;
}

void Uebersetzer::LiesTabelle(const LxKnoten& wurzel, Woerterbuch& tabelle) {
    const LxAttribut* klasse = wurzel.Attribut(XNamensraum, u"Class");
    if (!klasse || !IstQualifizierterName(klasse->Wert) || !kunde_.TervanObject)
        return;
    tabelle.Klasse = klasse->Wert;
    klasse_.Nenne(klasse->Wert);
    Rahmen& rahmen = rahmen_.emplace_back();
    rahmen.Namensraeume = &wurzel;

    std::vector<WoerterbuchEintrag> eintraege;
    std::vector<std::u16string> quellen, unbrauchbar;
    for (const LxKnoten& kind : wurzel.Kinder) {
        abbruch_.Pruefe();
        if (IstMerged(kind)) {
            // Sources are resolved against the path of this dictionary; one that can't be resolved
            // is left out.
            for (const LxKnoten& verweis : kind.Kinder)
                if (const LxAttribut* source = verweis.Attribut(u"", u"Source"))
                    if (auto pfad = Abhaengigkeiten::Aufloesen(tabelle.Pfad, source->Wert))
                        quellen.push_back(std::move(*pfad));
            continue;
        }
        const LxAttribut* key = kind.Attribut(XNamensraum, u"Key");
        const std::u16string_view name = key ? Trimme(key->Wert) : u"";
        // The insert comes last, so that only a usable name is taken. Of two entries with the same
        // key the first wins, and a name stays taken even if its entry is dropped further down.
        if (!IstBezeichner(name) || klasse_.HatSchluesselmitglied(name) || !vergeben_.insert(name).second)
            continue;
        const Steckbrief* typ = ElementTyp(kind);
        // Elements leave no trace in the table, unlike entries whose type has no name, which are
        // listed in Unbrauchbar.
        if (typ && typ->Passt(kunde_.UIElement))
            continue;
        WoerterbuchEintrag eintrag{.Name = std::u16string(name)};
        if (typ) {
            const Steckbrief& schluesseltyp = SchluesselTyp(*typ);
            eintrag.Typ = Metadatenname(*typ, kunde_);
            eintrag.SchluesselTyp = Metadatenname(schluesseltyp, kunde_);
            // A metadata name doesn't carry the nullable annotation, so it is kept beside it.
            eintrag.SchluesselNullbar =
                schluesseltyp.Typ.NullableAnnotation() == CSharp::NullableAnnotation::Annotated;
        }
        if (eintrag.Typ.empty() || eintrag.SchluesselTyp.empty()) {
            unbrauchbar.push_back(std::move(eintrag.Name));
            continue;
        }
        // The type can't be null here: without it Typ is empty, and the entry has already gone to
        // Unbrauchbar.
        if (typ->IstGleich(*kunde_.Style) || typ->IstGleich(*kunde_.ControlTemplate))
            LiesStileintrag(kind, RahmenFuer(kind, rahmen), eintrag);
        eintraege.push_back(std::move(eintrag));
    }
    tabelle.Eintraege = std::move(eintraege);
    tabelle.Quellen = std::move(quellen);
    tabelle.Unbrauchbar = std::move(unbrauchbar);
}

void Uebersetzer::LiesStileintrag(const LxKnoten& stil, const Rahmen& rahmen, WoerterbuchEintrag& eintrag) {
    if (const LxAttribut* a = stil.Attribut(u"", u"TargetType"))
        if (const Steckbrief* ziel = LoeseTyp(a->Wert, rahmen, a->WertOrt))
            eintrag.StilZiel = Metadatenname(*ziel, kunde_);
    const LxAttribut* basis = stil.Attribut(u"", u"BasedOn");
    if (!basis || !ErweiterungsLeser::IstErweiterung(basis->Wert))
        return;
    const Erweiterung* e = LiesErweiterung(*basis);
    if (!e)
        return;
    // {StaticResource Haupt} leaves the key Haupt in Basis. Any other extension that can be read
    // only sets BasisStatisch.
    if (e->Praefix.empty() && e->Name == u"StaticResource" && e->Positionen.size() == 1)
        eintrag.Basis = Trimme(e->Positionen[0].Text);
    else
        eintrag.BasisStatisch = true;
}

} // namespace Tervan::UI::Larix
