/*
 * Asks for a printer and the number of copies in a dialog, then hands the job to the printer.
 * DruckeAsync checks its argument and passes on to FrageAsync, which fetches the printers, shows a
 * Druckerwahl inside a ContentDialog and prints in a loop, until printing succeeds, the user
 * declines or an exception ends it. Finding printers and printing go through the replaceable
 * function pointers Alle and Drucke.
 */
#include "ui/controls/seiten/Druckdialog.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Ausnahme.h"
#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/zahlen/NumericUpDown.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using Hosts::Drucken::Drucker;
using Layout::StackPanel;
using namespace Themes;

namespace {

Ref<TextBlock> Text(std::u16string_view inhalt, const Farbe& farbe) {
    auto text = Neu<TextBlock>();
    text->SetText(std::u16string(inhalt));
    text->SetTextWrapping(TextWrapping::Wrap);
    text->SetStyle(Stil<TextBlock>({{TextElement::ForegroundProperty, farbe}}));
    return text;
}

/// What users want to know before they walk there.
std::u16string Naeheres(const Drucker& drucker) {
    const std::u16string_view zustand = drucker.Zustand == Drucker::Zustand::Angehalten ? u"angehalten"
                                        : drucker.Zustand == Drucker::Zustand::Druckt   ? u"druckt gerade"
                                                                                        : u"bereit";
    // A busy printer at "Flur" gives "Flur – druckt gerade"; without a place the state stands
    // alone.
    return (drucker.Ort.empty() ? u"" : drucker.Ort + u" – ") + std::u16string(zustand);
}

/// The content of the dialog.
class Druckerwahl final : public StackPanel {
    TERVAN_KLASSE(Druckerwahl, StackPanel, u"Tervan.UI.Controls")

public:
    explicit Druckerwahl(std::vector<Drucker> drucker) : drucker_(std::move(drucker)) {}

    const Drucker* Gewaehlter() const {
        const int32_t index = liste_->SelectedIndex();
        // The rows are added in the order of drucker_, so an index in the list is also one in the
        // vector. The pointer is valid as long as this object lives, for the vector is const.
        return index < 0 ? nullptr : &drucker_[static_cast<size_t>(index)];
    }
    int32_t Kopien() const { return GanzInt(kopien_->Value()); }
    // An empty text hides the line, so that it takes no room until there is something to report.
    void Melde(const std::u16string& fehler) {
        fehler_->SetText(fehler);
        fehler_->SetVisibility(WennSichtbar(!fehler.empty()));
    }

protected:
    void Aufbau() override {
        StackPanel::Aufbau();
        SetMinWidth(360);
        SetSpacing(12);
        liste_->Automation().SetName(u"Drucker");
        liste_->SetMaxHeight(240);
        for (const Drucker& drucker : drucker_) {
            auto zeile = Neu<StackPanel>();
            zeile->SetMargin({0, 6, 0, 6});
            zeile->FuegeHinzu(Text(drucker.Beschreibung, Farben::TextPrimaer));
            zeile->FuegeHinzu(Text(Naeheres(drucker), Farben::TextSekundaer));
            liste_->Items().Add(zeile);
        }
        // The first printer marked as default is selected, or else the first of all. If the second
        // of three is marked, the index is 1.
        const auto vorgabe = std::ranges::find(drucker_, true, &Drucker::IstVorgabe);
        if (!drucker_.empty())
            liste_->SetSelectedIndex(
                vorgabe == drucker_.end() ? 0 : static_cast<int32_t>(vorgabe - drucker_.begin()));

        kopien_->SetMinimum(1);
        kopien_->SetMaximum(999);
        kopien_->SetValue(1);
        kopien_->SetWidth(120);
        kopien_->Automation().SetName(u"Exemplare");
        auto zeile = Neu<StackPanel>();
        zeile->SetOrientation(Layout::Orientation::Horizontal);
        auto name = Text(u"Exemplare", Farben::TextPrimaer);
        name->SetVerticalAlignment(UI::VerticalAlignment::Center);
        name->SetMargin({0, 0, 12, 0});
        zeile->FuegeHinzu(name);
        zeile->FuegeHinzu(kopien_);

        // Without printers the list and the copies are left out. Nothing is selected then, so
        // Gewaehlter returns null.
        if (drucker_.empty())
            FuegeHinzu(Text(u"Es ist kein Drucker eingerichtet.", Farben::TextPrimaer));
        else {
            FuegeHinzu(liste_);
            FuegeHinzu(zeile);
        }
        FuegeHinzu(fehler_);
        Melde({});
    }

private:
    const std::vector<Drucker> drucker_;
    const Ref<ListBox> liste_ = Neu<ListBox>();
    const Ref<NumericUpDown> kopien_ = Neu<NumericUpDown>();
    const Ref<TextBlock> fehler_ = Text(u"", Farben::Kritisch);
};

} // namespace

