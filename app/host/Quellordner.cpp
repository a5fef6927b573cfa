#include "app/host/Quellordner.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"

#include <deque>
#include <set>

namespace Tervan::Studio {

namespace {

constexpr int MaxEintraege = 20'000;
constexpr size_t MaxOrdner = 200;

class Quellen {
public:
    explicit Quellen(std::u16string_view ordner) : wurzel_(Pfad::OhneEndtrenner(ordner)) {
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
        Quellordner ergebnis{{}, baudaten_};
        for (const std::u16string& ordner : koepfe_) // those of the system first: many have a "list.h"
            ergebnis.Schalter.push_back(u"-idirafter" + ordner);
        if (hatConfig_)
            ergebnis.Schalter.push_back(u"-DHAVE_CONFIG_H"); // as "configure" would
        if (hatC_ != hatCpp_)
            ergebnis.Schalter.push_back(hatC_ ? u"-xc" : u"-std=gnu++20");
        return ergebnis;
    }

private:
    void Sieh(const Ordnereintrag& eintrag) {
        static const std::set<std::u16string_view> Fremde = {u"node_modules", u"CMakeFiles"},
                                                   Cpp = {u".cc", u".cpp", u".cxx", u".hh", u".hpp", u".hxx"};
        const std::u16string_view name = Pfad::Name(eintrag.pfad), endung = Pfad::Endung(name);
        if (eintrag.istOrdner) {
            if (!eintrag.istVerweis && !name.starts_with(u'.') && !Fremde.contains(name))
                offene_.push_back(eintrag.pfad);
            return;
        }
        hatC_ |= endung == u".c";
        hatCpp_ |= Cpp.contains(endung);
        hatConfig_ |= name == u"config.h";
        if (name == u"compile_commands.json")
            NimmBaudaten(eintrag.pfad);
        if (endung == u".h" || endung == u".hpp")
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
    std::set<std::u16string> koepfe_;
    std::u16string baudaten_;
    int64_t bauzeit_ = 0;
    bool hatC_ = false, hatCpp_ = false, hatConfig_ = false;
};

} // namespace

Quellordner Quellordner::Von(std::u16string_view ordner) {
    return ordner.empty() ? Quellordner() : Quellen(ordner).Ergebnis();
}

} // namespace Tervan::Studio
