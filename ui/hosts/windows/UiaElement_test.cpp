/*
 * Checks the UI Automation side of a window: elements, text ranges and the translation into UI
 * Automation's numbers. The fixture puts a text box, a slider and a button in one panel, draws
 * them and turns the accessibility tree on. Tests fetch elements through Von, which draws first so
 * that the tree knows the latest changes, and text ranges through Text, which sets the text box
 * before it asks for its range. Errors are compared as numbers by way of Fehler. The last test
 * needs no window and checks the translation functions alone.
 */
#include "ui/hosts/windows/UiaElement.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/hosts/windows/UiaUebersetzung.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>
#include <thread>

namespace Tervan::UI::Hosts::Windows {
namespace {

using namespace Uia;
using Automation::AutomationRolle;

/// The number that another program gets; 0 when all is well.
template <typename F>
uint32_t Fehler(F&& f) {
    // Catches UiaException and nothing else, so another kind of exception still makes the test
    // fail instead of passing as a number.
    try {
        f();
        return 0;
    } catch (const UiaException& fehler) {
        return fehler.Hresult();
    }
}

/// A window with a few controls, and the elements that assistive programs get for them.
class UiaElementTest : public testing::Test {
protected:
    UiaElementTest() {
        // The order here is the sibling order that ZeigtDasFenster walks: text box, slider,
        // button.
        for (const Ref<UIElement>& kind :
             {Ref<UIElement>(feld), Ref<UIElement>(regler), Ref<UIElement>(knopf)})
            panel->Children.Add(kind);
        fenster->Bilder();
        baum.Aktiviere();
    }
    ~UiaElementTest() override { bruecke->Trenne(); }

    // Draws before looking up the peer's id, since a control changed a moment ago reaches the tree
    // with the next picture.
    Ref<UiaElement> Von(UIElement& element) {
        fenster->Bilder();
        return bruecke->Element(
            Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(element).Id());
    }
    // The places may lie outside the text or in the wrong order. Lege fits them, so the cases
    // below can pass 5 and 2 for a text of two units.
    Textbereich Text(std::u16string text, int32_t von, int32_t bis) {
        feld->SetText(std::move(text));
        auto bereich = Von(*feld)->GetDocumentRange();
        bereich->Lege(von, bis);
        return bereich;
    }

