#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>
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
        static std::unique_ptr<Testanzeige> anzeige(new Testanzeige);
        return anzeige->verbindung_ ? anzeige.get() : nullptr;
    }
    static constexpr const char* Fehlt = "needs Xvfb (package xvfb)";

    ~Testanzeige() {
        if (verbindung_)
            xcb_disconnect(verbindung_);
        if (server_ > 0) {
            kill(server_, SIGTERM);
            waitpid(server_, nullptr, 0);
        }
    }

    /// By scan code: 30 is the key of the A.
    void Taste(int scancode, bool gedrueckt) {
        Sende(gedrueckt ? XCB_KEY_PRESS : XCB_KEY_RELEASE, uint8_t(scancode + 8), 0, 0);
    }
    void Tippe(int scancode) {
        Taste(scancode, true);
        Taste(scancode, false);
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
            const auto* bits = reinterpret_cast<const uint32_t*>(xcb_get_image_data(antwort));
            for (int i = 0; i < breite * hoehe; i++)
                bild.push_back(bits[i] & 0xFFFFFF);
            free(antwort);
        }
        return bild;
    }

    /// A window manager for as long as this lives.
    class Verwalter {
    public:
        explicit Verwalter(Testanzeige& anzeige) : prozess_(fork()) {
            if (prozess_ == 0) {
                prctl(PR_SET_PDEATHSIG, SIGTERM);
                execlp("openbox", "openbox", "--sm-disable", nullptr);
                _exit(127);
            }
            int ende = 0;
            while (!anzeige.IstVerwaltet() && waitpid(prozess_, &ende, WNOHANG) == 0)
                usleep(5000);
        }
        ~Verwalter() {
            kill(prozess_, SIGTERM);
            waitpid(prozess_, nullptr, 0);
        }

    private:
        const pid_t prozess_;
    };
    bool IstVerwaltet() {
        constexpr char Name[] = "_NET_SUPPORTING_WM_CHECK";
        auto atom = xcb_intern_atom_reply(
            verbindung_, xcb_intern_atom(verbindung_, false, sizeof Name - 1, Name), nullptr);
        auto antwort = xcb_get_property_reply(
            verbindung_, xcb_get_property(verbindung_, false, Wurzel(), atom->atom, XCB_ATOM_WINDOW, 0, 1),
            nullptr);
        bool verwaltet = antwort && xcb_get_property_value_length(antwort) > 0;
        free(atom);
        free(antwort);
        return verwaltet;
    }

private:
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
        close(rohr[1]);
        std::string anzeige = ":";
        for (char c; read(rohr[0], &c, 1) == 1 && c != '\n';)
            anzeige += c;
        close(rohr[0]);
        if (anzeige.size() == 1)
            return;
        setenv("DISPLAY", anzeige.c_str(), 1);
        verbindung_ = xcb_connect(nullptr, nullptr);
    }
    xcb_window_t Wurzel() const { return xcb_setup_roots_iterator(xcb_get_setup(verbindung_)).data->root; }
    void Sende(uint8_t art, uint8_t was, int x, int y) {
        xcb_test_fake_input(verbindung_, art, was, XCB_CURRENT_TIME, Wurzel(), int16_t(x), int16_t(y), 0);
        free(xcb_get_input_focus_reply(verbindung_, xcb_get_input_focus(verbindung_),
                                       nullptr)); // it has arrived
    }

    pid_t server_ = -1;
    xcb_connection_t* verbindung_ = nullptr;
};

} // namespace Tervan
