#include "ui/controls/listenansicht/ListViewPanel.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listenansicht/GridView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/Richtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

// The header of a group ------------------------------------------------------------------------------

TERVAN_DEFINIERE(ListViewGroupHeader, TextPropertyKey);
TERVAN_DEFINIERE(ListViewGroupHeader, ZuPropertyKey);

void ListViewGroupHeader::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ListViewGroupHeader::BeimDruck);
}

void ListViewGroupHeader::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

void ListViewGroupHeader::Zeige(const ListViewGruppe& gruppe, bool zu) {
    gruppe_ = gruppe;
    SetText(gruppe.Text);
    SetZu(zu);
    Automation().SetName(gruppe.Text);
}

void ListViewGroupHeader::BeimDruck(Eingabe::PointerEventArgs& e) {
    auto* liste = Als<ListView>(ItemsControl::ItemsControlFromItemContainer(*this));
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !liste)
        return;
    e.Handled = true;
    liste->SchalteGruppe(ListViewGruppe(gruppe_));
}

// Places -----------------------------------------------------------------------------------------------

ListViewPanel* ListViewPanel::Von(const ListView& liste) { return Als<ListViewPanel>(liste.Host()); }

std::optional<Size> ListViewPanel::Zelle() const {
    const auto* liste = Liste();
    const Ref<ViewBase> ansicht = liste ? liste->View() : nullptr;
    return ansicht ? ansicht->Zelle() : std::nullopt;
}

const ListViewPanel::Abschnitt* ListViewPanel::AbschnittVon(int32_t index) const {
    const auto danach = std::upper_bound(abschnitte_.begin(), abschnitte_.end(), index,
                                         [](int32_t i, const Abschnitt& a) { return i < a.Start; });
    const auto* abschnitt = danach == abschnitte_.begin() ? nullptr : &*std::prev(danach);
    return abschnitt && index < abschnitt->Start + abschnitt->Anzahl ? abschnitt : nullptr;
}

/// Nothing for items of closed groups.
std::optional<Rect> ListViewPanel::LageVon(int32_t index) const {
    const auto* abschnitt = AbschnittVon(index);
    if (!abschnitt || abschnitt->Zu)
        return std::nullopt;
    const int32_t i = index - abschnitt->Start;
    const double breite = Zelle() ? Zelle()->Width : inhalt_.Width;
    return Rect{i % spalten_ * breite, abschnitt->ErsteZeile() + i / spalten_ * zeilenhoehe_, breite,
                zeilenhoehe_};
}

bool ListViewPanel::IstErreichbar(int32_t index) const {
    const auto* abschnitt = AbschnittVon(index);
    return !abschnitt || !abschnitt->Zu;
}

int32_t ListViewPanel::Weiter(int32_t index, int32_t richtung) const {
    while (const auto* abschnitt = AbschnittVon(index)) {
        if (!abschnitt->Zu)
            return index;
        index = richtung > 0 ? abschnitt->Start + abschnitt->Anzahl : abschnitt->Start - 1;
    }
    return -1;
}

int32_t ListViewPanel::Nachbar(int32_t index, Key taste) const {
    const int32_t richtung = taste == Key::Left || taste == Key::Up ? -1 : 1;
    const auto lage = LageVon(index);
    if (taste == Key::Left || taste == Key::Right || !lage)
        return Weiter(lage ? index + richtung : index, richtung);
    // On the next row, the one whose middle is nearest.
    int32_t bester = -1;
    double abstand = Unendlich, zeile = lage->Y;
    for (int32_t i = Weiter(index + richtung, richtung); i >= 0; i = Weiter(i + richtung, richtung)) {
        const Rect andere = *LageVon(i);
        if (andere.Y == lage->Y)
            continue;
        if (bester >= 0 && andere.Y != zeile)
            break;
        zeile = andere.Y;
        if (const double d = std::abs(andere.X - lage->X); d < abstand) {
            abstand = d;
            bester = i;
        }
    }
    return bester;
}

