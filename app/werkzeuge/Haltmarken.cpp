/*
 * Connects each editor that opens with the debugger: a click in the glyph margin toggles a
 * breakpoint, shifted lines take breakpoints and both places of the program along, and a quick
 * info shows values. Marken builds the markers of one file from the shared breakpoints and the two
 * places, and Aktualisiere hands them to the open editors. A question about the pointer runs from
 * KurzinfoAsync through Ausdruck to WerteAsync. Without a session, a name or a value, it goes to
 * the provider that the editor had before.
 */
#include "app/werkzeuge/Haltmarken.h"

#include "app/fenster/EditorDokument.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Ausdruck.h"
#include "basis/text/Unicode.h"
#include "ui/editor/Zeilenablage.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// Beside the lines ------------------------------------------------------------------------------------

void Haltmarken::Aufbau() { studio_.DokumentGeoeffnet += {this, &Haltmarken::RichteEin}; }

void Haltmarken::RichteEin(EditorDokument& dokument) {
    CodeEditor& editor = dokument.Editor();
    editor.SetShowGlyphMargin(true);
    editor.GlyphMarginClick +=
        [punkte = punkte_, pfad = dokument.Pfad()](int32_t zeile) { punkte->Schalte(pfad, zeile); };
    // Held weakly: the handler does not keep this object alive, and does nothing once it is gone.
    // The breakpoints have a handler of their own, which works without this object.
    editor.LinesShifted += [ich = Schwach<Haltmarken>(this), pfad = dokument.Pfad()](const auto& v) {
        if (const auto marken = ich.Hole())
            marken->Folge(pfad, v);
    };
    // Each editor has its own store of lost breakpoints; the lambda is mutable because the store
    // changes with each shift.
    editor.LinesShifted += [punkte = punkte_, pfad = dokument.Pfad(),
                            fruehere = Zeilenablage<Haltepunkt>()](const CodeZeilenVerschiebung& v) mutable {
        const auto zurueck = fruehere.Hole(v);
        // Neue expects the line numbers from before the shift, so this must run before the loop
        // below moves the breakpoints. A negative result stands for a line without a new place.
        for (Haltepunkt& punkt : punkte->InDatei(pfad))
            if (v.Neue(punkt.Zeile) < 0)
                fruehere.Lege(std::move(punkt), v);
        for (const auto& s : v.Stellen) {
            if (s.Bis > 0)
                punkte->Vertausche(pfad, s.AbZeile, s.Mitte, s.Bis);
            else
                punkte->Verschiebe(pfad, s.AbZeile, s.Delta);
        }
        // Set last: before the loop above, they would be shifted a second time.
        for (const Haltepunkt& punkt : zurueck)
            punkte->Setze(punkt);
    };
    // The provider in use is read before the new one replaces it, so it stays reachable as the
    // fallback.
    editor.SetQuickInfoProvider(Ref<Objekt>(Neu<DebugKurzinfo>(ziel_, editor.QuickInfoProvider())));
    editor.SetLineMarkers(Marken(dokument.Pfad()));
}

/// The program stands at the same statement, wherever that is now.
void Haltmarken::Folge(const std::u16string& pfad, const CodeZeilenVerschiebung& verschiebung) {
    // A place whose line has no new number keeps the old one. If Neue(12) is 14, a program that
    // stands at 12 now stands at 14.
    for (auto* ort : {&ausfuehrung_, &aufrufer_})
        if (*ort && Haltepunkte::GleicherPfad((*ort)->Datei, pfad))
            if (const int32_t zeile = verschiebung.Neue((*ort)->Zeile); zeile >= 0)
                (*ort)->Zeile = zeile;
}

void Haltmarken::Setze(std::optional<Ort> ausfuehrung, std::optional<Ort> aufrufer) {
    ausfuehrung_ = std::move(ausfuehrung);
    aufrufer_ = std::move(aufrufer);
    Aktualisiere();
}

// Editors whose markers come out the same are not touched.
void Haltmarken::Aktualisiere() const {
    for (const auto& dokument : studio_.Editoren())
        if (auto marken = Marken(dokument->Pfad()); marken != dokument->Editor().LineMarkers())
            dokument->Editor().SetLineMarkers(std::move(marken));
}

// The state goes before the kind: an unconfirmed breakpoint with a condition shows as unconfirmed.
// Without a state neither comparison holds, and the breakpoint's own settings decide.
static CodeMarkenArt Art(const Haltepunkt& punkt, std::optional<HaltepunktStand> stand) {
    if (stand == HaltepunktStand::Unbestaetigt)
        return CodeMarkenArt::HaltepunktUnbestaetigt;
    if (stand == HaltepunktStand::Inaktiv)
        return CodeMarkenArt::HaltepunktInaktiv;
    return punkt.Bedingung || punkt.Trefferzahl || punkt.Protokoll ? CodeMarkenArt::HaltepunktBedingt
                                                                   : CodeMarkenArt::Haltepunkt;
}

