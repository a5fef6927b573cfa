#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/core/OverlayEintrag.h"
#include "ui/core/eingabe/DataObject.h"
#include "ui/core/eingabe/EingabeEreignis.h"

namespace Tervan::UI::Eingabe {

class DragEventArgs : public RoutedEventArgs {
public:
    explicit DragEventArgs(const UI::RoutedEvent<DragEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}

    ModifierKeys Modifikatoren = ModifierKeys::None;
    Ref<DataObject> Daten;
    /// What the source allows.
    DragDropEffects Erlaubt = DragDropEffects::None;
    /// What the element would do; handlers set it.
    DragDropEffects Wirkung = DragDropEffects::None;
    Point Position; // in the window
    Point GetPosition(const Visual& element) const;
};

/// A control is about to drag some of its items. Handlers may narrow what is allowed, or prevent it.
struct ZiehenBeginntEventArgs {
    ZiehenBeginntEventArgs(Ref<DataObject> daten, std::vector<Ref<Objekt>> eintraege,
                           DragDropEffects erlaubt);

    const Ref<DataObject> Daten;
    const std::vector<Ref<Objekt>> Eintraege;
    DragDropEffects Erlaubt;
    bool Abgebrochen = false;
};

/// Files that do not exist yet. They are written where the user drops them.
class Dateiversprechen : public Objekt {
    TERVAN_KLASSE(Dateiversprechen, Objekt, u"Tervan.UI.Eingabe")

public:
    /// Writes them into a folder that exists, to be copied or moved there.
    virtual Aufgabe<> Erfuellen(std::u16string ordner, DragDropEffects wirkung) = 0;
    /// They were dropped where no folder is.
    virtual void Verfallen() {}
};

class Ziehfuehrung;

/// A host that can take a drag out of the window.
class IHostZiehen {
public:
    /// Of the window's elements: tells what they make of drags from outside. Null while there are none.
    const Ziehfuehrung* Fuehrung = nullptr;

    virtual bool KannHinausziehen() const = 0;
    /// Ends with what became of the data.
    virtual Aufgabe<DragDropEffects> ZieheHinausAsync(Ref<DataObject> daten, DragDropEffects erlaubt) = 0;

protected:
    ~IHostZiehen() = default;
};

/// One drag, from the start to the drop or its end without one.
class ZiehVorgang final : public Objekt {
    TERVAN_KLASSE(ZiehVorgang, Objekt, u"Tervan.UI.Eingabe")

public:
    ZiehVorgang(EingabeVerwaltung& eingabe, UIElement* quelle, Ref<DataObject> daten, DragDropEffects erlaubt,
                uint32_t zeigerId);

    bool Aktiv() const { return aktiv_; }
    UIElement* Ziel() const { return ziel_.Hole().get(); }
    /// What the current target would do; after the end, what became of the data.
    DragDropEffects Wirkung() const { return wirkung_; }
    /// Ends with the drag.
    Aufgabe<DragDropEffects> Ergebnis() const { return ende_.HoleAufgabe(); }
    Ereignis<ZiehVorgang&, DragDropEffects> Beendet;
    void Abbrechen();

private:
    friend class Ziehfuehrung;
    void ZeigeAbbild(Ref<UIElement> abbild);
    void SchliesseAbbild();
    void Bewege(Point ort, ModifierKeys modifikatoren);
    void Lasse(Point ort, ModifierKeys modifikatoren);
    bool Uebergib(IHostZiehen* host);
    void Ende(DragDropEffects wirkung);

    UIElement* ZielBei(Point ort) const;
    DragDropEffects Melde(UIElement& ziel, const RoutedEvent<DragEventArgs>& vorab,
                          const RoutedEvent<DragEventArgs>& danach);
    void VerlasseZiel();
    DragDropEffects Vorgabe() const;

    EingabeVerwaltung* eingabe_; // lives as long as the drag is active
    const Schwach<UIElement> quelle_;
    Ref<DataObject> daten_;
    const DragDropEffects erlaubt_;
    const uint32_t zeigerId_;
    Ref<OverlayEintrag> abbild_;
    Schwach<UIElement> ziel_;
    DragDropEffects wirkung_ = DragDropEffects::None;
    ModifierKeys modifikatoren_ = ModifierKeys::None;
    Point ort_{std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::quiet_NaN()};
    bool aktiv_ = true, uebergeben_ = false;
    bool losgelassen_ = false; // outside, where it may take long until the target has it
    Aufgabenquelle<DragDropEffects> ende_;
};

/// The drags of a window: the one that began in it, and the one that comes from outside.
class Ziehfuehrung {
public:
    explicit Ziehfuehrung(EingabeVerwaltung& eingabe) : eingabe_(eingabe) {}
    ~Ziehfuehrung();

    Ref<ZiehVorgang> Beginne(UIElement& quelle, Ref<DataObject> daten, DragDropEffects erlaubt,
                             Ref<UIElement> abbild);
    /// Whether the event belongs to a drag, and to nobody else. Then it goes to Fuehre.
    bool Nimmt(const EingabeEreignis& e);
    void Fuehre(const EingabeEreignis& e);
    bool NimmAblage(const EingabeEreignis& e);
    /// Escape; false when nothing is dragged.
    bool BrichAb();
    /// The window will not hear how the drag ends.
    void SetzeZurueck();
    /// The cursor while something is dragged, or null.
    Cursor* Zeiger() const;
    /// What a drop from outside would do now.
    DragDropEffects Ablagewirkung() const { return fremder_ ? fremder_->Wirkung() : DragDropEffects::None; }
    /// What became of the last one.
    DragDropEffects Ablageergebnis() const { return ablageergebnis_; }
    void SetzeHost(IHostZiehen* host);

private:
    friend class ZiehVorgang;
    EingabeVerwaltung& eingabe_;
    IHostZiehen* host_ = nullptr;
    Ref<ZiehVorgang> eigener_, fremder_;
    DragDropEffects ablageergebnis_ = DragDropEffects::None;
};

class DragDrop {
public:
    /// Begins a drag with the pointer that is pressed; null when none is, or when something is dragged
    /// already. `abbild` is shown beside the pointer.
    static Ref<ZiehVorgang> DoDragDrop(UIElement& quelle, Ref<DataObject> daten, DragDropEffects erlaubt,
                                       Ref<UIElement> abbild = nullptr);
};

} // namespace Tervan::UI::Eingabe
