/*
 * Draws a list of equally high lines that scrolls by itself: the texts are children, the backdrop
 * and the selection bar are painted in OnRender. Press and keys go through Waehle, the wheel
 * straight to Rolle, and Rolle limits versatz_, which ArrangeOverride and OnRender must both
 * subtract in the same way.
 */
#include "app/Rollliste.h"

#include "ui/controls/text/TextBlock.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::Studio {

using namespace UI;
using Controls::TextBlock;
using Eingabe::Key;
using Media::SolidColorBrush;

void Rollliste::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    // Lines scrolled out are still arranged, above or below the list, and would be drawn over its
    // neighbours without this.
    ClipToBoundsProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Rollliste::BeimDruck);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &Rollliste::BeimRad);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Rollliste::BeiTaste);
}

void Rollliste::Aufbau() {
    FrameworkElement::Aufbau();
    for (const auto& zeile : zeilen_) {
        auto text = Neu<TextBlock>();
        text->SetText(zeile);
        text->SetMargin({10, 4, 10, 4});
        // Lets a press go through the text to the list, which works out the line itself.
        text->SetIsHitTestVisible(false);
        AddVisualChild(text);
    }
}

Size Rollliste::MeasureOverride(Size verfuegbar) {
    for (size_t i = 0; i < VisualChildrenCount(); i++)
        Als<TextBlock>(&GetVisualChild(i))->Measure({verfuegbar.Width, Zeilenhoehe});
    // Asks for no room of its own; the parent has to give it a size.
    return {};
}

Size Rollliste::ArrangeOverride(Size endgueltig) {
    for (size_t i = 0; i < VisualChildrenCount(); i++)
        Als<TextBlock>(&GetVisualChild(i))
            ->Arrange({0, double(i) * Zeilenhoehe - versatz_, endgueltig.Width, Zeilenhoehe});
    return endgueltig;
}

void Rollliste::OnRender(Media::DrawingContext& zeichnung) {
    const Rect alles{0, 0, ActualWidth(), ActualHeight()};
    zeichnung.DrawRectangle(Neu<SolidColorBrush>(Media::Color{255, 246, 247, 249}), nullptr, alles);
    zeichnung.DrawRectangle(Neu<SolidColorBrush>(Media::Color{255, 205, 224, 247}), nullptr,
                            {0, double(gewaehlt_) * Zeilenhoehe - versatz_, ActualWidth(), Zeilenhoehe});
}

void Rollliste::Rolle(double nach) {
    const double hoechstens = std::max(0.0, double(zeilen_.size()) * Zeilenhoehe - ActualHeight());
    versatz_ = std::clamp(nach, 0.0, hoechstens);
    InvalidateArrange();
    InvalidateVisual();
}

void Rollliste::Waehle(size_t zeile) {
    gewaehlt_ = std::min(zeile, zeilen_.size() - 1);
    const double oben = double(gewaehlt_) * Zeilenhoehe;
    // In a list lower than a line its top counts.
    Rolle(std::min(oben, std::max(versatz_, oben + Zeilenhoehe - ActualHeight())));
}

void Rollliste::BeimDruck(Eingabe::PointerEventArgs& e) {
    // Cut off at 0 before the cast, as a negative double can't become a size_t.
    Waehle(size_t(std::max(0.0, (e.PositionIn(*this).Y + versatz_) / Zeilenhoehe)));
    e.Handled = true;
}

void Rollliste::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    Rolle(versatz_ - e.RadY * 2 * Zeilenhoehe);
    e.Handled = true;
}

void Rollliste::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Key == Key::Down)
        Waehle(gewaehlt_ + 1);
    else if (e.Key == Key::Up)
        Waehle(gewaehlt_ > 0 ? gewaehlt_ - 1 : 0);
    else if (e.Key == Key::Home)
        Waehle(0);
    else if (e.Key == Key::End)
        Waehle(zeilen_.size() - 1);
    else
        return;
    // Other keys return above and stay unhandled.
    e.Handled = true;
}

} // namespace Tervan::Studio
