#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenkoepfe.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/core/Anwendung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

namespace {

// More rows fit into no view that anybody can read.
constexpr int32_t MaxSichtbare = 1000;
constexpr int32_t Puffer = 2;        // rows that exist above and below the view
constexpr double Spaltenrand = 200;  // columns that exist beside it
constexpr size_t MaxVorrat = 8;      // hidden rows
constexpr double MaxHoehe = 1e15;    // beyond, offsets would lose the pixels
constexpr int MaxBerichtigungen = 3; // rows turned out higher or lower than thought
constexpr int MaxWiederholungen = 4;

} // namespace

// Where rows and columns stand --------------------------------------------------------------------

void DataGridZeilenbereich::StimmeKarteAb() const {
    karte_.SetGrundhoehe(grid_.ZeilenHoehe());
    karte_.SetAnzahl(grid_.ZaehleZeilen());
    if (!std::exchange(faltenGelten_, true))
        karte_.Verdecke(grid_.Ansicht.VerdeckteZeilen());
}

bool DataGridZeilenbereich::SindVerschieden() const {
    return std::isnan(grid_.RowHeight()) || grid_.KannDetails() || grid_.Ansicht.Gruppen();
}

double DataGridZeilenbereich::Gesamthoehe() const { return std::min(karte_.Gesamthoehe(), MaxHoehe); }
/// The scroll bar below lies over the rows; so much further the last one comes out from under it.
double DataGridZeilenbereich::UnterLeiste() const {
    constexpr double leistendicke = 12;
    return MaxX() > 0 ? leistendicke : 0;
}
double DataGridZeilenbereich::MaxX() const {
    const double breite = grid_.Anordnung.SpaltenLage(grid_.Columns().Count());
    return std::max(0.0, breite + kopfbreite_ - ausschnitt_.Width);
}
double DataGridZeilenbereich::MaxY() const {
    return std::max(0.0, Gesamthoehe() + UnterLeiste() - ausschnitt_.Height);
}

double DataGridZeilenbereich::DetailsBreite() const {
    return std::isfinite(ausschnitt_.Width) ? std::max(0.0, ausschnitt_.Width - kopfbreite_)
                                            : grid_.Anordnung.SpaltenLage(grid_.Columns().Count());
}

DataGridRow* DataGridZeilenbereich::ZeileMit(int32_t index) const {
    const auto ort = std::find_if(zeilen_.begin(), zeilen_.end(),
                                  [&](const auto& zeile) { return zeile->Index() == index; });
    return index >= 0 && ort != zeilen_.end() ? ort->get() : nullptr;
}
DataGridCell* DataGridZeilenbereich::ZelleBei(int32_t zeile, const DataGridColumn& spalte) const {
    const DataGridRow* da = ZeileMit(zeile);
    return da ? da->ZelleBei(grid_.Columns().IndexOf(&spalte)) : nullptr;
}

int32_t DataGridZeilenbereich::ZeileBei(double y) const {
    StimmeKarteAb();
    const double ort = y + versatz_.Y;
    return ort >= 0 && ort < karte_.Gesamthoehe() ? karte_.IndexBei(ort) : -1;
}
DataGridZeilenbereich::Streifen DataGridZeilenbereich::ZeileLage(int32_t zeile) const {
    StimmeKarteAb();
    return {karte_.Oben(zeile) - versatz_.Y, karte_.Hoehe(zeile)};
}

/// Where the column begins in the view.
double DataGridZeilenbereich::BildX(int32_t spalte) const {
    const double fest = grid_.Anordnung.SpaltenLage(spalte) + kopfbreite_;
    return grid_.Anordnung.IstEingefroren(spalte) ? fest : fest - versatz_.X;
}
/// What of the column lies left of that is covered.
double DataGridZeilenbereich::Kante(int32_t spalte) const {
    return kopfbreite_ + (grid_.Anordnung.IstEingefroren(spalte) ? 0 : grid_.Anordnung.FrostBreite());
}
int32_t DataGridZeilenbereich::SpalteBei(double x) const {
    for (int32_t i = 0; i < grid_.Columns().Count(); i++)
        if (x >= std::max(BildX(i), Kante(i)) && x < BildX(i) + grid_.Anordnung.SpaltenBreite(i))
            return i;
    return -1;
}

