/*
 * Edits a double as formatted text, with NaN for an empty box. Text typed into PART_Text becomes a
 * value in Uebernimm, which runs on Enter, when the field loses the focus and before each step;
 * keys, wheel and arrow buttons all step through Schritt. BegrenzeWert limits what is set, and
 * WertGeaendert writes the formatted value back and raises ValueChanged. Formatiert is the measure
 * for whether somebody has typed: as long as the field shows exactly that, there is nothing to
 * commit or to undo.
 */
#include "ui/controls/zahlen/NumberBox.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "basis/zahlen/Zahlformat.h"
#include "ui/controls/knoepfe/RepeatButton.h"
#include "ui/controls/rollen/RangeBaseAutomationPeer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/Rechner.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Automation::Peers {

class NumberBoxAutomationPeer final : public BereichAutomationPeer<Controls::NumberBox> {
    TERVAN_KLASSE(NumberBoxAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using BereichAutomationPeer::BereichAutomationPeer;
    std::u16string GetName() const override {
        const std::u16string name = BereichAutomationPeer::GetName();
        // A name of its own wins; the header stands in when there is none.
        return name.empty() ? Element().Header() : name;
    }
    void SetValue(double wert) override { Aktives(u"Wert setzen").SetValue(wert); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Layout::Dock;
using Layout::DockPanel;
using Placement = NumberBoxSpinButtonPlacementMode;

namespace {

// As a limit this means "none": it is the default of Maximum and, negated, of Minimum, and Schritt
// tests for it before wrapping.
constexpr double Groesste = std::numeric_limits<double>::max();
bool IstZahl(double wert) { return !std::isnan(wert); }

} // namespace

TERVAN_DEFINIERE(NumberBox, ValueProperty, .DefaultValue = Unbestimmt, .Changed = &NumberBox::WertGeaendert,
                 .Coerce = &NumberBox::BegrenzeWert);
TERVAN_DEFINIERE(NumberBox, MinimumProperty, .DefaultValue = -Groesste,
                 .Changed = &NumberBox::GrenzenGeaendert, .Validate = IstZahl);
TERVAN_DEFINIERE(NumberBox, MaximumProperty, .DefaultValue = Groesste,
                 .Changed = &NumberBox::GrenzenGeaendert, .Validate = IstZahl);
TERVAN_DEFINIERE(NumberBox, SmallChangeProperty, .DefaultValue = 1, .Validate = IstLaenge);
TERVAN_DEFINIERE(NumberBox, LargeChangeProperty, .DefaultValue = 10, .Validate = IstLaenge);
TERVAN_DEFINIERE(NumberBox, HeaderProperty, .Changed = &NumberBox::KopfGeaendert);
TERVAN_DEFINIERE(NumberBox, PlaceholderTextProperty, .Changed = &NumberBox::Aktualisiere);
// An empty format counts as "G". A new format rewrites the text only; the value stays.
TERVAN_DEFINIERE(
    NumberBox, NumberFormatProperty, .DefaultValue = u"G", .Changed = &NumberBox::ZeigeWert,
    .Coerce = [](const std::u16string& format) { return format.empty() ? std::u16string(u"G") : format; });
TERVAN_DEFINIERE(NumberBox, AcceptsExpressionProperty);
TERVAN_DEFINIERE(NumberBox, IsWrapEnabledProperty);
TERVAN_DEFINIERE(NumberBox, SpinButtonPlacementModeProperty, .Changed = &NumberBox::Aktualisiere,
                 .Validate = IstMitglied<Placement>);
TERVAN_DEFINIERE(NumberBox, ValidationModeProperty, .Validate = IstMitglied<NumberBoxValidationMode>);

void NumberBox::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // the field has it
    KeyDownEvent.RegisterClassHandler(Klasse(), &NumberBox::BeiTaste);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &NumberBox::BeimRad);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &NumberBox::BeimKlick);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &NumberBox::BeimDruck, true);
    GotFocusEvent.RegisterClassHandler(Klasse(), &NumberBox::FokusGewechselt, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &NumberBox::FokusGewechselt, true);
}

