/*
 * Implements the window as the root of a tree of elements, tied to a host window while it is
 * shown. Show makes the host window and bindung_; BeiAenderung brings the host's changes into the
 * properties, and the Changed callbacks send the program's changes back, with vomHost_ keeping the
 * two from echoing. Closing asks in FrageSchliessen and ends in Beende, which does its work once.
 * Owners hold their windows strongly and are held weakly. A dialog is a shown window with a
 * promise in dialog_, which BeendeDialog answers.
 */
#include "ui/controls/fenster/Window.h"

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/IFormular.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/ueberlagerung/FokusHilfe.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEintrag.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Controls {

using Hosts::FensterAenderungsArt;

namespace {

constexpr double MaxLage = 1'000'000;
constexpr int MaxBesitzer = 1024;
constexpr size_t MaxBesuche = 1'000'000;

// NaN passes, as it stands for a place not chosen yet; infinity and what lies beyond a million
// either way is refused.
bool IstLage(double wert) { return std::isnan(wert) || std::abs(wert) <= MaxLage; }

} // namespace

TERVAN_DEFINIERE(Window, TitleProperty, .Changed = &Window::TitelGeaendert);
TERVAN_DEFINIERE(Window, WindowStateProperty, .Changed = &Window::ZustandGeaendert,
                 .Validate = IstMitglied<Hosts::WindowState>);
TERVAN_DEFINIERE(Window, IsActivePropertyKey);
TERVAN_DEFINIERE(Window, LeftProperty, .DefaultValue = Unbestimmt, .Changed = &Window::LageGeaendert,
                 .Validate = IstLage);
TERVAN_DEFINIERE(Window, TopProperty, .DefaultValue = Unbestimmt, .Changed = &Window::LageGeaendert,
                 .Validate = IstLage);
TERVAN_DEFINIERE(Window, ShowInTaskbarProperty, .DefaultValue = true);

void Window::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ContextMenuService::Klasse().RichteEin(); // the right button opens menus from the start on
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Window::NimmTaste);
    // Focus decides which button Enter would press, so a move of it marks that button anew.
    for (const auto* fokus : {&GotFocusEvent, &LostFocusEvent})
        fokus->RegisterClassHandler(
            Klasse(), [](Window& fenster, RoutedEventArgs&) { fenster.AktualisiereStandard(); });
}

void UserControl::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void Window::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Fenster);
    Abonniere(ContentProperty, Rueckruf<>(this, &Window::TitelGeaendert)); // a text in it is not its name
    Abonniere(WidthProperty, Rueckruf<>(this, &Window::GroesseGeaendert));
    Abonniere(HeightProperty, Rueckruf<>(this, &Window::GroesseGeaendert));
}

ControlTemplate* Window::StandardVorlage() const {
    // One template serves all windows; a window shows its own background through the binding.
    static const auto vorlage = ControlTemplate::Fuer<Window>([](Window&, VorlagenKontext& kontext) {
        auto rahmen = Neu<Border>();
        kontext.Binde(*rahmen, Border::BackgroundProperty, BackgroundProperty);
        rahmen->SetChild(Darsteller(kontext));
        return rahmen;
    });
    return vorlage.get();
}

Window* Window::FensterVon(const Visual& element) { return element.Naechstes<Window>(); }

Size Window::Wunschgroesse() const {
    // NaN means not chosen: a window with just a width of 300 becomes 300 by 600.
    return {std::isnan(Width()) ? 800 : Width(), std::isnan(Height()) ? 600 : Height()};
}

Dienste::IDateiauswahl* Window::Dateiauswahl() const {
    return bindung_ ? bindung_->EingabeVerwaltung().Dateiauswahl : nullptr;
}

// Showing ---------------------------------------------------------------------------------------

