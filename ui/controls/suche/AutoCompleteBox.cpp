#include "ui/controls/suche/AutoCompleteBox.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/datum/Anzeigetext.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/Standardtexte.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Automation::Peers {

class AutoCompleteBoxAutomationPeer final
    : public PeerFuer<Controls::AutoCompleteBox, Provider::IValueProvider,
                      Provider::IExpandCollapseProvider> {
    TERVAN_KLASSE(AutoCompleteBoxAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::ExpandCollapse && !Element().HatVorschlaege()
                   ? nullptr
                   : PeerFuer::GetPattern(muster);
    }
    AutomationZustand GetZustand() const override {
        const AutomationZustand zustand = UIElementAutomationPeer::GetZustand();
        return Element().HatVorschlaege()
                   ? zustand | AutomationZustand::HatPopup | AutomationZustand::Editierbar
                   : zustand;
    }
    std::u16string ValueText() const override { return Element().Text(); }
    bool IsTextReadOnly() const override { return !Element().IsEnabled(); }
    void SetValueText(std::u16string_view text) override {
        auto* feld = Aktives(u"Wert setzen").GetTemplateChild<Controls::TextBox>(u"PART_TextBox");
        if (!feld || feld->PruefeWert(text))
            Element().SetText(std::u16string(text));
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Element().IsDropDownOpen() ? Automation::ExpandCollapseState::Expanded
                                          : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { Aktives(u"Aufklappen").SetIsDropDownOpen(true); }
    void Collapse() override { Aktives(u"Zuklappen").SetIsDropDownOpen(false); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Automation::AutomationZustand;
using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Modus = AutoCompleteFilterMode;

namespace {

constexpr size_t MaxElemente = 100'000, MaxVorschlaege = 10'000;

TimeSpan BegrenzePause(TimeSpan pause) {
    return std::clamp(pause, TimeSpan(), TimeSpan(std::chrono::seconds(10)));
}

/// Failures of what a program has given to the box never stop it.
template <typename F>
bool Versuche(F&& f) {
    try {
        f();
        return true;
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
        return false;
    }
}

} // namespace

TERVAN_DEFINIERE(AutoCompleteBox, TextProperty, .Changed = &AutoCompleteBox::TextGeaendert);
TERVAN_DEFINIERE(AutoCompleteBox, ItemsSourceProperty, .Changed = &AutoCompleteBox::QuelleGewechselt);
TERVAN_DEFINIERE(AutoCompleteBox, SelectedItemProperty, .Changed = &AutoCompleteBox::ElementGewechselt);
TERVAN_DEFINIERE(AutoCompleteBox, FilterModeProperty, .DefaultValue = Modus::StartsWith,
                 .Validate = IstMitglied<Modus>);
TERVAN_DEFINIERE(
    AutoCompleteBox, MinimumPrefixLengthProperty, .DefaultValue = 1,
    .Coerce = [](int32_t laenge) { return std::max(laenge, -1); });
TERVAN_DEFINIERE(AutoCompleteBox, MinimumPopulateDelayProperty, .Coerce = BegrenzePause);
TERVAN_DEFINIERE(AutoCompleteBox, IsTextCompletionEnabledProperty);
TERVAN_DEFINIERE(AutoCompleteBox, IsDropDownOpenProperty, .Changed = &AutoCompleteBox::KlappeGeaendert);
TERVAN_DEFINIERE(
    AutoCompleteBox, MaxDropDownHeightProperty, .DefaultValue = 300,
    .Validate = [](double hoehe) { return hoehe >= 0; });
TERVAN_DEFINIERE(AutoCompleteBox, PlaceholderTextProperty, .Changed = &AutoCompleteBox::PlatzhalterGeaendert);
TERVAN_DEFINIERE(
    AutoCompleteBox, MaxLengthProperty, .Changed = &AutoCompleteBox::PlatzhalterGeaendert,
    .Validate = [](int32_t n) { return n >= 0 && n <= TextPuffer::HoechsteLaenge; });
TERVAN_DEFINIERE(AutoCompleteBox, ItemTemplateProperty);
const RoutedEvent<SelectionChangedEventArgs> AutoCompleteBox::SelectionChangedEvent{
    Klasse(), u"SelectionChanged", RoutingStrategy::Bubble};

AutoCompleteBox::~AutoCompleteBox() {
    if (pause_) // a running one lives on
        pause_->Stop();
}

void AutoCompleteBox::RichteKlasseEin() {
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the field is one
    TextBoxBase::TextChangedEvent.RegisterClassHandler(Klasse(), &AutoCompleteBox::FeldGeaendert);
    Selector::SelectionChangedEvent.RegisterClassHandler(Klasse(), &AutoCompleteBox::ListeGewaehlt);
    KeyDownEvent.RegisterClassHandler(Klasse(), &AutoCompleteBox::BeiTaste);
    GotFocusEvent.RegisterClassHandler(Klasse(), &AutoCompleteBox::FokusGewechselt);
    LostFocusEvent.RegisterClassHandler(Klasse(), &AutoCompleteBox::FokusGewechselt, true);
}

void AutoCompleteBox::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Kombinationsfeld);
    Automation().SetLiveSetting(Automation::AutomationLiveSetting::Polite);
}

Ref<Automation::Peers::AutomationPeer> AutoCompleteBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::AutoCompleteBoxAutomationPeer>(*this);
}

