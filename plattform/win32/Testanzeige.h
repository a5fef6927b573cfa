/*
 * Starts an Xvfb server as a child process, points DISPLAY at it and drives it over a connection
 * of its own: input goes in through the XTEST extension, while pixels, focus and properties are
 * read back by request. The object is made at the first call of Hier and shared by the whole test
 * program, so code that opens the default display afterwards lands on the same screen. Methods
 * that change something end with a round trip to the server, so the change has been made there
 * when they return. The nested classes run a real window manager or panel and wait until it shows
 * itself on the display.
 */
#pragma once

#include <cstdint>
#include <cstdlib>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include <csignal>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <xcb/xcb.h>
#include <xcb/xtest.h>

namespace Tervan {

/// A display in memory for tests of real windows, with somebody who types, points
/// and looks at the screen. Tests skip themselves where Xvfb isn't installed.
class Testanzeige {
public:
    /// The display of this test program; null without Xvfb.
    static Testanzeige* Hier() {
        // A failed start still leaves an object, only without a connection, so later calls return
        // null at once and don't try again.
        static std::unique_ptr<Testanzeige> anzeige(new Testanzeige);
        return anzeige->verbindung_ ? anzeige.get() : nullptr;
    }
    static constexpr const char* Fehlt = "needs Xvfb (package xvfb)";

    ~Testanzeige() {
        if (verbindung_)
            xcb_disconnect(verbindung_);
        Beende();
    }
    /// The display dies, for everybody.
    void Beende() {
        // The -1 left behind makes a second call, such as the destructor's, do nothing. It must
        // not reach kill, where -1 means every process that may be signalled.
        if (server_ > 0) {
            kill(server_, SIGTERM);
            waitpid(std::exchange(server_, -1), nullptr, 0);
        }
    }

    xcb_connection_t* Verbindung() const { return verbindung_; }

    /// By scan code: 30 is the key of the A.
    void Taste(int scancode, bool gedrueckt) {
        // X key codes lie 8 above the scan codes: 30 becomes 38.
        Sende(gedrueckt ? XCB_KEY_PRESS : XCB_KEY_RELEASE, uint8_t(scancode + 8), 0, 0);
    }
    void Tippe(int scancode) {
        Taste(scancode, true);
        Taste(scancode, false);
    }
    /// Gives a key another sign, as keyboards on the screen do; 0 takes it back.
    void Belege(int scancode, xcb_keysym_t zeichen) {
        xcb_change_keyboard_mapping(verbindung_, 1, uint8_t(scancode + 8), 1, &zeichen);
        Komm();
    }
    void Zeige(int x, int y) { Sende(XCB_MOTION_NOTIFY, 0, x, y); }
    void Knopf(int nummer, bool gedrueckt) {
        Sende(gedrueckt ? XCB_BUTTON_PRESS : XCB_BUTTON_RELEASE, uint8_t(nummer), 0, 0);
    }
    /// The pixels of the screen, as 0xRRGGBB.
    std::vector<uint32_t> Bild(int x, int y, int breite, int hoehe) {
        auto frage = xcb_get_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, Wurzel(), int16_t(x), int16_t(y),
                                   uint16_t(breite), uint16_t(hoehe), ~0u);
        std::vector<uint32_t> bild;
        if (auto* antwort = xcb_get_image_reply(verbindung_, frage, nullptr)) {
            // Each pixel is read as 32 bits, and the mask drops the byte above red. If the server
            // refuses the request, for example because the rectangle leaves the screen, the result
            // stays empty.
            const auto* bits = reinterpret_cast<const uint32_t*>(xcb_get_image_data(antwort));
            for (int i = 0; i < breite * hoehe; i++)
                bild.push_back(bits[i] & 0xFFFFFF);
            free(antwort);
        }
        return bild;
    }

