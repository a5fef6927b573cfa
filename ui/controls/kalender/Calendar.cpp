/*
 * Shows months, a year or a decade, and keeps the display date, the focus day, the bounds and the
 * marks on the cells in step. Applying the template builds the month blocks and twelve buttons;
 * after that, changes lead to Aktualisiere, which refills these cells instead of making new ones.
 * DisplayDate gives the first month shown, while fokustag_ is the day that the focus belongs to
 * and is moved along when paging. Setters and focus changes can call back into the calendar, so
 * building and filling are written to bear being entered again.
 */
#include "ui/controls/kalender/Calendar.h"

#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Ortszeit.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/kalender/Kalenderregeln.h"
#include "ui/controls/kalender/Kalenderthema.h"
#include "ui/controls/kalender/Monatsblock.h"
#include "ui/controls/listen/Selector.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using Layout::Panel;
using Layout::UniformGrid;
using Media::TextAusrichtung;
using Themes::WennSichtbar;

const RoutedEvent<CalendarDateChangedEventArgs> Calendar::DisplayDateChangedEvent{
    Klasse(), u"DisplayDateChanged", RoutingStrategy::Bubble};
const RoutedEvent<CalendarModeChangedEventArgs> Calendar::DisplayModeChangedEvent{
    Klasse(), u"DisplayModeChanged", RoutingStrategy::Bubble};
TERVAN_DEFINIERE(Calendar, DisplayDateProperty, .Changed = &Calendar::AnzeigeGeaendert,
                 .Coerce = &Calendar::BegrenzeAnzeige);
TERVAN_DEFINIERE(Calendar, DisplayDateStartProperty, .Changed = &Calendar::GrenzeGeaendert,
                 .Coerce = &Calendar::BegrenzeStart);
TERVAN_DEFINIERE(Calendar, DisplayDateEndProperty, .Changed = &Calendar::GrenzeGeaendert,
                 .Coerce = &Calendar::BegrenzeEnde);
// Knopfname uses the mode as an index into its arrays, so nothing behind Decade may get in.
TERVAN_DEFINIERE(
    Calendar, DisplayModeProperty, .Changed = &Calendar::ModusGeaendert,
    .Validate = [](CalendarMode modus) { return modus <= CalendarMode::Decade; });
// An empty value passes, too: the first day of the week then comes from the format.
TERVAN_DEFINIERE(
    Calendar, FirstDayOfWeekProperty, .Changed = &Calendar::Aktualisiere,
    .Validate = [](std::optional<DayOfWeek> tag) { return !tag || *tag <= DayOfWeek::Saturday; });
TERVAN_DEFINIERE(Calendar, IsTodayHighlightedProperty, .DefaultValue = true,
                 .Changed = &Calendar::Aktualisiere);
TERVAN_DEFINIERE(Calendar, ShowWeekNumbersProperty, .Changed = &Calendar::Aktualisiere);
TERVAN_DEFINIERE(Calendar, KalenderformatProperty, .Changed = &Calendar::Aktualisiere);

// The two collections refer to each other, so these links are weak; strong ones in both directions
// would keep both alive for good.
Calendar::Calendar()
    : gewaehlte_(Neu<SelectedDatesCollection>()), sperren_(Neu<CalendarBlackoutDatesCollection>()) {
    gewaehlte_->sperren_ = Schwach<CalendarBlackoutDatesCollection>(sperren_.get());
    sperren_->auswahl_ = Schwach<SelectedDatesCollection>(gewaehlte_.get());
}

// The timer's handler belongs to this object, so the timer must not run on after it.
Calendar::~Calendar() {
    if (mitternacht_)
        mitternacht_->Stop();
}

void Calendar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Kalender);
    gewaehlte_->modus_ = SelectionMode();
    gewaehlte_->Geaendert += {this, &Calendar::AuswahlGeaendert};
    sperren_->Geaendert += {this, &Calendar::SperrenGeaendert};
    Kalenderformat::Folge(*this, {this, &Calendar::FormatGeaendert});
    // Comes before SetDisplayDate, so that AnzeigeGeaendert already finds a focus day to compare
    // with the new month.
    fokustag_ = Heute();
    SetDisplayDate(fokustag_);
}

