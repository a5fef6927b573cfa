/*
 * Builds the panel that drops down from a field for times: drums for the time, an optional
 * calendar and a bar with two buttons. Stelle must run before there are drums; until then Uhrzeit
 * gives midnight and Zeige does nothing. Oeffne then shows a day and a time, and the choice leaves
 * through Uebernommen or Abgebrochen. What Teile has set last decides which parts are shown, which
 * of them count in the result and how a choice is confirmed.
 */
#include "ui/controls/zeitfelder/Zeitklappe.h"

#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/zeitfelder/Datumsfeld.h"
#include "ui/controls/zeitfelder/Walze.h"
#include "ui/controls/zeitfelder/Zeitfeldthema.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/Grid.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Grid;
using Themes::WennSichtbar;

// The column is added before it is counted, so the element lands in the new one: with two columns
// there, the count becomes 3 and the index 2.
static void FuegeSpalteAn(Grid& gitter, const Ref<UIElement>& element) {
    auto spalte = Neu<Layout::ColumnDefinition>();
    spalte->SetWidth(Layout::GridLength::Star(1));
    gitter.ColumnDefinitions.Add(spalte);
    Grid::SetColumn(*element, int32_t(gitter.ColumnDefinitions.Count()) - 1);
    gitter.FuegeHinzu(element);
}

Zeitklappe::Zeitklappe(bool mitKalender)
    : kalender_(mitKalender ? Neu<Calendar>() : nullptr), walzen_(Neu<Grid>()), leiste_(Neu<Grid>()),
      ja_(Neu<Button>()), nein_(Neu<Button>()) {}

void Zeitklappe::Aufbau() {
    DockPanel::Aufbau();
    for (const auto& [knopf, symbol, text] :
         {std::tuple(ja_, Symbole::Haken(), Standardtext::Uebernehmen),
          std::tuple(nein_, Symbole::Schliessen(), Standardtext::Abbrechen)}) {
        knopf->SetContent(PathIcon::Mit(symbol, 16));
        knopf->Automation().SetName(Standardtexte::Text(text));
        knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        knopf->SetMargin({4, 4, 4, 4});
        knopf->AddHandler(ButtonBase::ClickEvent, {this, &Zeitklappe::KnopfGeklickt});
        FuegeSpalteAn(*leiste_, knopf);
    }
    SetDock(*leiste_, Layout::Dock::Bottom);
    FuegeHinzu(leiste_);
    if (kalender_) {
        const auto links = Datumsfeld::Rollend(kalender_);
        SetDock(*links, Layout::Dock::Left); // one below the other, they are higher than many windows
        kalender_->SetBackground(nullptr);
        kalender_->TagBestaetigt += {this, &Zeitklappe::TagBestaetigt};
        FuegeHinzu(links);
    }
    walzen_->SetMinWidth(120);
    FuegeHinzu(walzen_);
    AddHandler(KeyDownEvent, {this, &Zeitklappe::BeiTaste});
    // Without a calendar this shows the drums alone, as Teile checks kalender_ itself.
    Teile(true, true);
}

Ref<Walze> Zeitklappe::NeueWalze(Ref<Walze> walze, std::u16string name) {
    walze->Automation().SetName(std::move(name));
    FuegeSpalteAn(*walzen_, walze);
    return walze;
}

void Zeitklappe::Stelle(Einteilung einteilung) {
    // Clamped before the comparison, so a step of 0 equals one of 1 and rebuilds nothing. It also
    // keeps the division by the step below away from zero.
    einteilung.Schritt = std::clamp(einteilung.Schritt, 1, 59);
    if (einteilung_ == einteilung)
        return;
    // Read while einteilung_ and the old drums still belong together. Zeige puts this time on the
    // new drums at the end, fitted to their step.
    const TimeSpan vorher = einteilung_ ? Uhrzeit() : TimeSpan();
    auto text = [](Standardtext t) { return Standardtexte::Text(t); };
    walzen_->Children.Clear();
    walzen_->ColumnDefinitions.Clear();
    const auto& [zwoelf, sekunden, schritt, vormittag, nachmittag] = *(einteilung_ = std::move(einteilung));
    stunde_ = NeueWalze(zwoelf ? Neu<Walze>(Walze::Angaben{.Anzahl = 12, .Erster = 1, .Zweistellig = false})
                               : Neu<Walze>(Walze::Angaben{.Anzahl = 24}),
                        text(Standardtext::Stunde));
    // A step of 15 gives 59 / 15 + 1 = 4 entries: 0, 15, 30 and 45.
    minute_ = NeueWalze(Neu<Walze>(Walze::Angaben{.Anzahl = 59 / schritt + 1, .Schritt = schritt}),
                        text(Standardtext::Minute));
    sekunde_ =
        sekunden ? NeueWalze(Neu<Walze>(Walze::Angaben{.Anzahl = 60}), text(Standardtext::Sekunde)) : nullptr;
    tageszeit_ =
        zwoelf ? NeueWalze(Neu<Walze>(Walze::Angaben{.Umlaufend = false, .Texte = {vormittag, nachmittag}}),
                           text(Standardtext::Tageszeit))
               : nullptr;
    Zeige(vorher);
}

