#include "ui/controls/eigenschaften/PropertyGridItem.h"

#include "ui/controls/farben/ColorView.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/Validation.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/larix/Werteleser.h"
#include "ui/media/Brush.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

class PropertyGridCategoryAutomationPeer final : public SelectorItemAutomationPeer,
                                                 public Provider::IExpandCollapseProvider {
    TERVAN_KLASSE(PropertyGridCategoryAutomationPeer, SelectorItemAutomationPeer,
                  u"Tervan.UI.Automation.Peers")

public:
    using SelectorItemAutomationPeer::SelectorItemAutomationPeer;

    AutomationZustand GetZustand() const override {
        const auto zustand = SelectorItemAutomationPeer::GetZustand();
        return Kategorie().IsExpanded() ? zustand | AutomationZustand::Aufgeklappt : zustand;
    }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::ExpandCollapse ? this
                                                          : SelectorItemAutomationPeer::GetPattern(muster);
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Kategorie().IsExpanded() ? Automation::ExpandCollapseState::Expanded
                                        : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { Schalte(u"Aufklappen", true); }
    void Collapse() override { Schalte(u"Zuklappen", false); }

private:
    Controls::PropertyGridCategory& Kategorie() const {
        return static_cast<Controls::PropertyGridCategory&>(Owner());
    }
    void Schalte(std::u16string_view aktion, bool auf) {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        Kategorie().SetIsExpanded(auf);
    }
};

/// One that is on or off is a check box, all others have their value as a text.
class PropertyGridItemAutomationPeer final : public SelectorItemAutomationPeer,
                                             public Provider::IValueProvider,
                                             public Provider::IToggleProvider {
    TERVAN_KLASSE(PropertyGridItemAutomationPeer, SelectorItemAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorItemAutomationPeer::SelectorItemAutomationPeer;

    Objekt* GetPattern(PatternInterface muster) override {
        return muster == (IstSchalter() ? PatternInterface::Toggle : PatternInterface::Value)
                   ? this
                   : SelectorItemAutomationPeer::GetPattern(muster);
    }
    Automation::ToggleState ToggleState() const override {
        return ValueText() == u"True" ? Automation::ToggleState::On : Automation::ToggleState::Off;
    }
    void Toggle() override { SetValueText(ValueText() == u"True" ? u"False" : u"True"); }
    std::u16string ValueText() const override { return Zeile().Eintrag().Wert; }
    bool IsTextReadOnly() const override { return Zeile().Eintrag().NurLesbar; }
    void SetValueText(std::u16string_view text) override {
        ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
        if (IsTextReadOnly())
            throw InvalidOperationException(u"Der Wert ist nur lesbar.");
        Zeile().Uebernimm(std::u16string(text));
    }

private:
    Controls::PropertyGridItem& Zeile() const { return static_cast<Controls::PropertyGridItem&>(Owner()); }
    bool IstSchalter() const { return Zeile().WertArt() == Controls::PropertyGridItem::Art::Schalter; }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

// The header of a category --------------------------------------------------------------------------------

TERVAN_DEFINIERE(PropertyGridCategory, IsExpandedProperty, .DefaultValue = true,
                 .Changed = &PropertyGridCategory::IsExpandedGeaendert);

void PropertyGridCategory::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerPressedEvent.RegisterClassHandler(Klasse(), &PropertyGridCategory::BeimDruck);
    KeyDownEvent.RegisterClassHandler(Klasse(), &PropertyGridCategory::BeiTaste);
}

void PropertyGridCategory::Aufbau() {
    ListBoxItem::Aufbau();
    SetContent(Titel.empty() ? Standardtexte::Text(Standardtext::Verschiedenes) : Titel);
}

Ref<Automation::Peers::AutomationPeer> PropertyGridCategory::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PropertyGridCategoryAutomationPeer>(*this);
}

void PropertyGridCategory::IsExpandedGeaendert() {
    Automation::AutomationBeobachtung::Geaendert(this);
    if (auto raster = raster_.Hole())
        raster->OrdnungGeaendert();
}

void PropertyGridCategory::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste == ZeigerTasten::Links)
        SetIsExpanded(!IsExpanded()); // and the list selects the row
}

void PropertyGridCategory::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None)
        return;
    switch (e.Key) {
    case Key::Left:
    case Key::Right:
        SetIsExpanded((e.Key == Key::Right) != (FlowDirection() == FlowDirection::RightToLeft));
        break;
    case Key::Enter:
    case Key::Space:
        SetIsExpanded(!IsExpanded());
        break;
    default:
        return;
    }
    e.Handled = true;
}

// A property ----------------------------------------------------------------------------------------------

decltype(PropertyGridItem::EintragPropertyKey) PropertyGridItem::EintragPropertyKey{Klasse(), u"Eintrag", {}};

