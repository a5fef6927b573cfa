/*
 * Renames an x:Name or a resource key in markup and in the project's C# sources, as one edit for
 * the workspace. Ausfuehren checks the cursor and the new name, then Name or Schluessel walks the
 * findings of the analysis; Neu adds places in markup to edit_, and NeuInCSharp those in C#.
 * Obstacles go to LehneAb, which throws, so a half-collected edit is dropped and the caller gets
 * the reason instead.
 */
#include "larix/server/Umbenennen.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/projekt/CsVerweise.h"
#include "larix/server/Fundstellen.h"
#include "larix/server/Verbindung.h"
#include "larix/uebersetzer/Codeklasse.h"
#include "plattform/csharp/Syntaxregeln.h"

#include <unordered_set>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

[[noreturn]] void LehneAb(std::u16string grund) { throw JsonRpcFehler(Abgelehnt, std::move(grund)); }

bool IstName(const Fund& fund) { return fund.Art == FundArt::Name || fund.Art == FundArt::NameVerweis; }
bool IstSchluessel(const Fund& fund) {
    return fund.Art == FundArt::Schluessel || fund.Art == FundArt::SchluesselVerweis;
}

/// The name or key under the cursor, or null.
const Fund* Umbenennbares(const Sicht& sicht) {
    const Fund* fund = Fundstellen::An(*sicht.Analyse->Stand, *sicht.Funde, sicht.Offset);
    return fund && (IstName(*fund) || IstSchluessel(*fund)) ? fund : nullptr;
}

std::u16string_view Klasse(const DokumentAnalyse& analyse) {
    for (const Fund& fund : analyse.Funde->Funde())
        if (fund.Art == FundArt::Klasse)
            return fund.Text;
    return {};
}

// Whether `wort` stands alone in the text: "Farbe" is found in "{Farbe}" but not in "Farbe2". At i
// = 0, i - 1 wraps to the largest size_t and fails the test against the length, so the start of
// the text counts as a boundary.
bool EnthaeltWort(std::u16string_view text, std::u16string_view wort) {
    const auto gehoertDazu = [&](size_t i) {
        return i < text.size() && (IstBuchstabe(text[i]) || IstZiffer(text[i]) || text[i] == u'_');
    };
    for (size_t i = 0; (i = text.find(wort, i)) != text.npos; i++)
        if (!gehoertDazu(i - 1) && !gehoertDazu(i + wort.size()))
            return true;
    return false;
}

void PruefeFunde(const DokumentAnalyse& analyse) {
    if (analyse.Funde->Abgeschnitten())
        LehneAb(Verbinde(Pfad::Name(analyse.GeneratorPfad),
                         u" ist so gross, dass nicht alle Verweise gefunden werden."));
}

} // namespace

std::optional<Lsp::PrepareRenameResult> Umbenennen::Vorbereiten(const Sicht& sicht) {
    const Fund* fund = sicht.Analyse->Ausgabe ? Umbenennbares(sicht) : nullptr;
    if (!fund)
        return std::nullopt;
    const Spanne spanne = Fundstellen::Spanne(*sicht.Analyse->Stand, *fund);
    return Lsp::PrepareRenameResult{sicht.Analyse->Stand->Bereich(spanne.Von, spanne.Bis), fund->Text};
}

Lsp::WorkspaceEdit Umbenennen::Ausfuehren(const Sicht& sicht, std::u16string_view neuerName,
                                          Analysator& analysator, const Dokumentablage& quellen,
                                          const CancellationToken& abbruch) {
    if (!sicht.Analyse->Ausgabe || !sicht.Analyse->Projekt)
        LehneAb(u"Umbenennen geht nur in einem wohlgeformten Dokument mit Projekt.");
    const Fund* fund = Umbenennbares(sicht);
    if (!fund)
        LehneAb(u"Umbenennen lässt sich nur ein x:Name oder ein Ressourcenschlüssel.");
    std::u16string neu(Trimme(neuerName));
    // The name can become a C# member, so a keyword like "class" is refused too, even where only
    // markup uses the name.
    if (!CSharp::SyntaxFacts::IsValidIdentifier(neu) ||
        CSharp::SyntaxFacts::GetKeywordKind(neu) != CSharp::Schluesselwort::None)
        LehneAb(u"„" + neu + u"“ ist kein gültiger C#-Bezeichner.");
    // Without this, Name and Schluessel would meet the old declaration under the new name and
    // refuse it as taken.
    if (neu == fund->Text)
        return {};
    Umbenennen lauf(sicht, *fund, std::move(neu), analysator, quellen, abbruch);
    IstName(*fund) ? lauf.Name() : lauf.Schluessel();
    return std::move(lauf.edit_);
}

