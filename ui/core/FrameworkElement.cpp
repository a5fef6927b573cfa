#include "ui/core/FrameworkElement.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Unicode.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/stil/StilZustand.h"
#include "ui/core/stil/Theme.h"

#include <unordered_set>

namespace Tervan::UI {

namespace {

bool IstObergrenze(double wert) { return wert >= 0; }

/// An element in the place of data.
class Elementdaten final : public Objekt {
    TERVAN_KLASSE(Elementdaten, Objekt, u"Tervan.UI")

public:
    explicit Elementdaten(Visual* element) : Element(element) {}
    bool Equals(const Objekt& anderes) const override {
        auto* daten = Als<Elementdaten>(&anderes);
        return daten && daten->Element == Element;
    }
    size_t GetHashCode() const override { return Element.GetHashCode(); }
    std::u16string ToString() const override { return WertText(Element.Hole()); }

    const Schwach<Visual> Element;
};

} // namespace

// Properties and events, in the order in which the class registers them -----------------

TERVAN_DEFINIERE(FrameworkElement, DataContextProperty, .Inherits = true);
#define LAENGE(Name, vorgabe, pruefung)                                                                      \
    TERVAN_DEFINIERE(FrameworkElement, Name##Property, .DefaultValue = vorgabe,                              \
                     .Changed = &FrameworkElement::MasseGeaendert, .Validate = pruefung)
LAENGE(Width, Unbestimmt, IstLaengeOderUnbestimmt);
LAENGE(Height, Unbestimmt, IstLaengeOderUnbestimmt);
LAENGE(MinWidth, 0, IstLaenge);
LAENGE(MinHeight, 0, IstLaenge);
LAENGE(MaxWidth, Unendlich, IstObergrenze);
LAENGE(MaxHeight, Unendlich, IstObergrenze);
TERVAN_DEFINIERE(FrameworkElement, MarginProperty, .Changed = &FrameworkElement::MasseGeaendert,
                 .Validate = &Thickness::IstEndlich);
TERVAN_DEFINIERE(FrameworkElement, HorizontalAlignmentProperty,
                 .DefaultValue = UI::HorizontalAlignment::Stretch,
                 .Changed = &FrameworkElement::AusrichtungGeaendert,
                 .Validate = IstMitglied<UI::HorizontalAlignment>);
TERVAN_DEFINIERE(FrameworkElement, VerticalAlignmentProperty, .DefaultValue = UI::VerticalAlignment::Stretch,
                 .Changed = &FrameworkElement::AusrichtungGeaendert,
                 .Validate = IstMitglied<UI::VerticalAlignment>);
TERVAN_DEFINIERE(
    FrameworkElement, NameProperty, .Validate = [](const std::u16string& wert) { return IstName(wert); });
TERVAN_DEFINIERE(FrameworkElement, TagProperty);
TERVAN_DEFINIERE(
    FrameworkElement, FlowDirectionProperty, .Changed = &FrameworkElement::RichtungGeaendert,
    .Validate = [](UI::FlowDirection wert) { return wert <= UI::FlowDirection::MatchParent; },
    .Inherits = true);
const RoutedEvent<RequestBringIntoViewEventArgs> FrameworkElement::RequestBringIntoViewEvent{
    Klasse(), u"RequestBringIntoView", RoutingStrategy::Bubble};

const TervanProperty<Ref<Style>> FrameworkElement::StyleProperty{
    Klasse(), u"Style", {.Changed = &FrameworkElement::StilGeaendert}};
const TervanProperty<Ref<Theme>> FrameworkElement::ThemeProperty{
    Klasse(), u"Theme", {.Changed = &FrameworkElement::ThemeGewechselt, .Inherits = true}};

Objekt* FrameworkElement::DataContext() const {
    Objekt* daten = GetValue(DataContextProperty);
    auto* element = Als<Elementdaten>(daten);
    return element ? element->Element.Hole().get() : daten;
}
void FrameworkElement::SetDataContext(const Objektgabe& daten) {
    auto* element = Als<Visual>(daten.get());
    SetValue(DataContextProperty, element ? Ref<Objekt>(Neu<Elementdaten>(element)) : Ref(daten.get()));
}

FrameworkElement::FrameworkElement() = default;
FrameworkElement::~FrameworkElement() = default;

void FrameworkElement::Aufbau() {
    UIElement::Aufbau();
    WendeThemeStilAn();
}

// Size and place ------------------------------------------------------------------------

namespace {

/// Where a box stands in its room. Works for both axes, whose alignments have the same numbers.
double Versatz(HorizontalAlignment ausrichtung, double verfuegbar, double groesse) {
    switch (ausrichtung) {
    case HorizontalAlignment::Left:
        return 0;
    case HorizontalAlignment::Right:
        return verfuegbar - groesse;
    case HorizontalAlignment::Stretch:
        return verfuegbar < groesse ? 0 : (verfuegbar - groesse) / 2;
    default:
        return (verfuegbar - groesse) / 2;
    }
}

} // namespace

FrameworkElement::Grenzen::Grenzen(double explizit, double min, double max)
    : Oben(Max(Min(explizit == explizit ? explizit : Unendlich, max), min)) {
    Unten = Max(Min(Oben, explizit == explizit ? explizit : 0), min);
}
double FrameworkElement::Grenzen::operator()(double laenge) const { return Begrenze(laenge, Unten, Oben); }

FrameworkElement::Layoutmasse FrameworkElement::LiesMasse() {
    if (!std::exchange(masseGelten_, true)) {
        const Layoutmasse neue{Margin(),
                               {Width(), MinWidth(), MaxWidth()},
                               {Height(), MinHeight(), MaxHeight()},
                               HorizontalAlignment(),
                               VerticalAlignment()};
        masse_ = neue == Layoutmasse() ? nullptr : std::make_unique<const Layoutmasse>(neue);
    }
    return masse_ ? *masse_ : Layoutmasse();
}

void FrameworkElement::MasseGeaendert() {
    masseGelten_ = false;
    InvalidateMeasure();
}
void FrameworkElement::AusrichtungGeaendert() {
    masseGelten_ = false;
    InvalidateArrange();
}

Size FrameworkElement::MeasureCore(Size verfuegbar) {
    Layoutmasse masse = LiesMasse();
    const auto& [rand, breite, hoehe, waagrecht, senkrecht] = masse;
    auto miss = [&] {
        return MeasureOverride({breite(Max(0.0, verfuegbar.Width - rand.Waagrecht())),
                                hoehe(Max(0.0, verfuegbar.Height - rand.Senkrecht()))});
    };
    Size wunsch = miss();
    if (!masseGelten_) { // who has just got its template may have taken another size
        masse = LiesMasse();
        wunsch = miss();
    }
    inhalt_ = {breite(IstLaenge(wunsch.Width) ? wunsch.Width : 0),
               hoehe(IstLaenge(wunsch.Height) ? wunsch.Height : 0)};
    const Size ganz{Max(0.0, inhalt_.Width + rand.Left + rand.Right),
                    Max(0.0, inhalt_.Height + rand.Top + rand.Bottom)};
    if (IstGenuegsam() && (ganz.Width > verfuegbar.Width || ganz.Height > verfuegbar.Height ||
                           GenuegsameKlasse() != &GetType()))
        SetzeGenuegsam(false);
    return {Min(ganz.Width, verfuegbar.Width), Min(ganz.Height, verfuegbar.Height)};
}

void FrameworkElement::ArrangeCore(const Rect& endgueltig) {
    const auto [rand, breite, hoehe, waagrecht, senkrecht] = LiesMasse();
    const Size platz{Max(0.0, endgueltig.Width - rand.Waagrecht()),
                     Max(0.0, endgueltig.Height - rand.Senkrecht())};

    Size groesse = inhalt_;
    if (waagrecht == UI::HorizontalAlignment::Stretch)
        groesse.Width = Max(groesse.Width, platz.Width);
    if (senkrecht == UI::VerticalAlignment::Stretch)
        groesse.Height = Max(groesse.Height, platz.Height);
    groesse.Width = Min(groesse.Width, breite.Oben);
    groesse.Height = Min(groesse.Height, hoehe.Oben);

    const Size eigene = ArrangeOverride(groesse);
    if (IstLaenge(eigene.Width))
        groesse.Width = eigene.Width;
    if (IstLaenge(eigene.Height))
        groesse.Height = eigene.Height;

    Rect lage{endgueltig.X + rand.Left + Versatz(waagrecht, platz.Width, groesse.Width),
              endgueltig.Y + rand.Top +
                  Versatz(UI::HorizontalAlignment(senkrecht), platz.Height, groesse.Height),
              groesse.Width, groesse.Height};
    if (auto* eltern = Als<FrameworkElement>(VisualParent());
        eltern && eltern->BleibtUngespiegelt() && eltern->FlowDirection() == UI::FlowDirection::RightToLeft)
        lage.X = endgueltig.X + endgueltig.Right() - lage.X - lage.Width;
    groesse_ = groesse;
    SetzeLage(Runde(lage));
}

Size FrameworkElement::MeasureOverride(Size verfuegbar) {
    Size groesste;
    bool genuegsam = true;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(verfuegbar);
        groesste.Width = std::max(groesste.Width, kind.DesiredSize().Width);
        groesste.Height = std::max(groesste.Height, kind.DesiredSize().Height);
        genuegsam &= kind.IstGenuegsam();
    }
    return Genuegt(groesste, genuegsam);
}

