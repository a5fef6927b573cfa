/*
 * Lets the text of a text block be selected and copied by mouse, finger, keyboard, menu and
 * automation. All of these end in `Waehle`, which sets the two ends together and reports once;
 * `SelectionStart` is the fixed end and `SelectionEnd` the one that moves, so it may lie before
 * the start. `text_` is the text as last seen: `PruefeText` compares it with the current one and
 * fits the selection to a new text. `OnRender` draws the selection as a ground and the text over
 * it in two clipped parts.
 */
#include "ui/controls/textfelder/SelectableTextBlock.h"

#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Automation::Peers {

// Offers the block to automation as text that can be read and selected but not set. Lengths and
// positions are in UTF-16 units.
class SelectableTextBlockAutomationPeer final : public UIElementAutomationPeer,
                                                public Provider::ITextProvider,
                                                public Provider::IValueProvider {
    TERVAN_KLASSE(SelectableTextBlockAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    Objekt* GetPattern(PatternInterface muster) override {
        const bool eigenes = muster == PatternInterface::Text || muster == PatternInterface::Value;
        return eigenes ? this : UIElementAutomationPeer::GetPattern(muster);
    }
    std::u16string ValueText() const override { return Block().Inhalt(); }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(u"Der Text lässt sich nur lesen.");
    }
    int32_t TextLength() const override { return int32_t(Block().Inhalt().size()); }
    int32_t SelectionStart() const override {
        // Automation wants the smaller end and a length that is not negative, while the block may
        // hold its ends in reverse: 9 and 5 become start 5 and length 4.
        return std::min(Block().SelectionStart(), Block().SelectionEnd());
    }
    int32_t SelectionLength() const override {
        return std::abs(Block().SelectionEnd() - Block().SelectionStart());
    }
    // The end that moves plays the part of the caret.
    int32_t CaretIndex() const override { return Block().SelectionEnd(); }
    void Select(int32_t start, int32_t laenge) override { Block().Select(start, laenge); }
    Media::Rect GetCharacterBounds(int32_t index) const override { return Block().ZeichenRechteck(index); }

private:
    Controls::SelectableTextBlock& Block() const {
        return static_cast<Controls::SelectableTextBlock&>(Owner());
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Pinsel = Ref<Media::Brush>;

namespace {

const Themes::Farbwert flaeche{SelectableTextBlock::Flaeche, Themes::Farben::Akzent};
const Themes::Farbwert ohneFokus{SelectableTextBlock::FlaecheOhneFokus, Themes::Farben::Akzent};
const Themes::Farbwert textfarbe{SelectableTextBlock::Textfarbe, Themes::Farben::TextAufAkzent};

thread_local int64_t schritte = 0; // of searches for words; nobody asks for them

} // namespace

// Both ends are brought to borders of characters, the start back to the beginning of its character
// and the end forward to the close of it.
TERVAN_DEFINIERE(SelectableTextBlock, SelectionStartProperty,
                 .Changed = &SelectableTextBlock::AuswahlGeaendert,
                 .Coerce = &SelectableTextBlock::BegrenzterAnfang);
TERVAN_DEFINIERE(SelectableTextBlock, SelectionEndProperty, .Changed = &SelectableTextBlock::AuswahlGeaendert,
                 .Coerce = &SelectableTextBlock::BegrenztesEnde);
TERVAN_DEFINIERE(SelectableTextBlock, SelectionBrushProperty,
                 .Changed = &SelectableTextBlock::ZeichnungGeaendert);
TERVAN_DEFINIERE(SelectableTextBlock, SelectionForegroundBrushProperty,
                 .Changed = &SelectableTextBlock::ZeichnungGeaendert);
const RoutedEvent<RoutedEventArgs> SelectableTextBlock::CopyingToClipboardEvent{
    Klasse(), u"CopyingToClipboard", RoutingStrategy::Bubble};

void SelectableTextBlock::RichteKlasseEin() {
    // Without the focus the block would get no keys.
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::FangVerloren);
    LostFocusEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::FokusVerloren);
    KeyDownEvent.RegisterClassHandler(Klasse(), &SelectableTextBlock::BeiTaste);
}

