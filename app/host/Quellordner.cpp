#include "app/host/Quellordner.h"

#include "app/protokoll/Baudaten.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <deque>
#include <map>
#include <ranges>
#include <set>

namespace Tervan::Studio {

namespace {

constexpr int MaxEintraege = 20'000;
constexpr size_t MaxOrdner = 200;
constexpr std::u16string_view Baudatei = u"compile_commands.json", Schalterdatei = u"compile_flags.txt",
                              Einstellungsdatei = u".clangd", Cppstandard = u"-std=gnu++20";

/// Those of the system come first, as many projects have a "list.h". But what is known by the second switch
/// only counts as the system's own, in which nothing can be renamed.
const std::u16string Kopfschalter[] = {u"-iquote", u"-idirafter"};

/// Several projects in a folder may each have a "config.h": what is built with the source comes first.
void OrdneKoepfe(Baudaten::Schalter& schalter, std::u16string_view quelle,
                 const std::set<std::u16string>& makeordner) {
    for (const std::u16string& ordner : makeordner) { // outer ones before those in them
        if (!quelle.starts_with(ordner + u'/'))
            continue;
        std::ranges::stable_partition(schalter, [&](const std::u16string& s) {
            return std::ranges::any_of(Kopfschalter, [&](const std::u16string& art) {
                return (s + u'/').starts_with(art + ordner + u'/');
            });
        });
    }
}

class Quellensuche {
public:
    explicit Quellensuche(std::u16string_view ordner) : wurzel_(Pfad::OhneEndtrenner(ordner)) {
        int gesehene = 0;
        for (offene_ = {wurzel_}; !offene_.empty() && gesehene < MaxEintraege; offene_.pop_front())
            try {
                for (const Ordnereintrag& eintrag : LiesOrdner(offene_.front())) {
                    Sieh(eintrag);
                    gesehene++;
                }
            } catch (const Ausnahme&) { // somebody else's
            }
    }

    Quellordner Ergebnis(bool vertraut) {
        Quellordner ergebnis{
            .Makeordner = makeordner_, .IstGemischt = hatC_ && hatCpp_, .IstVertraut = vertraut};
        if (vertraut)
            ergebnis.Baudaten = baudaten_;
        else
            SiehOben();
        const bool findet = vertraut && !bauten_.empty(); // servers find those by themselves
        if (!vertraut || (schalterdateien_.empty() && !(findet && NenntEinstellungBau())))
            std::ranges::remove_copy_if(quellen_, std::back_inserter(ergebnis.Quellen),
                                        [&](const std::u16string& quelle) { return HatBau(quelle); });
        const auto istVonCMake = [&](const std::u16string& quelle) { return IstVonCMake(quelle); };
        if (findet && std::ranges::all_of(ergebnis.Quellen, istVonCMake))
            ergebnis.Quellen.clear();
        for (const std::u16string& art : Kopfschalter)
            for (const std::u16string& ordner : koepfe_)
                ergebnis.Schalter.push_back(art + ordner);
        if (hatConfig_)
            ergebnis.Schalter.push_back(u"-DHAVE_CONFIG_H"); // as "configure" would
        if (hatC_ != hatCpp_)
            ergebnis.Schalter.emplace_back(hatC_ ? u"-xc" : Cppstandard);
        ergebnis.Bauordner = std::move(bauordner_);
        if (vertraut && (!findet || ergebnis.Quellen.empty()))
            return ergebnis;
        constexpr size_t MaxSchalter = 2'000;
        for (const std::u16string& datei : schalterdateien_)
            if (const auto schalter = Baudaten::LiesSchalter(datei);
                schalter && ergebnis.Schalter.size() + schalter->size() <= MaxSchalter)
                std::ranges::copy(*schalter, std::back_inserter(ergebnis.Schalter));
            else
                ergebnis.Ungelesene.push_back(datei);
        constexpr int64_t MaxLaenge = 64 << 20;
        int64_t laenge = 0;
        for (const auto& [zeit, bau] : std::views::reverse(bauten_)) // the newest counts most
            ((laenge += bau.Laenge) <= MaxLaenge ? ergebnis.Bauten : ergebnis.Ungelesene)
                .push_back(bau.Datei);
        std::ranges::reverse(ergebnis.Bauten);
        if (!vertraut)
            ergebnis.Einstellungen = std::move(einstellungen_);
        return ergebnis;
    }

private:
    struct Bau {
        std::u16string Datei;
        int64_t Laenge;
        std::u16string Projekt; // whose sources it tells of
    };
    void Sieh(const Ordnereintrag& eintrag) {
        static const std::set<std::u16string_view> Fremde = {u"node_modules", u"CMakeFiles"},
                                                   Koepfe = {u".h", u".hh", u".hpp", u".hxx"},
                                                   Cpp = {u".cc", u".cpp", u".cxx"};
        const std::u16string_view name = Pfad::Name(eintrag.pfad), endung = Pfad::Endung(name);
        if (eintrag.istOrdner) {
            if (eintrag.istVerweis || name.starts_with(u'.') || Fremde.contains(name))
                return;
            offene_.push_back(eintrag.pfad);
            if (offene_.front() == wurzel_ || Pfad::Ordner(offene_.front()) == wurzel_)
                NimmBauordner(eintrag.pfad);
            return;
        }
        NimmAngaben(eintrag.pfad);
        const bool c = endung == u".c", cpp = Cpp.contains(endung), kopf = Koepfe.contains(endung);
        hatC_ |= c;
        hatCpp_ |= cpp || (kopf && endung != u".h");
        hatConfig_ |= name == u"config.h";
        // What lies directly in a project for CMake is part of it, and shares its headers.
        if (name == u"Makefile" || (name == u"CMakeLists.txt" && !IstProjekt(Pfad::Ordner(offene_.front()))))
            makeordner_.emplace(offene_.front());
        if (c || cpp)
            quellen_.push_back(eintrag.pfad);
        if (kopf)
            NimmKoepfe(offene_.front());
    }
    /// Headers are named from there, or from any folder above.
    void NimmKoepfe(std::u16string_view ordner) {
        while (ordner.size() >= wurzel_.size() && koepfe_.size() < MaxOrdner &&
               koepfe_.emplace(ordner).second)
            ordner = Pfad::OhneEndtrenner(Pfad::Ordner(ordner));
    }

