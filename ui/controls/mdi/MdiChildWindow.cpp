#include "ui/controls/mdi/MdiChildWindow.h"

#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/mdi/MdiClient.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Eingabe::CursorArt;
using Layout::Dock;
using Layout::DockPanel;
using Themes::WennSichtbar;

namespace {
bool IstStelle(double wert) { return !std::isinf(wert); }
} // namespace

TERVAN_DEFINIERE(MdiChildWindow, TitleProperty, .Changed = &MdiChildWindow::TitelGeaendert);
TERVAN_DEFINIERE(
    MdiChildWindow, WindowStateProperty, .Changed = &MdiChildWindow::ZustandGeaendert,
    .Validate = [](Hosts::WindowState wert) { return wert <= Hosts::WindowState::Maximized; });
TERVAN_DEFINIERE(MdiChildWindow, LeftProperty, .DefaultValue = Unbestimmt,
                 .Changed = &MdiChildWindow::LageGeaendert, .Validate = IstStelle);
TERVAN_DEFINIERE(MdiChildWindow, TopProperty, .DefaultValue = Unbestimmt,
                 .Changed = &MdiChildWindow::LageGeaendert, .Validate = IstStelle);
TERVAN_DEFINIERE(MdiChildWindow, MinimizeBoxProperty, .DefaultValue = true);
TERVAN_DEFINIERE(MdiChildWindow, MaximizeBoxProperty, .DefaultValue = true);
TERVAN_DEFINIERE(MdiChildWindow, ControlBoxProperty, .DefaultValue = true);
TERVAN_DEFINIERE(MdiChildWindow, IsActivePropertyKey);
TERVAN_DEFINIERE(MdiChildWindow, AlsReiterPropertyKey, .Changed = &MdiChildWindow::ZustandGeaendert);

void MdiChildWindow::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &MdiChildWindow::VorDruck, true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &MdiChildWindow::BeimDruck);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &MdiChildWindow::BeiBewegung, true);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &MdiChildWindow::BeimLoslassen, true);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &MdiChildWindow::FangVerloren);
}

void MdiChildWindow::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Fenster);
}

// The template --------------------------------------------------------------------------------------------

