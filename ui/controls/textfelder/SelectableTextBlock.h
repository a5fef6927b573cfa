#pragma once

#include "ui/controls/menues/ContextMenu.h"
#include "ui/core/eingabe/Klickzaehler.h"
#include "ui/core/eingabe/Tasten.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/text/TextBlock.h"
#include "ui/text/Wortgrenzen.h"

namespace Tervan::UI::Controls {

class MenuItem;

/// Text that can be selected and copied, but not changed.
class SelectableTextBlock : public TextBlock {
    TERVAN_KLASSE(SelectableTextBlock, TextBlock, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    /// Where the selection began, and its end that moves; either may come first. They never part what readers
    /// take for one character.
    TERVAN_EIGENSCHAFT(int32_t, SelectionStart)
    TERVAN_EIGENSCHAFT(int32_t, SelectionEnd)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, SelectionBrush)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, SelectionForegroundBrush)
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Flaeche{u"Theme.TextauswahlFlaeche"},
        FlaecheOhneFokus{u"Theme.TextauswahlFlaecheOhneFokus"}, Textfarbe{u"Theme.TextauswahlText"};

    Ereignis<SelectableTextBlock&> SelectionChanged;
    /// Who handles it keeps the text from the clipboard.
    static const RoutedEvent<RoutedEventArgs> CopyingToClipboardEvent;

    void Select(int32_t start, int32_t laenge);
    void SelectAll();
    void ClearSelection() { Waehle(SelectionEnd(), SelectionEnd()); }
    bool CanCopy() const { return SelectionStart() != SelectionEnd(); }
    bool Copy();

    /// In own coordinates; empty without text.
    Rect ZeichenRechteck(int32_t index) const;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    UI::Eingabe::Cursor* StandardCursor() const override;
    Ref<UI::Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    int32_t BegrenzterAnfang(int32_t ort);
    int32_t BegrenztesEnde(int32_t ort);
    void AuswahlGeaendert();
    void ZeichnungGeaendert() { InvalidateVisual(); }
    void Waehle(int32_t start, int32_t ende);
    Textbereich Bereich() const;
    Textbereich WortBei(Point ort) const;
    void PruefeText();

    int32_t IndexBei(const Eingabe::PointerEventArgs& e) const;
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void FokusVerloren(RoutedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    bool Taste(Eingabe::Key taste, Eingabe::ModifierKeys mit);
    int32_t Seitwaerts(bool nachLinks, bool wort) const;

    void KopierenGewaehlt(UIElement&, RoutedEventArgs&) { Copy(); }
    void AllesGewaehlt(UIElement&, RoutedEventArgs&) { SelectAll(); }
    void MenueOffen(ContextMenu& menue);
    void Beschrifte();

    Eingabe::Zeigerfang zeiger_{*this};
    Eingabe::Klickzaehler klicks_;
    std::optional<Textbereich> wort_; // where a drag began that selects whole words
    std::optional<Point> finger_;     // on the text
    Ref<ContextMenu> menue_;
    Ref<MenuItem> kopieren_, alles_;
    std::u16string text_; // for which the selection was checked
    bool waehlt_ = false, gewaehlt_ = false;
    int meldungen_ = 0; // of a changed selection, within each other
};

} // namespace Tervan::UI::Controls
