/*
 * Shows a small help box once the pointer has been on an element for a while, and hides it after a
 * time or at a press, wheel turn or key. Each window root carries one Dienst, made on first need
 * and fed by class handlers. A move onto a new element starts a wait; Takt then compares times and
 * decides between showing, hiding and stopping. Zeige puts the tip into the window's overlay
 * layer, and Verberge takes it out. The element stays remembered after that, so its tip comes back
 * only once the pointer has been elsewhere.
 */
#include "ui/controls/ueberlagerung/ToolTip.h"

#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/Hyperlink.h"
#include "ui/text/TextElement.h"
#include "ui/text/Verweisflaeche.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Textvorlage.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

namespace {
constexpr bool IstDauer(int32_t ms) { return ms >= 0 && ms <= 60'000; }
} // namespace

TERVAN_DEFINIERE(ToolTipService, ToolTipProperty, .Changed = ToolTipService::HilfetextNachfuehren,
                 .Attached = true);
TERVAN_DEFINIERE(ToolTipService, InitialShowDelayProperty, .DefaultValue = 400, .Validate = IstDauer,
                 .Attached = true);
TERVAN_DEFINIERE(ToolTipService, ShowDurationProperty, .DefaultValue = 5000, .Validate = IstDauer,
                 .Attached = true);
TERVAN_DEFINIERE(ToolTipService, BetweenShowDelayProperty, .DefaultValue = 100, .Validate = IstDauer,
                 .Attached = true);
TERVAN_DEFINIERE(ToolTipService, DienstProperty, .Attached = true);

// The tip ---------------------------------------------------------------------------------

void ToolTip::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    // Lets the pointer through to what lies below, so a tip near the pointer doesn't take the
    // hover from its element and thereby end itself.
    IsHitTestVisibleProperty.OverrideMetadata(Klasse(), false);
    PaddingProperty.OverrideMetadata(Klasse(), {8, 5, 8, 7});
}

void ToolTip::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::QuickInfo);
}

ControlTemplate* ToolTip::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ToolTip>([](ToolTip&, VorlagenKontext& kontext) {
        auto rahmen = Border::Fuer(kontext);
        rahmen->SetChild(Darsteller(kontext));
        return rahmen;
    });
    return vorlage.get();
}

namespace {

using namespace Themes;
const Mass<UI::CornerRadius> QuickInfoRadius{u"Theme.QuickInfoRadius", {4, 4, 4, 4}};
const Mass<Thickness> QuickInfoAbstand{u"Theme.QuickInfoAbstand", {9, 6, 9, 8}};
const Mass<double> QuickInfoSchrift{u"Theme.QuickInfoSchrift", 12},
    QuickInfoBreite{u"Theme.QuickInfoBreite", 320};
const Farbe QuickInfoText{u"Theme.QuickInfoText", 0xE4000000, 0xFFFFFFFF};

} // namespace

Ref<Style> ToolTip::Aussehen() {
    return Stil<ToolTip>({
        {BackgroundProperty, Farben::ToolTipFlaeche},
        {BorderBrushProperty, Farben::ToolTipRand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, QuickInfoRadius},
        {PaddingProperty, QuickInfoAbstand},
        {TextElement::ForegroundProperty, QuickInfoText},
        {TextElement::FontSizeProperty, QuickInfoSchrift},
        {MaxWidthProperty, QuickInfoBreite},
    });
}

namespace {

/// Where the pointer was when the tip opened, below it.
class ToolTipEintrag final : public OverlayEintrag {
    TERVAN_KLASSE(ToolTipEintrag, OverlayEintrag, u"Tervan.UI.Controls")

public:
    using OverlayEintrag::OverlayEintrag;

protected:
    // The tip begins 20 below the pointer. Where it doesn't fit, it ends 4 above: with the pointer
    // at Y 100, a layer of 120 and a tip 30 high, 150 is too much, so it starts at 66 and ends at
    // 96. From right to left it stands left of the pointer, but only if X doesn't fall below 0.
    Point Platziere(Size ebene, Size& tip) override {
        const auto* besitzer = Als<FrameworkElement>(Besitzer());
        Point ort{Position.X, Position.Y + 20};
        if (ort.Y + tip.Height > ebene.Height)
            ort.Y = Position.Y - tip.Height - 4;
        if (besitzer && besitzer->FlowDirection() == FlowDirection::RightToLeft && ort.X >= tip.Width)
            ort.X -= tip.Width;
        return ort;
    }
    void OnBesitzerVerloren() override { SetChild(nullptr); }
};

} // namespace