Size FrameworkElement::ArrangeOverride(Size endgueltig) {
    for (UIElement& kind : Kinder<UIElement>())
        kind.Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    return endgueltig;
}

void FrameworkElement::BringIntoView(const Rect& bereich) {
    PruefeZugriff();
    if (!bereich.IstEndlich())
        return;
    RequestBringIntoViewEventArgs e(*this, bereich);
    RaiseEvent(e);
}

// Direction of writing ---------------------------------------------------------------------

void FrameworkElement::SetFlowDirection(UI::FlowDirection richtung) {
    if (richtung == UI::FlowDirection::MatchParent)
        ClearValue(FlowDirectionProperty);
    else
        SetValue(FlowDirectionProperty, richtung);
}

UI::RightToLeft FrameworkElement::RightToLeft() const {
    if (!HasLocalValue(FlowDirectionProperty))
        return UI::RightToLeft::Inherit;
    return FlowDirection() == UI::FlowDirection::RightToLeft ? UI::RightToLeft::Yes : UI::RightToLeft::No;
}

void FrameworkElement::SetRightToLeft(UI::RightToLeft wert) {
    if (wert > UI::RightToLeft::Inherit)
        throw ArgumentOutOfRangeException(u"value", u"Unbekannter Wert.");
    SetFlowDirection(UI::FlowDirection(wert)); // the members correspond
}

