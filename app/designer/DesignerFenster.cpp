/*
 * Shows the current Larix page as a picture in a tool window, together with a toolbox and the
 * properties of the selected element. Gestures and switches become coroutines that Starte runs;
 * they ask the language server through Frage, and an exception ends as a message in the window.
 * Answers bring pictures, which Zeige takes, or edits, which Bearbeite applies to the text. The
 * coroutines share dokument_ and auswahl_, which may change while they wait, so several check them
 * again afterwards. Nothing is opened before the user has consented with the preview switch.
 */
#include "app/designer/DesignerFenster.h"

#include "app/fenster/EditorDokument.h"
#include "app/fenster/Nebenbei.h"
#include "app/fenster/Oberflaeche.h"
#include "app/kern/SprachDienste.h"
#include "basis/fehler/Meldung.h"
#include "basis/json/JsonForm.h"
#include "basis/text/Text.h"
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/WrapPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;

static const Werkzeug<DesignerFenster> werkzeug({.Id = u"studio.designer",
                                                 .Titel = u"Designer",
                                                 .Platz = Werkzeugplatz::Rechts,
                                                 .Rang = 30,
                                                 .Befehl = u"studio.ansicht.designer",
                                                 .Taste = u"Umschalt+F7"});

namespace {

struct Groesse {
    const char16_t* Name;
    double Breite, Hoehe;
};
// The order is that of the entries in the selection box, whose index is used here directly. The
// same goes for Skalierungen.
constexpr Groesse Groessen[] = {{u"400 × 300", 400, 300}, {u"800 × 600", 800, 600},
                                {u"1280 × 800", 1280, 800}, {u"390 × 844 (Telefon)", 390, 844}};
constexpr double Skalierungen[] = {1, 1.5, 2};

size_t Offset(std::u16string_view text, Global::Lsp::Position stelle) {
    size_t ort = 0;
    for (int32_t zeile = 0; zeile < stelle.Line; zeile++) {
        ort = text.find_first_of(u"\r\n", ort);
        if (ort == text.npos)
            return text.size();
        ort += text.substr(ort).starts_with(u"\r\n") ? 2 : 1;
    }
    return std::min(ort + size_t(std::max(stelle.Character, 0)), text.size());
}

Global::Lsp::Position Position(std::u16string_view text, size_t ort) {
    Global::Lsp::Position stelle;
    for (size_t i = 0; i < ort; i++)
        if (text[i] == u'\n' || (text[i] == u'\r' && !text.substr(i + 1).starts_with(u'\n')))
            stelle = {stelle.Line + 1, 0};
        else
            stelle.Character++;
    return stelle;
}

/// The properties of an element, as the language server knows them. Changes become attributes.
class Elementquelle final : public PropertySource {
    TERVAN_KLASSE(Elementquelle, PropertySource, u"Tervan.Studio.App")
public:
    // Copies all it needs from the answer and from `tag`, the source of the start tag, so neither
    // has to outlive the constructor. Missing values become empty text, or false for the read-only
    // mark.
    Elementquelle(DesignerFenster& fenster, const Json& eigenschaften, std::u16string_view tag)
        : fenster_(&fenster) {
        const auto text = [](const Json& json) { return std::u16string(json.AlsText().value_or(u"")); };
        for (const Json& e : eigenschaften.AlsListe()) {
            const std::u16string name = text(e[u"name"]);
            eintraege_.push_back({.Name = name,
                                  .Werttyp = PropertyItem::FindeWerttyp(text(e[u"typ"])),
                                  .Wert = text(e[u"wert"]),
                                  .Kategorie = text(e[u"kategorie"]),
                                  .NurLesbar = e[u"nurLesbar"].AlsWahrheitswert().value_or(false),
                                  .IstGesetzt = tag.find(Verbinde(u" ", name, u"=")) != tag.npos});
        }
    }
    std::vector<PropertyItem> Lies() const override { return eintraege_; }
    // The entries here stay as they were read; fresh ones come with the next source that Waehle
    // makes. If the window is gone, the change is dropped.
    Aufgabe<> Setze(std::u16string name, std::optional<std::u16string> wert) override {
        if (const Ref<DesignerFenster> fenster = fenster_.Hole())
            co_await fenster->SetzeAttribut(std::move(name), std::move(wert));
    }

private:
    const Schwach<DesignerFenster> fenster_;
    std::vector<PropertyItem> eintraege_;
};

} // namespace

