/*
 * Gathers what changes in the watched folders and tells it in batches from a thread of its own.
 * Beobachte lets inotify watch a folder or, where that won't do, keeps a picture of its files that
 * the thread compares with the disk. Both ways end in Merke, which melts several changes of a path
 * into one, and Laufe hands the batch to the callback after a silence or when it gets too old. An
 * empty batch says that the details were lost. Callers and the thread share the lists of folders
 * under Schloss.
 */
#include "basis/dateien/Ordnerwaechter.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/Warteereignis.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <array>
#include <mutex>
#include <set>

#include <sys/inotify.h>
#include <sys/stat.h>
#include <sys/vfs.h>

namespace Tervan {

namespace {

// Pause is the silence that ends a batch, HoechstensGesammelt the age at which it goes without
// one.
constexpr int64_t Pause = 150, HoechstensGesammelt = 1'000, Nachsehen = 2'000; // milliseconds

/// Disks whose changes may come from elsewhere: there the system knows only its own.
bool IstFern(const std::u16string& ordner) {
    constexpr std::array<uint32_t, 9> Fern{0x6969,     0x517B,     0xFF534D42, 0xFE534D42, 0x65735546,
                                           0x01021997, 0x5346414F, 0x00C36400, 0x0BD00BD0};
    struct statfs angaben;
    // A disk that can't be asked counts as far. The cast makes values like 0xFF534D42 match where
    // f_type is signed, too.
    return statfs(Pfad::FuerSystem(ordner).c_str(), &angaben) != 0 ||
           std::ranges::count(Fern, uint32_t(angaben.f_type)) > 0;
}

/// The files of a folder, each with what changes when it is written.
using Ordnerstand = std::map<std::u16string, std::array<int64_t, 3>>;

Ordnerstand LiesStand(const std::u16string& ordner) {
    Ordnerstand dateien;
    try {
        for (const Ordnereintrag& eintrag : LiesOrdner(ordner)) {
            struct stat s;
            // Subfolders get zeros, so that only their coming and going shows, not what happens in
            // them.
            if (eintrag.istOrdner || stat(Pfad::FuerSystem(eintrag.pfad).c_str(), &s) != 0)
                s = {};
            dateien[eintrag.pfad] = {s.st_mtim.tv_sec, s.st_mtim.tv_nsec, s.st_size};
        }
    } catch (const Ausnahme&) {
        // It is gone, and so is all that was in it.
    }
    return dateien;
}

/// What is written before it has a name goes by the number of its inode.
bool IstNamenlos(std::string_view name) {
    // "#4711" is such a name, "#47a" is not.
    return name.starts_with('#') && name.find_first_not_of("0123456789", 1) == name.npos;
}

} // namespace

// What the thread and its owner share. Melde and SiehtNach are set before the thread starts and
// only read afterwards, so they need no lock.
struct Ordnerwaechter::Lauf {
    void Beobachte(const std::u16string& ordner);
    bool Bewache(const std::u16string& ordner);
    void Laufe();
    void LiesMeldungen();
    void SiehNach();
    void Merke(const std::u16string& pfad, Dateiaenderung art);

    std::function<void(Aenderungen)> Melde;
    const Deskriptor Meldungen{inotify_init1(IN_NONBLOCK | IN_CLOEXEC)};
    bool SiehtNach = false;
    Warteereignis Geweckt{Warteereignis::SelbstLoeschend};

    std::mutex Schloss; // guards what follows
    bool Beendet = false;
    std::map<int, std::set<std::u16string>> Bewachte; // one may have several names
    std::map<std::u16string, Ordnerstand> Ferne;

