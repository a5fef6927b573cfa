/*
 * Lets the user pick an item from a list that drops down, and in an editable box also type. Three
 * things are kept in step: the selected item, Text and the text of the inner field. Whoever
 * changes one writes the others under a flag (schreibtText_, schreibtFeld_, waehltVomText_), so
 * that the change handlers don't answer each other. While the list is open, the keys only move a
 * mark, which Enter turns into the selection; while it is closed, they select at once. The
 * automation peer acts through the same public setters.
 */
#include "ui/controls/klappfelder/ComboBox.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/listen/Textergaenzung.h"
#include "ui/controls/listen/VirtualizingStackPanel.h"
#include "ui/controls/listen/Waehlbar.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/textfelder/Textaenderung.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/Grid.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Automation::Peers {

// Works through the setters of the box, so that its effects are the same as elsewhere: SetText
// also selects an equal item, and SetIsDropDownOpen also sets the mark. Feld() casts without a
// check, so the owner must be a ComboBox.
class ComboBoxAutomationPeer final : public SelectorAutomationPeer,
                                     public Provider::IValueProvider,
                                     public Provider::IExpandCollapseProvider {
    TERVAN_KLASSE(ComboBoxAutomationPeer, SelectorAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorAutomationPeer::SelectorAutomationPeer;

    AutomationZustand GetZustand() const override {
        using enum AutomationZustand;
        return SelectorAutomationPeer::GetZustand() | HatPopup | (Feld().IsEditable() ? Editierbar : Keiner) |
               (Feld().IsDropDownOpen() ? Aufgeklappt : Keiner);
    }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Value || muster == PatternInterface::ExpandCollapse
                   ? this
                   : SelectorAutomationPeer::GetPattern(muster);
    }
    /// In an open list, the keys move a mark and not the focus.
    UIElement* GetFokusNachfahre() const override { return Feld().Hervorgehobener(); }
    std::u16string ValueText() const override {
        return Feld().IsEditable() ? std::u16string(Feld().Text()) : Gewaehltes();
    }
    bool IsTextReadOnly() const override { return !Feld().IsEditable() || Feld().IsReadOnly(); }
    void SetValueText(std::u16string_view text) override {
        ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
        if (!Feld().IsEditable())
            throw InvalidOperationException(u"Das Klappfeld ist nicht editierbar; einen Eintrag wählen.");
        if (Feld().IsReadOnly())
            throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
        Feld().SetText(std::u16string(text));
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Feld().IsDropDownOpen() ? Automation::ExpandCollapseState::Expanded
                                       : Automation::ExpandCollapseState::Collapsed;
    }
    void Expand() override { Klappe(true, u"Aufklappen"); }
    void Collapse() override { Klappe(false, u"Zuklappen"); }
    bool SetFocus() override {
        // In an editable box, the focus ends up in the inner field, so focus anywhere inside
        // counts as success.
        const auto* eingabe = Eingabe::EingabeVerwaltung::Von(Owner());
        return SelectorAutomationPeer::SetFocus() || (eingabe && Owner().Enthaelt(eingabe->FokusElement()));
    }

private:
    /// As the user sees it, also where a template makes something of an object.
    std::u16string Gewaehltes() const {
        const Ref<Objekt> eintrag = Feld().SelectedItem();
        // An element, or an item without a template, is named directly. With a template, the name
        // comes from the part that displays the item. When neither gives a name, the text of the
        // item does.
        const bool element = Als<UIElement>(eintrag);
        const std::u16string name =
            element || !Feld().ItemTemplate()
                ? Controls::Kopfname(eintrag)
                : Controls::Kopfname(Feld().GetTemplateChild<Controls::ContentPresenter>(u"PART_Anzeige"));
        return name.empty() ? Controls::Textergaenzung::TextVon(eintrag) : name;
    }
    Controls::ComboBox& Feld() const { return static_cast<Controls::ComboBox&>(Owner()); }
    void Klappe(bool offen, std::u16string_view aktion) {
        ElementNotEnabledException::WennInaktiv(Owner(), aktion);
        Feld().SetIsDropDownOpen(offen);
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

TERVAN_DEFINIERE(ComboBoxItem, IsHighlightedPropertyKey);
TERVAN_DEFINIERE(ComboBox, IsDropDownOpenProperty, .Changed = &ComboBox::OffenGeaendert);
// NaN fails this check just as a negative height does, because it compares as false.
TERVAN_DEFINIERE(
    ComboBox, MaxDropDownHeightProperty, .DefaultValue = 300,
    .Validate = [](double wert) { return wert >= 0; });
TERVAN_DEFINIERE(ComboBox, SelectionBoxItemPropertyKey);
TERVAN_DEFINIERE(ComboBox, IsEditableProperty, .Changed = &ComboBox::EditierbarGeaendert);
TERVAN_DEFINIERE(ComboBox, TextProperty, .Changed = &ComboBox::TextGesetzt);
TERVAN_DEFINIERE(ComboBox, IsReadOnlyProperty, .Changed = &ComboBox::FeldGeaendert);
TERVAN_DEFINIERE(ComboBox, PlaceholderTextProperty, .Changed = &ComboBox::FeldGeaendert);
TERVAN_DEFINIERE(ComboBox, IsTextSearchEnabledProperty, .DefaultValue = true);
TERVAN_DEFINIERE(ComboBox, IsTextSearchCaseSensitiveProperty);
TERVAN_DEFINIERE(ComboBox, StaysOpenOnEditProperty);

/// The field of an editable box.
class ComboBox::Bearbeitungsfeld final : public TextBox {
    TERVAN_KLASSE(Bearbeitungsfeld, TextBox, u"Tervan.UI.Controls")

public:
    explicit Bearbeitungsfeld(ComboBox& feld) : feld_(&feld) {}

protected:
    void Aufbau() override {
        TextBox::Aufbau();
        // The box around the field draws frame, background and padding, so the field brings none
        // of its own.
        SetTemplate(PlatzhalterVorlage().get());
        SetBackground(nullptr);
        SetBorderThickness({});
        SetPadding({});
        SetMinHeight(0);
    }
    bool PruefeAenderung(const Textaenderung& aenderung) override {
        // Kept for OnTextGeaendert, which isn't told what has changed: an insertion may be
        // completed, a deletion must not be.
        eingefuegt_ = !aenderung.Text.empty();
        ort_ = aenderung.Bereich.Anfang;
        return TextBox::PruefeAenderung(aenderung);
    }
    void OnTextGeaendert() override {
        TextBox::OnTextGeaendert();
        // The box owns the field, and the field refers back weakly, so the box may be gone. The
        // flag holds for one change only.
        if (const Ref<ComboBox> feld = feld_.Hole())
            feld->TextGetippt(std::exchange(eingefuegt_, false), ort_);
    }

private:
    const Schwach<ComboBox> feld_;
    bool eingefuegt_ = false;
    int32_t ort_ = 0; // of the change
};

// The items ---------------------------------------------------------------------------------------

void ComboBoxItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    // The focus stays in the box, so that the keys still reach BeiTaste while the list is open.
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ComboBoxItem::BeimDruck);
}

void ComboBoxItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    auto* feld = Als<ComboBox>(ItemsControl::ItemsControlFromItemContainer(*this));
    if (e.GeaenderteTaste != ZeigerTasten::Links || !feld)
        return;
    e.Handled = true;
    feld->EintragGeklickt(*this);
}

Ref<UIElement> ComboBox::GetContainerForItemOverride() { return Neu<ComboBoxItem>(); }

void ComboBox::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    Selector::PrepareContainerForItemOverride(container, item);
    // The panel is virtualizing, so a container can come into being after its item was marked, and
    // learns of the mark here. The test for 0 keeps "no mark" (-1) from matching an index of -1.
    if (auto* eintrag = Als<ComboBoxItem>(&container))
        eintrag->SetIsHighlighted(hervorgehoben_ >= 0 && BereiteterIndex() == hervorgehoben_);
}

void ComboBox::EintragGeklickt(const ComboBoxItem& eintrag) {
    WaehleIndex(ItemContainerGenerator.IndexFromContainer(eintrag));
    SetIsDropDownOpen(false);
    // In an editable box, BeimFokus passes this on to the field.
    Focus();
}

// The box ------------------------------------------------------------------------------------------

void ComboBox::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ItemsPanelProperty.OverrideMetadata(
        Klasse(), Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ComboBox::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &ComboBox::BeiText);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ComboBox::BeimDruck);
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &ComboBox::VorDruck, true);
    GotFocusEvent.RegisterClassHandler(Klasse(), &ComboBox::BeimFokus);
    LostFocusEvent.RegisterClassHandler(Klasse(), &ComboBox::OhneFokus);
}

