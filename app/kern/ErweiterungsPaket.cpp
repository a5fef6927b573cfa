/*
 * Installs an extension by unpacking its archive into a dot-named folder beside the final place,
 * checking it there, and moving it over only when it is complete. Before the move, a seal with a
 * hash of all names and contents is written into it. A later installation computes the hash again
 * and refuses to replace a folder that differs, unless the caller allows it. Expected failures
 * come back as text in the result, and the temporary folder is cleared either way.
 */
#include "app/kern/ErweiterungsPaket.h"

#include "app/protokoll/ManifestLeser.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "global/kompression/Archiv.h"

namespace Tervan::Studio::ErweiterungsPaket {

namespace {

constexpr Global::Kompression::ArchivGrenzen Grenzen{256 << 20, 2000, 64 << 20, 260};

// For folders that have served their purpose: failing to delete one must not turn a finished
// installation into an error.
void LoescheLeise(const std::u16string& ordner) {
    try {
        Loesche(ordner);
    } catch (const Ausnahme&) {
        // It begins with a dot, so nobody takes it for an extension.
    }
}

/// Archives are called packages here, wherever the word stands.
std::u16string NenneEsPaket(std::u16string text) {
    constexpr std::u16string_view alt = u"Archiv", neu = u"Paket";
    // The search goes on behind the inserted word, so replaced text isn't looked at again.
    for (size_t ort = 0; (ort = text.find(alt, ort)) != text.npos; ort += neu.size())
        text.replace(ort, alt.size(), neu);
    return text;
}

/// In the folder of an installed extension; says what it held when it was unpacked.
constexpr std::u16string_view Siegel = u".entpackt";

/// Names and contents of all that is in the folder.
void Summiere(const std::u16string& ordner, std::string& summen) {
    // A folder with a.txt and x/y.txt gives "a.txt/H1/x/y.txt/H2//", H1 and H2 being the hashes.
    // The extra slash closes x, so moving y.txt out of it changes the text even if its contents
    // stay the same.
    for (const Ordnereintrag& eintrag : LiesOrdner(ordner)) {
        const std::u16string_view name = Pfad::Name(eintrag.pfad);
        // The seal is written after the sum is taken; counting it would make every later
        // comparison fail.
        if (name == Siegel)
            continue;
        summen += Pfad::NachSystem(name) + '/';
        // Links are tested for first, so that one to a folder isn't followed and can't lead the
        // recursion in circles.
        if (eintrag.istVerweis)
            summen += "->"; // no package has any
        else if (eintrag.istOrdner)
            Summiere(eintrag.pfad, summen);
        else
            summen += std::to_string(std::hash<std::string_view>()(
                AlsZeichen(LiesDatei(eintrag.pfad, Grenzen.MaxBytesJeEintrag))));
        summen += '/';
    }
}

std::string SiegelFuer(const std::u16string& ordner) {
    std::string summen;
    Summiere(ordner, summen);
    return NachUtf8(HexText(std::hash<std::string>()(summen), 16));
}

/// Empty on success.
std::u16string Ersetze(const std::u16string& neu, const std::u16string& ziel) {
    // Stays empty when nothing was installed before; then there is nothing to put back or to
    // delete.
    std::u16string alt;
    if (ArtVon(ziel) != Dateiart::Fehlt) {
        // The leading dot makes the search for extensions pass over the folder, should it be left
        // behind.
        alt = Pfad::Verbinde(Pfad::Ordner(ziel), u".alt-" + ZufallsId());
        try {
            Verschiebe(ziel, alt);
        } catch (const Ausnahme& e) {
            return Verbinde(u"Die installierte Fassung liess sich nicht ersetzen und bleibt (", e.Nachricht(),
                            u").");
        }
    }
    try {
        Verschiebe(neu, ziel);
    } catch (const Ausnahme& e) {
        // The old version goes back to its place before the failure is reported.
        if (!alt.empty())
            Verschiebe(alt, ziel);
        return Verbinde(u"Die neue Fassung liess sich nicht an ihren Platz legen (", e.Nachricht(),
                        u"); die alte bleibt.");
    }
    if (!alt.empty())
        LoescheLeise(alt);
    return {};
}

PaketErgebnis InstalliereUeber(const std::u16string& tmp, const std::u16string& paketDatei,
                               const std::u16string& benutzerOrdner,
                               const std::set<std::u16string>& mitgelieferteIds, Eigenes eigenes) {
    // All checks work on tmp; the installed version isn't touched before Ersetze.
    if (auto grund = Global::Kompression::Archiv::Entpacke(paketDatei, tmp, Grenzen); !grund.empty())
        return {{}, NenneEsPaket(grund)};
    auto [manifest, fehler] = ManifestLeser::LiesOrdner(tmp);
    if (!manifest) {
        std::u16string text = u"Das Paket hat kein gültiges erweiterung.json:";
        for (const std::u16string& f : fehler)
            (text += u' ') += f;
        return {{}, text};
    }
    if (mitgelieferteIds.contains(manifest->Id))
        return {{},
                Verbinde(
                    u"„", manifest->Id,
                    u"“ ist mitgeliefert und lässt sich nicht durch ein Paket ersetzen (ausschalten geht).")};
    std::u16string ziel = Pfad::Verbinde(benutzerOrdner, manifest->Id);
    // The third field tells the caller which folder is in the way, so that it can ask and call
    // again with Eigenes::Weicht.
    if (eigenes == Eigenes::Bleibt && ArtVon(ziel) != Dateiart::Fehlt && !IstWieEntpackt(ziel))
        return {{}, u"Im Ordner der Erweiterung steht Eigenes; er bleibt: " + ziel, ziel};
    // Sealed before the move, so the folder never stands in its place without a seal.
    ErsetzeDatei(Pfad::Verbinde(tmp, Siegel), AlsBytes(SiegelFuer(tmp)));
    if (auto grund = Ersetze(tmp, ziel); !grund.empty())
        return {{}, grund};
    // Read again from the final place, because the manifest names its folder and the first reading
    // would still name tmp.
    return {ManifestLeser::LiesOrdner(ziel).Manifest, {}};
}

} // namespace

PaketErgebnis Installiere(const std::u16string& paketDatei, const std::u16string& benutzerOrdner,
                          const std::set<std::u16string>& mitgelieferteIds, Eigenes eigenes) {
    // Lies in the target's parent folder, so putting it in place is a move between neighbours; the
    // random part keeps simultaneous installations apart.
    std::u16string tmp = Pfad::Verbinde(benutzerOrdner, u".neu-" + ZufallsId());
    PaketErgebnis ergebnis;
    try {
        LegeOrdnerAn(benutzerOrdner);
        ergebnis = InstalliereUeber(tmp, paketDatei, benutzerOrdner, mitgelieferteIds, eigenes);
    } catch (const Ausnahme& e) {
        ergebnis = {{}, Verbinde(u"Das Paket liess sich nicht installieren: ", e.Nachricht())};
    }
    // After success tmp has already been moved away; after a failure this removes what was
    // unpacked.
    LoescheLeise(tmp);
    return ergebnis;
}

bool IstWieEntpackt(const std::u16string& ordner) {
    constexpr int64_t Hoechstens = 64;
    try {
        return AlsZeichen(LiesDatei(Pfad::Verbinde(ordner, Siegel), Hoechstens)) == SiegelFuer(ordner);
    } catch (const Ausnahme&) {
        return false; // what can't be read is nothing that the studio has put there
    }
}

bool Entferne(const std::u16string& ordner, const std::u16string& benutzerOrdner) {
    // Both paths are made absolute and lose their end separator before they are compared.
    // "e/firma.x/" has e as parent and is deleted; "e/../e" is e itself, and "e/firma.x/x" has
    // firma.x as parent, so both are refused.
    const std::u16string ziel(Pfad::OhneEndtrenner(Pfad::Voll(ordner)));
    if (Pfad::Ordner(ziel) != Pfad::OhneEndtrenner(Pfad::Voll(benutzerOrdner)) ||
        ArtVon(ziel) != Dateiart::Ordner)
        return false;
    Loesche(ziel);
    return true;
}

} // namespace Tervan::Studio::ErweiterungsPaket
