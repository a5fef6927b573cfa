/*
 * Lets a test play user, display and system for a window that exists in memory. Input goes through
 * Sende, which draws a due frame first and then raises the event; changes of the window go through
 * Melde, which updates the fields before it tells the listeners. What was drawn arrives in
 * ZeigeBereiche and is read back as colours, characters or a PNG. The host lists its open windows,
 * and Dispose takes a window off that list.
 */
#include "ui/hosts/HeadlessHost.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/UIElement.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/KeyGesture.h"
#include "ui/hosts/PngSchreiber.h"

namespace Tervan::UI::Hosts {

using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerArt;
using Eingabe::ZeigerTasten;

namespace {

/// What tells of each WindowState.
constexpr FensterAenderungsArt Zustandsarten[] = {
    FensterAenderungsArt::Wiederhergestellt, FensterAenderungsArt::Minimiert, FensterAenderungsArt::Maximiert,
    FensterAenderungsArt::Vollbild};

/// What a key types; 0 for nothing.
char32_t Zeichen(Key taste, ModifierKeys modifikatoren) {
    // With Control, Alt or a mixture of modifiers a key types nothing.
    const bool umschalt = modifikatoren == ModifierKeys::Shift;
    if (!umschalt && modifikatoren != ModifierKeys::None)
        return 0;
    // Both strings follow the order of the keys from `erste` on and must be equally long, since
    // the index is checked against the first alone. Index 1 of the digits is "1", or "!" with
    // Shift. For a key before `erste` the subtraction wraps, but the comparison rejects it.
    auto aus = [&](Key erste, std::string_view ohne, std::string_view mit) -> char32_t {
        const size_t i = size_t(taste) - size_t(erste);
        return taste >= erste && i < ohne.size() ? char32_t((umschalt ? mit : ohne)[i]) : 0;
    };
    if (taste >= Key::A && taste <= Key::Z)
        return char32_t((umschalt ? 'A' : 'a') + int(taste) - int(Key::A));
    if (taste == Key::Space)
        return ' ';
    if (const char32_t ziffer = aus(Key::D0, "0123456789", ")!@#$%^&*("))
        return ziffer;
    if (const char32_t block = aus(Key::NumPad0, "0123456789*+,-./", "0123456789*+,-./"))
        return block;
    return aus(Key::OemSemicolon, ";=,-./`[\\]'", ":+<_>?~{|}\"");
}

/// The key that types a character, or none.
Eingabe::KeyGesture Tippt(char32_t zeichen) {
    // The first match in the order of Key wins, without Shift before with it. This decides for
    // characters such as "*", which two keys type.
    for (Key taste = Key::Space; taste <= Key::OemQuotes; taste = Key(int(taste) + 1))
        for (ModifierKeys modifikatoren : {ModifierKeys::None, ModifierKeys::Shift})
            if (Zeichen(taste, modifikatoren) == zeichen)
                return {taste, modifikatoren};
    return {Key::None};
}

} // namespace

// normal_ copies groesse_, which works because groesse_ is declared before it.
HeadlessFenster::HeadlessFenster(HeadlessHost* host, const FensterOptionen& optionen)
    : host_(host), groesse_(optionen.BegrenzteGroesse()), normal_(groesse_), titel_(optionen.Titel),
      imTaskleiste_(optionen.ImTaskleiste), nimmtTastatur_(optionen.NimmtTastatur) {}

// What a test plays -----------------------------------------------------------------------

// Any step may close the window, and nobody else need hold it: those that go on afterwards keep it alive.

bool HeadlessFenster::Bild(int64_t zeit) {
    // The clock doesn't run backwards: Bild() with its default of 0 draws at the present time.
    zeit_ = std::max(zeit_, zeit);
    // Cleared before drawing, so that a frame requested while this one is drawn stays due for the
    // next call.
    if (!std::exchange(bildOffen_, false))
        return false;
    bereiche_.clear();
    // Listeners may close the window here. Nothing of it is touched afterwards, so it needn't be
    // kept alive.
    BildTakt(zeit_);
    return true;
}

int HeadlessFenster::Bilder(int hoechstens) {
    Lebensbereich leben;
    int anzahl = 0;
    // The clock also moves on in the call that finds nothing to draw: a resting window gives 0
    // frames, yet is 16 ms later.
    while (anzahl < hoechstens && Bild(zeit_ + 16))
        anzahl++;
    return anzahl;
}

void HeadlessFenster::Sende(const EingabeEreignis& e) {
    Lebensbereich leben;
    // A window that can't be activated, as below a modal one, gets no input and draws no frame for
    // it.
    if (!aktivierbar_)
        return;
    if (!Eilig)
        Bild(zeit_);
    // Drawing the frame may have closed the window.
    if (!geschlossen_)
        Eingabe(e);
}

void HeadlessFenster::SendeZeiger(EingabeArt art, Point ort, ZeigerTasten geaendert) {
    // Each kind of pointer has its own id, from 1 on.
    const uint32_t id = 1 + uint32_t(Zeigerart);
    Sende(EingabeEreignis::Zeiger(art, id, Zeigerart, ort, tasten_[size_t(Zeigerart)], geaendert, Gehalten,
                                  zeit_));
}

void HeadlessFenster::Bewege(Point ort) { SendeZeiger(EingabeArt::ZeigerBewegt, ort, ZeigerTasten::Keine); }

void HeadlessFenster::Druecke(Point ort, ZeigerTasten taste) {
    // Noted before sending, so the event already counts this button among those held.
    tasten_[size_t(Zeigerart)] |= taste;
    SendeZeiger(EingabeArt::ZeigerGedrueckt, ort, taste);
}

void HeadlessFenster::Lasse(Point ort) {
    // Releases all the buttons of this pointer in one event: after Links and another one,
    // `geaendert` names both, and none is held any more.
    const ZeigerTasten geaendert = std::exchange(tasten_[size_t(Zeigerart)], ZeigerTasten::Keine);
    SendeZeiger(EingabeArt::ZeigerLosgelassen, ort, geaendert);
}

// If the press closes the window, Sende drops the release.
void HeadlessFenster::Klicke(Point ort, ZeigerTasten taste) {
    Lebensbereich leben;
    Druecke(ort, taste);
    Lasse(ort);
}

void HeadlessFenster::Rolle(Point ort, double raster) {
    Sende(EingabeEreignis::Rad(1, ort, 0, raster, Gehalten, zeit_));
}

void HeadlessFenster::Taste(Eingabe::Key taste, ModifierKeys modifikatoren) {
    Lebensbereich leben;
    Druecke(taste, modifikatoren);
    Lasse(taste, modifikatoren);
}

void HeadlessFenster::Druecke(Eingabe::Key taste, ModifierKeys modifikatoren) {
    Lebensbereich leben;
    modifikatoren = Gehalten | modifikatoren;
    // The exchange gives the key pressed before: A and A again without a release marks the second
    // as repeated.
    const bool wiederholt = std::exchange(taste_, taste) == taste;
    Sende(EingabeEreignis::Taste(true, taste, modifikatoren, wiederholt, zeit_));
    // The text follows its key, as a second event. Modifiers in Gehalten count as well, so a held
    // Control keeps a letter from being typed.
    if (const char32_t zeichen = Zeichen(taste, modifikatoren))
        Sende(EingabeEreignis::Text(zeichen, modifikatoren, zeit_));
}

void HeadlessFenster::Lasse(Eingabe::Key taste, ModifierKeys modifikatoren) {
    taste_ = Eingabe::Key::None;
    Sende(EingabeEreignis::Taste(false, taste, Gehalten | modifikatoren, false, zeit_));
}

void HeadlessFenster::Tippe(std::u16string_view text) {
    Lebensbereich leben;
    // A character without a key, such as "ü", arrives as text alone, with no key event around it.
    for (char32_t zeichen : Skalare(text))
        if (const auto [taste, modifikatoren] = Tippt(zeichen); taste != Eingabe::Key::None)
            Taste(taste, modifikatoren);
        else
            Sende(EingabeEreignis::Text(zeichen, ModifierKeys::None, zeit_));
}

void HeadlessFenster::SetzeSkalierung(double skalierung) {
    if (std::exchange(skalierung_, skalierung) != skalierung)
        Melde(FensterAenderungsArt::Skalierung);
}

void HeadlessFenster::SetzeEinzuege(const Hosts::Einzuege& einzuege) {
    // What counts is how much the insets take from the present size; a difference beyond that
    // isn't reported. They are stored unlimited, because a later size may bring it out.
    const bool neu = einzuege.Begrenzt(groesse_) != einzuege_.Begrenzt(groesse_);
    einzuege_ = einzuege;
    if (neu)
        Melde(FensterAenderungsArt::Einzuege);
}

bool HeadlessFenster::FrageSchliessen() {
    Lebensbereich leben;
    CancelEventArgs frage;
    SchliessenAngefragt(frage);
    // A listener that sets Cancel keeps the window open.
    if (!frage.Cancel)
        Dispose();
    return !frage.Cancel;
}

// What the user sees and hears ------------------------------------------------------------

Point HeadlessFenster::Mitte(const UIElement& element) {
    // A due frame comes first, so that the element's place is up to date.
    Bild(zeit_);
    // The middle of a 40 by 20 element is (20, 10) in its own coordinates, and the transform
    // carries it into the window's.
    return element.LokalZuWurzel().Transform({element.Lage().Width / 2, element.Lage().Height / 2});
}

const PixelFlaeche& HeadlessFenster::Aktuelle() {
    Bild(zeit_);
    if (!flaeche_)
        throw InvalidOperationException(u"The window has never drawn anything.");
    return *flaeche_;
}

Media::Color HeadlessFenster::Farbe(int x, int y) {
    // The surface holds colours multiplied by their alpha; this undoes it, so a test can compare
    // the plain colour.
    const uint32_t argb = PixelFlaeche::Entmultipliziert(Aktuelle().Zeile(y)[x]);
    return {uint8_t(argb >> 24), uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb)};
}

