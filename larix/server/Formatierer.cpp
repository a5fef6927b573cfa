/*
 * Walks the pieces of the XML text once, in their order, and works out which indentation each line
 * should get, from the nesting depth or the column of a tag's first attribute. `LiesZeilen` splits
 * the text, `Einrueckung` takes the pieces through `Nimm` and notes its results in the lines, and
 * `Formatiere` turns the differences into edits. Offsets refer to the old text throughout, so
 * nothing moves while lines are being measured.
 */
#include "larix/server/Formatierer.h"

#include "larix/dokument/LarixLeser.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

// Caps for one run of indentation: units for nesting, blanks for alignment. `tiefe_` still counts
// deeper levels, so end tags find back to the right depth.
constexpr size_t MaxTiefe = 256, MaxAusrichtung = 256;

bool IstLeer(char16_t c) { return c == u' ' || c == u'\t'; }

struct Zeile {
    size_t Anfang, Ende;               // without the break
    size_t Erstes;                     // that is no blank; Ende if there is none
    std::optional<std::u16string> Neu; // the indentation; none: as it is
    std::u16string Basis;              // on which tags build that begin further right
    bool Kuerzbar = true;              // blanks at the end mean nothing
};

// Text that ends in a break gets one more, empty line, and empty text gets one line, so `Nimm`
// always has a line to start on. CR LF counts as one break.
std::vector<Zeile> LiesZeilen(std::u16string_view text) {
    std::vector<Zeile> zeilen;
    for (size_t anfang = 0;;) {
        const size_t ende = std::min(text.find_first_of(u"\r\n", anfang), text.size());
        const size_t erstes = std::min(text.find_first_not_of(u" \t", anfang), ende);
        zeilen.push_back({anfang, ende, erstes, {}, std::u16string(text.substr(anfang, erstes - anfang))});
        if (ende == text.size())
            return zeilen;
        anfang = ende + (text.substr(ende).starts_with(u"\r\n") ? 2 : 1);
    }
}

class Einrueckung {
public:
    Einrueckung(std::u16string_view text, std::u16string einheit)
        : zeilen_(LiesZeilen(text)), einheit_(std::move(einheit)) {}

    void Nimm(const Stueck& stueck) {
        while (jetzt_ + 1 < zeilen_.size() && zeilen_[jetzt_ + 1].Anfang <= stueck.Anfang)
            jetzt_++;
        Zeile& zeile = zeilen_[jetzt_];
        const bool erstes = stueck.Anfang <= zeile.Erstes;
        switch (stueck.Art) {
        case StueckArt::Text:
            // Text can run over several lines. A line that begins with the "<" of a tag is left to
            // that tag, because the depth may change there.
            for (size_t i = jetzt_; i < zeilen_.size() && zeilen_[i].Anfang < stueck.Ende(); i++)
                if (const size_t c = zeilen_[i].Erstes; c >= stueck.Anfang && c < stueck.Ende())
                    Setze(zeilen_[i], Tiefe(), Tiefe());
            break;
        case StueckArt::Kommentar:
        case StueckArt::CData:
        case StueckArt::Anweisung:
            if (erstes)
                Setze(zeile, Tiefe(), Tiefe());
            Behalte(stueck);
            break;
        case StueckArt::TagAuf:
        case StueckArt::EndTagAuf:
            BeginneTag(stueck, zeile, erstes);
            break;
        case StueckArt::TagZu:
        case StueckArt::LeerTagZu:
            // A bracket at the front of a line goes under the "<" of its tag, not under the
            // attributes.
            if (erstes && imTag_)
                Setze(zeile, attributBasis_, basis_);
            // Only the ">" of a start tag leads deeper; "/>" and the end of an end tag don't.
            tiefe_ += stueck.Art == StueckArt::TagZu && !endTag_;
            imTag_ = false;
            break;
        default:
            if (imTag_)
                NimmTagteil(stueck, zeile, erstes);
        }
    }

    const std::vector<Zeile>& Zeilen() const { return zeilen_; }

private:
    std::u16string Tiefe() const { return Wiederhole(einheit_, tiefe_); }
    static std::u16string Wiederhole(std::u16string_view text, size_t anzahl) {
        std::u16string ergebnis;
        for (size_t i = std::min(anzahl, MaxTiefe); i > 0; i--)
            ergebnis += text;
        return ergebnis;
    }
    static std::u16string Abstand(size_t von, size_t bis) {
        return std::u16string(std::min(bis - std::min(von, bis), MaxAusrichtung), u' ');
    }
    static void Setze(Zeile& zeile, std::u16string einzug, std::u16string basis) {
        zeile.Neu = std::move(einzug);
        zeile.Basis = std::move(basis);
    }

