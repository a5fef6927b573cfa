/*
 * Builds a child window that lives inside an MdiClient: its template, its states, and dragging by
 * pointer. The state buttons and a double press on the title set WindowState; the change handler
 * then stores or gives back the size and has the parent panel measure again. That panel reads the
 * place through RestoreBounds, which a drag changes by setting Left, Top, Width and Height. A
 * press fills kanten_, start_ and anfang_, and later moves compute from these. Closing asks first,
 * then leaves the client, then raises Closed.
 */
#include "ui/controls/mdi/MdiChildWindow.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/mdi/MdiClient.h"
#include "ui/controls/ueberlagerung/FokusHilfe.h"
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
using Hosts::WindowState;
using Layout::Dock;
using Layout::DockPanel;
using Themes::Pinsel;
using Themes::WennSichtbar;

namespace {
// NaN gets through, since it is not infinite: it stands for a place nobody has set yet.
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
// Shares its handler with WindowState, because StehtFrei, and with it who rules the size, depends
// on both.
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
    Abonniere(WidthProperty, Rueckruf<>(this, &MdiChildWindow::GroesseGeaendert));
    Abonniere(HeightProperty, Rueckruf<>(this, &MdiChildWindow::GroesseGeaendert));
}

// The template --------------------------------------------------------------------------------------------

namespace {

Pinsel Titeltext(const MdiChildWindow& f) { return DockFarben::TitelText(f, f.IsActive()); }

bool ZeigtSchliessen(const MdiChildWindow& f) { return f.ControlBox(); }
bool ZeigtMinimieren(const MdiChildWindow& f) {
    return f.ControlBox() && f.MinimizeBox() && f.WindowState() != WindowState::Minimized;
}
bool ZeigtMaximieren(const MdiChildWindow& f) {
    return f.ControlBox() && f.MaximizeBox() && f.WindowState() != WindowState::Maximized;
}
// Asks neither MinimizeBox nor MaximizeBox: a window that got small or large by code must still
// find back.
bool ZeigtWiederherstellen(const MdiChildWindow& f) {
    return f.ControlBox() && f.WindowState() != WindowState::Normal;
}

template <bool (*Gezeigt)(const MdiChildWindow&)>
Ref<UIElement> Titelknopf(VorlagenKontext& kontext, std::u16string_view teil, Symbole::Symbol symbol,
                          Standardtext name, void (*klick)(MdiChildWindow&)) {
    auto knopf = kontext.Teil(teil, Neu<DockSymbolKnopf>(symbol, Standardtexte::Text(name)));
    knopf->SetFocusable(false);
    knopf->SetPadding({8, 5, 8, 5});
    auto& fenster = static_cast<MdiChildWindow&>(kontext.Ziel());
    knopf->AddHandler(ButtonBase::ClickEvent, [&fenster, klick](UIElement&, RoutedEventArgs&) {
        // Holds the window until the click is done, as Close takes it out of the client, which may
        // have had the last reference.
        const Ref ich(&fenster);
        klick(fenster);
    });
    kontext.Binde(*knopf, Visual::VisibilityProperty,
                  [](const MdiChildWindow& f) { return WennSichtbar(Gezeigt(f)); });
    kontext.Binde(*knopf, TextElement::ForegroundProperty, Titeltext); // buttons have one of their own
    DockPanel::SetDock(*knopf, Dock::Right);
    return knopf;
}

template <WindowState zustand>
void Setze(MdiChildWindow& fenster) {
    fenster.SetWindowState(zustand);
}

// Buttons are docked to the right in the order they are added, so Close stands outermost and
// Minimize innermost.
Ref<UIElement> Titelleiste(VorlagenKontext& kontext) {
    auto titel = kontext.Teil(u"PART_Titel", Neu<TextBlock>());
    titel->SetVerticalAlignment(VerticalAlignment::Center);
    titel->SetMargin({8, 0, 0, 0});
    titel->SetTextTrimming(TextTrimming::CharacterEllipsis);
    kontext.Binde(*titel, TextBlock::TextProperty, MdiChildWindow::TitleProperty);
    kontext.Binde(*titel, Visual::OpacityProperty, DockSymbolKnopf::Deckkraft);

    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(Titelknopf<ZeigtSchliessen>(kontext, u"PART_Schliessen", Symbole::Schliessen(),
                                                  Standardtext::Schliessen,
                                                  [](MdiChildWindow& f) { f.Close(); }));
    teile->FuegeHinzu(Titelknopf<ZeigtMaximieren>(kontext, u"PART_Maximieren", Symbole::Maximieren(),
                                                  Standardtext::Maximieren, Setze<WindowState::Maximized>));
    teile->FuegeHinzu(
        Titelknopf<ZeigtWiederherstellen>(kontext, u"PART_Wiederherstellen", Symbole::Wiederherstellen(),
                                          Standardtext::Wiederherstellen, Setze<WindowState::Normal>));
    teile->FuegeHinzu(Titelknopf<ZeigtMinimieren>(kontext, u"PART_Minimieren", Symbole::Minus(),
                                                  Standardtext::Minimieren, Setze<WindowState::Minimized>));
    teile->FuegeHinzu(titel);

    auto leiste = kontext.Teil(u"PART_Titelleiste", Neu<Border>());
    leiste->SetHeight(28);
    leiste->SetChild(teile);
    kontext.Binde(*leiste, Border::BackgroundProperty,
                  [](const MdiChildWindow& f) { return DockFarben::Titel(f, f.IsActive()); });
    kontext.Binde(*leiste, TextElement::ForegroundProperty, Titeltext);
    kontext.Binde(*leiste, Visual::VisibilityProperty,
                  [](const MdiChildWindow& f) { return WennSichtbar(!f.AlsReiter()); });
    DockPanel::SetDock(*leiste, Dock::Top);
    return leiste;
}

Ref<UIElement> Kindfenster(MdiChildWindow&, VorlagenKontext& kontext) {
    auto inhalt = ContentControl::Darsteller(kontext);
    // As a tab the content stays visible even if the state is Minimized; otherwise a minimized
    // window is only its title bar.
    kontext.Binde(*inhalt, Visual::VisibilityProperty, [](const MdiChildWindow& f) {
        return WennSichtbar(f.AlsReiter() || f.WindowState() != WindowState::Minimized);
    });
    auto panel = Neu<DockPanel>();
    panel->FuegeHinzu(Titelleiste(kontext));
    panel->FuegeHinzu(inhalt);
    auto rahmen = Neu<Border>();
    rahmen->SetChild(panel);
    kontext.Binde(*rahmen, Border::BackgroundProperty, Themes::Farben::FensterHintergrund);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, Themes::Farben::RandStark);
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, [](const MdiChildWindow& f) {
        return f.AlsReiter() ? Thickness() : Thickness{1, 1, 1, 1};
    });
    // Beside the content there is room to take the edges.
    kontext.Binde(*rahmen, Border::PaddingProperty, [](const MdiChildWindow& f) {
        // Together with the border of 1 this leaves 4 units around the inside; KantenBei takes 6,
        // so the last 2 reach over what is in there.
        return f.StehtFrei() ? Thickness{3, 3, 3, 3} : Thickness();
    });
    return rahmen;
}

} // namespace