// Parts ---------------------------------------------------------------------------------------------

Ref<Popup> AutoCompleteBox::Klappe(VorlagenKontext& kontext, const Ref<Border>& rahmen) {
    auto liste = kontext.Teil(u"PART_SelectingItemsControl", Neu<ListBox>());
    liste->SetBackground(nullptr);
    liste->SetBorderThickness({});
    liste->SetFocusable(false);
    liste->Automation().SetName(Standardtexte::Text(Standardtext::Vorschlaege));
    kontext.Binde(*liste, MaxHeightProperty, MaxDropDownHeightProperty);
    kontext.Binde(*liste, ItemsControl::ItemTemplateProperty, ItemTemplateProperty);
    rahmen->SetChild(liste);
    auto popup = kontext.Teil(u"PART_Popup", Neu<Popup>());
    popup->SetStaysOpen(true);
    popup->SetChild(rahmen);
    popup->SetPlacementTarget(&kontext.Ziel());
    return popup;
}

TextBox* AutoCompleteBox::Feld() const { return GetTemplateChild<TextBox>(u"PART_TextBox"); }
Popup* AutoCompleteBox::Klappe() const { return GetTemplateChild<Popup>(u"PART_Popup"); }
Selector* AutoCompleteBox::Trefferliste() const {
    return GetTemplateChild<Selector>(u"PART_SelectingItemsControl");
}

void AutoCompleteBox::OnApplyTemplate() {
    auto* feld = Feld();
    auto* liste = Trefferliste();
    auto* popup = Klappe();
    PlatzhalterGeaendert();
    if (feld)
        Solange(insFeld_, [&] { feld->SetText(Text()); });
    if (liste)
        liste->SetItemsSource(vorschlaege_);
    if (popup) {
        popup->Closed += Rueckruf<Popup&>(this, &AutoCompleteBox::PopupGeschlossen);
        KlappeGeaendert();
    }
}

void AutoCompleteBox::PlatzhalterGeaendert() {
    auto* feld = Feld();
    if (!feld)
        return;
    feld->SetPlaceholderText(Platzhalter());
    feld->SetMaxLength(MaxLength());
}

// The items -----------------------------------------------------------------------------------------

void AutoCompleteBox::QuelleGewechselt(IEnumerable* alt, IEnumerable* neu) {
    Automation::AutomationBeobachtung::Geaendert(this);
    const Rueckruf<IEnumerable&, const NotifyCollectionChangedEventArgs&> horcher(
        this, &AutoCompleteBox::QuelleGeaendert);
    if (alt)
        alt->CollectionChanged -= horcher;
    if (neu)
        neu->CollectionChanged += horcher;
    elemente_.reset();
    if (!eigeneQuelle_ && (IsDropDownOpen() || gemeldet_))
        FuelleNeu();
}

