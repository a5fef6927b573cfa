#pragma once

#include "ui/core/OverlayEintrag.h"
#include "ui/core/eingabe/Klickzaehler.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Eingabe {

/// The pointers of a window: mouse, fingers and pens, up to 16 at once. Knows what
/// each is over and who has captured it, and tells the elements.
class Zeigertafel {
public:
    explicit Zeigertafel(EingabeVerwaltung& eingabe) : eingabe_(eingabe) {}

    bool Verarbeite(const EingabeEreignis& e);
    /// Tells of presses that have waited long enough, and of pointers that are to go on. True while any
    /// waits.
    bool Takt(int64_t zeit);
    void BewegeErneut(uint32_t zeigerId);

    bool Fange(UIElement& element, uint32_t zeigerId);
    void GibFrei(UIElement& element, uint32_t zeigerId);
    UIElement* Faenger(uint32_t zeigerId) const;
    UIElement* Ueber(uint32_t zeigerId) const;

    /// The last event of the first pointer that is pressed; whoever has captured it loses it.
    std::optional<EingabeEreignis> NimmGedrueckten(Sammler& fehler);

    /// Nothing in the subtree is hovered or holds a capture any more; `neuerOrt` is where its pointers are
    /// now.
    void Verlasse(Visual& teilbaum, Visual* neuerOrt, Sammler& fehler);
    void SetzeZurueck(Sammler& fehler);

    /// The element whose cursor shows: what the first mouse or pen has been captured by or is over.
    UIElement* Cursorelement() const;

private:
    static constexpr int Anzahl = 16; // one bit each in the element's mask

    struct Zeiger {
        bool Belegt = false;
        Schwach<UIElement> Ueber;
        Schwach<UIElement> Faenger;
        void Merke(const EingabeEreignis& e);
        EingabeEreignis Letztes; // what enter, leave and lost captures tell of the pointer
        /// A press of which nobody has been told: the finger may scroll.
        std::optional<EingabeEreignis> Aufgeschoben;
        bool Erneut = false;      // a move is to be told again
        bool Verschluckt = false; // nobody was told of the press
        // The wheel's last turns
        Schwach<UIElement> Radziel;
        Media::Point Radort;
        int64_t Radzeit = 0;
    };

    int Finde(uint32_t zeigerId) const;
    int Belege(const EingabeEreignis& e);
    bool Gehoert(int platz, uint32_t zeigerId) const;
    static bool IstVerwaist(const Zeiger& zeiger, const EingabeEreignis& e);
    void Raeume(int platz, Sammler& fehler);
    void GibFrei(int platz, Sammler& fehler);

    UIElement* Treffer(const EingabeEreignis& e, Sammler& fehler) const;
    UIElement* Schwebt(int platz, UIElement* treffer) const;
    UIElement* Radziel(Zeiger& zeiger, const EingabeEreignis& e, UIElement* treffer) const;
    void WechsleUeber(int platz, UIElement* neu, Sammler& fehler);
    void Betritt(UIElement& element, int platz, Sammler& fehler);
    void Verlasse(UIElement& element, int platz, Sammler& fehler);

    void VerarbeiteGezogenen(const EingabeEreignis& e);
    bool MeldeDruck(int platz, UIElement& ziel, const EingabeEreignis& e, Sammler& fehler);
    bool IstDoppelklickrest(Zeiger& zeiger, const UIElement* ziel, const EingabeEreignis& e);
    bool SchiebeAuf(int platz, UIElement& ziel, const EingabeEreignis& e, Sammler& fehler);
    static std::optional<Media::Point> WegSeitDruck(const Zeiger& zeiger);
    void Entscheide(int platz, const EingabeEreignis& e, Sammler& fehler);
    void HoleNach(int platz, Sammler& fehler);
    bool MeldePaar(UIElement& ziel, const EingabeEreignis& e, Sammler& fehler);
    void VerliertFang(UIElement& element, int platz);
    template <typename Args>
    static bool Melde(UIElement& element, Args& args, const RoutedEvent<Args>& vorab,
                      const RoutedEvent<Args>& danach);
    void MeldeRand(UIElement& element, const RoutedEvent<PointerEventArgs>& ereignis, int platz);

    EingabeVerwaltung& eingabe_;
    std::array<Zeiger, Anzahl> zeiger_;
    Klickzaehler klicks_;
    std::optional<Schwach<OverlayEintrag>> gedrueckterEintrag_; // in which the last press was
};

/// The kind of pointer whose target is being looked for on this thread; elements may be easier to hit for a
/// finger.
ZeigerArt TrefferZeigerArt();

} // namespace Tervan::UI::Eingabe
