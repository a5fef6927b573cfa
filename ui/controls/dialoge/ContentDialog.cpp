/*
 * Lays a question over a window and finishes a task with the answer. ZeigeAsync puts the dialog
 * into an entry of the overlay layer and keeps that entry in eintrag_, which is set only while the
 * dialog is open. Clicks, Enter, Escape and the back event run through Antworte, which raises the
 * button's event and then calls Schliesse; that asks Closing, takes the entry away, sets the
 * answer and raises Closed. Handlers may close the dialog or show it again in the middle of this,
 * so the steps after them compare eintrag_ with the entry they began with. The template makes the
 * parts, which are later found by name, and Aktualisiere carries the properties over to the
 * buttons.
 */
#include "ui/controls/dialoge/ContentDialog.h"

#include "ui/controls/dialoge/Dialogkarten.h"
#include "ui/controls/dialoge/Dialogknopf.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/dialoge/Dialogthema.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/controls/ueberlagerung/Nebeneintrag.h"
#include "ui/core/Anwendung.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Textvorlage.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;

TERVAN_DEFINIERE(
    ContentDialog, TitleProperty,
    .Changed =
        [](ContentDialog& dialog, Objekt* alt, Objekt* neu) {
            // Aktualisiere sets the name only while there is a title, so a title that is taken
            // away has to be undone here. With the old title "A", the name "A" is cleared, but a
            // name "B" that the program has set itself stays.
            const auto* titel = Entpacke<std::u16string>(alt); // a name that it has given goes with it
            if (!neu && titel && dialog.Automation().Name() == *titel)
                dialog.Automation().SetName(u"");
            dialog.Aktualisiere();
        },
    .Coerce = &ContentDialog::NimmTitel);
TERVAN_DEFINIERE(ContentDialog, PrimaryButtonTextProperty, .Changed = &ContentDialog::Aktualisiere);
TERVAN_DEFINIERE(ContentDialog, SecondaryButtonTextProperty, .Changed = &ContentDialog::Aktualisiere);
TERVAN_DEFINIERE(ContentDialog, CloseButtonTextProperty, .Changed = &ContentDialog::Aktualisiere);
TERVAN_DEFINIERE(ContentDialog, DefaultButtonProperty, .Changed = &ContentDialog::Aktualisiere,
                 .Validate = IstMitglied<ContentDialogButton>);
TERVAN_DEFINIERE(ContentDialog, IsPrimaryButtonEnabledProperty, .DefaultValue = true,
                 .Changed = &ContentDialog::Aktualisiere);
TERVAN_DEFINIERE(ContentDialog, IsSecondaryButtonEnabledProperty, .DefaultValue = true,
                 .Changed = &ContentDialog::Aktualisiere);

void ContentDialog::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    CornerRadiusProperty.OverrideMetadata(Klasse(), Themes::Ecken(8)); // so square ones count as a change
    // Clicks bubble up from the buttons in the template and from those in the content alike;
    // Geklickt tells them apart. Tab is taken on the way down, before a field inside can use it,
    // while Enter and Escape come only after the focused element has had its turn.
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &ContentDialog::Geklickt);
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &ContentDialog::BeiTab);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ContentDialog::BeiTaste);
    ZurueckEvent.RegisterClassHandler(Klasse(), &ContentDialog::BeiZurueck);
}

void ContentDialog::Aufbau() {
    ContentControl::Aufbau();
    // Together with the name from Aktualisiere this is what a screen reader says when the dialog
    // opens.
    Automation().SetRolle(Automation::AutomationRolle::Dialog);
}

namespace {
const Themes::Farbe Abdunklung{u"Theme.DialogAbdunklung", 0x4D000000, 0x4D000000};
} // namespace

// Over the window -------------------------------------------------------------------------

/// Darkens the window around the dialog. Nothing reaches what lies behind.
class ContentDialog::Eintrag final : public Nebeneintrag {
    TERVAN_KLASSE(Eintrag, Nebeneintrag, u"Tervan.UI.Controls")

public:
    Eintrag(UIElement& besitzer, ContentDialog& dialog) : Nebeneintrag(besitzer), dialog_(&dialog) {}

