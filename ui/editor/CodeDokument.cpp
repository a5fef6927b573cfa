/*
 * Keeps a table of lines in step with a text buffer and tells which lines get other numbers
 * through a change. `Aufbau` hooks into the buffer: `VorTausch` notes the places and their lines
 * while the old text still stands, and `Getauscht` updates the table, works out the shift and
 * reports it. Undo and redo take the same path, with the places and shifts that `spuren_` keeps
 * for each step. Edits at several places go through `ErsetzeMehrere`, which turns them into one
 * replacement.
 */
#include "ui/editor/CodeDokument.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

using namespace Global::Sprachen;

CodeDokument::CodeDokument(std::u16string_view text) : puffer_(text), umbruch_(HaeufigstesZeilenende(text)) {
    // Enough for a day's work, and for a change of every line of the longest text.
    puffer_.SetRueckgaengigGrenze(10'000, 4 * size_t(TextPuffer::HoechsteLaenge));
    tafel_.Baue(text.substr(0, size_t(puffer_.Laenge()))); // what is too long was cut off
}

void CodeDokument::Aufbau() {
    puffer_.Davor = {this, &CodeDokument::VorTausch};
    puffer_.Geaendert = {this, &CodeDokument::Getauscht};
}

void CodeDokument::SetText(std::u16string_view text) {
    Davor();
    umbruch_ = HaeufigstesZeilenende(text);
    // The traces belong to steps of the old text, so they go before the buffer takes the new one.
    spuren_.clear();
    spurenumfang_ = 0;
    puffer_.SetzeText(text);
}

/// Whole lines that go, or change places, are known by the old text only.
void CodeDokument::VorTausch(int32_t von, int32_t bis, std::u16string_view neu) {
    neu_ = neu;
    FindeStellen(von, bis, neu.size());
    altzeilen_.clear();
    const int32_t erste = ZeileVon(von), letzte = ZeileVon(bis);
    const bool umZeilen = erste < letzte || neu.find_first_of(u"\r\n") != neu.npos;
    for (int32_t zeile = erste; const auto& s : stellen_) {
        const int32_t ende = s.Von + s.AltLaenge;
        Altzeilen alte{tafel_.ZeileVon(s.Von, zeile), 0, false};
        alte.Letzte = zeile = tafel_.ZeileVon(ende, alte.Erste);
        if (umZeilen && s.Von <= Textanfang(alte.Erste)) {
            const int32_t text = Textanfang(alte.Letzte);
            alte.BleibtLetzte =
                ende == Anfang(alte.Letzte) || (ende <= text && text < ZeilenEnde(alte.Letzte));
        }
        altzeilen_.push_back(alte);
    }
    umstellung_.reset();
    constexpr int32_t hoechstens = 1 << 20;
    // An exchange of neighbouring lines, as `CodeBefehle::Verschiebe` makes it, is one place of
    // whole lines that keeps its length. Longer ones than the limit aren't searched, because each
    // possible split compares the text again.
    if (stellen_.size() > 1 || erste == letzte || von != Anfang(erste) || bis - von > hoechstens ||
        size_t(bis - von) != neu.size() || bis != ZeilenEnde(letzte))
        return;
    Zeichenfeld ablage;
    const auto alt = puffer_.Teil(von, bis, ablage);
    // The new text must start with the old lines from `mitte` on and end with those before it.
    // What lies between isn't compared here; `VerschiebeZeilen` checks by the number of lines that
    // it is still a break.
    for (int32_t mitte = erste + 1; mitte <= letzte && alt != neu; mitte++)
        if (neu.starts_with(alt.substr(size_t(Anfang(mitte) - von))) &&
            neu.ends_with(alt.substr(0, size_t(ZeilenEnde(mitte - 1) - von)))) {
            umstellung_ = {erste, 0, mitte, letzte + 1};
            return;
        }
}

/// Behind its indentation. Reads no further: long lines can change at many places at once.
int32_t CodeDokument::Textanfang(int32_t zeile) const {
    int32_t ort = Anfang(zeile);
    while (ort < Laenge() && (puffer_[ort] == u' ' || puffer_[ort] == u'\t'))
        ort++;
    return ort;
}

/// What changes at several places changes there again when that is taken back, or done again.
void CodeDokument::FindeStellen(int32_t von, int32_t bis, size_t neuLaenge) {
    const Schrittlauf lauf = puffer_.Lauf();
    const auto spur = spuren_.find(puffer_.LaufenderSchritt());
    if (lauf == Schrittlauf::Neu)
        stellen_ = std::exchange(naechste_, {});
    else if (spur == spuren_.end())
        stellen_ = {};
    else
        stellen_ = lauf == Schrittlauf::Wieder ? spur->second.Stellen : spur->second.Stellen.Umkehrung();
    // Places that don't match what the buffer is about to change give way to a single one that
    // covers all of it.
    if (!stellen_.Passen(von, bis, neuLaenge))
        stellen_ = CodeStellen({von, bis - von, int32_t(neuLaenge), 0, 0});
}

void CodeDokument::Getauscht(int32_t von, int32_t altLaenge, int32_t neuLaenge) {
    const CodeAenderung aenderung = FuehreZeilenNach(von, altLaenge, neuLaenge);
    VerschiebeZeilen(aenderung);
    Geaendert(aenderung);
    Melde(verschiebung_);
}

/// Lines keep their numbers with what they say, not with the blanks in front of that.
void CodeDokument::VerschiebeZeilen(const CodeAenderung& aenderung) {
    verschiebung_ = {{}, puffer_.LaufenderSchritt()};
    auto& zeilen = verschiebung_.Stellen;
    int32_t bisher = 0, neueLetzte = 0;
    size_t i = 0;
    for (auto& s : stellen_) {
        const auto [erste, letzte, bleibtLetzte] = altzeilen_[i++];
        const int32_t neueErste = tafel_.ZeileVon(s.Von + s.Versatz, neueLetzte);
        neueLetzte = tafel_.ZeileVon(s.Von + s.Versatz + s.NeuLaenge, neueErste);
        const int32_t alle = i < stellen_.size() ? neueLetzte - letzte : aenderung.ZeilenDelta;
        s.ZeilenDelta = alle - bisher;
        const bool mitErster = bleibtLetzte && (erste == letzte || s.ZeilenDelta == erste - letzte);
        // The two differ where a CR and a LF come together, or apart.
        const int32_t zeile = std::min(erste + bisher, neueErste);
        if (s.ZeilenDelta != 0)
            zeilen.push_back({zeile + (mitErster ? 0 : 1), s.ZeilenDelta});
        bisher = alle;
    }
    if (umstellung_ && aenderung.ZeilenDelta == 0) // or else no break stands between the two
        zeilen = {*umstellung_};
    MerkeSpur(aenderung);
}

/// Puts a removal together with the one before, where they touch.
static void HaengeAn(std::vector<CodeZeilenVerschiebung::Stelle>& zeilen,
                     const CodeZeilenVerschiebung::Stelle& neue) {
    // After {5, -1}, a removal {4, -1} touches the first one, and both become {4, -2}.
    if (!zeilen.empty() && neue.Delta < 0 && zeilen.back().Delta < 0 &&
        neue.AbZeile <= zeilen.back().AbZeile && zeilen.back().AbZeile <= neue.AbZeile - neue.Delta)
        zeilen.back() = {neue.AbZeile, zeilen.back().Delta + neue.Delta};
    else
        zeilen.push_back(neue);
}

void CodeDokument::MerkeSpur(const CodeAenderung& aenderung) {
    constexpr size_t hoechstens = 1 << 20; // in all steps
    const int32_t schritt = verschiebung_.Schritt;
    auto& zeilen = verschiebung_.Stellen;
    auto spur = spuren_.find(schritt);
    // Undo and redo repeat the shifts noted the first time, undo in reverse order and each turned
    // round. Without a trace, the shift worked out from the text stands.
    if (puffer_.Lauf() != Schrittlauf::Neu) {
        if (spur == spuren_.end())
            return;
        zeilen = spur->second.Zeilen;
        if (puffer_.Lauf() == Schrittlauf::Zurueck) {
            std::ranges::reverse(zeilen);
            std::ranges::transform(zeilen, zeilen.begin(), &CodeZeilenVerschiebung::Stelle::Umkehrung);
        }
        if (schritt < 0) { // nobody does it again, and the next one has the same number
            spurenumfang_ -= spur->second.Umfang();
            spuren_.erase(spur);
        }
        return;
    }
    const bool mehrere = stellen_.size() > 1 || stellen_.begin()->AltLaenge < aenderung.AltLaenge;
    if (schritt == 0 || (!mehrere && zeilen.empty()))
        return;
    if (spur == spuren_.end())
        spur = spuren_.emplace(schritt, Schrittspur()).first;
    else
        spurenumfang_ -= spur->second.Umfang();
    // Copied before this change is added: `Anfaengliche` goes back through what the step did
    // earlier.
    verschiebung_.Fruehere = spur->second.Zeilen;
    for (const auto& z : zeilen)
        HaengeAn(spur->second.Zeilen, z);
    if (mehrere)
        spur->second.Stellen = stellen_;
    spurenumfang_ += spur->second.Umfang();
    // The oldest steps go when the traces take too much room or the undo limit has passed them:
    // with a limit of 10,000, step 10,005 drops those up to 5.
    while (!spuren_.empty() &&
           (spurenumfang_ > hoechstens || spuren_.begin()->first <= schritt - puffer_.RueckgaengigGrenze())) {
        spurenumfang_ -= spuren_.begin()->second.Umfang();
        spuren_.erase(spuren_.begin());
    }
}

CodeAenderung CodeDokument::FuehreZeilenNach(int32_t von, int32_t altLaenge, int32_t neuLaenge) {
    if (neuLaenge == Laenge()) { // all of it is new, and lies in one piece
        const int32_t zeilen = Zeilenzahl();
        tafel_.Baue(neu_);
        return {von, altLaenge, neuLaenge, 0, Zeilenzahl() - zeilen};
    }
    // A neighbour on each side is read too, because a CR and a LF can come together or apart at
    // the edges of the change.
    const int32_t ab = std::max(von - 1, 0);
    Zeichenfeld ablage;
    return tafel_.Aendere(puffer_.Teil(ab, von + neuLaenge + 1, ablage), von, altLaenge, neuLaenge, ab);
}

void CodeDokument::Melde(const CodeZeilenVerschiebung& verschiebung) {
    ungemeldete_.push_back(verschiebung);
    // A handler may change the document, which leads back here. That shift waits in the queue
    // until the outer call has delivered the one before, so the handlers get them in order.
    if (std::exchange(meldet_, true))
        return;
    Sammler fehler;
    while (!ungemeldete_.empty()) {
        const CodeZeilenVerschiebung naechste = ungemeldete_.front();
        ungemeldete_.pop_front();
        SignalArgs::RufeAlle(fehler, Danach, naechste);
    }
    meldet_ = false;
    SignalArgs::Wirf(fehler);
}

int32_t CodeZeilenVerschiebung::Stelle::Neue(int32_t zeile) const {
    if (zeile < AbZeile || (Bis > 0 && zeile >= Bis))
        return zeile;
    if (Bis > 0)
        return zeile < Mitte ? zeile + Bis - Mitte : zeile - (Mitte - AbZeile);
    return zeile + Delta < AbZeile ? -1 : zeile + Delta;
}

CodeZeilenVerschiebung::Stelle CodeZeilenVerschiebung::Stelle::Umkehrung() const {
    // The way back splits where the former second part now ends: for 2, 3 and 6 that is 2 + 6 - 3
    // = 5.
    return {AbZeile, -Delta, Bis > 0 ? AbZeile + Bis - Mitte : 0, Bis};
}

int32_t CodeZeilenVerschiebung::Anfaengliche(int32_t zeile) const {
    // A line that the step itself added gives -1. That lies before each `AbZeile`, so it stays -1
    // to the end.
    for (size_t i = Fruehere.size(); i-- > 0;)
        zeile = Fruehere[i].Umkehrung().Neue(zeile);
    return zeile;
}

int32_t CodeZeilenVerschiebung::Neue(int32_t zeile) const {
    for (const Stelle& s : Stellen)
        if ((zeile = s.Neue(zeile)) < 0)
            return -1;
    return zeile;
}

// Lines -----------------------------------------------------------------------------------------

std::u16string CodeDokument::Text(int32_t von, int32_t bis) const {
    Zeichenfeld ablage;
    return std::u16string(puffer_.Teil(von, bis, ablage));
}

std::u16string_view CodeDokument::Zeile(int32_t zeile) const {
    // The view may lie in `ablage_`, which the next call uses again, so copy it before asking for
    // another line.
    return puffer_.Teil(Anfang(zeile), ZeilenEnde(zeile), ablage_);
}

int32_t CodeDokument::ZeilenEnde(int32_t zeile) const {
    zeile = std::clamp(zeile, 0, Zeilenzahl() - 1);
    if (zeile == Zeilenzahl() - 1)
        return Laenge();
    const int32_t naechste = Anfang(zeile + 1);
    // The length comes first: on an empty first line `naechste` is 1, and the look at the CR would
    // go to -1.
    const bool paar =
        naechste - Anfang(zeile) >= 2 && puffer_[naechste - 1] == u'\n' && puffer_[naechste - 2] == u'\r';
    return naechste - (paar ? 2 : 1);
}

Textstelle CodeDokument::Position(int32_t ort) const {
    ort = std::clamp(ort, 0, Laenge());
    const int32_t zeile = ZeileVon(ort);
    // An offset between CR and LF counts as the line's end: behind "ab", offset 3 gives column 2.
    return {zeile, std::min(ort, ZeilenEnde(zeile)) - Anfang(zeile)};
}

int32_t CodeDokument::Index(Textstelle stelle) const {
    if (stelle.Zeile >= Zeilenzahl())
        return Laenge();
    const int32_t anfang = Anfang(stelle.Zeile), ende = ZeilenEnde(stelle.Zeile);
    return anfang + std::clamp(stelle.Spalte, 0, ende - anfang);
}

int32_t CodeDokument::SichtSpalte(int32_t zeile, int32_t spalte, int32_t tabweite) const {
    return Global::Sprachen::SichtSpalte(Zeile(zeile), spalte, tabweite);
}

int32_t CodeDokument::ZeichenBeiSichtSpalte(int32_t zeile, int32_t sichtSpalte, int32_t tabweite) const {
    return Global::Sprachen::ZeichenBeiSichtSpalte(Zeile(zeile), sichtSpalte, tabweite);
}

// Changes ---------------------------------------------------------------------------------------

std::u16string CodeDokument::Angeglichen(std::u16string_view text) const {
    std::u16string neu;
    for (size_t i = 0; i < text.size();) {
        const size_t umbruch = std::min(text.find_first_of(u"\r\n", i), text.size());
        neu += text.substr(i, umbruch - i);
        if (umbruch == text.size())
            break;
        neu += umbruch_;
        i = umbruch + (text.substr(umbruch).starts_with(u"\r\n") ? 2 : 1);
    }
    return neu;
}

bool CodeDokument::Ersetze(int32_t von, int32_t bis, std::u16string_view neu, AenderungsArt art) {
    Davor();
    // Ends the run, so that this change doesn't join the typing before it in one undo step.
    puffer_.BeendeLauf();
    return puffer_.ErsetzeTeil(von, bis, neu, art);
}

bool CodeDokument::Ersetze(int32_t von, int32_t bis, std::u16string_view neu, CodeStellen stellen) {
    Davor();
    naechste_ = std::move(stellen);
    const bool getan = Ersetze(von, bis, neu, AenderungsArt::Ersetzen);
    // If the buffer changed nothing, the places are still there, and the next change must not find
    // them.
    naechste_ = {};
    return getan;
}

bool CodeDokument::ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen) {
    if (ersetzungen.empty())
        return true;
    Davor();
    // Only the part between the first and the last is read, with a neighbour on each side.
    int32_t von = Laenge(), bis = 0;
    for (auto& e : ersetzungen)
        von = std::min(von, e.Von), bis = std::max(bis, e.Bis);
    if (von < 0 || bis > Laenge())
        return false;
    const int32_t ab = std::max(von - 1, 0);
    auto imTeil = ersetzungen;
    for (auto& e : imTeil)
        e.Von -= ab, e.Bis -= ab;
    Zeichenfeld ablage;
    const auto teil = puffer_.Teil(ab, bis + 1, ablage);
    // How long the part may become: with a limit of 100, a text of 90 and a part of 20, that is
    // 30.
    const int64_t uebrig = int64_t(TextPuffer::HoechsteLaenge) - Laenge() + int64_t(teil.size());
    const auto eine = Fasse(teil, std::move(imTeil), uebrig);
    if (!eine)
        return false;
    const auto feine = Verfeinert(ersetzungen);
    if (feine.empty())
        return true;
    CodeStellen stellen;
    for (auto& e : feine)
        stellen.Fuege(e.Von, e.Bis - e.Von, int32_t(e.Text.size()));
    // Worked out while the buffer still has the old anchor and caret, and set once the text has
    // changed.
    const int32_t anker = Verschiebe(puffer_.Anker(), feine);
    const int32_t caret = Verschiebe(puffer_.Caret(), feine);
    Ersetze(eine->Von + ab, eine->Bis + ab, eine->Text, std::move(stellen));
    puffer_.Waehle(anker, caret);
    return true;
}

