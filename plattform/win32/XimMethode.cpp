/*
 * Speaks the XIM protocol over a display connection of its own and turns the method's answers into
 * a queue of Meldung entries. Oeffne starts a chain of callbacks: opening leads to ErzeugeKontext,
 * and the context that arrives sets laeuft_. From then on Nimm sends keys out, while committed
 * text, draft changes and returned keys are appended to meldungen_ as Verarbeite hands events to
 * the library. NimmMeldungen runs Verarbeite and then empties the queue. A lost connection or a
 * method that goes away clears laeuft_.
 */
#include "plattform/win32/XimMethode.h"

#include "basis/text/Text.h"
#include "plattform/win32/Verbindung.h"

#include <xcb-imdkit/encoding.h>
#include <xcb-imdkit/imclient.h>

namespace Tervan::Win32 {
namespace {

/// The method answers whenever it likes: it takes every key, and those that it doesn't want come back.
class XimMethode final : public Eingabemethode {
public:
    XimMethode() : verbindung_(xcb_connect(nullptr, &schirm_)) {}
    // The method needs the connection for closing, so the connection goes last. methode_ is still
    // null if Oeffne gave up before creating it.
    ~XimMethode() override {
        if (methode_) {
            xcb_xim_close(methode_);
            xcb_xim_destroy(methode_);
        }
        xcb_disconnect(verbindung_);
    }

    // True only once an input context exists. Opening is asynchronous, so events must be handled
    // while waiting, or none of the callbacks that lead to laeuft_ would run.
    bool Oeffne() {
        constexpr int64_t geduld = 500;
        if (xcb_connection_has_error(verbindung_))
            return false;
        methode_ = xcb_xim_create(verbindung_, schirm_, nullptr);
        // The library takes plain C function pointers, so the lambdas capture nothing and find the
        // object through the last argument, which is the this given with the table.
        static constexpr xcb_xim_im_callback rueckrufe{
            .forward_event = [](xcb_xim_t*, xcb_xic_t, xcb_key_press_event_t* e,
                                void* ich) { Ich(ich).BeiTaste(*e); },
            .commit_string =
                [](xcb_xim_t*, xcb_xic_t, uint32_t, char* text, uint32_t laenge, uint32_t*, size_t,
                   void* ich) {
                    Ich(ich).BeiText({text, laenge});
                },
            .preedit_draw = [](xcb_xim_t*, xcb_xic_t, xcb_im_preedit_draw_fr_t* e,
                               void* ich) { Ich(ich).BeiEntwurf(*e); },
            .preedit_done = [](xcb_xim_t*, xcb_xic_t, void* ich) { Ich(ich).MeldeEntwurf(u"", 0); },
            .disconnected = [](xcb_xim_t*, void* ich) { Ich(ich).laeuft_ = false; },
        };
        xcb_xim_set_im_callback(methode_, &rueckrufe, this);
        // This is a wish: the encoding that was agreed on is asked for again in Lies.
        xcb_xim_set_use_utf8_string(methode_, true);
        const bool gefragt = xcb_xim_open(
            methode_, [](xcb_xim_t*, void* ich) { Ich(ich).ErzeugeKontext(); }, false, this);
        return gefragt && WarteAufAnzeige(verbindung_, geduld, [&] {
                   Verarbeite();
                   return laeuft_;
               });
    }