    void NimmBauordner(std::u16string_view ordner) {
        if (bauordner_.size() < MaxOrdner)
            bauordner_.emplace_back(ordner);
    }

    /// CMake can build in the folder of the sources, too, and some link there to what a build tells.
    static bool IstProjekt(std::u16string_view ordner) { return Hat(ordner, u"CMakeLists.txt"); }

    static bool Hat(std::u16string_view ordner, std::u16string_view name) {
        return ArtVon(Pfad::Verbinde(ordner, name)) == Dateiart::Datei;
    }

    static std::u16string ProjektVon(std::u16string_view baudatei) {
        std::u16string_view projekt = Pfad::Ordner(baudatei);
        if (!IstProjekt(projekt))
            projekt = Pfad::Ordner(projekt);
        if (Pfad::Name(projekt) == u"build") // which has one each for Debug and Release
            projekt = Pfad::Ordner(projekt);
        return std::u16string(projekt);
    }

    /// Whether there is a build of the project in which the source lies, and not only of another one.
    bool HatBau(std::u16string_view quelle) const {
        return std::ranges::any_of(std::views::values(bauten_), [&](const Bau& bau) {
            return quelle.starts_with(bau.Projekt) && quelle.substr(bau.Projekt.size()).starts_with(u'/');
        });
    }

    /// Its build, which may come later, has to count for more than a guess.
    bool IstVonCMake(std::u16string_view quelle) const {
        auto ordner = Pfad::Ordner(quelle);
        while (ordner.size() > wurzel_.size() && !IstProjekt(ordner))
            ordner = Pfad::Ordner(ordner);
        return IstProjekt(ordner);
    }

    /// That build, too, and for all sources, wherever it lies.
    bool NenntEinstellungBau() const {
        constexpr int64_t MaxLaenge = 1 << 20;
        try {
            return !einstellungen_.empty() &&
                   AlsZeichen(LiesDatei(einstellungen_, MaxLaenge)).find("CompilationDatabase") !=
                       std::string_view::npos;
        } catch (const Ausnahme&) { // somebody else's, or no such file
            return true;
        }
    }

