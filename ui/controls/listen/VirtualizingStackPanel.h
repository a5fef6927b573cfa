#pragma once

#include "ui/controls/listen/VirtualizingPanel.h"
#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/layout/Zeilenhoehen.h"

namespace Tervan::UI::Controls {

/// Rows one below the other, of which only those in sight exist, and a few around
/// them. Stands in a scroll viewer and scrolls itself:
///
///     liste->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
///
/// Rows that were never shown are taken to be as high as the others on average. As
/// they come into sight and are measured, what is seen stays where it is.
class VirtualizingStackPanel : public VirtualizingPanel, public Layout::IScrollInhalt {
    TERVAN_KLASSE(VirtualizingStackPanel, VirtualizingPanel, u"Tervan.UI.Controls")

public:
    /// Of every row; NaN: each is as high as it wants.
    TERVAN_EIGENSCHAFT(double, Zeilenhoehe)
    /// How many rows exist above those in sight, and below.
    TERVAN_EIGENSCHAFT(int32_t, Puffer)

    Size ExtentSize() const override { return ausdehnung_; }
    Point Offset() const override { return {0, versatz_}; }
    void SetOffset(Point offset) override;

    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void BringIndexIntoView(int32_t index) override;
    double WirksameZeilenhoehe() const override { return KenntZeilenmass() ? zeilenmass_ : 0; }

protected:
    Size Miss(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Bereich {
        int32_t Von, Bis;
        bool operator==(const Bereich&) const = default;
    };

    bool Fest() const { return !std::isnan(Zeilenhoehe()); }
    bool KenntZeilenmass() const { return !std::isnan(zeilenmass_); }
    void ZeilenhoeheGeaendert();
    void StimmeKarteAb();
    double Gesamthoehe() const { return KenntZeilenmass() ? karte_.Oben(karte_.Anzahl()) : 0; }
    double MaxVersatz() const { return std::max(0.0, Gesamthoehe() - fensterhoehe_); }

    // The steps of a measure.
    int32_t ErsteInSicht() const;
    Bereich Gebrauchte() const;
    double Stapele(Bereich bereich, Size vorgabe);
    double StapeleUndBerichtige(double breite);
    void BringeInSicht(int32_t index);

    Layout::Zeilenhoehen karte_;
    double versatz_ = 0;
    double fensterhoehe_ = 0;        // of the last measure
    double zeilenmass_ = Unbestimmt; // the height of the first row, or that of all
    int32_t ausstehenderIndex_ = -1; // to be shown by the next measure
    int32_t ankerzeile_ = -1;        // to stay at the top over a change of the items …
    double ankerrest_ = 0;           // … with that much of it out of sight
    Size ausdehnung_;
};

} // namespace Tervan::UI::Controls
