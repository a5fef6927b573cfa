/*
 * Builds small modal windows and lets a coroutine wait for what the user says in them. Each
 * function sets up a Grundfenster, fills in text, an input element and buttons in the order in
 * which they are to stand, and then awaits ZeigeAsync; the handlers of the buttons end that wait
 * through the dialog result. Messages also get a Lesezeit, which swallows keys and clicks that
 * came too early to be an answer. If a message has come by itself, a second coroutine runs beside
 * it and brings it forward once the user is at rest.
 */
#include "app/fenster/Dialoge.h"

#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App::Dialoge {

using namespace UI::Controls;
using UI::Eingabe::Key;
using UI::Layout::ScrollBarVisibility;
using UI::Layout::ScrollViewer;
using UI::Layout::StackPanel;

namespace {

/// Keys that were on their way when a question appeared don't answer it: nobody reads that fast.
class Lesezeit final : public Objekt, public UI::Eingabe::ITaktTeilnehmer {
public:
    // The time of the frame counts as the moment of appearing. Until it is known, the check below
    // swallows every key.
    bool Takt(int64_t zeit) override {
        erschienen_ = zeit;
        return false;
    }
    // If the question appeared at 10'000, every key before 10'300 is swallowed. In one that came
    // by itself, a Tab at 10'400 also holds back Enter and Space until 11'400. Keys that are
    // swallowed count for that pause as well.
    void Pruefe(UI::Eingabe::KeyEventArgs& e) {
        constexpr int64_t Dauer = 300, Besinnung = 1'000;
        const bool antwortet = e.Key == Key::Enter || e.Key == Key::Space;
        e.Handled = e.Handled || !Gilt || !erschienen_ || e.Zeit < *erschienen_ + Dauer ||
                    (antwortet && Ungerufen && e.Zeit < andereTaste_ + Besinnung);
        if (!antwortet)
            andereTaste_ = e.Zeit;
    }
    /// The same goes for clicks on what was there before. False for these.
    bool Pruefe(UI::Eingabe::PointerEventArgs& e) {
        constexpr int64_t Dauer = 500; // the second one of a double click, too
        if (Ungerufen && (!erschienen_ || e.Zeit < *erschienen_ + Dauer)) {
            e.Handled = true;
            return false;
        }
        // The first click that is late enough shows that the user has come to the question: from
        // then on keys count, and Enter needs no pause after other keys.
        Gilt = true;
        Ungerufen = false;
        return true;
    }
    bool IstGesehen() const {
        constexpr int64_t Dauer = 1'000;
        return erschienen_ && JetztMs() >= *erschienen_ + Dauer;
    }

    /// Off: the user hasn't come to the question yet, and means something else even if a window manager has
    /// given it the keyboard.
    bool Gilt = true;
    /// It has come by itself, and nobody has clicked it yet. Who goes on writing after a pause takes a
    /// proposal with Tab and Enter in one go; who answers looks first where Tab has led him.
    bool Ungerufen = false;

private:
    std::optional<int64_t> erschienen_;
    // So far back that an Enter which is the first key of all isn't held up for want of a pause.
    int64_t andereTaste_ = std::numeric_limits<int64_t>::min() / 2; // than those that answer
};

/// Leads the user to a question that has come by itself, unless he is in another window or program.
Aufgabe<> FuehreHinAsync(Besitzer besitzer, Ref<Window> frage, Ref<Lesezeit> zeit, Aufgabe<bool> antwort) {
    // Each round waits for rest anew, because the question may be too young, or both windows
    // inactive, when the user stops typing. An answer ends the loop without anything being shown.
    while (!antwort.IstFertig()) {
        co_await Anliegen::RuheAsync();
        if (antwort.IstFertig() || !zeit->IstGesehen() || !(besitzer->IsActive() || frage->IsActive()))
            continue;
        // Ungerufen stays as it is: keys count from here on, but Enter and Space still need their
        // pause after another key.
        zeit->Gilt = true;
        frage->Show();
        co_return;
    }
}

// The frame that all dialogs here share. Knoepfe isn't part of Inhalt at first; whoever fills the
// window puts it in last, so that the buttons stand below everything else.
struct Grundfenster {
    Ref<Window> Fenster = Neu<Window>();
    Ref<StackPanel> Inhalt = Neu<StackPanel>();
    Ref<Knopfreihe> Knoepfe = Neu<Knopfreihe>();
    Ref<Dialoge::Lesezeit> Lesezeit; // null: whoever has asked for the window may type at once

