#pragma once

#include "ui/controls/datum/Kalenderformat.h"
#include "ui/controls/kalender/CalendarBlackoutDatesCollection.h"
#include "ui/controls/kalender/SelectedDatesCollection.h"
#include "ui/core/eingabe/Tasten.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI {
class DispatcherTimer;
}

namespace Tervan::UI::Controls {

class CalendarButton;
class CalendarDayButton;
class Kalendermonat;
class Kalenderknopf;
class SelectionChangedEventArgs;
class Zelltext;
enum class Knopfart : uint8_t;

enum class CalendarMode : uint8_t { Month, Year, Decade };
TERVAN_AUFZAEHLUNG(CalendarMode, Month, Year, Decade)

/// What was before and what is now.
template <typename T>
class GewechseltArgs : public RoutedEventArgs {
public:
    GewechseltArgs(const UI::RoutedEvent<GewechseltArgs>& ereignis, T alt, T neu)
        : RoutedEventArgs(ereignis, Abgeleitet()), Alt(alt), Neu(neu) {}
    const T Alt, Neu;
};
using CalendarDateChangedEventArgs = GewechseltArgs<DateTime>;
using CalendarModeChangedEventArgs = GewechseltArgs<CalendarMode>;

/// Shows the days of a month, or of several, and lets the user select some. Its title leads to the months of
/// the year, and from there to the years of the decade.
class Calendar : public Control {
    TERVAN_KLASSE(Calendar, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SelectedDatesChanged)

public:
    Calendar();
    ~Calendar() override;

    // What is shown -------------------------------------------------------------------------------

    /// A day of the first month that is shown.
    TERVAN_EIGENSCHAFT(DateTime, DisplayDate)
    /// The first and last day that there is. Selected ones always are.
    TERVAN_EIGENSCHAFT(std::optional<DateTime>, DisplayDateStart)
    TERVAN_EIGENSCHAFT(std::optional<DateTime>, DisplayDateEnd)
    TERVAN_EIGENSCHAFT(CalendarMode, DisplayMode)
    /// By default that of the culture.
    TERVAN_EIGENSCHAFT(std::optional<DayOfWeek>, FirstDayOfWeek)
    TERVAN_EIGENSCHAFT(bool, IsTodayHighlighted)
    TERVAN_EIGENSCHAFT(bool, ShowWeekNumbers)
    /// Null: that of the language in which the controls speak.
    TERVAN_EIGENSCHAFT(Ref<Controls::Kalenderformat>, Kalenderformat)
    Ref<Controls::Kalenderformat> GeltendesFormat() const;
    static const RoutedEvent<CalendarDateChangedEventArgs> DisplayDateChangedEvent;
    static const RoutedEvent<CalendarModeChangedEventArgs> DisplayModeChangedEvent;

    /// Several months beside and below each other, 12 at most.
    void SetzeMonate(int32_t spalten, int32_t zeilen);
    int32_t Anzahl() const { return std::max(1, int32_t(bloecke_.size())); }
    /// Goes to the month of a day. With `fokus`, the day gets the keyboard.
    void ZeigeDatum(DateTime tag, bool fokus);
    /// The same from all views.
    void FokussiereTag(DateTime tag);

    /// Another day may have begun.
    void PruefeHeute();

    // What is selected ----------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(CalendarSelectionMode, SelectionMode)
    static const TervanProperty<std::optional<DateTime>> SelectedDateProperty;
    /// Of several, the one that was selected first.
    std::optional<DateTime> SelectedDate() const { return GetValue(SelectedDateProperty); }
    /// Fails for a day that can't be selected.
    void SetSelectedDate(std::optional<DateTime> tag);
    SelectedDatesCollection& SelectedDates() const { return *gewaehlte_; }
    /// Whose items are boxed days.
    static const RoutedEvent<SelectionChangedEventArgs> SelectedDatesChangedEvent;
    /// A day was clicked, or chosen by Enter or Space.
    Ereignis<DateTime> TagBestaetigt;

    CalendarBlackoutDatesCollection& BlackoutDates() const { return *sperren_; }
    /// Further days that can't be selected.
    using Sperre = SelectedDatesCollection::Sperre;
    void SetIstGesperrt(Sperre gesperrt);
    bool IstTagGesperrt(DateTime tag) const;

    // For assistive programs ----------------------------------------------------------------------

    std::u16string Knopfname(Knopfart art, int32_t block) const;
    std::u16string Monatstitel(int32_t block) const;
    /// Of all that is shown.
    std::u16string Zeitraum() const;
    int32_t Wochennummer(int32_t block, int32_t zeile) const;
    std::vector<UIElement*> GewaehlteKnoepfe() const;
    void Waehle(DateTime tag, bool zusaetzlich);
    void WaehleAb(DateTime tag);

protected:
    // What a MonthCalendar does otherwise ---------------------------------------------------------