// The window --------------------------------------------------------------------------------

void DesignerFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    auto oben = Neu<DockPanel>();
    BaueLeiste(*oben);
    meldung_->SetMargin({8, 4, 8, 4});
    meldung_->SetTextWrapping(UI::Controls::TextWrapping::Wrap);
    DockPanel::SetDock(*meldung_, UI::Layout::Dock::Bottom);
    oben->FuegeHinzu(meldung_);
    bild_->SetMargin({8, 0, 8, 0});
    oben->FuegeHinzu(bild_);
    BaueWerkzeuge();
    auto unten = Neu<SplitContainer>();
    unten->SetOrientation(UI::Layout::Orientation::Vertical);
    unten->SetSplitterDistance(110);
    unten->SetPanel1(Ref<Objekt>(werkzeuge_));
    unten->SetPanel2(Ref<Objekt>(eigenschaften_));
    auto alles = Neu<SplitContainer>();
    alles->SetOrientation(UI::Layout::Orientation::Horizontal);
    alles->SetSplitterDistance(340);
    alles->SetPanel1(Ref<Objekt>(oben));
    alles->SetPanel2(Ref<Objekt>(unten));
    SetContent(Ref<Objekt>(alles));

    bild_->Geklickt += [this](Point ort) { Starte(Klicke(ort)); };
    bild_->Doppelgeklickt += [this](Point ort) {
        Starte(Bearbeite(u"ereignis", {{u"x", ort.X}, {u"y", ort.Y}}));
    };
    bild_->Abgelegt += [this](const std::u16string& typ, Point ort) {
        Starte(Bearbeite(u"ablegen", {{u"typ", typ}, {u"x", ort.X}, {u"y", ort.Y}}));
    };
    // Moving and resizing are one method of the server, told apart by `modus`: the first sends the
    // distance, the second the new measures. An element of 60 by 40 that is pulled 10 wider sends
    // 70 and 40, not 10 and 0.
    bild_->Verschoben += [this](Point weg) {
        Starte(Bearbeite(u"ziehen", {{u"modus", u"lage"}, {u"dx", weg.X}, {u"dy", weg.Y}}));
    };
    bild_->Vergroessert += [this](Point mass) {
        Starte(Bearbeite(u"ziehen", {{u"modus", u"groesse"}, {u"breite", mass.X}, {u"hoehe", mass.Y}}));
    };
    bild_->Bedient += [this](const char16_t* ereignis, Point ort) { Starte(Bediene(ereignis, ort)); };

    studio_.AktivGewechselt += [this] { Wechsle(); };
    SprachDienste& sprachen = studio_.Sprachen();
    // The handler keeps no pointer to this window but asks the studio for it when the function
    // runs. The picture is copied, because the caller's reference may have ended by then.
    sprachen.VorschauGezeichnet += [bruecke = studio_.Bruecke()](const Json& bild) {
        bruecke->Auf([bild](IStudio& studio) { studio.Werkzeug<DesignerFenster>().BeiBild(bild); });
    };
    sprachen.ZustandGeaendert += [bruecke = studio_.Bruecke()](const std::u16string& sprache,
                                                               const std::u16string& zustand, const auto&) {
        if (sprache == u"larix" && (zustand == u"bereit" || zustand == u"neugestartet"))
            bruecke->Auf([](IStudio& studio) { studio.Werkzeug<DesignerFenster>().BeginneNeu(); });
    };
    Melde(u"Eine Larix-Seite öffnen, um sie hier zu sehen.");
}

