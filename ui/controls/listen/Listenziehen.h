#pragma once

#include "ui/controls/listen/ItemsControl.h"
#include "ui/core/eingabe/DragDrop.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

/// Items on their way from one list to another place. Only means something inside the program.
class ListenEintraege : public Objekt {
    TERVAN_KLASSE(ListenEintraege, Objekt, u"Tervan.UI.Controls")

public:
    struct Eintrag {
        Ref<Objekt> Element;
        Ref<IList> Herkunft; // the list that it leaves when it moves; null when it can only be copied
    };
    ListenEintraege(UIElement& quelle, std::vector<Eintrag> eintraege)
        : Quelle(&quelle), Eintraege(std::move(eintraege)) {}

    const Schwach<UIElement> Quelle;
    const std::vector<Eintrag> Eintraege;
};

/// What all controls share whose items can be dragged.
struct Listenziehen {
    /// The list behind a control, or the list that something is; null when it can't be changed.
    static Ref<IList> Veraenderbar(const ItemsControl& control);
    static Ref<IList> Veraenderbar(Objekt* liste);

    /// Other programs get the texts of the items, one a line.
    static Ref<Eingabe::DataObject> Daten(const Ref<ListenEintraege>& eintraege);
    /// What would come into a control; null also where that stands in one of the dragged rows itself.
    static ListenEintraege* Eintraege(const Eingabe::DragEventArgs& e, const ItemsControl& ziel);

    /// The very object, or else an equal one; -1 for none.
    static int32_t Stelle(const IList& liste, const Ref<Objekt>& element);
    /// Puts the items into a list, in their order, and takes them out of those they come from. False when
    /// that fails and the application takes it; then everything stands where it stood.
    static bool Lege(IList& ziel, int32_t index, const ListenEintraege& eintraege, bool verschieben);

    static constexpr size_t MaxEintraege = 10'000;
    static constexpr std::u16string_view Format = u"Tervan.Eintraege";
};

/// Tells when a press has become a drag.
class Ziehbeginn {
public:
    void Druecke(Point ort) { start_ = ort; }
    /// The press was on a selected row: a drag takes all, the release selects that one alone.
    void Merke(int32_t zeile) { zeile_ = zeile; }
    /// Answers that row, or -1.
    int32_t Lasse() {
        start_.reset();
        return std::exchange(zeile_, -1);
    }
    /// True once for each press, as soon as the pointer has gone far enough.
    bool Ueberschritten(Point ort);

private:
    std::optional<Point> start_;
    int32_t zeile_ = -1;
};

/// The line that shows where a drop would put the items.
class Ablagemarke {
public:
    /// Over an element, in its coordinates.
    void Zeige(FrameworkElement& ziel, const Rect& lage);
    void Verberge();

private:
    Ref<Border> linie_;
    Ref<OverlayEintrag> eintrag_;
};

} // namespace Tervan::UI::Controls