DateTime Calendar::Heute() const { return Ortszeit::Heute(); }

// The calendar's own format wins over the common one.
Ref<Kalenderformat> Calendar::GeltendesFormat() const {
    const Ref<Controls::Kalenderformat> eigenes = Kalenderformat();
    return eigenes ? eigenes : Kalenderformat::Aktuell();
}

// A calendar with its own format doesn't use the common one, so a change there needs no refill.
void Calendar::FormatGeaendert() {
    if (!Kalenderformat())
        Aktualisiere();
}

// Which days there are ----------------------------------------------------------------------------

DateTime Calendar::BegrenzeAnzeige(DateTime tag) const {
    return Kalenderregeln::BegrenzeAnzeige(tag, DisplayDateStart(), DisplayDateEnd());
}
std::optional<DateTime> Calendar::BegrenzeStart(std::optional<DateTime> tag) const {
    return Kalenderregeln::BegrenzeStart(tag, gewaehlte_->Kleinster());
}
std::optional<DateTime> Calendar::BegrenzeEnde(std::optional<DateTime> tag) const {
    return Kalenderregeln::BegrenzeEnde(tag, DisplayDateStart(), gewaehlte_->Groesster());
}

// The order counts: the end is coerced against the start, and the display date against both. The
// focus day and the anchor aren't properties, so nothing coerces them and they are brought inside
// the bounds by hand.
void Calendar::GrenzeGeaendert() {
    CoerceValue(DisplayDateStartProperty);
    CoerceValue(DisplayDateEndProperty);
    CoerceValue(DisplayDateProperty);
    fokustag_ = BegrenzeAnzeige(fokustag_);
    if (anker_)
        anker_ = BegrenzeAnzeige(*anker_);
    Aktualisiere();
}

// True when the span and the bounds share at least one day; a missing bound counts as the first or
// last date there is. With a start on 15 March, the span from 1 to 31 March still counts. For a
// single day, pass it twice.
bool Calendar::LiegtImBereich(DateTime von, DateTime bis) const {
    return bis >= DisplayDateStart().value_or(DateTime::Min()) &&
           von <= DisplayDateEnd().value_or(DateTime::Max());
}

// Compares months only, not days. With three months from November, January is 2 months on and is
// shown, February is 3 and isn't.
bool Calendar::Zeigt(DateTime tag) const {
    const int32_t weit = tag.Monatszahl() - DisplayDate().Monatszahl();
    return weit >= 0 && weit < Anzahl();
}

void Calendar::AnzeigeGeaendert(DateTime alt, DateTime neu) {
    // The focus day stays where it is as long as its month is still in view.
    if (!Zeigt(fokustag_))
        fokustag_ = neu;
    Aktualisiere();
    CalendarDateChangedEventArgs e(DisplayDateChangedEvent, alt, neu);
    RaiseEvent(e);
}

void Calendar::ModusGeaendert(CalendarMode alt, CalendarMode neu) {
    // Asked before anything changes, since the refill hides the cell that has the focus.
    const bool hatteFokus = HatFokus();
    fang_.Lasse();
    zug_.reset();
    // With several months in view, the focus day may lie in a later one than DisplayDate. Taking
    // it over makes the year view open for the month the user was in.
    if (alt == CalendarMode::Month)
        SetDisplayDate(fokustag_);
    // The way back: the focus day follows the month that was chosen in the year view.
    if (neu == CalendarMode::Month)
        fokustag_ = BegrenzeAnzeige(DisplayDate());
    Aktualisiere();
    if (hatteFokus)
        GibFokus();
    CalendarModeChangedEventArgs e(DisplayModeChangedEvent, alt, neu);
    RaiseEvent(e);
}

void Calendar::ZeigeDatum(DateTime tag, bool fokus) {
    // Someone who had the focus before keeps it, even if the caller doesn't ask for it.
    fokus |= HatFokus();
    fokustag_ = BegrenzeAnzeige(tag);
    // No paging is needed here, only a refill. The other two branches get theirs from
    // AnzeigeGeaendert, as they change DisplayDate.
    if (DisplayMode() != CalendarMode::Month || Zeigt(fokustag_))
        Aktualisiere();
    else if (fokustag_ < DisplayDate())
        SetDisplayDate(fokustag_);
    else
        SetDisplayDate(fokustag_.PlusMonate(1 - Anzahl()).value_or(fokustag_));
    if (fokus)
        GibFokus();
}

