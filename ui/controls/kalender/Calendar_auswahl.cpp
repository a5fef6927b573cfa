/*
 * Turns clicks, drags, keys and calls from assistive programs into changes of a calendar's
 * selection and of the day that has the focus. Input handlers work out a first and a last day and
 * hand them to WaehleBereich; AuswahlGeaendert then brings the SelectedDate property into line and
 * raises the event. They share the anchor of a range, the focus day, the running drag and the
 * modifiers of the last press. Moving the focus or the selection can run other handlers, so values
 * needed later are read before that.
 */
#include "ui/controls/kalender/Monatsblock.h"
#include "ui/controls/listen/Selector.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using enum CalendarSelectionMode;

const RoutedEvent<SelectionChangedEventArgs> Calendar::SelectedDatesChangedEvent{
    Klasse(), u"SelectedDatesChanged", RoutingStrategy::Bubble};
// None is the largest value let through, so a number from beyond it that was cast to the enum is
// refused.
TERVAN_DEFINIERE(
    Calendar, SelectionModeProperty, .Changed = &Calendar::AuswahlmodusGeaendert,
    .Coerce = &Calendar::BegrenzeModus,
    .Validate = [](CalendarSelectionMode modus) { return modus <= None; });
// Cuts off the time of day, so that GewaehlterTagGeaendert can compare the value with a selected
// day. Empty stays empty.
TERVAN_DEFINIERE(
    Calendar, SelectedDateProperty, .Changed = &Calendar::GewaehlterTagGeaendert,
    .Coerce = [](std::optional<DateTime> tag) { return tag ? std::optional(tag->Datum()) : tag; });

void Calendar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // one of its days is
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &Calendar::BeiTaste);
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &Calendar::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &Calendar::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Calendar::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &Calendar::FangVerloren);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &Calendar::BeimRad);
    GotFocusEvent.RegisterClassHandler(Klasse(), &Calendar::BeimFokus, true);
}

// The selection -----------------------------------------------------------------------------------

static void PruefeAuswaehlbar(const Calendar& kalender) {
    if (kalender.SelectionMode() == None)
        throw InvalidOperationException(u"Der Kalender erlaubt keine Auswahl (SelectionMode = None).");
}

uint8_t Calendar::BegrenzeModus(CalendarSelectionMode modus) const {
    return uint8_t(WaehltImZug() ? SingleRange : modus);
}

// The anchor and the drag go first, and modus_ is set before Clear, because whoever hears of the
// cleared selection must find no old drag and the new mode.
void Calendar::AuswahlmodusGeaendert() {
    anker_.reset();
    fang_.Lasse();
    zug_.reset();
    gewaehlte_->modus_ = SelectionMode();
    gewaehlte_->Clear();
    Aktualisiere();
}

void Calendar::SetSelectedDate(std::optional<DateTime> tag) {
    // Emptying skips both checks and so works in mode None too. A refusal must come from here to
    // reach the caller: GewaehlterTagGeaendert reports exceptions instead of passing them on.
    if (tag)
        PruefeAuswaehlbar(*this);
    if (tag && sperren_->Contains(*tag))
        throw ArgumentOutOfRangeException(u"value", u"Der Tag ist gesperrt.");
    SetValue(SelectedDateProperty, tag);
}

void Calendar::GewaehlterTagGeaendert(std::optional<DateTime> alt, std::optional<DateTime> neu) {
    // While folgtAuswahl_ is set, the selection itself is writing the property. If the day is the
    // first one selected already, replacing would only drop the others of a range.
    if (folgtAuswahl_ || (neu && gewaehlte_->Count() && (*gewaehlte_)[0] == *neu))
        return;
    if (!neu)
        return gewaehlte_->Clear();
    try {
        gewaehlte_->Ersetze(*neu);
    } catch (const Ausnahme&) {
        // The property has its new value by now, but the selection refused it. Putting the old one
        // back under the flag makes the two agree without a second round through here.
        folgtAuswahl_ = true;
        SetValue(SelectedDateProperty, alt);
        folgtAuswahl_ = false;
        Anwendung::MeldeAusnahme(std::current_exception());
    }
}

