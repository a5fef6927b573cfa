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
constexpr int MaxWiederholungen = 8;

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
    if (misst_ || index < 0 || index >= Anzahl())
        return;
    StimmeKarteAb();
    if (KenntZeilenmass() && fensterhoehe_ > 0) {
        const double oben = karte_.Oben(index), unten = oben + karte_.Hoehe(index);
        if (oben < versatz_)
            SetOffset({0, oben});
        else if (unten > versatz_ + fensterhoehe_)
            SetOffset({0, unten - fensterhoehe_});
        if (Fest())
            return;
    }
    // The rows around it have heights of their own, which only the measure will know.
    ausstehenderIndex_ = index;
    InvalidateMeasure();
}

void VirtualizingStackPanel::Zeige(int32_t index) {
    if (index < 0)
        return;
    const double oben = karte_.Oben(index), unten = oben + karte_.Hoehe(index);
    versatz_ = std::max(versatz_, unten - fensterhoehe_);
    versatz_ = std::min(versatz_, oben);
    versatz_ = Begrenze(versatz_, 0.0, MaxVersatz());
}

// Items -------------------------------------------------------------------------------------------

int32_t VirtualizingStackPanel::Anzahl() const {
    auto* besitzer = Besitzer();
    return besitzer ? besitzer->AnzeigeAnzahl() : 0;
}

void VirtualizingStackPanel::StimmeKarteAb() {
    karte_.SetGrundhoehe(KenntZeilenmass() ? zeilenmass_ : 1);
    karte_.SetAnzahl(Anzahl());
}

void VirtualizingStackPanel::ZeilenhoeheGeaendert() {
    karte_.Leere();
    InvalidateMeasure();
}

void VirtualizingStackPanel::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    neuBinden_ = true;
    if (ankerzeile_ < 0 && !Fest() && KenntZeilenmass()) {
        ankerzeile_ = karte_.IndexBei(versatz_);
        ankerrest_ = versatz_ - karte_.Oben(ankerzeile_);
    }
    if (e.Action == NotifyCollectionChangedAction::Reset && !Fest())
        zeilenmass_ = Unbestimmt;
    karte_.Leere();
    InvalidateMeasure();
}

void VirtualizingStackPanel::HostVerloren() {
    aktive_.clear();
    neue_.clear();
    VergissVorrat();
}

VirtualizingStackPanel::Eintraege::const_iterator VirtualizingStackPanel::Ort(int32_t index) const {
    return std::lower_bound(aktive_.begin(), aktive_.end(), index,
                            [](const Eintrag& eintrag, int32_t i) { return eintrag.Index < i; });
}

UIElement* VirtualizingStackPanel::ContainerFuerIndex(int32_t index) const {
    const auto ort = Ort(index);
    return ort != aktive_.end() && ort->Index == index ? ort->Container.get() : nullptr;
}

int32_t VirtualizingStackPanel::IndexVonContainer(const UIElement& container) const {
    for (const Eintrag& eintrag : aktive_)
        if (eintrag.Container == &container)
            return eintrag.Index;
    return -1;
}

// Layout --------------------------------------------------------------------------------------------

Size VirtualizingStackPanel::MeasureOverride(Size verfuegbar) {
    Size wunsch;
    misst_ = true;
    Endlich(
        [&] {
            wunsch = Miss(verfuegbar);
            // Who makes or measures a row may change the items.
            for (int i = 0; i < MaxWiederholungen && neuBinden_; i++)
                wunsch = Miss(verfuegbar);
        },
        [&] { misst_ = false; });
    return wunsch;
}

Size VirtualizingStackPanel::Miss(Size verfuegbar) {
    if (std::exchange(neuBinden_, false))
        BindeNeu();
    const int32_t anzahl = Anzahl();
    if (Fest())
        zeilenmass_ = Zeilenhoehe();
    else if (!KenntZeilenmass() && anzahl > 0)
        zeilenmass_ = MissErsteZeile(verfuegbar.Width);
    StimmeKarteAb();
    fensterhoehe_ = std::isfinite(verfuegbar.Height) ? verfuegbar.Height : karte_.Grundhoehe() * MaxSichtbare;
    if (const int32_t anker = std::exchange(ankerzeile_, -1); anker >= 0)
        versatz_ = karte_.Oben(anker) + ankerrest_;
    if (KenntZeilenmass())
        Zeige(std::min(ausstehenderIndex_, anzahl - 1));

    const double breite = StapeleUndBerichtige(verfuegbar.Width);
    OrdneKinder();
    ausstehenderIndex_ = -1;
    BeschneideVorrat(Besitzer() ? 2 * Puffer() + 4 : 0);
    return {breite, std::min(fensterhoehe_, Gesamthoehe())};
}

/// Tab and screen readers go through the rows as they stand among the children. Where rows were taken out
/// while others were being made, those have found no neighbour to stand behind.
void VirtualizingStackPanel::OrdneKinder() {
    size_t richtige = 0;
    for (const auto& kind : NimmKinderStand())
        richtige += richtige < aktive_.size() && kind.get() == aktive_[richtige].Container.get();
    for (size_t i = 1; richtige < aktive_.size() && i < aktive_.size(); i++) {
        const int32_t vorige = Children.IndexOf(aktive_[i - 1].Container.get()),
                      diese = Children.IndexOf(aktive_[i].Container.get());
        if (diese >= 0 && diese < vorige)
            MoveVisualChild(diese, vorige);
    }
}

