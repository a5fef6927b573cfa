/*
 * Feeds arbitrary bytes to the reader as markup, with two data values to bind to. If a root comes
 * out, it is shown in a test window, the data changes under it, and the view is disposed of.
 */
#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixLaufzeitLeser.h"

// Any markup gives a view or messages, never an error, and whatever it builds can be shown.

using namespace Tervan;
using namespace Tervan::UI;
using namespace Tervan::UI::Markup::Laufzeit;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    static const bool bereit = [] {
        Anwendung::UnhandledException += [](UnbehandelteAusnahmeEventArgs& e) { e.Handled = true; };
        return true;
    }();
    (void)bereit;
    auto werte = Neu<LarixObjekt>();
    werte->Setze(u"a", 1.5);
    werte->Setze(u"b", u"Text");
    auto ansicht =
        LarixLaufzeitLeser::Lies(VonUtf8({reinterpret_cast<const char*>(daten), laenge}), werte, {});
    if (ansicht->Wurzel()) {
        Hosts::Probefenster fenster(ansicht->Wurzel(), 200, 100);
        fenster->Bilder(3);
        // A number turns into text and a text into null, so bindings meet values of another type.
        werte->Setze(u"a", u"7");
        werte->Setze(u"b", nullptr);
        fenster->Bilder(3);
    }
    ansicht->Dispose();
    return 0;
}