static SelectionChangedEventArgs::Elemente Verpackt(const SelectedDatesCollection::Tage& tage) {
    SelectionChangedEventArgs::Elemente elemente;
    for (const DateTime tag : tage)
        elemente.push_back(Verpacke(tag));
    return elemente;
}

void Calendar::AuswahlGeaendert(const SelectedDatesCollection::Tage& weg,
                                const SelectedDatesCollection::Tage& dazu) {
    // The property follows the first day of the selection: 17, 16, 15 gives 17, and none gives an
    // empty value. The flag stops GewaehlterTagGeaendert from sending that back.
    folgtAuswahl_ = true;
    SetValue(SelectedDateProperty, gewaehlte_->Count() ? std::optional((*gewaehlte_)[0]) : std::nullopt);
    folgtAuswahl_ = false;
    // Limits and shown date are coerced again before the event goes out, so that its handlers find
    // a calendar that agrees with its selection.
    CoerceValue(DisplayDateStartProperty);
    CoerceValue(DisplayDateEndProperty);
    CoerceValue(DisplayDateProperty);
    if (SelectionMode() == SingleDate && SelectedDate())
        fokustag_ = *SelectedDate();
    Aktualisiere();
    const auto verpackteWeg = Verpackt(weg), verpackteDazu = Verpackt(dazu);
    SelectionChangedEventArgs e(SelectedDatesChangedEvent, verpackteDazu, verpackteWeg);
    RaiseEvent(e);
    AuswahlGewechselt();
}

void Calendar::SetIstGesperrt(Sperre gesperrt) {
    PruefeZugriff();
    gesperrt_ = std::move(gesperrt);
    Aktualisiere();
}

bool Calendar::IstTagGesperrt(DateTime tag) const {
    if (sperren_->Contains(tag) || !gesperrt_ || sperreScheitert_)
        return sperren_->Contains(tag);
    // Set before the call and taken back after it, so an exception leaves it standing: this day
    // counts as free, and from then on only the ranges are asked. It also ends the recursion if
    // the callback itself calls IstTagGesperrt.
    sperreScheitert_ = true;
    return Anwendung::Versuche(
        [&] {
            const bool gesperrt = gesperrt_(tag);
            sperreScheitert_ = false;
            return gesperrt;
        },
        false);
}

bool Calendar::HatGesperrte(DateTime von, DateTime bis) const {
    if (sperren_->ContainsAny(von, bis))
        return true;
    // The callback can only be asked day by day, at most Hoechstauswahl() times. From 14 back to
    // 10 it starts at 10. PlusTage gives nothing after the last possible day, which ends the loop
    // too.
    std::optional<DateTime> tag = std::min(von, bis);
    for (int32_t i = 0; gesperrt_ && tag && *tag <= std::max(von, bis) && i < Hoechstauswahl();
         i++, tag = tag->PlusTage(1))
        if (IstTagGesperrt(*tag))
            return true;
    return false;
}

void Calendar::WaehleBereich(DateTime von, DateTime bis, bool ersetzen) {
    // The order of the two days matters: from 17 to 15 they are stored as 17, 16, 15. Blocked days
    // are left out without ending the range.
    gewaehlte_->AddRangeGekappt(von, bis, ersetzen, Hoechstauswahl(),
                                [this](DateTime tag) { return IstTagGesperrt(tag); });
}

void Calendar::SchalteUm(DateTime tag) {
    // Remove tells whether the day was selected, so one call both asks and takes it out. Otherwise
    // it is added, in SingleDate in place of the old one.
    if (!gewaehlte_->Remove(tag))
        WaehleBereich(tag, tag, SelectionMode() == SingleDate);
}

void Calendar::BeendeWahl(DateTime tag, bool bestaetigt) {
    ZeigeDatum(tag, true);
    TageBestimmt();
    if (bestaetigt)
        Anwendung::Versuche([&] { TagBestaetigt(tag); });
}