void ComboBox::Aufbau() {
    Selector::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Kombinationsfeld);
    Automation().SetAktionen(Automation::AutomationAktionen::AufZuklappen);
}

Ref<Automation::Peers::AutomationPeer> ComboBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ComboBoxAutomationPeer>(*this);
}

Ref<Border> ComboBox::Box(VorlagenKontext& kontext) {
    auto anzeige = kontext.Teil(u"PART_Anzeige", Neu<ContentPresenter>());
    kontext.Binde(*anzeige, ContentPresenter::ContentProperty, SelectionBoxItemProperty);
    kontext.Binde(*anzeige, ContentPresenter::ContentTemplateProperty, ItemTemplateProperty);
    kontext.Binde(*anzeige, VerticalAlignmentProperty, VerticalContentAlignmentProperty);
    kontext.Binde(*anzeige, HorizontalAlignmentProperty, HorizontalContentAlignmentProperty);
    auto host = kontext.Teil(u"PART_EditierHost", Neu<Border>());
    // The display is the child that SetzeFeldEin replaces with the field; OnApplyTemplate
    // remembers it as anzeige_.
    host->SetChild(anzeige);
    kontext.Binde(*host, Border::PaddingProperty, PaddingProperty);
    return host;
}

Ref<Popup> ComboBox::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche) {
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetContent(ElementPanel(kontext));
    kontext.Binde(*roller, MaxHeightProperty, MaxDropDownHeightProperty);
    kontext.Teil(u"PART_Liste", flaeche)->SetChild(roller);
    auto popup = kontext.Teil(u"PART_Popup", Neu<Popup>());
    popup->SetChild(flaeche);
    popup->SetStaysOpen(false);
    popup->Schrumpft = true;
    popup->SetPlacementTarget(&kontext.Ziel());
    return popup;
}

ControlTemplate* ComboBox::StandardVorlage() const {
    // One template serves all boxes that use it, so the function must take what belongs to a
    // single box from the context.
    static const auto vorlage = ControlTemplate::Fuer<ComboBox>([](ComboBox&, VorlagenKontext& kontext) {
        auto box = Box(kontext);
        kontext.Binde(*box, Border::BackgroundProperty, BackgroundProperty);
        kontext.Binde(*box, Border::BorderBrushProperty, BorderBrushProperty);
        kontext.Binde(*box, Border::BorderThicknessProperty, BorderThicknessProperty);
        kontext.Binde(*box, Border::CornerRadiusProperty, CornerRadiusProperty);
        auto wurzel = Neu<Layout::Grid>();
        wurzel->FuegeHinzu(box);
        wurzel->FuegeHinzu(Klappe(kontext, Border::Fuer(kontext)));
        return wurzel;
    });
    return vorlage.get();
}

void ComboBox::OnApplyTemplate() {
    // The old parts are let go first: the old popup must no longer report to this box, and the
    // field must leave its old host before it goes into a new one.
    if (popup_)
        popup_->Closed -= {this, &ComboBox::PopupZu};
    if (host_ && feld_)
        host_->SetChild(anzeige_);
    popup_ = GetTemplateChild<Popup>(u"PART_Popup");
    host_ = GetTemplateChild<Border>(u"PART_EditierHost");
    // Read before SetzeFeldEin, which puts the field in the place of the display.
    anzeige_ = host_ ? host_->Child() : nullptr;
    SetzeFeldEin();
    if (popup_) {
        popup_->Closed += {this, &ComboBox::PopupZu};
        // When the template changes while the list is open, the new popup opens at once.
        popup_->SetIsOpen(IsDropDownOpen());
    }
}

// The list drops down ---------------------------------------------------------------------------------

void ComboBox::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Selector::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty && !IsEnabled())
        SetIsDropDownOpen(false);
}

void ComboBox::OffenGeaendert() {
    const bool offen = IsDropDownOpen();
    Automation::AutomationBeobachtung::Geaendert(this);
    if (auto* liste = offen ? GetTemplateChild<FrameworkElement>(u"PART_Liste") : nullptr)
        liste->SetMinWidth(ActualWidth());
    // Opening starts the mark at the selected item. Closing clears it with -1, so whoever needs
    // the mark must read it before.
    Hebe(offen ? SelectedIndex() : -1);
    if (popup_) {
        popup_->SetDurchlass(offen && StaysOpenOnEdit() ? feld_.get() : nullptr);
        popup_->SetIsOpen(offen);
    }
    (offen ? DropDownOpened : DropDownClosed)(*this);
}

