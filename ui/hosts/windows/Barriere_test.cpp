/*
 * Runs a real window on a test display and checks what a screen reader hears of it over D-Bus. A
 * fake reader answers the program's calls and records its signals as lines of text, while the test
 * types keys and moves the focus. Each test polls through the dispatcher: a function looks for the
 * expected line, acts and posts itself again, until all is done or time is up. It then disposes of
 * the window, and the expectations after Starte are checked. Without a test display the tests are
 * skipped.
 */
#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Testanzeige.h"
#include "plattform/win32/Testeingabemethode.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/NumericUpDown.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/windows/WindowsHost.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Hosts::Windows {
namespace {

/// Plays the session's bus, the one for accessibility and a screen reader. It writes down what it hears: the
/// name of the object, the signal and what it says.
class Testleser {
public:
    // The first two are set by the tests: the reader keeps the letter b for itself, or leaves
    // questions about keys unanswered. The last is set here as soon as such a question has come
    // in.
    std::atomic<bool> BehaeltB = false, Haengt = false, Gefragt = false;

    /// The user does without readers from now on.
    void SchalteAb() {
        // Cleared before the signal goes out, so that a program asking again because of it already
        // reads false.
        an_ = false;
        bus_.MeldeAenderung("org.a11y.Bus", "/org/a11y/bus");
    }

    bool Hoerte(const std::string& zeile) {
        std::lock_guard wache(schloss_);
        return std::ranges::count(gehoert_, zeile) > 0;
    }
    std::string Alles() {
        std::lock_guard wache(schloss_);
        std::string text;
        for (const std::string& zeile : gehoert_)
            text += zeile + "\n";
        return text;
    }

private:
    // Plays every service at once and tells calls apart by the member name alone. Signals are only
    // recorded; a call gets a reply, except a question about a key while Haengt is set.
    int Antworte(sd_bus_message* m) {
        uint8_t art = 0;
        sd_bus_message_get_type(m, &art);
        // Replies have no member, and a string_view must not be built from null.
        const std::string_view name = sd_bus_message_get_member(m) ? sd_bus_message_get_member(m) : "";
        if (art == SD_BUS_MESSAGE_SIGNAL)
            return Hoere(m), 0;
        if (name == "Get")
            return sd_bus_reply_method_return(m, "v", "b", int(an_));
        // Names the session's bus as the one for accessibility too, so a single Testbus hears
        // both.
        if (name == "GetAddress")
            return sd_bus_reply_method_return(m, "s", getenv("DBUS_SESSION_BUS_ADDRESS"));
        if (name == "Embed")
            return sd_bus_reply_method_return(m, "(so)", ":1.0", "/tisch");
        // Whatever else is called gets an empty reply, so that the caller doesn't wait for it.
        if (name != "NotifyListenersSync")
            return sd_bus_reply_method_return(m, "");
        uint32_t gedrueckt = 0;
        int32_t zeichen = 0;
        // Only the first two of the seven fields are needed; the second is the key's symbol, which
        // for a plain letter is its character code.
        sd_bus_message_enter_container(m, 'r', "uinnisb");
        sd_bus_message_read(m, "ui", &gedrueckt, &zeichen);
        Gefragt = true;
        // To sd-bus a positive result means that the message is dealt with. Since no reply was
        // sent, the caller keeps waiting. Otherwise true tells the program that the reader has
        // consumed the key.
        return Haengt ? 1 : sd_bus_reply_method_return(m, "b", int(BehaeltB && zeichen == 'b'));
    }
    // Turns a signal into one line, such as "Notiz: TextChanged insert 0 1 a". Empty parts are
    // left out along with their space, so a focus change ends after its numbers.
    void Hoere(sd_bus_message* m) {
        const char *detail = "", *text = "", *inhalt = "";
        int32_t a = 0, b = 0;
        sd_bus_message_read(m, "sii", &detail, &a, &b);
        // The value is a variant of varying content. Only a string is read; for other types the
        // text stays empty.
        sd_bus_message_peek_type(m, nullptr, &inhalt);
        if (std::string_view(inhalt) == "s")
            sd_bus_message_read(m, "v", "s", &text);
        // Asks the program for the name before the lock is taken, so that Hoerte and Alles don't
        // have to wait for a call over the bus.
        std::string zeile = Name(m) + ": " + sd_bus_message_get_member(m);
        for (const std::string& teil :
             {std::string(detail), std::to_string(a), std::to_string(b), std::string(text)})
            zeile += teil.empty() ? "" : " " + teil;
        std::lock_guard wache(schloss_);
        gehoert_.push_back(zeile);
    }
    /// Readers ask back while the program waits for them.
    static std::string Name(sd_bus_message* m) {
        sd_bus_message* antwort = nullptr;
        const char* name = "";
        if (sd_bus_call_method(sd_bus_message_get_bus(m), ":1.1", sd_bus_message_get_path(m),
                               "org.freedesktop.DBus.Properties", "Get", nullptr, &antwort, "ss",
                               "org.a11y.atspi.Accessible", "Name") >= 0)
            sd_bus_message_read(antwort, "v", "s", &name);
        // The string belongs to the reply and is gone after the unref. If the call failed, the
        // name is empty and the unref gets null, which sd-bus allows.
        const std::string kopie = name;
        sd_bus_message_unref(antwort);
        return kopie;
    }

