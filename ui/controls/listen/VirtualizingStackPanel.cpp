#include "ui/controls/listen/VirtualizingStackPanel.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/layout/Richtung.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(
    VirtualizingStackPanel, ZeilenhoeheProperty, .DefaultValue = Unbestimmt,
    .Changed = &VirtualizingStackPanel::ZeilenhoeheGeaendert,
    .Validate = [](double wert) { return std::isnan(wert) || (std::isfinite(wert) && wert > 0); });
TERVAN_DEFINIERE(
    VirtualizingStackPanel, PufferProperty, .DefaultValue = 2, .Changed = &Panel::InvalidateMeasure,
    .Validate = [](int32_t wert) { return wert >= 0 && wert <= 1000; });

namespace {

// More rows fit into no view that anybody can read.
constexpr int32_t MaxSichtbare = 1000;
// Three are nearly always enough. With fewer than it takes, a part of the view stays empty.
constexpr int MaxBerichtigungen = 8;

} // namespace

// Scrolling ---------------------------------------------------------------------------------------

void VirtualizingStackPanel::SetOffset(Point offset) {
    PruefeZugriff();
    StimmeKarteAb();
    // Before the first row is measured, nobody knows how far the list reaches; the measure will see to it.
    const double ende = KenntZeilenmass() ? MaxVersatz() : std::numeric_limits<double>::max();
    const double neu = std::isnan(offset.Y) ? versatz_ : Begrenze(offset.Y, 0.0, ende);
    ausstehenderIndex_ = -1;
    if (neu == versatz_)
        return;
    versatz_ = neu;
    ankerzeile_ = -1;
    InvalidateMeasure();
}

void VirtualizingStackPanel::BringIndexIntoView(int32_t index) {
    PruefeZugriff();
    if (Misst() || index < 0 || index >= Anzahl())
        return;
    StimmeKarteAb();
    if (KenntZeilenmass() && fensterhoehe_ > 0) {
        const double oben = karte_.Oben(index), unten = oben + karte_.Hoehe(index);
        if (oben < versatz_)
            SetOffset({0, oben});
        else if (unten > versatz_ + fensterhoehe_)
            SetOffset({0, unten - fensterhoehe_});
    }
    // The view may get another height, and the rows, too: only the measure will know.
    ausstehenderIndex_ = index;
    InvalidateMeasure();
}

void VirtualizingStackPanel::BringeInSicht(int32_t index) {
    if (index < 0)
        return;
    const double oben = karte_.Oben(index), unten = oben + karte_.Hoehe(index);
    versatz_ = std::max(versatz_, unten - fensterhoehe_);
    versatz_ = std::min(versatz_, oben);
    versatz_ = Begrenze(versatz_, 0.0, MaxVersatz());
}

// Items -------------------------------------------------------------------------------------------

void VirtualizingStackPanel::StimmeKarteAb() {
    karte_.SetGrundhoehe(KenntZeilenmass() ? zeilenmass_ : 1);
    karte_.SetAnzahl(Anzahl());
}

void VirtualizingStackPanel::ZeilenhoeheGeaendert() {
    karte_.Leere();
    InvalidateMeasure();
}

void VirtualizingStackPanel::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    if (ankerzeile_ < 0 && !Fest() && KenntZeilenmass()) {
        ankerzeile_ = karte_.IndexBei(versatz_);
        ankerrest_ = versatz_ - karte_.Oben(ankerzeile_);
    }
    if (e.Action == NotifyCollectionChangedAction::Reset && !Fest())
        zeilenmass_ = Unbestimmt;
    karte_.Leere();
    VirtualizingPanel::OnItemsChanged(e);
}

// Layout --------------------------------------------------------------------------------------------