bool FrameworkElement::DarstellungRechtsNachLinks() const {
    return FlowDirection() == UI::FlowDirection::RightToLeft && !BleibtUngespiegelt();
}

void FrameworkElement::RichtungGeaendert() {
    // Whoever writes the property itself, such as markup and styles, means the same by it as
    // SetFlowDirection.
    if (FlowDirection() == UI::FlowDirection::MatchParent)
        for (Vorrang stufe :
             {Vorrang::Lokal, Vorrang::Animation, Vorrang::Trigger, Vorrang::Style, Vorrang::Theme})
            if (Entscheidet(FlowDirectionProperty, stufe))
                return ClearValue(FlowDirectionProperty, stufe);
    SchreibrichtungGeaendert();
    SpiegelungGeaendert();
    if (BleibtUngespiegelt()) // then its children change sides
        for (UIElement& kind : Kinder<UIElement>())
            kind.InvalidateArrange();
}

// Names -------------------------------------------------------------------------------------

bool FrameworkElement::IstName(std::u16string_view text) {
    if (text.empty())
        return true;
    return !IstZiffer(text[0]) && std::all_of(text.begin(), text.end(), [](char16_t c) {
        return c == u'_' || IstBuchstabe(c) || IstZiffer(c);
    });
}

FrameworkElement* FrameworkElement::FindName(std::u16string_view name) {
    if (name.empty())
        return nullptr;
    std::vector<Visual*> offen{this};
    std::unordered_set<const Visual*> anderswo;
    while (!offen.empty()) {
        Visual* v = offen.back();
        offen.pop_back();
        auto* element = Als<FrameworkElement>(v);
        if (element && element->Name() == name)
            return element;
        if (element && element != this && element->IstNamensbereich())
            continue;
        // What is shown already is met among the descendants.
        if (Visual* inhalt = element ? element->InhaltAnderswo() : nullptr;
            inhalt && !element->Enthaelt(inhalt) && anderswo.insert(inhalt).second)
            offen.push_back(inhalt);
        for (size_t i = v->VisualChildrenCount(); i-- > 0;)
            offen.push_back(&v->GetVisualChild(i));
    }
    return nullptr;
}