void DesignerFenster::BaueLeiste(UI::Layout::Panel& flaeche) {
    auto leiste = Neu<UI::Layout::WrapPanel>();
    leiste->SetMargin({4, 4, 4, 4});
    DockPanel::SetDock(*leiste, UI::Layout::Dock::Top);
    const auto schalter = [&](const Ref<ToggleButton>& knopf, const char16_t* name) {
        knopf->SetContent(name);
        knopf->SetMargin({4, 2, 4, 2});
        knopf->SetPadding({8, 2, 8, 2});
        leiste->FuegeHinzu(knopf);
    };
    schalter(an_, u"Vorschau");
    for (const Groesse& g : Groessen)
        groesse_->Items().Add(g.Name);
    for (const double s : Skalierungen)
        skalierung_->Items().Add(Verbinde(int32_t(s * 100), u" %"));
    groesse_->Automation().SetName(u"Grösse der Seite");
    skalierung_->Automation().SetName(u"Skalierung");
    for (const auto& feld : {groesse_, skalierung_}) {
        // Selected before the handler is added, so that filling the box doesn't already ask the
        // server for a new size.
        feld->SetSelectedIndex(0);
        feld->SetMargin({4, 2, 4, 2});
        feld->AddHandler(Selector::SelectionChangedEvent,
                         [this](UIElement&, SelectionChangedEventArgs&) { Starte(AendereGroesse()); });
        leiste->FuegeHinzu(feld);
    }
    schalter(dunkel_, u"Dunkel");
    schalter(bedienen_, u"Bedienen");
    an_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, UI::RoutedEventArgs&) {
        // Must be set before Oeffne, which refuses to ask the server without it.
        zugestimmt_ = an_->IsChecked() == true;
        Starte(zugestimmt_ ? Oeffne(true) : Schliesse());
    });
    // Opens the page anew, since only that request carries the dark setting; the one for a new
    // size doesn't.
    dunkel_->AddHandler(ButtonBase::ClickEvent,
                        [this](UIElement&, UI::RoutedEventArgs&) { Starte(Oeffne(true)); });
    bedienen_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, UI::RoutedEventArgs&) {
        bild_->SetBedienung(bedienen_->IsChecked() == true);
    });
    flaeche.FuegeHinzu(leiste);
}

void DesignerFenster::BaueWerkzeuge() {
    using namespace UI::Eingabe;
    werkzeuge_->Automation().SetName(u"Werkzeugkiste");
    werkzeuge_->AddHandler(PreviewPointerPressedEvent,
                           [this](UIElement&, PointerEventArgs& e) { ziehbeginn_.Druecke(e.Position); });
    werkzeuge_->AddHandler(PreviewPointerReleasedEvent,
                           [this](UIElement&, PointerEventArgs&) { ziehbeginn_.Lasse(); });
    werkzeuge_->AddHandler(PreviewPointerMovedEvent, [this](UIElement&, PointerEventArgs& e) {
        // Without a selection the index is -1, which becomes the largest size_t and so fails the
        // range check below.
        const auto index = size_t(werkzeuge_->SelectedIndex());
        if (!ziehbeginn_.Ueberschritten(e.Position) || index >= typen_.size())
            return;
        auto daten = Neu<DataObject>();
        daten->SetData(Bildflaeche::Format, Verpacke(typen_[index]));
        auto abbild = Neu<TextBlock>();
        // Shows only the last part of the type's name: "A.B.Knopf" becomes "Knopf". Without a dot,
        // rfind gives npos, and npos + 1 is 0, so the whole name stays.
        abbild->SetText(typen_[index].substr(typen_[index].rfind(u'.') + 1));
        DragDrop::DoDragDrop(*werkzeuge_, daten, DragDropEffects::Copy, abbild);
    });
}

void DesignerFenster::Melde(std::u16string text) { meldung_->SetText(text); }

double DesignerFenster::Skalierung() const {
    return Skalierungen[std::clamp<size_t>(size_t(skalierung_->SelectedIndex()), 0, std::size(Skalierungen) - 1)];
}

// The page ----------------------------------------------------------------------------------

void DesignerFenster::Wechsle() {
    // Other files in front leave the last page standing, so its picture stays while the user looks
    // at code. Coming back to the same page does nothing either.
    const Ref<EditorDokument> vorn = studio_.AktiverEditor();
    if (!vorn || !Endet(vorn->Pfad(), u".larix", GrossKlein::Egal) || vorn == dokument_.Hole())
        return;
    // The previous editor has to be released first, or its caret would go on moving the selection
    // of the new page.
    if (const Ref<EditorDokument> voriges = dokument_.Hole())
        voriges->Editor().SelectionChanged -= {this, &DesignerFenster::FolgeText};
    dokument_ = vorn.get();
    vorn->Editor().SelectionChanged += {this, &DesignerFenster::FolgeText};
    // Emptied before the server is asked, so that the old picture and frame don't pass for the new
    // page while the answer is awaited.
    bild_->Leere();
    WaehleNichts();
    Starte(Oeffne(false));
}

void DesignerFenster::BeginneNeu() {
    // The new server has none of the pages open. With the set empty, the others are opened again
    // too, once the user switches to them.
    offene_.clear();
    if (dokument_.Hole())
        Starte(Oeffne(true));
}

