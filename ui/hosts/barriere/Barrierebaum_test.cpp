#include "ui/hosts/barriere/Barrierebaum.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"

#include <gtest/gtest.h>
#include <random>
#include <thread>

namespace Tervan::UI::Hosts {

using namespace Automation;
using namespace Automation::Provider;
using enum AutomationRolle;

namespace {

/// Holds others at fixed places. Its peer answers what the test has set, and has the patterns for that.
class Ding : public FrameworkElement {
    TERVAN_KLASSE(Ding, FrameworkElement, u"Test")

public:
    explicit Ding(AutomationRolle rolle = Keine, std::u16string name = {}) {
        Automation().SetRolle(rolle);
        Automation().SetName(std::move(name));
    }

    Rect Ort{0, 0, 100, 100};
    std::function<std::u16string()> Name; // in place of that in the data
    std::optional<std::u16string> Wert;
    std::optional<double> Zahl; // from 0 to 10
    int32_t Zeile = -1, Spalte = -1, Stelle = 0;

    Ref<Ding> Haenge(AutomationRolle rolle, std::u16string name = {}) {
        auto kind = Neu<Ding>(rolle, std::move(name));
        AddVisualChild(kind);
        InvalidateMeasure();
        return kind;
    }
    void Verschiebe(const Rect& ort) {
        Ort = ort;
        InvalidateMeasure();
    }

protected:
    Ref<Peers::AutomationPeer> OnCreateAutomationPeer() override;
    Size MeasureOverride(Size verfuegbar) override {
        for (Ding& kind : Kinder<Ding>())
            kind.Measure(verfuegbar);
        return {Ort.Width, Ort.Height};
    }
    Size ArrangeOverride(Size groesse) override {
        for (Ding& kind : Kinder<Ding>())
            kind.Arrange(kind.Ort);
        return groesse;
    }
};

class Dingpeer final : public Peers::UIElementAutomationPeer,
                       public IValueProvider,
                       public IRangeValueProvider,
                       public ITextProvider,
                       public ITextAttributeProvider,
                       public IGridItemProvider {
    TERVAN_KLASSE(Dingpeer, UIElementAutomationPeer, u"Test")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;
    Ding& D() const { return static_cast<Ding&>(Owner()); }

    std::u16string GetName() const override {
        return D().Name ? D().Name() : UIElementAutomationPeer::GetName();
    }
    int32_t GetPositionInSet() const override { return D().Stelle; }
    Objekt* GetPattern(PatternInterface muster) override {
        const bool da = muster == PatternInterface::Value        ? D().Wert.has_value()
                        : muster == PatternInterface::Text       ? D().Wert.has_value()
                        : muster == PatternInterface::RangeValue ? D().Zahl.has_value()
                        : muster == PatternInterface::GridItem   ? D().Zeile >= 0
                                                                 : false;
        return da ? this : UIElementAutomationPeer::GetPattern(muster);
    }

    std::u16string ValueText() const override { return *D().Wert; }
    bool IsTextReadOnly() const override { return !D().IsEnabled(); }
    void SetValueText(std::u16string_view text) override {
        D().Wert = text;
        D().InvalidateVisual();
    }
    // Every character is 10 by 20 and stands in the one line.
    int32_t TextLength() const override { return int32_t(D().Wert->size()); }
    int32_t SelectionStart() const override { return 0; }
    int32_t SelectionLength() const override { return 0; }
    int32_t CaretIndex() const override { return TextLength(); }
    void Select(int32_t, int32_t) override {}
    Rect GetCharacterBounds(int32_t index) const override { return {10.0 * index, 0, 10, 20}; }
    Provider::TextAttribute GetAttributes(int32_t, Textspanne& lauf) const override {
        lauf = {0, TextLength()};
        return {.Schriftgroesse = 20};
    }
    Textspanne GetLine(int32_t) const override { return {0, TextLength()}; }
    Textspanne GetParagraph(int32_t) const override { return {0, TextLength()}; }

    double Value() const override { return *D().Zahl; }
    double Minimum() const override { return 0; }
    double Maximum() const override { return 10; }
    double SmallChange() const override { return 4; }
    double LargeChange() const override { return 5; }
    bool IsReadOnly() const override { return !D().IsEnabled(); }
    void SetValue(double wert) override {
        ElementNotEnabledException::WennInaktiv(D(), u"Wert setzen");
        D().Zahl = wert;
        D().InvalidateVisual();
    }
    int32_t Row() const override { return D().Zeile; }
    int32_t Column() const override { return D().Spalte; }
    UIElement* ContainingGrid() const override { return Als<UIElement>(D().VisualParent()); }
};

Ref<Peers::AutomationPeer> Ding::OnCreateAutomationPeer() { return Neu<Dingpeer>(*this); }

int32_t IdVon(UIElement& element) {
    return Peers::UIElementAutomationPeer::CreatePeerForElement(element).Id();
}

class BarrierebaumTest : public testing::Test {
protected:
    const BarriereKnoten* Knoten(UIElement& element) { return baum.Stand()->Knoten(IdVon(element)); }

    Ref<Ding> inhalt = Neu<Ding>();
    Probefenster fenster{inhalt, 300, 200};
    Barrierebaum& baum = fenster.Bindung().Barriere();
};

TEST_F(BarrierebaumTest, EinFensterWirdVorgelesen) {
    EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n");
    EXPECT_FALSE(baum.Stand());

    inhalt->Automation().SetRolle(Fenster);
    inhalt->Automation().SetName(u"Einstellungen");
    auto rahmen = inhalt->Haenge(Keine);
    auto gruppe = rahmen->Haenge(Gruppe, u"Schrift");
    auto regler = gruppe->Haenge(Schieberegler, u"Größe");
    regler->Zahl = 7.5;
    regler->SetFocusable(true);
    auto haken = gruppe->Haenge(Kontrollkaestchen, u"Fett");
    haken->Automation().SetAktionen(AutomationAktionen::Umschalten);
    haken->Automation().SetZustand(AutomationZustand::Angekreuzt);
    haken->Automation().Aktionshandler = [](AutomationAktionen) {};
    auto feld = rahmen->Haenge(Eingabefeld, u"Beispiel");
    feld->Wert = u"Grüße\naus Wien";
    feld->SetIsEnabled(false);
    rahmen->Haenge(Bild); // says nothing
    rahmen->Haenge(Gruppe, u"Schatten")->Automation().SetVerborgen(true);
    rahmen->Haenge(Gruppe, u"Später")->SetVisibility(Visibility::Collapsed);
    auto tipp = Neu<OverlayEintrag>(*haken);
    tipp->SetChild(Neu<Ding>(QuickInfo, u"Strg+F"));
    fenster.Wurzel().Overlays().Oeffne(tipp);
    fenster->Bilder();
    regler->Focus();
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster "Einstellungen"
  Gruppe "Schrift"
    Schieberegler "Größe" = 7.5 Fokussiert [BereichSetzen]
    Kontrollkaestchen "Fett" Angekreuzt [Umschalten]
      QuickInfo "Strg+F"
  Eingabefeld "Beispiel" = "Grüße|aus Wien" Inaktiv, Schreibgeschuetzt
)");
}

/// What was read bit by bit must equal what a first reading gives.
void ErwarteWieNeu(Fensterwurzel& wurzel, const BarriereStand& stand) {
    Barriereaufnahme frisch(wurzel);
    frisch.Lies();
    std::vector<Knotentafel::Eintrag> eintraege;
    for (int32_t id : frisch.NimmGeaenderte())
        if (auto* eintrag = frisch.Finde(id))
            eintraege.push_back({id, eintrag->Knoten});
    const BarriereStand neu{Knotentafel().Mit(eintraege), frisch.Wurzel(), frisch.Fokus()};
    ASSERT_EQ(AlsText(stand), AlsText(neu));
    ASSERT_EQ(stand.Fokus, neu.Fokus);
    ASSERT_EQ(stand.Tafel.Anzahl(), eintraege.size());
    for (const auto& [id, knoten] : eintraege)
        ASSERT_EQ(*stand.Knoten(id), *knoten);
}

/// Changes a window in every way that there is.
class Unruhe {
public:
    explicit Unruhe(Ref<Ding> inhalt, uint32_t saat) : dinge_{std::move(inhalt)}, zufall_(saat) {}