/// In order, and what brings many lines anew only where they differ: formatters send whole texts.
std::vector<CodeErsetzung> CodeDokument::Verfeinert(std::vector<CodeErsetzung> ersetzungen) const {
    std::vector<CodeErsetzung> feine;
    // Stable, so that insertions at the same offset keep the order in which they came.
    std::ranges::stable_sort(ersetzungen, {}, [](auto& e) { return std::pair(e.Von, e.Bis); });
    for (auto& e : ersetzungen) {
        if (e.Text.find(u'\n') == e.Text.npos || ZeileVon(e.Von) == ZeileVon(e.Bis)) {
            feine.push_back(std::move(e));
            continue;
        }
        Zeichenfeld ablage;
        for (auto& teil : Unterschied(puffer_.Teil(e.Von, e.Bis, ablage), e.Text))
            feine.push_back({e.Von + teil.Von, e.Von + teil.Bis, std::move(teil.Text)});
    }
    return feine;
}

void CodeDokument::GleicheAn(std::u16string_view neu) {
    umbruch_ = HaeufigstesZeilenende(neu);
    // Replaces just what differs, so that the lines in between keep their identity and the caret
    // its place in them.
    ErsetzeMehrere(Unterschied(puffer_.Text(), neu));
}

} // namespace Tervan::UI::Controls
