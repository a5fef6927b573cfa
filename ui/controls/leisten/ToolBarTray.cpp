/*
 * Lays out tool bars in bands and lets the user drag them to another place. Measuring sorts the
 * visible bars into baender_ and settles their lengths; arranging and dragging work from that
 * result and so rely on a measure before them. A drag places nothing itself: it writes new Band
 * and BandIndex numbers into the bars and asks for a measure, which builds the bands again.
 */
#include "ui/controls/leisten/ToolBarTray.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(ToolBarTray, OrientationProperty, .Changed = &ToolBarTray::InvalidateMeasure,
                 .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(ToolBarTray, IsLockedProperty, .Changed = &ToolBarTray::Gesperrt);

void ToolBarTray::RichteKlasseEin() {
    Thumb::DragStartedEvent.RegisterClassHandler(Klasse(), &ToolBarTray::ZiehenBeginnt);
    Thumb::DragDeltaEvent.RegisterClassHandler(Klasse(), &ToolBarTray::Zieht);
    Thumb::DragCompletedEvent.RegisterClassHandler(Klasse(), &ToolBarTray::ZiehenEndet);
}

void ToolBarTray::Gesperrt() {
    // The children are measured again as well, since a bar that loses or regains its grip has
    // another length.
    for (UIElement& kind : Kinder<UIElement>())
        kind.InvalidateMeasure();
    InvalidateMeasure();
}

// The bars --------------------------------------------------------------------------------

void ToolBarTray::ToolBarCollection::Insert(size_t index, const Ref<ToolBar>& leiste) {
    if (!leiste)
        throw ArgumentNullException(u"item");
    if (index > Count())
        throw ArgumentOutOfRangeException(u"index");
    ablage_.Children.Insert(std::min(index, ablage_.Children.Count()), leiste);
    leisten_.insert(leisten_.begin() + index, leiste);
}

void ToolBarTray::ToolBarCollection::RemoveAt(size_t index) {
    if (index >= Count())
        throw ArgumentOutOfRangeException(u"index");
    // This copy keeps the bar alive until the children have let go of it, as erase drops the
    // list's own reference.
    const Ref<ToolBar> leiste = leisten_[index];
    leisten_.erase(leisten_.begin() + index);
    ablage_.Children.Remove(leiste.get());
}

void ToolBarTray::ToolBarCollection::Clear() {
    while (Count() > 0)
        RemoveAt(Count() - 1);
}

/// Sorts the visible bars into their bands. Where two have the same place, the order of the children counts.
void ToolBarTray::Ordne() {
    std::vector<Ref<ToolBar>> leisten;
    for (UIElement& kind : Kinder<UIElement>()) {
        // Collapsed bars and other children get no band; they are measured with an empty size and
        // later arranged in an empty place.
        if (auto* leiste = Als<ToolBar>(&kind); leiste && leiste->Visibility() != UI::Visibility::Collapsed)
            leisten.push_back(leiste);
        else
            kind.Measure({});
    }
    std::stable_sort(leisten.begin(), leisten.end(), [](const auto& a, const auto& b) {
        return std::pair(a->Band(), a->BandIndex()) < std::pair(b->Band(), b->BandIndex());
    });
    baender_.clear();
    for (const auto& leiste : leisten) {
        // A band begins wherever the number changes, so gaps leave no empty bands: bars with Band
        // 0, 0 and 4 make two.
        if (baender_.empty() || baender_.back().Leisten.back().Leiste->Band() != leiste->Band())
            baender_.emplace_back();
        baender_.back().Leisten.push_back({leiste});
    }
}

// Layout ------------------------------------------------------------------------------------

Size ToolBarTray::MeasureOverride(Size verfuegbar) {
    Ordne();
    const Layout::Richtung richtung(Orientation());
    Layout::Laengen summe;
    for (Band& band : baender_) {
        Miss(band, verfuegbar);
        double laenge = 0;
        for (const Platz& platz : band.Leisten)
            laenge += platz.Laenge;
        summe = {std::max(summe.Entlang, laenge), summe.Quer + band.Staerke};
    }
    return richtung.Groesse(summe);
}