void DesignerFenster::BeiBild(const Json& bild) {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument || !dokument->Anbindung || bild[u"uri"].AlsText() != dokument->Anbindung->Uri())
        return;
    Zeige(bild);
    // Only a picture of the current text can tell where the element is now, so the frame and the
    // properties are asked for again then. With any other status the selection stays as it is.
    if (auswahl_ && bild[u"status"].AlsText() == u"aktuell")
        Starte(FolgeAuswahl(*auswahl_));
}

void DesignerFenster::Zeige(const Json& bild) {
    bild_->Nimm(bild, Skalierung());
    // Remembers which state of the text the picture was shown with. FolgeText compares it, to keep
    // still as soon as the text has moved on.
    if (const Ref<EditorDokument> dokument = dokument_.Hole())
        bildstand_ = dokument->Stand();
    // The message and the hints get a line each, without an empty first line if there is no
    // message. If there is neither, the empty text clears what stood there before.
    std::u16string text(bild[u"meldung"].AlsText().value_or(u""));
    for (const Json& hinweis : bild[u"hinweise"].AlsListe())
        text.append(text.empty() ? u"" : u"\n").append(hinweis.AlsText().value_or(u""));
    Melde(std::move(text));
}

// What the language server does ----------------------------------------------------------------

void DesignerFenster::Starte(Aufgabe<> schritt) { Nebenbei(Fange(Ref(this), std::move(schritt))); }

// Takes the window as a counted reference and the step by value, so both live until the step has
// ended. Exceptions that derive from Ausnahme become the message; others pass through.
Aufgabe<> DesignerFenster::Fange(Ref<DesignerFenster> ich, Aufgabe<> schritt) {
    const auto fenster = ich->studio_.Fenster();
    try {
        co_await schritt;
    } catch (const Ausnahme& fehler) {
        ich->Melde(fehler.Nachricht());
    }
}

Aufgabe<Json> DesignerFenster::Frage(std::u16string methode, Json::Objekt parameter) {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    const Ref<LspKunde> kunde = dokument && dokument->Anbindung ? dokument->Anbindung->Kunde() : nullptr;
    if (!kunde)
        throw InvalidOperationException(u"Der Sprachserver für Larix antwortet noch nicht.");
    // Changes still held back are sent before the question, so that the server answers for the
    // text as it stands now and its places fit.
    dokument->Anbindung->Sende();
    parameter.push_back({u"textDocument", Json::Objekt{{u"uri", dokument->Anbindung->Uri()}}});
    Json frage(std::move(parameter));
    const CancellationToken abbruch;
    co_return co_await kunde->FrageRohAsync(u"larix/vorschau/" + methode, std::move(frage), abbruch);
}

Aufgabe<> DesignerFenster::Oeffne(bool neu) {
    // Keeps the window alive across the waits below; the other coroutines do the same.
    const Ref<DesignerFenster> ich(this);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument || !dokument->Anbindung)
        co_return;
    if (!zugestimmt_) {
        Melde(u"Die Vorschau führt Code des Projekts aus. „Vorschau“ schaltet sie ein.");
        co_return;
    }
    const std::u16string uri = dokument->Anbindung->Uri();
    const Groesse& g = Groessen[size_t(std::max(groesse_->SelectedIndex(), 0))];
    std::u16string methode = u"bild";
    Json::Objekt parameter;
    // A page that the server already has open is only asked for its picture. `neu` forces opening,
    // for changed settings or a new server.
    if (neu || !offene_.contains(uri)) {
        methode = u"oeffnen";
        parameter = {{u"breite", g.Breite},         {u"hoehe", g.Hoehe},
                     {u"skalierung", Skalierung()}, {u"dunkel", dunkel_->IsChecked() == true},
                     {u"zugestimmt", true}};
    }
    const Json bild = co_await Frage(methode, std::move(parameter));
    // Noted only after the answer: if the question throws, the next attempt opens the page again.
    // It is noted even if the user has switched pages meanwhile, since the server has it open all
    // the same.
    offene_.insert(uri);
    if (dokument != dokument_.Hole())
        co_return;
    Zeige(bild);
    const Json kiste = co_await Frage(u"werkzeugkiste", {});
    // typen_ and the list are emptied and filled together, because the index selected in the list
    // is used to find the type when a drag begins.
    typen_.clear();
    werkzeuge_->Items().Clear();
    // One pass per group puts the project's own types first, whatever the order in the answer.
    // Entries of other groups are left out.
    for (const char16_t* gruppe : {u"Projekt", u"Tervan.UI"})
        for (const Json& e : kiste[u"eintraege"].AlsListe())
            if (e[u"gruppe"].AlsText() == std::u16string_view(gruppe)) {
                typen_.emplace_back(e[u"typ"].AlsText().value_or(u""));
                werkzeuge_->Items().Add(std::u16string(e[u"name"].AlsText().value_or(u"")));
            }
}