UIElement* ComboBox::Hervorgehobener() const {
    return hervorgehoben_ >= 0 ? ItemContainerGenerator.ContainerFromIndex(hervorgehoben_) : nullptr;
}

void ComboBox::Markiere(int32_t index) {
    hervorgehoben_ = index;
    // The item is kept beside its index, so that OnItemsChanged can find it again when the index
    // no longer helps.
    hervorgehobener_ = index >= 0 && index < AnzeigeAnzahl() ? LiesElement(index) : nullptr;
    Automation::AutomationBeobachtung::Geaendert(this);
    // Goes over all containers, so that the former mark disappears in the same pass.
    FuerContainer([&](UIElement& container) {
        if (auto* eintrag = Als<ComboBoxItem>(&container))
            eintrag->SetIsHighlighted(index >= 0 &&
                                      ItemContainerGenerator.IndexFromContainer(container) == index);
    });
}

void ComboBox::Hebe(int32_t index) {
    // Marked first, so that a container made by the scrolling gets its mark in
    // PrepareContainerForItemOverride.
    Markiere(index);
    BringIndexIntoView(index);
}

/// Enter takes the item that the user has gone to, also when others have come or gone above it.
void ComboBox::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Selector::OnItemsChanged(e);
    if (!IsDropDownOpen())
        return;
    // Danach carries the index across the change. Where that isn't possible, the remembered item
    // is looked up, and when it is gone, the selected one is marked.
    if (e.Passt())
        return Markiere(Danach(e, hervorgehoben_));
    const int32_t jetzt = IndexInAnzeige(hervorgehobener_);
    Markiere(jetzt >= 0 ? jetzt : SelectedIndex());
}

void ComboBox::WaehleIndex(int32_t index) {
    // An index of -1 changes nothing, so Enter without a mark only closes the list.
    if (index >= 0 && index < AnzeigeAnzahl())
        Auswahl.Waehle(LiesElement(index), index);
}

void ComboBox::Gehe(int32_t index) {
    if (IsDropDownOpen())
        Hebe(index);
    else
        WaehleIndex(index);
}

void ComboBox::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t letzter = AnzeigeAnzahl() - 1, bezug = Bezug();
    const bool offen = IsDropDownOpen(), pfeil = e.Key == Key::Up || e.Key == Key::Down;
    // Taken for granted here and withdrawn in the last branch, so that Escape on a closed list,
    // for instance, goes on to others.
    e.Handled = true;
    // Comes before the plain arrows, because Alt with an arrow would otherwise move instead of
    // opening or closing.
    if ((e.Key == Key::F4 && e.Modifikatoren == ModifierKeys::None) ||
        (pfeil && Hat(e.Modifikatoren, ModifierKeys::Alt))) {
        SetIsDropDownOpen(!offen);
    } else if (offen && (e.Key == Key::Escape || e.Key == Key::Tab)) {
        SetIsDropDownOpen(false);
        // Tab closes the list but stays unhandled, so that it can still move the focus.
        e.Handled = e.Key == Key::Escape;
    } else if (offen && e.Key == Key::Enter) {
        // Before the closing, which sets hervorgehoben_ to -1.
        WaehleIndex(hervorgehoben_);
        SetIsDropDownOpen(false);
    } else if (pfeil && letzter >= 0) {
        // With 5 items and the last as reference, Down gives min(4, 5) = 4 and stays there. A
        // reference of -1 leads to 0 in both directions. The last argument is the direction in
        // which the search goes on.
        Gehe(e.Key == Key::Up ? Waehlbar::Ab(*this, std::max(0, bezug - 1), -1)
                              : Waehlbar::Ab(*this, std::min(letzter, bezug + 1), 1));
    } else if ((e.Key == Key::Home || e.Key == Key::End) && letzter >= 0) {
        Gehe(e.Key == Key::Home ? Waehlbar::Ab(*this, 0, 1) : Waehlbar::Ab(*this, letzter, -1));
    } else {
        e.Handled = false;
    }
}

void ComboBox::BeiText(Eingabe::TextInputEventArgs& e) {
    if (IsEditable())
        return;
    if (const int32_t index = tippsuche_.Finde(e, *this, Bezug(), Textergaenzung::MaxSuche); index >= 0) {
        e.Handled = true;
        Gehe(index);
    }
}

