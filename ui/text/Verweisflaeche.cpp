#include "ui/text/Verweisflaeche.h"

#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using UI::Automation::AutomationAktionen;

void Verweisflaeche::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(
        Klasse(), [](Verweisflaeche& flaeche, RoutedEventArgs&) { flaeche.Lasse(); }, true);
    PointerEnteredEvent.RegisterClassHandler(
        Klasse(),
        [](Verweisflaeche& flaeche, RoutedEventArgs&) { flaeche.Merke(&Hyperlink::IstUnterZeiger, true); },
        true);
    PointerExitedEvent.RegisterClassHandler(
        Klasse(),
        [](Verweisflaeche& flaeche, RoutedEventArgs&) { flaeche.Merke(&Hyperlink::IstUnterZeiger, false); },
        true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::TasteGedrueckt);
    GotFocusEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::FokusGewechselt, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &Verweisflaeche::FokusGewechselt, true);
}

void Verweisflaeche::Aufbau() {
    FrameworkElement::Aufbau();
    HoereMit();
    Automation().SetRolle(UI::Automation::AutomationRolle::Verweis);
    Automation().SetAktionen(AutomationAktionen::Ausloesen);
    Automation().Aktionshandler = [this](AutomationAktionen) { Folge(); };
}

// Place and meaning ---------------------------------------------------------------------------

void Verweisflaeche::Setze(const Media::TextLayout& layout, Size groesse, int start, int ende) {
    start_ = start;
    ende_ = ende;
    rechtecke_.clear();
    layout.Auswahl(start, ende, rechtecke_);
    umfang_ = {};
    for (Rect& r : rechtecke_) {
        const double links = std::max(r.X, 0.0), oben = std::max(r.Y, 0.0);
        r = {links, oben, std::min(r.Right(), groesse.Width) - links,
             std::min(r.Bottom(), groesse.Height) - oben};
        umfang_ = umfang_.Union(r);
    }
    std::erase_if(rechtecke_, [](const Rect& r) { return r.IsEmpty(); });
    for (Rect& r : rechtecke_)
        r = {r.X - umfang_.X, r.Y - umfang_.Y, r.Width, r.Height};
    SetVisibility(rechtecke_.empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    Measure({umfang_.Width, umfang_.Height});
    Arrange(umfang_);
    InvalidateVisual();
}

void Verweisflaeche::Aktualisiere(std::u16string_view text) {
    const auto start = std::min(size_t(start_), text.size());
    Automation().SetName(std::u16string(text.substr(start, size_t(ende_ - start_))));
    const std::u16string tip = verweis_->ToolTip() ? verweis_->ToolTip()->ToString() : u"",
                         ziel = Hyperlink::Zieladresse(verweis_->NavigateUri());
    Automation().SetHelpText(tip.empty() || ziel.empty() ? tip + ziel : tip + u" (" + ziel + u")");
    SetCursor(verweis_->Wirksam() ? &Eingabe::Cursor::Von(Eingabe::CursorArt::Hand) : nullptr);
    AktualisiereIsEnabled();
}

void Verweisflaeche::Raeume() {
    Lasse();
    Merke(&Hyperlink::IstUnterZeiger, false);
}

void Verweisflaeche::Lasse() {
    zeiger_.Lasse();
    Merke(&Hyperlink::IstGedrueckt, false);
}

/// The link's colour goes with whether it can be followed.
void Verweisflaeche::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    if (&eigenschaft == &IsEnabledProperty && VisualParent())
        VisualParent()->InvalidateVisual();
}

void Verweisflaeche::Merke(bool Hyperlink::*stand, bool wert) {
    if (std::exchange(*verweis_.*stand, wert) != wert && VisualParent())
        VisualParent()->InvalidateVisual();
}

void Verweisflaeche::Folge() {
    if (VisualParent() && verweis_->Wurzel() == VisualParent())
        verweis_->Loese();
}

// Input -------------------------------------------------------------------------------------------

bool Verweisflaeche::Trifft(Point lokal) const {
    return std::any_of(rechtecke_.begin(), rechtecke_.end(), [&](auto& r) { return r.Contains(lokal); });
}

void Verweisflaeche::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Nimm(e))
        return;
    ZeigeFokus(false);
    Merke(&Hyperlink::IstGedrueckt, true);
}

void Verweisflaeche::Bewegt(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        Merke(&Hyperlink::IstGedrueckt, Trifft(e.PositionIn(*this)));
}

void Verweisflaeche::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    const bool folgt = verweis_->IstGedrueckt && Trifft(e.PositionIn(*this));
    Lasse();
    if (folgt)
        Folge();
}

void Verweisflaeche::TasteGedrueckt(Eingabe::KeyEventArgs& e) {
    if (e.Source != this || e.Key != Eingabe::Key::Enter || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    e.Handled = true;
    if (!e.Wiederholung) // a key held too long opens one page, not twenty
        Folge();
}

// The frame around the focused link ------------------------------------------------------------------

void Verweisflaeche::FokusGewechselt(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    auto* eingabe = EingabeVerwaltung::Von(*this);
    ZeigeFokus(eingabe && eingabe->FokusElement() == this && eingabe->FokusPerTastatur());
}

void Verweisflaeche::ZeigeFokus(bool zeigt) {
    if (std::exchange(zeigtFokus_, zeigt) != zeigt)
        InvalidateVisual();
}

void Verweisflaeche::OnRender(Media::DrawingContext& zeichnung) {
    if (!zeigtFokus_)
        return;
    Ref<Media::Brush> pinsel = TryFindResource(Theme::FokusAussen).value_or(nullptr);
    if (!pinsel)
        pinsel = TextElement::WirksamerVordergrund(*this);
    const double gewuenscht = Begrenze(TryFindResource(Theme::FokusDicke).value_or(1), 1.0, 2.0);
    for (const Rect& r : rechtecke_) {
        const double dicke = std::min(r.Width, r.Height) > 2 * gewuenscht ? gewuenscht : 1;
        zeichnung.DrawRectangle(pinsel, nullptr, {r.X, r.Y, r.Width, dicke});
        zeichnung.DrawRectangle(pinsel, nullptr, {r.X, r.Bottom() - dicke, r.Width, dicke});
        zeichnung.DrawRectangle(pinsel, nullptr, {r.X, r.Y + dicke, dicke, r.Height - 2 * dicke});
        zeichnung.DrawRectangle(pinsel, nullptr,
                                {r.Right() - dicke, r.Y + dicke, dicke, r.Height - 2 * dicke});
    }
}

} // namespace Tervan::UI::Controls
