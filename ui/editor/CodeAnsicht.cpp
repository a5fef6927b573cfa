/*
 * Lays out, draws and hit-tests the lines of a code editor. Miss brings font, widths and gutter up
 * to date, and what needs measures depends on it having succeeded. Typeset lines are cached in
 * saetze_, sorted by line, and reused while the highlighter's state and colours still match.
 * Changes to text or offset invalidate the measure; arranging then works out the extent, the
 * reachable offset and the rows in view. Lines count the document, rows count what folding leaves
 * of it, and Verborgen converts between the two.
 */
#include "ui/editor/CodeAnsicht.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Zeilenunterlage.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/Schrift.h"
#include "ui/media/schrift/TextFormatierer.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Media::TextLayout;

namespace {

constexpr double Abstand = 4; // between the gutter and the text
constexpr double Markenbreite = 16, Faltbreite = 14;
// Limits both caches, saetze_ and kleine_; a full one is emptied as a whole.
constexpr size_t HoechstensGesetzt = 2048;

} // namespace

void CodeAnsicht::RichteKlasseEin() {
    PointerMovedEvent.RegisterClassHandler(Klasse(), [](CodeAnsicht& ansicht, Eingabe::PointerEventArgs& e) {
        ansicht.zeigerImRand_ = e.PositionIn(ansicht).X < ansicht.randbreite_;
    });
}

UI::Eingabe::Cursor* CodeAnsicht::StandardCursor() const {
    return zeigerImRand_ ? &Eingabe::Cursor::Von(Eingabe::CursorArt::Arrow) : nullptr;
}

void CodeAnsicht::Aufbau() {
    FrameworkElement::Aufbau();
    SetClipToBounds(true);
    AddVisualChild(strich_);
}

const CodeDokument& CodeAnsicht::Dokument() const { return editor_->Document(); }
const CodeVerborgen& CodeAnsicht::Verborgen() const { return editor_->Faltung().Verborgen(); }
int32_t CodeAnsicht::Reihen() const { return Verborgen().Reihen(Dokument().Zeilenzahl()); }

// What has changed ------------------------------------------------------------------------------

void CodeAnsicht::AllesNeu() {
    // Without a font, the next Miss reads it anew and empties both caches; -1 means that no line
    // is provisional.
    vorlaeufig_ = -1;
    saetze_.clear();
    schrift_ = nullptr;
    breitenGelten_ = false;
    Aktualisiere();
}

void CodeAnsicht::Aktualisiere() {
    InvalidateMeasure(); // the viewer around this follows
}

// Settles the line that TippeInLange has only patched: its entry becomes outdated, so that Satz
// highlights it again, and its width is measured exactly.
void CodeAnsicht::HoleNach() {
    if (!IstVorlaeufig())
        return;
    const int32_t zeile = std::exchange(vorlaeufig_, -1);
    for (auto& g : saetze_)
        if (g.Zeile == zeile)
            g.Zustand = -1; // none that a line can have
    if (breitenGelten_)
        breiten_.MissNeu(Dokument(), zeile);
    Aktualisiere();
}

// Patches the typeset text of a very long line instead of setting it anew, and leaves colours and
// exact width to HoleNach. When it answers false, nothing has changed and the caller has to take
// the full way.
bool CodeAnsicht::TippeInLange(const CodeAenderung& a) {
    constexpr int32_t lang = 32'768;
    // Only one line can be provisional at a time, so an edit in another one is refused until
    // HoleNach has run.
    if (a.ZeilenDelta != 0 || !breitenGelten_ || !editor_->IsFocused() ||
        (IstVorlaeufig() && vorlaeufig_ != a.ErsteZeile))
        return false;
    const int32_t zeile = a.ErsteZeile, anfang = Dokument().Anfang(zeile);
    auto hier = std::ranges::lower_bound(saetze_, zeile, {}, &Gesetzt::Zeile);
    if (hier == saetze_.end() || hier->Zeile != zeile)
        return false;
    // The document already has the new text, the typeset line still the old one. If 1 character of
    // 40000 gave way to 3, the line must now have 40002; any other length means that the two don't
    // belong together.
    const int32_t laenge = hier->Satz->Laenge();
    const bool imText = a.Von + a.AltLaenge <= anfang + laenge &&
                        Dokument().ZeilenEnde(zeile) - anfang == laenge + a.NeuLaenge - a.AltLaenge;
    if (laenge < lang || a.NeuLaenge >= lang || !imText)
        return false;
    hier->Satz = Neu<CodeZeilenSatz>(*hier->Satz, a.Von - anfang, a.AltLaenge,
                                     Dokument().Text(a.Von, a.Von + a.NeuLaenge));
    breiten_.FolgeUngefaehr(a);
    vorlaeufig_ = zeile;
    return true;
}

