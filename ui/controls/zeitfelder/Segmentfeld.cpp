/*
 * Runs a field for dates and times that is filled in part by part. The pattern is split into
 * parts, each gets a cell if there is a template, and the part at aktiv_ receives digits, letters
 * and arrow keys. Digits gather in zahl_ and ziffern_, letters in buchstaben_; Tippe puts them
 * into the draft entwurf_, and Aendere clamps that into wert_ and reports it. Moving to another
 * part closes the buffers but keeps the draft; leaving the field drops the draft too, so that
 * wert_ is what shows.
 */
#include "ui/controls/zeitfelder/Segmentfeld.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Ortszeit.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/datum/Datumsleser.h"
#include "ui/controls/kalender/Meldefolge.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/controls/zeitfelder/Feldtasten.h"
#include "ui/controls/zeitfelder/Zeitfeldthema.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

// The cells ---------------------------------------------------------------------------------------

Segmentzelle::Segmentzelle(Segmentfeld& feld, int32_t index, Segmentart art)
    : Index(index), Art(art), Text(Neu<Zelltext>()), feld_(&feld) {}

void Segmentzelle::Aufbau() {
    using Automation::AutomationRolle;
    Border::Aufbau();
    if (Art != Segmentart::Text)
        SetPadding({2, 0, 2, 0});
    SetCornerRadius(Themes::Ecken(2));
    Text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    // The cell carries the role for assistive programs, so its inner text is hidden from them.
    Text->Automation().SetVerborgen(true);
    SetChild(Text);
    Automation().SetRolle(Art == Segmentart::Text         ? AutomationRolle::Keine
                          : Segmente::IstBearbeitbar(Art) ? AutomationRolle::Drehfeld
                                                          : AutomationRolle::Text);
}

// The field ---------------------------------------------------------------------------------------

void Segmentfeld::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeiText);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeimDruck);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeimRad);
    GotFocusEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeimFokus, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &Segmentfeld::BeimFokus, true);
}

void Segmentfeld::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    SetClipToBounds(true);
    Kalenderformat::Folge(*this, {this, &Segmentfeld::FormatGeaendert});
    // The value has to be there before BaueTeile, which shows it at once.
    wert_ = Ortszeit::Heute();
    BaueTeile();
}

ControlTemplate* Segmentfeld::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<Segmentfeld>([](Segmentfeld&, VorlagenKontext& kontext) {
            auto segmente = kontext.Teil(u"PART_Segmente", Neu<Layout::StackPanel>());
            segmente->SetOrientation(Layout::Orientation::Horizontal);
            // Numbers are read from the left in every script.
            segmente->SetFlowDirection(FlowDirection::LeftToRight);
            segmente->SetHorizontalAlignment(UI::HorizontalAlignment::Left);
            return segmente;
        });
    return vorlage.get();
}

const Kalenderformat& Segmentfeld::Format() const { return format_ ? *format_ : *Kalenderformat::Aktuell(); }

// A format of the field's own doesn't depend on the language, so nothing needs rebuilding then.
void Segmentfeld::FormatGeaendert() {
    if (!format_)
        BaueTeile();
}

void Segmentfeld::SetMuster(std::u16string_view muster) {
    PruefeZugriff();
    if (muster == muster_)
        return;
    muster_ = muster;
    BaueTeile();
}

void Segmentfeld::SetKalenderformat(Ref<Controls::Kalenderformat> format) {
    PruefeZugriff();
    if (format == format_)
        return;
    format_ = std::move(format);
    BaueTeile();
}

void Segmentfeld::BaueTeile() {
    // Has to be read before teile_ is replaced, because Art looks the index up there.
    const Segmentart vorher = Art(aktiv_);
    const std::u16string_view muster = muster_.empty() ? std::u16string_view(Format()->KurzesDatum) : muster_;
    teile_ = Segmente::Zerlege(muster.substr(0, Kalenderformat::MaxMuster));
    const bool zuViele = teile_.size() > Segmente::Hoechstens;
    teile_.resize(std::min(teile_.size(), Segmente::Hoechstens));
    // The active part is found again by its kind, not its index: when dd.MM.yyyy becomes
    // MM/dd/yyyy, an active day moves from index 0 to 2. If that kind is gone, the first editable
    // part is taken, or -1 if there is none.
    const auto gleiches = std::ranges::find(teile_, vorher, &Segmentteil::Art);
    aktiv_ = Segmente::IstBearbeitbar(vorher) && gleiches != teile_.end() ? int32_t(gleiches - teile_.begin())
                                                                          : Naechster(-1, 1);
    // Digits typed so far were counted against the old part's width and would be wrong for the new
    // one.
    VergissEingabe();
    BaueZellen();
    if (zuViele)
        MeldeUeberlauf(Verbinde(u"Das Muster hat mehr als ", Segmente::Hoechstens,
                                u" Teile; gezeigt werden die ersten ", Segmente::Hoechstens, u"."));
}

