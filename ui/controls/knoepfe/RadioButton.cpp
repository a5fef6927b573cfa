#include "ui/controls/knoepfe/RadioButton.h"

#include "ui/core/Baumlauf.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Automation::Peers {

class RadioButtonAutomationPeer final
    : public PeerFuer<Controls::RadioButton, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(RadioButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override { return Controls::Inhaltsname(Element()); }
    AutomationZustand GetZustand() const override {
        const auto zustand = UIElementAutomationPeer::GetZustand();
        return IstGewaehlt() ? zustand | AutomationZustand::Ausgewaehlt : zustand;
    }
    UIElement* SelectionContainer() const override { return nullptr; }
    void Select() override { Aktives(u"Wählen").SetIsChecked(true); }
    void AddToSelection() override {
        if (!IstGewaehlt())
            throw InvalidOperationException(
                u"Ein Optionsfeld lässt sich nur wählen, nicht zur Auswahl hinzufügen.");
    }
    void RemoveFromSelection() override {
        if (IstGewaehlt())
            throw InvalidOperationException(
                u"Ein gewähltes Optionsfeld lässt sich nicht abwählen; ein anderes wählen.");
    }

private:
    bool IstGewaehlt() const { return Element().IsChecked() == true; }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;

TERVAN_DEFINIERE(RadioButton, GroupNameProperty, .Changed = &RadioButton::NameGeaendert);
TERVAN_DEFINIERE(RadioButtonGroup, GroupNameProperty, .Inherits = true, .Attached = true);

void RadioButton::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    KeyDownEvent.RegisterClassHandler(Klasse(), &RadioButton::BeiTaste);
    TeilbaumGeloest += NachAbgang;
}

void RadioButton::Aufbau() {
    ToggleButton::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Optionsfeld);
    HoereMit();
}

Ref<Automation::Peers::AutomationPeer> RadioButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::RadioButtonAutomationPeer>(*this);
}

// Groups --------------------------------------------------------------------------------------

std::u16string RadioButton::WirksamerName() const {
    return GroupName().empty() ? RadioButtonGroup::GetGroupName(*this) : GroupName();
}

RadioButton::Gruppe RadioButton::GruppeBei(Visual* imBaum, Visual* eltern, std::u16string_view name) {
    Gruppe gruppe;
    auto nimm = [&](Visual& v) {
        if (IstGenau<RadioButton>(&v) && static_cast<RadioButton&>(v).WirksamerName() == name)
            gruppe.push_back(static_cast<RadioButton*>(&v));
        return true;
    };
    if (!name.empty())
        Baumlauf(imBaum->Oberstes(), nimm);
    else if (eltern)
        for (Visual& kind : eltern->Kinder())
            nimm(kind);
    return gruppe;
}

RadioButton::Gruppe RadioButton::EigeneGruppe() {
    const std::u16string name = WirksamerName();
    return name.empty() && !VisualParent() ? Gruppe{this} : GruppeBei(this, VisualParent(), name);
}

void RadioButton::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ToggleButton::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty && IsChecked() == true)
        SetzeTabHalte(EigeneGruppe());
}

/// Tab leads to what is checked; where nothing is, or nothing that can have the focus, to each.
void RadioButton::SetzeTabHalte(const Gruppe& gruppe) {
    auto istGewaehlt = [](const RadioButton* knopf) {
        for (const Visual& ort : Aufwaerts(knopf))
            if (ort.Visibility() != UI::Visibility::Visible)
                return false;
        return knopf->IsChecked() == true && knopf->IsEnabled();
    };
    const bool einer = std::any_of(gruppe.begin(), gruppe.end(), istGewaehlt);
    for (RadioButton* knopf : gruppe)
        knopf->SetValue(IsTabStopProperty, !einer || istGewaehlt(knopf), Vorrang::Theme);
}

void RadioButton::OnIsCheckedChanged(std::optional<bool> wert) {
    SignalArgs::Bereich bereich;
    if (wert == true)
        for (RadioButton* anderer : EigeneGruppe()) {
            if (IsChecked() != true)
                break; // a handler has decided otherwise
            if (anderer != this && anderer->IsChecked() == true)
                anderer->SetIsChecked(false);
        }
    SetzeTabHalte(EigeneGruppe());
}

void RadioButton::NameGeaendert(const std::u16string& alt, const std::u16string&) {
    SignalArgs::Bereich bereich;
    SetzeTabHalte(GruppeBei(this, VisualParent(), alt.empty() ? RadioButtonGroup::GetGroupName(*this) : alt));
    SetzeTabHalte(EigeneGruppe());
}

Size RadioButton::ArrangeOverride(Size endgueltig) {
    const Size groesse = ToggleButton::ArrangeOverride(endgueltig);
    if (std::exchange(wurzel_, &Oberstes()) == &Oberstes())
        return groesse;
    SignalArgs::Bereich bereich;
    const Gruppe gruppe = EigeneGruppe();
    auto istAnderer = [this](const RadioButton* knopf) {
        return knopf != this && knopf->IsChecked() == true;
    };
    if (IsChecked() == true && std::ranges::any_of(gruppe, istAnderer))
        SetIsChecked(false); // what was chosen while it was elsewhere stays
    SetzeTabHalte(gruppe);
    return groesse;
}

void RadioButton::SichtbarWieder() {
    ToggleButton::SichtbarWieder();
    if (IsChecked() == true)
        SetzeTabHalte(EigeneGruppe());
}

void RadioButton::NachAbgang(Visual& teilbaum, UIElement& eltern) {
    SignalArgs::Bereich bereich;
    Gruppe gegangene;
    Baumlauf(teilbaum, [&](Visual& v) {
        if (IstGenau<RadioButton>(&v))
            gegangene.push_back(static_cast<RadioButton*>(&v));
        return true;
    });
    for (RadioButton* knopf : gegangene) {
        if (teilbaum.VisualParent()) { // only hidden
            if (knopf->IsChecked() == true)
                SetzeTabHalte(knopf->EigeneGruppe());
            continue;
        }
        knopf->wurzel_ = nullptr;
        knopf->InvalidateArrange(); // it has to join a group also where it comes back to the same place
        std::u16string name = knopf->WirksamerName();
        if (name.empty())
            name = RadioButtonGroup::GetGroupName(eltern); // which it had from there
        if (name.empty() && knopf != &teilbaum)
            continue; // it has gone with its group
        SetzeTabHalte(GruppeBei(&eltern, &eltern, name));
        SetzeTabHalte(knopf->EigeneGruppe());
    }
}

void RadioButton::BeiTaste(Eingabe::KeyEventArgs& e) {
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const bool zurueck = taste == Key::Left || taste == Key::Up;
    if (e.Source != this || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (!zurueck && taste != Key::Right && taste != Key::Down))
        return;
    const auto* eingabe = EingabeVerwaltung::Von(*this);
    Gruppe ziele = EigeneGruppe();
    std::erase_if(ziele, [&](RadioButton* knopf) {
        return knopf != this &&
               !(knopf->IsEnabled() && knopf->Focusable() && eingabe->ErreichenTasten(*knopf));
    });
    const auto hier = std::find(ziele.begin(), ziele.end(), this);
    if (hier == ziele.end())
        return;
    const size_t n = ziele.size(), i = size_t(hier - ziele.begin());
    RadioButton& ziel = *ziele[(i + (zurueck ? n - 1 : 1)) % n];
    e.Handled = true;
    if (ziel.Focus())
        ziel.SetIsChecked(true);
}

} // namespace Tervan::UI::Controls
