#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"

#include <gtest/gtest.h>

#include <random>

// Elements, styles, themes and resources in a tree that changes at random, beside the rules that say whose
// value counts.

namespace Tervan::UI {
namespace {

class Feld : public FrameworkElement {
    TERVAN_KLASSE(Feld, FrameworkElement, u"Test")
public:
    TERVAN_EIGENSCHAFT(int, A)
    TERVAN_EIGENSCHAFT(int, B)
    TERVAN_EIGENSCHAFT(int, C)
};
TERVAN_DEFINIERE(Feld, AProperty);
TERVAN_DEFINIERE(Feld, BProperty, .Inherits = true);
TERVAN_DEFINIERE(Feld, CProperty);

const TervanProperty<int>* const Eigenschaften[] = {&Feld::AProperty, &Feld::BProperty, &Feld::CProperty};
constexpr RessourcenSchluessel<int> Schluessel{u"Test.Stilmodell"};

/// A setter, or that of a trigger, which asks for an earlier property.
struct Regel {
    int Eigenschaft;
    std::optional<int> Wert; // else that of the resource
    std::optional<int> Wenn;
    int Ist;
};
struct Probestil {
    Ref<Style> Echter;
    std::vector<Regel> Regeln; // after those of the style that it is built on
};
struct Probethema {
    Ref<Theme> Echtes;
    int Ressource;
    const Probestil* Stil;
};

struct Knoten {
    const Ref<Feld> Echter = Neu<Feld>();
    Knoten* Eltern = nullptr;
    std::optional<int> Lokal[3], Ressource;
    const Probestil* Stil = nullptr;
    const Probethema* Eigenes = nullptr;

    const Probethema* Thema() const { return Eigenes || !Eltern ? Eigenes : Eltern->Thema(); }
    std::optional<int> Lies(const Regel& r) const {
        if (r.Wert)
            return r.Wert;
        for (const Knoten* k = this; k; k = k->Eltern)
            if (k->Ressource)
                return k->Ressource;
        return Thema() ? std::optional(Thema()->Ressource) : std::nullopt;
    }
    /// The last one that holds counts, and triggers before all others.
    std::optional<int> Sagt(const Probestil& stil, int e) const {
        std::optional<int> wert, ausgeloest;
        for (const Regel& r : stil.Regeln)
            if (r.Eigenschaft == e && !r.Wenn)
                wert = Lies(r);
            else if (r.Eigenschaft == e && Wert(*r.Wenn).value_or(0) == r.Ist && Lies(r))
                ausgeloest = Lies(r);
        return ausgeloest ? ausgeloest : wert;
    }
    /// Nothing where the default counts.
    std::optional<int> Wert(int e) const {
        std::optional<int> wert = Lokal[e];
        if (!wert && Stil)
            wert = Sagt(*Stil, e);
        if (!wert && Thema())
            wert = Sagt(*Thema()->Stil, e);
        return !wert && e == 1 && Eltern ? Eltern->Wert(e) : wert;
    }
};

class Probebaum {
public:
    explicit Probebaum(uint32_t saat) : zufall_(saat) {
        for (size_t i = 0; i < stile_.size(); i++)
            Fuelle(stile_[i], i > 0 && Zahl(2) ? &stile_[Zahl(int(i))] : nullptr);
        for (Probethema& t : themen_) {
            t = {Neu<Theme>(u"Test"), Zahl(5), &stile_[Zahl(5)]};
            t.Echtes->Ressourcen->Setze(Schluessel, t.Ressource);
            t.Echtes->SetzeStil(Feld::Klasse(), t.Stil->Echter);
        }
        for (int i = 1; i < 6; i++)
            Haenge(i);
    }

    std::string Aendere() {
        const int i = Zahl(6), e = Zahl(3), wert = Zahl(5);
        Knoten& k = knoten_[i];
        const std::string an = " of " + std::to_string(i);
        switch (Zahl(8)) {
        case 0:
        case 1:
            k.Lokal[e] = wert % 2;
            k.Echter->SetValue(*Eigenschaften[e], wert % 2);
            return "a value" + an;
        case 2:
        case 3:
            k.Lokal[e] = {};
            k.Echter->ClearValue(*Eigenschaften[e]);
            return "no value" + an;
        case 4:
            k.Stil = Zahl(4) ? &stile_[wert] : nullptr;
            k.Echter->SetStyle(k.Stil ? k.Stil->Echter : nullptr);
            return "the style" + an;
        case 5:
            k.Eigenes = Zahl(3) ? &themen_[wert % 2] : nullptr;
            k.Eigenes ? k.Echter->SetTheme(k.Eigenes->Echtes)
                      : k.Echter->ClearValue(FrameworkElement::ThemeProperty);
            return "the theme" + an;
        case 6:
            k.Ressource = wert;
            k.Echter->Resources().Setze(Schluessel, wert);
            return "the resource" + an;
        default:
            Haenge(std::max(i, 1));
            return "the parent" + an;
        }
    }
    void Pruefe() const {
        for (int i = 0; i < 6; i++)
            for (int e = 0; e < 3; e++)
                EXPECT_EQ(knoten_[i].Echter->GetValue(*Eigenschaften[e]), knoten_[i].Wert(e).value_or(0))
                    << char('A' + e) << " of " << i;
    }

private:
    int Zahl(int n) { return int(zufall_() % unsigned(n)); }
    void Fuelle(Probestil& stil, const Probestil* grund) {
        stil.Echter = Neu<Style>(Feld::Klasse(), grund ? grund->Echter : nullptr);
        if (grund)
            stil.Regeln = grund->Regeln;
        for (int i = Zahl(6); i > 0; i--) {
            Regel r{Zahl(3), Zahl(3) ? std::optional(Zahl(5)) : std::nullopt, {}, Zahl(2)};
            const Setter setter = r.Wert ? Setter(*Eigenschaften[r.Eigenschaft], *r.Wert)
                                         : Setter(*Eigenschaften[r.Eigenschaft], Schluessel);
            if (r.Eigenschaft > 0 && Zahl(2)) {
                r.Wenn = Zahl(r.Eigenschaft);
                auto trigger = Neu<Trigger>()->Und(*Eigenschaften[*r.Wenn], r.Ist);
                trigger->Setters.Add(setter);
                stil.Echter->Triggers.Add(trigger);
            } else {
                stil.Echter->Setters.Add(setter);
            }
            stil.Regeln.push_back(r);
        }
    }
    /// Below one of those before it.
    void Haenge(int i) {
        Knoten& k = knoten_[i];
        if (k.Eltern)
            k.Eltern->Echter->RemoveVisualChild(k.Echter.get());
        k.Eltern = &knoten_[Zahl(i)];
        k.Eltern->Echter->AddVisualChild(k.Echter);
    }

    std::mt19937 zufall_;
    std::array<Probestil, 5> stile_;
    std::array<Probethema, 2> themen_;
    std::array<Knoten, 6> knoten_;
};

TEST(Stilmodell, EsGiltWasDieRegelnSagen) {
    for (uint32_t saat = 0; saat < 100; saat++) {
        Probebaum baum(saat);
        for (int i = 0; i < 100 && !HasFailure(); i++) {
            const std::string was = baum.Aendere();
            SCOPED_TRACE(testing::Message() << "seed " << saat << ", step " << i << ": " << was);
            baum.Pruefe();
        }
    }
}

} // namespace
} // namespace Tervan::UI
