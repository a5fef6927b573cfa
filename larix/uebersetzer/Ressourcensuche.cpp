#include "larix/uebersetzer/Uebersetzer.h"

namespace Tervan::UI::Larix {

/// Nearer declarations hide others; of the included dictionaries the last one comes first.
Ressource* Uebersetzer::SucheRessource(std::u16string_view schluessel, const Rahmen& rahmen) {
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

Ressource* Uebersetzer::AusTabelle(std::u16string_view schluessel, Ressourcen::Eingebunden& eingebunden) {
    auto [bekannt, neu] = eingebunden.Gesuchte.try_emplace(std::u16string(schluessel));
    Ressourcen::Gesucht& gesucht = bekannt->second;
    if (neu) {
        abbruch_.Pruefe();
        for (const Woerterbuch* tabelle : eingebunden.Dateien) {
            auto eintrag = std::ranges::find(tabelle->Eintraege, schluessel, &WoerterbuchEintrag::Name);
            if (eintrag == tabelle->Eintraege.end()) {
                if (std::ranges::find(tabelle->Unbrauchbar, schluessel) != tabelle->Unbrauchbar.end())
                    gesucht.UngeloestIn = tabelle;
                continue;
            }
            gesucht.Ressource = LiesEintrag(*tabelle, *eintrag);
            if (gesucht.Ressource)
                gesucht.Ressource->Woerterbuch = eingebunden.Variable;
            else
                gesucht.UngeloestIn = tabelle;
            break;
        }
    }
    if (gesucht.Ressource)
        return &*gesucht.Ressource;
    if (gesucht.UngeloestIn)
        ungeloest_ = gesucht.UngeloestIn;
    return nullptr;
}

/// The types of a resource and of its key; null when they are not what they were as the table was made.
std::pair<const Steckbrief*, const Steckbrief*>
Uebersetzer::Eintragstypen(const WoerterbuchEintrag& eintrag) const {
    const Steckbrief* schluesseltyp = kunde_.Finde(eintrag.SchluesselTyp);
    return {kunde_.Finde(eintrag.Typ),
            schluesseltyp && eintrag.SchluesselNullbar ? &schluesseltyp->MitFragezeichen() : schluesseltyp};
}

std::optional<Ressource> Uebersetzer::LiesEintrag(const Woerterbuch& tabelle,
                                                  const WoerterbuchEintrag& eintrag) {
    auto [typ, schluesseltyp] = Eintragstypen(eintrag);
    if (!typ || !schluesseltyp)
        return std::nullopt;
    Ressource ressource{.Typ = typ,
                        .Schluessel = Verbinde(u"global::", tabelle.Klasse, u".Schluessel.", eintrag.Name),
                        .SchluesselTyp = schluesseltyp,
                        .Datei = tabelle.Pfad};
    if (typ == kunde_.Style) {
        ressource.StilZiel = eintrag.StilZiel.empty() ? nullptr : kunde_.Finde(eintrag.StilZiel);
        ressource.StilTiefe = StilTiefe(tabelle, eintrag, MaxBasisTiefe());
    }
    return ressource;
}

/// How many styles stand in its chain, itself included; -1 when that can't be told.
int64_t Uebersetzer::StilTiefe(const Woerterbuch& tabelle, const WoerterbuchEintrag& eintrag,
                               int64_t hoechstens) const {
    if (eintrag.BasisStatisch || hoechstens == 0)
        return -1;
    if (eintrag.Basis.empty())
        return 1;
    for (const Woerterbuch* t : Suchfolge(tabelle)) {
        auto basis = std::ranges::find(t->Eintraege, eintrag.Basis, &WoerterbuchEintrag::Name);
        if (basis == t->Eintraege.end())
            continue;
        const int64_t tiefe = StilTiefe(*t, *basis, hoechstens - 1);
        return tiefe < 0 ? -1 : tiefe + 1;
    }
    return -1;
}

void Uebersetzer::MeldeFehlendeRessource(std::u16string_view schluessel, Ort ort, std::u16string_view text) {
    if (!ungeloest_)
        return Melde(u"LX0500", ort, schluessel.size(), u"Die Ressource „", schluessel, text);
    const std::u16string& datei = ungeloest_->Pfad;
    Melde(u"LX0501", ort, schluessel.size(), u"Die Ressource „", schluessel, u"“ steht in „", datei,
          u"“, aber ihr Typ lässt sich hier nicht eindeutig auflösen (nicht gefunden, in mehreren Assemblies "
          u"vorhanden, Array oder generisch); „",
          datei, u"“ nennt den Grund.");
}

// Keys as values ------------------------------------------------------------------------------------

std::optional<Uebersetzer::Schluesselwert> Uebersetzer::Schluessel(std::u16string_view text,
                                                                   const Rahmen& rahmen, Ort ort) {
    if (text.find_first_of(u".:") == text.npos) {
        if (const Ressource* ressource = SucheRessource(text, rahmen)) {
            MerkeSchluesselVerweis(ort, text, *ressource);
            return Schluesselwert{ressource->Schluessel, ressource->SchluesselTyp};
        }
        MeldeFehlendeRessource(text, ort,
                               u"“ ist in dieser Datei und ihren Wörterbüchern nicht erklärt; "
                               u"Theme-Schlüssel stehen als praefix:Typ.Feld da (etwa Fluent.Farben.Rand).");
        return std::nullopt;
    }
    auto wert = LoeseStatisch(text, rahmen, ort);
    if (!wert)
        return std::nullopt;
    auto typ = wert->Typ->Typ.As<CSharp::INamedTypeSymbol>();
    if (typ && typ.Name() == u"RessourcenSchluessel" && typ.Arity() == 1)
        return Schluesselwert{wert->Ausdruck, &kunde_.Von(typ.TypeArguments()[0])};
    Melde(u"LX0500", ort, text.size(), u"„", text, u"“ ist kein RessourcenSchluessel, sondern ",
          wert->Typ->Anzeige(), u".");
    return std::nullopt;
}

bool Uebersetzer::PasstSchluessel(const Steckbrief& schluesseltyp, const Steckbrief& zieltyp) const {
    const CSharp::Conversion c = compilation_->ClassifyConversion(schluesseltyp.Typ, zieltyp.Typ);
    return c.IsIdentity() || ((c.IsReference() || c.IsBoxing()) && !zieltyp.Typ.IsValueType());
}

void Uebersetzer::MerkeSchluesselVerweis(Ort ort, std::u16string_view schluessel,
                                         const Ressource& ressource) {
    Merke(FundArt::SchluesselVerweis, ort, schluessel.size(), schluessel, ressource.Typ->Typ, {},
          ressource.Datei);
}

// All of them -----------------------------------------------------------------------------------------

Schluesselsicht Uebersetzer::SichtbareSchluessel(const Rahmen& rahmen) const {
    const Rahmen* r = &rahmen;
    while (r && !(r->Ressourcen && r->Ressourcen->Anzahl() > 0))
        r = r->Eltern;
    if (!r)
        return {};
    const Ressourcen& ressourcen = *r->Ressourcen;
    std::shared_ptr<Schluesselliste>& liste = r->Ressourcen->Sichtbare;
    if (!liste) {
        liste = std::make_shared<Schluesselliste>();
        if (r->Eltern)
            liste->Aussen = SichtbareSchluessel(*r->Eltern);
    }
    for (size_t i = liste->Eigene.size(); i < ressourcen.Reihe.size(); i++) {
        const Ressource& eigene = ressourcen.Eigene.at(ressourcen.Reihe[i]);
        liste->Eigene.push_back(
            {std::u16string(ressourcen.Reihe[i]), eigene.Typ->Typ, eigene.SchluesselTyp->Typ, {}});
    }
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