    bool Laeuft() const override { return laeuft_; }
    // Whatever was queued or drafted before the switch is dropped, in both directions, so a later
    // partial change of the draft starts from an empty text.
    void Schalte(bool an) override {
        an_ = an;
        if (an) {
            xcb_xim_set_ic_focus(methode_, kontext_);
        } else {
            // The reset comes before the focus goes, and without a callback, so text that the
            // method gives back for it isn't taken.
            xcb_xim_reset_ic(methode_, kontext_, nullptr, nullptr);
            xcb_xim_unset_ic_focus(methode_, kontext_);
        }
        xcb_flush(verbindung_);
        meldungen_.clear();
        entwurf_.clear();
    }
    void SetzeCaret(const RECT& ort) override {
        // The lower left corner of the caret: a rectangle from (10, 20) to (12, 36) gives (10,
        // 36). The place counts from fenster_, which lies at the root's origin, so screen
        // coordinates fit unchanged.
        xcb_point_t unten{int16_t(ort.left), int16_t(ort.bottom)};
        auto liste = xcb_xim_create_nested_list(methode_, XCB_XIM_XNSpotLocation, &unten, nullptr);
        xcb_xim_set_ic_values(methode_, kontext_, nullptr, nullptr, XCB_XIM_XNPreeditAttributes, &liste,
                              nullptr);
        // The nested list was allocated by the library, but its memory belongs to the caller.
        free(liste.data);
        xcb_flush(verbindung_);
    }
    // True means only that the key went out. If the method doesn't want it, it comes back later
    // through BeiTaste; after false no answer is to be expected.
    bool Nimm(const Taste& taste) override {
        xcb_key_press_event_t e{};
        e.response_type = taste.Gedrueckt ? XCB_KEY_PRESS : XCB_KEY_RELEASE;
        e.detail = xcb_keycode_t(taste.Code);
        e.state = uint16_t(taste.Zustand);
        e.time = taste.Zeit;
        e.root = wurzel_;
        e.event = fenster_;
        e.same_screen = true;
        const bool gesendet = xcb_xim_forward_event(methode_, kontext_, &e);
        xcb_flush(verbindung_);
        return gesendet;
    }
    // The queue is emptied even while the method is switched off, so answers that arrive late are
    // lost instead of turning up after the next Schalte.
    std::vector<Meldung> NimmMeldungen() override {
        Verarbeite();
        auto meldungen = std::exchange(meldungen_, {});
        return an_ ? std::move(meldungen) : std::vector<Meldung>();
    }
    int Deskriptor() const override { return xcb_get_file_descriptor(verbindung_); }

private:
    static XimMethode& Ich(void* ich) { return *static_cast<XimMethode*>(ich); }

    // Takes every event that is there without blocking. The callbacks run inside the filter call,
    // so the queue and laeuft_ may have changed on return.
    void Verarbeite() {
        while (auto ereignis = Besitze(xcb_poll_for_event(verbindung_)))
            xcb_xim_filter_event(methode_, ereignis.get());
        if (xcb_connection_has_error(verbindung_))
            laeuft_ = false;
        // Callbacks may have left requests in the buffer, such as the window and the context from
        // ErzeugeKontext, which doesn't flush.
        xcb_flush(verbindung_);
    }

    /// The candidates' place counts from a window: this one fills the screen and is never shown.
    void ErzeugeKontext() {
        const auto* schirm = xcb_setup_roots_iterator(xcb_get_setup(verbindung_)).data;
        wurzel_ = schirm->root;
        fenster_ = xcb_generate_id(verbindung_);
        xcb_create_window(verbindung_, XCB_COPY_FROM_PARENT, fenster_, wurzel_, 0, 0, schirm->width_in_pixels,
                          schirm->height_in_pixels, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0,
                          nullptr);
        // With preedit callbacks the method doesn't draw the draft but reports it, which is what
        // feeds BeiEntwurf.
        uint32_t stil = XCB_IM_PreeditCallbacks | XCB_IM_StatusNothing;
        xcb_xim_create_ic(
            methode_,
            [](xcb_xim_t*, xcb_xic_t kontext, void* ich) {
                Ich(ich).kontext_ = kontext;
                // A context of 0 is a refusal: laeuft_ stays false, and Oeffne fails when its wait
                // ends.
                Ich(ich).laeuft_ = kontext != 0;
            },
            this, XCB_XIM_XNInputStyle, &stil, XCB_XIM_XNClientWindow, &fenster_, XCB_XIM_XNFocusWindow,
            &fenster_, nullptr);
    }

