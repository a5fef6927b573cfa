/*
 * Reads UTF-8 JSON text into a Json by recursive descent, with one position that all methods move
 * forward. A method starts at the first character of what it reads and leaves the position behind
 * it, or throws with line and column. Entries of open lists and objects wait on two stacks shared
 * by all levels; when a bracket closes, those of its level become the content of the value. Texts,
 * long numbers and entries get their memory through one Halde per reading.
 */
#include "basis/json/Jsonhalde.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <numeric>

namespace Tervan {

namespace {

constexpr bool IstZiffer(char c) { return c >= '0' && c <= '9'; }

/// Characters of a text that are neither its end nor anything special.
constexpr auto Schlicht = [] {
    std::array<bool, 256> schlicht{};
    // Control characters and bytes from 0x80 stay false and so leave the fast path: the former are
    // an error inside a text, the latter must be decoded.
    for (int c = 0x20; c < 0x80; c++)
        schlicht[size_t(c)] = c != '"' && c != '\\';
    return schlicht;
}();

/// Whether eight characters at once are such. It may doubt some that are.
bool AlleSchlicht(const char* text) {
    constexpr uint64_t Je = 0x0101'0101'0101'0101;
    uint64_t acht;
    // Copied because the text may start at any address, where reading a uint64_t directly is not
    // allowed. Byte order does not matter, as all eight are tested alike.
    std::memcpy(&acht, text, sizeof acht);
    const auto hat = [&](char c) { return (acht ^ Je * uint64_t(c)) - Je; };
    // The top bit of a byte marks a hit. Bytes from 0x80 have it already, and subtracting 0x20
    // sets it for control characters. A quote becomes 0 by the xor, and 0 - 1 gives 0xFF. A borrow
    // into the next byte comes from a byte that is a hit itself, so it cannot hide one.
    return ((acht | (acht - Je * 0x20) | hat('"') | hat('\\')) & Je * 0x80) == 0;
}

/// Of members with the same name, the last value takes the place of the first.
void EineJeName(Json::Objekt& alle, size_t ab) {
    // Members before ab belong to objects that are still open and must stay untouched.
    const auto mitglieder = std::span(alle).subspan(ab);
    std::vector<uint32_t> folge(mitglieder.size());
    std::iota(folge.begin(), folge.end(), 0u);
    // Sorts places instead of members, so that the order of the text survives. It has to be
    // stable: among equal names the first in the text must lead its group and the last must come
    // last.
    std::ranges::stable_sort(folge, {},
                             [&](uint32_t ort) -> std::u16string_view { return mitglieder[ort].Name; });
    // For a:1, b:2, a:3, a:4 the sorted places are 0, 2, 3, 1. Member 0 takes 3 and then 4, while
    // members 2 and 3 are left undefined and get erased below, which gives a:4, b:2. A null that
    // was read is not undefined and stays.
    for (size_t i = 1, erster = 0; i < folge.size(); i++) {
        if (mitglieder[folge[i]].Name != mitglieder[folge[erster]].Name)
            erster = i;
        else
            mitglieder[folge[erster]].Wert = std::exchange(mitglieder[folge[i]].Wert, Json());
    }
    alle.erase(
        std::remove_if(alle.begin() + ptrdiff_t(ab), alle.end(), [](auto& m) { return !m.Wert.IstDa(); }),
        alle.end());
}

} // namespace

class JsonLeser {
public:
    JsonLeser(std::string_view text, JsonRegeln regeln) : text_(text), regeln_(regeln), halde_(text.size()) {}

    Json Lies() {
        // A byte order mark is skipped here at the very start; anywhere else it is an error.
        Nimm("\xEF\xBB\xBF");
        Json wert;
        LiesWert(wert);
        UebergeheLeeres();
        if (ort_ < text_.size())
            Wirf(u"Hinter dem Wert steht noch etwas");
        return wert;
    }

private:
    void LiesWert(Json& ziel) {
        UebergeheLeeres();
        // At the end of the text this is 0, which matches no case and leads to the last branch
        // with its own message.
        switch (char c = Zeichen()) {
        case '{':
            return LiesObjekt(ziel);
        case '[':
            return LiesListe(ziel);
        case '"':
            return LiesText(ziel);
        default:
            if (c == '-' || IstZiffer(c))
                return LiesZahl(ziel);
        }
        // Compares the beginning alone. In "truex" the value is read as true, and whoever reads on
        // stumbles over the x.
        if (Nimm("true"))
            ziel = true;
        else if (Nimm("false"))
            ziel = false;
        else if (Nimm("null"))
            ziel = nullptr;
        else
            Wirf(ort_ < text_.size() ? u"Das ist kein JSON-Wert" : u"Der Text endet zu früh");
    }

