#include "ui/text/TextBlock.h"

#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/hosts/Probefenster.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/GlyphRun.h"
#include "ui/text/Hyperlink.h"
#include "ui/text/TextElement.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using enum Media::TextAusrichtung;
using Eingabe::Key;

/// Each letter of the block is 10 wide, and each line 19 high.
template <typename T = TextBlock>
Ref<T> Fester(std::u16string_view text = u"") {
    auto block = Neu<T>();
    TextElement::SetFontFamily(*block, u"DejaVu Sans Mono");
    TextElement::SetFontSize(*block, 2048 * 10 / 1233.0);
    block->SetText(std::u16string(text));
    return block;
}

template <typename T = Run>
Ref<T> Mit(std::u16string_view text) {
    auto eines = Neu<T>();
    if constexpr (std::is_same_v<T, Run>)
        eines->SetText(std::u16string(text));
    else
        eines->Inlines.Add(Mit(text));
    return eines;
}

int Zeilen(TextBlock& block, double breite) {
    block.Measure({breite, 1000});
    return int(std::lround(block.DesiredSize().Height / 19));
}

/// Where the glyphs of each line begin.
std::vector<long> Anfaenge(TextBlock& block) {
    Media::DrawingContext zeichnung;
    block.Zeichne(zeichnung);
    const auto liste = zeichnung.Close();
    std::vector<long> anfaenge;
    for (auto& befehl : liste->Commands())
        if (befehl.Kind == Media::DrawingCommandKind::DrawGlyphRun)
            anfaenge.push_back(std::lround(befehl.GlyphRun->Origin().X));
    return anfaenge;
}

TEST(TextBlock, BrichtUmOderKuerztWasNichtPasst) {
    using enum TextTrimming;
    struct {
        std::u16string_view Text;
        double Breite;
        Controls::TextTrimming Kuerzung;
        std::u16string_view Gezeigt;
        int Umgebrochen; // lines when it wraps instead
    } faelle[] = {
        {u"eins zwei", 90, CharacterEllipsis, u"eins zwei", 1},
        {u"eins zwei", 69, CharacterEllipsis, u"eins…", 2},
        {u"eins zwei", 69, None, u"eins zwei", 2},
        {u"eins zwei", 5, CharacterEllipsis, u"…", 8},
        {u"eins\nzweimal", 50, CharacterEllipsis, u"eins\nzwei…", 3},
        {u"e\u0301e\u0301e\u0301e\u0301", 30, CharacterEllipsis, u"e\u0301e\u0301…", 2},
        {u"אבגדהו", 40, CharacterEllipsis, u"אבג…", 2},
        {u"", 0, CharacterEllipsis, u"", 1},
    };
    for (auto& fall : faelle)
        for (bool alsInlines : {false, true}) {
            auto block = Fester(alsInlines ? u"" : fall.Text);
            if (alsInlines)
                block->Inlines().Add(Mit(fall.Text));
            block->SetTextTrimming(fall.Kuerzung);
            Zeilen(*block, fall.Breite);
            EXPECT_EQ(block->Inhalt(), fall.Gezeigt);
            block->SetTextWrapping(TextWrapping::Wrap);
            EXPECT_EQ(Zeilen(*block, fall.Breite), fall.Umgebrochen) << NachUtf8(fall.Text);
            EXPECT_EQ(block->Inhalt(), fall.Text);
        }
}

/// Parents give texts what they asked for, give or take an error of calculation.
TEST(TextBlock, PasstInDenPlatzDenErWollte) {
    for (bool bricht : {false, true}) {
        auto block = Fester(u"eins zwei drei vier");
        block->SetTextWrapping(bricht ? TextWrapping::Wrap : TextWrapping::NoWrap);
        block->SetTextTrimming(TextTrimming::CharacterEllipsis);
        block->Measure({115, 1000});
        const Size wunsch = block->DesiredSize();
        EXPECT_NEAR(wunsch.Width, bricht ? 90 : 100, 1e-6);
        const std::u16string text = block->Inhalt();
        block->Arrange({0, 0, wunsch.Width - 1e-9, wunsch.Height});
        EXPECT_EQ(block->Inhalt(), text);
        EXPECT_EQ(Anfaenge(*block).size(), bricht ? 2u : 1u);
    }
}