    /// The window that gets the keys.
    xcb_window_t Fokus() {
        auto* antwort = xcb_get_input_focus_reply(verbindung_, xcb_get_input_focus(verbindung_), nullptr);
        const xcb_window_t fenster = antwort->focus;
        free(antwort);
        return fenster;
    }
    void Zerstoere(xcb_window_t fenster) {
        xcb_destroy_window(verbindung_, fenster);
        Komm();
    }
    /// As the button on its frame does.
    void Schliesse(xcb_window_t fenster, xcb_timestamp_t zeit) {
        const xcb_client_message_event_t bitte{.response_type = XCB_CLIENT_MESSAGE,
                                               .format = 32,
                                               .sequence = 0,
                                               .window = fenster,
                                               .type = Atom("WM_PROTOCOLS"),
                                               .data = {.data32 = {Atom("WM_DELETE_WINDOW"), zeit}}};
        // With an empty event mask, the server delivers the message to the client that created the
        // window, whatever events that client has selected.
        xcb_send_event(verbindung_, false, fenster, 0, reinterpret_cast<const char*>(&bitte));
        Komm();
    }
    /// What the user can choose in the window manager's menu.
    void SetzeVollbild(xcb_window_t fenster, bool an) {
        // The source of the request in the window manager's protocol: 2 stands for a direct action
        // of the user. In the data, `an` becomes 1 to add the state or 0 to remove it, and the 0
        // after the atom says that no second state changes.
        constexpr uint32_t Benutzer = 2;
        xcb_client_message_event_t bitte{
            .response_type = XCB_CLIENT_MESSAGE,
            .format = 32,
            .sequence = 0,
            .window = fenster,
            .type = Atom("_NET_WM_STATE"),
            .data = {.data32 = {an, Atom("_NET_WM_STATE_FULLSCREEN"), 0, Benutzer}}};
        // It goes to the root window with this mask because the window manager is the client that
        // selects redirection there; the window itself is only named in the message.
        xcb_send_event(verbindung_, false, Wurzel(), XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                       reinterpret_cast<const char*>(&bitte));
        Komm();
    }
    /// The number of an extension, which its events bear.
    uint8_t Erweiterung(std::string_view name) {
        auto frage = xcb_query_extension(verbindung_, uint16_t(name.size()), name.data());
        auto* antwort = xcb_query_extension_reply(verbindung_, frage, nullptr);
        const uint8_t nummer = antwort->major_opcode;
        free(antwort);
        return nummer;
    }

    /// The number of a name.
    xcb_atom_t Atom(std::string_view name) {
        // With false the server creates an atom that nobody has used yet, instead of answering 0.
        auto frage = xcb_intern_atom(verbindung_, false, uint16_t(name.size()), name.data());
        auto* antwort = xcb_intern_atom_reply(verbindung_, frage, nullptr);
        const xcb_atom_t atom = antwort->atom;
        free(antwort);
        return atom;
    }

