#include "ui/media/schrift/Absatz.h"

#include "basis/speicher/Grossseiten.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/media/schrift/Schriftbibliothek.h"
#include "ui/media/schrift/Zeilenumbruch.h"

#include <numeric>

namespace Tervan::UI::Media {

using Global::Text::ShapedGlyph;

void Absatz::Lies(std::u16string_view text, int ort, const TextFormatierer& formatierer,
                  Abschnittsfolge& abschnitte) {
    ort_ = ort;
    umbrueche_.clear();
    LiesZeichen(text);
    BestimmeEbenen(formatierer.RechtsNachLinks ? 1 : formatierer.LinksNachRechts ? 0 : -1);
    BildeStuecke(formatierer.Bibliothek.get(), abschnitte);
    Miss();
}

void Absatz::Vergiss() {
    for (Stueck& stueck : std::span(stuecke_).first(anzahl_))
        stueck.Schrift = nullptr;
    anzahl_ = 0;
}

// Characters ----------------------------------------------------------------------------

void Absatz::LiesZeichen(std::u16string_view text) {
    // Below U+0300 each unit is a character and stands for itself.
    if (std::all_of(text.begin(), text.end(), [](char16_t c) { return c < 0x300; })) {
        ReserviereGross(zeichen_, text.size());
        zeichen_.assign(text.begin(), text.end());
        ReserviereGross(orte_, text.size() + 1);
        orte_.resize(text.size() + 1);
        std::iota(orte_.begin(), orte_.end(), 0);
        anfaenge_.assign(text.size() + 1, true);
        return;
    }
    zeichen_.clear();
    orte_.clear();
    anfaenge_.clear();
    for (size_t ort = 0; ort < text.size();) {
        size_t ende = ort + GraphemLaenge(text, ort);
        for (bool erstes = true; ort < ende; erstes = false) {
            orte_.push_back(static_cast<int>(ort));
            anfaenge_.push_back(erstes);
            zeichen_.push_back(NimmSkalar(text, ort));
        }
    }
    orte_.push_back(static_cast<int>(text.size()));
    anfaenge_.push_back(true);
}

/// The level of the paragraph is 0 or 1, or else -1.
void Absatz::BestimmeEbenen(int ebene) {
    constexpr char32_t erstesVonRechts = 0x590;
    rechtsNachLinks_ = ebene == 1;
    hatEbenen_ = rechtsNachLinks_ || std::any_of(zeichen_.begin(), zeichen_.end(),
                                                 [](char32_t c) { return c >= erstesVonRechts; });
    if (!hatEbenen_)
        return;
    Global::Text::Zeichenart::Lies(zeichen_, arten_);
    rechtsNachLinks_ = ebenen_.Resolve(zeichen_, arten_, ebene) == 1;
}

// Pieces ----------------------------------------------------------------------------------

namespace {

/// Finds the face for each place in a paragraph.
class Schriftwahl {
public:
    Schriftwahl(std::u32string_view zeichen, std::span<const uint8_t> anfaenge, Schriftbibliothek* bibliothek)
        : zeichen_(zeichen), anfaenge_(anfaenge), bibliothek_(bibliothek) {}

    /// Places must ascend.
    const Ref<Schrift>& Bei(size_t ort, const TextAbschnitt& abschnitt) {
        if (&abschnitt != abschnitt_) {
            abschnitt_ = &abschnitt;
            kette_ = nullptr;
            schrift_ = nullptr;
            schriften_.clear();
            ostasiatische_ = nullptr;
            bis_ = ort;
        }
        if (ort >= bis_)
            Waehle(ort);
        return *schrift_;
    }

private:
    /// Before it are Latin letters and the usual signs.
    static constexpr char32_t ErsteAndere = 0x2EA;

