/*
 * Shows a page as a picture that comes from a language server, and turns clicks, drags, drops and
 * property changes into edits of its text. Input starts a coroutine that asks through Frage,
 * FrageBild or FrageEdit; WendeAn applies the edit in an answer, and BeiBild takes a new picture
 * and renews size, toolbox and selection after it. The selection is an index together with the
 * text it belongs to, so it can be followed through later versions. Edits take turns through
 * reihe_. Erlaube shows or hides the question for consent, and Beginne opens the preview.
 */
#include "app/designer/Seitendesigner.h"

#include "app/designer/Markupstelle.h"
#include "app/fenster/Anliegen.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/kern/BefehlsRegister.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/fehler/Meldung.h"
#include "basis/json/JsonForm.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/editor/Codeablage.h"
#include "ui/layout/Grid.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using namespace UI::Larix;
using UI::Layout::Dock;
using UI::Layout::ScrollBarVisibility;

namespace {

struct Groesse {
    const char16_t* Name;
    UI::Size Mass;
};
// Has the order of the entries in groesse_, whose index is used here directly. A width of 0 stands
// for the page's own size and must stay first.
constexpr Groesse Groessen[] = {{u"Wie die Seite", {}},
                                {u"400 × 300", {400, 300}},
                                {u"800 × 600", {800, 600}},
                                {u"1280 × 800", {1280, 800}},
                                {u"390 × 844 (Telefon)", {390, 844}}};
constexpr UI::Size Vorgabe{640, 400};   // of pages that don't say it
constexpr int32_t Abgelehnt = -32803;   // by the language server, though the question is right
constexpr double Zooms[] = {1, 1.5, 2}; // behind "Einpassen"

/// A number that the tag has as attribute, or 0.
double Zahlattribut(std::u16string_view tag, std::u16string_view name) {
    // A missing attribute and one that is no number, such as Auto, both give 0, which Seitenmass
    // takes as not said.
    return LiesZahl(Attributwert(tag, name).value_or(u""), Kultur::Invariant()).value_or(0);
}

/// The properties of an element, as the language server knows them. Changes become attributes.
class Elementquelle final : public PropertySource {
    // Holds the designer only weakly, as the designer holds its source. If the source lives
    // longer, a change of a property does nothing.
    TERVAN_KLASSE(Elementquelle, PropertySource, u"Tervan.Studio.App")
public:
    explicit Elementquelle(Seitendesigner& designer) : designer_(&designer) {}

    const Elementort& Element() const { return element_; }
    void Nimm(const std::vector<VorschauEigenschaft>& eigenschaften, std::u16string_view tag,
              Elementort element) {
        element_ = std::move(element);
        eintraege_.clear();
        for (const VorschauEigenschaft& e : eigenschaften) {
            // With x:Name="a" in the tag the property Name counts as set, though no attribute is
            // called just Name.
            const bool benannt = e.Name == u"Name" && Attributwert(tag, u"x:Name");
            eintraege_.push_back({.Name = e.Name,
                                  .Werttyp = PropertyItem::FindeWerttyp(e.Typ),
                                  .Wert = e.Wert,
                                  .Kategorie = e.Kategorie,
                                  .NurLesbar = e.NurLesbar,
                                  .IstGesetzt = benannt || Attributwert(tag, e.Name)});
        }
        Geaendert();
    }
    std::vector<PropertyItem> LiesEigenschaften() const override { return eintraege_; }
    Aufgabe<> SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) override {
        // Keeps the source alive over the wait, in which the designer may select something else
        // and let go of it.
        const Ref ich(this);
        const Ref<Seitendesigner> designer = designer_.Hole();
        if (!designer)
            co_return;
        // An edit that fails throws here, so the entries below keep their old value. They also
        // keep it when there is no new value to enter.
        co_await designer->SetzeAttribut(element_, eintrag.Name, wert);
        // Until the next picture tells: else the old value would come back, perhaps over a new one.
        for (PropertyItem& e : eintraege_)
            if (wert && e.Name == eintrag.Name && e.Kategorie == eintrag.Kategorie) {
                e.Wert = *wert;
                e.IstGesetzt = true;
            }
    }

private:
    const Schwach<Seitendesigner> designer_;
    Elementort element_;
    std::vector<PropertyItem> eintraege_;
};

} // namespace

// What it is made of ------------------------------------------------------------------------

Seitendesigner::Seitendesigner(IStudio& studio, EditorDokument& dokument)
    : studio_(studio), dokument_(&dokument) {}

