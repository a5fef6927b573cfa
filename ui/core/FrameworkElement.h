#pragma once

#include "ui/core/FlowDirection.h"
#include "ui/core/Thickness.h"
#include "ui/core/UIElement.h"
#include "ui/core/stil/ResourceDictionary.h"

namespace Tervan::UI {

class StilZustand;
class Style;
class Theme;

enum class HorizontalAlignment : uint8_t { Left, Center, Right, Stretch };
TERVAN_AUFZAEHLUNG(HorizontalAlignment, Left, Center, Right, Stretch)

enum class VerticalAlignment : uint8_t { Top, Center, Bottom, Stretch };
TERVAN_AUFZAEHLUNG(VerticalAlignment, Top, Center, Bottom, Stretch)

/// FlowDirection as a question with three answers.
enum class RightToLeft : uint8_t { No, Yes, Inherit };
TERVAN_AUFZAEHLUNG(RightToLeft, No, Yes, Inherit)

class RequestBringIntoViewEventArgs;

/// Base of every control, panel and layer: size and alignment, direction, name,
/// resources, style and theme.
///
/// Subclasses lay out their content in MeasureOverride and ArrangeOverride; margin,
/// explicit sizes and alignment are dealt with around them.
class FrameworkElement : public UIElement {
    TERVAN_KLASSE(FrameworkElement, UIElement, u"Tervan.UI")

public:
    FrameworkElement();
    ~FrameworkElement() override;

    // Size and place ------------------------------------------------------------------

    /// NaN: as large as the content wants.
    TERVAN_EIGENSCHAFT(double, Width)
    TERVAN_EIGENSCHAFT(double, Height)
    TERVAN_EIGENSCHAFT(double, MinWidth)
    TERVAN_EIGENSCHAFT(double, MinHeight)
    TERVAN_EIGENSCHAFT(double, MaxWidth)
    TERVAN_EIGENSCHAFT(double, MaxHeight)
    TERVAN_EIGENSCHAFT(Thickness, Margin)
    TERVAN_EIGENSCHAFT(UI::HorizontalAlignment, HorizontalAlignment)
    TERVAN_EIGENSCHAFT(UI::VerticalAlignment, VerticalAlignment)

    /// What the layout gave, and reckons with: unlike Kasten() it is not rounded to pixels, so it stays the
    /// same wherever the element stands, and is what ArrangeOverride was called with last.
    double ActualWidth() const { return groesse_.Width; }
    double ActualHeight() const { return groesse_.Height; }

    static const RoutedEvent<RequestBringIntoViewEventArgs> RequestBringIntoViewEvent;
    /// Asks the scrolling elements around this one to show it, or a part of it in own coordinates.
    void BringIntoView() { BringIntoView({0, 0, ActualWidth(), ActualHeight()}); }
    void BringIntoView(const Rect& bereich);

    // Direction of writing --------------------------------------------------------------

    static const TervanProperty<UI::FlowDirection> FlowDirectionProperty;
    UI::FlowDirection FlowDirection() const { return GetValue(FlowDirectionProperty); }
    /// MatchParent takes back what was set.
    void SetFlowDirection(UI::FlowDirection richtung);
    UI::RightToLeft RightToLeft() const;
    void SetRightToLeft(UI::RightToLeft wert);

    // Identity and data -------------------------------------------------------------------

    /// Letters, digits and "_", not beginning with a digit; or empty.
    TERVAN_EIGENSCHAFT(std::u16string, Name)
    static bool IstName(std::u16string_view text);
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Tag)
    static const TervanProperty<Ref<Objekt>> DataContextProperty;
    Objekt* DataContext() const;
    /// An element is only watched: it may be this one, or one that holds it. Data of other kinds that know
    /// elements watch them, too (Schwach), or both stay for ever.
    void SetDataContext(const Objektgabe& daten);
    /// The element of that name, from here down, or null. Does not look into other elements that keep their
    /// names to themselves.
    FrameworkElement* FindName(std::u16string_view name);

    // Look --------------------------------------------------------------------------------

    /// Comes before the style that the theme has for the element's class.
    TERVAN_EIGENSCHAFT(Ref<UI::Style>, Style)
    /// Null stands for the program's own theme.
    TERVAN_EIGENSCHAFT(Ref<UI::Theme>, Theme)
    UI::Theme& GeltendesTheme() const;

    /// The element's own resources, made when first asked for.
    ResourceDictionary& Resources();
    /// What the element, its ancestors or at last its theme have under a key.
    template <typename T>
    std::optional<T> TryFindResource(const RessourcenSchluessel<T>& schluessel) const {
        auto* wert = SucheRessource(schluessel);
        return wert ? PackeAus<T>(*wert) : std::nullopt;
    }
    /// For code that does not know the type: the value in its box, valid until resources change, or null.
    const Ref<Objekt>* SucheRessource(const RessourcenSchluessel<>& schluessel) const;

protected:
    // What kinds of elements decide ---------------------------------------------------------