    void LiesListe(Json& ziel) {
        // What lies below this mark belongs to enclosing lists. Nested lists push above it and
        // clear their part again before they return.
        const size_t unten = werte_.size();
        LiesEintraege(']', [&] {
            Json wert; // the stack may move meanwhile
            LiesWert(wert);
            werte_.push_back(std::move(wert));
        });
        HebeAb(werte_, unten, Json::Form::Liste, ziel);
    }

    void LiesObjekt(Json& ziel) {
        const size_t unten = mitglieder_.size();
        LiesEintraege('}', [&] {
            if (Zeichen() != '"')
                Wirf(u"Hier muss ein Name in Anführungszeichen stehen");
            Json::Mitglied mitglied{Jsonname(), {}};
            // The name is read as a Json text straight into the Jsonname, so escapes in names work
            // as in values.
            LiesText(mitglied.Name.text_);
            UebergeheLeeres();
            if (!Nimm(':'))
                Wirf(u"Hinter dem Namen fehlt „:“");
            LiesWert(mitglied.Wert);
            mitglieder_.push_back(std::move(mitglied));
        });
        // Runs before HebeAb, while the members can still be changed and removed on the stack.
        if (HatVielleichtDoppelte(std::span(mitglieder_).subspan(unten)))
            EineJeName(mitglieder_, unten);
        HebeAb(mitglieder_, unten, Json::Form::Objekt, ziel);
    }

    /// False only when all names differ for sure.
    bool HatVielleichtDoppelte(std::span<const Json::Mitglied> mitglieder) {
        constexpr size_t Wenige = 24; // those are compared faster than sorted
        // More members go to the sort without a look; it does no harm if no name repeats. Up to 24
        // need at most 276 comparisons.
        if (mitglieder.size() > Wenige)
            return true;
        // Kept as a field so that its memory is reused. The views point into the members on the
        // stack, which does not change during the comparison.
        namen_.clear();
        for (const Json::Mitglied& mitglied : mitglieder) {
            const std::u16string_view name = mitglied.Name;
            if (std::ranges::find(namen_, name) != namen_.end())
                return true;
            namen_.push_back(name);
        }
        return false;
    }

    /// What stands on the stack above `unten` becomes the content of a value.
    template <typename T>
    void HebeAb(std::vector<T>& stapel, size_t unten, Json::Form form, Json& ziel) {
        // Must come before the erase, since the span points into the stack.
        ziel.SetzeEintraege(form, std::span(stapel).subspan(unten), &halde_);
        stapel.erase(stapel.begin() + ptrdiff_t(unten), stapel.end());
    }

    template <typename F>
    void LiesEintraege(char schluss, F&& liesEinen) {
        // Lists and objects count alike. With Tiefe 3, "[[[[1]]]]" fails at the fourth bracket,
        // and as the position has not moved yet, the error names column 4.
        if (++tiefe_ > regeln_.Tiefe)
            Wirf(u"Die Werte sind zu tief verschachtelt");
        ort_++;
        UebergeheLeeres();
        while (!Nimm(schluss)) {
            liesEinen();
            UebergeheLeeres();
            if (Nimm(schluss))
                break;
            if (!Nimm(','))
                Wirf(schluss == '}' ? u"Hier fehlt „,“ oder „}“" : u"Hier fehlt „,“ oder „]“");
            UebergeheLeeres();
            // A closing bracket right after a comma passes when lenient, and the loop condition
            // then takes it. Otherwise the error points at the bracket.
            if (Zeichen() == schluss && !regeln_.Nachsichtig)
                Wirf(u"Hinter dem letzten „,“ fehlt ein Wert");
        }
        tiefe_--;
    }

