#pragma once

#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

/// The signs that controls share, drawn on a square of 16 units for PathIcon. Each is one object for the life
/// of the process.
struct Symbole {
    using Symbol = const Ref<Media::PathGeometry>&;
    static Symbol Haken();
    static Symbol Schliessen();
    static Symbol Plus();
    static Symbol Minus();
    static Symbol Maximieren();
    static Symbol Wiederherstellen();
    static Symbol ChevronOben();
    static Symbol ChevronUnten();
    static Symbol ChevronLinks();
    static Symbol ChevronRechts();
    static Symbol PfeilLinks();
    static Symbol PfeilRechts();
    static Symbol Suche();
    static Symbol Menue();
    static Symbol Info();
    static Symbol Warnung();
    static Symbol Fehler();
    static Symbol Frage();
    static Symbol Schild();
    static Symbol Ordner();
    static Symbol Datei();
    static Symbol Anheften();
    static Symbol Speichern();
    static Symbol Loeschen();
    static Symbol Bearbeiten();
    static Symbol Kopieren();
    static Symbol Aktualisieren();
    static Symbol Startseite();
    static Symbol Stern();
    static Symbol Kalender();
    static Symbol Uhr();
    static Symbol SternUmriss();
    static Symbol SternHalb();
    struct Benanntes {
        std::u16string_view Name;
        Ref<Media::PathGeometry> Symbol;
    };
    /// Those that can be chosen by their names.
    static std::span<const Benanntes> Alle();
    /// Whether it points to where the text goes, and turns round with it.
    static bool HatRichtung(const Media::PathGeometry* symbol);
};

} // namespace Tervan::UI::Controls
