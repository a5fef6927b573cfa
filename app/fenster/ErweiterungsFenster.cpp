#include "app/fenster/ErweiterungsFenster.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/Nebenbei.h"
#include "app/kern/ErweiterungsPaket.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Kollation.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::Dock;
using UI::Layout::DockPanel;
using UI::Layout::StackPanel;

constexpr std::u16string_view NeuLaden = u"Neu laden, damit die Änderung wirkt.";

ErweiterungsFenster::ErweiterungsFenster(IStudio& studio, Ref<ErweiterungsVerwaltung> verwaltung,
                                         ErweiterungsSchalter& schalter, std::u16string benutzerordner)
    : studio_(studio), verwaltung_(std::move(verwaltung)), schalter_(schalter),
      benutzerordner_(std::move(benutzerordner)) {}

namespace {

template <typename F>
Ref<Button> Knopf(const std::u16string& text, F klick) {
    auto knopf = Neu<Button>();
    knopf->SetContent(text);
    knopf->AddHandler(Button::ClickEvent, [klick](UI::UIElement&, UI::RoutedEventArgs&) { klick(); });
    return knopf;
}

} // namespace

void ErweiterungsFenster::Aufbau() {
    DockDocument::Aufbau();
    SetId(u"studio.erweiterungen");
    SetTitle(u"Erweiterungen");
    zeilen_->SetSpacing(4);
    hinweis_->SetMargin({0, 4, 0, 4});
    hinweis_->SetTextWrapping(TextWrapping::Wrap);

    auto knoepfe = Neu<StackPanel>();
    knoepfe->SetOrientation(UI::Layout::Orientation::Horizontal);
    knoepfe->SetSpacing(8);
    knoepfe->FuegeHinzu(
        Knopf(u"Aus Datei installieren…", [this] { Nebenbei(InstalliereAsync(Ref(this), {})); }));
    knoepfe->FuegeHinzu(Knopf(u"Neu laden", [this] { studio_.FuehreAus(u"studio.neuLaden"); }));
    auto seite = Neu<StackPanel>();
    seite->SetMargin({12, 12, 12, 12});
    seite->SetSpacing(8);
    for (const Ref<UIElement>& teil :
         {Ref<UIElement>(knoepfe), Ref<UIElement>(hinweis_), Ref<UIElement>(zeilen_)})
        seite->FuegeHinzu(teil);
    auto roller = Neu<UI::Layout::ScrollViewer>();
    roller->SetContent(seite);
    SetContent(Ref<Objekt>(roller));
    Aktualisiere();
}

// The list ------------------------------------------------------------------------------------------

bool ErweiterungsFenster::IstMitgeliefert(const Manifest& manifest) const {
    return Pfad::Voll(Pfad::Ordner(Pfad::OhneEndtrenner(manifest.Ordner))) != Pfad::Voll(benutzerordner_);
}

std::vector<ErweiterungsFenster::Eintrag> ErweiterungsFenster::Eintraege() const {
    std::vector<Eintrag> eintraege;
    for (const auto& gefundene : verwaltung_->Gefundene()) {
        const Manifest& m = gefundene.Manifest;
        eintraege.push_back({m.Id, m.Name, m.Version, IstMitgeliefert(m)});
    }
    std::ranges::stable_sort(
        eintraege, [](const Eintrag& a, const Eintrag& b) { return VergleicheWoerter(a.Name, b.Name) < 0; });
    for (const Manifest& m : installierte_)
        if (std::ranges::find(eintraege, m.Id, &Eintrag::Id) == eintraege.end())
            eintraege.push_back({m.Id, m.Name, m.Version, false});
    return eintraege;
}

void ErweiterungsFenster::Aktualisiere() {
    zeilen_->Children.Clear();
    for (const Eintrag& eintrag : Eintraege())
        zeilen_->FuegeHinzu(Zeile(eintrag));
}

