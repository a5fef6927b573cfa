#pragma once

#include "basis/objekte/Ereignis.h"
#include "larix/projekt/Projektstand.h"

#include <map>

namespace Tervan::UI::Larix {

/// As the language server protocol counts them.
enum class DateiAenderung : int32_t { Erzeugt = 1, Geaendert = 2, Geloescht = 3 };

/// Finds the project of a page, keeps its state, and keeps that current while files change. Belongs to one
/// thread.
class Arbeitsbereich {
public:
    explicit Arbeitsbereich(Ref<IProjektQuelle> quelle) : quelle_(std::move(quelle)) {}

    /// The folders of the workspace; no project is looked for above them. Of more than 64 the first ones
    /// count.
    void SetzeGrenzen(std::vector<std::u16string> grenzen);
    const std::vector<std::u16string>& Grenzen() const { return grenzen_; }

    struct Antwort {
        Ref<Projektstand> Stand;
        std::u16string Meldung; // why there is none
    };
    /// The state of the nearest project of a file. What could not be loaded isn't tried again until some
    /// project file changes.
    Antwort Fuer(const std::u16string& pfad, const CancellationToken& ct);

    /// Some work with the project's C# has ended with ZuAufwendig. It goes on without the file that was to
    /// blame, else without any C# until one of its sources changes.
    void LassAus(Ref<Projektstand> stand);

    /// Whether the build steps of a file's project may run.
    void Erlaube(const std::u16string& pfad, bool erlaubt);

    void DateiGeaendert(const std::u16string& pfad, DateiAenderung art);
    /// Finds out by itself whether project files have come, gone or changed.
    void SiehNach();
    /// The next search looks at the disk again.
    void VergissOrdner() { ordner_.clear(); }

    /// Whether a full path lies in a project's folder and not among what it has built.
    static bool GehoertDazu(std::u16string_view ordner, std::u16string_view pfad);

    Ereignis<Projektstand&> Geaendert; // built, or other sources in it
    Ereignis<> ProjektGeaendert;       // the set of projects, or what is known of one

private:
    std::u16string Projektdatei(const std::u16string& pfad);
    std::u16string KeinProjekt(const std::u16string& pfad) const;
    Antwort Lade(const std::u16string& projekt, const CancellationToken& ct);

    void Veralte();
    void LarixGeaendert(const std::u16string& pfad, DateiAenderung art);
    void QuelleGeaendert(Projektstand& stand, const std::u16string& pfad, DateiAenderung art);
    void VersucheWieder(const std::u16string& quelle);
    std::vector<Ref<Projektstand>> FrischeStaende() const;

    const Ref<IProjektQuelle> quelle_;
    std::vector<std::u16string> grenzen_;
    std::map<std::u16string, Ref<Projektstand>> staende_; // by project file, like the next one
    std::map<std::u16string, std::u16string> fehler_;
    std::map<std::u16string, std::vector<std::u16string>> aufgegebene_; // with their sources
    std::map<std::u16string, std::u16string> stempel_;          // of the files from which it was loaded
    std::unordered_map<std::u16string, std::u16string> ordner_; // to the project file; empty: there is none
    Bibliotheken bibliotheken_;
};

} // namespace Tervan::UI::Larix
