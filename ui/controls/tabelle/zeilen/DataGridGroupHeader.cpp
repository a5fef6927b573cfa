/*
 * Shows the band of one group and turns a left press, or the automation action, into a toggle of
 * that group in the grid's view. Both triggers pass on the level and first row stored by the last
 * call of Zeige, so a header that is reused for another group needs that call first. The level
 * also sets the indent that measuring, arranging and drawing share.
 */
#include "ui/controls/tabelle/zeilen/DataGridGroupHeader.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

using namespace Themes;

void DataGridGroupHeader::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DataGridGroupHeader::Gedrueckt);
}

void DataGridGroupHeader::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    AddVisualChild(schrift_);
}

// The level moves the indent and the state turns the arrow, so these two ask for layout and
// drawing; a new row number alone asks for neither.
void DataGridGroupHeader::Zeige(int32_t stufe, int32_t zeile, std::u16string_view text, bool zu) {
    zeile_ = zeile;
    schrift_->SetzeText(text);
    if (stufe != stufe_ || zu != zu_) {
        stufe_ = stufe;
        zu_ = zu;
        InvalidateMeasure();
        InvalidateVisual();
    }
    if (IstVorgestellt())
        StelleVor(Automation());
}

void DataGridGroupHeader::StelleVor(UI::Automation::AutomationDaten& daten) {
    using namespace UI::Automation;
    daten.SetRolle(AutomationRolle::Schaltflaeche);
    daten.SetName(schrift_->Text());
    daten.SetZustand(AutomationZustand::Aufgeklappt, !zu_);
    daten.SetAktionen(AutomationAktionen::AufZuklappen);
    // The handler reads both fields when it runs, so it follows the header to another group.
    daten.Aktionshandler = [this](AutomationAktionen) { grid_.Ansicht.SchalteGruppe(stufe_, zeile_); };
}

void DataGridGroupHeader::SchreibrichtungGeaendert() {
    const bool rechts = FlowDirection() == UI::FlowDirection::RightToLeft;
    schrift_->SetTextAlignment(rechts ? Media::TextAusrichtung::Rechts : Media::TextAusrichtung::Links);
}

void DataGridGroupHeader::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    e.Handled = true;
    grid_.Ansicht.SchalteGruppe(stufe_, zeile_);
}

Size DataGridGroupHeader::MeasureOverride(Size verfuegbar) {
    const double breite = std::isfinite(verfuegbar.Width) ? verfuegbar.Width : 0;
    schrift_->Measure({std::max(0.0, breite - Einzug()), verfuegbar.Height});
    // An endless width counts as 0 and an endless height as the grid's row height, so the answer
    // stays finite. At level 1 the indent is 32, which leaves the text 168 of 200.
    return {breite, std::isfinite(verfuegbar.Height) ? verfuegbar.Height : grid_.ZeilenHoehe()};
}

Size DataGridGroupHeader::ArrangeOverride(Size endgueltig) {
    const double hoehe = schrift_->DesiredSize().Height;
    schrift_->Arrange(
        {Einzug(), (endgueltig.Height - hoehe) / 2, std::max(0.0, endgueltig.Width - Einzug()), hoehe});
    return endgueltig;
}

void DataGridGroupHeader::OnRender(Media::DrawingContext& zeichnung) {
    static const Ref<Media::PathGeometry> offen = Media::PathGeometry::Parse(u"M-4 -2 L4 -2 0 3 Z"),
                                          zu = Media::PathGeometry::Parse(u"M-2 -4 L3 0 -2 4 Z");
    auto pinsel = [&](const Farbschluessel& schluessel) {
        return TryFindResource(schluessel).value_or(nullptr);
    };
    const double breite = Lage().Width, hoehe = Lage().Height;
    zeichnung.DrawRectangle(pinsel(Tabelle::Kopf), nullptr, {0, 0, breite, hoehe});
    zeichnung.DrawRectangle(pinsel(Tabelle::Linie), nullptr, {0, hoehe - 1, breite, 1});
    // The rows of a collapsed group show no cells, so the band itself marks the current row when
    // that is the group's first.
    if (zu_ && grid_.Auswahl.Aktuell() == zeile_)
        zeichnung.DrawRectangle(pinsel(Farben::Akzent), nullptr, {0, 0, 3, hoehe - 1});
    // Both arrows are drawn around the origin; at level 0 this puts them at x = 8, with the text
    // starting at 16.
    zeichnung.PushTransform(Matrix::CreateTranslation(Einzug() - 8, hoehe / 2));
    zeichnung.DrawGeometry(pinsel(Farben::TextPrimaer), nullptr, zu_ ? zu : offen);
    zeichnung.Pop();
}

bool DataGridGroupHeader::HitTestCore(Point lokal) { return Kasten().Contains(lokal); }

} // namespace Tervan::UI::Controls