void Calendar::TagGeklickt(const CalendarDayButton& knopf) {
    // Used up even if the button is then ignored, so that the modifiers of this press don't count
    // for a later click.
    const auto tasten = std::exchange(tasten_, ModifierKeys::None);
    if (!knopf.Datum() || knopf.IsBlackedOut())
        return;
    const DateTime tag = *knopf.Datum();
    const bool dazu = Hat(tasten, ModifierKeys::Control), bereich = Hat(tasten, ModifierKeys::Shift);
    // Shift leaves anker_ alone, so the next Shift click starts from the same day. In
    // MultipleRange, Control as well adds the range instead of replacing the selection.
    if (SelectionMode() != SingleDate && bereich) {
        WaehleBereich(anker_.value_or(fokustag_), tag, SelectionMode() == SingleRange || !dazu);
    } else if (SelectionMode() != SingleRange && dazu) {
        SchalteUm(tag);
    } else {
        WaehleBereich(tag, tag, true);
        anker_ = tag;
    }
    BeendeWahl(tag, true);
}

void Calendar::KnopfGeklickt(const CalendarButton& knopf) {
    if (!knopf.Datum())
        return;
    const DateTime neu = *knopf.Datum(), alt = DisplayDate();
    const bool jahre = DisplayMode() == CalendarMode::Decade;
    // Goes one level down. A click on 2019 while December 2026 is shown leads to 1 December 2019;
    // day 1 exists in every month, whereas 29 February would not exist in every year.
    SetDisplayDate(jahre ? DateTime(neu.Jahr(), alt.Monat(), 1) : neu);
    SetDisplayMode(jahre ? CalendarMode::Year : CalendarMode::Month);
    GibFokus();
}

// The keyboard's place ----------------------------------------------------------------------------

CalendarDayButton* Calendar::KnopfFuer(DateTime tag) const {
    // With several months shown, a day can have an inactive button beside a neighbouring month as
    // well as its active one. The active one wins, whichever comes first.
    CalendarDayButton* gefunden = nullptr;
    for (const auto& block : bloecke_) {
        const int32_t zelle = block->Raster ? block->Raster->Zelle(tag) : -1;
        if (zelle < 0 || size_t(zelle) >= block->Tage.size())
            continue;
        auto* knopf = block->Tage[size_t(zelle)].get();
        if (knopf->Datum() && (!gefunden || !knopf->IsInactive()))
            gefunden = knopf;
    }
    return gefunden;
}

UIElement* Calendar::Fokusziel() const {
    if (DisplayMode() == CalendarMode::Month) {
        if (auto* knopf = KnopfFuer(fokustag_))
            return knopf;
        for (const auto& block : bloecke_)
            for (const auto& knopf : block->Tage)
                if (knopf->Datum() && !knopf->IsInactive())
                    return knopf.get();
        return nullptr;
    }
    const DateTime tag = DisplayDate();
    // The decade page begins with the year before the decade, hence the + 1: 2020 is cell 1 and
    // 2026 is cell 7. Months begin at cell 0.
    const int32_t zelle = DisplayMode() == CalendarMode::Year ? tag.Monat() - 1 : tag.Jahr() % 10 + 1;
    auto geht = [](const auto& knopf) { return knopf->Datum() && knopf->IsEnabled(); };
    if (size_t(zelle) < knoepfe_.size() && geht(knoepfe_[size_t(zelle)]))
        return knoepfe_[size_t(zelle)].get();
    const auto erster = std::ranges::find_if(knoepfe_, geht);
    return erster == knoepfe_.end() ? nullptr : erster->get();
}

/// One stop for Tab; from there the arrows go on.
void Calendar::StelleFokusziel() {
    const UIElement* ziel = Fokusziel();
    for (const auto& block : bloecke_)
        for (const auto& knopf : block->Tage)
            knopf->SetIsTabStop(knopf.get() == ziel);
    for (const auto& knopf : knoepfe_)
        knopf->SetIsTabStop(knopf.get() == ziel);
}

bool Calendar::HatFokus() const {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    return fokus && Enthaelt(fokus) && Als<Kalenderzelle>(fokus);
}

