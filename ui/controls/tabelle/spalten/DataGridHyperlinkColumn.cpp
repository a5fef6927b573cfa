/*
 * Shows an address, or a content text in its place, as an underlined link and opens the address on
 * request. The column's ZeigeWert hands the cell its target and its text separately, so what is
 * read and what is opened may differ. The cell arranges the text no larger than it needs, and both
 * the underline and TrifftText go by that rectangle. Loese then raises the navigation event before
 * it passes the same arguments to Hyperlink::Oeffne.
 */
#include "ui/controls/tabelle/spalten/DataGridHyperlinkColumn.h"

#include "basis/text/Text.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/Hyperlink.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;

// The cell -----------------------------------------------------------------------------------------

void DataGridVerweis::Aufbau() {
    FrameworkElement::Aufbau();
    SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::Hand));
    AddVisualChild(text_);
    NimmFarbe();
}

// Looks the colour up once and sets it as a value, so it has to run again whenever resources or
// the theme change. The fallback brush is shared by all cells.
void DataGridVerweis::NimmFarbe() {
    static const Ref<Media::Brush> sonst = Neu<Media::SolidColorBrush>(Media::Color{0xFF, 0x00, 0x66, 0xCC});
    text_->SetValue(TextElement::ForegroundProperty, TryFindResource(Hyperlink::Verweisfarbe).value_or(sonst),
                    Vorrang::Theme);
}
void DataGridVerweis::OnRessourcenGeaendert() {
    FrameworkElement::OnRessourcenGeaendert();
    NimmFarbe();
}
void DataGridVerweis::OnThemeChanged(UI::Theme& alt, UI::Theme& neu) {
    FrameworkElement::OnThemeChanged(alt, neu);
    NimmFarbe();
}

Size DataGridVerweis::ArrangeOverride(Size endgueltig) {
    const double breite = std::min(text_->DesiredSize().Width, endgueltig.Width),
                 hoehe = std::min(text_->DesiredSize().Height, endgueltig.Height);
    // In a cell 100 wide, a text of 40 starts at 30 when centred and at 60 when right-aligned;
    // other alignments start at 0.
    const auto ausrichtung = text_->TextAlignment();
    double x = 0;
    if (ausrichtung == TextAusrichtung::Mitte)
        x = (endgueltig.Width - breite) / 2;
    else if (ausrichtung == TextAusrichtung::Rechts || ausrichtung == TextAusrichtung::Ende)
        x = endgueltig.Width - breite;
    text_->Arrange({x, (endgueltig.Height - hoehe) / 2, breite, hoehe});
    InvalidateVisual(); // the line below the text
    return endgueltig;
}

void DataGridVerweis::OnRender(Media::DrawingContext& zeichnung) {
    // The line is 1 high and starts 2 above the text's lower edge: with Bottom at 23 it covers 21
    // to 22.
    const Rect text = text_->Lage();
    if (!text_->Text().empty() && text.Height > 0)
        zeichnung.DrawRectangle(TextElement::WirksamerVordergrund(*text_), nullptr,
                                {text.X, std::max(text.Bottom() - 2, 0.0), text.Width, 1});
}

bool DataGridVerweis::TrifftText(Point ort) const {
    return !text_->Text().empty() && text_->Lage().Contains(ort);
}

void DataGridVerweis::Loese() {
    // A target that is null, not text or blank ends here, before the event is raised.
    const auto* ziel = Entpacke<std::u16string>(ziel_);
    if (!ziel || IstLeer(*ziel))
        return;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    RequestNavigateEventArgs e{std::u16string(Trimme(*ziel))};
    // Handlers run first, so Oeffne gets the arguments as they left them. Both steps share one
    // collector, which is passed to Wirf last.
    SignalArgs::Versuche(fehler, [&] { RaiseEvent(e); });
    Hyperlink::Oeffne(e, fehler);
    SignalArgs::Wirf(fehler);
}

// The column ---------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DataGridHyperlinkColumn, ContentBindingProperty,
                 .Changed = &DataGridHyperlinkColumn::Melde<SpaltenAenderung::Zellaufbau>);

void DataGridHyperlinkColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    auto* verweis = Als<DataGridVerweis>(&element);
    if (!verweis)
        return;
    const bool vorhanden = zustand == ZeilenZustand::Vorhanden;
    auto* inhalt = ContentBinding();
    // Set on each call, also to null, so a cell that is used again does not keep the address of
    // its former row.
    verweis->SetzeZiel(vorhanden && Binding() ? Binding()->Lies(item).value_or(nullptr) : nullptr);
    // Format() applies to the address alone; the content is formatted without it. Rows in other
    // states go through Binding().
    if (inhalt && vorhanden)
        ZeigeText(verweis->Text(), inhalt, {}, item, zustand);
    else
        ZeigeText(verweis->Text(), Binding(), Format(), item, zustand);
}

size_t DataGridHyperlinkColumn::FormatiereAnzeige(Objekt* item, std::span<char16_t> ziel,
                                                  const Kultur& kultur) {
    auto* inhalt = ContentBinding();
    // Makes the same choice as ZeigeWert for a present row, so the text matches what the cell
    // shows.
    return inhalt ? inhalt->Formatiere(item, ziel, {}, kultur) : FormatiereKopie(item, ziel, kultur);
}

} // namespace Tervan::UI::Controls