    bool IstModal() const override { return true; }

protected:
    // Cuts the wished size down to the layer and then centres it, in this order, so that the
    // position never becomes negative. In a layer of 640 x 320, a dialog of 400 x 200 comes to
    // (120, 60); one 700 wide is cut to 640 and starts at 0.
    Point Platziere(Size ebene, Size& dialog) override {
        dialog = {std::min(dialog.Width, ebene.Width), std::min(dialog.Height, ebene.Height)};
        return {(ebene.Width - dialog.Width) / 2, (ebene.Height - dialog.Height) / 2};
    }
    // Closes without asking Closing: the place of the dialog is gone, so a handler couldn't keep
    // it open. Whoever waits gets None.
    void OnBesitzerVerloren() override {
        if (const Ref<ContentDialog> dialog = dialog_.Hole())
            dialog->Schliesse(ContentDialogResult::None, false);
    }
    // The entry is hit everywhere, also beside the dialog, so the pointer never finds an element
    // behind it.
    bool HitTestCore(Point) override { return true; }
    void OnRender(Media::DrawingContext& zeichnung) override {
        if (const auto farbe = TryFindResource(Abdunklung).value_or(nullptr))
            zeichnung.DrawRectangle(farbe, nullptr, Kasten());
    }

private:
    // What the dialog itself leaves unhandled bubbles up to the entry and ends here, or else a
    // click, a turn of the wheel or typed text would go on to the elements above it.
    static void RichteKlasseEin() {
        auto behalte = [](Eintrag&, RoutedEventArgs& e) { e.Handled = true; };
        for (const auto* ereignis : {&PointerPressedEvent, &PointerReleasedEvent})
            ereignis->RegisterClassHandler(Klasse(), behalte);
        PointerWheelChangedEvent.RegisterClassHandler(Klasse(), behalte);
        KeyDownEvent.RegisterClassHandler(Klasse(),
                                          [](Eintrag&, Eingabe::KeyEventArgs& e) { e.SchirmeAb(); });
        TextInputEvent.RegisterClassHandler(Klasse(), behalte);
    }
    // Weak, because the dialog holds its entry in eintrag_ while it is open. A strong reference
    // back would keep the two alive through each other.
    const Schwach<ContentDialog> dialog_;
};

// Wrong use, such as a second showing or an owner without a window, throws at once. What happens
// later reaches the caller through the task, which may already be finished when it is returned.
Aufgabe<ContentDialogResult> ContentDialog::ZeigeAsync(UIElement& besitzer) {
    PruefeZugriff();
    if (eintrag_)
        throw InvalidOperationException(u"Der Dialog ist schon offen.");
    OverlayEbene* ebene = OverlayEbene::Von(besitzer);
    if (!ebene)
        throw InvalidOperationException(u"Der Dialog braucht ein Fenster.");
    SignalArgs::Bereich bereich;
    // Each showing has a source of its own, as an answer can be set only once. The task is taken
    // before Oeffne, because handlers that run while the dialog opens may already close it.
    antwort_ = {};
    const auto antwort = antwort_.HoleAufgabe();
    const Ref<OverlayEintrag> eintrag = Neu<Eintrag>(besitzer, *this);
    eintrag->Uebernimm(this);
    // Set before Oeffne, so that a Schliesse from a handler finds the entry and a nested
    // ZeigeAsync is refused.
    eintrag_ = eintrag;
    try {
        ebene->Oeffne(eintrag);
    } catch (...) {
        // Back to the closed state: without these two lines the dialog would count as open forever
        // and remain the child of an entry that nobody shows.
        eintrag_ = nullptr;
        eintrag->SetChild(nullptr);
        // As long as the layer still takes new entries, the failure has another cause than a
        // closing window and goes to the caller.
        if (OverlayEbene::FuerNeues(besitzer))
            throw;
        antwort_.SetzeFehler(
            std::current_exception()); // the user closes the window: only who waits hears of it
        return antwort;
    }
    // FokussiereErstes looks for parts of the template, and those come into being with the
    // measuring. At a first showing it would otherwise find neither content nor buttons.
    Measure({ebene->ActualWidth(), ebene->ActualHeight()}); // now everything in it exists
    FokussiereErstes();
    // Comparing with the entry, not just with null, also covers a dialog that was closed and shown
    // again meanwhile: the inner ZeigeAsync has then raised Opened for its own showing.
    if (eintrag_ == eintrag) // who lost the focus may have taken away what the dialog belongs to
        Opened(*this);
    return antwort;
}

