/*
 * Draws colour fields and lays them out as the tiles of a palette. A field keeps one or two
 * colours and repaints when they change. The list turns colours into tiles, arranges them in a
 * grid with a set number of columns, and uses that same number to move the focus up and down, so
 * both have to change together.
 */
#include "ui/controls/farben/Farbfeld.h"

#include "ui/controls/farben/Farbnamen.h"
#include "ui/controls/farben/Farbthema.h"
#include "ui/controls/farben/Farbvorrat.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/UniformGrid.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

// Equal colours end here, so a caller may repeat itself without causing a repaint.
void Farbfeld::Zeige(Media::Color farbe, std::optional<Media::Color> vorherige) {
    if (farbe == farbe_ && vorherige == vorherige_)
        return;
    farbe_ = farbe;
    vorherige_ = vorherige;
    InvalidateVisual();
}

void Farbfeld::OnRender(Media::DrawingContext& zeichnung) {
    const Rect ganzes{0, 0, ActualWidth(), ActualHeight()};
    if (ganzes.IsEmpty())
        return;
    const double radius = TryFindResource(Farbthema::FeldRadius).value_or(UI::CornerRadius()).TopLeft;
    auto pinsel = [&](const Themes::Farbschluessel& schluessel) {
        return TryFindResource(schluessel).value_or(nullptr);
    };
    // The clip rounds off chequers and colours together. It has to be popped before the border is
    // drawn, or it would cut into the line.
    zeichnung.PushClip(Media::PathGeometry::RoundedRectangle(ganzes, radius, radius));
    if (farbe_.A < 255 || (vorherige_ && vorherige_->A < 255)) {
        zeichnung.DrawRectangle(pinsel(Farbthema::Schachbrett1), nullptr, ganzes);
        zeichnung.DrawGeometry(pinsel(Farbthema::Schachbrett2), nullptr, Farbvorrat::Schachbrett(ganzes, 4));
    }
    // Rounding puts the seam on a whole unit, and the second half takes what is left, so there is
    // no gap: a width of 33 gives 17 and 16.
    const double breite = vorherige_ ? std::round(ganzes.Width / 2) : ganzes.Width;
    zeichnung.DrawRectangle(Neu<Media::SolidColorBrush>(farbe_), nullptr, {0, 0, breite, ganzes.Height});
    if (vorherige_)
        zeichnung.DrawRectangle(Neu<Media::SolidColorBrush>(*vorherige_), nullptr,
                                {breite, 0, ganzes.Width - breite, ganzes.Height});
    zeichnung.Pop();
    // A pen of 1 paints half a unit to either side of its path. Moved in by 0.5, the line lies
    // fully inside the field.
    if (const auto rand = pinsel(Themes::Farben::RandStark))
        zeichnung.DrawRoundedRectangle(nullptr, Neu<Media::Pen>(rand, 1),
                                       {0.5, 0.5, ganzes.Width - 1, ganzes.Height - 1}, radius, radius);
}

void Farbkachel::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void Farbkachel::Aufbau() {
    ListBoxItem::Aufbau();
    Automation().SetName(Farbpalette::Beschreibung(Farbe));
}

void Farbkachelliste::Zeige(const std::vector<Media::Color>& farben, int32_t spalten) {
    // The panel is replaced only when the columns change. The template keeps its own copy of the
    // number, as it may run later.
    if (spalten != spalten_) {
        spalten_ = spalten;
        SetItemsPanel(Neu<ItemsPanelTemplate>([spalten] {
            auto raster = Neu<Layout::UniformGrid>();
            raster->SetColumns(spalten);
            return raster;
        }));
    }
    auto kacheln = Neu<ObservableCollection>();
    for (const Media::Color farbe : farben)
        kacheln->Add(Neu<Farbkachel>(farbe));
    SetItemsSource(kacheln);
}

std::optional<int32_t> Farbkachelliste::Navigationsziel(Key taste, int32_t fokus, int32_t anzahl) {
    // A target outside of the list leaves the focus where it is. With 10 columns and 70 tiles,
    // Down from 65 would be 75 and stays at 65, while Left from 10 goes to 9, the end of the row
    // above.
    auto bleibt = [&](int32_t ziel) { return ziel >= 0 && ziel < anzahl ? ziel : fokus; };
    switch (taste) {
    case Key::Left:
        return bleibt(fokus - 1);
    case Key::Right:
        return bleibt(fokus + 1);
    case Key::Up:
        return bleibt(fokus - spalten_);
    case Key::Down:
        return bleibt(fokus + spalten_);
    default:
        return std::nullopt;
    }
}

} // namespace Tervan::UI::Controls
