/*
 * Switches the root of a template between named looks by writing and clearing setter values at the
 * Trigger priority. NachVorlage enters the first states, and Folge then turns property changes of
 * the control into calls of GoToState. Each group remembers its present state in jetzt_, which is
 * what LiesNeu writes again when resources change. Groups are independent: a name that a group
 * lacks leaves its state alone.
 */
#include "ui/vorlagen/VisualStateManager.h"

#include "ui/vorlagen/ContentControl.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(VisualStateManager, VisualStateGroupsProperty, .Attached = true);

bool VisualStateGroup::Betritt(FrameworkElement& wurzel, std::u16string_view zustand) {
    auto neu = std::find_if(States.begin(), States.end(),
                            [&](const Ref<VisualState>& state) { return state->Name == zustand; });
    if (neu == States.end())
        return false;
    const Ref<VisualState> alt = std::exchange(jetzt_, *neu);
    // Entering the present state again succeeds without clearing anything, so its values do not
    // flicker.
    if (alt == *neu)
        return true;
    if (alt)
        for (const Setter& setter : alt->Setters)
            wurzel.ClearValue(setter.Property(), Vorrang::Trigger);
    return true;
}

void VisualStateGroup::Schreibe(FrameworkElement& wurzel, const FrameworkElement& quelle) const {
    // The copy keeps the state alive even if a setter's effect makes the group enter another one.
    if (const Ref<VisualState> zustand = jetzt_)
        for (const Setter& setter : zustand->Setters)
            if (auto* wert = setter.Lies(quelle))
                setter.Property().SchreibeIn(wurzel, *wert, Vorrang::Trigger);
}

FrameworkElement* VisualStateManager::Wurzel(const Control& control) {
    auto mitGruppen = [](Objekt* element) -> FrameworkElement* {
        auto* wurzel = Als<FrameworkElement>(element);
        return wurzel && GetVisualStateGroups(*wurzel) ? wurzel : nullptr;
    };
    // The template's own root comes first; a ContentControl may instead carry the groups on its
    // content.
    if (auto* wurzel = mitGruppen(control.wurzel_.get()))
        return wurzel;
    auto* mitInhalt = Als<ContentControl>(&control);
    return mitInhalt ? mitGruppen(mitInhalt->Content()) : nullptr;
}

bool VisualStateManager::GoToState(Control& control, std::u16string_view zustand, bool) {
    FrameworkElement* wurzel = Wurzel(control);
    if (!wurzel)
        return false;
    bool betreten = false;
    // Every group is asked, even after one has succeeded. All old values are cleared before any
    // new ones are written, and where two groups set the same property the later group writes
    // last.
    for (const auto& gruppe : GetVisualStateGroups(*wurzel)->Gruppen)
        betreten |= gruppe->Betritt(*wurzel, zustand);
    if (betreten) // what has ended may have set the same as a state of another group
        for (const auto& gruppe : GetVisualStateGroups(*wurzel)->Gruppen)
            gruppe->Schreibe(*wurzel, *wurzel);
    return betreten;
}

// A new tree needs both calls, since common and focus states lie in different groups.
bool VisualStateManager::NachVorlage(Control& control) {
    if (!Wurzel(control))
        return false;
    Allgemein(control);
    Fokus(control);
    return true;
}

void VisualStateManager::LiesNeu(const Control& control) {
    if (FrameworkElement* wurzel = Wurzel(control))
        for (const auto& gruppe : GetVisualStateGroups(*wurzel)->Gruppen)
            gruppe->Schreibe(*wurzel, control); // which learns of a theme before its tree does
}

void VisualStateManager::Folge(Control& control, const TervanProperty<>& geaendert) {
    // A theme changes values but not states, so nothing is entered anew.
    if (&geaendert == &FrameworkElement::ThemeProperty)
        LiesNeu(control);
    else if (&geaendert == &UIElement::IsFocusedProperty)
        Fokus(control);
    else if (&geaendert == &UIElement::IsEnabledProperty || &geaendert == &UIElement::IsPointerOverProperty ||
             &geaendert == control.GedruecktEigenschaft())
        Allgemein(control);
}

void VisualStateManager::Allgemein(Control& control) {
    // Where a template lacks a state, the next one that fits takes its place: none keeps the look of before.
    const auto zustand = control.Bedienzustand();
    const bool ueber = zustand != Bedienzustand::Aus && control.IsPointerOver();
    const std::pair<bool, std::u16string_view> namen[] = {{zustand == Bedienzustand::Aus, u"Disabled"},
                                                          {zustand == Bedienzustand::Gedrueckt, u"Pressed"},
                                                          {ueber, u"PointerOver"},
                                                          {ueber, u"MouseOver"},
                                                          {true, u"Normal"}};
    // The first name found ends the search. A pressed control under the pointer whose template
    // lacks "Pressed" tries "PointerOver", then "MouseOver", then "Normal"; a disabled one skips
    // both pointer names.
    for (const auto& [gilt, name] : namen)
        if (gilt && GoToState(control, name))
            return;
}

void VisualStateManager::Fokus(Control& control) {
    GoToState(control, control.IsFocused() ? u"Focused" : u"Unfocused");
}

} // namespace Tervan::UI::Controls
