#include "ui/editor/Vorschlagsfenster.h"

#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/sprachen/Namensworte.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Codeworte.h"
#include "ui/editor/Hilfsfenster.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Global::Sprachen::CodeAbschnitt;
using Global::Sprachen::CodeArt;
using Global::Sprachen::CodeVorschlag;
using Global::Sprachen::ICodeVorschlaege;

namespace {

const std::u16string& Einzufuegen(const CodeVorschlag& v) { return v.Einfuegen ? *v.Einfuegen : v.Text; }
const std::u16string& Suchtext(const CodeVorschlag& v) { return v.Filter ? *v.Filter : v.Text; }

bool NenntDatei(std::u16string_view zeile) { return Trimme(zeile).starts_with(u"#include"); }

/// From the best to the worst.
enum Treffer { Gleich, FastGanz, BeginntGenauso, Beginnt, BeginntGlied, Enthaelt, Keiner };
Treffer Vergleiche(std::u16string_view text, std::u16string_view wort) {
    if (text == wort)
        return Gleich;
    constexpr size_t genug = 3;
    if (text.starts_with(wort)) // with all but the last letter, hardly anybody means a longer one
        return wort.size() >= genug && text.size() == wort.size() + 1 ? FastGanz : BeginntGenauso;
    const size_t ort = Finde(text, wort, GrossKlein::Egal);
    if (ort == 0 || ort == text.npos)
        return ort == 0 ? Beginnt : Keiner;
    return Finde(text, u"." + std::u16string(wort), GrossKlein::Egal) == text.npos ? Enthaelt : BeginntGlied;
}

/// "summe" in "berechne_summe" or "BerechneSumme", but not "id" in "width".
bool BeginntWortteil(std::u16string_view text, std::u16string_view wort) {
    const auto istGross = [&](size_t i) { return i < text.size() && text[i] >= u'A' && text[i] <= u'Z'; };
    for (size_t ort = 0; (ort = Finde(text, wort, GrossKlein::Egal, ort)) != text.npos; ort++)
        if (ort > 0 &&
            (text[ort - 1] == u'_' || (istGross(ort) && !(istGross(ort - 1) && istGross(ort + 1)))))
            return true;
    return false;
}

} // namespace

void Vorschlagsfenster::Uebernimm() {
    liste_ = editor_.GetTemplateChild<ListBox>(u"PART_Vorschlagsliste");
    if (!liste_)
        return;
    liste_->SetFocusable(false);
    liste_->AddHandler(Selector::SelectionChangedEvent, [this](UIElement& liste, SelectionChangedEventArgs&) {
        if (&liste == liste_.get())
            BeiAuswahl();
    });
    // A press on the chosen row selects nothing new.
    auto gedrueckt = [this](UIElement&, Eingabe::PointerEventArgs& e) {
        if (e.GeaenderteTaste == Eingabe::ZeigerTasten::Links && e.Source &&
            e.Source->Naechstes<ListBoxItem>())
            BeiAuswahl();
    };
    liste_->AddHandler(UIElement::PointerPressedEvent, gedrueckt, true);
    if (auto* hilfe = editor_.GetTemplateChild<Popup>(u"PART_Hilfe"); hilfe && hilfe->Child())
        hilfe->Child()->Angeordnet += {this, &Vorschlagsfenster::FolgeZeile};
}

bool Vorschlagsfenster::HatMarkup() const { return editor_.Language() && editor_.Language()->HatProsa(); }

ICodeVorschlaege* Vorschlagsfenster::Quelle() const { return Codeworte(editor_).Quelle(); }

std::u16string Vorschlagsfenster::Wort() const {
    return editor_.Document().Text(wort_, std::max(wort_, editor_.CaretIndex()));
}

// Opening ---------------------------------------------------------------------------------------

void Vorschlagsfenster::Zeige() {
    verlangt_ = true;
    Frage();
    if (!anfrage_ && IstOffen() && sichtbare_.size() == 1 && wort_ < editor_.CaretIndex())
        Nimm();
}

void Vorschlagsfenster::NachZeichen(char16_t zeichen) {
    const auto* quelle = Quelle();
    if (IstOffen() || !quelle)
        return;
    const int32_t caret = editor_.CaretIndex();
    const bool beginntWort = editor_.IsCompletionOnTyping() && !IstZiffer(zeichen) &&
                             Codeworte(editor_).IstZeichen(zeichen) &&
                             Codeworte(editor_).Anfang(caret) == caret - 1;
    ausgeloest_ = Anwendung::Versuche([&] { return quelle->IstAusloeser(zeichen); }, false);
    if (!ausgeloest_ && (!beginntWort || InProsa()))
        return;
    verlangt_ = false;
    Frage();
}

/// The line up to the caret, and what the character in front of it belongs to.
std::pair<std::u16string_view, CodeAbschnitt> Vorschlagsfenster::AmCaret() const {
    const auto [zeile, spalte] = editor_.Document().Position(editor_.CaretIndex());
    const auto satz = editor_.Ansicht() ? editor_.Ansicht()->Satz(zeile) : nullptr;
    CodeAbschnitt hier{};
    if (satz)
        for (auto& a : satz->Abschnitte())
            if (a.Anfang < spalte && spalte <= a.Anfang + a.Laenge)
                hier = a;
    return {editor_.Document().Zeile(zeile).substr(0, size_t(spalte)), hier};
}

/// Words of comments, of strings and between tags are nobody's names.
bool Vorschlagsfenster::InProsa() const {
    const auto [davor, hier] = AmCaret();
    if (HatMarkup())
        return hier.Art == CodeArt::Text || hier.Art == CodeArt::Kommentar;
    return hier.Art == CodeArt::Kommentar || (hier.Art == CodeArt::Zeichenkette && !NenntDatei(davor));
}

void Vorschlagsfenster::Frage(bool weiter) {
    auto* quelle = Quelle();
    if (!quelle || !liste_ || editor_.IsReadOnly() || editor_.SelectionLength() > 0)
        return;
    const int32_t caret = editor_.CaretIndex(), wort = Codeworte(editor_).Anfang(caret);
    gefragt_ = wort;
    anfrage_.Stelle(
        *this,
        [&](const CancellationToken& abbruch) {
            return quelle->VorschlaegeAsync(editor_.Document().Puffer().Text(), size_t(caret), weiter,
                                            abbruch);
        },
        [wort, caret](Vorschlagsfenster& fenster, Global::Sprachen::Vorschlagsantwort antwort) {
            fenster.Antworte(std::move(antwort), wort, caret);
        });
}

void Vorschlagsfenster::Antworte(Global::Sprachen::Vorschlagsantwort antwort, int32_t wort,
                                 int32_t gefragterCaret) {
    const int32_t caret = editor_.CaretIndex();
    if (editor_.SelectionLength() > 0 || caret < wort || Codeworte(editor_).Anfang(caret) != wort)
        return; // the user has moved on
    if (caret == wort && !DarfLeerSein())
        return Schliesse(); // and has taken the word back
    const std::u16string gewaehlt = gegangen_ && Gewaehlt() >= 0 ? sichtbare_[size_t(Gewaehlt())]->Text : u"";
    unvollstaendig_ = antwort.Unvollstaendig;
    alle_ = std::move(antwort.Liste);
    std::erase_if(alle_, [](auto& v) { return v.Text.empty(); });
    std::ranges::stable_sort(alle_, [](auto& a, auto& b) {
        return a.Sortierung && (!b.Sortierung || *a.Sortierung < *b.Sortierung);
    });
    wort_ = wort;
    Filtere();
    if (IstOffen() && !gewaehlt.empty())
        if (const auto dort = std::ranges::find(sichtbare_, gewaehlt, &CodeVorschlag::Text);
            dort != sichtbare_.end())
            Gehe(int32_t(dort - sichtbare_.begin()));
    if (unvollstaendig_ && caret != gefragterCaret)
        Frage(true); // the word has become longer
}

