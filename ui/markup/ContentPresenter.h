#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/markup/DataTemplate.h"

namespace Tervan::UI::Controls {

/// The place in a template where content appears: an element itself, other
/// content through its template or as text.
class ContentPresenter : public FrameworkElement {
    TERVAN_KLASSE(ContentPresenter, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ContentTemplate)

    /// Lets go of what is shown, now and not with the next measure, for lists that use presenters again.
    void LeereSofort();

    /// Shows a text in an element, which it makes first when there is none. The text controls fill this in at
    /// start; until then texts stay unseen.
    static inline void (*ZeigeText)(Ref<UIElement>& element, const std::u16string& text) = nullptr;

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;

private:
    void InhaltGeaendert();
    void VorlageGeaendert();
    void Aktualisiere();
    Ref<UIElement> Bestimme();

    Ref<UIElement> gezeigt_; // the only visual child
    Ref<UIElement> text_;
    Ref<UIElement> ausVorlage_;
    bool veraltet_ = true;
};

} // namespace Tervan::UI::Controls
