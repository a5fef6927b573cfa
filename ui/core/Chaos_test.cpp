/*
 * Runs a window through random changes that also strike in the middle of its own work. Each
 * Stoerer calls Wirrwarr::Stoere from its callbacks, which may run another random action through
 * Tue and so set off further callbacks. Runde performs some actions, then layout, drawing, a hit
 * test and a tick of the input; Pruefe afterwards compares the links and inherited values of the
 * whole tree. All chance comes from one generator with a given seed.
 */
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"

#include <gtest/gtest.h>

// A window in which every callback does whatever it likes: removes, moves, closes, restyles anything. Nothing
// may crash or leak, and afterwards the tree must be whole.

namespace Tervan::UI {
namespace {

class Wirrwarr;

class Stoerer : public FrameworkElement {
    TERVAN_KLASSE(Stoerer, FrameworkElement, u"Test")
public:
    explicit Stoerer(Wirrwarr& w) : wirrwarr_(w) {}
    static const RoutedEvent<RoutedEventArgs> RufEvent, TunnelEvent;
    void Setze(Ref<UIElement> kind) { TauscheKind(einziges_, std::move(kind)); }

private:
    void Stoere() const;
    void Aufbau() override {
        FrameworkElement::Aufbau();
        // Besides this handler of the instance there is one of the class in RichteKlasseEin, so
        // one Ruf can disturb an element twice.
        AddHandler(RufEvent, [](UIElement& e, RoutedEventArgs&) { static_cast<Stoerer&>(e).Stoere(); });
        Abonniere(DataContextProperty, [this] { Stoere(); });
        Abonniere(WidthProperty, [this] { Stoere(); });
    }
    static void RichteKlasseEin() {
        RufEvent.RegisterClassHandler(Klasse(), [](Stoerer& s, RoutedEventArgs&) { s.Stoere(); });
    }
    Size MeasureOverride(Size v) override {
        Stoere();
        return FrameworkElement::MeasureOverride(v);
    }
    Size ArrangeOverride(Size v) override {
        Stoere();
        return FrameworkElement::ArrangeOverride(v);
    }
    void OnRender(Media::DrawingContext& dc) override {
        Stoere();
        dc.PushOpacity(0.5);
        // Here the tree may change, or an exception leave, while the opacity is still pushed.
        Stoere();
        dc.Pop();
    }
    bool HitTestCore(Point p) override {
        Stoere();
        return FrameworkElement::HitTestCore(p);
    }
    void SchreibrichtungGeaendert() override { Stoere(); }
    void SichtbarWieder() override { Stoere(); }
    void OnRessourcenGeaendert() override { Stoere(); }
    void OnThemeChanged(UI::Theme&, UI::Theme&) override { Stoere(); }
    // einziges_ is cleared before Stoere, which may call Setze on this very element and must not
    // find the lost child there. Endlich lets the base class finish even when Stoere throws.
    void KindEntfernt(Visual& kind, Visual& wurzel) override {
        if (einziges_.get() == &kind)
            einziges_ = nullptr; // by somebody else; it may come back as an ancestor
        Endlich([&] { Stoere(); }, [&] { FrameworkElement::KindEntfernt(kind, wurzel); });
    }
    Wirrwarr& wirrwarr_;
    Ref<UIElement> einziges_;
};
const RoutedEvent<RoutedEventArgs> Stoerer::RufEvent{Klasse(), u"Ruf", RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> Stoerer::TunnelEvent{Klasse(), u"Tunnel", RoutingStrategy::Tunnel};

class StoererEintrag : public OverlayEintrag {
    TERVAN_KLASSE(StoererEintrag, OverlayEintrag, u"Test")
public:
    StoererEintrag(UIElement& b, Wirrwarr& w) : OverlayEintrag(b), wirrwarr_(w) {}

private:
    void OnBesitzerVerloren() override;
    Point Platziere(Size, Size&) override;
    Wirrwarr& wirrwarr_;
};

// Joins two actions of Tue: one puts a style on an element that takes its width from this key, the
// other changes the value behind the key. A width that changes this way calls Stoere again.
const RessourcenSchluessel<double> Breite(u"Breite");

class Wirrwarr {
public:
    explicit Wirrwarr(uint32_t saat) : zufall_(saat) {
        // While fenster_ is still null, Stoere does nothing, so the first element is built
        // undisturbed.
        auto inhalt = Neuer();
        fenster_ = Neu<Fensterwurzel>(*inhalt);
        eingabe_ = std::make_unique<Eingabe::EingabeVerwaltung>(*fenster_);
        // The parent is chosen before Neuer adds to alle_, so a new element is never picked as its
        // own parent. From here on the callbacks interfere, and an attempt may fail.
        for (int i = 0; i < 25; i++)
            Versuche([&] { alle_[Zahl(int(alle_.size()))]->AddVisualChild(Neuer()); });
    }
    // Each step has its own Versuche, so a failure in layout does not keep drawing, the hit test
    // or the input from running on the tree it left behind.
    void Runde() {
        for (int i = 0; i < 4; i++)
            Versuche([&] { Tue(); });
        Versuche([&] { LayoutManager::Aktualisiere(*fenster_, {300, 200}); });
        Versuche([&] {
            Media::DrawingContext dc;
            // Takes the dirty area collected so far, and Zeichne is limited to it.
            const Rect bereich = fenster_->NimmSchmutzBereich();
            fenster_->Zeichne(dc, &bereich);
        });
        Versuche([&] { fenster_->HitTest({double(Zahl(300)), double(Zahl(200))}); });
        Versuche([&] { eingabe_->Takt(zeit_ += 16); });
    }
    void Stoere() {
        // The depth bounds the recursion, as an action can lead back here through callbacks. Half
        // of the calls do nothing.
        if (fenster_ && tiefe_ < 5 && Zahl(2) == 0) {
            tiefe_++;
            // In one case of four an exception is let through to the callback, and so into the
            // code that called it. Endlich lowers the depth either way; otherwise disturbances
            // would cease after five throws.
            Endlich([&] { Versuche([&] { Tue(); }, Zahl(4) == 0); }, [&] { tiefe_--; });
        }
    }
    void Pruefe() {
        Pruefe(*fenster_);
        // Goes through alle_ and not the tree, so elements that have been taken out are checked
        // for leftover overlays too.
        for (auto& s : alle_)
            for (OverlayEintrag& e : s->OffeneOverlays())
                EXPECT_TRUE(e.VisualParent() && e.Besitzer() == s.get());
    }

private:
    void Pruefe(Visual& v) {
        for (Visual& kind : v.Kinder()) {
            EXPECT_EQ(kind.VisualParent(), &v);
            EXPECT_EQ(kind.VererbungsEltern(), kind.RoutenEltern());
            // Only an element without a value of its own must show the one of its parent, or null
            // where that parent is no FrameworkElement.
            if (auto* f = Als<FrameworkElement>(&kind);
                f && !f->HasLocalValue(FrameworkElement::DataContextProperty)) {
                auto* e = Als<FrameworkElement>(kind.VererbungsEltern());
                EXPECT_TRUE(Gleich(Ref(f->DataContext()), Ref(e ? e->DataContext() : nullptr)));
            }
            // As this holds at every level, a dirty element can be found from the root by
            // following dirty parents.
            if (kind.HatSchmutz()) {
                EXPECT_TRUE(v.HatSchmutz());
            }
            Pruefe(kind);
        }
    }
    // From 0 to n - 1. n must be at least 1, which is why callers check for empty lists first.
    int Zahl(int n) { return std::uniform_int_distribution(0, n - 1)(zufall_); }
    template <typename F>
    void Versuche(F&& f, bool wirf = false) {
        if (wirf)
            return f();
        try {
            // Only exceptions derived from Ausnahme are expected; others escape and fail the test.
            f();
        } catch (const Ausnahme&) {
        }
    }
    Ref<Stoerer> Neuer() {
        auto neuer = Neu<Stoerer>(*this);
        neuer->SetFocusable(Zahl(2));
        alle_.push_back(neuer);
        return neuer;
    }
    Ref<Stoerer> Einer() { return alle_.empty() || Zahl(10) == 0 ? Neuer() : alle_[Zahl(int(alle_.size()))]; }
    void Tue() {
        // Held by Ref, so both survive when the action drops them from alle_. They may be the same
        // element, or one may lie above the other.
        const Ref<Stoerer> a = Einer(), b = Einer();
        switch (Zahl(25)) {
        case 0:
        case 1:
        case 2:
            if (b->VisualParent())
                b->VisualParent()->RemoveVisualChild(b.get());
            return a->AddVisualChild(b);
        case 3:
            // Unlike above, b is not taken from its parent first, so this also tries a child that
            // already has one.
            return a->InsertVisualChild(0, b);
        case 4:
            if (a->VisualParent())
                a->VisualParent()->RemoveVisualChild(a.get());
            return;
        case 5:
            return a->Setze(b);
        case 6:
            return a->SetWidth(Zahl(100));
        case 7:
            return a->SetDataContext(Verpacke(Zahl(5)));
        case 8:
            return a->ClearValue(FrameworkElement::DataContextProperty);
        case 9:
            return a->SetVisibility(Visibility(Zahl(3)));
        case 10:
            return a->SetIsEnabled(Zahl(2));
        case 11:
            return a->SetFlowDirection(FlowDirection(Zahl(3)));
        case 12: {
            RoutedEventArgs e(Zahl(2) ? Stoerer::RufEvent : Stoerer::TunnelEvent);
            return a->RaiseEvent(e);
        }
        case 13:
            return a->Resources().Setze(Breite, Zahl(100));
        case 14:
            return a->SetStyle(
                Zahl(3) == 0 ? nullptr
                             : Neu<Style>(Stoerer::Klasse())->Setze(FrameworkElement::WidthProperty, Breite));
        case 15: {
            auto theme = Neu<Theme>(u"T");
            theme->SetzeStil(
                Stoerer::Klasse(),
                Neu<Style>(Stoerer::Klasse())->Setze(FrameworkElement::HeightProperty, Zahl(50)));
            return a->SetTheme(Zahl(3) ? theme : nullptr);
        }
        case 16:
        case 17: {
            auto eintrag = Neu<StoererEintrag>(*a, *this);
            // b may still sit elsewhere in the tree, even above a, the owner of the entry.
            eintrag->SetChild(b);
            eintrag->SetSchliesstAusserhalb(Zahl(2));
            return fenster_->Overlays().Oeffne(eintrag);
        }
        case 18:
            fenster_->Overlays().SchliesseOberstes();
            return;
        case 19:
            a->Focus();
            return;
        case 20:
            return a->InvalidateMeasure();
        case 21:
            if (Zahl(20) == 0)
                fenster_->Overlays().SchliesseAlle();
            return;
        case 22:
            // Without children Zahl would get 0, an empty range.
            if (const int anzahl = int(a->VisualChildrenCount()))
                a->MoveVisualChild(Zahl(anzahl), Zahl(anzahl));
            return;
        // Reached by 23 and 24. Above 40 elements one reference is dropped, so an element outside
        // the tree may die here, perhaps amid a callback. One time in eight the action fails on
        // purpose.
        default: // let somebody go
            if (alle_.size() > 40)
                alle_.erase(alle_.begin() + Zahl(int(alle_.size())));
            if (Zahl(8) == 0)
                throw FormatException(u"Zufall.");
        }
    }

    std::mt19937 zufall_;
    std::vector<Ref<Stoerer>> alle_;
    Ref<Fensterwurzel> fenster_;
    std::unique_ptr<Eingabe::EingabeVerwaltung> eingabe_;
    int tiefe_ = 0;
    int64_t zeit_ = 0;
};

// Defined down here because Wirrwarr is only declared where the classes above need it.
void Stoerer::Stoere() const { wirrwarr_.Stoere(); }
void StoererEintrag::OnBesitzerVerloren() { wirrwarr_.Stoere(); }
Point StoererEintrag::Platziere(Size, Size&) {
    wirrwarr_.Stoere();
    return {};
}

TEST(Chaos, NichtsGehtKaputt) {
    // Stops at the first failure. The traces name the seed and the round, and the seed is what
    // replays the same run.
    for (uint32_t saat = 0; saat < 150 && !HasFailure(); saat++) {
        SCOPED_TRACE(saat);
        Wirrwarr wirrwarr(saat);
        for (int i = 0; i < 30 && !HasFailure(); i++) {
            SCOPED_TRACE(i);
            wirrwarr.Runde();
            wirrwarr.Pruefe();
        }
    }
}

} // namespace
} // namespace Tervan::UI
