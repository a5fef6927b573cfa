#pragma once

#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class Thumb;
class ZiehArgs;

/// A range between two limits, chosen by dragging either of its ends. The ends
/// never pass each other.
class RangeSlider : public Control, public Eingabe::IFingerzug {
    TERVAN_KLASSE(RangeSlider, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ValueChanged)
    TERVAN_ABLAGE(u"Width=\"200\" LowerValue=\"20\" UpperValue=\"80\"")

public:
    TERVAN_EIGENSCHAFT(double, Minimum)
    TERVAN_EIGENSCHAFT(double, Maximum)
    TERVAN_EIGENSCHAFT(double, LowerValue)
    TERVAN_EIGENSCHAFT(double, UpperValue)
    TERVAN_EIGENSCHAFT(double, SmallChange)
    TERVAN_EIGENSCHAFT(double, LargeChange)
    Ereignis<RangeSlider&> ValueChanged;

    enum class Ende : uint8_t { Unten, Oben };
    double Wert(Ende ende) const { return ende == Ende::Unten ? LowerValue() : UpperValue(); }
    /// Between which values that end can go now.
    std::pair<double, double> Grenzen(Ende ende) const;
    void Setze(Ende ende, double wert);

protected:
    void Aufbau() override;
    bool FolgtFinger(Point weg) const override { return std::abs(weg.X) >= std::abs(weg.Y); }
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    double BegrenzeUnten(double wert) const;
    double BegrenzeOben(double wert) const;
    void GrenzenGeaendert();
    void WertGeaendert();
    void ZugBegonnen(ZiehArgs& e);
    void Gezogen(ZiehArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    Thumb* Griff(Ende ende) const;
    std::optional<Ende> EndeVon(const UIElement* griff) const;
    /// How far the thumbs can go, in units of length.
    double Frei() const;

    double anfang_ = 0; // the value when a thumb was taken
};

} // namespace Tervan::UI::Controls
