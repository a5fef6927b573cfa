// Showing, placing and arranging windows: by asking the window manager, or alone where there is none.

#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Anzeige.h"

#include <algorithm>

#include <xcb/shape.h>

namespace Tervan::Win32 {

// Each command becomes a size kind for Enthuelle, except hiding and the activation of a window
// that is already visible. Apart from SW_HIDE, which returns first, the kind is often taken from
// what the window remembers, so hwnd must belong to an existing window.
void Anzeige::Zeige(HWND hwnd, int befehl) {
    Fenster* f = Finde(hwnd);
    switch (befehl) {
    case SW_HIDE:
        return Verberge(hwnd);
    case SW_SHOWMINIMIZED:
        return Enthuelle(hwnd, SIZE_MINIMIZED);
    case SW_SHOWMAXIMIZED:
        return Enthuelle(hwnd, SIZE_MAXIMIZED);
    case SW_RESTORE:
        // A window that was maximized before it was minimized comes back maximized. Restoring it
        // once more, now from the maximized state, gives the normal size.
        return Enthuelle(hwnd, f->Groessenart == SIZE_MINIMIZED ? f->VorVerkleinern : SIZE_RESTORED);
    case SW_SHOWNOACTIVATE:
        return Enthuelle(hwnd, f->Groessenart, false);
    default:
        return f->Sichtbar ? Aktiviere(hwnd) : Enthuelle(hwnd, f->Groessenart);
    }
}

void Anzeige::Enthuelle(HWND hwnd, uintptr_t art, bool aktiv) {
    Fenster* f = Finde(hwnd);
    // Popups, and everything on a display without a manager, are placed by StelleSelbst. This is
    // worked out anew at each showing, and Verberge, Aktiviere and Lege rely on the result.
    f->Verwaltet = !(f->Stil & WS_POPUP) && verwalter_->HatVerwalter();
    const bool neu = !f->Sichtbar;
    {
        // The lock covers just the change of the flag. It is free again before the companions and
        // the window hear of it, since their code may come back here.
        std::lock_guard sperre(schloss_);
        f->Sichtbar = true;
    }
    if (neu)
        Tastenschleuse::Melde(hwnd, Begleiter::Gezeigt);
    // A first showing has to send WM_SIZE even if the size is what it was before. Later ones send
    // it when the kind or the size differs.
    const Meldung meldung = neu ? Immer : Unterschiede;
    if (!f->Verwaltet)
        return StelleSelbst(hwnd, art, meldung, aktiv);

    // It starts in full screen, so no manager has ever seen its normal place. The mark makes
    // Uebernimm put it at Normal when it first leaves full screen, instead of accepting the size
    // it is given.
    if (neu && f->Vollbild)
        f->NormalNeu = true;
    if (neu && art == SIZE_RESTORED && !f->Platziert && !f->Vollbild)
        PasseEin(*f);
    // Managers read the hints when a window asks to be mapped, so a new one must have them before
    // the request below. A visible window already has its manager's attention, and its change of
    // state is asked for directly.
    if (neu)
        verwalter_->SchreibeHinweise(*f, art, woanders_ || !aktiv ? std::optional<xcb_timestamp_t>() : zeit_);
    else if (art == SIZE_MINIMIZED)
        verwalter_->Verkleinere(*f);
    else
        verwalter_->Maximiere(*f, art == SIZE_MAXIMIZED);
    // Mapping is also how a client asks for an iconified window back, so it is repeated for
    // visible windows. For one that is mapped already the display ignores it.
    if (neu || art != SIZE_MINIMIZED)
        xcb_map_window(verbindung_, f->Id);
    Spuele();
    // How large a maximized window is, the manager knows: its first picture shall have that size.
    constexpr int64_t Geduld = 500;
    // While ArtOffen is set, the new kind is not reported from here, or the program would paint
    // once at the old size and again at the maximized one. If no new place comes within the 500
    // ms, the present area is reported after all.
    f->ArtOffen = neu && art == SIZE_MAXIMIZED && KommtNeueLage(*f, Geduld);
    if (neu && !f->ArtOffen)
        Uebernimm(hwnd, f->Flaeche, art, meldung);
    if (!neu && art != SIZE_MINIMIZED && aktiv)
        Aktiviere(hwnd);
    Spuele();
}

void Anzeige::StelleSelbst(HWND hwnd, uintptr_t art, Meldung meldung, bool aktiv) {
    Fenster* f = Finde(hwnd);
    // The area stays as it is, so that the window can return to it. Leaving before Normalplatz
    // also keeps a window that was never placed free to be centred later.
    if (art == SIZE_MINIMIZED) {
        xcb_unmap_window(verbindung_, f->Id);
        return Uebernimm(hwnd, f->Flaeche, art, meldung);
    }
    const RECT flaeche =
        f->Vollbild || art == SIZE_MAXIMIZED ? bildschirm_->MonitorVon(f->Flaeche) : Normalplatz(*f);
    // Placed before it is mapped, the window doesn't flash up at its old position. Its own records
    // and messages follow in Uebernimm.
    Konfiguriere(*f, f->Flaeche, flaeche);
    xcb_map_window(verbindung_, f->Id);
    Uebernimm(hwnd, flaeche, art, meldung);
    // The handlers called by Uebernimm may have destroyed the window. Aktiviere looks it up again
    // by its handle, so f must not be used from here on.
    if (aktiv)
        Aktiviere(hwnd);
    Spuele();
}

/// In the middle, until somebody has chosen a place.
RECT Anzeige::Normalplatz(Fenster& f) const {
    // Asking also marks the window as placed, so the middle is worked out once. Whoever calls this
    // must use the answer, because the next call returns Normal.
    if (std::exchange(f.Platziert, true))
        return f.Normal;
    const RECT monitor = bildschirm_->MonitorVon(f.Flaeche);
    // On a monitor from 0 to 1920, a window 800 wide starts at 560. One 2400 wide would start at
    // -240, and the 0 keeps its left edge, and likewise its top, on the monitor.
    const int x = monitor.left + std::max(0, (Breite(monitor) - Breite(f.Normal)) / 2);
    const int y = monitor.top + std::max(0, (Hoehe(monitor) - Hoehe(f.Normal)) / 2);
    return {x, y, x + Breite(f.Normal), y + Hoehe(f.Normal)};
}

/// Some managers let a new window reach below panels, and beyond the screen.
void Anzeige::PasseEin(Fenster& f) {
    const int breite = Breite(f.Flaeche), hoehe = Hoehe(f.Flaeche);
    if (breite <= schirm_->width_in_pixels / 2 && hoehe <= schirm_->height_in_pixels / 2)
        return; // the display may be far away, and each question takes its time
    constexpr int64_t Geduld = 500;
    auto rahmen = [&](const xcb_generic_event_t& e) {
        const auto& neue = Als<xcb_property_notify_event_t>(e);
        return ArtVon(e) == XCB_PROPERTY_NOTIFY && neue.window == f.Id && verwalter_->IstRahmen(neue.atom);
    };
    // The room for the window depends on how thick its frame will be. If a question was sent, it
    // must leave the buffer before the wait, or no answer could come. After the 500 ms the work
    // goes on with what is known.
    if (verwalter_->ErfrageRahmen(f)) {
        Spuele();
        Kommt(rahmen, Geduld);
    }
    const POINT zeiger = bildschirm_->Zeigerort().value_or(POINT{}); // it appears where the user is
    // A rectangle of one pixel is enough to choose the monitor. If the pointer can't be found, the
    // one at the origin, or nearest to it, is taken.
    const RECT monitor = bildschirm_->MonitorVon({zeiger.x, zeiger.y, zeiger.x + 1, zeiger.y + 1});
    const RECT platz = verwalter_->Platz(f, monitor);
    if (2 * Breite(platz) < Breite(monitor) || 2 * Hoehe(platz) < Hoehe(monitor))
        return; // no panels take that much: the manager speaks of another monitor
    // The window can only shrink, and its upper left corner stays. With 900 pixels of room, a
    // height of 1000 becomes 900 and one of 700 remains; no side falls below 1, as X refuses
    // windows without extent.
    const RECT neu{f.Flaeche.left, f.Flaeche.top,
                   f.Flaeche.left + std::min(breite, std::max(1, Breite(platz))),
                   f.Flaeche.top + std::min(hoehe, std::max(1, Hoehe(platz)))};
    Konfiguriere(f, f.Flaeche, neu);
    std::lock_guard sperre(schloss_);
    f.Flaeche = f.Normal = neu;
}

void Anzeige::Verberge(HWND hwnd) {
    Fenster* f = Finde(hwnd);
    // Hiding twice must not tell the companions twice, nor move the focus again.
    if (!f->Sichtbar)
        return;
    {
        std::lock_guard sperre(schloss_);
        f->Sichtbar = false;
    }
    Tastenschleuse::Melde(hwnd, Begleiter::Verborgen);
    // Nobody can see what was damaged, so NaechstesZuMalen shall not find it waiting when the
    // window comes back.
    f->Schaden = {};
    verwalter_->Verberge(*f);
    Fenster* besitzer = Finde(f->Besitzer);
    // A manager chooses the next window itself. Without one the keys would go nowhere, so they
    // return to the owner, provided that it can be seen.
    if (!f->Verwaltet && fokus_ == hwnd && besitzer && besitzer->Sichtbar)
        Aktiviere(f->Besitzer);
    LasseLos(hwnd);
}

void Anzeige::Aktiviere(HWND hwnd) {
    Fenster* f = Finde(hwnd);
    if (!f || !f->Sichtbar)
        return;
    if (f->Verwaltet) {
        // The time of the user's last input goes along, because managers compare it with that of
        // other windows before they give the focus away.
        verwalter_->Aktiviere(*f, zeit_);
    } else {
        Hebe(*f);
        // A popup never takes the input focus but grabs the input instead. A blocked one is merely
        // raised, since a grab would take the input from the dialog in front of it.
        if (f->Stil & WS_POPUP)
            return f->Gesperrt ? Spuele() : FangeAlles(*f);
        xcb_set_input_focus(verbindung_, XCB_INPUT_FOCUS_POINTER_ROOT, f->Id, XCB_CURRENT_TIME);
    }
    Spuele();
}

/// A dialog waits in front of it. Managers that know it lead the user there.
void Anzeige::Sperre(HWND hwnd) {
    LasseLos(hwnd);
    if (const Fenster* dialog = Finde(DialogVor(hwnd)); dialog && dialog->Verwaltet) {
        verwalter_->SetzeModal(*dialog);
        Spuele();
    }
}

/// The window before keeps the focus and gets the keys again when this one goes.
void Anzeige::FangeAlles(const Fenster& f) {
    constexpr uint16_t Ereignisse =
        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION;
    constexpr uint8_t Laufend = XCB_GRAB_MODE_ASYNC;
    // Since owner_events is false, clicks and movements are reported to this window even over the
    // program's other windows. That is how a popup learns of a click outside it. Asynchronous mode
    // keeps further events flowing meanwhile.
    const auto zeiger = xcb_grab_pointer(verbindung_, false, f.Id, Ereignisse, Laufend, Laufend, XCB_NONE,
                                         XCB_NONE, XCB_CURRENT_TIME);
    const auto tasten = xcb_grab_keyboard(verbindung_, false, f.Id, XCB_CURRENT_TIME, Laufend, Laufend);
    // Waiting for the replies would cost a round trip to the display. Unless they are discarded,
    // xcb would keep them for somebody to fetch.
    xcb_discard_reply(verbindung_, zeiger.sequence);
    xcb_discard_reply(verbindung_, tasten.sequence);
    Spuele();
}

void Anzeige::SetzeForm(const Fenster& f, const std::vector<RECT>& teile) {
    std::vector<xcb_rectangle_t> form;
    for (const RECT& r : teile)
        form.push_back({int16_t(r.left), int16_t(r.top), uint16_t(Breite(r)), uint16_t(Hoehe(r))});
    // A request for an extension that the display lacks makes xcb give up the whole connection.
    // Without it the window simply stays rectangular.
    if (!Kann(verbindung_, xcb_shape_id))
        return;
    // The new parts replace the former shape and may come in any order or overlap. An empty list
    // leaves nothing of the window to be seen.
    xcb_shape_rectangles(verbindung_, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, XCB_CLIP_ORDERING_UNSORTED,
                         f.Id, 0, 0, uint32_t(form.size()), form.data());
    Spuele();
}

void Anzeige::Hebe(const Fenster& f) {
    const uint32_t oben = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(verbindung_, f.Id, XCB_CONFIG_WINDOW_STACK_MODE, &oben);
}

/// The user may choose full screen with the manager, too. The window knows it by its missing decorations.
bool Anzeige::FolgeVollbild(Fenster& f, bool vollbild) {
    // VollbildErbeten stands for a request from Lege or StelleHer that isn't answered yet. Say
    // full screen was asked for: a report of false is still the old state and is ignored, true
    // settles the request, and a false after that is the user's own choice and returns true.
    if (vollbild == f.Vollbild)
        f.VollbildErbeten = false;
    if (vollbild == f.Vollbild || f.VollbildErbeten)
        return false;
    f.Vollbild = vollbild;
    // The style has to follow, because Lege takes a window with any of these bits for one that
    // isn't full screen.
    SetzeStil(f, vollbild ? f.Stil & ~WS_OVERLAPPEDWINDOW : f.Stil | WS_OVERLAPPEDWINDOW);
    return true;
}

void Anzeige::Konfiguriere(Fenster& f, const RECT& vorher, const RECT& flaeche) {
    // WechsleAufloesung has put the change off until the picture is there. BeendeMalen then sends
    // the whole difference at once, so nothing in between is lost.
    if (f.Aufgeschoben)
        return;
    // X reads the values in the order of the mask's bits: x, y, width, height. If the size alone
    // has changed, the list holds two values and the mask names just those two, so the position
    // must be added first.
    std::vector<uint32_t> werte;
    uint16_t felder = 0;
    if (flaeche.left != vorher.left || flaeche.top != vorher.top) {
        felder |= XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y;
        werte = {uint32_t(flaeche.left), uint32_t(flaeche.top)};
    }
    if (Breite(flaeche) != Breite(vorher) || Hoehe(flaeche) != Hoehe(vorher)) {
        felder |= XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT;
        werte.insert(werte.end(), {uint32_t(Breite(flaeche)), uint32_t(Hoehe(flaeche))});
    }
    // X events carry the number of the last request that the display had handled, so this number
    // tells reports from before the change from later ones. Without a difference nothing is sent
    // and the old number stays.
    if (felder)
        f.LetzteAenderung = xcb_configure_window(verbindung_, f.Id, felder, werte.data()).sequence;
}

void Anzeige::Uebernimm(HWND hwnd, const RECT& flaeche, uintptr_t art, Meldung meldung) {
    Fenster* f = Finde(hwnd);
    const RECT alt = f->Flaeche;
    const bool neueArt = art != f->Groessenart;
    // Only the step into the minimized state is remembered. A second report of it would otherwise
    // replace the kind to return to with SIZE_MINIMIZED.
    if (neueArt && art == SIZE_MINIMIZED)
        f->VorVerkleinern = f->Groessenart;
    f->Groessenart = art;
    const bool normal = art == SIZE_RESTORED && !f->Vollbild;
    // The wanted place must be read before Normal is overwritten below. The mark is used up here,
    // so when Lege comes back to this method at the end, it finds nothing more to correct and the
    // two don't call each other for ever.
    const RECT gewollt = normal && std::exchange(f->NormalNeu, false) ? f->Normal : flaeche;
    if (normal)
        f->Normal = flaeche;
    // Shortly after a change of resolution, a new size may be the manager's doing. It is noted as
    // another shortened form, so that WechsleAufloesung still finds the wish behind it.
    if (normal && JetztMs() < f->GekuerztBis)
        f->Gekuerzt = flaeche;
    {
        std::lock_guard sperre(schloss_);
        f->Flaeche = flaeche;
    }
    if (flaeche.left != alt.left || flaeche.top != alt.top)
        Sende(hwnd, WM_MOVE, 0, Packe(flaeche.left, flaeche.top));
    if (meldung == Immer || neueArt || Breite(flaeche) != Breite(alt) || Hoehe(flaeche) != Hoehe(alt))
        Sende(hwnd, WM_SIZE, art, Packe(Breite(flaeche), Hoehe(flaeche)));
    // The messages above run the program's own code, which may have destroyed the window.
    if (gewollt != flaeche && Finde(hwnd))
        Lege(hwnd, gewollt);
}

void Anzeige::Lege(HWND hwnd, RECT flaeche) {
    Fenster* f = Finde(hwnd);
    constexpr int Groesste = 32767; // that X11 knows
    // X refuses a side of 0, so an empty or inverted rectangle becomes one pixel: a width of 0 or
    // -5 gives 1, and 40000 gives 32767. The upper left corner is kept.
    flaeche.right = flaeche.left + std::clamp(Breite(flaeche), 1, Groesste);
    flaeche.bottom = flaeche.top + std::clamp(Hoehe(flaeche), 1, Groesste);
    if (flaeche.left != f->Flaeche.left || flaeche.top != f->Flaeche.top)
        f->Platziert = true;

    const std::vector<RECT> monitore = bildschirm_->Monitore();
    // Full screen is recognized, not requested: there are no decorations, and the area equals that
    // of a monitor exactly. On one of 1920 by 1080, a window of 1920 by 1079 remains an ordinary
    // one.
    bool vollbild =
        !(f->Stil & WS_OVERLAPPEDWINDOW) && std::ranges::find(monitore, flaeche) != monitore.end();
    // The exchange stands first in the condition, so Vollbild is updated for hidden and unmanaged
    // windows too. The manager needs to be asked just for the others.
    const bool wechselt = vollbild != std::exchange(f->Vollbild, vollbild) && f->Sichtbar && f->Verwaltet;
    SetzeRahmen(*f);
    if (wechselt) { // the manager sets the size, too
        f->LetzteAenderung = verwalter_->SetzeVollbild(*f, vollbild);
        f->VollbildErbeten = true;
        f->Vorher = f->Flaeche;
    }
    // On the way out of full screen the manager restores the size it remembers. If it never knew
    // one, which NormalNeu says, the size must be sent along.
    if (!wechselt || (!vollbild && f->NormalNeu))
        Konfiguriere(*f, f->Flaeche, flaeche);
    Uebernimm(hwnd, flaeche,
              vollbild && f->Groessenart == SIZE_MINIMIZED ? f->VorVerkleinern : f->Groessenart);
    Spuele();
}

void Anzeige::StelleHer(HWND hwnd, const WINDOWPLACEMENT& lage) {
    Fenster* f = Finde(hwnd);
    // This is kept even if the window is to be maximized or minimized, so that a later restoring
    // leads here.
    f->Normal = lage.rcNormalPosition;
    if (lage.showCmd == SW_HIDE)
        return Lege(hwnd, f->Normal);
    if (lage.showCmd == SW_SHOWMINIMIZED)
        return Zeige(hwnd, SW_SHOWMINIMIZED);
    const uintptr_t art = lage.showCmd == SW_SHOWMAXIMIZED ? SIZE_MAXIMIZED : SIZE_RESTORED;
    if (art == SIZE_RESTORED || !f->Verwaltet) {
        // An unmanaged window that will be maximized passes through here as well: its normal place
        // decides which monitor StelleSelbst fills.
        Lege(hwnd, Normalplatz(*f));
    } else if (std::exchange(f->Vollbild, false)) { // the manager knows how large a maximized window is
        f->LetzteAenderung = verwalter_->SetzeVollbild(*f, false);
        f->VollbildErbeten = true;
        Enthuelle(hwnd, art);
        // The manager's answer to both requests is awaited before the size is reported. If none
        // comes, the area known so far is reported, so that the program isn't left without
        // WM_SIZE.
        f->ArtOffen = KommtNeueLage(*f);
        return f->ArtOffen ? void() : Uebernimm(hwnd, f->Flaeche, art, Immer);
    }
    if (Finde(hwnd))
        Enthuelle(hwnd, art);
}

/// The user has chosen another resolution: the window shall look as large as the others.
void Anzeige::WechsleAufloesung(HWND hwnd, uint32_t vorher) {
    Fenster* f = Finde(hwnd);
    if (!f)
        return;
    constexpr int64_t Nachspiel = 1500;
    // From 96 to 144 dpi the factor is 1.5, and a width of 800 becomes 1200.
    const double faktor = double(Einstellungen().Dpi) / vorher;
    // Where there is no room for it, the window remembers what it would be.
    auto gewuenscht = [&](const RECT& r) {
        // A shortened area is scaled from the wish behind it. If a height of 900 was cut to 800 at
        // 144 dpi, going back to 96 gives 600 and not 533, so changing to and fro doesn't wear the
        // window down.
        const RECT& w = r == f->Gekuerzt ? f->Gewuenscht : r;
        auto seite = [&](int laenge) { return std::max(1, int(std::lround(laenge * faktor))); };
        return RECT{w.left, w.top, w.left + seite(Breite(w)), w.top + seite(Hoehe(w))};
    };
    auto gekuerzt = [&](const RECT& r, const RECT& bisher) {
        RECT platz = bildschirm_->MonitorVon(bisher);
        if (f->Verwaltet)
            platz = verwalter_->Platz(*f, platz);
        // Room is limited for growth alone; a window that is already larger than the room keeps
        // its size. With 1280 pixels of room and a wish of 1500, one of 1000 grows to 1280, while
        // one of 1400 stays at 1400.
        const int breite = std::min(Breite(r), std::max(Breite(bisher), Breite(platz)));
        const int hoehe = std::min(Hoehe(r), std::max(Hoehe(bisher), Hoehe(platz)));
        // What would reach beyond the right edge moves left, but not past the left one. With room
        // from 0 to 1280, a window at 400 that becomes 1200 wide goes to 80.
        const int x = std::min(r.left, std::max(platz.left, platz.right - breite));
        const int y = std::min(r.top, std::max(platz.top, platz.bottom - hoehe));
        return RECT{x, y, x + breite, y + hoehe};
    };
    const uintptr_t art = f->Groessenart == SIZE_MINIMIZED ? f->VorVerkleinern : f->Groessenart;
    const RECT alt = f->Flaeche;
    // This has to come before the next two lines, because gewuenscht still reads the old Gekuerzt
    // and Gewuenscht. In full screen or maximized the area stays, and only the normal one is
    // scaled.
    const RECT neu = f->Vollbild || art == SIZE_MAXIMIZED ? alt : gekuerzt(gewuenscht(alt), alt);
    f->Gewuenscht = gewuenscht(f->Normal);
    f->Normal = f->Gekuerzt = gekuerzt(f->Gewuenscht, f->Normal);
    // With the text of the desktop, its panels and frames have become larger or smaller, too.
    f->GekuerztBis = JetztMs() + Nachspiel;
    // If the visible area doesn't change now, the manager still has the old normal size in mind.
    // The mark corrects that when the window next becomes normal.
    f->NormalNeu = f->Verwaltet && neu == alt;
    // The display shows the new size together with its picture.
    if (f->Sichtbar && f->Groessenart != SIZE_MINIMIZED) {
        // If several changes come before a picture, the first area is kept: it is the last one
        // that the display was told.
        if (neu != alt)
            f->Aufgeschoben = f->Aufgeschoben.value_or(alt);
        f->BildAngefordert = true;
    }
    // The suggestion lies on the stack and is valid only while the message is handled. The handler
    // may also destroy the window, hence the new search afterwards.
    Sende(hwnd, WM_DPICHANGED, Einstellungen().Dpi, reinterpret_cast<intptr_t>(&neu));
    f = Finde(hwnd);
    // Where as many pixels as before are another size now, nothing else would say so.
    if (f && f->Groessenart != SIZE_MINIMIZED && Breite(f->Flaeche) == Breite(alt) &&
        Hoehe(f->Flaeche) == Hoehe(alt))
        Sende(hwnd, WM_SIZE, f->Groessenart, Packe(Breite(alt), Hoehe(alt)));
}

void SetWindowPos(HWND hwnd, int x, int y, int breite, int hoehe, uint32_t flags) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    if (!f)
        return;
    // Lege takes a whole rectangle, so what the flags exclude is filled in from the present area.
    // Moving an overlapped window counts as choosing its place, and Normalplatz won't centre it
    // any more.
    if (flags & SWP_NOMOVE)
        x = f->Flaeche.left, y = f->Flaeche.top;
    else if (f->Stil & WS_OVERLAPPEDWINDOW) // also at the place where it happens to be
        f->Platziert = true;
    if (flags & SWP_NOSIZE)
        breite = Breite(f->Flaeche), hoehe = Hoehe(f->Flaeche);
    if (!(flags & SWP_NOZORDER))
        anzeige->Hebe(*f);
    anzeige->Lege(hwnd, {x, y, x + breite, y + hoehe});
    if (!(flags & SWP_NOACTIVATE))
        anzeige->Aktiviere(hwnd);
}

