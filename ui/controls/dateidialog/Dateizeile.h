#pragma once

#include "ui/controls/dateidialog/Dateieintrag.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"

namespace Tervan::UI::Controls {

class PathIcon;
class TextBlock;

/// A coloured sign and the text beside it.
class Symboltext final : public Layout::DockPanel {
    TERVAN_KLASSE(Symboltext, DockPanel, u"Tervan.UI.Controls")

public:
    using Farbe = RessourcenSchluessel<Ref<Media::Brush>>;
    void Zeige(const Ref<Media::PathGeometry>& symbol, const Farbe& farbe, const std::u16string& text);

protected:
    void Aufbau() override;

private:
    const Farbe* farbe_ = nullptr;
    Ref<PathIcon> symbol_;
    Ref<TextBlock> text_;
};

/// The columns of a list of files, and of its header: the name takes what the others leave.
class Dateispalten : public Layout::Grid {
    TERVAN_KLASSE(Dateispalten, Grid, u"Tervan.UI.Controls")

public:
    static constexpr double Abstand = 16;

protected:
    void Aufbau() override;
};

/// Shows an entry in them: its data context.
class Dateizeile final : public Dateispalten {
    TERVAN_KLASSE(Dateizeile, Dateispalten, u"Tervan.UI.Controls")

public:
    /// For other data, or when more is known of the entry.
    void Aktualisiere();

protected:
    void Aufbau() override;

private:
    Ref<Symboltext> name_;
    Ref<TextBlock> groesse_, zeit_;
};

} // namespace Tervan::UI::Controls