void Calendar::GibFokus() {
    UIElement* ziel = Fokusziel();
    // Without a target that takes the focus, the wish stays noted in fokusOffen_ and another
    // arrange pass is asked for.
    fokusOffen_ = !ziel || !ziel->Focus();
    if (fokusOffen_)
        InvalidateArrange();
    else if (auto* tag = Als<CalendarDayButton>(ziel))
        fokustag_ = tag->Datum().value_or(fokustag_); // the same button may stand for another day by now
}

void Calendar::BeimFokus(RoutedEventArgs& e) {
    if (fuellt_)
        return;
    if (e.Source == this)
        return GibFokus();
    if (auto* tag = Als<CalendarDayButton>(e.Source); tag && tag->Datum() && *tag->Datum() != fokustag_) {
        if (!anker_) // a press with Shift begins there, and gives the focus first
            anker_ = fokustag_;
        fokustag_ = *tag->Datum();
        StelleFokusziel();
    }
    // A press on a year of the next decade must not turn the page under the pointer.
    if (auto* knopf = Als<CalendarButton>(e.Source); knopf && knopf->Datum() && !knopf->IsInactive()) {
        const DateTime neu = *knopf->Datum(), alt = DisplayDate();
        // In the decade view the button gives only the year. The day is kept as far as the month
        // allows: 31 January becomes 28 February in 2027.
        const int32_t monat = DisplayMode() == CalendarMode::Year ? neu.Monat() : alt.Monat();
        if (neu.Jahr() != alt.Jahr() || monat != alt.Monat())
            SetDisplayDate({neu.Jahr(), monat, std::min(alt.Tag(), DateTime::TageIn(neu.Jahr(), monat))});
    }
}

// Keys --------------------------------------------------------------------------------------------

void Calendar::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (Hat(e.Modifikatoren, ModifierKeys::Alt) || Hat(e.Modifikatoren, ModifierKeys::Windows))
        return;
    tasten_ = e.Modifikatoren;
    if (DisplayMode() != CalendarMode::Month) {
        if (Als<CalendarButton>(e.Source))
            TasteImRaster(e);
    } else if (auto* knopf = Als<CalendarDayButton>(e.Source)) {
        // With a modifier, buttons take neither of the two.
        if (tasten_ != ModifierKeys::None && (e.Key == Key::Space || e.Key == Key::Enter)) {
            e.Handled = true;
            TagGeklickt(*knopf);
        } else {
            TasteImMonat(e);
        }
    }
}

void Calendar::TasteImMonat(Eingabe::KeyEventArgs& e) {
    const bool steuerung = Hat(e.Modifikatoren, ModifierKeys::Control),
               hoch = Hat(e.Modifikatoren, ModifierKeys::Shift);
    std::optional<DateTime> ziel;
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::PageUp:
        ziel = fokustag_.PlusMonate(-1);
        break;
    case Key::PageDown:
        ziel = fokustag_.PlusMonate(1);
        break;
    case Key::Home:
        ziel = DateTime(fokustag_.Jahr(), fokustag_.Monat(), 1);
        break;
    case Key::End:
        ziel = DateTime(fokustag_.Jahr(), fokustag_.Monat(),
                        DateTime::TageIn(fokustag_.Jahr(), fokustag_.Monat()));
        break;
    case Key::Left:
        ziel = fokustag_.PlusTage(-1);
        break;
    case Key::Right:
        ziel = fokustag_.PlusTage(1);
        break;
    case Key::Up:
        if (steuerung) {
            e.Handled = true;
            return SetDisplayMode(CalendarMode::Year);
        }
        ziel = fokustag_.PlusTage(-7);
        break;
    case Key::Down:
        if (steuerung && !hoch)
            return;
        ziel = fokustag_.PlusTage(7);
        break;
    default:
        return;
    }
    // Handled even if the day doesn't exist or lies outside the limits, so that an arrow at the
    // edge isn't passed on.
    e.Handled = true;
    GeheAufTag(ziel, hoch);
}

