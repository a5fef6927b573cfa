/*
 * Holds the path data of the shared signs and hands each out as one parsed geometry. The macro
 * gives every sign a function with a local static, so parsing happens on the first call and later
 * calls return a reference to the same object. Alle pairs some of the signs with names, and
 * HatRichtung recognises signs by comparing pointers. Both rest on there being a single object for
 * each sign: a second geometry parsed from the same data would look alike but would not be
 * recognised.
 */
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

// Each is read when it is first needed.
#define TERVAN_SYMBOL(Name, Daten)                                                                           \
    Symbole::Symbol Symbole::Name() {                                                                        \
        static const auto symbol = Media::PathGeometry::Parse(Daten);                                        \
        return symbol;                                                                                       \
    }
TERVAN_SYMBOL(Haken, u"M2.3 8.6L3.4 7.5L6.2 10.3L12.6 3.9L13.7 5L6.2 12.5Z")
TERVAN_SYMBOL(
    Schliessen,
    u"M3.5 2.4L8 6.9L12.5 2.4L13.6 3.5L9.1 8L13.6 12.5L12.5 13.6L8 9.1L3.5 13.6L2.4 12.5L6.9 8L2.4 3.5Z")
TERVAN_SYMBOL(Plus, u"M7.25 2h1.5v5.25H14v1.5H8.75V14h-1.5V8.75H2v-1.5h5.25Z")
TERVAN_SYMBOL(Minus, u"M2 7.25h12v1.5H2Z")
TERVAN_SYMBOL(Maximieren, u"M2.5 2.5H13.5V13.5H2.5Z M4 4V12H12V4Z")
TERVAN_SYMBOL(Wiederherstellen, u"M5 2.5H13.5V11H12V4H5Z M2.5 5H11V13.5H2.5Z M4 6.5V12H9.5V6.5Z")
TERVAN_SYMBOL(ChevronOben, u"M8 4.4L14.1 10.5L13 11.6L8 6.6L3 11.6L1.9 10.5Z")
TERVAN_SYMBOL(ChevronUnten, u"M8 11.6L1.9 5.5L3 4.4L8 9.4L13 4.4L14.1 5.5Z")
TERVAN_SYMBOL(ChevronLinks, u"M4.4 8L10.5 1.9L11.6 3L6.6 8L11.6 13L10.5 14.1Z")
TERVAN_SYMBOL(ChevronRechts, u"M11.6 8L5.5 14.1L4.4 13L9.4 8L4.4 3L5.5 1.9Z")
TERVAN_SYMBOL(PfeilLinks, u"M2 8L7 3L8.06 4.06L4.87 7.25H14V8.75H4.87L8.06 11.94L7 13Z")
TERVAN_SYMBOL(PfeilRechts, u"M14 8L9 13L7.94 11.94L11.13 8.75H2V7.25H11.13L7.94 4.06L9 3Z")
TERVAN_SYMBOL(Suche, u"M6.5 1.5A5 5 0 1 1 6.5 11.5A5 5 0 1 1 6.5 1.5Z M6.5 3A3.5 3.5 0 1 0 6.5 10A3.5 3.5 0 "
                     u"1 0 6.5 3Z M10.1 9.04L14.53 13.47L13.47 14.53L9.04 10.1Z")
TERVAN_SYMBOL(Menue, u"M2 3.25h12v1.5H2Z M2 7.25h12v1.5H2Z M2 11.25h12v1.5H2Z")
TERVAN_SYMBOL(Info, u"M8 1.5A6.5 6.5 0 1 1 8 14.5A6.5 6.5 0 1 1 8 1.5Z M8 3A5 5 0 1 0 8 13A5 5 0 1 0 8 3Z M8 "
                    u"4.1A0.9 0.9 0 1 1 8 5.9A0.9 0.9 0 1 1 8 4.1Z M7.25 7h1.5v4.5h-1.5Z")
TERVAN_SYMBOL(Warnung, u"M8 1.5L15 14H1Z M8 4.6L3.6 12.5H12.4Z M7.3 6.5h1.4v3.5H7.3Z M8 10.6A0.8 0.8 0 1 1 8 "
                       u"12.2A0.8 0.8 0 1 1 8 10.6Z")