void SelectableTextBlock::Aufbau() {
    TextBlock::Aufbau();
    HoereMit();
    kopieren_ = Neu<MenuItem>();
    // The menu and its two items are made once for each block; `OnRender` and `FokusVerloren` use
    // `menue_` without asking whether it exists.
    kopieren_->AddHandler(MenuItem::ClickEvent, {this, &SelectableTextBlock::KopierenGewaehlt});
    alles_ = Neu<MenuItem>();
    alles_->AddHandler(MenuItem::ClickEvent, {this, &SelectableTextBlock::AllesGewaehlt});
    menue_ = Neu<ContextMenu>();
    menue_->Items().Add(kopieren_);
    menue_->Items().Add(alles_);
    menue_->Opened += {this, &SelectableTextBlock::MenueOffen};
    Beschrifte();
    ContextMenuService::SetContextMenu(*this, menue_);
}

UI::Eingabe::Cursor* SelectableTextBlock::StandardCursor() const {
    return &Eingabe::Cursor::Von(Eingabe::CursorArt::IBeam);
}

Ref<UI::Automation::Peers::AutomationPeer> SelectableTextBlock::OnCreateAutomationPeer() {
    return Neu<UI::Automation::Peers::SelectableTextBlockAutomationPeer>(*this);
}

// Selection ---------------------------------------------------------------------------------------

int32_t SelectableTextBlock::BegrenzterAnfang(int32_t ort) {
    const std::u16string text = Inhalt();
    ort = std::clamp(ort, 0, int32_t(text.size()));
    // Asking for the border before `ort + 1` leaves a position on a border as it is and takes one
    // inside a character back to its beginning. With a surrogate pair at 3 and 4, both positions
    // give 3. The end of the text is left out, since one further would lie behind it.
    return ort == int32_t(text.size()) ? ort : Wortgrenzen::VorigeGrenze(text, ort + 1, schritte);
}

int32_t SelectableTextBlock::BegrenztesEnde(int32_t ort) {
    const int32_t anfang = BegrenzterAnfang(ort);
    // If the position lay inside a character, the end goes to the next border: 4 within a pair at
    // 3 and 4 gives 5. The minimum is for positions behind the text, where `anfang` is already its
    // length.
    return anfang < ort ? std::min(Wortgrenzen::NaechsteGrenze(Inhalt(), anfang), int32_t(Inhalt().size()))
                        : anfang;
}

Textbereich SelectableTextBlock::Bereich() const {
    const int32_t laenge = int32_t(text_.size());
    // The braces matter: this form of `minmax` returns values, whereas the one with two arguments
    // would return references to temporaries. The limit is the length of `text_`, because that is
    // what the range is used to cut from.
    const auto [von, bis] = std::minmax({SelectionStart(), SelectionEnd()});
    return {std::min(von, laenge), std::min(bis, laenge)};
}

void SelectableTextBlock::AuswahlGeaendert() {
    constexpr int hoechstens = 16; // deeper, handlers only answer each other
    // Notes the change in any case. While `Waehle` is at work it stops there, and `Waehle` raises
    // the event afterwards for both ends together.
    gewaehlt_ = true;
    InvalidateVisual();
    if (waehlt_ || meldungen_ >= hoechstens)
        return;
    gewaehlt_ = false;
    // Counts how deep handlers have nested: one that changes the selection comes back here before
    // the outer call is done. At 16 no further event is raised.
    meldungen_++;
    Endlich([&] { SelectionChanged(*this); }, [&] { meldungen_--; });
}

/// Both ends change as one.
void SelectableTextBlock::Waehle(int32_t start, int32_t ende) {
    // A call from within another one only sets the ends; the outer call makes the report.
    if (std::exchange(waehlt_, true)) {
        SetSelectionStart(start);
        return SetSelectionEnd(ende);
    }
    gewaehlt_ = false;
    Endlich(
        [&] {
            SetSelectionStart(start);
            SetSelectionEnd(ende);
        },
        [&] { waehlt_ = false; });
    // Asked after `waehlt_` has been taken back, as the event would otherwise be held up again. If
    // neither end changed, there is no event.
    if (gewaehlt_)
        AuswahlGeaendert();
}