void Segmentfeld::OnApplyTemplate() { BaueZellen(); }

// Cells and parts share their indices, so both must be rebuilt together. Without a template there
// are no cells, yet Text() still works, since it reads the parts.
void Segmentfeld::BaueZellen() {
    zellen_.clear();
    if (auto* segmente = GetTemplateChild<Layout::Panel>(u"PART_Segmente")) {
        segmente->Children.Clear();
        for (int32_t i = 0; i < int32_t(teile_.size()); i++) {
            zellen_.push_back(Neu<Segmentzelle>(*this, i, Art(i)));
            segmente->FuegeHinzu(zellen_.back());
        }
    }
    Zeige();
    Faerbe();
}

void Segmentfeld::OnRessourcenGeaendert() {
    Control::OnRessourcenGeaendert();
    Faerbe();
}

void Segmentfeld::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &ThemeProperty)
        Faerbe();
}

// What is shown -----------------------------------------------------------------------------------

Segmentart Segmentfeld::Art(int32_t index) const {
    return index >= 0 && size_t(index) < teile_.size() ? teile_[size_t(index)].Art : Segmentart::Text;
}

std::u16string Segmentfeld::TextVon(int32_t index) const {
    if (index < 0 || size_t(index) >= teile_.size())
        return {};
    const Segmentteil& teil = teile_[size_t(index)];
    if (leer_ && teil.Art != Segmentart::Text)
        return u"--";
    // An unfinished year isn't in the draft yet, so the raw digits are shown: after 2 and 0, a
    // four-digit year reads 0020.
    if (index == aktiv_ && Segmente::IstJahr(teil.Art) && ziffern_)
        return DezimalText(uint64_t(zahl_), teil.Art == Segmentart::Jahr ? 2 : std::max(4, teil.Anzahl));
    // The day shows as typed even if the month is too short for it: 31 stays visible in February
    // while the value holds the month's last day.
    if (teil.Art == Segmentart::Tag && gewollterTag_)
        return DezimalText(uint64_t(gewollterTag_), teil.Anzahl);
    // The draft goes before the value, so an entry beyond the limits remains readable until typing
    // ends.
    return Format().Formatiere(entwurf_.value_or(wert_), teil.Muster);
}

std::u16string Segmentfeld::Text() const {
    std::u16string text;
    for (int32_t i = 0; i < int32_t(teile_.size()); i++)
        text += TextVon(i);
    return text;
}

void Segmentfeld::Zeige() {
    for (const auto& zelle : zellen_) {
        const std::u16string text = TextVon(zelle->Index);
        zelle->Text->SetzeText(text);
        // Spaces at the end have no width there.
        const size_t leer = text.size() - (text.find_last_not_of(u' ') + 1);
        // Each trailing space is replaced by a quarter of the font size: ", " has one, which at
        // size 12 makes 3 units. A text of spaces alone counts in full, because npos + 1 is 0.
        if (zelle->Art == Segmentart::Text)
            zelle->SetPadding({0, 0, double(leer) * TextElement::WirksameGroesse(*this) / 4, 0});
    }
    Automation::AutomationBeobachtung::Geaendert(this, Automation::Anlass::Aufbau);
}

void Segmentfeld::Faerbe() {
    using namespace Themes;
    for (const auto& zelle : zellen_) {
        const bool markiert = IsFocused() && zelle->Index == aktiv_;
        const bool platzhalter = leer_ && zelle->Art != Segmentart::Text;
        zelle->SetBackground(markiert ? Suche(*this, Zeitfeldthema::SegmentAuswahlFlaeche) : nullptr);
        // The order is the precedence: disabled beats marked, and marked beats placeholder. With
        // none of them the local colour is cleared, so that the cell takes the surrounding one
        // again.
        const Farbschluessel* schrift = !IsEnabled()  ? &Farben::TextAus
                                        : markiert    ? &Zeitfeldthema::SegmentAuswahlText
                                        : platzhalter ? &Zeitfeldthema::SegmentPlatzhalterText
                                                      : nullptr;
        if (schrift)
            TextElement::SetForeground(*zelle, Suche(*this, *schrift));
        else
            zelle->ClearValue(TextElement::ForegroundProperty);
    }
}