    Grundfenster(Window& besitzer, std::u16string_view titel, double breite = 460) {
        Inhalt->SetMargin({16, 16, 16, 16});
        Inhalt->SetSpacing(12);
        // A window that has closed can't be an owner. ZeigeAsync takes the missing owner as a
        // refusal and returns false without showing anything.
        if (!besitzer.IstGeschlossen())
            Fenster->SetOwner(&besitzer);
        Fenster->SetTheme(Ref(&besitzer.GeltendesTheme()));
        Fenster->SetTitle(std::u16string(titel));
        Fenster->SetWidth(breite);
        Fenster->SetContent(Ref<Objekt>(Inhalt));
    }

    void FuegeText(const std::u16string& text) const {
        auto block = Neu<TextBlock>();
        block->SetText(text);
        block->SetTextWrapping(TextWrapping::Wrap);
        auto rolle = Neu<ScrollViewer>(); // the buttons stay on the screen, however long it is
        rolle->SetHorizontalScrollBarVisibility(ScrollBarVisibility::Disabled);
        rolle->SetVerticalScrollBarVisibility(ScrollBarVisibility::Auto);
        rolle->SetMaxHeight(300);
        rolle->SetFocusable(false);
        rolle->SetContent(block);
        Inhalt->FuegeHinzu(rolle);
    }
    /// A window without a height of its own is as high as what stands in it. Where the owner has gone, nobody
    /// is asked.
    Aufgabe<bool> ZeigeAsync() const {
        if (!Fenster->Owner())
            co_return false;
        // Without a limit in height the content tells how much it would like to have. Height is
        // NaN as long as nobody has set it; the 360 of AuswahlAsync therefore stay.
        Fenster->Measure({Fenster->Width(), Unendlich});
        if (std::isnan(Fenster->Height()))
            Fenster->SetHeight(std::ceil(Inhalt->DesiredSize().Height));
        // Shown first and awaited last: in between, Lesezeit is registered to learn when the
        // window appears. This works only if WarteAufLeser was called before.
        const auto antwort = Fenster->ZeigeDialogAsync();
        if (auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*Fenster); eingabe && Lesezeit)
            eingabe->MeldeAnimation(*Lesezeit);
        co_return co_await antwort;
    }
    void WarteAufLeser() {
        Lesezeit = Neu<Dialoge::Lesezeit>();
        // The handlers share ownership of Lesezeit, so it lasts as long as they do, even after
        // this struct has gone.
        Fenster->AddHandler(
            UI::UIElement::PreviewKeyDownEvent,
            [zeit = Lesezeit](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) { zeit->Pruefe(e); });
        Fenster->AddHandler(
            UI::UIElement::PreviewPointerPressedEvent,
            [zeit = Lesezeit, knoepfe = Knoepfe](UI::UIElement&, UI::Eingabe::PointerEventArgs& e) {
                // A click that came too early puts the focus on the first button. There has to be
                // one by then; MeldungAsync sees to that with its OK.
                if (!zeit->Pruefe(e)) // nor does Enter mean another button then
                    knoepfe->Children[0].Focus();
            });
    }
    /// The first one is what Enter does.
    template <typename F>
    Ref<Button> FuegeKnopf(const std::u16string& text, F&& klick) const {
        auto knopf = Neu<Button>();
        knopf->SetContent(text);
        knopf->SetMinWidth(90);
        knopf->SetHorizontalAlignment(UI::HorizontalAlignment::Stretch);
        // Has to be asked before the button is added: only then is the count 0 for the first one.
        knopf->SetIsDefault(Knoepfe->Children.Count() == 0);
        knopf->AddHandler(Button::ClickEvent, [klick](UI::UIElement&, UI::RoutedEventArgs&) { klick(); });
        Knoepfe->FuegeHinzu(knopf);
        return knopf;
    }
    /// A question: one button that accepts, and one that doesn't.
    void FuegeAntworten(const std::u16string& ja) const {
        // A plain pointer, because the buttons belong to the window: a Ref in their handlers would
        // close a circle that keeps the window alive for good.
        auto* fenster = Fenster.get();
        FuegeKnopf(ja, [fenster] { fenster->SetDialogResult(true); });
        FuegeKnopf(u"Abbrechen", [fenster] { fenster->SetDialogResult(false); })->SetIsCancel(true);
        Inhalt->FuegeHinzu(Knoepfe);
    }
    /// Enter accepts there, too. The element gets the keyboard.
    void Fokussiere(UI::UIElement& element) const {
        auto* fenster = Fenster.get();
        // Caught on the way down, before a text box or a list can use Enter for itself.
        element.AddHandler(UI::UIElement::PreviewKeyDownEvent,
                           [fenster](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
                               if (e.Key != Key::Enter)
                                   return;
                               e.Handled = true;
                               fenster->SetDialogResult(true);
                           });
        // The callers get here before the window is shown, so the focus is set later by the
        // dispatcher. The Ref keeps the element alive until then.
        if (auto* dispatcher = UI::Dispatcher::Aktuell())
            dispatcher->Post(UI::DispatcherPrioritaet::Normal, [halt = Ref(&element)] { halt->Focus(); });
    }
};