void Calendar::FokussiereTag(DateTime tag) {
    // The mode must change first: ModusGeaendert sets the focus day from DisplayDate and would
    // overwrite the one from ZeigeDatum.
    SetDisplayMode(CalendarMode::Month);
    ZeigeDatum(tag, true);
}

// To other days -----------------------------------------------------------------------------------

bool Calendar::KannBlaettern(int32_t richtung) const {
    const DateTime tag = DisplayDate(), ende = richtung < 0 ? DisplayDateStart().value_or(DateTime::Min())
                                                            : DisplayDateEnd().value_or(DateTime::Max());
    // Going back needs a first unit behind the lower bound, going on needs a last unit before the
    // upper one. With March and April in view and an end in April, there is no way on, since April
    // isn't before April.
    auto weiter = [&](int32_t erstes, int32_t letztes, int32_t grenze) {
        return richtung < 0 ? erstes > grenze : letztes < grenze;
    };
    switch (DisplayMode()) {
    case CalendarMode::Month:
        return weiter(tag.Monatszahl(), tag.Monatszahl() + Anzahl() - 1, ende.Monatszahl());
    case CalendarMode::Year:
        return weiter(tag.Jahr(), tag.Jahr(), ende.Jahr());
    default:
        // Rounds down to the decade: 2024 gives 2020, and the view counts as 2020 to 2029.
        const int32_t jahrzehnt = tag.Jahr() / 10 * 10;
        return weiter(jahrzehnt, jahrzehnt + 9, ende.Jahr());
    }
}

void Calendar::Blaettere(int32_t richtung) {
    if (!KannBlaettern(richtung))
        return;
    const DateTime tag = DisplayDate();
    if (DisplayMode() != CalendarMode::Month) {
        const int32_t jahre = DisplayMode() == CalendarMode::Year ? 1 : 10;
        // Without a result the date would leave the calendar, and the view stays as it is.
        if (const auto neu = tag.PlusMonate(richtung * jahre * 12))
            SetDisplayDate(*neu);
        return;
    }
    int32_t weite = richtung * Schrittweite();
    // Stops with the end's month as the last one in view. With January to March shown, a step of 3
    // and an end in April, this gives 4 - 1 - 3 + 1 = 1, so February to April follow.
    // KannBlaettern has made sure that it is at least 1.
    if (richtung > 0)
        weite = std::min(weite, DisplayDateEnd().value_or(DateTime::Max()).Monatszahl() - tag.Monatszahl() -
                                    Anzahl() + 1);
    // Counted from the 1st, a day that every month has.
    const auto neu = DateTime(tag.Jahr(), tag.Monat(), 1).PlusMonate(weite);
    if (!neu)
        return;
    const bool hatteFokus = HatFokus();
    // Moves the focus day by as many months as the view, and before it, so that AnzeigeGeaendert
    // finds it in view and leaves it alone.
    fokustag_ = BegrenzeAnzeige(fokustag_.PlusMonate(weite).value_or(*neu));
    SetDisplayDate(*neu);
    // The bounds can hold the focus day back outside the new months; the view then follows it.
    if (!Zeigt(fokustag_))
        SetDisplayDate(fokustag_);
    if (hatteFokus)
        GibFokus();
}

void Calendar::KopfGeklickt(const Kalenderknopf& knopf) {
    switch (knopf.Art) {
    case Knopfart::Zurueck:
        return Blaettere(-1);
    case Knopfart::Vor:
        return Blaettere(1);
    // Leads from the month to the year and from there to the decade, where a further click changes
    // nothing.
    case Knopfart::Titel:
        return SetDisplayMode(DisplayMode() == CalendarMode::Month ? CalendarMode::Year
                                                                   : CalendarMode::Decade);
    case Knopfart::Heute:
        return HeuteGeklickt();
    }
}

