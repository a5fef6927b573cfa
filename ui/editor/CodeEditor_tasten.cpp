/*
 * Takes a key press through a chain of handlers, where the first one to return true uses the key
 * up and BeiTaste stores the result in Handled. Search keys come first, then the popups that help,
 * several carets, column selection, commands, movement and editing. Movement works out a target
 * index and hands it to Waehle, while most text changes go to Bearbeite as lambdas. The second
 * stroke of a chord is dealt with in Vollende. Vertical moves share spalte_, the horizontal
 * position they try to keep.
 */
#include "basis/fehler/Solange.h"
#include "ui/controls/textfelder/Textkuerzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::KeyGesture;
using Eingabe::ModifierKeys;
using Kommentar = CodeBefehle::Kommentar;

namespace {

constexpr auto Keine = ModifierKeys::None, Strg = ModifierKeys::Control, Umschalt = ModifierKeys::Shift,
               Alt = ModifierKeys::Alt;

} // namespace

void CodeEditor::BeiTaste(KeyEventArgs& e) {
    Solange(schreibt_, [&] {
        e.Handled = Suchtaste(e);
        // A key pressed inside a bar stops here, so arrows, Back or Tab stay with the bar's own
        // fields instead of changing the text.
        if (!e.Handled && !leisten_.Enthaelt(e.Source))
            e.Handled = Hilfstaste(e) || mehrere_.Taste(e) || spalten_.Taste(e) || Befehlstaste(e) ||
                        Bewegungstaste(e) || Bearbeitungstaste(e);
    });
}

// Commands --------------------------------------------------------------------------------------

/// These also act from within the bars.
bool CodeEditor::Suchtaste(const KeyEventArgs& e) {
    // Modifiers are compared for equality, so Ctrl+Shift+F isn't taken here and goes on to the
    // later handlers.
    if (e.Modifikatoren == Strg && (e.Key == Key::F || e.Key == Key::H))
        return OpenFindBar(e.Key == Key::H), true;
    if (e.Modifikatoren == Strg && e.Key == Key::G)
        return OpenGoToLine(), true;
    if (e.Key == Key::F3 && (e.Modifikatoren == Keine || e.Modifikatoren == Umschalt)) {
        // The term is held in a local, so it stays valid even if the search replaces what suche_
        // remembers.
        const std::u16string begriff = suche_.Letzte().Begriff();
        FindNext(begriff, suche_.Letzte().Optionen(), e.Modifikatoren == Umschalt);
        return true;
    }
    if (e.Key == Key::F8 && (e.Modifikatoren == Keine || e.Modifikatoren == Umschalt)) {
        GoToNextDiagnostic(e.Modifikatoren == Umschalt);
        return true;
    }
    return false;
}

/// What is open over the text comes first.
bool CodeEditor::Hilfstaste(const KeyEventArgs& e) {
    if (e.Key == Key::Space && e.Modifikatoren == Strg)
        return ShowCompletion(), true;
    if (e.Key == Key::Space && e.Modifikatoren == (Strg | Umschalt))
        return ShowParameterHelp(), true;
    // The list is asked before the quick info, so Escape closes the quick info only if the list
    // has no use for the key.
    if (vorschlaege_->Taste(e))
        return true;
    if (e.Key == Key::Escape && e.Modifikatoren == Keine && kurzinfo_->IstOffen())
        return kurzinfo_->BrichAb(), true;
    return signaturen_->Taste(e);
}

bool CodeEditor::Befehlstaste(const KeyEventArgs& e) {
    // The hidden lines are passed along, so a folded block moves as a whole and a line next to it
    // jumps over the whole block.
    if (e.Modifikatoren == Alt && (e.Key == Key::Up || e.Key == Key::Down)) {
        Bearbeite([&] { return Befehle().Verschiebe(e.Key == Key::Up ? -1 : 1, Verborgen()); });
        return true;
    }
    if (e.Modifikatoren != Strg)
        return false;
    switch (e.Key) {
    case Key::K:
    case Key::M:
        // The stroke counts as used even without an input manager, so Ctrl+K and Ctrl+M don't
        // reach the later handlers.
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
            eingabe->BeginneAkkord(e);
        return true;
    case Key::D:
        Bearbeite([&] { return Befehle().Verdopple(); });
        return true;
    case Key::OemQuestion:
    case Key::Divide:
        Kommentiere(Kommentar::Umschalten);
        return true;
    default:
        return false;
    }
}

