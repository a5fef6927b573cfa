#include "ui/vorlagen/ContentControl.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/HeaderedContentControl.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

/// What the presenter shows after its next measure.
UIElement* Gezeigt(ContentPresenter& presenter) {
    presenter.Measure({100, 100});
    return presenter.VisualChildrenCount() ? &static_cast<UIElement&>(presenter.GetVisualChild(0)) : nullptr;
}
std::u16string Text(ContentPresenter& presenter) {
    auto* block = Als<TextBlock>(Gezeigt(presenter));
    return block ? block->Text() : u"nichts";
}

TEST(ContentPresenter, ZeigtTexteInEinemElement) {
    auto presenter = Neu<ContentPresenter>();
    EXPECT_EQ(Text(*presenter), u"nichts");
    presenter->SetContent(42);
    EXPECT_EQ(Text(*presenter), u"42");
    UIElement* element = Gezeigt(*presenter);
    presenter->SetContent(u"x");
    EXPECT_EQ(Text(*presenter), u"x");
    EXPECT_EQ(Gezeigt(*presenter), element);
    presenter->SetContent(nullptr);
    EXPECT_EQ(Text(*presenter), u"nichts");
}

TEST(ContentPresenter, KuerztTexteDieNichtPassen) {
    auto presenter = Neu<ContentPresenter>();
    presenter->SetContent(u"Alle Änderungen speichern");
    auto& block = static_cast<TextBlock&>(*Gezeigt(*presenter));
    const double breite = presenter->DesiredSize().Width;
    EXPECT_LE(breite, 100);
    EXPECT_TRUE(block.Inhalt().ends_with(u'…')) << NachUtf8(block.Inhalt());
    presenter->Measure({Unendlich, Unendlich});
    EXPECT_GT(presenter->DesiredSize().Width, breite);
    EXPECT_EQ(block.Inhalt(), u"Alle Änderungen speichern");
}

TEST(ContentPresenter, BautDatenvorlagenEinmal) {
    int gebaut = 0;
    auto vorlage = Neu<DataTemplate>([&](Objekt*) {
        gebaut++;
        return Neu<Border>();
    });
    auto presenter = Neu<ContentPresenter>();
    presenter->SetContentTemplate(vorlage);
    presenter->SetContent(1);
    auto* element = Als<FrameworkElement>(Gezeigt(*presenter));
    presenter->SetContent(2);
    EXPECT_EQ(Gezeigt(*presenter), element);
    EXPECT_EQ(*Entpacke<int>(element->DataContext()), 2);
    EXPECT_EQ(gebaut, 1);
    int gelesen = 0;
    element->Abonniere(FrameworkElement::DataContextProperty, Rueckruf<>([&] { gelesen++; }));
    const Ref<Objekt> zwei = presenter->Content();
    presenter->SetContent(nullptr);
    presenter->SetContent(zwei);
    Gezeigt(*presenter);
    EXPECT_EQ(*Entpacke<int>(element->DataContext()), 2);
    EXPECT_GT(gelesen, 0) << "it may have changed while it wasn't shown";
    presenter->SetContentTemplate(Neu<DataTemplate>([](Objekt*) { return nullptr; }));
    EXPECT_EQ(Fehlertext([&] { Gezeigt(*presenter); }),
              "InvalidOperationException: Die Datenvorlage hat kein Element geliefert.");
}

TEST(ContentControl, KreiseWerdenAbgewiesen) {
    auto aussen = Neu<ContentControl>(), innen = Neu<ContentControl>();
    auto kasten = Neu<Border>();
    aussen->SetContent(kasten);
    kasten->SetChild(innen);
    for (const Ref<UIElement>& inhalt :
         {Ref<UIElement>(aussen), Ref<UIElement>(kasten), Ref<UIElement>(innen)})
        EXPECT_NE(Fehlertext([&] { innen->SetContent(inhalt); }), "");
    EXPECT_FALSE(innen->HasContent());

    // Whoever holds a child forgets it when somebody takes it out.
    kasten->RemoveVisualChild(innen.get());
    EXPECT_FALSE(kasten->Child());
    innen->SetContent(kasten);
    innen->Measure({100, 100});
}