std::string HeadlessFenster::Gesehen() {
    const PixelFlaeche& flaeche = Aktuelle();
    std::string text;
    for (int y = 0; y < flaeche.Hoehe(); y++) {
        for (uint32_t pixel : std::span(flaeche.Zeile(y), size_t(flaeche.Breite()))) {
            // The sum runs from 0 to 765: black gives 0 and "#", a grey of 128 gives 384 / 256 = 1
            // and "o", white gives 2 and ".". Alpha is left out.
            const uint32_t summe = (pixel >> 16 & 0xFF) + (pixel >> 8 & 0xFF) + (pixel & 0xFF);
            text += "#o."[std::min(summe / 256, 2u)];
        }
        text += '\n';
    }
    return text;
}

std::string HeadlessFenster::Vorgelesen() {
    Bild(zeit_);
    return LiesVor();
}

void HeadlessFenster::BehalteBild(std::u16string_view name) {
    // The frame is drawn and the surface demanded just when the variable is set; otherwise a
    // window that has drawn nothing causes no exception here.
    if (const auto ordner = Umgebungsvariable(u"TERVAN_BILDER"))
        SchreibePng(Verbinde(*ordner, u"/", name, u".png"), Aktuelle());
}

// The window ----------------------------------------------------------------------------------

void HeadlessFenster::Melde(FensterAenderungsArt art) {
    Lebensbereich leben;
    // Dispose marks the window as closed before it reports so; that last message must still get
    // through.
    if (geschlossen_ && art != FensterAenderungsArt::Geschlossen)
        return;
    switch (art) {
    case FensterAenderungsArt::Aktiviert:
    case FensterAenderungsArt::Deaktiviert:
        aktiv_ = art == FensterAenderungsArt::Aktiviert;
        break;
    case FensterAenderungsArt::Verborgen:
        besitzer_ = {};
        break;
    default:
        // The position in Zustandsarten is the value of the WindowState, so both must keep the
        // same order. Kinds that aren't listed, such as Groesse, change no state.
        for (size_t i = 0; i < std::size(Zustandsarten); i++)
            if (Zustandsarten[i] == art)
                Wechsle(WindowState(i));
    }
    // Raised after the fields are set, so that listeners read the new state.
    Geaendert({art, groesse_, skalierung_});
    if (art == FensterAenderungsArt::Verborgen) { // the keyboard on the screen goes, too
        tastatur_ = {};
        // This may call Melde once more, for the insets; the safe ones stay.
        SetzeEinzuege({einzuege_.Sicher, {}});
    }
}