/// The containers stay in their places and show what the items are now.
void VirtualizingStackPanel::BindeNeu() {
    auto* besitzer = Besitzer();
    auto behalte = [&](const Eintrag& eintrag) {
        // All containers may have been taken out while this one was being made.
        const bool istKind = eintrag.Container->VisualParent() == this;
        if (!besitzer || !istKind || eintrag.Index >= besitzer->AnzeigeAnzahl())
            return false;
        const Ref<Objekt> element = besitzer->LiesElement(eintrag.Index);
        if (element == eintrag.Container.get())
            return true;
        if (besitzer->IstEigenerContainer(element) ||
            ItemsControl::ElementDesContainers(*eintrag.Container) == eintrag.Container.get())
            return false;
        besitzer->Bereite(*eintrag.Container, element, eintrag.Index);
        return true;
    };
    for (size_t i = 0; i < aktive_.size();) {
        if (behalte(Eintrag(aktive_[i]))) {
            i++;
            continue;
        }
        const Ref<UIElement> container = aktive_[i].Container;
        aktive_.erase(aktive_.begin() + i);
        Gib(container);
    }
}

double VirtualizingStackPanel::MissErsteZeile(double breite) {
    Ref<UIElement> zeile = ContainerFuerIndex(0);
    if (!zeile) {
        zeile = Realisiere(0, nullptr);
        aktive_.insert(aktive_.begin(), {0, zeile});
    }
    zeile->Measure({breite, Unendlich});
    const double hoehe = zeile->DesiredSize().Height;
    return hoehe > 0 ? hoehe : 1;
}

/// Makes the rows in sight. When they turn out to be higher or lower than thought, others come into sight.
double VirtualizingStackPanel::StapeleUndBerichtige(double breite) {
    double breiteste = 0;
    versatz_ = Begrenze(versatz_, 0.0, MaxVersatz());
    if (Fest())
        return Stapele(Gebrauchte(), {breite, zeilenmass_});
    for (int i = 0; i < MaxBerichtigungen; i++) {
        const bool amEnde = versatz_ > 0 && versatz_ >= MaxVersatz() - 0.5;
        const int32_t erste = karte_.IndexBei(versatz_);
        const double rest = versatz_ - karte_.Oben(erste);
        const Bereich bereich = Gebrauchte();
        breiteste = Stapele(bereich, {breite, Unendlich});
        versatz_ = amEnde ? MaxVersatz() : Begrenze(karte_.Oben(erste) + rest, 0.0, MaxVersatz());
        Zeige(std::min(ausstehenderIndex_, karte_.Anzahl() - 1));
        if (Gebrauchte() == bereich)
            break;
    }
    return breiteste;
}

VirtualizingStackPanel::Bereich VirtualizingStackPanel::Gebrauchte() const {
    const int32_t anzahl = karte_.Anzahl(), puffer = Puffer();
    if (anzahl == 0)
        return {0, 0};
    const int32_t erste = karte_.IndexBei(versatz_);
    const int32_t sichtbare = std::min(karte_.IndexBei(versatz_ + fensterhoehe_) - erste + 1, MaxSichtbare);
    return {std::max(0, erste - puffer), erste + std::min(anzahl - erste, sichtbare + puffer)};
}

/// Makes just these rows exist and measures them. Answers the width of the widest.
double VirtualizingStackPanel::Stapele(Bereich bereich, Size vorgabe) {
    double breite = 0;
    size_t naechster = 0; // of the rows that existed before
    neue_.clear();
    Endlich(
        [&] {
            for (int32_t i = bereich.Von; i < std::min(bereich.Bis, Anzahl()); i++) {
                while (naechster < aktive_.size() && aktive_[naechster].Index < i)
                    Gib(aktive_[naechster++].Container);
                const bool besteht = naechster < aktive_.size() && aktive_[naechster].Index == i;
                const Ref<UIElement> vorige = neue_.empty() ? nullptr : neue_.back().Container;
                const Ref<UIElement> zeile =
                    besteht ? aktive_[naechster++].Container : Realisiere(i, vorige.get());
                neue_.push_back({i, zeile});
                zeile->Measure(vorgabe);
                breite = std::max(breite, zeile->DesiredSize().Width);
                if (!Fest())
                    karte_.Setze(i, zeile->DesiredSize().Height);
            }
        },
        [&] {
            while (naechster < aktive_.size())
                Gib(aktive_[naechster++].Container);
            aktive_.swap(neue_);
            neue_.clear();
        });
    return breite;
}

Size VirtualizingStackPanel::ArrangeOverride(Size endgueltig) {
    for (const Eintrag& zeile : aktive_)
        zeile.Container->Arrange(
            {0, karte_.Oben(zeile.Index) - versatz_, endgueltig.Width, karte_.Hoehe(zeile.Index)});
    ausdehnung_ = {endgueltig.Width, Gesamthoehe()};
    return endgueltig;
}

} // namespace Tervan::UI::Controls
