#pragma once

#include "ui/controls/listen/VirtualizingPanel.h"
#include "ui/controls/listenansicht/ListView.h"
#include "ui/controls/rollen/IScrollInhalt.h"

namespace Tervan::UI::Controls {

/// The header of a group; a press closes or opens it.
class ListViewGroupHeader : public Control {
    TERVAN_KLASSE(ListViewGroupHeader, Control, u"Tervan.UI.Controls")

public:
    TERVAN_LESBARE_EIGENSCHAFT(std::u16string, Text)
    TERVAN_LESBARE_EIGENSCHAFT(bool, Zu)
    void Zeige(const ListViewGruppe& gruppe, bool zu);

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    ListViewGruppe gruppe_;
};

/// The panel of list views: rows or cells of one size, group by group. Only those in
/// sight exist.
class ListViewPanel : public VirtualizingPanel, public Layout::IScrollInhalt {
    TERVAN_KLASSE(ListViewPanel, VirtualizingPanel, u"Tervan.UI.Controls")

public:
    /// That of a list view; null while it has another one.
    static ListViewPanel* Von(const ListView& liste);

    /// The items stand beside each other, too.
    bool IstRaster() const { return Zelle().has_value(); }
    /// The view or the groups have changed.
    void MissNeu();

    // Where keys lead; -1 for nowhere. Closed groups are left out.

    /// The next item that can be seen, beginning with this one.
    int32_t Weiter(int32_t index, int32_t richtung) const;
    int32_t Nachbar(int32_t index, Eingabe::Key taste) const;
    int32_t Seitenziel(int32_t index, bool abwaerts) const;

    Size ExtentSize() const override { return ausdehnung_; }
    Point Offset() const override { return versatz_; }
    void SetOffset(Point offset) override;

    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void HostVerloren() override;
    void BringIndexIntoView(int32_t index) override;
    bool IstErreichbar(int32_t index) const override;
    double WirksameZeilenhoehe() const override { return zeilenhoehe_ > 0 ? zeilenhoehe_ : 0; }

    static constexpr double Kopfhoehe = 28;

protected:
    Size Miss(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// A group, or everything.
    struct Abschnitt {
        int32_t Gruppe; // -1: there are none, and no header
        int32_t Start, Anzahl;
        bool Zu;
        double Oben;
        int32_t Zeilen;
        double ErsteZeile() const { return Oben + (Gruppe < 0 ? 0 : Kopfhoehe); }
    };

    ListView* Liste() const { return Als<ListView>(Besitzer()); }
    std::optional<Size> Zelle() const;
    const Abschnitt* AbschnittVon(int32_t index) const;
    std::optional<Rect> LageVon(int32_t index) const;

    void Plane(int32_t anzahl);
    void ZeigeSichtbare();
    void ZeigeKopf(const Abschnitt& abschnitt);

    std::vector<Abschnitt> abschnitte_;
    std::vector<Ref<ListViewGroupHeader>> koepfe_;
    std::vector<Rect> kopflagen_; // of those in use
    Point versatz_;
    Size fenster_, inhalt_, ausdehnung_;
    double zeilenhoehe_ = Unbestimmt;
    int32_t spalten_ = 1;
    int32_t ausstehenderIndex_ = -1; // to be shown by the next measure
};

} // namespace Tervan::UI::Controls