    void Waehle(size_t ort) {
        const Ref<Schrift>* vorige = std::exchange(schrift_, &abschnitt_->Schrift);
        bis_ = zeichen_.size();
        if (!bibliothek_)
            return;
        // Sections often share a few faces: look once for all of each.
        size_t& einfachBis = EinfachBis(schrift_->get());
        if (ort >= einfachBis)
            einfachBis = EndeDesEinfachen(ort);
        if ((bis_ = einfachBis) > ort)
            return;
        if (ostasiatische_ && IstOstasiatisch(zeichen_[ort]) && anfaenge_[ort + 1] &&
            (*ostasiatische_)->KannZeichnen(zeichen_[ort])) {
            schrift_ = ostasiatische_;
            bis_ = ort + 1;
            return;
        }
        bis_ = Wortende(ort);
        auto wort = zeichen_.substr(ort, bis_ - ort);
        if (!wort.empty()) {
            if (auto* eine = FuerSchrift(ort); eine && Ersatzkette::KannAlles(**eine, wort)) {
                schrift_ = eine;
                return;
            }
            if (Ersatzkette::KannAlles(**schrift_, wort))
                return;
            if (auto* eine = Kette().FuerWort(wort, *schrift_)) {
                schrift_ = eine;
                return;
            }
        }
        // What readers take for one character stays in one face.
        for (bis_ = ort + 1; !anfaenge_[bis_];)
            bis_++;
        char32_t zeichen = zeichen_[ort];
        // Nobody sees it: it must not part its neighbours.
        if (zeichen < U' ' || Global::Text::Zeichenart::Von(zeichen).IstUnsichtbar()) {
            schrift_ = vorige ? vorige : schrift_;
            return;
        }
        auto darstellung = Darstellung(ort);
        if (zeichen >= Ersatzkette::ErstesEmoji || darstellung != Zeichendarstellung::NachZeichen ||
            !(*schrift_)->KannZeichnen(zeichen))
            schrift_ = &Kette().Fuer(zeichen, *schrift_, darstellung);
        if (IstOstasiatisch(zeichen))
            ostasiatische_ = schrift_;
    }

    size_t& EinfachBis(const Schrift* schrift) {
        auto bekannte = std::ranges::find(einfache_, schrift, &std::pair<const Schrift*, size_t>::first);
        return bekannte != einfache_.end() ? bekannte->second : einfache_.emplace_back(schrift, 0).second;
    }
    /// How far the section's own face has all that there is, and nothing calls for a closer look.
    size_t EndeDesEinfachen(size_t ort) const {
        auto& schrift = **schrift_;
        size_t ende = ort;
        while (ende < zeichen_.size() && zeichen_[ende] < ErsteAndere && schrift.KannZeichnen(zeichen_[ende]))
            ende++;
        if (ende == zeichen_.size())
            return ende;
        // The word or the sign that goes on behind it needs a face as a whole.
        while (ende > ort && !anfaenge_[ende])
            ende--;
        while (ende > ort && IstWortteil(zeichen_[ende - 1]))
            ende--;
        return ende;
    }
    /// Han and its neighbours: thousands of characters that stand for themselves, all in one face.
    static bool IstOstasiatisch(char32_t zeichen) {
        return (zeichen >= 0x3040 && zeichen <= 0x9FFF) || (zeichen >= 0xAC00 && zeichen <= 0xD7A3);
    }

    /// One face for all words of a script, so that a line of Urdu doesn't mix two hands. Null if nobody has
    /// all letters, and for scripts of which most faces have nearly all.
    const Ref<Schrift>* FuerSchrift(size_t ort) {
        using Global::Text::Script;
        using Global::Text::ScriptTable;
        constexpr size_t hoechstens = 4096;
        Script schrift = ScriptTable::Of(zeichen_[ort]);
        if (schrift == Script::Latin || schrift == Script::Greek || schrift == Script::Cyrillic ||
            schrift == Script::Inherited)
            return nullptr;
        auto bekannte =
            std::ranges::find(schriften_, schrift, &std::pair<Script, const Ref<Schrift>*>::first);
        if (bekannte != schriften_.end())
            return bekannte->second;
        std::u32string alle;
        for (char32_t zeichen : zeichen_.substr(ort, hoechstens))
            if (ScriptTable::Of(zeichen) == schrift)
                alle += zeichen;
        auto* eine = Ersatzkette::KannAlles(*abschnitt_->Schrift, alle)
                         ? &abschnitt_->Schrift
                         : Kette().FuerWort(alle, abschnitt_->Schrift);
        schriften_.emplace_back(schrift, eine);
        return eine;
    }