void NumberBox::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Drehfeld);
}

Ref<Automation::Peers::AutomationPeer> NumberBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::NumberBoxAutomationPeer>(*this);
}

// Look ----------------------------------------------------------------------------------------------

namespace {

Ref<RepeatButton> Pfeil(VorlagenKontext& kontext, const char16_t* name, Symbole::Symbol symbol,
                        Standardtext text) {
    auto knopf = kontext.Teil(name, Neu<RepeatButton>());
    knopf->SetContent(PathIcon::Mit(symbol, 10));
    // Clicking an arrow must not take the focus from the field, as losing it commits the text and
    // hides the arrows in Compact mode.
    knopf->SetFocusable(false);
    knopf->SetWidth(28);
    knopf->SetMargin({4, 0, 0, 0});
    knopf->SetPadding({});
    knopf->Automation().SetName(Standardtexte::Text(text));
    return knopf;
}

} // namespace

ControlTemplate* NumberBox::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<NumberBox>([](NumberBox&, VorlagenKontext& kontext) {
        auto kopf = kontext.Teil(u"PART_Kopf", Neu<TextBlock>());
        kopf->SetMargin({0, 0, 0, 4});
        DockPanel::SetDock(*kopf, Dock::Top);

        // Both arrows sit in one panel so that Aktualisiere can show or hide them together.
        auto knoepfe = kontext.Teil(u"PART_Knoepfe", Neu<Layout::StackPanel>());
        knoepfe->SetOrientation(Layout::Orientation::Horizontal);
        knoepfe->FuegeHinzu(Pfeil(kontext, u"PART_Hoch", Symbole::ChevronOben(), Standardtext::Erhoehen));
        knoepfe->FuegeHinzu(
            Pfeil(kontext, u"PART_Runter", Symbole::ChevronUnten(), Standardtext::Verringern));
        DockPanel::SetDock(*knoepfe, Dock::Right);

        // The order counts: the header takes the whole top, the arrows the right of what remains,
        // and the field the rest.
        auto wurzel = Neu<DockPanel>();
        wurzel->FuegeHinzu(kopf);
        wurzel->FuegeHinzu(knoepfe);
        wurzel->FuegeHinzu(kontext.Teil(u"PART_Text", Neu<TextBox>()));
        return wurzel;
    });
    return vorlage.get();
}

TextBox* NumberBox::Feld() const { return GetTemplateChild<TextBox>(u"PART_Text"); }

void NumberBox::OnApplyTemplate() {
    // Properties set before the template arrived found no parts to write to, so everything is
    // shown once now.
    ZeigeWert();
    Aktualisiere();
}

/// Names the box, unless the program has done so.
void NumberBox::KopfGeaendert(const std::u16string& alt, const std::u16string& neu) {
    // A name equal to the old header came from here, or both are empty. Going from "Preis" to
    // "Betrag" renames the box, but a name such as "Summe" stays.
    if (Automation().Name() == alt)
        Automation().SetName(neu);
    Aktualisiere();
}