void CodeAnsicht::TextGeaendert(const CodeAenderung& aenderung) {
    if (TippeInLange(aenderung))
        return Aktualisiere();
    // vorlaeufig_ is a line number from before the change, so it must be settled while the entries
    // still have their old numbers.
    HoleNach();
    const Zeilentausch tausch(Dokument(), aenderung);
    auto ab = std::ranges::lower_bound(saetze_, tausch.Von, {}, &Gesetzt::Zeile);
    auto bis = std::ranges::lower_bound(saetze_, tausch.AltBis, {}, &Gesetzt::Zeile);
    for (auto dahinter = saetze_.erase(ab, bis); dahinter != saetze_.end(); ++dahinter)
        dahinter->Zeile += aenderung.ZeilenDelta;
    if (breitenGelten_)
        breiten_.Folge(Dokument(), aenderung);
    Aktualisiere();
}

void CodeAnsicht::ZeigeCaret(bool sichtbar) { strich_->Zeige(sichtbar); }

// Measures --------------------------------------------------------------------------------------

/// False without a font.
bool CodeAnsicht::Miss() {
    if (!editor_)
        return false;
    // Everything typeset depends on the font, so both caches go with it.
    if (!schrift_) {
        schrift_ = std::make_shared<Codeschrift>(Codeschrift::Lies(*editor_, editor_->TabSize()));
        saetze_.clear();
        kleine_.clear();
    }
    if (!breitenGelten_) {
        breiten_.Baue(Dokument(), editor_->TabSize());
        breitenGelten_ = true;
    }
    // At least two digits, so that the gutter has the same width for 9 lines as for 99; it widens
    // at 100.
    const size_t ziffern = std::max<size_t>(2, std::to_string(Dokument().Zeilenzahl()).size());
    const double nummern = editor_->ShowLineNumbers()
                               ? double(ziffern) * schrift_->BreiteM + 2 * CodeZeilenBild::Nummernabstand
                               : 8;
    faltbreite_ = CodeFaltung::Kennt(editor_->Language()) ? Faltbreite : 0;
    markenbreite_ = editor_->ShowGlyphMargin() ? Markenbreite : 0;
    randbreite_ = markenbreite_ + nummern + faltbreite_;
    return schrift_->Zeilenhoehe > 0;
}

double CodeAnsicht::Zeilenhoehe() { return Miss() ? schrift_->Zeilenhoehe : 0; }
double CodeAnsicht::ZeilenY(int32_t zeile) { return Verborgen().ReiheVon(zeile) * Zeilenhoehe(); }
// In coordinates of the view. With a gutter of 50 and an offset of 10 the text begins at 44,
// partly under the gutter.
double CodeAnsicht::Textanfang() const { return randbreite_ + Abstand - offset_.X; }

// Needs the font, so Miss must have succeeded before.
Size CodeAnsicht::Ganz() const {
    const double breite = randbreite_ + Abstand + (breiten_.Groesste() + 2) * schrift_->BreiteM;
    return {breite, Reihen() * schrift_->Zeilenhoehe + Verdeckt(breite)};
}

/// A scroll bar lies over the bottom of the view; the last line can be scrolled out from under it.
double CodeAnsicht::Verdeckt(double breite) const {
    constexpr double leiste = 12;
    // The bar counts only if the text is wider than the view, and the view higher than 48.
    return breite > sicht_.Width && sicht_.Height > 4 * leiste ? leiste : 0;
}

Point CodeAnsicht::Erreichbar(Point ziel) const {
    // NaN is unequal to itself, so a coordinate that is NaN keeps the present offset of its axis.
    // If everything fits into the view, the upper limit is 0.
    return {
        Begrenze(ziel.X == ziel.X ? ziel.X : offset_.X, 0.0, std::max(0.0, ganz_.Width - sicht_.Width)),
        Begrenze(ziel.Y == ziel.Y ? ziel.Y : offset_.Y, 0.0, std::max(0.0, ganz_.Height - sicht_.Height))};
}

