#pragma once

#include "ui/controls/tabelle/DataGridEreignisse.h"
#include "ui/core/daten/IList.h"
#include "ui/core/eingabe/DragDrop.h"

namespace Tervan::UI::Controls {

/// What users do to whole rows of a grid: add, delete, copy, paste and drag them.
class Zeilenpflege {
public:
    explicit Zeilenpflege(DataGrid& grid) : grid_(grid) {}

    /// Makes new items where no handler of AddingNewItem does.
    std::function<Ref<Objekt>()> NewItemFactory;
    /// Raised before rows are dragged.
    Ereignis<DataGrid&, Eingabe::ZiehenBeginntEventArgs&> ZiehenBeginnt;

    /// The list behind the grid; null when it can't be changed.
    Ref<IList> VeraenderbareListe() const;
    bool AddNewRow();
    /// Adds an item; null when that isn't possible.
    Ref<Objekt> HaengeAn();
    bool DeleteSelectedRows();
    void NeueZeileBeendet(const Ref<Objekt>& item, DataGridEditAction aktion);
    void NachZeilenAnordnen();

    void Kopiere(bool mitKopf);
    void FuegeEin();
    /// From the current cell on. Answers how many values were written.
    int32_t PasteText(const std::u16string& text);
    int32_t KopierZeichenGrenze() const { return kopierZeichenGrenze_; }
    void SetKopierZeichenGrenze(int32_t zeichen);

    /// Whether a press on that row may become a drag.
    bool ZiehtVielleicht(int32_t zeile) const;
    void BeginneZeilenZiehen();

private:
    int32_t QuellIndex(const Objekt& item) const;
    int32_t Anzeigezeile(int32_t quellIndex) const;
    void WaehleZeile(int32_t zeile);
    void LiesListeNeu();
    std::vector<Ref<Objekt>> GewaehlteItems(size_t hoechstens) const;

    struct Ziel {
        Ref<Objekt> Item;
        int32_t QuellIndex; // rows may get another order meanwhile
    };
    std::vector<Ziel> Ziele(int32_t abZeile, size_t anzahl);
    void WaehleEingefuegte(const std::vector<Ziel>& ziele, int32_t vonStelle, int32_t bisStelle);

    DataGrid& grid_;
    Ref<Objekt> neue_; // was added by the user, and its first edit goes on
    Ref<IList> neueListe_;
    int32_t kopierZeichenGrenze_ = 20'000'000;
};

} // namespace Tervan::UI::Controls