TEST(ContentControl, KinderEinesTotenBehaltenNichtsVonIhm) {
    Schwach<Objekt> daten;
    auto kind = Neu<Border>();
    {
        auto eltern = Neu<Border>();
        const Ref<Objekt> d = Verpacke(std::u16string(u"Daten"));
        daten = Schwach<Objekt>(d.get());
        eltern->SetDataContext(d);
        eltern->SetChild(kind);
        EXPECT_EQ(kind->DataContext(), d.get());
    }
    EXPECT_FALSE(daten.Hole());
    EXPECT_FALSE(kind->DataContext());
    int geaendert = 0;
    kind->Abonniere(FrameworkElement::DataContextProperty, Rueckruf<>([&] { geaendert++; }));
    Neu<Border>()->SetChild(kind);
    EXPECT_EQ(geaendert, 1) << "told when it finds another parent";
}

/// Content outlives the template that shows it.
TEST(ContentPresenter, EinElementZiehtNurUmWennEsFreiIst) {
    auto inhalt = Neu<Border>();
    auto control = Neu<ContentControl>();
    control->SetContent(inhalt);
    control->Measure({100, 100});
    EXPECT_TRUE(control->Enthaelt(inhalt.get()));

    auto anderer = Neu<ContentPresenter>();
    anderer->SetContent(inhalt);
    EXPECT_EQ(Fehlertext([&] { Gezeigt(*anderer); }),
              "InvalidOperationException: Das Element hat schon einen Elternteil (ContentPresenter) und kann "
              "nicht zusätzlich im ContentPresenter stehen.");

    control->SetTemplate(ControlTemplate::Fuer<ContentControl>(
        [](ContentControl&, VorlagenKontext& k) { return ContentControl::Darsteller(k); }));
    control->Measure({100, 100});
    EXPECT_TRUE(control->Enthaelt(inhalt.get()));

    control->SetContent(nullptr);
    EXPECT_EQ(Gezeigt(*anderer), inhalt.get()) << "it was refused only while the element stood elsewhere";
}

TEST(HeaderedContentControl, DerKopfStehtUeberDemInhalt) {
    auto kasten = [](double breite, double hoehe) {
        auto element = Neu<Border>();
        element->SetWidth(breite);
        element->SetHeight(hoehe);
        return element;
    };
    auto control = Neu<HeaderedContentControl>();
    auto kopf = kasten(30, 10), inhalt = kasten(50, 20);
    control->SetHeader(Ref<Objekt>(kopf));
    control->SetContent(Ref<Objekt>(inhalt));
    control->Measure({100, 100});
    EXPECT_EQ(control->DesiredSize(), Size(50, 30));
    control->Arrange({0, 0, 50, 30});
    EXPECT_EQ(inhalt->LokalZuWurzel().Transform(Point()), Point(0, 10));
}

TEST(ContentPresenter, EinTextNenntSeinControl) {
    auto control = Neu<ContentControl>();
    control->SetContent(u"Ja");
    EXPECT_TRUE(control->HasContent());
    EXPECT_EQ(control->Automation().Name(), u"Ja");
    control->SetPadding({1, 2, 3, 4});
    control->Measure({100, 100});
    auto* presenter = control->GetTemplateChild<ContentPresenter>(u"PART_Inhalt");
    EXPECT_EQ(Text(*presenter), u"Ja");
    EXPECT_DOUBLE_EQ(control->DesiredSize().Width, Gezeigt(*presenter)->DesiredSize().Width + 4);
    control->SetContent(Ref<Objekt>(Neu<Border>()));
    EXPECT_EQ(control->Automation().Name(), u"");

    auto mitKopf = Neu<HeaderedContentControl>();
    mitKopf->SetHeader(u"Netz");
    mitKopf->SetContent(u"Netz");
    mitKopf->SetContent(u"WLAN");
    EXPECT_EQ(mitKopf->Automation().Name(), u"Netz");
}

} // namespace
} // namespace Tervan::UI::Controls
