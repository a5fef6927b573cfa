#include "ui/core/TervanObject.h"

#include <benchmark/benchmark.h>
#include <glib-object.h>

/// Properties here and in GObject: the same steps on an object with ten properties.

namespace Tervan::UI {
namespace {

// Ours --------------------------------------------------------------------------------

class Element : public TervanObject {
    TERVAN_KLASSE(Element, TervanObject, u"Bench")
public:
    TERVAN_EIGENSCHAFT(double, Width)
    TERVAN_EIGENSCHAFT(double, FontSize)
    static const TervanProperty<double> Andere[8];

    void FuegeEin(Ref<Element> kind) {
        kinder_.FuegeEin(kinder_.size(), kind);
        kind->SetzeVererbungsEltern(this);
    }

protected:
    void Aufbau() override {
        TervanObject::Aufbau();
        for (auto& andere : Andere)
            SetValue(andere, 1);
        SetWidth(1);
    }

private:
    KinderStand NimmVererbungsStand() const override { return kinder_; }
    KinderStand kinder_;
};

const TervanProperty<double> Element::Andere[8] = {{Klasse(), u"A"}, {Klasse(), u"B"}, {Klasse(), u"C"},
                                                   {Klasse(), u"D"}, {Klasse(), u"E"}, {Klasse(), u"F"},
                                                   {Klasse(), u"G"}, {Klasse(), u"H"}};
TERVAN_DEFINIERE(Element, WidthProperty);
TERVAN_DEFINIERE(Element, FontSizeProperty, .Inherits = true);

// GObject's -----------------------------------------------------------------------------

enum { PROP_WIDTH = 1, PROP_FONT_SIZE, PROP_ANDERE };
struct GElement {
    GObject basis;
    double werte[PROP_ANDERE + 8];
    std::vector<GElement*>* kinder;
};
struct GElementClass {
    GObjectClass basis;
};
G_DEFINE_TYPE(GElement, g_element, G_TYPE_OBJECT)

void GSetze(GObject* objekt, guint nummer, const GValue* wert, GParamSpec* angaben) {
    auto* element = reinterpret_cast<GElement*>(objekt);
    if (element->werte[nummer] == g_value_get_double(wert))
        return;
    element->werte[nummer] = g_value_get_double(wert);
    g_object_notify_by_pspec(objekt, angaben);
    if (nummer == PROP_FONT_SIZE)
        for (GElement* kind : *element->kinder)
            g_object_set_property(G_OBJECT(kind), "font-size", wert);
}
void GLies(GObject* objekt, guint nummer, GValue* wert, GParamSpec*) {
    g_value_set_double(wert, reinterpret_cast<GElement*>(objekt)->werte[nummer]);
}
void g_element_init(GElement* element) { element->kinder = new std::vector<GElement*>; }
void g_element_finalize(GObject* objekt) {
    auto* element = reinterpret_cast<GElement*>(objekt);
    for (GElement* kind : *element->kinder)
        g_object_unref(kind);
    delete element->kinder;
    G_OBJECT_CLASS(g_element_parent_class)->finalize(objekt);
}
void g_element_class_init(GElementClass* klasse) {
    klasse->basis.set_property = GSetze;
    klasse->basis.get_property = GLies;
    klasse->basis.finalize = g_element_finalize;
    const char* namen[] = {"width", "font-size", "a", "b", "c", "d", "e", "f", "g", "h"};
    for (guint i = 0; i < std::size(namen); i++)
        g_object_class_install_property(
            &klasse->basis, i + 1,
            g_param_spec_double(namen[i], nullptr, nullptr, -1e9, 1e9, 0,
                                GParamFlags(G_PARAM_READWRITE | G_PARAM_EXPLICIT_NOTIFY)));
}
GElement* NeuesGElement() { return static_cast<GElement*>(g_object_new(g_element_get_type(), nullptr)); }

// Side by side ----------------------------------------------------------------------------

void Lesen(benchmark::State& zustand) {
    auto element = Neu<Element>();
    for (auto _ : zustand)
        benchmark::DoNotOptimize(element->Width());
}
BENCHMARK(Lesen);
void LesenStandard(benchmark::State& zustand) {
    auto element = Neu<Element>();
    for (auto _ : zustand)
        benchmark::DoNotOptimize(element->FontSize());
}
BENCHMARK(LesenStandard);
void LesenGObject(benchmark::State& zustand) {
    GElement* element = NeuesGElement();
    for (auto _ : zustand) {
        double breite;
        g_object_get(element, "width", &breite, nullptr);
        benchmark::DoNotOptimize(breite);
    }
    g_object_unref(element);
}
BENCHMARK(LesenGObject);

/// With the argument 0 the value stays the same.
void Schreiben(benchmark::State& zustand) {
    auto element = Neu<Element>();
    double breite = 0;
    for (auto _ : zustand)
        element->SetWidth(breite = zustand.range() - breite);
}
BENCHMARK(Schreiben)->Arg(0)->Arg(1);
void SchreibenGObject(benchmark::State& zustand) {
    GElement* element = NeuesGElement();
    double breite = 0;
    for (auto _ : zustand)
        g_object_set(element, "width", breite = zustand.range() - breite, nullptr);
    g_object_unref(element);
}
BENCHMARK(SchreibenGObject)->Arg(0)->Arg(1);

void EinBeobachter(benchmark::State& zustand) {
    auto element = Neu<Element>();
    double breite = 0, gehoert = 0;
    element->Abonniere(Element::WidthProperty, [&](TervanObject&, double, double neu) { gehoert += neu; });
    for (auto _ : zustand)
        element->SetWidth(breite = 1 - breite);
    benchmark::DoNotOptimize(gehoert);
}
BENCHMARK(EinBeobachter);
void EinBeobachterGObject(benchmark::State& zustand) {
    GElement* element = NeuesGElement();
    double breite = 0, gehoert = 0;
    auto hoere = +[](GElement* quelle, GParamSpec*, double* summe) { *summe += quelle->werte[PROP_WIDTH]; };
    g_signal_connect(element, "notify::width", G_CALLBACK(hoere), &gehoert);
    for (auto _ : zustand)
        g_object_set(element, "width", breite = 1 - breite, nullptr);
    benchmark::DoNotOptimize(gehoert);
    g_object_unref(element);
}
BENCHMARK(EinBeobachterGObject);

/// Calls `haenge(parent, child)` for a tree of 10,000 objects with ten children each.
template <typename T, typename F>
void BaueBaum(std::vector<T>& baum, F haenge) {
    for (size_t i = 1; i < 10'000; i++)
        haenge(baum[(i - 1) / 10], baum[i]);
}
void Vererben(benchmark::State& zustand) {
    std::vector<Ref<Element>> baum;
    for (int i = 0; i < 10'000; i++)
        baum.push_back(Neu<Element>());
    BaueBaum(baum, [](auto& eltern, auto& kind) { eltern->FuegeEin(kind); });
    double groesse = 1;
    for (auto _ : zustand)
        baum[0]->SetFontSize(groesse = 3 - groesse);
    if (baum.back()->FontSize() != groesse)
        zustand.SkipWithError("not inherited");
}
BENCHMARK(Vererben)->Unit(benchmark::kMicrosecond);
void VererbenGObject(benchmark::State& zustand) {
    std::vector<GElement*> baum;
    for (int i = 0; i < 10'000; i++)
        baum.push_back(NeuesGElement());
    BaueBaum(baum, [](auto& eltern, auto& kind) { eltern->kinder->push_back(kind); });
    double groesse = 1;
    for (auto _ : zustand)
        g_object_set(baum[0], "font-size", groesse = 3 - groesse, nullptr);
    if (baum.back()->werte[PROP_FONT_SIZE] != groesse)
        zustand.SkipWithError("not inherited");
    g_object_unref(baum[0]);
}
BENCHMARK(VererbenGObject)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI
