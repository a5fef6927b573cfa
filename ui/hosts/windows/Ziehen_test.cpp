#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "plattform/win32/Testanzeige.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/windows/Oledaten.h"
#include "ui/hosts/windows/Spaetablage.h"
#include "ui/hosts/windows/WindowsHost.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Hosts::Windows {
namespace {

using Eingabe::DataObject;
using Eingabe::DragDropEffects;
using Eingabe::ZiehVorgang;

class Halle : public FrameworkElement {
    TERVAN_KLASSE(Halle, FrameworkElement, u"Test")
};

/// Ends when something holds, after ten seconds at the latest.
Aufgabe<> Bis(std::function<bool()> gilt) {
    for (const int64_t ende = JetztMs() + 10'000; !gilt() && JetztMs() < ende;)
        co_await Verzoegerung(2);
}

/// Drags out of the window, back into it, and lets go there.
Aufgabe<> ZiehHinausUndHerein(Testanzeige& anzeige, Ref<IHostWindow> fenster, Ref<Halle> halle,
                              std::vector<Ref<ZiehVorgang>>& zuege) {
    const std::function<bool()> gezogen = [&] { return !zuege.empty(); };
    const std::function<bool()> draussen = [&] { return zuege.back()->Wirkung() == DragDropEffects::None; };
    const std::function<bool()> drinnen = [&] {
        return Eingabe::EingabeVerwaltung::Von(*halle)->Ziehen().Ablagewirkung() != DragDropEffects::None;
    };
    const std::function<bool()> vorbei = [&] { return !zuege.back()->Aktiv(); };
    const Point ecke = *dynamic_cast<IHostLage&>(*fenster).Lage();
    auto zeige = [&](int x, int y) { anzeige.Zeige(int(ecke.X) + x, int(ecke.Y) + y); };
    const std::function<bool()> bereit = [&, i = 0]() mutable {
        zeige(50 + ++i % 2, 50);
        return halle->IsPointerOver();
    };
    zuege.clear();
    co_await Bis(bereit);
    anzeige.Knopf(1, true);
    zeige(60, 60);
    co_await Bis(gezogen);
    zeige(500, 60);
    co_await Bis(draussen);
    zeige(100, 100);
    co_await Bis(drinnen);
    anzeige.Knopf(1, false);
    co_await Bis(vorbei);
}

TEST(WindowsZiehen, WhatComesBackIsStillWhatLeft) {
    Testanzeige* anzeige = Testanzeige::Hier();
    if (!anzeige)
        GTEST_SKIP() << Testanzeige::Fehlt;
    auto daten = Neu<DataObject>();
    daten->SetText(u"Text");
    std::vector<Ref<ZiehVorgang>> zuege;
    std::vector<DragDropEffects> ergebnisse;
    for (Win32::MSG rest; Win32::PeekMessageW(rest);) { // of tests whose loop ended early
    }
    auto host = Neu<WindowsHost>();
    host->Starte([&] {
        auto halle = Neu<Halle>();
        auto fenster = host->ErzeugeFenster({u"Ziehen", 400, 300});
        auto bindung = Neu<Fensterbindung>(fenster, halle);
        halle->SetAllowDrop(true);
        halle->AddHandler(UIElement::PointerMovedEvent, [&](UIElement& quelle, Eingabe::PointerEventArgs& e) {
            if (e.Tasten != Eingabe::ZeigerTasten::Keine)
                if (auto zug = Eingabe::DragDrop::DoDragDrop(quelle, daten, DragDropEffects::All))
                    zuege.push_back(zug);
        });
        halle->AddHandler(UIElement::DropEvent, [&](UIElement&, Eingabe::DragEventArgs& e) {
            EXPECT_EQ(e.Daten, daten);
            e.Wirkung = DragDropEffects::Link;
        });
        fenster->Zeige();
        auto spiele = [](Testanzeige& anzeige, Ref<IHostWindow> fenster, Ref<Halle> halle,
                         Ref<Fensterbindung>, std::vector<Ref<ZiehVorgang>>& zuege,
                         std::vector<DragDropEffects>& ergebnisse) -> Aufgabe<> {
            for (int i = 0; i < 2; i++) { // the first one leaves no button down
                co_await ZiehHinausUndHerein(anzeige, fenster, halle, zuege);
                ergebnisse.push_back(zuege.back()->Wirkung());
                ergebnisse.push_back(Eingabe::EingabeVerwaltung::Von(*halle)->Ziehen().Ablageergebnis());
            }
            fenster->Dispose();
        };
        (void)spiele(*anzeige, fenster, halle, bindung, zuege, ergebnisse);
    });
    EXPECT_EQ(ergebnisse, std::vector(4, DragDropEffects::Link));
}

TEST(Oledaten, OthersGetWhatTheyUnderstand) {
    auto daten = Neu<DataObject>();
    daten->SetAdressen({u"https://a/", u"https://b/"});
    EXPECT_EQ(Oledaten::Von(daten).Text, u"https://a/");
    daten->SetText(u"Text");
    EXPECT_EQ(Oledaten::Von(daten).Text, u"Text");
    const auto gelesen = Oledaten::Lies({.Text = u"Text", .Dateien = {u"/a"}, .Html = u"<b>"});
    EXPECT_EQ(gelesen->GetDateien().at(0)->Pfad(), u"/a");
    EXPECT_EQ(gelesen->AlleDateipfade().size(), 1u);
    EXPECT_EQ(gelesen->GetHtml(), u"<b>");
}

struct Versprechen : Eingabe::Dateiversprechen {
    TERVAN_KLASSE(Versprechen, Dateiversprechen, u"Test")

public:
    Aufgabe<> Erfuellen(std::u16string, DragDropEffects) override {
        throw IOException(u"Die Platte ist voll.");
    }
    void Verfallen() override { Verfiel = true; }
    std::atomic<bool> Verfiel = false;
};

TEST(Spaetablage, TheApplicationHearsOfFilesThatWereNeverWritten) {
    std::string fehler;
    Rueckruf<UnbehandelteAusnahmeEventArgs&> merke([&](UnbehandelteAusnahmeEventArgs& e) {
        fehler = NachUtf8(Beschreibe(e.Ausnahme).Nachricht);
        e.Handled = true;
    });
    Anwendung::UnhandledException += merke;
    auto versprechen = Neu<Versprechen>();
    Spaetablage::SchliesseAbAsync(versprechen, Zwischenordner(), DragDropEffects::None).Warte();
    Spaetablage::SchliesseAbAsync(versprechen, Zwischenordner(), DragDropEffects::Copy).Warte();
    EXPECT_EQ(fehler, "Die Platte ist voll.");
    EXPECT_FALSE(versprechen->Verfiel);
    Spaetablage::SchliesseAbAsync(versprechen, u"/gibt/es/nicht", DragDropEffects::Copy).Warte();
    EXPECT_TRUE(versprechen->Verfiel);
    Anwendung::UnhandledException -= merke;

    constexpr auto Beides = DragDropEffects::Copy | DragDropEffects::Move;
    EXPECT_EQ(Spaetablage::Wirkung(Beides, true), DragDropEffects::Move);
    EXPECT_EQ(Spaetablage::Wirkung(DragDropEffects::Move, false), DragDropEffects::Copy);
    EXPECT_EQ(Spaetablage::Wirkung(DragDropEffects::Link, true), DragDropEffects::None);
}

} // namespace
} // namespace Tervan::UI::Hosts::Windows
