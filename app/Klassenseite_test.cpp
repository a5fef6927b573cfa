/*
 * Takes the classes through what an application does with them: reading from markup, drawing,
 * setting properties, styling, pressing and walking through with the Tab key. The tests get their
 * classes from Typ::Alle and their markup from the shared helpers, so a new class is covered
 * without a change here. Two templates serve the pressing: Erstes finds a part inside a drawn
 * control, and KlickeUndEntferne invokes it while a handler empties the page. The static default
 * theme is the one state that outlasts a test.
 */
#include "app/Klassenseite.h"

#include "basis/text/Text.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/kalender/Kalenderteile.h"
#include "ui/controls/klappknoepfe/DropDownButton.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/automation/Provider.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixLaufzeitLeser.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

using namespace Markup::Laufzeit;

/// Of classes that stand for a window or belong to one place alone, none can be a child.
std::u16string SeiteMitAllen(std::vector<const Typ*>& typen) {
    std::u16string seite = uR"(<WrapPanel xmlns="urn:tervan:larix" Background="White">)";
    for (const Typ* typ : Typ::Alle())
        if (LarixLaufzeit::TryTyp(typ->Name()) == typ) {
            typen.push_back(typ);
            seite += Verbinde(u"<Border Width=\"120\" Height=\"60\" Margin=\"2\" BorderBrush=\"Silver\" "
                              u"BorderThickness=\"1\">",
                              TextImElement(*typ), u"</Border>\n");
        }
    return seite + u"</WrapPanel>";
}

TEST(Klassenseite, JedeKlasseLaesstSichLesenZeigenUndAendern) {
    std::vector<const Typ*> typen;
    auto ansicht = LarixLaufzeitLeser::Lies(SeiteMitAllen(typen), nullptr, {});
    for (const LarixMeldung& m : ansicht->Meldungen())
        ADD_FAILURE() << NachUtf8(Verbinde(typen.at(size_t(m.Zeile - 1))->Name(), u": ", m.Text));
    ASSERT_TRUE(ansicht->Wurzel());
    Hosts::Probefenster fenster(ansicht->Wurzel(), 1280, 800);
    // What moves on and on must rest for those who want it so.
    ansicht->Wurzel()->SetValue(Animation::Bewegung::ReduziertProperty, true);
    EXPECT_LT(fenster->Bilder(), 100);
    fenster->BehalteBild(u"AlleKlassen");

    // Every property takes a text that fits its type, unless the class refuses the value just now; and the
    // page still comes to rest.
    for (const Typ* typ : typen) {
        // Gathers attributes such as Opacity="12" from the class and its bases. Attached
        // properties are left out, as are those that cannot be written.
        std::u16string attribute;
        for (const Typ* t = typ; t; t = t->Basis())
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* e = dynamic_cast<const TervanProperty<>*>(glied);
                    e && !e->Attached() && !e->ReadOnly())
                    if (auto wert = Beispielwert(e->Werttyp()))
                        attribute += Verbinde(u" ", e->Name(), u"=\"", *wert, u"\"");
        auto einzeln = LarixLaufzeitLeser::Lies(
            Verbinde(u"<Border xmlns=\"urn:tervan:larix\"><", typ->Name(), attribute, u"/></Border>"),
            nullptr, {});
        // Two messages are let through: the one with this id, and the one saying that the class
        // does not fit into the Border around it.
        for (const LarixMeldung& m : einzeln->Meldungen())
            if (m.Id != u"LXL0105" && !m.Text.starts_with(Verbinde(typ->Name(), u" passt nicht in")))
                ADD_FAILURE() << NachUtf8(Verbinde(typ->Name(), u": ", m.Text));
        Hosts::Probefenster probe(einzeln->Wurzel(), 200, 100);
        einzeln->Wurzel()->SetValue(Animation::Bewegung::ReduziertProperty, true);
        EXPECT_LT(probe->Bilder(), 100) << NachUtf8(typ->Name());
    }
}

/// The theme's style comes while the element is made, one of its own later.
TEST(Klassenseite, StileDuerfenJedeEigenschaftSetzen) {
    // The function given to SetzeStandard captures nothing, as it shares a type with Fluent::Hell,
    // so it can reach the theme only through a static variable.
    static Ref<Theme> theme;
    for (const Typ* typ : Typ::Alle()) {
        if (!typ->IstErzeugbar() || !typ->IstEin(FrameworkElement::Klasse()))
            continue;
        auto stil = Neu<Style>(*typ);
        // Read-only properties are sorted out before a sample is asked for, so the style tries
        // just what can be set.
        for (auto* e : TervanProperty<>::Fuer(*typ))
            if (auto text = e->ReadOnly() ? std::nullopt : Beispielwert(e->Werttyp()))
                try {
                    stil->Setters.Add(Setter(*e, Markup::Werteleser::TryLies(*text, e->Werttyp())));
                } catch (const ArgumentException&) { // needs another value
                }
        theme = Neu<Theme>(u"eigenes");
        theme->SetzeStil(*typ, stil);
        // First the style sits in the default theme and acts while Erzeuge runs, when the object
        // may be half made. Then the finished element gets it under the Fluent theme. This order
        // also leaves Fluent as the default for the tests that follow.
        for (const bool eigener : {false, true}) {
            Theme::SetzeStandard(eigener ? Themes::Fluent::Hell : []() -> Theme& { return *theme; });
            try {
                auto element = typ->Erzeuge();
                if (eigener)
                    Als<FrameworkElement>(element)->SetStyle(stil);
            } catch (const InvalidOperationException&) { // a menu that nobody asked for cannot be open
            }
        }
    }
}

