#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

class ControlTemplate;
class VorlagenKontext;

/// How a control answers the pointer. The later one wins.
enum class Bedienzustand : uint8_t { Normal, Ueber, Gedrueckt, Aus };
TERVAN_AUFZAEHLUNG(Bedienzustand, Normal, Ueber, Gedrueckt, Aus)

/// An element whose look is a tree of other elements, built by a template. The
/// control itself draws nothing.
///
/// The template comes from the theme, from a style, or from the class itself. Its
/// tree is built at the next measure after the template has changed.
class Control : public FrameworkElement {
    TERVAN_KLASSE(Control, FrameworkElement, u"Tervan.UI.Controls")

public:
    // What templates make use of --------------------------------------------------------

    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Background)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, BorderBrush)
    TERVAN_EIGENSCHAFT(Thickness, BorderThickness)
    TERVAN_EIGENSCHAFT(Thickness, Padding)
    TERVAN_EIGENSCHAFT(UI::CornerRadius, CornerRadius)
    TERVAN_EIGENSCHAFT(UI::HorizontalAlignment, HorizontalContentAlignment)
    TERVAN_EIGENSCHAFT(UI::VerticalAlignment, VerticalContentAlignment)
    /// The control has the focus, and it came there by the keyboard.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsFocusVisible)
    Controls::Bedienzustand Bedienzustand() const;

    // The template ------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(Ref<ControlTemplate>, Template)
    /// Builds the template's tree, if that is due. False when there was nothing to do.
    bool ApplyTemplate();
    /// A named part of the template, or null when there is none that is a T. For a part that the control
    /// can't do without, that is an error.
    template <typename T>
    T* GetTemplateChild(std::u16string_view name, bool erforderlich = false) const {
        UIElement* teil = FindeTeil(name);
        if (T* gefunden = Als<T>(teil))
            return gefunden;
        if (erforderlich)
            MeldeFehlendenTeil(name, teil, T::Klasse());
        return nullptr;
    }

    /// Whether an element hangs in the tree of a template that its control has given up.
    static bool IstAbgeloest(const Visual& element);

protected:
    // What kinds of controls decide -------------------------------------------------------

    /// The class's own template, where neither theme nor style has one.
    virtual ControlTemplate* StandardVorlage() const { return nullptr; }
    /// A new tree stands. Here a control takes hold of its parts.
    virtual void OnApplyTemplate() {}
    /// The next measure builds a new tree.
    void VorlageGeaendert();
    /// For controls that can be pressed: the property that tells whether they are.
    virtual const TervanProperty<bool>* GedruecktEigenschaft() const { return nullptr; }

    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    void OnRessourcenGeaendert() override;
    bool HitTestCore(Point lokal) override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    friend class VisualStateManager;
    friend class VorlagenKontext;
    static void RichteKlasseEin();

    ControlTemplate* GeltendeVorlage() const;
    bool Baue(ControlTemplate& vorlage);
    void EntferneVorlage();
    UIElement* FindeTeil(std::u16string_view name) const;
    void MeldeFehlendenTeil(std::u16string_view name, const UIElement* gefunden, const Typ& erwartet) const;
    void FokusGewechselt(RoutedEventArgs& e);

    Ref<UIElement> wurzel_; // of the template's tree, the only visual child
    Ref<VorlagenKontext> kontext_;
    bool vorlageOffen_ = true;
    bool vergisstTeile_ = false; // none are missing then
    bool hatZustaende_ = false;
};

} // namespace Tervan::UI::Controls
