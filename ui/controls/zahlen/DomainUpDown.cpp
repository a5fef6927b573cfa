/*
 * Keeps a selected index into a list of items in step with a text field and a spinner. Typed text
 * reaches the index through Uebernimm, on Enter, when the field loses the focus and before a step;
 * every change of the index goes through BegrenzeStelle and then StelleGewechselt, which writes
 * the text back, opens or closes the spin directions and raises SelectedItemChanged. Changes of
 * the list come in through EintraegeGeaendert, which moves the index so that the same item stays
 * selected where it can. The automation peer uses the same paths.
 */
#include "ui/controls/zahlen/DomainUpDown.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/ButtonSpinner.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Automation::Peers {

/// The item as a text, and its place as a number.
class DomainUpDownAutomationPeer final
    : public PeerFuer<Controls::DomainUpDown, Provider::IValueProvider, Provider::IRangeValueProvider> {
    TERVAN_KLASSE(DomainUpDownAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string ValueText() const override { return Element().Text(); }
    bool IsTextReadOnly() const override { return IsReadOnly(); }
    void SetValueText(std::u16string_view text) override {
        PruefeSchreibbar();
        // Goes the way of typed text: into the field, then through Uebernimm. The beginning of an
        // item is therefore enough, and a text that no item begins with leaves the selection as it
        // is.
        if (auto* feld = Element().template GetTemplateChild<Controls::TextBox>(u"PART_Text")) {
            feld->SetText(std::u16string(text));
            Element().Uebernimm();
        }
    }
    double Value() const override { return Element().SelectedIndex(); }
    double Minimum() const override { return 0; }
    double Maximum() const override { return Element().Items().Count() - 1; }
    double SmallChange() const override { return 1; }
    double LargeChange() const override { return 1; }
    bool IsReadOnly() const override { return Element().ReadOnly() || !Element().IsEnabled(); }
    void SetValue(double wert) override {
        PruefeSchreibbar();
        // Written as a negation so that NaN fails, too. An empty list has a Maximum of -1 and
        // refuses every value. A fraction is cut off below: 1.7 selects item 1.
        if (!(wert >= 0 && wert <= Maximum()))
            throw ArgumentOutOfRangeException(
                u"value", u"Die Stelle liegt nicht zwischen 0 und der Zahl der Einträge − 1.",
                WertText(wert));
        Element().SetSelectedIndex(int32_t(wert));
    }

private:
    void PruefeSchreibbar() const {
        if (Aktives(u"Wert setzen").ReadOnly())
            throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist nur lesbar.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

// The items -----------------------------------------------------------------------------------------

namespace {

// Bounds how many items one key press or one commit looks at, in Suche as well as in BeiBuchstabe.
constexpr int32_t MaxSuche = 100'000;

bool Vor(const Ref<Objekt>& a, const Ref<Objekt>& b) {
    return Vergleiche(DomainUpDown::Anzeige(a), DomainUpDown::Anzeige(b), GrossKlein::Egal) < 0;
}

} // namespace

void DomainUpDownItemCollection::Insert(int32_t index, const Objektgabe& wert) {
    const Ref<Objekt> neues = wert;
    const Ref<DomainUpDown> besitzer = besitzer_.Hole();
    // While sorted, the given index is ignored: inserting "b" at 0 into "a", "c" puts it at 1.
    // upper_bound places it behind items with an equal text, and needs a list already ordered by
    // Vor; Sortiere brings it into that order when Sorted is switched on.
    if (besitzer && besitzer->Sorted())
        index = int32_t(std::upper_bound(elemente_.begin(), elemente_.end(), neues, Vor) - elemente_.begin());
    ObservableCollection::Insert(index, neues);
}

void DomainUpDownItemCollection::Sortiere() {
    PruefeSchreiben();
    // Stable, so items that differ only in case keep their order among themselves. The list is
    // reordered in place and reported once, not item by item.
    std::stable_sort(elemente_.begin(), elemente_.end(), Vor);
    Melde({});
}

/// A collection change moves the selection along; only when another item is selected then, that is news.
void DomainUpDown::EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
    const int32_t s = SelectedIndex();
    int32_t neu = s;
    const int32_t weg = int32_t(e.OldItems.size()), n = e.OldStartingIndex;
    // Adding one item at 0 moves index 2 to 3. Removing two items from 1 on leaves index 0 alone,
    // turns 2 into -1 because that item is gone, and moves 4 to 2. A replaced item loses the
    // selection, its neighbours keep theirs. Any other change says nothing about places, so the
    // item last reported is looked up again.
    if (e.Action == NotifyCollectionChangedAction::Add && e.NewStartingIndex >= 0)
        neu = s < e.NewStartingIndex ? s : s + int32_t(e.NewItems.size());
    else if ((e.Action == NotifyCollectionChangedAction::Remove ||
              e.Action == NotifyCollectionChangedAction::Replace) &&
             n >= 0)
        neu = s < n ? s : s < n + weg ? -1 : e.Action == NotifyCollectionChangedAction::Remove ? s - weg : s;
    else
        neu = gemeldetes_ ? items_->IndexOf(gemeldetes_) : -1;
    // Tells StelleGewechselt that the index follows the list. A listener may change the list again
    // from inside, so the earlier value is put back instead of false.
    const bool vorher = std::exchange(folgtListe_, true);
    Endlich([&] { SetSelectedIndex(s < 0 ? -1 : neu); }, [&] { folgtListe_ = vorher; });
    // Needed even if the index stayed: with the last of three items selected, a fourth one opens
    // the way down without moving the index.
    SperreEnden();
}

// The control -----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DomainUpDown, SelectedIndexProperty, .DefaultValue = -1,
                 .Changed = &DomainUpDown::StelleGewechselt, .Coerce = &DomainUpDown::BegrenzeStelle);
TERVAN_DEFINIERE(DomainUpDown, WrapProperty, .Changed = &DomainUpDown::SperreEnden);
TERVAN_DEFINIERE(DomainUpDown, SortedProperty, .Changed = &DomainUpDown::SortierungGeaendert);
TERVAN_DEFINIERE(DomainUpDown, ReadOnlyProperty, .Changed = &DomainUpDown::NurLesbarGeaendert);

void DomainUpDown::RichteKlasseEin() {
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the field is one
    Spinner::SpinEvent.RegisterClassHandler(Klasse(), &DomainUpDown::Gedreht);
    KeyDownEvent.RegisterClassHandler(Klasse(), &DomainUpDown::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &DomainUpDown::BeiBuchstabe, true);
    GotFocusEvent.RegisterClassHandler(Klasse(), &DomainUpDown::FokusGewechselt);
    LostFocusEvent.RegisterClassHandler(Klasse(), &DomainUpDown::FokusGewechselt, true);
}

void DomainUpDown::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Drehfeld);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen);
    items_->CollectionChanged += Rueckruf<IEnumerable&, const NotifyCollectionChangedEventArgs&>(
        this, &DomainUpDown::EintraegeGeaendert);
}