    void Aendere() {
        const Ref<Ding> ding = dinge_[Zahl(int(dinge_.size()))];
        switch (Zahl(17)) {
        case 0:
        case 1:
        case 2:
            if (dinge_.size() < 60)
                dinge_.push_back(ding->Haenge(Rolle(), Name()));
            break;
        case 3:
            ding->Verschiebe({double(Zahl(200)), double(Zahl(100)), double(Zahl(90)), double(Zahl(90))});
            break;
        case 4:
            ding->Automation().SetName(Name());
            break;
        case 5:
            ding->Automation().SetRolle(Rolle());
            break;
        case 6:
            ding->SetIsEnabled(Zahl(3));
            break;
        case 7:
            ding->SetVisibility(Visibility(Zahl(5) % 3));
            break;
        case 8:
            ding->SetFocusable(Zahl(3));
            ding->Focus();
            break;
        case 9:
            ding->Automation().SetVerborgen(Zahl(4) == 0);
            break;
        case 10:
            ding->SetRenderTransform(Matrix::CreateRotation(Zahl(4) * 15));
            break;
        case 11:
            ding->Wert = Name();
            ding->InvalidateVisual();
            break;
        case 12:
            ding->Zeile = Zahl(4) - 1;
            ding->Stelle = Zahl(4);
            AutomationBeobachtung::Geaendert(ding.get());
            break;
        case 13:
            Entferne(*ding);
            break;
        case 14:
            Haenge(*ding, *dinge_[Zahl(int(dinge_.size()))]);
            break;
        case 15: {
            auto& ebene = *OverlayEbene::Von(*dinge_.front());
            if (Zahl(3) == 0 && OverlayEbene::Von(*ding)) {
                auto eintrag = Neu<OverlayEintrag>(*ding);
                eintrag->SetChild(Neu<Ding>(Rolle(), Name()));
                ebene.Oeffne(eintrag);
            } else {
                ebene.SchliesseAlle();
            }
            break;
        }
        case 16:
            ding->SetFlowDirection(FlowDirection(Zahl(3)));
            break;
        }
        if (Zahl(50)) {
            dinge_.front()->SetVisibility(Visibility::Visible);
            dinge_.front()->Automation().SetRolle(Gruppe);
        }
    }
    int Zahl(int bis) { return int(zufall_() % bis); }

private:
    AutomationRolle Rolle() {
        constexpr AutomationRolle rollen[] = {Keine, Keine,         Keine,         Gruppe,
                                              Text,  Tabelle,       Tabellenzeile, Spaltenkopf,
                                              Bild,  Tabellenzelle, Schaltflaeche};
        return rollen[Zahl(int(std::size(rollen)))];
    }
    std::u16string Name() { return std::u16string(Zahl(3), u'a'); }

    void Entferne(Ding& ding) {
        if (&ding == dinge_.front().get() || !ding.VisualParent())
            return;
        ding.VisualParent()->RemoveVisualChild(&ding);
        std::erase_if(dinge_, [&](const auto& d) { return ding.Enthaelt(d.get()); });
    }
    /// Elsewhere, with all that is below it.
    void Haenge(Ding& ding, Ding& ziel) {
        if (ding.Enthaelt(&ziel) || &ding == dinge_.front().get())
            return;
        const Ref<Ding> halt(&ding);
        ding.VisualParent()->RemoveVisualChild(&ding);
        ziel.AddVisualChild(halt);
        ziel.InvalidateMeasure();
    }

