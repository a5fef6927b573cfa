#include "app/host/Programmsuche.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <tuple>

#include <elf.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Tervan::Studio::Programmsuche {

namespace {

constexpr int MaxTiefe = 6, MaxEintraege = 50'000;

struct Elfdatei {
    bool IstProgramm = false; // and no library
    bool HatDebugInformation = false;
};

template <typename T>
std::vector<T> LiesTabelle(const Lesedatei& datei, uint64_t ort, uint16_t zahl) {
    std::vector<T> tabelle(zahl);
    const Bytes bytes = datei.LiesAb(int64_t(ort), int64_t(zahl * sizeof(T)));
    std::memcpy(tabelle.data(), bytes.data(), bytes.size());
    return tabelle;
}

/// Nothing if it is no file of this kind, or a damaged one.
std::optional<Elfdatei> LiesElf(std::u16string_view pfad) {
    try {
        const Lesedatei datei(pfad);
        if (datei.Laenge() < int64_t(sizeof(Elf64_Ehdr)))
            return std::nullopt;
        const Elf64_Ehdr kopf = LiesTabelle<Elf64_Ehdr>(datei, 0, 1)[0];
        if (std::memcmp(kopf.e_ident, ELFMAG, SELFMAG) != 0 || kopf.e_ident[EI_CLASS] != ELFCLASS64)
            return std::nullopt;
        Elfdatei elf{.IstProgramm = kopf.e_type == ET_EXEC};
        if (kopf.e_type == ET_DYN) // an interpreter is what a library lacks
            for (const auto& teil : LiesTabelle<Elf64_Phdr>(datei, kopf.e_phoff, kopf.e_phnum))
                elf.IstProgramm |= teil.p_type == PT_INTERP;
        const auto abschnitte = LiesTabelle<Elf64_Shdr>(datei, kopf.e_shoff, kopf.e_shnum);
        if (kopf.e_shstrndx >= abschnitte.size())
            return elf;
        const auto& namen = abschnitte[kopf.e_shstrndx];
        const Bytes text =
            datei.LiesAb(int64_t(namen.sh_offset), int64_t(std::min<uint64_t>(namen.sh_size, 1 << 20)));
        elf.HatDebugInformation = AlsZeichen(text).find("debug_info") != std::string_view::npos;
        return elf;
    } catch (const Ausnahme&) {
        return std::nullopt;
    }
}

/// "sl-5.02" holds the program "sl".
std::u16string OhneVersion(std::u16string_view ordner) {
    std::u16string name = NachKlein(Pfad::Name(Pfad::OhneEndtrenner(ordner)));
    size_t ende = name.size();
    while (ende > 0 && (name[ende - 1] == u'.' || (name[ende - 1] >= u'0' && name[ende - 1] <= u'9')))
        ende--;
    if (ende < name.size() && ende > 1 && (name[ende - 1] == u'-' || name[ende - 1] == u'_'))
        name.resize(ende - 1);
    return name;
}

bool IstTest(std::u16string_view pfad) {
    for (std::u16string_view teil : Teile(pfad, u'/'))
        for (std::u16string_view wort : {u"test", u"example", u"beispiel"})
            if (Beginnt(teil, wort, GrossKlein::EgalAscii) || Endet(teil, wort, GrossKlein::EgalAscii))
                return true;
    return false;
}

class Suche {
public:
    explicit Suche(std::u16string_view ordner) : ordner_(ordner), name_(OhneVersion(ordner)) {}

