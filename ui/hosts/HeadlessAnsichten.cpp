/*
 * Plays web pages and media out of maps that a test fills, without a browser or a decoder. A
 * navigation first asks its listeners, then looks up the page and reports whether it was there.
 * The media view runs no timer: it keeps a position and the time at which that position held, and
 * works out the rest from the window's frame time. So opening and reaching the end come to light
 * when Pruefe is called.
 */
#include "ui/hosts/HeadlessAnsichten.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/hosts/HeadlessHost.h"

namespace Tervan::UI::Hosts {

// Web -----------------------------------------------------------------------------------------

/// False when somebody prevents it.
bool HeadlessWebAnsicht::Betritt(std::u16string_view ziel) {
    Dienste::WebNavigationArgs frage{std::u16string(ziel)};
    Navigiert(frage);
    if (frage.Cancel)
        return false;
    Verlauf.push_back(frage.Ziel);
    return true;
}

void HeadlessWebAnsicht::Navigiere(std::u16string_view ziel) {
    if (!Betritt(ziel))
        return;
    const auto seite = Seiten.find(ziel);
    const bool da = seite != Seiten.end();
    Html = da ? seite->second : u"";
    Geladen(std::u16string(ziel), da);
}

void HeadlessWebAnsicht::ZeigeHtml(std::u16string_view html) {
    constexpr const char16_t* Leer = u"about:blank";
    if (!Betritt(Leer))
        return;
    Html = html;
    Geladen(Leer, true);
}

std::optional<std::u16string> HeadlessWebAnsicht::Titel() const {
    constexpr std::u16string_view Anfang = u"<title>", Ende = u"</title>";
    const size_t ort = Finde(Html, Anfang, GrossKlein::Egal);
    if (ort == Html.npos)
        return {};
    // The search starts at the opening tag, so a closing tag before it doesn't count.
    const size_t ende = Finde(Html, Ende, GrossKlein::Egal, ort);
    if (ende == Html.npos)
        return {};
    return Html.substr(ort + Anfang.size(), ende - ort - Anfang.size());
}

// Media ---------------------------------------------------------------------------------------

HeadlessMedienAnsicht::HeadlessMedienAnsicht(HeadlessFenster& fenster) : fenster_(&fenster) {}

// Once the window is gone, this gives seit_ itself: no time has passed, and the position stands
// still at anfang_.
int64_t HeadlessMedienAnsicht::Jetzt() const {
    const Ref<HeadlessFenster> fenster = fenster_.Hole();
    return fenster ? fenster->Zeit() : seit_;
}

void HeadlessMedienAnsicht::Oeffne(std::u16string_view quelle) {
    Stoppe();
    dauer_ = std::nullopt;
    quelle_ = quelle;
}

void HeadlessMedienAnsicht::Pruefe() {
    // The source is taken out before any listener runs, so it is opened once, and a listener may
    // call Oeffne again.
    if (const auto quelle = std::exchange(quelle_, std::nullopt)) {
        const auto medium = Medien.find(*quelle);
        if (medium == Medien.end())
            return Fehler(u"Das Medium wurde nicht gefunden.");
        dauer_ = medium->second;
        return Geoeffnet();
    }
    if (!spielt_ || !dauer_ || Einstellung.Endlos || Gespielt() < *dauer_)
        return;
    SetzePosition(*dauer_);
    spielt_ = false;
    Ende();
}

void HeadlessMedienAnsicht::Spiele() {
    if (!std::exchange(spielt_, true))
        seit_ = Jetzt();
}

void HeadlessMedienAnsicht::Pausiere() {
    // Position must be read while spielt_ is still true; afterwards it would give the old anfang_.
    SetzePosition(Position());
    spielt_ = false;
}

void HeadlessMedienAnsicht::Stoppe() {
    SetzePosition({});
    spielt_ = false;
}

void HeadlessMedienAnsicht::Setze(const Wiedergabe& wiedergabe) {
    SetzePosition(Position()); // another speed counts from here on
    Einstellung = wiedergabe;
}

void HeadlessMedienAnsicht::SetzePosition(TimeSpan position) {
    anfang_ = position;
    seit_ = Jetzt();
}

TimeSpan HeadlessMedienAnsicht::Gespielt() const {
    if (!spielt_)
        return anfang_;
    constexpr double TicksJeMs = 10'000;
    // 500 ms at a Tempo of 2 make 500 * 10'000 * 2 = 10'000'000 ticks, one second.
    return anfang_ + TimeSpan(Ganz<int64_t>(double(Jetzt() - seit_) * TicksJeMs * Einstellung.Tempo));
}

TimeSpan HeadlessMedienAnsicht::Position() const {
    const TimeSpan position = Gespielt();
    if (!dauer_ || position < *dauer_)
        return position;
    // Endless media wrap: 5 s into a medium of 2 s is 1 s. A length of zero would divide by zero,
    // so it takes the other branch.
    return Einstellung.Endlos && dauer_->Ticks() > 0 ? TimeSpan(position % *dauer_) : *dauer_;
}

} // namespace Tervan::UI::Hosts