void Vorschlagsfenster::Filtere() {
    const auto wort = Wort();
    gegangen_ = false;
    sichtbare_.clear();
    std::vector<const CodeVorschlag*> treffer[Keiner + 1];
    for (auto& v : alle_)
        treffer[Vergleiche(OhneStehendes(Suchtext(v)), wort)].push_back(&v);
    for (auto& gleichGute : std::span(treffer).first(Keiner))
        sichtbare_.insert(sichtbare_.end(), gleichGute.begin(), gleichGute.end());
    if (sichtbare_.empty())
        return Schliesse();
    auto texte = Neu<ObservableCollection>();
    for (auto* v : sichtbare_)
        texte->Add(v->Text);
    Solange(waehltSelbst_, [&] { liste_->SetItemsSource(texte); });
    WaehleZeile(0);
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege"))
        Hilfsfenster::OeffneBei(wort_, editor_, *popup);
    SageGewaehltenAn();
}

/// Colons that opened the list stand there already.
std::u16string_view Vorschlagsfenster::OhneStehendes(std::u16string_view text) const {
    const auto& puffer = editor_.Document().Puffer();
    for (int32_t ort = wort_; ort > 0 && puffer[ort - 1] == u':' && text.starts_with(u':'); ort--)
        text.remove_prefix(1);
    return text;
}

/// The focus stays in the text, so assistive programs don't see what the keys choose.
void Vorschlagsfenster::SageGewaehltenAn() {
    const int32_t gewaehlt = Gewaehlt();
    const std::u16string text = gewaehlt < 0 ? u"" : sichtbare_[size_t(gewaehlt)]->Text;
    if (std::exchange(angesagt_, text) != text)
        editor_.Automation().Melde(text, Automation::AutomationLiveSetting::Polite);
}

void Vorschlagsfenster::Schliesse() {
    anfrage_.BrichAb();
    angesagt_.clear();
    verlangt_ = gegangen_ = ausgeloest_ = false;
    if (std::exchange(wort_, -1) < 0)
        return;
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege"))
        popup->SetIsOpen(false);
}

void Vorschlagsfenster::Folge() {
    const int32_t caret = editor_.CaretIndex();
    auto imWort = [&](int32_t wort) {
        return editor_.SelectionLength() == 0 && (caret > wort || (caret == wort && DarfLeerSein())) &&
               Codeworte(editor_).Anfang(caret) == wort;
    };
    if (!IstOffen()) {
        if (anfrage_ && !imWort(gefragt_))
            anfrage_.BrichAb();
    } else if (imWort(wort_)) {
        Filtere();
        if (unvollstaendig_)
            Frage(true);
    } else {
        Schliesse();
    }
}

void Vorschlagsfenster::TextGeaendert(int32_t von) {
    if (von < wort_)
        Schliesse();
}

void Vorschlagsfenster::FolgeFokus(const Visual* neuer) {
    if (neuer && !(liste_ && liste_->Umfasst(neuer)))
        Schliesse();
}

void Vorschlagsfenster::FolgeZeile() {
    if (IstOffen() &&
        !Hilfsfenster::Folge(wort_, editor_, editor_.GetTemplateChild<Popup>(u"PART_Vorschlaege")))
        Schliesse();
}

// Choosing --------------------------------------------------------------------------------------

int32_t Vorschlagsfenster::Gewaehlt() const { return IstOffen() && liste_ ? liste_->SelectedIndex() : -1; }