std::vector<CodeZeilenmarke> Haltmarken::Marken(const std::u16string& pfad) const {
    std::vector<CodeZeilenmarke> marken;
    for (const Haltepunkt& p : punkte_->InDatei(pfad))
        marken.push_back({p.Zeile, Art(p, punkte_->Stand(pfad, p.Zeile)), punkte_->Meldung(pfad, p.Zeile)});
    if (aufrufer_ && Haltepunkte::GleicherPfad(aufrufer_->Datei, pfad))
        marken.push_back({aufrufer_->Zeile, CodeMarkenArt::Aufrufer});
    if (ausfuehrung_ && Haltepunkte::GleicherPfad(ausfuehrung_->Datei, pfad))
        marken.push_back({ausfuehrung_->Zeile, CodeMarkenArt::Ausfuehrung});
    return marken;
}

// Under the pointer -------------------------------------------------------------------------------------

static bool IstTeil(char16_t c) { return IstBuchstabe(c) || IstZiffer(c) || c == u'$' || c == u'_'; }

/// Names, one in another. Behind a call or a calculation there is none: to look at it would run it, and the
/// last name alone may be that of something else.
static const Ausdruck& Namenspfad() {
    // Built at the first call and then shared. The lookbehind forbids a start within a name or
    // behind a dot, so "f().b" and "a[i+1].b" match nothing, while "a[i].b" matches whole. The $
    // ties the match to the end of the text that Ausdruck cuts off.
    static const Ausdruck pfad =
        *Ausdruck::Baue(uR"((?<![\p{L}\p{Nd}_$.]|->|::))"
                        uR"((?:[\p{L}_$][\p{L}\p{Nd}_$]*(?:\[-?[\p{L}\p{Nd}_$]+\])*(?:\.|->|::))*)"
                        uR"([\p{L}_$][\p{L}\p{Nd}_$]*$)",
                        {});
    return pfad;
}

std::u16string DebugKurzinfo::Ausdruck(const CodeDokument& dokument, int32_t ort) {
    constexpr size_t Hoechstens = 1000;
    const auto stelle = dokument.Position(std::clamp(ort, 0, dokument.Laenge()));
    const std::u16string_view zeile = dokument.Zeile(stelle.Zeile);
    size_t ende = size_t(stelle.Spalte);
    // Goes right to the end of the name; what stands to the left is left to the pattern. In
    // "summe.wert + 1" with column 8, ende stops at 10 and the result is "summe.wert".
    while (ende < zeile.size() && IstTeil(zeile[ende]))
        ende++;
    if (ende == size_t(stelle.Spalte))
        return {};
    // Long lines are searched in their last 1000 characters before ende: from 500 if ende is 1500,
    // from 0 if it is 300.
    const auto pfad = Namenspfad().Finde(zeile.substr(0, ende), ende - std::min(ende, Hoechstens));
    return pfad ? std::u16string(*pfad->Gruppe(0)) : std::u16string();
}

Aufgabe<std::u16string> DebugKurzinfo::KurzinfoAsync(CodeDokument& dokument, int32_t ort,
                                                     CancellationToken abbruch) {
    const Haltmarken::Haltestelle ziel = ziel_();
    const std::u16string ausdruck = ziel.Sitzung ? Ausdruck(dokument, ort) : std::u16string();
    if (ausdruck.empty())
        return FrageBisherige(dokument, ort, std::move(abbruch));
    return WerteAsync(this, ziel, ausdruck, &dokument, ort, std::move(abbruch));
}

// A coroutine that may outlast its caller: its parameters are values and Refs, which keep this
// object and the document alive while the session answers.
Aufgabe<std::u16string> DebugKurzinfo::WerteAsync(Ref<DebugKurzinfo> ich, Haltmarken::Haltestelle ziel,
                                                  std::u16string ausdruck, Ref<CodeDokument> dokument,
                                                  int32_t ort, CancellationToken abbruch) {
    const std::u16string kontext = ziel.Sitzung->Faehigkeiten().Hover ? u"hover" : u"watch";
    const DebugAuswertung antwort =
        co_await ziel.Sitzung->AuswertenAsync(ausdruck, ziel.Rahmen, kontext, abbruch);
    if (!antwort.Wert)
        co_return co_await ich->FrageBisherige(*dokument, ort, abbruch);
    // Gives "a.b = 5  (int)"; a missing type and an empty one both leave out the brackets.
    std::u16string text = Verbinde(ausdruck, u" = ", Trimme(antwort.Wert->Wert));
    if (const std::u16string typ = antwort.Wert->Typ.value_or(u""); !typ.empty())
        text += Verbinde(u"  (", typ, u")");
    co_return text;
}

Aufgabe<std::u16string> DebugKurzinfo::FrageBisherige(CodeDokument& dokument, int32_t ort,
                                                      CancellationToken abbruch) const {
    // The cast gives null both when there was no provider and when it is of another kind; then a
    // finished task with an empty text is the answer.
    if (auto* bisherige = dynamic_cast<ICodeKurzinfo*>(bisherige_.get()))
        return bisherige->KurzinfoAsync(dokument, ort, std::move(abbruch));
    Aufgabenquelle<std::u16string> nichts;
    nichts.Setze(std::u16string());
    return nichts.HoleAufgabe();
}

} // namespace Tervan::Studio::App
