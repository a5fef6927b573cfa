#pragma once

#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Plattenwache.h"
#include "basis/proben/Probeordner.h"
#include "ui/core/Nebenbei.h"
#include "ui/hosts/Fensterwarten.h"
#include "ui/hosts/HeadlessHost.h"

namespace Tervan::Studio::App {

/// For tests: the studio without a screen, with a folder of its own.
class Studioprobe : public Probeordner {
protected:
    ~Studioprobe() override {
        bild->Dispose(); // a window that is open belongs to its host
        dispatcher->Dispose();
    }
    void SetUp() override {
        Probeordner::SetUp();
        setenv("XDG_STATE_HOME", Pfad::FuerSystem(In(u"zustand")).c_str(), 1);
    }

    Ref<Hauptfenster> Zeige(StudioOptionen optionen) {
        wache.reset();
        auto fenster = Neu<Hauptfenster>(std::move(optionen));
        fenster->Show(host);
        bild = host->Fenster()[0];
        wache.emplace(ordner);
        return fenster;
    }
    /// With the folder "w" and the extensions in "e", which offer something that can be started.
    Ref<Hauptfenster> StarteMitErweiterungen() {
        const auto fenster = Zeige({.Konfiguration = In(u"k"),
                                    .Erweiterungsordner = {In(u"e")},
                                    .Host = StudioOrdner::Host(),
                                    .Arbeitsordner = In(u"w")});
        Nebenbei(fenster->StarteErweiterungenAsync());
        EXPECT_TRUE(Warte([&] { return fenster->Aufgaben().Leiste->Gewaehlt() != nullptr; }));
        return fenster;
    }
    /// At once, as at the start: that may wait for the disk.
    void OeffneOrdner(Hauptfenster& fenster, std::u16string_view name) {
        wache.reset();
        fenster.Ordner().Oeffne(In(name));
        wache.emplace(ordner);
    }
    Ref<EditorDokument> Oeffne(Hauptfenster& fenster, std::u16string_view name) {
        const auto geoeffnet = fenster.OeffneDateiAsync(In(name));
        Warte([&] { return geoeffnet.IstFertig(); });
        bild->Bilder();
        return geoeffnet.Ergebnis();
    }
    template <typename F>
    bool Warte(F&& bis) {
        return UI::Hosts::WarteBis(*bild, bis);
    }

    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
    const Ref<UI::Hosts::HeadlessHost> host = Neu<UI::Hosts::HeadlessHost>();
    Ref<UI::Hosts::HeadlessFenster> bild;
    std::optional<Plattenwache> wache; // once the window is there
};

} // namespace Tervan::Studio::App