// The normal area is returned even for a maximized or minimized window, so that SetWindowPlacement
// can later bring back both the state and the place behind it.
bool GetWindowPlacement(HWND hwnd, WINDOWPLACEMENT& lage) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    if (!f)
        return false;
    constexpr int Normal = 1;
    lage = {f->Groessenart == SIZE_MINIMIZED   ? SW_SHOWMINIMIZED
            : f->Groessenart == SIZE_MAXIMIZED ? SW_SHOWMAXIMIZED
                                               : Normal,
            f->Normal};
    return true;
}

void SetWindowPlacement(HWND hwnd, const WINDOWPLACEMENT& lage) {
    if (Anzeige* anzeige = Anzeige::Hier(); anzeige && anzeige->Finde(hwnd))
        anzeige->StelleHer(hwnd, lage);
}

// A monitor's handle is its position in the list, counted from 1.
HMONITOR MonitorFromWindow(HWND hwnd) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    return f ? reinterpret_cast<HMONITOR>(
                   Bildschirm::WaehleMonitor(anzeige->Bildschirm().Monitore(), f->Flaeche) + 1)
             : nullptr;
}

bool GetMonitorInfoW(HMONITOR monitor, MONITORINFO& info) {
    size_t nummer = reinterpret_cast<size_t>(monitor);
    std::vector<RECT> monitore = nummer ? Anzeige::Hier()->Bildschirm().Monitore() : std::vector<RECT>();
    // The list is read anew each time, so a handle from before a monitor was removed may point
    // past its end. A null handle is turned away without asking the display.
    if (nummer > monitore.size() || !nummer)
        return false;
    info.rcMonitor = monitore[nummer - 1];
    return true;
}

} // namespace Tervan::Win32