TERVAN_SYMBOL(Fehler,
              u"M8 1.5A6.5 6.5 0 1 1 8 14.5A6.5 6.5 0 1 1 8 1.5Z M8 3A5 5 0 1 0 8 13A5 5 0 1 0 8 3Z M5.6 "
              u"4.5L8 6.9L10.4 4.5L11.5 5.6L9.1 8L11.5 10.4L10.4 11.5L8 9.1L5.6 11.5L4.5 10.4L6.9 8L4.5 5.6Z")
TERVAN_SYMBOL(Frage, u"M8 1.5A6.5 6.5 0 1 1 8 14.5A6.5 6.5 0 1 1 8 1.5Z M8 3A5 5 0 1 0 8 13A5 5 0 1 0 8 3Z "
                     u"M5.6 6.1A2.4 2.4 0 0 1 10.4 6.1C10.4 7.9 8.75 8.3 8.75 9.5V9.9H7.25V9.1C7.25 7.8 9.1 "
                     u"7.6 9.1 6.1A1.1 1.1 0 0 0 6.9 6.1Z M8 10.9A0.8 0.8 0 1 1 8 12.5A0.8 0.8 0 1 1 8 10.9Z")
TERVAN_SYMBOL(Schild, u"M8 1L14 3V8C14 11.4 11.6 13.9 8 15C4.4 13.9 2 11.4 2 8V3Z M8 2.6L3.6 4.1V8C3.6 10.5 "
                      u"5.3 12.3 8 13.3C10.7 12.3 12.4 10.5 12.4 8V4.1Z M7.25 4.8h1.5v4.6h-1.5Z M8 10.3A0.85 "
                      u"0.85 0 1 1 8 12A0.85 0.85 0 1 1 8 10.3Z")
TERVAN_SYMBOL(Ordner, u"M1.5 3.5H6L7.5 5H14.5V13H1.5Z M3 6.5V11.5H13V6.5Z")
TERVAN_SYMBOL(Datei, u"M3 1.5H9.5L13 5V14.5H3Z M4.5 3V13H11.5V6H8.5V3Z")
TERVAN_SYMBOL(Anheften, u"M10 1.5L14.5 6L13.4 7.1L12.6 6.3L9.8 9.1L10.3 12.2L9.2 13.3L6.5 10.6L2.6 14.5L1.5 "
                        u"13.4L5.4 9.5L2.7 6.8L3.8 5.7L6.9 6.2L9.7 3.4L8.9 2.6Z")
TERVAN_SYMBOL(Speichern,
              u"M2 2H11.5L14 4.5V14H2Z M3.5 3.5V12.5H12.5V5.1L10.9 3.5Z M5 3.5H10V6.5H5Z M5 9H11V12.5H5Z")
TERVAN_SYMBOL(Loeschen,
              u"M2 3.5H14V5H2Z M6 1.5h4v2h-4Z M3.5 5H12.5L11.7 14.5H4.3Z M5 6.5L5.6 13H10.4L11 6.5Z")
TERVAN_SYMBOL(Bearbeiten, u"M11 1.9L14.1 5L5.5 13.6L1.9 14.1L2.4 10.5Z")
TERVAN_SYMBOL(Kopieren, u"M5 1.5H14.5V11H13V3H5Z M1.5 4.5H11.5V14.5H1.5Z M3 6V13H10V6Z")
TERVAN_SYMBOL(Aktualisieren, u"M13.5 8A5.5 5.5 0 1 1 11.89 4.11L10.83 5.17A4 4 0 1 0 12 8Z M9.5 1.8H14V6.3Z")
TERVAN_SYMBOL(Startseite,
              u"M8 1.5L15 8L13.9 9.1L13 8.3V14.5H3V8.3L2.1 9.1L1 8Z M4.5 7V13H6.75V9.5H9.25V13H11.5V7L8 3.7Z")
TERVAN_SYMBOL(Stern, u"M8 1.6L9.7 6.05L14.47 6.3L10.76 9.3L12 13.9L8 11.3L4 13.9L5.24 9.3L1.53 6.3L6.3 6.05Z")
TERVAN_SYMBOL(Kalender,
              u"M3 2.5H13A1.5 1.5 0 0 1 14.5 4V13A1.5 1.5 0 0 1 13 14.5H3A1.5 1.5 0 0 1 1.5 13V4A1.5 1.5 0 0 "
              u"1 3 2.5Z M3 6V13H13V6Z M4.5 1H6V3.5H4.5Z M10 1H11.5V3.5H10Z M4.25 7.5H6.25V9.5H4.25Z M7 "
              u"7.5H9V9.5H7Z M9.75 7.5H11.75V9.5H9.75Z M4.25 10.5H6.25V12.5H4.25Z M7 10.5H9V12.5H7Z")