    /// Letters that belong together, with their marks. Han and the like stand for themselves.
    size_t Wortende(size_t ort) const {
        while (ort < zeichen_.size() && IstWortteil(zeichen_[ort]))
            ort++;
        while (!anfaenge_[ort])
            ort++;
        return ort;
    }
    static bool IstWortteil(char32_t zeichen) {
        if (zeichen < ErsteAndere) // Latin letters, but for two signs that nobody misses
            return (zeichen | 32) - U'a' < 26 || zeichen >= 0xC0;
        using enum Global::Text::Script;
        switch (Global::Text::ScriptTable::Of(zeichen)) {
        case Common:
        case Unknown:
        case Han:
        case Hiragana:
        case Katakana:
        case Bopomofo:
        case Hangul:
            return false;
        default:
            return true;
        }
    }

    /// What the variation selectors of the character ask for; keycaps are pictures.
    Zeichendarstellung Darstellung(size_t ort) const {
        constexpr char32_t alsText = 0xFE0E, alsEmoji = 0xFE0F, taste = 0x20E3;
        auto zusaetze = zeichen_.substr(ort + 1, bis_ - ort - 1);
        if (zusaetze.empty())
            return Zeichendarstellung::NachZeichen;
        if (zusaetze[0] == alsText)
            return Zeichendarstellung::AlsText;
        bool emoji = zeichen_[ort] < 0x80 ? zusaetze.back() == taste : zusaetze[0] == alsEmoji;
        return emoji ? Zeichendarstellung::AlsEmoji : Zeichendarstellung::NachZeichen;
    }

    const Ersatzkette& Kette() {
        if (!kette_)
            kette_ = bibliothek_->KetteFuer(*abschnitt_->Schrift);
        return *kette_;
    }

