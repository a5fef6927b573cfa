#include "basis/json/Json.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numeric>

namespace Tervan {

namespace {

const Json Undefiniert;

bool HatDoppelte(const Json::Objekt& mitglieder) {
    if (mitglieder.size() > 24)
        return true; // maybe: sorting finds out
    for (size_t i = 1; i < mitglieder.size(); i++)
        for (size_t j = 0; j < i; j++)
            if (mitglieder[i].Name == mitglieder[j].Name)
                return true;
    return false;
}

/// Of members with the same name, the last value takes the place of the first.
void EineJeName(Json::Objekt& mitglieder) {
    std::vector<uint32_t> folge(mitglieder.size());
    std::iota(folge.begin(), folge.end(), 0u);
    std::ranges::stable_sort(
        folge, {}, [&](uint32_t ort) -> auto& { return mitglieder[ort].Name; });
    for (size_t i = 1, erster = 0; i < folge.size(); i++) {
        if (mitglieder[folge[i]].Name != mitglieder[folge[erster]].Name)
            erster = i;
        else
            mitglieder[folge[erster]].Wert = std::exchange(mitglieder[folge[i]].Wert, Json());
    }
    std::erase_if(mitglieder, [](auto& m) { return !m.Wert.IstDa(); });
}

constexpr bool IstZiffer(char c) { return c >= '0' && c <= '9'; }

} // namespace

class JsonLeser {
public:
    JsonLeser(std::string_view text, JsonRegeln regeln) : text_(text), regeln_(regeln) {}

    Json Lies() {
        Nimm("\xEF\xBB\xBF");
        Json wert = LiesWert();
        UebergeheLeeres();
        if (ort_ < text_.size())
            Wirf(u"Hinter dem Wert steht noch etwas");
        return wert;
    }

private:
    Json LiesWert() {
        UebergeheLeeres();
        switch (char c = Zeichen()) {
        case '{':
            return LiesObjekt();
        case '[':
            return LiesListe();
        case '"':
            return LiesText();
        default:
            if (c == '-' || IstZiffer(c))
                return LiesZahl();
        }
        if (Nimm("true"))
            return true;
        if (Nimm("false"))
            return false;
        if (Nimm("null"))
            return nullptr;
        Wirf(ort_ < text_.size() ? u"Das ist kein JSON-Wert" : u"Der Text endet zu früh");
    }

    Json LiesListe() {
        Json::Liste liste;
        LiesEintraege(']', [&] { liste.push_back(LiesWert()); });
        return liste;
    }

    Json LiesObjekt() {
        Json::Objekt mitglieder;
        LiesEintraege('}', [&] {
            if (Zeichen() != '"')
                Wirf(u"Hier muss ein Name in Anführungszeichen stehen");
            std::u16string name = LiesText();
            UebergeheLeeres();
            if (!Nimm(':'))
                Wirf(u"Hinter dem Namen fehlt „:“");
            mitglieder.push_back({std::move(name), LiesWert()});
        });
        if (HatDoppelte(mitglieder))
            EineJeName(mitglieder);
        return mitglieder;
    }

    template <typename F>
    void LiesEintraege(char schluss, F&& liesEinen) {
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
            if (Zeichen() == schluss && !regeln_.Nachsichtig)
                Wirf(u"Hinter dem letzten „,“ fehlt ein Wert");
        }
        tiefe_--;
    }

    std::u16string LiesText() {
        std::u16string text;
        size_t anfang = ort_++;
        while (true) {
            size_t ab = ort_;
            while (ort_ < text_.size() && text_[ort_] != '"' && text_[ort_] != '\\' &&
                   static_cast<uint8_t>(text_[ort_]) >= 0x20)
                ort_++;
            if (ort_ > ab)
                HaengeUtf8An(text, ab);
            if (Nimm('"'))
                return text;
            if (!Nimm('\\'))
                Wirf(u"Dieser Text hat kein schließendes Anführungszeichen", anfang);
            HaengeZeichenAn(text);
        }
    }

    void HaengeUtf8An(std::u16string& text, size_t ab) {
        auto teil = VonUtf8Streng(text_.substr(ab, ort_ - ab));
        if (!teil)
            Wirf(u"Dieser Text ist kein UTF-8", ab);
        if (text.empty())
            text = std::move(*teil);
        else
            text += *teil;
    }

    /// What stands behind a backslash.
    void HaengeZeichenAn(std::u16string& text) {
        constexpr std::string_view Kuerzel = "\"\\/bfnrt";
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
        if (ende != ziffern.data() + 4)
            Wirf(u"Hinter „\\u“ müssen vier Hexadezimalziffern stehen");
        ort_ += 4;
        return wert;
    }