    // Of the thread
    Aenderungen Gesammelte;
    std::set<std::u16string> Verschobene; // to these names, which may have been those of others
    // While this is set, Merke gathers nothing, and the next batch is told as empty.
    bool Zuviele = false;
    int64_t Seit = 0; // the first of them
};

Ordnerwaechter::Ordnerwaechter(std::function<void(Aenderungen)> melde, bool siehtNach)
    : lauf_(std::make_shared<Lauf>()) {
    lauf_->Melde = std::move(melde);
    // Without an inotify instance every folder is treated like one on a far disk.
    lauf_->SiehtNach = siehtNach || !lauf_->Meldungen;
    // The thread holds the Lauf as well, so it stays alive even if the Ordnerwaechter goes first.
    StarteFaden("Ordnerwaechter", [lauf = lauf_] { lauf->Laufe(); });
}

Ordnerwaechter::~Ordnerwaechter() {
    {
        std::lock_guard halt(lauf_->Schloss);
        lauf_->Beendet = true;
    }
    // Without this the thread might sleep on and not see Beendet.
    lauf_->Geweckt.Setze();
}

void Ordnerwaechter::Beobachte(const std::u16string& ordner) const { lauf_->Beobachte(ordner); }

void Ordnerwaechter::Lauf::Beobachte(const std::u16string& ordner) {
    if (Bewache(ordner) || ArtVon(ordner) != Dateiart::Ordner)
        return;
    std::unique_lock halt(Schloss);
    if (Ferne.contains(ordner))
        return;
    // Reading a far disk may take long, and the thread needs the lock meanwhile. If another caller
    // was faster, emplace keeps its state.
    halt.unlock();
    Ordnerstand stand = LiesStand(ordner);
    halt.lock();
    Ferne.emplace(ordner, std::move(stand));
    // The thread may be waiting without end because Ferne was empty; now it has to look regularly.
    Geweckt.Setze();
}

/// Also when that was done before: another folder may have its name by now. False where the system doesn't
/// tell.
bool Ordnerwaechter::Lauf::Bewache(const std::u16string& ordner) {
    constexpr uint32_t Was = IN_CREATE | IN_DELETE | IN_MOVED_FROM | IN_MOVED_TO | IN_MODIFY |
                             IN_CLOSE_WRITE | IN_MOVE_SELF | IN_ONLYDIR;
    if (SiehtNach || IstFern(ordner))
        return false;
    std::lock_guard halt(Schloss); // the thread learns the name before it hears of it
    // A folder that is watched already gives the same number again, so a second path to it joins
    // the set.
    const int wache = inotify_add_watch(Meldungen.Nummer(), Pfad::FuerSystem(ordner).c_str(), Was);
    if (wache >= 0)
        Bewachte[wache].insert(ordner);
    return wache >= 0;
}

void Ordnerwaechter::Lauf::Laufe() {
    const int quellen[] = {Geweckt.Deskriptor(), Meldungen.Nummer()};
    const std::span bereite(quellen, Meldungen ? 2 : 1);
    for (int64_t gesehen = JetztMs();;) {
        std::unique_lock halt(Schloss);
        if (Beendet)
            return;
        const bool ferne = !Ferne.empty();
        halt.unlock();
        // Taken before anything new is read: what starts a batch in this round goes out in a later
        // one.
        const bool wartet = Zuviele || !Gesammelte.empty();
        const int bereit = WarteAufEinen(bereite, wartet ? Pause : ferne ? Nachsehen : Endlos);
        if (bereit == 0)
            Geweckt.Warte(0);
        if (bereit == 1)
            LiesMeldungen();
        if (ferne && JetztMs() - gesehen >= Nachsehen) {
            SiehNach();
            gesehen = JetztMs();
        }
        // A negative result means that nothing came during the wait. A file written every 100 ms
        // never leaves 150 ms of silence, so its batch goes once it is older than 1000 ms.
        if (wartet && (bereit < 0 || JetztMs() - Seit > HoechstensGesammelt)) {
            // Schloss is free here, so the callback may call Beobachte.
            Melde(std::exchange(Zuviele, false) ? Aenderungen() : std::move(Gesammelte));
            Gesammelte.clear();
            Verschobene.clear();
        }
    }
}

void Ordnerwaechter::Lauf::Merke(const std::u16string& pfad, Dateiaenderung art) {
    if (Gesammelte.empty() && !Zuviele)
        Seit = JetztMs();
    // With 10,000 paths gathered, a known one can still change its kind; one more path gives up
    // the details.
    if (Zuviele || (Gesammelte.size() >= MaxAenderungen && !Gesammelte.contains(pfad))) {
        Zuviele = true;
        return Gesammelte.clear();
    }
    const auto [eintrag, neu] = Gesammelte.emplace(pfad, art);
    if (neu || eintrag->second == art)
        return;
    // New and then changed stays Neu; gone and then new becomes Geaendert; changed and then gone
    // becomes Weg. New and then gone cancels out, unless something was moved to the name: that may
    // have replaced an older file, whose loss must be told.
    const bool warNeu = eintrag->second == Dateiaenderung::Neu;
    if (warNeu && art == Dateiaenderung::Weg && !Verschobene.contains(pfad))
        Gesammelte.erase(eintrag); // it was there for a moment only
    else if (!warNeu || art == Dateiaenderung::Weg)
        eintrag->second = art == Dateiaenderung::Neu ? Dateiaenderung::Geaendert : art;
}

void Ordnerwaechter::Lauf::LiesMeldungen() {
    alignas(inotify_event) std::array<char, 1 << 16> puffer;
    const ssize_t laenge = read(Meldungen.Nummer(), puffer.data(), puffer.size());
    std::lock_guard halt(Schloss);
    // A failed read gives -1 and skips the loop. Each message is followed by len bytes of name,
    // padding included, so the step is taken before any `continue`.
    for (ssize_t ort = 0; ort < laenge;) {
        const auto& meldung = *reinterpret_cast<const inotify_event*>(puffer.data() + ort);
        ort += ssize_t(sizeof meldung) + meldung.len;
        if (meldung.mask & IN_Q_OVERFLOW)
            Zuviele = true;
        // An overflow has no folder, and messages of a dropped watch may still be queued; both end
        // here.
        const auto ordner = Bewachte.find(meldung.wd);
        if (ordner == Bewachte.end())
            continue;
        if (meldung.mask & IN_IGNORED) { // it is gone; who sees it again asks again
            Bewachte.erase(ordner);
            continue;
        }
        if (meldung.mask & IN_MOVE_SELF) { // and with it all that is in it
            Zuviele = true;
            // The names in Bewachte are no longer true. Removing the watch brings an IN_IGNORED,
            // which erases the entry.
            inotify_rm_watch(Meldungen.Nummer(), meldung.wd);
            continue;
        }
        const auto art = meldung.mask & (IN_CREATE | IN_MOVED_TO)     ? Dateiaenderung::Neu
                         : meldung.mask & (IN_DELETE | IN_MOVED_FROM) ? Dateiaenderung::Weg
                                                                      : Dateiaenderung::Geaendert;
        if (meldung.len > 0 && !IstNamenlos(meldung.name))
            for (const std::u16string& name : ordner->second) {
                const std::u16string pfad = Pfad::Verbinde(name, Pfad::VonSystem(meldung.name));
                if (meldung.mask & IN_MOVED_TO)
                    Verschobene.insert(pfad);
                Merke(pfad, art);
            }
    }
}

void Ordnerwaechter::Lauf::SiehNach() {
    std::unique_lock halt(Schloss);
    // A copy, so that Beobachte needn't wait while the disks are read.
    const auto ferne = Ferne;
    halt.unlock();
    for (const auto& [ordner, alte] : ferne) {
        // A folder that is gone gives an empty state, and so all its former files are told as Weg.
        Ordnerstand neue = LiesStand(ordner);
        for (const auto& [pfad, stand] : neue)
            if (const auto alter = alte.find(pfad); alter == alte.end())
                Merke(pfad, Dateiaenderung::Neu);
            else if (alter->second != stand)
                Merke(pfad, Dateiaenderung::Geaendert);
        for (const auto& [pfad, stand] : alte)
            if (!neue.contains(pfad))
                Merke(pfad, Dateiaenderung::Weg);
        halt.lock();
        Ferne[ordner] = std::move(neue);
        halt.unlock();
    }
}

} // namespace Tervan