// Building ----------------------------------------------------------------------------------------

void Calendar::SetzeMonate(int32_t spalten, int32_t zeilen) {
    constexpr int32_t hoechstens = 12;
    spalten = std::clamp(spalten, 1, hoechstens);
    zeilen = std::clamp(zeilen, 1, hoechstens);
    // Takes from the larger side, and from the rows when both are equal: 5 by 4 becomes 4 by 4,
    // then 4 by 3.
    while (spalten * zeilen > hoechstens)
        (spalten > zeilen ? spalten : zeilen)--;
    if (spalten == spalten_ && zeilen == zeilen_)
        return;
    spalten_ = spalten;
    zeilen_ = zeilen;
    // Nothing is built yet; OnApplyTemplate will use the new numbers.
    if (bloecke_.empty())
        return;
    const DateTime tag = fokustag_; // its button may go with the focus
    const bool hatteFokus = HatFokus();
    BaueBloecke();
    ZeigeDatum(tag, hatteFokus);
}

// Filling comes last, as Aktualisiere does nothing while there are no blocks.
void Calendar::OnApplyTemplate() {
    BaueBloecke();
    BaueKnoepfe();
    Aktualisiere();
}

void Calendar::BaueBloecke() {
    auto* raster = GetTemplateChild<UniformGrid>(u"PART_Raster");
    // The list is emptied before the months are removed, so a handler that runs meanwhile finds no
    // half removed blocks. The first block has no Monat of its own: its parts are in the
    // calendar's template.
    for (const auto& block : std::exchange(bloecke_, {}))
        if (block->Monat && raster)
            raster->Entferne(block->Monat.get());
    if (raster) {
        raster->SetColumns(spalten_);
        raster->SetRows(zeilen_);
    }
    // A template without PART_Raster has no place for further months, so there is just one.
    const int32_t anzahl = raster ? spalten_ * zeilen_ : 1;
    for (int32_t i = 0; i < anzahl; i++)
        bloecke_.push_back(std::make_shared<Monatsblock>());
    const Thickness abstand = anzahl > 1 ? Thickness{6, 6, 6, 6} : Thickness{};
    if (auto* erster = GetTemplateChild<FrameworkElement>(u"PART_Monat"))
        erster->SetMargin(abstand);
    const auto bloecke = bloecke_; // who loses the focus may want other months
    BaueBlock(*this, 0);
    // Compares with the copy made above: if a handler has built the blocks anew, this older run
    // stops and doesn't add its months to theirs.
    for (int32_t i = 1; i < anzahl && bloecke_ == bloecke; i++) {
        auto monat = Neu<Kalendermonat>(*this, i);
        // Must be set before ApplyTemplate, since BaueBlock accepts only the control that the
        // block names.
        bloecke_[size_t(i)]->Monat = monat;
        monat->SetMargin(abstand);
        raster->FuegeHinzu(monat);
        monat->ApplyTemplate();
    }
}

template <typename T>
static Ref<T> Kopftext(Automation::AutomationRolle rolle) {
    auto text = Neu<T>();
    text->SetTextAlignment(TextAusrichtung::Mitte);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->Automation().SetRolle(rolle);
    return text;
}