    // Text comes as UTF-8 or as compound text, depending on what was agreed on. Compound text that
    // can't be converted gives an empty string.
    std::u16string Lies(std::string_view text) const {
        if (xcb_xim_get_encoding(methode_) == XCB_XIM_UTF8_STRING)
            return VonUtf8(text);
        size_t laenge = 0;
        const auto utf8 = Besitze(xcb_compound_text_to_utf8(text.data(), text.size(), &laenge));
        return utf8 ? VonUtf8({utf8.get(), laenge}) : std::u16string();
    }
    // Keeps a copy of the whole draft, because the next change from the method may name only a
    // part of it. Empty text with cursor 0 reports the end of a draft.
    void MeldeEntwurf(std::u16string_view text, int32_t cursor) {
        entwurf_ = text;
        meldungen_.push_back({Meldung::Entwurf, entwurf_, cursor});
    }
    void BeiText(std::string_view text) { meldungen_.push_back({Meldung::Text, Lies(text)}); }
    void BeiTaste(const xcb_key_press_event_t& e) {
        // The top bit marks events that were sent by a client, as returned keys are: 0x82 becomes
        // 2, a key press.
        const bool gedrueckt = (e.response_type & 0x7F) == XCB_KEY_PRESS;
        meldungen_.push_back({Meldung::Taste, {}, 0, {0, e.detail, e.state, gedrueckt, e.time}});
    }
    /// Replaces a part of the draft; places count characters.
    void BeiEntwurf(const xcb_im_preedit_draw_fr_t& e) {
        constexpr uint32_t ohneText = 1;
        std::u16string text = entwurf_;
        // Turns a count of characters into an index of UTF-16 units, stopping at the end of the
        // text. With a character of two units in front of an "a", a count of 2 gives index 3;
        // negative counts give 0.
        auto ort = [&text](int64_t zeichen) {
            size_t i = 0;
            for (; zeichen > 0 && i < text.size(); zeichen--)
                NimmSkalar(text, i);
            return i;
        };
        // Added in 64 bits, so a huge length can't overflow and simply reaches to the end.
        const size_t von = ort(e.chg_first), bis = ort(int64_t(e.chg_first) + e.chg_length);
        const std::string_view neu(reinterpret_cast<const char*>(e.preedit_string),
                                   e.length_of_preedit_string);
        text.replace(von, bis - von, e.status & ohneText ? u"" : Lies(neu));
        // The caret counts in the new text, and ort sees it because it holds text by reference.
        // From "abc", replacing 1 character at 1 by "xy" with caret 3 gives "axyc" and cursor 3.
        MeldeEntwurf(text, int32_t(ort(e.caret)));
    }

    // Must stay declared before verbindung_: xcb_connect writes the screen's number here while
    // verbindung_ is initialised, and a later initialiser would set it back to 0.
    int schirm_ = 0;
    xcb_connection_t* const verbindung_;
    xcb_xim_t* methode_ = nullptr;
    xcb_xic_t kontext_ = 0;
    xcb_window_t wurzel_ = 0, fenster_ = 0;
    bool laeuft_ = false, an_ = false;
    std::u16string entwurf_;
    std::vector<Meldung> meldungen_;
};

} // namespace

std::unique_ptr<Eingabemethode> VerbindeXim() {
    // Without a name in the environment nobody expects one, and the search would only cost time.
    const char* name = std::getenv("XMODIFIERS");
    if (!name || !std::string_view(name).starts_with("@im="))
        return nullptr;
    // Prepares the library's compound text conversion, which Lies may need.
    xcb_compound_text_init();
    auto methode = std::make_unique<XimMethode>();
    // On failure the object is destroyed here, which also closes its connection.
    return methode->Oeffne() ? std::move(methode) : nullptr;
}

} // namespace Tervan::Win32
