#pragma once

#include "ui/core/stil/Setter.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// What the root of a template looks like in one state of the control.
class VisualState final : public Objekt {
    TERVAN_KLASSE(VisualState, Objekt, u"Tervan.UI.Controls")
    TERVAN_INHALT(Setters)

public:
    explicit VisualState(std::u16string name) : Name(std::move(name)) {}
    const std::u16string Name;
    std::vector<Setter> Setters;
};

/// States of which one holds at a time. Belongs to a single root.
class VisualStateGroup final : public Objekt {
    TERVAN_KLASSE(VisualStateGroup, Objekt, u"Tervan.UI.Controls")
    TERVAN_INHALT(States)

public:
    std::vector<Ref<VisualState>> States;

private:
    friend class VisualStateManager;
    bool Betritt(FrameworkElement& wurzel, std::u16string_view zustand);
    /// `quelle` finds the resources.
    void Schreibe(FrameworkElement& wurzel, const FrameworkElement& quelle) const;
    Ref<VisualState> jetzt_;
};

class VisualStateGroupCollection final : public Objekt {
    TERVAN_KLASSE(VisualStateGroupCollection, Objekt, u"Tervan.UI.Controls")

public:
    std::vector<Ref<VisualStateGroup>> Gruppen;
};

/// For templates whose root names its looks: keeps it in the states that fit the
/// control. Those are "Normal", "PointerOver", "Pressed" and "Disabled" in one
/// group, "Focused" and "Unfocused" in another.
class VisualStateManager final : public Objekt {
    TERVAN_KLASSE(VisualStateManager, Objekt, u"Tervan.UI.Controls")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<VisualStateGroupCollection>, VisualStateGroups)

    /// False when no group has the state. States have no transitions that one could want.
    static bool GoToState(Control& control, std::u16string_view zustand, bool mitUebergang = false);
    /// A new tree stands and enters its states. False when it has none; else Folge must be told of changes.
    static bool NachVorlage(Control& control);
    static void Folge(Control& control, const TervanProperty<>& geaendert);
    /// Resources have changed, or the theme: writes the values of the present states again.
    static void LiesNeu(const Control& control);

private:
    static FrameworkElement* Wurzel(const Control& control);
    static void Allgemein(Control& control);
    static void Fokus(Control& control);
};

} // namespace Tervan::UI::Controls