void SelectableTextBlock::Select(int32_t start, int32_t laenge) {
    // The sum could exceed 32 bits, as with start 1 and the largest length; it is formed in 64
    // bits and cut to the largest value, which the limits of the property then bring to the end of
    // the text. A negative length counts as 0.
    const int64_t ende = int64_t(start) + std::max(laenge, 0);
    Waehle(start, int32_t(std::min<int64_t>(ende, std::numeric_limits<int32_t>::max())));
}

void SelectableTextBlock::SelectAll() { Waehle(0, int32_t(Inhalt().size())); }

/// Other text may be shorter, or have its characters elsewhere.
void SelectableTextBlock::PruefeText() {
    std::u16string text = Inhalt();
    if (text == text_)
        return;
    std::optional<int32_t> start, ende;
    // Against an empty text, ends set earlier were limited to 0. The local values still tell what
    // was asked for, so a start of 3 set before the text takes effect once the text is there.
    if (text_.empty()) { // what was named before the text counts now
        start = TryReadLocalValue(SelectionStartProperty);
        ende = TryReadLocalValue(SelectionEndProperty);
    }
    // Stored before the selection changes: handlers then work with the new text, and a further
    // call from them finds nothing to do.
    text_ = std::move(text);
    Waehle(BegrenzterAnfang(start.value_or(SelectionStart())), BegrenztesEnde(ende.value_or(SelectionEnd())));
}

void SelectableTextBlock::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    TextBlock::EigenschaftGeaendert(eigenschaft);
    // Text that changes in another way is noticed at measuring, arranging or copying, where
    // `PruefeText` is called as well.
    if (&eigenschaft == &TextProperty)
        PruefeText();
}

bool SelectableTextBlock::Copy() {
    if (!CanCopy())
        return false;
    // Raised before the clipboard is touched. A handler that sets `Handled` prevents the copying,
    // and the result is then false.
    RoutedEventArgs e(CopyingToClipboardEvent);
    RaiseEvent(e);
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (e.Handled || !eingabe || !eingabe->Zwischenablage)
        return false;
    // Handlers may have changed the text or the selection, so the text is checked again and the
    // range is read only now; it may have become empty.
    PruefeText();
    const auto [von, bis] = Bereich();
    if (von == bis)
        return false;
    try {
        return eingabe->Zwischenablage->SchreibeText(
            std::u16string_view(text_).substr(size_t(von), size_t(bis - von)));
    } catch (...) {
        // An error of the clipboard goes to the application; it is thrown on only when nobody
        // there takes it.
        if (!Anwendung::MeldeAusnahme(std::current_exception()))
            throw;
        return false;
    }
}

// Layout and drawing ------------------------------------------------------------------------------------

Size SelectableTextBlock::MeasureOverride(Size verfuegbar) {
    const Size groesse = TextBlock::MeasureOverride(verfuegbar);
    // Setting the text anew is not the sole way it changes, so each measuring compares it.
    PruefeText();
    return groesse;
}

Size SelectableTextBlock::ArrangeOverride(Size endgueltig) {
    const Size groesse = TextBlock::ArrangeOverride(endgueltig);
    PruefeText(); // it may have been cut to its place
    return groesse;
}

