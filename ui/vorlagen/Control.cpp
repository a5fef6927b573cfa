#include "ui/vorlagen/Control.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/VisualStateManager.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Control, BackgroundProperty, .Changed = &Control::InvalidateVisual);
TERVAN_DEFINIERE(Control, BorderBrushProperty, .Changed = &Control::InvalidateVisual);
TERVAN_DEFINIERE(Control, BorderThicknessProperty, .Changed = &Control::InvalidateMeasure,
                 .Validate = Border::IstRand);
TERVAN_DEFINIERE(Control, PaddingProperty, .Changed = &Control::InvalidateMeasure,
                 .Validate = Border::IstRand);
TERVAN_DEFINIERE(
    Control, CornerRadiusProperty, .Changed = &Control::InvalidateVisual,
    .Validate = [](UI::CornerRadius r) { return r.IstGueltig(); });
TERVAN_DEFINIERE(Control, HorizontalContentAlignmentProperty,
                 .DefaultValue = UI::HorizontalAlignment::Stretch, .Changed = &Control::InvalidateArrange,
                 .Validate = IstMitglied<UI::HorizontalAlignment>);
TERVAN_DEFINIERE(Control, VerticalContentAlignmentProperty, .DefaultValue = UI::VerticalAlignment::Stretch,
                 .Changed = &Control::InvalidateArrange, .Validate = IstMitglied<UI::VerticalAlignment>);
TERVAN_DEFINIERE(Control, TemplateProperty, .Changed = &Control::VorlageGeaendert);
TERVAN_DEFINIERE(Control, IsFocusVisiblePropertyKey);

void Control::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    GotFocusEvent.RegisterClassHandler(Klasse(), &Control::FokusGewechselt, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &Control::FokusGewechselt, true);
    PointerPressedEvent.RegisterClassHandler(
        Klasse(), [](Control& control, RoutedEventArgs&) { control.SetIsFocusVisible(false); }, true);
}

void Control::FokusGewechselt(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    SetIsFocusVisible(eingabe && eingabe->FokusElement() == this && eingabe->FokusPerTastatur());
}

Bedienzustand Control::Bedienzustand() const {
    using enum Controls::Bedienzustand;
    auto* gedrueckt = GedruecktEigenschaft();
    if (!IsEnabled())
        return Aus;
    return gedrueckt && GetValue(*gedrueckt) ? Gedrueckt : IsPointerOver() ? Ueber : Normal;
}

// The template ----------------------------------------------------------------------------

namespace {

/// On the root of a tree that its control has given up.
const TervanPropertyKey<bool> AbgeloestPropertyKey{Control::Klasse(), u"Abgeloest", {.Attached = true}};

} // namespace

bool Control::IstAbgeloest(const Visual& element) {
    return element.Oberstes().GetValue(AbgeloestPropertyKey.Property);
}

void Control::VorlageGeaendert() {
    vorlageOffen_ = true;
    InvalidateMeasure();
}

bool Control::ApplyTemplate() {
    PruefeZugriff();
    if (!std::exchange(vorlageOffen_, false))
        return false;
    SignalArgs::Bereich bereich;
    const bool hatteTeile = kontext_ != nullptr;
    EntferneVorlage();
    const Ref<ControlTemplate> vorlage = GeltendeVorlage();
    Sammler fehler;
    bool ueberholt = false;
    SignalArgs::Versuche(fehler, [&] { ueberholt = vorlage && !Baue(*vorlage); });
    if (ueberholt)
        return true;
    // Without a new tree, the control still has to forget the parts of the last one.
    vergisstTeile_ = !kontext_ && hatteTeile;
    if (kontext_ || vergisstTeile_)
        SignalArgs::Versuche(fehler, [&] { OnApplyTemplate(); });
    vergisstTeile_ = false;
    fehler.Wirf();
    hatZustaende_ = VisualStateManager::NachVorlage(*this);
    return true;
}

