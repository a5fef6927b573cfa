#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Controls {

class TextBlock;

/// The place in a template where content appears: an element itself, other
/// content through its template or as text.
class ContentPresenter : public FrameworkElement {
    TERVAN_KLASSE(ContentPresenter, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ContentTemplate)

    /// Lets go of what is shown, now and not with the next measure, for lists that use presenters again.
    void LeereSofort();

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }

private:
    void InhaltGeaendert();
    void VorlageGeaendert();
    void Aktualisiere();
    Ref<UIElement> Bestimme();

    Ref<UIElement> gezeigt_; // the only visual child
    Ref<TextBlock> text_;
    Ref<UIElement> ausVorlage_;
    bool veraltet_ = true;
};

} // namespace Tervan::UI::Controls