    // Members are built in this order: the panel must exist before the window that shows it, and
    // the window before the tree reference taken from it and the bridge made with that tree.
    const Ref<Controls::TextBox> feld = Neu<Controls::TextBox>();
    const Ref<Controls::Slider> regler = Neu<Controls::Slider>();
    const Ref<Controls::Button> knopf = Neu<Controls::Button>();
    const Ref<Layout::StackPanel> panel = Neu<Layout::StackPanel>();
    Probefenster fenster{panel, 200, 200};
    Barrierebaum& baum = fenster.Bindung().Barriere();
    const Ref<UiaBruecke> bruecke = Neu<UiaBruecke>(nullptr, baum);
};

TEST_F(UiaElementTest, ZeigtDasFenster) {
    // Starts from a sleeping tree to show that a question for some other object id is answered
    // with 0 and does not wake it.
    baum.Deaktiviere();
    EXPECT_EQ(bruecke->Antworte(0, -4), 0);
    EXPECT_FALSE(baum.IstAktiv());
    EXPECT_NE(bruecke->Antworte(0, UiaRootObjectId), 0);

    const auto wurzel = bruecke->Wurzel();
    EXPECT_FALSE(wurzel->Navigate(NavigateDirection_Parent));
    EXPECT_TRUE(wurzel->GetRuntimeId().empty());
    const auto erstes = Von(*feld), zweites = Von(*regler);
    EXPECT_EQ(wurzel->Navigate(NavigateDirection_FirstChild), erstes);
    EXPECT_EQ(erstes->Navigate(NavigateDirection_NextSibling), zweites);
    EXPECT_EQ(zweites->Navigate(NavigateDirection_PreviousSibling), erstes);
    EXPECT_FALSE(erstes->Navigate(NavigateDirection_PreviousSibling));
    // The window measures 200 by 200, so this point hits no control and the root answers for
    // itself.
    EXPECT_EQ(wurzel->ElementProviderFromPoint(500, 500), wurzel);
    EXPECT_EQ(erstes->GetPropertyValue(UIA_ClassNamePropertyId), Variante(u"Tervan.UI.Eingabefeld"));
    // The text box belongs to no set; its position is then an empty value and not 0.
    EXPECT_EQ(erstes->GetPropertyValue(UIA_PositionInSetPropertyId), Variante());

    // The element outlives its control. After the next picture its properties fail as not
    // available, while the runtime id still answers and SetFocus passes without an error.
    panel->Children.Remove(feld.get());
    fenster->Bilder();
    EXPECT_EQ(Fehler([&] { erstes->GetPropertyValue(UIA_NamePropertyId); }), UIA_E_ELEMENTNOTAVAILABLE);
    EXPECT_EQ(erstes->GetRuntimeId(), (std::vector{3, erstes->Id()}));
    EXPECT_EQ(Fehler([&] { erstes->SetFocus(); }), 0u);
}

TEST_F(UiaElementTest, HandeltNurWieErlaubt) {
    const auto element = Von(*regler);
    // Values out of range are refused, not clamped, and the maximum itself still counts as in
    // range.
    EXPECT_EQ(Fehler([&] { element->SetValue(NAN); }), E_INVALIDARG);
    EXPECT_EQ(Fehler([&] { element->SetValue(regler->Maximum() + 1); }), E_INVALIDARG);
    element->SetValue(regler->Maximum());
    EXPECT_EQ(regler->Value(), regler->Maximum());
    // A slider has no invoke pattern, which shows twice: as an error when called and as a missing
    // provider. The disabled button has the pattern but fails with a different number.
    EXPECT_EQ(Fehler([&] { element->Invoke(); }), UIA_E_INVALIDOPERATION);
    EXPECT_FALSE(element->GetPatternProvider(UIA_InvokePatternId));
    knopf->SetIsEnabled(false);
    EXPECT_EQ(Fehler([&] { Von(*knopf)->Invoke(); }), UIA_E_ELEMENTNOTENABLED);
}

TEST_F(UiaElementTest, TexteGehenNachEinheiten) {
    struct Fall {
        const char16_t* Text;
        int32_t Von, Bis, Einheit, Schritte; // 0 steps: the unit around the place
        int32_t Bewegt, Anfang, Ende;
    };
    // In a😀b the face takes units 1 and 2, so place 2 lies inside a pair and falls back to 1; the
    // character around it is 1 to 3. The last row starts at 5 in a text of two units: it is fitted
    // to 2, and of nine steps back two can be taken, hence -2.
    for (const Fall& f : std::initializer_list<Fall>{
             {u"a😀b", 2, 2, TextUnit_Character, 0, 0, 1, 3},
             {u"a😀b", 1, 1, TextUnit_Character, 1, 1, 3, 3},
             {u"a😀b", 0, 2, TextUnit_Character, -1, 0, 0, 1},
             {u"ab  cd", 0, 0, TextUnit_Word, 1, 1, 4, 4},
             {u"ab  cd", 4, 4, TextUnit_Word, -1, -1, 0, 0},
             {u"ab\ncd", 0, 0, TextUnit_Line, 1, 1, 3, 3},
             {u"ab\ncd", 4, 4, TextUnit_Line, 0, 0, 3, 5},
             {u"ab\ncd", 0, 0, TextUnit_Document, 5, 1, 5, 5},
             {u"ab\ncd", 3, 3, TextUnit_Format, 0, 0, 0, 5},
             {u"ab", 5, 2, TextUnit_Character, -9, -2, 0, 0},
         }) {
        // The rows share their checks, so a failure is told apart by place, unit and steps.
        SCOPED_TRACE(testing::Message() << f.Von << " " << f.Einheit << " " << f.Schritte);
        const auto bereich = Text(f.Text, f.Von, f.Bis);
        if (f.Schritte)
            EXPECT_EQ(bereich->Move(f.Einheit, f.Schritte), f.Bewegt);
        else
            bereich->ExpandToEnclosingUnit(f.Einheit);
        EXPECT_EQ(std::pair(bereich->Anfang(), bereich->Ende()), std::pair(f.Anfang, f.Ende));
    }
    // The units are: face 0 to 2, Haus 3 to 7, haus 8 to 12. One unit would cut the face in half,
    // so GetText(1) gives nothing. Backwards and without regard to case HAUS is found at 8; with
    // regard to case, nowhere.
    const auto alles = Text(u"😀 Haus haus", 0, 12);
    EXPECT_EQ(alles->GetText(1), u"");
    EXPECT_EQ(Fehler([&] { alles->GetText(-2); }), E_INVALIDARG);
    EXPECT_EQ(alles->FindText(u"HAUS", true, true)->Anfang(), 8);
    EXPECT_FALSE(alles->FindText(u"HAUS", true, false));
    EXPECT_EQ(alles->GetAttributeValue(UIA_CultureAttributeId), Variante(UiaGetReservedNotSupportedValue()));
    // A second bridge over the same tree makes its own element for the same id, so its range
    // counts as foreign. The fixture disconnects its own bridge alone, so this one is disconnected
    // by hand below.
    const auto andere = Neu<UiaBruecke>(nullptr, baum);
    const auto fremd = andere->Element(Von(*feld)->Id())->GetDocumentRange();
    EXPECT_EQ(Fehler([&] { alles->CompareEndpoints(0, *fremd, 0); }), E_INVALIDARG);
    alles->FindText(u"Haus", false, false)->Select();
    EXPECT_EQ(feld->Puffer().AuswahlAnfang(), 3);
    andere->Trenne();
}

TEST_F(UiaElementTest, LangeTexteSindGanzDa) {
    // The end of 200'000 is cut to the length, 100'000 + 4, and -1 asks for the text without a
    // limit.
    EXPECT_EQ(Text(std::u16string(100'000, u'x') + u"Ende", 0, 200'000)->GetText(-1).size(), 100'004u);
}

TEST_F(UiaElementTest, AndereThreadsFragenMittendrin) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    std::atomic<bool> fertig = false;
    // Walks the siblings and asks for a run of property numbers while the main thread changes the
    // window. An element may vanish between two questions; Fehler swallows that error and the walk
    // starts again at the root. Values aren't checked.
    std::thread leser([&] {
        while (!fertig)
            Fehler([&] {
                for (Element e = bruecke->Wurzel()->Navigate(NavigateDirection_FirstChild); e;
                     e = dynamic_cast<IRawElementProviderFragment&>(*e).Navigate(
                         NavigateDirection_NextSibling))
                    for (int32_t eigenschaft = 30'003; eigenschaft < 30'175; eigenschaft++)
                        e->GetPropertyValue(eigenschaft);
            });
    });
    for (int i = 0; i < 300; i++) {
        const auto neuer = Neu<Controls::Button>();
        panel->Children.Add(neuer);
        feld->SetText(std::u16string(size_t(i), u'x'));
        fenster->Bilder(1);
        // Removed after the picture, so the reader can meet the button until the next round draws.
        panel->Children.Remove(neuer.get());
    }
    // Must come before join, or the reader would go on for good.
    fertig = true;
    leser.join();
    dispatcher->Dispose();
}

TEST(UiaUebersetzungTest, HatFuerAllesEineNummer) {
    using namespace UiaUebersetzung;
    // The role table has 44 entries, 0 to 43, so 44 is the first number past its end.
    EXPECT_EQ(Steuerelementart(AutomationRolle(44)), UIA_CustomControlTypeId);
    BarriereKnoten datum{.Rolle = AutomationRolle::Datumsfeld};
    EXPECT_EQ(Steuerelementart(datum), UIA_GroupControlTypeId);
    datum.Muster = BarriereMuster::Klappbar;
    EXPECT_EQ(Steuerelementart(datum), UIA_ComboBoxControlTypeId);

    // With all these flags set, a password field reports everything but its value. The state flag
    // gives two numbers, 30010 and 30079, the second because the node is a selection item.
    const BarriereKnoten kennwort{.Muster = BarriereMuster::Auswahleintrag, .Kennwort = true};
    EXPECT_EQ(Eigenschaften(BarriereEigenschaft(0x1FFF), kennwort),
              (std::vector<int32_t>{30005, 30013, 30010, 30047, 30086, 30070, 30079}));

    // 100 + 10 * 1.5 = 115 and 200 + 20 * 1.5 = 230; sizes are scaled but not moved. Einheiten
    // below goes the same way back.
    EXPECT_EQ(Bildschirm({10, 20, 30, 40}, 1.5, 100, 200), (UiaRect{115, 230, 45, 60}));
    EXPECT_EQ(Bildschirm({10, 20, 0, 40}, 1.5, 100, 200), UiaRect());
    EXPECT_EQ(Einheiten(115, 230, 1.5, 100, 200), (Media::Point{10, 20}));
    EXPECT_EQ(Einheiten(NAN, 5, 1, 0, 0), (Media::Point{-1, -1}));
    EXPECT_EQ(Einheiten(5, 5, 0, 0, 0), (Media::Point{-1, -1}));
    // Rectangles that share just an edge, here x = 10, don't overlap.
    EXPECT_FALSE(Schneidet({0, 0, 10, 10}, {10, 0, 10, 10}));
}

} // namespace
} // namespace Tervan::UI::Hosts::Windows