Ref<UI::UIElement> ErweiterungsFenster::Zeile(const Eintrag& e) {
    auto an = Neu<CheckBox>();
    an->SetContent(u"An");
    an->SetIsChecked(!schalter_.IstAus(e.Id));
    an->SetMargin({0, 0, 8, 0});
    an->AddHandler(ButtonBase::ClickEvent, [this, id = e.Id, k = an.get()](UIElement&, UI::RoutedEventArgs&) {
        Schalte(id, k->IsChecked() == true);
    });
    auto text = Neu<TextBlock>();
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    text->SetText(Verbinde(e.Name, u" ", e.Version, u"  ·  ", e.Id, u"  ·  ",
                           e.Mitgeliefert ? u"mitgeliefert" : u"installiert"));

    auto zeile = Neu<DockPanel>();
    zeile->SetMargin({0, 2, 0, 2});
    DockPanel::SetDock(*an, Dock::Left);
    zeile->FuegeHinzu(an);
    if (!e.Mitgeliefert) {
        auto weg = Knopf(u"Entfernen", [this, id = e.Id] { Entferne(id); });
        DockPanel::SetDock(*weg, Dock::Right);
        zeile->FuegeHinzu(weg);
    }
    zeile->FuegeHinzu(text);
    return zeile;
}

// What the user does -----------------------------------------------------------------------------------

void ErweiterungsFenster::Schalte(const std::u16string& id, bool an) {
    try {
        schalter_.Setze(id, an);
    } catch (const Ausnahme& fehler) {
        hinweis_->SetText(Verbinde(u"Die Einstellung liess sich nicht speichern: ", fehler.Nachricht()));
        return;
    }
    hinweis_->SetText(std::u16string(NeuLaden));
    Aktualisiere();
}

Aufgabe<> ErweiterungsFenster::InstalliereAsync(Ref<ErweiterungsFenster> ich, std::u16string paket) {
    const auto fenster = ich->studio_.Fenster();
    if (paket.empty()) {
        const std::vector<UI::Dienste::Dateityp> typen{{u"Erweiterungen", {u"*.tstudioext"}},
                                                       {u"Alle Dateien", {u"*"}}};
        const auto gewaehltes =
            co_await Dialoge::DateiAsync(fenster, u"Erweiterung installieren (.tstudioext)", {}, typen);
        if (!gewaehltes)
            co_return;
        paket = *gewaehltes;
    }
    std::set<std::u16string> mitgelieferte;
    for (const auto& gefundene : ich->verwaltung_->Gefundene())
        if (ich->IstMitgeliefert(gefundene.Manifest))
            mitgelieferte.insert(gefundene.Manifest.Id);
    const auto ergebnis = ErweiterungsPaket::Installiere(paket, ich->benutzerordner_, mitgelieferte);
    if (const auto& m = ergebnis.Manifest) {
        std::erase_if(ich->installierte_, [&](const Manifest& alte) { return alte.Id == m->Id; });
        ich->installierte_.push_back(*m);
        ich->studio_.Melde(u"Erweiterungen", Verbinde(u"Installiert: ", m->Name, u" ", m->Version, u" (",
                                                      m->Id, u") in ", m->Ordner));
        ich->hinweis_->SetText(Verbinde(u"„", m->Name, u"“ ", m->Version, u" ist installiert. ", NeuLaden));
    } else {
        ich->studio_.Melde(u"Erweiterungen", Verbinde(paket, u": ", ergebnis.Fehler));
        ich->hinweis_->SetText(ergebnis.Fehler);
    }
    ich->Aktualisiere();
}

void ErweiterungsFenster::Entferne(const std::u16string& id) {
    if (ErweiterungsPaket::Entferne(id, benutzerordner_)) {
        std::erase_if(installierte_, [&](const Manifest& m) { return m.Id == id; });
        hinweis_->SetText(Verbinde(u"„", id, u"“ ist entfernt. ", NeuLaden));
    } else {
        hinweis_->SetText(Verbinde(u"„", id,
                                   u"“ liess sich nicht entfernen (sie ist geladen): ausschalten, neu "
                                   u"laden, dann entfernen."));
    }
    Aktualisiere();
}

} // namespace Tervan::Studio::App