void Seitendesigner::Aufbau() {
    DockPanel::Aufbau();
    BaueLeiste();
    BaueMeldung();
    kiste_->SetWidth(200);
    SetDock(*kiste_, Dock::Left);
    FuegeHinzu(kiste_);
    auto mitte = Neu<UI::Layout::Grid>();
    roller_->SetContent(bild_);
    mitte->FuegeHinzu(roller_);
    BaueFrage(*mitte);
    // Added last and without a side, after bar, message and toolbox have theirs. The question
    // shares the grid with the picture and so stands over it.
    FuegeHinzu(mitte);
    for (const auto& teil : std::initializer_list<Ref<UI::UIElement>>{kopf_, kiste_})
        teil->SetVisibility(UI::Visibility::Collapsed);

    // From the toolbox the selected element says where the new one goes. A drop passes no element,
    // so that its point decides.
    kiste_->Verlangt +=
        [this](const std::u16string& typ) { Starte(LegeAb(typ, bild_->Auswahlmitte(), auswahl_)); };
    bild_->Geklickt += [this](Point ort) {
        // The step is kept as well as started: Ziehe and Befolge wait for it, so that they work on
        // the element this click selects and not on the one before.
        klick_ = Klicke(ort);
        Starte(*klick_);
    };
    bild_->Doppelgeklickt += [this](Point ort) { Starte(Verdrahte(ort)); };
    bild_->Abgelegt +=
        [this](const std::u16string& typ, Point ort) { Starte(LegeAb(typ, ort, std::nullopt)); };
    bild_->Verschoben += [this](Point weg) { Starte(Ziehe({.Modus = u"lage", .Dx = weg.X, .Dy = weg.Y})); };
    bild_->Vergroessert +=
        [this](Point mass) { Starte(Ziehe({.Modus = u"groesse", .Breite = mass.X, .Hoehe = mass.Y})); };
    bild_->Befohlen += [this](Elementbefehl befehl) { Starte(Befolge(befehl)); };
    bild_->Bedient += [this](const Bedienung& eingabe) { Starte(Bediene(eingabe)); };
    bild_->Abonniere(SkalierungProperty, Rueckruf<>([this] { Starte(AendereGroesse()); }));
    dokument_.Hole()->Editor().SelectionChanged += {this, &Seitendesigner::FolgeText};
    AddHandler(KeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) { BeiTaste(e); });
}

/// Stands in the middle until the user agrees.
void Seitendesigner::BaueFrage(UI::Layout::Panel& flaeche) {
    frage_->SetSpacing(8);
    frage_->SetMargin({8, 8, 8, 8});
    frage_->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    frage_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    auto text = Neu<TextBlock>();
    text->SetText(u"Die Vorschau führt Code des Projekts und seine Bauschritte aus.\n"
                  u"Gefragt wird für jedes Projekt nur einmal.");
    text->SetTextAlignment(UI::Media::TextAusrichtung::Mitte);
    text->SetTextWrapping(TextWrapping::Wrap);
    frage_->FuegeHinzu(text);
    auto knopf = Neu<Button>();
    knopf->SetContent(u"Vorschau einschalten");
    knopf->Automation().SetHelpText(text->Text());
    knopf->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    knopf->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, UI::RoutedEventArgs&) {
        kopf_->SetVisibility(UI::Visibility::Visible);
        kopf_->Measure({ActualWidth(), ActualHeight()}); // a tool bar takes its items when it is measured
        groesse_->Focus(); // the question goes, and the keyboard goes on with what takes its place
        Zugestimmt();
    });
    // The preview event comes before the button sees the press, so handling it there prevents the
    // click.
    knopf->AddHandler(PreviewPointerPressedEvent,
                      [this](UIElement&, UI::Eingabe::PointerEventArgs& e) { VorKlickAufFrage(e); });
    // As long as no time is noted, each arrangement asks for a frame again: an earlier call may
    // have come before there was anybody to ask.
    knopf->Angeordnet += [this] {
        if (!gefragt_)
            Erscheine();
    };
    frage_->FuegeHinzu(knopf);
    frage_->SetVisibility(UI::Visibility::Collapsed); // until somebody knows
    flaeche.FuegeHinzu(frage_);
}

