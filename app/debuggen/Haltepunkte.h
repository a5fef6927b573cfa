#pragma once

#include "app/debuggen/FremdeAusdruecke.h"
#include "app/debuggen/Zeilenverlauf.h"
#include "basis/json/Json.h"
#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Wert.h"

#include <functional>
#include <map>
#include <memory>

namespace Tervan::Studio {

/// A place where programs are to stop. Lines count from 0.
struct Haltepunkt {
    std::u16string Datei; ///< as it was named first
    int32_t Zeile = 0;
    std::optional<std::u16string> Bedingung;
    std::optional<std::u16string> Trefferzahl; ///< how often it must be reached, in the debugger's own words
    std::optional<std::u16string> Protokoll;   ///< what is written there instead of stopping
    bool Aktiv = true;
    TERVAN_VERBUND(Haltepunkt, Datei, Zeile, Bedingung, Trefferzahl, Protokoll, Aktiv)
};

enum class HaltepunktStand : uint8_t {
    Bestaetigt, ///< also while nobody has tried it
    Unbestaetigt,
    Inaktiv,
};
TERVAN_AUFZAEHLUNG(HaltepunktStand, Bestaetigt, Unbestaetigt, Inaktiv)

/// The breakpoints of the open folder, with what the debuggers say of them while one runs. Any thread may
/// call; events come on the thread of the change.
class Haltepunkte final : public Objekt {
public:
    /// What has changed: the key of a file, or nothing for all.
    Ereignis<const std::u16string&> Geaendert;
    /// Lines of that file have moved, also where there is no breakpoint.
    Ereignis<const std::u16string&, const Zeilenschritt&> Verschoben;

    /// The same for all ways to write the path or the URI of one file, also by way of links. Looks at the
    /// disk once for each path.
    static std::u16string Normalisiere(std::u16string_view pfad);
    static bool GleicherPfad(std::u16string_view a, std::u16string_view b);

    // Looking: copies, ordered by file and line ------------------------------------------

    std::vector<Haltepunkt> Alle() const;
    std::vector<Haltepunkt> InDatei(std::u16string_view pfad) const;
    /// Their keys.
    std::vector<std::u16string> Dateien() const;
    /// Nothing where there is no breakpoint.
    std::optional<HaltepunktStand> Stand(std::u16string_view pfad, int32_t zeile) const;
    /// Why a debugger doesn't confirm it; often empty.
    std::u16string Meldung(std::u16string_view pfad, int32_t zeile) const;

    /// What the folder's file says of them, and whatever else debuggers would evaluate.
    const Ref<FremdeAusdruecke> Fremde = Neu<FremdeAusdruecke>();
    /// Whether some of it belongs to this one.
    bool IstFremd(const Haltepunkt& punkt) const;

    // What the user does -----------------------------------------------------------------

    /// Whether there is one afterwards.
    bool Schalte(std::u16string_view pfad, int32_t zeile);
    /// In place of that on the same line. False when there are too many.
    bool Setze(const Haltepunkt& haltepunkt);
    void Entferne(std::u16string_view pfad, int32_t zeile);
    void EntferneAlle();
    /// At that line, lines have come in, or gone if `delta` is negative.
    void Verschiebe(std::u16string_view pfad, int32_t zeile, int32_t delta);
    /// The lines from `ab` to `mitte` and those from there to `bis` have changed places.
    void Vertausche(std::u16string_view pfad, int32_t ab, int32_t mitte, int32_t bis);

    // What debuggers say -----------------------------------------------------------------

    /// A debugger may have found a better line; then the breakpoint goes there, unless that has one.
    void Bestaetige(std::u16string_view pfad, int32_t zeile, bool bestaetigt,
                    std::optional<int32_t> neueZeile = {}, std::u16string meldung = {});
    /// Without a debugger, all count as good; before one has spoken, none does.
    void SetzeStandAlle(bool ohneDebugger);

    // The file in the folder ---------------------------------------------------------------

    /// Empty for no folder. What could not be read, or nothing.
    std::u16string Lade(std::u16string_view ordner);
    /// The same in two steps: reads them where one can wait for a disk. What comes of it adds them to those
    /// that are there.
    static std::function<std::u16string(Haltepunkte&)> Lies(std::u16string_view ordner);
    /// The folder; empty for none.
    std::u16string Ordner() const;
    /// Writes them if something has changed; to be called where one can wait for a disk. What others have set
    /// or taken away meanwhile stays so, and what could not be read is kept beside it.
    std::function<void()> Speicherung() const;

private:
    struct Urteil {
        bool Bestaetigt = false;
        std::u16string Meldung;
        bool operator==(const Urteil&) const = default;
    };
    struct Eintrag {
        Haltepunkt Punkt;
        std::optional<Urteil> Stand;
    };
    using Liste = std::vector<Eintrag>; // by line, one for each

    static auto Stelle(auto& liste, int32_t zeile);
    /// Null if there is none.
    static auto Finde(auto& dateien, const std::u16string& schluessel, int32_t zeile);
    bool Fuege(const std::u16string& schluessel, Eintrag eintrag);
    bool Nimm(const std::u16string& schluessel, int32_t zeile);
    void Nimm(const std::vector<Haltepunkt>& punkte);

    struct Datei;
    std::shared_ptr<Datei> datei_; // null without a folder; belongs to the thread that loads it

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    std::map<std::u16string, Liste> dateien_;
    size_t anzahl_ = 0;
};

} // namespace Tervan::Studio