void Window::Show(Ref<Hosts::ITervanHost> host) {
    if (!host)
        throw ArgumentNullException(u"host");
    PruefeZugriff();
    if (geschlossen_)
        throw InvalidOperationException(u"Ein geschlossenes Fenster lässt sich nicht wieder zeigen.");
    if (bindung_)
        return fenster_->Aktiviere();
    if (VisualParent())
        throw InvalidOperationException(
            u"Ein Fenster ist immer eine Wurzel; es darf keinen Elternteil haben.");

    SignalArgs::Bereich bereich;
    const Size groesse = Wunschgroesse();
    Ref<Hosts::IHostWindow> fenster = host->ErzeugeFenster({.Titel = std::u16string(Title()),
                                                            .Breite = groesse.Width,
                                                            .Hoehe = groesse.Height,
                                                            .ImTaskleiste = ShowInTaskbar(),
                                                            .NimmtTastatur = NimmtTastatur});
    try {
        // If this fails, nothing else would close the host window yet, so it is disposed of here.
        bindung_ = Neu<Hosts::Fensterbindung>(fenster, Ref<UIElement>(this));
    } catch (...) {
        fenster->Dispose();
        throw;
    }
    // A service the host brings goes first. One made here is kept in the member, as the place it
    // is entered in holds a plain pointer.
    if (auto& dienst = bindung_->EingabeVerwaltung().Dateiauswahl; !dienst && Dateidialoge) {
        dateiauswahl_ = Dateidialoge(*this);
        dienst = Als<Dienste::IDateiauswahl>(dateiauswahl_);
    }
    if (auto& dienst = bindung_->EingabeVerwaltung().Druckdienst; !dienst && Druckdialoge) {
        druckdienst_ = Druckdialoge(*this);
        dienst = Als<Dienste::IDruckdienst>(druckdienst_);
    }
    host_ = std::move(host);
    host_->DarstellungGeaendert += {this, &Window::FolgeSystem};
    // Needs bindung_, so it can't come before the binding is made.
    FolgeSystem(host_->SystemDarstellung());
    fenster_ = fenster;
    fenster->Geaendert += {this, &Window::BeiAenderung};
    fenster->SchliessenAngefragt += {this, &Window::BeiAnfrage};
    bindung_->Geschlossen += {this, &Window::Beende};

    // Owner and owned may be shown in either order, so both directions are tied here, as far as
    // the other host window exists.
    if (const Ref<Window> besitzer = besitzer_.Hole(); besitzer && besitzer->fenster_)
        fenster->SetzeBesitzer(besitzer->fenster_.get());
    for (const auto& besessenes : besessene_)
        if (besessenes->fenster_)
            besessenes->fenster_->SetzeBesitzer(fenster.get());
    if (WindowState() != Hosts::WindowState::Normal)
        fenster->SetzeZustand(WindowState());
    LageGeaendert();
    fenster->Zeige();
    // Showing can already have led to a close, and then Beende has cleared bindung_.
    if (bindung_)
        UebernimmLage();
}

void Window::FolgeSystem(const Hosts::SystemDarstellung& system) {
    bindung_->Fensterwurzel().SetValue(Animation::Bewegung::ReduziertProperty, system.BewegungReduziert);
}

/// What changes inside comes from the host and is not sent back to it.
template <typename F>
void Window::VomHost(F&& schritt) {
    // The former value is put back, also when the step throws, so nested calls stay marked until
    // the outermost ends.
    const bool vorher = std::exchange(vomHost_, true);
    Endlich(std::forward<F>(schritt), [&] { vomHost_ = vorher; });
}

