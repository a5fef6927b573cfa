/*
 * Shows a terminal buffer and turns keys, text and mouse into bytes for the program. A change in
 * the buffer, from whichever thread, sets offen_ and leads to one Uebernimm on the view's thread,
 * which asks for a new arrangement; ArrangeOverride then fits the size, gives each row its line
 * and places the cursor. Input goes out through Sende, or else scrolls, selects, copies or pastes.
 * The scroll position is kept as a line number, so it holds while output comes in. Senden and
 * GroesseGeaendert are called after the locks taken here have been given up.
 */
#include "ui/controls/terminal/TerminalView.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/terminal/Zeichenbreite.h"
#include "ui/controls/terminal/TerminalBilder.h"
#include "ui/controls/terminal/TerminalViewAutomationPeer.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;
using Global::Terminal::Mausmodus;
using Zugriff = TerminalPuffer::Zugriff;
using namespace std::chrono_literals;

namespace {

// In cells, for a measure without bounds.
constexpr int VorgabeSpalten = 80, VorgabeZeilen = 24;
constexpr int MinSpalten = 2, MinZeilen = 1;
constexpr TimeSpan Blinkdauer = 600ms;
constexpr int64_t Mehrfachklick = 500;
constexpr int ZeilenJeRaster = 3;
// Limits for a single wheel event, so that a fast wheel doesn't flood the program.
constexpr int MaxPfeile = 30, MaxRadmeldungen = 10;

/// The first one, as terminals count them; -1 for those that they don't know.
int Tastennummer(ZeigerTasten tasten) {
    return Hat(tasten, ZeigerTasten::Links)    ? 0
           : Hat(tasten, ZeigerTasten::Mitte)  ? 1
           : Hat(tasten, ZeigerTasten::Rechts) ? 2
                                               : -1;
}

bool IstSteuerzeichen(char32_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0); }

} // namespace

TERVAN_DEFINIERE(
    TerminalView, FarbschemaProperty, .DefaultValue = TerminalFarbschema::Dunkel(),
    .Changed = &TerminalView::ZeichneAllesNeu,
    .Validate = [](TerminalFarbschema* schema) { return schema != nullptr; });
TERVAN_DEFINIERE(TerminalView, FettAlsFarbeProperty, .DefaultValue = true,
                 .Changed = &TerminalView::ZeichneAllesNeu);
TERVAN_DEFINIERE(TerminalView, FettAlsSchriftProperty, .DefaultValue = true,
                 .Changed = &TerminalView::ZeichneAllesNeu);
TERVAN_DEFINIERE(TerminalView, CursorBlinkenProperty, .DefaultValue = true,
                 .Changed = &TerminalView::BeginneBlinken);
TERVAN_DEFINIERE(TerminalView, UmgekehrtProperty, .Changed = &TerminalView::ZeichneAllesNeu);
TERVAN_DEFINIERE(TerminalView, GroesseAnpassenProperty, .DefaultValue = true,
                 .Changed = &TerminalView::InvalidateArrange);

TerminalView::TerminalView() = default;
TerminalView::~TerminalView() {
    if (uhr_)
        uhr_->Stop();
}

void TerminalView::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    ClipToBoundsProperty.OverrideMetadata(Klasse(), true);
    GotFocusEvent.RegisterClassHandler(Klasse(), &TerminalView::FokusGeaendert);
    LostFocusEvent.RegisterClassHandler(Klasse(), &TerminalView::FokusGeaendert);
    KeyDownEvent.RegisterClassHandler(Klasse(), &TerminalView::NimmTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &TerminalView::NimmText);
    TextCompositionEvent.RegisterClassHandler(Klasse(), &TerminalView::NimmKomposition);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TerminalView::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &TerminalView::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &TerminalView::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(),
                                                 [](TerminalView& ansicht, Eingabe::PointerEventArgs& e) {
                                                     // A lost capture ends a drag without copying, and
                                                     // buttons that the program believes held are
                                                     // reported as released.
                                                     ansicht.zieht_ = false;
                                                     ansicht.MeldeLoslassen(e, ZeigerTasten::Keine);
                                                 });
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &TerminalView::Gerollt);
}