// Styles and themes -------------------------------------------------------------------------

namespace {

Theme& Geltendes(Theme* theme) { return theme ? *theme : Theme::Standard(); }

} // namespace

Theme& FrameworkElement::GeltendesTheme() const { return Geltendes(Theme()); }

// In all that follows, writing the values of a style may change the style again. Then the last one counts.

Ref<StilZustand> FrameworkElement::NeuerZustand(Ref<UI::Style> stil, Vorrang basis, Vorrang trigger) {
    auto zustand = Neu<StilZustand>(*this, std::move(stil), basis, trigger);
    if (zustand->Stil().HatTrigger())
        HoereMit();
    return zustand;
}

void FrameworkElement::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    for (const Ref<StilZustand>& zustand : {themeStil_, stil_})
        if (zustand)
            zustand->Geaendert(eigenschaft);
}

void FrameworkElement::WendeThemeStilAn() {
    const Ref<UI::Style> stil = GeltendesTheme().StilFuer(GetType());
    if (!themeStil_ || &themeStil_->Stil() != stil.get()) {
        if (const Ref<StilZustand> alt = std::exchange(themeStil_, nullptr))
            alt->Loese(stil.get());
        if (themeStil_ || !stil)
            return;
        themeStil_ = NeuerZustand(stil, Vorrang::Theme, Vorrang::Theme);
    }
    const Ref<StilZustand> zustand = themeStil_;
    zustand->Wende();
}

void FrameworkElement::StilGeaendert(UI::Style*, UI::Style* neu) {
    const Ref<StilZustand> alt = std::exchange(stil_, nullptr);
    Sammler fehler;
    const bool passt = !neu || fehler.Versuche([&] {
        if (!GetType().IstEin(neu->TargetType()))
            throw InvalidOperationException(Verbinde(u"Der Style für ", neu->TargetType().Name(),
                                                     u" passt nicht auf ", GetType().Name(), u"."));
        neu->Versiegle();
    });
    if (alt)
        alt->Loese(passt ? neu : nullptr);
    fehler.Wirf();
    if (!neu || stil_ || Style() != neu)
        return;
    const Ref<StilZustand> zustand = stil_ = NeuerZustand(neu, Vorrang::Style, Vorrang::Trigger);
    zustand->Wende();
}

void FrameworkElement::WendeStileAn(Sammler& fehler) {
    liestStile_ = true;
    SignalArgs::Versuche(fehler, [&] { WendeThemeStilAn(); });
    if (const Ref<StilZustand> zustand = stil_)
        SignalArgs::Versuche(fehler, [&] { zustand->Wende(); });
    liestStile_ = false;
}

void FrameworkElement::ThemeGewechselt(UI::Theme* alt, UI::Theme* neu) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    WendeStileAn(fehler);
    SignalArgs::Versuche(fehler, [&] { OnThemeChanged(Geltendes(alt), Geltendes(neu)); });
    SignalArgs::Wirf(fehler);
}

void FrameworkElement::OnThemeChanged(UI::Theme&, UI::Theme&) {
    InvalidateMeasure();
    InvalidateVisual();
}

// Resources -----------------------------------------------------------------------------------

ResourceDictionary& FrameworkElement::Resources() {
    if (!ressourcen_)
        ressourcen_ =
            Neu<ResourceDictionary>(Rueckruf<>(this, &FrameworkElement::RessourcenGeaendert), Heimatfaden());
    return *ressourcen_;
}

