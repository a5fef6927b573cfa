/*
 * Turns an evaluated project into a compilation and keeps it in step with the disk. Baue measures
 * the sources, parses them on several threads, fetches the libraries through Bibliotheken and puts
 * all of it into a new Projektstand. Later LiesNach compares each file's write time and length
 * with those noted at reading and swaps changed trees in through Ersetze; LassAus makes the
 * compilation again without the part that cost too much. Ersetze leaves Version alone, so raising
 * it is up to its caller.
 */
#include "larix/projekt/Projektstand.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Textdatei.h"
#include "basis/text/Text.h"
#include "larix/projekt/XmlDoku.h"

#include <thread>

namespace Tervan::UI::Larix {

namespace {

struct Dateistand {
    int64_t Schreibzeit = 0, Laenge = 0;
    bool operator==(const Dateistand&) const = default;
};
// A file that can't be opened gives {0, 0}, as in a Quelle that was never read, so one that stays
// missing doesn't look changed.
Dateistand StandVon(const std::u16string& pfad) {
    try {
        const Lesedatei datei(pfad);
        return {datei.Schreibzeit(), datei.Laenge()};
    } catch (const Ausnahme&) {
        return {};
    }
}

/// Calls `arbeite` with 0, 1, 2 … on all processors, and ends when all are done.
template <typename F>
void Gleichzeitig(size_t anzahl, F&& arbeite) {
    struct Stand {
        std::atomic<size_t> Naechster = 0, Fertige = 0;
        Warteereignis Ende{Warteereignis::Bleibend};
    };
    // Shared, because the helper that sets the event may still be inside Setze when the caller has
    // woken up and left. `arbeite` can be a reference: no helper touches it after counting itself
    // in Fertige.
    const auto stand = std::make_shared<Stand>();
    // hardware_concurrency may return 0, hence the max. 3 sources on 8 processors get 3 helpers.
    const size_t helfer = std::min<size_t>(anzahl, std::max(1u, std::thread::hardware_concurrency()));
    for (size_t i = 0; i < helfer; i++)
        ImHintergrund([stand, anzahl, helfer, &arbeite] {
            for (size_t n; (n = stand->Naechster++) < anzahl;)
                arbeite(n);
            if (++stand->Fertige == helfer)
                stand->Ende.Setze();
        });
    if (helfer)
        stand->Ende.Warte();
}

std::vector<std::u16string> OhneDoppelte(const std::vector<std::u16string>& pfade) {
    std::vector<std::u16string> einmal;
    std::unordered_map<std::u16string_view, bool> schon;
    for (const std::u16string& pfad : pfade)
        if (schon.emplace(pfad, true).second)
            einmal.push_back(pfad);
    return einmal;
}

} // namespace

Ref<CSharp::MetadataReference> Bibliotheken::Hole(const Referenz& referenz) {
    int64_t zeit;
    try {
        zeit = Lesedatei(referenz.Pfad).Schreibzeit();
    } catch (const Ausnahme&) {
        return nullptr;
    }
    // The null is a placeholder: a new entry, or one with another write time, is loaded at once. A
    // null result is kept too, until the write time changes.
    auto [e, neu] = eintraege_.try_emplace(referenz.Pfad, Eintrag{zeit, nullptr});
    if (neu || e->second.Schreibzeit != zeit)
        e->second = {zeit,
                     CSharp::MetadataReference::CreateFromFile(referenz.Pfad, XmlDoku::Neben(referenz))};
    return e->second.Bibliothek;
}

CSharp::ParseOptions Projektbau::Optionen(const ProjektInfo& info) {
    return {.LanguageVersion = CSharp::ParseOptions::LiesLanguageVersion(info.LangVersion),
            .PreprocessorSymbols = info.Defines};
}

Quelle Projektbau::LiesQuelle(const std::u16string& pfad, const CSharp::ParseOptions& optionen,
                              bool mitText) {
    Quelle quelle;
    std::u16string text;
    try {
        Lesedatei datei(pfad);
        quelle.Schreibzeit = datei.Schreibzeit();
        quelle.Laenge = datei.Laenge();
        // Time and length are noted before this, so a source without text for its size still
        // doesn't look changed to LiesNach.
        if (mitText && quelle.Laenge <= MaxQuelle)
            text = TextVon(datei.Lies(quelle.Laenge));
    } catch (const Ausnahme&) {
        // It counts as a source without text.
    }
    quelle.Baum = CSharp::SyntaxTree::ParseText(std::move(text), optionen, pfad);
    return quelle;
}

void Projektbau::Ersetze(Projektstand& stand, Quelle& alte, Quelle neue) {
    // Needs the tree that the compilation still holds, so `alte` is overwritten only at the end.
    stand.Kompilation = stand.Kompilation->ReplaceSyntaxTree(alte.Baum, neue.Baum);
    // An empty Aufwand, not one of 0, marks a tree as too costly.
    if (neue.Baum->Aufwand())
        stand.ZuAufwendige.erase(neue.Baum->FilePath());
    else
        stand.ZuAufwendige.insert(neue.Baum->FilePath());
    alte = std::move(neue);
}

bool Projektbau::LassAus(Projektstand& stand) {
    constexpr size_t MaxAusgelassene = 8;
    const CSharp::Compilation& alte = *stand.Kompilation;
    const std::u16string name = alte.ZuAufwendiges();
    std::vector<Ref<CSharp::SyntaxTree>> baeume = alte.SyntaxTrees();
    std::vector<Ref<CSharp::MetadataReference>> verweise = alte.References();
    const auto quelle = stand.Baeume.find(name);
    // The name is the path of a source or the name of an assembly. A source stays as an empty tree
    // with its path and options; a library is removed.
    if (quelle != stand.Baeume.end()) {
        auto leer = CSharp::SyntaxTree::ParseText({}, quelle->second.Baum->Options(), name);
        std::ranges::replace(baeume, quelle->second.Baum, leer);
        quelle->second.Baum = std::move(leer);
    } else if (!std::erase_if(verweise, [&](const auto& v) { return v->AssemblyName() == name; })) {
        return false;
    }
    // Gives up at 8 entries, those from Baue included, or when the same name comes a second time.
    if (stand.ZuAufwendige.size() >= MaxAusgelassene || !stand.ZuAufwendige.insert(name).second)
        return false;
    stand.Kompilation = CSharp::Compilation::Create(stand.Info.AssemblyName, std::move(baeume),
                                                    std::move(verweise), alte.Options());
    stand.Version++;
    return true;
}

void Projektbau::LiesNach(Projektstand& stand) {
    bool geaendert = false;
    for (auto& [pfad, quelle] : stand.Baeume)
        if (StandVon(pfad) != Dateistand{quelle.Schreibzeit, quelle.Laenge}) {
            Ersetze(stand, quelle, LiesQuelle(pfad, quelle.Baum->Options()));
            geaendert = true;
        }
    stand.Version += geaendert;
}

Ref<Projektstand> Projektbau::Baue(ProjektInfo info, Bibliotheken& bibliotheken,
                                   const CancellationToken& ct) {
    const CSharp::ParseOptions optionen = Optionen(info);
    const std::vector<std::u16string> quellen = OhneDoppelte(info.Quellen);
    std::vector<bool> zaehlt;
    int64_t frei = MaxQuellen;
    // Decided in order before the threads start, so their timing doesn't matter. Of sources with 3
    // MiB each, the first 85 take 255 MiB and the 86th gets no text; a later one of 1 MiB still
    // fits, since a refused one takes nothing from `frei`.
    for (const std::u16string& pfad : quellen) {
        const int64_t laenge = StandVon(pfad).Laenge;
        zaehlt.push_back(laenge <= MaxQuelle && laenge <= frei);
        frei -= zaehlt.back() ? laenge : 0;
    }
    std::vector<Quelle> gelesen(quellen.size());
    // Bytes and not bool: threads write neighbouring elements at the same time, and a vector<bool>
    // packs those together.
    std::vector<uint8_t> zuviel(quellen.size());
    std::atomic<size_t> aufwand = 0;
    Gleichzeitig(quellen.size(), [&](size_t i) {
        if (ct.IstAbgebrochen())
            return;
        // Checked before parsing and added to afterwards, so helpers already under way can still
        // go beyond MaxAufwand.
        const bool hatPlatz = aufwand < MaxAufwand;
        gelesen[i] = LiesQuelle(quellen[i], optionen, zaehlt[i] && hatPlatz);
        aufwand += gelesen[i].Baum->Aufwand().value_or(0);
        zuviel[i] = !hatPlatz || !gelesen[i].Baum->Aufwand();
    });
    // After a cancellation some of `gelesen` have no tree, so this must throw before they are
    // used.
    ct.Pruefe();

    std::vector<Ref<CSharp::MetadataReference>> verweise;
    bool fehlen = info.VerweiseFehlen, ohneSdk = false;
    for (const Referenz& referenz : info.Referenzen) {
        auto bibliothek = bibliotheken.Hole(referenz);
        // Without an SDK a text stands for the base library, with what pages need of it.
        ohneSdk |= Pfad::Name(referenz.Pfad) == u"System.cs";
        if (bibliothek)
            verweise.push_back(std::move(bibliothek));
        else
            fehlen = true;
    }

    auto stand = Neu<Projektstand>();
    std::vector<Ref<CSharp::SyntaxTree>> baeume;
    for (size_t i = 0; i < quellen.size(); i++) {
        baeume.push_back(gelesen[i].Baum);
        if (zuviel[i])
            stand->ZuAufwendige.insert(quellen[i]);
        stand->Baeume.emplace(quellen[i], std::move(gelesen[i]));
    }
    // Nullable is on for `enable` and `annotations`, but not for `warnings` or an empty value. A
    // text in place of the base library makes the compilation Lueckenhaft without counting as a
    // missing reference.
    stand->Kompilation =
        CSharp::Compilation::Create(info.AssemblyName, std::move(baeume), std::move(verweise),
                                    {.Nullable = Gleich(info.Nullable, u"enable", GrossKlein::Egal) ||
                                                 Gleich(info.Nullable, u"annotations", GrossKlein::Egal),
                                     .Lueckenhaft = fehlen || ohneSdk,
                                     .VerweiseFehlen = fehlen});
    stand->Info = std::move(info);
    return stand;
}

} // namespace Tervan::UI::Larix
