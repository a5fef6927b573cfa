#pragma once

#include "ui/controls/leisten/ToolBar.h"

namespace Tervan::UI::Controls {

/// Holds tool bars in bands, rows or columns, in which the user moves them by
/// their grips.
class ToolBarTray : public Layout::Panel {
    TERVAN_KLASSE(ToolBarTray, Panel, u"Tervan.UI.Controls")
    TERVAN_INHALT(ToolBars)

public:
    /// That of the bands, and of all bars in them.
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// Without grips.
    TERVAN_EIGENSCHAFT(bool, IsLocked)

    /// The bars, which are children of the tray. Band and BandIndex say where each stands.
    class ToolBarCollection {
    public:
        explicit ToolBarCollection(ToolBarTray& ablage) : ablage_(ablage) {}
        ToolBarCollection(const ToolBarCollection&) = delete;
        size_t Count() const { return leisten_.size(); }
        ToolBar& operator[](size_t index) const { return *leisten_.at(index); }
        void Add(const Ref<ToolBar>& leiste) { Insert(Count(), leiste); }
        void Insert(size_t index, const Ref<ToolBar>& leiste);
        void RemoveAt(size_t index);
        void Clear();

    private:
        ToolBarTray& ablage_;
        std::vector<Ref<ToolBar>> leisten_;
    };
    ToolBarCollection ToolBars{*this};

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    void Gesperrt();

    struct Platz {
        Ref<ToolBar> Leiste;
        double Laenge = 0;
    };
    struct Band {
        std::vector<Platz> Leisten;
        double Staerke = 0;
    };
    void Ordne();
    void Miss(Band& band, Size verfuegbar) const;

    void ZiehenBeginnt(ZiehArgs& e);
    void Zieht(ZiehArgs& e);
    void ZiehenEndet(ZiehArgs&) { gezogen_ = nullptr; }
    void Verschiebe(ToolBar& leiste, size_t band, size_t stelle);

    std::vector<Band> baender_; // as last measured: the visible bars
    Ref<ToolBar> gezogen_;
    Point ziehstart_;
};

} // namespace Tervan::UI::Controls