// Does nothing on a closed dialog, not even raise an event. Without fragen, Closing is left out
// and nobody can prevent the end.
void ContentDialog::Schliesse(ContentDialogResult ergebnis, bool fragen) {
    SignalArgs::Bereich bereich;
    // The reference keeps the entry alive to the end, whatever the handlers do with eintrag_.
    const Ref<OverlayEintrag> eintrag = eintrag_;
    if (fragen && eintrag) {
        ContentDialogClosingEventArgs e;
        e.Result = ergebnis;
        Closing(*this, e);
        if (e.Cancel)
            return;
    }
    if (!eintrag || eintrag_ != eintrag) // a handler may have closed it and asked again
        return;
    // Cleared before the layer lets go of the entry. That moves the focus, and a handler of
    // LostFocus may call ZeigeAsync, which would otherwise refuse because the dialog still seems
    // open. It replaces antwort_ too, hence the copy in the next line, which still finishes the
    // first task.
    eintrag_ = nullptr;
    const auto antwort = antwort_; // whoever loses the focus may show the dialog again
    // The entry may have no layer above it any more; then there is only the child to release.
    if (auto* ebene = Als<OverlayEbene>(eintrag->VisualParent()))
        ebene->Schliesse(*eintrag);
    // The dialog has to be free before the answer is set, since the waiting code and the handlers
    // of Closed may show it again straight away.
    eintrag->SetChild(nullptr);
    antwort.Setze(ergebnis);
    Closed(*this, {ergebnis});
}

// Buttons -----------------------------------------------------------------------------------

Button* ContentDialog::Knopf(ContentDialogButton welcher) const {
    // Indexed by the value of ContentDialogButton, so both must keep the same order: Primary is 1,
    // Secondary 2, Close 3. Entry 0 only fills the place of None, which is sorted out before the
    // access.
    static constexpr const char16_t* teile[] = {u"", u"PART_Primaer", u"PART_Sekundaer", u"PART_Schliessen"};
    return welcher == ContentDialogButton::None ? nullptr : GetTemplateChild<Button>(teile[int(welcher)]);
}

// Runs at each change of a title or button property and again from OnApplyTemplate. Before the
// template is there, Knopf finds nothing and the buttons are skipped; the later call makes up for
// it.
void ContentDialog::Aktualisiere() {
    if (Title()) { // without one, the name is the program's business
        // A title that isn't text, a panel for example, gives an empty name.
        auto* titel = Entpacke<std::u16string>(Title());
        Automation().SetName(titel ? *titel : u"");
    }
    auto zeige = [&](ContentDialogButton welcher, const std::u16string& text, bool aktiv) {
        auto* knopf = Knopf(welcher);
        if (!knopf)
            return;
        knopf->SetContent(text);
        knopf->SetVisibility(text.empty() ? UI::Visibility::Collapsed : UI::Visibility::Visible);
        knopf->SetIsEnabled(aktiv);
        // Exactly the chosen button becomes the default one, and the others lose the mark when the
        // choice changes. With None no button has it.
        knopf->SetIsDefault(DefaultButton() == welcher);
    };
    zeige(ContentDialogButton::Primary, PrimaryButtonText(), IsPrimaryButtonEnabled());
    zeige(ContentDialogButton::Secondary, SecondaryButtonText(), IsSecondaryButtonEnabled());
    // Closing has no property that could disable it.
    zeige(ContentDialogButton::Close, CloseButtonText(), true);
}

// Buttons in the content send their clicks through here as well. Their Source is none of the three
// parts, so they pass on unhandled.
void ContentDialog::Geklickt(RoutedEventArgs& e) {
    using enum ContentDialogButton;
    for (const auto welcher : {Primary, Secondary, Close})
        if (e.Source == Knopf(welcher)) {
            e.Handled = true;
            return Antworte(welcher);
        }
}