    std::u32string_view zeichen_;
    std::span<const uint8_t> anfaenge_;
    Schriftbibliothek* bibliothek_;
    const TextAbschnitt* abschnitt_ = nullptr;
    std::shared_ptr<const Ersatzkette> kette_;
    std::vector<std::pair<Global::Text::Script, const Ref<Schrift>*>> schriften_;
    const Ref<Schrift>* schrift_ = nullptr;
    const Ref<Schrift>* ostasiatische_ = nullptr;
    size_t bis_ = 0;
    std::vector<std::pair<const Schrift*, size_t>> einfache_; // how far each face needs no closer look
};

} // namespace

void Absatz::BildeStuecke(Schriftbibliothek* bibliothek, Abschnittsfolge& abschnitte) {
    Vergiss(); // this paragraph may have fewer pieces than the one before
    Schriftwahl wahl(zeichen_, anfaenge_, bibliothek);
    for (int i = 0; i < Laenge(); i++) {
        const TextAbschnitt& abschnitt = abschnitte.Bei(Ort(i));
        const Ref<Schrift>& schrift = wahl.Bei(size_t(i), abschnitt);
        uint8_t ebene = hatEbenen_ ? ebenen_.Levels()[size_t(i)] : 0;
        Stueck* letztes = anzahl_ > 0 ? &stuecke_[anzahl_ - 1] : nullptr;
        if (letztes && letztes->Abschnitt == &abschnitt && letztes->Schrift == schrift &&
            letztes->Ebene == ebene)
            letztes->Bis = i + 1;
        else
            Beginne(i, abschnitt, schrift, ebene);
    }
}

void Absatz::Beginne(int ab, const TextAbschnitt& abschnitt, Ref<Schrift> schrift, uint8_t ebene) {
    if (anzahl_ == stuecke_.size())
        stuecke_.emplace_back();
    Stueck& stueck = stuecke_[anzahl_++];
    stueck.Ab = ab;
    stueck.Bis = ab + 1;
    stueck.Abschnitt = &abschnitt;
    stueck.Schrift = std::move(schrift);
    stueck.Ebene = ebene;
}

std::span<const Absatz::Stueck> Absatz::Stuecke(int ab, int bis) const {
    auto ende = stuecke_.begin() + static_cast<ptrdiff_t>(anzahl_);
    auto erstes =
        std::partition_point(stuecke_.begin(), ende, [ab](auto& stueck) { return stueck.Bis <= ab; });
    return {erstes, std::partition_point(erstes, ende, [bis](auto& stueck) { return stueck.Ab < bis; })};
}

void Absatz::Miss() {
    ReserviereGross(vorschub_, zeichen_.size());
    vorschub_.assign(zeichen_.size(), 0);
    for (Stueck& stueck : std::span(stuecke_).first(anzahl_)) {
        if (stueck.Abschnitt->Platz) {
            stueck.Glyphen.clear();
            vorschub_[size_t(stueck.Ab)] = stueck.Abschnitt->Platz->Width;
            continue;
        }
        Forme(stueck, stueck.Ab, stueck.Bis, stueck.Glyphen);
        double einheit = stueck.Abschnitt->Groesse / stueck.Schrift->UnitsPerEm();
        for (auto& glyphe : stueck.Glyphen)
            vorschub_[size_t(stueck.Ab + glyphe.Cluster)] += glyphe.XAdvance * einheit;
    }
}

/// Very much text is shaped in parts, so that the shaper's own memory stays small.
void Absatz::Forme(const Stueck& stueck, int ab, int bis, std::vector<ShapedGlyph>& glyphen) const {
    constexpr int teil = 0x4000, ungewoehnlich = 0x10000;
    const auto text = [&](int von, int ende) { return Zeichen().substr(size_t(von), size_t(ende - von)); };
    if (bis - ab <= ungewoehnlich || stueck.RechtsNachLinks())
        return stueck.Schrift->Forme(text(ab, bis), stueck.RechtsNachLinks(), glyphen);
    ReserviereGross(glyphen, size_t(bis - ab));
    glyphen.clear();
    std::vector<ShapedGlyph> neue;
    for (int von = ab, ende; von < bis; von = ende) {
        ende = std::min(von + teil, bis);
        // Behind a blank, or else between two characters.
        while (ende < bis && !(zeichen_[size_t(ende) - 1] == U' ' || ende - von == 2 * teil))
            ende++;
        while (ende < bis && !IstGraphemAnfang(ende))
            ende++;
        stueck.Schrift->Forme(text(von, ende), false, neue);
        for (ShapedGlyph& glyphe : neue)
            glyphe.Cluster += von - ab;
        glyphen.insert(glyphen.end(), neue.begin(), neue.end());
    }
}

// Lines -----------------------------------------------------------------------------------

int Absatz::Zeilenende(int ab, double breite) {
    constexpr double toleranz = 1e-9;
    double summe = 0;
    int ueber = ab; // the first character that does not fit
    for (; ueber < Laenge(); ueber++) {
        summe += Vorschub(ueber);
        if (summe > breite + toleranz && ueber > ab && !Zeilenumbruch::IstLeerraum(zeichen_[size_t(ueber)]))
            break;
    }
    if (ueber == Laenge())
        return ueber;

    if (umbrueche_.empty())
        Zeilenumbruch::Bestimme(zeichen_, umbrueche_);
    for (int ende = ueber; ende > ab; ende--)
        if (umbrueche_[size_t(ende) - 1])
            return ende;
    // A word wider than the line breaks within, but a line takes at least one grapheme.
    for (int ende = ueber; ende > ab; ende--)
        if (IstGraphemAnfang(ende))
            return ende;
    int ende = ueber + 1;
    while (!IstGraphemAnfang(ende))
        ende++;
    return ende;
}

} // namespace Tervan::UI::Media