std::u16string_view Titel(MeldungsArt art) {
    switch (art) {
    case MeldungsArt::Warnung:
        return u"Tervan.Studio – Warnung";
    case MeldungsArt::Fehler:
        return u"Tervan.Studio – Fehler";
    default:
        return u"Tervan.Studio";
    }
}

} // namespace

// Starts with a line break, so that it can be appended to a question. Of 13 names, ten get a line,
// and "und 3 weitere" follows; without names the text is empty.
std::u16string Zeilen(std::span<const std::u16string> namen) {
    constexpr size_t Hoechstens = 10, Laengste = 200;
    std::u16string text;
    for (const std::u16string& name : namen.first(std::min(namen.size(), Hoechstens)))
        text += u'\n' + Anzeigename(name, Laengste);
    if (namen.size() > Hoechstens)
        text += Verbinde(u"\nund ", namen.size() - Hoechstens, u" weitere");
    return text;
}

Aufgabe<Wahltext> MeldungAsync(Besitzer besitzer, MeldungsArt art, std::u16string text,
                               std::vector<std::u16string> knoepfe, Anlass anlass,
                               std::optional<Anliegen> befehl) {
    constexpr size_t Hoechstens = 8;
    if (anlass == Anlass::VonSelbst && !besitzer->IstGeschlossen())
        co_await Anliegen::RuheAsync();
    Grundfenster dialog(*besitzer, Titel(art));
    dialog.WarteAufLeser();
    // Asked only after the wait for rest: a command that was still valid when this began may have
    // been overtaken by what the user did in the meantime.
    const bool erwartet = anlass == Anlass::Gefragt || (befehl && befehl->Gilt());
    // Both go together: a window that doesn't take the keyboard doesn't accept keys either, until
    // a click or FuehreHinAsync changes that.
    dialog.Fenster->NimmtTastatur = dialog.Lesezeit->Gilt = erwartet;
    dialog.Lesezeit->Ungerufen = !erwartet;
    // Shared with the handlers of the buttons. It stays empty if the window is closed in another
    // way, and the caller then gets nothing.
    const auto antwort = std::make_shared<Wahltext>();
    dialog.FuegeText(text);
    auto* fenster = dialog.Fenster.get();
    // This button leaves the answer empty, so OK, Escape and closing all look the same to the
    // caller.
    if (knoepfe.empty())
        dialog.FuegeKnopf(u"OK", [fenster] { fenster->SetDialogResult(true); })->SetIsCancel(true);
    // Names beyond the eighth get no button. Those called "Abbrechen" or "Später" are marked as
    // cancel buttons; even so, their text is returned like that of the others.
    for (const std::u16string& knopf : std::span(knoepfe).first(std::min(knoepfe.size(), Hoechstens)))
        dialog
            .FuegeKnopf(knopf,
                        [=] {
                            *antwort = knopf;
                            fenster->SetDialogResult(true);
                        })
            ->SetIsCancel(knopf == u"Abbrechen" || knopf == u"Später");
    dialog.Inhalt->FuegeHinzu(dialog.Knoepfe);
    // For questions without a button that means it.
    fenster->AddHandler(UI::UIElement::KeyDownEvent, [fenster](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
        if (!e.Handled && e.Key == Key::Escape && e.Modifikatoren == UI::Eingabe::ModifierKeys::None) {
            e.Handled = true;
            fenster->SetDialogResult(false);
        }
    });
    // The task is needed twice: FuehreHinAsync looks at it to see whether there is an answer, and
    // this function waits for it.
    const auto gezeigt = dialog.ZeigeAsync();
    if (!erwartet)
        Nebenbei(FuehreHinAsync(besitzer, dialog.Fenster, dialog.Lesezeit, gezeigt));
    co_await gezeigt;
    co_return *antwort;
}