void NumberBox::Aktualisiere() {
    if (auto* kopf = GetTemplateChild<TextBlock>(u"PART_Kopf")) {
        kopf->SetText(Header());
        kopf->SetVisibility(Header().empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    }
    if (auto* feld = Feld())
        feld->SetPlaceholderText(PlaceholderText());
    const auto wo = SpinButtonPlacementMode();
    // Compact shows the arrows only while the field has the focus, which is why FokusGewechselt
    // calls this method each time.
    if (auto* knoepfe = GetTemplateChild<FrameworkElement>(u"PART_Knoepfe"))
        knoepfe->SetVisibility(wo == Placement::Inline || (wo == Placement::Compact && HatFokus())
                                   ? UI::Visibility::Visible
                                   : UI::Visibility::Collapsed);
}

// Values ----------------------------------------------------------------------------------------------

double NumberBox::BegrenzeWert(double wert) const {
    // NaN is the empty box and passes no matter what the limits are.
    if (std::isnan(wert))
        return wert;
    // A Maximum below Minimum gives way: with 10 and 5 both ends are 10, so the range is never
    // upside down. The limits may be infinite, so the outer step keeps the value finite.
    return Begrenze(Begrenze(wert, Minimum(), std::max(Minimum(), Maximum())), -Groesste, Groesste);
}

std::u16string NumberBox::Formatiert() const {
    return std::isnan(Value()) ? u"" : ZahlText(Value(), NumberFormat(), Kultur::Aktuell());
}

std::u16string NumberBox::Text() const {
    auto* feld = Feld();
    return feld ? feld->Text() : Formatiert();
}

void NumberBox::ZeigeWert() {
    if (auto* feld = Feld())
        feld->ZeigeText(Formatiert());
}

void NumberBox::WertGeaendert(double alt, double neu) {
    // Field and help text come first, so a listener that reads Text() finds the new value.
    ZeigeWert();
    Automation().SetHelpText(Formatiert());
    ValueChanged(*this, {alt, neu});
}

/// Also what the format writes itself: groups, and the marks around the number.
std::optional<double> NumberBox::Lies(std::u16string_view text) const {
    const Kultur& kultur = Kultur::Aktuell();
    // A plain number, or an expression where allowed, is done here; the rest deals with text that
    // carries marks.
    if (const auto wert = AcceptsExpression() ? Rechne(text, kultur) : LiesZahl<double>(text, kultur))
        return wert;
    // Formatting 1 shows what the format puts around a number and how it scales. With "100 %" the
    // mark behind is "%" and the factor 100, so "50 %" is read as 50 and returned as 0.5.
    const std::u16string eins = ZahlText(1.0, NumberFormat(), kultur); // such as "1,00 km" or "100 %"
    // If the format writes no digits, the search returns npos, and substr would throw; the end of
    // the text is used instead.
    const size_t anfang = std::min(eins.find_first_of(u"0123456789"), eins.size());
    const size_t ende =
        std::min(eins.find_first_not_of(u"0123456789" + std::u16string(kultur.Dezimal), anfang), eins.size());
    const std::u16string_view ganz = eins, davor = Trimme(ganz.substr(0, anfang)),
                              danach = Trimme(ganz.substr(ende));

    text = Trimme(text);
    // The sign may stand before a mark, so it is taken off for the comparison and put back before
    // reading: "-50 %" becomes "-50" and then -0.5.
    const bool minus = text.starts_with(u'-');
    text.remove_prefix(minus);
    double faktor = 1;
    // The length test leaves at least one character between the marks and keeps them from sharing
    // any. Without the marks the factor stays 1.
    if (text.size() > davor.size() + danach.size() && text.starts_with(davor) && text.ends_with(danach)) {
        text = Trimme(text.substr(davor.size(), text.size() - davor.size() - danach.size()));
        faktor = LiesZahl<double>(ganz.substr(anfang, ende - anfang), kultur).value_or(1);
    }
    const auto wert = LiesZahl<double>((minus ? u"-" : u"") + OhneGruppen(text, kultur), kultur);
    // A format that shows 1 as 0 would give a factor of 0; then the text counts as unreadable
    // instead of being divided.
    return wert && faktor > 0 ? std::optional(*wert / faktor) : std::nullopt;
}

/// False when the field holds no number. What nobody has typed changes nothing: the field may show fewer
/// digits than the value has.
bool NumberBox::Uebernimm() {
    const std::u16string text = Text();
    // If 1.23456 is shown as "1.23", leaving the field must not turn the value into 1.23.
    if (text == Formatiert())
        return true;
    std::optional<double> wert = Unbestimmt;
    // A blank field is no error: it keeps the preset value and empties the box.
    if (!IstLeer(text))
        wert = Lies(text);
    // Infinity is refused like unreadable text. Unless the mode overwrites it, the faulty text
    // stays in the field for correction.
    if (!wert || std::isinf(*wert)) {
        if (ValidationMode() == NumberBoxValidationMode::InvalidInputOverwritten)
            ZeigeWert();
        return false;
    }
    SetValue(*wert);
    // Needed when the limits undo the change: at Maximum 10 and value 10, a typed "50" becomes 10
    // again, WertGeaendert doesn't run, and the field would still say 50.
    ZeigeWert();
    return true;
}

void NumberBox::Schritt(double weite) {
    // The step starts from what was typed: with value 3 and "7" in the field, Up leads to 8.
    // Unreadable text stops the step in Disabled mode; otherwise it starts from the old value.
    if (!Uebernimm() && ValidationMode() == NumberBoxValidationMode::Disabled)
        return;
    double ziel = (std::isnan(Value()) ? 0 : Value()) + weite;
    // Wrapping needs two real limits and lands on the opposite one without carrying the rest over:
    // in 0 to 10, 9 plus 3 gives 0, not 2. Without wrapping, BegrenzeWert makes it 10.
    if (IsWrapEnabled() && Minimum() > -Groesste && Maximum() < Groesste)
        ziel = ziel > Maximum() ? Minimum() : ziel < Minimum() ? Maximum() : ziel;
    SetValue(ziel);
    ZeigeWert();
}

// Input -------------------------------------------------------------------------------------------------

bool NumberBox::HatFokus() const {
    auto* feld = Feld();
    return feld && feld->IsFocused();
}

void NumberBox::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    switch (e.Key) {
    case Key::Enter:
        if (Text() == Formatiert())
            return; // nothing to commit: it may answer the dialog around
        // The key counts as handled even if the text can't be read, so a mistyped number doesn't
        // close the dialog around.
        Uebernimm();
        break;
    case Key::Escape:
        // With nothing typed, Escape goes on to whatever is around the box.
        if (Text() == Formatiert())
            return;
        ZeigeWert();
        break;
    case Key::Up:
        Schritt(SmallChange());
        break;
    case Key::Down:
        Schritt(-SmallChange());
        break;
    case Key::PageUp:
        Schritt(LargeChange());
        break;
    case Key::PageDown:
        Schritt(-LargeChange());
        break;
    default:
        return;
    }
    e.Handled = true;
}

