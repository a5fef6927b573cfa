#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/knoepfe/Standardtasten.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/ISeitenhalter.h"
#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/barriere/IDialogfenster.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Dienste {
class IDateiauswahl;
}
namespace Tervan::UI::Hosts {
class Fensterbindung;
}

namespace Tervan::UI::Controls {

class Button;
class ContextMenu;

using Hosts::WindowState;

/// A window of the desktop. Belongs to its host while it is shown; a closed one
/// cannot be shown again.
///
///     auto fenster = Neu<Window>();
///     fenster->SetTitle(u"Neue Datei");
///     fenster->SetContent(inhalt);
///     if (co_await fenster->ZeigeDialogAsync()) …
class Window : public ContentControl,
               public IKnopffenster,
               public Eingabe::ISeitenhalter,
               public Hosts::IDialogfenster {
    TERVAN_KLASSE(Window, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Closing)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(Hosts::WindowState, WindowState)
    /// Where the window stands on the screen; NaN: where the system puts it.
    TERVAN_EIGENSCHAFT(double, Left)
    TERVAN_EIGENSCHAFT(double, Top)
    /// Whether the system tells where the window stands.
    bool HatLage() const { return HostLage().has_value(); }
    TERVAN_EIGENSCHAFT(bool, ShowInTaskbar)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsActive)

    /// The window in which an element stands, or null.
    static Window* FensterVon(const Visual& element);

    // Showing and closing ----------------------------------------------------------------

    /// Shows the window, or brings it to the front.
    void Show(Ref<Hosts::ITervanHost> host);
    /// On the host of its owner, which must be shown.
    void Show() { Show(Owner() ? Owner()->host_ : nullptr); }
    /// Asks whether the window may close, and closes it. False when somebody keeps it open.
    bool Close();
    bool IstGeschlossen() const { return geschlossen_; }
    Ereignis<Window&, CancelEventArgs&> Closing;
    Ereignis<Window&> Closed;
    Ereignis<Window&> LocationChanged;

    /// Stands in front of its owner and closes with it.
    Window* Owner() const { return besitzer_.Hole().get(); }
    void SetOwner(Window* besitzer);

    /// Shows the window as a dialog: its owner takes no input until it is closed. Ends with the answer.
    Aufgabe<bool> ZeigeDialogAsync(Ref<Hosts::ITervanHost> host);
    Aufgabe<bool> ZeigeDialogAsync();
    /// The answer of a dialog; setting it closes the dialog.
    std::optional<bool> DialogResult() const { return ergebnis_; }
    void SetDialogResult(std::optional<bool> ergebnis);
    /// Off, for a dialog that nobody has asked for: the keyboard stays where it is when the window appears,
    /// and the owner takes input until the user comes to the dialog or Show() leads him there.
    bool NimmtTastatur = true;

    /// Further entries of the window menu, which opens with Alt+Space.
    ObservableCollection& SystemMenuItems();
    /// While it is closed, the window menu holds just these.
    ContextMenu& Systemmenue();

    /// For choosing files; null when not shown or when there is no such service.
    Dienste::IDateiauswahl* Dateiauswahl() const;
    /// Makes an IDateiauswahl for a window whose host has none. Set by the dialogs, which windows need not
    /// know.
    static inline Ref<Objekt> (*Dateidialoge)(Window& besitzer) = nullptr;
    /// The same for an IDruckdienst.
    static inline Ref<Objekt> (*Druckdialoge)(Window& besitzer) = nullptr;
    /// The size that the window asks its host for.
    Size Wunschgroesse() const;

    void AktualisiereStandard() override;
    void BrecheAb() override;
    void NimmTaste(Eingabe::KeyEventArgs& e);

    bool HatBesitzer() const override { return Owner(); }
    bool IstModal() const override { return dialog_.has_value(); }
    UIElement* Seite() const override;

protected:
    virtual void OnClosing(CancelEventArgs& e) { Closing(*this, e); }
    virtual void OnClosed() { Closed(*this); }
    /// For OnClosing: the window closes because its owner does.
    bool BesitzerSchliesst() const {
        const auto* besitzer = Owner();
        return besitzer && (besitzer->fragt_ || besitzer->geschlossen_);
    }

    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    bool IstNamensbereich() const override { return true; }

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    void FolgeSystem(const Hosts::SystemDarstellung& system);
    void BeiAenderung(const Hosts::FensterAenderung& aenderung);
    void SchliesseKlappen();
    void BeiAnfrage(CancelEventArgs& frage);
    void Beende();
    std::optional<Point> HostLage() const;
    void UebernimmLage();
    template <typename F>
    void VomHost(F&& schritt);

    void TitelGeaendert();
    void ZustandGeaendert();
    void LageGeaendert();
    void GroesseGeaendert();

    bool FrageSchliessen();
    bool BesesseneBrechenAb();
    void BeendeBesessene();
    void HalteBesitzer();
    void BeendeDialog();
    void FokussiereErstes();

    bool OeffneFenstermenue();
    void FenstermenueGeschlossen(ContextMenu& menue);

    Button* FindeKnopf(bool abbruch);
    void ZeigeStandard(Button* knopf);

    Ref<Hosts::ITervanHost> host_;
    Ref<Hosts::IHostWindow> fenster_;
    Ref<Hosts::Fensterbindung> bindung_;     // while shown; holds this window, too
    Ref<Objekt> dateiauswahl_, druckdienst_; // where the host has none
    Schwach<Window> besitzer_;
    std::vector<Ref<Window>> besessene_;
    Ref<ObservableCollection> systemMenuItems_;
    Ref<ContextMenu> fenstermenue_;
    Schwach<Button> standard_; // the button that shows that Enter presses it
    std::optional<Aufgabenquelle<bool>> dialog_;
    std::optional<bool> ergebnis_;
    std::optional<Point> letzteLage_;
    bool haeltBesitzer_ = false; // who takes no input
    bool geschlossen_ = false;
    bool fragt_ = false;   // whether it may close
    bool vomHost_ = false; // what changes now comes from the host, so it is not told
};

/// A composed view: takes no focus itself, the controls in it do.
class UserControl : public ContentControl {
    TERVAN_KLASSE(UserControl, ContentControl, u"Tervan.UI.Controls")

protected:
    bool IstNamensbereich() const override { return true; }

private:
    static void RichteKlasseEin();
};

} // namespace Tervan::UI::Controls
