#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/media/schrift/TextLayout.h"
#include "ui/text/Hyperlink.h"

namespace Tervan::UI::Controls {

/// What a link in a text block covers: takes clicks and the focus for it, and shows
/// the frame around the focused one. Stands in the block as long as the link does.
class Verweisflaeche final : public FrameworkElement {
    TERVAN_KLASSE(Verweisflaeche, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit Verweisflaeche(Hyperlink& verweis) : verweis_(&verweis) {}

    Hyperlink& Verweis() const { return *verweis_; }
    /// Goes to where the link's part of the text stands in a block of that size.
    void Setze(const Media::TextLayout& layout, Size groesse, int start, int ende);
    int Start() const { return start_; }
    int Ende() const { return ende_; }
    /// Takes over what the link is and does. `text` is that of the block.
    void Aktualisiere(std::u16string_view text);
    /// The link is neither pressed nor under a pointer any more. Before the area leaves the block.
    void Raeume();

protected:
    void Aufbau() override;
    Size MeasureOverride(Size) override { return {umfang_.Width, umfang_.Height}; }
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool HitTestCore(Point lokal) override { return Trifft(lokal); }
    bool BleibtUngespiegelt() const override { return true; }
    bool IsEnabledCore() const override { return verweis_->Wirksam(); }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;

private:
    static void RichteKlasseEin();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void TasteGedrueckt(Eingabe::KeyEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);
    void ZeigeFokus(bool zeigt);
    void Lasse();

    bool Trifft(Point lokal) const;
    void Merke(bool Hyperlink::*stand, bool wert);
    void Folge();

    const Ref<Hyperlink> verweis_;
    int start_ = 0, ende_ = 0;
    Rect umfang_;                 // in the coordinates of the block
    std::vector<Rect> rechtecke_; // in own coordinates
    Eingabe::Zeigerfang zeiger_{*this};
    bool zeigtFokus_ = false;
};

} // namespace Tervan::UI::Controls
