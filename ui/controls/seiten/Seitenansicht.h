#pragma once

#include "ui/controls/seiten/LayoutDocument.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/daten/IList.h"
#include "ui/media/seiten/SeitenZeichner.h"

namespace Tervan::UI::Controls {

/// Shows pages as sheets of paper, one below the other.
class Seitenansicht : public FrameworkElement {
    TERVAN_KLASSE(Seitenansicht, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Brings its pages with it.
    TERVAN_EIGENSCHAFT(Ref<LayoutDocument>, Dokument)
    /// The pages, each a Seitenszene. Read once.
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, Szenen)
    /// Units on the screen for each point of a page.
    TERVAN_EIGENSCHAFT(double, Massstab)
    TERVAN_EIGENSCHAFT(double, Seitenabstand)

    const std::vector<Media::GezeichneteSeite>& Seiten() const { return seiten_; }
    /// Where a page lies; nothing if there is none of that number.
    std::optional<Rect> Seitenlage(int32_t index) const;

protected:
    void Aufbau() override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override { return endgueltig; }

private:
    void DokumentGeaendert();
    void SzenenGeaendert();
    void LageGeaendert();
    double Breiteste() const;

    std::vector<Media::GezeichneteSeite> seiten_;
};

} // namespace Tervan::UI::Controls
