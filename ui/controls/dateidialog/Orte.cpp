/*
 * Gathers the places offered for quick access: the user's own folders, the mounted disks and the
 * bookmarks of GTK. The three steps append to one list, and their order counts, because a bookmark
 * is left out when its path is already there. A settings file that can't be read yields no lines,
 * and lines of another form are skipped, so a desktop without these files just gets fewer places.
 */
#include "ui/controls/dateidialog/Orte.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/vorlagen/Symbole.h"

#include <fstream>

namespace Tervan::UI::Controls {

namespace {

using Symbol = Ref<Media::PathGeometry>;

// On a square of 16 units, as those that all controls share.
constexpr const char16_t *Bildschirm = u"M1.5 2.5H14.5V11.5H9V13H11V14.5H5V13H7V11.5H1.5Z M3 4V10H13V4Z",
                         *Ladepfeil = u"M7.25 1.5H8.75V8.13L11.44 5.44L12.5 6.5L8 11L3.5 6.5L4.56 "
                                      u"5.44L7.25 8.13Z M2.5 12.5H13.5V14H2.5Z",
                         *Bild = u"M1.5 2.5H14.5V13.5H1.5Z M3 4V9.9L6 6.9L9 9.9L10.5 8.4L13 10.9V4Z M10.75 "
                                 u"5A1.25 1.25 0 1 1 10.74 5Z",
                         *Note = u"M6 2.5L13.5 1V11.5A2.25 2.25 0 1 1 12 9.38V5.35L7.5 6.25V13A2.25 2.25 0 1 "
                                 u"1 6 10.88Z",
                         *Film = u"M1.5 3H14.5V13H1.5Z M3 4.5V11.5H13V4.5Z M6.5 5.75L10.5 8L6.5 10.25Z",
                         *Platte = u"M3.5 3H12.5L14.5 9V13H1.5V9Z M4.6 4.5L3.1 9H12.9L11.4 4.5Z M10.5 "
                                   u"10.25H12.5V11.75H10.5Z";

/// Settings of the desktop are short; a longer file is none.
std::vector<std::u16string> Zeilen(const std::u16string& datei) {
    std::vector<std::u16string> zeilen;
    try {
        const Bytes bytes = LiesDatei(datei, 1 << 20);
        const std::u16string text = VonUtf8(AlsZeichen(bytes));
        for (const std::u16string_view zeile : Teile(text, u'\n'))
            zeilen.emplace_back(Trimme(zeile));
    } catch (const Ausnahme&) {
        // Not every desktop has it.
    }
    return zeilen;
}

void LiesEigene(std::vector<Ref<Ort>>& orte) {
    const std::u16string heim = Heimordner();
    // Without a home folder, paths that begin with $HOME can't be resolved, so this whole group is
    // left out.
    if (heim.empty())
        return;
    orte.push_back(Neu<Ort>(u"Persönlicher Ordner", heim, Symbole::Startseite()));
    const std::pair<std::u16string_view, Symbol> arten[] = {
        {u"DESKTOP", Media::PathGeometry::Parse(Bildschirm)}, {u"DOCUMENTS", Symbole::Datei()},
        {u"DOWNLOAD", Media::PathGeometry::Parse(Ladepfeil)}, {u"PICTURES", Media::PathGeometry::Parse(Bild)},
        {u"MUSIC", Media::PathGeometry::Parse(Note)},         {u"VIDEOS", Media::PathGeometry::Parse(Film)},
    };
    const auto zeilen = Zeilen(Pfad::Verbinde(Konfigurationsordner(), u"user-dirs.dirs"));
    // The outer loop runs over the kinds, so the places come in the order of the table, whatever
    // the order in the file.
    for (const auto& [art, symbol] : arten)
        for (std::u16string_view zeile : zeilen) {
            const std::u16string anfang = u"XDG_" + std::u16string(art) + u"_DIR=\"";
            // A line that ends right after the opening quote passes the first two tests, as that
            // quote serves as both. The length below would then wrap around zero.
            if (!zeile.starts_with(anfang) || !zeile.ends_with(u'"') || zeile.size() <= anfang.size())
                continue;
            // For XDG_DOWNLOAD_DIR="$HOME/Downloads", 34 characters long with a start of 18, this
            // leaves the 15 of $HOME/Downloads.
            zeile = zeile.substr(anfang.size(), zeile.size() - anfang.size() - 1);
            std::u16string pfad(zeile);
            if (zeile.starts_with(u"$HOME/"))
                pfad = Pfad::Verbinde(heim, zeile.substr(6));
            pfad = Pfad::OhneEndtrenner(pfad);
            // A kind set to the home folder itself would only repeat the first place, and one
            // whose folder doesn't exist would lead nowhere.
            if (pfad != heim && ArtVon(pfad) == Dateiart::Ordner)
                orte.push_back(Neu<Ort>(std::u16string(Pfad::Name(pfad)), pfad, symbol));
        }
}

/// The kernel writes blanks and the like as "\040".
std::u16string OhneMaske(std::string_view text) {
    std::string klar;
    for (size_t i = 0; i < text.size(); i++)
        if (text[i] == '\\' && i + 3 < text.size()) {
            // Three octal digits make one byte: "\040" gives 4 << 3 = 32, a blank, and "\134"
            // gives 64 + 24 + 4 = 92, the backslash itself. The bytes are joined first and decoded
            // together at the end, since a character may take several of them.
            klar += char((text[i + 1] - '0') << 6 | (text[i + 2] - '0') << 3 | (text[i + 3] - '0'));
            i += 3;
        } else
            klar += text[i];
    return Pfad::VonSystem(klar);
}

/// Without a look at the disks themselves, one of which may hang.
void LiesPlatten(std::vector<Ref<Ort>>& orte) {
    const auto symbol = Media::PathGeometry::Parse(Platte);
    // A local root fits none of the tests below, so it is added here.
    orte.push_back(Neu<Ort>(u"Dateisystem", u"/", symbol));
    std::ifstream liste("/proc/self/mounts");
    // Splitting at blanks works because those inside a path are masked. The getline takes the
    // remaining fields, so that the next round starts on a new line.
    for (std::string quelle, ort, art, rest; liste >> quelle >> ort >> art && std::getline(liste, rest);) {
        // Network file systems count wherever they are mounted, others only below the usual
        // folders for disks, which keeps out the likes of /proc and /sys. The prefix also covers
        // nfs4.
        const bool netz = art.starts_with("nfs") || art == "cifs" || art == "fuse.sshfs" || art == "9p";
        if (netz || ort.starts_with("/media/") || ort.starts_with("/run/media/") ||
            ort.starts_with("/mnt/")) {
            const std::u16string pfad = OhneMaske(ort);
            orte.push_back(Neu<Ort>(std::u16string(Pfad::Name(pfad)), pfad, symbol));
        }
    }
}

void LiesLesezeichen(std::vector<Ref<Ort>>& orte) {
    for (const std::u16string& zeile : Zeilen(Pfad::Verbinde(Konfigurationsordner(), u"gtk-3.0/bookmarks"))) {
        // A line without a blank has no name of its own. The position is then cut to the length of
        // the line, so that the second substr gives an empty text; with npos it would throw.
        const size_t luecke = std::min(zeile.find(u' '), zeile.size());
        const auto pfad = Dateiuri::Pfad(std::u16string_view(zeile).substr(0, luecke));
        // Also finds bookmarks added in earlier rounds, so a path marked twice appears once, under
        // its first name. Only the texts of the paths are compared, which needs no access to a
        // disk that may hang.
        if (!pfad || std::ranges::any_of(orte, [&](const auto& ort) { return ort->Pfad == *pfad; }))
            continue;
        const std::u16string_view name = Trimme(std::u16string_view(zeile).substr(luecke));
        orte.push_back(
            Neu<Ort>(std::u16string(name.empty() ? Pfad::Name(*pfad) : name), *pfad, Symbole::SternUmriss()));
    }
}

} // namespace

std::vector<Ref<Ort>> LiesOrte() {
    std::vector<Ref<Ort>> orte;
    LiesEigene(orte);
    LiesPlatten(orte);
    LiesLesezeichen(orte);
    return orte;
}

} // namespace Tervan::UI::Controls
