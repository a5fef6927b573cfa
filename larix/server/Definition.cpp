/*
 * Answers a go-to-definition request by working from the kind of find at the cursor. Suche takes
 * that find from the snapshot and find list of the same analysis, so offsets and text belong
 * together. Names and keys are looked up among the document's own finds, a key with a file goes
 * through SchluesselIn, and whatever is left is resolved by its symbol. An empty result means that
 * nothing was found.
 */
#include "larix/server/Definition.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/text/Text.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/projekt/Quellsuche.h"
#include "larix/server/Fundstellen.h"

namespace Tervan::UI::Larix::Sprachserver {

std::vector<Lsp::Location> Definition::Suche(const Sicht& sicht, const Dokumentablage& dokumente) {
    const Schnappschuss& stand = *sicht.Analyse->Stand;
    const Fund* fund = Fundstellen::An(stand, *sicht.Funde, sicht.Offset);
    std::vector<Lsp::Location> orte;
    if (!fund)
        return orte;
    const auto hier = [&](const Fund& f) {
        const Spanne spanne = Fundstellen::Spanne(stand, f);
        orte.push_back({sicht.Analyse->Uri, stand.Bereich(spanne.Von, spanne.Bis)});
    };
    switch (fund->Art) {
    case FundArt::Name:
    case FundArt::Schluessel:
        hier(*fund);
        break;
    // A name counts only within its own Bereich, so two declarations with the same text in
    // different ones are not mixed up.
    case FundArt::NameVerweis:
        for (const Fund& f : sicht.Funde->Funde())
            if (f.Art == FundArt::Name && f.Text == fund->Text && f.Bereich == fund->Bereich)
                hier(f);
        break;
    case FundArt::SchluesselVerweis:
        if (!fund->Datei.empty()) {
            const OffenesDokument* offen = dokumente.HolePfad(fund->Datei);
            // An open document wins over the file on disk, since the client may hold edits that
            // are not saved yet.
            const std::u16string text = offen ? offen->Stand()->Text : Analysator::LiesDatei(fund->Datei);
            if (auto ort = SchluesselIn(fund->Datei, text, fund->Text))
                orte.push_back(std::move(*ort));
            break;
        }
        for (const Fund& f : sicht.Funde->Funde())
            if (f.Art == FundArt::Schluessel && f.Text == fund->Text)
                hier(f);
        break;
    default:
        if (fund->Symbol)
            for (const Quellstelle& stelle : Quellsuche::Fuer(fund->Symbol, sicht.Analyse->Projekt.get()))
                orte.push_back({Dateiuri::Von(stelle.Pfad),
                                {{stelle.Zeile, stelle.Spalte}, {stelle.EndZeile, stelle.EndSpalte}}});
    }
    return orte;
}

// Only attributes of the root's direct children are compared, and the first match in document
// order is returned. The value is trimmed before the comparison, so " Akzent " matches Akzent.
std::optional<Lsp::Location> Definition::SchluesselIn(const std::u16string& pfad, const std::u16string& text,
                                                      std::u16string_view schluessel) {
    const Dokument dokument = LarixLeser::Lies(pfad, text);
    if (!dokument.Wurzel)
        return std::nullopt;
    for (const LxKnoten& kind : dokument.Wurzel->Kinder)
        for (const LxAttribut& attribut : kind.Attribute)
            if (attribut.Ns == XNamensraum && attribut.Name == u"Key" && Trimme(attribut.Wert) == schluessel)
                return Lsp::Location{
                    Dateiuri::Von(pfad),
                    Schnappschuss(text, 0, 0)
                        .Bereich(attribut.WertOrt, static_cast<int32_t>(attribut.Wert.size()))};
    return std::nullopt;
}

} // namespace Tervan::UI::Larix::Sprachserver
