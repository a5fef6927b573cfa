#pragma once

#include "ui/core/CancelEventArgs.h"
#include "ui/core/Thickness.h"
#include "ui/core/eingabe/EingabeEreignis.h"
#include "ui/core/eingabe/TexteingabeZustand.h"
#include "ui/hosts/SystemDarstellung.h"
#include "ui/media/raster/PixelFlaeche.h"

#include "basis/objekte/Ereignis.h"

namespace Tervan::UI::Eingabe {
class Cursor;
}

/// Between the framework and the platform: a host starts the application and makes
/// windows; whatever else a window can do, it says by further interfaces.
namespace Tervan::UI::Hosts {

class Barrierebaum;

using Media::Point;
using Media::Size;
using Raster::PixelFlaeche;
using Raster::PixelRechteck;

enum class WindowState : uint8_t { Normal, Minimized, Maximized, FullScreen };
TERVAN_AUFZAEHLUNG(WindowState, Normal, Minimized, Maximized, FullScreen)

struct FensterOptionen {
    std::u16string Titel;
    double Breite = 800, Hoehe = 600;
    bool ImTaskleiste = true;
    bool NimmtTastatur = true; ///< when it appears
    TERVAN_VERBUND(FensterOptionen, Titel, Breite, Hoehe, ImTaskleiste, NimmtTastatur)

    /// What is no number becomes 800 × 600; each side has from 1 to 100,000 units.
    Size BegrenzteGroesse() const;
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
    FensterAenderungsArt Art = FensterAenderungsArt::Groesse;
    Size Groesse;
    double Skalierung = 1;
    TERVAN_VERBUND(FensterAenderung, Art, Groesse, Skalierung)
};

/// A window of the platform. All events come on its thread.
class IHostWindow : public Objekt {
public:
    Ereignis<const Eingabe::EingabeEreignis&> Eingabe;
    Ereignis<const FensterAenderung&> Geaendert;
    /// The time of a frame in milliseconds.
    Ereignis<int64_t> BildTakt;
    Ereignis<CancelEventArgs&> SchliessenAngefragt;

    /// Of the client area, in units.
    virtual Size Groesse() const = 0;
    virtual double Skalierung() const = 0;
    /// Asks for one BildTakt soon.
    virtual void FordereBildAn() = 0;
    /// For one after so many milliseconds, unless another comes before.
    virtual void FordereBildAnIn(int64_t) { FordereBildAn(); }
    /// Shows parts of the surface; the window may keep it.
    virtual void ZeigeBereiche(std::span<const PixelRechteck> bereiche, const Ref<PixelFlaeche>& flaeche) = 0;

    virtual void Zeige() = 0;
    virtual void SetzeTitel(std::u16string_view titel) = 0;
    virtual void SetzeGroesse(Size groesse) = 0;
    virtual void SetzeZustand(WindowState zustand) = 0;
    virtual void SetzeBesitzer(IHostWindow* besitzer) = 0;
    /// A disabled window takes no input: a dialog in front of it has to be closed first.
    virtual void SetzeAktivierbar(bool aktivierbar) = 0;
    virtual void Aktiviere() = 0;
    virtual void Dispose() = 0;
};

/// Starts the application and makes its windows.
class ITervanHost : public Objekt {
public:
    virtual Ref<IHostWindow> ErzeugeFenster(const FensterOptionen& optionen) = 0;
    /// Runs `anwendungsStart`, then the application; returns when it is over.
    virtual void Starte(const std::function<void()>& anwendungsStart) = 0;
    /// How the user wants programs to look now.
    virtual Hosts::SystemDarstellung SystemDarstellung() const = 0;
    /// Raised when that has changed.
    Ereignis<const Hosts::SystemDarstellung&> DarstellungGeaendert;
};

// What a window may offer besides -------------------------------------------------------

class IHostTexteingabe {
public:
    virtual void SetzeTexteingabe(const Eingabe::TexteingabeZustand& zustand) = 0;

protected:
    ~IHostTexteingabe() = default;
};

class IHostCursor {
public:
    virtual void SetzeCursor(Eingabe::Cursor& cursor) = 0;

protected:
    ~IHostCursor() = default;
};

class IHostLage {
public:
    virtual std::optional<Point> Lage() const = 0;
    virtual void SetzeLage(Point lage) = 0;

protected:
    ~IHostLage() = default;
};

struct Einzuege {
    Thickness Sicher, Tastatur;
    TERVAN_VERBUND(Einzuege, Sicher, Tastatur)

    /// Fitted into a window: left and top win over right and bottom, what is no size is 0.
    Einzuege Begrenzt(Size fenster) const;
};

class IHostEinzuege {
public:
    virtual Hosts::Einzuege Einzuege() const = 0;

protected:
    ~IHostEinzuege() = default;
};

class IHostBarriere {
public:
    /// What assistive programs see of the window; null when it is gone.
    virtual void SetzeBarriere(Barrierebaum* baum) = 0;

protected:
    ~IHostBarriere() = default;
};

class IHostZurueck {
public:
    /// The user wants to go back, and nothing in the window takes it.
    virtual void ZurueckUnbehandelt() = 0;

protected:
    ~IHostZurueck() = default;
};

} // namespace Tervan::UI::Hosts
