/*
 * Shows a sheet that slides in from the bottom or a side over an area, with a veil behind it when
 * it is modal. Zustand says where the sheet rests, AusdehnungVon turns that into a length, and
 * ausdehnung_ is how much is seen right now. A new Zustand runs through Gewechselt and Bewege to
 * Takt, which changes ausdehnung_ frame by frame; a drag changes it directly, and Raste then picks
 * the nearest place of rest. Flaeche arranges the parts by ausdehnung_ and hands the measured
 * sizes back through Angeordnet, so lengths mean something only after the first layout.
 */
#include "ui/controls/ansichten/Sheet.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/core/animation/Uebergang.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Layout::DockPanel;

TERVAN_DEFINIERE(Sheet, ZustandProperty, .Changed = &Sheet::Gewechselt,
                 .Validate = IstMitglied<SheetZustand>);
// A new edge needs a new template: MacheZiehbar sets the direction of the drag once, when the
// parts are made.
TERVAN_DEFINIERE(Sheet, KanteProperty, .Changed = &Sheet::VorlageGeaendert,
                 .Validate = IstMitglied<SheetKante>);
TERVAN_DEFINIERE(Sheet, IsModalProperty, .Changed = &Sheet::MassGeaendert);
TERVAN_DEFINIERE(Sheet, SchleierProperty,
                 .DefaultValue = Neu<Media::SolidColorBrush>(Media::Color{0x52, 0, 0, 0}));
TERVAN_DEFINIERE(Sheet, PeekHoeheProperty, .DefaultValue = 56, .Changed = &Sheet::MassGeaendert,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(Sheet, BlattBreiteProperty, .DefaultValue = 320, .Changed = &Sheet::MassGeaendert,
                 .Validate = IstLaenge);
const RoutedEvent<RoutedEventArgs> Sheet::ZustandGeaendertEvent{Klasse(), u"ZustandGeaendert",
                                                                RoutingStrategy::Bubble};

void Sheet::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Sheet::BeiTaste);
    ZurueckEvent.RegisterClassHandler(Klasse(), &Sheet::BeiZurueck);
}

void SideSheet::RichteKlasseEin() { KanteProperty.OverrideMetadata(Klasse(), SheetKante::Rechts); }

void Sheet::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    // The sheet is arranged in its full length even when only a part is seen. The rest lies
    // outside the bounds and must be cut off.
    SetClipToBounds(true);
}

// The template ------------------------------------------------------------------------------

/// The veil over the whole area, and the sheet where it stands now.
class Sheet::Flaeche final : public Layout::Panel {
    TERVAN_KLASSE(Flaeche, Panel, u"Tervan.UI.Controls")

public:
    explicit Flaeche(Sheet& besitzer) : besitzer_(&besitzer) {}

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override {
        const Ref<Sheet> besitzer = besitzer_.Hole();
        if (!besitzer)
            return {};
        Children[0].Measure(verfuegbar);
        // At the bottom the content says how high it wants to be, so it is measured without a
        // limit; AusdehnungVon caps it later. At a side the width is fixed by BlattBreite.
        Children[1].Measure(besitzer->IstUnten() ? Size{verfuegbar.Width, Unendlich}
                                                 : Size{besitzer->BlattBreite(), verfuegbar.Height});
        auto endlich = [](double laenge) { return std::isfinite(laenge) ? laenge : 0; };
        return {endlich(verfuegbar.Width), endlich(verfuegbar.Height)};
    }
    Size ArrangeOverride(Size endgueltig) override {
        const Ref<Sheet> besitzer = besitzer_.Hole();
        if (!besitzer)
            return endgueltig;
        const auto [breite, hoehe] = endgueltig;
        // Has to come first: it stores the new sizes and brings ausdehnung_ up to date, and both
        // are read next. With 600 of height and 100 of a sheet of 400 seen, the sheet lies at 500
        // and 300 of it below the edge; at the left, 100 of 320 seen gives an X of -220.
        besitzer->Angeordnet(endgueltig, Children[1].DesiredSize().Height);
        const double sichtbar = besitzer->ausdehnung_;
        const double ganz = besitzer->AusdehnungVon(SheetZustand::Ganz);
        Children[0].Arrange({0, 0, breite, hoehe});
        Children[1].Arrange(
            besitzer->IstUnten()
                ? Rect{0, hoehe - sichtbar, breite, ganz}
                : Rect{besitzer->Kante() == SheetKante::Rechts ? breite - sichtbar : sichtbar - ganz, 0, ganz,
                       hoehe});
        return endgueltig;
    }

private:
    const Schwach<Sheet> besitzer_;
};

