#pragma once

#include "ui/controls/tabelle/DataGridEreignisse.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Eingabe {
class KeyEventArgs;
class TextInputEventArgs;
} // namespace Tervan::UI::Eingabe

namespace Tervan::UI::Controls {

class DataGridCell;
class DataGridRow;
class TextBox;
struct DataGridCellInfo;

/// Edits one cell of a grid at a time. The column brings the editor; a value that it refuses keeps the editor
/// open, with the reason beside it.
class Zellbearbeitung {
public:
    explicit Zellbearbeitung(DataGrid& grid) : grid_(grid) {}

    bool IstOffen() const { return spalte_ != nullptr; }
    /// An editor is about to open.
    bool Beginnt() const { return meldetBeginn_; }
    int32_t Zeile() const { return zeile_; }
    DataGridColumn* Spalte() const { return spalte_.get(); }

    /// Opens the editor of the current cell. `eingabe`: what the user typed in place of the value.
    bool Beginne(const std::optional<std::u16string>& eingabe = std::nullopt);
    /// False when the editor stays open. `erzwungen`: although another item stands in the row by now.
    bool Beende(DataGridEditAction aktion, bool erzwungen = false);
    /// Commits if that is possible, else gives the editor the focus back and answers false.
    bool UebernimmOderBleibe();
    /// Drops what was typed.
    void BearbeitenErzwungenBeenden();
    void BearbeitenBeenden(bool erzwungen);
    /// Whether the row can be seen. The edit ends when it goes out of sight; a value that is refused waits
    /// there.
    void SetInSicht(bool inSicht);
    void BeginneDurchDoppelklick();
    /// The cell or field in which one typed is gone: what is typed on is not meant for another one, until the
    /// user turns to it.
    bool Ruht() const { return ruht_; }
    void SetRuht(bool ruht) { ruht_ = ruht; }

    bool KannBearbeiten(int32_t zeile, DataGridColumn& spalte, Ref<Objekt>* item = nullptr) const;
    bool KannZelleBearbeiten(const DataGridRow& zeile, DataGridColumn& spalte) const;
    bool KannAktuelleSchalten() const;
    /// Changes a cell without an editor: writes the text, or switches it without one. False with the reason.
    bool SchreibeSofort(int32_t zeile, DataGridColumn& spalte, const std::optional<std::u16string>& text,
                        std::u16string& meldung);

    // What happens around it
    void PruefeZelle(const DataGridCellInfo& aktuelle);
    void FolgeZeile(const ZeilenAenderung& aenderung, const Zeilenverbleib& verbleib);
    void SpalteSchreibschutz(DataGridColumn& spalte);
    void EditorNachLayoutFokussieren(DataGridCell& zelle);
    void EditorFokus();
    void Taste(Eingabe::KeyEventArgs& e);
    void ZeichenGetippt(Eingabe::TextInputEventArgs& e);
    void FokusVerloren(RoutedEventArgs& e);
    void FokusGewandert();

    /// Has a column take a value. When it fails and the application takes that: false, with the reason.
    template <typename F>
    static bool Versuche(F&& schritt, std::u16string& grund) {
        try {
            return schritt();
        } catch (...) {
            if (!Anwendung::MeldeAusnahme(std::current_exception()))
                throw;
            grund = Beschreibe(std::current_exception()).Nachricht;
            return false;
        }
    }

    // For text columns, which share one editor
    TextBox& TextEditor();
    std::span<char16_t> EditPuffer();
    /// False when it has its full size.
    bool WachsePuffer();

private:
    bool Darf(DataGridColumn& spalte) const;
    DataGridCell* SichereZelle(int32_t zeile, const DataGridColumn& spalte);
    bool Oeffne(int32_t zeile, DataGridColumn& spalte, const Ref<Objekt>& item,
                const std::optional<std::u16string>& eingabe);
    bool KannUebernehmen(bool erzwungen) const;
    bool Uebernimm();
    void Schliesse(DataGridEditAction aktion);
    bool Schreibe(DataGridColumn& spalte, const Ref<Objekt>& item, const std::optional<std::u16string>& text,
                  std::u16string& meldung);

    bool MeldeBeginn(DataGridColumn& spalte, int32_t zeile);
    bool MeldeEnde(DataGridColumn& spalte, int32_t zeile, DataGridEditAction aktion);
    void MeldeBeendet(DataGridColumn& spalte, int32_t zeile, DataGridEditAction aktion);

    bool IstText() const;
    bool HatFokus() const;
    void HoereFokus(bool an);
    void Fokussiere(bool allesWaehlen);
    void TabTaste(Eingabe::KeyEventArgs& e);
    void BewegeZeile(int32_t um);

    DataGrid& grid_;
    Ref<DataGridColumn> spalte_; // null: nothing is edited
    int32_t zeile_ = -1;
    Ref<Objekt> item_;
    Ref<UIElement> editor_;
    Ref<DataGridCell> zelle_;
    Schwach<UIElement> fenster_; // tells where the focus goes

    // Handlers may do anything. After each, these tell whether things stand as before.
    int32_t stand_ = 0;  // goes up whenever an edit begins or ends
    int32_t rechte_ = 0; // goes up whenever something may no longer be editable
    bool meldetBeginn_ = false, meldetEnde_ = false, schreibt_ = false;
    bool uebernimmt_ = false; // the column writes the value
    bool verrutscht_ = false; // meanwhile the row has gone elsewhere
    bool ruht_ = false;
    bool inSicht_ = true;

    Ref<TextBox> textEditor_;
    std::u16string puffer_;
};

} // namespace Tervan::UI::Controls