void Druckdialog::Biete() {
    // The hook makes a new service for the window it is given; that window has to outlive it, as
    // the service holds just a reference.
    Window::Druckdialoge = [](Window& besitzer) { return Ref<Objekt>(Neu<Druckdialog>(besitzer)); };
}

Aufgabe<bool> Druckdialog::DruckeAsync(Ref<Dienste::Druckauftrag> auftrag, CancellationToken abbruch) {
    // This method is no coroutine, so a null job throws at the call itself and not when the task
    // is awaited.
    if (!auftrag)
        throw ArgumentNullException(u"auftrag");
    // The window goes along as a Ref and FrageAsync is static, so the coroutine needs neither this
    // object nor its reference while it waits.
    return FrageAsync(&besitzer_, std::move(auftrag), std::move(abbruch));
}

Aufgabe<bool> Druckdialog::FrageAsync(Ref<Window> besitzer, Ref<Dienste::Druckauftrag> auftrag,
                                      CancellationToken abbruch) {
    abbruch.Pruefe();
    auto drucker = co_await StarteFadenAsync("Drucker", Alle);
    // Looking for printers can take a while, and the caller may have given up in the meantime.
    abbruch.Pruefe();
    // Must be asked before the next line moves the vector away.
    const bool gibtEs = !drucker.empty();
    const auto wahl = Neu<Druckerwahl>(std::move(drucker));
    const auto dialog = Neu<ContentDialog>();
    dialog->SetTitle(Standardtexte::Text(Standardtext::Drucken));
    dialog->SetContent(wahl);
    dialog->SetPrimaryButtonText(Standardtexte::Text(Standardtext::Drucken));
    dialog->SetIsPrimaryButtonEnabled(gibtEs);
    dialog->SetCloseButtonText(Standardtexte::Text(Standardtext::Abbrechen));
    dialog->SetDefaultButton(ContentDialogButton::Primary);

    // Cancelling may happen on another thread, so closing is posted to the dispatcher that was
    // current here. The weak reference keeps the callback from holding the dialog alive.
    const Ref<Dispatcher> dispatcher = Dispatcher::Aktuell();
    const auto schliesse = [dispatcher, ich = Schwach<ContentDialog>(dialog)] {
        dispatcher->Post(DispatcherPrioritaet::Normal, [ich] {
            if (const auto dialog = ich.Hole())
                dialog->Schliesse();
        });
    };
    const auto anmeldung = abbruch.BeiAbbruch(schliesse);
    // Whoever is refused by one printer may choose another.
    for (;;) {
        const ContentDialogResult antwort = co_await dialog->ZeigeAsync(*besitzer);
        // A dialog closed by cancellation must not pass for a user who declined, so the token is
        // asked before the answer is looked at.
        abbruch.Pruefe();
        const Drucker* gewaehlter = wahl->Gewaehlter();
        if (antwort != ContentDialogResult::Primary || !gewaehlter)
            co_return false;
        // Name, copies and job are captured by value, as the work runs apart from the dialog's
        // controls.
        const auto drucke = [auftrag, name = gewaehlter->Name, kopien = wahl->Kopien(), abbruch] {
            Drucke(*auftrag, name, kopien, abbruch);
        };
        const auto druck = StarteFadenAsync("Druck", drucke);
        // Only an InvalidOperationException leads to another round; anything else ends the task
        // and reaches the caller.
        try {
            co_await druck;
            co_return true;
        } catch (const InvalidOperationException& fehler) {
            // The same Druckerwahl is shown again, now with the message and with the choices made
            // before.
            wahl->Melde(fehler.Nachricht());
        }
    }
}

} // namespace Tervan::UI::Controls
