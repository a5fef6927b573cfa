#pragma once

#include "basis/aufgaben/Sperre.h"
#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "ui/media/schrift/Ersatzkette.h"
#include "ui/media/schrift/Schriftabgleich.h"
#include "ui/media/schrift/Schriftkatalog.h"

#include <deque>
#include <unordered_map>

namespace Tervan::UI::Media {

enum class SchriftHerkunft : uint8_t { Anwendung, System };

/// A font file that could not be used, and why.
struct SchriftMeldung {
    std::u16string Quelle, Text;
    TERVAN_VERBUND(SchriftMeldung, Quelle, Text)
};

/// Knows all usable fonts and finds the right face for a text. Of fonts in folders it
/// only remembers what they are called; a face is opened when the first text needs it.
/// May be used on any thread.
class Schriftbibliothek final : public Objekt {
    TERVAN_KLASSE(Schriftbibliothek, Objekt, u"Tervan.UI.Media")

public:
    Schriftbibliothek(int64_t hoechstensBytesJeDatei, int hoechstensDateien, int hoechstensSchriften)
        : hoechstensBytes_(hoechstensBytesJeDatei), hoechstensDateien_(hoechstensDateien),
          hoechstensSchriften_(hoechstensSchriften) {}

    // Filling. All return the number of new faces; files that cannot be used become messages.

    int Registriere(const Bytes& datei, std::u16string_view quelle, SchriftHerkunft herkunft);
    int DurchsucheOrdner(std::u16string_view ordner, SchriftHerkunft herkunft) {
        return DurchsucheOrdner(ordner, herkunft, {});
    }
    int DurchsucheSystemschriften() { return DurchsucheSystemschriften({}); }
    /// Files that stand in the catalogue and are as they were are not read.
    int DurchsucheSystemschriften(const Schriftkatalog& bekannte);
    /// What another library found, without looking whether it is still there.
    int Registriere(const Schriftkatalog& katalog);
    /// What was found in the system's folders; empty when some couldn't be read just now.
    Schriftkatalog Katalog() const;
    /// Where the system keeps fonts for this process.
    static std::vector<std::u16string> HiesigeSchriftordner();
    /// The same for other surroundings. Empty values count as none.
    static std::vector<std::u16string> Systemschriftordner(std::u16string_view xdgDataHome,
                                                           std::u16string_view xdgDataDirs,
                                                           std::u16string_view heim);

    // Finding

    /// The face of a family that fits best, variable fonts just as wished; null without such a family.
    /// The application's own fonts hide installed ones of the same name.
    Ref<Schrift> Finde(std::u16string_view familie, int gewicht, int breite, bool kursiv);
    /// For text whose family does not exist. Null only when there are no fonts at all.
    Ref<Schrift> Rueckfall(int gewicht, int breite, bool kursiv);
    /// A face that can draw the character: `gewaehlt` where possible, and where nobody can.
    Ref<Schrift> FuerZeichen(char32_t zeichen, const Ref<Schrift>& gewaehlt) {
        return KetteFuer(*gewaehlt)->Fuer(zeichen, gewaehlt);
    }
    /// Those who help out in text of this face.
    std::shared_ptr<const Ersatzkette> KetteFuer(const Schrift& gewaehlt);

    // Messages

    void Melde(std::u16string_view quelle, std::u16string_view text);
    std::vector<SchriftMeldung> Meldungen() const;

private:
    struct Eintrag {
        Schriftmerkmale Merkmale;
        std::u16string Quelle;
        SchriftHerkunft Herkunft;
        int Nummer; // in its file
        Ref<Media::Schrift> Schrift;
        bool Unbrauchbar = false;
    };
    struct Familie {
        std::vector<Eintrag*> Eintraege;
        std::map<Schriftwunsch, Ref<Schrift>> Gefundene;
    };

    /// By path.
    using Bekannte = std::unordered_map<std::u16string_view, const Schriftkatalog::Datei*>;
    int DurchsucheOrdner(std::u16string_view ordner, SchriftHerkunft herkunft, const Bekannte& bekannte);
    int RegistriereDatei(const std::u16string& pfad, SchriftHerkunft herkunft, const Bekannte& bekannte);
    int RegistriereDateien(std::span<const std::u16string> pfade, SchriftHerkunft herkunft,
                           const Bekannte& bekannte);
    int Registriere(const Schriftkatalog::Datei& datei, SchriftHerkunft herkunft);
    /// Adds as many faces as `lies` tells, one after the other.
    template <typename F>
    int RegistriereAlle(std::u16string_view quelle, SchriftHerkunft herkunft, int anzahl, F&& lies);
    bool Trage(Eintrag eintrag);
    bool IstVoll(std::u16string_view quelle);

    Ersatzkette::Quelle Glied(std::u16string_view familie, const Schriftwunsch& wunsch);
    std::optional<Ref<Schrift>> SucheUeberall(char32_t zeichen, const Schriftwunsch& wunsch);
    bool HatZeichen(const Eintrag& eintrag, char32_t zeichen);
    Ref<Schrift> Waehle(const Familie& familie, SchriftHerkunft herkunft, const Schriftwunsch& wunsch);
    Ref<Schrift> Lade(Eintrag& eintrag);
    Ref<Schrift> Lade(Eintrag& eintrag, std::optional<Lesedatei> datei);

    /// What `lies` makes of a file; nothing, and a message, where that fails.
    template <typename F>
    auto Versuche(std::u16string_view quelle, F&& lies) -> decltype(lies());

    std::optional<Lesedatei> Oeffne(std::u16string_view pfad);

    const int64_t hoechstensBytes_;
    const int hoechstensDateien_, hoechstensSchriften_;
    std::atomic<int> dateien_ = 0;

    mutable Sperre sperre_; // for all that follows
    std::deque<Eintrag> eintraege_;
    Schriftkatalog katalog_; // of the files among them
    std::unordered_map<std::u16string, Familie, SchreibungEgal, SchreibungEgal> familien_;
    std::map<Schriftwunsch, Ref<Schrift>> rueckfaelle_; // asked for by every text without a family of its own
    std::map<Schriftwunsch, std::shared_ptr<const Ersatzkette>> ketten_;
    std::vector<SchriftMeldung> meldungen_;
    /// A file could not be read just now, perhaps because too many are open. What was found out
    /// meanwhile must not be remembered.
    bool gestoert_ = false;
};

} // namespace Tervan::UI::Media