TEST(TextBlock, RichtetSichAus) {
    const auto rtl = FlowDirection::RightToLeft, ltr = FlowDirection::LeftToRight;
    struct {
        std::u16string_view Text;
        Media::TextAusrichtung Ausrichtung;
        UI::FlowDirection Richtung;
        double Breite;
        std::vector<long> Anfaenge;
    } faelle[] = {
        {u"abc", Anfang, ltr, 100, {0}},  {u"abc", Mitte, ltr, 100, {35}},
        {u"abc", Ende, ltr, 100, {70}},   {u"abc", Rechts, rtl, 100, {70}},
        {u"abc", Anfang, rtl, 100, {70}}, {u"abc", Ende, rtl, 100, {0}},
        {u"abc", Links, rtl, 100, {0}},   {u"abc\na", Mitte, ltr, 100, {35, 45}},
        {u"abc", Mitte, ltr, 20, {0}}, // what is too wide shows its beginning
        {u"abc", Anfang, rtl, 20, {-10}},
    };
    for (auto& fall : faelle) {
        auto block = Fester(fall.Text);
        block->SetTextAlignment(fall.Ausrichtung);
        block->SetFlowDirection(fall.Richtung);
        block->Arrange({0, 0, fall.Breite, 50});
        EXPECT_EQ(Anfaenge(*block), fall.Anfaenge) << NachUtf8(fall.Text) << int(fall.Ausrichtung);
    }
}

TEST(TextBlock, InlinesHabenIhreEigeneSchriftUndGehenDemTextVor) {
    auto block = Fester(u"Text");
    auto gross = Mit<Bold>(u"bb");
    block->Inlines().Add(Mit(u"a"));
    block->Inlines().Add(gross);
    Zeilen(*block, 1000);
    EXPECT_NEAR(block->DesiredSize().Width, 30, 1e-6);
    TextElement::SetFontSize(*gross, 2 * TextElement::GetFontSize(*block));
    EXPECT_EQ(Zeilen(*block, 1000), 2);
    EXPECT_NEAR(block->DesiredSize().Width, 50, 1e-6);
    EXPECT_EQ(block->Automation().Name(), u"abb");

    block->SetText(u"Neuer Text");
    EXPECT_EQ(block->Inhalt(), u"abb");
    block->Inlines().Clear();
    EXPECT_EQ(block->Inhalt(), u"Neuer Text");
    EXPECT_EQ(Zeilen(*block, 1000), 1);
}

TEST(TextBlock, ElementeStehenImText) {
    auto block = Fester();
    auto element = Neu<FrameworkElement>();
    element->SetWidth(30);
    element->SetHeight(57);
    auto behaelter = Neu<InlineUIContainer>();
    behaelter->SetChild(element);
    for (const Ref<Inline>& eines : {Ref<Inline>(Mit(u"ab")), Ref<Inline>(behaelter), Ref<Inline>(Mit(u"c"))})
        block->Inlines().Add(eines);
    EXPECT_EQ(Zeilen(*block, 1000), 3);
    block->Arrange({0, 0, 100, 57});
    EXPECT_NEAR(element->Lage().X, 20, 1e-6);
    EXPECT_NEAR(element->Lage().Y, 0, 1e-6);
    EXPECT_EQ(Anfaenge(*block), (std::vector<long>{0, 50}));

    // Taken out, it can go elsewhere at once.
    block->Inlines().Clear();
    auto anderer = Fester();
    anderer->Inlines().Add(behaelter);
    Zeilen(*anderer, 1000);
    EXPECT_EQ(element->VisualParent(), anderer.get());
    behaelter->SetChild(nullptr);
    EXPECT_EQ(element->VisualParent(), nullptr);
}

/// The frame is drawn all the same when the application takes the failure.
TEST(TextBlock, UeberstehtElementeDieSichNichtMessenLassen) {
    struct Launisches : FrameworkElement {
        TERVAN_KLASSE(Launisches, FrameworkElement, u"Test")

    public:
        Size MeasureOverride(Size) override {
            return laune ? throw InvalidOperationException(u"Nein.") : Size{30, 10};
        }
        bool laune = false;
    };
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> nimm = [](UnbehandelteAusnahmeEventArgs& e) {
        e.Handled = true;
    };
    Anwendung::UnhandledException += nimm;
    auto block = Fester();
    auto element = Neu<Launisches>();
    auto behaelter = Neu<InlineUIContainer>();
    behaelter->SetChild(element);
    block->Inlines().Add(behaelter);
    Hosts::Probefenster fenster{block, 200, 50};
    fenster->Bild();
    element->laune = true;
    element->InvalidateMeasure();
    for (int i = 0; i < 10; i++)
        block->Inlines().Insert(0, Mit(u"a"));
    fenster->Bild();
    element->laune = false;
    fenster->Bild();
    EXPECT_NEAR(element->Lage().X, 100, 1e-6);
    Anwendung::UnhandledException -= nimm;
}