namespace {

/// By which the sheet is dragged, also with keys.
class Ziehgriff final : public Control {
    TERVAN_KLASSE(Ziehgriff, Control, u"Tervan.UI.Controls")

protected:
    void Aufbau() override {
        Control::Aufbau();
        SetFocusable(true);
        Automation().SetRolle(Automation::AutomationRolle::Schaltflaeche);
        Automation().SetName(Standardtexte::Text(Standardtext::Ziehgriff));
    }
    ControlTemplate* StandardVorlage() const override {
        static const auto vorlage = ControlTemplate::Fuer<Control>([](Control&, VorlagenKontext& kontext) {
            auto strich = Neu<Border>();
            strich->SetWidth(32);
            strich->SetHeight(4);
            strich->SetMargin({8, 6, 8, 6});
            strich->SetCornerRadius(Themes::Ecken(2));
            kontext.Binde(*strich, Border::BackgroundProperty, Themes::Farben::RandStark);
            auto wurzel = Neu<Layout::Panel>();
            wurzel->FuegeHinzu(strich);
            Themes::ZeigeFokus(kontext);
            return wurzel;
        });
        return vorlage.get();
    }
};

} // namespace

ControlTemplate* Sheet::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Sheet>([](Sheet& sheet, VorlagenKontext& kontext) {
        auto schleier = kontext.Teil(u"PART_Schleier", Neu<Border>());
        kontext.Binde(*schleier, Border::BackgroundProperty, SchleierProperty);
        schleier->AddHandler(PointerPressedEvent, {&sheet, &Sheet::BeimSchleier});

        auto griff = kontext.Teil(u"PART_Griff", Neu<Ziehgriff>());
        griff->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        griff->SetMargin({0, 3, 0, 0}); // for the frame of the focus
        griff->AddHandler(KeyDownEvent, {&sheet, &Sheet::BeiGrifftaste});
        griff->AddHandler(TappedEvent, {&sheet, &Sheet::BeimGriff});
        griff->Automation().SetAktionen(Automation::AutomationAktionen::Ausloesen);
        // The handle belongs to the sheet, and a strong reference from its handler would keep both
        // alive.
        griff->Automation().Aktionshandler = [ziel = Schwach<Sheet>(&sheet)](Automation::AutomationAktionen) {
            if (const Ref<Sheet> blatt = ziel.Hole())
                blatt->KlappeUm();
        };
        DockPanel::SetDock(*griff, Layout::Dock::Top);
        auto inhalt = Neu<DockPanel>();
        inhalt->FuegeHinzu(griff);
        inhalt->FuegeHinzu(Darsteller(kontext));

        auto blatt = kontext.Teil(u"PART_Blatt", Border::Fuer(kontext));
        blatt->SetChild(inhalt);
        Eingabe::FocusManager::SetIsFocusScope(*blatt, true);
        // A mouse has other things to do with the content.
        sheet.MacheZiehbar(*blatt, Eingabe::ManipulationModes::None);
        sheet.MacheZiehbar(*griff, Eingabe::ManipulationModes::Maus);

        auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Flaeche>(sheet));
        // The order counts: Flaeche takes child 0 for the veil and child 1 for the sheet, which
        // also has to lie on top.
        flaeche->FuegeHinzu(schleier);
        flaeche->FuegeHinzu(blatt);
        return flaeche;
    });
    return vorlage.get();
}

