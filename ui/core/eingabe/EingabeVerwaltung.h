#pragma once

#include "ui/core/animation/Animator.h"
#include "ui/core/eingabe/DragDrop.h"
#include "ui/core/eingabe/Gesten.h"
#include "ui/core/eingabe/IAkkordziel.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/core/eingabe/Tastaturfokus.h"
#include "ui/core/eingabe/TexteingabeZustand.h"
#include "ui/core/eingabe/Zeigertafel.h"

namespace Tervan::UI::Dienste {
class IDateiauswahl;
class IDruckdienst;
class IHostSystemansichten;
class IPipette;
class IZwischenablage;
} // namespace Tervan::UI::Dienste

namespace Tervan::UI::Eingabe {

class KeyEventArgs;

/// An element with a picture of the system's own, which must follow the element's place.
class ISystemansichtHalter {
public:
    /// After each frame. False when the element stands in this window no more.
    virtual bool Nachfuehren(EingabeVerwaltung& eingabe) = 0;
    /// The window goes away.
    virtual void Trenne() = 0;

protected:
    ~ISystemansichtHalter() = default;
};

/// Turns the input of one window into events of its elements, and beats the time
/// for what moves in it. The host reports input and frames; elements find it with
/// Von to ask for the focus, capture pointers or move.
class EingabeVerwaltung {
public:
    /// The topmost element of a tree, that of the window, has one for life.
    explicit EingabeVerwaltung(UIElement& wurzel);
    EingabeVerwaltung(const EingabeVerwaltung&) = delete;
    ~EingabeVerwaltung();

    /// That of the window in which the element stands, or null.
    static EingabeVerwaltung* Von(const Visual& element);
    /// Whether the visual stands in this window, and neither itself nor anything around it is hidden.
    bool IstSichtbar(const Visual& v) const;

    // For the host --------------------------------------------------------------------

    /// True when somebody handled the event.
    bool Verarbeite(const EingabeEreignis& ereignis);
    /// Before each frame. True while something moves and needs another one.
    bool Takt(int64_t zeit);
    /// When the next frame is due that somebody waits for while nothing moves.
    std::optional<int64_t> NaechsterTakt() const;
    Ereignis<> TaktAngefordert;
    Ereignis<const TexteingabeZustand&> TexteingabeGeaendert;
    /// The same text stands elsewhere in the window, since what lies around it has moved, or has the focus
    /// again that wasn't meant to leave it. The user looks at something else.
    Ereignis<const TexteingabeZustand&> TexteingabeVerschoben;
    Ereignis<Cursor&> CursorGeaendert;
    // Set by the host; null where it has none.
    Dienste::IDateiauswahl* Dateiauswahl = nullptr;
    Dienste::IZwischenablage* Zwischenablage = nullptr;
    Dienste::IPipette* Pipette = nullptr;
    Dienste::IDruckdienst* Druckdienst = nullptr;
    Dienste::IHostSystemansichten* Systemansichten = nullptr;
    void FuehreSystemansichtenNach();
    void TrenneSystemansichten();
    /// Forgets all pointers and held keys: the window is inactive or hidden.
    void SetzeZurueck();

    // Focus -----------------------------------------------------------------------------

    UIElement* FokusElement() const { return fokus_.Element(); }
    /// Moves the keyboard focus, with null to nobody. True when the element has it afterwards.
    bool Fokussiere(UIElement* element) { return fokus_.Fokussiere(element); }
    /// To the next tab stop, or the previous one; past the last one only with `umlaufen`.
    bool BewegeFokus(bool rueckwaerts, bool umlaufen) { return fokus_.Bewege(rueckwaerts, umlaufen); }
    bool BewegeFokusRichtung(bool vorwaerts) { return fokus_.BewegeRichtung(vorwaerts); }
    /// Who has the focus may be unable to by now, or somebody who waits for it may be able again.
    void PruefeFokus() { fokus_.Gleiche(); }
    /// What is hidden there will show something else: nobody in it waits for the focus any more.
    void VergissFokus(const Visual& teilbaum) { fokus_.Vergiss(teilbaum); }
    /// Gives it to who had it before the menu, the pane or the like. True when he can have it.
    bool GibFokusZurueck(const UIElement& bereich) { return fokus_.GibZurueck(bereich); }
    /// For who swallows a press: the focus has followed it, and goes back to where it was.
    void LasseFokus();
    /// Meanwhile nobody who gets it back brings anything into sight.
    bool LaesstFokus() const { return laesstFokus_; }
    /// Takes the focus from where it is. Once the layout is up to date, the first tab stop in there has it,
    /// or else the nearest one; without `ringsum`, nobody until there is one.
    void SucheFokus(Visual& ort, bool ringsum = true) { fokus_.SucheBei(ort, ringsum); }
    /// Whether keys reach the visual: it can be seen, and nothing lies over it that has to be closed first.
    bool ErreichenTasten(const Visual& v) const { return fokus_.Erreicht(v); }
    /// While the veil can be seen, no key reaches what it covers.
    void Verdecke(UIElement& schleier) { fokus_.Verdecke(schleier); }
    /// The focus was last moved by keyboard, so it should be seen.
    bool FokusPerTastatur() const { return fokus_.PerTastatur; }

    // Keys ------------------------------------------------------------------------------