void TerminalView::Aufbau() {
    dispatcher_ = Dispatcher::Aktuell();
    offen_ = !dispatcher_; // made before the program runs: the first measure takes over what has changed
    cursor_ = Neu<TerminalCursorBild>();
    cursor_->SetIsHitTestVisible(false);
    // Rows are inserted at 0 later on, so the cursor stays behind them in the list and is drawn on
    // top.
    AddVisualChild(cursor_);
    Control::Aufbau();
    puffer_->Geaendert += {this, &TerminalView::PufferGeaendert};
    Automation().SetRolle(Automation::AutomationRolle::Eingabefeld);
    Automation().SetName(u"Terminal");
}

void TerminalView::SetPuffer(Ref<TerminalPuffer> puffer) {
    if (!puffer)
        throw ArgumentNullException(u"value");
    PruefeZugriff();
    puffer_->Geaendert -= {this, &TerminalView::PufferGeaendert};
    puffer_ = std::move(puffer);
    puffer_->Geaendert += {this, &TerminalView::PufferGeaendert};
    {
        Zugriff zugriff(*puffer_);
        // What the new buffer already shows counts as announced; only later changes are read out.
        angesagt_ = puffer_->Stand();
    }
    auswahl_.Entferne();
    folgt_ = true;
    ZeichneAllesNeu();
    InvalidateMeasure();
}

Global::Terminal::Betriebsarten TerminalView::Modi() const {
    Zugriff zugriff(*puffer_);
    return puffer_->Modi();
}

// Following the buffer ----------------------------------------------------------------------

/// Comes from any thread, and any number of times before the view follows once.
void TerminalView::PufferGeaendert() {
    // The call that finds offen_ false is the one that acts. The rest are covered by it, since the
    // view reads the buffer's state at the time it follows.
    if (offen_.exchange(true))
        return;
    if (!dispatcher_ || dispatcher_ == Dispatcher::Aktuell())
        return Uebernimm();
    try {
        dispatcher_->Post(DispatcherPrioritaet::Normal, [ich = Schwach<TerminalView>(this)] {
            if (auto ansicht = ich.Hole())
                ansicht->Uebernimm();
        });
    } catch (const InvalidOperationException&) {
        offen_ = false; // nobody looks any more
    }
}

void TerminalView::Uebernimm() {
    // Opened before anything is read: a change that arrives from now on posts its own call instead
    // of being lost.
    offen_ = false;
    if (BeiAusgabeNachUnten)
        folgt_ = true;
    BeginneBlinken();
    InvalidateArrange();
    cursor_->InvalidateVisual();
    SageAn();
}

void TerminalView::SageAn() {
    std::u16string neues;
    {
        Zugriff zugriff(*puffer_);
        // Moves on even with announcements off, so that switching them on later doesn't read out
        // old output.
        const int64_t vorher = std::exchange(angesagt_, puffer_->Stand());
        for (int i = 0; NeueAusgabeAnsagen && i < puffer_->Zeilen(); i++) {
            // A line's number is the buffer's count at its last change, so greater than vorher
            // means changed since the last announcement.
            if (puffer_->Bildschirmzeile(i)->Stand <= vorher)
                continue;
            const auto text = puffer_->Bildschirmzeile(i)->Text(0, puffer_->Spalten(), true);
            if (!text.empty())
                neues += (neues.empty() ? u"" : u"\n") + text;
        }
    }
    if (!neues.empty())
        Automation().Melde(neues, Automation::AutomationLiveSetting::Polite);
}

void TerminalView::ZeichneAllesNeu() {
    zeichner_.Farbschema = Farbschema();
    zeichner_.FettAlsFarbe = FettAlsFarbe();
    zeichner_.FettAlsSchrift = FettAlsSchrift();
    InvalidateArrange();
    VerwirfBilder();
}

void TerminalView::VerwirfBilder() {
    // Rows are given this number with their line; a new one marks their pictures as outdated even
    // where the line is unchanged. They learn of it in the next OrdneZeilen, hence
    // InvalidateArrange in ZeichneAllesNeu.
    generation_++;
    InvalidateVisual();
    cursor_->InvalidateVisual();
}

// Scrolling -----------------------------------------------------------------------------------

int TerminalView::RueckblickVersatz() const {
    Zugriff zugriff(*puffer_);
    return Versatz();
}

/// With the buffer's lock.
int TerminalView::Versatz() const {
    if (folgt_ || puffer_->IstAlternativ())
        return 0;
    return int(std::clamp<int64_t>(puffer_->Bildschirmanfang() - oberste_, 0, puffer_->RueckblickLaenge()));
}

