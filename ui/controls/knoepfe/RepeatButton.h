#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"

namespace Tervan::UI::Controls {

/// Clicks when it is pressed, and again and again while it is held.
class RepeatButton : public ButtonBase, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(RepeatButton, ButtonBase, u"Tervan.UI.Controls")

public:
    /// In milliseconds: before the first repetition, and between the others.
    TERVAN_EIGENSCHAFT(int32_t, Delay)
    TERVAN_EIGENSCHAFT(int32_t, Interval)

    void OnClick() override;
    bool Takt(int64_t zeit) override;

protected:
    void OnIsPressedChanged(bool gedrueckt) override;

private:
    static void RichteKlasseEin();
    void Starte();
    void MerkeZeiger(Eingabe::PointerEventArgs& e);
    bool HatZeigerVerloren() const;

    struct {
        uint32_t Id = 0;
        Eingabe::ZeigerArt Art{};
        Point Ort;  // in the window
        Size Knopf; // at the press
    } zeiger_;      // that pressed it last
    bool laeuft_ = false;
    std::optional<int64_t> faellig_; // when the next click is due; unknown until the first frame
};

} // namespace Tervan::UI::Controls