void SelectableTextBlock::OnRender(Media::DrawingContext& zeichnung) {
    std::vector<Rect> flaechen;
    const auto [von, bis] = Bereich();
    // A selection can run over several lines and then gives several rectangles.
    if (Layout() && von < bis)
        Layout()->Auswahl(von, bis, flaechen);
    if (flaechen.empty())
        return TextBlock::OnRender(zeichnung);

    static const Pinsel blau = Neu<Media::SolidColorBrush>(Media::Color{255, 0x00, 0x78, 0xD4});
    // A brush set on the block comes first, then the one of the theme, then the fallback.
    auto suche = [this](const Pinsel& eigener, auto& schluessel, const Pinsel& sonst) {
        return eigener ? eigener : TryFindResource(schluessel).value_or(sonst);
    };
    // While the menu is open the selection keeps the look it has with the focus, as it is what the
    // menu acts on.
    const bool aktiv = IsFocused() || menue_->IsOpen();
    const Pinsel grund = suche(SelectionBrush(), aktiv ? Flaeche : FlaecheOhneFokus, blau);
    // May be null; then the text keeps its own colours and is drawn once over the ground.
    const Pinsel schrift = suche(SelectionForegroundBrush(), Textfarbe, nullptr);

    // `innen` becomes the selection, `aussen` everything but it: with the even-odd rule a point in
    // a selected rectangle is enclosed twice in `aussen`, by the whole area and by the rectangle,
    // and so falls out. This counts on rectangles that do not overlap.
    Media::PathBuilder innen, aussen;
    const Rect alles = Zeichenbereich();
    auto fuege = [](Media::PathBuilder& pfad, const Rect& r) {
        pfad.MoveTo(r.X, r.Y)
            .LineTo(r.Right(), r.Y)
            .LineTo(r.Right(), r.Bottom())
            .LineTo(r.X, r.Bottom())
            .Close();
    };
    fuege(aussen, alles);
    for (const Rect& r : flaechen) {
        fuege(innen, r);
        fuege(aussen, r);
    }
    const auto auswahl = innen.Build(Media::FillRule::EvenOdd);
    // The ground has to be drawn before the text, or it would cover it.
    zeichnung.DrawGeometry(grund, nullptr, auswahl);
    if (!schrift)
        return TextBlock::OnRender(zeichnung);
    // First the usual text outside the selection, then the same layout in the selection's colour
    // inside it. A letter that is cut by the edge gets both colours. Each `PushClip` needs its
    // `Pop`, or the clip would hold for the next part too.
    zeichnung.PushClip(aussen.Build(Media::FillRule::EvenOdd));
    TextBlock::OnRender(zeichnung);
    zeichnung.Pop();
    zeichnung.PushClip(auswahl);
    Media::TextZeichner::DrawTextLayout(zeichnung, schrift, *Layout(), {});
    zeichnung.Pop();
}

Rect SelectableTextBlock::ZeichenRechteck(int32_t index) const {
    const std::u16string text = Inhalt();
    if (!Layout() || text.empty())
        return {};
    // An index at or behind the end gives the last unit, a negative one the first.
    index = std::clamp(index, 0, int32_t(text.size()) - 1);
    // The width is the distance between the carets before and after the character. In text from
    // right to left the second lies further left: 30 and 22 give X 22 and width 8. If the second
    // is on another line, as after a line break, the width is 1 at the first caret.
    const Rect a = Layout()->Caret(index), b = Layout()->Caret(Wortgrenzen::NaechsteGrenze(text, index));
    const bool nebeneinander = a.Y == b.Y;
    return {nebeneinander ? std::min(a.X, b.X) : a.X, a.Y,
            std::max(1.0, nebeneinander ? std::abs(b.X - a.X) : 1.0), a.Height};
}

// Pointers ----------------------------------------------------------------------------------------------

/// That of the letter under the point, which may be nearer to the end of the word.
Textbereich SelectableTextBlock::WortBei(Point ort) const {
    return Wortgrenzen::WortBei(text_, Layout() ? Layout()->ZeichenBei(ort) : 0, schritte);
}

int32_t SelectableTextBlock::IndexBei(const Eingabe::PointerEventArgs& e) const {
    return Layout() ? Layout()->IndexBei(e.PositionIn(*this)) : 0;
}

void SelectableTextBlock::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    if (e.ZeigerArt != Eingabe::ZeigerArt::Maus) { // held, it opens the menu
        // Touching does not select yet. The point is kept for `MenueOffen`, which chooses the word
        // there, and the event stays unhandled.
        finger_ = e.PositionIn(*this);
        return ClearSelection();
    }
    e.Handled = true;
    Focus();
    const int klicks = klicks_.Zaehle(e.Position, e.Zeit);
    // Cleared for each press, so that dragging after a single click goes by characters and not by
    // the word of an earlier double click.
    wort_ = std::nullopt;
    // Returns before the pointer is taken, so moving on after the third click does not shrink the
    // selection.
    if (klicks == 3)
        return SelectAll();
    if (klicks == 2) {
        wort_ = WortBei(e.PositionIn(*this));
        Waehle(wort_->Anfang, wort_->Ende);
    } else {
        const int32_t index = IndexBei(e);
        // With Shift the fixed end stays and only the other one goes to the click.
        Waehle(Hat(e.Modifikatoren, ModifierKeys::Shift) ? SelectionStart() : index, index);
    }
    zeiger_.Nimm(e);
}

