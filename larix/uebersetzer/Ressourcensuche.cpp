/*
 * Resolves resource keys by walking from a frame outwards through its parents, asking first for
 * what a frame declares itself and then for the dictionary files it includes. The tables are
 * indexed by normalised path on construction, and Folge flattens a table with its includes into
 * the order in which keys are searched. What is read from a table is kept in the including frame's
 * Gesuchte, and callers get pointers into that store. Sichtbare goes through the same frames to
 * list keys instead of resolving one. Both ways drop entries whose types Typkunde can't find, and
 * a search remembers the table concerned in ungeloest_.
 */
#include "larix/uebersetzer/Ressourcensuche.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Larix {

// The index holds pointers into tabellen, not copies. When two paths normalise to the same text,
// emplace keeps the first table.
Ressourcensuche::Ressourcensuche(const EquatableArray<Woerterbuch>& tabellen, Typkunde& kunde,
                                 const CancellationToken& abbruch)
    : kunde_(kunde), abbruch_(abbruch) {
    for (const Woerterbuch& tabelle : tabellen)
        tabellen_.emplace(Abhaengigkeiten::Normalisiere(tabelle.Pfad), &tabelle);
}

/// Nearer declarations hide others; of the included dictionaries the last one comes first.
Ressource* Ressourcensuche::Suche(std::u16string_view schluessel, const Rahmen& rahmen) {
    // Cleared so that Ungeloest speaks of this search alone. It is to be read after a null result,
    // because a hit further out doesn't clear what a nearer frame has set.
    ungeloest_ = nullptr;
    for (const Rahmen* r = &rahmen; r; r = r->Eltern) {
        if (!r->Ressourcen)
            continue;
        auto eigene = r->Ressourcen->Eigene.find(schluessel);
        if (eigene != r->Ressourcen->Eigene.end())
            return &eigene->second;
        auto& woerterbuecher = r->Ressourcen->Woerterbuecher;
        for (auto w = woerterbuecher.rbegin(); w != woerterbuecher.rend(); ++w)
            if (Ressource* fremde = AusTabelle(schluessel, *w))
                return fremde;
    }
    return nullptr;
}

Ressource* Ressourcensuche::AusTabelle(std::u16string_view schluessel, Ressourcen::Eingebunden& eingebunden) {
    // A miss is stored as well: the empty entry stays, so the tables are scanned once for a key in
    // an included dictionary and later searches go straight to the checks below.
    auto [bekannt, neu] = eingebunden.Gesuchte.try_emplace(std::u16string(schluessel));
    Ressourcen::Gesucht& gesucht = bekannt->second;
    if (neu) {
        abbruch_.Pruefe();
        for (const Woerterbuch* tabelle : eingebunden.Dateien) {
            auto eintrag = std::ranges::find(tabelle->Eintraege, schluessel, &WoerterbuchEintrag::Name);
            if (eintrag == tabelle->Eintraege.end()) {
                // A key listed as Unbrauchbar doesn't end the scan; a later table may still supply
                // the resource, which then wins over UngeloestIn.
                if (std::ranges::find(tabelle->Unbrauchbar, schluessel) != tabelle->Unbrauchbar.end())
                    gesucht.UngeloestIn = tabelle;
                continue;
            }
            gesucht.Ressource = LiesEintrag(*tabelle, *eintrag);
            // LiesEintrag knows just the table, so the variable of the place that includes it is
            // added here.
            if (gesucht.Ressource)
                gesucht.Ressource->Woerterbuch = eingebunden.Variable;
            else
                gesucht.UngeloestIn = tabelle;
            // An entry that was found ends the scan even when its types are gone, so it still
            // hides entries of the same name in later tables.
            break;
        }
    }
    if (gesucht.Ressource)
        return &*gesucht.Ressource;
    // Copied on stored misses too, since Suche has cleared ungeloest_ before.
    if (gesucht.UngeloestIn)
        ungeloest_ = gesucht.UngeloestIn;
    return nullptr;
}

/// The types of a resource and of its key; null when they are not what they were as the table was made.
std::pair<const Steckbrief*, const Steckbrief*>
Ressourcensuche::Eintragstypen(const WoerterbuchEintrag& eintrag) const {
    // The entry keeps nullability apart from the type's name: the plain name is looked up first,
    // and the form with the question mark is derived from what was found.
    const Steckbrief* schluesseltyp = kunde_.Finde(eintrag.SchluesselTyp);
    return {kunde_.Finde(eintrag.Typ),
            schluesseltyp && eintrag.SchluesselNullbar ? &schluesseltyp->MitFragezeichen() : schluesseltyp};
}

std::optional<Ressource> Ressourcensuche::LiesEintrag(const Woerterbuch& tabelle,
                                                      const WoerterbuchEintrag& eintrag) {
    auto [typ, schluesseltyp] = Eintragstypen(eintrag);
    if (!typ || !schluesseltyp)
        return std::nullopt;
    // The key is a C# expression on the table's class: Klasse N.Aussen and Name A give
    // global::N.Aussen.Schluessel.A.
    Ressource ressource{.Typ = typ,
                        .Schluessel = Verbinde(u"global::", tabelle.Klasse, u".Schluessel.", eintrag.Name),
                        .SchluesselTyp = schluesseltyp,
                        .StilZiel = eintrag.StilZiel.empty() ? nullptr : kunde_.Finde(eintrag.StilZiel),
                        .Datei = tabelle.Pfad};
    if (typ == kunde_.Style)
        ressource.StilTiefe = StilTiefe(tabelle, eintrag, kunde_.MaxBasisTiefe());
    return ressource;
}