    /// What the folder says of its compilation.
    void NimmAngaben(const std::u16string& pfad) {
        const std::u16string_view name = Pfad::Name(pfad);
        if (name == Schalterdatei)
            schalterdateien_.push_back(pfad);
        if (name == Einstellungsdatei && einstellungen_.empty())
            einstellungen_ = pfad;
        if (name != Baudatei)
            return;
        int64_t zeit = 0, laenge = 0;
        try {
            const Lesedatei datei(pfad);
            zeit = datei.Schreibzeit();
            laenge = datei.Laenge();
        } catch (const Ausnahme&) { // somebody else's
        }
        bauten_.emplace(zeit, Bau{pfad, laenge, ProjektVon(pfad)});
        NimmBauordner(Pfad::Ordner(pfad));
        // Those beside the sources, and in "build", are found anyway. Another folder counts only without
        // them: it may be an old one.
        const std::u16string_view ordner = Pfad::Ordner(pfad), aussen = Pfad::Ordner(ordner);
        const bool istAnderer = aussen == wurzel_ && Hat(ordner, u"CMakeCache.txt") && !IstProjekt(ordner) &&
                                !Hat(wurzel_, Baudatei) && !Hat(wurzel_, u"build/compile_commands.json") &&
                                !Hat(wurzel_, Schalterdatei);
        if ((Pfad::Name(aussen) == u"build" || istAnderer) && zeit > bauzeit_) {
            bauzeit_ = zeit;
            baudaten_ = ordner;
        }
    }

    /// Where language servers look, too, when the folder itself says nothing.
    void SiehOben() {
        for (std::u16string_view ordner = Pfad::Ordner(wurzel_); !ordner.empty();
             ordner = Pfad::Ordner(ordner))
            for (std::u16string_view name : {Baudatei, std::u16string_view(u"build/compile_commands.json"),
                                             Schalterdatei, Einstellungsdatei})
                if (const auto pfad = Pfad::Verbinde(ordner, name);
                    (name == Einstellungsdatei || (bauten_.empty() && schalterdateien_.empty())) &&
                    ArtVon(pfad) == Dateiart::Datei)
                    NimmAngaben(pfad);
    }

    const std::u16string wurzel_;
    std::deque<std::u16string> offene_;
    std::set<std::u16string> koepfe_, makeordner_;
    std::vector<std::u16string> quellen_, schalterdateien_, bauordner_{wurzel_};
    std::multimap<int64_t, Bau> bauten_; // by the time
    std::u16string baudaten_, einstellungen_;
    int64_t bauzeit_ = 0;
    bool hatC_ = false, hatCpp_ = false, hatConfig_ = false;
};

} // namespace

Quellordner Quellordner::Von(std::u16string_view ordner, bool vertraut) {
    Quellordner ergebnis = ordner.empty() ? Quellordner() : Quellensuche(ordner).Ergebnis(vertraut);
    const std::u16string eigene = Pfad::Verbinde(Konfigurationsordner(), u"clangd/config.yaml");
    if (!ergebnis.IstVertraut && ergebnis.Einstellungen.empty() && ArtVon(eigene) == Dateiart::Datei)
        ergebnis.Einstellungen = eigene; // servers read both or none
    return ergebnis;
}

void Quellordner::LegeBaudatenAn(std::u16string_view ordner) {
    constexpr size_t MaxQuellen = 500; // servers read them all
    if (IstVertraut && (Quellen.empty() || (!Bauten.empty() && Quellen.size() > MaxQuellen)))
        return;
    this->Baudaten = Baudaten::Ablage(ordner);
    if (ordner.empty())
        return; // the studio copies there what it opens
    if (Quellen.size() > MaxQuellen)
        Quellen.clear();
    Json::Liste alle;
    for (const std::u16string& quelle : Quellen) {
        Baudaten::Schalter schalter = Schalter;
        OrdneKoepfe(schalter, quelle, Makeordner);
        if (IstGemischt && Pfad::Endung(quelle) != u".c")
            schalter.emplace(schalter.begin(), Cppstandard);
        alle.push_back(Baudaten::Vermutet(ordner, quelle, schalter));
    }
    for (const std::u16string& datei : Bauten)
        std::ranges::move(IstVertraut ? Baudaten::Ganz(datei) : Baudaten::Kopiert(datei),
                          std::back_inserter(alle));
    try {
        Baudaten::SetzeUngebaute(ordner, alle);
    } catch (const Ausnahme&) { // there is less help then
    }
}

bool Quellordner::IstBaudatei(std::u16string_view name) { return name == Baudatei || name == Schalterdatei; }

} // namespace Tervan::Studio