void Calendar::BaueBlock(const Control& vorlage, int32_t index) {
    // The shared pointer keeps the block alive even if bloecke_ is replaced while this runs.
    const auto halt = size_t(index) < bloecke_.size() ? bloecke_[size_t(index)] : nullptr;
    if (!halt || &vorlage != (halt->Monat ? halt->Monat.get() : static_cast<Control*>(this)))
        return;
    Monatsblock& block = *halt;
    // Forgets all parts but the control, so that a template applied a second time doesn't add its
    // cells to the old ones.
    block = {.Monat = block.Monat};
    block.Gitter = vorlage.GetTemplateChild<UIElement>(u"PART_Gitter");
    block.Zurueck = vorlage.GetTemplateChild<Kalenderknopf>(u"PART_Zurueck");
    block.Titel = vorlage.GetTemplateChild<Kalenderknopf>(u"PART_Titel");
    block.Vor = vorlage.GetTemplateChild<Kalenderknopf>(u"PART_Vor");
    auto* koepfe = vorlage.GetTemplateChild<Panel>(u"PART_Wochentage");
    auto* tage = vorlage.GetTemplateChild<Panel>(u"PART_Tage");
    for (auto* teil : {koepfe, tage})
        if (teil)
            teil->Children.Clear();
    if (size_t(index) >= bloecke_.size() || bloecke_[size_t(index)] != halt)
        return; // built anew meanwhile
    // Eight heads: number 0 stands over the week numbers, 1 to 7 over the days.
    if (koepfe)
        for (int32_t i = 0; i < 8; i++) {
            block.Koepfe.push_back(Kopftext<Kalenderkopf>(Automation::AutomationRolle::Spaltenkopf));
            koepfe->FuegeHinzu(block.Koepfe.back());
        }
    // Each week is a row with its number first and seven days after it. Days are numbered through
    // the block, so row 2, column 1 is cell 15; FuelleBlock gets row and column back by dividing
    // by 7.
    for (int32_t zeile = 0; tage && zeile < Monatsraster::Zeilen; zeile++) {
        auto woche = Neu<Kalenderzeile>();
        woche->SetRows(1);
        woche->Automation().SetRolle(Automation::AutomationRolle::Tabellenzeile);
        block.Wochen.push_back(Kopftext<Zelltext>(Automation::AutomationRolle::Text));
        TextElement::SetFontSize(*block.Wochen.back(), 12);
        woche->FuegeHinzu(block.Wochen.back());
        for (int32_t spalte = 0; spalte < 7; spalte++) {
            block.Tage.push_back(Neu<CalendarDayButton>(*this, index, zeile * 7 + spalte));
            woche->FuegeHinzu(block.Tage.back());
        }
        tage->FuegeHinzu(woche);
    }
}

// The same twelve buttons serve as months in the year view and as years in the decade view.
void Calendar::BaueKnoepfe() {
    knoepfe_.clear();
    auto* raster = GetTemplateChild<Panel>(u"PART_Monate");
    for (int32_t i = 0; raster && i < 12; i++) {
        knoepfe_.push_back(Neu<CalendarButton>(*this, i));
        raster->FuegeHinzu(knoepfe_.back());
    }
}

// Filling -----------------------------------------------------------------------------------------

/// The focus leaves a cell that is hidden meanwhile. It gets its place at the end, and what handlers ask for
/// until then comes next.
void Calendar::Aktualisiere() {
    // Set before the return, so a call that arrives during filling isn't lost: the loop below runs
    // once more instead of filling inside a fill.
    offen_ = true;
    if (bloecke_.empty() || fuellt_)
        return;
    // Must be known before filling, which can hide or disable the cell with the focus.
    const bool hatteFokus = HatFokus();
    Solange(fuellt_, [&] {
        while (std::exchange(offen_, false))
            Fuelle();
    });
    if (hatteFokus || IsFocused()) // an arrow that was disabled has left it to the calendar
        GibFokus();
    Automation::AutomationBeobachtung::Geaendert(this, Automation::Anlass::Aufbau);
}

void Calendar::Fuelle() {
    const bool monat = DisplayMode() == CalendarMode::Month;
    // One value for the whole fill; PruefeHeute later compares it with the clock.
    heute_ = Heute();
    sperreScheitert_ = false;
    for (int32_t i = 0; i < Anzahl(); i++) {
        // Hidden rather than collapsed, so the days keep their room and the calendar its size when
        // the mode changes.
        if (auto* gitter = bloecke_[size_t(i)]->Gitter.get())
            gitter->SetVisibility(WennSichtbar(monat, Visibility::Hidden));
        if (monat)
            FuelleBlock(i);
    }
    if (auto* raster = GetTemplateChild<UIElement>(u"PART_Monate"))
        raster->SetVisibility(WennSichtbar(!monat, Visibility::Hidden));
    if (!monat)
        FuelleKnoepfe();
    StelleTitelleisten();
    StelleHeute();
    StelleFokusziel();
}