void Seitendesigner::Erscheine() {
    // Empty until Takt notes the time of the next frame, and VorKlickAufFrage lets no press
    // through in between.
    gefragt_.reset();
    if (auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->MeldeAnimation(*this);
}

/// With the first frame that shows the question.
bool Seitendesigner::Takt(int64_t zeit) {
    gefragt_ = zeit;
    return false;
}

/// Where it has just appeared, a click was meant for what was there before: such as the third one on a file
/// in a dialog.
void Seitendesigner::VorKlickAufFrage(UI::Eingabe::PointerEventArgs& e) {
    constexpr int64_t dauer = 500;
    // Both times must be far enough back. With the question shown at 1000, a press at 1400 is
    // swallowed and one at 1500 counts, if the time from Anliegen is 500 back as well.
    if (gefragt_ && e.Zeit >= *gefragt_ + dauer && JetztMs() >= Anliegen::DruckInAnderem() + dauer)
        return;
    e.Handled = true;
    if (!gefragt_)
        Erscheine();
    if (auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->LasseFokus(); // a blank would press it
}

/// In one line, so that the page keeps its height.
void Seitendesigner::BaueLeiste() {
    SetDock(*kopf_, Dock::Top);
    SetDock(*leiste_, Dock::Left);
    leiste_->SetBackground(nullptr);
    kopf_->FuegeHinzu(leiste_);
    hinweise_->SetMargin({8, 0, 8, 0});
    hinweise_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    hinweise_->SetTextTrimming(TextTrimming::CharacterEllipsis);
    hinweise_->SetOpacity(0.7);
    kopf_->FuegeHinzu(hinweise_);
    leiste_->Abonniere(ToolBar::HasOverflowItemsProperty,
                       Rueckruf<>([this] { // no more than "…" is left of it
                           hinweise_->SetOpacity(leiste_->HasOverflowItems() ? 0 : 0.7);
                       }));
    for (const Groesse& g : Groessen)
        groesse_->Items().Add(g.Name);
    zoom_->Items().Add(u"Einpassen");
    for (const double z : Zooms)
        zoom_->Items().Add(Verbinde(int32_t(z * 100), u" %"));
    groesse_->Automation().SetName(u"Grösse der Seite");
    zoom_->Automation().SetName(u"Zoom");
    for (const auto& feld : {groesse_, zoom_}) {
        // Chosen before the handler is added, so that building the bar starts no request.
        feld->SetSelectedIndex(0);
        feld->SetMargin({2, 0, 2, 0});
        feld->AddHandler(Selector::SelectionChangedEvent,
                         [this](UIElement&, SelectionChangedEventArgs&) { Starte(AendereGroesse()); });
        leiste_->Items().Add(feld);
    }
    const auto schalter = [&](const Ref<ToggleButton>& knopf, const char16_t* name, const char16_t* hilfe) {
        knopf->SetContent(name);
        ToolTipService::SetToolTip(*knopf, Verpacke(std::u16string(hilfe)));
        leiste_->Items().Add(knopf);
    };
    schalter(dunkel_, u"Dunkel", u"Zeigt die Seite im dunklen Design");
    schalter(bedienen_, u"Bedienen", u"Maus und Tastatur bedienen die Seite, statt sie zu bearbeiten");
    // Whether the page is dark goes to the server only with Oeffne, so the preview is opened anew.
    dunkel_->AddHandler(ButtonBase::ClickEvent,
                        [this](UIElement&, UI::RoutedEventArgs&) { Starte(Oeffne()); });
    bedienen_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, UI::RoutedEventArgs&) {
        bild_->SetBedienung(bedienen_->IsChecked() == true);
    });
    FuegeHinzu(kopf_);
}

void Seitendesigner::BaueMeldung() {
    fehler_->SetMargin({8, 4, 8, 4});
    SetDock(*fehler_, Dock::Bottom);
    FuegeHinzu(fehler_);
    fehler_->SetTextWrapping(TextWrapping::Wrap);
    fehler_->SetVisibility(UI::Visibility::Collapsed);
}

