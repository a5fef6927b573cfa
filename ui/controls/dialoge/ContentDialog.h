#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/core/CancelEventArgs.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI {
class OverlayEintrag;
}

namespace Tervan::UI::Controls {

class Button;

enum class ContentDialogButton : uint8_t { None, Primary, Secondary, Close };
TERVAN_AUFZAEHLUNG(ContentDialogButton, None, Primary, Secondary, Close)

/// None: closed without a choice.
enum class ContentDialogResult : uint8_t { None, Primary, Secondary };
TERVAN_AUFZAEHLUNG(ContentDialogResult, None, Primary, Secondary)

struct ContentDialogButtonClickEventArgs : CancelEventArgs {};
struct ContentDialogClosingEventArgs : CancelEventArgs {
    ContentDialogResult Result = ContentDialogResult::None;
};
struct ContentDialogClosedEventArgs {
    const ContentDialogResult Result;
};

/// A question over the content of a window, which waits for the answer:
///
///     auto dialog = Neu<ContentDialog>();
///     dialog->SetTitle(u"Datei löschen?");
///     dialog->SetContent(u"Sie lässt sich nicht wiederherstellen.");
///     dialog->SetPrimaryButtonText(u"Löschen");
///     dialog->SetCloseButtonText(u"Abbrechen");
///     if (co_await dialog->ZeigeAsync(*fenster) == ContentDialogResult::Primary) …
class ContentDialog : public ContentControl {
    TERVAN_KLASSE(ContentDialog, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(PrimaryButtonClick)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Title)
    /// A button without a text isn't shown.
    TERVAN_EIGENSCHAFT(std::u16string, PrimaryButtonText)
    TERVAN_EIGENSCHAFT(std::u16string, SecondaryButtonText)
    TERVAN_EIGENSCHAFT(std::u16string, CloseButtonText)
    /// Enter presses it.
    TERVAN_EIGENSCHAFT(ContentDialogButton, DefaultButton)
    TERVAN_EIGENSCHAFT(bool, IsPrimaryButtonEnabled)
    TERVAN_EIGENSCHAFT(bool, IsSecondaryButtonEnabled)

    /// Shows the dialog in the window in which an element stands, and ends with the answer. One showing at a
    /// time.
    Aufgabe<ContentDialogResult> ZeigeAsync(UIElement& besitzer);
    bool IstOffen() const { return eintrag_ != nullptr; }
    /// Handlers of Closing may keep it open.
    void Schliesse(ContentDialogResult ergebnis = ContentDialogResult::None) { Schliesse(ergebnis, true); }

    Ereignis<ContentDialog&, ContentDialogButtonClickEventArgs&> PrimaryButtonClick, SecondaryButtonClick,
        CloseButtonClick;
    Ereignis<ContentDialog&> Opened;
    Ereignis<ContentDialog&, ContentDialogClosingEventArgs&> Closing;
    Ereignis<ContentDialog&, const ContentDialogClosedEventArgs&> Closed;

protected:
    void Aufbau() override;
    void OnContentChanged(Objekt*) override {} // the title names the dialog
    ControlTemplate* StandardVorlage() const override;
    Size MeasureOverride(Size verfuegbar) override;
    void OnApplyTemplate() override { Aktualisiere(); }

private:
    class Eintrag;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<Objekt> NimmTitel(Objekt* neu) { return PruefeInhalt(neu), neu; }

    void Aktualisiere();
    Button* Knopf(ContentDialogButton welcher) const;
    void Geklickt(RoutedEventArgs& e);
    void Antworte(ContentDialogButton womit);
    void Schliesse(ContentDialogResult ergebnis, bool fragen);

    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiTab(Eingabe::KeyEventArgs& e);
    void BeiZurueck(RoutedEventArgs& e);
    void FokussiereErstes();

    Ref<OverlayEintrag> eintrag_; // while open
    Aufgabenquelle<ContentDialogResult> antwort_;
};

} // namespace Tervan::UI::Controls