void Calendar::SchreibeKoepfe(Monatsblock& block) {
    const auto format = GeltendesFormat();
    const Kalendertexte& texte = (*format)->Texte;
    // The theme chooses the length of the names: below 2 the single letters, 2 the two-letter row
    // of names, above that the short ones. Without an entry it is 2.
    const int32_t laenge = Themes::Suche<int32_t>(*this, Kalenderthema::WochentagLaenge, 2);
    const auto& namen = laenge < 2    ? texte.WochentageBuchstabe
                        : laenge == 2 ? texte.WochentageKnapp
                                      : texte.WochentageKurz;
    const bool gross = Themes::Suche<bool>(*this, Kalenderthema::WochentagGross);
    const int32_t erster = int32_t(FirstDayOfWeek().value_or((*format)->ErsterWochentag));
    for (int32_t i = 0; i < int32_t(block.Koepfe.size()); i++) {
        Zelltext& kopf = *block.Koepfe[size_t(i)];
        if (i == 0) {
            kopf.SetVisibility(WennSichtbar(ShowWeekNumbers()));
            kopf.SetzeText(Themes::Suche<bool>(*this, Kalenderthema::WochenKopf)
                               ? Kalendertexte::WocheKurz(texte.Sprache)
                               : std::u16string_view());
            kopf.Automation().SetName(Standardtexte::Text(Standardtext::Kalenderwoche));
            continue;
        }
        // Head 1 gets the first day of the week, and the names wrap around: with erster = 1, heads
        // 1 to 6 take the names 1 to 6 and head 7 takes name 0.
        const size_t tag = size_t(erster + i - 1) % 7;
        kopf.SetzeText(gross ? NachGross(namen[tag]) : namen[tag]);
        kopf.Automation().SetName(texte.Wochentage[tag]);
    }
}

void Calendar::FuelleBlock(int32_t index) {
    const auto halt = bloecke_[size_t(index)];
    Monatsblock& block = *halt;
    const auto format = GeltendesFormat();
    const auto erster = DateTime(DisplayDate().Jahr(), DisplayDate().Monat(), 1).PlusMonate(index);
    // A month past the last possible date has no Raster, and its cells then get no date.
    block.Raster.reset();
    if (erster)
        block.Raster.emplace(*erster, FirstDayOfWeek().value_or((*format)->ErsterWochentag));
    SchreibeKoepfe(block);

    bool zeileHatTage = false;
    for (const auto& knopf : block.Tage) {
        auto tag = block.Raster ? block.Raster->Tag(knopf->Zelle) : std::nullopt;
        // A day exists only with a Raster, and that only with erster, so reading erster is allowed
        // here. With January to March in view, days of December stay only in block 0 and days of
        // April only in block 2.
        const bool fremd = tag && tag->Monatszahl() != erster->Monatszahl();
        // The days around stand once: before the first month and behind the last one.
        if (tag &&
            ((fremd && (*tag < *erster ? index > 0 : index + 1 < Anzahl())) || !LiegtImBereich(*tag, *tag)))
            tag.reset();
        knopf->SetzeDatum(tag);
        if (tag) {
            knopf->text_->SetzeText(ZahlText(tag->Tag()));
            knopf->SetIsToday(IsTodayHighlighted() && *tag == heute_);
            knopf->SetIsSelected(gewaehlte_->Contains(*tag));
            knopf->SetIsInactive(fremd);
            knopf->SetIsBlackedOut(IstTagGesperrt(*tag));
            // A drag may run backwards, hence the smaller and the larger end. One that is still on
            // its first day isn't highlighted.
            knopf->SetIsHighlighted(SelectionMode() != CalendarSelectionMode::None && zug_ &&
                                    zug_->Von != zug_->Bis && *tag >= std::min(zug_->Von, zug_->Bis) &&
                                    *tag <= std::max(zug_->Von, zug_->Bis));
            knopf->SetIsBolded(IstFett(*tag));
        }
        // Starts anew in column 0 and stays true once the row has a day, so the answer is complete
        // in column 6.
        zeileHatTage = (knopf->Zelle % 7 ? zeileHatTage : false) || tag;
        if (knopf->Zelle % 7 == 6) {
            Zelltext& woche = *block.Wochen[size_t(knopf->Zelle / 7)];
            // The parent is the row made in BaueBlock, so an empty week disappears with its number
            // but keeps its height.
            static_cast<UIElement&>(*woche.VisualParent())
                .SetVisibility(WennSichtbar(zeileHatTage, Visibility::Hidden));
            woche.SetVisibility(WennSichtbar(ShowWeekNumbers()));
            if (ShowWeekNumbers()) {
                woche.SetzeText(ZahlText(Wochennummer(index, knopf->Zelle / 7)));
                woche.Automation().SetName(woche.Text());
            }
        }
    }
}