// When it is shown ------------------------------------------------------------------------

/// Follows the pointer of one window.
class ToolTipService::Dienst final : public Objekt, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(Dienst, Objekt, u"Tervan.UI.Controls")

public:
    explicit Dienst(Fensterwurzel& fenster) : fenster_(&fenster) {}

    void Bewegt(const Eingabe::PointerEventArgs& e) {
        if (e.ZeigerArt == Eingabe::ZeigerArt::Touch)
            return;
        // Kept up to date on the same element too, since the tip opens where the pointer last was.
        ort_ = e.Position;
        jetzt_ = e.Zeit;
        // Who has captured the pointer hears of it wherever it is.
        auto* eingabe = EingabeVerwaltung::Von(*fenster_.Hole());
        UIElement* ziel = Finde(eingabe ? eingabe->ZeigerUeber(e.ZeigerId) : nullptr);
        // No new wait on the same element: small moves don't delay the tip, and one that has timed
        // out doesn't come back.
        if (ziel_ == ziel)
            return;
        // Has to come before the test below, because it hides a shown tip and so sets verborgen_
        // to this very time. Straight from tip to tip the difference is 0 and start_ stays empty:
        // no wait. With a tip hidden 150 ms ago and the default of 100, the full delay counts.
        Wechsle(ziel);
        if (!ziel)
            return;
        wartet_ = true;
        const bool gleichNachEinem = verborgen_ && e.Zeit - *verborgen_ <= GetBetweenShowDelay(*ziel);
        start_ = gleichNachEinem ? std::nullopt : std::optional(e.Zeit);
        // The manager can't be null here: without one, Finde gets nothing and the method has
        // already returned.
        eingabe->MeldeAnimation(*this);
    }

    void Verberge() {
        wartet_ = false;
        // Emptied before the layer is touched, so a call that comes in meanwhile ends here. With
        // nothing shown, the call has still ended a running wait.
        if (!std::exchange(gezeigt_, {}).Hole())
            return;
        verborgen_ = jetzt_;
        if (auto* ebene = Als<OverlayEbene>(eintrag_->VisualParent()))
            ebene->Schliesse(*eintrag_);
        eintrag_->SetChild(nullptr);
    }

    bool Takt(int64_t zeit) override {
        jetzt_ = zeit;
        const Ref<UIElement> ziel = ziel_.Hole();
        const Ref<Fensterwurzel> fenster = fenster_.Hole();
        if (!ziel || !fenster || Fensterwurzel::Von(*ziel) != fenster)
            Wechsle(nullptr);
        else if (wartet_ && (!start_ || zeit - *start_ >= GetInitialShowDelay(*ziel)))
            Zeige(*ziel, fenster->Overlays());
        else if (gezeigt_.Hole() && zeit - *start_ >= GetShowDuration(*ziel))
            Verberge();
        // Covers a lost window or element too, since Wechsle(nullptr) ends both the wait and the
        // display. Below this, fenster and ziel are therefore not null.
        if (!wartet_ && !gezeigt_.Hole())
            return false;
        // Rests until the next thing is due: by default 400 ms after the wait began or 5000 after
        // the tip appeared.
        if (auto* eingabe = EingabeVerwaltung::Von(*fenster))
            eingabe->LasseRuhen(*this, start_.value_or(zeit) +
                                           (wartet_ ? GetInitialShowDelay(*ziel) : GetShowDuration(*ziel)));
        return true;
    }