int32_t ListViewPanel::Seitenziel(int32_t index, bool abwaerts) const {
    const int32_t zeilen = zeilenhoehe_ > 0 ? std::max(2, GanzInt(fenster_.Height / zeilenhoehe_)) - 1 : 1;
    for (int32_t i = 0; i < zeilen; i++) {
        const int32_t naechster = Nachbar(index, abwaerts ? Key::Down : Key::Up);
        if (naechster < 0)
            break;
        index = naechster;
    }
    return index;
}

// Scrolling ----------------------------------------------------------------------------------------------

void ListViewPanel::SetOffset(Point offset) {
    PruefeZugriff();
    auto begrenze = [](double neu, double alt, double ganz, double fenster) {
        return std::isnan(neu) ? alt : Begrenze(neu, 0.0, std::max(0.0, ganz - fenster));
    };
    const Point neu{begrenze(offset.X, versatz_.X, inhalt_.Width, fenster_.Width),
                    begrenze(offset.Y, versatz_.Y, inhalt_.Height, fenster_.Height)};
    if (neu == versatz_)
        return;
    versatz_ = neu;
    InvalidateMeasure();
}

void ListViewPanel::BringIndexIntoView(int32_t index) {
    PruefeZugriff();
    if (Misst())
        return; // the row with the focus goes out of sight
    ausstehenderIndex_ = index;
    InvalidateMeasure();
}

void ListViewPanel::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    if (e.Action == NotifyCollectionChangedAction::Reset)
        zeilenhoehe_ = Unbestimmt;
    VirtualizingPanel::OnItemsChanged(e);
}

void ListViewPanel::MissNeu() {
    zeilenhoehe_ = Unbestimmt;
    InvalidateMeasure();
}

void ListViewPanel::HostVerloren() {
    VirtualizingPanel::HostVerloren();
    koepfe_.clear();
    kopflagen_.clear();
}

// Layout ---------------------------------------------------------------------------------------------------

Size ListViewPanel::Miss(Size verfuegbar) {
    const auto* liste = Liste();
    if (!liste) {
        ZeigeNur([] {});
        BeschneideVorrat(0);
        return ausdehnung_ = {};
    }
    constexpr double Ersatzbreite = 400, Ersatzzeilen = 2000;
    const int32_t anzahl = Anzahl();
    const auto zelle = Zelle();
    fenster_.Width = std::isfinite(verfuegbar.Width) ? verfuegbar.Width
                     : zelle                         ? zelle->Width * 4
                                                     : Ersatzbreite;
    spalten_ = zelle ? std::max(1, GanzInt(fenster_.Width / zelle->Width)) : 1;
    const auto* gitter = Als<GridView>(liste->View());
    inhalt_.Width = std::max(fenster_.Width, gitter ? gitter->Gesamtbreite() : 0);
    // All rows are as high as the first one. Where something in them has changed, that may be their font.
    const bool veraendert =
        std::ranges::any_of(Aktive(), [](const Eintrag& e) { return e.Container->IstLayoutOffen(); });
    if (zelle)
        zeilenhoehe_ = zelle->Height;
    else if (anzahl == 0)
        zeilenhoehe_ = Unbestimmt; // the next rows may have another font
    else if (veraendert || std::isnan(zeilenhoehe_))
        zeilenhoehe_ = MissErsteZeile(inhalt_.Width);
    fenster_.Height =
        std::isfinite(verfuegbar.Height) ? verfuegbar.Height : WirksameZeilenhoehe() * Ersatzzeilen;

    Plane(anzahl);
    if (const auto lage = LageVon(std::min(std::exchange(ausstehenderIndex_, -1), anzahl - 1)))
        versatz_.Y = std::min(std::max(versatz_.Y, lage->Bottom() - fenster_.Height), lage->Y);
    versatz_.Y = Begrenze(versatz_.Y, 0.0, std::max(0.0, inhalt_.Height - fenster_.Height));
    versatz_.X = Begrenze(versatz_.X, 0.0, std::max(0.0, inhalt_.Width - fenster_.Width));
    ZeigeSichtbare();
    BeschneideVorrat(size_t(spalten_) * 6);
    ausdehnung_ = inhalt_;
    return {std::min(fenster_.Width, inhalt_.Width), std::min(fenster_.Height, inhalt_.Height)};
}

