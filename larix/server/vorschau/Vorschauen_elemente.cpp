/*
 * Answers what the editor asks about elements in a preview picture and turns its wishes into text
 * edits, which go back to the editor instead of being applied here. Requests that start from a
 * point in the picture go through HoleKette, which asks the host and ties its answer to offsets in
 * the text. Requests that start from a text position work on the markup alone, except
 * Eigenschaften, which asks the host about that position. Whoever uses the host first makes sure
 * that it still shows the current text, because its lines and columns would otherwise point to
 * other tags. What can't be done leaves as a JsonRpcFehler.
 */
#include "basis/dateien/Dateiuri.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/lsp/LspServer.h"
#include "larix/server/Verbindung.h"
#include "larix/server/vorschau/Ablage.h"
#include "larix/server/vorschau/Doppelklick.h"
#include "larix/server/vorschau/Vorschauen.h"
#include "larix/uebersetzer/Typkunde.h"
#include "plattform/csharp/Syntaxregeln.h"

#include <cmath>

// What the editor asks about the elements in a picture, and does to them in the markup.
namespace Tervan::UI::Larix::Sprachserver {

using Designer::Protokoll::Glied;

namespace {

// Bounds for what is taken over from outside: elements of one chain that the host sends, and
// characters that count as one tag name.
constexpr size_t MaxKette = 64, MaxNamenslaenge = 256;

// This one is for requests that are well formed but don't fit the present state; FalscheAngabe is
// for parameters that are wrong in themselves. Neither returns, so callers may dereference right
// after the check.
[[noreturn]] void LehneAb(std::u16string grund) { throw JsonRpcFehler(Abgelehnt, std::move(grund)); }
[[noreturn]] void FalscheAngabe(std::u16string grund) {
    throw JsonRpcFehler(JsonRpcFehler::FalscheParameter, std::move(grund));
}

// Counts the name's characters from the offset up to the first other character, the end of the
// text or MaxNamenslaenge. At the B of "<Button />" that gives 6; an offset at or behind the end
// gives 0.
size_t NamensLaenge(std::u16string_view text, size_t offset) {
    size_t ende = offset;
    while (ende < std::min(text.size(), offset + MaxNamenslaenge) &&
           (IstBuchstabe(text[ende]) || IstZiffer(text[ende]) ||
            std::u16string_view(u"-.:_").find(text[ende]) != std::u16string_view::npos))
        ende++;
    return ende - offset;
}

Json Edit(const DokumentAnalyse& analyse, const std::vector<Aenderung>& aenderungen) {
    Lsp::WorkspaceEdit edit;
    // The document's entry is made first, so the edit names the document even if every change
    // turns out to be empty.
    edit.Changes.push_back({analyse.Uri, {}});
    for (const Aenderung& a : aenderungen)
        if (!a.IstLeer())
            edit.Neu(analyse.Uri, {analyse.Stand->Bereich(a.Von, a.Bis), a.Neu});
    return edit.AlsJson();
}

// Takes the result by value because the edits are moved out of it; the selection is a separate
// member and still valid afterwards.
VorschauAblage Neues(const DokumentAnalyse& analyse, Ablage::Ergebnis neu) {
    Lsp::WorkspaceEdit edit;
    for (Lsp::TextEdit& e : neu.Edits)
        edit.Neu(analyse.Uri, std::move(e));
    return {edit.AlsJson(), neu.Auswahl};
}

} // namespace

// The place has to be exactly the one noted for the element; a place inside its name finds
// nothing. The null type means that the analysis has no typed element there, and callers have to
// test for it.
CSharp::ITypeSymbol Vorschauen::ElementTyp(const DokumentAnalyse& analyse, Ort ort) {
    for (const ElementKontext& element : analyse.Funde->Elemente())
        if (element.Ort == ort)
            return element.Typ;
    return {};
}

// The view points into the analysis, which has to outlive it. A page without a class gives an
// empty view.
std::u16string_view Vorschauen::Klasse(const DokumentAnalyse& analyse) {
    for (const Fund& fund : analyse.Funde->Funde())
        if (fund.Art == FundArt::Klasse)
            return fund.Text;
    return {};
}

// For requests that need the text but not the picture: the result is never null, and it may be
// newer than what the host shows.
Analysator::Ergebnis Vorschauen::Geoeffnet(const Fenster& fenster, Abbruch abbruch) {
    auto analyse = analysator_.Analyse(fenster.Uri, abbruch);
    if (!analyse)
        LehneAb(u"Das Dokument ist nicht geöffnet.");
    return analyse;
}

/// The elements under a point, from the inside out.
Vorschauen::Kette Vorschauen::HoleKette(Fenster& fenster, double x, double y, Abbruch abbruch) {
    // Comes first because it also guarantees a living channel, which is used below without another
    // check.
    if (!fenster.Zeigt())
        LehneAb(u"Die Vorschau zeigt gerade nichts.");
    if (!std::isfinite(x) || !std::isfinite(y))
        FalscheAngabe(u"Die Stelle ist keine endliche Zahl.");
    Kette kette{analysator_.Analyse(fenster.Uri, abbruch), {}};
    // The host answers with lines and columns of the text that it has loaded. Only if building the
    // current text yields that very result do they fit this analysis; after any change that
    // matters, the request is refused rather than answered with a wrong tag.
    if (!kette.Analyse || fenster.Bau.Baue(*kette.Analyse, analysator_, abbruch) != fenster.Geladen)
        LehneAb(
            u"Die Vorschau zeigt eine ältere Fassung des Textes; der Klick lässt sich keinem Tag zuordnen.");
    const Inhalt antwort = fenster.Kanal->Frage({.Art = u"treffer", .X = x, .Y = y});
    // A host that died over the question leaves its reason in the channel; the general sentence is
    // for one that is silent without a reason.
    if (!antwort)
        LehneAb(fenster.Kanal->TotGrund().value_or(u"Die Vorschau antwortet nicht."));
    if (!antwort->Kopf.Ok)
        LehneAb(antwort->Kopf.Fehler.empty() ? u"Die Vorschau kennt die Stelle nicht."
                                             : antwort->Kopf.Fehler);
    // The chain runs from the inside out, so a chain that is too long loses its outermost
    // elements.
    if (antwort->Kopf.Kette)
        for (const std::optional<Glied>& glied : *antwort->Kopf.Kette)
            if (kette.Glieder.size() < MaxKette)
                kette.Glieder.push_back(
                    {*glied, kette.Analyse->Stand->Offset(Ort{glied->Zeile, glied->Spalte})});
    return kette;
}

VorschauTreffer Vorschauen::Treffer(const VorschauTrefferParams& p, Abbruch abbruch) {
    Fenster& fenster = Offen(p.TextDocument);
    const Kette kette = HoleKette(fenster, p.X, p.Y, abbruch);
    const Schnappschuss& stand = *kette.Analyse->Stand;
    VorschauTreffer treffer{fenster.Uri, {}};
    // The range covers the tag's name alone, not the whole element; position and size are passed
    // on as the host gave them.
    for (const auto& [glied, offset] : kette.Glieder)
        treffer.Kette.push_back({stand.Bereich(offset, offset + NamensLaenge(stand.Text, offset)), glied.Typ,
                                 glied.X, glied.Y, glied.B, glied.H});
    return treffer;
}

// Properties --------------------------------------------------------------------------------

VorschauEigenschaften Vorschauen::Eigenschaften(const VorschauEigenschaftenParams& p, Abbruch abbruch) {
    Fenster& fenster = Offen(p.TextDocument);
    if (!p.Position)
        FalscheAngabe(u"Es fehlt die Stelle.");
    if (!fenster.Zeigt())
        LehneAb(u"Die Vorschau zeigt gerade nichts.");
    // The same condition as in HoleKette: the position comes from the current text, and the host
    // can only look it up if it has loaded that text.
    const auto analyse = analysator_.Analyse(fenster.Uri, abbruch);
    if (!analyse || fenster.Bau.Baue(*analyse, analysator_, abbruch) != fenster.Geladen)
        LehneAb(u"Die Vorschau zeigt eine ältere Fassung des Textes.");
    const Ort ort = analyse->Stand->Ort(analyse->Stand->Offset(*p.Position));
    const Inhalt antwort =
        fenster.Kanal->Frage({.Art = u"eigenschaften", .Zeile = ort.Zeile, .Spalte = ort.Spalte});
    if (!antwort)
        LehneAb(fenster.Kanal->TotGrund().value_or(u"Die Vorschau antwortet nicht."));
    const Designer::VorschauKopf& kopf = antwort->Kopf;
    // An answer that is good but names no element counts as a refusal too, since the first of the
    // chain is read below.
    if (!kopf.Ok || !kopf.Kette || kopf.Kette->empty())
        LehneAb(kopf.Fehler.empty() ? u"Die Vorschau kennt das Element nicht." : kopf.Fehler);
    const Glied& element = **kopf.Kette->begin();
    VorschauEigenschaften ergebnis{element.Typ, element.X, element.Y, element.B, element.H, {}};
    for (const auto& e : kopf.Eigenschaften)
        ergebnis.Eigenschaften.push_back({e.Name, e.Typ, e.Wert, e.Kategorie, e.NurLesbar});
    return ergebnis;
}

// Works on the text without asking the host, so a property can be set while the picture is still
// out of date. A missing value removes the attribute.
VorschauSetzen Vorschauen::Setze(const VorschauSetzenParams& p, Abbruch abbruch) {
    const Fenster& fenster = Offen(p.TextDocument);
    if (!p.Position || p.Name.empty())
        FalscheAngabe(u"Es fehlen Stelle und Name.");
    const auto analyse = Geoeffnet(fenster, abbruch);
    const auto stuecke = XmlZerleger::Zerlege(analyse->Stand->Text);
    const Markuptext markup{analyse->Stand->Text, stuecke};
    const size_t offset = analyse->Stand->Offset(*p.Position);
    // Fields of the code-behind and bindings know elements by their x:Name.
    const bool benennt = p.Name == u"Name" && !Attributsetzer::Lies(markup, offset, u"Name");
    // The type tells which property the text between the tags belongs to. For an unknown type that
    // name stays empty, so no property is taken for the content.
    const auto typ = ElementTyp(*analyse, analyse->Stand->Ort(offset));
    std::u16string inhalt = typ ? Typkunde::Inhaltseigenschaft(typ) : std::u16string();
    if (inhalt == u"Inlines") // which say the same
        inhalt = u"Text";
    // A value made of elements can't be replaced by a string without losing them. With
    // "<Button><Border /></Button>", Content is refused while Width can still be set.
    if (const auto kind = Ablage::Kindwert(markup, offset, p.Name, inhalt); kind && kind->HatElemente)
        LehneAb(Verbinde(u"„", p.Name, u"“ steht als Kindelement im Text und lässt sich nur dort ändern."));
    // A new name is written as x:Name, but a Name attribute that is already there keeps being
    // used. Clearing the name removes x:Name instead of leaving it empty.
    const auto aenderungen =
        Attributsetzer::SetzeWert(markup, offset, benennt ? u"x:Name" : p.Name,
                                  benennt && p.Wert == u"" ? std::nullopt : p.Wert, inhalt);
    if (!aenderungen)
        FalscheAngabe(u"Dort steht kein vollständiges Tag, oder Name oder Wert sind ungültig.");
    return {Edit(*analyse, *aenderungen)};
}

VorschauSetzen Vorschauen::Ziehe(const VorschauZiehenParams& p, Abbruch abbruch) {
    const Fenster& fenster = Offen(p.TextDocument);
    const bool lage = p.Modus == u"lage";
    // Two modes share one request: "lage" uses Dx and Dy, "groesse" uses Breite and Hoehe. Any
    // other mode is refused before the text is looked at.
    if (!p.Position || (!lage && p.Modus != u"groesse"))
        FalscheAngabe(u"Es fehlen Stelle und Modus (lage oder groesse).");
    const auto analyse = Geoeffnet(fenster, abbruch);
    const auto stuecke = XmlZerleger::Zerlege(analyse->Stand->Text);
    const Markuptext markup{analyse->Stand->Text, stuecke};
    const size_t offset = analyse->Stand->Offset(*p.Position);
    // A shift is added to the numbers in the markup: Canvas.Left="10" moved by 5.5 becomes 16, and
    // a missing Canvas.Top starts at 0.
    const auto aenderungen = lage ? Verschieber::Verschiebe(markup, offset, p.Dx, p.Dy)
                                  : Verschieber::Groesse(markup, offset, p.Breite, p.Hoehe);
    if (!aenderungen)
        FalscheAngabe(lage ? u"Verschieben geht nur in einem Canvas oder AnchorPanel."
                           : u"Die Grösse lässt sich hier nicht setzen.");
    return {Edit(*analyse, *aenderungen)};
}

// The toolbox -------------------------------------------------------------------------------

VorschauWerkzeugkiste Vorschauen::Werkzeugkiste(const VorschauWerkzeugkisteParams& p, Abbruch abbruch) {
    if (!p.TextDocument)
        FalscheAngabe(u"larix/vorschau/werkzeugkiste: textDocument fehlt.");
    const auto analyse = analysator_.Analyse(p.TextDocument->Uri, abbruch);
    // No preview has to be open for this. A document without analysis or compilation gets an empty
    // toolbox, not an error.
    if (!analyse || !analyse->Kompilation())
        return {};
    return {Ablage::Werkzeuge(*analyse->Kompilation(), Klasse(*analyse))};
}

// The caller has to make sure that Markup is there, as Ablegen does. The place is found from the
// position in the text, so neither the host nor a current picture is needed.
VorschauAblage Vorschauen::FuegeEin(const VorschauAblegenParams& p, Abbruch abbruch) {
    const auto analyse = Geoeffnet(Offen(p.TextDocument), abbruch);
    const std::u16string kopie(Trimme(*p.Markup));
    const auto name = Ablage::Elementname(kopie);
    // A missing position and a missing compilation are refused here as well, since both are
    // dereferenced in the next step.
    if (!p.Position || !name || !analyse->Kompilation())
        FalscheAngabe(u"In der Zwischenablage steht kein Element.");
    auto neu = Ablage::FuegeEin(*analyse->Kompilation(), *analyse->Stand, analyse->Stand->Offset(*p.Position),
                                kopie, Ablage::Einheit(p.TabSize, p.InsertSpaces));
    if (!neu)
        FalscheAngabe(Verbinde(u"Hier nimmt kein Element ein ", *name, u" auf."));
    return Neues(*analyse, *std::move(neu));
}

VorschauAblage Vorschauen::Ablegen(const VorschauAblegenParams& p, Abbruch abbruch) {
    // Copied markup goes its own way, by text position. Everything below is for a type from the
    // toolbox that is dropped at a point of the picture.
    if (p.Markup)
        return FuegeEin(p, abbruch);
    Fenster& fenster = Offen(p.TextDocument);
    const Kette kette = HoleKette(fenster, p.X, p.Y, abbruch);
    const DokumentAnalyse& analyse = *kette.Analyse;
    const CSharp::Compilation& kompilation = *analyse.Kompilation();
    const auto typ = Ablage::InWerkzeugkiste(kompilation, p.Typ, Klasse(analyse));
    if (!typ)
        FalscheAngabe(u"Diesen Typ gibt es in der Werkzeugkiste nicht.");
    const auto stuecke = XmlZerleger::Zerlege(analyse.Stand->Text);
    auto glieder = kette.Glieder;
    // Without a selection the target is 0, which matches no element, because a tag's name has at
    // least its bracket before it. The chain then stays in its order from the inside out.
    const size_t ziel = p.Position ? analyse.Stand->Offset(*p.Position) : 0;
    // Puts the selection first, then what is around it, then what is in it from the outside in.
    // With the chain a, b, c, d and c selected, reversing gives b, a, c, d and rotating gives c,
    // d, b, a.
    if (const auto erstes = std::ranges::find(glieder, ziel, &Getroffen::Offset); erstes != glieder.end()) {
        std::reverse(glieder.begin(), erstes); // what is in there comes last
        std::rotate(glieder.begin(), erstes, glieder.end());
    }
    for (const auto& [glied, offset] : glieder) {
        abbruch.Pruefe();
        const CSharp::ITypeSymbol elementtyp = ElementTyp(analyse, {glied.Zeile, glied.Spalte});
        // An element that the analysis can't name has no type to decide what it takes, so the next
        // one gets its chance.
        if (!elementtyp)
            continue;
        // The point is made relative to the element's own corner before it is handed on. The first
        // element that accepts the new one wins.
        auto neu =
            Ablage::Lege(kompilation, *analyse.Stand, stuecke,
                         {offset, elementtyp, p.X - glied.X, p.Y - glied.Y}, typ, p.TabSize, p.InsertSpaces);
        if (neu)
            return Neues(analyse, *std::move(neu));
    }
    LehneAb(Verbinde(u"Hier nimmt kein Element ein ", typ.Name(), u" auf."));
}

// Handlers ----------------------------------------------------------------------------------

VorschauEreignis Vorschauen::Ereignis(const VorschauEreignisParams& p, Abbruch abbruch) {
    // Only the innermost element counts. The result is either a jump to a handler that exists or
    // an edit of both markup and code-behind.
    const Kette kette = HoleKette(Offen(p.TextDocument), p.X, p.Y, abbruch);
    const DokumentAnalyse& analyse = *kette.Analyse;
    const auto typ = kette.Glieder.empty() ? CSharp::ITypeSymbol()
                                           : ElementTyp(analyse, analyse.Stand->Ort(kette.Glieder[0].Offset));
    if (!typ)
        LehneAb(u"Hier ist kein Element.");
    // The sources may have been saved a moment ago.
    Projektstand& stand = *analyse.Projekt;
    // Has to come before the lookups below: they take the compilation from this state, and places
    // in the code-behind must fit the files as they are now.
    Projektbau::LiesNach(stand);
    const auto ereignis = Doppelklick::Ereignis(*stand.Kompilation, typ);
    if (!ereignis)
        LehneAb(Verbinde(typ.Name(), u" hat kein primäres Ereignis ([DefaultEvent])."));
    const auto klasse = stand.Kompilation->GetTypeByMetadataName(Klasse(analyse));
    const auto erklaerung =
        klasse ? Doppelklick::Erklaerung(klasse, stand, analyse.GeneratorPfad) : std::nullopt;
    if (!erklaerung)
        LehneAb(u"Zur x:Class gibt es kein Code-Behind im Projekt.");

    const auto stuecke = XmlZerleger::Zerlege(analyse.Stand->Text);
    const Markuptext markup{analyse.Stand->Text, stuecke};
    const size_t offset = kette.Glieder[0].Offset;
    // Lies gives the value with its quotes, which are cut off here. The default of two quotes
    // makes a missing attribute an empty string and keeps the length from going below zero.
    const auto attribut = [&](std::u16string_view name) {
        const std::u16string_view wert = Attributsetzer::Lies(markup, offset, name).value_or(u"\"\"");
        return std::u16string(Trimme(wert.substr(1, wert.size() - 2)));
    };
    // The event is already wired, so nothing is edited. If the named method is missing, the
    // request fails instead of writing a second handler.
    if (Attributsetzer::Lies(markup, offset, ereignis->Name)) {
        const std::u16string handler = attribut(ereignis->Name);
        const auto ziel = Doppelklick::Vorhanden(klasse, handler, stand);
        if (!ziel)
            LehneAb(Verbinde(ereignis->Name, u"=\"", handler,
                             u"\" ist verdrahtet, aber die Methode fehlt im Code-Behind."));
        return {{}, *ziel, ereignis->Name, handler};
    }
    std::u16string basis = attribut(u"x:Name");
    // A missing x:Name arrives as an empty string and also fails this test, so the type's name
    // steps in.
    if (!CSharp::SyntaxFacts::IsValidIdentifier(basis))
        basis = typ.Name();
    std::vector<std::u16string> vergeben;
    // Names of elements become members of the same class, so the handler must not take one of
    // them.
    for (const Fund& fund : analyse.Funde->Funde())
        if (fund.Art == FundArt::Name)
            vergeben.push_back(fund.Text);
    const std::u16string name = Doppelklick::HandlerName(basis, ereignis->Name, klasse, vergeben);
    const auto aenderung = Attributsetzer::Setze(markup, offset, ereignis->Name, name);
    if (!aenderung)
        LehneAb(u"Das Tag ist nicht vollständig.");

    const auto methode =
        Doppelklick::Methode(*stand.Kompilation, *erklaerung, name, *ereignis, p.TabSize, p.InsertSpaces);
    const std::u16string code = Dateiuri::Von(erklaerung->Tree->FilePath());
    Lsp::WorkspaceEdit edit;
    // Both edits travel in one answer, so the attribute and its method arrive together. The cursor
    // is an empty range and counts in the code-behind as it stands after the edit.
    edit.Neu(analyse.Uri, {analyse.Stand->Bereich(aenderung->Von, aenderung->Bis), aenderung->Neu});
    edit.Neu(code, methode.Edit);
    return {edit.AlsJson(), {code, {methode.Cursor, methode.Cursor}}, ereignis->Name, name};
}

} // namespace Tervan::UI::Larix::Sprachserver