int32_t DataGridZeilenbereich::GanzSichtbareZeilen() const {
    if (!kenntHoehen_ || karte_.Anzahl() == 0)
        return -1;
    const double unten = versatz_.Y + ausschnitt_.Height;
    int32_t ganze = 0;
    for (int32_t platz = karte_.Platz(karte_.IndexBei(versatz_.Y));
         platz < karte_.Plaetze() && ganze < MaxSichtbare; platz++) {
        const int32_t zeile = karte_.Zeile(platz);
        const double oben = karte_.Oben(zeile);
        if (oben >= unten)
            break;
        ganze += oben >= versatz_.Y - 0.5 && oben + karte_.Hoehe(zeile) <= unten + 0.5;
    }
    return ganze;
}

// Scrolling ---------------------------------------------------------------------------------------

void DataGridZeilenbereich::SetOffset(Point offset) {
    PruefeZugriff();
    StimmeKarteAb();
    const Point neu{std::isnan(offset.X) ? versatz_.X : Begrenze(offset.X, 0.0, MaxX()),
                    std::isnan(offset.Y) ? versatz_.Y : Begrenze(offset.Y, 0.0, MaxY())};
    gewuenschte_ = -1;
    if (neu == versatz_)
        return;
    anker_.reset();
    if (neu.Y != versatz_.Y && grid_.Bearbeitung.IstOffen()) {
        const Zeilenbereich bereich = Gebrauchte(neu.Y);
        const int32_t zeile = grid_.Bearbeitung.Zeile();
        grid_.Bearbeitung.SetInSicht(zeile >= bereich.Von && zeile < bereich.Bis);
    }
    if (neu.X != versatz_.X)
        ZeichneZeilen(); // frozen columns cover other parts
    versatz_ = neu;
    InvalidateMeasure();
    ZeigeZeilenkoepfeNeu();
}

void DataGridZeilenbereich::RolleInsBild(int32_t spalte) {
    const Spaltenanordnung& anordnung = grid_.Anordnung;
    if (spalte < 0 || spalte >= grid_.Columns().Count() || anordnung.IstEingefroren(spalte))
        return;
    const double links = anordnung.SpaltenLage(spalte), rechts = links + anordnung.SpaltenBreite(spalte);
    const double x = std::max(versatz_.X, rechts - (ausschnitt_.Width - kopfbreite_));
    SetOffset({std::min(x, links - anordnung.FrostBreite()), versatz_.Y});
}

bool DataGridZeilenbereich::ReichtHinaus(int32_t spalte) const {
    const double links = BildX(spalte);
    return grid_.Anordnung.SpaltenBreite(spalte) > ausschnitt_.Width - Kante(spalte) &&
           links >= Kante(spalte) && links < ausschnitt_.Width;
}

void DataGridZeilenbereich::RolleInsBild(int32_t zeile, int32_t spalte) {
    StimmeKarteAb();
    if (karte_.Anzahl() == 0)
        return;
    zeile = Begrenze(zeile, 0, karte_.Anzahl() - 1);
    const double oben = karte_.Oben(zeile), unten = oben + karte_.Hoehe(zeile);
    RolleInsBild(spalte);
    SetOffset({versatz_.X, std::min(oben, std::max(versatz_.Y, unten + UnterLeiste() - ausschnitt_.Height))});
    if (std::isnan(grid_.RowHeight())) { // its height and those around it may turn out to be others
        gewuenschte_ = zeile;
        InvalidateMeasure();
    }
}