void CodeAnsicht::SetOffset(Point offset) {
    PruefeZugriff();
    // Limiting comes before comparing, so scrolling on at the end neither lays out again nor tells
    // the editor.
    offset = Erreichbar(offset);
    if (offset == offset_)
        return;
    offset_ = offset;
    Aktualisiere();
    if (editor_)
        editor_->Gerollt();
}

// Null only if Miss fails; callers that have checked this may use the result directly.
Ref<CodeZeilenSatz> CodeAnsicht::Satz(int32_t zeile) {
    if (!Miss())
        return nullptr;
    auto hier = std::ranges::lower_bound(saetze_, zeile, {}, &Gesetzt::Zeile);
    const bool da = hier != saetze_.end() && hier->Zeile == zeile;
    // From the provisional line on, the old entries are returned unchecked. Checking them would
    // ask for the highlighter's state, which depends on the long line that is yet to be caught up
    // with.
    if (da && IstVorlaeufig() && zeile >= vorlaeufig_)
        return hier->Satz;
    auto& hervorhebung = editor_->Hervorhebung();
    // An edit further up can change the state before this line without touching its text, so
    // entries that were kept are compared too.
    const int32_t zustand = hervorhebung.ZustandVor(Dokument(), zeile);
    std::u16string farben = hervorhebung.Farbschluessel(Dokument(), zeile);
    if (da && hier->Zustand == zustand && hier->Farben == farben)
        return hier->Satz;
    std::vector<CodeAbschnitt> abschnitte;
    hervorhebung.Abschnitte(Dokument(), zeile, abschnitte);
    // If the line is typeset already, only its sections are exchanged; its text is still right,
    // since TextGeaendert removes or patches what was edited.
    Gesetzt neu{zeile, zustand, std::move(farben),
                da ? Neu<CodeZeilenSatz>(*hier->Satz, std::move(abschnitte))
                   : Neu<CodeZeilenSatz>(Dokument().Zeile(zeile), std::move(abschnitte), schrift_)};
    // Taken before neu is moved from, which would leave its Satz empty.
    auto satz = neu.Satz;
    if (da) {
        *hier = std::move(neu);
    } else if (saetze_.size() < HoechstensGesetzt) {
        saetze_.insert(hier, std::move(neu));
    } else {
        // This invalidates hier; a single entry is sorted in any case.
        saetze_.clear();
        saetze_.push_back(std::move(neu));
    }
    return satz;
}

// The key is the text alone, which works only because Miss empties kleine_ whenever the font is
// read anew.
Ref<TextLayout> CodeAnsicht::Layout(const std::u16string& text) {
    if (kleine_.size() >= HoechstensGesetzt)
        kleine_.clear();
    auto& layout = kleine_[text];
    if (!layout)
        layout = Media::TextFormatierer{schrift_->Bibliothek}.Formatiere(
            text, schrift_->Schrift, schrift_->Groesse, Unendlich, Media::TextAusrichtung::Anfang);
    return layout;
}

// Places ----------------------------------------------------------------------------------------

double CodeAnsicht::ZeichenX(int32_t zeile, int32_t spalte) {
    const auto satz = Satz(zeile);
    return satz ? Textanfang() + satz->CaretX(spalte) : 0;
}

Rect CodeAnsicht::Zeichenplatz(int32_t zeile, int32_t spalte) {
    const auto satz = Satz(zeile);
    if (!satz)
        return {};
    // At the end of the line there is no character and thus no stretch; the place then has no
    // width and lies at the caret.
    const auto strecken = satz->Strecken(spalte, std::min(spalte + 1, satz->Laenge()));
    const double x = satz->CaretX(spalte);
    const auto [links, rechts] = strecken.empty() ? std::pair(x, x) : strecken[0];
    return {Textanfang() + links, ZeilenY(zeile) - offset_.Y, rechts - links, schrift_->Zeilenhoehe};
}