// Links -----------------------------------------------------------------------------------------

/// "ab LINK" and "ZWEI cd", one below the other.
class VerweisTest : public testing::Test {
protected:
    VerweisTest() {
        link->Inlines.Add(Mit(u"LINK ZWEI"));
        block->SetTextWrapping(TextWrapping::Wrap);
        for (const Ref<Inline>& eines :
             {Ref<Inline>(Mit(u"ab ")), Ref<Inline>(link), Ref<Inline>(Mit(u" cd"))})
            block->Inlines().Add(eines);
        link->Click += [&](Hyperlink&, RoutedEventArgs&) { klicks++; };
    }
    int Klicke(Point von, Point bis) {
        klicks = 0;
        fenster->Bewege(von);
        fenster->Druecke(von);
        fenster->Bewege(bis);
        fenster->Lasse(bis);
        return klicks;
    }

    Ref<TextBlock> block = Fester();
    Ref<Hyperlink> link = Neu<Hyperlink>();
    Hosts::Probefenster fenster{block, 80, 100};
    int klicks = 0;
};

TEST_F(VerweisTest, ReagiertWoErSteht) {
    EXPECT_EQ(Klicke({35, 10}, {35, 10}), 1);
    EXPECT_EQ(Klicke({35, 10}, {5, 30}), 1); // from one line to the other
    EXPECT_EQ(Klicke({35, 10}, {5, 10}), 0); // let go beside it
    EXPECT_EQ(Klicke({60, 30}, {60, 30}), 0);
    fenster->Bewege({5, 30});
    EXPECT_TRUE(link->IstUnterZeiger);
    EXPECT_EQ(fenster->Cursor()->Art(), Eingabe::CursorArt::Hand);

    link->SetIsEnabled(false);
    EXPECT_EQ(Klicke({35, 10}, {35, 10}), 0);
}

TEST_F(VerweisTest, TastaturUndHilfsprogrammeErreichenIhn) {
    link->SetToolTip(u"Tipp");
    link->SetNavigateUri(u"https://example.com/");
    fenster->Taste(Key::Tab);
    const Ref<UIElement> flaeche = fenster.Fokus();
    ASSERT_TRUE(flaeche);
    fenster->Druecke(Key::Enter);
    fenster->Druecke(Key::Enter); // it is still held
    fenster->Lasse(Key::Enter);
    EXPECT_EQ(klicks, 1);
    auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*flaeche);
    EXPECT_EQ(peer.GetRolle(), Automation::AutomationRolle::Verweis);
    EXPECT_EQ(peer.GetName(), u"LINK ZWEI");
    EXPECT_EQ(peer.GetHelpText(), u"Tipp (https://example.com/)");
    dynamic_cast<Automation::Provider::IInvokeProvider&>(
        *peer.GetPattern(Automation::PatternInterface::Invoke))
        .Invoke();
    EXPECT_EQ(klicks, 2);

    // The focus survives another layout, but not the link.
    block->Inlines().Insert(0, Mit(u"Neu "));
    fenster->Bild();
    EXPECT_EQ(fenster.Fokus(), flaeche.get());
    block->Inlines().Clear();
    fenster->Bild();
    EXPECT_EQ(flaeche->VisualParent(), nullptr);
    EXPECT_NE(fenster.Fokus(), flaeche.get());
}

TEST_F(VerweisTest, ZuVieleSindNurText) {
    std::vector<std::u16string> meldungen;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> merke = [&](UnbehandelteAusnahmeEventArgs& e) {
        meldungen.push_back(Beschreibe(e.Ausnahme).Nachricht);
    };
    Anwendung::UnhandledException += merke;
    for (int i = 0; i < 1000; i++)
        block->Inlines().Add(Mit<Hyperlink>(u"x"));
    fenster->Bild();
    EXPECT_EQ(block->VisualChildrenCount(), 1000u);
    block->SetWidth(70);
    fenster->Bild();
    EXPECT_EQ(meldungen, (std::vector<std::u16string>{
                             u"Der TextBlock hat mehr als 1000 Links; die weiteren sind Text ohne "
                             u"Verweisfläche."}));
    Anwendung::UnhandledException -= merke;
}

} // namespace
} // namespace Tervan::UI::Controls