// Replaces both texts each time, so an old error doesn't stay. The error has a line of its own,
// which takes room only while it has text; the hints stand in the bar and in full in its tool tip.
void Seitendesigner::Melde(std::u16string_view fehler, std::u16string_view hinweise) {
    fehler_->SetText(std::u16string(fehler));
    fehler_->SetVisibility(fehler.empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    hinweise_->SetText(std::u16string(hinweise));
    ToolTipService::SetToolTip(*hinweise_, Verpacke(std::u16string(hinweise)));
}

// The picture -------------------------------------------------------------------------------

/// None for a page that is made to fit.
std::optional<double> Seitendesigner::Zoom() const {
    // Index 0 is "Einpassen" and -1 means no choice, so both give none; index 2 gives Zooms[1],
    // which is 1.5.
    const int32_t index = zoom_->SelectedIndex();
    return index > 0 ? std::optional(Zooms[index - 1]) : std::nullopt;
}

/// Pixels of the picture for one unit of the page: those of the screen, as far as the preview has so many.
double Seitendesigner::Schaerfe() const {
    // Limits the longer side of the picture. A page of 1280 × 800 at zoom 2 on a screen with
    // scaling 2 would want 4, but 4096 / 1280 allows only 3.2. Seitenmass gives no side of 0, so
    // the division holds.
    constexpr double hoechstens = 4096;
    const UI::Size mass = Seitenmass();
    return std::min(Zoom().value_or(1) * bild_->Skalierung(), hoechstens / std::max(mass.Width, mass.Height));
}

/// What the user has chosen, or else what the root element says, or has said until somebody began to write in
/// its tag.
UI::Size Seitendesigner::Seitenmass() const {
    const Groesse& g = Groessen[size_t(std::max(groesse_->SelectedIndex(), 0))];
    if (g.Mass.Width > 0)
        return g.Mass;
    const Ref<EditorDokument> dokument = dokument_.Hole();
    // The copy must live as long as the tag, which is a view into it.
    const std::u16string text = dokument ? dokument->Text() : std::u16string();
    const std::u16string_view wurzel = Wurzeltag(text);
    // While a tag such as <Page Width=" is being written, its size can't be read, and falling back
    // to Vorgabe would make the page jump.
    if (!IstGanzerTag(wurzel) && gezeigtesMass_.Width > 0)
        return gezeigtesMass_;
    // Each side falls back on its own: with just Width="300" the page is 300 × 400.
    const double breite = Zahlattribut(wurzel, u"Width"), hoehe = Zahlattribut(wurzel, u"Height");
    return {breite > 0 ? breite : Vorgabe.Width, hoehe > 0 ? hoehe : Vorgabe.Height};
}

void Seitendesigner::Beginne() {
    laeuft_ = true;
    kopf_->SetVisibility(UI::Visibility::Visible);
    kiste_->SetVisibility(UI::Visibility::Visible);
    Starte(Oeffne());
}

// Consent only hides the question here; opening is left to Beginne. Without consent the question
// comes up, and picture, selection and messages are cleared.
void Seitendesigner::Erlaube(bool erlaubt) {
    // Only a question that newly comes up starts the waiting time. A repeated call must not lock
    // the button once more.
    if (!erlaubt && frage_->Visibility() != UI::Visibility::Visible)
        Erscheine();
    frage_->SetVisibility(erlaubt ? UI::Visibility::Collapsed : UI::Visibility::Visible);
    // The old value tells whether consent is being withdrawn, so the server hears of it once and
    // not at each further call.
    const bool vorher = std::exchange(erlaubt_, erlaubt);
    if (erlaubt)
        return;
    laeuft_ = false;
    // The designer is a parameter and not a capture: the lambda object is gone after this
    // statement, while parameters live on in the coroutine.
    if (vorher)
        Starte([](Ref<Seitendesigner> ich) -> Aufgabe<> {
            VorschauSchliessenParams nein{.Zugestimmt = false};
            co_await ich->Frage(std::move(nein));
        }(Ref(this)));
    HebeAuswahlAuf();
    bild_->Leere();
    Melde({});
    kopf_->SetVisibility(UI::Visibility::Collapsed);
    kiste_->SetVisibility(UI::Visibility::Collapsed);
}

void Seitendesigner::Ruhe() {
    if (std::exchange(laeuft_, false))
        Starte([](Ref<Seitendesigner> ich) -> Aufgabe<> {
            co_await ich->Frage(VorschauSchliessenParams());
        }(Ref(this)));
}

void Seitendesigner::BeiBild(const VorschauBild& bild) {
    if (!dokument_.Hole())
        return; // closed meanwhile
    Zeige(bild);
    Starte(FuelleKiste());
    // Compares with the size last asked for. If the markup says another one now, a new picture is
    // needed, and that comes back here. AendereGroesse notes the size before it asks, so the
    // circle ends once the text keeps its size.
    if (Seitenmass() != gezeigtesMass_)
        return Starte(AendereGroesse());
    if (bild.Status != u"aktuell")
        return;
    // The element may have moved or changed in the new picture, so it is asked for again. If it is
    // gone from the text, the caret decides.
    if (const auto name = Auswahlort())
        Starte(FolgeAuswahl(*name));
    else
        FolgeText();
}

void Seitendesigner::Zeige(const VorschauBild& bild) {
    bild_->Nimm(bild, Schaerfe());
    // FolgeText compares this with the text: while they differ, the caret may stand in something
    // that the picture doesn't show yet.
    if (const Ref<EditorDokument> dokument = dokument_.Hole())
        bildstand_ = dokument->Stand();
    std::u16string hinweise;
    for (const std::u16string& hinweis : bild.Hinweise.value_or(std::vector<std::u16string>()))
        hinweise.append(hinweise.empty() ? u"" : u" ").append(hinweis);
    // Of a page that is being written the last picture stays, and that with its size: it would jump at each
    // tag.
    constexpr double satzbreite = 300;
    // With an outdated picture and at least 300 units of room the message goes into the bar, in
    // place of the hints; otherwise it gets the line at the bottom.
    const std::u16string meldung = bild.Meldung.value_or(u"");
    if (bild.Status == u"veraltet" && hinweise_->ActualWidth() >= satzbreite)
        Melde({}, meldung);
    else
        Melde(meldung, hinweise);
}

Aufgabe<> Seitendesigner::Oeffne() {
    const Ref ich(this);
    // Noted before the wait, so that BeiBild can tell whether the size has changed while the
    // picture was on its way.
    gezeigtesMass_ = Seitenmass();
    VorschauOeffnenParams frage{.Breite = gezeigtesMass_.Width,
                                .Hoehe = gezeigtesMass_.Height,
                                .Skalierung = Schaerfe(),
                                .Dunkel = dunkel_->IsChecked() == true,
                                .Zugestimmt = true};
    const VorschauBild bild = co_await Frage(std::move(frage));
    BeiBild(bild);
}

/// The project may have got other controls.
Aufgabe<> Seitendesigner::FuelleKiste() {
    const Ref ich(this);
    auto werkzeuge = co_await Frage(VorschauWerkzeugkisteParams());
    // This runs after each picture that BeiBild takes, and the same list leaves the toolbox
    // untouched.
    if (werkzeuge == werkzeuge_)
        co_return;
    werkzeuge_ = std::move(werkzeuge);
    kiste_->Nimm(werkzeuge_);
}

Aufgabe<> Seitendesigner::AendereGroesse() {
    const Ref ich(this);
    // The zoom applies at once, also while no preview runs; only a new picture needs the server. A
    // fitted page has nothing to scroll, so its bars are off.
    bild_->SetZoom(Zoom());
    const auto leisten = Zoom() ? ScrollBarVisibility::Auto : ScrollBarVisibility::Disabled;
    roller_->SetHorizontalScrollBarVisibility(leisten);
    roller_->SetVerticalScrollBarVisibility(leisten);
    if (!laeuft_)
        co_return;
    gezeigtesMass_ = Seitenmass();
    VorschauGroesseParams frage{
        .Breite = gezeigtesMass_.Width, .Hoehe = gezeigtesMass_.Height, .Skalierung = Schaerfe()};
    const VorschauBild bild = co_await Frage(std::move(frage));
    BeiBild(bild);
}

// What the language server does ----------------------------------------------------------------

void Seitendesigner::Starte(Aufgabe<> schritt) { Nebenbei(Fange(Ref(this), std::move(schritt))); }

// The parameter holds the designer until the step has ended, since nobody else waits for it. An
// Ausnahme ends here as a message.
Aufgabe<> Seitendesigner::Fange(Ref<Seitendesigner> ich, Aufgabe<> schritt) {
    const auto fenster = ich->studio_.Fenster();
    try {
        co_await schritt;
    } catch (const Ausnahme& fehler) {
        ich->Melde(fehler.Nachricht());
    }
}

// Sends one question, where P names the method and the type of the answer. The document is filled
// in here, so callers leave it out. Without a document or a connected server it throws, and under
// Starte that becomes a message.
template <typename P>
Aufgabe<typename P::Antwort> Seitendesigner::Frage(P frage) {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    const Ref<LspKunde> kunde = dokument && dokument->Anbindung ? dokument->Anbindung->Kunde() : nullptr;
    if (!kunde)
        throw InvalidOperationException(u"Der Sprachserver für Larix antwortet noch nicht.");
    // The text goes first, so that positions in question and answer refer to what stands in the
    // editor now.
    dokument->Anbindung->Sende();
    frage.TextDocument = Global::Lsp::TextDocumentIdentifier{dokument->Anbindung->Uri()};
    const CancellationToken abbruch;
    const Json antwort = co_await kunde->FrageRohAsync(P::Methode, NachJson(frage), abbruch);
    co_return VonJson<typename P::Antwort>(antwort);
}

/// Asks about a point. A picture that is older than the text or the sources comes up to date before that.
template <typename P>
Aufgabe<Seitendesigner::Antwort<P>> Seitendesigner::FrageBild(P frage) {
    const Ref ich(this);
    // Two rounds at most: a first refusal with Abgelehnt opens the preview anew and asks again, a
    // second one is thrown, and other errors are thrown at once.
    for (bool nochmal = true;; nochmal = false) {
        const Ref<EditorDokument> dokument = dokument_.Hole();
        if (!dokument)
            throw OperationCanceledException();
        // Taken before the wait, because places in the answer refer to this text; callers compare
        // it with the later one.
        std::u16string text = dokument->Text();
        try {
            auto inhalt = co_await Frage(frage);
            co_return Antwort<P>{std::move(inhalt), std::move(text)};
        } catch (const Global::JsonRpcFehler& fehler) {
            if (!nochmal || fehler.Code() != Abgelehnt)
                throw;
        }
        co_await Oeffne();
    }
}

// The selected element ----------------------------------------------------------------------------

/// Selects the element under a point, also in the text.
Aufgabe<> Seitendesigner::Klicke(Point ort) {
    const Ref ich(this);
    VorschauTrefferParams frage{.X = ort.X, .Y = ort.Y};
    const auto antwort = co_await FrageBild(std::move(frage));
    const auto& kette = antwort.Inhalt.Kette;
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (kette.empty() || !dokument)
        co_return;
    const Global::Lsp::Position stelle = kette[0].Range.Start;
    Global::Sprachen::Zeilentafel zeilen;
    // Line and column hold for the text that was asked about, so the index is worked out there and
    // only then carried over to the text of now. If that very spot was edited meanwhile, the click
    // comes to nothing.
    zeilen.Baue(antwort.Text);
    const auto damals = size_t(zeilen.Index(antwort.Text, {stelle.Line, stelle.Character}));
    const auto name = Spaeter(antwort.Text, dokument->Text(), damals);
    if (!name)
        co_return;
    // Must come before the caret moves: FolgeText then finds this element already selected and
    // doesn't ask a second time.
    auswahl_ = {dokument->Text(), *name};
    ZeigeImText(*name);
    co_await Waehle(*name);
}

/// Selects nothing there, so that what is typed next replaces nothing.
void Seitendesigner::ZeigeImText(size_t name) {
    if (const Ref<EditorDokument> dokument = dokument_.Hole())
        dokument->Editor().SetCaretIndex(int32_t(name));
}

/// In the text as it is now.
std::optional<size_t> Seitendesigner::Jetzt(const Elementort& element) const {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    return dokument ? Spaeter(element.Text, dokument->Text(), element.Name) : std::nullopt;
}
std::optional<size_t> Seitendesigner::Auswahlort() const {
    return auswahl_ ? Jetzt(*auswahl_) : std::nullopt;
}

Aufgabe<> Seitendesigner::Waehle(size_t name) {
    const Ref ich(this);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument)
        co_return;
    // Set before the question, so that a later choice can be told from this one when the answer
    // comes.
    auswahl_ = {dokument->Text(), name};
    const auto [zeile, spalte] = dokument->Editor().Document().Position(int32_t(name));
    VorschauEigenschaftenParams frage{.Position = Global::Lsp::Position{zeile, spalte}};
    const VorschauEigenschaften element = co_await Frage(std::move(frage));
    // The answer is dropped if its element is gone or another was selected during the wait;
    // otherwise an old frame would replace the newer choice.
    const auto jetzt = Auswahlort();
    if (!jetzt || !auswahl_ || auswahl_->Name != name)
        co_return;
    const bool beweglich =
        std::ranges::count(element.Eigenschaften, u"Canvas.Left", &VorschauEigenschaft::Name) > 0;
    bild_->Umrahme(Rect{element.X, element.Y, element.B, element.H}, beweglich);
    const std::u16string text = dokument->Text();
    // The text is cut so that it begins with the "<" of the element, which makes its own tag the
    // first one found.
    const std::u16string_view tag = Wurzeltag(std::u16string_view(text).substr(*jetzt - 1));
    Ref<Elementquelle> quelle = Als<Elementquelle>(quelle_);
    if (!quelle || Jetzt(quelle->Element()) != jetzt) // else the user may be typing in its properties
        quelle = Neu<Elementquelle>(*this);
    quelle->Nimm(element.Eigenschaften, tag, {text, *jetzt});
    quelle_ = quelle;
    AuswahlGeaendert();
}

