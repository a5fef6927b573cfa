/*
 * Shows the preview of a page and turns pointer, keys and drops into callbacks. Nimm lays tiles
 * into pixel_ and builds bild_ from it; Faktor, Ursprung and Ort convert between page and screen,
 * for drawing as well as for the pointer. With bedienung_ on, input goes to the page through
 * Bedient; with it off, clicks select and drags move or resize the frame. A drag lives in start_,
 * weg_ and zug_ from Druecke to Lasse or FangVerloren. It leaves rahmen_ as it was: whoever
 * receives Verschoben or Vergroessert has to call Umrahme.
 */
#include "app/designer/Bildflaeche.h"

#include "basis/speicher/Bytes.h"
#include "basis/text/Base64.h"
#include "basis/text/Text.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/media/Bilddatei.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/themes/Farben.h"

namespace Tervan::Studio::App {

using namespace UI::Eingabe;
using namespace UI::Media;

namespace {

constexpr double Griffweite = 8, Klickweite = 3; // on the screen
constexpr double Rand = 12;                      // around the page
constexpr Color Rahmenfarbe{255, 0, 120, 212};

/// Keys that type arrive as text. Space also presses buttons: the page makes its text of the key.
bool Tippt(const KeyEventArgs& e) {
    // AltGr can arrive as Control and Alt together and types characters, so both count as text,
    // like neither; one of them alone makes a command.
    const bool befehl =
        Hat(e.Modifikatoren, ModifierKeys::Control) != Hat(e.Modifikatoren, ModifierKeys::Alt);
    return !befehl && ((e.Key >= Key::D0 && e.Key <= Key::Divide) || e.Key >= Key::OemSemicolon);
}

/// Null for a damaged one: the preview may have ended in the middle.
Ref<BitmapSource> Lies(const std::string& png) {
    try {
        return Bilddatei::Dekodiere(AlsBytes(png));
    } catch (const Ausnahme&) {
        return nullptr;
    }
}

} // namespace

void Bildflaeche::Aufbau() {
    FrameworkElement::Aufbau();
    Automation().SetRolle(UI::Automation::AutomationRolle::Bild);
    Automation().SetName(u"Vorschau der Seite");
    SetAllowDrop(true);
    SetClipToBounds(true);
    AddHandler(PointerPressedEvent, [this](UIElement&, PointerEventArgs& e) { Druecke(e); });
    AddHandler(PointerMovedEvent, [this](UIElement&, PointerEventArgs& e) { Bewege(e); });
    AddHandler(PointerReleasedEvent, [this](UIElement&, PointerEventArgs& e) { Lasse(e); });
    AddHandler(PointerCaptureLostEvent, [this](UIElement&, PointerEventArgs& e) { FangVerloren(e); });
    AddHandler(PointerWheelChangedEvent, [this](UIElement&, PointerWheelEventArgs& e) {
        if (bild_ && bedienung_)
            Bedient({.Ereignis = u"rad", .Ort = Ort(e.Position), .Rad = e.RadY, .Mod = e.Modifikatoren});
        // Without bedienung_ the wheel stays unhandled, so that a parent can scroll the page.
        e.Handled = bedienung_;
    });
    AddHandler(KeyDownEvent, [this](UIElement&, KeyEventArgs& e) { BeiTaste(e); });
    AddHandler(TextInputEvent, [this](UIElement&, TextInputEventArgs& e) {
        std::u16string text;
        HaengeSkalarAn(text, e.Zeichen);
        // Control characters and delete are left out here: their keys go through BeiTaste.
        if (bedienung_ && e.Zeichen >= u' ' && e.Zeichen != 0x7F)
            Bedient({.Ereignis = u"text", .Text = std::move(text)});
        e.Handled = bedienung_;
    });
    AddHandler(DoubleTappedEvent, [this](UIElement&, TappedEventArgs& e) {
        if (bild_ && !bedienung_)
            Doppelgeklickt(Ort(e.Position));
    });
    AddHandler(DragOverEvent, [this](UIElement&, DragEventArgs& e) {
        e.Wirkung = bild_ && e.Daten->GetData(Format) ? DragDropEffects::Copy : DragDropEffects::None;
        e.Handled = true;
    });
    AddHandler(DropEvent, [this](UIElement&, DragEventArgs& e) {
        if (const auto* typ = Entpacke<std::u16string>(e.Daten->GetData(Format)); typ && bild_)
            Abgelegt(*typ, Ort(e.Position));
        e.Handled = true;
    });
}

// The picture -------------------------------------------------------------------------------

void Bildflaeche::Nimm(const UI::Larix::VorschauBild& bild, double skalierung) {
    if (bild.Kacheln.empty())
        return; // the picture stays
    // Bounds the buffer to 4096 * 4096 pixels and keeps zero out of the divisions in Faktor.
    if (bild.Breite <= 0 || bild.Hoehe <= 0 || bild.Breite > 4096 || bild.Hoehe > 4096)
        return;
    // With the size unchanged the old pixels stay, so tiles need to cover just what is new.
    if (bild.Breite != breite_ || bild.Hoehe != hoehe_)
        pixel_.assign(size_t(bild.Breite) * size_t(bild.Hoehe), 0);
    breite_ = bild.Breite;
    hoehe_ = bild.Hoehe;
    skalierung_ = skalierung;
    for (const auto& kachel : bild.Kacheln) {
        const auto png = VonBase64(kachel.Png);
        const int32_t x = kachel.X, y = kachel.Y;
        // A tile that can't be decoded or starts at a negative place is skipped; the others are
        // still laid in.
        const auto teil = png && x >= 0 && y >= 0 ? Lies(*png) : nullptr;
        if (!teil)
            continue;
        // Cuts off what hangs over the edge: a tile 100 wide at x 60 in a picture 128 wide gives b
        // = 68. One that starts beyond the edge gives 0 or less, and the loop doesn't run.
        const int32_t b = std::min(teil->PixelWidth(), breite_ - x),
                      h = std::min(teil->PixelHeight(), hoehe_ - y);
        for (int32_t zeile = 0; b > 0 && zeile < h; zeile++)
            std::ranges::copy(teil->Pixels().subspan(size_t(zeile) * size_t(teil->PixelWidth()), size_t(b)),
                              pixel_.begin() + ptrdiff_t(y + zeile) * breite_ + x);
    }
    bild_ = BitmapSource::Create(breite_, hoehe_, pixel_, 96, 96);
    SetFocusable(true);
    PassePlatzAn();
    InvalidateVisual();
}

void Bildflaeche::Leere() {
    bild_ = nullptr;
    SetFocusable(false);
    breite_ = hoehe_ = 0; // the next picture begins anew
    PassePlatzAn();
    Umrahme(std::nullopt);
}

void Bildflaeche::SetZoom(std::optional<double> zoom) {
    zoom_ = zoom;
    PassePlatzAn();
    InvalidateVisual();
}

/// A page that isn't made to fit has to be scrolled.
void Bildflaeche::PassePlatzAn() {
    // Screen units for a pixel of the picture. At zoom 1 and scale 2, 800 pixels need 400 + 24. A
    // page that is made to fit gets 0 and so sets no minimum.
    const double f = zoom_ && bild_ ? *zoom_ / skalierung_ : 0;
    SetMinWidth(f > 0 ? breite_ * f + 2 * Rand : 0);
    SetMinHeight(f > 0 ? hoehe_ * f + 2 * Rand : 0);
}

void Bildflaeche::Umrahme(std::optional<Rect> rahmen, bool beweglich) {
    rahmen_ = rahmen;
    beweglich_ = beweglich;
    InvalidateVisual();
}

Point Bildflaeche::Auswahlmitte() const {
    const Rect r = rahmen_.value_or(Rect{0, 0, breite_ / skalierung_, hoehe_ / skalierung_});
    return {r.X + r.Width / 2, r.Y + r.Height / 2};
}

void Bildflaeche::SetBedienung(bool bedienung) {
    bedienung_ = bedienung;
    if (bedienung)
        Focus();
    InvalidateVisual();
}

/// From the page to the screen.
double Bildflaeche::Faktor() const {
    // Returns before the division, as breite_ and hoehe_ are 0 after Leere.
    if (!bild_ || zoom_)
        return zoom_.value_or(1);
    // An element 424 wide leaves 400 for a picture of 1600 pixels at scale 2: 400 * 2 / 1600 =
    // 0.5. The lower bound keeps the factor above 0 in a tiny window, as Ort divides by it; the
    // upper one keeps a small page from being blown up.
    const double breite = ActualWidth() - 2 * Rand, hoehe = ActualHeight() - 2 * Rand;
    return std::clamp(std::min(breite * skalierung_ / breite_, hoehe * skalierung_ / hoehe_), 0.05, 1.0);
}

/// Where the page begins: it stands in the middle.
Point Bildflaeche::Ursprung() const {
    const double f = Faktor() / skalierung_;
    // A page larger than the element begins at 0, or its left and top edges would be cut off.
    return {std::max(std::floor((ActualWidth() - breite_ * f) / 2), 0.0),
            std::max(std::floor((ActualHeight() - hoehe_ * f) / 2), 0.0)};
}

Point Bildflaeche::Ort(Point imFenster) const {
    const Point ort = VomFensterIn(*this, imFenster), anfang = Ursprung();
    return {(ort.X - anfang.X) / Faktor(), (ort.Y - anfang.Y) / Faktor()};
}

/// The frame as it would be after the drag.
Rect Bildflaeche::Gezogen() const {
    Rect r = *rahmen_;
    if (zug_ == Zug::Lage)
        return {r.X + weg_.X, r.Y + weg_.Y, r.Width, r.Height};
    if (zug_ == Zug::Groesse)
        return {r.X, r.Y, std::max(r.Width + weg_.X, 0.0), std::max(r.Height + weg_.Y, 0.0)};
    return r;
}

void Bildflaeche::OnRender(DrawingContext& zeichnung) {
    zeichnung.DrawRectangle(TryFindResource(UI::Themes::Farben::AltFlaeche).value_or(nullptr), nullptr,
                            {0, 0, ActualWidth(), ActualHeight()});
    if (!bild_)
        return;
    const double f = Faktor();
    const Point o = Ursprung();
    const Rect seite{o.X, o.Y, breite_ / skalierung_ * f, hoehe_ / skalierung_ * f};
    zeichnung.DrawImage(bild_, seite);
    const auto rand = TryFindResource(UI::Themes::Farben::KlappRand).value_or(nullptr);
    // Half a unit outwards, so that the line lies around the page and not over it.
    zeichnung.DrawRectangle(nullptr, Neu<Pen>(rand, 1),
                            {seite.X - 0.5, seite.Y - 0.5, seite.Width + 1, seite.Height + 1});
    if (!rahmen_ || bedienung_)
        return;
    const Rect r = Gezogen();
    const auto pinsel = Neu<SolidColorBrush>(Rahmenfarbe);
    zeichnung.DrawRectangle(nullptr, Neu<Pen>(pinsel, 1.5),
                            {o.X + r.X * f, o.Y + r.Y * f, r.Width * f, r.Height * f});
    zeichnung.DrawRectangle(pinsel, nullptr,
                            {o.X + (r.X + r.Width) * f - Griffweite / 2,
                             o.Y + (r.Y + r.Height) * f - Griffweite / 2, Griffweite, Griffweite});
}

// The pointer -------------------------------------------------------------------------------

void Bildflaeche::Druecke(PointerEventArgs& e) {
    if (!bild_ || !fang_.Nimm(e))
        return;
    Focus();
    start_ = Ort(e.Position);
    weg_ = {};
    zug_ = Zug::Keiner;
    gewaehlt_ = false;
    if (bedienung_)
        return Bedient({.Ereignis = u"druecken", .Ort = start_, .Mod = e.Modifikatoren});
    zug_ = Zug::Lage;
    // 8 on the screen are 16 on the page at a factor of 0.5, so the handle is as easy to hit
    // whatever the zoom. It is tested before the frame, because part of it lies outside.
    const double weite = Griffweite / Faktor();
    const Rect r = rahmen_.value_or(Rect{});
    if (rahmen_ && std::abs(start_.X - r.X - r.Width) <= weite &&
        std::abs(start_.Y - r.Y - r.Height) <= weite)
        zug_ = Zug::Groesse;
    else if (!beweglich_ || start_.X < r.X || start_.Y < r.Y || start_.X >= r.X + r.Width ||
             start_.Y >= r.Y + r.Height) {
        gewaehlt_ = true; // so that it can be dragged at once
        // A press outside a movable frame selects right away; one inside waits for Lasse, since it
        // may become a drag. gewaehlt_ keeps Lasse from reporting the same click twice.
        Geklickt(start_);
    }
}

void Bildflaeche::Bewege(PointerEventArgs& e) {
    // The page also gets movements without a button held; a drag needs the capture.
    if (!bild_ || (!fang_.Haelt(e) && !bedienung_))
        return;
    const Point ort = Ort(e.Position);
    if (bedienung_)
        return Bedient({.Ereignis = u"bewegen", .Ort = ort, .Mod = e.Modifikatoren});
    weg_ = {ort.X - start_.X, ort.Y - start_.Y};
    InvalidateVisual();
}

void Bildflaeche::Lasse(PointerEventArgs& e) {
    if (!fang_.Endet(e))
        return;
    fang_.Lasse();
    const Point ort = Ort(e.Position);
    if (bedienung_)
        return Bedient({.Ereignis = u"loslassen", .Ort = ort, .Mod = e.Modifikatoren});
    // Cleared before the callbacks, so that a frame set from there isn't drawn with the old offset
    // on top.
    const Zug zug = std::exchange(zug_, Zug::Keiner);
    const Point weg = std::exchange(weg_, {});
    InvalidateVisual();
    // weg is in page units: 4 at a factor of 0.5 are 2 on the screen, less than 3, and so still a
    // click.
    if (std::hypot(weg.X, weg.Y) * Faktor() < Klickweite) {
        if (!gewaehlt_)
            Geklickt(start_);
    } else if (zug == Zug::Lage)
        Verschoben(weg);
    else if (rahmen_)
        Vergroessert({rahmen_->Width + weg.X, rahmen_->Height + weg.Y});
}

/// Another window has come in between: the button is released somewhere else.
void Bildflaeche::FangVerloren(PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    fang_.Lasse();
    zug_ = Zug::Keiner;
    weg_ = {};
    InvalidateVisual();
    // The page still needs its release, and (-1, -1) lies outside it, so that nothing there counts
    // as clicked.
    if (bedienung_)
        Bedient({.Ereignis = u"loslassen", .Ort = {-1, -1}, .Mod = e.Modifikatoren});
}

// The keyboard ------------------------------------------------------------------------------

void Bildflaeche::BeiTaste(KeyEventArgs& e) {
    // With bedienung_ on, keys that type are left unhandled, so that TextInputEvent brings their
    // characters.
    if (!bedienung_)
        e.Handled = Bearbeitungstaste(e);
    else if (!Tippt(e)) {
        Bedient({.Ereignis = u"taste", .Key = AufzaehlungsText(e.Key), .Mod = e.Modifikatoren});
        e.Handled = true;
    }
}

bool Bildflaeche::Bearbeitungstaste(const KeyEventArgs& e) {
    // Compared as a whole, so Control+Shift+C copies nothing.
    const bool strg = e.Modifikatoren == ModifierKeys::Control,
               umschalt = e.Modifikatoren == ModifierKeys::Shift;
    // A held Delete deletes once: repeats count as handled but do nothing, or they would go on to
    // whatever is selected next.
    if (e.Key == Key::Delete && e.Modifikatoren == ModifierKeys::None)
        return e.Wiederholung || Befiehl(Elementbefehl::Loeschen);
    if ((strg && e.Key == Key::C) || (strg && e.Key == Key::Insert))
        return Copy();
    if ((strg && e.Key == Key::X) || (umschalt && e.Key == Key::Delete))
        return Cut();
    if ((strg && e.Key == Key::V) || (umschalt && e.Key == Key::Insert))
        return Paste();
    return false;
}

bool Bildflaeche::Befiehl(Elementbefehl befehl) {
    // No callback, and false, while input belongs to the page.
    if (!bedienung_)
        Befohlen(befehl);
    return !bedienung_;
}

} // namespace Tervan::Studio::App
