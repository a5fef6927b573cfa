#pragma once

#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Wert.h"

#include <functional>

namespace Tervan::UI {
class IEnumerable;
class IList;
struct NotifyCollectionChangedEventArgs;
} // namespace Tervan::UI

namespace Tervan::UI::Controls {

class Sortierlauf;

enum class ZeilenZustand : uint8_t {
    Leer,       // there is no such row
    Ausstehend, // the source has yet to bring it
    Vorhanden,
    Fehlerhaft, // reading it failed
};
TERVAN_AUFZAEHLUNG(ZeilenZustand, Leer, Ausstehend, Vorhanden, Fehlerhaft)

enum class ZeilenAenderungsArt : uint8_t {
    Neu, // read everything again
    Eingefuegt,
    Entfernt,
    Ersetzt,
    Geladen, // rows that were pending have come
    Bewegt,
};
TERVAN_AUFZAEHLUNG(ZeilenAenderungsArt, Neu, Eingefuegt, Entfernt, Ersetzt, Geladen, Bewegt)

struct ZeilenAenderung {
    ZeilenAenderungsArt Art = ZeilenAenderungsArt::Neu;
    int32_t Index = 0, Anzahl = 0;
    int32_t Ziel = 0; // of the one row that has moved
    TERVAN_VERBUND(ZeilenAenderung, Art, Index, Anzahl, Ziel)
    /// Where a row stands afterwards; -1 when it is gone.
    int32_t Danach(int32_t zeile) const;
};

using Zeilenverbleib = std::function<int32_t(int32_t vorher)>;

/// A list that can tell where its items have gone while it tells that everything is to be read again.
class IUmstellbar {
public:
    virtual Zeilenverbleib Verbleib() const = 0;

protected:
    ~IUmstellbar() = default;
};

/// Where a data grid gets its rows from. It may be of any length: the grid reads only what it shows.
class Zeilenquelle : public Objekt {
    TERVAN_KLASSE(Zeilenquelle, Objekt, u"Tervan.UI.Controls")

public:
    struct Zeile {
        ZeilenZustand Zustand = ZeilenZustand::Leer;
        Ref<Objekt> Element = nullptr; // only of a row that is there
    };

    virtual int32_t Anzahl() const = 0;
    virtual Zeile Zustand(int32_t index) const = 0;
    /// These rows will be needed soon. Who loads them on request tells when they have come.
    virtual void Fordere(int32_t /*von*/, int32_t /*anzahl*/) {}
    /// Stops listening to whatever the rows come from.
    virtual void Trenne() {}

    /// Raised after each change, on any thread.
    Ereignis<const ZeilenAenderung&> Geaendert;
    /// While it tells that everything is to be read again: where a row of before now stands, or -1. Empty
    /// when nobody knows.
    virtual Zeilenverbleib Verbleib() const { return {}; }

protected:
    /// A handler that fails doesn't keep the others from being called.
    void MeldeAenderung(const ZeilenAenderung& aenderung);
};

/// The items of a list, with its changes. A list that changes on other threads hands out what was read
/// before, or is read and changed under a lock of its own.
class Listenquelle final : public Zeilenquelle {
    TERVAN_KLASSE(Listenquelle, Zeilenquelle, u"Tervan.UI.Controls")

public:
    explicit Listenquelle(Ref<IList> liste);
    const Ref<IList>& Liste() const { return liste_; }

    int32_t Anzahl() const override;
    Zeile Zustand(int32_t index) const override;
    void Trenne() override;
    Zeilenverbleib Verbleib() const override;
    /// For a list that doesn't tell of its changes: it has changed.
    void Neugelesen();

protected:
    void Aufbau() override;

private:
    void ListeGeaendert(IEnumerable& liste, const NotifyCollectionChangedEventArgs& e);

    const Ref<IList> liste_;
    mutable int32_t letzteAnzahl_ = 0;
    std::atomic<bool> meldetSelbst_ = false; // it has told of a change at least once
};

} // namespace Tervan::UI::Controls