void Calendar::GeheAufTag(std::optional<DateTime> ziel, bool erweitern) {
    if (!ziel || !LiegtImBereich(*ziel, *ziel))
        return;
    // Read before ZeigeDatum, because a moving focus changes fokustag_, and the range could then
    // start at its own end.
    const DateTime von = anker_.value_or(fokustag_);
    ZeigeDatum(*ziel, true);
    if (SelectionMode() == None)
        return;
    if (erweitern && SelectionMode() != SingleDate) {
        anker_ = von;
        // A blocked day on the way leaves the selection as it was. The focus has moved all the
        // same, so the keys can get past it.
        if (!HatGesperrte(von, *ziel))
            WaehleBereich(von, *ziel, true);
    } else {
        anker_ = ziel;
        if (!IstTagGesperrt(*ziel))
            WaehleBereich(*ziel, *ziel, true);
    }
}

void Calendar::TasteImRaster(Eingabe::KeyEventArgs& e) {
    const bool jahr = DisplayMode() == CalendarMode::Year,
               steuerung = Hat(e.Modifikatoren, ModifierKeys::Control);
    // Both count months, as PlusMonate does: a cell is 1 or 12 of them, a page 12 or 120.
    const int32_t schritt = jahr ? 1 : 12, seite = jahr ? 12 : 120;
    const DateTime tag = DisplayDate();
    const int32_t ort = jahr ? tag.Monat() - 1 : tag.Jahr() % 10; // within the page
    int32_t weite = 0;
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::PageUp:
        weite = -seite;
        break;
    case Key::PageDown:
        weite = seite;
        break;
    case Key::Home: // there is no year 0
        // From 2026, ort is 6 and Home goes back 72 months to 2020. From year 6 it goes back only
        // 5 years, to year 1.
        weite = -schritt * (!jahr && tag.Jahr() < 10 ? ort - 1 : ort);
        break;
    case Key::End:
        weite = schritt * ((jahr ? 11 : 9) - ort);
        break;
    case Key::Left:
        weite = -schritt;
        break;
    case Key::Right:
        weite = schritt;
        break;
    case Key::Up:
    case Key::Down: {
        const bool rauf = e.Key == Key::Up;
        if (steuerung) {
            e.Handled = true;
            return SetDisplayMode(rauf || !jahr ? (rauf ? CalendarMode::Decade : CalendarMode::Year)
                                                : CalendarMode::Month);
        }
        weite = rauf ? -4 * schritt : 4 * schritt;
        break;
    }
    default:
        return;
    }
    e.Handled = true;
    auto ziel = tag.PlusMonate(weite);
    if (!ziel)
        return;
    if (!jahr && (e.Key == Key::Home || e.Key == Key::End))
        ziel = DateTime(ziel->Jahr(), 1, 1);
    // The whole month or year is held against the limits, not just the day in ziel: for one in
    // February 2027, 1 to 28 February.
    const DateTime von(ziel->Jahr(), jahr ? ziel->Monat() : 1, 1);
    const DateTime bis = von.PlusMonate(schritt).value_or(DateTime::Max());
    if (LiegtImBereich(von, bis.PlusTage(-1).value_or(bis)))
        SetDisplayDate(*ziel);
}

// Pointers ----------------------------------------------------------------------------------------

CalendarDayButton* Calendar::KnopfBei(const Eingabe::PointerEventArgs& e) const {
    // Goes by position, since e.Source needn't be the day under a captured pointer. Blocked days
    // don't count, so a drag across them keeps its last free day.
    for (const auto& block : bloecke_)
        for (const auto& knopf : block->Tage)
            if (knopf->Datum() && !knopf->IsBlackedOut() && knopf->Kasten().Contains(e.PositionIn(*knopf)))
                return knopf.get();
    return nullptr;
}