void SelectableTextBlock::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    if (!wort_)
        return Waehle(SelectionStart(), IndexBei(e));
    const Textbereich wort = WortBei(e.PositionIn(*this));
    // The word first clicked stays selected as a whole. With "eins zwei drei" and a double click
    // on "zwei", 5 to 9, dragging to "eins" gives 9 and 0, and dragging to "drei" gives 5 and 14.
    if (wort.Anfang < wort_->Anfang)
        Waehle(wort_->Ende, wort.Anfang);
    else
        Waehle(wort_->Anfang, wort.Ende);
}

void SelectableTextBlock::Losgelassen(Eingabe::PointerEventArgs& e) {
    // A finger lifted before the menu opened leaves no point behind that a later opening would
    // take for its own.
    if (e.ZeigerArt != Eingabe::ZeigerArt::Maus)
        finger_ = std::nullopt;
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}

void SelectableTextBlock::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

void SelectableTextBlock::FokusVerloren(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    // Dragging ends with the focus. The selection stays if the menu is open, since its item for
    // copying needs it.
    zeiger_.Lasse();
    if (!menue_->IsOpen())
        ClearSelection();
}

// Keys --------------------------------------------------------------------------------------------------

void SelectableTextBlock::BeiTaste(Eingabe::KeyEventArgs& e) { e.Handled = Taste(e.Key, e.Modifikatoren); }

/// False for keys that mean nothing here.
bool SelectableTextBlock::Taste(Key taste, ModifierKeys mit) {
    using enum ModifierKeys;
    // Returns true so that the cases below can join it to their test of the modifiers: if the test
    // fails, nothing moves and the key stays unhandled.
    auto erweitere = [this](int32_t ende) {
        Waehle(SelectionStart(), ende);
        return true;
    };
    switch (taste) {
    case Key::Escape:
        // Without a selection Escape is passed on, so that something further out can react to it.
        if (mit != None || !CanCopy())
            return false;
        ClearSelection();
        return true;
    case Key::Home:
        return mit == Shift && erweitere(0);
    case Key::End:
        return mit == Shift && erweitere(int32_t(text_.size()));
    case Key::Left:
    case Key::Right:
        return (mit == Shift || mit == (Shift | Control)) &&
               erweitere(Seitwaerts(taste == Key::Left, Hat(mit, Control)));
    case Key::C:
    case Key::Insert:
        if (mit != Control || !CanCopy())
            return false;
        // The key counts as handled even if a handler prevented the copying or the clipboard
        // failed.
        Copy();
        return true;
    case Key::A:
        if (mit != Control)
            return false;
        SelectAll();
        return true;
    default:
        return false;
    }
}

int32_t SelectableTextBlock::Seitwaerts(bool nachLinks, bool wort) const {
    const int32_t ort = SelectionEnd();
    // The direction is that of the line in which the moving end stands.
    const bool vonRechts = Layout() && Layout()->Zeilen()[size_t(Layout()->ZeileVon(ort))].RechtsNachLinks;
    // Left in a line from left to right and Right in one from right to left both go back in the
    // text; the other two pairs go forward.
    if (nachLinks != vonRechts)
        return wort ? Wortgrenzen::VorigesWort(text_, ort, schritte)
                    : Wortgrenzen::VorigeGrenze(text_, ort, schritte);
    return wort ? Wortgrenzen::NaechstesWort(text_, ort, schritte) : Wortgrenzen::NaechsteGrenze(text_, ort);
}

// The menu ------------------------------------------------------------------------------------------------

void SelectableTextBlock::Beschrifte() {
    kopieren_->SetHeader(Standardtexte::Text(Standardtext::Kopieren));
    alles_->SetHeader(Standardtexte::Text(Standardtext::AllesAuswaehlen));
}

void SelectableTextBlock::MenueOffen(ContextMenu&) {
    // The point is used up by the first opening. Choosing the word has to come before `CanCopy` is
    // asked below, or the item for copying would be judged by the selection from before.
    if (const auto finger = std::exchange(finger_, std::nullopt); finger && Layout()) {
        const Textbereich wort = WortBei(*finger);
        Waehle(wort.Anfang, wort.Ende);
    }
    Beschrifte(); // the language may be another one by now
    kopieren_->SetIsEnabled(CanCopy());
}

} // namespace Tervan::UI::Controls