void Window::BeiAenderung(const Hosts::FensterAenderung& aenderung) {
    auto groesse = [&] {
        VomHost([&] {
            SetWidth(aenderung.Groesse.Width);
            SetHeight(aenderung.Groesse.Height);
        });
    };
    // Size first, then state, so that whoever hears of the state finds the size that goes with it.
    auto zustand = [&](Hosts::WindowState neu) {
        groesse();
        VomHost([&] { SetWindowState(neu); });
    };
    switch (aenderung.Art) {
    case FensterAenderungsArt::Groesse:
        groesse();
        break;
    case FensterAenderungsArt::Aktiviert:
    case FensterAenderungsArt::Deaktiviert:
        SetIsActive(aenderung.Art == FensterAenderungsArt::Aktiviert);
        Menu::VergissAlt();
        // A dialog that didn't take the keyboard when it was shown holds its owner from here on.
        if (IsActive())
            HalteBesitzer();
        // A handler of IsActive may have closed the window; then there is nothing left to close
        // menus in.
        if (!IsActive() && bindung_)
            SchliesseKlappen();
        break;
    case FensterAenderungsArt::Minimiert:
        zustand(Hosts::WindowState::Minimized);
        break;
    case FensterAenderungsArt::Wiederhergestellt:
        zustand(Hosts::WindowState::Normal);
        break;
    case FensterAenderungsArt::Maximiert:
        zustand(Hosts::WindowState::Maximized);
        break;
    case FensterAenderungsArt::Vollbild:
        zustand(Hosts::WindowState::FullScreen);
        break;
    case FensterAenderungsArt::Lage:
        UebernimmLage();
        break;
    default:
        break;
    }
}

std::optional<Point> Window::HostLage() const {
    auto* host = Als<Hosts::IHostLage>(fenster_);
    return host ? host->Lage() : std::nullopt;
}

void Window::UebernimmLage() {
    const auto lage = HostLage();
    if (!lage || !lage->IstEndlich())
        return;
    // Compared before limiting, so LocationChanged comes once per place. Left and Top are written
    // all the same; a host place of 2,000,000 becomes 1,000,000, which IstLage accepts.
    const bool neu = std::exchange(letzteLage_, lage) != lage;
    VomHost([&] {
        SetLeft(Begrenze(lage->X, -MaxLage, MaxLage));
        SetTop(Begrenze(lage->Y, -MaxLage, MaxLage));
    });
    if (neu)
        Anwendung::Versuche([&] { LocationChanged(*this); });
}

void Window::TitelGeaendert() {
    Automation().SetName(std::u16string(Title()));
    if (fenster_)
        fenster_->SetzeTitel(Title());
}

void Window::ZustandGeaendert() {
    if (fenster_ && !vomHost_)
        fenster_->SetzeZustand(WindowState());
}

void Window::GroesseGeaendert() {
    if (fenster_ && !vomHost_)
        fenster_->SetzeGroesse(Wunschgroesse());
}

void Window::LageGeaendert() {
    // Nothing is sent until both are known, so with just Left set the host keeps the place it has.
    if (auto* host = Als<Hosts::IHostLage>(fenster_);
        host && !vomHost_ && !std::isnan(Left()) && !std::isnan(Top()))
        host->SetzeLage({Left(), Top()});
}

// Closing ---------------------------------------------------------------------------------------

bool Window::Close() {
    PruefeZugriff();
    if (geschlossen_)
        return true;
    SignalArgs::Bereich bereich;
    // While the question runs, another Close from within a handler answers false instead of asking
    // again.
    if (fragt_ || FrageSchliessen())
        return false;
    // The local reference outlives the call, in which Beende clears fenster_.
    if (fenster_)
        Ref<Hosts::IHostWindow>(fenster_)->Dispose(); // which ends in Beende
    else
        Beende();
    return true;
}

/// The user goes on elsewhere: menus close, and whatever else a press beside it would close.
void Window::SchliesseKlappen() {
    Fensterwurzel& fenster = bindung_->Fensterwurzel();
    MenuBase::SchliesseOffene(fenster);
    for (size_t i = fenster.Overlays().VisualChildrenCount(); i > 0; i--)
        fenster.Overlays().SchliesseOberstes();
}

void Window::BeiAnfrage(CancelEventArgs& frage) { frage.Cancel = fragt_ || FrageSchliessen(); }

/// True when somebody keeps the window open.
UIElement* Window::Seite() const {
    // Content counts just when it is an element and sits in this window; a text gives null.
    auto* seite = Als<UIElement>(Content());
    return seite && Enthaelt(seite) ? seite : nullptr;
}

