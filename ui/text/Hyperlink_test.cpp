#include "ui/text/Hyperlink.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/text/TextBlock.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

/// A link in a block that writes down what happens.
class HyperlinkTest : public testing::Test {
protected:
    HyperlinkTest() {
        block->Inlines().Add(link);
        link->SetNavigateUri(u"HTTPS://example.com/");
        link->RequestNavigate += [&](Hyperlink&, RequestNavigateEventArgs& e) {
            spur += "gehe ";
            e.Handled = behandelt;
        };
        block->AddHandler(Hyperlink::RequestNavigateEvent, [&](UIElement&, RequestNavigateEventArgs& e) {
            spur += e.Link == link ? "steige " : "";
        });
        link->Click += [&](Hyperlink&, RoutedEventArgs&) { spur += "klick "; };
        link->SetCommand(Neu<Befehle::RelayCommand>([&] { spur += "tue"; }, [&] { return darf; }));
        Anwendung::Verweisoeffner = [&](const std::u16string&) { spur += "oeffne "; };
    }
    ~HyperlinkTest() override { Anwendung::Verweisoeffner = {}; }
    std::string Loese() {
        spur.clear();
        link->Loese();
        return spur;
    }

    Ref<TextBlock> block = Neu<TextBlock>();
    Ref<Hyperlink> link = Neu<Hyperlink>();
    std::string spur;
    bool behandelt = false, darf = true;
};

TEST_F(HyperlinkTest, GehtUndKlicktUndTut) {
    EXPECT_EQ(Loese(), "gehe steige oeffne klick tue");
    behandelt = true;
    EXPECT_EQ(Loese(), "gehe klick tue");
    behandelt = false;
    link->SetNavigateUri(u"file:///etc/passwd");
    EXPECT_EQ(Loese(), "gehe steige klick tue");
    link->SetNavigateUri(u"https://example.com/");
    Anwendung::Verweisoeffner = {};
    EXPECT_EQ(Loese(), "gehe steige klick tue");

    darf = false;
    link->Command()->CanExecuteChanged();
    EXPECT_FALSE(link->Wirksam());
    EXPECT_EQ(Loese(), "");
}

TEST_F(HyperlinkTest, FehlerHaltenNichtsAuf) {
    link->RequestNavigate +=
        [](Hyperlink&, RequestNavigateEventArgs&) { throw InvalidOperationException(u"erster"); };
    link->Click += [](Hyperlink&, RoutedEventArgs&) { throw InvalidOperationException(u"zweiter"); };
    EXPECT_EQ(Fehlertext([&] { Loese(); }), "InvalidOperationException: erster");
    EXPECT_EQ(spur, "gehe steige oeffne klick tue");
}

TEST_F(HyperlinkTest, EinHandlerDerIhnWiederAusloestHatEinEnde) {
    int stufen = 0;
    std::u16string gemeldet;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> merke = [&](UnbehandelteAusnahmeEventArgs& e) {
        gemeldet = Beschreibe(e.Ausnahme).Nachricht;
    };
    Anwendung::UnhandledException += merke;
    link->Click += [&](Hyperlink& l, RoutedEventArgs&) {
        stufen++;
        l.Loese();
    };
    link->Loese();
    Anwendung::UnhandledException -= merke;
    EXPECT_EQ(stufen, 16);
    EXPECT_EQ(gemeldet, u"Ein Handler löst den Hyperlink immer wieder aus (mehr als 16 Stufen); das weitere "
                        u"Auslösen entfällt.");
}

TEST(Zieladresse, VerbirgtNichtsWasWoandersHinfuehrt) {
    struct {
        std::u16string_view Uri;
        bool Erlaubt;
        std::u16string_view Gezeigt;
    } faelle[] = {
        {u"http://Example.com", true, u"http://example.com/"},
        {u"https://a.example:8080/Pfad?q=ä b#x", true, u"https://a.example:8080/Pfad?q=%C3%A4%20b#x"},
        {u"mailto:wer@example.com", true, u"mailto:wer@example.com"},
        {u"https://www.bank.example@boese.example/", true,
         u"Host boese.example: https://www.bank.example@boese.example/"},
        {u"https://bücher.example/", true, u"https://xn--bcher-kva.example/"},
        {u"https://аррӏе.example", true, u"https://xn--80ak6aa92e.example/"}, // not a single Latin letter
        {u"https://[::1]:80/", true, u"https://[::1]:80/"},
        {u"https://gut.example\\@boese.example/", false, u""},
        {u"https:///ohne", false, u""},
        {u"javascript:alert(1)", false, u"javascript:alert(1)"},
        {u"ftp://example.com/", false, u"ftp://example.com/"},
        {u"file:///etc", false, u"file:///etc"},
        {u"seite.html", false, u""},
        {u"", false, u""},
    };
    for (auto& fall : faelle) {
        EXPECT_EQ(Hyperlink::ErlaubtesSchema(fall.Uri), fall.Erlaubt) << NachUtf8(fall.Uri);
        EXPECT_EQ(NachUtf8(Hyperlink::Zieladresse(fall.Uri)), NachUtf8(fall.Gezeigt));
    }
}

} // namespace
} // namespace Tervan::UI::Controls