    /// The lines that begin in the piece belong to it, with the break before them.
    void Behalte(const Stueck& stueck) {
        for (size_t i = jetzt_ + 1; i < zeilen_.size() && zeilen_[i].Anfang < stueck.Ende(); i++)
            zeilen_[i - 1].Kuerzbar = false;
    }

    void BeginneTag(const Stueck& stueck, Zeile& zeile, bool erstes) {
        endTag_ = stueck.Art == StueckArt::EndTagAuf;
        // Lowered before the indentation is set, so that an end tag stands under its start tag. At
        // 0 the unsigned depth would wrap around.
        tiefe_ -= endTag_ && tiefe_ > 0;
        if (erstes)
            Setze(zeile, Tiefe(), Tiefe());
        basis_ = zeile.Basis;
        // A tag can begin in the middle of a line. With two blanks per level, "Zeilen <Bold A='1'"
        // at depth 2 has a basis of 4, the tag is 7 behind the first character and A is 6 behind
        // the tag, so an attribute on the next line gets 17 blanks.
        attributBasis_ = erstes ? basis_ : basis_ + Abstand(zeile.Erstes, stueck.Anfang);
        attribute_.reset();
        imTag_ = true;
        tagZeile_ = jetzt_;
        tagAnfang_ = stueck.Anfang;
    }

    void NimmTagteil(const Stueck& stueck, Zeile& zeile, bool erstes) {
        // The first attribute says where the others stand.
        if (stueck.Art == StueckArt::AttributName && !attribute_)
            attribute_ =
                attributBasis_ + (tagZeile_ == jetzt_ ? Abstand(tagAnfang_, stueck.Anfang) : einheit_);
        // The basis stays that of the tag's own line, so a tag that opens later on this line
        // doesn't inherit the aligned column.
        if (erstes)
            Setze(zeile, attribute_.value_or(attributBasis_ + einheit_), basis_);
        if (stueck.Art == StueckArt::Wert)
            Behalte(stueck);
    }

    std::vector<Zeile> zeilen_;
    const std::u16string einheit_;
    size_t jetzt_ = 0, tiefe_ = 0;

    bool imTag_ = false, endTag_ = false;
    size_t tagZeile_ = 0, tagAnfang_ = 0;
    std::u16string basis_, attributBasis_;
    std::optional<std::u16string> attribute_;
};

} // namespace

std::vector<Lsp::TextEdit> Formatierer::Formatiere(const Schnappschuss& stand,
                                                   Lsp::FormattingOptions optionen,
                                                   const CancellationToken& abbruch) {
    const std::u16string_view text = stand.Text;
    if (!LarixLeser::Lies(u"Format.larix", stand.Text).Wurzel)
        return {};
    const auto breite = static_cast<size_t>(std::clamp(optionen.TabSize, 1, 16));
    Einrueckung einrueckung(text, optionen.InsertSpaces ? std::u16string(breite, u' ') : u"\t");
    for (const Stueck& stueck : stand.Stuecke()) {
        abbruch.Pruefe();
        einrueckung.Nimm(stueck);
    }

    std::vector<Lsp::TextEdit> edits;
    const auto neu = [&](size_t von, size_t bis, std::u16string einzug) {
        edits.push_back({stand.Bereich(von, bis), std::move(einzug)});
    };
    size_t frei = 4 * text.size() + 4096; // deep nesting can't make a small file huge
    for (const Zeile& zeile : einrueckung.Zeilen()) {
        abbruch.Pruefe();
        const std::u16string_view einzug = text.substr(zeile.Anfang, zeile.Erstes - zeile.Anfang);
        // Blank lines lose their blanks instead of being indented, unless their break lies in a
        // piece that is kept.
        if (zeile.Erstes == zeile.Ende) {
            if (!einzug.empty() && zeile.Kuerzbar)
                neu(zeile.Anfang, zeile.Ende, {});
            continue;
        }
        if (zeile.Neu && *zeile.Neu != einzug) {
            // Gives up on the whole document, as half of the edits would leave it indented
            // unevenly.
            if (zeile.Neu->size() > frei)
                return {};
            frei -= zeile.Neu->size();
            neu(zeile.Anfang, zeile.Erstes, *zeile.Neu);
        }
        size_t ende = zeile.Ende;
        // Needs no bound, since the line holds a character that is no blank.
        while (IstLeer(text[ende - 1]))
            ende--;
        if (ende < zeile.Ende && zeile.Kuerzbar)
            neu(ende, zeile.Ende, {});
    }
    return edits;
}

} // namespace Tervan::UI::Larix::Sprachserver