    std::vector<Ref<Ding>> dinge_;
    std::mt19937 zufall_;
};

TEST_F(BarrierebaumTest, WasSichAendertGleichtEinerNeuenAufnahme) {
    baum.Aktiviere();
    Unruhe unruhe(inhalt, 5);
    for (int runde = 0; runde < 3000; runde++) {
        for (int i = unruhe.Zahl(4); i >= 0; i--)
            unruhe.Aendere();
        fenster->Bilder();
        SCOPED_TRACE(runde);
        ErwarteWieNeu(fenster.Wurzel(), *baum.Stand());
        if (HasFatalFailure())
            return;
    }
}

TEST_F(BarrierebaumTest, AndereThreadsLesenUndHandelnMittendrin) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    baum.Aktiviere();
    std::atomic<bool> fertig = false;
    auto lies = [&](uint32_t saat) {
        std::mt19937 zufall(saat);
        while (!fertig) {
            const auto stand = baum.Stand();
            std::vector<const BarriereKnoten*> offen{&stand->Wurzelknoten()};
            while (!offen.empty()) {
                const BarriereKnoten& knoten = *offen.back();
                offen.pop_back();
                for (int32_t id : knoten.Kinder) {
                    offen.push_back(stand->Knoten(id));
                    ASSERT_TRUE(offen.back());
                    ASSERT_EQ(offen.back()->Eltern, knoten.Id);
                }
                if (zufall() % 4 == 0)
                    baum.FuehreAus(knoten.Id,
                                   {BarriereAktion(zufall() % 18), double(zufall() % 12), 0, u"neu"});
            }
        }
    };
    std::thread leser(lies, 1), handelnder(lies, 2);
    Unruhe unruhe(inhalt, 7);
    for (int runde = 0; runde < 500; runde++) {
        unruhe.Aendere();
        fenster->Bilder();
        dispatcher->Abarbeiten();
    }
    fertig = true;
    leser.join();
    handelnder.join();
    dispatcher->Abarbeiten(); // what the last ones asked for
    fenster->Bilder();
    ErwarteWieNeu(fenster.Wurzel(), *baum.Stand());
    baum.Deaktiviere();
    dispatcher->Dispose();
}

// What is told ------------------------------------------------------------------------------

TEST_F(BarrierebaumTest, EreignisseSagenWasAndersIst) {
    using enum BarriereEreignisArt;
    auto gruppe = inhalt->Haenge(Gruppe);
    auto text = gruppe->Haenge(Text, u"alt");
    text->Automation().SetLiveSetting(AutomationLiveSetting::Polite);
    std::vector<Ref<Ding>> viele;
    for (int i = 0; i < 65; i++)
        viele.push_back(gruppe->Haenge(Text));
    fenster->Bilder();
    baum.Aktiviere();
    auto erfahre = [&](auto&& aendere) {
        fenster->Barriereereignisse.clear();
        aendere();
        fenster->Bilder();
        return std::exchange(fenster->Barriereereignisse, {});
    };

    EXPECT_EQ(erfahre([&] { text->Automation().SetName(u"neu"); }),
              (std::vector<BarriereEreignis>{{EigenschaftGeaendert, IdVon(*text), BarriereEigenschaft::Name},
                                             {LiveGeaendert, IdVon(*text), BarriereEigenschaft::Name, u"neu",
                                              AutomationLiveSetting::Polite}}));
    EXPECT_TRUE(erfahre([&] { text->Verschiebe({5, 5, 50, 50}); }).empty());
    EXPECT_EQ(erfahre([&] {
                  for (int i = 0; i < 64; i++)
                      viele[i]->Automation().SetName(u"a");
              }).size(),
              64);
    EXPECT_EQ(erfahre([&] {
                  for (const auto& eines : viele)
                      eines->Automation().SetName(u"b");
              }),
              (std::vector<BarriereEreignis>{{Neuaufbau, baum.Stand()->Wurzel}}));
    EXPECT_EQ(
        erfahre([&] { inhalt->RemoveVisualChild(gruppe.get()); }),
        (std::vector<BarriereEreignis>{{Entfernt, IdVon(*gruppe)}, {KinderGeaendert, baum.Stand()->Wurzel}}));

    auto knopf = inhalt->Haenge(Schaltflaeche);
    knopf->SetFocusable(true);
    fenster->Bilder();
    const auto ereignisse = erfahre([&] { knopf->Focus(); });
    ASSERT_EQ(ereignisse.size(), 2);
    EXPECT_EQ(ereignisse[1], (BarriereEreignis{FokusGeaendert, IdVon(*knopf)}));
}

