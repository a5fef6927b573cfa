/*
 * Finds what a name in markup stands for and carries out the reads, writes and subscriptions on
 * it. Lookups of properties and events climb from a class through its bases and return a small
 * handle, which points either to a registered property or event in Feld or to a plain member in
 * Glied. The methods of these handles branch on which of the two is set. Subscribing to a
 * registered event gives an object whose Dispose removes the handler again.
 */
#include "ui/larix/LarixLaufzeit.h"

#include "basis/zahlen/DateTime.h"
#include "ui/core/UIElement.h"

namespace Tervan::UI::Markup::Laufzeit {

namespace {

/// The registered member of a class itself that has a name and meets a condition.
template <typename G, typename F>
const G* Registriertes(const Typ& typ, std::u16string_view name, F&& passt) {
    // Looks only at members the class registers itself; callers that want inherited ones go
    // through the bases.
    for (auto* glied = typ.ErstesGlied(); glied; glied = glied->Naechstes())
        if (auto* g = dynamic_cast<const G*>(glied); g && g->Name() == name && passt(*g))
            return g;
    return nullptr;
}

template <typename F>
const EinfachesGlied* Einfaches(const Typ& typ, std::u16string_view name, F&& passt) {
    for (const EinfachesGlied& glied : typ.EinfacheGlieder())
        if (glied.Name == name && passt(glied))
            return &glied;
    return nullptr;
}

/// Ends the handling of a routed event.
class Ereignisgriff final : public Griff {
public:
    Ereignisgriff(UIElement& element, const RoutedEvent<>& ereignis, const Rueckruf<>& handler)
        : element_(&element), ereignis_(ereignis),
          handler_([handler](UIElement&, RoutedEventArgs&) { handler(); }) {
        element.AddHandler(ereignis_, handler_);
    }
    void Dispose() override {
        // Emptying element_ first makes a second Dispose do nothing. The weak reference doesn't
        // keep the element alive, so it may be gone by now.
        if (auto element = std::exchange(element_, {}).Hole())
            element->RemoveHandler(ereignis_, handler_);
    }

private:
    Schwach<UIElement> element_;
    const RoutedEvent<>& ereignis_;
    const RoutedEventHandler<RoutedEventArgs> handler_;
};

template <typename T>
bool IstGesetzt(const TervanObject& objekt, const TervanProperty<>& feld, const Ref<Objekt>& wert) {
    // The cast fails for a property of another type, so wert is unpacked as T only where the
    // property holds a T.
    auto* typisiertes = dynamic_cast<const TervanProperty<T>*>(&feld);
    return typisiertes && objekt.TryReadLocalValue(*typisiertes) == PackeAus<T>(wert);
}

} // namespace

bool LarixEigenschaft::NimmtNull() const {
    if (!Feld)
        return Werttyp().IstEin(Objekt::Klasse());
    // A registered property has no flag to ask, so null is put to its own check, and a thrown
    // Ausnahme means no.
    try {
        Feld->PruefeWert(nullptr);
        return true;
    } catch (const Ausnahme&) {
        return false;
    }
}

Ref<Objekt> LarixEigenschaft::LiesAus(const Objekt& objekt) const {
    return Feld->LiesAus(static_cast<const TervanObject&>(objekt));
}

bool LarixEigenschaft::Hat(const Objekt& objekt, const Ref<Objekt>& wert) const {
    const auto& traeger = static_cast<const TervanObject&>(objekt);
    // If 150 was set locally but a limit lets only 100 take effect, the comparison with the local
    // value still finds 150.
    return Feld->Gilt(traeger, wert) || IstGesetzt<double>(traeger, *Feld, wert) ||
           IstGesetzt<DateTime>(traeger, *Feld, wert);
}

void LarixEigenschaft::Setze(Objekt& objekt, const Ref<Objekt>& wert) const {
    if (!Feld)
        return Glied->Setze(objekt, wert);
    Feld->OwnerType().RichteEin();
    Feld->SchreibeIn(static_cast<TervanObject&>(objekt), wert);
}

Ref<Griff> LarixEreignis::Abonniere(Objekt& objekt, const Rueckruf<>& handler) const {
    if (!Feld)
        return Glied->Abonniere(objekt, handler);
    // The cast holds because TryEreignis returns a Feld only for types derived from UIElement.
    return Neu<Ereignisgriff>(static_cast<UIElement&>(objekt), *Feld, handler);
}

const Typ* LarixLaufzeit::TryTyp(std::u16string_view name) {
    const Typ* typ = Typ::Finde(name);
    // Not hosts, services, data …, which would begin to work as soon as they are there.
    const bool bekannt =
        typ && typ->Name() == name && typ->IstErzeugbar() &&
        (typ->Namensraum() == u"Tervan.UI.Controls" || typ->Namensraum() == u"Tervan.UI.Layout" ||
         typ->Namensraum() == u"Tervan.UI.Shapes" || typ->Namensraum() == u"Tervan.UI.Themes");
    return bekannt ? typ : nullptr;
}

std::optional<LarixEigenschaft> LarixLaufzeit::TryEigenschaft(const Typ& typ, std::u16string_view name) {
    // The nearest class wins, and within one class a registered property comes before a plain
    // member. Attached properties and events are passed over here.
    for (const Typ* t = &typ; t; t = t->Basis()) {
        if (auto* feld = Registriertes<TervanProperty<>>(*t, name, [](auto& e) { return !e.Attached(); }))
            return LarixEigenschaft{.Feld = feld};
        if (auto* glied = Einfaches(*t, name, [](auto& g) { return !g.Abonniere; }))
            return LarixEigenschaft{.Glied = glied};
    }
    return std::nullopt;
}

std::optional<LarixEreignis> LarixLaufzeit::TryEreignis(const Typ& typ, std::u16string_view name) {
    // Links are no elements: what they raise begins at their text.
    auto beginntDort = [&](auto&) { return typ.IstEin(UIElement::Klasse()); };
    for (const Typ* t = &typ; t; t = t->Basis()) {
        if (auto* feld = Registriertes<RoutedEvent<>>(*t, name, beginntDort))
            return LarixEreignis{.Feld = feld};
        if (auto* glied = Einfaches(*t, name, [](auto& g) { return bool(g.Abonniere); }))
            return LarixEreignis{.Glied = glied};
    }
    return std::nullopt;
}

std::optional<LarixEigenschaft> LarixLaufzeit::TryAngehaengt(std::u16string_view besitzer,
                                                             std::u16string_view name) {
    // The owner need not be a class that markup can create, and its bases are not searched: the
    // property must be registered by the named class itself.
    const Typ* typ = Typ::Finde(besitzer);
    if (!typ || typ->Name() != besitzer)
        return std::nullopt;
    auto* feld = Registriertes<TervanProperty<>>(*typ, name, [](auto& e) { return e.Attached(); });
    return feld ? std::optional(LarixEigenschaft{.Feld = feld}) : std::nullopt;
}

} // namespace Tervan::UI::Markup::Laufzeit