bool Vorschlagsfenster::Taste(const Eingabe::KeyEventArgs& e) {
    if (e.Key == Key::Escape && !IstOffen())
        anfrage_.BrichAb(); // nobody wants it any more
    if (!IstOffen() || e.Modifikatoren != ModifierKeys::None)
        return false;
    const int32_t gewaehlt = Gewaehlt();
    switch (e.Key) {
    case Key::Enter:
    case Key::Tab:
        if (Nimmt(e.Key))
            return Nimm(), true;
        Schliesse();
        return false;
    case Key::Escape:
        Schliesse();
        return true;
    case Key::Up:
        return Gehe(gewaehlt - 1), true;
    case Key::Down:
        return Gehe(gewaehlt + 1), true;
    case Key::PageUp:
        return Gehe(gewaehlt - 8), true;
    case Key::PageDown:
        return Gehe(gewaehlt + 8), true;
    default:
        return false;
    }
}

/// Whether Enter or Tab takes the marked one; else it does what it does without a list. It takes what the
/// user went to or asked for, and without that only what the line can't be meant to lack.
bool Vorschlagsfenster::Nimmt(Key taste) const {
    constexpr size_t genug = 3;
    const bool enter = taste == Key::Enter;
    const auto wort = Wort();
    if (Gewaehlt() < 0)
        return false;
    const CodeVorschlag& v = *sichtbare_[size_t(Gewaehlt())];
    if (enter && Einzufuegen(v) == wort)
        return false;
    if (verlangt_ || gegangen_)
        return true;
    if (wort.empty())
        return !enter || BeginntWert();
    const Treffer treffer = Vergleiche(OhneStehendes(Suchtext(v)), wort);
    if (!enter && treffer == Gleich && !v.Zusaetze.empty()) // the name is there, its "#include" isn't
        return true;
    if (HatNurVorgeschlagenes()) // nobody wants a tab there
        return !enter || (treffer <= BeginntGlied && !KenntWort(wort, false));
    return (treffer <= Beginnt || (!enter && BeginntWortteil(Suchtext(v), wort))) &&
           (!enter || wort.size() >= genug || NenntMitglied()) && !KenntWort(wort, enter) &&
           !MachtNamen(enter);
}

/// Where there are only those that the language server knows, a letter tells as much as a word: behind "a.",
/// say, but not behind "..".
bool Vorschlagsfenster::NenntMitglied() const {
    auto [davor, hier] = AmCaret();
    davor.remove_suffix(Wort().size());
    return editor_.CompletionProvider() &&
           sichtbare_[size_t(Gewaehlt())]->Art != Global::Sprachen::CodeVorschlagArt::Text && !InProsa() &&
           hier.Art != CodeArt::Zahl &&
           ((davor.ends_with(u".") && !davor.ends_with(u"..")) || davor.ends_with(u"->") ||
            davor.ends_with(u"::"));
}

/// Whether no line ends here, and no letter has been typed yet: in a quote, the name of a file or a tag.
/// Behind "a." the next line may go on.
bool Vorschlagsfenster::BeginntWert() const {
    const auto [davor, hier] = AmCaret();
    if (hier.Art == CodeArt::Kommentar || davor.empty())
        return false;
    if (davor.ends_with(u"\"") || davor.ends_with(u"'"))
        return hier.Art == CodeArt::Zeichenkette && hier.Anfang + 1 == int32_t(davor.size());
    if (!HatMarkup())
        return davor.ends_with(u"<") && NenntDatei(davor);
    constexpr std::u16string_view weiter = u"<.:={";
    return !InProsa() && (davor.ends_with(u"</") || weiter.find(davor.back()) != weiter.npos);
}

/// Within a tag, names and fixed values are those that are offered.
bool Vorschlagsfenster::HatNurVorgeschlagenes() const {
    const CodeVorschlag& v = *sichtbare_[size_t(Gewaehlt())];
    return HatMarkup() && !InProsa() &&
           (editor_.CompletionProvider() || v.Art != Global::Sprachen::CodeVorschlagArt::Text);
}