const Ref<Objekt>* FrameworkElement::SucheRessource(const RessourcenSchluessel<>& schluessel) const {
    const Visual* v = this;
    for (int i = 0; v && i < MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* element = Als<FrameworkElement>(v); element && element->ressourcen_)
            if (auto* wert = element->ressourcen_->Suche(schluessel))
                return wert;
    return GeltendesTheme().Ressourcen->Suche(schluessel);
}

void FrameworkElement::OnRessourcenGeaendert() {
    InvalidateMeasure();
    InvalidateVisual();
}

namespace {

/// Where the resources of elements have yet to be read anew, while that is done on a thread.
thread_local std::vector<Visual*>* offeneLaeufe = nullptr;

} // namespace

void FrameworkElement::RessourcenGeaendert() {
    if (offeneLaeufe) {
        Visual* oberstes = &Oberstes();
        if (std::find(offeneLaeufe->begin(), offeneLaeufe->end(), oberstes) == offeneLaeufe->end())
            offeneLaeufe->push_back(oberstes);
        return;
    }

    constexpr int hoechstens = 64;
    SignalArgs::Bereich bereich; // whoever waits in the list lives as long
    std::vector<Visual*> offen{this};
    struct Lauf {
        explicit Lauf(std::vector<Visual*>& offen) { offeneLaeufe = &offen; }
        ~Lauf() { offeneLaeufe = nullptr; }
    } dieser(offen);
    Sammler fehler;
    for (int lauf = 0; !offen.empty() && lauf < hoechstens; lauf++) {
        Visual& start = *offen.front();
        offen.erase(offen.begin());
        LiesRessourcenNeu(start, 0, fehler);
    }
    if (!offen.empty())
        SignalArgs::Versuche(fehler, [&] {
            throw InvalidOperationException(Verbinde(
                u"Ressourcenänderungen lösen sich über ", hoechstens,
                u" Läufe gegenseitig aus (ein Rückruf schreibt immer wieder in ein Wörterbuch); das weitere "
                u"Nachlaufen entfällt."));
        });
    SignalArgs::Wirf(fehler);
}

/// Whether there are resources of elements to be seen from a place, or what is there still shows earlier
/// ones.
bool FrameworkElement::SiehtRessourcen(const Visual* v) {
    for (int i = 0; v && i < MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* element = Als<FrameworkElement>(v);
            element && (element->ressourcen_ || element->hatFruehere_))
            return true;
    return false;
}

/// Trees are built from the inside out: what refers to resources of a window finds them only now. And what
/// comes from another window leaves them there.
void FrameworkElement::Eingefuegt() {
    if (!std::exchange(hatFruehere_, false) && !SiehtRessourcen(RoutenEltern()))
        return;
    Sammler fehler;
    LiesRessourcenNeu(*this, 0, fehler);
    SignalArgs::Wirf(fehler);
}

void FrameworkElement::KindEntfernt(Visual& kind, Visual& wurzel) {
    if (auto* element = Als<FrameworkElement>(&kind))
        element->hatFruehere_ |= SiehtRessourcen(kind.RoutenEltern() ? kind.RoutenEltern() : this);
    UIElement::KindEntfernt(kind, wurzel);
}

void FrameworkElement::LiesRessourcenNeu(Visual& v, int tiefe, Sammler& fehler) {
    if (auto* element = Als<FrameworkElement>(&v)) {
        element->WendeStileAn(fehler);
        SignalArgs::Versuche(fehler, [&] { element->OnRessourcenGeaendert(); });
    }
    if (tiefe >= MaxTiefe || IstGenau<OverlayEbene>(&v)) // what is open there is reached through its owners
        return;
    for (Visual& kind : v.Kinder())
        LiesRessourcenNeu(kind, tiefe + 1, fehler);
    if (auto* element = Als<UIElement>(&v))
        for (OverlayEintrag& eintrag : element->OffeneOverlays())
            LiesRessourcenNeu(eintrag, tiefe + 1, fehler);
}

} // namespace Tervan::UI