Size VirtualizingStackPanel::Miss(Size verfuegbar) {
    const int32_t anzahl = Anzahl();
    if (Fest())
        zeilenmass_ = Zeilenhoehe();
    else if (!KenntZeilenmass() && anzahl > 0)
        zeilenmass_ = MissErsteZeile(verfuegbar.Width);
    StimmeKarteAb();
    fensterhoehe_ = std::isfinite(verfuegbar.Height) ? verfuegbar.Height : karte_.Grundhoehe() * MaxSichtbare;
    if (ankerzeile_ >= 0)
        versatz_ = karte_.Oben(ankerzeile_) + ankerrest_;
    if (KenntZeilenmass())
        BringeInSicht(std::min(ausstehenderIndex_, anzahl - 1));

    const double breite = StapeleUndBerichtige(verfuegbar.Width);
    ausstehenderIndex_ = -1;
    BeschneideVorrat(Besitzer() ? 2 * Puffer() + 4 : 0);
    return {breite, std::min(fensterhoehe_, Gesamthoehe())};
}

/// Makes the rows in sight. When they turn out to be higher or lower than thought, others come into sight.
double VirtualizingStackPanel::StapeleUndBerichtige(double breite) {
    double breiteste = 0;
    auto begrenze = [&] { versatz_ = Begrenze(versatz_, 0.0, MaxVersatz()); };
    if (Fest()) {
        begrenze();
        return Stapele(Gebrauchte(), {breite, zeilenmass_});
    }
    // After a change of the items, nobody knows the heights, nor how far the list reaches. But the first row
    // in sight is known, and stays while those around it are measured.
    ankerzeile_ = ausstehenderIndex_ < 0 ? std::min(ankerzeile_, karte_.Anzahl() - 1) : -1;
    for (int i = 0; i < MaxBerichtigungen; i++) {
        const bool bleibt = ankerzeile_ >= 0;
        if (!bleibt)
            begrenze();
        const bool amEnde = !bleibt && versatz_ > 0 && versatz_ >= MaxVersatz() - 0.5;
        const Bereich bereich = Gebrauchte();
        const int32_t erste = ErsteInSicht();
        const double rest = bleibt ? ankerrest_ : versatz_ - karte_.Oben(erste);
        breiteste = Stapele(bereich, {breite, Unendlich});
        versatz_ = amEnde ? MaxVersatz() : karte_.Oben(erste) + rest;
        if (!bleibt)
            begrenze();
        BringeInSicht(std::min(ausstehenderIndex_, karte_.Anzahl() - 1));
        if (Gebrauchte() != bereich)
            continue;
        ankerzeile_ = -1;
        if (!bleibt)
            break;
    }
    ankerzeile_ = -1;
    begrenze();
    return breiteste;
}

int32_t VirtualizingStackPanel::ErsteInSicht() const {
    return ankerzeile_ >= 0 ? ankerzeile_ : karte_.IndexBei(versatz_);
}

VirtualizingStackPanel::Bereich VirtualizingStackPanel::Gebrauchte() const {
    const int32_t anzahl = karte_.Anzahl(), puffer = Puffer();
    if (anzahl == 0)
        return {0, 0};
    const int32_t erste = ErsteInSicht();
    const int32_t sichtbare = std::min(karte_.IndexBei(versatz_ + fensterhoehe_) - erste + 1, MaxSichtbare);
    return {std::max(0, erste - puffer), erste + std::min(anzahl - erste, sichtbare + puffer)};
}

/// Makes just these rows exist and measures them. Answers the width of the widest.
double VirtualizingStackPanel::Stapele(Bereich bereich, Size vorgabe) {
    double breite = 0;
    ZeigeNur([&] {
        for (int32_t i = bereich.Von; i < std::min(bereich.Bis, Anzahl()); i++) {
            const Size wunsch = Zeige(i, vorgabe).DesiredSize();
            breite = std::max(breite, wunsch.Width);
            if (!Fest())
                karte_.Setze(i, wunsch.Height);
        }
    });
    return breite;
}

Size VirtualizingStackPanel::ArrangeOverride(Size endgueltig) {
    Ordne([&](int32_t index) {
        return Rect{0, karte_.Oben(index) - versatz_, endgueltig.Width, karte_.Hoehe(index)};
    });
    ausdehnung_ = {endgueltig.Width, Gesamthoehe()};
    return endgueltig;
}

} // namespace Tervan::UI::Controls