    Json LiesZahl() {
        size_t anfang = ort_;
        Nimm('-');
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
        if (ganz && ziffern != "-0" &&
            std::from_chars(ziffern.begin(), ziffern.end(), zahl).ec == std::errc())
            return zahl;
        return Json(Json::Ziffern{std::string(ziffern)});
    }

    void LiesZiffern() {
        if (!IstZiffer(Zeichen()))
            Wirf(u"Hier fehlt eine Ziffer");
        while (IstZiffer(Zeichen()))
            ort_++;
    }

    void UebergeheLeeres() {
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
        if (Nimm("//"))
            ort_ = std::min(text_.find('\n', ort_), text_.size());
        else if (Nimm("/*")) {
            ort_ = text_.find("*/", ort_);
            if (ort_ == std::string_view::npos)
                Wirf(u"Dieser Kommentar hat kein Ende", anfang);
            ort_ += 2;
        }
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
        std::string_view davor = text_.substr(0, ort);
        size_t zeilenanfang = davor.rfind('\n') + 1; // npos + 1 is 0
        auto zeile = static_cast<int32_t>(1 + std::ranges::count(davor, '\n'));
        auto spalte = static_cast<int32_t>(1 + VonUtf8(davor.substr(zeilenanfang)).size());
        grund += u" (Zeile " + ZahlText(zeile) + u", Spalte " + ZahlText(spalte) + u").";
        throw JsonException(std::move(grund), zeile, spalte);
    }

    std::string_view text_;
    size_t ort_ = 0;
    JsonRegeln regeln_;
    int32_t tiefe_ = 0;
};

Json Json::Lies(std::string_view utf8, JsonRegeln regeln) { return JsonLeser(utf8, regeln).Lies(); }
Json Json::Lies(std::span<const uint8_t> utf8, JsonRegeln regeln) {
    return Lies({reinterpret_cast<const char*>(utf8.data()), utf8.size()}, regeln);
}

namespace {

constexpr int32_t Kompakt = -1;

/// Escapes what has to be, and nothing else.
void SchreibeText(std::string& ziel, std::u16string_view text) {
    ziel += '"';
    size_t ab = 0;
    for (size_t i = 0; i < text.size(); i++) {
        char16_t c = text[i];
        if (c >= 0x20 && c != '"' && c != '\\')
            continue;
        ziel += NachUtf8(text.substr(ab, i - ab));
        ab = i + 1;
        constexpr std::u16string_view Kuerzel = u"\"\\\b\f\n\r\t";
        ziel += '\\';
        if (size_t welches = Kuerzel.find(c); welches != Kuerzel.npos)
            ziel += "\"\\bfnrt"[welches];
        else
            ziel += "u00" + NachUtf8(HexText(c, 2));
    }
    ziel += NachUtf8(text.substr(ab));
    ziel += '"';
}

void BrichUm(std::string& ziel, int32_t einzug) {
    if (einzug == Kompakt)
        return;
    ziel += '\n';
    ziel.append(einzug, ' ');
}

/// What stands between the brackets, each entry on its own line.
template <typename E, typename F>
void SchreibeEintraege(std::string& ziel, std::span<const E> eintraege, int32_t einzug, F&& schreibe) {
    int32_t innen = einzug == Kompakt ? Kompakt : einzug + 2;
    bool leer = true;
    for (auto& eintrag : eintraege) {
        if constexpr (std::same_as<E, Json::Mitglied>)
            if (!eintrag.Wert.IstDa())
                continue;
        if (!std::exchange(leer, false))
            ziel += ',';
        BrichUm(ziel, innen);
        schreibe(eintrag, innen);
    }
    if (!leer)
        BrichUm(ziel, einzug);
}

} // namespace

void Json::Schreibe(std::string& ziel, int32_t einzug) const {
    switch (WelcheArt()) {
    case Art::Undefiniert:
    case Art::Null:
        ziel += "null";
        break;
    case Art::Wahrheitswert:
        ziel += std::get<bool>(wert_) ? "true" : "false";
        break;
    case Art::Zahl:
        if (auto* ziffern = std::get_if<Ziffern>(&wert_))
            ziel += ziffern->text;
        else
            ziel += std::to_string(std::get<int64_t>(wert_));
        break;
    case Art::Text:
        SchreibeText(ziel, std::get<std::u16string>(wert_));
        break;
    case Art::Liste:
        ziel += '[';
        SchreibeEintraege(ziel, AlsListe(), einzug,
                          [&](const Json& wert, int32_t innen) { wert.Schreibe(ziel, innen); });
        ziel += ']';
        break;
    case Art::Objekt:
        ziel += '{';
        SchreibeEintraege(ziel, AlsObjekt(), einzug, [&](const Mitglied& mitglied, int32_t innen) {
            SchreibeText(ziel, mitglied.Name);
            ziel += innen == Kompakt ? ":" : ": ";
            mitglied.Wert.Schreibe(ziel, innen);
        });
        ziel += '}';
        break;
    }
}