void Umbenennen::Neu(const DokumentAnalyse& analyse, const Fund& fund) {
    const Spanne spanne = Fundstellen::Spanne(*analyse.Stand, fund);
    if (!Fundstellen::Stimmt(*analyse.Stand, fund, spanne))
        LehneAb(Verbinde(u"In ", Pfad::Name(analyse.GeneratorPfad), u", Zeile ", fund.Ort.Zeile, u", ist „",
                         fund.Text, u"“ mit Entitäten oder „\\“ geschrieben."));
    edit_.Neu(analyse.Uri, {analyse.Stand->Bereich(spanne.Von, spanne.Bis), neu_});
}

/// Where the project's own sources use the field that was made of the name.
void Umbenennen::NeuInCSharp(const DokumentAnalyse& analyse, std::u16string_view verschachtelt) {
    const std::u16string_view klasse = Klasse(analyse);
    // Without a class or generated source there is no field for C# code to use, so only markup
    // changes.
    if (klasse.empty() || !analyse.Ausgabe || analyse.Ausgabe->Quelltext.empty())
        return;
    std::map<std::u16string, std::u16string> offene;
    // The search gets the texts held by quellen_, keyed by path. An unusable one stops the
    // renaming, since uses in it would go unseen.
    for (const auto& quelle : quellen_.Alle()) {
        if (!quelle->Unbrauchbar.empty())
            LehneAb(Verbinde(Pfad::Name(quelle->Pfad), u": ", quelle->Unbrauchbar));
        offene[quelle->Pfad] = quelle->Stand()->Text;
    }
    const auto verweise = CsVerweise::Felder(*analyse_.Projekt, analyse.Ausgabe->Quelltext, klasse,
                                             verschachtelt, fund_.Text, neu_, offene, abbruch_);
    // Only needed when C# changes; a renaming that stays in markup works with a shared class too.
    if (!verweise.empty())
        PruefeKlasse(analyse, klasse);
    for (const auto& [stelle, verdeckt] : verweise) {
        // At such a place the new name would mean the parameter or local variable instead of the
        // field.
        if (verdeckt)
            LehneAb(Verbinde(u"In ", Pfad::Name(stelle.Pfad), u", Zeile ", stelle.Zeile + 1, u", ist „", neu_,
                             u"“ schon ein Parameter oder eine lokale Variable."));
        edit_.Neu(Dateiuri::Von(stelle.Pfad),
                  {{{stelle.Zeile, stelle.Spalte}, {stelle.EndZeile, stelle.EndSpalte}}, neu_});
    }
}

/// A page often begins as a copy of another one, which would keep the old name while its code has the new
/// one.
void Umbenennen::PruefeKlasse(const DokumentAnalyse& analyse, std::u16string_view klasse) const {
    for (const std::u16string& datei : analyse_.Projekt->Info.LarixDateien) {
        if (datei == analyse.GeneratorPfad)
            continue;
        const auto eingabe = analysator_.EingabeDatei(datei, analyse_.Projekt, abbruch_);
        const auto andere = eingabe ? Uebersetzer::LiesKlasse(eingabe->Dokument) : std::nullopt;
        if (andere && andere->Klasse == klasse)
            LehneAb(Verbinde(u"Auch ", Pfad::Name(datei), u" hat die x:Class „", klasse,
                             u"“. Erst braucht eine der beiden Seiten eine eigene, denn der C#-Code gehört "
                             u"zu beiden."));
    }
}