void Zeitklappe::Teile(bool mitKalender, bool mitZeit) {
    zeigtKalender_ = mitKalender && kalender_;
    // One part has to remain: asked for the calendar alone where there is none, the drums show.
    zeigtZeit_ = mitZeit || !zeigtKalender_;
    if (kalender_)
        kalender_->SetVisibility(WennSichtbar(zeigtKalender_));
    walzen_->SetVisibility(WennSichtbar(zeigtZeit_));
    // The calendar alone needs no bar, since TagBestaetigt then takes the day at once.
    leiste_->SetVisibility(
        WennSichtbar(zeigtZeit_ && TryFindResource(Zeitfeldthema::ZeitklappeKnopfleiste).value_or(true)));
}

TimeSpan Zeitklappe::Uhrzeit() const {
    if (!einteilung_)
        return {};
    // With twelve hours, 12 % 12 is 0: a 12 in the first half is hour 0, in the second 0 + 12 =
    // 12, and a 1 there is 13.
    const int32_t stunde = tageszeit_ ? stunde_->Zahl() % 12 + 12 * tageszeit_->Gewaehlt() : stunde_->Zahl();
    return std::chrono::seconds(stunde * 3600 + minute_->Zahl() * 60 + (sekunde_ ? sekunde_->Zahl() : 0));
}

void Zeitklappe::Zeige(TimeSpan uhrzeit) {
    if (!einteilung_)
        return;
    const DateTime zeit = *DateTime::Min().Plus(uhrzeit);
    // The drum for twelve hours begins at 1, so the index is one below the number: hour 0 gives
    // 11, which reads 12, and hour 13 gives 0, which reads 1.
    stunde_->SetGewaehlt(tageszeit_ ? (zeit.Stunde() + 11) % 12 : zeit.Stunde());
    if (tageszeit_)
        tageszeit_->SetGewaehlt(zeit.Stunde() / 12);
    // Held at the last entry instead of running over into the next hour: with a step of 15, minute
    // 53 gives 3.53, rounds to 4 and becomes 3, which is 45.
    minute_->SetGewaehlt(
        std::min(GanzInt(RundeWeg(double(zeit.Minute()) / einteilung_->Schritt)), minute_->Anzahl() - 1));
    if (sekunde_)
        sekunde_->SetGewaehlt(zeit.Sekunde());
}

void Zeitklappe::Oeffne(std::optional<DateTime> tag, TimeSpan uhrzeit) {
    Zeige(uhrzeit);
    Teile(zeigtKalender_, zeigtZeit_); // the theme may be another one
    if (zeigtKalender_) {
        // When a handler takes a failure of this call, the focus still moves below. Without a day
        // nothing is selected, but today gets the focus.
        Anwendung::Versuche([&] { kalender_->SetSelectedDate(tag); });
        kalender_->FokussiereTag(tag.value_or(Ortszeit::Heute()));
    } else if (stunde_) {
        stunde_->Focus();
    }
}

void Zeitklappe::Uebernimm() {
    Uebernommen(zeigtKalender_ ? kalender_->SelectedDate() : std::nullopt,
                zeigtZeit_ ? Uhrzeit() : TimeSpan());
}

void Zeitklappe::KnopfGeklickt(UIElement& knopf, RoutedEventArgs& e) {
    e.Handled = true;
    if (&knopf == ja_.get())
        Uebernimm();
    else
        Abgebrochen();
}

void Zeitklappe::BeiTaste(UIElement&, Eingabe::KeyEventArgs& e) {
    // With the calendar alone, Enter is not handled here.
    if (e.Key != Eingabe::Key::Enter || e.Modifikatoren != Eingabe::ModifierKeys::None || !zeigtZeit_)
        return;
    e.Handled = true;
    Uebernimm();
}

} // namespace Tervan::UI::Controls