void NumberBox::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    // Without the focus the wheel is left to a scrolling area around, so scrolling past doesn't
    // change the number.
    if (!HatFokus() || e.RadY == 0)
        return;
    e.Handled = true;
    Schritt(e.RadY > 0 ? SmallChange() : -SmallChange());
}

void NumberBox::BeimKlick(RoutedEventArgs& e) {
    const bool hoch = e.Source == GetTemplateChild<ButtonBase>(u"PART_Hoch");
    // Other buttons inside the box raise Click as well; theirs stays unhandled.
    if (!hoch && e.Source != GetTemplateChild<ButtonBase>(u"PART_Runter"))
        return;
    e.Handled = true;
    Schritt(hoch ? SmallChange() : -SmallChange());
}

/// Who presses an arrow types here, too. A finger doesn't: that would open the keyboard on the screen.
void NumberBox::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (auto* feld = Feld(); feld && Enthaelt(e.Source) && e.ZeigerArt != Eingabe::ZeigerArt::Touch)
        feld->Focus();
}

void NumberBox::FokusGewechselt(RoutedEventArgs&) {
    // Registered for gaining and losing the focus; only a field that no longer has it commits.
    if (!HatFokus())
        Uebernimm();
    Aktualisiere();
}

} // namespace Tervan::UI::Controls
