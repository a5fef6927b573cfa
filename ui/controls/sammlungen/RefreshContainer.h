#pragma once

#include "ui/controls/ansichten/Ablauf.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// Where the finger pulls to.
enum class RefreshPullDirection : uint8_t { TopToBottom, BottomToTop, LeftToRight, RightToLeft };
TERVAN_AUFZAEHLUNG(RefreshPullDirection, TopToBottom, BottomToTop, LeftToRight, RightToLeft)

enum class RefreshVisualizerState : uint8_t {
    Idle,
    Interacting, // a finger pulls
    Pending,     // it has pulled far enough: letting go refreshes
    Refreshing,
};
TERVAN_AUFZAEHLUNG(RefreshVisualizerState, Idle, Interacting, Pending, Refreshing)

class RefreshContainer;

struct RefreshRequestedEventArgs {
    Ref<RefreshContainer> Container;
    /// For who needs more time: the refresh goes on until the handle is disposed of.
    Ref<Griff> Aufschub() const;
};

/// Content that a finger pulls at to have it read anew.
class RefreshContainer : public ContentControl, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(RefreshContainer, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(RefreshRequested)

public:
    TERVAN_EIGENSCHAFT(RefreshPullDirection, PullDirection)
    TERVAN_LESBARE_EIGENSCHAFT(RefreshVisualizerState, State)
    Ereignis<RefreshContainer&, const RefreshRequestedEventArgs&> RefreshRequested;

    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override { Stelle(); }
    Size ArrangeOverride(Size endgueltig) override;

private:
    friend struct RefreshRequestedEventArgs;
    class Aufschub;
    static void RichteKlasseEin();
    bool IstSenkrecht() const { return PullDirection() <= RefreshPullDirection::BottomToTop; }
    void RichtungGeaendert();
    void BeginntZug(UIElement&, Eingabe::ManipulationStartedEventArgs& e);
    void Gezogen(UIElement&, Eingabe::ManipulationDeltaEventArgs& e);
    void Geschleudert(UIElement&, Eingabe::ManipulationInertiaStartingEventArgs& e);
    void Losgelassen(UIElement&, Eingabe::ManipulationCompletedEventArgs& e);
    void Aktualisiere();
    void AufschubErledigt();
    void GleiteZurueck();
    void Stelle();

    double zug_ = 0, anfang_ = 0; // how far it was pulled, now and when it began to slide back
    int aufschuebe_ = 0;          // so many have yet to finish the refresh
    Ablauf ablauf_;
};

} // namespace Tervan::UI::Controls