ControlTemplate* MdiChildWindow::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<MdiChildWindow>(Kindfenster);
    return vorlage.get();
}

// The state -------------------------------------------------------------------------------------------------

MdiClient* MdiChildWindow::Client() const { return Als<MdiClient>(client_.Hole().get()); }

Rect MdiChildWindow::RestoreBounds() const {
    auto oder = [](double wert, double sonst) { return std::isnan(wert) ? sonst : wert; };
    // groesse_ goes first: while it is set, Width and Height are NaN and say nothing. An unset
    // Width with a Height of 300 gives 320 x 300, and an unset Left or Top counts as 0.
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
        // groesse_ must be empty before SetWidth runs. That calls GroesseGeaendert, which would
        // otherwise take the 400 of a 400 x 300 window for later and set the Width back to NaN.
        const Size groesse = *std::exchange(groesse_, std::nullopt);
        SetWidth(groesse.Width);
        SetHeight(groesse.Height);
    } else if (!StehtFrei() && !groesse_) {
        // Stored before the two are cleared, or the size would be lost. Going from maximized to
        // minimized comes by neither branch, since groesse_ is already filled, and so the first
        // size is kept.
        groesse_ = {Width(), Height()};
        SetWidth(Unbestimmt);
        SetHeight(Unbestimmt);
    }
    LageGeaendert();
}

/// What is set while the window fills another place is for later.
void MdiChildWindow::GroesseGeaendert() {
    auto hebeAuf = [this](const TervanProperty<double>& eigenschaft, double& laenge) {
        if (const double neu = GetValue(eigenschaft); !std::isnan(neu)) {
            laenge = neu;
            // Calls this method once more, which then finds NaN and leaves laenge alone.
            SetValue(eigenschaft, Unbestimmt);
        }
    };
    if (!groesse_)
        return;
    hebeAuf(WidthProperty, groesse_->Width);
    hebeAuf(HeightProperty, groesse_->Height);
}

void MdiChildWindow::LageGeaendert() {
    // The panel takes place and size from RestoreBounds while it measures, so it has to do that
    // again.
    if (auto* flaeche = Als<UIElement>(VisualParent()))
        flaeche->InvalidateMeasure();
}