// A failure keeps the window open, like a refusal. The owned windows are asked after this one has
// agreed, and fragt_ is reset even when something throws.
bool Window::FrageSchliessen() {
    CancelEventArgs frage;
    fragt_ = true;
    Endlich(
        [&] {
            if (!Anwendung::Versuche([&] {
                    FokusHilfe::VollendeEingabe(*this);
                    OnClosing(frage);
                }))
                frage.Cancel = true;
            if (!frage.Cancel)
                frage.Cancel = BesesseneBrechenAb();
        },
        [&] { fragt_ = false; });
    return frage.Cancel;
}

bool Window::BesesseneBrechenAb() {
    // A copy, as handlers may close or release windows meanwhile. The first refusal ends the
    // questions; asking alone closes nothing, and windows not shown aren't asked.
    const auto besessene = besessene_;
    return std::any_of(besessene.begin(), besessene.end(),
                       [](const auto& fenster) { return fenster->fenster_ && fenster->FrageSchliessen(); });
}

void Window::Beende() {
    // Close, the binding and an owner that ends can all lead here; a second call does nothing.
    if (std::exchange(geschlossen_, true))
        return;
    // The owner's list may hold the last reference, which is erased next.
    Ref<Window> halt(this);
    SignalArgs::Bereich bereich;
    if (const Ref<Window> besitzer = besitzer_.Hole())
        std::erase(besitzer->besessene_, halt);
    if (const Ref<Hosts::IHostWindow> fenster = std::exchange(fenster_, nullptr)) {
        fenster->Geaendert -= {this, &Window::BeiAenderung};
        fenster->SchliessenAngefragt -= {this, &Window::BeiAnfrage};
    }
    // Dropped before the handlers run, so code there finds a window that is no longer shown.
    bindung_ = nullptr;
    if (const Ref<Hosts::ITervanHost> host = std::exchange(host_, nullptr))
        host->DarstellungGeaendert -= {this, &Window::FolgeSystem};
    // The dialog is answered even when a handler throws; otherwise its caller would wait for ever.
    Endlich(
        [&] {
            SetIsActive(false);
            BeendeBesessene();
            Anwendung::Versuche([&] { OnClosed(); });
        },
        [&] { BeendeDialog(); });
}

void Window::BeendeBesessene() {
    Sammler fehler;
    // A copy, because each window takes itself out of besessene_ in Beende. Errors are collected
    // and thrown at the end, so one failure doesn't leave the others open.
    const auto besessene = besessene_;
    for (const auto& besessenes : besessene)
        SignalArgs::Versuche(fehler, [&] {
            if (const Ref<Hosts::IHostWindow> fenster = besessenes->fenster_)
                fenster->Dispose();
            else
                besessenes->Beende();
        });
    fehler.Wirf();
}

// Owner and dialogs ---------------------------------------------------------------------------------

void Window::SetOwner(Window* besitzer) {
    PruefeZugriff();
    const Ref<Window> alt = besitzer_.Hole();
    if (alt == besitzer)
        return;
    if (dialog_)
        throw InvalidOperationException(u"Der Besitzer eines offenen Dialogs lässt sich nicht ändern.");
    if (besitzer && besitzer->geschlossen_)
        throw InvalidOperationException(u"Ein geschlossenes Fenster kann nicht Besitzer sein.");
    // Walks up from the new owner and refuses a circle: if A owns B, making B the owner of A meets
    // A at the second step. The checks come before the first change, so a refusal leaves both
    // lists as they were.
    int tiefe = 0;
    for (Window* w = besitzer; w; w = w->Owner()) {
        if (++tiefe > MaxBesitzer)
            throw InvalidOperationException(u"Die Besitzerkette ist zu tief.");
        if (w == this)
            throw InvalidOperationException(
                u"Ein Fenster kann nicht sich selbst oder einem seiner besessenen Fenster gehören.");
    }
    const Ref<Window> halt(this);
    if (alt)
        std::erase(alt->besessene_, halt);
    besitzer_ = Schwach<Window>(besitzer);
    if (besitzer)
        besitzer->besessene_.push_back(halt);
    if (fenster_)
        fenster_->SetzeBesitzer(besitzer ? besitzer->fenster_.get() : nullptr);
}