/// A minimized window keeps its size for when it comes back.
void HeadlessFenster::Wechsle(WindowState zustand) {
    // The size is kept just on leaving Normal. 800 by 600 maximized becomes 1920 by 1080, stays so
    // when minimized, and goes back to 800 by 600 when restored.
    if (zustand_ == WindowState::Normal)
        normal_ = groesse_;
    zustand_ = zustand;
    if (zustand != WindowState::Minimized)
        groesse_ = zustand == WindowState::Normal ? normal_ : Bildschirm;
}

void HeadlessFenster::ZeigeBereiche(std::span<const PixelRechteck> bereiche,
                                    const Ref<PixelFlaeche>& flaeche) {
    if (!flaeche)
        throw ArgumentNullException(u"flaeche");
    flaeche_ = flaeche;
    // One frame may bring its areas in several calls; Bild empties the list before the next.
    bereiche_.insert(bereiche_.end(), bereiche.begin(), bereiche.end());
}

void HeadlessFenster::SetzeGroesse(Size groesse) {
    Lebensbereich leben;
    // Must be worked out with the old size: the same insets can take a different amount from the
    // new one.
    const Hosts::Einzuege vorher = einzuege_.Begrenzt(groesse_);
    groesse_ = FensterOptionen{.Breite = groesse.Width, .Hoehe = groesse.Height}.BegrenzteGroesse();
    Melde(FensterAenderungsArt::Groesse);
    if (einzuege_.Begrenzt(groesse_) != vorher)
        Melde(FensterAenderungsArt::Einzuege);
}

