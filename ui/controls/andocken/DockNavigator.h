#pragma once

#include "ui/controls/andocken/DockContent.h"
#include "ui/core/OverlayEintrag.h"

namespace Tervan::UI::Controls {

class Border;

/// The list that Ctrl+Tab opens: tool windows and documents, those first that were used last. It is open
/// while Control is held.
class DockNavigator {
public:
    explicit DockNavigator(DockManager& manager) : manager_(manager) {}

    /// The content has become the active one.
    void Merke(DockContent& inhalt);
    void Oeffne(bool rueckwaerts);
    /// With `zeigen`, the selected content is shown.
    void Schliesse(bool zeigen);
    /// Null while it is closed.
    DockContent* Auswahl() const { return IstOffen() ? eintraege_[size_t(gewaehlt_)].Inhalt.get() : nullptr; }

    void Taste(Eingabe::KeyEventArgs& e);
    void TasteLos(Eingabe::KeyEventArgs& e);

private:
    struct Eintrag {
        Ref<DockContent> Inhalt;
        Ref<Border> Zeile;
    };
    /// It closes by itself when the manager leaves its window.
    bool IstOffen() const { return eintrag_ && eintrag_->VisualParent(); }
    bool IstPane(int index) const;
    std::vector<int> Spalte(bool panes) const;
    Ref<UIElement> BaueKarte();
    Ref<UIElement> BaueSpalte(bool panes);
    void Waehle(int index);
    void InSpalte(int schritt);
    void Spaltenwechsel(bool panes);

    DockManager& manager_;                      // owns this
    std::vector<Schwach<DockContent>> zuletzt_; // the last one first
    std::vector<Eintrag> eintraege_;            // while it is open
    int gewaehlt_ = 0;
    bool zeigt_ = false; // the selected one comes into sight with the next layout
    Ref<OverlayEintrag> eintrag_;
};

} // namespace Tervan::UI::Controls