void ComboBox::BeimDruck(Eingabe::PointerEventArgs& e) {
    const auto* klappe = popup_ ? popup_->Child() : nullptr;
    // A press inside the list is no press on the box; it would close the list before an item or
    // the scroll bar could use it.
    if (e.GeaenderteTaste != ZeigerTasten::Links || (klappe && klappe->Enthaelt(e.Source)))
        return;
    e.Handled = true;
    if (feld_)
        FokussiereFeld();
    else
        Focus();
    SetIsDropDownOpen(!IsDropDownOpen());
}

void ComboBox::VorDruck(Eingabe::PointerEventArgs& e) {
    // Done in the preview, so that the list closes before the field itself gets the press.
    if (IsDropDownOpen() && !StaysOpenOnEdit() && feld_ && feld_->Enthaelt(e.Source))
        SetIsDropDownOpen(false);
}

void ComboBox::BeimFokus(RoutedEventArgs& e) {
    // Events from the field arrive here as well. Only the focus of the box itself is passed on, or
    // the field would be asked again and again.
    if (e.Source == this && feld_)
        FokussiereFeld();
}

void ComboBox::OhneFokus(RoutedEventArgs& e) {
    // In an editable box, the focus moves from the box to its field, which must not close the
    // list.
    if (e.Source == this && !feld_)
        SetIsDropDownOpen(false);
}

// The field ----------------------------------------------------------------------------------------------

template <typename F>
void ComboBox::Unter(bool& flagge, F&& schritt) {
    // Puts back the earlier value and not false, so that an inner step doesn't lift the guard of
    // an outer one.
    const bool vorher = std::exchange(flagge, true);
    Endlich(schritt, [&] { flagge = vorher; });
}

void ComboBox::EditierbarGeaendert() {
    // Asked first, because the field that has the focus may be dropped below.
    const bool hatteFokus = IsFocused() || (feld_ && feld_->IsFocused());
    Automation::AutomationBeobachtung::Geaendert(this);
    if (IsEditable()) {
        feld_ = Neu<Bearbeitungsfeld>(*this);
        FeldGeaendert();
        // Under the flag, TextGetippt doesn't take this for typing.
        Unter(schreibtFeld_, [&] { feld_->SetText(Text()); });
        // Set and cleared at the rank of the theme, so that a value of another rank is left alone.
        SetValue(IsTabStopProperty, false, Vorrang::Theme); // the field is one
        SetzeFeldEin();
        if (hatteFokus)
            FokussiereFeld();
        return;
    }
    // Dropped before Focus() below, so that BeimFokus leaves the focus with the box.
    feld_ = nullptr;
    if (host_)
        host_->SetChild(anzeige_);
    ClearValue(IsTabStopProperty, Vorrang::Theme);
    if (hatteFokus)
        Focus();
}

void ComboBox::FeldGeaendert() {
    if (!feld_)
        return;
    feld_->SetIsReadOnly(IsReadOnly());
    feld_->SetPlaceholderText(PlaceholderText());
}

void ComboBox::SetzeFeldEin() {
    // Template and field come in either order; the later of OnApplyTemplate and
    // EditierbarGeaendert finds both.
    if (!host_ || !feld_)
        return;
    feld_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    host_->SetChild(feld_);
}

void ComboBox::FokussiereFeld() {
    // Needs a field. When it can't take the focus yet, ArrangeOverride tries again after the next
    // layout.
    feldFokusOffen_ = !feld_->Focus();
    if (feldFokusOffen_)
        InvalidateArrange();
}

Size ComboBox::ArrangeOverride(Size endgueltig) {
    const Size groesse = Selector::ArrangeOverride(endgueltig);
    // Cleared before the attempt, so that there is one retry and no endless chain of layouts.
    if (std::exchange(feldFokusOffen_, false) && feld_)
        feld_->Focus();
    return groesse;
}

void ComboBox::OnSelectionChanged(const SelectionChangedEventArgs&) {
    // Ends the subscription to the previous item, whose content would otherwise still refresh the
    // box.
    if (inhalt_)
        inhalt_->Dispose();
    auto* control = Als<ContentControl>(Ref<Objekt>(SelectedItem()));
    inhalt_ = control ? control->Abonniere(ContentControl::ContentProperty,
                                           Rueckruf<>(this, &ComboBox::GewaehlterGeaendert))
                      : nullptr;
    GewaehlterGeaendert();
}