Ref<Automation::Peers::AutomationPeer> DomainUpDown::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DomainUpDownAutomationPeer>(*this);
}

TextBox* DomainUpDown::Feld() const { return GetTemplateChild<TextBox>(u"PART_Text"); }

void DomainUpDown::OnApplyTemplate() {
    NurLesbarGeaendert();
    if (auto* feld = Feld())
        feld->SetText(text_);
    SperreEnden();
}

/// The field has the keyboard as soon as there is one.
Size DomainUpDown::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    // The focus can arrive before the template does; FokusGewechselt finds no field then, and it
    // is passed on here.
    if (auto* feld = IsFocused() ? Feld() : nullptr)
        feld->Focus();
    return groesse;
}

void DomainUpDown::NurLesbarGeaendert() {
    if (auto* feld = Feld())
        feld->SetIsReadOnly(ReadOnly());
}
void DomainUpDown::SortierungGeaendert() {
    if (Sorted())
        items_->Sortiere();
}

int32_t DomainUpDown::BegrenzeStelle(int32_t stelle) const {
    // An index out of range is not moved to the nearest end: with three items, 3 becomes -1.
    return stelle >= 0 && stelle < items_->Count() ? stelle : -1;
}

Ref<Objekt> DomainUpDown::SelectedItem() const {
    return SelectedIndex() < 0 ? nullptr : items_->Item(SelectedIndex());
}

std::u16string DomainUpDown::Text() const {
    auto* feld = Feld();
    return feld ? std::u16string(feld->Text()) : text_;
}

void DomainUpDown::Zeige() {
    // Without a selection the text stays as it stands, so what was typed or last shown isn't wiped
    // out.
    text_ = SelectedIndex() < 0 ? Text() : Anzeige(SelectedItem());
    if (auto* feld = Feld())
        feld->SetText(text_);
}

void DomainUpDown::StelleGewechselt() {
    const Ref<Objekt> neues = SelectedItem();
    // The remembered item is replaced in any case. If the list merely shifted the same item, there
    // is no news, and returning here also spares text that is just being typed.
    if (std::exchange(gemeldetes_, neues) == neues && folgtListe_)
        return;
    Zeige();
    SperreEnden();
    SelectedItemChanged(*this);
}

