/*
 * Keeps one list of findings for each document and source, and tells listeners which documents
 * have changed. Setze replaces a single list, SetzeQuelle all lists of a source, and Verschiebe
 * moves positions in the lists of the other sources. Documents are looked up by Schluessel(uri),
 * so that different spellings of a URI can meet in one entry. Trage and Entferne expect sperre_ to
 * be held, while Geaendert is raised after its release, so that a listener can call Von or Alle.
 */
#include "app/kern/DiagnosenSammlung.h"

#include "basis/dateien/Dateiuri.h"

namespace Tervan::Studio {

using Dateiuri::Schluessel;

namespace {

constexpr size_t HoechstensJeQuelle = 10'000;
constexpr size_t HoechstensAlle = 50'000;

// Severities outside 1 to 4 are pulled in: 0 or less counts as Fehler, 7 becomes 4, which is
// Meldung. An empty code becomes none at all.
SprachDiagnose Uebernimm(const Global::Lsp::Diagnostic& d, const std::u16string& uri,
                         const std::u16string& sprache) {
    return {.Uri = uri,
            .Sprache = sprache,
            .Bereich = d.Range,
            .Schwere = d.Severity <= 0 ? DiagnoseSchwere::Fehler : DiagnoseSchwere(std::min(d.Severity, 4)),
            .Code = d.Code != u"" ? d.Code : std::nullopt,
            .Meldung = d.Message};
}

} // namespace

int32_t DiagnosenSammlung::Setze(const std::u16string& sprache, const Global::Lsp::Diagnosenliste& liste) {
    if (liste.Uri.empty())
        return liste.Verworfen;
    Diagnosen diagnosen;
    for (auto& d : liste.Diagnostics)
        diagnosen.push_back(Uebernimm(d, liste.Uri, sprache));
    int32_t verworfen = liste.Verworfen;
    {
        std::lock_guard halt(sperre_);
        // The old list goes first, so that its room counts for the new one: with 50,000 held,
        // 10,000 can still take the place of 10,000 without loss.
        Entferne(Schluessel(liste.Uri), sprache);
        verworfen += Trage(Schluessel(liste.Uri), sprache, std::move(diagnosen));
        gekuerzt_ += verworfen;
    }
    Geaendert(liste.Uri);
    return verworfen;
}

int32_t DiagnosenSammlung::SetzeQuelle(const std::u16string& quelle, std::vector<SprachDiagnose> diagnosen) {
    std::vector<std::pair<std::u16string, Diagnosen>> gruppen; // by document, in the order in which they come
    std::unordered_map<std::u16string, size_t> gruppeVon;
    for (auto& d : diagnosen) {
        d.Sprache = quelle;
        // A new key gets the index of the group about to be added. Findings for x, y, x give group
        // 0 with two and group 1 with one.
        auto [eintrag, neu] = gruppeVon.emplace(Schluessel(d.Uri), gruppen.size());
        if (neu)
            gruppen.emplace_back(eintrag->first, Diagnosen());
        gruppen[eintrag->second].second.push_back(std::move(d));
    }

    std::vector<std::u16string> betroffene;
    int32_t verworfen = 0;
    {
        std::lock_guard halt(sperre_);
        for (auto dokument = dokumente_.begin(); dokument != dokumente_.end();) {
            auto& [schluessel, quellen] = *dokument;
            if (const auto alte = quellen.extract(quelle)) {
                anzahl_ -= alte.mapped()->size();
                // front() relies on Trage never storing an empty list. The reference points into
                // the extracted node, so it holds as long as alte does.
                const std::u16string& uri = alte.mapped()->front().Uri;
                // A document that gets a new list is reported by the next loop. It is added here
                // only if the old list spelled the URI differently, so that listeners hear of both
                // spellings.
                const auto gruppe = gruppeVon.find(schluessel);
                if (gruppe == gruppeVon.end() || gruppen[gruppe->second].second[0].Uri != uri)
                    betroffene.push_back(uri);
            }
            dokument = quellen.empty() ? dokumente_.erase(dokument) : std::next(dokument);
        }
        // Starts after all old lists of the source are out, so that their room is free. If the
        // total runs out, the later groups lose. The URI has to be read before the group is moved
        // away.
        for (auto& [schluessel, gruppe] : gruppen) {
            betroffene.push_back(gruppe[0].Uri);
            verworfen += Trage(std::move(schluessel), quelle, std::move(gruppe));
        }
        gekuerzt_ += verworfen;
    }
    for (auto& uri : betroffene)
        Geaendert(uri);
    return verworfen;
}

void DiagnosenSammlung::Verschiebe(const std::u16string& uri, const std::u16string& sprache,
                                   Global::Lsp::Position ab, int32_t zeilen) {
    bool verschoben = false;
    {
        std::lock_guard halt(sperre_);
        const auto dokument = dokumente_.find(Schluessel(uri));
        if (dokument == dokumente_.end())
            return;
        auto stehtDavor = [&](const SprachDiagnose& d) {
            const auto& anfang = d.Bereich.Start;
            return std::tie(anfang.Line, anfang.Character) < std::tie(ab.Line, ab.Character);
        };
        for (auto& [quelle, funde] : dokument->second) {
            if (quelle == sprache || std::ranges::all_of(*funde, stehtDavor))
                continue;
            // Alle() may have handed this list out, so a copy is changed and then put in its
            // place.
            Diagnosen diagnosen = *funde;
            for (SprachDiagnose& d : diagnosen)
                if (auto& [anfang, ende] = d.Bereich; !stehtDavor(d)) {
                    anfang.Line = std::max(anfang.Line + zeilen, ab.Line);
                    ende.Line = std::max(ende.Line + zeilen, anfang.Line);
                }
            funde = std::make_shared<Diagnosen>(std::move(diagnosen));
            verschoben = true;
        }
    }
    if (verschoben)
        Geaendert(uri);
}

/// How many found no room.
int32_t DiagnosenSammlung::Trage(std::u16string schluessel, const std::u16string& quelle,
                                 Diagnosen diagnosen) {
    size_t angeboten = diagnosen.size();
    // The first findings stay: with 45,000 held, 5,000 of 10,000 fit. As each addition is cut to
    // the room left, anzahl_ can't pass HoechstensAlle and the subtraction can't wrap.
    diagnosen.resize(std::min({angeboten, HoechstensJeQuelle, HoechstensAlle - anzahl_}));
    anzahl_ += diagnosen.size();
    auto verworfen = static_cast<int32_t>(angeboten - diagnosen.size());
    if (!diagnosen.empty())
        dokumente_[std::move(schluessel)][quelle] = std::make_shared<Diagnosen>(std::move(diagnosen));
    return verworfen;
}

void DiagnosenSammlung::Entferne(const std::u16string& schluessel, const std::u16string& quelle) {
    const auto dokument = dokumente_.find(schluessel);
    if (dokument == dokumente_.end())
        return;
    if (const auto knoten = dokument->second.extract(quelle))
        anzahl_ -= knoten.mapped()->size();
    if (dokument->second.empty())
        dokumente_.erase(dokument);
}

std::vector<SprachDiagnose> DiagnosenSammlung::Von(std::u16string_view uri) const {
    std::lock_guard halt(sperre_);
    Diagnosen ergebnis;
    if (auto dokument = dokumente_.find(Schluessel(uri)); dokument != dokumente_.end())
        for (auto& [quelle, funde] : dokument->second)
            ergebnis.insert(ergebnis.end(), funde->begin(), funde->end());
    return ergebnis;
}

std::vector<DiagnosenSammlung::Funde> DiagnosenSammlung::Alle() const {
    // Copies pointers rather than findings, which keeps the time under the lock short.
    std::lock_guard halt(sperre_);
    std::vector<Funde> ergebnis;
    for (auto& [schluessel, quellen] : dokumente_)
        for (auto& [quelle, funde] : quellen)
            ergebnis.push_back(funde);
    return ergebnis;
}

int32_t DiagnosenSammlung::Gekuerzt() const {
    std::lock_guard halt(sperre_);
    return gekuerzt_;
}

} // namespace Tervan::Studio