PropertyGridItem::PropertyGridItem(PropertyGrid& raster, const PropertyItem& eintrag) : raster_(&raster) {
    SetEintrag(eintrag);
}

void PropertyGridItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeimLoslassen);
    KeyDownEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeiText);
    LostFocusEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::OhneFokus);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeimKlick);
    Selector::SelectionChangedEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeiAuswahl);
    TextBoxBase::EingabeaktionAusgeloestEvent.RegisterClassHandler(Klasse(), &PropertyGridItem::BeiEingabe);
}

void PropertyGridItem::Aufbau() {
    ListBoxItem::Aufbau();
    Automation().SetName(Eintrag().Name);
}

Ref<Automation::Peers::AutomationPeer> PropertyGridItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PropertyGridItemAutomationPeer>(*this);
}

auto PropertyGridItem::WertArt() const -> Art {
    const Typ* typ = Eintrag().Werttyp;
    if (!typ)
        return Art::Text;
    if (*typ == TypVon<bool>())
        return Art::Schalter;
    if (auto* mitglieder = typ->Mitglieder())
        return mitglieder->Flaggen ? Art::Text : Art::Auswahl;
    return *typ == TypVon<Media::Color>() ||
                   (typ->IstEin(Media::Brush::Klasse()) && Media::SolidColorBrush::Klasse().IstEin(*typ))
               ? Art::Farbe
               : Art::Text;
}

void PropertyGridItem::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ListBoxItem::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &EintragProperty)
        ZeigeFehler(std::nullopt);
    else if (&eigenschaft == &Selector::IsSelectedProperty && !Selector::GetIsSelected(*this))
        Verwirf();
}

// What becomes of a value ---------------------------------------------------------------------------------

void PropertyGridItem::Uebernimm(std::optional<std::u16string> wert) {
    PropertyItem eintrag = Eintrag(); // the row shows the new value at once
    if (wert)
        eintrag.Wert = *wert;
    eintrag.IstGesetzt = wert.has_value();
    SetEintrag(eintrag);
    naechster_ = std::move(wert);
    if (!schreibt_)
        uebergabe_ = Schreibe(this);
}

/// Something is held with the mouse.
static bool WirdGezogen(const PropertyGrid& raster) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(raster);
    return eingabe && eingabe->Mausfang();
}

Aufgabe<> PropertyGridItem::Schreibe(Ref<PropertyGridItem> zeile) {
    const Ref<PropertyGrid> raster = zeile->raster_.Hole();
    const Ref<PropertySource> quelle = raster ? raster->quelle_ : nullptr;
    std::optional<std::u16string> fehler;
    zeile->schreibt_ = true;
    while (quelle && zeile->naechster_) {
        while (zeile->WertArt() == Art::Farbe && WirdGezogen(*raster))
            co_await Verzoegerung(30); // a drag through many colours chooses the last one
        std::optional<std::u16string> wert = *std::exchange(zeile->naechster_, std::nullopt);
        fehler.reset();
        try {
            const Aufgabe<> aufgabe = quelle->SetzeEigenschaft(zeile->Eintrag(), std::move(wert));
            co_await aufgabe;
        } catch (const Ausnahme& e) {
            fehler = e.Nachricht();
        }
    }
    zeile->schreibt_ = false;
    if (!quelle || quelle != raster->quelle_)
        co_return; // the grid shows something else by now
    if (fehler && Als<TextBox>(zeile->Editor())) {
        zeile->ZeigeFehler(fehler); // and the text stays, to be mended
        co_return;
    }
    raster->QuelleGeaendert();
    if (!fehler)
        raster->PropertyValueChanged(*raster, zeile->Eintrag());
}

void PropertyGridItem::ZeigeFehler(const std::optional<std::u16string>& fehler) {
    auto* editor = Editor();
    if (!editor || (!fehler && !editor->GetValue(Bindung::Validation::HasErrorProperty)))
        return;
    Bindung::Validation::Setze(*editor, fehler);
    ToolTipService::SetToolTip(*editor, fehler ? Verpacke(*fehler) : nullptr);
}

/// Goes back to what the source says, if that is not what the row shows.
void PropertyGridItem::Verwirf() {
    auto* editor = Editor();
    const Ref<PropertyGrid> raster = raster_.Hole();
    if (editor && raster && editor->GetValue(Bindung::Validation::HasErrorProperty))
        raster->QuelleGeaendert();
}

bool PropertyGridItem::HatEntwurf() const {
    const auto* feld = Als<TextBox>(Editor());
    return feld && !feld->IsReadOnly() && feld->Text() != Eintrag().Wert;
}

