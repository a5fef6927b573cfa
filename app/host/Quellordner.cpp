#include "app/host/Quellordner.h"

#include "app/protokoll/Baudaten.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"

#include <deque>
#include <set>

namespace Tervan::Studio {

namespace {

constexpr int MaxEintraege = 20'000;
constexpr size_t MaxOrdner = 200;
constexpr std::u16string_view Baudatei = u"compile_commands.json", Cppstandard = u"-std=gnu++20";
const std::u16string Kopfschalter = u"-idirafter";

/// Several projects in a folder may each have a "config.h": what is built with the source comes first.
void OrdneKoepfe(Baudaten::Schalter& schalter, std::u16string_view quelle,
                 const std::set<std::u16string>& makeordner) {
    for (const std::u16string& ordner : makeordner) { // outer ones before those in them
        if (!quelle.starts_with(ordner + u'/'))
            continue;
        const std::u16string eigener = Kopfschalter + ordner;
        std::ranges::stable_partition(
            schalter, [&](const std::u16string& s) { return s == eigener || s.starts_with(eigener + u'/'); });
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

    Quellordner Ergebnis() const {
        Quellordner ergebnis{{},
                             baudaten_,
                             hatBaudaten_ ? std::vector<std::u16string>() : quellen_,
                             makeordner_,
                             hatC_ && hatCpp_};
        for (const std::u16string& ordner : koepfe_) // those of the system first: many have a "list.h"
            ergebnis.Schalter.push_back(Kopfschalter + ordner);
        if (hatConfig_)
            ergebnis.Schalter.push_back(u"-DHAVE_CONFIG_H"); // as "configure" would
        if (hatC_ != hatCpp_)
            ergebnis.Schalter.emplace_back(hatC_ ? u"-xc" : Cppstandard);
        return ergebnis;
    }

private:
    void Sieh(const Ordnereintrag& eintrag) {
        static const std::set<std::u16string_view> Fremde = {u"node_modules", u"CMakeFiles"},
                                                   Koepfe = {u".h", u".hh", u".hpp", u".hxx"},
                                                   Cpp = {u".cc", u".cpp", u".cxx"};
        const std::u16string_view name = Pfad::Name(eintrag.pfad), endung = Pfad::Endung(name);
        if (eintrag.istOrdner) {
            if (!eintrag.istVerweis && !name.starts_with(u'.') && !Fremde.contains(name))
                offene_.push_back(eintrag.pfad);
            return;
        }
        const bool c = endung == u".c", cpp = Cpp.contains(endung), kopf = Koepfe.contains(endung);
        hatC_ |= c;
        hatCpp_ |= cpp || (kopf && endung != u".h");
        hatConfig_ |= name == u"config.h";
        hatBaudaten_ |= name == u"compile_flags.txt";
        if (name == u"Makefile")
            makeordner_.emplace(offene_.front());
        if (name == Baudatei)
            NimmBaudaten(eintrag.pfad);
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

    /// Those beside the sources, and in "build", are found anyway.
    void NimmBaudaten(std::u16string_view pfad) {
        hatBaudaten_ = true;
        const std::u16string_view ordner = Pfad::Ordner(pfad);
        if (Pfad::Name(Pfad::Ordner(ordner)) != u"build")
            return;
        if (const int64_t zeit = Lesedatei(pfad).Schreibzeit(); zeit > bauzeit_) {
            bauzeit_ = zeit;
            baudaten_ = ordner;
        }
    }

    const std::u16string wurzel_;
    std::deque<std::u16string> offene_;
    std::set<std::u16string> koepfe_, makeordner_;
    std::vector<std::u16string> quellen_;
    std::u16string baudaten_;
    int64_t bauzeit_ = 0;
    bool hatBaudaten_ = false, hatC_ = false, hatCpp_ = false, hatConfig_ = false;
};

} // namespace

Quellordner Quellordner::Von(std::u16string_view ordner) {
    return ordner.empty() ? Quellordner() : Quellensuche(ordner).Ergebnis();
}

void Quellordner::LegeBaudatenAn(std::u16string_view ordner) {
    constexpr size_t MaxQuellen = 500; // servers read them all
    if (Quellen.empty())
        return;
    Json::Liste alle;
    for (const std::u16string& quelle : Quellen) {
        Baudaten::Schalter schalter = Schalter;
        OrdneKoepfe(schalter, quelle, Makeordner);
        if (IstGemischt && Pfad::Endung(quelle) != u".c")
            schalter.emplace_back(Cppstandard);
        if (Quellen.size() <= MaxQuellen)
            alle.push_back(Baudaten::Vermutet(ordner, quelle, schalter));
    }
    try {
        Baudaten::SetzeVermutete(ordner, alle);
        this->Baudaten = Baudaten::Ablage(ordner);
    } catch (const Ausnahme&) { // there is less help then
    }
}

} // namespace Tervan::Studio