Aufgabe<> DesignerFenster::AendereGroesse() {
    const Ref<DesignerFenster> ich(this);
    if (!zugestimmt_)
        co_return;
    const Groesse& g = Groessen[size_t(std::max(groesse_->SelectedIndex(), 0))];
    Json::Objekt parameter{{u"breite", g.Breite}, {u"hoehe", g.Hoehe}, {u"skalierung", Skalierung()}};
    const Json bild = co_await Frage(u"groesse", std::move(parameter));
    // Goes through BeiBild and not straight to Zeige: the picture is dropped if another page has
    // come forward meanwhile, and the selection is framed anew at the new size.
    BeiBild(bild);
}

Aufgabe<> DesignerFenster::Schliesse() {
    const Ref<DesignerFenster> ich(this);
    // The window is emptied before the question, so it shows nothing any more even if the server
    // can't be reached and Frage throws.
    bild_->Leere();
    offene_.clear();
    WaehleNichts();
    co_await Frage(u"schliessen", {});
    Melde(u"Die Vorschau ist ausgeschaltet.");
}

/// Selects the element under a point, also in the text.
Aufgabe<> DesignerFenster::Klicke(Point ort) {
    const Ref<DesignerFenster> ich(this);
    Json::Objekt parameter{{u"x", ort.X}, {u"y", ort.Y}};
    const Json treffer = co_await Frage(u"treffer", std::move(parameter));
    const auto kette = treffer[u"kette"].AlsListe();
    const Ref<EditorDokument> dokument = dokument_.Hole();
    // A click that hits no element leaves the selection as it was.
    if (kette.empty() || !dokument)
        co_return;
    const auto name = VonJson<Global::Lsp::Range>(kette[0][u"range"]);
    const std::u16string text = dokument->Text();
    const size_t von = Offset(text, name.Start), bis = Offset(text, name.End);
    // Set before the editor selects the name: that can call FolgeText, which would otherwise take
    // the place for a new one and ask the server a second time.
    auswahl_ = name.Start;
    dokument->Editor().Waehle(int32_t(von), int32_t(bis), true);
    co_await Waehle(name.Start);
}

Aufgabe<> DesignerFenster::Waehle(Stelle stelle) {
    const Ref<DesignerFenster> ich(this);
    auswahl_ = stelle;
    Json::Objekt parameter{{u"position", NachJson(stelle)}};
    const Json element = co_await Frage(u"eigenschaften", std::move(parameter));
    const Ref<EditorDokument> dokument = dokument_.Hole();
    // Somebody may have selected another element during the wait. If A is asked for and then B,
    // the answer for A finds B in auswahl_ and is dropped.
    if (!dokument || auswahl_ != stelle)
        co_return;
    const auto zahl = [&](const char16_t* name) { return element[name].AlsZahl().value_or(0); };
    bild_->Umrahme(Rect{zahl(u"x"), zahl(u"y"), zahl(u"b"), zahl(u"h")});
    const std::u16string text = dokument->Text();
    const size_t von = Offset(text, stelle);
    // From the element's name to the next '>', or to the end of the text if there is none. Offset
    // never exceeds the length, so substr can't throw.
    const std::u16string_view tag = std::u16string_view(text).substr(von, text.find(u'>', von) - von);
    eigenschaften_->SetSelectedObject(Neu<Elementquelle>(*this, element[u"eigenschaften"], tag));
}

void DesignerFenster::WaehleNichts() {
    // This also turns away a Waehle that is still waiting, as its place no longer equals the empty
    // selection.
    auswahl_.reset();
    bild_->Umrahme(std::nullopt);
    eigenschaften_->SetSelectedObject(nullptr);
}

