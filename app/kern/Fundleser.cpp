#include "app/kern/Fundleser.h"

#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/sprachen/CodeSprache.h"
#include "global/terminal/Zeichenbreite.h"

namespace Tervan::Studio {

namespace {

/// GCC writes them before an error in a template, the nearest first: "a.cpp:5:12:   required from here".
const Fehlerleser& Herkunft() {
    static const Fehlerleser leser(
        {{uR"(^(?<datei>[^\s:][^:]*):(?<zeile>\d+):(?:(?<spalte>\d+):)?\s{3}(?<meldung>\S.*)$)"}});
    return leser;
}

/// Before an error in a header, GCC tells who includes it: "                 from a.cpp:1:", the source last.
const Fehlerleser& Einbindung() {
    static const Fehlerleser leser(
        {{uR"(^(?:In [^:]*|\s+)(?:from|von) (?<datei>[^\s:][^:]*):(?<zeile>\d+)(?::\d+)?(?<meldung>:)$)"}});
    return leser;
}

std::u16string LiesText(std::u16string_view uri) {
    constexpr int64_t Hoechstens = 16 << 20;
    try {
        return VonUtf8(AlsZeichen(LiesDatei(Dateiuri::Pfad(uri).value_or(u""), Hoechstens)));
    } catch (const Ausnahme&) { // made by the build, and gone again
        return {};
    }
}

} // namespace

void Fundleser::Lies(std::u16string_view zeile) {
    constexpr int32_t Pfeilzeile = 2; // behind the message and the line that it quotes
    if (offener_ && ++zeilenSeither_ == Pfeilzeile)
        SiehPfeil(zeile);
    if (const auto ort = Suche(Herkunft(), zeile)) {
        if (!std::exchange(liestHerkunft_, true))
            herkunft_.reset();
        if (!herkunft_ && IstEigen(*ort))
            herkunft_ = ort;
        return;
    }
    liestHerkunft_ = false;
    if (const auto ort = herkunft_ ? Suche(Einbindung(), zeile) : std::nullopt;
        ort && ort->Uri != herkunft_->Uri && Uebersetzeraufruf::IstQuelle(ort->Uri))
        herkunft_.reset(); // the compiler has gone on to another source
    const auto fund = Suche(muster_, zeile);
    if (!fund)
        return;
    Schliesse();
    offener_ = fund;
    spalte_ = fund->Bereich.Start.Character;
    zeilenSeither_ = 0;
    if (IstEigen(*fund) || Uebersetzeraufruf::IstQuelle(fund->Uri)) {
        herkunft_.reset();
    } else if (herkunft_) { // the next errors there have the same, and don't repeat it
        offener_->Uri = herkunft_->Uri;
        offener_->Bereich = herkunft_->Bereich;
        offener_->Meldung += Verbinde(u" (", Dateiuri::Pfad(fund->Uri).value_or(u""), u":",
                                      fund->Bereich.Start.Line + 1, u")");
    }
}

void Fundleser::Schliesse() {
    if (!offener_)
        return;
    SprachDiagnose fund = *std::exchange(offener_, std::nullopt);
    if (zaehlung_ != Zaehlung::Unbekannt)
        fund.Bereich.Start.Character = fund.Bereich.End.Character = Stelle(fund);
    zaehlung_ = Zaehlung::Unbekannt;
    melde_(fund);
}

/// The file is that of the likeliest folder in which there is one of this name.
std::optional<SprachDiagnose> Fundleser::Suche(const Fehlerleser& leser, std::u16string_view zeile) const {
    std::optional<SprachDiagnose> erste;
    for (const std::u16string& einer : ordner_.Alle()) {
        auto diagnose = leser.Lies(zeile, einer, quelle_);
        const auto pfad = diagnose ? Dateiuri::Pfad(diagnose->Uri) : std::nullopt;
        if (!pfad)
            return diagnose;
        if (ArtVon(*pfad) != Dateiart::Fehlt) {
            diagnose->Uri = Dateiuri::Von(OhneOrdnerverweise(*pfad));
            return diagnose;
        }
        if (!erste)
            erste = std::move(diagnose);
    }
    return erste;
}

bool Fundleser::IstEigen(const SprachDiagnose& fund) const {
    const auto pfad = Dateiuri::Pfad(fund.Uri);
    return !pfad || projekt_.empty() || pfad->starts_with(Verbinde(Pfad::OhneEndtrenner(projekt_), u"/"));
}

/// All draw it below the line as one sees it, but only GCC names that column. Others count bytes.
void Fundleser::SiehPfeil(std::u16string_view zeile) {
    const size_t pfeil = zeile.find(u'^'), rand = zeile.find(u"| ");
    if (pfeil == zeile.npos)
        return;
    const size_t anfang = rand < pfeil ? rand + 2 : 0;
    zaehlung_ = pfeil - anfang == size_t(spalte_) ? Zaehlung::Sichtbares : Zaehlung::Bytes;
}

/// Where the column lies in the text of its line.
int32_t Fundleser::Stelle(const SprachDiagnose& fund) {
    constexpr int32_t Tabweite = 8;
    if (std::exchange(uri_, fund.Uri) != fund.Uri) {
        text_ = LiesText(fund.Uri);
        zeilen_.clear();
        for (size_t ort = 0; ort != text_.npos;)
            zeilen_.push_back(Global::Sprachen::NimmZeile(text_, ort));
    }
    const auto [nummer, spalte] = fund.Bereich.Start;
    if (size_t(nummer) >= zeilen_.size())
        return spalte;
    const std::u16string_view zeile = zeilen_[size_t(nummer)];
    size_t ort = 0;
    for (int32_t davor = 0; davor < spalte && ort < zeile.size();) {
        const char32_t c = NimmSkalar(zeile, ort);
        if (zaehlung_ == Zaehlung::Bytes)
            davor += c < 0x80 ? 1 : c < 0x800 ? 2 : c < 0x10000 ? 3 : 4;
        else if (c == U'\t')
            davor += Tabweite - davor % Tabweite;
        else
            davor += Global::Terminal::Zeichenbreite::Von(c, false);
    }
    return int32_t(ort);
}

} // namespace Tervan::Studio
