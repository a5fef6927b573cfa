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
    ganzNeu_ = &text;
    Endlich([&] { puffer_.SetzeText(text); }, [&] { ganzNeu_ = nullptr; });
}

/// Whole lines that go, or change places, are known by the old text only. It doesn't matter who does it: a
/// command, or the undo of one.
void CodeDokument::VorTausch(int32_t von, int32_t bis, std::u16string_view neu) {
    constexpr int32_t hoechstens = 1 << 20;
    const int32_t erste = ZeileVon(von), letzte = ZeileVon(bis);
    umstellung_.reset();
    if (erste == letzte || von != Anfang(erste))
        return;
    if (neu.empty() && bis == Anfang(letzte))
        umstellung_ = {erste, erste - letzte};
    if (bis - von > hoechstens || size_t(bis - von) != neu.size() || bis != ZeilenEnde(letzte))
        return;
    Zeichenfeld ablage;
    const auto alt = puffer_.Teil(von, bis, ablage);
    for (int32_t mitte = erste + 1; mitte <= letzte && alt != neu; mitte++)
        if (neu.starts_with(alt.substr(size_t(Anfang(mitte) - von))) &&
            neu.ends_with(alt.substr(0, size_t(ZeilenEnde(mitte - 1) - von)))) {
            umstellung_ = {erste, 0, mitte, letzte + 1};
            return;
        }
}

void CodeDokument::Getauscht(int32_t von, int32_t altLaenge, int32_t neuLaenge) {
    const CodeAenderung aenderung = FuehreZeilenNach(von, altLaenge, neuLaenge);
    Geaendert(aenderung);
    const CodeZeilenVerschiebung verschiebung = Verschiebung(aenderung);
    MerkeEntfernte(verschiebung);
    Melde(verschiebung);
}

void CodeDokument::MerkeEntfernte(const CodeZeilenVerschiebung& v) {
    if (v.Delta > 0 || v.Schritt != entfernte_.Schritt)
        entfernte_ = {v.Schritt, v.AbZeile, 0};
    entfernte_.AbZeile = std::min(entfernte_.AbZeile, v.AbZeile);
    entfernte_.Anzahl -= std::min(v.Delta, 0);
}

CodeAenderung CodeDokument::FuehreZeilenNach(int32_t von, int32_t altLaenge, int32_t neuLaenge) {
    if (const auto* text = std::exchange(ganzNeu_, nullptr)) {
        const int32_t zeilen = Zeilenzahl();
        tafel_.Baue(text->substr(0, size_t(Laenge())));
        return {von, altLaenge, neuLaenge, 0, Zeilenzahl() - zeilen};
    }
    const int32_t ab = std::max(von - 1, 0);
    Zeichenfeld ablage;
    return tafel_.Aendere(puffer_.Teil(ab, von + neuLaenge + 1, ablage), von, altLaenge, neuLaenge, ab);
}

void CodeDokument::Melde(const CodeZeilenVerschiebung& verschiebung) {
    ungemeldete_.push_back(verschiebung);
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

/// What is inserted at the very start of a line moves that one, too.
CodeZeilenVerschiebung CodeDokument::Verschiebung(const CodeAenderung& a) const {
    const bool schiebt = a.AltLaenge == 0 && a.ZeilenDelta > 0 && a.Von == Anfang(a.ErsteZeile);
    CodeZeilenVerschiebung v =
        umstellung_.value_or(CodeZeilenVerschiebung{a.ErsteZeile + (schiebt ? 0 : 1), a.ZeilenDelta});
    v.Schritt = puffer_.LaufenderSchritt();
    if (v.Delta < 0 && v.Schritt == entfernte_.Schritt && v.AbZeile >= entfernte_.AbZeile)
        v.Frueher = entfernte_.Anzahl;
    return v;
}

int32_t CodeZeilenVerschiebung::Neue(int32_t zeile) const {
    if (zeile < AbZeile || (Bis > 0 && zeile >= Bis))
        return zeile;
    if (Bis > 0)
        return zeile < Mitte ? zeile + Bis - Mitte : zeile - (Mitte - AbZeile);
    return zeile + Delta < AbZeile ? -1 : zeile + Delta;
}

// Lines -----------------------------------------------------------------------------------------

std::u16string CodeDokument::Text(int32_t von, int32_t bis) const {
    Zeichenfeld ablage;
    return std::u16string(puffer_.Teil(von, bis, ablage));
}

std::u16string_view CodeDokument::Zeile(int32_t zeile) const {
    return puffer_.Teil(Anfang(zeile), ZeilenEnde(zeile), ablage_);
}

int32_t CodeDokument::ZeilenEnde(int32_t zeile) const {
    zeile = std::clamp(zeile, 0, Zeilenzahl() - 1);
    if (zeile == Zeilenzahl() - 1)
        return Laenge();
    const int32_t naechste = Anfang(zeile + 1);
    const bool paar =
        naechste - Anfang(zeile) >= 2 && puffer_[naechste - 1] == u'\n' && puffer_[naechste - 2] == u'\r';
    return naechste - (paar ? 2 : 1);
}

Textstelle CodeDokument::Position(int32_t ort) const {
    ort = std::clamp(ort, 0, Laenge());
    const int32_t zeile = ZeileVon(ort);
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
    puffer_.BeendeLauf();
    return puffer_.ErsetzeTeil(von, bis, neu, art);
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
    const int64_t uebrig = int64_t(TextPuffer::HoechsteLaenge) - Laenge() + int64_t(teil.size());
    const auto eine = Fasse(teil, std::move(imTeil), uebrig);
    if (!eine)
        return false;
    const int32_t anker = Verschiebe(puffer_.Anker(), ersetzungen);
    const int32_t caret = Verschiebe(puffer_.Caret(), ersetzungen);
    Ersetze(eine->Von + ab, eine->Bis + ab, eine->Text, AenderungsArt::Ersetzen);
    puffer_.Waehle(anker, caret);
    return true;
}

void CodeDokument::GleicheAn(std::u16string_view neu) {
    umbruch_ = HaeufigstesZeilenende(neu);
    const std::u16string_view alt = puffer_.Text();
    const auto anfang = std::ranges::mismatch(alt, neu).in1 - alt.begin();
    const auto hinten = std::mismatch(alt.rbegin(), alt.rend() - anfang, neu.rbegin(), neu.rend() - anfang);
    const auto gleiche = size_t(hinten.first - alt.rbegin());
    ErsetzeMehrere({{int32_t(anfang), int32_t(alt.size() - gleiche),
                     std::u16string(neu.substr(size_t(anfang), neu.size() - size_t(anfang) - gleiche))}});
}

} // namespace Tervan::UI::Controls