void Calendar::FuelleKnoepfe() {
    const auto format = GeltendesFormat();
    const int32_t jahr = DisplayDate().Jahr();
    const bool monate = DisplayMode() == CalendarMode::Year;
    // Goes through a copy, because a setter may run handlers that apply the template again, and
    // BaueKnoepfe empties the list.
    for (const auto& knopf : std::vector(knoepfe_)) {
        // The decade view starts a year early and ends a year late: for 2024 the cells 0 to 11 are
        // 2019 to 2030. Years outside 1 to 9999 get no date.
        std::optional<DateTime> von;
        if (monate)
            von = DateTime(jahr, knopf->Zelle + 1, 1);
        else if (const int32_t j = jahr / 10 * 10 - 1 + knopf->Zelle; j >= 1 && j <= 9999)
            von = DateTime(j, 1, 1);
        knopf->SetzeDatum(von);
        if (!von)
            continue;
        // The last day of the month or year. A button is thus enabled as soon as one of its days
        // lies within the bounds.
        const DateTime bis = monate ? DateTime(jahr, von->Monat(), DateTime::TageIn(jahr, von->Monat()))
                                    : DateTime(von->Jahr(), 12, 31);
        knopf->text_->SetzeText(monate ? (*format)->Texte.MonateKurz[size_t(knopf->Zelle)]
                                       : ZahlText(von->Jahr()));
        knopf->SetIsEnabled(LiegtImBereich(*von, bis));
        // The outer two years belong to the neighbouring decades.
        knopf->SetIsInactive(!monate && (knopf->Zelle == 0 || knopf->Zelle == 11));
        knopf->SetHasSelectedDays(gewaehlte_->EnthaeltTagIn(*von, bis));
    }
}

void Calendar::StelleTitelleisten() {
    const bool monat = DisplayMode() == CalendarMode::Month;
    for (int32_t i = 0; i < Anzahl(); i++) {
        const auto halt = bloecke_[size_t(i)];
        const Monatsblock& block = *halt;
        auto zeige = [&](const Ref<Kalenderknopf>& knopf, bool sichtbar, int32_t richtung) {
            if (!knopf)
                return;
            knopf->SetVisibility(WennSichtbar(sichtbar, Visibility::Hidden));
            knopf->SetIsEnabled(KannBlaettern(richtung));
        };
        zeige(block.Zurueck, i == 0, -1);
        // The arrow forward stands at the end of the first row of months: with 3 columns and 2
        // rows that is block 2. In the other modes block 0 has both arrows and the only title.
        zeige(block.Vor, i == (monat ? spalten_ - 1 : 0), 1);
        if (!block.Titel)
            continue;
        block.Titel->SetVisibility(WennSichtbar(monat || i == 0, Visibility::Hidden));
        block.Titel->SetContent(Monatstitel(i));
    }
}

void Calendar::StelleHeute() {
    auto* knopf = GetTemplateChild<Kalenderknopf>(u"PART_Heute");
    if (!knopf)
        return;
    knopf->SetVisibility(WennSichtbar(ZeigtHeute()));
    if (ZeigtHeute()) {
        const auto format = GeltendesFormat();
        knopf->SetContent(Standardtexte::Text(Standardtext::Heute) + u": " +
                          format->Formatiere(heute_, (*format)->KurzesDatum));
    }
}

// Writes the heads without touching the days. Their length and capitals come from theme resources,
// so this is enough when only those change.
void Calendar::SchreibeKoepfe() {
    for (const auto& block : bloecke_)
        SchreibeKoepfe(*block);
}

void Calendar::OnRessourcenGeaendert() {
    Control::OnRessourcenGeaendert();
    SchreibeKoepfe();
}