ControlTemplate* MdiChildWindow::StandardVorlage() const {
    using Fenster = MdiChildWindow;
    static const auto vorlage = ControlTemplate::Fuer<Fenster>([](Fenster& fenster,
                                                                  VorlagenKontext& kontext) {
        static constexpr auto titeltext = [](const Fenster& f) {
            return DockFarben::TitelText(f, f.IsActive());
        };
        auto leiste = Neu<DockPanel>();
        auto knopf = [&](std::u16string_view teil, Symbole::Symbol symbol, Standardtext name, auto gezeigt,
                         auto klick) {
            auto neu = kontext.Teil(teil, Neu<DockSymbolKnopf>(symbol, Standardtexte::Text(name)));
            neu->SetFocusable(false);
            neu->SetPadding({8, 5, 8, 5});
            neu->AddHandler(ButtonBase::ClickEvent, [&fenster, klick](UIElement&, RoutedEventArgs&) {
                const Ref ich(&fenster);
                klick(fenster);
            });
            kontext.Binde(*neu, VisibilityProperty, gezeigt);
            kontext.Binde(*neu, TextElement::ForegroundProperty, titeltext); // buttons have one of their own
            DockPanel::SetDock(*neu, Dock::Right);
            leiste->FuegeHinzu(neu);
        };
        auto setze = [](Hosts::WindowState zustand) {
            return [zustand](Fenster& f) { f.SetWindowState(zustand); };
        };
        knopf(
            u"PART_Schliessen", Symbole::Schliessen(), Standardtext::Schliessen,
            [](const Fenster& f) { return WennSichtbar(f.ControlBox()); }, [](Fenster& f) { f.Close(); });
        knopf(
            u"PART_Maximieren", Symbole::Maximieren(), Standardtext::Maximieren,
            [](const Fenster& f) {
                return WennSichtbar(f.ControlBox() && f.MaximizeBox() &&
                                    f.WindowState() != Hosts::WindowState::Maximized);
            },
            setze(Hosts::WindowState::Maximized));
        knopf(
            u"PART_Wiederherstellen", Symbole::Wiederherstellen(), Standardtext::Wiederherstellen,
            [](const Fenster& f) {
                return WennSichtbar(f.ControlBox() && f.WindowState() != Hosts::WindowState::Normal);
            },
            setze(Hosts::WindowState::Normal));
        knopf(
            u"PART_Minimieren", Symbole::Minus(), Standardtext::Minimieren,
            [](const Fenster& f) {
                return WennSichtbar(f.ControlBox() && f.MinimizeBox() &&
                                    f.WindowState() != Hosts::WindowState::Minimized);
            },
            setze(Hosts::WindowState::Minimized));

        auto titel = kontext.Teil(u"PART_Titel", Neu<TextBlock>());
        titel->SetVerticalAlignment(UI::VerticalAlignment::Center);
        titel->SetMargin({8, 0, 0, 0});
        titel->SetTextTrimming(TextTrimming::CharacterEllipsis);
        kontext.Binde(*titel, TextBlock::TextProperty, TitleProperty);
        leiste->FuegeHinzu(titel);
        auto titelleiste = kontext.Teil(u"PART_Titelleiste", Neu<Border>());
        titelleiste->SetHeight(28);
        titelleiste->SetChild(leiste);
        kontext.Binde(*titelleiste, Border::BackgroundProperty,
                      [](const Fenster& f) { return DockFarben::Titel(f, f.IsActive()); });
        kontext.Binde(*titelleiste, TextElement::ForegroundProperty, titeltext);
        kontext.Binde(*titelleiste, VisibilityProperty,
                      [](const Fenster& f) { return WennSichtbar(!f.AlsReiter()); });
        DockPanel::SetDock(*titelleiste, Dock::Top);

        auto inhalt = Darsteller(kontext);
        kontext.Binde(*inhalt, VisibilityProperty, [](const Fenster& f) {
            return WennSichtbar(f.AlsReiter() || f.WindowState() != Hosts::WindowState::Minimized);
        });
        auto panel = Neu<DockPanel>();
        panel->FuegeHinzu(titelleiste);
        panel->FuegeHinzu(inhalt);
        auto rahmen = Neu<Border>();
        rahmen->SetChild(panel);
        kontext.Binde(*rahmen, Border::BackgroundProperty,
                      [](const Fenster& f) { return Themes::Suche(f, Themes::Farben::FensterHintergrund); });
        kontext.Binde(*rahmen, Border::BorderBrushProperty,
                      [](const Fenster& f) { return Themes::Suche(f, Themes::Farben::RandStark); });
        kontext.Binde(*rahmen, Border::BorderThicknessProperty, [](const Fenster& f) {
            return f.AlsReiter() ? Thickness() : Thickness{1, 1, 1, 1};
        });
        // Beside the content there is room to take the edges.
        kontext.Binde(*rahmen, Border::PaddingProperty, [](const Fenster& f) {
            return f.StehtFrei() ? Thickness{3, 3, 3, 3} : Thickness();
        });
        return rahmen;
    });
    return vorlage.get();
}

// The state -------------------------------------------------------------------------------------------------

MdiClient* MdiChildWindow::Client() const { return Als<MdiClient>(client_.Hole().get()); }

Rect MdiChildWindow::RestoreBounds() const {
    auto oder = [](double wert, double sonst) { return std::isnan(wert) ? sonst : wert; };
    const Size groesse = groesse_.value_or(Size{Width(), Height()});
    return {oder(Left(), 0), oder(Top(), 0), oder(groesse.Width, 320), oder(groesse.Height, 220)};
}

void MdiChildWindow::TitelGeaendert() {
    Automation().SetName(Title());
    if (auto* client = Client())
        client->Zeige();
}

/// A size of its own would keep it from filling another place.
void MdiChildWindow::ZustandGeaendert() {
    if (StehtFrei() && groesse_) {
        const Size groesse = *std::exchange(groesse_, std::nullopt);
        SetWidth(groesse.Width);
        SetHeight(groesse.Height);
    } else if (!StehtFrei() && !groesse_) {
        groesse_ = {Width(), Height()};
        SetWidth(Unbestimmt);
        SetHeight(Unbestimmt);
    }
    LageGeaendert();
}

void MdiChildWindow::LageGeaendert() {
    if (auto* flaeche = Als<UIElement>(VisualParent()))
        flaeche->InvalidateMeasure();
}

void MdiChildWindow::MeldeAktiv(bool aktiv) {
    if (IsActive() == aktiv)
        return;
    SetIsActive(aktiv);
    (aktiv ? Activated : Deactivate)(*this);
}

bool MdiChildWindow::Close() {
    SignalArgs::Bereich bereich;
    CancelEventArgs e;
    Closing(*this, e);
    if (e.Cancel)
        return false;
    if (auto* client = Client())
        client->MdiChildren.Remove(this);
    Closed(*this);
    return true;
}