/// Whether nobody need know the word yet: behind "class", say, or as a constant on its own line of an "enum".
bool Vorschlagsfenster::MachtNamen(bool beiEnter) const {
    using Global::Sprachen::Namensworte;
    const auto wort = Wort();
    std::u16string_view davor = AmCaret().first;
    davor.remove_suffix(wort.size());
    const auto neuheit =
        editor_.Language() ? editor_.Language()->Namen().Hinter(davor) : Namensworte::Neuheit::Bekannt;
    if (neuheit != Namensworte::Neuheit::Bekannt)
        return beiEnter || neuheit == Namensworte::Neuheit::Sicher;
    const CodeDokument& text = editor_.Document();
    if (!beiEnter || Trimme(text.Zeile(text.ZeileVon(wort_))) != wort)
        return false;
    if (wort == u"try") // servers offer it only together with its block
        return true;
    constexpr std::u16string_view grenzen = u"{};";
    std::u16string_view bisher = text.Puffer().Text().substr(0, size_t(wort_));
    bisher = bisher.substr(0, bisher.find_last_of(grenzen) + 1);
    if (!bisher.ends_with(u'{'))
        return false;
    bisher.remove_suffix(1);
    const size_t ort = bisher.find(u"enum", bisher.find_last_of(grenzen) + 1);
    return ort != bisher.npos && bisher.find(u')', ort) == bisher.npos; // a function may only take one
}

/// Whether it stands in the list or, if that counts, elsewhere in the text. A server knows how it is written.
bool Vorschlagsfenster::KenntWort(std::u16string_view wort, bool imText) const {
    const GrossKlein schreibung = editor_.CompletionProvider() ? GrossKlein::Zaehlt : GrossKlein::Egal;
    for (auto& v : alle_)
        if (Tervan::Gleich(OhneStehendes(Suchtext(v)), wort, schreibung))
            return true;
    if (!imText)
        return false;
    const auto text = editor_.Document().Puffer().Text();
    auto imWort = [&](size_t ort) { return ort < text.size() && Codeworte(editor_).IstZeichen(text[ort]); };
    for (size_t ort = 0; (ort = Finde(text, wort, schreibung, ort)) != text.npos; ort++)
        if (ort != size_t(wort_) && !imWort(ort - 1) && !imWort(ort + wort.size()))
            return true;
    return false;
}

void Vorschlagsfenster::Gehe(int32_t ziel) {
    gegangen_ = true;
    WaehleZeile(std::clamp(ziel, 0, int32_t(sichtbare_.size()) - 1));
    SageGewaehltenAn();
}

void Vorschlagsfenster::WaehleZeile(int32_t zeile) {
    Solange(waehltSelbst_, [&] {
        liste_->SetSelectedIndex(zeile);
        liste_->BringIndexIntoView(zeile);
    });
}

void Vorschlagsfenster::BeiAuswahl() {
    if (waehltSelbst_ || Gewaehlt() < 0)
        return;
    Nimm();
    editor_.Focus();
}

bool Vorschlagsfenster::Nimm() {
    const int32_t gewaehlt = Gewaehlt();
    if (gewaehlt < 0 || gewaehlt >= int32_t(sichtbare_.size()))
        return false;
    const CodeVorschlag& v = *sichtbare_[size_t(gewaehlt)];
    const std::u16string text(v.Davor > 0 ? Einzufuegen(v) : OhneStehendes(Einzufuegen(v)));
    const int32_t von = wort_ - v.Davor, bis = Codeworte(editor_).Ende(editor_.CaretIndex());
    auto alle = v.Zusaetze;
    const int32_t ende = Global::Sprachen::Verschiebe(von, alle) + int32_t(text.size());
    alle.push_back({von, bis, text});
    Schliesse();
    return editor_.Bearbeite([&] {
        if (alle.size() == 1)
            return editor_.Document().Ersetze(von, bis, text, AenderungsArt::Ersetzen);
        const bool getan = editor_.Document().ErsetzeMehrere(alle);
        if (getan)
            editor_.SetCaretIndex(ende);
        return getan;
    });
}

} // namespace Tervan::UI::Controls
