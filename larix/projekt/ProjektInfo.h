#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Objekt.h"

#include <optional>
#include <string>
#include <vector>

/// The user's C# project, as far as its pages need it.
namespace Tervan::UI::Larix {

struct Referenz {
    std::u16string Pfad;            // what the compiler reads, often an assembly without any code
    std::u16string Implementierung; // the one with the code; empty when nobody knows it
};

/// What the evaluation of a project file tells. All paths are full.
struct ProjektInfo {
    std::u16string ProjektDatei;
    std::u16string AssemblyName;
    std::u16string LangVersion, Nullable; // as the project says; empty when it doesn't
    std::vector<std::u16string> Defines;
    bool Unsafe = false;
    std::vector<Referenz> Referenzen;
    std::vector<std::u16string> Quellen;      // *.cs
    std::vector<std::u16string> LarixDateien; // in the project's order
    std::vector<std::u16string> Laufzeit;     // assemblies that the running program needs beside it
    bool VerweiseFehlen = false; // packages, libraries or projects to which it refers couldn't be read
    std::u16string Hinweis;      // which project that was, and why; else empty

    std::u16string_view Ordner() const { return Pfad::Ordner(ProjektDatei); }
};

/// The project, or the reason why there is none.
struct Projektantwort {
    std::optional<ProjektInfo> Info;
    std::u16string Fehler;
};

class IProjektQuelle : public Objekt {
    TERVAN_KLASSE(IProjektQuelle, Objekt, u"Tervan.UI.Larix")
public:
    /// Raises an OperationCanceledException once `ct` is cancelled; the source may go on by itself then and
    /// answer the next time.
    virtual Projektantwort Lade(const std::u16string& projektDatei, const CancellationToken& ct) = 0;
    /// What it is still finding out is out of date: some project file has changed.
    virtual void Verwirf() {}
    /// Whether the user lets the project's own build steps run. True when that changes the answers.
    virtual bool Erlaube(const std::u16string&, bool) { return false; }
};

} // namespace Tervan::UI::Larix
