/*
 * Times two costs on 10,000 controls that share one style and one template: building and dropping
 * their trees, and switching the theme under trees that stand. Aufbau prepares the style, both
 * themes and the field outside the timed loops. Fuelle only adds the controls; their templates are
 * left to the Measure that follows it.
 */
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentControl.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

constexpr int Anzahl = 10'000;
constexpr RessourcenSchluessel<Ref<Media::Brush>> Flaeche{u"Flaeche"}, Ueber{u"Ueber"};

class Schalter : public ContentControl {
    TERVAN_KLASSE(Schalter, ContentControl, u"Bench")
};

/// Two borders around the content, with ten bindings: about what a button has.
Ref<ControlTemplate> Schaltervorlage() {
    return ControlTemplate::Fuer<Schalter>([](Schalter&, VorlagenKontext& k) {
        auto rahmen = Neu<Border>(), fokus = Neu<Border>();
        // The explicit Ref gives both branches the same type. When the resource isn't found, the
        // brush is null.
        k.Binde(*rahmen, Border::BackgroundProperty, [](const Schalter& s) {
            return s.IsPointerOver() ? s.TryFindResource(Ueber).value_or(nullptr)
                                     : Ref<Media::Brush>(s.Background());
        });
        k.Binde(*rahmen, Border::BorderBrushProperty, Control::BorderBrushProperty);
        k.Binde(*rahmen, Border::BorderThicknessProperty, Control::BorderThicknessProperty);
        k.Binde(*rahmen, Border::CornerRadiusProperty, Control::CornerRadiusProperty);
        k.Binde(*fokus, Visual::VisibilityProperty, [](const Schalter& s) {
            return s.IsFocusVisible() ? Visibility::Visible : Visibility::Hidden;
        });
        fokus->SetChild(ContentControl::Darsteller(k));
        rahmen->SetChild(fokus);
        return rahmen;
    });
}

Ref<Theme> Schaltertheme(const Ref<Style>& stil, uint8_t grau) {
    auto theme = Neu<Theme>(u"Bench");
    theme->Ressourcen->Setze(Flaeche, Neu<Media::SolidColorBrush>(Media::Color{255, grau, grau, grau}));
    theme->Ressourcen->Setze(Ueber, Neu<Media::SolidColorBrush>(Media::Color{255, grau, grau, 255}));
    theme->SetzeStil(Schalter::Klasse(), stil);
    theme->Ressourcen->FriereEin();
    return theme;
}

class Schalterfeld : public FrameworkElement {
    TERVAN_KLASSE(Schalterfeld, FrameworkElement, u"Bench")
public:
    void Fuelle() {
        for (int i = 0; i < Anzahl; i++)
            AddVisualChild(Neu<Schalter>());
    }
    void Leere() {
        // Takes the last child and asks for the count anew each time, so no index goes stale; an
        // empty field ends the loop at once.
        while (VisualChildrenCount())
            RemoveVisualChild(&GetVisualChild(VisualChildrenCount() - 1));
    }
};

struct Aufbau {
    Ref<Style> stil = Neu<Style>(Schalter::Klasse())
                          ->Setze(Control::TemplateProperty, Schaltervorlage())
                          ->Setze(Control::BackgroundProperty, Flaeche)
                          ->Setze(Control::PaddingProperty, {8, 4, 8, 4})
                          ->Setze(Control::BorderThicknessProperty, {1, 1, 1, 1})
                          ->Setze(FrameworkElement::MinHeightProperty, 32);
    // Declared after stil because members are initialised in that order and both themes take the
    // style. The themes differ in the grey of their brushes and share the style, so a switch
    // brings no other template.
    Ref<Theme> hell = Schaltertheme(stil, 240), dunkel = Schaltertheme(stil, 30);
    Ref<Schalterfeld> feld = Neu<Schalterfeld>();
    Aufbau() { feld->SetTheme(hell); }
    void Baue() {
        feld->Fuelle();
        feld->Measure({1000, 1000});
    }
};

void BauenUndFallenlassen(benchmark::State& state) {
    Aufbau a;
    for (auto _ : state) {
        // Each round fills the field again, so it has to be emptied in the same round; otherwise
        // the second would measure 20,000 controls.
        a.Baue();
        a.feld->Leere();
    }
}
BENCHMARK(BauenUndFallenlassen)->Unit(benchmark::kMillisecond);

void ThemeWechseln(benchmark::State& state) {
    Aufbau a;
    a.Baue();
    for (auto _ : state) {
        // Alternates, starting with dunkel because Aufbau has set hell, so that each round is a
        // real change. The Measure counts the layout work that the switch has left.
        a.feld->SetTheme(a.feld->Theme() == a.hell.get() ? a.dunkel : a.hell);
        a.feld->Measure({1000, 1000});
    }
}
BENCHMARK(ThemeWechseln)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Controls