void Sheet::MacheZiehbar(UIElement& teil, Eingabe::ManipulationModes dazu) {
    using Eingabe::ManipulationModes;
    teil.SetManipulationMode(dazu | ManipulationModes::TranslateInertia |
                             (IstUnten() ? ManipulationModes::TranslateY : ManipulationModes::TranslateX));
    // Used for the sheet and for the handle within it, so what starts at the handle also comes by
    // the sheet. The handlers compare e.Source with their own part to act just once.
    teil.AddHandler(ManipulationStartedEvent, {this, &Sheet::BeginntZug});
    teil.AddHandler(ManipulationDeltaEvent, {this, &Sheet::Gezogen});
    teil.AddHandler(ManipulationInertiaStartingEvent, {this, &Sheet::Geschleudert});
    teil.AddHandler(ManipulationCompletedEvent, {this, &Sheet::Losgelassen});
}

Ref<Style> Sheet::Aussehen() {
    using namespace Themes;
    return Stil<Sheet>({
        {BackgroundProperty, Farben::KlappFlaeche},
        {BorderBrushProperty, Farben::KlappRand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {CornerRadiusProperty, Masse::KlappRadius},
        {PaddingProperty, {16, 4, 16, 16}},
    });
}

void Sheet::OnApplyTemplate() {
    // The parts that were moved or dragged are replaced. With zieht_ left set, Gewechselt would no
    // longer move the sheet.
    ablauf_.Beende(*this);
    zieht_ = false;
}

// How much is seen ----------------------------------------------------------------------------

double Sheet::AusdehnungVon(SheetZustand zustand) const {
    // For 600 of room and a sheet of 400: 400 for Ganz, 300 for Halb and, with the default
    // PeekHoehe, 56 for Eingeklappt, or 0 when modal. A sheet of 250 gives 250 for Halb and Ganz
    // alike, which is why Erlaubt then leaves Halb out.
    const double ganz =
        IstUnten() ? std::min(blatthoehe_, platz_.Height) : std::min(BlattBreite(), platz_.Width);
    switch (zustand) {
    case SheetZustand::Verborgen:
        return 0;
    case SheetZustand::Eingeklappt:
        return IstUnten() && !IsModal() ? std::min(PeekHoehe(), ganz) : 0;
    case SheetZustand::Halb:
        return IstUnten() ? std::min(ganz, platz_.Height / 2) : ganz;
    default:
        return ganz;
    }
}

/// Where the sheet can rest, the smallest first.
std::vector<SheetZustand> Sheet::Erlaubt() const {
    using enum SheetZustand;
    // A sheet at the bottom that isn't modal can't be dragged away entirely: its smallest place is
    // Eingeklappt, and Verborgen has to be set.
    std::vector<SheetZustand> zustaende{IstUnten() && !IsModal() ? Eingeklappt : Verborgen};
    if (IstUnten() && AusdehnungVon(Halb) < AusdehnungVon(Ganz))
        zustaende.push_back(Halb);
    zustaende.push_back(Ganz);
    return zustaende;
}

void Sheet::MassGeaendert() {
    if (auto* flaeche = GetTemplateChild<UIElement>(u"PART_Flaeche"))
        flaeche->InvalidateMeasure();
}

void Sheet::Angeordnet(Size platz, double blatthoehe) {
    platz_ = platz;
    blatthoehe_ = blatthoehe;
    // A drag or movement under way keeps its length and is only capped, in case the sheet has
    // shrunk. At rest the sheet jumps to the length of its state. Stelle rather than
    // SetzeAusdehnung follows, because that one would invalidate the arrangement now running.
    ausdehnung_ = zieht_ || ablauf_.Laeuft() ? std::min(ausdehnung_, AusdehnungVon(SheetZustand::Ganz))
                                             : AusdehnungVon(Zustand());
    Stelle();
}

void Sheet::Stelle() {
    auto* schleier = GetTemplateChild<UIElement>(u"PART_Schleier");
    auto* blatt = GetTemplateChild<UIElement>(u"PART_Blatt");
    if (!schleier || !blatt)
        return;
    const double ganz = AusdehnungVon(SheetZustand::Ganz);
    // Counts as seen from the moment an opening begins, though ausdehnung_ is still 0, because
    // Gewechselt gives the focus to the handle before the first frame.
    const bool sichtbar = ausdehnung_ > 0 || (ablauf_.Laeuft() && nach_ > 0);
    // Goes by the state and not by what is seen: when the sheet begins to close, the veil lets
    // presses through at once while it still fades.
    const bool offen = IsModal() && AusdehnungVon(Zustand()) > 0;
    schleier->SetVisibility(Themes::WennSichtbar(IsModal() && sichtbar, UI::Visibility::Hidden));
    schleier->SetIsHitTestVisible(offen);
    if (auto* eingabe = offen ? Eingabe::EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->Verdecke(*schleier);
    schleier->SetOpacity(ganz > 0 ? Begrenze(ausdehnung_ / ganz, 0.0, 1.0) : 0);
    blatt->SetVisibility(Themes::WennSichtbar(sichtbar, UI::Visibility::Hidden));
}

void Sheet::SetzeAusdehnung(double ausdehnung) {
    ausdehnung_ = ausdehnung;
    Stelle();
    if (auto* flaeche = GetTemplateChild<UIElement>(u"PART_Flaeche"))
        flaeche->InvalidateArrange();
}

void Sheet::Gewechselt() {
    SignalArgs::Bereich bereich;
    if (!zieht_)
        Bewege(AusdehnungVon(Zustand()));
    auto* blatt = GetTemplateChild<UIElement>(u"PART_Blatt");
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (blatt && eingabe) {
        Stelle(); // what is hidden or covered can't have it
        if (Zustand() == SheetZustand::Verborgen)
            Eingabe::FocusManager::FokusZurueck(*blatt);
        else if (auto* griff = GetTemplateChild<UIElement>(u"PART_Griff");
                 griff && IsModal() && !Enthaelt(eingabe->FokusElement()))
            griff->Focus();
    }
    RoutedEventArgs e(ZustandGeaendertEvent);
    RaiseEvent(e);
}

void Sheet::Bewege(double ziel) {
    constexpr double dauer = 250;
    // Starts from what is seen now, so a movement can turn round half way without a jump.
    von_ = ausdehnung_;
    nach_ = ziel;
    if (von_ != nach_ && Ablauf::Moeglich(*this) && GetTemplateChild<UIElement>(u"PART_Flaeche"))
        return ablauf_.Beginne(*this, dauer);
    ablauf_.Beende(*this);
    SetzeAusdehnung(ziel);
}

bool Sheet::Takt(int64_t zeit) {
    if (!ablauf_.Laeuft())
        return false;
    const double t = ablauf_.Anteil(*this, zeit);
    if (t >= 1)
        ablauf_.Beende(*this);
    SetzeAusdehnung(von_ + (nach_ - von_) * Animation::Beschleunigungen::Abbremsend(t));
    return ablauf_.Laeuft();
}

/// To the nearest place of rest.
void Sheet::Raste(double ziel) {
    // Cleared before the state is set, because Gewechselt moves the sheet only when no drag is on.
    zieht_ = false;
    const auto zustaende = Erlaubt();
    // With rests at 56, 300 and 400, a goal of 200 is 144, 100 and 200 away and leads to 300.
    // Between equals the first, smaller one wins.
    const auto naechster = *std::min_element(zustaende.begin(), zustaende.end(), [&](auto a, auto b) {
        return std::abs(AusdehnungVon(a) - ziel) < std::abs(AusdehnungVon(b) - ziel);
    });
    // Setting the same state again would bring no change, so the way back has to be started here.
    if (naechster == Zustand())
        Bewege(AusdehnungVon(naechster));
    else
        SetZustand(naechster);
}

// What the user does ----------------------------------------------------------------------------

double Sheet::Entlang(Point weg) const {
    // Positive means that more of the sheet is seen: 30 upwards is a Y of -30 and gives 30 at the
    // bottom.
    const Point hier = Eingabe::WegIn(*this, weg);
    return IstUnten() ? -hier.Y : Kante() == SheetKante::Rechts ? -hier.X : hier.X;
}

void Sheet::BeginntZug(UIElement& blatt, Eingabe::ManipulationStartedEventArgs& e) {
    if (e.Source != &blatt)
        return;
    ablauf_.Beende(*this);
    zieht_ = true;
    anfang_ = ausdehnung_;
}

void Sheet::Gezogen(UIElement& blatt, Eingabe::ManipulationDeltaEventArgs& e) {
    // The way is counted from the start of the drag, hence anfang_ and not the current length.
    if (e.Source == &blatt && zieht_ && !e.Traege)
        SetzeAusdehnung(Begrenze(anfang_ + Entlang(e.Verschiebung), 0.0, AusdehnungVon(SheetZustand::Ganz)));
}

void Sheet::Geschleudert(UIElement& blatt, Eingabe::ManipulationInertiaStartingEventArgs& e) {
    constexpr double schwung = 0.2; // seconds
    if (e.Source != &blatt || !zieht_)
        return;
    const double tempo = Entlang({e.Geschwindigkeiten.LinearX, e.Geschwindigkeiten.LinearY});
    // Takes the speed out of the inertia, since the sheet goes to its place with its own movement.
    // At 300 with a speed of -800 a second the goal is 300 - 160 = 140, nearer to 56 than to 300.
    e.Geschwindigkeiten = {};
    Raste(ausdehnung_ + schwung * tempo);
}

void Sheet::Losgelassen(UIElement& blatt, Eingabe::ManipulationCompletedEventArgs& e) {
    // After a fling Raste has already cleared zieht_, so this is for a release without one.
    if (e.Source == &blatt && zieht_)
        Raste(ausdehnung_);
}

void Sheet::Schliesse(RoutedEventArgs& e) {
    if (Zustand() == SheetZustand::Verborgen)
        return;
    e.Handled = true;
    SetZustand(SheetZustand::Verborgen);
}

void Sheet::BeimSchleier(UIElement&, Eingabe::PointerEventArgs& e) { Schliesse(e); }

void Sheet::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Key == Key::Escape && !e.Wiederholung && IsModal())
        Schliesse(e);
}