// The event comes before the closing, so a handler can keep the dialog open with Cancel, for
// example because a field isn't filled in yet. The close button ends with None, just like a dialog
// that lost its owner.
void ContentDialog::Antworte(ContentDialogButton womit) {
    SignalArgs::Bereich bereich;
    const Ref<OverlayEintrag> eintrag = eintrag_;
    ContentDialogButtonClickEventArgs e;
    auto& ereignis = womit == ContentDialogButton::Primary     ? PrimaryButtonClick
                     : womit == ContentDialogButton::Secondary ? SecondaryButtonClick
                                                               : CloseButtonClick;
    ereignis(*this, e);
    // The answer belongs only to the question that was there at the click. If a handler calls
    // Schliesse and the dialog is shown again from Closed, eintrag_ is a new entry, and Primary
    // must not answer the second question too.
    if (!e.Cancel && eintrag_ == eintrag)
        Schliesse(womit == ContentDialogButton::Primary     ? ContentDialogResult::Primary
                  : womit == ContentDialogButton::Secondary ? ContentDialogResult::Secondary
                                                            : ContentDialogResult::None);
}

// Keys ----------------------------------------------------------------------------------------

void ContentDialog::BeiTaste(Eingabe::KeyEventArgs& e) {
    // A handler that saw the key earlier may have closed the dialog, and eintrag_ is used below.
    // Enter and Escape with a modifier are left to others.
    if (!eintrag_ || e.Modifikatoren != ModifierKeys::None)
        return;
    // Works without a visible close button too, and raises CloseButtonClick even then. While an
    // element in the dialog holds the pointer, Escape is used up without an answer.
    if (e.Key == Key::Escape) {
        e.Handled = true;
        if (!eintrag_->Enthaelt(Eingabe::EingabeVerwaltung::Von(*this)->Mausfang()))
            Antworte(ContentDialogButton::Close); // it doesn't go from under the hand
        return;
    }
    // In a field with several lines Enter belongs to the text. A focused button has pressed itself
    // before the key gets here, so Enter on the close button doesn't choose the default one.
    const auto* feld = Als<TextBoxBase>(e.Source);
    auto* standard = Knopf(DefaultButton());
    if (e.Key != Key::Enter || !standard || standard->Visibility() != UI::Visibility::Visible ||
        (feld && feld->AcceptsReturn()))
        return;
    // Also for a disabled default button, which thus uses up Enter without any effect. A hidden
    // one leaves the key alone.
    e.Handled = true;
    if (standard->IsEnabled())
        standard->OnClick();
}

// The same answer as the close button, so its event and Closing can stop this as well.
void ContentDialog::BeiZurueck(RoutedEventArgs& e) {
    if (!eintrag_)
        return;
    e.Handled = true;
    Antworte(ContentDialogButton::Close);
}

namespace {

/// Where Tab stops, in the order in which it stands there.
void SammleZiele(UIElement& element, std::vector<UIElement*>& ziele, int tiefe = 0) {
    // A limit for huge contents. It counts over all calls with the same list, since
    // FokussiereErstes fills one list in three passes.
    constexpr size_t hoechstens = 10'000;
    // An invisible element ends the search for everything below it. One that just can't take the
    // focus itself is left out, but its children are still visited.
    if (element.Visibility() != Visibility::Visible || ziele.size() >= hoechstens)
        return;
    if (element.Focusable() && element.IsTabStop() && element.IsEnabled())
        ziele.push_back(&element);
    if (tiefe < Visual::MaxTiefe)
        for (UIElement& kind : element.Kinder<UIElement>())
            SammleZiele(kind, ziele, tiefe + 1);
}

} // namespace

/// The focus goes round inside the dialog.
void ContentDialog::BeiTab(Eingabe::KeyEventArgs& e) {
    // Tab together with other modifiers, such as Ctrl, goes on to whoever wants it.
    if (!eintrag_ || e.Key != Key::Tab ||
        (e.Modifikatoren != ModifierKeys::None && e.Modifikatoren != ModifierKeys::Shift))
        return;
    e.Handled = true;
    EingabeVerwaltung::Von(*this)->BewegeFokus(e.Modifikatoren == ModifierKeys::Shift, true);
}