void DataGridZeilenbereich::ZeigeAufSeite(int32_t zeile, int32_t spalte) {
    StimmeKarteAb();
    const auto zumGrid = grid_.LokalZuWurzel().TryInvert();
    if (zeile < 0 || zeile >= karte_.Anzahl() || spalte < 0 || !zumGrid)
        return;
    const double links = std::max(BildX(spalte), Kante(spalte));
    const double rechts = std::min(BildX(spalte) + grid_.Anordnung.SpaltenBreite(spalte), ausschnitt_.Width);
    const Rect zelle{links, karte_.Oben(zeile) - versatz_.Y, std::max(0.0, rechts - links),
                     karte_.Hoehe(zeile)};
    grid_.BringIntoView(Transformiere(zelle, LokalZuWurzel() * *zumGrid));
}

void DataGridZeilenbereich::ZeigeGewuenschte() {
    if (gewuenschte_ < 0 || gewuenschte_ >= karte_.Anzahl())
        return;
    const double oben = karte_.Oben(gewuenschte_), unten = oben + karte_.Hoehe(gewuenschte_);
    versatz_.Y = std::min(oben, std::max(versatz_.Y, unten + UnterLeiste() - ausschnitt_.Height));
    versatz_.Y = Begrenze(versatz_.Y, 0.0, MaxY());
}

/// The row on top, or the one in which one types, which stays where it is.
DataGridZeilenbereich::Anker DataGridZeilenbereich::MerkeAnker() const {
    if (const int32_t zeile = grid_.Bearbeitung.Zeile(); grid_.Bearbeitung.IstOffen())
        if (const double oben = karte_.Oben(zeile) - versatz_.Y;
            oben < ausschnitt_.Height && oben + karte_.Hoehe(zeile) > 0)
            return {zeile, -oben};
    const int32_t zeile = std::max(0, karte_.IndexBei(versatz_.Y));
    return {zeile, versatz_.Y - karte_.Oben(zeile), versatz_.Y > 0 && versatz_.Y >= MaxY() - 0.5};
}
/// The same row stands on top, whatever the heights of the others are now.
void DataGridZeilenbereich::StelleAn(const Anker& anker) {
    versatz_.Y = anker.AmEnde ? MaxY() : Begrenze(karte_.Oben(anker.Zeile) + anker.Rest, 0.0, MaxY());
}

void DataGridZeilenbereich::VergissHoehen() {
    if (kenntHoehen_ && !anker_ && karte_.Anzahl() > 0) {
        anker_ = MerkeAnker();
        anker_->AmEnde = false;
    }
    karte_.Leere();
    faltenGelten_ = false;
}

void DataGridZeilenbereich::GruppenGeaendert() {
    umgestellt_ = true;
    VergissHoehen();
    InvalidateMeasure();
}

// What exists -------------------------------------------------------------------------------------

Zeilenbereich DataGridZeilenbereich::Gebrauchte(double y) const {
    const int32_t plaetze = karte_.Plaetze();
    if (plaetze == 0)
        return {};
    const double unten = y + ausschnitt_.Height;
    const int32_t erste = karte_.IndexBei(y), letzte = karte_.IndexBei(unten);
    const int32_t von = karte_.Platz(erste);
    int32_t bis = karte_.Platz(letzte) + (erste == letzte || karte_.Oben(letzte) < unten);
    bis = std::min(bis, von + std::min(MaxSichtbare, plaetze - von));
    return {karte_.Zeile(std::max(0, von - Puffer)),
            karte_.Zeile(bis - 1 + std::min(Puffer, plaetze - bis)) + 1};
}

/// For which columns there are cells. True when that has changed.
bool DataGridZeilenbereich::BerechneFenster() {
    const Spaltenanordnung& anordnung = grid_.Anordnung;
    const double ganze = anordnung.SpaltenLage(grid_.Columns().Count()), frost = anordnung.FrostBreite();
    const double sichtbar =
        std::isfinite(ausschnitt_.Width) ? std::max(0.0, ausschnitt_.Width - kopfbreite_) : ganze;
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const auto* zelle = eingabe && eingabe->FokusElement()
                            ? eingabe->FokusElement()->Naechstes<DataGridCell>()
                            : nullptr; // in which one types
    std::vector<bool> fenster(grid_.Columns().Count());
    for (int32_t i = 0; i < int32_t(fenster.size()); i++) {
        const double links = anordnung.SpaltenLage(i), rechts = links + anordnung.SpaltenBreite(i);
        const DataGridColumn& spalte = grid_.Columns()[i];
        fenster[i] =
            spalte.IstSichtbar() && (anordnung.IstEingefroren(i) || &spalte == grid_.Bearbeitung.Spalte() ||
                                     (zelle && &spalte == &zelle->Spalte()) ||
                                     (ganze > 0 && rechts >= versatz_.X + frost - Spaltenrand &&
                                      links <= versatz_.X + sichtbar + Spaltenrand));
    }
    fenster_.swap(fenster);
    return fenster != fenster_;
}

