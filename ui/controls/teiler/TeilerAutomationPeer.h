/*
 * Presents two unlike splitters to assistive programs as one kind of range. The base class does
 * the answering and the checks and asks its subclasses for direction, step, state and the write
 * itself. Nothing is cached, so each answer shows the splitter as it is at that moment.
 */
#pragma once

#include "ui/controls/teiler/GridSplitter.h"
#include "ui/controls/teiler/Splitter.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Tells assistive programs where a splitter stands, and lets them move it.
class TeilerAutomationPeer : public UIElementAutomationPeer, public Provider::IRangeValueProvider {
    TERVAN_KLASSE(TeilerAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    std::u16string GetName() const override;
    Objekt* GetPattern(PatternInterface muster) override;
    AutomationOrientation GetOrientation() const override {
        // The direction is that of the bar: one that stands between columns is vertical.
        return IstSenkrecht() ? AutomationOrientation::Vertical : AutomationOrientation::Horizontal;
    }
    // When there is nothing to move, value and limits are all 0 instead of an error; only SetValue
    // throws then.
    double Value() const override { return LiesStand().value_or(Stand()).Wert; }
    double Minimum() const override { return LiesStand().value_or(Stand()).Min; }
    double Maximum() const override { return LiesStand().value_or(Stand()).Max; }
    double SmallChange() const override { return Schritt(); }
    // The splitters know a single step, that of the arrow keys, so both changes are the same.
    double LargeChange() const override { return Schritt(); }
    // Goes by the enabled state alone, not by whether there is something to move.
    bool IsReadOnly() const override { return !Owner().IsEnabled(); }
    void SetValue(double wert) override;

protected:
    struct Stand {
        double Wert = 0, Min = 0, Max = 0;
    };
    virtual bool IstSenkrecht() const = 0;
    virtual double Schritt() const = 0;
    /// Nothing when there is nothing to move; then `Hindernis` says why.
    virtual std::optional<Stand> LiesStand() const = 0;
    virtual std::u16string_view Hindernis() const = 0;
    // Called by SetValue once the value has passed the checks, so overrides needn't repeat them.
    virtual void Schreibe(double wert) = 0;
};

class GridSplitterAutomationPeer final : public TeilerAutomationPeer, public Provider::ITransformProvider {
    TERVAN_KLASSE(GridSplitterAutomationPeer, TeilerAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit GridSplitterAutomationPeer(Controls::GridSplitter& owner) : TeilerAutomationPeer(owner) {}
    Objekt* GetPattern(PatternInterface muster) override;
    void Move(double x, double y) override;

private:
    // The constructor accepts nothing but a GridSplitter, which is why the cast needs no test.
    Controls::GridSplitter& Teiler() const { return static_cast<Controls::GridSplitter&>(Owner()); }
    bool IstSenkrecht() const override { return Teiler().IstSpaltenTeiler(); }
    double Schritt() const override { return Teiler().KeyboardIncrement(); }
    std::optional<Stand> LiesStand() const override;
    std::u16string_view Hindernis() const override { return u"Der Teiler hat keine Spuren zu verschieben."; }
    void Schreibe(double wert) override { Teiler().SetzeBereich(wert); }
};

class SplitterAutomationPeer final : public TeilerAutomationPeer {
    TERVAN_KLASSE(SplitterAutomationPeer, TeilerAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit SplitterAutomationPeer(Controls::Splitter& owner) : TeilerAutomationPeer(owner) {}

private:
    Controls::Splitter& Teiler() const { return static_cast<Controls::Splitter&>(Owner()); }
    bool IstSenkrecht() const override { return Teiler().IsVertical(); }
    double Schritt() const override { return Teiler().KeyboardIncrement(); }
    std::optional<Stand> LiesStand() const override;
    std::u16string_view Hindernis() const override { return u"Der Teiler hat keinen Nachbarn."; }
    // Takes the same way as the arrow keys, so SplitterMoving and SplitterMoved are raised for
    // assistive programs too.
    void Schreibe(double wert) override { Teiler().SetSplitPosition(wert); }
};

} // namespace Tervan::UI::Automation::Peers