// Counts from the start of the text, unlike ZeichenX, which adds Textanfang. Behind the end, each
// column is as wide as a space: in a line of 10 columns, column 13 lies 3 spaces behind it.
double CodeAnsicht::XBeiSicht(int32_t zeile, int32_t sichtSpalte) {
    const auto satz = Satz(zeile);
    if (!satz)
        return 0;
    const int32_t laenge = Dokument().SichtSpalte(zeile, satz->Laenge(), editor_->TabSize());
    if (sichtSpalte > laenge)
        return satz->Breite() + (sichtSpalte - laenge) * schrift_->BreiteLeer;
    return satz->CaretX(Dokument().ZeichenBeiSichtSpalte(zeile, sichtSpalte, editor_->TabSize()));
}

Rect CodeAnsicht::CaretRechteck() {
    if (!Miss())
        return {};
    const auto [zeile, spalte] = Dokument().Position(Dokument().Puffer().Caret());
    const auto& block = editor_->ColumnSelection();
    const double x = block ? Textanfang() + XBeiSicht(zeile, block->Caret.Spalte) : ZeichenX(zeile, spalte);
    // An empty rectangle hides the caret when it is scrolled under the gutter or its line is
    // folded away.
    if (x < randbreite_ || Verborgen().Enthaelt(zeile))
        return {};
    return {x - 1, ZeilenY(zeile) - offset_.Y, 2, schrift_->Zeilenhoehe};
}

// Above the text, or without a font, this is -1, and below it Reihen(), so callers must test both
// ends. With rows of 20 and an offset of 50, a y of 15 gives 65 / 20, which is row 3.
int32_t CodeAnsicht::ReiheBei(double y) {
    const double hoehe = Zeilenhoehe();
    return hoehe > 0 ? Begrenze(GanzInt(std::floor((y + offset_.Y) / hoehe)), -1, Reihen()) : -1;
}

CodeAnsicht::Treffer CodeAnsicht::IndexBei(Point ort) { return Triff(ort, &CodeZeilenSatz::SpalteBei); }
CodeAnsicht::Treffer CodeAnsicht::ZeichenBei(Point ort) { return Triff(ort, &CodeZeilenSatz::ZeichenBei); }

CodeAnsicht::Treffer CodeAnsicht::Triff(Point ort, int32_t (CodeZeilenSatz::*spalteBei)(double x) const) {
    const int32_t reihe = ReiheBei(ort.Y);
    if (reihe < 0)
        return {0, false, true};
    if (reihe == Reihen())
        return {Dokument().Laenge(), false, true};
    const int32_t zeile = Verborgen().ZeileVon(reihe);
    // Not null: a row of 0 or more means that Miss has succeeded.
    const auto satz = Satz(zeile);
    const double x = ort.X - Textanfang();
    // The last two values are separate comparisons, whatever the spacing suggests: whether the
    // place is in the gutter, and whether it is more than a space behind the line.
    return {Dokument().Index({zeile, (*satz.*spalteBei)(x)}),
            ort.X<randbreite_, x> satz->Breite() + schrift_->BreiteLeer}; // what is missing there has a mark
}

Textstelle CodeAnsicht::SpalteBei(Point ort) {
    const int32_t zeile = Verborgen().ZeileVon(Begrenze(ReiheBei(ort.Y), 0, Reihen() - 1));
    const auto satz = Satz(zeile);
    if (!satz)
        return {zeile, 0};
    const double x = std::max(0.0, ort.X - Textanfang());
    const int32_t tabSize = editor_->TabSize();
    if (x <= satz->Breite())
        return {zeile, Dokument().SichtSpalte(zeile, satz->SpalteBei(x), tabSize)};
    // Columns go on behind the text: with spaces of 8, a place 21 behind the end is 3 columns
    // further.
    return {zeile, Dokument().SichtSpalte(zeile, satz->Laenge(), tabSize) +
                       GanzInt(RundeGerade((x - satz->Breite()) / schrift_->BreiteLeer))};
}

bool CodeAnsicht::IstImBlock(Point ort, const CodeBlock& block) {
    const int32_t reihe = ReiheBei(ort.Y);
    if (reihe < 0 || reihe == Reihen())
        return false;
    const int32_t zeile = Verborgen().ZeileVon(reihe);
    const double x = ort.X - Textanfang();
    // The right edge is excluded, so a block without width contains no place.
    return block.ErsteZeile() <= zeile && zeile <= block.LetzteZeile() &&
           XBeiSicht(zeile, block.Links()) <= x && x < XBeiSicht(zeile, block.Rechts());
}