void Seitendesigner::HebeAuswahlAuf() {
    auswahl_.reset();
    bild_->Umrahme(std::nullopt);
    quelle_ = nullptr;
    AuswahlGeaendert();
}

/// Not while somebody types: the next picture will tell.
void Seitendesigner::FolgeText() {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument || !laeuft_ || dokument->Stand() != bildstand_)
        return;
    // In a closing tag or a comment there is no name, and the selection stays. An element that is
    // already selected is passed over, so setting the caret to it starts nothing new.
    const auto name = Elementname(dokument->Text(), size_t(dokument->Editor().CaretIndex()));
    if (name && Auswahlort() != name)
        Starte(FolgeAuswahl(*name));
}

/// As Waehle, but what isn't in the picture is no error: nothing is selected then. What was selected stays so
/// until the picture has come up to date with the text.
Aufgabe<> Seitendesigner::FolgeAuswahl(size_t name) {
    const Ref ich(this);
    try {
        co_await Waehle(name);
    } catch (const Ausnahme&) {
        // Waehle has already moved auswahl_. If the properties still belong to the same element,
        // only a renewal has failed and they stay; if they belong to another one, the selection is
        // lifted.
        const auto* quelle = Als<Elementquelle>(quelle_);
        if (!quelle || Jetzt(quelle->Element()) != Auswahlort())
            HebeAuswahlAuf();
    }
}