/// The number of the first line in view, with the buffer's lock.
int64_t TerminalView::ObersteNummer() const { return puffer_->Bildschirmanfang() - Versatz(); }

void TerminalView::SetRueckblickVersatz(int zeilen) {
    PruefeZugriff();
    Zugriff zugriff(*puffer_);
    zeilen = puffer_->IstAlternativ() ? 0 : std::clamp(zeilen, 0, puffer_->RueckblickLaenge());
    // Reaching the bottom, or any call on the alternate screen, makes the view follow the output
    // again.
    folgt_ = zeilen == 0;
    oberste_ = puffer_->Bildschirmanfang() - zeilen;
    InvalidateArrange();
}

// Layout --------------------------------------------------------------------------------------

Size TerminalView::MeasureOverride(Size verfuegbar) {
    // For a view built before its thread had a dispatcher: offen_ has held back reports until now,
    // and Uebernimm makes up for them.
    if (!dispatcher_ && offen_) {
        dispatcher_ = Dispatcher::Aktuell();
        Uebernimm();
    }
    if (zeichner_.Schrift.Lies(*this))
        ZeichneAllesNeu();
    return {verfuegbar.Width < Unendlich ? verfuegbar.Width : VorgabeSpalten * zeichner_.Schrift.Breite,
            verfuegbar.Height < Unendlich ? verfuegbar.Height : VorgabeZeilen * zeichner_.Schrift.Hoehe};
}

Size TerminalView::ArrangeOverride(Size endgueltig) {
    // Comes before the lock, so that GroesseGeaendert isn't called while this function holds the
    // buffer.
    if (GroesseAnpassen())
        PasseGroesseAn(endgueltig);
    Zugriff zugriff(*puffer_);
    // Setting and program mode cancel out: when both ask for reversed colors, they are drawn as
    // normal.
    const bool umgekehrt = Umgekehrt() != puffer_->Modi().Umgekehrt;
    // Must come before OrdneZeilen, which hands the new generation to the rows.
    if (umgekehrt != zeichner_.Umgekehrt || Skalierung() != zeichner_.Skalierung) {
        zeichner_.Umgekehrt = umgekehrt;
        zeichner_.Skalierung = Skalierung();
        VerwirfBilder();
    }
    OrdneZeilen(endgueltig.Width);
    OrdneCursor();
    if (BlinktText() && !(uhr_ && uhr_->IsEnabled())) // it has just come into view
        BeginneBlinken();
    return endgueltig;
}

/// A pane that is closed has no size; its lines are not cut for that.
void TerminalView::PasseGroesseAn(Size platz) {
    if (platz.Width < 1 || platz.Height < 1)
        return;
    // A width of 645 with cells of 8 gives 80 columns; the part of a cell left over is not used.
    const int spalten = std::max(MinSpalten, Ganz<int>(std::floor(platz.Width / zeichner_.Schrift.Breite)));
    const int zeilen = std::max(MinZeilen, Ganz<int>(std::floor(platz.Height / zeichner_.Schrift.Hoehe)));
    std::pair<int, int> neu;
    offen_ = true; // what changes here is arranged right after
    {
        Zugriff zugriff(*puffer_);
        const std::pair alt(puffer_->Spalten(), puffer_->Zeilen());
        puffer_->SetzeGroesse(spalten, zeilen);
        neu = {puffer_->Spalten(), puffer_->Zeilen()};
        if (neu == alt) {
            // Reset on this path too; left at true, it would hold back reports from then on.
            offen_ = false;
            return;
        }
    }
    offen_ = false; // before the program hears of it, and answers
    cursor_->InvalidateVisual();
    GroesseGeaendert(neu.first, neu.second);
}

