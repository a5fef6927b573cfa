#pragma once

#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"

namespace Tervan::UI::Controls {

/// A link in a cell. The grid asks it to open its address when its text was clicked.
class DataGridVerweis : public FrameworkElement {
    TERVAN_KLASSE(DataGridVerweis, FrameworkElement, u"Tervan.UI.Controls")

public:
    Zelltext& Text() const { return *text_; }
    /// An address as text; anything else leads nowhere.
    void SetzeZiel(Ref<Objekt> ziel) { ziel_ = std::move(ziel); }
    /// In own coordinates.
    bool TrifftText(Point ort) const;
    void Loese();

protected:
    void Aufbau() override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    void OnRessourcenGeaendert() override;
    void OnThemeChanged(UI::Theme& alt, UI::Theme& neu) override;

private:
    void NimmFarbe();

    const Ref<Zelltext> text_ = Neu<Zelltext>();
    Ref<Objekt> ziel_;
};

/// A column of addresses that can be opened.
class DataGridHyperlinkColumn : public DataGridTextColumn {
    TERVAN_KLASSE(DataGridHyperlinkColumn, DataGridTextColumn, u"Tervan.UI.Controls")

public:
    /// What is shown in place of the address.
    TERVAN_EIGENSCHAFT(Ref<Zellbindung>, ContentBinding)

    Ref<UIElement> ErzeugeElement() override { return Neu<DataGridVerweis>(); }
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    size_t FormatiereAnzeige(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override;
    std::vector<Ref<Zellbindung>> Bindungen() const override { return {Binding(), ContentBinding()}; }
};

} // namespace Tervan::UI::Controls