Aufgabe<bool> Window::ZeigeDialogAsync() {
    const Ref<Window> besitzer = besitzer_.Hole();
    if (!besitzer || !besitzer->host_)
        throw InvalidOperationException(
            u"Ein Dialog ohne Host braucht einen gezeigten Owner oder ZeigeDialogAsync(host).");
    return ZeigeDialogAsync(besitzer->host_);
}

Aufgabe<bool> Window::ZeigeDialogAsync(Ref<Hosts::ITervanHost> host) {
    if (!host)
        throw ArgumentNullException(u"host");
    PruefeZugriff();
    if (bindung_)
        throw InvalidOperationException(u"Das Fenster ist schon offen; ein Dialog muss neu gezeigt werden.");
    const Ref<Window> halt(this);
    const auto vorher = std::pair(dialog_, ergebnis_); // one that is just closing still has to answer
    dialog_.emplace();
    ergebnis_ = std::nullopt;
    // Fetched before Show, as the window may close within it; BeendeDialog has then emptied
    // dialog_, but the answer is still in this task.
    const Aufgabe<bool> antwort = dialog_->HoleAufgabe();
    try {
        Show(std::move(host));
    } catch (...) {
        std::tie(dialog_, ergebnis_) = vorher;
        throw;
    }
    if (NimmtTastatur)
        HalteBesitzer();
    FokussiereErstes();
    return antwort;
}

/// A dialog that has closed itself while it was being shown leaves its owner as it is.
void Window::HalteBesitzer() {
    const Ref<Window> besitzer = besitzer_.Hole();
    // The flag is set last in the condition, so just when there is an owner to hold; a second call
    // does nothing.
    if (dialog_ && besitzer && besitzer->fenster_ && !std::exchange(haeltBesitzer_, true))
        besitzer->fenster_->SetzeAktivierbar(false);
}

/// Who opens a dialog wants to type into it.
void Window::FokussiereErstes() {
    if (!bindung_ || bindung_->EingabeVerwaltung().FokusElement())
        return;
    Measure(Wunschgroesse()); // now everything in it exists
    bindung_->EingabeVerwaltung().BewegeFokus(false, true);
}

void Window::SetDialogResult(std::optional<bool> ergebnis) {
    PruefeZugriff();
    if (!dialog_)
        throw InvalidOperationException(
            u"DialogResult gilt nur für ein Fenster, das mit ZeigeDialogAsync gezeigt wird.");
    // Set before Close, because BeendeDialog reads it in there. If the close is refused it is
    // taken back, and the caller can try again; nullopt just clears it and leaves the window open.
    ergebnis_ = ergebnis;
    if (ergebnis && !Close())
        ergebnis_ = std::nullopt;
}

void Window::BrecheAb() {
    if (dialog_ && bindung_ && !ergebnis_)
        SetDialogResult(false);
}

void Window::BeendeDialog() {
    if (!dialog_)
        return;
    const Aufgabenquelle<bool> dialog = *std::exchange(dialog_, std::nullopt);
    // Beende has already taken this window from the owner's list, so the search finds another
    // dialog that holds it, latest first. As long as there is one, the owner stays blocked and
    // that dialog becomes active.
    if (const Ref<Window> besitzer = besitzer_.Hole(); haeltBesitzer_ && besitzer && besitzer->fenster_) {
        const auto& andere = besitzer->besessene_;
        const auto offener = std::find_if(andere.rbegin(), andere.rend(),
                                          [](const auto& w) { return w->haeltBesitzer_ && w->fenster_; });
        if (offener != andere.rend()) {
            (*offener)->fenster_->Aktiviere();
        } else {
            besitzer->fenster_->SetzeAktivierbar(true);
            besitzer->fenster_->Aktiviere();
        }
    }
    // Last, so that the owner has been dealt with when the waiting code goes on. Closing without a
    // result counts as false.
    dialog.Setze(ergebnis_.value_or(false));
}