/// What searches, goes somewhere or takes back concerns the text, also while the picture has the keyboard.
void Seitendesigner::BeiTaste(UI::Eingabe::KeyEventArgs& e) {
    using UI::Eingabe::Key;
    using UI::Eingabe::ModifierKeys;
    const Ref<EditorDokument> dokument = dokument_.Hole();
    // Control with Alt is how AltGr arrives on many keyboards, and that types characters, so it
    // doesn't count.
    const bool strg = Hat(e.Modifikatoren, ModifierKeys::Control) && !Hat(e.Modifikatoren, ModifierKeys::Alt);
    const bool nimmtZurueck = strg && (e.Key == Key::Z || e.Key == Key::Y);
    const bool sucht =
        strg ? e.Key == Key::F || e.Key == Key::H || e.Key == Key::G : e.Key == Key::F3 || e.Key == Key::F8;
    if (!dokument || e.Source != bild_.get() || (!nimmtZurueck && !sucht))
        return;
    if (nimmtZurueck)
        auswahl_.reset(); // the caret goes where something changes
    e.Handled = true;
    // A real key press raises the preview event first and then the other one, so the editor gets
    // both in this order until one is handled.
    for (const auto* ereignis : {&PreviewKeyDownEvent, &KeyDownEvent}) {
        UI::Eingabe::KeyEventArgs weiter(*ereignis);
        weiter.Key = e.Key;
        weiter.Modifikatoren = e.Modifikatoren;
        dokument->Editor().RaiseEvent(weiter);
        if (weiter.Handled)
            return;
    }
}

// The framed element and the clipboard ------------------------------------------------------------