Segmentzelle* Segmentfeld::AktiveZelle() const {
    return aktiv_ >= 0 && size_t(aktiv_) < zellen_.size() ? zellen_[size_t(aktiv_)].get() : nullptr;
}

// The value ---------------------------------------------------------------------------------------

void Segmentfeld::Stelle(DateTime wert) {
    wert = std::clamp(wert, minimum_, maximum_);
    // An unchanged value is neither shown nor reported. Callers that have dropped typed input must
    // therefore call Zeige themselves.
    if (wert != wert_) {
        wert_ = wert;
        Zeige();
        Melde();
    }
}

void Segmentfeld::SetWert(DateTime wert) {
    PruefeZugriff();
    VergissEingabe();
    Stelle(wert);
    // Stelle shows nothing if the value is the same, but the cells may still hold the draft that
    // was just dropped. An empty field stays empty here, as leer_ isn't touched.
    Zeige();
}

void Segmentfeld::SetMinimum(DateTime wert) {
    PruefeZugriff();
    minimum_ = wert;
    // The limit set last wins and pushes the other one along, so minimum_ never exceeds maximum_,
    // which std::clamp requires. Stelle then moves the value inside and reports it if it changed.
    maximum_ = std::max(minimum_, maximum_);
    Stelle(wert_);
}

void Segmentfeld::SetMaximum(DateTime wert) {
    PruefeZugriff();
    maximum_ = wert;
    minimum_ = std::min(minimum_, maximum_);
    Stelle(wert_);
}

void Segmentfeld::SetIstLeer(bool leer) {
    PruefeZugriff();
    if (leer == leer_)
        return;
    VergissEingabe();
    leer_ = leer;
    Zeige();
    Faerbe();
}

/// By the user: what he enters counts, even if it is what stood there unseen.
void Segmentfeld::Aendere(DateTime wert) {
    // The flag must fall before Zeige and Faerbe run, as both would still draw placeholders
    // otherwise.
    if (!std::exchange(leer_, false))
        return Stelle(wert);
    wert_ = std::clamp(wert, minimum_, maximum_);
    Zeige();
    Faerbe();
    Melde();
}

void Segmentfeld::Melde() {
    // A handler may change the value and so get back here. At eight nested calls the next report
    // is dropped; the value itself has already been set by then.
    constexpr int hoechstens = 8;
    if (tiefe_ == hoechstens)
        return MeldeUeberlauf(Verbinde(u"WertGeaendert wurde ", hoechstens,
                                       u"-mal verschachtelt ausgelöst; die weiteren Meldungen entfallen."));
    tiefe_++;
    Endlich([&] { Anwendung::Versuche([&] { WertGeaendert(*this); }); }, [&] { tiefe_--; });
}

// The parts ---------------------------------------------------------------------------------------

Segmente::Grenzen Segmentfeld::Bereich(int32_t index) const {
    const Segmentart art = Art(index);
    // Years are bounded by the field's limits, other parts by the calendar; the last day therefore
    // depends on the month in wert_.
    return Segmente::IstJahr(art) ? Segmente::Grenzen{minimum_.Jahr(), maximum_.Jahr()}
                                  : Segmente::Bereich(art, wert_);
}

// Counts editable parts from 1 and skips the rest: in dd.MM.yyyy the month has index 2 and is
// number 2 of 3. A part that can't be edited gets 0.
int32_t Segmentfeld::Position(int32_t index, int32_t& anzahl) const {
    int32_t position = 0;
    anzahl = 0;
    for (int32_t i = 0; i < int32_t(teile_.size()); i++) {
        anzahl += IstBearbeitbar(i);
        if (i == index && IstBearbeitbar(i))
            position = anzahl;
    }
    return position;
}

void Segmentfeld::SetzeSegment(int32_t index, int32_t wert) {
    if (!IstBearbeitbar(index))
        return;
    // Closing comes first because it may still put a typed year into wert_, from which the next
    // line calculates.
    SchliesseEingabe();
    Aendere(Segmente::Setze(Art(index), wert_, wert));
}