/// Whether the page's class can't have a field with the new name.
bool Umbenennen::Kollidiert(std::u16string_view klasse) const {
    const CSharp::Compilation& kompilation = *analyse_.Kompilation();
    Codeklasse code(kompilation);
    code.Nenne(klasse);
    // The first element is the root, whose type is the base of the class. Name calls this only
    // when there is one; otherwise [0] would read past the end.
    code.SetzeBasis(&Typkunde::Zu(kompilation).Von(analyse_.Funde->Elemente()[0].Typ));
    // Schluessel is tested by itself, as it is the nested class in which NeuInCSharp looks for
    // keys.
    return neu_ == u"Schluessel" || code.HatMitglied(neu_);
}

void Umbenennen::Name() {
    PruefeFunde(analyse_);
    // Only names outside of templates become fields.
    const auto& elemente = analyse_.Funde->Elemente();
    const bool inWurzel = fund_.Bereich != 0 && !elemente.empty() && elemente[0].Bereich == fund_.Bereich;
    const std::u16string_view klasse = Klasse(analyse_);
    if (inWurzel && !klasse.empty() && Kollidiert(klasse))
        LehneAb(Verbinde(u"„", neu_, u"“ kollidiert mit einem Mitglied der Klasse ", klasse, u"."));
    bool feld = false;
    for (const Fund& fund : analyse_.Funde->Funde()) {
        if (!IstName(fund) || fund.Bereich != fund_.Bereich)
            continue;
        // Only a declaration takes the name; a mere reference to it doesn't stand in the way.
        if (fund.Art == FundArt::Name && fund.Text == neu_)
            LehneAb(u"„" + neu_ + u"“ ist in diesem Namensbereich schon vergeben.");
        if (fund.Text != fund_.Text)
            continue;
        Neu(analyse_, fund);
        // C# is searched only if the root's area declares the name, since a reference alone makes
        // no field.
        feld |= inWurzel && fund.Art == FundArt::Name;
    }
    if (feld)
        NeuInCSharp(analyse_, {});
}

/// Where both names can be meant, references would find another resource than before.
void Umbenennen::PruefeVerdeckung(const DokumentAnalyse& analyse) const {
    // The new name counts as well: what refers to it now could end up at the renamed key.
    const auto betroffen = [&](const Fund& fund) { // a resource of the page itself stays the nearest
        return fund.Art == FundArt::SchluesselVerweis && !fund.Datei.empty() &&
               (fund.Text == fund_.Text || fund.Text == neu_);
    };
    if (std::ranges::none_of(analyse.Funde->Funde(), betroffen))
        return;
    const Schluesselsicht* letzte = nullptr; // most elements see the same as the one before
    for (const ElementKontext& element : analyse.Funde->Elemente()) {
        if (letzte && *letzte == element.Schluessel)
            continue;
        letzte = &element.Schluessel;
        const auto sichtbare = letzte->Alle();
        const auto hat = [&](std::u16string_view name) {
            return std::ranges::find(sichtbare, name, &SchluesselInfo::Name) != sichtbare.end();
        };
        // If an element sees both Akzent and Akzent2, renaming the first to the second would leave
        // two resources of one name in its sight.
        if (hat(fund_.Text) && hat(neu_))
            LehneAb(Verbinde(u"In ", Pfad::Name(analyse.GeneratorPfad),
                             u" gilt schon ein anderer Schlüssel „", neu_, u"“."));
    }
}