    virtual DateTime Heute() const;
    virtual bool IstFett(DateTime) const { return false; }
    virtual bool ZeigtHeute() const { return false; }
    virtual void HeuteGeklickt() {}
    /// By how many months the arrows go.
    virtual int32_t Schrittweite() const { return 1; }
    virtual int32_t Hoechstauswahl() const { return SelectedDatesCollection::MaxTage; }
    /// Ranges are selected while the pointer draws them, not at the end.
    virtual bool WaehltImZug() const { return false; }
    virtual void AuswahlGewechselt() {}
    virtual void TageBestimmt() {}

    void Aufbau() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRessourcenGeaendert() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
    /// Fills all that is shown anew.
    void Aktualisiere();

private:
    friend class CalendarButton;
    friend class CalendarDayButton;
    friend class Kalenderknopf;
    friend class Kalendermonat;
    struct Monatsblock;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    // Calendar.cpp: what is shown
    DateTime BegrenzeAnzeige(DateTime tag) const;
    std::optional<DateTime> BegrenzeStart(std::optional<DateTime> tag) const;
    std::optional<DateTime> BegrenzeEnde(std::optional<DateTime> tag) const;
    void AnzeigeGeaendert(DateTime alt, DateTime neu);
    void GrenzeGeaendert();
    void ModusGeaendert(CalendarMode alt, CalendarMode neu);
    void FormatGeaendert();
    void BaueBloecke();
    void BaueBlock(const Control& vorlage, int32_t block);
    void BaueKnoepfe();
    void Fuelle();
    void FuelleBlock(int32_t block);
    void FuelleKnoepfe();
    void SchreibeKoepfe(Monatsblock& block);
    void SchreibeKoepfe();
    void StelleTitelleisten();
    void StelleHeute();
    void WarteAufMorgen(DispatcherTimer& timer);
    bool Zeigt(DateTime tag) const;
    bool LiegtImBereich(DateTime von, DateTime bis) const;
    bool KannBlaettern(int32_t richtung) const;
    void Blaettere(int32_t richtung);

    // Calendar_auswahl.cpp: selection, keys and pointers
    uint8_t BegrenzeModus(CalendarSelectionMode modus) const;
    void AuswahlmodusGeaendert();
    void GewaehlterTagGeaendert(std::optional<DateTime> alt, std::optional<DateTime> neu);
    void AuswahlGeaendert(const SelectedDatesCollection::Tage& weg,
                          const SelectedDatesCollection::Tage& dazu);
    void SperrenGeaendert() { Aktualisiere(); }
    void WaehleBereich(DateTime von, DateTime bis, bool ersetzen);
    void SchalteUm(DateTime tag);
    void TagGeklickt(const CalendarDayButton& knopf);
    void KnopfGeklickt(const CalendarButton& knopf);
    void KopfGeklickt(const Kalenderknopf& knopf);
    void BeendeWahl(DateTime tag, bool bestaetigt);
    bool HatGesperrte(DateTime von, DateTime bis) const;
    CalendarDayButton* KnopfFuer(DateTime tag) const;
    CalendarDayButton* KnopfBei(const Eingabe::PointerEventArgs& e) const;
    UIElement* Fokusziel() const;
    void StelleFokusziel();
    bool HatFokus() const;
    void GibFokus();
    void BeimFokus(RoutedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void TasteImMonat(Eingabe::KeyEventArgs& e);
    void TasteImRaster(Eingabe::KeyEventArgs& e);
    void GeheAufTag(std::optional<DateTime> ziel, bool erweitern);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);

    const Ref<SelectedDatesCollection> gewaehlte_;
    const Ref<CalendarBlackoutDatesCollection> sperren_;
    Sperre gesperrt_;
    mutable bool sperreScheitert_ = false; // said once for all days that are shown
    bool folgtAuswahl_ = false;            // SelectedDate does

    std::vector<std::shared_ptr<Monatsblock>> bloecke_; // at least one once there is a template
    std::vector<Ref<CalendarButton>> knoepfe_;          // months or years
    int32_t spalten_ = 1, zeilen_ = 1;
    bool fuellt_ = false, offen_ = false; // what is shown is being filled, and has to be
    Ref<DispatcherTimer> mitternacht_;
    DateTime heute_; // as shown

    DateTime fokustag_;              // on which the keys are
    std::optional<DateTime> anker_;  // where a range began
    Eingabe::ModifierKeys tasten_{}; // of the last key or press
    /// The pointer draws from one day to another.
    struct Zug {
        DateTime Von, Bis;
    };
    std::optional<Zug> zug_;
    Eingabe::Zeigerfang fang_{*this};
    double rad_ = 0;          // what the wheel has turned since the last page
    bool fokusOffen_ = false; // the day gets it as soon as it can
};

} // namespace Tervan::UI::Controls