void AutoCompleteBox::QuelleGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) {
    elemente_.reset(); // lists are often filled item by item
    if (IsDropDownOpen())
        FuelleNeu();
}

/// The texts are made once and not with every key.
const std::vector<AutoCompleteBox::Eintrag>& AutoCompleteBox::Elemente() {
    if (elemente_)
        return *elemente_;
    std::vector<Eintrag> gelesene;
    auto nimm = [&](const Ref<Objekt>& element) {
        Eintrag eintrag{element, {}};
        Versuche([&] {
            auto* mitInhalt = Als<ContentControl>(element);
            const Ref<Objekt> gezeigt = mitInhalt ? Ref<Objekt>(mitInhalt->Content()) : element;
            if (Textgeber && element)
                eintrag.Text = Textgeber(*element);
            else if (gezeigt)
                eintrag.Text = Anzeigetext(gezeigt.get());
        });
        gelesene.push_back(std::move(eintrag));
        return gelesene.size() < MaxElemente;
    };
    if (const Ref<IEnumerable> quelle = ItemsSource())
        Versuche([&] { quelle->Durchlaufe(nimm); });
    return elemente_.emplace(std::move(gelesene));
}

void AutoCompleteBox::FuelleNeu() {
    if (MinimumPrefixLength() < 0 || int32_t(Text().size()) < MinimumPrefixLength())
        return;
    Filtere();
    if (!vorschlaege_->Count())
        SetzeKlappe(false);
}

bool AutoCompleteBox::Passt(Objekt* element, std::u16string_view text) const {
    const std::u16string_view suche = suchtext_;
    const Modus modus = FilterMode();
    if (modus == Modus::None)
        return true;
    if (modus == Modus::Custom) {
        bool passt = false;
        Versuche([&] {
            passt = Elementfilter && element ? Elementfilter(suche, *element)
                    : Textfilter             ? Textfilter(suche, text)
                                             : true;
        });
        return passt;
    }
    // Three kinds of four modes each; in each the second and the fourth mind the case.
    const int stelle = int(modus) - int(Modus::StartsWith);
    const GrossKlein schreibung = stelle % 2 ? GrossKlein::Zaehlt : GrossKlein::Egal;
    if (stelle / 4 == 0)
        return Beginnt(text, suche, schreibung);
    if (stelle / 4 == 1)
        return Tervan::Finde(text, suche, schreibung) != text.npos;
    return Gleich(text, suche, schreibung);
}

void AutoCompleteBox::Filtere() {
    std::vector<Ref<Objekt>> treffer;
    for (const Eintrag& e : Elemente()) {
        if (treffer.size() >= MaxVorschlaege)
            break;
        if (Passt(e.Element.get(), e.Text))
            treffer.push_back(e.Element);
    }
    const size_t anzahl = treffer.size();
    Solange(fuelltListe_, [&] { vorschlaege_->Setze(std::move(treffer)); });
    if (gemeldet_ != anzahl || Automation().HelpText().empty())
        Automation().SetHelpText(anzahl
                                     ? Verbinde(anzahl, u" ", Standardtexte::Text(Standardtext::Vorschlaege))
                                     : Standardtexte::Text(Standardtext::KeineTreffer));
    gemeldet_ = anzahl;
}

// Searching -----------------------------------------------------------------------------------------

void AutoCompleteBox::TextGeaendert() {
    auto* feld = Feld();
    if (!ausFeld_ && feld && feld->Text() != Text())
        Solange(insFeld_, [&] {
            feld->SetText(Text());
            feld->Select(int32_t(Text().size()), 0);
        });
    TextChanged(*this);
    if (!ausFeld_ && !eigenerText_)
        Suche(false, false);
}

