#include "ui/editor/Mehrfachauswahl.h"

#include "basis/text/Text.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Codeablage.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::KeyEventArgs;
using Eingabe::ModifierKeys;

namespace {

constexpr size_t Hoechstens = 9'999; // beside the primary one

} // namespace

void Mehrfachauswahl::WaehleHaupt(Auswahl auswahl) {
    const bool vorher = std::exchange(haelt_, true);
    Endlich([&] { editor_.Waehle(auswahl.Anker, auswahl.Caret, true); }, [&] { haelt_ = vorher; });
}

void Mehrfachauswahl::HebeAuf() {
    if (haelt_ || weitere_.empty())
        return;
    weitere_.clear();
    if (editor_.Ansicht())
        editor_.Ansicht()->Aktualisiere();
}

void Mehrfachauswahl::Folge(const CodeAenderung& aenderung) {
    const int32_t versatz = aenderung.NeuLaenge - aenderung.AltLaenge;
    for (auto& a : weitere_)
        if (a.Von() >= aenderung.Von + aenderung.AltLaenge)
            a.Anker += versatz, a.Caret += versatz;
}

std::vector<Mehrfachauswahl::Auswahl> Mehrfachauswahl::Alle() const {
    auto alle = weitere_;
    alle.push_back({editor_.Puffer().Anker(), editor_.Puffer().Caret()});
    std::ranges::stable_sort(alle, {}, &Auswahl::Von);
    return alle;
}

/// Sorts the selections, and joins those that overlap or repeat each other.
void Mehrfachauswahl::Normalisiere() {
    struct Eintrag {
        Auswahl A;
        bool Haupt;
    };
    std::vector<Eintrag> alle{{{editor_.Puffer().Anker(), editor_.Puffer().Caret()}, true}}, neue;
    for (auto& a : weitere_)
        alle.push_back({a, false});
    std::ranges::stable_sort(alle, {}, [](auto& e) { return e.A.Von(); });
    for (auto& e : alle) {
        auto* letzte = neue.empty() ? nullptr : &neue.back();
        const bool leer = letzte && (e.A.Von() == e.A.Bis() || letzte->A.Von() == letzte->A.Bis());
        if (!letzte || e.A.Von() > letzte->A.Bis() || (e.A.Von() == letzte->A.Bis() && !leer)) {
            neue.push_back(e);
            continue;
        }
        const auto& richtung = letzte->Haupt ? letzte->A : e.A;
        const int32_t von = letzte->A.Von(), bis = std::max(letzte->A.Bis(), e.A.Bis());
        letzte->A = richtung.Caret < richtung.Anker ? Auswahl{bis, von} : Auswahl{von, bis};
        letzte->Haupt |= e.Haupt;
    }
    weitere_.clear();
    std::optional<Auswahl> haupt;
    for (auto& e : neue)
        if (!e.Haupt)
            weitere_.push_back(e.A);
        else if (e.A != Auswahl{editor_.Puffer().Anker(), editor_.Puffer().Caret()})
            haupt = e.A;
    if (haupt)
        WaehleHaupt(*haupt);
    if (editor_.Ansicht())
        editor_.Ansicht()->Aktualisiere();
}

void Mehrfachauswahl::Fuege(int32_t anchor, int32_t caret) {
    editor_.PruefeZugriff();
    if (weitere_.size() == Hoechstens)
        return;
    weitere_.push_back({editor_.Puffer().Ausgerichtet(anchor), editor_.Puffer().Ausgerichtet(caret)});
    Normalisiere();
}

// Occurrences -----------------------------------------------------------------------------------

bool Mehrfachauswahl::WaehleWortAmCaret() {
    const auto [von, bis] = editor_.Puffer().WortBei(editor_.Puffer().Caret());
    if (von < bis) {
        WaehleHaupt({von, bis});
        Normalisiere(); // others may stand in the same word
    }
    return von < bis;
}

bool Mehrfachauswahl::WaehleNaechstes() {
    editor_.PruefeZugriff();
    editor_.UebernimmKomposition();
    if (!editor_.Puffer().HatAuswahl())
        return WaehleWortAmCaret();
    const std::u16string gesucht =
        editor_.Document().Text(editor_.Puffer().AuswahlAnfang(), editor_.Puffer().AuswahlEnde());
    const auto laenge = int32_t(gesucht.size());
    const auto text = editor_.Puffer().Text();
    const auto auswahlen = Alle();
    auto istGewaehlt = [&](int32_t ort) { // or a part of it, where the text repeats itself
        auto a = std::ranges::lower_bound(auswahlen, ort + laenge, {}, &Auswahl::Von);
        while (a != auswahlen.begin() && (--a)->Bis() > ort)
            if (a->Von() < a->Bis())
                return true;
        return false;
    };
    for (size_t ab : {size_t(editor_.Puffer().AuswahlEnde()), size_t(0)})
        for (size_t ort = text.find(gesucht, ab); ort != text.npos; ort = text.find(gesucht, ort + 1)) {
            if (istGewaehlt(int32_t(ort)))
                continue;
            if (weitere_.size() == Hoechstens)
                return false;
            weitere_.push_back({editor_.Puffer().Anker(), editor_.Puffer().Caret()});
            WaehleHaupt({int32_t(ort), int32_t(ort) + laenge});
            Normalisiere();
            return true;
        }
    return false;
}