void TerminalView::OrdneZeilen(double breite) {
    const int anzahl = puffer_->Zeilen();
    const int64_t oberste = ObersteNummer();
    auto zeileVon = [&](int i) -> auto& {
        return puffer_->ZeileGesamt(int(oberste - puffer_->Verworfen()) + i);
    };

    // Each row keeps its line where that is still in view.
    std::unordered_map<const TerminalZeile*, Ref<TerminalZeilenBild>> bisher;
    std::vector<Ref<TerminalZeilenBild>> frei, neu(anzahl);
    // A line can key only one row; a further row with the same line becomes spare.
    for (auto& bild : zeilen_)
        if (!bisher.emplace(bild->Zeile(), bild).second)
            frei.push_back(bild);
    // Taking the row out of the map leaves there just those whose line has gone from view.
    for (int i = 0; i < anzahl; i++)
        if (auto fund = bisher.extract(zeileVon(i).get()))
            neu[i] = std::move(fund.mapped());
    for (auto& [zeile, bild] : bisher)
        frei.push_back(std::move(bild));
    // Spare rows are used before new ones are made, so scrolling by one line recycles the row that
    // left.
    for (auto& bild : neu)
        if (!bild && !frei.empty()) {
            bild = std::move(frei.back());
            frei.pop_back();
        } else if (!bild) {
            bild = Neu<TerminalZeilenBild>();
            bild->SetIsHitTestVisible(false);
            bild->SetClipToBounds(true);
            InsertVisualChild(0, bild);
        }
    for (auto& bild : frei)
        RemoveVisualChild(bild.get());
    zeilen_ = std::move(neu);

    const double hoehe = zeichner_.Schrift.Hoehe;
    for (int i = 0; i < anzahl; i++) {
        auto& zeile = zeileVon(i);
        zeilen_[i]->SetzeLage(Runde({0, i * hoehe, breite, hoehe}));
        // Passes on what a row's picture depends on: the line and its change number, the
        // generation, the selected cells and the blink phase. The selection is asked by line
        // number, so it stays on its text during scrolling.
        zeilen_[i]->Zeige(
            {zeile, zeile->Stand, generation_, auswahl_.In(*zeile, oberste + i), zeichner_.BlinktAus});
    }
}

void TerminalView::OrdneCursor() {
    const auto& schrift = zeichner_.Schrift;
    int zellen = 0;
    // Text still being composed widens the cursor: two wide characters give four cells.
    for (char32_t c : Skalare(cursor_->Vorlaeufig))
        zellen += Global::Terminal::Zeichenbreite::Von(c, false);
    TerminalSpanne spalten{puffer_->CursorSpalte(), puffer_->CursorSpalte() + zellen};
    if (zellen == 0)
        spalten = TerminalSpanne::Zeichen(*puffer_->Bildschirmzeile(puffer_->CursorZeile()),
                                          puffer_->CursorSpalte());
    const double zeile = Versatz() + puffer_->CursorZeile();
    const Rect ort = Runde({spalten.Von * schrift.Breite, zeile * schrift.Hoehe,
                            (spalten.Bis - spalten.Von) * schrift.Breite, schrift.Hoehe});
    // Scrolled back, the view shows older lines and the cursor's row is pushed down, perhaps out
    // of view, so the cursor is hidden.
    const bool sichtbar = puffer_->Modi().CursorSichtbar && Versatz() == 0;
    if (std::exchange(cursor_->Sichtbar, sichtbar) != sichtbar)
        cursor_->InvalidateVisual();
    cursor_->SetzeLage(ort);
    // After SetzeLage, since the input method is told the cursor's place as the caret.
    MeldeTexteingabe();
}

void TerminalView::OnRender(Media::DrawingContext& ziel) {
    // Shows below the last row: a height of 100 holds six rows of 16 and leaves 4.
    ziel.DrawRectangle(Neu<Media::SolidColorBrush>(zeichner_.Hintergrund()), nullptr, Kasten());
}

// Blinking ------------------------------------------------------------------------------------

bool TerminalView::BlinktText() const {
    return std::ranges::any_of(zeilen_, [](auto& bild) { return bild->Blinkt(); });
}

/// Begins with everything visible.
void TerminalView::BeginneBlinken() {
    if (std::exchange(cursor_->Ausgeblendet, false))
        cursor_->InvalidateVisual();
    if (std::exchange(zeichner_.BlinktAus, false))
        InvalidateArrange();
    // Stopping first restarts the interval, so output or a change of focus is followed by a full
    // 600 ms with everything visible.
    if (uhr_)
        uhr_->Stop();
    // The program's own blink mode isn't asked here; Blinke does that at its first tick and stops
    // the clock if nothing blinks.
    if (!dispatcher_ || !((IsFocused() && CursorBlinken()) || BlinktText()))
        return;
    if (!uhr_) {
        uhr_ = Neu<DispatcherTimer>(DispatcherPrioritaet::Hintergrund);
        uhr_->SetInterval(Blinkdauer);
        uhr_->Tick += {this, &TerminalView::Blinke};
    }
    uhr_->Start();
}