/// Not while somebody types: the next picture will tell.
void DesignerFenster::FolgeText() {
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument || !zugestimmt_ || dokument->Stand() != bildstand_)
        return;
    const std::u16string text = dokument->Text();
    // Looks back from the character before the caret to the nearest '<'. In "<A><B/>" with the
    // caret at 5, the search starts at 4 and finds 3, so the place is column 4, where the name B
    // begins.
    const size_t tag = text.rfind(u'<', size_t(std::max(dokument->Editor().CaretIndex() - 1, 0)));
    // A '<' at the very end has no name yet. End tags, comments and declarations begin with one of
    // the three characters, for which find gives 0 to 2; for any other it gives npos.
    if (tag == text.npos || tag + 1 >= text.size() || std::u16string_view(u"/!?").find(text[tag + 1]) < 3)
        return;
    // Moving the caret within the same tag asks for nothing.
    if (const Stelle stelle = Position(text, tag + 1); stelle != auswahl_)
        Starte(FolgeAuswahl(stelle));
}

/// As Waehle, but what isn't in the picture is no error: nothing is selected then.
Aufgabe<> DesignerFenster::FolgeAuswahl(Stelle stelle) {
    const Ref<DesignerFenster> ich(this);
    try {
        co_await Waehle(stelle);
    } catch (const Ausnahme&) {
        WaehleNichts();
    }
}

/// Asks for an edit and applies it; the new picture follows by itself.
Aufgabe<> DesignerFenster::Bearbeite(std::u16string methode, Json::Objekt parameter) {
    const Ref<DesignerFenster> ich(this);
    const Ref<EditorDokument> dokument = dokument_.Hole();
    if (!dokument)
        co_return;
    // Sent only if something is selected; the request goes out without a position otherwise.
    if (auswahl_)
        parameter.push_back({u"position", NachJson(*auswahl_)});
    parameter.push_back({u"tabSize", dokument->Editor().TabSize()});
    parameter.push_back({u"insertSpaces", dokument->Editor().InsertSpaces()});
    const Json antwort = co_await Frage(methode, std::move(parameter));
    if (antwort[u"edit"].IstObjekt()) {
        auto edit = Global::Lsp::LspLeser::Bearbeitung(antwort[u"edit"]);
        const bool angewendet = co_await studio_.Sprachen().BearbeitungenAnwenden(std::move(edit));
        // If the edit wasn't applied, the new selection and the target would refer to text that
        // doesn't exist, so both are left alone.
        if (!angewendet)
            co_return;
    }
    // Only noted here, not asked for: the next current picture leads BeiBild to frame this place.
    // It has to come after the edit, whose result it refers to.
    if (antwort[u"auswahl"].IstObjekt())
        auswahl_ = VonJson<Global::Lsp::Range>(antwort[u"auswahl"]).Start;
    if (dokument->Anbindung)
        dokument->Anbindung->Sende(); // the picture need not wait for a pause
    const auto ziel = antwort[u"ziel"][u"uri"].AlsText();
    if (!ziel)
        co_return;
    // The code-behind may have been written to the disk; the handler is to be known at once.
    if (const Ref<LspKunde> kunde = dokument->Anbindung ? dokument->Anbindung->Kunde() : nullptr)
        kunde->Melde(u"workspace/didChangeWatchedFiles",
                     Json::Objekt{{u"changes", Json::Liste{Json::Objekt{{u"uri", *ziel}, {u"type", 2}}}}});
    studio_.Springe(std::u16string(*ziel), VonJson<Global::Lsp::Range>(antwort[u"ziel"][u"range"]));
}

Aufgabe<> DesignerFenster::SetzeAttribut(std::u16string name, std::optional<std::u16string> wert) {
    Json::Objekt parameter{{u"name", std::move(name)}};
    // Without a value the field is missing altogether, which the server can tell from an empty
    // text.
    if (wert)
        parameter.push_back({u"wert", *std::move(wert)});
    co_await Bearbeite(u"setzen", std::move(parameter));
}

// Takes the event's name as a string of its own, which lasts through the wait.
Aufgabe<> DesignerFenster::Bediene(std::u16string ereignis, Point ort) {
    const Ref<DesignerFenster> ich(this);
    Json::Objekt parameter{{u"ereignis", std::move(ereignis)}, {u"x", ort.X}, {u"y", ort.Y}, {u"taste", 1}};
    const Json bild = co_await Frage(u"eingabe", std::move(parameter));
    Zeige(bild);
}

} // namespace Tervan::Studio::App
