#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "ui/controls/suche/Vorschlagsliste.h"
#include "ui/core/CancelEventArgs.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/eingabe/IEntwurf.h"
#include "ui/vorlagen/Control.h"

#include <functional>

namespace Tervan::UI::Controls {

class Border;
class DataTemplate;
class Popup;
class Selector;
class SelectionChangedEventArgs;
class TextBox;

/// Which items are suggested for a text. All comparisons are ordinal.
enum class AutoCompleteFilterMode : uint8_t {
    None, // all
    StartsWith,
    StartsWithCaseSensitive,
    StartsWithOrdinal,
    StartsWithOrdinalCaseSensitive,
    Contains,
    ContainsCaseSensitive,
    ContainsOrdinal,
    ContainsOrdinalCaseSensitive,
    Equals,
    EqualsCaseSensitive,
    EqualsOrdinal,
    EqualsOrdinalCaseSensitive,
    Custom, // the box's own filters decide
};
TERVAN_AUFZAEHLUNG(AutoCompleteFilterMode, None, StartsWith, StartsWithCaseSensitive, StartsWithOrdinal,
                   StartsWithOrdinalCaseSensitive, Contains, ContainsCaseSensitive, ContainsOrdinal,
                   ContainsOrdinalCaseSensitive, Equals, EqualsCaseSensitive, EqualsOrdinal,
                   EqualsOrdinalCaseSensitive, Custom)

/// Somebody has typed. Who fills ItemsSource in his own time sets Cancel.
struct PopulatingEventArgs {
    const std::u16string Suchtext;
    bool Cancel = false;
};

/// A field that suggests items for what is typed, in a list that drops down.
class AutoCompleteBox : public Control, public Eingabe::IEntwurf {
    TERVAN_KLASSE(AutoCompleteBox, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(TextChanged)

public:
    ~AutoCompleteBox() override;

    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, SelectedItem)
    TERVAN_EIGENSCHAFT(AutoCompleteFilterMode, FilterMode)
    /// So many characters must stand there before anything is suggested; -1: never.
    TERVAN_EIGENSCHAFT(int32_t, MinimumPrefixLength)
    /// The pause after the last key; up to 10 seconds.
    TERVAN_EIGENSCHAFT(TimeSpan, MinimumPopulateDelay)
    /// The first match is written behind what is typed, selected.
    TERVAN_EIGENSCHAFT(bool, IsTextCompletionEnabled)
    TERVAN_EIGENSCHAFT(bool, IsDropDownOpen)
    TERVAN_EIGENSCHAFT(double, MaxDropDownHeight)
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    TERVAN_EIGENSCHAFT(int32_t, MaxLength)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ItemTemplate)

    static const RoutedEvent<SelectionChangedEventArgs> SelectionChangedEvent;
    Ereignis<AutoCompleteBox&> TextChanged, Populated, DropDownOpened, DropDownClosed;
    Ereignis<AutoCompleteBox&, PopulatingEventArgs&> Populating;
    Ereignis<AutoCompleteBox&, CancelEventArgs&> DropDownOpening, DropDownClosing;

    /// Whether there is a list that can drop down.
    virtual bool HatVorschlaege() const { return true; }
    bool HatEntwurf() const override { return IsDropDownOpen(); }

    // What a program may decide itself ------------------------------------------------------

    /// The text of an item; by default as it is shown.
    std::function<std::u16string(Objekt&)> Textgeber;
    std::function<bool(std::u16string_view suchtext, Objekt& element)> Elementfilter;
    std::function<bool(std::u16string_view suchtext, std::u16string_view text)> Textfilter;
    /// Finds the items for a text, instead of Populating.
    std::function<Aufgabe<Ref<IEnumerable>>(std::u16string suchtext, CancellationToken)> AsynchronerLieferant;

    /// For templates: the list that drops down, PART_Popup, in a frame.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& rahmen);

protected:
    /// Asked before the box deals with a key; true when that is done.
    virtual bool VorTaste(const Eingabe::KeyEventArgs&) { return false; }
    virtual std::u16string Platzhalter() const { return PlaceholderText(); }
    bool HatHervorgehobenen() const;
    /// Takes the text as it is and closes the list.
    void Uebernimm();
    /// Goes back to what was typed and closes the list.
    void Breche();
    /// What was typed last no longer brings suggestions.
    void BrichLieferungAb();
    TextBox* Feld() const;

    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();

    void TextGeaendert();
    void FeldGeaendert(RoutedEventArgs& e);
    void QuelleGewechselt(IEnumerable* alt, IEnumerable* neu);
    void QuelleGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&);
    void PopupGeschlossen(Popup&);
    void FolgeDruck(bool offen);
    void Gedrueckt(UIElement&, Eingabe::PointerEventArgs& e);
    void PauseVorbei(DispatcherTimer& pause);
    void FuelleNeu();
    void ElementGewechselt(Objekt* alt, Objekt* neu);
    void ListeGewaehlt(SelectionChangedEventArgs& e);
    void KlappeGeaendert();
    void PlatzhalterGeaendert();
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);

    void Suche(bool getippt, bool ergaenzen);
    void Fuelle();
    Aufgabe<> FuelleAsynchron(Ref<AutoCompleteBox> halt, std::u16string suchtext, CancellationToken token);
    void FuelleFertig();
    void Filtere();
    bool Passt(Objekt* element, std::u16string_view text) const;
    void Ergaenze();
    void WaehleGleichen();
    void SetzeText(const std::u16string& text);
    void SetzeElement(Objekt* element);
    void SetzeKlappe(bool offen);
    void Hebe(int32_t weite);
    void MarkiereNichts();

    struct Eintrag {
        Ref<Objekt> Element;
        std::u16string Text;
    };
    const std::vector<Eintrag>& Elemente();
    std::optional<std::vector<Eintrag>> elemente_; // of the source, with their texts; read when asked for
    const Ref<Vorschlagsliste> vorschlaege_ = Neu<Vorschlagsliste>();
    std::u16string suchtext_;
    std::optional<size_t> gemeldet_; // the number of suggestions that was read out last

    Popup* Klappe() const;
    Selector* Trefferliste() const;

    Ref<DispatcherTimer> pause_;
    Schwach<UIElement> fenster_; // while the list is open
    std::optional<CancellationTokenSource> lieferung_;
    bool ergaenzt_ = false, oeffnet_ = false; // what is to follow when the suggestions are there

    // Changes that the box makes itself.
    bool ausFeld_ = false, insFeld_ = false, eigenerText_ = false, eigenesElement_ = false;
    bool fuelltListe_ = false, hebt_ = false, eigeneKlappe_ = false, eigeneQuelle_ = false;
};

} // namespace Tervan::UI::Controls