int32_t Mehrfachauswahl::WaehleUeberall() {
    editor_.PruefeZugriff();
    editor_.UebernimmKomposition();
    if (!editor_.Puffer().HatAuswahl() && !WaehleWortAmCaret())
        return 0;
    const std::u16string gesucht =
        editor_.Document().Text(editor_.Puffer().AuswahlAnfang(), editor_.Puffer().AuswahlEnde());
    const auto text = editor_.Puffer().Text();
    const auto haupt = size_t(editor_.Puffer().AuswahlAnfang());
    weitere_.clear();
    for (size_t ort = text.find(gesucht); ort != text.npos && weitere_.size() < Hoechstens;
         ort = text.find(gesucht, ort + gesucht.size())) {
        if (ort < haupt && ort + gesucht.size() > haupt)
            ort = haupt; // what is selected counts, not what it overlaps
        weitere_.push_back({int32_t(ort), int32_t(ort + gesucht.size())});
    }
    Normalisiere();
    return int32_t(weitere_.size()) + 1;
}

// Edits and movement ----------------------------------------------------------------------------

/// Each selection is replaced by what `ersetze` makes of it, all in one change; the carets stand behind.
bool Mehrfachauswahl::Ersetze(const std::function<CodeErsetzung(const Auswahl&)>& ersetze) {
    editor_.UebernimmKomposition();
    std::vector<CodeErsetzung> ersetzungen;
    std::vector<int32_t> carets;
    size_t haupt = 0;
    int32_t ende = 0, versatz = 0;
    bool leer = true;
    for (auto& auswahl : Alle()) {
        if (auswahl == Auswahl{editor_.Puffer().Anker(), editor_.Puffer().Caret()})
            haupt = carets.size();
        CodeErsetzung e = ersetze(auswahl);
        e.Von = std::max(e.Von, ende);
        e.Bis = ende = std::max(e.Von, e.Bis);
        leer = leer && e.Von == e.Bis && e.Text.empty();
        carets.push_back(e.Von + versatz + int32_t(e.Text.size()));
        versatz += int32_t(e.Text.size()) - (e.Bis - e.Von);
        ersetzungen.push_back(std::move(e));
    }
    if (leer)
        return false;
    const bool vorher = std::exchange(haelt_, true);
    bool getan = false;
    Endlich(
        [&] {
            getan = editor_.Bearbeite([&] {
                if (!editor_.Document().ErsetzeMehrere(ersetzungen))
                    return false;
                editor_.Puffer().Waehle(carets[haupt], carets[haupt]);
                return true;
            });
        },
        [&] { haelt_ = vorher; });
    if (!getan)
        return false;
    weitere_.clear();
    for (size_t i = 0; i < carets.size(); i++)
        if (const int32_t ort = editor_.Puffer().Ausgerichtet(carets[i]);
            i != haupt) // handlers may have cut the text
            weitere_.push_back({ort, ort});
    Normalisiere();
    return true;
}

void Mehrfachauswahl::Bewege(const std::function<int32_t(const Auswahl&)>& ziel, bool erweitert) {
    editor_.UebernimmKomposition();
    auto bewege = [&](Auswahl a) {
        const int32_t caret = editor_.Puffer().Ausgerichtet(ziel(a));
        return Auswahl{erweitert ? a.Anker : caret, caret};
    };
    for (auto& a : weitere_)
        a = bewege(a);
    WaehleHaupt(bewege({editor_.Puffer().Anker(), editor_.Puffer().Caret()}));
    Normalisiere();
}

bool Mehrfachauswahl::Taste(const KeyEventArgs& e) {
    if (e.Modifikatoren == (ModifierKeys::Alt | ModifierKeys::Shift)) {
        if (e.Key == Key::OemPeriod)
            WaehleNaechstes();
        else if (e.Key == Key::OemSemicolon)
            WaehleUeberall();
        else
            return false;
        return true;
    }
    if (weitere_.empty() ||
        (e.Modifikatoren & (ModifierKeys::Alt | ModifierKeys::Windows)) != ModifierKeys::None)
        return false;
    const bool strg = Hat(e.Modifikatoren, ModifierKeys::Control);
    const bool umschalt = Hat(e.Modifikatoren, ModifierKeys::Shift);
    return Bearbeitungstaste(e.Key, strg, umschalt) || Bewegungstaste(e.Key, strg, umschalt);
}

