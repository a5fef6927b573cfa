#pragma once

#include "basis/objekte/Aufzaehlung.h"

/// The words of accessibility. Their numbers reach assistive programs.
namespace Tervan::UI::Automation {

enum class AutomationRolle : uint8_t {
    Keine,
    Fenster,
    Gruppe,
    Text,
    Schaltflaeche,
    Kontrollkaestchen,
    Optionsfeld,
    Eingabefeld,
    Liste,
    Listeneintrag,
    Baum,
    Baumeintrag,
    Registerkarte,
    Menue,
    Menueeintrag,
    Bildlaufleiste,
    Schieberegler,
    Fortschritt,
    Bild,
    QuickInfo,
    Kombinationsfeld,
    Umschaltflaeche,
    Schalter,
    Drehfeld,
    Registerliste,
    Menueleiste,
    Trennlinie,
    Bildlaufbereich,
    Kennwortfeld,
    Tabelle,
    Tabellenzeile,
    Tabellenzelle,
    Spaltenkopf,
    Verweis,
    Teiler,
    Dialog,
    Kalender,
    Datumsfeld,
    Teilknopf,
    Suchfeld,
    Optionsgruppe,
    Werkzeugleiste,
    Statusleiste,
    Benachrichtigung,
};
TERVAN_AUFZAEHLUNG(AutomationRolle, Keine, Fenster, Gruppe, Text, Schaltflaeche, Kontrollkaestchen,
                   Optionsfeld, Eingabefeld, Liste, Listeneintrag, Baum, Baumeintrag, Registerkarte, Menue,
                   Menueeintrag, Bildlaufleiste, Schieberegler, Fortschritt, Bild, QuickInfo,
                   Kombinationsfeld, Umschaltflaeche, Schalter, Drehfeld, Registerliste, Menueleiste,
                   Trennlinie, Bildlaufbereich, Kennwortfeld, Tabelle, Tabellenzeile, Tabellenzelle,
                   Spaltenkopf, Verweis, Teiler, Dialog, Kalender, Datumsfeld, Teilknopf, Suchfeld,
                   Optionsgruppe, Werkzeugleiste, Statusleiste, Benachrichtigung)

/// The first three follow from the element; what is stored of them doesn't count.
enum class AutomationZustand : uint16_t {
    Keiner = 0,
    Aktiv = 1,
    Fokussierbar = 2,
    Fokussiert = 4,
    Ausgewaehlt = 8,
    Angekreuzt = 16,
    Unbestimmt = 32,
    Aufgeklappt = 64,
    Schreibgeschuetzt = 128,
    Mehrzeilig = 256,
    Mehrfachauswahl = 512,
    HatPopup = 1024,
    Editierbar = 2048,
};
TERVAN_FLAGGEN(AutomationZustand, Keiner, Aktiv, Fokussierbar, Fokussiert, Ausgewaehlt, Angekreuzt,
               Unbestimmt, Aufgeklappt, Schreibgeschuetzt, Mehrzeilig, Mehrfachauswahl, HatPopup, Editierbar)

enum class AutomationAktionen : uint8_t {
    Keine = 0,
    Ausloesen = 1,
    Umschalten = 2,
    AufZuklappen = 4,
    Auswaehlen = 8,
    WertSetzen = 16,
    Blaettern = 32,
};
TERVAN_FLAGGEN(AutomationAktionen, Keine, Ausloesen, Umschalten, AufZuklappen, Auswaehlen, WertSetzen,
               Blaettern)

/// How urgently changes are read out.
enum class AutomationLiveSetting : uint8_t { Off, Polite, Assertive };
TERVAN_AUFZAEHLUNG(AutomationLiveSetting, Off, Polite, Assertive)

enum class AutomationOrientation : uint8_t { None, Horizontal, Vertical };
TERVAN_AUFZAEHLUNG(AutomationOrientation, None, Horizontal, Vertical)

enum class ExpandCollapseState : uint8_t { Collapsed, Expanded, PartiallyExpanded, LeafNode };
TERVAN_AUFZAEHLUNG(ExpandCollapseState, Collapsed, Expanded, PartiallyExpanded, LeafNode)

enum class ToggleState : uint8_t { Off, On, Indeterminate };
TERVAN_AUFZAEHLUNG(ToggleState, Off, On, Indeterminate)

enum class ScrollAmount : uint8_t {
    LargeDecrement,
    SmallDecrement,
    NoAmount,
    LargeIncrement,
    SmallIncrement
};
TERVAN_AUFZAEHLUNG(ScrollAmount, LargeDecrement, SmallDecrement, NoAmount, LargeIncrement, SmallIncrement)

/// What an element can let assistive programs do with it.
enum class PatternInterface : uint8_t {
    Invoke,
    Selection,
    Value,
    RangeValue,
    Scroll,
    ExpandCollapse,
    Grid,
    GridItem,
    SelectionItem,
    Text,
    Toggle,
    ScrollItem,
    Table,
    TableItem,
    Transform,
};
TERVAN_AUFZAEHLUNG(PatternInterface, Invoke, Selection, Value, RangeValue, Scroll, ExpandCollapse, Grid,
                   GridItem, SelectionItem, Text, Toggle, ScrollItem, Table, TableItem, Transform)

} // namespace Tervan::UI::Automation
