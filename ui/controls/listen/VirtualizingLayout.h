#pragma once

#include "ui/core/UIElement.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/Zeilenhoehen.h"

namespace Tervan::UI::Controls {

class ItemsRepeater;

/// One measure of an items repeater: what its layout gets to know, and what it
/// answers. "Along" is the direction in which the items follow each other.
class LayoutKontext {
public:
    explicit LayoutKontext(ItemsRepeater& repeater) : repeater_(repeater) {}

    Objekt* Zustand = nullptr; // what the layout remembers of this repeater
    bool Waagrecht = false;
    int32_t Anzahl = 0;
    int32_t ZeigeIndex = -1; // to be brought into view
    int32_t Fokusindex = -1; // has the keyboard, and exists wherever the view is
    double Quer = 0;         // the room across; may be infinite
    double Fenster = 0;      // the length of the view; may be infinite
    double Vorrat = 0;       // how far beyond the view elements exist

    double Versatz = 0;   // of the view; the layout may move it
    bool Nochmal = false; // it has looked elsewhere meanwhile, and must look again
    double Laenge = 0, Breite = 0;

    double FensterBis() const { return Versatz + Fenster + Vorrat; }
    /// Moves the view so that a part can be seen.
    void Zeige(double von, double bis);
    void BegrenzeVersatz();

    /// The size that an item wants: across, along.
    Size MissElement(int32_t index, double quer, double laenge);
    void PlatziereElement(int32_t index, double anfang, double quer, double laenge);

private:
    ItemsRepeater& repeater_;
};

/// Places the elements of an items repeater, and asks for those that it needs. One
/// layout can serve several repeaters.
class VirtualizingLayout : public TervanObject {
    TERVAN_KLASSE(VirtualizingLayout, TervanObject, u"Tervan.UI.Controls")

public:
    Ereignis<> Geaendert;

    virtual bool IstWaagrecht() const { return false; }
    virtual Ref<Objekt> ErzeugeZustand() const = 0;
    virtual void Miss(LayoutKontext& kontext) const = 0;
    /// The items from an index on are others; with -1, all are.
    virtual void ElementeGeaendert(Objekt& zustand, int32_t index) const = 0;

protected:
    void MeldeGeaendert() { Geaendert(); }
};

/// One item behind the other.
class StackLayout : public VirtualizingLayout {
    TERVAN_KLASSE(StackLayout, VirtualizingLayout, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// Between two items.
    TERVAN_EIGENSCHAFT(double, Spacing)

    bool IstWaagrecht() const override { return Orientation() == Layout::Orientation::Horizontal; }
    Ref<Objekt> ErzeugeZustand() const override { return Neu<Zustand>(); }
    void Miss(LayoutKontext& kontext) const override;
    void ElementeGeaendert(Objekt& zustand, int32_t index) const override;

private:
    struct Zustand final : Objekt {
        Layout::Zeilenhoehen Laengen; // with the space behind each item
        double Schaetzung = Unbestimmt;
        // What the last measure showed. When the items change, the lengths are forgotten, and that stays.
        int32_t Oberstes = 0;
        double Versatz = 0, Rest = 0; // so much of it is out of sight
        bool Vergessen = false;
    };
};

} // namespace Tervan::UI::Controls
