#pragma once

#include "app/kern/BeitragsRegister.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/ErweiterungsSchalter.h"
#include "app/kern/HostAnschluss.h"
#include "app/kern/SprachRegister.h"
#include "app/protokoll/ManifestLeser.h"

namespace Tervan::Studio {

struct GefundeneErweiterung {
    Studio::Manifest Manifest;
    bool An = true;
};

/// Finds the extensions, hands what they declare to the registries, and wakes them in the host when one of
/// their events comes. Belongs to the UI thread.
class ErweiterungsVerwaltung final : public Objekt {
public:
    ErweiterungsVerwaltung(Ref<BefehlsRegister> befehle, Ref<BeitragsRegister> beitraege,
                           Ref<HostAnschluss> host, Ref<Einstellungen> einstellungen);

    /// One text for the user; comes from any thread.
    Ereignis<const std::u16string&> Meldung;
    /// The extension, its command, and what that does now: "läuft…", "ist fertig".
    Ereignis<const std::u16string&, const std::u16string&, std::u16string_view> BefehlGewechselt;

    // Loading: once, before anything is awaited ------------------------------------

    /// Each folder holds extensions, one in a folder of its own. To be called where one can wait for a disk.
    static std::vector<ManifestErgebnis> Suche(const std::vector<std::u16string>& ordner);
    /// Of two with the same id the first counts. The messages were raised, too.
    std::vector<std::u16string> Lade(std::vector<ManifestErgebnis> gefundene,
                                     const ErweiterungsSchalter* schalter = nullptr);

    const std::vector<Manifest>& Manifeste() const { return manifeste_; } ///< those that are switched on
    const std::vector<GefundeneErweiterung>& Gefundene() const { return gefundene_; }
    const Ref<SprachRegister>& Sprachen() const { return sprachen_; }
    const Ref<HostAnschluss>& Host() const { return host_; }

    struct Debuggerart {
        std::u16string Erweiterung;
        DebuggerBeitrag Beitrag;
    };
    /// By their type.
    const std::map<std::u16string, Debuggerart, std::less<>>& DebuggerArten() const { return debugger_; }

    // Events -------------------------------------------------------------------------

    /// Starts the host. An empty text stands for no folder.
    Aufgabe<> StarteAsync(std::u16string arbeitsordner);
    Aufgabe<> ArbeitsordnerGeoeffnetAsync(std::u16string ordner);
    /// The language of the file; null if nobody declared it.
    Aufgabe<const SprachBeitrag*> DateiGeoeffnetAsync(std::u16string pfad);
    /// Wakes all who wait for it, one after the other.
    Aufgabe<> LoeseAusAsync(std::u16string ereignis);
    /// Whether the extension is awake now. If not, the reason was raised.
    Aufgabe<bool> AktiviereAsync(std::u16string erweiterung);
    /// Ends what extensions do for their commands.
    void BrecheBefehleAb() const;
    /// What a view made of markup shows; nothing if there is no such view or no answer.
    Aufgabe<std::optional<InhaltErgebnis>> InhaltAsync(std::u16string ansicht, std::u16string instanz,
                                                       Wahltext argument, CancellationToken abbruch = {});

protected:
    void Aufbau() override;

private:
    using Meldungen = std::vector<std::u16string>;
    void Fuege(const Manifest& manifest, Meldungen& meldungen);
    Aufgabe<> FuehreAus(std::u16string erweiterung, std::u16string befehl,
                        std::vector<std::u16string> argumente);

    const Ref<BefehlsRegister> befehle_;
    const Ref<BeitragsRegister> beitraege_;
    const Ref<HostAnschluss> host_;
    const Ref<Einstellungen> einstellungen_;
    const Ref<SprachRegister> sprachen_ = Neu<SprachRegister>();
    std::vector<Manifest> manifeste_;
    std::vector<GefundeneErweiterung> gefundene_;
    std::map<std::u16string, Debuggerart, std::less<>> debugger_;
    std::set<std::u16string> gemeldeteSprachen_;
    std::vector<CancellationTokenSource> laufende_; // commands
};

} // namespace Tervan::Studio