void TerminalView::Blinke(DispatcherTimer& uhr) {
    const bool cursorBlinkt = IsFocused() && CursorBlinken() && Modi().CursorBlinkt;
    const bool textBlinkt = BlinktText();
    // Goes on after the stop: both values below become false then, and what was hidden shows
    // again.
    if (!cursorBlinkt && !textBlinkt)
        uhr.Stop();
    const bool ohneCursor = cursorBlinkt && !cursor_->Ausgeblendet;
    if (std::exchange(cursor_->Ausgeblendet, ohneCursor) != ohneCursor)
        cursor_->InvalidateVisual();
    const bool ohneText = textBlinkt && !zeichner_.BlinktAus;
    if (std::exchange(zeichner_.BlinktAus, ohneText) != ohneText)
        InvalidateArrange();
}

// Keys and text -------------------------------------------------------------------------------

void TerminalView::Sende(std::string_view bytes, bool nachUnten) {
    if (bytes.empty())
        return;
    // Typing brings a scrolled view back to the output; reports of mouse and focus, and arrows
    // from the wheel, pass false and leave it where it is.
    if (nachUnten && !std::exchange(folgt_, true))
        InvalidateArrange();
    Senden(bytes);
}

void TerminalView::FokusGeaendert(RoutedEventArgs&) {
    if (Modi().FokusMelden)
        Sende(IsFocused() ? "\x1B[I" : "\x1B[O", false);
    BeginneBlinken();
    cursor_->InvalidateVisual();
    MeldeTexteingabe(); // at once: a click that closes a menu asks for it
}