TEST_F(BarrierebaumTest, MeldungenKommenNachUndNach) {
    baum.Aktiviere();
    for (char16_t c = u'a'; c <= u'q'; c++)
        for (int i = 0; i < 2; i++)
            inhalt->Automation().Melde(std::u16string(1, c), AutomationLiveSetting::Polite);
    std::u16string gehoert;
    while (fenster->Bild()) {
        for (const auto& ereignis : std::exchange(fenster->Barriereereignisse, {}))
            gehoert += ereignis.Text;
        gehoert += u' ';
    }
    EXPECT_EQ(gehoert, u"bcde fghi jklm nopq "); // the first was pushed out
}

TEST_F(BarrierebaumTest, EinGescheiterterPeerWirdEinmalGemeldet) {
    const Layout::Meldungen meldungen;
    auto knopf = inhalt->Haenge(Schaltflaeche, u"Aus den Daten");
    bool scheitert = true;
    knopf->Name = [&]() -> std::u16string {
        if (scheitert)
            throw InvalidOperationException();
        return u"Vom Peer";
    };
    baum.Aktiviere();
    auto lies = [&] {
        AutomationBeobachtung::Geaendert(&fenster.Wurzel(), Anlass::Aufbau);
        baum.Aktualisiere();
        return Knoten(*knopf)->Name;
    };
    EXPECT_EQ(lies(), u"Aus den Daten");
    EXPECT_EQ(lies(), u"Aus den Daten");
    EXPECT_EQ(meldungen.Texte.size(), 1u);
    scheitert = false;
    EXPECT_EQ(lies(), u"Vom Peer");
    scheitert = true;
    EXPECT_EQ(lies(), u"Aus den Daten");
    EXPECT_EQ(meldungen.Texte.size(), 2u);

    // So is a window that is too deep.
    Ref<Ding> tief = inhalt;
    for (int i = 0; i < 300; i++)
        tief = tief->Haenge(Gruppe);
    lies();
    lies();
    EXPECT_EQ(meldungen.Texte.size(), 3u);
    EXPECT_TRUE(baum.Stand()->Gekuerzt);
    EXPECT_EQ(baum.Stand()->Tafel.Anzahl(),
              1 + 1 + 254); // the root is the first level, the content the second
}