Aufgabe<> Seitendesigner::Befolge(Elementbefehl befehl) {
    const Ref ich(this);
    // Held to the end of the method, so that edits come one after the other and each finds the
    // text that the last one left.
    const auto halt = co_await reihe_.Nimm();
    if (klick_)
        co_await *klick_;
    const Ref<EditorDokument> dokument = dokument_.Hole();
    const auto* quelle = Als<Elementquelle>(quelle_);
    // Takes the element whose properties are shown, as auswahl_ may already point to one whose
    // answer hasn't come yet.
    const auto name = quelle ? Jetzt(quelle->Element()) : std::nullopt;
    if (!dokument || !name)
        co_return;
    if (befehl == Elementbefehl::Einfuegen) {
        Elementort element{dokument->Text(), *name};
        co_await FuegeEin(std::move(element));
        co_return;
    }
    const std::u16string text = dokument->Text();
    const auto [von, bis] = Elementbereich(text, *name);
    // Deleting skips the clipboard and copying skips the deletion; what is neither does both. If
    // the clipboard can't be written, nothing is deleted.
    if (befehl != Elementbefehl::Loeschen &&
        !Codeablage::Schreibe(dokument->Editor(), std::u16string_view(text).substr(von, bis - von)))
        co_return;
    if (befehl != Elementbefehl::Kopieren)
        Loesche(*name);
}

/// What is around it is selected then.
void Seitendesigner::Loesche(size_t name) {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    const std::u16string text = dokument->Text();
    // Looked up before the text changes. The parent's name stands in front of the range that goes,
    // so its index also holds in the new text.
    const auto eltern = Elternname(text, name);
    if (!eltern)
        throw InvalidOperationException(u"Die Seite selbst lässt sich hier nicht löschen.");
    const auto [von, bis] = MitZeile(text, Elementbereich(text, name));
    if (!dokument->ErsetzeMehrere({{int32_t(von), int32_t(bis), u""}}))
        return;
    // This empties auswahl_, so the parent is entered only afterwards, but still before the caret
    // moves and FolgeText looks.
    HebeAuswahlAuf();
    auswahl_ = {dokument->Text(), *eltern};
    ZeigeImText(*eltern);
    dokument->Anbindung->Sende();
}

Aufgabe<> Seitendesigner::FuegeEin(Elementort element) {
    // Takes no turn of its own, as Befolge already holds it. With no text in the clipboard the
    // server gets empty markup.
    const Ref ich(this);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    VorschauAblegenParams frage{.Markup = Codeablage::Lies(dokument->Editor()).value_or(u"")};
    VorschauAblage neues = co_await FrageEdit(std::move(frage), std::move(element));
    co_await WaehleNeues(std::move(neues));
}

// Edits -----------------------------------------------------------------------------------------

/// An answer to a text that has changed meanwhile would hit something else, so the question comes again.
/// `ziel` is where a new line goes, if not into the page.
template <typename P>
Aufgabe<typename P::Antwort> Seitendesigner::FrageEdit(P frage, std::optional<Elementort> element,
                                                       Ref<EditorDokument> ziel) {
    const Ref ich(this);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument)
        throw OperationCanceledException();
    if constexpr (requires { frage.TabSize; }) {
        const CodeEditor& neues = (ziel ? *ziel : *dokument).Editor(); // indents as its text does
        frage.TabSize = neues.TabSize();
        frage.InsertSpaces = neues.InsertSpaces();
    }
    constexpr int versuche = 10; // until somebody who types has to wait for a pause
    for (int i = 0; i < versuche; i++) {
        if constexpr (requires { frage.Position; })
            if (element) {
                // Worked out anew in each round, as typing in front of the element moves it.
                const auto name = Jetzt(*element);
                if (!name)
                    throw InvalidOperationException(u"Das Element gibt es so nicht mehr.");
                const auto [zeile, spalte] = dokument->Editor().Document().Position(int32_t(*name));
                frage.Position = Global::Lsp::Position{zeile, spalte};
            }
        const auto antwort = co_await FrageBild(frage);
        // An answer counts only if the text is still the one it was made for, since its edit
        // consists of places in that text.
        if (antwort.Text == dokument->Text())
            co_return antwort.Inhalt;
    }
    throw InvalidOperationException(u"Der Text wurde inzwischen geändert.");
}

/// Fails with the reason, such as that a file can only be read.
Aufgabe<> Seitendesigner::WendeAn(Json edit) {
    const Ref ich(this);
    if (edit.IstObjekt()) {
        auto bearbeitung = Global::Lsp::LspLeser::Bearbeitung(edit);
        const auto grund = co_await studio_.Sprachen().BearbeitungenAnwenden(std::move(bearbeitung));
        if (grund)
            throw InvalidOperationException(*grund);
    }
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (dokument && dokument->Anbindung)
        dokument->Anbindung->Sende(); // the picture need not wait for a pause
}

template <typename P>
Aufgabe<> Seitendesigner::Bearbeite(P frage, Elementort element) {
    const Ref ich(this);
    // The turn covers question and change together; otherwise another edit could come in between.
    const auto halt = co_await reihe_.Nimm();
    const VorschauSetzen antwort = co_await FrageEdit(std::move(frage), std::move(element));
    co_await WendeAn(antwort.Edit);
}

Aufgabe<> Seitendesigner::SetzeAttribut(Elementort element, std::u16string name,
                                        std::optional<std::u16string> wert) {
    VorschauSetzenParams frage{.Name = std::move(name), .Wert = std::move(wert)};
    co_await Bearbeite(std::move(frage), std::move(element));
}