    /// Who gets them.
    UIElement& Tastenziel() const;
    /// This key begins a command of two strokes, see IAkkordziel.
    void BeginneAkkord(const KeyEventArgs& e);

    // Text ------------------------------------------------------------------------------

    /// The focused editor says what it is; its caret in own coordinates.
    void MeldeTexteingabe(UIElement& quelle, TexteingabeZustand zustand);
    void BeendeTexteingabe(UIElement& quelle);
    const TexteingabeZustand& Texteingabe() const { return texteingabe_; }

    // Pointers --------------------------------------------------------------------------

    /// The element gets all events of the pointer until it is released or somebody else captures it. False
    /// for an element that is hidden or disabled.
    bool Fange(UIElement& element, uint32_t zeigerId) { return zeiger_.Fange(element, zeigerId); }
    void GibFrei(UIElement& element, uint32_t zeigerId) { zeiger_.GibFrei(element, zeigerId); }
    UIElement* Fang(uint32_t zeigerId) const { return zeiger_.Faenger(zeigerId); }
    /// Who has captured the mouse, which all hosts give the same number.
    UIElement* Mausfang() const { return Fang(1); }
    /// Tells of its last move once more, a little later, even if the pointer rests.
    void BewegeErneut(uint32_t zeigerId) { zeiger_.BewegeErneut(zeigerId); }
    UIElement* ZeigerUeber(uint32_t zeigerId) const { return zeiger_.Ueber(zeigerId); }
    Gesten& Gestenerkennung() { return gesten_; }
    Ziehfuehrung& Ziehen() { return ziehen_; }
    Cursor& AktuellerCursor() const { return *cursor_; }
    /// Another cursor may be due.
    void AktualisiereCursor();

    // Movement --------------------------------------------------------------------------

    /// Calls the participant with every frame until it answers false. It is not kept alive.
    void MeldeAnimation(ITaktTeilnehmer& teilnehmer);
    /// For a participant while it is called: until then it needs no frame, but gets those that come anyway.
    void LasseRuhen(ITaktTeilnehmer& teilnehmer, int64_t bis);
    bool EntferneTaktTeilnehmer(ITaktTeilnehmer& teilnehmer);
    /// The properties that are on their way to another value.
    Animation::Animator& Animationen() { return animator_; }

    /// The element is not kept alive.
    void MeldeSystemansicht(ISystemansichtHalter& halter);

    // For the element tree ----------------------------------------------------------------

    /// A subtree is hidden, disabled or, with its former parent, removed: nothing in it can have focus,
    /// pointers or captures any more.
    void TeilbaumVerliertEingabe(Visual& teilbaum, Visual* frueherUnter);
    void NachLayout();

private:
    friend class Tastaturfokus;
    friend class Zeigertafel;
    friend class Ziehfuehrung;
    friend class ZiehVorgang;

    template <typename T>
    struct Gemeldet {
        explicit Gemeldet(T& ziel) : Halt(&dynamic_cast<Objekt&>(ziel)), Ziel(&ziel) {}
        Schwach<Objekt> Halt;
        T* Ziel;
    };
    struct Teilnehmer : Gemeldet<ITaktTeilnehmer> {
        using Gemeldet::Gemeldet;
        int64_t RuhtBis = 0;
    };
    using Ansicht = Gemeldet<ISystemansichtHalter>;

    UIElement* Wurzel() const { return wurzel_.Hole().get(); }
    void PruefeZugriff() const;
    std::optional<EingabeEreignis> NimmGedrueckten(Sammler& fehler) {
        return zeiger_.NimmGedrueckten(fehler);
    }
    void FokusFolgt(UIElement* ziel, Sammler& fehler) { fokus_.FolgeZeiger(ziel, fehler); }
    void SetzeTexteingabe(const TexteingabeZustand& zustand, bool verschoben = false);
    Rect CaretImFenster(const UIElement& editor) const;

    bool VerarbeiteTaste(const EingabeEreignis& e);
    bool MeldeTaste(const EingabeEreignis& e, bool& abgeschirmt);
    bool BewegeFokusMit(const EingabeEreignis& e);
    template <typename F>
    bool FrageAkkordziele(F&& frage);
    bool VollendeAkkord(const EingabeEreignis& e);
    void BrichTastenAb(Sammler& fehler);
    bool VerarbeiteText(const EingabeEreignis& e);
    bool VerarbeiteKomposition(const EingabeEreignis& e);
    bool VerarbeiteZurueck();

    Schwach<UIElement> wurzel_;
    Tastaturfokus fokus_{*this};
    Zeigertafel zeiger_{*this};
    Gesten gesten_{*this};
    Ziehfuehrung ziehen_{*this};
    Animation::Animator animator_;
    std::vector<Key> gehalten_;
    std::optional<KeyGesture> akkord_; // the first stroke, which waits for the second one
    bool tasteGenutzt_ = false; // the key that was pressed last has done something, so it types nothing
    TexteingabeZustand texteingabe_;
    Rect caret_;               // as the editor sees it
    bool laesstFokus_ = false; // it is going back
    Ref<Cursor> cursor_;
    std::vector<Teilnehmer> teilnehmer_;
    std::vector<Ansicht> ansichten_;
};

} // namespace Tervan::UI::Eingabe