void Calendar::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    // The theme's entries for the heads may differ now, though no date has changed.
    if (&eigenschaft == &ThemeProperty)
        SchreibeKoepfe();
}

// At midnight -------------------------------------------------------------------------------------

void Calendar::PruefeHeute() {
    // heute_ dates from the last fill, and the refill sets it again, so this fires once for each
    // change of day.
    if (Heute() != heute_)
        Aktualisiere();
}

// Runs at the start and with each tick, and sets the next wait: at 22:30 an hour, at 23:30 thirty
// minutes and a second. The extra second makes sure that the new day has begun.
void Calendar::WarteAufMorgen(DispatcherTimer& timer) {
    PruefeHeute();
    // While the computer sleeps, timers do, too.
    timer.SetInterval(
        std::min<TimeSpan>(Ortszeit::BisMorgen() + std::chrono::seconds(1), std::chrono::hours(1)));
}

Size Calendar::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    // Made once, with the first layout, and only on a thread that has a dispatcher. WarteAufMorgen
    // comes before Start because it sets the interval.
    if (!mitternacht_ && Dispatcher::Aktuell()) {
        mitternacht_ = Neu<DispatcherTimer>();
        mitternacht_->Tick += {this, &Calendar::WarteAufMorgen};
        WarteAufMorgen(*mitternacht_);
        mitternacht_->Start();
    }
    // Gives the focus that was still owed, now that the cells have their places. The mark is
    // cleared first, so a layout caused by Focus doesn't ask for it again.
    if (std::exchange(fokusOffen_, false))
        if (UIElement* ziel = Fokusziel())
            ziel->Focus();
    return groesse;
}

// In words ----------------------------------------------------------------------------------------

std::u16string Calendar::Knopfname(Knopfart art, int32_t block) const {
    using enum Standardtext;
    // Both arrays follow the order of CalendarMode: month, year, decade.
    constexpr Standardtext zurueck[] = {VorherigerMonat, VorherigesJahr, VorherigesJahrzehnt};
    constexpr Standardtext vor[] = {NaechsterMonat, NaechstesJahr, NaechstesJahrzehnt};
    const size_t modus = size_t(DisplayMode());
    return art == Knopfart::Zurueck ? Standardtexte::Text(zurueck[modus])
           : art == Knopfart::Vor   ? Standardtexte::Text(vor[modus])
                                    : Monatstitel(block);
}

std::u16string Calendar::Monatstitel(int32_t block) const {
    const auto format = GeltendesFormat();
    const DateTime tag = DisplayDate();
    if (DisplayMode() == CalendarMode::Year)
        return format->Formatiere(tag, u"yyyy");
    if (DisplayMode() == CalendarMode::Decade) {
        const int32_t jahrzehnt = tag.Jahr() / 10 * 10;
        // There is no year 0, so the first decade reads 1–9.
        return ZahlText(std::max(jahrzehnt, 1)) + u"–" + ZahlText(jahrzehnt + 9);
    }
    const auto monat =
        block < Anzahl() ? DateTime(tag.Jahr(), tag.Monat(), 1).PlusMonate(block) : std::nullopt;
    return monat ? format->Formatiere(*monat, (*format)->MonatJahr) : u"";
}

std::u16string Calendar::Zeitraum() const {
    // Empty for a single month, and also when the last block lies past the last possible date; the
    // title of the first block then stands alone.
    const std::u16string letzter =
        DisplayMode() == CalendarMode::Month && Anzahl() > 1 ? Monatstitel(Anzahl() - 1) : u"";
    return letzter.empty() ? Monatstitel(0) : Monatstitel(0) + u" – " + letzter;
}

int32_t Calendar::Wochennummer(int32_t block, int32_t zeile) const {
    // A negative block becomes a very large size_t and fails the same test as one that is too
    // high. The answer is then 0, as for a block without a Raster.
    const auto* b = size_t(block) < bloecke_.size() ? bloecke_[size_t(block)].get() : nullptr;
    return b && b->Raster ? b->Raster->Wochennummer(zeile, *GeltendesFormat()) : 0;
}

} // namespace Tervan::UI::Controls