/// A field in which one types goes with its item. The row will show another one, which has nothing to do with
/// that.
void DataGridZeilenbereich::LasseVerwaistenFokus() {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    if (!fokus || !Umfasst(fokus) || grid_.Bearbeitung.IstOffen())
        return;
    for (const auto& zeile : zeilen_)
        if (zeile->Umfasst(fokus) && (!grid_.Ansicht.ZeigtZellen(zeile->Index()) ||
                                      !Gleich(grid_.ZeileBei(zeile->Index()), zeile->Inhalt().Element))) {
            grid_.Focus();
            return grid_.Bearbeitung.SetRuht(true);
        }
}

/// Makes just these rows exist. Those that go show others at once.
void DataGridZeilenbereich::Realisiere(Zeilenbereich bereich, Zeilenbereich frische) {
    if (std::exchange(umgestellt_, false))
        LasseVerwaistenFokus();
    const int32_t bearbeitete = grid_.Bearbeitung.IstOffen() ? grid_.Bearbeitung.Zeile() : -1;
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    std::vector<Ref<DataGridRow>> alte = std::exchange(zeilen_, {}), freie;
    std::vector<Ref<DataGridRow>> abseits; // in which one works: they live on, out of sight
    std::erase_if(alte, [&](const Ref<DataGridRow>& zeile) {
        if (zeile->Index() >= bereich.Von && zeile->Index() < bereich.Bis &&
            !karte_.IstVerdeckt(zeile->Index()))
            return false;
        if (zeile->Index() >= 0 &&
            (zeile->Index() == bearbeitete || (eingabe && zeile->Enthaelt(eingabe->FokusElement()))))
            abseits.push_back(zeile);
        else
            freie.push_back(zeile);
        return true;
    });
    size_t naechste = 0;
    auto zeige = [&](int32_t index) {
        const bool besteht = naechste < alte.size() && alte[naechste]->Index() == index;
        Ref<DataGridRow> zeile;
        if (besteht) {
            zeile = alte[naechste++];
        } else if (!freie.empty()) {
            zeile = freie.back();
            freie.pop_back();
        } else {
            zeile = Hole();
        }
        zeilen_.push_back(zeile);
        zeile->Zeige(index, grid_.Ansicht.Angezeigt()->Zustand(index),
                     index >= frische.Von && index < frische.Bis);
        zeile->ZeigeAuswahl();
    };
    Endlich(
        [&] {
            for (int32_t i = bereich.Von; i < std::min(bereich.Bis, grid_.ZaehleZeilen());
                 i = karte_.Zeile(karte_.Platz(i) + 1))
                zeige(i);
        },
        [&] {
            freie.insert(freie.end(), alte.begin() + naechste, alte.end());
            for (const auto& zeile : freie) {
                zeile->Parke();
                if (vorrat_.size() >= MaxVorrat) {
                    RemoveVisualChild(zeile.get());
                    continue;
                }
                zeile->SetVisibility(UI::Visibility::Collapsed);
                vorrat_.push_back(zeile);
            }
            for (const auto& zeile : abseits)
                zeilen_.insert(zeile->Index() < bereich.Von ? zeilen_.begin() : zeilen_.end(), zeile);
        });
}

Ref<DataGridRow> DataGridZeilenbereich::Hole() {
    if (vorrat_.empty()) {
        const auto neue = Neu<DataGridRow>(grid_);
        InsertVisualChild(VisualChildrenCount() - bool(zeilenkoepfe_), neue);
        return neue;
    }
    const Ref<DataGridRow> zeile = vorrat_.back();
    vorrat_.pop_back();
    zeile->SetVisibility(UI::Visibility::Visible);
    return zeile;
}

