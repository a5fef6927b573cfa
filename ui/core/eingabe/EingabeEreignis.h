#pragma once

#include "basis/objekte/Wert.h"
#include "ui/core/eingabe/Tasten.h"
#include "ui/media/Rect.h"

namespace Tervan::UI::Eingabe {

class DataObject;

enum class EingabeArt : uint8_t {
    ZeigerGedrueckt,
    ZeigerBewegt,
    ZeigerLosgelassen,
    ZeigerRad,
    ZeigerVerlassen,   // the pointer has left the window
    ZeigerAbgebrochen, // the system has taken it away
    TasteGedrueckt,
    TasteLosgelassen,
    Text,
    KompositionBeginn,
    KompositionAenderung,
    KompositionEnde,
    Zurueck,
    AblageDarueber,
    AblageVerlassen,
    AblageAbgelegt,
};
TERVAN_AUFZAEHLUNG(EingabeArt, ZeigerGedrueckt, ZeigerBewegt, ZeigerLosgelassen, ZeigerRad, ZeigerVerlassen,
                   ZeigerAbgebrochen, TasteGedrueckt, TasteLosgelassen, Text, KompositionBeginn,
                   KompositionAenderung, KompositionEnde, Zurueck, AblageDarueber, AblageVerlassen,
                   AblageAbgelegt)

enum class ZeigerArt : uint8_t { Maus, Touch, Stift };
TERVAN_AUFZAEHLUNG(ZeigerArt, Maus, Touch, Stift)

enum class ZeigerTasten : uint8_t { Keine = 0, Links = 1, Rechts = 2, Mitte = 4, X1 = 8, X2 = 16 };
TERVAN_FLAGGEN(ZeigerTasten, Keine, Links, Rechts, Mitte, X1, X2)

/// What may become of things that are dragged.
enum class DragDropEffects : int32_t { None = 0, Copy = 1, Move = 2, Link = 4, All = 7 };
TERVAN_FLAGGEN(DragDropEffects, None, Copy, Move, Link, All)

/// One piece of input as the host reports it. Positions are those of the window;
/// members that a kind does not use keep their defaults.
struct EingabeEreignis {
    EingabeArt Art = EingabeArt::ZeigerGedrueckt;
    int64_t Zeit = 0; // in milliseconds of the clock that frames have, too
    uint32_t ZeigerId = 0;
    Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Maus;
    Media::Point Position;
    ZeigerTasten Tasten = ZeigerTasten::Keine; // held after the event
    ZeigerTasten GeaenderteTaste = ZeigerTasten::Keine;
    float Druck = 0; // from 0 to 1
    double RadX = 0, RadY = 0;
    Eingabe::Key Key = Eingabe::Key::None;
    ModifierKeys Modifikatoren = ModifierKeys::None;
    bool Wiederholung = false;
    char32_t Zeichen = 0;
    std::u16string KompositionsText;
    int32_t KompositionsCursor = 0;
    Ref<DataObject> Daten;
    DragDropEffects Erlaubt = DragDropEffects::None;
    TERVAN_VERBUND(EingabeEreignis, Art, Zeit, ZeigerId, ZeigerArt, Position, Tasten, GeaenderteTaste, Druck,
                   RadX, RadY, Key, Modifikatoren, Wiederholung, Zeichen, KompositionsText,
                   KompositionsCursor, Daten, Erlaubt)

    bool IstZeiger() const { return Art <= EingabeArt::ZeigerAbgebrochen; }

    static constexpr size_t MaxKomposition = 4096;

    static EingabeEreignis Zeiger(EingabeArt art, uint32_t id, Eingabe::ZeigerArt zeigerArt, Media::Point ort,
                                  ZeigerTasten tasten, ZeigerTasten geaendert, ModifierKeys modifikatoren,
                                  int64_t zeit, float druck = 0);
    static EingabeEreignis Rad(uint32_t id, Media::Point ort, double x, double y, ModifierKeys modifikatoren,
                               int64_t zeit);
    static EingabeEreignis Taste(bool gedrueckt, Eingabe::Key key, ModifierKeys modifikatoren,
                                 bool wiederholung, int64_t zeit);
    static EingabeEreignis Text(char32_t zeichen, ModifierKeys modifikatoren, int64_t zeit);
    /// A negative cursor means the end of the text.
    static EingabeEreignis Komposition(EingabeArt art, std::u16string_view text, int32_t cursor,
                                       int64_t zeit);
    static EingabeEreignis Ablage(EingabeArt art, Media::Point ort, Ref<DataObject> daten,
                                  DragDropEffects erlaubt, ModifierKeys modifikatoren, int64_t zeit);
    static EingabeEreignis Zurueck(int64_t zeit);
    std::u16string ToString() const;
};

} // namespace Tervan::UI::Eingabe
