/*
 * Presents a framework object to the property grid as named texts and writes entered texts back.
 * Objektquelle collects the properties once, in Aufbau(), and subscribes to each; reading and
 * writing then work on that collection, and a change to one of them raises Geaendert. Apart from
 * that, FindeWerttyp() finds value types by name for other sources.
 */
#include "ui/controls/eigenschaften/PropertySource.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/larix/Werteleser.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"

#include <unordered_map>

namespace Tervan::UI::Controls {

using Markup::Werteleser;

namespace {

/// Calls a function for each registered property that a class has itself.
template <typename F>
void FuerEigene(const Typ& klasse, F&& f) {
    // Base classes are not visited; callers that want them walk along Basis(). The cast skips
    // members that are no properties.
    for (auto* glied = klasse.ErstesGlied(); glied; glied = glied->Naechstes())
        if (auto* eigenschaft = dynamic_cast<const TervanProperty<>*>(glied))
            f(*eigenschaft);
}

/// The properties of an object.
class Objektquelle final : public PropertySource {
    TERVAN_KLASSE(Objektquelle, PropertySource, u"Tervan.UI.Controls")

public:
    explicit Objektquelle(Ref<TervanObject> objekt) : objekt_(std::move(objekt)) {}
    // The object may live longer than its source, and the subscriptions call back into this
    // source.
    ~Objektquelle() override {
        for (const Ref<Griff>& abo : abos_)
            abo->Dispose();
    }

    std::vector<PropertyItem> LiesEigenschaften() const override {
        std::vector<PropertyItem> eintraege;
        eintraege.reserve(eigenschaften_.size());
        // Keeps the order of Aufbau(), which also decides the order of the categories. A read-only
        // property never counts as set, so there is nothing to take back.
        for (const TervanProperty<>* e : eigenschaften_)
            eintraege.push_back({.Name = NameVon(*e),
                                 .Werttyp = &e->Werttyp(),
                                 .Wert = Text(e->LiesAus(*objekt_)),
                                 .Kategorie = std::u16string(e->OwnerType().Name()),
                                 .NurLesbar = e->ReadOnly(),
                                 .IstGesetzt = !e->ReadOnly() && objekt_->HasLocalValue(*e)});
        return eintraege;
    }

    Aufgabe<> SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) override {
        const auto ort =
            std::ranges::find_if(eigenschaften_, [&](auto* e) { return NameVon(*e) == eintrag.Name; });
        // An unknown name ends quietly, without an error for the row.
        if (ort == eigenschaften_.end())
            co_return;
        if (!wert) {
            objekt_->ClearValue(**ort);
            co_return;
        }
        // Read completely before anything is written: "x" for a Width gives null, the exception
        // ends the task, and the old value stays.
        const Ref<Objekt> gelesen = Werteleser::TryLies(*wert, (*ort)->Werttyp());
        if (!gelesen)
            throw ArgumentException(Formatiere(Standardtexte::Text(Standardtext::UngueltigerWert), *wert),
                                    u"wert");
        (*ort)->SchreibeIn(*objekt_, gelesen);
    }

protected:
    void Aufbau() override {
        // Goes from the object's own class to its bases, so the most derived category comes first.
        // Attached properties wait for the steps below.
        for (const Typ* t = &objekt_->GetType(); t; t = t->Basis())
            FuerEigene(*t, [this](const TervanProperty<>& e) { e.Attached() ? void() : Nimm(e); });
        auto* element = Als<FrameworkElement>(objekt_);
        if (!element)
            return;
        auto nimmAngehaengte = [this](const TervanProperty<>& e) { e.Attached() ? Nimm(e) : void(); };
        FuerEigene(TextElement::Klasse(), nimmAngehaengte);
        // The parent is asked only here; a later move to another parent doesn't change the
        // collection.
        auto* eltern = element->VisualParent();
        for (const Typ* t = eltern ? &eltern->GetType() : nullptr; t; t = t->Basis())
            FuerEigene(*t, nimmAngehaengte);
    }

private:
    // Leaves out value types that can't be read from text, and doesn't subscribe to them either.
    void Nimm(const TervanProperty<>& eigenschaft) {
        if (!Werteleser::Kennt(eigenschaft.Werttyp()))
            return;
        eigenschaften_.push_back(&eigenschaft);
        abos_.push_back(objekt_->Abonniere(eigenschaft, Rueckruf<>(this, &Objektquelle::Melde)));
    }
    void Melde() { Geaendert(); }

    // Gives "Grid.Row" for an attached property and "Width" for others. SetzeEigenschaft()
    // searches with the same names, so both must come from here.
    static std::u16string NameVon(const TervanProperty<>& e) {
        return e.Attached() ? Verbinde(e.OwnerType().Name(), u".", e.Name()) : std::u16string(e.Name());
    }
    static std::u16string Text(const Ref<Objekt>& wert) {
        if (!wert)
            return {};
        if (auto text = Werteleser::TrySchreibe(*wert))
            return *text;
        // A known property type doesn't ensure a value with a text: Content can hold any object,
        // which then shows its class name.
        const bool istObjekt = wert->GetType().IstEin(Objekt::Klasse()); // else a number that is none
        return std::u16string(istObjekt ? wert->GetType().Name() : u"");
    }

    const Ref<TervanObject> objekt_;
    std::vector<const TervanProperty<>*> eigenschaften_;
    std::vector<Ref<Griff>> abos_;
};

} // namespace

Ref<PropertySource> PropertySource::Fuer(const Ref<TervanObject>& objekt) {
    return Neu<Objektquelle>(objekt);
}

const Typ* PropertyItem::FindeWerttyp(std::u16string_view name) {
    // Built at the first call and kept, so classes registered later are missing. If two types
    // share a simple name, the first one found stays.
    static const auto typen = [] {
        std::unordered_map<std::u16string_view, const Typ*> gefunden;
        for (const Typ* klasse : Typ::Alle())
            FuerEigene(*klasse, [&](const TervanProperty<>& e) {
                gefunden.emplace(e.Werttyp().Name(), &e.Werttyp());
            });
        return gefunden;
    }();
    const auto ort = typen.find(name);
    return ort == typen.end() ? nullptr : ort->second;
}

} // namespace Tervan::UI::Controls