TERVAN_SYMBOL(Uhr, u"M8 1.5A6.5 6.5 0 1 1 7.99 1.5Z M8 2.75A5.25 5.25 0 1 0 8.01 2.75Z M7.4 4H8.6V7.7L11.1 "
                   u"9.6L10.4 10.6L7.4 8.3Z")
TERVAN_SYMBOL(SternUmriss,
              u"M8 1.6L9.7 6.05L14.47 6.3L10.76 9.3L12 13.9L8 11.3L4 13.9L5.24 9.3L1.53 6.3L6.3 6.05Z M6.84 "
              u"6.71L3.6 6.88L6.12 8.92L5.28 12.04L8 10.28L10.72 12.04L9.88 8.92L12.4 6.88L9.16 6.71L8 3.68Z")
TERVAN_SYMBOL(SternHalb, u"M8 1.6L9.7 6.05L14.47 6.3L10.76 9.3L12 13.9L8 11.3L4 13.9L5.24 9.3L1.53 6.3L6.3 "
                         u"6.05Z M6.84 6.71L3.6 6.88L6.12 8.92L5.28 12.04L8 10.28L10.72 12.04L9.88 8.92L12.4 "
                         u"6.88L9.16 6.71L8 3.68Z M8 1.6L8 11.3L4 13.9L5.24 9.3L1.53 6.3L6.3 6.05Z")
#undef TERVAN_SYMBOL

std::span<const Symbole::Benanntes> Symbole::Alle() {
    // The first call parses whatever signs of this table have not been used yet. The entries hold
    // the same objects that the functions return, so a sign chosen by name still passes the
    // pointer test in HatRichtung. Not every sign is here: Frage, Schild, Anheften, Kalender, Uhr,
    // SternUmriss and SternHalb can be had only through their functions. A new sign stays without
    // a name until it is entered here.
    static const Benanntes alle[] = {
        {u"Haken", Haken()},
        {u"Schliessen", Schliessen()},
        {u"Plus", Plus()},
        {u"Minus", Minus()},
        {u"ChevronOben", ChevronOben()},
        {u"ChevronUnten", ChevronUnten()},
        {u"ChevronLinks", ChevronLinks()},
        {u"ChevronRechts", ChevronRechts()},
        {u"PfeilLinks", PfeilLinks()},
        {u"PfeilRechts", PfeilRechts()},
        {u"Suche", Suche()},
        {u"Menue", Menue()},
        {u"Info", Info()},
        {u"Warnung", Warnung()},
        {u"Fehler", Fehler()},
        {u"Ordner", Ordner()},
        {u"Datei", Datei()},
        {u"Speichern", Speichern()},
        {u"Loeschen", Loeschen()},
        {u"Bearbeiten", Bearbeiten()},
        {u"Kopieren", Kopieren()},
        {u"Aktualisieren", Aktualisieren()},
        {u"Startseite", Startseite()},
        {u"Stern", Stern()},
        {u"Maximieren", Maximieren()},
        {u"Wiederherstellen", Wiederherstellen()},
    };
    // The span points into the static table and so stays valid after the call.
    return alle;
}

// PathIcon asks this when MirrorInRightToLeft is left open. A sign that is missing from the list
// keeps its shape in text that runs from right to left, and so does a geometry that an application
// has made itself.
bool Symbole::HatRichtung(const Media::PathGeometry* symbol) {
    // Null has no direction. SternHalb belongs here because its third outline covers the half left
    // of x = 8, which must change sides with the text. ChevronOben and ChevronUnten are
    // symmetrical about that line and would look the same when mirrored.
    return symbol &&
           (symbol == ChevronLinks().get() || symbol == ChevronRechts().get() ||
            symbol == PfeilLinks().get() || symbol == PfeilRechts().get() || symbol == SternHalb().get());
}

} // namespace Tervan::UI::Controls