// Numbers are tried first, then names regardless of case. A month part accepts both its long and
// its short name, whichever it shows. Text that fits nothing, or a negative number, changes
// nothing.
void Segmentfeld::SetzeSegmentText(int32_t index, std::u16string_view text) {
    text = Trimme(text);
    const Kalenderformat::Angaben& format = *Format();
    const Segmentart art = Art(index);
    if (const auto zahl = LiesGanzzahl<int32_t>(text); zahl && *zahl >= 0)
        return SetzeSegment(index, *zahl);
    auto ist = [&](std::u16string_view name) { return Gleich(text, name, GrossKlein::Egal); };
    if (art == Segmentart::MonatZahl || art == Segmentart::MonatName) {
        for (size_t i = 0; i < 12; i++)
            if (ist(format.Texte.Monate[i]) || ist(format.Texte.MonateKurz[i]))
                return SetzeSegment(index, int32_t(i) + 1);
    } else if (art == Segmentart::Tageszeit && (ist(format.Vormittag) || ist(format.Nachmittag))) {
        SetzeSegment(index, !ist(format.Vormittag));
    }
}

bool Segmentfeld::Aktiviere(int32_t index) {
    if (IstBearbeitbar(index)) {
        SchliessePuffer();
        Markiere(index);
    }
    return Focus();
}

// Starting from -1 with step 1 finds the first editable part; -1 as a result means that there is
// none in that direction.
int32_t Segmentfeld::Naechster(int32_t index, int32_t schritt) const {
    for (index += schritt; index >= 0 && size_t(index) < teile_.size(); index += schritt)
        if (IstBearbeitbar(index))
            return index;
    return -1;
}

void Segmentfeld::Markiere(int32_t index) {
    // Negative indices are ignored, so a result of Naechster can be passed on untested.
    if (index < 0 || index == aktiv_)
        return;
    aktiv_ = index;
    buchstaben_.clear();
    Faerbe();
    Automation::AutomationBeobachtung::Geaendert(this);
}

// Throws typed input away, whereas SchliesseEingabe first lets an unfinished year count.
void Segmentfeld::VergissEingabe() {
    zahl_ = ziffern_ = 0;
    buchstaben_.clear();
    VergissEntwurf();
}

void Segmentfeld::VergissEntwurf() {
    entwurf_.reset();
    gewollterTag_ = 0;
}

void Segmentfeld::Tippe(Segmentart art, int32_t zahl) {
    if (art == Segmentart::Tag)
        gewollterTag_ = zahl;
    // Builds on the draft rather than on the clamped value. With a minimum of 15 March 2024 and 20
    // March as the value, month 1 gives the draft 20 January 2024 and the value 15 March; year
    // 2025 then leads to 20 January 2025, not 15 March.
    DateTime neu = Segmente::Setze(art, entwurf_.value_or(wert_), zahl);
    // The wanted day is applied again after each part: 31 typed in February becomes 28 or 29 at
    // first, but once the month is 3 it becomes 31 March.
    if (gewollterTag_)
        neu = Segmente::Setze(Segmentart::Tag, neu, gewollterTag_);
    // Stored before Aendere, since a handler called from there may set a value and thereby drop
    // the draft for good.
    entwurf_ = neu;
    Aendere(neu);
}

int32_t Segmentfeld::VollesJahr(int32_t zweistellig) const {
    const DateTime bisher = entwurf_.value_or(wert_);
    return Datumsleser::ZweistelligesJahr(zweistellig, bisher.Tag(), bisher.Monat(), Ortszeit::Heute());
}

/// Whoever leaves a part has typed enough: a year may have two digits.
void Segmentfeld::SchliessePuffer() {
    buchstaben_.clear();
    // The buffers are emptied before Tippe, which shows the parts and calls handlers; with digits
    // left, the raw ones would be shown.
    const int32_t jahr = std::exchange(zahl_, 0), ziffern = std::exchange(ziffern_, 0);
    // Up to two digits are completed to a full year, while 202 stays the year 202. Only years can
    // be pending here, as other parts went through Tippe while being typed. A year of 0 is
    // discarded.
    const int32_t voll = ziffern > 2 ? jahr : VollesJahr(jahr);
    if (ziffern && voll && Segmente::IstJahr(Art(aktiv_)))
        Tippe(Segmentart::Jahr, voll);
    Zeige();
}