TEST_F(BarrierebaumTest, WasNiemandSagtFindetSichInRuhe) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto uhr = inhalt->Haenge(Text);
    auto knopf = inhalt->Haenge(Schaltflaeche);
    std::u16string zeit = u"12:00";
    uhr->Name = [&] { return zeit; };
    fenster->Bilder();
    baum.Aktiviere();
    zeit = u"12:01";
    knopf->InvalidateVisual();
    fenster->Bilder();
    EXPECT_EQ(Knoten(*uhr)->Name, u"12:00");
    while (Knoten(*uhr)->Name != u"12:01") {
        ASSERT_TRUE(dispatcher->Wartegriff().Warte(5'000));
        dispatcher->Abarbeiten();
        fenster->Bilder();
    }
    baum.Deaktiviere();
    dispatcher->Dispose();
}

// What is demanded --------------------------------------------------------------------------

TEST_F(BarrierebaumTest, AktionenGehenAnDenPeer) {
    auto feld = inhalt->Haenge(Drehfeld);
    feld->Wert = u"alt";
    feld->Zahl = 7;
    fenster->Bilder();
    baum.Aktiviere();
    const int32_t id = IdVon(*feld);
    auto fuehre = [&](BarriereAuftrag auftrag) {
        fenster->Barriereereignisse.clear();
        const bool getan = baum.FuehreAus(id, std::move(auftrag));
        fenster->Bilder();
        std::string gesagt = getan ? "ja" : "nein";
        for (const auto& ereignis : fenster->Barriereereignisse)
            if (ereignis.Art == BarriereEreignisArt::Meldung)
                gesagt += ": " + NachUtf8(ereignis.Text);
        return gesagt;
    };
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::Erhoehen}), "ja");
    EXPECT_EQ(feld->Zahl, 10); // a step is 4, but there the range ends
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::WertSetzen, .Text = std::u16string(65'536, u'x')}), "ja");
    EXPECT_EQ(feld->Wert->size(), 65'536);
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::WertSetzen, .Text = std::u16string(65'537, u'y')}),
              "nein: Der Text ist zu lang: Erlaubt sind 65536 Zeichen.");
    EXPECT_EQ(feld->Wert->front(), u'x');
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::Aufrufen}), "nein");
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion(17)}), "nein");
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::Fokussieren}), "nein");
    feld->SetIsEnabled(false);
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::BereichSetzen, .Zahl1 = 3}),
              "nein: Wert setzen ist nicht möglich: Das Element ist nicht aktiv.");
    feld->Wert = std::nullopt; // not yet known to the snapshot
    EXPECT_EQ(fuehre({.Aktion = BarriereAktion::WertSetzen}),
              "nein: Das Element bietet diese Aktion nicht mehr an.");
}

TEST_F(BarrierebaumTest, VonAndernThreadsWartenHoechstens64Aktionen) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto feld = inhalt->Haenge(Schieberegler);
    feld->Zahl = 0;
    baum.Aktiviere();
    std::atomic<int> gemeldet = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> hoere = [&](UnbehandelteAusnahmeEventArgs&) {
        gemeldet++;
    };
    Anwendung::UnhandledException += hoere;
    int angenommen = 0;
    std::thread([&, id = IdVon(*feld)] {
        for (int i = 0; i < 70; i++)
            angenommen += baum.FuehreAus(id, {BarriereAktion::BereichSetzen, i / 10.0});
    }).join();
    Anwendung::UnhandledException -= hoere;
    EXPECT_EQ(angenommen, 64);
    EXPECT_EQ(gemeldet, 1);
    EXPECT_EQ(feld->Zahl, 0);
    dispatcher->Abarbeiten();
    EXPECT_EQ(feld->Zahl, 6.3);
    baum.Deaktiviere();
    dispatcher->Dispose();
}

TEST_F(BarrierebaumTest, ZeichenStehenImFensterWoManSieSieht) {
    auto rahmen = inhalt->Haenge(Keine);
    auto feld = rahmen->Haenge(Eingabefeld);
    feld->Wert = u"Wort";
    rahmen->Verschiebe({30, 30, 200, 100});
    feld->Verschiebe({5, 6, 100, 20});
    fenster->Bilder();
    baum.Aktiviere();
    const int32_t id = IdVon(*feld);
    EXPECT_EQ(Knoten(*feld)->Text.CaretRechteck, (Rect{65, 36, 10, 20})); // of the last character
    EXPECT_EQ(baum.ZeichenRechteck(id, 1), (Rect{45, 36, 10, 20}));
    EXPECT_EQ(baum.TextZeile(id, 1), (Textspanne{0, 4}));
    EXPECT_EQ(baum.TextAttribute(id, 1)->Attribute.Schriftgroesse, 20);
    std::thread([&] {
        EXPECT_EQ(baum.ZeichenRechteck(id, 1), (Rect{35, 36, 100, 20}));
        EXPECT_FALSE(baum.TextZeile(id, 1));
    }).join();
}