void AutoCompleteBox::FeldGeaendert(RoutedEventArgs& e) {
    auto* feld = Feld();
    if (e.Source != feld || insFeld_)
        return;
    Solange(ausFeld_, [&] { SetText(feld->Text()); });
    // Who deletes or types in the middle wants nothing behind it, nor does an input method.
    const std::u16string text = Text();
    Suche(true, text.size() > suchtext_.size() && feld->Puffer().Caret() == int32_t(text.size()) &&
                    !feld->Komponiert());
}

void AutoCompleteBox::Suche(bool getippt, bool ergaenzen) {
    if (MinimumPrefixLength() < 0 || int32_t(Text().size()) < MinimumPrefixLength()) {
        BrichLieferungAb();
        suchtext_.clear();
        SetzeElement(nullptr);
        SetzeKlappe(false);
        return;
    }
    oeffnet_ = getippt;
    ergaenzt_ = getippt && ergaenzen;
    if (MinimumPopulateDelay() <= TimeSpan() || !Dispatcher::Aktuell())
        return Fuelle();
    if (!pause_) {
        pause_ = Neu<DispatcherTimer>();
        pause_->Tick += Rueckruf<DispatcherTimer&>(this, &AutoCompleteBox::PauseVorbei);
    }
    pause_->Stop();
    pause_->SetInterval(MinimumPopulateDelay());
    pause_->Start();
}

void AutoCompleteBox::PauseVorbei(DispatcherTimer& pause) {
    pause.Stop();
    Fuelle();
}

/// Neither after the pause nor from the provider.
void AutoCompleteBox::BrichLieferungAb() {
    if (pause_)
        pause_->Stop();
    oeffnet_ = false;
    if (const auto lieferung = std::exchange(lieferung_, std::nullopt))
        lieferung->BrichAb();
}

void AutoCompleteBox::Fuelle() {
    SignalArgs::Bereich bereich;
    suchtext_ = Text();
    MarkiereNichts(); // whoever went to a row has another text now
    if (AsynchronerLieferant) {
        if (const auto vorige = std::exchange(lieferung_, CancellationTokenSource()))
            vorige->BrichAb();
        Nebenbei(FuelleAsynchron(this, suchtext_, lieferung_->Token()));
        return;
    }
    PopulatingEventArgs e{suchtext_};
    Populating(*this, e);
    if (!e.Cancel)
        FuelleFertig();
}

Aufgabe<> AutoCompleteBox::FuelleAsynchron(Ref<AutoCompleteBox> halt, std::u16string suchtext,
                                           CancellationToken token) {
    Ref<IEnumerable> ergebnis;
    try {
        auto lieferung = AsynchronerLieferant(std::move(suchtext), token);
        ergebnis = co_await lieferung;
    } catch (...) {
        if (!token.IstAbgebrochen())
            Anwendung::MeldeAusnahme(std::current_exception());
        co_return;
    }
    if (token.IstAbgebrochen() || !EingabeVerwaltung::Von(*halt))
        co_return; // something newer is on its way, or nobody sees it
    halt->lieferung_ = std::nullopt;
    SignalArgs::Bereich bereich;
    Solange(halt->eigeneQuelle_, [&] { halt->SetItemsSource(ergebnis); });
    halt->FuelleFertig();
}

void AutoCompleteBox::FuelleFertig() {
    Filtere();
    Populated(*this);
    if (std::exchange(ergaenzt_, false) && IsTextCompletionEnabled())
        Ergaenze();
    else
        WaehleGleichen();
    if (!vorschlaege_->Count())
        SetzeKlappe(false);
    else if (std::exchange(oeffnet_, false))
        SetzeKlappe(true);
}

// Texts and items -----------------------------------------------------------------------------------

void AutoCompleteBox::SetzeText(const std::u16string& text) {
    Solange(eigenerText_, [&] { SetText(text); });
}
void AutoCompleteBox::SetzeElement(Objekt* element) {
    Solange(eigenesElement_, [&] { SetSelectedItem(element); });
}