    std::atomic<bool> an_ = true;
    std::mutex schloss_;
    std::vector<std::string> gehoert_;
    // Stays the last member: its callback uses those above, so they must be constructed before it
    // and destroyed after it.
    Testbus bus_{"DBUS_SESSION_BUS_ADDRESS", [this](sd_bus_message* m) { return Antworte(m); }};
};

TEST(BarriereTest, EinLeserHoertMit) {
    auto* anzeige = Testanzeige::Hier();
    if (!anzeige)
        GTEST_SKIP() << Testanzeige::Fehlt;
    constexpr int A = 30, B = 48, C = 46, D = 32, Hoch = 103; // the keys
    Testleser leser;
    const auto host = Neu<WindowsHost>();
    const auto feld = Neu<Controls::TextBox>();
    feld->Automation().SetName(u"Notiz");
    const auto zahl = Neu<Controls::NumericUpDown>();
    zahl->Automation().SetName(u"Anzahl");
    const auto inhalt = Neu<Layout::StackPanel>();
    inhalt->Children.Add(feld.get());
    inhalt->Children.Add(zahl.get());
    const auto liste = Neu<Layout::StackPanel>();
    liste->SetFocusable(true);
    liste->Automation().SetRolle(Automation::AutomationRolle::Liste);
    liste->Automation().SetName(u"Seite 1");
    inhalt->Children.Add(liste.get());
    std::vector<Ref<Layout::StackPanel>> viele; // more than are told one by one
    for (int i = 0; i < 70; i++) {
        viele.push_back(Neu<Layout::StackPanel>());
        viele.back()->SetFocusable(true);
        viele.back()->Automation().SetRolle(Automation::AutomationRolle::Gruppe);
        viele.back()->Automation().SetName(u"Alt");
        inhalt->Children.Add(viele.back().get());
    }
    Ref<IHostWindow> fenster;
    Ref<Fensterbindung> bindung;

    // An action and the line that must have been heard before the next action starts.
    struct Schritt {
        std::function<void()> Tue;
        std::string Bis;
    };
    // The reader keeps b, so c lands at position 1 right after a. In the last step it no longer
    // answers, and d must arrive at position 2 all the same.
    const Schritt schritte[] = {
        {[&] { feld->Focus(); }, "Notiz: StateChanged focused 1 0"},
        {[&] { anzeige->Tippe(A); }, "Notiz: TextChanged insert 0 1 a"},
        {[&] { leser.BehaeltB = true, anzeige->Tippe(B), anzeige->Tippe(C); },
         "Notiz: TextChanged insert 1 1 c"},
        {[&] { feld->Automation().Melde(u"Gespeichert.", Automation::AutomationLiveSetting::Polite); },
         "Gespeichert.: StateChanged showing 1 0"},
        // A number and the field in which it stands are one.
        {[&] { zahl->GetTemplateChild<Controls::TextBox>(u"PART_Text")->Focus(); },
         "Anzahl: StateChanged focused 1 0"},
        {[&] { anzeige->Tippe(Hoch); }, "Anzahl: PropertyChange accessible-value 0 0"},
        {[&] { liste->Focus(); }, "Seite 1: StateChanged focused 1 0"},
        {[&] { liste->Automation().SetName(u"Seite 2"); }, "Seite 2: StateChanged showing 1 0"},
        {[&] {
             // Renames all 70 at once and then moves the focus, which must still be reported after
             // so many changes.
             for (const auto& eines : viele)
                 eines->Automation().SetName(u"Neu");
             viele[0]->Focus();
         },
         "Neu: StateChanged focused 1 0"},
        {[&] { feld->Focus(), leser.Haengt = true, anzeige->Tippe(D); }, "Notiz: TextChanged insert 2 1 d"},
    };
    const int64_t ende = JetztMs() + 15'000;
    // Posts itself instead of looping, so that the dispatcher can handle input and bus traffic in
    // between. The position is captured by value, the function itself by reference, so it has to
    // outlive the event loop.
    std::function<void(size_t)> warte = [&](size_t stelle) {
        if (stelle == std::size(schritte) || JetztMs() > ende)
            return fenster->Dispose();
        if (stelle == 0)
            fenster->Aktiviere(); // a manager that is still starting gives nobody the focus
        const bool weiter = leser.Hoerte(schritte[stelle].Bis);
        if (weiter && ++stelle < std::size(schritte))
            schritte[stelle].Tue();
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Hintergrund, [&, stelle] { warte(stelle); });
    };
    host->Starte([&] {
        fenster = host->ErzeugeFenster({u"Prüfung", 300, 100});
        bindung = Neu<Fensterbindung>(fenster, inhalt);
        fenster->Zeige();
        // The first action is started here because warte only starts those from the second on.
        schritte[0].Tue();
        warte(0);
    });
    // Looks through everything heard, whatever the order, and on failure prints the missing line
    // with the whole record.
    for (const Schritt& schritt : schritte)
        EXPECT_TRUE(leser.Hoerte(schritt.Bis)) << schritt.Bis << "\n" << leser.Alles();
    EXPECT_EQ(feld->Text(), u"acd");
}