    /// By default the children get all the room, one behind the other.
    virtual Size MeasureOverride(Size verfuegbar);
    virtual Size ArrangeOverride(Size endgueltig);
    /// The answer of a MeasureOverride that would be the same wherever there is room for it, given that
    /// `genuegsam` holds: mostly, that all children are. A window of another size then passes by.
    Size Genuegt(Size wunsch, bool genuegsam) {
        SetzeGenuegsam(genuegsam);
        return wunsch;
    }
    /// The class for whose objects that counts. Not for those of derived ones, which may look at the room
    /// before they call the base: a class that doesn't names itself, `return &Klasse();`.
    virtual const Typ* GenuegsameKlasse() const { return &Klasse(); }

    /// For elements that lay out from right to left themselves, such as texts: they are not mirrored, and
    /// their children are placed from the right.
    virtual bool BleibtUngespiegelt() const { return false; }
    virtual void SchreibrichtungGeaendert() {}

    /// Names inside the element are its own business, as in a window or a user control.
    virtual bool IstNamensbereich() const { return false; }
    /// Content that belongs to the element but is not among its descendants: shown by a popup, or not yet
    /// shown at all.
    virtual Visual* InhaltAnderswo() const { return nullptr; }

    /// Resources that the element can see have changed, or its theme. By default it lays out and draws itself
    /// anew.
    virtual void OnRessourcenGeaendert();
    virtual void OnThemeChanged(UI::Theme& alt, UI::Theme& neu);

    /// The values of the styles are being read again, because of a new theme or other resources. When all are
    /// there, OnRessourcenGeaendert or a change of Theme follows.
    bool LiestStile() const { return liestStile_; }

    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    void Eingefuegt() override;
    void KindEntfernt(Visual& kind, Visual& wurzel) override;
    Size MeasureCore(Size verfuegbar) final;
    void ArrangeCore(const Rect& endgueltig) final;
    bool DarstellungRechtsNachLinks() const override;

private:
    void RichtungGeaendert();
    void StilGeaendert(UI::Style* alt, UI::Style* neu);
    void ThemeGewechselt(UI::Theme* alt, UI::Theme* neu);
    Ref<StilZustand> NeuerZustand(Ref<UI::Style> stil, Vorrang basis, Vorrang trigger);
    void WendeThemeStilAn();
    void WendeStileAn(Sammler& fehler);
    void RessourcenGeaendert();
    static bool SiehtRessourcen(const Visual* v);
    static void LiesRessourcenNeu(Visual& v, int tiefe, Sammler& fehler);

    /// Between what and what the size may lie, along one axis.
    struct Grenzen {
        double Unten = 0, Oben = Unendlich;
        Grenzen() = default;
        Grenzen(double explizit, double min, double max);
        double operator()(double laenge) const;
        bool operator==(const Grenzen&) const = default;
    };
    /// What the layout asks of every element, time and again.
    struct Layoutmasse {
        Thickness Rand;
        Grenzen Breite, Hoehe;
        UI::HorizontalAlignment Waagrecht = UI::HorizontalAlignment::Stretch;
        UI::VerticalAlignment Senkrecht = UI::VerticalAlignment::Stretch;
        bool operator==(const Layoutmasse&) const = default;
    };
    Layoutmasse LiesMasse();
    void MasseGeaendert();
    void AusrichtungGeaendert();

    bool masseGelten_ = false;
    bool liestStile_ = false;
    bool hatFruehere_ = false;                 // values from resources of the place that it was taken from
    std::unique_ptr<const Layoutmasse> masse_; // as last read; null for those that most elements have
    Size inhalt_;                              // of the last measure, without margin
    Size groesse_;                             // of the last arrange
    Ref<ResourceDictionary> ressourcen_;
    Ref<StilZustand> themeStil_;
    Ref<StilZustand> stil_;
};

/// Asks the scrolling elements around `Ziel` to show a part of it.
class RequestBringIntoViewEventArgs : public RoutedEventArgs {
public:
    RequestBringIntoViewEventArgs(FrameworkElement& ziel, const Rect& bereich)
        : RoutedEventArgs(FrameworkElement::RequestBringIntoViewEvent, Abgeleitet()), Ziel(ziel),
          Bereich(bereich) {}

    FrameworkElement& Ziel;
    /// In the coordinates of Ziel.
    const Rect Bereich;
};

} // namespace Tervan::UI