// Returns true only for a known pair with Ctrl held on both strokes and the focus outside the
// bars. A known pair counts as done even if the language has no comments to offer.
bool CodeEditor::Vollende(const KeyGesture& erste, const KeyGesture& zweite) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this); // a handler may have taken this out
    if (!eingabe || erste.Modifiers != Strg || zweite.Modifiers != Strg ||
        leisten_.Enthaelt(eingabe->FokusElement()))
        return false;
    const auto sind = [&](Key a, Key b) { return erste.Key == a && zweite.Key == b; };
    if (sind(Key::K, Key::C))
        Kommentiere(Kommentar::An);
    else if (sind(Key::K, Key::U))
        Kommentiere(Kommentar::Ab);
    else if (sind(Key::K, Key::I))
        ShowQuickInfo(Puffer().Caret());
    else if (sind(Key::M, Key::M))
        ToggleFold(dokument_->ZeileVon(Puffer().Caret()));
    else if (sind(Key::M, Key::L))
        ToggleAllFolds();
    else
        return false;
    return true;
}

void CodeEditor::Kommentiere(Kommentar art) {
    // With no language, or one that has no line comments, the cast gives null and the text stays
    // as it is.
    if (auto* sprache = dynamic_cast<const Global::Sprachen::ICodeKommentar*>(Language()))
        Bearbeite([&] { return Befehle().Kommentiere(art, sprache->Zeilenkommentar()); });
}

// Movement --------------------------------------------------------------------------------------

bool CodeEditor::Bewegungstaste(const KeyEventArgs& e) {
    if (Hat(e.Modifikatoren, Alt) || Hat(e.Modifikatoren, ModifierKeys::Windows))
        return false;
    const bool strg = Hat(e.Modifikatoren, Strg), erweitert = Hat(e.Modifikatoren, Umschalt);
    auto gehe = [&](int32_t ziel) {
        Waehle(erweitert ? Puffer().Anker() : ziel, ziel, true);
        return true;
    };
    // Senkrecht notes the wanted position in spalte_. It is read before the move and put back
    // afterwards, so setting the caret can't lose it, and going from column 9 through an empty
    // line ends at column 9 again.
    auto geheSenkrecht = [&](int32_t reihen) {
        const int32_t ziel = Senkrecht(reihen);
        const auto spalte = spalte_;
        gehe(ziel);
        spalte_ = spalte;
        return true;
    };
    const int32_t caret = Puffer().Caret();
    switch (e.Key) {
    case Key::Left:
    case Key::Right: {
        const int32_t ziel = Seitwaerts(e.Key == Key::Left, strg, erweitert);
        // Going left puts the target before the caret, so the two are sorted to give the stretch
        // that was passed.
        if (strg)
            SageLeerraumAn(std::min(caret, ziel), std::max(caret, ziel));
        return gehe(ziel);
    }
    case Key::Home:
        return gehe(strg ? 0 : Befehle().KlugerAnfang(caret));
    case Key::End:
        return gehe(strg ? dokument_->Laenge() : dokument_->ZeilenEnde(dokument_->ZeileVon(caret)));
    case Key::Up:
    case Key::Down:
        return !strg && geheSenkrecht(e.Key == Key::Up ? -1 : 1);
    case Key::PageUp:
    case Key::PageDown: {
        // A page is one less than the rows from first to last, so rows 10 to 30 give 20. The lower
        // bound of 1 keeps the key working in a view of a single row.
        const int32_t seite =
            ansicht_ ? std::max(ansicht_->LetzteSichtbare() - ansicht_->ErsteSichtbare(), 1) : 1;
        return !strg && geheSenkrecht(e.Key == Key::PageUp ? -seite : seite);
    }
    case Key::A:
        if (e.Modifikatoren != Strg)
            return false;
        Waehle(0, dokument_->Laenge(), true);
        return true;
    default:
        return false;
    }
}