    void LiesText(Json& ziel) {
        // Steps over the opening quote but remembers it, because a missing end is reported there.
        const size_t anfang = ort_++;
        const std::string_view schlichtes = NimmSchlichtes();
        // The usual case: plain ASCII up to the closing quote. One byte becomes one UTF-16 unit,
        // so the size is known and the text goes to its final place without a detour.
        if (Nimm('"')) {
            const size_t laenge = schlichtes.size();
            auto* platz = ziel.Belege(Json::Form::Text, laenge, 2 * laenge, &halde_);
            std::ranges::copy(AlsBytes(schlichtes), reinterpret_cast<char16_t*>(platz));
            return;
        }
        std::u16string text(schlichtes.begin(), schlichtes.end());
        // Each round takes one escape or one run of non-ASCII, then the plain characters after it.
        // What fits neither is a control character or the end of the text.
        while (!Nimm('"')) {
            if (Nimm('\\'))
                HaengeZeichenAn(text);
            else if (uint8_t(Zeichen()) >= 0x80)
                HaengeUtf8An(text);
            else
                Wirf(u"Dieser Text hat kein schliessendes Anführungszeichen", anfang);
            const std::string_view weiteres = NimmSchlichtes();
            text.append(weiteres.begin(), weiteres.end());
        }
        ziel.SetzeText(text, &halde_);
    }

    /// As much of a text as stands for itself.
    std::string_view NimmSchlichtes() {
        const std::string_view rest = text_.substr(ort_);
        size_t laenge = 0;
        // Goes on in steps of eight until a group holds something special or fewer than eight are
        // left; the loop below then finds the exact place.
        while (laenge + 8 <= rest.size() && AlleSchlicht(rest.data() + laenge))
            laenge += 8;
        while (laenge < rest.size() && Schlicht[uint8_t(rest[laenge])])
            laenge++;
        ort_ += laenge;
        return rest.substr(0, laenge);
    }

    void HaengeUtf8An(std::u16string& text) {
        const size_t ab = ort_;
        // Takes all neighbouring bytes from 0x80 at once. Lead and continuation bytes both lie
        // there, so no character is cut apart, and one that breaks off before ASCII is noticed.
        while (uint8_t(Zeichen()) >= 0x80)
            ort_++;
        const auto teil = VonUtf8Streng(text_.substr(ab, ort_ - ab));
        if (!teil)
            Wirf(u"Dieser Text ist kein UTF-8", ab);
        text += *teil;
    }

    /// What stands behind a backslash.
    void HaengeZeichenAn(std::u16string& text) {
        constexpr std::string_view Kuerzel = "\"\\/bfnrt";
        // Looked up before Nimm moves on. The place in Kuerzel is also the place of the result
        // below: n is at 5, and so is the line feed.
        size_t welches = Kuerzel.find(Zeichen());
        if (Nimm('u'))
            HaengeSkalarAn(text, LiesSkalar());
        else if (ort_ < text_.size() && welches != std::string_view::npos) {
            text += u"\"\\/\b\f\n\r\t"[welches];
            ort_++;
        } else
            Wirf(u"Diese Angabe hinter „\\“ gibt es nicht");
    }

    /// Half a pair stays one, which HaengeSkalarAn replaces.
    char32_t LiesSkalar() {
        char16_t erste = LiesHex();
        size_t danach = ort_;
        if (IstHoheHaelfte(erste) && Nimm("\\u")) {
            char16_t paar[] = {erste, LiesHex()};
            size_t ort = 0;
            if (IstTiefeHaelfte(paar[1]))
                return NimmSkalar({paar, 2}, ort);
            ort_ = danach;
        }
        return erste;
    }

    char16_t LiesHex() {
        uint16_t wert = 0;
        std::string_view ziffern = text_.substr(ort_, 4);
        auto ende = std::from_chars(ziffern.data(), ziffern.data() + ziffern.size(), wert, 16).ptr;
        // from_chars stops at the first character that is no hexadecimal digit, or at the end of
        // the text. In "12x4" it stops after two, so anything but four digits fails.
        if (ende != ziffern.data() + 4)
            Wirf(u"Hinter „\\u“ müssen vier Hexadezimalziffern stehen");
        ort_ += 4;
        return wert;
    }