// Moving and resizing
// -----------------------------------------------------------------------------------------

MdiChildWindow::Kanten MdiChildWindow::KantenBei(Point punkt) const {
    constexpr double breite = 6;
    const Rect kasten = Kasten();
    if (!StehtFrei() || !kasten.Contains(punkt))
        return {};
    Kanten kanten{.Links = punkt.X <= breite, .Oben = punkt.Y <= breite};
    kanten.Rechts = !kanten.Links && punkt.X >= kasten.Width - breite;
    kanten.Unten = !kanten.Oben && punkt.Y >= kasten.Height - breite;
    return kanten;
}

Rect MdiChildWindow::Gezogen(Rect von, Kanten kanten, Point weg) {
    constexpr double schmalstes = 120, niedrigstes = 60;
    if (!kanten)
        return {von.X + weg.X, std::max(0.0, von.Y + weg.Y), von.Width, von.Height};
    double rechts = von.X + von.Width, unten = von.Y + von.Height;
    if (kanten.Links)
        von.X = std::min(von.X + weg.X, rechts - schmalstes);
    if (kanten.Rechts)
        rechts = std::max(von.X + schmalstes, rechts + weg.X);
    if (kanten.Oben)
        von.Y = std::max(0.0, std::min(von.Y + weg.Y, unten - niedrigstes));
    if (kanten.Unten)
        unten = std::max(von.Y + niedrigstes, unten + weg.Y);
    return {von.X, von.Y, rechts - von.X, unten - von.Y};
}

void MdiChildWindow::VorDruck(Eingabe::PointerEventArgs&) {
    if (auto* client = Client())
        client->ActivateMdiChild(this);
}

bool MdiChildWindow::IstDoppeldruck(const Eingabe::PointerEventArgs& e) {
    constexpr int64_t schnell = 500;
    constexpr double nahe = 4;
    const auto vorher = std::exchange(druckzeit_, e.Zeit);
    const Point weg = e.Position - std::exchange(druckort_, e.Position);
    if (!vorher || e.Zeit < *vorher || e.Zeit - *vorher > schnell || std::abs(weg.X) > nahe ||
        std::abs(weg.Y) > nahe)
        return false;
    druckzeit_.reset();
    return true;
}

void MdiChildWindow::BeimDruck(Eingabe::PointerEventArgs& e) {
    using enum Hosts::WindowState;
    auto* client = Client();
    if (!client || e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || AlsReiter())
        return;
    kanten_ = KantenBei(e.PositionIn(*this));
    const auto* titel = GetTemplateChild<UIElement>(u"PART_Titelleiste");
    if (!kanten_ && !(titel && titel->Enthaelt(e.Source)))
        return;
    e.Handled = true;
    if (!kanten_ && IstDoppeldruck(e))
        return SetWindowState(WindowState() == Normal && MaximizeBox() ? Maximized : Normal);
    if (!StehtFrei() || !zug_.Nimm(e))
        return;
    start_ = e.PositionIn(*client);
    anfang_ = RestoreBounds();
}

void MdiChildWindow::BeiBewegung(Eingabe::PointerEventArgs& e) {
    auto* client = Client();
    if (zug_.Haelt(e) && client) {
        e.Handled = true;
        const Rect platz = Gezogen(anfang_, kanten_, e.PositionIn(*client) - start_);
        SetLeft(platz.X);
        SetTop(platz.Y);
        if (kanten_) {
            SetWidth(platz.Width);
            SetHeight(platz.Height);
        }
        return;
    }
    const Kanten k = KantenBei(e.PositionIn(*this));
    if (!k)
        return ClearValue(CursorProperty);
    const bool ecke = (k.Links || k.Rechts) && (k.Oben || k.Unten);
    SetCursor(&Eingabe::Cursor::Von(!ecke ? k.Links || k.Rechts ? CursorArt::SizeWE : CursorArt::SizeNS
                                    : k.Links == k.Oben ? CursorArt::SizeNWSE
                                                        : CursorArt::SizeNESW));
}

void MdiChildWindow::BeimLoslassen(Eingabe::PointerEventArgs& e) {
    if (!zug_.Endet(e))
        return;
    e.Handled = true;
    zug_.Lasse();
}

void MdiChildWindow::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zug_.Haelt(e))
        zug_.Lasse();
}

} // namespace Tervan::UI::Controls
