/*
 * Reads a folder on a background thread and posts what it finds, in batches, to the dispatcher of
 * the thread that asked. The names are read first; then size and time are fetched in three passes,
 * for files, links and folders. Finds gather in one pending delivery, which is handed over whole
 * and replaced by an empty one. Cancelling is checked on both threads: between entries while
 * reading, and again right before the callback runs.
 */
#include "ui/controls/dateidialog/Ordnerlauf.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Systemfehler.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"
#include "ui/core/Dispatcher.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>

namespace Tervan::UI::Controls {

namespace {

class Ordnerlauf {
public:
    // Has to run on the thread that wants the results, since it takes that thread's dispatcher.
    Ordnerlauf(std::u16string pfad, CancellationToken abbruch,
               std::function<void(const Ordnerlieferung&)> nimm)
        : pfad_(std::move(pfad)), abbruch_(std::move(abbruch)),
          nimm_(std::make_shared<decltype(nimm)>(std::move(nimm))), dispatcher_(Dispatcher::Aktuell()) {}

    void Laufe() {
        try {
            Lies();
        } catch (const Ausnahme& fehler) {
            // What was delivered before the error stays valid; the last delivery carries the
            // message together with Fertig.
            lieferung_.Fehler = fehler.Nachricht();
        }
        lieferung_.Fertig = true;
        Liefere();
    }

private:
    struct Fund {
        enum : uint8_t { Datei, Verweis, Ordner } Art;
        std::string Name;
        Ref<Dateieintrag> Eintrag; // null for links until it is known where they lead
    };

    /// Whatever may hang comes after what is known by then.
    void Lies() {
        auto schliesse = [](DIR* offen) { closedir(offen); };
        // Stays open through all the passes, since the details are looked up relative to its
        // descriptor.
        const std::unique_ptr<DIR, decltype(schliesse)> ordner(opendir(Pfad::FuerSystem(pfad_).c_str()));
        if (!ordner)
            WirfSystemfehler(errno, pfad_);
        LiesNamen(*ordner);
        std::ranges::sort(funde_, {}, [](const Fund& fund) { // what the user sees first
            return fund.Eintrag ? std::string_view(fund.Eintrag->Schluessel) : std::string_view();
        });
        for (const auto art : {Fund::Datei, Fund::Verweis, Fund::Ordner}) {
            // Sends what is pending before each pass, so that a call that hangs in it holds back
            // nothing found earlier.
            Liefere();
            for (Fund& fund : funde_)
                if (fund.Art == art && !abbruch_.IstAbgebrochen())
                    LiesAngaben(dirfd(ordner.get()), fund);
        }
    }

    void LiesNamen(DIR& ordner) {
        // A null result means either the end or an error, and only errno tells which, so it is
        // cleared before each call.
        while (const dirent* eintrag = (errno = 0, readdir(&ordner))) {
            const std::string_view name = eintrag->d_name;
            if (name == "." || name == "..")
                continue;
            if (abbruch_.IstAbgebrochen())
                return;
            // Some file systems don't report a type. Such entries are treated as links, whose kind
            // is settled by fstatat.
            const auto art = eintrag->d_type == DT_DIR                                    ? Fund::Ordner
                             : eintrag->d_type == DT_LNK || eintrag->d_type == DT_UNKNOWN ? Fund::Verweis
                                                                                          : Fund::Datei;
            Fund& fund = funde_.emplace_back(Fund{art, std::string(name), nullptr});
            if (art != Fund::Verweis)
                Nimm(fund, art == Fund::Ordner);
            LiefereZurZeit();
        }
        if (errno)
            WirfSystemfehler(errno, pfad_);
    }

    void Nimm(Fund& fund, bool istOrdner) {
        fund.Eintrag = Neu<Dateieintrag>(Pfad::VonSystem(fund.Name), istOrdner);
        lieferung_.Neue.push_back(fund.Eintrag);
    }

    void LiesAngaben(int ordner, Fund& fund) {
        struct stat stand {};
        // Follows links, so a link to a folder counts as a folder, and size and time are those of
        // the target. The flag keeps the lookup from mounting something just to describe it.
        const bool da = fstatat(ordner, fund.Name.c_str(), &stand, AT_NO_AUTOMOUNT) == 0;
        // A link that leads nowhere still appears, as a file of unknown size.
        if (!fund.Eintrag)
            Nimm(fund, da && S_ISDIR(stand.st_mode));
        if (da)
            lieferung_.Angaben.push_back({fund.Eintrag, stand.st_size, stand.st_mtim.tv_sec});
        LiefereZurZeit();
    }

    /// The first ones soon, more of them less often: each delivery sorts the list anew.
    void LiefereZurZeit() {
        if (JetztMs() < naechste_)
            return;
        Liefere();
        // The waits grow from 50 ms to 100, 200 and 400, and stay there.
        pause_ = std::min<int64_t>(pause_ * 2, 400);
        naechste_ = JetztMs() + pause_;
    }

    void Liefere() {
        // Captures copies rather than this, because the message may run when the reading thread
        // has ended and the object is gone.
        auto melde = [nimm = nimm_, abbruch = abbruch_,
                      lieferung = std::exchange(lieferung_, Ordnerlieferung())] {
            if (!abbruch.IstAbgebrochen())
                (*nimm)(lieferung);
        };
        if (abbruch_.IstAbgebrochen())
            return;
        try {
            dispatcher_->Post(DispatcherPrioritaet::Normal, std::move(melde));
        } catch (const Ausnahme&) {
            // The program ends.
        }
    }

    const std::u16string pfad_;
    const CancellationToken abbruch_;
    const std::shared_ptr<std::function<void(const Ordnerlieferung&)>> nimm_;
    const Ref<Dispatcher> dispatcher_;
    std::vector<Fund> funde_;
    Ordnerlieferung lieferung_;
    // The order of declaration matters: naechste_ is computed from pause_.
    int64_t pause_ = 50, naechste_ = JetztMs() + pause_;
};

} // namespace

void LiesOrdnerNebenbei(std::u16string pfad, CancellationToken abbruch,
                        std::function<void(const Ordnerlieferung&)> nimm) {
    auto lauf = std::make_unique<Ordnerlauf>(std::move(pfad), std::move(abbruch), std::move(nimm));
    // The thread's function owns the run, which lives as long as it does.
    StarteFaden("Ordner lesen", [lauf = std::move(lauf)] { lauf->Laufe(); });
}

} // namespace Tervan::UI::Controls