void DomainUpDown::SperreEnden() {
    auto* spinner = GetTemplateChild<Spinner>(u"PART_Spinner");
    if (!spinner)
        return;
    using enum ValidSpinDirections;
    // Increase leads towards index 0. Of three items, index 0 leaves only Decrease open, and so
    // does -1, from where DownButton goes to 0. Wrap opens both ways unless the list is empty.
    const int32_t n = items_->Count(), s = SelectedIndex();
    spinner->SetValidSpinDirection(
        !n ? None : (Wrap() || s > 0 ? Increase : None) | (Wrap() || s < n - 1 ? Decrease : None));
}

// Steps and keys ----------------------------------------------------------------------------------------

void DomainUpDown::UpButton() {
    const int32_t n = items_->Count();
    // With Wrap, both index 0 and -1 lead to the last item.
    if (n && (SelectedIndex() > 0 || Wrap()))
        SetSelectedIndex(SelectedIndex() > 0 ? SelectedIndex() - 1 : n - 1);
}
void DomainUpDown::DownButton() {
    const int32_t n = items_->Count();
    if (n && (SelectedIndex() < n - 1 || Wrap()))
        SetSelectedIndex(SelectedIndex() < n - 1 ? SelectedIndex() + 1 : 0);
}

void DomainUpDown::Gedreht(SpinEventArgs& e) {
    // Spin bubbles, so one from a spinner nested deeper could arrive here as well.
    if (!e.Source || e.Source != GetTemplateChild<Spinner>(u"PART_Spinner"))
        return;
    e.Handled = true;
    // Typed text counts before the step: with "Apfel" selected out of "Apfel", "Birne", "Citrone",
    // typing "Bi" and stepping down first selects "Birne" and ends at "Citrone". A read-only field
    // skips this but still steps.
    if (!ReadOnly())
        Uebernimm();
    e.Direction == SpinDirection::Increase ? UpButton() : DownButton();
}

int32_t DomainUpDown::Suche(std::u16string_view anfang) const {
    for (int32_t i = 0, n = std::min(items_->Count(), MaxSuche); i < n && !anfang.empty(); i++)
        if (Beginnt(Anzeige(items_->Item(i)), anfang, GrossKlein::Egal))
            return i;
    return -1;
}

bool DomainUpDown::Uebernimm() {
    const std::u16string text = Text();
    // The selected item comes before the search. With "100" and "10" in the list and "10"
    // selected, Suche would find "100" first and change the selection.
    if (SelectedIndex() >= 0 && text == Anzeige(SelectedItem()))
        return true;
    const int32_t stelle = Suche(text);
    if (stelle < 0)
        return false;
    SetSelectedIndex(stelle);
    // If the item found was selected already, the index doesn't change and StelleGewechselt
    // doesn't run; the typed "Bi" is completed to "Birne" here.
    Zeige();
    return true;
}

void DomainUpDown::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Up and Down are absent because the inner ButtonSpinner turns them into Spin, which Gedreht
    // answers.
    if (e.Key != Key::Enter || e.Modifikatoren != Eingabe::ModifierKeys::None || e.Source != Feld())
        return;
    e.Handled = true;
    if (!ReadOnly())
        Uebernimm();
}

/// Pressed again and again, a letter goes through all items that begin with it.
void DomainUpDown::BeiBuchstabe(Eingabe::TextInputEventArgs& e) {
    const int32_t n = items_->Count();
    // A character above 0xFFFF doesn't fit into the single char16_t compared below.
    if (!ReadOnly() || e.Zeichen > 0xFFFF || (!IstBuchstabe(e.Zeichen) && !IstZiffer(e.Zeichen)))
        return;
    e.Handled = true;
    const char16_t zeichen = char16_t(e.Zeichen);
    // Starts behind the selection and comes back to it last: with three items and index 2, the
    // order is 0, 1, 2. From -1 it begins at 0. An empty list never enters the loop, so there is
    // no division by zero.
    for (int32_t k = 1; k <= std::min(n, MaxSuche); k++) {
        const int32_t i = (SelectedIndex() + k) % n;
        if (Beginnt(Anzeige(items_->Item(i)), {&zeichen, 1}, GrossKlein::Egal))
            return SetSelectedIndex(i);
    }
}

void DomainUpDown::FokusGewechselt(RoutedEventArgs& e) {
    auto* feld = Feld();
    if (!feld)
        return;
    // Serves both focus events. Focus on the control itself moves on to the field; a field that
    // has just lost it commits its text.
    if (IsFocused() && e.Source == this)
        feld->Focus();
    else if (e.Source == feld && !feld->IsFocused() && !ReadOnly())
        Uebernimm();
}

} // namespace Tervan::UI::Controls
