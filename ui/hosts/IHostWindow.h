#pragma once

#include "basis/Ereignis.h"
#include "ui/core/eingabe/EingabeEreignis.h"
#include "ui/media/raster/PixelFlaeche.h"

namespace Tervan::UI {

enum class WindowState : uint8_t { Normal, Minimized, Maximized, FullScreen };
TERVAN_AUFZAEHLUNG(WindowState, Normal, Minimized, Maximized, FullScreen)

/// Asks whether something may happen; a handler can refuse.
struct CancelEventArgs {
    bool Cancel = false;
};

} // namespace Tervan::UI

namespace Tervan::UI::Eingabe {
class Cursor;
}

namespace Tervan::UI::Hosts {

/// What a new window begins with; sizes in units of 1/96 inch.
struct FensterOptionen {
    std::u16string Titel;
    double Breite = 800;
    double Hoehe = 600;
    bool ImTaskleiste = true;

    /// A size that a window can have, whatever was asked for.
    Media::Size BegrenzteGroesse() const;
    TERVAN_VERBUND(FensterOptionen, Titel, Breite, Hoehe, ImTaskleiste)
};

enum class FensterAenderungsArt : uint8_t {
    Groesse,
    Skalierung,
    Aktiviert,
    Deaktiviert,
    Minimiert,
    Wiederhergestellt,
    Maximiert,
    Geschlossen,
    Einzuege,
    Verborgen,
    Sichtbar,
    Speicherknapp,
    Vollbild,
    Lage,
};
TERVAN_AUFZAEHLUNG(FensterAenderungsArt, Groesse, Skalierung, Aktiviert, Deaktiviert, Minimiert,
                   Wiederhergestellt, Maximiert, Geschlossen, Einzuege, Verborgen, Sichtbar, Speicherknapp,
                   Vollbild, Lage)

struct FensterAenderung {
    FensterAenderungsArt Art;
    Media::Size Groesse;
    double Skalierung;
    TERVAN_VERBUND(FensterAenderung, Art, Groesse, Skalierung)
};

/// A window of the platform. What else a window can do, it says by the interfaces
/// below, for which its users ask.
class IHostWindow : public Objekt {
    TERVAN_KLASSE(IHostWindow, Objekt, u"Tervan.UI.Hosts")

public:
    Ereignis<const Eingabe::EingabeEreignis&> Eingabe;
    Ereignis<const FensterAenderung&> Geaendert;
    /// One frame may be drawn; the time in milliseconds of the clock that input has, too.
    Ereignis<int64_t> BildTakt;
    /// The user wants to close the window.
    Ereignis<CancelEventArgs&> SchliessenAngefragt;

    /// Of the content, in units of 1/96 inch.
    virtual Media::Size Groesse() const = 0;
    /// Pixels for each unit.
    virtual double Skalierung() const = 0;

    /// Asks for one BildTakt soon.
    virtual void FordereBildAn() = 0;
    /// Shows these parts of the surface, which the window may keep.
    virtual void ZeigeBereiche(std::span<const Raster::PixelRechteck> bereiche,
                               const Ref<Raster::PixelFlaeche>& flaeche) = 0;

    virtual void Zeige() = 0;
    virtual void Aktiviere() = 0;
    virtual void SetzeTitel(const std::u16string& titel) = 0;
    virtual void SetzeGroesse(Media::Size groesse) = 0;
    virtual void SetzeZustand(WindowState zustand) = 0;
    /// The window stays above its owner. Null for none.
    virtual void SetzeBesitzer(IHostWindow* besitzer) = 0;
    /// Without input a window waits for the end of a dialog.
    virtual void SetzeFreigegeben(bool frei) = 0;
    /// Ends the window, which reports Geschlossen.
    virtual void Dispose() = 0;
};

class IHostCursor {
public:
    virtual void SetzeCursor(UI::Eingabe::Cursor& cursor) = 0;

protected:
    ~IHostCursor() = default;
};

class IHostLage {
public:
    virtual bool HatLage() const = 0;
    /// On the screen, in units of 1/96 inch.
    virtual Media::Point Lage() const = 0;
    virtual void SetzeLage(Media::Point ort) = 0;

protected:
    ~IHostLage() = default;
};

} // namespace Tervan::UI::Hosts
