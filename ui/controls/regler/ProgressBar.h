#pragma once

#include "ui/controls/rollen/RangeBase.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"

namespace Tervan::UI::Controls {

/// What goes round while nobody knows how long it takes, every two seconds, as long as the element is seen
/// and motion is wanted.
class Umlauf {
public:
    explicit Umlauf(UIElement& element) : element_(element) {}
    /// From 0 to 1.
    double Phase() const;
    /// With each frame; false at its end. Then it begins anew.
    bool Weiter(int64_t zeit);
    void BeginneNeu() {
        anfang_ = std::nullopt;
        phase_ = 0;
    }

private:
    UIElement& element_; // owns this
    std::optional<int64_t> anfang_;
    double phase_ = 0;
};

/// How far something is, from left to right; or, while that is unknown, that it
/// goes on.
class ProgressBar : public RangeBase, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(ProgressBar, RangeBase, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\"")

public:
    TERVAN_EIGENSCHAFT(bool, IsIndeterminate)
    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnValueChanged(double alt, double neu) override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    void SichtbarWieder() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ArtGeaendert();

    Umlauf umlauf_{*this};
};

/// The same as a ring, mostly for a short wait.
class ProgressRing : public RangeBase, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(ProgressRing, RangeBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, IsActive)
    TERVAN_EIGENSCHAFT(bool, IsIndeterminate)
    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    void OnValueChanged(double alt, double neu) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    void SichtbarWieder() override { ArtGeaendert(); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ArtGeaendert();

    Umlauf umlauf_{*this};
};

} // namespace Tervan::UI::Controls
