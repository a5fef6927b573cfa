/*
 * Applies the edits of a language server to many files as one step: open documents are changed
 * through their own interface, all others on disk. AnwendenAsync groups the edits by real path,
 * checks the open documents, writes the files in the background, checks again and changes the
 * documents last. Dateiaenderungen records each change with its old and new content, so that a
 * failure on the way can be taken back. Dateitausch writes one content only while the file still
 * holds the other.
 */
#include "app/kern/Bearbeitungen.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/dateien/TauscheDatei.h"
#include "global/sprachen/Zeilentafel.h"

namespace Tervan::Studio {

using namespace Global::Lsp;
using Global::Sprachen::Zeilentafel;

namespace {

using Wahltext = std::optional<std::u16string>;
using Dateiedits = std::map<std::u16string, Dokumentaenderung>; // by path

// 64 MiB, both for files that are read and for the text that edits produce.
constexpr int64_t Hoechstgroesse = 64 << 20;
constexpr std::string_view Marke = "\xEF\xBB\xBF"; // some files say with it that they are UTF-8

/// All or none.
Wahltext AendereDateien(const Dateiedits& dateien, Dateiaenderungen& geaenderte) {
    for (auto& [pfad, aenderung] : dateien) {
        std::u16string grund;
        try {
            geaenderte.Aendere(pfad, aenderung.Edits);
            continue;
        } catch (const IOException& e) {
            grund = e.Nachricht();
        } catch (const UnauthorizedAccessException& e) {
            grund = e.Nachricht();
        }
        // The first failure takes back everything recorded so far, and the message also names the
        // files for which that failed.
        return Verbinde(Pfad::Name(pfad), u" liess sich nicht ändern: ", grund, geaenderte.NimmZurueck());
    }
    return std::nullopt;
}

/// Disks may be slow.
Aufgabe<Wahltext> AendereDateienAsync(Dateiedits dateien, std::shared_ptr<Dateiaenderungen> geaenderte) {
    return ImHintergrundAsync([dateien = std::move(dateien), geaenderte = std::move(geaenderte)] {
        return AendereDateien(dateien, *geaenderte);
    });
}

/// A server may name one file in several ways, so the edits are put together by path. Throws for what is no
/// file.
Aufgabe<Dateiedits> OrdneAsync(std::vector<Dokumentaenderung> aenderungen) {
    return ImHintergrundAsync([aenderungen = std::move(aenderungen)] {
        Dateiedits dateien;
        for (const auto& [uri, edits, version] : aenderungen) {
            const auto pfad = Dateiuri::Pfad(uri);
            if (!pfad)
                throw IOException(u"Keine Datei: " + uri);
            auto& datei = dateien[EchterPfad(*pfad)];
            // If several entries name the same file, the last version given counts.
            if (version)
                datei.Version = version;
            auto& alle = datei.Edits;
            const auto bisherige = alle; // clangd says twice what it knows by two names
            // Compared only with what earlier entries brought. Equal edits within one entry stay,
            // for inserting the same text twice can be meant.
            std::ranges::copy_if(edits, std::back_inserter(alle), [&](const TextEdit& edit) {
                return std::ranges::find(bisherige, edit) == bisherige.end();
            });
        }
        return dateien;
    });
}

/// Why a document would refuse the edits.
Wahltext Hindernis(const IOffenesDokument& dokument, std::span<const TextEdit> edits) {
    const std::u16string_view name = Pfad::Name(dokument.Pfad());
    if (const std::u16string grund = dokument.Sperrgrund(); !grund.empty())
        return Verbinde(name, u" liess sich nicht ändern: ", grund);
    // A trial run whose result is thrown away: it shows whether the edits fit before any file is
    // written.
    if (!Bearbeitungen::Neu(dokument.Text(), edits))
        return Verbinde(u"Die Änderungen an ", name, u" überlappen sich.");
    return std::nullopt;
}

} // namespace

void Dateiaenderungen::Lies(const std::u16string& pfad) {
    try {
        gelesene_.insert_or_assign(pfad, LiesDatei(pfad, Hoechstgroesse));
    } catch (const Ausnahme&) { // whoever changes it will hear of that
    }
}

void Dateiaenderungen::Aendere(const std::u16string& pfad, std::span<const TextEdit> edits) {
    const auto gelesene = gelesene_.find(pfad);
    // Content read earlier by Lies goes before what is on the disk now. If the file has changed
    // since, the write below is refused instead of overwriting that change.
    Bytes alt = gelesene != gelesene_.end() ? gelesene->second : LiesDatei(pfad, Hoechstgroesse);
    std::string_view bytes = AlsZeichen(alt);
    bool markiert = bytes.starts_with(Marke);
    // Another encoding would not survive being written as UTF-8.
    auto text = VonUtf8Streng(markiert ? bytes.substr(Marke.size()) : bytes);
    if (!text)
        throw IOException(u"Die Datei ist nicht in UTF-8 geschrieben.");
    auto neu = Bearbeitungen::Neu(*text, edits);
    if (!neu)
        throw IOException(u"Die Änderungen überlappen sich.");
    const std::string inhalt = (markiert ? std::string(Marke) : "") + NachUtf8(*neu);
    const auto n = AlsBytes(inhalt);
    const Dateitausch tausch{pfad, std::move(alt), Bytes({n.begin(), n.end()})};
    // Edits that change nothing neither touch the file nor leave anything to take back.
    if (std::ranges::equal(tausch.Alt, tausch.Neu))
        return;
    tausch.Schreibe(Dateitausch::Stand::Neu);
    // Recorded only after the write has succeeded, so NimmZurueck meets no file that was never
    // changed.
    alle_.push_back(tausch);
}

void Dateiaenderungen::Aendere(IOffenesDokument& dokument, std::span<const TextEdit> edits) {
    // The content is compared before and after, so an edit without effect isn't recorded.
    const std::string alt = dokument.Inhalt();
    dokument.ErsetzeMehrere(Bearbeitungen::Bereiche(dokument.Text(), edits));
    const std::string neu = dokument.Inhalt();
    const auto a = AlsBytes(alt), n = AlsBytes(neu);
    if (alt != neu)
        alle_.push_back(
            {dokument.EchterPfad(), Bytes({a.begin(), a.end()}), Bytes({n.begin(), n.end()}), true});
}

std::u16string Dateiaenderungen::NimmZurueck() {
    std::u16string bleibende;
    // The list is emptied first, so a second call takes nothing back twice.
    for (const Dateitausch& datei : std::exchange(alle_, {}))
        try {
            datei.Schreibe(Dateitausch::Stand::Alt);
        } catch (const Ausnahme& e) { // the others still get theirs
            bleibende += Verbinde(u"\n", Pfad::Name(datei.Pfad), u" behält die Änderung: ", e.Nachricht());
        }
    return bleibende;
}

Dateitausch::Stand Dateitausch::Jetzt() const {
    try {
        const Bytes inhalt = LiesDatei(Pfad, Hoechstgroesse);
        if (std::ranges::equal(inhalt, Neu))
            return Stand::Neu;
        if (std::ranges::equal(inhalt, Alt))
            return Stand::Alt;
    } catch (const Ausnahme&) { // somebody has removed it
    }
    // Unreadable or too large counts as changed by somebody else, so Schreibe leaves the file
    // alone.
    return Stand::Anders;
}

void Dateitausch::Schreibe(Stand stand) const {
    // To write Neu the file must hold Alt, and the other way round. Taking back therefore never
    // overwrites what somebody wrote in between.
    const Stand voriger = stand == Stand::Alt ? Stand::Neu : Stand::Alt;
    if (!TauscheDatei(Pfad, stand == Stand::Alt ? Alt : Neu, Schreibschutz::Achten,
                      [&] { return Jetzt() == voriger; }))
        throw IOException(u"Die Datei wurde inzwischen geändert.");
}

std::vector<CodeErsetzung> Bearbeitungen::Bereiche(std::u16string_view text,
                                                   std::span<const TextEdit> edits) {
    Zeilentafel zeilen;
    zeilen.Baue(text);
    auto index = [&](Position p) { return p.Line < 0 ? 0 : zeilen.Index(text, {p.Line, p.Character}); };
    std::vector<CodeErsetzung> bereiche;
    for (auto& edit : edits) {
        int32_t von = index(edit.Range.Start);
        // An end before the start becomes an insertion: from 7 to 3 gives 7 to 7. Negative lines
        // count as the start of the text.
        bereiche.push_back({von, std::max(von, index(edit.Range.End)), edit.NewText});
    }
    return bereiche;
}

std::optional<std::u16string> Bearbeitungen::Neu(std::u16string_view text, std::span<const TextEdit> edits) {
    // All edits are merged into one replacement from the first to the last changed place; callers
    // report a failure as overlapping edits.
    auto alle = Fasse(text, Bereiche(text, edits), Hoechstgroesse);
    if (!alle)
        return std::nullopt;
    return std::u16string(text).replace(alle->Von, alle->Bis - alle->Von, alle->Text);
}

IOffenesDokument* Bearbeitungen::Finde(std::u16string_view echterPfad) const {
    for (auto* dokument : offene_())
        if (dokument->EchterPfad() == echterPfad)
            return dokument;
    return nullptr;
}

Bearbeitungen::Staende Bearbeitungen::Merke() const {
    Staende staende;
    for (auto* dokument : offene_())
        staende.emplace(dokument->EchterPfad(), dokument->Stand());
    return staende;
}

Aufgabe<Wahltext> Bearbeitungen::AnwendenAsync(LspBearbeitung bearbeitung, std::optional<Staende> vorher,
                                               std::shared_ptr<Dateiaenderungen> geaenderte) {
    const Ref ich(this);
    if (bearbeitung.Fehler)
        co_return bearbeitung.Fehler;
    if (bearbeitung.HatDateiOperationen)
        co_return u"Die Bearbeitung will Dateien anlegen, umbenennen oder löschen; das geht nicht.";

    // Has to happen before the first co_await. Callers who noted the states earlier, before they
    // asked the server, also learn of changes made while it was answering.
    if (!vorher)
        vorher = Merke();
    Dateiedits dateien, offene;
    try {
        dateien = co_await OrdneAsync(std::move(bearbeitung.Aenderungen));
    } catch (const IOException& fehler) {
        co_return fehler.Nachricht();
    }
    // Documents that were open in vorher but are closed by now go here too, so that the check
    // below refuses them instead of writing the file. The iterator moves on before extract makes
    // the old one invalid.
    for (auto eintrag = dateien.begin(); eintrag != dateien.end();)
        if (const auto dieser = eintrag++; Finde(dieser->first) || vorher->contains(dieser->first))
            offene.insert(dateien.extract(dieser));

    auto geaenderter = [&]() -> Wahltext {
        for (const auto& [pfad, aenderung] : offene) {
            auto* dokument = Finde(pfad);
            auto stand = vorher->find(pfad);
            // Refuses documents that were closed, opened or changed since vorher, and those for
            // which the server reckoned with another version.
            if (!dokument || stand == vorher->end() || stand->second != dokument->Stand() ||
                (aenderung.Version && aenderung.Version != dokument->Version()))
                return Verbinde(Pfad::Name(pfad), u" wurde inzwischen geändert.");
        }
        return std::nullopt;
    };
    if (auto grund = geaenderter())
        co_return grund;
    // Finde can't give null here, for the check above has just found each of these documents.
    for (const auto& [pfad, aenderung] : offene) // before anything is written
        if (auto grund = Hindernis(*Finde(pfad), aenderung.Edits))
            co_return grund;
    if (!geaenderte)
        geaenderte = std::make_shared<Dateiaenderungen>();
    auto geschrieben = AendereDateienAsync(std::move(dateien), geaenderte);
    if (auto grund = co_await geschrieben)
        co_return grund;
    if (auto grund = geaenderter()) { // while the files were written
        const auto nimmZurueck = [geaenderte] { return geaenderte->NimmZurueck(); };
        // Takes back all that geaenderte holds, including what earlier calls with the same object
        // have recorded.
        const std::u16string bleibende = co_await ImHintergrundAsync(nimmZurueck);
        co_return *grund + bleibende;
    }
    // No co_await lies between the second check and this loop, so it works on the states that were
    // just checked.
    for (const auto& [pfad, aenderung] : offene)
        geaenderte->Aendere(*Finde(pfad), aenderung.Edits);
    co_return std::nullopt;
}

} // namespace Tervan::Studio
