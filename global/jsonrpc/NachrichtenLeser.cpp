/*
 * Turns a byte stream into messages by reading header lines up to an empty one and then as many
 * bytes as they announce. Lies drives this: LiesKopf gathers the lines into a Kopf, whose content
 * decides whether the body is returned or discarded. Both steps draw on one buffer, unread from
 * stelle_ to ende_, so what one leaves there belongs to the next. A fault in the header is only
 * noted at first, because the body can't be skipped before its length is known.
 */
#include "global/jsonrpc/NachrichtenLeser.h"

#include "basis/speicher/Bytes.h"
#include "basis/zahlen/Zahl.h"

#include <charconv>

namespace Tervan::Global {

namespace {

constexpr size_t Zeilenlaenge = 1024;
constexpr int32_t Zeilenzahl = 16;
constexpr size_t Anfangslaenge = 200;

// Blank text gives an empty result: ab is capped at the size, npos + 1 wraps to 0, and substr cuts
// back whatever length comes out of that.
std::string_view OhneRand(std::string_view text) {
    size_t ab = std::min(text.find_first_not_of(" \t"), text.size());
    return text.substr(ab, text.find_last_not_of(" \t") + 1 - ab);
}

bool IstContentLength(std::string_view name) {
    constexpr std::string_view Gesucht = "content-length";
    return std::ranges::equal(OhneRand(name), Gesucht,
                              [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
}

/// 1 to 18 digits and nothing else.
std::optional<int64_t> LiesLaenge(std::string_view wert) {
    wert = OhneRand(wert);
    int64_t zahl = 0;
    // Eighteen digits fit into an int64_t. from_chars takes a minus but no plus, hence the extra
    // test; comparing the end pointer turns down "1 2".
    if (wert.size() > 18 || wert.starts_with('-') ||
        std::from_chars(wert.begin(), wert.end(), zahl) != std::from_chars_result{wert.end(), std::errc()})
        return std::nullopt;
    return zahl;
}

} // namespace

/// What the header lines of one frame say together.
struct NachrichtenLeser::Kopf {
    int32_t Zeilen = 0;
    std::optional<int64_t> Letzte, Laenge, Uebergrosse;
    std::u16string Fehler;

    /// The first one counts.
    void Melde(std::u16string fehler) {
        if (Fehler.empty())
            Fehler = std::move(fehler);
    }
    void Nimm(std::string_view zeile) {
        // Lines beyond the limit are still evaluated, as one of them may carry the length needed
        // to skip the body.
        if (++Zeilen > Zeilenzahl)
            Melde(u"Mehr als " + ZahlText(Zeilenzahl) + u" Kopfzeilen.");
        size_t doppelpunkt = zeile.find(':');
        if (doppelpunkt == zeile.npos)
            return Melde(u"Eine Kopfzeile hat keinen Doppelpunkt.");
        if (!IstContentLength(zeile.substr(0, doppelpunkt)))
            return;
        auto laenge = LiesLaenge(zeile.substr(doppelpunkt + 1));
        if (!laenge)
            return Melde(u"Content-Length ist keine Zahl.");
        if (Letzte && *Letzte != *laenge)
            Melde(u"Content-Length ist widersprüchlich (mehrere verschiedene Werte).");
        // The last value wins: after 9 and then 3 the fault is noted and 3 bytes are skipped.
        Letzte = laenge;
        (*laenge <= Hoechstlaenge ? Laenge : Uebergrosse) = laenge;
    }
};

LeseErgebnis NachrichtenLeser::Lies() {
    Kopf kopf;
    if (!LiesKopf(kopf))
        return {LeseArt::Ende};
    // Checked before the noted faults, so an oversized length is what gets skipped and reported
    // even if another line was damaged.
    if (kopf.Uebergrosse) {
        std::string anfang;
        if (!NimmBytes(*kopf.Uebergrosse, [&](const uint8_t* ab, size_t n) {
                anfang += AlsZeichen({ab, std::min(n, Anfangslaenge - anfang.size())});
            }))
            return {LeseArt::Ende};
        return {LeseArt::Uebersprungen, std::move(anfang),
                u"Die Nachricht hat " + ZahlText(*kopf.Uebergrosse) + u" Bytes, erlaubt sind " +
                    ZahlText(Hoechstlaenge) + u"."};
    }
    if (!kopf.Fehler.empty()) {
        if (!Verwirf(kopf.Laenge.value_or(0)))
            return {LeseArt::Ende};
        return {LeseArt::Uebersprungen, {}, std::move(kopf.Fehler)};
    }
    if (!kopf.Laenge)
        return {LeseArt::Uebersprungen, {}, u"Content-Length fehlt."};
    std::string inhalt;
    if (!NimmBytes(*kopf.Laenge, [&](const uint8_t* ab, size_t n) { inhalt += AlsZeichen({ab, n}); }))
        return {LeseArt::Ende};
    return {LeseArt::Nachricht, std::move(inhalt)};
}

/// False when the stream ends before the empty line does.
bool NachrichtenLeser::LiesKopf(Kopf& kopf) {
    std::string zeile;
    while (true) {
        switch (LiesZeile(zeile)) {
        case Zeile::Ende:
            return false;
        case Zeile::ZuLang:
            kopf.Melde(u"Eine Kopfzeile ist länger als " + ZahlText(Zeilenlaenge) + u" Bytes.");
            // Nimm doesn't see this line. Uncounted, it would let the empty line after it pass for
            // one before the header.
            kopf.Zeilen++;
            break;
        case Zeile::Gelesen:
            if (!zeile.empty())
                kopf.Nimm(zeile);
            else if (kopf.Zeilen > 0)
                return true;
        }
    }
}

/// Only a line feed ends a line; a carriage return before it doesn't count.
NachrichtenLeser::Zeile NachrichtenLeser::LiesZeile(std::string& zeile) {
    zeile.clear();
    size_t laenge = 0;
    while (stelle_ < ende_ || Fuelle()) {
        auto* ab = puffer_.data() + stelle_;
        auto* ende = std::find(ab, puffer_.data() + ende_, '\n');
        // Keeps one byte more than allowed, for a carriage return: 1024 characters and "\r" make
        // 1025 and shrink to 1024 below. What exceeds that is only counted in laenge.
        size_t platz = Zeilenlaenge + 1 - std::min(zeile.size(), Zeilenlaenge + 1);
        zeile += AlsZeichen({ab, std::min<size_t>(ende - ab, platz)});
        laenge += ende - ab;
        stelle_ = ende - puffer_.data();
        if (stelle_ == ende_)
            continue;
        stelle_++;
        // If something was cut off, the last byte kept isn't the end of the line.
        if (laenge == zeile.size() && zeile.ends_with('\r'))
            zeile.pop_back();
        return zeile.size() > Zeilenlaenge ? Zeile::ZuLang : Zeile::Gelesen;
    }
    return Zeile::Ende;
}

// Overwrites the buffer, so everything up to ende_ has to be used up before.
bool NachrichtenLeser::Fuelle() {
    stelle_ = 0;
    ende_ = quelle_->Lies(puffer_);
    return ende_ > 0;
}

/// Hands the next bytes over in pieces; false when the stream ends before.
template <typename F>
bool NachrichtenLeser::NimmBytes(int64_t anzahl, F&& nimm) {
    while (anzahl > 0) {
        if (stelle_ == ende_ && !Fuelle())
            return false;
        // Takes no more than the frame still has; the beginning of the next one stays in the
        // buffer.
        auto n = static_cast<size_t>(std::min<int64_t>(anzahl, static_cast<int64_t>(ende_ - stelle_)));
        nimm(puffer_.data() + stelle_, n);
        stelle_ += n;
        anzahl -= static_cast<int64_t>(n);
    }
    return true;
}

bool NachrichtenLeser::Verwirf(int64_t anzahl) {
    return NimmBytes(anzahl, [](const uint8_t*, size_t) {});
}

} // namespace Tervan::Global