std::string Json::Schreibe() const {
    std::string text;
    Schreibe(text, Kompakt);
    return text;
}

std::string Json::SchreibeEingerueckt() const {
    std::string text;
    Schreibe(text, 0);
    return text;
}

Json::Json(std::nullptr_t) : wert_(nullptr) {}
Json::Json(std::u16string wert) : wert_(std::move(wert)) {}
Json::Json(std::u16string_view wert) : wert_(std::u16string(wert)) {}
Json::Json(const char16_t* wert) : wert_(std::u16string(wert)) {}
Json::Json(Liste wert) : wert_(std::move(wert)) {}
Json::Json(Objekt wert) : wert_(std::move(wert)) {}
Json::Json(Ziffern wert) : wert_(std::move(wert)) {}

Json::Json(double wert) {
    if (!std::isfinite(wert))
        throw ArgumentException(u"Diese Zahl lässt sich in JSON nicht schreiben.", u"wert");
    char text[32];
    auto ende = std::to_chars(text, std::end(text), wert).ptr;
    wert_ = Ziffern{std::string(text, ende)};
}

void Json::Setze(int64_t wert) { wert_ = wert; }
void Json::Setze(uint64_t wert) { wert_ = Ziffern{std::to_string(wert)}; }

std::optional<std::u16string_view> Json::AlsText() const {
    if (auto* text = std::get_if<std::u16string>(&wert_))
        return *text;
    return std::nullopt;
}

std::optional<bool> Json::AlsWahrheitswert() const {
    if (auto* wert = std::get_if<bool>(&wert_))
        return *wert;
    return std::nullopt;
}

std::optional<uint64_t> Json::AlsGrosseGanzzahl() const {
    auto* ziffern = std::get_if<Ziffern>(&wert_);
    if (!ziffern)
        return std::nullopt;
    uint64_t zahl = 0;
    const char* schluss = ziffern->text.data() + ziffern->text.size();
    auto [ende, fehler] = std::from_chars(ziffern->text.data(), schluss, zahl);
    return fehler == std::errc() && ende == schluss ? std::optional(zahl) : std::nullopt;
}

std::optional<double> Json::AlsZahl() const {
    if (auto* ganz = std::get_if<int64_t>(&wert_))
        return static_cast<double>(*ganz);
    auto* ziffern = std::get_if<Ziffern>(&wert_);
    if (!ziffern)
        return std::nullopt;
    // The text is a number already. Only its end is out of range: too large or next to nothing.
    double zahl = std::strtod(ziffern->text.c_str(), nullptr);
    return std::isfinite(zahl) ? std::optional(zahl) : std::nullopt;
}

std::span<const Json> Json::AlsListe() const {
    auto* liste = std::get_if<Liste>(&wert_);
    return liste ? std::span<const Json>(*liste) : std::span<const Json>();
}

std::span<const Json::Mitglied> Json::AlsObjekt() const {
    auto* objekt = std::get_if<Objekt>(&wert_);
    return objekt ? std::span<const Mitglied>(*objekt) : std::span<const Mitglied>();
}

const Json& Json::operator[](std::u16string_view name) const {
    auto* wert = const_cast<Json*>(this)->Finde(name);
    return wert ? *wert : Undefiniert;
}

const Json& Json::Eintrag(size_t ort) const {
    auto liste = AlsListe();
    return ort < liste.size() ? liste[ort] : Undefiniert;
}

Json* Json::Finde(std::u16string_view name) {
    if (auto* objekt = std::get_if<Objekt>(&wert_))
        for (auto& mitglied : *objekt)
            if (mitglied.Name == name)
                return &mitglied.Wert;
    return nullptr;
}

void Json::Setze(std::u16string_view name, Json wert) {
    if (!IstObjekt())
        wert_ = Objekt();
    if (Json* alt = Finde(name))
        *alt = std::move(wert);
    else
        std::get<Objekt>(wert_).push_back({std::u16string(name), std::move(wert)});
}

bool Json::Entferne(std::u16string_view name) {
    auto* objekt = std::get_if<Objekt>(&wert_);
    return objekt && std::erase_if(*objekt, [&](auto& m) { return m.Name == name; }) > 0;
}

Json Json::Nimm(std::u16string_view name) {
    Json* wert = Finde(name);
    return wert ? std::exchange(*wert, Json()) : Json();
}

void Json::Haenge(Json wert) {
    if (!IstListe())
        wert_ = Liste();
    std::get<Liste>(wert_).push_back(std::move(wert));
}

bool Json::operator==(const Json& anderer) const { return wert_ == anderer.wert_; }

} // namespace Tervan
