#pragma once

#include "ui/controls/fenster/Window.h"
#include "ui/controls/knoepfe/IFormular.h"
#include "ui/core/eingabe/Zeigerfang.h"

namespace Tervan::UI::Controls {

class MdiClient;

/// A window inside of another one, which draws it itself.
class MdiChildWindow : public ContentControl, public IFormular {
    TERVAN_KLASSE(MdiChildWindow, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Closing)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    /// Not FullScreen.
    TERVAN_EIGENSCHAFT(Hosts::WindowState, WindowState)
    // NaN: each new one stands a little below the last.
    TERVAN_EIGENSCHAFT(double, Left)
    TERVAN_EIGENSCHAFT(double, Top)
    /// Where it stands when it is neither small nor large.
    Rect RestoreBounds() const;
    TERVAN_EIGENSCHAFT(bool, MinimizeBox)
    TERVAN_EIGENSCHAFT(bool, MaximizeBox)
    /// Without it, there are no buttons at all.
    TERVAN_EIGENSCHAFT(bool, ControlBox)

    TERVAN_LESBARE_EIGENSCHAFT(bool, IsActive)
    /// It fills the client, whose tabs say its title.
    TERVAN_LESBARE_EIGENSCHAFT(bool, AlsReiter)
    /// Among others, at a place of its own.
    bool StehtFrei() const { return WindowState() == WindowState::Normal && !AlsReiter(); }
    MdiClient* Client() const;

    /// Asks whether it may close, and closes it. False when somebody keeps it open.
    bool Close();
    Ereignis<MdiChildWindow&, CancelEventArgs&> Closing;
    Ereignis<MdiChildWindow&> Closed, Activated, Deactivate;

protected:
    void Aufbau() override;
    void OnContentChanged(Objekt*) override {} // the title names the window
    ControlTemplate* StandardVorlage() const override;
    bool HitTestCore(Point lokal) override { return Kasten().Contains(lokal); }

private:
    friend class MdiClient;
    /// The edges that are dragged.
    struct Kanten {
        bool Links = false, Oben = false, Rechts = false, Unten = false;
        explicit operator bool() const { return Links || Oben || Rechts || Unten; }
    };
    static void RichteKlasseEin();
    void TitelGeaendert();
    void ZustandGeaendert();
    void LageGeaendert();
    void GroesseGeaendert();
    bool FrageSchliessen();
    void MeldeAktiv(bool aktiv);
    /// Gives the keyboard to who had it here last; false when there is nobody.
    bool GehWeiter();

    Kanten KantenBei(Point punkt) const;
    static Rect Gezogen(Rect von, Kanten kanten, Point weg);
    void VorDruck(Eingabe::PointerEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiBewegung(Eingabe::PointerEventArgs& e);
    void BeimLoslassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    bool IstDoppeldruck(const Eingabe::PointerEventArgs& e);

    Schwach<Objekt> client_;
    Schwach<UIElement> letzter_;  // that had the keyboard here
    bool fragt_ = false;          // whether it may close
    std::optional<Size> groesse_; // its own, while it can't have it
    // A move, or a change of size
    Eingabe::Zeigerfang zug_{*this};
    Kanten kanten_;
    Point start_; // in the client
    Rect anfang_;
    // The last press on the title
    std::optional<int64_t> druckzeit_;
    Point druckort_;
};

} // namespace Tervan::UI::Controls