// Layout ------------------------------------------------------------------------------------------

Size DataGridZeilenbereich::MeasureOverride(Size verfuegbar) {
    grid_.VerarbeiteEingang();
    if (const double hoehe = grid_.ZeilenHoehe(); std::exchange(grundhoehe_, hoehe) != hoehe)
        for (const Ref<DataGridRow>& zeile : zeilen_) // they are asked the same as before
            zeile->InvalidateMeasure();
    ausschnitt_ = {verfuegbar.Width,
                   std::isfinite(verfuegbar.Height) ? verfuegbar.Height : MaxSichtbare * grundhoehe_};
    kopfbreite_ = MissZeilenkoepfe();
    const bool verschieden = SindVerschieden();
    if (!verschieden && std::exchange(kenntHoehen_, false))
        karte_.Leere();
    StimmeKarteAb();
    if (const auto anker = std::exchange(anker_, std::nullopt))
        StelleAn(*anker);
    for (int i = 0; i < MaxBerichtigungen; i++) {
        Anker anker;
        const Zeilenbereich bereich = MissLauf(verschieden, anker);
        if (!verschieden)
            break;
        kenntHoehen_ = true;
        StelleAn(anker);
        ZeigeGewuenschte();
        if (Gebrauchte(versatz_.Y) == bereich)
            break;
    }
    gewuenschte_ = -1;
    ZeigeZeilenkoepfeNeu();
    if (kopfbreite_ > 0)
        zeilenkoepfe_->Measure({kopfbreite_, ausschnitt_.Height});
    const double breite = grid_.Anordnung.SpaltenLage(grid_.Columns().Count()) + kopfbreite_;
    return {std::isfinite(verfuegbar.Width) ? verfuegbar.Width : breite,
            std::min(ausschnitt_.Height, Gesamthoehe() + UnterLeiste())};
}

