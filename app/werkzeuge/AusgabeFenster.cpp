/*
 * Collects text by channel and shows one channel at a time in a read-only editor. Schreibe makes a
 * channel when it first hears its name, appends to that channel's own document and cuts old text
 * off the front. The box decides what is seen: a new selection, by the user or through Waehle,
 * leads to Zeige, which puts the channel's document into the editor and the caret at its end.
 * Channels and box items are added together and never removed, so an index means the same in both.
 */
#include "app/werkzeuge/AusgabeFenster.h"

#include "app/fenster/Lesestil.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;

static const Werkzeug<AusgabeFenster> werkzeug({.Id = u"studio.ausgabe",
                                                .Platz = Werkzeugplatz::Unten,
                                                .Rang = 20,
                                                .Befehl = u"studio.ansicht.ausgabe"});

void AusgabeFenster::Aufbau() {
    Ausgabe::Aufbau();
    editor_->SetStyle(Lesestil());
    editor_->SetIsReadOnly(true);
    editor_->SetShowLineNumbers(false);
    editor_->Automation().SetName(u"Ausgabe");
    auswahl_->SetMinWidth(220);
    auswahl_->SetMargin({4, 4, 4, 4});
    auswahl_->AddHandler(Selector::SelectionChangedEvent,
                         [this](UI::UIElement&, SelectionChangedEventArgs&) { Zeige(); });
    auto text = Neu<TextBlock>();
    text->SetText(u"Ausgabe anzeigen von:");
    auswahl_->Automation().SetName(u"Ausgabe anzeigen von");
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    text->SetMargin({6, 0, 4, 0});
    auto leiste = Neu<UI::Layout::WrapPanel>();
    leiste->FuegeHinzu(text);
    leiste->FuegeHinzu(auswahl_);
    DockPanel::SetDock(*leiste, UI::Layout::Dock::Top);
    auto flaeche = Neu<DockPanel>();
    flaeche->FuegeHinzu(leiste);
    flaeche->FuegeHinzu(editor_);
    SetContent(Ref<Objekt>(flaeche));
}

const AusgabeFenster::Kanal* AusgabeFenster::Finde(std::u16string_view name) const {
    const auto kanal = std::ranges::find(kanaele_, name, &Kanal::Name);
    return kanal == kanaele_.end() ? nullptr : &*kanal;
}

void AusgabeFenster::Schreibe(std::u16string_view name, std::u16string_view text) {
    const Kanal* kanal = Finde(name);
    if (!kanal) {
        // emplace_back may move the channels, so a pointer from an earlier Finde is void after
        // this; kanal is set anew here.
        kanal = &kanaele_.emplace_back(std::u16string(name), Neu<CodeDokument>());
        kanal->Text->Puffer().SetRueckgaengigGrenze(0);
        // The item comes after the channel, so Zeige can't meet an index that kanaele_ doesn't
        // have yet.
        auswahl_->Items().Add(kanal->Name);
    }
    CodeDokument& dokument = *kanal->Text;
    // Only the tail of an overlong text could survive the cut below, so the rest isn't even
    // inserted.
    if (text.size() > HoechsteLaenge)
        text.remove_prefix(text.size() - HoechsteLaenge);
    // Read before the edits, which may move both.
    const int32_t anker = dokument.Puffer().Anker(), caret = dokument.Puffer().Caret();
    dokument.Ersetze(dokument.Laenge(), dokument.Laenge(), text, AenderungsArt::Eingabe);
    // With 1,048,570 characters there and 10 more appended, the length is 1,048,580 and the first
    // 4 go. Below the limit this is 0 and nothing is removed.
    const int32_t zuviel = std::max(dokument.Laenge() - HoechsteLaenge, 0);
    dokument.Ersetze(0, zuviel, {}, AenderungsArt::Loeschen);
    // The very first channel gets selected, which shows it by way of the selection event. Later
    // ones don't push aside what the user has chosen.
    if (auswahl_->SelectedIndex() < 0)
        Waehle(name);
    else if (anker != caret)
        dokument.Puffer().Waehle(anker - zuviel, caret - zuviel); // the user is about to copy it
    else if (&editor_->Document() == &dokument)
        Zeige();
}

std::u16string AusgabeFenster::Text(std::u16string_view name) const {
    const Kanal* kanal = Finde(name);
    return kanal ? kanal->Text->Text() : std::u16string();
}

void AusgabeFenster::Waehle(std::u16string_view name) {
    // The distance from the start of the vector is the index in the box. An unknown name changes
    // nothing.
    if (const Kanal* kanal = Finde(name))
        auswahl_->SetSelectedIndex(int32_t(kanal - kanaele_.data()));
}

void AusgabeFenster::Zeige() {
    const int32_t index = auswahl_->SelectedIndex();
    if (index < 0)
        return;
    const auto& text = kanaele_[size_t(index)].Text;
    editor_->SetDocument(text);
    editor_->SetCaretIndex(text->Laenge()); // which comes into sight, also when the window is shown later
}

} // namespace Tervan::Studio::App
