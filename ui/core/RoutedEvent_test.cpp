#include "ui/core/RoutedEvent.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/FrameworkElement.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

std::u16string spur;

class Knoten : public FrameworkElement {
    TERVAN_KLASSE(Knoten, FrameworkElement, u"Test")

public:
    explicit Knoten(std::u16string name = {}) { Kuerzel = std::move(name); }
    static const RoutedEvent<RoutedEventArgs> DirektEvent, AufwaertsEvent, AbwaertsEvent;
    std::u16string Kuerzel;

    void Notiere(UIElement& sender, RoutedEventArgs&) {
        spur += Kuerzel + u"@" + static_cast<Knoten&>(sender).Kuerzel + u" ";
    }

private:
    static void RichteKlasseEin() {
        AufwaertsEvent.RegisterClassHandler(Klasse(),
                                            [](Knoten& k, RoutedEventArgs&) { spur += k.Kuerzel + u"! "; });
    }
};
class Blatt : public Knoten {
    TERVAN_KLASSE(Blatt, Knoten, u"Test")
    static void RichteKlasseEin() {
        // After the handler of the base, but called before it.
        Knoten::AufwaertsEvent.RegisterClassHandler(Klasse(), &Blatt::Vorab);
        Knoten::AufwaertsEvent.RegisterClassHandler(Klasse(), &Blatt::Immer, true);
    }
    void Vorab(RoutedEventArgs& e) {
        spur += u"Blatt! ";
        e.Handled = Kuerzel == u"fertig";
    }
    void Immer(RoutedEventArgs&) { spur += u"immer! "; }

public:
    using Knoten::Knoten;
};
const RoutedEvent<RoutedEventArgs> Knoten::DirektEvent{Klasse(), u"Direkt", RoutingStrategy::Direct};
const RoutedEvent<RoutedEventArgs> Knoten::AufwaertsEvent{Klasse(), u"Aufwaerts", RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> Knoten::AbwaertsEvent{Klasse(), u"Abwaerts", RoutingStrategy::Tunnel};

class RoutedEventTest : public testing::Test {
protected:
    RoutedEventTest() {
        spur.clear();
        oben->AddVisualChild(mitte);
        mitte->AddVisualChild(unten);
    }
    std::u16string Loese(UIElement& element, const RoutedEvent<RoutedEventArgs>& ereignis) {
        spur.clear();
        RoutedEventArgs e(ereignis);
        element.RaiseEvent(e);
        return spur;
    }
    Ref<Knoten> oben = Neu<Knoten>(u"o"), mitte = Neu<Knoten>(u"m"), unten = Neu<Blatt>(u"u");
};

TEST_F(RoutedEventTest, WegUndReihenfolge) {
    for (const auto& knoten : {oben, mitte, unten})
        for (auto* ereignis : {&Knoten::DirektEvent, &Knoten::AufwaertsEvent, &Knoten::AbwaertsEvent})
            knoten->AddHandler(*ereignis, {oben.get(), &Knoten::Notiere});
    EXPECT_EQ(Loese(*unten, Knoten::DirektEvent), u"o@u ");
    EXPECT_EQ(Loese(*unten, Knoten::AbwaertsEvent), u"o@o o@m o@u ");
    EXPECT_EQ(Loese(*unten, Knoten::AufwaertsEvent), u"Blatt! immer! u! o@u m! o@m o! o@o ");
}

TEST_F(RoutedEventTest, BehandeltesErreichtNurWerEsWill) {
    unten->Kuerzel = u"fertig";
    oben->AddHandler(Knoten::AufwaertsEvent, {oben.get(), &Knoten::Notiere});
    oben->AddHandler(Knoten::AufwaertsEvent, {mitte.get(), &Knoten::Notiere}, true);
    EXPECT_EQ(Loese(*unten, Knoten::AufwaertsEvent), u"Blatt! immer! m@o ");
}

TEST_F(RoutedEventTest, EntferntWirdDerLetzteGleicheHandler) {
    int erster = 0, zweiter = 0;
    RoutedEventHandler<RoutedEventArgs> a = [&](UIElement&, RoutedEventArgs&) { erster++; },
                                        b = [&](UIElement&, RoutedEventArgs&) { zweiter++; };
    for (const auto& handler : {a, b, a})
        mitte->AddHandler(Knoten::DirektEvent, handler);
    mitte->RemoveHandler(Knoten::DirektEvent, a);
    mitte->RemoveHandler(Knoten::AbwaertsEvent, a); // was never there
    Loese(*mitte, Knoten::DirektEvent);
    EXPECT_EQ(erster + 10 * zweiter, 11);
    mitte->RemoveHandler(Knoten::DirektEvent, a);
    Loese(*mitte, Knoten::DirektEvent);
    EXPECT_EQ(erster + 10 * zweiter, 21);
}

// The road was fixed when the event began. Whoever stands on it lives until the event is over.
TEST_F(RoutedEventTest, HandlerDuerfenAllesEntfernenWorinSieLaufen) {
    Schwach<Knoten> lebtUnten(unten), lebtMitte(mitte);
    unten->AddHandler(Knoten::AufwaertsEvent, [&](UIElement&, RoutedEventArgs& e) {
        mitte->AddHandler(Knoten::AufwaertsEvent, {oben.get(), &Knoten::Notiere}); // not reached yet: called
        unten->AddHandler(Knoten::AufwaertsEvent, {oben.get(), &Knoten::Notiere}); // too late
        oben->RemoveVisualChild(mitte.get());
        mitte->RemoveVisualChild(unten.get());
        unten = mitte = nullptr;
        EXPECT_TRUE(e.Source == lebtUnten.Hole().get() && lebtMitte.Hole());
    });
    EXPECT_EQ(Loese(*unten, Knoten::AufwaertsEvent), u"Blatt! immer! u! m! o@m o! ");
    EXPECT_FALSE(lebtUnten.Hole() || lebtMitte.Hole());
}

TEST_F(RoutedEventTest, FehlerWerdenEinmalGemeldetUndSonstWeitergereicht) {
    std::vector<std::string> meldungen;
    bool nimm = false;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> horcher = [&](UnbehandelteAusnahmeEventArgs& e) {
        meldungen.push_back(Fehlertext([&] { std::rethrow_exception(e.Ausnahme); }));
        e.Handled = nimm;
    };
    Anwendung::UnhandledException += horcher;

    // Raised again and again from inside itself.
    int tiefe = 0;
    unten->AddHandler(Knoten::DirektEvent, [&](UIElement&, RoutedEventArgs&) {
        tiefe++;
        RoutedEventArgs e(Knoten::DirektEvent);
        unten->RaiseEvent(e);
    });
    const std::string zuTief = "InvalidOperationException: RaiseEvent(Knoten.Direkt) ist über 64 Stufen "
                               "verschachtelt (ein Handler löst "
                               "das Ereignis immer wieder aus); das weitere Auslösen entfällt.";
    EXPECT_EQ(Fehlertext([&] { Loese(*unten, Knoten::DirektEvent); }), zuTief);
    EXPECT_EQ(meldungen, std::vector{zuTief});
    EXPECT_EQ(tiefe, 64);

    nimm = true;
    mitte->AddHandler(Knoten::AufwaertsEvent, [](UIElement&, RoutedEventArgs&) { throw FormatException(); });
    EXPECT_EQ(Loese(*mitte, Knoten::AufwaertsEvent), u"m! o! ");
    EXPECT_EQ(meldungen.size(), 2u);
    Anwendung::UnhandledException -= horcher;
}

class Doppelt : public FrameworkElement {
    TERVAN_KLASSE(Doppelt, FrameworkElement, u"Test")
public:
    static const RoutedEvent<RoutedEventArgs> ErstesEvent, ZweitesEvent;
};
const RoutedEvent<RoutedEventArgs> Doppelt::ErstesEvent{Klasse(), u"Click", RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> Doppelt::ZweitesEvent{Klasse(), u"Click", RoutingStrategy::Tunnel};

TEST(RoutedEvent, EinNameJeKlasse) {
    EXPECT_EQ(Fehlertext([] { Neu<Doppelt>(); }),
              "ArgumentException name: Das Ereignis „Click“ ist für Doppelt bereits registriert.");
}

} // namespace
} // namespace Tervan::UI