TEST_F(BarrierebaumTest, WasWeggerolltIstSiehtManNicht) {
    auto liste = inhalt->Haenge(Liste);
    liste->SetClipToBounds(true);
    liste->Verschiebe({0, 0, 100, 50});
    auto halbe = liste->Haenge(Listeneintrag), keine = liste->Haenge(Listeneintrag);
    halbe->Verschiebe({0, 40, 100, 20});
    keine->Verschiebe({0, 60, 100, 20});
    fenster->Bilder();
    baum.Aktiviere();
    EXPECT_FALSE(Knoten(*halbe)->Abgeschnitten);
    EXPECT_TRUE(Knoten(*keine)->Abgeschnitten);
}

// Tables and places -------------------------------------------------------------------------

TEST_F(BarrierebaumTest, TabellenLiestManZeileFuerZeile) {
    auto tabelle = inhalt->Haenge(Tabelle);
    for (auto [rolle, stelle, name] : {std::tuple(Tabellenzeile, 2, u"zwei"),
                                       {Spaltenkopf, 2, u"B"},
                                       {Gruppe, 0, u"bleibt"},
                                       {Tabellenzeile, 1, u"eins"},
                                       {Spaltenkopf, 1, u"A"}}) {
        auto kind = tabelle->Haenge(rolle, name);
        kind->Stelle = stelle;
        if (rolle == Spaltenkopf)
            kind->Haenge(Text, name); // repeats its name
    }
    auto zelle = tabelle->Haenge(Tabellenzelle, u"B5");
    zelle->Zeile = 4;
    zelle->Spalte = 1;
    fenster->Bilder();
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Tabelle
    Tabellenzeile "eins"
    Spaltenkopf "A"
    Gruppe "bleibt"
    Tabellenzeile "zwei"
    Spaltenkopf "B"
    Tabellenzelle "B5"
)");
    baum.Aktiviere();
    const auto stand = baum.Stand();
    EXPECT_EQ(BarriereTabelle::Kopf(*stand, *Knoten(*zelle))->Name, u"B");
    BarriereKnoten ohneSpalte = *Knoten(*zelle);
    ohneSpalte.Spalte = -1;
    EXPECT_FALSE(BarriereTabelle::Kopf(*stand, ohneSpalte));

    zelle->Verschiebe({40, 40, 10, 10}); // in front of the others
    fenster->Bilder();
    EXPECT_EQ(baum.Stand()->KnotenBei({45, 45}).Name, u"B5");
    EXPECT_EQ(baum.Stand()->KnotenBei({250, 45}).Id, baum.Stand()->Wurzel);
}

TEST(BarriereKnoten, TeilerOhneAngabeLiegenWieSieAussehen) {
    BarriereKnoten teiler{.Rolle = Teiler, .Rechteck = {0, 0, 10, 100}};
    EXPECT_EQ(teiler.TeilerAusrichtung(), AutomationOrientation::Vertical);
    teiler.Rechteck = {0, 0, 100, 10};
    EXPECT_EQ(teiler.TeilerAusrichtung(), AutomationOrientation::Horizontal);
    teiler.Rolle = Gruppe;
    EXPECT_EQ(teiler.TeilerAusrichtung(), AutomationOrientation::None);
}

TEST(Peerleser, LangeTexteEndenVorEinemPaar) {
    EXPECT_EQ(Peerleser::Begrenze(u"abcd", 4), u"abcd");
    EXPECT_EQ(Peerleser::Begrenze(u"abcde", 4), u"abc…");
    EXPECT_EQ(Peerleser::Begrenze(u"ab😀e", 4), u"ab…");
}

} // namespace
} // namespace Tervan::UI::Hosts