    std::vector<std::u16string> Finde() {
        Durchsuche(ordner_, 0);
        std::ranges::sort(gefundene_, std::greater());
        std::vector<std::u16string> pfade;
        for (auto& [rang, pfad] : gefundene_)
            pfade.push_back(std::move(pfad));
        return pfade;
    }

private:
    void Durchsuche(const std::u16string& ordner, int tiefe) {
        static const std::set<std::u16string_view> Fremde = {u"node_modules", u"CMakeFiles"};
        std::vector<Ordnereintrag> eintraege;
        try {
            eintraege = LiesOrdner(ordner);
        } catch (const Ausnahme&) { // somebody else's
        }
        for (const Ordnereintrag& e : eintraege) {
            const std::u16string_view name = Pfad::Name(e.pfad);
            if (name.starts_with(u'.') || ++gesehene_ > MaxEintraege)
                continue;
            if (!e.istOrdner)
                Pruefe(e.pfad);
            else if (!e.istVerweis && tiefe < MaxTiefe && !Fremde.contains(name))
                Durchsuche(e.pfad, tiefe + 1);
        }
    }
    void Pruefe(const std::u16string& pfad) {
        struct stat angaben {};
        const std::string name = Pfad::FuerSystem(pfad);
        if (stat(name.c_str(), &angaben) != 0 || !S_ISREG(angaben.st_mode) || !(angaben.st_mode & S_IXUSR))
            return;
        const auto elf = LiesElf(pfad);
        if (!elf || !elf->IstProgramm)
            return;
        const bool wieOrdner = NachKlein(Pfad::Name(pfad)) == name_;
        gefundene_.push_back({{elf->HatDebugInformation, !IstTest(pfad.substr(ordner_.size())), wieOrdner,
                               int64_t(angaben.st_size)},
                              pfad});
    }

    using Rang = std::tuple<bool, bool, bool, int64_t>;
    const std::u16string ordner_, name_;
    std::vector<std::pair<Rang, std::u16string>> gefundene_;
    int gesehene_ = 0;
};

/// Its name, that of its program, and that of the script that it runs.
bool Heisst(const std::filesystem::path& prozess, const std::string& name) {
    std::string text;
    std::getline(std::ifstream(prozess / "comm"), text);
    if (text == name)
        return true;
    std::ifstream zeile(prozess / "cmdline");
    for (int i = 0; i < 2 && std::getline(zeile, text, '\0'); i++)
        if (text.substr(text.rfind('/') + 1) == name)
            return true;
    return false;
}

/// When it began: numbers start again some day.
uint64_t Beginn(const std::filesystem::path& prozess) {
    std::string text, wert;
    std::getline(std::ifstream(prozess / "stat"), text, '\0');
    std::istringstream werte(text.substr(text.rfind(')') + 1)); // behind its name
    for (int i = 0; i < 20; i++)
        werte >> wert;
    return std::strtoull(wert.c_str(), nullptr, 10);
}

} // namespace

std::vector<std::u16string> InOrdner(std::u16string_view ordner) { return Suche(ordner).Finde(); }

std::optional<bool> HatDebugInformation(std::u16string_view pfad) {
    const auto elf = LiesElf(pfad);
    return elf && elf->IstProgramm ? std::optional(elf->HatDebugInformation) : std::nullopt;
}

std::optional<int32_t> Prozess(std::u16string_view nummerOderName) {
    const std::string gesucht = NachUtf8(Trimme(nummerOderName));
    int32_t nummer = 0;
    const char* ende = gesucht.data() + gesucht.size();
    if (!gesucht.empty() && std::from_chars(gesucht.data(), ende, nummer).ptr == ende)
        return std::filesystem::exists("/proc/" + std::to_string(nummer)) ? std::optional(nummer)
                                                                          : std::nullopt;
    std::tuple<bool, uint64_t, int32_t> juengster;
    std::error_code egal;
    for (const auto& eintrag : std::filesystem::directory_iterator("/proc", egal)) {
        const int32_t id = std::atoi(eintrag.path().filename().c_str());
        if (id > 0 && id != getpid() && Heisst(eintrag.path(), gesucht))
            juengster = std::max(juengster, {!IstFremd(id), Beginn(eintrag.path()), id});
    }
    const int32_t id = std::get<int32_t>(juengster);
    return gesucht.empty() || id == 0 ? std::nullopt : std::optional(id);
}

bool IstFremd(int32_t prozess) {
    struct stat angaben {};
    return getuid() != 0 && stat(("/proc/" + std::to_string(prozess)).c_str(), &angaben) == 0 &&
           angaben.st_uid != getuid();
}

} // namespace Tervan::Studio::Programmsuche