void Segmentfeld::SchliesseEingabe() {
    SchliessePuffer();
    VergissEntwurf();
    Zeige();
}

// Keys --------------------------------------------------------------------------------------------

void Segmentfeld::GeheWeiter(int32_t schritt) {
    const int32_t ziel = Naechster(aktiv_, schritt);
    // At the last part nothing is closed, so typed digits and letters remain open.
    if (ziel < 0)
        return;
    // Must precede Markiere: the pending year belongs to the part that aktiv_ still points to.
    SchliessePuffer();
    Markiere(ziel);
}

void Segmentfeld::Drehe(int32_t schritt) {
    if (aktiv_ < 0 || nurLesbar_)
        return;
    SchliesseEingabe();
    Aendere(Segmente::Dreh(Art(aktiv_), wert_, schritt));
}

void Segmentfeld::Rand(bool oben) {
    if (aktiv_ < 0)
        return;
    SchliesseEingabe();
    // The range here is that of the calendar: End on a day in February 2024 gives 29, and Home on
    // a year gives 1, which Aendere then raises to the minimum.
    const auto [min, max] = Segmente::Bereich(Art(aktiv_), wert_);
    Aendere(Segmente::Setze(Art(aktiv_), wert_, oben ? max : min));
}

void Segmentfeld::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (HatBefehlstaste(e.Modifikatoren))
        return;
    const Key taste = e.Key;
    // Enter ends the typing but isn't marked as handled, so it can still take effect elsewhere.
    if (taste == Key::Enter)
        return SchliesseEingabe();
    const bool waagrecht = taste == Key::Left || taste == Key::Right;
    const bool aendert = taste == Key::Up || taste == Key::Down || taste == Key::Home || taste == Key::End;
    // A read-only field still lets Left and Right move between parts; keys that would change
    // something stay unhandled.
    if (!waagrecht && (!aendert || nurLesbar_))
        return;
    e.Handled = true;
    if (waagrecht)
        GeheWeiter(taste == Key::Left ? -1 : 1);
    else if (taste == Key::Up || taste == Key::Down)
        Drehe(taste == Key::Up ? 1 : -1);
    else
        Rand(taste == Key::End);
}

void Segmentfeld::BeiText(Eingabe::TextInputEventArgs& e) {
    if (nurLesbar_ || aktiv_ < 0 || HatBefehlstaste(e.Modifikatoren))
        return;
    const char32_t c = e.Zeichen;
    const bool name = !buchstaben_.empty(); // of a month, which ends with the first other sign
    if (c >= U'0' && c <= U'9') {
        e.Handled = true;
        if (name)
            GeheWeiter(1);
        // The letters are still there if no part follows the month; the digit is then swallowed
        // instead of replacing the month just typed.
        if (buchstaben_.empty())
            NimmZiffer(int32_t(c - U'0'));
    } else if (IstBuchstabe(c) && c < 0x10000) {
        // A letter that fits nothing stays unhandled. Those beyond the first 65536 code points
        // don't fit into one char16_t and don't get here.
        e.Handled = NimmBuchstaben(char16_t(c));
    } else if (ziffern_ > 0 || name) { // "2:30": the hour is complete
        e.Handled = true;
        GeheWeiter(1);
    }
}