/// What a theme has for a base class does not replace the look that a class brings itself.
ControlTemplate* Control::GeltendeVorlage() const {
    ControlTemplate *gesetzte = Template(), *eigene = StandardVorlage();
    const bool vomTheme = gesetzte && Entscheidet(TemplateProperty, Vorrang::Theme);
    if (gesetzte && !(vomTheme && eigene && &eigene->TargetType() != &gesetzte->TargetType() &&
                      eigene->TargetType().IstEin(gesetzte->TargetType())))
        return gesetzte;
    return eigene;
}

/// False when the template's own code has brought another one meanwhile, which stands already.
bool Control::Baue(ControlTemplate& vorlage) {
    if (!GetType().IstEin(vorlage.TargetType()))
        throw InvalidOperationException(Formatiere(u"Die Vorlage für {0} passt nicht auf {1}.",
                                                   vorlage.TargetType().Name(), GetType().Name()));
    const auto kontext = Neu<VorlagenKontext>(*this, vorlage);
    kontext_ = kontext;
    HoereMit();
    try {
        Ref<UIElement> wurzel = vorlage.Baue(*this, *kontext);
        if (kontext_ == kontext)
            TauscheKind(wurzel_, wurzel);
        if (kontext_ == kontext && wurzel_)
            kontext->SchliesseAb();
    } catch (...) {
        if (kontext_ == kontext) {
            EntferneVorlage();
            throw;
        }
    }
    return kontext_ == kontext;
}

void Control::EntferneVorlage() {
    if (Ref<VorlagenKontext> kontext = std::exchange(kontext_, nullptr))
        kontext->Loese();
    if (Ref<UIElement> wurzel = wurzel_) {
        TauscheKind(wurzel_, nullptr);
        wurzel->SetValue(AbgeloestPropertyKey, true);
    }
}

UIElement* Control::FindeTeil(std::u16string_view name) const {
    if (IstLeer(name))
        throw ArgumentException(u"Ein Teil braucht einen Namen.", u"name");
    return kontext_ ? kontext_->FindeTeil(name) : nullptr;
}

void Control::MeldeFehlendenTeil(std::u16string_view name, const UIElement* gefunden,
                                 const Typ& erwartet) const {
    if (vergisstTeile_)
        return;
    auto fehler = std::make_exception_ptr(InvalidOperationException(
        gefunden ? Formatiere(u"Der Teil „{0}“ der Vorlage von {1} ist ein {2}, erwartet war {3}.", name,
                              GetType().Name(), gefunden->GetType().Name(), erwartet.Name())
                 : Formatiere(u"Die Vorlage von {0} hat keinen Teil „{1}“.", GetType().Name(), name)));
    if (!Anwendung::MeldeAusnahme(fehler))
        std::rethrow_exception(fehler);
}

void Control::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    FrameworkElement::EigenschaftGeaendert(eigenschaft);
    // Peers answer by many properties that change nothing to be seen.
    UI::Automation::AutomationBeobachtung::Geaendert(this, UI::Automation::Anlass::Bild);
    if (kontext_ && !LiestStile())
        kontext_->Geaendert(eigenschaft);
    if (hatZustaende_)
        VisualStateManager::Folge(*this, eigenschaft);
}

void Control::OnRessourcenGeaendert() {
    FrameworkElement::OnRessourcenGeaendert();
    if (Ref<VorlagenKontext> kontext = kontext_)
        kontext->RechneNeu(true);
    if (hatZustaende_)
        VisualStateManager::LiesNeu(*this);
}

// Layout ------------------------------------------------------------------------------------

bool Control::HitTestCore(Point lokal) { return !wurzel_ && FrameworkElement::HitTestCore(lokal); }

Size Control::MeasureOverride(Size verfuegbar) {
    constexpr int hoechstens = 8;
    for (int i = 0; i < hoechstens && ApplyTemplate(); i++) { // the parts of one may ask for another
    }
    return FrameworkElement::MeasureOverride(verfuegbar);
}

} // namespace Tervan::UI::Controls