void MdiChildWindow::MeldeAktiv(bool aktiv) {
    // Activated and Deactivate are raised only for a real change; the property is set first, so
    // handlers already read the new value.
    if (IsActive() == aktiv)
        return;
    SetIsActive(aktiv);
    (aktiv ? Activated : Deactivate)(*this);
}

bool MdiChildWindow::GehWeiter() {
    const auto letzter = letzter_.Hole();
    return letzter && Enthaelt(letzter.get()) && letzter->Focus();
}

/// True when somebody keeps the window open.
bool MdiChildWindow::FrageSchliessen() {
    // A Closing handler that calls Close lands here and gets a refusal, instead of being asked
    // again without end.
    if (fragt_)
        return true;
    CancelEventArgs e;
    Solange(fragt_, [&] {
        FokusHilfe::VollendeEingabe(*this);
        Closing(*this, e);
    });
    return e.Cancel;
}

// The caller must hold a reference, since the client may drop the last other one in Remove and
// Closed still needs the window. Closed comes after Remove, so the window has already left its
// client when the handlers run.
bool MdiChildWindow::Close() {
    SignalArgs::Bereich bereich;
    if (FrageSchliessen())
        return false;
    if (auto* client = Client())
        client->MdiChildren.Remove(this);
    Closed(*this);
    return true;
}

// Moving and resizing ----------------------------------------------------------------------------------

MdiChildWindow::Kanten MdiChildWindow::KantenBei(Point punkt) const {
    constexpr double breite = 6;
    const Rect kasten = Kasten();
    if (!StehtFrei() || !kasten.Contains(punkt))
        return {};
    // Left goes before right and top before bottom, so a narrow window never has both at one time.
    // In a window of 400 x 300, the point (398, 3) gives Rechts, as 398 >= 394, and Oben, as 3 <=
    // 6: the upper right corner.
    Kanten kanten{.Links = punkt.X <= breite, .Oben = punkt.Y <= breite};
    kanten.Rechts = !kanten.Links && punkt.X >= kasten.Width - breite;
    kanten.Unten = !kanten.Oben && punkt.Y >= kasten.Height - breite;
    return kanten;
}

// Computes the new place from the one at the start and the whole way since then. The edge across
// from a dragged one stays put, and a dragged side gets no shorter than 120 across or 60 down.
Rect MdiChildWindow::Gezogen(Rect von, Kanten kanten, Point weg) {
    constexpr double schmalstes = 120, niedrigstes = 60;
    // Without an edge the whole window moves. Y stops at 0, which keeps the title bar from going
    // above the client; X has no limit.
    if (!kanten)
        return {von.X + weg.X, std::max(0.0, von.Y + weg.Y), von.Width, von.Height};
    double rechts = von.X + von.Width, unten = von.Y + von.Height;
    // With X 100, Width 300 and a way of 250, the left edge would be at 350, but min gives 400 -
    // 120 = 280, and the Width ends at 120.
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

// Works on the preview, so the window comes to the front even if a control inside handles the
// press itself.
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
    // Forgets the press, so a third one shortly after starts anew: presses at 1000, 1300 and 1500
    // on one spot give false, true, false.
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
    // Comes before the drag begins, so a double press on the title moves nothing. Maximized and
    // minimized windows both go back to Normal, whether MaximizeBox is set or not.
    if (!kanten_ && IstDoppeldruck(e))
        return SetWindowState(WindowState() == Normal && MaximizeBox() ? Maximized : Normal);
    if (!StehtFrei() || !zug_.Nimm(e))
        return;
    // Taken in the client, which stands still; the window's own coordinates would move along with
    // it.
    start_ = e.PositionIn(*client);
    anfang_ = RestoreBounds();
}

void MdiChildWindow::BeiBewegung(Eingabe::PointerEventArgs& e) {
    auto* client = Client();
    if (zug_.Haelt(e) && client) {
        e.Handled = true;
        // Starts from anfang_, not from the last place: when the pointer comes back from beyond a
        // limit, the window follows again just where it stopped.
        const Rect platz = Gezogen(anfang_, kanten_, e.PositionIn(*client) - start_);
        SetLeft(platz.X);
        SetTop(platz.Y);
        // A mere move leaves Width and Height alone, so a size nobody has set stays NaN.
        if (kanten_) {
            SetWidth(platz.Width);
            SetHeight(platz.Height);
        }
        return;
    }
    const Kanten k = KantenBei(e.PositionIn(*this));
    if (!k)
        return ClearValue(CursorProperty);
    // Links and Oben are equal in the upper left corner (both true) and in the lower right (both
    // false), which share one diagonal; in the other two corners they differ.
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