void Calendar::Gedrueckt(Eingabe::PointerEventArgs& e) {
    auto* knopf = e.Source ? e.Source->Naechstes<CalendarDayButton>() : nullptr;
    if (!knopf || !knopf->Datum() || knopf->IsBlackedOut() || !knopf->IsEnabled() || !fang_.Nimm(e))
        return;
    const DateTime tag = *knopf->Datum();
    const bool dazu = Hat(e.Modifikatoren, ModifierKeys::Control),
               bereich = Hat(e.Modifikatoren, ModifierKeys::Shift);
    tasten_ = e.Modifikatoren;
    const bool einzeln = SelectionMode() == SingleDate;
    const DateTime von = bereich && !einzeln ? anker_.value_or(fokustag_) : tag;
    // Stored before Focus, whose handlers may end the drag. The start of the range is read before
    // it too, because Focus moves fokustag_.
    zug_ = {von, tag};
    knopf->Focus();
    if (!zug_)
        return; // a handler has ended it
    if (einzeln) {
        dazu ? SchalteUm(tag) : WaehleBereich(tag, tag, true);
        return;
    }
    anker_ = von;
    if (WaehltImZug())
        WaehleBereich(von, tag, true);
    Aktualisiere();
}

void Calendar::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e) || !zug_)
        return;
    e.Handled = true;
    auto* knopf = KnopfBei(e);
    if (!knopf || *knopf->Datum() == zug_->Bis)
        return;
    const DateTime tag = *knopf->Datum();
    zug_->Bis = tag;
    if (SelectionMode() == SingleDate) {
        zug_->Von = tag;
        WaehleBereich(tag, tag, true);
    } else if (WaehltImZug()) {
        WaehleBereich(zug_->Von, tag, true);
    }
    knopf->Focus();
    Aktualisiere();
}

void Calendar::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!fang_.Endet(e) || !zug_)
        return;
    e.Handled = true;
    // Taken out before the capture is let go and the selection changes, so that handlers find no
    // drag running.
    const auto [von, bis] = *std::exchange(zug_, std::nullopt);
    const auto* knopf = KnopfBei(e);
    fang_.Lasse();
    // Just for MultipleRange: in SingleDate the press has toggled the day already, and a second
    // time would undo it.
    const bool dazu = Hat(std::exchange(tasten_, ModifierKeys::None), ModifierKeys::Control) &&
                      SelectionMode() == MultipleRange;
    if (dazu && von == bis)
        SchalteUm(bis);
    else if (SelectionMode() != SingleDate && !WaehltImZug())
        WaehleBereich(von, bis, !dazu);
    // Letting go beside the days still finishes the selection with the last day passed, but
    // without TagBestaetigt.
    BeendeWahl(bis, knopf != nullptr);
}

void Calendar::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    fang_.Lasse();
    zug_.reset();
    Aktualisiere();
}

void Calendar::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    if (e.RadY == 0)
        return;
    e.Handled = true;
    // Parts of a step add up: four times 0.25 turns one page. A jump of 3 turns just one as well,
    // and the rest is dropped.
    rad_ += e.RadY;
    if (std::abs(rad_) >= 1)
        Blaettere(std::exchange(rad_, 0) > 0 ? -1 : 1);
}

// Assistive programs ------------------------------------------------------------------------------

std::vector<UIElement*> Calendar::GewaehlteKnoepfe() const {
    std::vector<UIElement*> knoepfe;
    for (const auto& block : bloecke_)
        for (const auto& knopf : block->Tage)
            if (DisplayMode() == CalendarMode::Month && knopf->Datum() && knopf->IsSelected())
                knoepfe.push_back(knopf.get());
    return knoepfe;
}

void Calendar::Waehle(DateTime tag, bool zusaetzlich) {
    PruefeAuswaehlbar(*this);
    if (!zusaetzlich) {
        WaehleBereich(tag, tag, true);
        anker_ = tag;
        return;
    }
    if (gewaehlte_->Contains(tag))
        return;
    // Outside MultipleRange a further day is refused only when something is selected; the first
    // one still goes in.
    if (SelectionMode() != MultipleRange && gewaehlte_->Count())
        throw InvalidOperationException(u"Der Kalender erlaubt nur eine Auswahl.");
    WaehleBereich(tag, tag, false);
}

void Calendar::WaehleAb(DateTime tag) {
    PruefeAuswaehlbar(*this);
    gewaehlte_->Remove(tag);
}

} // namespace Tervan::UI::Controls