void ComboBox::GewaehlterGeaendert() {
    const Ref<Objekt> element = SelectedItem();
    auto* control = Als<ContentControl>(element);
    const Ref<Objekt> inhalt = control ? control->Content() : element.get();
    // An element has one parent, here its item in the list, so the box can't display it as well.
    // Text still gets what TextVon makes of the item.
    SetSelectionBoxItem(Als<UIElement>(inhalt) ? nullptr : inhalt.get());
    AuswahlZumText();
}

void ComboBox::AuswahlZumText() {
    // Text that has just selected the item stays as it was typed, and an editable box may hold
    // text that no item has. Writing here would overwrite both.
    if (waehltVomText_ || (IsEditable() && !SelectedItem()))
        return;
    const std::u16string text = Textergaenzung::TextVon(SelectedItem());
    Unter(schreibtText_, [&] { SetText(text); });
    if (feld_)
        Unter(schreibtFeld_, [&] {
            feld_->SetText(text);
            feld_->SelectAll();
        });
}

void ComboBox::TextGesetzt() {
    if (schreibtText_)
        return;
    if (feld_)
        Unter(schreibtFeld_, [&] { feld_->SetText(Text()); });
    // Text set from outside selects only an item that equals it. With none, -1 clears the
    // selection, and the text stays.
    WaehleVomText(IsTextSearchEnabled() ? Textergaenzung::SucheGleich(Anzeige(), Text()) : -1);
}

/// Completed text is written as the item has it. Where no item begins like that any more, the user's own
/// letters come back; what he has accepted stays.
void ComboBox::MerkeWortlaut(const std::u16string& text, int32_t ort, bool passt) {
    // wortlaut_ holds the letters as the user typed them. After "b" is completed to "Berlin", an
    // "e" over the selected rest gives "Be" at place 1, and wortlaut_ becomes "be". An "x" then
    // gives "Bex"; when no item fits, the field gets "bex" back.
    const size_t laenge = wortlaut_.size();
    // A change at another place, such as a letter after the whole of "Berlin", means that the
    // completion was accepted, and the text counts as it stands.
    const bool gehtWeiter = size_t(ort) == laenge && Textergaenzung::BeginntMit(text, wortlaut_, false);
    const std::u16string eigener = gehtWeiter ? wortlaut_ + text.substr(laenge) : text;
    wortlaut_ = passt ? eigener : u"";
    if (passt || eigener == text)
        return;
    // The user's wording is as long as the text it replaces, so the caret still fits.
    const int32_t caret = feld_->Puffer().Caret();
    Unter(schreibtFeld_, [&] {
        feld_->SetText(eigener);
        feld_->Select(caret, 0);
    });
}

void ComboBox::TextGetippt(bool eingefuegt, int32_t ort) {
    if (schreibtFeld_)
        return;
    const std::u16string getippt(feld_->Text());
    const int32_t index =
        IsTextSearchEnabled() ? Textergaenzung::Suche(Anzeige(), getippt, IsTextSearchCaseSensitive()) : -1;
    MerkeWortlaut(getippt, ort, index >= 0);
    // Completes only after an insertion at the end. Otherwise, Backspace would bring back at once
    // what it has deleted.
    if (index >= 0 && eingefuegt && feld_->Puffer().Caret() == int32_t(getippt.size()))
        if (const std::u16string ganz = Textergaenzung::TextVon(LiesElement(index));
            ganz.size() > getippt.size())
            Unter(schreibtFeld_, [&] {
                feld_->SetText(ganz);
                // For "be" and "Berlin" this selects 4 letters from place 2, so that the next key
                // types over them.
                feld_->Select(int32_t(getippt.size()), int32_t(ganz.size() - getippt.size()));
            });
    // Text takes what the field shows now, completion included, and does so before the selection
    // changes, so that handlers of the selection find the new text.
    Unter(schreibtText_, [&] { SetText(feld_->Text()); });
    WaehleVomText(index);
}

void ComboBox::WaehleVomText(int32_t index) {
    if (SelectedIndex() == index)
        return;
    // The flag keeps AuswahlZumText from writing the item's text over the user's. An index of -1
    // clears the selection.
    Unter(waehltVomText_, [&] { SetSelectedIndex(index); });
    if (IsDropDownOpen())
        Hebe(index);
}

} // namespace Tervan::UI::Controls