int32_t CodeAnsicht::MarkenrandBei(Point ort) {
    const int32_t reihe = ReiheBei(ort.Y);
    const bool darin = reihe >= 0 && reihe < Reihen() && ort.X >= 0 && ort.X < markenbreite_;
    return darin ? Verborgen().ZeileVon(reihe) : -1;
}

int32_t CodeAnsicht::FaltmarkeBei(Point ort) {
    const int32_t reihe = ReiheBei(ort.Y);
    // The fold marks take the right end of the gutter: with a gutter of 60 and 14 for the marks,
    // from 46 up to but not including 60.
    if (reihe < 0 || reihe == Reihen() || ort.X < randbreite_ - faltbreite_ || ort.X >= randbreite_)
        return -1;
    const int32_t zeile = Verborgen().ZeileVon(reihe);
    return editor_->Faltung().IstKopf(zeile) ? zeile : -1;
}

void CodeAnsicht::BringeInsBild(int32_t zeile, int32_t spalte) {
    if (!Miss() || sicht_.Height <= 0)
        return;
    Point ziel = offset_;
    const double y = ZeilenY(zeile), hoehe = schrift_->Zeilenhoehe;
    // Vertically it scrolls no further than needed: with rows of 20, a visible height of 200 and
    // an offset of 50, a line at 300 leads to 120.
    if (y < ziel.Y)
        ziel.Y = y;
    else if (const double sichtbar = sicht_.Height - Verdeckt(ganz_.Width); y + hoehe > ziel.Y + sichtbar)
        ziel.Y = y + hoehe - sichtbar;

    const double x = Satz(zeile)->CaretX(spalte);
    const double breite = std::max(0.0, sicht_.Width - randbreite_ - Abstand);
    // Sideways some room is left, so that not every further character scrolls. With a width of 400
    // and a BreiteM of 10 it is 80: from offset 0, an x of 500 leads to 180.
    const double luft = std::min(breite / 4, 8 * schrift_->BreiteM);
    if (x < ziel.X)
        ziel.X = x - luft;
    else if (x > ziel.X + breite - schrift_->BreiteM)
        ziel.X = x - breite + luft;

    const Size ganz = Ganz();
    // SetOffset limits to ganz_, which may date from before the last edit, so it must grow first.
    // x is included because the measured widths can fall short of the typeset line.
    ganz_ = {std::max({ganz_.Width, ganz.Width, randbreite_ + Abstand + x + luft}), ganz.Height};
    SetOffset(ziel);
}

// Layout ----------------------------------------------------------------------------------------

Size CodeAnsicht::MeasureOverride(Size verfuegbar) {
    // Font and size come from above, and tell only that all must be measured.
    if (editor_ && schrift_ && !schrift_->GiltFuer(*editor_))
        schrift_ = nullptr;
    strich_->Measure(verfuegbar);
    return {AlsLaenge(verfuegbar.Width), AlsLaenge(verfuegbar.Height)};
}

Size CodeAnsicht::ArrangeOverride(Size endgueltig) {
    sicht_ = endgueltig;
    if (!Miss())
        return endgueltig;
    // The order matters: the extent needs sicht_ and the font, the offset needs the extent, and
    // the rows need both as well as the colours.
    ganz_ = Ganz();
    offset_ = Erreichbar(offset_);
    auto farben = Codefarben::Von(*editor_);
    // Compared by value, so that rows keep the same shared colours until one really differs.
    if (!farben_ || *farben_ != farben) {
        farben_ = std::make_shared<Codefarben>(std::move(farben));
        strich_->SetzeFarbe(farben_->Text[0]);
        InvalidateVisual();
    }
    OrdneReihen();
    strich_->Arrange(CaretRechteck());
    return endgueltig;
}