void Umbenennen::Schluessel() {
    // Owns the analysis that `erklaerende` may point to, so it has to live to the end of the
    // method.
    Analysator::Ergebnis andere;
    if (!fund_.Datei.empty())
        andere = analysator_.AnalyseDatei(fund_.Datei, analyse_.Projekt, abbruch_);
    // An empty Datei is taken to mean the page itself. Otherwise everything below works on the
    // declaring file, not on the one under the cursor.
    const DokumentAnalyse* erklaerende = fund_.Datei.empty() ? &analyse_ : andere.get();
    if (!erklaerende || !erklaerende->Ausgabe)
        LehneAb(u"Die Datei, die den Schlüssel erklärt, lässt sich nicht übersetzen.");
    PruefeFunde(*erklaerende);
    if (Codeklasse(*erklaerende->Kompilation()).HatSchluesselmitglied(neu_))
        LehneAb(Verbinde(u"„", neu_, u"“ kollidiert mit einem Mitglied der Klasse Schluessel."));
    for (const Fund& fund : erklaerende->Funde->Funde())
        if (fund.Art == FundArt::Schluessel && fund.Text == neu_)
            LehneAb(Verbinde(u"Der Schlüssel „", neu_, u"“ steht schon in ",
                             Pfad::Name(erklaerende->GeneratorPfad), u"."));
    PruefeVerdeckung(*erklaerende);
    // A reference that carries a file means a key of the same name from elsewhere and stays as it
    // is.
    for (const Fund& fund : erklaerende->Funde->Funde())
        if (IstSchluessel(fund) && fund.Text == fund_.Text && fund.Datei.empty())
            Neu(*erklaerende, fund);
    const LxKnoten& wurzel = *erklaerende->Dokument.Wurzel;
    // Keys under any other root are treated as local to their file, so the other files aren't
    // analysed for them.
    if (wurzel.Name == u"ResourceDictionary" && wurzel.Ns == MarkupNamensraum)
        VerweiseAnderer(*erklaerende);
    NeuInCSharp(*erklaerende, u"Schluessel");
}

/// Other files can use the keys of a dictionary.
void Umbenennen::VerweiseAnderer(const DokumentAnalyse& erklaerende) {
    const std::u16string ziel = Abhaengigkeiten::Normalisiere(erklaerende.GeneratorPfad);
    for (const std::u16string& datei : Dateien()) {
        if (datei == erklaerende.GeneratorPfad)
            continue;
        const auto analyse = analysator_.AnalyseDatei(datei, analyse_.Projekt, abbruch_);
        if (!analyse)
            continue;
        // Without generated source, references may be missing from the findings. Such a page
        // blocks the renaming only if its text has the key as a whole word: for Akzent, a page
        // with just Akzent2 goes on.
        if ((!analyse->Ausgabe || analyse->Ausgabe->Quelltext.empty()) &&
            EnthaeltWort(analyse->Stand->Text, fund_.Text))
            LehneAb(Verbinde(Pfad::Name(datei), u" enthält „", fund_.Text,
                             u"“, lässt sich aber nicht übersetzen; erst muss diese Seite fertig sein."));
        PruefeFunde(*analyse);
        PruefeVerdeckung(*analyse);
        // The name alone isn't enough, as two dictionaries can have the same key; the file
        // decides. Paths are normalised on both sides, so different spellings of one path still
        // match.
        for (const Fund& fund : analyse->Funde->Funde())
            if (fund.Art == FundArt::SchluesselVerweis && fund.Text == fund_.Text && !fund.Datei.empty() &&
                Abhaengigkeiten::Normalisiere(fund.Datei) == ziel)
                Neu(*analyse, fund);
    }
}

std::vector<std::u16string> Umbenennen::Dateien() const {
    std::vector<std::u16string> dateien;
    // The views point into the project's list and into `offene`, not into `dateien`, whose strings
    // move as it grows.
    std::unordered_set<std::u16string_view> gesehen;
    const auto nimm = [&](const std::u16string& datei) {
        if (dateien.size() < MaxDateien && gesehen.insert(datei).second)
            dateien.push_back(datei);
    };
    const std::vector<std::u16string> offene = analysator_.OffeneDateien();
    // The project's files come first and so have precedence for the MaxDateien places. Open files
    // follow if they belong to its folder and aren't listed yet.
    for (const std::u16string& datei : analyse_.Projekt->Info.LarixDateien)
        nimm(datei);
    for (const std::u16string& datei : offene)
        if (Arbeitsbereich::GehoertDazu(analyse_.Projekt->Info.Ordner(), datei))
            nimm(datei);
    return dateien;
}

} // namespace Tervan::UI::Larix::Sprachserver