void TerminalView::MeldeTexteingabe() {
    if (auto* eingabe = IsFocused() ? EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->MeldeTexteingabe(
            *this, {.Aktiv = true, .ImeErlaubt = true, .Caret = cursor_->Lage(), .Mehrzeilig = true});
}

void TerminalView::NimmTaste(Eingabe::KeyEventArgs& e) {
    ignoriereText_ = false;
    e.Handled = FuehreAus(e.Key, e.Modifikatoren);
}

bool TerminalView::FuehreAus(Key taste, ModifierKeys modifikatoren) {
    constexpr auto Strg = ModifierKeys::Control, Umschalt = ModifierKeys::Shift;
    const bool modern = Bedienung == TerminalBedienung::Modern;
    auto ist = [&](ModifierKeys m, Key t) { return modifikatoren == m && taste == t; };

    // In the modern way Control and C copy just while something is selected; otherwise they fall
    // through and send 0x03. Dropping the selection afterwards lets the next press reach the
    // program.
    if (ist(Strg, Key::Insert) || ist(Strg | Umschalt, Key::C) || (modern && auswahl_ && ist(Strg, Key::C))) {
        Kopiere();
        if (modern)
            EntferneAuswahl();
        return true;
    }
    if (ist(Umschalt, Key::Insert) || ist(Strg | Umschalt, Key::V) || (modern && ist(Strg, Key::V))) {
        FuegeAusAblageEin();
        return true;
    }
    if (ist(Umschalt, Key::PageUp) || ist(Umschalt, Key::PageDown)) {
        // One row less than the screen, 23 of 24, keeps a line in common between pages.
        const int seite = std::max(1, int(zeilen_.size()) - 1);
        SetRueckblickVersatz(RueckblickVersatz() + (taste == Key::PageUp ? seite : -seite));
        return true;
    }
    const auto folge = TerminalTasten::Folge(taste, modifikatoren, Modi(), RuecktasteAlsSteuerH);
    // Left unhandled, so that the key can still arrive as text in NimmText.
    if (!folge)
        return false;
    // With Alt the sequence already holds the character, so the text event that may follow for the
    // same key must be dropped, or it would be typed twice.
    ignoriereText_ = Hat(modifikatoren, ModifierKeys::Alt) && !Hat(modifikatoren, Strg);
    EntferneAuswahl();
    Sende(*folge);
    return true;
}

void TerminalView::NimmText(Eingabe::TextInputEventArgs& e) {
    e.Handled = true;
    // Control with Alt is how AltGr arrives, so a character typed that way goes out without an ESC
    // in front.
    const bool alt = Hat(e.Modifikatoren, ModifierKeys::Alt) && !Hat(e.Modifikatoren, ModifierKeys::Control);
    // The exchange comes first, so the mark is used up by this text, whatever it is. Control
    // characters are left to NimmTaste.
    if ((std::exchange(ignoriereText_, false) && alt) || IstSteuerzeichen(e.Zeichen))
        return;
    std::u16string text;
    HaengeSkalarAn(text, e.Zeichen);
    EntferneAuswahl();
    Sende((alt ? "\x1B" : "") + NachUtf8(text));
}

void TerminalView::NimmKomposition(Eingabe::TextCompositionEventArgs& e) {
    e.Handled = true;
    const bool fertig = e.Phase == Eingabe::Kompositionsphase::Ende;
    cursor_->Vorlaeufig = fertig ? u"" : e.KompositionsText;
    cursor_->InvalidateVisual();
    InvalidateArrange();
    if (fertig)
        Sende(NachUtf8(e.KompositionsText));
}

// Clipboard and selection ---------------------------------------------------------------------

std::u16string TerminalView::Auswahltext() const {
    Zugriff zugriff(*puffer_);
    return auswahl_.Text(*puffer_);
}

void TerminalView::EntferneAuswahl() {
    if (!auswahl_)
        return;
    auswahl_.Entferne();
    InvalidateArrange();
}

bool TerminalView::Kopiere() {
    const auto text = Auswahltext();
    auto* eingabe = EingabeVerwaltung::Von(*this);
    return !text.empty() && eingabe && eingabe->Zwischenablage && eingabe->Zwischenablage->SchreibeText(text);
}

void TerminalView::FuegeEin(std::u16string_view text) {
    std::u16string reiner;
    char16_t letztes = 0;
    for (char16_t c : text) {
        // Each line end becomes one CR: a CR LF b LF c turns into a CR b CR c. The LF after a CR
        // falls through to the filter, where it is dropped as a control character.
        if (c == u'\r' || (c == u'\n' && letztes != u'\r'))
            reiner += u'\r'; // as the enter key
        else if (c == u'\t' || !IstSteuerzeichen(c))
            reiner += c;
        letztes = c;
    }
    // The brackets tell the program that this is pasted. The text can't end them early, since ESC
    // and the C1 characters were filtered out.
    if (!reiner.empty())
        Sende(KlammertImmer || Modi().KlammerEinfuegen ? "\x1B[200~" + NachUtf8(reiner) + "\x1B[201~"
                                                       : NachUtf8(reiner));
}

void TerminalView::FuegeAusAblageEin() {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (auto text = eingabe && eingabe->Zwischenablage ? eingabe->Zwischenablage->LeseText() : std::nullopt)
        FuegeEin(*text);
}

// Mouse ---------------------------------------------------------------------------------------

TerminalStelle TerminalView::StelleBei(Point ort) const {
    Zugriff zugriff(*puffer_);
    auto in = [](double x, double schritt, int anzahl) {
        // A pointer outside the cells counts for the nearest edge, as during a drag.
        return std::clamp(Ganz<int>(std::floor(x / schritt)), 0, anzahl - 1);
    };
    // A number that stays with the line, not a row of the view.
    return {ObersteNummer() + in(ort.Y, zeichner_.Schrift.Hoehe, puffer_->Zeilen()),
            in(ort.X, zeichner_.Schrift.Breite, puffer_->Spalten())};
}

/// Whether the program gets the mouse. With Shift it belongs to the user.
bool TerminalView::MeldetMaus(const Eingabe::PointerEventArgs& e) const {
    return Modi().Maus != Mausmodus::Aus && !Hat(e.Modifikatoren, ModifierKeys::Shift);
}

void TerminalView::MeldeMaus(const Eingabe::PointerEventArgs& e, TerminalTasten::Mausmeldung::Art art,
                             int taste) {
    gemeldeteStelle_ = StelleBei(e.PositionIn(*this));
    TerminalTasten::Mausmeldung meldung{art, taste, gemeldeteStelle_.Spalte, 0, e.Modifikatoren};
    {
        Zugriff zugriff(*puffer_);
        // Programs know only the screen, so a line of the scrollback counts as its first row.
        meldung.Zeile = int(std::max<int64_t>(gemeldeteStelle_.Zeile - puffer_->Bildschirmanfang(), 0));
    }
    Sende(meldung.Folge(Modi()), false);
}

/// Also when a button is let go elsewhere, or with Shift: else it would stay down for the program.
void TerminalView::MeldeLoslassen(const Eingabe::PointerEventArgs& e, ZeigerTasten gehaltene) {
    // With left and right reported and right still held, left is the one let go.
    const ZeigerTasten losgelassene = gemeldete_ & ~gehaltene;
    // Settled before the modes are asked, so that no button stays noted when the program has
    // stopped listening.
    gemeldete_ &= gehaltene;
    const Mausmodus modus = Modi().Maus;
    if (modus == Mausmodus::Aus || modus == Mausmodus::X10)
        return;
    for (const ZeigerTasten taste : {ZeigerTasten::Links, ZeigerTasten::Mitte, ZeigerTasten::Rechts})
        if (Hat(losgelassene, taste))
            MeldeMaus(e, TerminalTasten::Mausmeldung::Loslassen, Tastennummer(taste));
}

void TerminalView::Gedrueckt(Eingabe::PointerEventArgs& e) {
    Focus();
    const int taste = Tastennummer(e.GeaenderteTaste);
    auto* eingabe = EingabeVerwaltung::Von(*this); // none when a handler of the focus removed the view
    if (taste < 0 || !eingabe)
        return;
    if (MeldetMaus(e)) {
        e.Handled = true;
        gemeldete_ |= e.GeaenderteTaste;
        eingabe->Fange(*this, e.ZeigerId);
        MeldeMaus(e, TerminalTasten::Mausmeldung::Druck, taste);
    } else if (e.GeaenderteTaste == ZeigerTasten::Links) {
        e.Handled = true;
        zieht_ = eingabe->Fange(*this, e.ZeigerId);
        BeginneAuswahl(e);
    } else if (e.GeaenderteTaste == ZeigerTasten::Mitte || !Hat(e.Modifikatoren, ModifierKeys::Control)) {
        e.Handled = true;
        NimmNebentaste(e);
    }
}

void TerminalView::BeginneAuswahl(const Eingabe::PointerEventArgs& e) {
    const auto stelle = StelleBei(e.PositionIn(*this));
    InvalidateArrange();
    Zugriff zugriff(*puffer_);
    // Extending leaves klick_ alone, so it doesn't count towards a double click.
    if (auswahl_ && Hat(e.Modifikatoren, ModifierKeys::Shift))
        return auswahl_.SetzeEnde(*puffer_, stelle);
    const bool nochmal = e.Zeit - klick_.Zeit < Mehrfachklick && klick_.Stelle == stelle;
    // Quick clicks on the same place count 1, 2, 3 and begin again at 1, since 3 % 3 + 1 is 1.
    klick_ = {e.Zeit, stelle, nochmal ? klick_.Anzahl % 3 + 1 : 1};
    // Alt counts for a single click only; two take words and three take lines.
    auswahl_.Beginne(*puffer_, stelle,
                     klick_.Anzahl == 2                        ? TerminalAuswahlArt::Wortweise
                     : klick_.Anzahl == 3                      ? TerminalAuswahlArt::Zeilenweise
                     : Hat(e.Modifikatoren, ModifierKeys::Alt) ? TerminalAuswahlArt::Rechteck
                                                               : TerminalAuswahlArt::Zeichenweise);
}

/// The right and the middle button paste, or finish a selection.
void TerminalView::NimmNebentaste(const Eingabe::PointerEventArgs& e) {
    const bool rechts = e.GeaenderteTaste == ZeigerTasten::Rechts;
    // Bedienung decides which button moves the end of a selection: the middle one, the right one,
    // or neither. That button does nothing while nothing is selected; the others paste, save that
    // the modern right button copies a selection instead.
    const bool erweitert = Bedienung == TerminalBedienung::PuTTY   ? !rechts
                           : Bedienung == TerminalBedienung::Xterm ? rechts
                                                                   : false;
    if (auswahl_ && erweitert) {
        const auto stelle = StelleBei(e.PositionIn(*this));
        {
            Zugriff zugriff(*puffer_);
            auswahl_.SetzeEnde(*puffer_, stelle);
        }
        InvalidateArrange();
        Kopiere();
    } else if (auswahl_ && rechts && Bedienung == TerminalBedienung::Modern) {
        Kopiere();
        EntferneAuswahl();
    } else if (!erweitert) {
        FuegeAusAblageEin();
    }
}

void TerminalView::Bewegt(Eingabe::PointerEventArgs& e) {
    if (zieht_)
        return Ziehe(e);
    if (!MeldetMaus(e) || StelleBei(e.PositionIn(*this)) == gemeldeteStelle_)
        return;
    const Mausmodus modus = Modi().Maus;
    const int taste = Tastennummer(gemeldete_);
    // Movement with no reported button goes out as 3, and just in the mode that wants every
    // movement.
    if (modus == Mausmodus::Jede || (modus == Mausmodus::MitTaste && taste >= 0))
        MeldeMaus(e, TerminalTasten::Mausmeldung::Bewegung, taste >= 0 ? taste : 3);
}

/// Beyond the edges, the lines follow the pointer.
void TerminalView::Ziehe(Eingabe::PointerEventArgs& e) {
    e.Handled = true;
    const Point ort = e.PositionIn(*this);
    const int versatz = RueckblickVersatz();
    if (ort.Y < 0)
        SetRueckblickVersatz(versatz + 1);
    else if (ort.Y >= ActualHeight() && versatz > 0)
        SetRueckblickVersatz(versatz - 1);
    // Worked out after scrolling, so the selection reaches the line that has just come under the
    // pointer. Each movement event scrolls by one line at most.
    const auto stelle = StelleBei(ort);
    Zugriff zugriff(*puffer_);
    auswahl_.SetzeEnde(*puffer_, stelle);
    InvalidateArrange();
}

void TerminalView::Losgelassen(Eingabe::PointerEventArgs& e) {
    auto gibFrei = [&] {
        if (auto* eingabe = EingabeVerwaltung::Von(*this)) // an earlier handler may have removed the view
            eingabe->GibFrei(*this, e.ZeigerId);
    };
    if (std::exchange(zieht_, false)) {
        e.Handled = true;
        gibFrei();
        // Outside the modern way, letting go copies at once; there, copying waits for a key or the
        // right button.
        if (Bedienung != TerminalBedienung::Modern && auswahl_)
            Kopiere();
    } else if (gemeldete_ != ZeigerTasten::Keine) {
        e.Handled = true;
        MeldeLoslassen(e, e.Tasten);
        // The capture lasts until the last reported button is up; otherwise the release of a
        // second one could go unseen.
        if (gemeldete_ == ZeigerTasten::Keine)
            gibFrei();
    }
}

/// There is nothing to scroll in front of a full-screen program.
bool TerminalView::RadGibtPfeile() const {
    Zugriff zugriff(*puffer_);
    return puffer_->IstAlternativ() && puffer_->RadAlsPfeiltasten;
}

void TerminalView::Gerollt(Eingabe::PointerWheelEventArgs& e) {
    const int raster = Ganz<int>(RundeGerade(e.RadY));
    if (raster == 0)
        return;
    e.Handled = true;
    if (MeldetMaus(e)) {
        // The wheel knows no release: each step is a press of 64 upwards or 65 downwards.
        for (int i = 0; i < std::min(std::abs(raster), MaxRadmeldungen); i++)
            MeldeMaus(e, TerminalTasten::Mausmeldung::Druck, raster > 0 ? 64 : 65);
        return;
    }
    // Positive steps go back into the scrollback, so one step up shows three older lines.
    if (!RadGibtPfeile())
        return SetRueckblickVersatz(RueckblickVersatz() + ZeilenJeRaster * raster);
    // Up and Down always have a sequence, so it can be dereferenced below; the modes decide
    // between ESC [ and ESC O.
    const auto pfeil =
        TerminalTasten::Folge(raster > 0 ? Key::Up : Key::Down, ModifierKeys::None, Modi(), false);
    // Sent in one piece; two steps give six arrows, eleven are held at 30.
    std::string folge;
    for (int i = 0; i < std::min(std::abs(raster) * ZeilenJeRaster, MaxPfeile); i++)
        folge += *pfeil;
    Sende(folge, false);
}

Ref<Automation::Peers::AutomationPeer> TerminalView::OnCreateAutomationPeer() {
    return Neu<TerminalViewAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