void Segmentfeld::NimmZiffer(int32_t ziffer) {
    const int32_t index = aktiv_;
    const Segmentart art = Art(index);
    // A month shown by name can be typed as a number, too, although IstZahl excludes it.
    if (!Segmente::IstZahl(art) && art != Segmentart::MonatName)
        return;
    const bool jahr = Segmente::IstJahr(art);
    const int32_t breite = art == Segmentart::JahrLang ? 4 : 2;
    // The month may come after the day, so each has 31 for now.
    const auto [unten, oben] =
        art == Segmentart::Tag ? Segmente::Grenzen{1, 31} : Segmente::Bereich(art, wert_);
    int32_t zahl = zahl_ * 10 + ziffer;
    // A digit that no longer fits starts a new number: in a month, 1 and then 5 would be 15, so it
    // becomes 5.
    if (++ziffern_ > breite || (!jahr && zahl > oben)) {
        zahl = ziffer;
        ziffern_ = 1;
    }
    zahl_ = zahl;
    // Complete as soon as no further digit could fit: hour 3 is, as 30 exceeds 23, but hour 2
    // waits for a second one.
    const bool fertig = ziffern_ == breite || (!jahr && zahl * 10 > oben);
    // A year counts when it is complete, other parts with each digit. A leading 0 in a month is
    // below 1 and just waits, so that 0 and 5 make May.
    if (jahr ? fertig : zahl >= unten) {
        if (jahr) {
            if (art == Segmentart::Jahr)
                zahl = VollesJahr(zahl);
            zahl_ = ziffern_ = 0;
        }
        if (zahl >= unten)
            Tippe(art, zahl);
    }
    if (fertig) {
        zahl_ = ziffern_ = 0;
        // Tippe may have called a handler that changed the pattern or the active part; moving on
        // from there would skip a part.
        if (zahl >= unten && aktiv_ == index && Art(index) == art) {
            const int32_t naechster = Naechster(index, 1);
            if (naechster < 0)
                VergissEntwurf(); // all is typed
            Markiere(naechster);
        }
    }
    Zeige();
}

/// The beginning of a month's name, or of a half of the day.
bool Segmentfeld::NimmBuchstaben(char16_t buchstabe) {
    const Kalenderformat::Angaben& format = *Format();
    if (Art(aktiv_) == Segmentart::MonatName) {
        if (SucheMonat(buchstabe))
            return true;
        // If the letters so far and this one begin no name, the letter starts a new search: after
        // "ma", a "j" leads to January in English.
        buchstaben_.clear();
        return SucheMonat(buchstabe);
    }
    if (Art(aktiv_) != Segmentart::Tageszeit)
        return false;
    const char16_t gross = NachGross(buchstabe);
    auto beginnt = [&](std::u16string_view name) { return !name.empty() && NachGross(name[0]) == gross; };
    const bool vor = beginnt(format.Vormittag), nach = beginnt(format.Nachmittag);
    // If the letter begins both names or neither, A and P decide as in English; any other letter
    // is refused.
    if (vor == nach && gross != u'A' && gross != u'P')
        return false;
    Tippe(Segmentart::Tageszeit, vor != nach ? nach : gross == u'P');
    return true;
}

bool Segmentfeld::SucheMonat(char16_t buchstabe) {
    buchstaben_ += buchstabe;
    const Kalendertexte& texte = Format()->Texte;
    const auto& namen = teile_[size_t(aktiv_)].Anzahl < 4 ? texte.MonateKurz : texte.Monate;
    // The first match in calendar order counts: in English, J gives January, Ju gives June and Jul
    // gives July.
    const auto monat = std::ranges::find_if(
        namen, [&](const auto& name) { return Beginnt(name, buchstaben_, GrossKlein::Egal); });
    if (monat == namen.end()) {
        // Takes the letter back, so that a failed search leaves the buffer as it was.
        buchstaben_.pop_back();
        return false;
    }
    const std::u16string bisher = buchstaben_; // a handler may move on
    Tippe(Segmentart::MonatName, int32_t(monat - namen.begin()) + 1);
    buchstaben_ = bisher;
    return true;
}

// Pointers ----------------------------------------------------------------------------------------

void Segmentfeld::BeimDruck(Eingabe::PointerEventArgs& e) {
    e.Handled = true;
    Focus();
    const auto* zelle = e.Source ? e.Source->Naechstes<Segmentzelle>() : nullptr;
    // A press on a separator or beside the parts gives the field the focus but leaves the active
    // part as it is.
    if (zelle && zelle->Feld() == this && IstBearbeitbar(zelle->Index)) {
        SchliessePuffer();
        Markiere(zelle->Index);
    }
}

void Segmentfeld::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    if (!IsFocused() || nurLesbar_ || aktiv_ < 0 || e.RadY == 0) // else scrolling a page would change it
        return;
    e.Handled = true;
    // One event makes one step, however far the wheel was turned.
    Drehe(e.RadY > 0 ? 1 : -1);
}

void Segmentfeld::BeimFokus(RoutedEventArgs&) {
    if (!IsFocused())
        SchliesseEingabe();
    else if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this)) // a click that closes a menu asks for it
        eingabe->MeldeTexteingabe(*this, {});
    // Needed in both cases, because the mark on the active part depends on the focus.
    Faerbe();
}

} // namespace Tervan::UI::Controls