void HeadlessFenster::SetzeZustand(WindowState zustand) {
    // The upper bound keeps the index within Zustandsarten. Melde then makes the change itself.
    if (zustand != zustand_ && zustand <= WindowState::FullScreen)
        Melde(Zustandsarten[size_t(zustand)]);
}

void HeadlessFenster::Aktiviere() {
    if (!aktiv_)
        Melde(FensterAenderungsArt::Aktiviert);
}

void HeadlessFenster::SetzeTexteingabe(const Eingabe::TexteingabeZustand& zustand) {
    texteingabe_ = zustand;
    // With a height of 0 the plan isn't even asked.
    if (Tastaturhoehe > 0 && tastatur_.Melde(zustand) == Plattform::Tastaturplan::Schritt::Zeige)
        SetzeEinzuege({einzuege_.Sicher, {0, 0, 0, Tastaturhoehe}});
}

void HeadlessFenster::SetzeCursor(Eingabe::Cursor& cursor) { cursor_ = &cursor; }

void HeadlessFenster::SetzeLage(Point lage) {
    if (!HatLage || lage_ == lage)
        return;
    lage_ = lage;
    Melde(FensterAenderungsArt::Lage);
}

void HeadlessFenster::Dispose() {
    if (std::exchange(geschlossen_, true))
        return;
    // Taking the window off the host's list may drop the last reference to it, and the rest still
    // needs the object.
    Ref<HeadlessFenster> halt(this);
    bildOffen_ = false;
    texteingabe_ = {};
    if (host_)
        std::erase_if(host_->fenster_, [&](const auto& fenster) { return fenster.get() == this; });
    // Comes last: listeners find the window closed and no longer among the host's windows.
    Melde(FensterAenderungsArt::Geschlossen);
}

// The host ------------------------------------------------------------------------------------

HeadlessHost::~HeadlessHost() {
    // Windows may outlive the host; without this their Dispose would reach into a host that is
    // gone.
    for (const auto& fenster : fenster_)
        fenster->host_ = nullptr;
}

Ref<IHostWindow> HeadlessHost::ErzeugeFenster(const FensterOptionen& optionen) {
    auto fenster = Neu<HeadlessFenster>(this, optionen);
    fenster_.push_back(fenster);
    // The window is listed before the event, so listeners find it in Fenster(). The local
    // reference holds it even if one of them closes it.
    FensterErzeugt(*fenster);
    return fenster;
}

void HeadlessHost::Starte(const std::function<void()>& anwendungsStart) {
    constexpr int MaxRunden = 1'000;
    if (!anwendungsStart)
        throw ArgumentNullException(u"anwendungsStart");
    // A thread that already has a dispatcher keeps it; just one made here is disposed of at the
    // end.
    Ref<Dispatcher> eigener = Dispatcher::Aktuell() ? nullptr : Dispatcher::Erzeuge();
    Dienste::ITaskleistendienst* const vorher = Dienste::TrayIcon::Dienst();
    Endlich(
        [&] {
            Dienste::TrayIcon::SetDienst(&Taskleiste);
            Anwendung::Starte(anwendungsStart);
            // Works off what the start has queued until a round finds nothing. The limit ends this
            // even if the work keeps queuing more.
            for (int runde = 0; runde < MaxRunden && Dispatcher::Aktuell()->Abarbeiten() > 0; runde++) {
            }
        },
        [&] {
            // If something else has set another service meanwhile, that one stays.
            if (Dienste::TrayIcon::Dienst() == &Taskleiste)
                Dienste::TrayIcon::SetDienst(vorher);
            if (eigener)
                eigener->Dispose();
        });
}

} // namespace Tervan::UI::Hosts
