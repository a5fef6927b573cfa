/*
 * Checks a Dateiknoten against a real folder: the order of names, the hidden .git, and that a
 * refresh keeps the nodes of files that are still there. Reading ends on the dispatcher, which the
 * test has to run by hand.
 */
#include "app/werkzeuge/Ordnerbaum.h"

#include "basis/dateien/Pfad.h"
#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"
#include "ui/core/Dispatcher.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace Tervan::Studio::App {
namespace {

class OrdnerbaumTest : public Probeordner {
protected:
    ~OrdnerbaumTest() override { dispatcher->Dispose(); }
    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
};

TEST_F(OrdnerbaumTest, OrdnetWieMenschenUndFolgtDerPlatte) {
    for (const char16_t* name : {u"Bild 10", u"bild 9", u"Äpfel", u"Zoo\n1", u"z/a", u".git/x"})
        Schreibe(name, "");
    const auto wurzel =
        Neu<Dateiknoten>(In(u"."), true, std::make_shared<Ordnerwaechter>([](const auto&) {}));
    // Results of the background thread arrive through the dispatcher; without running it, this
    // would wait forever.
    auto warte = [&](auto bis) {
        while (!bis()) {
            dispatcher->Wartegriff().Warte(10);
            dispatcher->Abarbeiten();
        }
    };
    // One entry may be the placeholder, so the list counts as read from two on.
    warte([&] { return wurzel->Kinder()->Count() > 1; });
    auto namen = [&] {
        std::string text;
        for (int32_t i = 0; i < wurzel->Kinder()->Count(); i++)
            text += NachUtf8(wurzel->Kinder()->Item(i)->ToString()) + ", ";
        return text;
    };
    EXPECT_EQ(namen(), "z, Äpfel, bild 9, Bild 10, Zoo�1, ");
    // One file comes and one goes between these two, so both keep their places, 0 and 4.
    const Ref<Objekt> ordner = wurzel->Kinder()->Item(0), zoo = wurzel->Kinder()->Item(4);
    Schreibe(u"Bild 9a", "");
    unlink(Pfad::FuerSystem(In(u"bild 9")).c_str());
    const auto gelesen = wurzel->AktualisiereAsync();
    warte([&] { return gelesen.IstFertig(); });
    EXPECT_EQ(namen(), "z, Äpfel, Bild 9a, Bild 10, Zoo�1, ");
    EXPECT_TRUE(wurzel->Kinder()->Item(0) == ordner && wurzel->Kinder()->Item(4) == zoo);
}

} // namespace
} // namespace Tervan::Studio::App