void Sheet::BeiZurueck(RoutedEventArgs& e) {
    // A sheet at a side or a modal one closes. One that stays at the bottom folds, and only from
    // Halb up, by the order of the enum; folded already, it leaves the event to others.
    if (!IstUnten() || IsModal())
        return Schliesse(e);
    if (Zustand() < SheetZustand::Halb)
        return;
    e.Handled = true;
    SetZustand(SheetZustand::Eingeklappt);
}

/// Opens the sheet as far as it goes, or folds it.
void Sheet::KlappeUm() {
    const auto zustaende = Erlaubt();
    SetZustand(Zustand() == SheetZustand::Ganz ? zustaende.front() : zustaende.back());
}

void Sheet::BeimGriff(UIElement&, Eingabe::TappedEventArgs& e) {
    e.Handled = true;
    KlappeUm();
}

void Sheet::BeiGrifftaste(UIElement&, Eingabe::KeyEventArgs& e) {
    if (e.Wiederholung || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    if (e.Key == Key::Enter || e.Key == Key::Space) {
        e.Handled = true;
        return KlappeUm();
    }
    const auto zustaende = Erlaubt();
    const auto hier = std::find(zustaende.begin(), zustaende.end(), Zustand());
    // The state may not be among the allowed ones, such as Verborgen set on a sheet at the bottom
    // that isn't modal. It then counts as the smallest.
    const size_t i = hier == zustaende.end() ? 0 : size_t(hier - zustaende.begin());
    size_t ziel;
    if (e.Key == Key::Up && IstUnten())
        ziel = std::min(i + 1, zustaende.size() - 1);
    else if (e.Key == Key::Down && IstUnten())
        ziel = i == 0 ? 0 : i - 1;
    else
        return;
    e.Handled = true;
    SetZustand(zustaende[ziel]);
}

} // namespace Tervan::UI::Controls