// Default buttons -----------------------------------------------------------------------------------

namespace {

/// What lies over the window is one, too.
bool IstFormular(Visual& v) { return Als<OverlayEintrag>(&v) || Als<IFormular>(static_cast<Objekt*>(&v)); }

} // namespace

/// The enabled button with the lowest TabIndex; among equal ones the first in the tree.
Button* Window::FindeKnopf(bool abbruch) {
    Button* bester = nullptr;
    if (!bindung_)
        return nullptr;
    const auto& eingabe = bindung_->EingabeVerwaltung();
    // The search stays in the form around the focus, or takes the whole window if there is none.
    Visual* formular = Aufstieg(eingabe.FokusElement(), IstFormular);
    std::vector<Visual*> stapel{formular ? formular : this};
    for (size_t besuche = 0; !stapel.empty() && besuche < MaxBesuche; besuche++) {
        Visual& v = *stapel.back();
        stapel.pop_back();
        if (auto* knopf = Als<Button>(&v);
            knopf && knopf->IsEnabled() && (abbruch ? knopf->IsCancel() : knopf->IsDefault()) &&
            eingabe.ErreichenTasten(*knopf) && (!bester || knopf->TabIndex() < bester->TabIndex()))
            bester = knopf;
        // Pushed from the last to the first, so that the first child comes off the stack first and
        // the walk follows the tree's order. With TabIndex 5, 2, 2 the strict comparison then
        // keeps the second button. Hidden branches and nested forms are left out.
        for (size_t i = v.VisualChildrenCount(); i-- > 0;)
            if (Visual& kind = v.GetVisualChild(i);
                kind.Visibility() == UI::Visibility::Visible && !IstFormular(kind))
                stapel.push_back(&kind);
    }
    return bester;
}

namespace {

bool NimmtEnter(UIElement& fokus) {
    return Aufstieg(&fokus, [](Visual& v) {
        const auto* nimmt = Als<INimmtEnter>(static_cast<Objekt*>(&v));
        return nimmt && nimmt->NimmtEnter();
    });
}

} // namespace

void Window::AktualisiereStandard() {
    auto* fokus = bindung_ ? bindung_->EingabeVerwaltung().FokusElement() : nullptr;
    Button* standard = fokus ? FindeKnopf(false) : nullptr;
    // Marked is just what Enter would press. A focused default button keeps its mark; otherwise an
    // element that uses Enter itself, or a text of several lines, takes it away.
    if (standard && standard != fokus &&
        (NimmtEnter(*fokus) || bindung_->EingabeVerwaltung().Texteingabe().Mehrzeilig))
        standard = nullptr;
    ZeigeStandard(standard);
}

void Window::ZeigeStandard(Button* knopf) {
    // Held weakly, as the button may be gone by the next call. The old mark is cleared first,
    // unless it is the same button.
    const Ref<Button> vorher = std::exchange(standard_, Schwach<Button>(knopf)).Hole();
    if (vorher && vorher != knopf)
        vorher->SetIsDefaulted(false);
    if (knopf)
        knopf->SetIsDefaulted(true);
}

void Window::NimmTaste(Eingabe::KeyEventArgs& e) {
    if (!e.Handled && e.Key == Eingabe::Key::Space && e.Modifikatoren == Eingabe::ModifierKeys::Alt)
        e.Handled = OeffneFenstermenue();
    // Enter and Escape count without modifiers and if nobody has used them before. With no fitting
    // button the key stays unhandled.
    if (e.Handled || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (e.Key != Eingabe::Key::Enter && e.Key != Eingabe::Key::Escape))
        return;
    if (auto* knopf = FindeKnopf(e.Key == Eingabe::Key::Escape)) {
        // Set before the click, which may close the window.
        e.Handled = true;
        knopf->OnClick();
    }
}

} // namespace Tervan::UI::Controls