void AutoCompleteBox::WaehleGleichen() {
    const std::u16string text = Text();
    for (const Eintrag& e : Elemente())
        if (e.Text == text && Passt(e.Element.get(), e.Text))
            return SetzeElement(e.Element.get());
    SetzeElement(nullptr);
}

/// The added end is selected, so that the next key replaces it.
void AutoCompleteBox::Ergaenze() {
    auto* feld = Feld();
    const std::u16string getippt = Text();
    const std::vector<Eintrag>& elemente = Elemente();
    auto treffer = std::find_if(elemente.begin(), elemente.end(), [&](const Eintrag& e) {
        return Beginnt(e.Text, getippt, GrossKlein::Egal) && Passt(e.Element.get(), e.Text);
    });
    if (treffer == elemente.end())
        return SetzeElement(nullptr);
    const std::u16string ganz = treffer->Text;
    SetzeElement(treffer->Element.get());
    if (getippt.size() >= ganz.size() || !feld)
        return;
    SetzeText(ganz);
    feld->Select(int32_t(getippt.size()), int32_t(ganz.size() - getippt.size()));
}

void AutoCompleteBox::ElementGewechselt(Objekt* alt, Objekt* neu) {
    // Whoever types has a text of his own, and goes on when the program forgets what was chosen before.
    if (!eigenesElement_ && (neu || !(ausFeld_ || eigenerText_))) {
        const std::vector<Eintrag>& elemente = Elemente();
        auto eintrag = std::find_if(elemente.begin(), elemente.end(),
                                    [&](const Eintrag& e) { return e.Element == neu; });
        SetzeText(!neu ? suchtext_ : eintrag != elemente.end() ? eintrag->Text : Anzeigetext(neu));
    }
    SelectionChangedEventArgs::Elemente dazu, weg;
    if (neu)
        dazu.push_back(neu);
    if (alt)
        weg.push_back(alt);
    SelectionChangedEventArgs e(SelectionChangedEvent, dazu, weg);
    RaiseEvent(e);
}

void AutoCompleteBox::ListeGewaehlt(SelectionChangedEventArgs& e) {
    auto* liste = Trefferliste();
    if (e.Source != liste)
        return;
    e.Handled = true;
    if (fuelltListe_ || liste->SelectedIndex() < 0)
        return;
    SetSelectedItem(liste->SelectedItem());
    if (!hebt_)
        Uebernimm();
}

void AutoCompleteBox::Uebernimm() {
    auto* feld = Feld();
    BrichLieferungAb();
    SetzeKlappe(false);
    if (feld) {
        feld->Select(int32_t(feld->Text().size()), 0);
        feld->Focus();
    }
}

void AutoCompleteBox::Breche() {
    BrichLieferungAb();
    SetzeElement(nullptr);
    SetzeText(suchtext_);
    WaehleGleichen();
    SetzeKlappe(false);
}

// The list ------------------------------------------------------------------------------------------

bool AutoCompleteBox::HatHervorgehobenen() const {
    auto* liste = Trefferliste();
    return IsDropDownOpen() && liste && liste->SelectedIndex() >= 0;
}

void AutoCompleteBox::Hebe(int32_t weite) {
    auto* liste = Trefferliste();
    if (!liste || !vorschlaege_->Count())
        return;
    const int32_t jetzt = liste->SelectedIndex();
    const int32_t ziel = jetzt < 0 ? 0 : std::clamp(jetzt + weite, 0, vorschlaege_->Count() - 1);
    Solange(hebt_, [&] { liste->SetSelectedIndex(ziel); });
    liste->BringIndexIntoView(ziel);
}

/// The list is seen from its beginning, too, wherever somebody has scrolled to.
void AutoCompleteBox::MarkiereNichts() {
    auto* liste = Trefferliste();
    if (!liste)
        return;
    Solange(fuelltListe_, [&] { liste->SetSelectedIndex(-1); });
    liste->BringIndexIntoView(0);
}

void AutoCompleteBox::SetzeKlappe(bool offen) {
    if (IsDropDownOpen() == offen)
        return;
    Solange(eigeneKlappe_, [&] { SetIsDropDownOpen(offen); });
}