/// A row keeps its picture while it scrolls through the view.
void CodeAnsicht::OrdneReihen() {
    const double hoehe = schrift_->Zeilenhoehe;
    const int32_t letzte = Reihen() - 1;
    // With rows of 20, an offset of 50 and a height of 100, rows 2 to 7 are in view, both ends
    // cut. These are 6, hence the additional picture in anzahl.
    const int32_t von = Begrenze(GanzInt(std::floor(offset_.Y / hoehe)), 0, letzte);
    const int32_t bis = Begrenze(GanzInt(std::ceil((offset_.Y + sicht_.Height) / hoehe)) - 1, von, letzte);
    erste_ = Verborgen().ZeileVon(von);
    letzte_ = Verborgen().ZeileVon(bis);

    constexpr double hoechstens = 4096; // no screen shows more, whatever height the view is given
    const auto anzahl = size_t(std::min(std::ceil(sicht_.Height / hoehe) + 1, hoechstens));
    while (bilder_.size() > anzahl) {
        RemoveVisualChild(bilder_.back().get());
        bilder_.pop_back();
    }
    while (bilder_.size() < anzahl) {
        bilder_.push_back(Neu<CodeZeilenBild>());
        // Inserting at the front keeps strich_ behind all rows in the order of children.
        InsertVisualChild(0, bilder_.back());
    }
    // The offset is rounded once rather than for each row, so the distances between rows stay
    // equal while scrolling.
    const double oben = AufPixel(offset_.Y, Skalierung()), verdeckt = Verdeckt(ganz_.Width);
    for (int32_t reihe = von; reihe < von + int32_t(anzahl); reihe++) {
        // Consecutive rows get different pictures. With 6 of them, scrolling from rows 2 to 7 on
        // to 3 to 8 gives row 8 the picture that row 2 has left, and the others keep theirs.
        auto& bild = *bilder_[size_t(reihe) % anzahl];
        const double y = reihe * hoehe - oben;
        // In a view of 100 with 12 covered, a row of 20 at 80 shows only its upper 8.
        const double sichtbar = verdeckt > 0 ? Begrenze(sicht_.Height - verdeckt - y, 0.0, hoehe) : hoehe;
        bild.SetClipToBounds(sichtbar < hoehe); // no text behind the scroll bar
        bild.SetzeLage({0, y, sicht_.Width, sichtbar});
        // Pictures behind the last row are given an empty one, or they would go on showing old
        // text.
        bild.Zeige(reihe <= bis ? Reihe(Verborgen().ZeileVon(reihe)) : CodeReihe());
    }
}

CodeReihe CodeAnsicht::Reihe(int32_t zeile) {
    CodeReihe reihe{.Satz = Satz(zeile),
                    .Farben = farben_,
                    .Textanfang = Textanfang(),
                    .Randbreite = randbreite_,
                    .Faltrand = faltbreite_};
    Zeilenunterlage(*editor_, zeile, *reihe.Satz, reihe.Flaechen).Lege();
    reihe.Schwerste = editor_->Befunde().Schwerste(Dokument().Anfang(zeile), Dokument().ZeilenEnde(zeile));
    if (markenbreite_ > 0)
        for (auto& marke : editor_->LineMarkers())
            if (marke.Zeile == zeile)
                reihe.Marken.push_back(marke.Art);
    // Kinds from Ausfuehrung on go last, whatever order the editor lists them in; otherwise the
    // order stays.
    std::ranges::stable_partition(reihe.Marken, [](auto art) { return art < CodeMarkenArt::Ausfuehrung; });
    if (editor_->ShowLineNumbers()) {
        const auto nummer = std::to_string(zeile + 1);
        reihe.Nummer = Layout({nummer.begin(), nummer.end()});
    }
    if (faltbreite_ > 0 && editor_->Faltung().IstKopf(zeile)) {
        const bool zu = editor_->Faltung().IstGefaltet(zeile);
        reihe.Falte = zu ? CodeReihe::Falte::Zu : CodeReihe::Falte::Offen;
        if (zu)
            reihe.Auslassung = Layout(u"...");
    }
    return reihe;
}

void CodeAnsicht::OnRender(Media::DrawingContext& ziel) {
    const bool hatRand =
        editor_ && (editor_->ShowLineNumbers() || editor_->ShowGlyphMargin() || faltbreite_ > 0);
    // Only the background of the gutter is drawn here, the rows being children of their own.
    // farben_ is null until the first arrangement with a font.
    if (farben_ && hatRand)
        ziel.DrawRectangle(farben_->Rand, nullptr, {0, 0, randbreite_, Lage().Height});
}

} // namespace Tervan::UI::Controls