/// To a field in the content, or to the button that Enter presses.
void ContentDialog::FokussiereErstes() {
    // Ranked by wish: first the content, then the default button, then whatever else takes the
    // focus in the dialog. Elements may stand in it twice, which doesn't matter, as the first
    // success ends the loop. With plain text as content and Primary as default, the focus lands on
    // the primary button.
    std::vector<UIElement*> ziele;
    if (auto* inhalt = GetTemplateChild<UIElement>(u"PART_Inhalt"))
        SammleZiele(*inhalt, ziele);
    if (auto* standard = Knopf(DefaultButton()))
        SammleZiele(*standard, ziele);
    SammleZiele(*this, ziele);
    auto* eingabe = EingabeVerwaltung::Von(*this);
    // eintrag_ is asked anew for each target, because Focus runs the handlers of whoever loses it,
    // and they may close the dialog. A list may refuse the focus for itself and give it to a row,
    // so the search also ends when the focus is somewhere inside the target.
    for (UIElement* ziel : ziele)
        if (!eintrag_ || ziel->Focus() || ziel->Enthaelt(eingabe->FokusElement())) // a list hands it on
            return;
    if (eingabe)
        eingabe->SucheFokus(*this);
}

// Its look --------------------------------------------------------------------------------------

namespace {

using namespace Themes;
using namespace Dialogthema;

const Mass<double> BreiteMin{u"Theme.DialogBreiteMin", 320}, BreiteMax{u"Theme.DialogBreiteMax", 548};
const Mass<bool> TitelImInhalt{u"Theme.DialogTitelImInhalt", false};
const Masswert knopfabstand{Knopfreihe::Knopfabstand, 8};
const Masswert textknoepfe{Knopfreihe::Textknoepfe, false}, gestapelt{Knopfreihe::Gestapelt, false},
    bestaetigenZuletzt{Knopfreihe::BestaetigenZuletzt, false}, textMittig{Knopfreihe::TextMittig, false};

/// Those of the theme, unless somebody gives the dialog its own.
UI::CornerRadius Rundung(const ContentDialog& dialog) {
    const UI::CornerRadius eigene = dialog.CornerRadius();
    // Decided by whether the value was set, not by how big it is: a radius of 0 is a wish for
    // square corners and must not fall back to the theme.
    return dialog.IstGesetzt(Control::CornerRadiusProperty) ? eigene
                                                            : Ecken(Suche(dialog, DialogEckenRadius));
}

Ref<UIElement> Titel(VorlagenKontext& kontext) {
    auto titel = kontext.Teil(u"PART_Titel", Neu<ContentPresenter>());
    titel->SetContentTemplate(UmbrechenderText());
    titel->SetMargin({0, 0, 0, 12});
    TextElement::SetFontSize(*titel, 20);
    TextElement::SetFontWeight(*titel, 600);
    kontext.Binde(*titel, ContentPresenter::ContentProperty, ContentDialog::TitleProperty);
    kontext.Binde(*titel, Visual::VisibilityProperty,
                  [](const ContentDialog& dialog) { return WennSichtbar(dialog.Title() != nullptr); });
    Layout::DockPanel::SetDock(*titel, Layout::Dock::Top);
    return titel;
}

Ref<UIElement> Fuss(VorlagenKontext& kontext) {
    auto reihe = Neu<Knopfreihe>();
    // The names are those in the table of Knopf; a part with another name would get neither text
    // nor clicks. The order here is also that of Tab.
    for (const char16_t* teil : {u"PART_Primaer", u"PART_Sekundaer", u"PART_Schliessen"}) {
        auto knopf = kontext.Teil(teil, Neu<Dialogknopf>());
        knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        knopf->SetMinWidth(96);
        reihe->FuegeHinzu(knopf);
    }
    auto fuss = Neu<Border>();
    fuss->SetChild(reihe);
    kontext.Binde(*fuss, Border::PaddingProperty, Control::PaddingProperty);
    kontext.Binde(*fuss, Border::BackgroundProperty, DialogFussFlaeche);
    kontext.Binde(*fuss, Border::CornerRadiusProperty, [](const ContentDialog& dialog) {
        // The foot has its own background and lies on the lower edge of the card, so it needs the
        // same lower corners, or its colour would stick out beyond the rounding. Its upper corners
        // meet the content and stay square.
        const UI::CornerRadius ecken = Rundung(dialog);
        return UI::CornerRadius{0, 0, ecken.BottomRight, ecken.BottomLeft};
    });
    kontext.Binde(*fuss, Visual::VisibilityProperty, [](const ContentDialog& dialog) {
        return WennSichtbar(!dialog.PrimaryButtonText().empty() || !dialog.SecondaryButtonText().empty() ||
                            !dialog.CloseButtonText().empty());
    });
    Layout::DockPanel::SetDock(*fuss, Layout::Dock::Bottom);
    return fuss;
}

} // namespace