    void LiesZahl(Json& ziel) {
        size_t anfang = ort_;
        Nimm('-');
        // Nothing may follow a leading 0 directly. "[01]" reads 0, and then the list misses its
        // comma at column 3.
        if (!Nimm('0'))
            LiesZiffern();
        bool ganz = true;
        if (Nimm('.')) {
            ganz = false;
            LiesZiffern();
        }
        if (Nimm('e') || Nimm('E')) {
            ganz = false;
            Nimm('-') || Nimm('+');
            LiesZiffern();
        }
        std::string_view ziffern = text_.substr(anfang, ort_ - anfang);
        int64_t zahl = 0;
        // Becomes an int64_t if nothing gets lost by it. -0 would lose its sign, and
        // 18446744073709551615 does not fit, so both keep their digits, as do 1.50 and 1e3.
        if (ganz && ziffern != "-0" &&
            std::from_chars(ziffern.begin(), ziffern.end(), zahl).ec == std::errc())
            ziel.Setze(zahl);
        else
            ziel.SetzeZiffern(ziffern, &halde_);
    }

    void LiesZiffern() {
        if (!IstZiffer(Zeichen()))
            Wirf(u"Hier fehlt eine Ziffer");
        while (IstZiffer(Zeichen()))
            ort_++;
    }

    void UebergeheLeeres() {
        // A cheap test before the call. It also lets through the 0 at the end and, where char is
        // signed, bytes from 0x80; UebergeheAbstand then finds nothing to skip.
        if (Zeichen() <= ' ' || Zeichen() == '/')
            UebergeheAbstand();
    }

    [[gnu::noinline]] void UebergeheAbstand() {
        // Spaces and comments may alternate, so it goes round until no comment follows. In strict
        // mode a slash stays where it is and becomes an error for the caller.
        while (true) {
            while (ort_ < text_.size() &&
                   (text_[ort_] == ' ' || text_[ort_] == '\n' || text_[ort_] == '\r' || text_[ort_] == '\t'))
                ort_++;
            if (!regeln_.Nachsichtig || Zeichen() != '/' || !UebergeheKommentar())
                return;
        }
    }

    bool UebergeheKommentar() {
        size_t anfang = ort_;
        // Stops before the line feed, which is then skipped as space; without one the comment
        // reaches to the end of the text.
        if (Nimm("//"))
            ort_ = std::min(text_.find('\n', ort_), text_.size());
        else if (Nimm("/*")) {
            ort_ = text_.find("*/", ort_);
            if (ort_ == std::string_view::npos)
                Wirf(u"Dieser Kommentar hat kein Ende", anfang);
            ort_ += 2;
        }
        // A single slash moves nothing. The false ends the loop in UebergeheAbstand, which would
        // otherwise not finish.
        return ort_ > anfang;
    }

    /// 0 at the end; that is allowed nowhere.
    char Zeichen() const { return ort_ < text_.size() ? text_[ort_] : '\0'; }

    bool Nimm(char c) {
        if (Zeichen() != c)
            return false;
        ort_++;
        return true;
    }
    bool Nimm(std::string_view wort) {
        if (!text_.substr(ort_).starts_with(wort))
            return false;
        ort_ += wort.size();
        return true;
    }

    [[noreturn]] void Wirf(std::u16string grund) const { Wirf(std::move(grund), ort_); }
    [[noreturn]] void Wirf(std::u16string grund, size_t ort) const {
        // Line and column are counted here from the start, so reading without errors pays nothing
        // for them.
        std::string_view davor = text_.substr(0, ort);
        size_t zeilenanfang = davor.rfind('\n') + 1; // npos + 1 is 0
        auto zeile = static_cast<int32_t>(1 + std::ranges::count(davor, '\n'));
        // Columns count UTF-16 units, not bytes: an ä before the place counts as one, though it
        // has two bytes.
        auto spalte = static_cast<int32_t>(1 + VonUtf8(davor.substr(zeilenanfang)).size());
        grund += u" (Zeile " + ZahlText(zeile) + u", Spalte " + ZahlText(spalte) + u").";
        throw JsonException(std::move(grund), zeile, spalte);
    }

    std::string_view text_;
    size_t ort_ = 0;
    JsonRegeln regeln_;
    int32_t tiefe_ = 0;
    Json::Halde halde_;
    Json::Liste werte_; // of all lists and objects that are still open
    Json::Objekt mitglieder_;
    std::vector<std::u16string_view> namen_; // of one object, while they are compared
};

Json Json::Lies(std::string_view utf8, JsonRegeln regeln) { return JsonLeser(utf8, regeln).Lies(); }
Json Json::Lies(std::span<const uint8_t> utf8, JsonRegeln regeln) { return Lies(AlsZeichen(utf8), regeln); }

} // namespace Tervan