/// Makes them when they are first wanted. Answers their width.
double DataGridZeilenbereich::MissZeilenkoepfe() {
    const bool zeigt = int(grid_.HeadersVisibility()) & int(DataGridHeadersVisibility::Row);
    if (zeigt && !zeilenkoepfe_) {
        zeilenkoepfe_ = Neu<DataGridZeilenkoepfe>(grid_);
        AddVisualChild(zeilenkoepfe_);
    }
    if (zeilenkoepfe_)
        zeilenkoepfe_->SetVisibility(zeigt ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    return zeigt ? zeilenkoepfe_->Breite() : 0;
}

void DataGridZeilenbereich::ZeigeZeilenkoepfeNeu() {
    if (kopfbreite_ > 0)
        zeilenkoepfe_->ZeigeNeu();
}

Zeilenbereich DataGridZeilenbereich::MissLauf(bool verschieden, Anker& anker) {
    Zeilenbereich bereich, neue = Keine;
    bool neuesFenster = BerechneFenster();
    nochmal_ = true;
    for (int i = 0; i < MaxWiederholungen && std::exchange(nochmal_, false); i++) {
        StimmeKarteAb();
        versatz_.Y = Begrenze(versatz_.Y, 0.0, MaxY());
        anker = MerkeAnker();
        bereich = Gebrauchte(versatz_.Y);
        if (const int32_t zeile = grid_.Bearbeitung.Zeile(); grid_.Bearbeitung.IstOffen())
            grid_.Bearbeitung.SetInSicht(zeile == gewuenschte_ ||
                                         (zeile >= bereich.Von && zeile < bereich.Bis));
        if (const Ref<Zeilenquelle> quelle = grid_.Ansicht.Angezeigt(); quelle && bereich.Bis > bereich.Von)
            Anwendung::Versuche([&] { quelle->Fordere(bereich.Von, bereich.Bis - bereich.Von); });
        neue = {std::min(neue.Von, frische_.Von), std::max(neue.Bis, frische_.Bis)};
        Realisiere(bereich, std::exchange(frische_, Keine));
    }
    const auto erste = std::ranges::lower_bound(zeilen_, neue.Von, {}, &DataGridRow::Index),
               ende = std::ranges::lower_bound(zeilen_, neue.Bis, {}, &DataGridRow::Index);
    grid_.Anordnung.VerteileBreiten(ausschnitt_.Width - kopfbreite_, zeilen_, {erste, std::max(erste, ende)});
    versatz_.X = Begrenze(versatz_.X, 0.0, MaxX());
    neuesFenster |= BerechneFenster();
    const int32_t stand = grid_.Anordnung.Stand();
    const bool neueBreiten = std::exchange(gesehenerStand_, stand) != stand;
    const Size platz{grid_.Anordnung.SpaltenLage(grid_.Columns().Count()),
                     verschieden ? Unendlich : grundhoehe_};
    for (size_t i = 0; i < zeilen_.size(); i++) {
        const Ref<DataGridRow> zeile = zeilen_[i];
        if (neuesFenster && zeile->RealisiereSpalten(true))
            zeile->ZeigeAuswahl();
        if (neueBreiten) {
            zeile->InvalidateMeasure();
            zeile->InvalidateVisual();
        }
        zeile->Measure(platz);
        if (verschieden)
            karte_.Setze(zeile->Index(), zeile->DesiredSize().Height);
    }
    return bereich;
}

Size DataGridZeilenbereich::ArrangeOverride(Size endgueltig) {
    ausschnitt_ = endgueltig;
    Endlich([&] { OrdneAn(); }, [&] { grid_.Pflege.NachZeilenAnordnen(); });
    return endgueltig;
}

void DataGridZeilenbereich::OrdneAn() {
    const double breite = grid_.Anordnung.SpaltenLage(grid_.Columns().Count());
    versatz_.X = Begrenze(versatz_.X, 0.0, MaxX());
    if (auto* kopfzeile = grid_.Kopfzeile())
        kopfzeile->SetzeVersatz(versatz_.X - kopfbreite_, kopfbreite_);
    const double gefuellt = std::max(breite, ausschnitt_.Width - kopfbreite_);
    for (const auto& zeile : zeilen_)
        zeile->Arrange({kopfbreite_ - versatz_.X, karte_.Oben(zeile->Index()) - versatz_.Y, gefuellt,
                        karte_.Hoehe(zeile->Index())});
    if (zeilenkoepfe_)
        zeilenkoepfe_->Arrange({0, 0, kopfbreite_, ausschnitt_.Height});
    ganz_ = {breite + kopfbreite_, Gesamthoehe() + UnterLeiste()};
}

// What becomes of rows and columns ----------------------------------------------------------------

void DataGridZeilenbereich::FolgeZeilen(const Zeilenverbleib& verbleib) {
    if (const int32_t alte = grid_.Bearbeitung.Zeile(); grid_.Bearbeitung.IstOffen())
        if (const int32_t neue = verbleib(alte); neue >= 0) // who types in it sees it stay
            anker_ = {neue, anker_ && anker_->Zeile == alte ? anker_->Rest : versatz_.Y - karte_.Oben(alte)};
    if (gewuenschte_ >= 0)
        gewuenschte_ = verbleib(gewuenschte_);
    for (const auto& zeile : zeilen_)
        zeile->Verlege(verbleib(zeile->Index()));
    std::ranges::stable_sort(zeilen_, {}, &DataGridRow::Index);
}

namespace {

/// What a template shows of the item may have changed without a word. Who types in it goes on undisturbed.
void BindeNeu(UIElement& zelle) {
    auto* platz = Als<ContentPresenter>(&zelle);
    const auto* eingabe = platz ? Eingabe::EingabeVerwaltung::Von(zelle) : nullptr;
    if (const auto* feld = eingabe ? Als<TextBoxBase>(eingabe->FokusElement()) : nullptr;
        feld && !feld->IsReadOnly() && zelle.Umfasst(feld))
        return;
    const Ref<Objekt> item = platz ? platz->Content() : nullptr;
    auto* element =
        item && platz->VisualChildrenCount() ? Als<FrameworkElement>(&platz->GetVisualChild(0)) : nullptr;
    if (!element || element == item || element->DataContext() != item)
        return;
    element->SetDataContext(nullptr);
    element->SetDataContext(item);
}

void BindeNeu(std::span<const Ref<DataGridRow>> zeilen, int32_t von, int32_t anzahl) {
    std::vector<Ref<DataGridCell>> zellen; // a template's code may change rows and columns
    for (const auto& zeile : zeilen)
        if (zeile->Index() >= von && zeile->Index() - von < anzahl)
            zellen.insert(zellen.end(), zeile->Zellen().begin(), zeile->Zellen().end());
    for (const auto& zelle : zellen)
        BindeNeu(zelle->Element());
}

} // namespace

void DataGridZeilenbereich::Aendere(const ZeilenAenderung& aenderung) {
    using enum ZeilenAenderungsArt;
    nochmal_ = true;
    umgestellt_ |= aenderung.Art != Geladen;
    if (aenderung.Art == Neu)
        grid_.Anordnung.VergissGemessene();
    if (aenderung.Art != Ersetzt && aenderung.Art != Geladen)
        VergissHoehen();
    if (aenderung.Art == Geladen) {
        const int64_t bis = int64_t(aenderung.Index) + aenderung.Anzahl;
        frische_ = {std::min(frische_.Von, aenderung.Index),
                    std::max(frische_.Bis, int32_t(std::min<int64_t>(bis, INT32_MAX)))};
    } else {
        frische_ = {0, INT32_MAX};
    }
    // Sorted rows move when their values change. Whoever hears of a template's value may replace the item
    // again.
    if ((aenderung.Art == Geladen || aenderung.Art == Bewegt) && !bindet_)
        Solange(bindet_, [&] {
            BindeNeu(zeilen_, aenderung.Art == Bewegt ? aenderung.Ziel : aenderung.Index, aenderung.Anzahl);
        });
    InvalidateMeasure();
}

void DataGridZeilenbereich::ZeigeZeileNeu(int32_t zeile) {
    grid_.Ansicht.WertGeaendert();
    Aendere({ZeilenAenderungsArt::Geladen, zeile, 1});
    if (const Ref<DataGridRow> da = ZeileMit(zeile))
        da->ZeigeZellen();
}

void DataGridZeilenbereich::ZeichneZeile(int32_t zeile) {
    if (auto* da = ZeileMit(zeile))
        da->InvalidateVisual();
}

void DataGridZeilenbereich::AktualisiereAuswahl() {
    for (size_t i = 0; i < zeilen_.size(); i++)
        Ref(zeilen_[i])->ZeigeAuswahl();
    ZeigeZeilenkoepfeNeu();
}

void DataGridZeilenbereich::ZeichneZeilen() {
    InvalidateVisual();
    for (const auto& zeile : zeilen_)
        zeile->InvalidateVisual();
}
void DataGridZeilenbereich::ZeichneNeu() {
    pinsel_.reset();
    ZeichneZeilen();
}
void DataGridZeilenbereich::OnRessourcenGeaendert() {
    FrameworkElement::OnRessourcenGeaendert();
    ZeichneNeu();
}
void DataGridZeilenbereich::OnThemeChanged(UI::Theme& alt, UI::Theme& neu) {
    FrameworkElement::OnThemeChanged(alt, neu);
    ZeichneNeu();
}

void DataGridZeilenbereich::SpaltenNeuAufbauen(const DataGridColumn* geaenderte) {
    if (const auto* spalte = grid_.Bearbeitung.Spalte();
        spalte && (geaenderte ? spalte->Zeigt(*geaenderte) : spalte->Grid() != &grid_))
        grid_.Bearbeitung.BearbeitenBeenden(false);
    for (const auto* zeilen : {&zeilen_, &vorrat_})
        for (const auto& zeile : *zeilen)
            zeile->StelleZellenUm(geaenderte);
    frische_ = {0, INT32_MAX};
    InvalidateMeasure();
}

} // namespace Tervan::UI::Controls
