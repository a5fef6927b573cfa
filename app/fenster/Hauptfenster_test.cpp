#include "app/fenster/Hauptfenster.h"

#include "basis/Datei.h"
#include "basis/Pfad.h"
#include "basis/Probeordner.h"
#include "basis/Text.h"
#include "ui/hosts/HeadlessHost.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {
namespace {

using UI::Eingabe::Key;
using UI::Eingabe::ModifierKeys;

/// The studio with a folder of its own, without a screen.
class HauptfensterTest : public Probeordner {
protected:
    ~HauptfensterTest() override { dispatcher->Dispose(); }

    Ref<Hauptfenster> Zeige(StudioOptionen optionen = {}) {
        optionen.Konfiguration = In(u"einstellungen");
        auto fenster = Neu<Hauptfenster>(std::move(optionen));
        fenster->Show(host);
        bild = host->Fenster()[0];
        bild->Bilder();
        return fenster;
    }
    template <typename F>
    bool Warte(F&& bis) {
        for (int i = 0; i < 500 && !bis(); i++) {
            dispatcher->Wartegriff().Warte(10);
            dispatcher->Abarbeiten();
            bild->Bilder();
        }
        return bis();
    }

    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
    const Ref<UI::Hosts::HeadlessHost> host = Neu<UI::Hosts::HeadlessHost>();
    Ref<UI::Hosts::HeadlessFenster> bild;
};

TEST_F(HauptfensterTest, Bild) {
    Schreibe(u"a.cs", "class A {}\n");
    auto fenster = Zeige();
    fenster->OeffneDatei(In(u"a.cs"));
    bild->Bilder();
    bild->BehalteBild(u"Studio");
    puts(bild->Vorgelesen().c_str());
}

} // namespace
} // namespace Tervan::Studio::App
