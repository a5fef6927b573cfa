#pragma once

#include "ui/controls/listen/ListBox.h"
#include "ui/media/Color.h"

namespace Tervan::UI::Controls {

/// Shows a colour, and beside it the one that it replaces. Chequers shine through what is transparent.
class Farbfeld final : public FrameworkElement {
    TERVAN_KLASSE(Farbfeld, FrameworkElement, u"Tervan.UI.Controls")

public:
    void Zeige(Media::Color farbe, std::optional<Media::Color> vorherige = {});

protected:
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    Media::Color farbe_;
    std::optional<Media::Color> vorherige_;
};

/// A colour of a palette.
class Farbkachel final : public ListBoxItem {
    TERVAN_KLASSE(Farbkachel, ListBoxItem, u"Tervan.UI.Controls")

public:
    explicit Farbkachel(Media::Color farbe) : Farbe(farbe) {}
    const Media::Color Farbe;

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

/// The colours of a palette, in rows. The arrow keys go in all four directions.
class Farbkachelliste final : public ListBox {
    TERVAN_KLASSE(Farbkachelliste, ListBox, u"Tervan.UI.Controls")

public:
    void Zeige(const std::vector<Media::Color>& farben, int32_t spalten);

protected:
    std::optional<int32_t> Navigationsziel(Eingabe::Key taste, int32_t fokus, int32_t anzahl) override;

private:
    int32_t spalten_ = 1;
};

} // namespace Tervan::UI::Controls