// Searches depth first, beginning with the element itself, and stops at the first hit; null when
// the tree has none.
template <typename T>
T* Erstes(Visual& v) {
    T* gefunden = Als<T>(&v);
    for (size_t i = 0; !gefunden && i < v.VisualChildrenCount(); i++)
        gefunden = Erstes<T>(v.GetVisualChild(i));
    return gefunden;
}

/// A screen reader presses without any event around.
template <typename Knopf>
void KlickeUndEntferne(Ref<UIElement> element, const RoutedEvent<>& ereignis) {
    auto flaeche = Neu<Layout::StackPanel>();
    // The handler holds the panel and the panel holds the element, which is a circle until Clear
    // opens it.
    element->AddHandler(ereignis, [flaeche](UIElement&, RoutedEventArgs&) { flaeche->Children.Clear(); });
    // The local reference is given away, so that Clear drops the panel's hold while the element is
    // still busy with its own event. A copy kept here would hide a use after freeing.
    flaeche->FuegeHinzu(std::exchange(element, nullptr));
    Hosts::Probefenster fenster(flaeche, 400, 400);
    // The parts that Erstes looks for, such as the days of a calendar, come with the template, so
    // the page is drawn once before the search.
    fenster->Bilder();
    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*Erstes<Knopf>(*flaeche));
    // The cast is to a reference and throws when the part offers no invoking, which fails the
    // test.
    dynamic_cast<Automation::Provider::IInvokeProvider&>(
        *peer.GetPattern(Automation::PatternInterface::Invoke))
        .Invoke();
    EXPECT_EQ(flaeche->Children.Count(), 0u);
}

TEST(Klassenseite, WerGeklicktWirdDarfDabeiVerschwinden) {
    using namespace Controls;
    KlickeUndEntferne<DropDownButton>(Neu<DropDownButton>(), ButtonBase::ClickEvent);
    // The pressed day is a part inside the calendar, while the event that removes everything comes
    // from the calendar around it.
    KlickeUndEntferne<CalendarDayButton>(Neu<Calendar>(), Calendar::SelectedDatesChangedEvent);
    auto tabelle = Neu<DataGrid>();
    // Without a column there would be no header to press. The table is then handed over by
    // exchange, so this function keeps no reference either.
    tabelle->Columns().Add(Neu<DataGridTextColumn>());
    KlickeUndEntferne<DataGridColumnHeader>(std::exchange(tabelle, nullptr), ButtonBase::ClickEvent);
}

TEST(Klassenseite, DieTabtasteKommtAnJederKlasseVorbei) {
    using Eingabe::Key;
    using Eingabe::ModifierKeys;
    for (const Typ* typ : Typ::Alle()) {
        const std::u16string text = LarixLaufzeit::TryTyp(typ->Name()) == typ ? TextImElement(*typ) : u"";
        if (text.empty())
            continue;
        // The class stands between two buttons, which gives three children: 0 and 2 are the
        // buttons, 1 is the Border. Its limited height keeps the last button inside the window.
        auto seite = LarixLaufzeitLeser::Lies(
            Verbinde(u"<StackPanel xmlns=\"urn:tervan:larix\"><Button/><Border MaxHeight=\"200\">", text,
                     u"</Border><Button/></StackPanel>"),
            nullptr, {});
        const auto knoepfe = seite->Wurzel()->NimmKinderStand();
        Hosts::Probefenster fenster(seite->Wurzel(), 500, 500);
        fenster->Bilder();
        // Presses Tab until the goal has the focus, at most 50 times, so a class that holds the
        // focus fails instead of hanging the test. Drawing after each press lets parts that appear
        // on focus join the walk.
        auto fuehrt = [&](ModifierKeys tasten, size_t von, size_t nach) {
            static_cast<UIElement&>(knoepfe[von]).Focus();
            for (int i = 0; i < 50 && fenster.Fokus() != &knoepfe[nach]; i++) {
                fenster->Taste(Key::Tab, tasten);
                fenster->Bilder();
                const auto* fokus = fenster.Fokus();
                if (fokus &&
                    (fokus->GetType().Name() == u"CodeEditor" || fokus->GetType().Name() == u"TerminalView"))
                    return true; // these write it
            }
            return fenster.Fokus() == &knoepfe[nach];
        };
        const size_t letzter = knoepfe.size() - 1;
        EXPECT_TRUE(fuehrt(ModifierKeys::None, 0, letzter)) << NachUtf8(typ->Name());
        // With Shift the same way is gone backwards, from child 2 to child 0, since a class may
        // let the focus through in one direction alone.
        EXPECT_TRUE(fuehrt(ModifierKeys::Shift, letzter, 0)) << NachUtf8(typ->Name());

        // A theme without any colours: what is focused, and what shows its keys, is drawn nevertheless.
        seite->Wurzel()->SetValue(FrameworkElement::ThemeProperty, Neu<Theme>(u"eigenes"));
        // The result is not asked for again. The walk is there to put the focus on each stop and
        // have it drawn without colours.
        fuehrt(ModifierKeys::None, 0, letzter);
        fenster->Taste(Key::LeftAlt);
        fenster->Bilder();
    }
}

} // namespace
} // namespace Tervan::UI
