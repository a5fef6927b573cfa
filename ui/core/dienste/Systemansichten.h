#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "basis/objekte/Ereignis.h"
#include "basis/zahlen/TimeSpan.h"
#include "ui/media/Rect.h"

/// Parts of a window that the system draws: web pages and films.
namespace Tervan::UI::Dienste {

enum class Systemansichtsart : uint8_t { Web, Medien };

class Systemansicht : public Griff {
    TERVAN_KLASSE(Systemansicht, Griff, u"Tervan.UI.Dienste")

public:
    /// Where the view stands in the window, and what of it can be seen.
    virtual void SetzeLage(const Media::Rect& lage, const Media::Rect& ausschnitt, bool sichtbar) = 0;
};

class IHostSystemansichten {
public:
    /// Null when the host has none of the kind.
    virtual Ref<Systemansicht> Erzeuge(Systemansichtsart art) = 0;

protected:
    ~IHostSystemansichten() = default;
};

/// A view is about to go to another page. Any handler may prevent it.
struct WebNavigationArgs {
    const std::u16string Ziel;
    bool Cancel = false;
};

class Webansicht : public Systemansicht {
    TERVAN_KLASSE(Webansicht, Systemansicht, u"Tervan.UI.Dienste")

public:
    Ereignis<WebNavigationArgs&> Navigiert;
    /// The page's address, and whether it is there.
    Ereignis<const std::u16string&, bool> Geladen;
    /// The page says something to the program.
    Ereignis<const std::u16string&> NachrichtEmpfangen;

    virtual void Navigiere(std::u16string_view ziel) = 0;
    virtual void ZeigeHtml(std::u16string_view html) = 0;
    /// Nothing for pages without one.
    virtual std::optional<std::u16string> Titel() const = 0;
};

/// How a picture fills the place that it has.
enum class Medienfuellung : uint8_t { Uniform, UniformToFill, Fill, None };
TERVAN_AUFZAEHLUNG(Medienfuellung, Uniform, UniformToFill, Fill, None)

class Medienansicht : public Systemansicht {
    TERVAN_KLASSE(Medienansicht, Systemansicht, u"Tervan.UI.Dienste")

public:
    struct Wiedergabe {
        double Lautstaerke = 0.5;
        bool Stumm = false;
        double Tempo = 1;
        bool Endlos = false;
        Medienfuellung Fuellung = Medienfuellung::Uniform;
    };

    // All of them raised by Pruefe.
    Ereignis<> Geoeffnet;
    Ereignis<> Ende;
    Ereignis<const std::u16string&> Fehler;

    virtual void Oeffne(std::u16string_view quelle) = 0;
    /// With each frame while a medium opens or plays.
    virtual void Pruefe() = 0;
    virtual void Spiele() = 0;
    virtual void Pausiere() = 0;
    /// Pauses at the beginning.
    virtual void Stoppe() = 0;
    virtual void Setze(const Wiedergabe& wiedergabe) = 0;

    virtual TimeSpan Position() const = 0;
    virtual void SetzePosition(TimeSpan position) = 0;
    /// Known once a medium is open.
    virtual std::optional<TimeSpan> Dauer() const = 0;
};

} // namespace Tervan::UI::Dienste
