/*
 * Reads the user's settings from the display, keeps them current and answers the calls about
 * appearance from them. The constructor subscribes to the root window, looks for the window of the
 * settings manager and reads a first state. Verarbeite then picks out the events that matter,
 * looks for the manager again if it may have come or gone, and reads everything anew. The calls at
 * the end get their state through Anzeige::Oeffne and fall back to defaults when that gives null.
 */
#include "plattform/win32/Vorgaben.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "plattform/win32/Anzeige.h"

#include <charconv>

namespace Tervan::Win32 {

namespace {

/// The settings as bytes, in the order of the machine that wrote them.
class Leser {
public:
    explicit Leser(std::string_view daten)
        : rest_(reinterpret_cast<const uint8_t*>(daten.data()), daten.size()) {}

    // subspan checks nothing itself, so Ausschnitt has to refuse a count beyond the rest before it
    // runs. Lies catches the exception. The result points into the data given to the constructor.
    std::string_view Nimm(size_t anzahl) {
        const auto teil = Ausschnitt(rest_, 0, anzahl);
        rest_ = rest_.subspan(anzahl);
        return AlsZeichen(teil);
    }
    /// Texts are filled up to a multiple of four.
    std::string_view NimmText(size_t laenge) {
        const std::string_view text = Nimm(laenge);
        // A text of 5 bytes is followed by 3 more, one of 8 by none; the outer remainder turns a 4
        // into 0.
        Nimm((4 - laenge % 4) % 4);
        return text;
    }
    template <typename T>
    T NimmZahl() {
        // Loads the bytes as if the highest came first and swaps them if it didn't: 01 00 00 00
        // becomes 0x01000000, then 1. GrossesZuerst therefore has to be set before the first
        // number is read.
        const T wert = BigEndian::Lade<T>(reinterpret_cast<const uint8_t*>(Nimm(sizeof(T)).data()));
        return GrossesZuerst ? wert : BigEndian::Getauscht(wert);
    }
    bool GrossesZuerst = false;

private:
    std::span<const uint8_t> rest_;
};

/// "Xft.dpi: 144" among the lines of the root window's text.
uint32_t LiesDpi(std::string_view vorgaben) {
    constexpr std::string_view Name = "Xft.dpi:";
    size_t ort = vorgaben.find(Name);
    if (ort == vorgaben.npos)
        return 0;
    // from_chars doesn't skip blanks itself. It stops at the first character that is no digit, so
    // "144.5" gives 144; without digits, or with too many, dpi stays 0, which LiesAlles takes for
    // "not set".
    ort = vorgaben.find_first_not_of(" \t", ort + Name.size());
    uint32_t dpi = 0;
    if (ort != vorgaben.npos)
        std::from_chars(vorgaben.data() + ort, vorgaben.data() + vorgaben.size(), dpi);
    return dpi;
}

bool Enthaelt(std::string_view name, std::string_view wort) {
    return Finde(VonUtf8(name), VonUtf8(wort), GrossKlein::Egal) != std::u16string::npos;
}

} // namespace

// A theme can be both dark and of high contrast, as "HighContrastInverse" is.
bool Vorgaben::Stand::IstDunkel() const { return Enthaelt(Thema, "dark") || Enthaelt(Thema, "inverse"); }

bool Vorgaben::Stand::HatHohenKontrast() const {
    return Enthaelt(Thema, "HighContrast") || Enthaelt(Thema, "ContrastHigh");
}

// Cuts words off the end while they are sizes or styles: "Noto Sans Bold 10" loses "10", then
// "Bold", and stops at "Sans".
std::string Vorgaben::Stand::Schriftfamilie() const {
    static constexpr std::string_view stile[] = {"Thin",   "Light", "Regular", "Book",      "Medium",
                                                 "Normal", "Bold",  "Italic",  "Semi-Bold", "Oblique"};
    static constexpr std::string_view stellvertreter[] = {"Sans", "Sans Serif", "sans-serif", "System-ui"};
    auto stehtIn = [](const auto& liste, std::string_view wort) {
        return std::find(std::begin(liste), std::end(liste), wort) != std::end(liste);
    };
    std::string_view familie = Schrift;
    for (;;) {
        const size_t ort = familie.find_last_of(' ');
        const std::string_view wort = familie.substr(ort == familie.npos ? 0 : ort + 1);
        // An empty word counts as a number too, so blanks at the end are cut off as well.
        const bool istZahl = wort.find_first_not_of("0123456789.") == wort.npos;
        // The last word left is kept whatever it is; without this check the loop would never end
        // on a name such as "Bold".
        if (ort == familie.npos || !(istZahl || stehtIn(stile, wort)))
            break;
        familie = familie.substr(0, ort);
    }
    if (familie.ends_with(','))
        familie.remove_suffix(1);
    return std::string(stehtIn(stellvertreter, familie) ? std::string_view() : familie);
}

Vorgaben::Vorgaben(xcb_connection_t* verbindung, const xcb_screen_t& schirm, int schirmnummer)
    : verbindung_(verbindung), wurzel_(schirm.root) {
    // Each screen has a selection of its own: "_XSETTINGS_S0" for the first.
    const std::string auswahl = "_XSETTINGS_S" + std::to_string(schirmnummer);
    LiesAtome(verbindung_, {{"MANAGER", &atome_.MANAGER},
                            {"_XSETTINGS_SETTINGS", &atome_._XSETTINGS_SETTINGS},
                            {auswahl, &atome_.Auswahl}});
    // Changes of the text, and managers that announce themselves.
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    // Subscribes before anything is read, so that a change in between still arrives as an event.
    // This replaces the connection's mask on the root window; other wishes have to be added later,
    // as Beobachte does.
    xcb_change_window_attributes(verbindung_, wurzel_, XCB_CW_EVENT_MASK, &ereignisse);
    SucheVerwalter();
    stand_ = LiesAlles();
}

void Vorgaben::SucheVerwalter() {
    // Becomes 0 when there is no manager; LiesAlles then leaves out its settings.
    verwalter_ = BesitzerDer(verbindung_, atome_.Auswahl);
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    if (verwalter_)
        xcb_change_window_attributes(verbindung_, verwalter_, XCB_CW_EVENT_MASK, &ereignisse);
}

bool Vorgaben::BetrifftUns(const xcb_generic_event_t& ereignis) const {
    switch (ArtVon(ereignis)) {
    case XCB_PROPERTY_NOTIFY: {
        const auto& e = Als<xcb_property_notify_event_t>(ereignis);
        return (e.window == wurzel_ && e.atom == XCB_ATOM_RESOURCE_MANAGER) ||
               (e.window == verwalter_ && e.atom == atome_._XSETTINGS_SETTINGS);
    }
    case XCB_DESTROY_NOTIFY:
        return Als<xcb_destroy_notify_event_t>(ereignis).window == verwalter_;
    case XCB_CLIENT_MESSAGE: {
        const auto& e = Als<xcb_client_message_event_t>(ereignis);
        // Managers of other selections announce themselves with the same message; the second
        // number says which selection it is.
        return e.type == atome_.MANAGER && e.data.data32[1] == atome_.Auswahl;
    }
    default:
        return false;
    }
}

bool Vorgaben::Verarbeite(const xcb_generic_event_t& ereignis) {
    if (!BetrifftUns(ereignis))
        return false;
    // The other kinds that get here mean that a manager came or went. The search has to precede
    // LiesAlles, which reads from verwalter_.
    if (ArtVon(ereignis) != XCB_PROPERTY_NOTIFY)
        SucheVerwalter();
    Stand neuer = LiesAlles();
    if (neuer == stand_)
        return false;
    stand_ = std::move(neuer);
    return true;
}

Vorgaben::Stand Vorgaben::LiesAlles() const {
    // Starts from the defaults, so a setting that has been taken away falls back. The manager is
    // read after the root window's text, and its resolution wins.
    Stand stand;
    if (auto text = LiesEigenschaft(verbindung_, wurzel_, XCB_ATOM_RESOURCE_MANAGER))
        if (const uint32_t dpi = LiesDpi(Inhalt(*text)))
            stand.Dpi = dpi;
    if (verwalter_)
        if (auto daten = LiesEigenschaft(verbindung_, verwalter_, atome_._XSETTINGS_SETTINGS))
            Lies(Inhalt(*daten), stand);
    stand.Dpi = std::clamp(stand.Dpi, 24u, 1536u); // from a quarter to sixteen times the usual
    return stand;
}

// A run of entries, each with kind, name, serial number and value. When the data ends too early,
// the exception leaves the loop, and what was read until then stays in `stand`.
void Vorgaben::Lies(std::string_view daten, Stand& stand) try {
    enum Art : uint8_t { Zahl, Text, Farbe };
    Leser leser(daten);
    leser.GrossesZuerst = leser.Nimm(4)[0] != 0;
    leser.Nimm(4); // how often they have changed
    // A count that is far too high does no harm to the loop's end: each round takes at least 12
    // bytes, until none are left.
    for (uint32_t rest = leser.NimmZahl<uint32_t>(); rest > 0; rest--) {
        const auto art = uint8_t(leser.Nimm(2)[0]);
        const std::string_view name = leser.NimmText(leser.NimmZahl<uint16_t>());
        leser.Nimm(4); // when it last changed
        if (art == Text) {
            const std::string_view wert = leser.NimmText(leser.NimmZahl<uint32_t>());
            if (name == "Net/ThemeName")
                stand.Thema = wert;
            if (name == "Gtk/FontName")
                stand.Schrift = wert;
        } else if (art == Zahl) {
            const auto wert = int32_t(leser.NimmZahl<uint32_t>());
            constexpr int JeDpi = 1024;
            // The unit is 1/1024 dpi, rounded to the nearest: 147456 gives 144. Adding as unsigned
            // keeps the largest values from overflowing.
            if (name == "Xft/DPI" && wert >= JeDpi) // a negative one stands for "as usual"
                stand.Dpi = (uint32_t(wert) + JeDpi / 2) / JeDpi;
            if (name == "Gtk/EnableAnimations")
                stand.Bewegung = wert != 0;
        } else {
            // A colour has four numbers of two bytes. They aren't used, but must be skipped for
            // the next entry to start at the right place.
            leser.Nimm(8);
        }
    }
} catch (const ArgumentOutOfRangeException&) { // cut off
}

// The calls ---------------------------------------------------------------------------

namespace {

const Vorgaben::Stand& Einstellungen() {
    // Static, because the function returns a reference that has to outlive the call.
    static const Vorgaben::Stand keine;
    Anzeige* anzeige = Anzeige::Oeffne(); // the look is asked for before the first window
    return anzeige ? anzeige->Einstellungen() : keine;
}

Erscheinung::Stand Aussehen() {
    Anzeige* anzeige = Anzeige::Oeffne();
    return anzeige ? anzeige->Aussehen() : Erscheinung::Stand();
}

/// What the user says of all programs, or else the theme.
std::optional<bool> WillDunkel() {
    const Vorgaben::Stand& stand = Einstellungen();
    // An explicit wish wins over the theme's name. With neither, the empty value goes back and
    // means "unknown".
    if (const auto dunkel = Aussehen().Dunkel; dunkel || stand.Thema.empty())
        return dunkel;
    return stand.IstDunkel();
}

} // namespace

std::optional<uint32_t> RegGetValueW(std::u16string_view name) {
    // The registry's value asks for light, hence the negation below: dark gives 0, light gives 1,
    // and unknown or another name gives nothing.
    const auto dunkel = name == u"AppsUseLightTheme" ? WillDunkel() : std::nullopt;
    return dunkel ? std::optional<uint32_t>(!*dunkel) : std::nullopt;
}

std::optional<uint32_t> DwmGetColorizationColor() { return Aussehen().Akzent; }

std::u16string GetMessageFontW() { return VonUtf8(Einstellungen().Schriftfamilie()); }

bool SystemParametersInfoW(int was) {
    const Vorgaben::Stand& stand = Einstellungen();
    // Whatever isn't the question about contrast is answered with the one about animations.
    return was == SPI_GETHIGHCONTRAST ? stand.HatHohenKontrast() : stand.Bewegung;
}

// Desktops don't tell the colours of their schemes; there is a light one and a dark one.
uint32_t GetSysColor(int index) {
    const bool dunkel = WillDunkel().value_or(false);
    // The text is the inverse of the ground; the mask keeps the top byte 0.
    const uint32_t grund = dunkel ? 0x000000 : 0xFFFFFF, schrift = ~grund & 0xFFFFFF;
    switch (index) {
    case COLOR_WINDOW:
    case COLOR_BTNFACE:
    case COLOR_HIGHLIGHTTEXT:
        return grund;
    case COLOR_HIGHLIGHT:
        // Blue is the highest byte here, so this is a light blue on black and a dark blue on
        // white.
        return dunkel ? 0xFFC060 : 0xA04000;
    case COLOR_HOTLIGHT:
        return dunkel ? 0xFFD080 : 0xC00000;
    case COLOR_GRAYTEXT:
        return dunkel ? 0xA0A0A0 : 0x606060;
    default:
        return schrift;
    }
}

} // namespace Tervan::Win32