// The reader hangs from the start. One key is pressed, and when the program asks about it, the
// reader is switched off. The letter must then reach the field instead of waiting for an answer
// that never comes.
TEST(BarriereTest, TastenBleibenNichtBeiEinemAbgeschaltetenLeser) {
    auto* anzeige = Testanzeige::Hier();
    if (!anzeige)
        GTEST_SKIP() << Testanzeige::Fehlt;
    constexpr int A = 30;
    Testleser leser;
    leser.Haengt = true;
    const auto host = Neu<WindowsHost>();
    const auto feld = Neu<Controls::TextBox>();
    feld->Automation().SetName(u"Notiz");
    Ref<IHostWindow> fenster;
    Ref<Fensterbindung> bindung;
    bool getippt = false;
    const int64_t ende = JetztMs() + 5'000;
    std::function<void()> warte = [&] {
        if (!feld->Text().empty() || JetztMs() > ende)
            return fenster->Dispose();
        // The key is pressed once, and only after the focus has been reported. Until then each
        // round asks for the focus again, as a key typed earlier could miss the field.
        if (!getippt && leser.Hoerte("Notiz: StateChanged focused 1 0"))
            getippt = true, anzeige->Taste(A, true);
        else if (!getippt)
            fenster->Aktiviere(), feld->Focus();
        // The exchange resets the flag, so one question switches the reader off just once.
        if (leser.Gefragt.exchange(false))
            leser.SchalteAb();
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Hintergrund, warte);
    };
    host->Starte([&] {
        fenster = host->ErzeugeFenster({u"Prüfung", 300, 100});
        bindung = Neu<Fensterbindung>(fenster, feld);
        fenster->Zeige();
        warte();
    });
    // The loop only pressed the key; without this it would stay down on the display for whatever
    // runs next.
    anzeige->Taste(A, false);
    EXPECT_EQ(feld->Text(), u"a");
}

} // namespace
} // namespace Tervan::UI::Hosts::Windows