Aufgabe<Wahltext> EingabeAsync(Besitzer besitzer, std::u16string frage, std::u16string vorgabe) {
    const Grundfenster dialog(*besitzer, u"Tervan.Studio");
    dialog.FuegeText(frage);
    auto feld = Neu<TextBox>();
    feld->Automation().SetName(frage);
    feld->SetText(vorgabe);
    // With "/home/a/" the caret goes to the end, so that typing adds to the folder. Other
    // proposals are selected as a whole, and typing replaces them.
    if (vorgabe.ends_with(u'/'))
        feld->Select(int32_t(vorgabe.size()), 0); // the name of a file follows
    else
        feld->SelectAll();
    dialog.Inhalt->FuegeHinzu(feld);
    dialog.FuegeAntworten(u"OK");
    dialog.Fokussiere(*feld);
    if (!co_await dialog.ZeigeAsync())
        co_return std::nullopt;
    // An empty field that was accepted gives an empty text, which isn't the same as nothing after
    // a cancel.
    co_return std::u16string(feld->Text());
}

Aufgabe<std::optional<int32_t>> AuswahlAsync(Besitzer besitzer, std::u16string titel,
                                             std::vector<std::u16string> eintraege, std::u16string knopf) {
    const Grundfenster dialog(*besitzer, titel, 620);
    dialog.Fenster->SetHeight(360);
    auto liste = Neu<ListBox>();
    liste->SetHeight(220);
    for (const std::u16string& eintrag : eintraege)
        liste->Items().Add(eintrag);
    liste->SetSelectedIndex(eintraege.empty() ? -1 : 0);
    dialog.Inhalt->FuegeHinzu(liste);
    dialog.FuegeAntworten(knopf);
    dialog.Fokussiere(*liste);
    // With an empty list the index stays -1, and even accepting gives nothing.
    if (!co_await dialog.ZeigeAsync() || liste->SelectedIndex() < 0)
        co_return std::nullopt;
    co_return liste->SelectedIndex();
}

Aufgabe<Wahltext> OrdnerAsync(Besitzer besitzer, std::u16string titel, std::u16string vorgabe) {
    auto* auswahl = besitzer->Dateiauswahl();
    if (!auswahl)
        co_return co_await EingabeAsync(besitzer, titel, vorgabe);
    const UI::Dienste::OrdnerOptionen optionen{.Titel = titel, .Mehrfach = false, .Startpfad = vorgabe};
    // The first folder that has a path is the answer. Others are passed over, and a cancelled
    // choice, which leaves no folders, ends below with nothing.
    for (const auto& ordner : co_await auswahl->WaehleOrdnerAsync(optionen, {}))
        if (auto* mitPfad = Als<UI::Dienste::Pfadordner>(ordner))
            co_return mitPfad->Pfad();
    co_return std::nullopt;
}

Aufgabe<Wahltext> DateiAsync(Besitzer besitzer, std::u16string titel, std::u16string vorgabe,
                             std::vector<UI::Dienste::Dateityp> typen) {
    auto* auswahl = besitzer->Dateiauswahl();
    if (!auswahl)
        co_return co_await EingabeAsync(besitzer, titel, vorgabe);
    const UI::Dienste::DateiOeffnenOptionen optionen{
        .Titel = titel, .Mehrfach = false, .Dateitypen = typen, .Startpfad = vorgabe};
    // Returns in its first round; the loop only spares a test for an empty result.
    for (const auto& datei : co_await auswahl->OeffneAsync(optionen, {}))
        co_return datei->Pfad();
    co_return std::nullopt;
}

} // namespace Tervan::Studio::App::Dialoge
