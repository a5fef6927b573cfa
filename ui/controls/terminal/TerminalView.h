#pragma once

#include "ui/controls/terminal/TerminalAuswahl.h"
#include "ui/controls/terminal/TerminalTasten.h"
#include "ui/controls/terminal/TerminalText.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI {
class DispatcherTimer;
}

namespace Tervan::UI::Controls {

class TerminalCursorBild;
class TerminalZeilenBild;

/// What mouse and clipboard are used to.
enum class TerminalBedienung : uint8_t { Modern, PuTTY, Xterm };

/// Shows a terminal's buffer, and turns keys and mouse into what its program expects. It knows nothing of
/// processes: whoever runs one sends on what Senden brings, and follows GroesseGeaendert.
class TerminalView : public Control {
    TERVAN_KLASSE(TerminalView, Control, u"Tervan.UI.Controls")

public:
    TerminalView();
    ~TerminalView() override;

    // Look ------------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(Ref<TerminalFarbschema>, Farbschema)
    /// Bold characters have the bright colours.
    TERVAN_EIGENSCHAFT(bool, FettAlsFarbe)
    TERVAN_EIGENSCHAFT(bool, FettAlsSchrift)
    TERVAN_EIGENSCHAFT(bool, CursorBlinken)
    TERVAN_EIGENSCHAFT(bool, Umgekehrt)
    /// The buffer gets as many columns and rows as there is room for.
    TERVAN_EIGENSCHAFT(bool, GroesseAnpassen)

    // Behaviour -------------------------------------------------------------------------

    TerminalBedienung Bedienung = TerminalBedienung::Modern;
    bool BeiAusgabeNachUnten = true;
    /// New lines are read out.
    bool NeueAusgabeAnsagen = false;
    bool RuecktasteAlsSteuerH = false;
    /// What is pasted comes in the marks of bracketed paste, though the program hasn't asked for them.
    bool KlammertImmer = false;
    const std::u16string& Wortzeichen() const { return auswahl_.Wortzeichen; }
    void SetWortzeichen(std::u16string zeichen) { auswahl_.Wortzeichen = std::move(zeichen); }

    // The terminal ----------------------------------------------------------------------

    TerminalPuffer& Puffer() const { return *puffer_; }
    void SetPuffer(Ref<TerminalPuffer> puffer);
    /// Bytes for the program's input.
    Ereignis<std::string_view> Senden;
    /// Columns and rows.
    Ereignis<int, int> GroesseGeaendert;

    /// How many lines the view is scrolled back.
    int RueckblickVersatz() const;
    void SetRueckblickVersatz(int zeilen);

    // Text ------------------------------------------------------------------------------

    std::u16string Auswahltext() const;
    /// Puts the selected text into the clipboard; false when there is none.
    bool Kopiere();
    /// As if the text were typed, but without control characters: they could run something in it.
    void FuegeEin(std::u16string_view text);
    void FuegeAusAblageEin();

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& ziel) override;
    bool BleibtUngespiegelt() const override { return true; }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class TerminalCursorBild;
    friend class TerminalViewAutomationPeer;
    friend class TerminalZeilenBild;
    static void RichteKlasseEin();

    Global::Terminal::Betriebsarten Modi() const;

    // Following the buffer
    void PufferGeaendert();
    void Uebernimm();
    void SageAn();
    void PasseGroesseAn(Size platz);
    void OrdneZeilen(double breite);
    void OrdneCursor();
    int Versatz() const;
    int64_t ObersteNummer() const;
    void ZeichneAllesNeu();
    void VerwirfBilder();

    // Blinking
    void BeginneBlinken();
    void Blinke(DispatcherTimer& uhr);
    bool BlinktText() const;

    // Input
    void FokusGeaendert(RoutedEventArgs& e);
    void MeldeTexteingabe();
    void NimmTaste(Eingabe::KeyEventArgs& e);
    bool FuehreAus(Eingabe::Key taste, Eingabe::ModifierKeys modifikatoren);
    void NimmText(Eingabe::TextInputEventArgs& e);
    void NimmKomposition(Eingabe::TextCompositionEventArgs& e);
    void Sende(std::string_view bytes, bool nachUnten = true);
    void EntferneAuswahl();

    // Mouse
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void Gerollt(Eingabe::PointerWheelEventArgs& e);
    bool MeldetMaus(const Eingabe::PointerEventArgs& e) const;
    void MeldeMaus(const Eingabe::PointerEventArgs& e, TerminalTasten::Mausmeldung::Art art, int taste);
    void MeldeLoslassen(const Eingabe::PointerEventArgs& e, Eingabe::ZeigerTasten gehaltene);
    bool RadGibtPfeile() const;
    void BeginneAuswahl(const Eingabe::PointerEventArgs& e);
    void NimmNebentaste(const Eingabe::PointerEventArgs& e);
    void Ziehe(Eingabe::PointerEventArgs& e);
    TerminalStelle StelleBei(Point ort) const;

    struct Klick {
        int64_t Zeit = -1000;
        TerminalStelle Stelle;
        int Anzahl = 0;
    };

    Ref<TerminalPuffer> puffer_ = Neu<TerminalPuffer>(80, 24, 10'000);
    Ref<Dispatcher> dispatcher_;
    std::atomic<bool> offen_ = false; // the buffer has changed, and the view will follow
    mutable TerminalZeichner zeichner_;
    std::vector<Ref<TerminalZeilenBild>> zeilen_;
    Ref<TerminalCursorBild> cursor_;
    int64_t generation_ = 0; // everything that was drawn before the last one is outdated

    bool folgt_ = true;    // shows the screen, not the scrollback
    int64_t oberste_ = 0;  // otherwise the number of the first line in view
    int64_t angesagt_ = 0; // the state of the buffer that was last read out
    Ref<DispatcherTimer> uhr_;

    TerminalAuswahl auswahl_;
    TerminalText text_;
    Klick klick_;
    bool zieht_ = false;
    Eingabe::ZeigerTasten gemeldete_ = {}; // the mouse buttons that the program knows to be down
    TerminalStelle gemeldeteStelle_;
    bool ignoriereText_ = false; // the key that types it was sent already
};

} // namespace Tervan::UI::Controls