ControlTemplate* ContentDialog::StandardVorlage() const {
    // One template serves all dialogs and lives as long as the program, which is why a bare
    // pointer can be returned. Whatever differs between dialogs has to come through Binde.
    static const auto vorlage =
        ControlTemplate::Fuer<ContentDialog>([](ContentDialog&, VorlagenKontext& kontext) {
            auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<ContentPresenter>());
            kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentProperty);
            kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty, ContentTemplateProperty);
            auto roller = Neu<Layout::ScrollViewer>();
            roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
            // Cards keep their buttons in sight and scroll the rest themselves.
            kontext.Binde(*roller, Layout::ScrollViewer::VerticalScrollBarVisibilityProperty,
                          [](const ContentDialog& dialog) {
                              return Als<Dialogkarte>(dialog.Content())
                                         ? Layout::ScrollBarVisibility::Disabled
                                         : Layout::ScrollBarVisibility::Auto;
                          });
            // Otherwise the scroll area would be a stop for Tab and the first target of
            // FokussiereErstes.
            roller->SetFocusable(false);
            roller->SetContent(inhalt);
            constexpr double ring = 4; // room for the focus frames of what stands at the edge
            // The two margins cancel out: the content stands where it would without them, but the
            // area to which the viewer clips it is 4 wider on each side.
            roller->SetMargin({-ring, -ring, -ring, -ring});
            inhalt->SetMargin({ring, ring, ring, ring});

            auto oben = Neu<Layout::DockPanel>();
            kontext.Binde(*oben, MarginProperty, PaddingProperty);
            oben->FuegeHinzu(Titel(kontext));
            oben->FuegeHinzu(roller);
            auto karte = Neu<Layout::DockPanel>();
            // A DockPanel gives its last child the room that the others leave. So the foot comes
            // before the content and keeps its height in a low window, and the content shrinks and
            // scrolls. In the upper part, title and scroll area follow the same rule.
            karte->FuegeHinzu(Fuss(kontext));
            karte->FuegeHinzu(oben);
            auto rahmen = Neu<Border>();
            kontext.Binde(*rahmen, Border::BackgroundProperty, BackgroundProperty);
            kontext.Binde(*rahmen, Border::BorderBrushProperty, BorderBrushProperty);
            kontext.Binde(*rahmen, Border::BorderThicknessProperty, BorderThicknessProperty);
            kontext.Binde(*rahmen, Border::CornerRadiusProperty, Rundung);
            rahmen->SetChild(karte);
            return rahmen;
        });
    return vorlage.get();
}

/// Where there is room for it, it has a width that looks well.
Size ContentDialog::MeasureOverride(Size verfuegbar) {
    const Size wunsch = ContentControl::MeasureOverride(verfuegbar);
    // The smallest width yields to the window. If the content wants 200, the dialog becomes 320
    // wide in a window of 640, but only 240 in one of 240. The upper end is the MaxWidth from
    // Aussehen.
    return {std::max(wunsch.Width, std::min(Suche(*this, BreiteMin), verfuegbar.Width)), wunsch.Height};
}

Ref<Style> ContentDialog::Aussehen() {
    return Stil<ContentDialog>({
        {BackgroundProperty, DialogFlaeche},
        {BorderBrushProperty, DialogRand},
        {BorderThicknessProperty, {1, 1, 1, 1}},
        {PaddingProperty, DialogAbstand},
        {MaxWidthProperty, BreiteMax},
        {ContentTemplateProperty, UmbrechenderText()},
        {TextElement::ForegroundProperty, Farben::TextPrimaer},
    });
}

} // namespace Tervan::UI::Controls