void AutoCompleteBox::KlappeGeaendert() {
    auto* popup = Klappe();
    if (!popup)
        return;
    const bool offen = IsDropDownOpen();
    if (popup->IsOpen() == offen && Hat(Automation().Zustand(), AutomationZustand::Aufgeklappt) == offen)
        return; // taken back; when the popup has closed by itself, that is still to be told
    CancelEventArgs frage;
    if (offen) {
        if (!eigeneKlappe_) // by now there may be other items
            Filtere();
        if (vorschlaege_->Count())
            DropDownOpening(*this, frage);
        if (frage.Cancel || !vorschlaege_->Count())
            return SetzeKlappe(false);
        if (auto* inhalt = Als<FrameworkElement>(popup->Child()))
            inhalt->SetMinWidth(ActualWidth());
        MarkiereNichts();
        popup->SetIsOpen(true);
    } else {
        if (!eigeneKlappe_)
            DropDownClosing(*this, frage);
        if (frage.Cancel)
            return SetzeKlappe(true);
        popup->SetIsOpen(false);
    }
    FolgeDruck(offen);
    Automation().SetZustand(AutomationZustand::Aufgeklappt, offen);
    (offen ? DropDownOpened : DropDownClosed)(*this);
}

/// By itself, say because the page around it has gone.
void AutoCompleteBox::PopupGeschlossen(Popup&) { SetzeKlappe(false); }

/// The list takes no press away from what lies beside it.
void AutoCompleteBox::FolgeDruck(bool offen) {
    const RoutedEventHandler<Eingabe::PointerEventArgs> horcher{this, &AutoCompleteBox::Gedrueckt};
    if (const Ref<UIElement> vorher = fenster_.Hole())
        vorher->RemoveHandler(PreviewPointerPressedEvent, horcher);
    fenster_ = offen ? Fensterwurzel::Von(*this) : nullptr;
    if (const Ref<UIElement> fenster = fenster_.Hole())
        fenster->AddHandler(PreviewPointerPressedEvent, horcher, true);
}

void AutoCompleteBox::Gedrueckt(UIElement&, Eingabe::PointerEventArgs& e) {
    const auto* popup = Klappe();
    if (!Enthaelt(e.Source) && !(popup && popup->Child() && popup->Child()->Enthaelt(e.Source)))
        SetIsDropDownOpen(false);
}

// Input ---------------------------------------------------------------------------------------------

void AutoCompleteBox::BeiTaste(Eingabe::KeyEventArgs& e) {
    e.Handled = true;
    if (VorTaste(e))
        return;
    if (e.Key == Key::F4 && e.Modifikatoren == Eingabe::ModifierKeys::None)
        return SetIsDropDownOpen(!IsDropDownOpen());
    if (IsDropDownOpen())
        switch (e.Key) {
        case Key::Enter:
            return Uebernimm();
        case Key::Escape:
            return Breche();
        case Key::Up:
            return Hebe(-1);
        case Key::Down:
            return Hebe(1);
        case Key::Tab:
            SetIsDropDownOpen(false);
            break;
        default:
            break;
        }
    else if (e.Key == Key::Down)
        return SetIsDropDownOpen(true);
    e.Handled = false;
}

void AutoCompleteBox::FokusGewechselt(RoutedEventArgs& e) {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    auto* feld = Feld();
    auto* popup = Klappe();
    if (IsFocused() && e.Source == this && feld) {
        feld->Focus();
        const bool geklickt = IsPointerOver() && !eingabe->FokusPerTastatur();
        if (!feld->SelectionLength() && !geklickt)
            feld->SelectAll();
        return;
    }
    UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    const bool drinnen =
        fokus && (Enthaelt(fokus) || (popup && popup->Child() && popup->Child()->Enthaelt(fokus)));
    if (!drinnen) {
        oeffnet_ = false; // also not when suggestions come later
        SetzeKlappe(false);
    }
}

} // namespace Tervan::UI::Controls