void ListViewPanel::Plane(int32_t anzahl) {
    abschnitte_.clear();
    double oben = 0;
    auto fuege = [&](int32_t gruppe, int32_t start, int32_t wieviele, bool zu) {
        const auto zeilen = zu ? 0 : int32_t((int64_t(wieviele) + spalten_ - 1) / spalten_);
        abschnitte_.push_back({gruppe, start, wieviele, zu, oben, zeilen});
        oben = abschnitte_.back().ErsteZeile() + zeilen * zeilenhoehe_;
    };
    const auto& gruppen = Liste()->Gruppen();
    for (size_t i = 0; i < gruppen.size(); i++)
        fuege(int32_t(i), gruppen[i].Start, gruppen[i].Anzahl, Liste()->IstZugeklappt(gruppen[i]));
    if (gruppen.empty() && anzahl > 0)
        fuege(-1, 0, anzahl, false);
    inhalt_.Height = oben;
}

/// Makes the rows in sight exist, and two above and below them.
void ListViewPanel::ZeigeSichtbare() {
    constexpr int MaxContainer = 2000;
    const double oben = versatz_.Y - 2 * zeilenhoehe_,
                 unten = versatz_.Y + fenster_.Height + 2 * zeilenhoehe_;
    int container = 0;
    kopflagen_.clear();
    auto zeige = [&] {
        for (const Abschnitt& abschnitt : std::vector(abschnitte_)) {
            const double erste = abschnitt.ErsteZeile();
            if (abschnitt.Oben >= unten || container >= MaxContainer)
                break;
            if (abschnitt.Gruppe >= 0 && erste > oben)
                ZeigeKopf(abschnitt);
            const int32_t von = std::max(0, GanzInt((oben - erste) / zeilenhoehe_));
            const int32_t bis = std::min(abschnitt.Zeilen - 1, GanzInt((unten - erste) / zeilenhoehe_)) + 1;
            for (int32_t zeile = von; zeile < bis && container < MaxContainer; zeile++)
                for (int32_t i = zeile * spalten_;
                     i < std::min(abschnitt.Anzahl, (zeile + 1) * spalten_) && abschnitt.Start + i < Anzahl();
                     i++, container++) {
                    const Rect lage = *LageVon(abschnitt.Start + i);
                    Zeige(abschnitt.Start + i, {lage.Width, lage.Height});
                }
        }
    };
    Endlich([&] { ZeigeNur(zeige); },
            [&] {
                for (size_t i = kopflagen_.size(); i < koepfe_.size(); i++)
                    koepfe_[i]->SetVisibility(UI::Visibility::Collapsed);
            });
}

void ListViewPanel::ZeigeKopf(const Abschnitt& abschnitt) {
    if (kopflagen_.size() == koepfe_.size())
        FuegeHinzu(koepfe_.emplace_back(Neu<ListViewGroupHeader>()));
    auto& kopf = *koepfe_[kopflagen_.size()];
    kopflagen_.push_back({0, abschnitt.Oben, fenster_.Width, Kopfhoehe});
    kopf.Zeige(Liste()->Gruppen()[abschnitt.Gruppe], abschnitt.Zu);
    kopf.SetVisibility(UI::Visibility::Visible);
    kopf.Measure({fenster_.Width, Kopfhoehe});
}

Size ListViewPanel::ArrangeOverride(Size endgueltig) {
    Ordne([&](int32_t index) {
        const Rect lage = LageVon(index).value_or(Rect());
        return Rect{lage.X - versatz_.X, lage.Y - versatz_.Y, lage.Width, lage.Height};
    });
    for (size_t i = 0; i < kopflagen_.size(); i++)
        koepfe_[i]->Arrange({0, kopflagen_[i].Y - versatz_.Y, endgueltig.Width, Kopfhoehe});
    if (auto* kopf = Liste() ? Liste()->Kopf() : nullptr)
        kopf->SetzeVersatz(versatz_.X);
    return endgueltig;
}

} // namespace Tervan::UI::Controls