bool Mehrfachauswahl::Bearbeitungstaste(Key taste, bool strg, bool umschalt) {
    const auto& puffer = editor_.Puffer();
    if (umschalt)
        return false;
    auto loesche = [&](auto grenze) {
        Ersetze([&](const Auswahl& a) -> CodeErsetzung {
            if (a.Von() < a.Bis())
                return {a.Von(), a.Bis(), u""};
            const int32_t ziel = grenze(a.Caret);
            return {std::min(ziel, a.Caret), std::max(ziel, a.Caret), u""};
        });
        return true;
    };
    auto setze = [&](auto text) {
        Ersetze([&](const Auswahl& a) -> CodeErsetzung { return {a.Von(), a.Bis(), text(a)}; });
        return true;
    };
    switch (taste) {
    case Key::Back:
        return loesche(
            [&](int32_t ort) { return strg ? puffer.VorigesWort(ort) : puffer.VorigeGrenze(ort); });
    case Key::Delete:
        return loesche(
            [&](int32_t ort) { return strg ? puffer.NaechstesWort(ort) : puffer.NaechsteGrenze(ort); });
    case Key::Enter:
        return !strg && setze([&](const Auswahl&) { return editor_.Document().Zeilenumbruch(); });
    case Key::Tab:
        return !strg && setze([&](const Auswahl& a) { return editor_.Befehle().Tabulator(a.Von()); });
    case Key::Escape:
        if (!strg)
            HebeAuf();
        return !strg;
    case Key::C:
    case Key::Insert:
        return strg && (editor_.Copy(), true);
    case Key::X:
        return strg && (editor_.Cut(), true);
    case Key::V:
        return strg && (editor_.Paste(), true);
    default:
        return false;
    }
}

bool Mehrfachauswahl::Bewegungstaste(Key taste, bool strg, bool umschalt) {
    const auto& puffer = editor_.Puffer();
    auto senkrecht = [&](int32_t ort, int32_t delta) {
        const auto [zeile, spalte] = editor_.Document().Position(ort);
        const int32_t ziel = zeile + delta;
        return ziel < 0 || ziel >= editor_.Document().Zeilenzahl() ? ort
                                                                   : editor_.Document().Index({ziel, spalte});
    };
    auto bewege = [&](auto ziel) {
        Bewege(ziel, umschalt);
        return true;
    };
    switch (taste) {
    case Key::Left:
        return bewege([&](const Auswahl& a) {
            if (!umschalt && a.Von() < a.Bis())
                return a.Von();
            return strg ? puffer.VorigesWort(a.Caret) : puffer.VorigeGrenze(a.Caret);
        });
    case Key::Right:
        return bewege([&](const Auswahl& a) {
            if (!umschalt && a.Von() < a.Bis())
                return a.Bis();
            return strg ? puffer.NaechstesWort(a.Caret) : puffer.NaechsteGrenze(a.Caret);
        });
    case Key::Up:
    case Key::Down:
        return !strg &&
               bewege([&](const Auswahl& a) { return senkrecht(a.Caret, taste == Key::Up ? -1 : 1); });
    case Key::Home:
        return !strg && bewege([&](const Auswahl& a) {
            return editor_.Document().Anfang(editor_.Document().ZeileVon(a.Caret));
        });
    case Key::End:
        return !strg && bewege([&](const Auswahl& a) {
            return editor_.Document().ZeilenEnde(editor_.Document().ZeileVon(a.Caret));
        });
    default:
        return false;
    }
}

// Clipboard and pointer -------------------------------------------------------------------------

/// Without any selected text the clipboard keeps what it has.
bool Mehrfachauswahl::Kopiere() {
    std::u16string text;
    for (auto& a : Alle())
        text += (text.empty() ? u"" : editor_.Document().Zeilenumbruch()) +
                editor_.Document().Text(a.Von(), a.Bis());
    return !text.empty() && Codeablage::Schreibe(editor_, text);
}

bool Mehrfachauswahl::FuegeEin() {
    const auto text = editor_.IsReadOnly() ? std::nullopt : Codeablage::Lies(editor_);
    if (!text)
        return false;
    const auto zeilen = Codeablage::Zeilen(*text);
    const bool jeEine = zeilen.size() == weitere_.size() + 1;
    const auto ganz = editor_.Document().Angeglichen(*text);
    size_t naechste = 0;
    return Ersetze([&](const Auswahl& a) -> CodeErsetzung {
        return {a.Von(), a.Bis(), jeEine ? zeilen[naechste++] : ganz};
    });
}

/// Adds a caret where the pointer is, or takes away the one that stands there.
void Mehrfachauswahl::SchalteCaret(int32_t ort) {
    editor_.Spalten().Vergiss();
    const Auswahl hier{ort, ort}, haupt{editor_.Puffer().Anker(), editor_.Puffer().Caret()};
    if (auto a = std::ranges::find(weitere_, hier); a != weitere_.end()) {
        weitere_.erase(a);
    } else if (haupt != hier) {
        Fuege(ort, ort);
    } else if (!weitere_.empty()) {
        const Auswahl letzte = weitere_.back();
        weitere_.pop_back();
        WaehleHaupt(letzte);
    }
    editor_.Ansicht()->Aktualisiere();
}

} // namespace Tervan::UI::Controls