/// What is dragged was perhaps selected by the same press.
Aufgabe<> Seitendesigner::Ziehe(VorschauZiehenParams frage) {
    const Ref ich(this);
    if (klick_)
        co_await *klick_;
    if (auswahl_)
        co_await Bearbeite(std::move(frage), *auswahl_);
}

/// Into an element or one around that; or else into what is there.
Aufgabe<> Seitendesigner::LegeAb(std::u16string typ, Point ort, std::optional<Elementort> element) {
    const Ref ich(this);
    const auto halt = co_await reihe_.Nimm();
    // Without an element the position stays blank, and only X and Y say where the new one goes.
    VorschauAblegenParams frage{.Typ = std::move(typ), .X = ort.X, .Y = ort.Y};
    VorschauAblage neues = co_await FrageEdit(std::move(frage), std::move(element));
    co_await WaehleNeues(std::move(neues));
}

/// Writes what the language server has made of a new element, and selects that.
Aufgabe<> Seitendesigner::WaehleNeues(VorschauAblage neues) {
    const Ref ich(this);
    co_await WendeAn(neues.Edit);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument)
        co_return;
    // Auswahl refers to the text with the edit in it, so the index can only be worked out after
    // WendeAn.
    const auto [zeile, spalte] = neues.Auswahl.Start;
    const auto name = size_t(dokument->Editor().Document().Index({zeile, spalte}));
    // Frame and properties aren't asked for here: the next picture brings them through BeiBild.
    auswahl_ = {dokument->Text(), name};
    ZeigeImText(name);
    bild_->Focus(); // also from the toolbox
}

/// Goes to the handler of the element's main event, and writes one where there is none.
Aufgabe<> Seitendesigner::Verdrahte(Point ort) {
    // Asks twice. The first answer tells which code file is concerned, and that is opened and, if
    // changed, saved; the second is for the sources as they are then, and its edit is the one that
    // is written.
    const Ref ich(this);
    const auto halt = co_await reihe_.Nimm();
    const VorschauEreignisParams frage{.X = ort.X, .Y = ort.Y};
    const Anliegen anliegen(studio_);
    VorschauEreignis antwort = co_await FrageEdit(frage, std::nullopt);
    if (!anliegen.Gilt())
        co_return;
    // Said here, before the code is in front.
    const Ref<EditorDokument> seite = dokument_.Hole();
    // Only an answer with an edit needs a page that can be written; without one the way to the
    // handler stays open.
    const std::u16string grund = seite && antwort.Edit.IstObjekt() ? seite->Sperrgrund() : std::u16string();
    if (!grund.empty())
        throw InvalidOperationException(u"Hier lässt sich kein Handler schreiben: " + grund);
    const std::u16string uri = antwort.Ziel.Uri;
    // What is written in an editor can be taken back.
    const auto code = co_await studio_.OeffneDateiAsync(Dateiuri::Pfad(uri).value_or(u""));
    if (!code)
        co_return;
    if (code->Geaendert()) // the language server knows sources as they are on the disk
        co_await studio_.Befehle().AusfuehrenAsync(u"studio.speichern");
    // Still changed means that it wasn't saved, and the server would answer for old sources.
    if (code->Geaendert())
        co_return;
    const Anliegen folge(studio_);
    // The code file is passed along, so that new lines are indented with its settings and not with
    // those of the page.
    antwort = co_await FrageEdit(frage, std::nullopt, code);
    // Asked before the edit and the saving, so that these have no say in whether the jump follows.
    const bool wartet = folge.Gilt();
    co_await WendeAn(antwort.Edit);
    if (code->Geaendert())
        co_await studio_.Befehle().AusfuehrenAsync(u"studio.speichern");
    if (wartet)
        studio_.Springe(uri, antwort.Ziel.Range);
}

/// Of moves, only those count that the preview can follow.
Aufgabe<> Seitendesigner::Bediene(Bedienung eingabe) {
    const Ref ich(this);
    // While an answer is still out, moves are dropped, as a later one tells the newer place; other
    // input is sent all the same.
    if (!laeuft_ || (bedienungen_ > 0 && eingabe.Ereignis == std::u16string_view(u"bewegen")))
        co_return;
    VorschauEingabeParams frage{.Ereignis = eingabe.Ereignis,
                                .X = eingabe.Ort.X,
                                .Y = eingabe.Ort.Y,
                                .Taste = 1,
                                .Rad = eingabe.Rad,
                                .Text = eingabe.Text,
                                .Key = eingabe.Key,
                                .Mod = int32_t(eingabe.Mod)};
    bedienungen_++;
    VorschauBild bild;
    try {
        bild = co_await Frage(std::move(frage));
    } catch (...) {
        // Counted down on failure too, or else moves would be dropped from then on.
        bedienungen_--;
        throw;
    }
    bedienungen_--;
    // Goes to Zeige and not to BeiBild, so size, toolbox and selection stay as they are: using the
    // page doesn't edit its markup.
    Zeige(bild);
}

} // namespace Tervan::Studio::App
