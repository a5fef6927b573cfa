#include "ui/media/Werteliste.h"

#include "basis/Ausnahme.h"
#include "basis/Meldung.h"
#include "basis/Zahl.h"
#include "ui/media/Zahlenleser.h"

namespace Tervan::UI::Media {

namespace {

constexpr size_t MeisteBeobachter = 1024;
constexpr int MeisteDurchgaenge = 64;

} // namespace

template <typename T>
T WertelistenKern<T>::operator[](int index) const {
    if (index < 0 || index >= Count())
        throw ArgumentOutOfRangeException(
            u"index",
            Verbinde(u"Der Index ", index, u" liegt ausserhalb der Liste (0 bis ", Count() - 1, u")."),
            WertText(index));
    return werte_[index];
}

template <typename T>
void WertelistenKern<T>::Add(const T& wert) {
    if (Count() >= maximum_)
        throw InvalidOperationException(
            Verbinde(u"Die Liste darf höchstens ", maximum_, u" Einträge haben."));
    werte_.push_back(wert);
    Melde();
}

// Observers -------------------------------------------------------------------

template <typename T>
bool WertelistenKern<T>::Beobachte(IWertelistenBeobachter& beobachter) {
    for (const Eintrag& eintrag : beobachter_)
        if (eintrag.Beobachter == &beobachter && eintrag.Wer.Hole())
            return true;
    if (beobachter_.size() >= MeisteBeobachter)
        EntferneTote();
    if (beobachter_.size() >= MeisteBeobachter)
        return false;
    beobachter_.push_back({dynamic_cast<Objekt*>(&beobachter), &beobachter});
    return true;
}

template <typename T>
void WertelistenKern<T>::Vergiss(IWertelistenBeobachter& beobachter) {
    for (Eintrag& eintrag : beobachter_)
        if (eintrag.Beobachter == &beobachter)
            eintrag.Wer = {};
    EntferneTote();
}

template <typename T>
void WertelistenKern<T>::EntferneTote() {
    if (!meldet_) // else Melde does it when it is through
        std::erase_if(beobachter_, [](const Eintrag& eintrag) { return !eintrag.Wer.Hole(); });
}

template <typename T>
void WertelistenKern<T>::Melde() {
    if (beobachter_.empty())
        return;
    if (meldet_) {
        nochmal_ = true;
        return;
    }
    Lebensbereich bereich; // an observer may drop the last reference to the list
    Sammler fehler;
    int durchgaenge = 0;
    meldet_ = true;
    do {
        nochmal_ = false;
        // By index: an observer may bring another one.
        for (size_t i = 0; i < beobachter_.size(); i++)
            if (Ref<Objekt> wer = beobachter_[i].Wer.Hole())
                fehler.Versuche([&] { beobachter_[i].Beobachter->WertelisteGeaendert(*this); });
    } while (nochmal_ && ++durchgaenge < MeisteDurchgaenge);
    meldet_ = nochmal_ = false;
    EntferneTote();
    fehler.Wirf();
}

template class WertelistenKern<double>;
template class WertelistenKern<Point>;

// From text -------------------------------------------------------------------

Ref<DoubleCollection> DoubleCollection::Lies(std::u16string_view text, int maximum, std::u16string& fehler) {
    auto liste = Neu<DoubleCollection>(maximum);
    Zahlenleser leser(text);
    while (auto zahl = leser.Naechste()) {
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
