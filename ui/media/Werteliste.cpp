/*
 * Keeps growing lists of doubles and points behind one mutex, tells observers of additions, and
 * reads such lists from text. Add appends under the lock and hands that lock to Melde, which lets
 * go of it around each call to an observer. An addition made meanwhile only sets a mark, and the
 * thread already telling goes round again. Vergiss blanks entries, which EntferneTote takes out
 * once no round is running. Both Lies methods fill a new list with the numbers of a Zahlenleser.
 */
#include "ui/media/Werteliste.h"

#include "basis/aufgaben/Faden.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Zahl.h"
#include "ui/media/Zahlenleser.h"

namespace Tervan::UI::Media {

namespace {

constexpr size_t MeisteBeobachter = 1024;
// Ends the rounds when an observer adds to the list each time it is told, which would otherwise go
// on until the list is full.
constexpr int MeisteDurchgaenge = 64;

} // namespace

// The list never shrinks, so an index below an earlier count stays valid while other threads add.
template <typename T>
int WertelistenKern<T>::Count() const {
    std::lock_guard wache(schloss_);
    return static_cast<int>(werte_.size());
}

template <typename T>
std::vector<T> WertelistenKern<T>::Werte() const {
    std::lock_guard wache(schloss_);
    return werte_;
}

template <typename T>
T WertelistenKern<T>::operator[](int index) const {
    std::lock_guard wache(schloss_);
    const int anzahl = static_cast<int>(werte_.size());
    if (index < 0 || index >= anzahl)
        throw ArgumentOutOfRangeException(
            u"index",
            Verbinde(u"Der Index ", index, u" liegt ausserhalb der Liste (0 bis ", anzahl - 1, u")."),
            WertText(index));
    return werte_[index];
}

template <typename T>
void WertelistenKern<T>::Add(const T& wert) {
    Lebensbereich bereich; // an observer may drop the last reference to the list
    std::unique_lock wache(schloss_);
    if (werte_.size() >= size_t(maximum_))
        throw InvalidOperationException(
            Verbinde(u"Die Liste darf höchstens ", maximum_, u" Einträge haben."));
    // The value stays in the list even if Melde then raises an observer's failure.
    werte_.push_back(wert);
    if (!beobachter_.empty())
        Melde(wache);
}

// Observers -------------------------------------------------------------------

template <typename T>
bool WertelistenKern<T>::Beobachte(IWertelistenBeobachter& beobachter) {
    Lebensbereich bereich;
    std::lock_guard wache(schloss_);
    for (const Eintrag& eintrag : beobachter_)
        if (eintrag.Beobachter == &beobachter)
            return true;
    // Dead entries take up places until they are cleared out. During a round nothing is cleared,
    // so they still count.
    if (beobachter_.size() >= MeisteBeobachter)
        EntferneTote();
    if (beobachter_.size() >= MeisteBeobachter)
        return false;
    beobachter_.push_back({dynamic_cast<Objekt*>(&beobachter), &beobachter});
    return true;
}

template <typename T>
void WertelistenKern<T>::Vergiss(IWertelistenBeobachter& beobachter) {
    Lebensbereich bereich;
    std::lock_guard wache(schloss_);
    // Blanked rather than erased, because Melde may be walking the entries by index; it passes
    // over those without a living object.
    for (Eintrag& eintrag : beobachter_)
        if (eintrag.Beobachter == &beobachter)
            eintrag = {};
    EntferneTote();
}

template <typename T>
void WertelistenKern<T>::EntferneTote() {
    if (!meldender_) // else Melde does it when it is through
        std::erase_if(beobachter_, [](const Eintrag& eintrag) { return !eintrag.Wer.Hole(); });
}

template <typename T>
void WertelistenKern<T>::Melde(std::unique_lock<std::mutex>& wache) {
    if (meldender_) {
        nochmal_ = true;
        if (meldender_ != FadenId()) // the limit is for observers that change the list themselves
            durchgang_ = 0;
        return;
    }
    Sammler fehler;
    meldender_ = FadenId();
    durchgang_ = 0;
    do {
        nochmal_ = false;
        // By index: an observer may bring another one.
        for (size_t i = 0; i < beobachter_.size(); i++) {
            // A copy, since the vector may move its entries or have this one blanked while the
            // lock is released. `wer` keeps the observer alive until its call is over.
            const Eintrag eintrag = beobachter_[i];
            if (const Ref<Objekt> wer = eintrag.Wer.Hole()) {
                wache.unlock();
                fehler.Versuche([&] { eintrag.Beobachter->WertelisteGeaendert(*this); });
                wache.lock();
            }
        }
    } while (nochmal_ && ++durchgang_ < MeisteDurchgaenge);
    // Has to come before EntferneTote, which does nothing while a teller is set.
    meldender_ = 0;
    nochmal_ = false;
    EntferneTote();
    wache.unlock();
    fehler.Wirf();
}

template class WertelistenKern<double>;
template class WertelistenKern<Point>;

// From text -------------------------------------------------------------------

Ref<DoubleCollection> DoubleCollection::Lies(std::u16string_view text, int maximum, std::u16string& fehler) {
    auto liste = Neu<DoubleCollection>(maximum);
    Zahlenleser leser(text);
    while (auto zahl = leser.Naechste()) {
        // Tested only after one more number was read, so exactly `maximum` values pass and Add
        // never finds the list full.
        if (liste->Count() == maximum) {
            fehler = Verbinde(u"Mehr als ", maximum, u" Werte (Stelle ", leser.Stelle(), u").");
            return nullptr;
        }
        liste->Add(*zahl);
    }
    fehler = leser.Fehler();
    return fehler.empty() ? liste : nullptr;
}

Ref<PointCollection> PointCollection::Lies(std::u16string_view text, int maximum, std::u16string& fehler) {
    auto liste = Neu<PointCollection>(maximum);
    Zahlenleser leser(text);
    for (;;) {
        auto x = leser.Naechste();
        auto y = x ? leser.Naechste() : std::nullopt;
        // No x and no fault is the regular end. A lone x, as in "1 2 3.5", is reported only if the
        // reader has no fault of its own.
        if (!y) {
            fehler = leser.Fehler();
            if (x && fehler.empty())
                fehler = Verbinde(u"Zu x=", ZahlText(*x, Kultur::Invariant()), u" fehlt der y-Wert (Stelle ",
                                  leser.Stelle(), u").");
            return fehler.empty() ? liste : nullptr;
        }
        if (liste->Count() == maximum) {
            fehler = Verbinde(u"Mehr als ", maximum, u" Punkte (Stelle ", leser.Stelle(), u").");
            return nullptr;
        }
        liste->Add({*x, *y});
    }
}

} // namespace Tervan::UI::Media
