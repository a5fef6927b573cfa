#pragma once

#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/controls/tabelle/zeilen/Zeilenkarte.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/eingabe/Zeigerfang.h"

namespace Tervan::UI::Controls {

class DataGridCell;
class DataGridRow;
class DataGridVerweis;
class DataGridZeilenkoepfe;

/// The scrolling rows of a grid. Only those in sight exist.
class DataGridZeilenbereich : public FrameworkElement, public Layout::IScrollInhalt {
    TERVAN_KLASSE(DataGridZeilenbereich, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DataGridZeilenbereich(DataGrid& grid) : grid_(grid) {}

    Size ExtentSize() const override { return ganz_; }
    Point Offset() const override { return versatz_; }
    void SetOffset(Point offset) override;
    Size Ausschnitt() const { return ausschnitt_; }
    void RolleInsBild(int32_t zeile, int32_t spalte);
    void RolleInsBild(int32_t spalte);
    /// Around the table, too, where that is taller than the page.
    void ZeigeAufSeite(int32_t zeile, int32_t spalte);
    /// Whether the column is wider than the view and begins in it.
    bool ReichtHinaus(int32_t spalte) const;

    /// In order; the one with an open editor may stand before or behind the others.
    std::span<const Ref<DataGridRow>> Zeilen() const { return zeilen_; }
    /// Null where none exists now.
    DataGridCell* ZelleBei(int32_t zeile, const DataGridColumn& spalte) const;
    int32_t ZeileBei(double y) const;
    struct Streifen {
        double Oben, Hoehe;
    };
    Streifen ZeileLage(int32_t zeile) const;
    /// Of rows whose cells don't want more.
    double Grundhoehe() const { return grundhoehe_; }
    /// Of row details and group headers.
    double DetailsBreite() const;
    /// Cells exist for these columns only.
    bool ImFenster(int32_t spalte) const { return size_t(spalte) < fenster_.size() && fenster_[spalte]; }
    /// -1 while all rows are equally high.
    int32_t GanzSichtbareZeilen() const;

    /// What rows draw with.
    struct Pinselsatz {
        Ref<Media::Brush> Zeile, Abwechselnd, Gewaehlt, GewaehltUeber, Ueber;
        Ref<Media::Brush> Linie, Spaltenlinie; // null: none
        Ref<Media::Brush> Rahmen, RahmenAufAuswahl;
        double Rahmendicke = 1;
    };
    const Pinselsatz& Pinsel() const;

    /// Before Aendere: rows that exist go on to show their items, wherever those stand now.
    void FolgeZeilen(const Zeilenverbleib& verbleib);
    void Aendere(const ZeilenAenderung& aenderung);
    /// Values of the row have changed.
    void ZeigeZeileNeu(int32_t zeile);
    void ZeichneZeile(int32_t zeile);
    void AktualisiereAuswahl();
    /// Groups were collapsed or expanded.
    void GruppenGeaendert();
    /// Colours or lines are others.
    void ZeichneNeu();
    /// Columns have come or gone, or one looks different now.
    void SpaltenNeuAufbauen(const DataGridColumn* geaenderte = nullptr);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    void OnRessourcenGeaendert() override;
    void OnThemeChanged(UI::Theme& alt, UI::Theme& neu) override;

private:
    static void RichteKlasseEin();

    // Where rows and columns stand
    void StimmeKarteAb() const;
    void VergissHoehen();
    double Gesamthoehe() const;
    double UnterLeiste() const;
    double MaxX() const;
    double MaxY() const;
    bool SindVerschieden() const;
    DataGridRow* ZeileMit(int32_t index) const;
    double BildX(int32_t spalte) const;
    double Kante(int32_t spalte) const;
    int32_t SpalteBei(double x) const;

    // Which of them exist
    struct Anker {
        int32_t Zeile = 0;
        double Rest = 0; // of the row above the view
        bool AmEnde = false;
    };
    Anker MerkeAnker() const;
    void StelleAn(const Anker& anker);
    bool BerechneFenster();
    Zeilenbereich Gebrauchte(double y) const;
    Zeilenbereich MissLauf(bool verschieden, Anker& anker);
    void LasseVerwaistenFokus();
    void Realisiere(Zeilenbereich bereich, Zeilenbereich frische);
    Ref<DataGridRow> Hole();
    double MissZeilenkoepfe();
    void ZeigeZeilenkoepfeNeu();
    void ZeigeGewuenschte();
    void OrdneAn();
    void ZeichneZeilen();

    // The pointer
    struct Zelle {
        int32_t Zeile = -1, Spalte = -1;
        bool operator==(const Zelle&) const = default;
    };
    struct Druck {
        Zelle Ort;
        Point Punkt;
        int64_t Zeit = 0;
    };
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    bool IstDoppelklick(const Druck& druck);
    bool LiegtInDetails(int32_t zeile, double y) const;
    static DataGridVerweis* VerweisUnter(const Eingabe::PointerEventArgs& e);

    DataGrid& grid_;
    std::vector<Ref<DataGridRow>> zeilen_;
    std::vector<Ref<DataGridRow>> vorrat_;   // hidden, for rows to come
    Ref<DataGridZeilenkoepfe> zeilenkoepfe_; // once they were wanted; the last child
    mutable Zeilenkarte karte_;
    mutable bool faltenGelten_ = true; // the hidden rows in it are those of the collapsed groups
    bool kenntHoehen_ = false;         // rows were measured one by one
    double grundhoehe_ = 28;
    double kopfbreite_ = 0; // of the row headers
    std::vector<bool> fenster_;
    mutable std::optional<Pinselsatz> pinsel_;
    Point versatz_;
    Size ausschnitt_, ganz_;
    std::optional<Anker> anker_; // the row that stood on top when heights were forgotten
    int32_t gewuenschte_ = -1;   // the next measure keeps that row in sight
    int32_t gesehenerStand_ = -1;
    static constexpr Zeilenbereich Keine{INT32_MAX, INT32_MIN};
    Zeilenbereich frische_ = Keine; // rows whose cells must read their values again
    bool umgestellt_ = false;       // rows may show items that are out of sight or gone
    bool nochmal_ = false;          // the source has changed while rows were made
    bool bindet_ = false;           // templates are given their items anew

    Eingabe::Zeigerfang fang_{*this};
    std::optional<Druck> letzterDruck_; // unless that was a double click
    std::optional<Zelle> klick_;        // waits: it may become a drag of rows
    Ziehbeginn ziehbeginn_;
    Schwach<DataGridVerweis> verweis_; // the link that was pressed
};

} // namespace Tervan::UI::Controls