void PropertyGridItem::UebernimmText() {
    if (!HatEntwurf())
        return;
    const std::u16string text = static_cast<TextBox&>(*Editor()).Text();
    const Typ* typ = Eintrag().Werttyp;
    const bool istText = !typ || *typ == TypVon<std::u16string>() || *typ == Objekt::Klasse();
    Uebernimm(text.empty() && !istText ? std::nullopt : std::optional(text));
}

void PropertyGridItem::Schalte() {
    if (!Eintrag().NurLesbar)
        Uebernimm(Eintrag().Wert == u"True" ? u"False" : u"True");
}

// What the user does --------------------------------------------------------------------------------------

/// Brings the keyboard into the field.
bool PropertyGridItem::Bearbeite() {
    auto* editor = Editor();
    if (!editor || !editor->Focus())
        return false;
    if (auto* feld = Als<TextBox>(editor))
        feld->SelectAll();
    return true;
}

void PropertyGridItem::VerbindeFarbwaehler() {
    GetTemplateChild<ColorView>(u"PART_Farbe", true)->ColorChanged +=
        {this, &PropertyGridItem::FarbeGewaehlt};
}

void PropertyGridItem::FarbeGewaehlt(ColorView& waehler, const ColorChangedEventArgs&) {
    if (waehler.Color() != Farbe()) // else it only shows what the row says
        Uebernimm(Markup::Werteleser::TrySchreibe(*Verpacke(waehler.Color())));
}

Media::Color PropertyGridItem::Farbe() const {
    Media::Color farbe = Markup::Werteleser::Farbe(Eintrag().Wert).value_or(Media::Color{255, 255, 255, 255});
    if (!Eintrag().IstGesetzt)
        farbe.A = 255; // themes have translucent shades, but who picks one sees it opaque
    return farbe;
}

std::u16string PropertyGridItem::Kurzname() const {
    const auto& [name, kategorie] = std::tie(Eintrag().Name, Eintrag().Kategorie);
    const bool doppelt = !kategorie.empty() && name.starts_with(kategorie + u'.');
    return name.substr(doppelt ? kategorie.size() + 1 : 0);
}

/// The press has selected the row, so by now there is a field.
void PropertyGridItem::BeimLoslassen(Eingabe::PointerEventArgs& e) {
    auto* wert = GetTemplateChild<UIElement>(u"PART_Wert");
    if (e.GeaenderteTaste == ZeigerTasten::Links && IsFocused() && wert && wert->Enthaelt(e.Source))
        Bearbeite();
}

void PropertyGridItem::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != ModifierKeys::None)
        return;
    if (e.Source != this) {
        auto* feld = Als<TextBox>(Editor());
        if (e.Key != Key::Escape || !feld || e.Source != feld)
            return;
        feld->SetText(Eintrag().Wert);
        Verwirf();
        Focus();
        e.Handled = true;
        return;
    }
    switch (e.Key) {
    case Key::Enter:
    case Key::F2:
        e.Handled = Bearbeite();
        return;
    case Key::Space:
        if (WertArt() != Art::Schalter)
            return;
        Schalte();
        break;
    case Key::Delete:
        if (Eintrag().NurLesbar || !Eintrag().IstGesetzt)
            return;
        Uebernimm(std::nullopt);
        break;
    default:
        return;
    }
    e.Handled = true;
}

/// What is typed on the row replaces the value.
void PropertyGridItem::BeiText(Eingabe::TextInputEventArgs& e) {
    if (e.Source != this || !Als<TextBox>(Editor()) || !Bearbeite())
        return;
    Eingabe::TextInputEventArgs weiter(TextInputEvent);
    weiter.Zeichen = e.Zeichen;
    weiter.Modifikatoren = e.Modifikatoren;
    weiter.Zeit = e.Zeit;
    Editor()->RaiseEvent(weiter);
    e.Handled = true;
}

void PropertyGridItem::BeimKlick(RoutedEventArgs& e) {
    if (!Als<CheckBox>(e.Source))
        return;
    Schalte();
    e.Handled = true;
}

void PropertyGridItem::BeiAuswahl(SelectionChangedEventArgs& e) {
    auto* auswahl = Als<ComboBox>(Editor());
    if (!auswahl || e.Source != auswahl)
        return;
    e.Handled = true; // the list around has selections of its own
    const std::u16string wert = WertText(Ref<Objekt>(auswahl->SelectedItem()));
    if (!wert.empty() && wert != Eintrag().Wert)
        Uebernimm(wert);
}

void PropertyGridItem::BeiEingabe(RoutedEventArgs& e) {
    UebernimmText();
    e.Handled = true;
}

void PropertyGridItem::OhneFokus(RoutedEventArgs& e) {
    if (e.Source == Editor())
        UebernimmText();
}

} // namespace Tervan::UI::Controls
