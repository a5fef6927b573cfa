#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "basis/objekte/Wert.h"

/// What a window's host can do for its user beyond showing pictures. Controls find
/// the services on the input manager of their window; a host may lack any of them.
namespace Tervan::UI::Dienste {

/// A file that the user has chosen or dropped.
class Datei : public Objekt {
    TERVAN_KLASSE(Datei, Objekt, u"Tervan.UI.Dienste")

public:
    /// Full; empty for files that have none.
    virtual std::u16string Pfad() const = 0;
    std::u16string ToString() const override;
};

class Pfaddatei final : public Datei {
    TERVAN_KLASSE(Pfaddatei, Datei, u"Tervan.UI.Dienste")

public:
    explicit Pfaddatei(std::u16string_view pfad);
    std::u16string Pfad() const override { return pfad_; }

private:
    const std::u16string pfad_;
};

class Ordner : public Objekt {
    TERVAN_KLASSE(Ordner, Objekt, u"Tervan.UI.Dienste")

public:
    virtual std::u16string Name() const = 0;
    std::u16string ToString() const override { return Name(); }
};

class Pfadordner final : public Ordner {
    TERVAN_KLASSE(Pfadordner, Ordner, u"Tervan.UI.Dienste")

public:
    explicit Pfadordner(std::u16string_view pfad);
    const std::u16string& Pfad() const { return pfad_; }
    /// The last part of the path; for the root the path itself.
    std::u16string Name() const override;

private:
    const std::u16string pfad_;
};

/// One entry of the filter in an open dialog.
struct Dateityp {
    std::u16string Name;
    std::vector<std::u16string> Muster; // such as u"*.larix"
    TERVAN_VERBUND(Dateityp, Name, Muster)
};

struct DateiOeffnenOptionen {
    std::u16string Titel;
    bool Mehrfach = false;
    std::vector<Dateityp> Dateitypen;
    std::u16string Startpfad;
    TERVAN_VERBUND(DateiOeffnenOptionen, Titel, Mehrfach, Dateitypen, Startpfad)

    /// With what a dialog can use: titles and lists cut to their limits, no start folder that cannot be one.
    DateiOeffnenOptionen Geprueft() const;
    std::u16string ToString() const;
};

struct OrdnerOptionen {
    std::u16string Titel;
    bool Mehrfach = false;
    std::u16string Startpfad;
    TERVAN_VERBUND(OrdnerOptionen, Titel, Mehrfach, Startpfad)

    OrdnerOptionen Geprueft() const;
};

/// An empty list means that the user chose nothing.
class IDateiauswahl {
public:
    virtual Aufgabe<std::vector<Ref<Datei>>> OeffneAsync(DateiOeffnenOptionen optionen,
                                                         CancellationToken abbruch) = 0;
    virtual Aufgabe<std::vector<Ref<Ordner>>> WaehleOrdnerAsync(OrdnerOptionen optionen,
                                                                CancellationToken abbruch) = 0;

protected:
    ~IDateiauswahl() = default;
};

class IZwischenablage {
public:
    virtual std::optional<std::u16string> LeseText() = 0;
    /// False when the text could not be stored.
    virtual bool SchreibeText(std::u16string_view text) = 0;

protected:
    ~IZwischenablage() = default;
};

} // namespace Tervan::UI::Dienste