private:
    /// A link in a text has one of its own.
    static Ref<Objekt> TipVon(const UIElement& element) {
        const auto* flaeche = Als<Verweisflaeche>(&element);
        return flaeche && flaeche->Verweis().ToolTip() ? flaeche->Verweis().ToolTip() : GetToolTip(element);
    }
    // The nearest element with a tip wins. An empty text counts as one here, so it also covers up
    // a tip further out; Zeige then shows nothing.
    static UIElement* Finde(Visual* v) {
        for (auto& element : Aufwaerts<UIElement>(v))
            if (TipVon(element))
                return &element;
        return nullptr;
    }

    void Wechsle(UIElement* ziel) {
        Verberge();
        // Taken from the old element before ziel_ is overwritten; otherwise leaving that element
        // later would end the tip of another.
        const RoutedEventHandler<Eingabe::PointerEventArgs> verlassen{this, &Dienst::Verlassen};
        if (const Ref<UIElement> vorher = ziel_.Hole())
            vorher->RemoveHandler(UIElement::PointerExitedEvent, verlassen);
        ziel_ = ziel;
        if (ziel)
            ziel->AddHandler(UIElement::PointerExitedEvent, verlassen);
    }
    void Verlassen(UIElement&, Eingabe::PointerEventArgs& e) {
        jetzt_ = e.Zeit;
        Wechsle(nullptr);
    }

    void Zeige(UIElement& ziel, OverlayEbene& ebene) {
        // Comes first so that each early return below ends the wait, and Takt doesn't try again on
        // the next tick.
        wartet_ = false;
        const Ref<Objekt> inhalt = TipVon(ziel);
        if (const auto* text = Entpacke<std::u16string>(inhalt.get()); !inhalt || (text && text->empty()))
            return; // gone while the pointer rested
        Ref<Controls::ToolTip> tip = Als<Controls::ToolTip>(inhalt.get());
        if (!tip) {
            tip = EigenerTip();
            tip->SetContent(inhalt);
        }
        if (tip->VisualParent())
            return; // it stands somewhere else
        eintrag_ = Neu<ToolTipEintrag>(ziel);
        eintrag_->Position = ort_;
        eintrag_->SetChild(tip);
        // Only success sets gezeigt_ and start_, which from then on counts the display. A failed
        // opening leaves no tip in the entry, and Takt stops.
        if (!Anwendung::Versuche([&] { ebene.Oeffne(eintrag_); }))
            return eintrag_->SetChild(nullptr);
        gezeigt_ = tip.get();
        start_ = jetzt_;
    }

    // Used again for each text or element. Its template wraps, because the style limits a tip's
    // width, by default to 320.
    Controls::ToolTip* EigenerTip() {
        if (!eigener_) {
            eigener_ = Neu<Controls::ToolTip>();
            eigener_->SetContentTemplate(Themes::UmbrechenderText());
        }
        return eigener_.get();
    }

    // Weak, because the window owns this through DienstProperty and a strong reference back would
    // keep both alive.
    const Schwach<Fensterwurzel> fenster_; // which holds this
    Ref<Controls::ToolTip> eigener_;       // for whatever is no ToolTip itself
    Schwach<UIElement> ziel_;              // under the pointer
    Ref<OverlayEintrag> eintrag_;
    Schwach<Controls::ToolTip> gezeigt_;
    Point ort_;
    int64_t jetzt_ = 0;
    std::optional<int64_t> start_;     // of the wait or of the display; nothing: no need to wait
    std::optional<int64_t> verborgen_; // when the last tip went
    bool wartet_ = false;
};

ToolTipService::Dienst& ToolTipService::Von(Fensterwurzel& fenster) {
    if (!fenster.GetValue(DienstProperty))
        fenster.SetValue(DienstProperty, Neu<Dienst>(fenster));
    return static_cast<Dienst&>(*fenster.GetValue(DienstProperty));
}

template <typename TArgs>
void ToolTipService::Verberge(Fensterwurzel& fenster, TArgs&) {
    Von(fenster).Verberge();
}

void ToolTipService::RichteKlasseEin() {
    const Typ& fenster = Fensterwurzel::Klasse();
    UIElement::PreviewPointerMovedEvent.RegisterClassHandler(
        fenster, [](Fensterwurzel& f, Eingabe::PointerEventArgs& e) { Von(f).Bewegt(e); }, true);
    UIElement::PreviewPointerPressedEvent.RegisterClassHandler(fenster, Verberge<Eingabe::PointerEventArgs>,
                                                               true);
    UIElement::PreviewPointerWheelChangedEvent.RegisterClassHandler(
        fenster, Verberge<Eingabe::PointerWheelEventArgs>, true);
    UIElement::PreviewKeyDownEvent.RegisterClassHandler(fenster, Verberge<Eingabe::KeyEventArgs>, true);
}

/// Assistive programs read the tip, unless the element says something else.
void ToolTipService::HilfetextNachfuehren(UIElement& element, Objekt* alt, Objekt* neu) {
    auto text = [](Objekt* wert) {
        auto* t = Entpacke<std::u16string>(wert);
        return t ? *t : std::u16string();
    };
    auto& daten = element.Automation();
    // Help set by hand stays: only an empty text or that of the old tip is replaced. Going from
    // "Links" to a tip that is no text empties the help.
    if (daten.HelpText().empty() || daten.HelpText() == text(alt))
        daten.SetHelpText(text(neu));
}

} // namespace Tervan::UI::Controls