    /// What the desktop keeps for all programs, for example "Xft.dpi: 144".
    void SetzeVorgaben(const std::string& zeilen) {
        Schreibe(Wurzel(), XCB_ATOM_RESOURCE_MANAGER, zeilen);
        Komm();
    }
    /// Plays the program that manages the desktop's settings, with settings that are texts or numbers.
    void VerwalteVorgaben(const std::map<std::string, std::variant<std::string, int32_t>>& vorgaben) {
        // The header of the XSETTINGS format: byte order 0 for little-endian, three unused bytes
        // and a serial number of 0. Numbers are appended as they lie in memory, so this fits
        // little-endian machines.
        std::string daten(8, 0);
        auto zahl = [&](auto wert) { daten.append(reinterpret_cast<const char*>(&wert), sizeof wert); };
        // Texts are padded to a multiple of four bytes. The negation is unsigned, so 5 characters
        // give 3 zero bytes and 8 give none.
        auto text = [&](const std::string& wert) { daten += wert + std::string(-wert.size() % 4, 0); };
        zahl(uint32_t(vorgaben.size()));
        for (const auto& [name, wert] : vorgaben) {
            const auto* alsText = std::get_if<std::string>(&wert);
            // The type takes one byte, 1 for a text and 0 for a number, and an unused byte
            // follows; on a little-endian machine a 16-bit number writes both.
            zahl(uint16_t(alsText != nullptr));
            zahl(uint16_t(name.size()));
            text(name);
            // The serial number of the setting's last change.
            zahl(uint32_t(0));
            if (alsText) {
                zahl(uint32_t(alsText->size()));
                text(*alsText);
            } else {
                zahl(std::get<int32_t>(wert));
            }
        }
        // Only the first call makes the window and claims the selection. Later ones replace the
        // property on the same window, where programs that watch it see the change.
        const bool neu = !verwalter_;
        if (neu) {
            verwalter_ = xcb_generate_id(verbindung_);
            xcb_create_window(verbindung_, 0, verwalter_, Wurzel(), 0, 0, 1, 1, 0,
                              XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
        }
        const xcb_atom_t auswahl = Atom("_XSETTINGS_S0");
        Schreibe(verwalter_, Atom("_XSETTINGS_SETTINGS"), daten);
        // The selection is claimed after the property is written, so whoever finds the owner also
        // finds settings. The MANAGER message then tells programs that were already running and
        // found no owner.
        if (neu) {
            xcb_set_selection_owner(verbindung_, verwalter_, auswahl, XCB_CURRENT_TIME);
            xcb_client_message_event_t hier{.response_type = XCB_CLIENT_MESSAGE,
                                            .format = 32,
                                            .sequence = 0,
                                            .window = Wurzel(),
                                            .type = Atom("MANAGER"),
                                            .data = {.data32 = {XCB_CURRENT_TIME, auswahl, verwalter_}}};
            xcb_send_event(verbindung_, false, Wurzel(), XCB_EVENT_MASK_STRUCTURE_NOTIFY,
                           reinterpret_cast<const char*>(&hier));
        }
        Komm();
    }
    void BeendeVerwaltung() {
        // The server releases the selection together with its owner's window. The 0 makes the next
        // VerwalteVorgaben start afresh with a new window.
        xcb_destroy_window(verbindung_, std::exchange(verwalter_, 0));
        Komm();
    }

    /// Another program, for as long as this lives.
    class Programm {
    public:
        explicit Programm(std::vector<const char*> aufruf) : prozess_(fork()) {
            if (prozess_ == 0) {
                // The setting survives execvp. Linux ties it to the thread that forked, so the
                // program also gets the signal when that thread ends before the process does.
                prctl(PR_SET_PDEATHSIG, SIGTERM);
                aufruf.push_back(nullptr);
                execvp(aufruf[0], const_cast<char**>(aufruf.data()));
                // Reached only if execvp fails. A normal exit would run the destructors of static
                // objects copied by fork, and that of Testanzeige would stop the server the tests
                // are using.
                _exit(127);
            }
        }
        ~Programm() {
            // openbox can miss the first one while it is still starting.
            for (; Laeuft(); usleep(5000))
                kill(prozess_, SIGTERM);
        }
        /// Becomes false where it isn't installed.
        bool Laeuft() { return laeuft_ = laeuft_ && waitpid(prozess_, nullptr, WNOHANG) == 0; }

    private:
        const pid_t prozess_;
        // Stays false once waitpid has collected the process, so its number, which the system may
        // give to another, is neither waited for nor signalled again.
        bool laeuft_ = true;
    };
    /// A window manager.
    class Verwalter : public Programm {
    public:
        // Returns when the manager has announced itself or its process has ended, so where openbox
        // isn't installed the loop stops too; Laeuft then tells the test.
        explicit Verwalter(Testanzeige& anzeige) : Programm({"openbox", "--sm-disable"}) {
            while (!anzeige.IstVerwaltet() && Laeuft())
                usleep(5000);
        }
    };
    /// A panel with icons of programs.
    class Panel : public Programm {
    public:
        explicit Panel(Testanzeige& anzeige)
            : Programm({"trayer", "--edge", "top", "--align", "left", "--widthtype", "request", "--height",
                        "32"}) {
            while (!anzeige.HatPanel() && Laeuft())
                usleep(5000);
        }
    };
    // A panel that shows icons owns this selection for screen 0, so an owner means that programs
    // can dock their icons.
    bool HatPanel() {
        auto frage = xcb_get_selection_owner(verbindung_, Atom("_NET_SYSTEM_TRAY_S0"));
        auto* antwort = xcb_get_selection_owner_reply(verbindung_, frage, nullptr);
        const bool hat = antwort->owner != 0;
        free(antwort);
        return hat;
    }
    // Window managers set this property on the root window when they take over. Neither a failed
    // request nor a missing property counts as managed.
    bool IstVerwaltet() {
        auto antwort =
            xcb_get_property_reply(verbindung_,
                                   xcb_get_property(verbindung_, false, Wurzel(),
                                                    Atom("_NET_SUPPORTING_WM_CHECK"), XCB_ATOM_WINDOW, 0, 1),
                                   nullptr);
        bool verwaltet = antwort && xcb_get_property_value_length(antwort) > 0;
        free(antwort);
        return verwaltet;
    }

private:
    // Xvfb chooses a free display itself and writes its number and a line break into the pipe once
    // it can be reached, so no number has to be fixed and nothing polls. An answer of 1 gives
    // ":1".
    Testanzeige() {
        int rohr[2];
        if (pipe(rohr))
            return;
        const std::string nummer = std::to_string(rohr[1]);
        server_ = fork();
        if (server_ == 0) {
            prctl(PR_SET_PDEATHSIG, SIGTERM); // also when a test crashes
            execlp("Xvfb", "Xvfb", "-displayfd", nummer.c_str(), "-screen", "0", "1280x800x24", "-nolisten",
                   "tcp", "-noreset", nullptr);
            _exit(127);
        }
        // While this end stayed open here, the read below would never see the end of the pipe if
        // Xvfb is missing, and would block. As it is, the name stays ":" and the constructor gives
        // up.
        close(rohr[1]);
        std::string anzeige = ":";
        for (char c; read(rohr[0], &c, 1) == 1 && c != '\n';)
            anzeige += c;
        close(rohr[0]);
        if (anzeige.size() == 1)
            return;
        // Set for the whole process, so the code under test and the programs started later find
        // this display, as the connection below does.
        setenv("DISPLAY", anzeige.c_str(), 1);
        verbindung_ = xcb_connect(nullptr, nullptr);
    }
    xcb_window_t Wurzel() const { return xcb_setup_roots_iterator(xcb_get_setup(verbindung_)).data->root; }
    void Sende(uint8_t art, uint8_t was, int x, int y) {
        xcb_test_fake_input(verbindung_, art, was, XCB_CURRENT_TIME, Wurzel(), int16_t(x), int16_t(y), 0);
        // Komm asks for the focus only for the sake of the reply: the server handles a
        // connection's requests in order, so the reply shows that it has dealt with those before.
        // The program under test may still have the events ahead of it.
        Komm();
    }
    /// Returns when everything has arrived.
    void Komm() { free(xcb_get_input_focus_reply(verbindung_, xcb_get_input_focus(verbindung_), nullptr)); }
    void Schreibe(xcb_window_t fenster, xcb_atom_t name, const std::string& daten) {
        xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, fenster, name, XCB_ATOM_STRING, 8,
                            uint32_t(daten.size()), daten.data());
    }

    pid_t server_ = -1;
    xcb_connection_t* verbindung_ = nullptr;
    xcb_window_t verwalter_ = 0; // of settings
};

} // namespace Tervan