/// How many styles stand in its chain, itself included; -1 when that can't be told.
int64_t Ressourcensuche::StilTiefe(const Woerterbuch& tabelle, const WoerterbuchEintrag& eintrag,
                                   int64_t hoechstens) const {
    // hoechstens falls by one with each base, so a chain that runs in a circle ends here with -1
    // instead of recursing for ever. A chain of exactly hoechstens styles is still counted; one
    // more gives -1.
    if (eintrag.BasisStatisch || hoechstens == 0)
        return -1;
    if (eintrag.Basis.empty())
        return 1;
    // The base is sought in this table first and then in what it includes, and the first match
    // decides. The recursion goes on from the table where the base stands, because its own base
    // has to be sought from there. A base without a base gives 1, so the style on it gives 2.
    for (const Woerterbuch* t : Folge(tabelle)) {
        auto basis = std::ranges::find(t->Eintraege, eintrag.Basis, &WoerterbuchEintrag::Name);
        if (basis == t->Eintraege.end())
            continue;
        const int64_t tiefe = StilTiefe(*t, *basis, hoechstens - 1);
        return tiefe < 0 ? -1 : tiefe + 1;
    }
    return -1;
}

// Dictionary files -----------------------------------------------------------------------------------

const Woerterbuch* Ressourcensuche::Tabelle(const std::u16string& pfad) const {
    // The path is compared as it stands, while the index holds normalised ones, so callers have to
    // pass it in that form.
    auto tabelle = tabellen_.find(pfad);
    return tabelle == tabellen_.end() ? nullptr : tabelle->second;
}

// Walks depth first with a stack. If A names B and then C as its Quellen, C is popped first, and
// the result is A, C, what C includes, then B.
std::vector<const Woerterbuch*> Ressourcensuche::Folge(const Woerterbuch& tabelle) const {
    std::vector<const Woerterbuch*> folge, offen{&tabelle};
    while (!offen.empty()) {
        const Woerterbuch* naechste = offen.back();
        offen.pop_back();
        // Checked when a table is taken off the stack, so tables that include each other come to
        // an end, and one that is reached twice keeps its first place.
        if (std::ranges::find(folge, naechste) != folge.end())
            continue;
        folge.push_back(naechste);
        // Paths without a table are passed over, as are tables without a Klasse, since the key
        // expressions are built on that class.
        for (const std::u16string& quelle : naechste->Quellen) // the last one comes first
            if (const Woerterbuch* innere = Tabelle(quelle); innere && !innere->Klasse.empty())
                offen.push_back(innere);
    }
    return folge;
}

// Compares with each known path, ignoring case. When several fit, which one is returned depends on
// the order of the hash map.
const Woerterbuch* Ressourcensuche::InAndererSchreibung(std::u16string_view pfad) const {
    for (const auto& [bekannt, tabelle] : tabellen_)
        if (Gleich(bekannt, pfad, GrossKlein::Egal))
            return tabelle;
    return nullptr;
}

// All of them -----------------------------------------------------------------------------------------

Schluesselsicht Ressourcensuche::Sichtbare(const Rahmen& rahmen) const {
    // Frames without resources have no list of their own; the nearest one outwards that has some
    // stands in for them.
    const Rahmen* r = &rahmen;
    while (r && !(r->Ressourcen && r->Ressourcen->Anzahl() > 0))
        r = r->Eltern;
    if (!r)
        return {};
    const Ressourcen& ressourcen = *r->Ressourcen;
    // The list is stored with the resources and extended in place, so later calls for the same
    // frame share it. Aussen is set once, when the list is made.
    std::shared_ptr<Schluesselliste>& liste = r->Ressourcen->Sichtbare;
    if (!liste) {
        liste = std::make_shared<Schluesselliste>();
        if (r->Eltern)
            liste->Aussen = Sichtbare(*r->Eltern);
    }
    // Goes on after what is already listed: with 3 of 5 keys present, just those at 3 and 4 are
    // added. This needs Reihe to grow at its end only, and each of its keys to be in Eigene, or
    // at() throws.
    for (size_t i = liste->Eigene.size(); i < ressourcen.Reihe.size(); i++) {
        const Ressource& eigene = ressourcen.Eigene.at(ressourcen.Reihe[i]);
        liste->Eigene.push_back(
            {std::u16string(ressourcen.Reihe[i]), eigene.Typ->Typ, eigene.SchluesselTyp->Typ, {}});
    }
    // A dictionary gets its own inner list even if that stays empty, because the number of inner
    // lists tells where the next call goes on.
    for (size_t i = liste->Eingebundene.size(); i < ressourcen.Woerterbuecher.size(); i++) {
        std::vector<SchluesselInfo>& eingebundene = liste->Eingebundene.emplace_back();
        for (const Woerterbuch* tabelle : ressourcen.Woerterbuecher[i].Dateien)
            for (const WoerterbuchEintrag& eintrag : tabelle->Eintraege)
                if (auto [typ, schluesseltyp] = Eintragstypen(eintrag); typ && schluesseltyp)
                    eingebundene.push_back({eintrag.Name, typ->Typ, schluesseltyp->Typ, tabelle->Pfad});
    }
    return Schluesselsicht(liste);
}

} // namespace Tervan::UI::Larix
