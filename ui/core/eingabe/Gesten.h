#pragma once

#include "ui/core/UIElement.h"
#include "ui/core/eingabe/GestenEventArgs.h"

namespace Tervan::UI::Eingabe {

/// Makes taps, swipes and manipulations (moving, turning and stretching with one
/// or two fingers, with inertia) of what the pointers of a window do.
class Gesten {
public:
    explicit Gesten(EingabeVerwaltung& eingabe) : eingabe_(eingabe) {}

    // Before the elements learn of an event
    void Gedrueckt(UIElement& ziel, PointerEventArgs& e);
    void Bewegt(PointerEventArgs& e);
    void Losgelassen(PointerEventArgs& e);
    /// After them.
    void Abgeschlossen(PointerEventArgs& e);

    /// The pointer has gone without a release.
    void Verschwunden(uint32_t zeigerId);
    void FangVerloren(UIElement& element, uint32_t zeigerId);
    /// Whether the finger moves the element just now.
    bool HaeltFinger(const UIElement& element, uint32_t zeigerId) const;

    /// One frame of inertia; false when nothing moves any more.
    bool Takt(int64_t zeit);

private:
    struct Kontakt {
        bool Aktiv = false;
        bool Verbraucht = false; // took part in a manipulation, so it is no tap
        uint32_t ZeigerId = 0;
        Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Maus;
        Schwach<UIElement> Element;
        int64_t Druckzeit = 0, Bewegzeit = 0;
        Point Start, Letzte, Geschwindigkeit;
        double Weg2 = 0; // the largest square of the distance from the press
    };
    /// Where the fingers are: the point between them, their distance and the angle of their line.
    struct Griff {
        Point Mitte;
        double Abstand = 0, Winkel = 0;
    };

    Kontakt* Finde(uint32_t zeigerId);
    bool IstFinger(uint32_t zeigerId) const;
    UIElement* Kandidat(UIElement& element, ZeigerArt art) const;
    bool Gueltig() const;
    Griff Greife();
    void SetzeBezug(bool neu);
    void NimmFinger(uint32_t zeigerId);

    bool Beansprucht(const Griff& griff) const;
    bool Starte(PointerEventArgs& e);
    void Schritt(const Griff& griff, int64_t zeit, bool traege);
    bool BeginneTraegheit(int64_t zeit);
    void Schliesse(bool traege);
    void Vergiss();
    ManipulationVelocities Erlaubt(ManipulationVelocities v) const;
    void Fuelle(ManipulationEventArgs& args) const;
    void Tippe(UIElement& element, const Kontakt& kontakt, int64_t zeit);

    EingabeVerwaltung& eingabe_;
    std::array<Kontakt, 16> kontakte_;

    // The last single tap, for double taps
    Schwach<UIElement> tippElement_;
    Point tippOrt_;
    int64_t tippZeit_ = 0;

    // The manipulation
    Schwach<UIElement> element_;
    int nummer_ = 0; // counts them, so that a step sees that a handler has ended or replaced its own
    ManipulationModes modi_ = ManipulationModes::None;
    ZeigerArt zeigerArt_ = ZeigerArt::Touch;
    std::vector<uint32_t> finger_;
    bool gestartet_ = false, traegheit_ = false;
    Griff anfang_, letzter_;
    Point verschiebung_;
    double skalierung_ = 1, drehung_ = 0;
    ManipulationVelocities geschwindigkeit_;
    double verzoegerung_ = 4;
    int64_t schrittzeit_ = 0, taktzeit_ = 0;
    int leertakte_ = 0;
};

} // namespace Tervan::UI::Eingabe