/// Where a band is too long, its last bars shrink first, as far as their menus can take their items.
void ToolBarTray::Miss(Band& band, Size verfuegbar) const {
    const Layout::Richtung richtung(Orientation());
    const auto [platz, quer] = richtung.Teile(verfuegbar);
    // Starting at minus the room, zuviel ends as the excess: bars of 200 and 180 in a room of 300
    // give 80. With unlimited room it stays at minus infinity and no bar shrinks.
    double zuviel = -platz;
    for (Platz& p : band.Leisten) {
        p.Leiste->SetOrientation(Orientation());
        p.Leiste->Measure(richtung.Groesse({Unendlich, quer}));
        p.Laenge = richtung.Teile(p.Leiste->DesiredSize()).Entlang;
        zuviel += p.Laenge;
    }
    for (auto p = band.Leisten.rbegin(); p != band.Leisten.rend() && zuviel > 0; ++p) {
        // With an excess of 80 and a last bar of 180 whose least length is 120, that bar gives 60
        // and the one before it the other 20. The max keeps a bar already below its least length
        // from growing.
        const double weniger = std::min(zuviel, std::max(0.0, p->Laenge - p->Leiste->Mindestlaenge()));
        p->Laenge -= weniger;
        zuviel -= weniger;
    }
    for (const Platz& p : band.Leisten) {
        // The thickness is read only after this second measure, with the final length. Staerke
        // starts at 0, as Ordne has just made the bands anew.
        p.Leiste->Measure(richtung.Groesse({p.Laenge, quer}));
        band.Staerke = std::max(band.Staerke, richtung.Teile(p.Leiste->DesiredSize()).Quer);
    }
}

Size ToolBarTray::ArrangeOverride(Size endgueltig) {
    const Layout::Richtung richtung(Orientation());
    for (UIElement& kind : Kinder<UIElement>())
        if (!Als<ToolBar>(&kind) || kind.Visibility() == UI::Visibility::Collapsed)
            kind.Arrange({});
    double quer = 0;
    for (const Band& band : baender_) {
        double stelle = 0;
        for (const Platz& p : band.Leisten) {
            p.Leiste->Arrange(richtung.Flaeche({stelle, quer}, {p.Laenge, band.Staerke}));
            stelle += p.Laenge;
        }
        quer += band.Staerke;
    }
    return endgueltig;
}

// Dragging ----------------------------------------------------------------------------------

void ToolBarTray::ZiehenBeginnt(ZiehArgs& e) {
    for (const Band& band : baender_)
        for (const Platz& p : band.Leisten)
            if (p.Leiste->Griff() == e.Source) {
                e.Handled = true;
                gezogen_ = p.Leiste;
                ziehstart_ = {p.Leiste->Lage().X, p.Leiste->Lage().Y};
                return;
            }
}

void ToolBarTray::Zieht(ZiehArgs& e) {
    if (!gezogen_ || IsLocked())
        return;
    e.Handled = true;
    // The way counts from the start of the drag, so ziehstart_ stays unchanged even when a layout
    // moves the bar meanwhile.
    const Point weg = e.WegIn(*this);
    const Layout::Richtung richtung(Orientation());
    // Where the corner of the bar would be now.
    const auto [entlang, quer] = richtung.Teile({ziehstart_.X + weg.X, ziehstart_.Y + weg.Y});

    // With two bands of 32, a corner at 20 falls into band 0, one at 31 already into band 1, as 32
    // is not greater than 31 + 1. Past the last band the loop ends with baender_.size(), for which
    // Verschiebe opens a new band.
    size_t band = 0;
    for (double ende = 0; band < baender_.size(); band++)
        if ((ende += baender_[band].Staerke) > quer + 1)
            break;
    size_t stelle = 0;
    if (band < baender_.size())
        for (const Platz& p : baender_[band].Leisten) {
            const Rect& lage = p.Leiste->Lage();
            const double anfang = richtung.Teile({lage.X, lage.Y}).Entlang;
            const double laenge = richtung.Teile({lage.Width, lage.Height}).Entlang;
            // Counts the other bars whose middle the corner has passed. The dragged one is left
            // out because Verschiebe removes it before inserting it.
            stelle += p.Leiste != gezogen_ && entlang > anfang + laenge / 2;
        }
    Verschiebe(*gezogen_, band, stelle);
}

/// Gives a bar a new place and numbers all anew. Behind the last band begins a new one.
void ToolBarTray::Verschiebe(ToolBar& leiste, size_t band, size_t stelle) {
    std::vector<std::vector<Ref<ToolBar>>> neue(baender_.size() + 1);
    for (size_t i = 0; i < baender_.size(); i++)
        for (const Platz& p : baender_[i].Leisten)
            if (p.Leiste != &leiste)
                neue[i].push_back(p.Leiste);
    neue[band].insert(neue[band].begin() + std::min(stelle, neue[band].size()), &leiste);
    int32_t nummer = 0;
    for (const auto& leisten : neue) {
        int32_t index = 0;
        for (const auto& l : leisten) {
            l->SetBand(nummer);
            l->SetBandIndex(index++);
        }
        // Only a band with bars uses up a number, so one that the dragged bar left empty vanishes
        // without a gap.
        nummer += !leisten.empty();
    }
    InvalidateMeasure();
}

} // namespace Tervan::UI::Controls