// A selection that isn't being extended collapses to its end in the direction of the key, also
// with Ctrl, and no further step is taken.
int32_t CodeEditor::Seitwaerts(bool rueckwaerts, bool wort, bool erweitert) {
    const auto& puffer = Puffer();
    if (puffer.HatAuswahl() && !erweitert)
        return rueckwaerts ? puffer.AuswahlAnfang() : puffer.AuswahlEnde();
    const int32_t caret = puffer.Caret();
    const int32_t ziel = wort ? (rueckwaerts ? puffer.VorigesWort(caret) : puffer.NaechstesWort(caret))
                         : rueckwaerts ? puffer.VorigeGrenze(caret)
                                       : puffer.NaechsteGrenze(caret);
    return UeberVerborgenes(ziel, !rueckwaerts);
}

int32_t CodeEditor::UeberVerborgenes(int32_t ort, bool vorwaerts) {
    const auto& verborgen = Verborgen();
    const int32_t zeile = dokument_->ZeileVon(ort);
    if (!verborgen.Enthaelt(zeile))
        return ort;
    const int32_t reihe = verborgen.ReiheVon(zeile);
    if (vorwaerts && reihe + 1 < verborgen.Reihen(dokument_->Zeilenzahl()))
        return dokument_->Anfang(verborgen.ZeileVon(reihe + 1));
    return dokument_->ZeilenEnde(verborgen.ZeileVon(reihe));
}

// Counts in shown rows, so a fold is one step. Above the first row the caret goes to the start of
// the text, below the last to its end.
int32_t CodeEditor::Senkrecht(int32_t reihen) {
    const auto [zeile, spalte] = dokument_->Position(Puffer().Caret());
    const auto& verborgen = Verborgen();
    const int32_t reihe = verborgen.ReiheVon(zeile) + reihen;
    if (reihe < 0)
        return 0;
    if (reihe >= verborgen.Reihen(dokument_->Zeilenzahl()))
        return dokument_->Laenge();
    const int32_t ziel = verborgen.ZeileVon(reihe);
    const auto hier = ansicht_ ? ansicht_->Satz(zeile) : nullptr;
    if (!hier)
        return dokument_->Index({ziel, spalte});
    // Set only by the first of several vertical moves, so the following ones aim at the same x
    // even if a short line lay between.
    if (!spalte_)
        spalte_ = hier->CaretX(spalte);
    return dokument_->Index({ziel, ansicht_->Satz(ziel)->SpalteBei(*spalte_)});
}

// Editing ---------------------------------------------------------------------------------------

bool CodeEditor::Bearbeitungstaste(const KeyEventArgs& e) {
    if (Hat(e.Modifikatoren, Alt))
        return false;
    const bool strg = Hat(e.Modifikatoren, Strg), umschalt = Hat(e.Modifikatoren, Umschalt);
    switch (e.Key) {
    case Key::Back:
        if (!umschalt)
            Loesche(true, strg);
        return !umschalt;
    case Key::Delete:
        if (umschalt && strg)
            return false;
        // Cut and Paste would serve all carets, so the others are dropped first and Shift+Delete
        // and Shift+Insert act on the main one alone.
        if (umschalt)
            ClearSecondaryCarets(), Cut();
        else
            Loesche(false, strg);
        return true;
    case Key::Tab:
        if (strg || IsReadOnly()) // the key leads out of what is only shown
            return false;
        Bearbeite([&] { return Befehle().Ruecke(umschalt); });
        return true;
    case Key::Enter:
        if (!strg)
            Bearbeite([&] { return Befehle().NeueZeile(); });
        return !strg;
    case Key::Insert:
        if (strg && umschalt)
            return false;
        if (strg)
            Copy();
        else if (umschalt)
            ClearSecondaryCarets(), Paste();
        else
            SetIsOverwriteMode(!IsOverwriteMode());
        return true;
    default:
        return strg && Textkuerzel(*this, e.Key, umschalt);
    }
}

// A selection is removed as it is, whatever the direction and even if a word was asked for.
void CodeEditor::Loesche(bool rueckwaerts, bool wort) {
    Bearbeite([&] {
        if (Puffer().HatAuswahl())
            return Puffer().Ersetze({}, AenderungsArt::Ersetzen);
        return rueckwaerts ? Puffer().LoescheRueckwaerts(wort) : Puffer().LoescheVorwaerts(wort);
    });
}

} // namespace Tervan::UI::Controls
