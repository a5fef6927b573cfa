#include "ui/text/Inline.h"

#include "basis/fehler/Meldung.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

namespace {

constexpr int MaxTiefe = 64;
constexpr int MaxInlines = 100'000;

/// From the object up through the inlines around it, at most one step further than trees are deep.
template <typename F>
void Steige(TervanObject* ab, F&& besuche) {
    for (int i = 0; ab && i <= MaxTiefe; i++) {
        besuche(*ab);
        auto* inlines = Als<Inline>(ab);
        ab = inlines ? inlines->Eltern() : nullptr;
    }
}

/// How many levels the inline has, itself included, when it stands on level `ebene`.
int Tiefe(const Inline& eines, int ebene) {
    auto* span = Als<Span>(&eines);
    int tiefste = ebene;
    if (span && ebene <= MaxTiefe)
        for (size_t i = 0; i < span->Inlines.Count(); i++)
            tiefste = std::max(tiefste, Tiefe(span->Inlines[i], ebene + 1));
    return tiefste;
}

} // namespace

// Inlines ---------------------------------------------------------------------------------

TERVAN_DEFINIERE(
    Inline, TextDecorationsProperty, .Changed = &Inline::Geaendert,
    .Validate = [](Controls::TextDecorations wert) { return int(wert) < 8; });
TERVAN_DEFINIERE(Inline, BackgroundProperty, .Changed = &Inline::Neuzeichnen);
TERVAN_DEFINIERE(Inline, BaselineAlignmentProperty, .Changed = &Inline::Geaendert,
                 .Validate = IstMitglied<Controls::BaselineAlignment>);
TERVAN_DEFINIERE(Run, TextProperty, .Changed = &Run::Geaendert);
TERVAN_DEFINIERE(InlineUIContainer, ChildProperty, .Changed = &InlineUIContainer::Geaendert);

void Inline::Aufbau() {
    TervanObject::Aufbau();
    HoereAufJedes(); // what isn't set comes from the inlines around it
}

void Inline::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    if (&eigenschaft == &TextElement::ForegroundProperty)
        Neuzeichnen();
    else if (eigenschaft.OwnerType() == TextElement::Klasse())
        Geaendert();
}

TervanObject* Inline::Wurzel() const {
    TervanObject* oberstes = nullptr;
    Steige(eltern_, [&](TervanObject& objekt) { oberstes = &objekt; });
    return Als<Inline>(oberstes) ? nullptr : oberstes;
}

void Inline::Geaendert() {
    if (auto* block = Als<TextBlock>(Wurzel()))
        block->InlinesGeaendert();
}

void Inline::Neuzeichnen() {
    if (auto* block = Als<TextBlock>(Wurzel()))
        block->InvalidateVisual();
}

void Bold::Aufbau() {
    Span::Aufbau();
    TextElement::SetFontWeight(*this, 700);
}

// Collections -------------------------------------------------------------------------------

InlineCollection::~InlineCollection() { Trenne(); }

void InlineCollection::Trenne() {
    for (auto& eines : inlines_)
        eines->eltern_ = nullptr;
    inlines_.clear();
}

void InlineCollection::Insert(size_t index, const Ref<Inline>& neues) {
    if (!neues)
        throw ArgumentNullException(u"inline");
    besitzer_.PruefeZugriff();
    neues->PruefeZugriff();
    if (index > Count())
        throw ArgumentOutOfRangeException(u"index");
    if (neues->eltern_)
        throw InvalidOperationException(u"Das Inline steckt schon in einer Sammlung.");
    int darueber = 0;
    Steige(&besitzer_, [&](TervanObject& objekt) {
        if (&objekt == neues.get())
            throw InvalidOperationException(
                u"Ein Span kann nicht sich selbst oder einen Vorfahren enthalten.");
        darueber++;
    });
    if (darueber + Tiefe(*neues, 1) > MaxTiefe + 1)
        throw InvalidOperationException(
            Verbinde(u"Die Inlines wären tiefer als ", MaxTiefe, u" Ebenen verschachtelt."));
    inlines_.insert(inlines_.begin() + ptrdiff_t(index), neues);
    neues->eltern_ = &besitzer_;
    Geaendert();
}

void InlineCollection::Clear() {
    besitzer_.PruefeZugriff();
    Trenne();
    Geaendert();
}

void InlineCollection::Geaendert() {
    if (auto* block = Als<TextBlock>(&besitzer_))
        block->InlinesGeaendert();
    else if (auto* eines = Als<Inline>(&besitzer_))
        eines->Geaendert();
}

void InlineCollection::Sammle(Inlinetext& ziel) const {
    for (auto& eines : inlines_) {
        if (++ziel.Inlines > MaxInlines)
            return;
        eines->Sammle(ziel);
    }
}

} // namespace Tervan::UI::Controls
