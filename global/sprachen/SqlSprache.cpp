/*
 * Colours SQL line by line and supplies suggestions, parameter help and folding for four dialects.
 * Zerlege builds a short-lived Lauf for one line, which first goes on with what the line before
 * left open and then takes piece after piece. What reaches over a line's end travels in the
 * returned state, so lines have to be read in order, each with the state its predecessor gave. The
 * language objects don't change while reading; what grows behind them is the table of dollar-quote
 * tags, guarded by a mutex.
 */
#include "global/sprachen/SqlSprache.h"

#include "global/sprachen/Namensworte.h"
#include "global/sprachen/SqlFaltung.h"
#include "global/sprachen/SqlWoerter.h"
#include "global/sprachen/Zeilenleser.h"

#include <mutex>
#include <unordered_map>

namespace Tervan::Global::Sprachen {
namespace {

using namespace SqlWoerter;
using enum SqlDialekt;

// These values fill the low byte of the state. Nichts has to stay 0, because the empty pair that
// Anfang returns when nothing begins stands for it.
enum Offen : uint8_t {
    Nichts,
    Kommentar,
    Einfach, // '…'
    Doppelt, // "…"
    Dollar,  // $tag$…$tag$
    Eckig,   // […]
    Flucht,  // E'…' with backslashes
    Backtick // `…`
};

constexpr int Namenszeichen = Zeichen::Wort | Zeichen::Raute | Zeichen::Dollar;
// Caps the depth so that it fits above the low byte: 65,535 << 8 is 16,776,960, well within an
// int32_t.
constexpr int32_t HoechsteTiefe = 65'535;

// Keywords stand before functions and these before types: of equal words the first counts.
Wortliste Woerter(SqlDialekt dialekt) {
    // The value of SqlDialekt is the index into all three tables, so their order has to follow
    // that enum.
    constexpr std::u16string_view schluesselwoerter[] = {TSqlSchluesselwoerter, PostgreSqlSchluesselwoerter,
                                                         MySqlSchluesselwoerter, SqliteSchluesselwoerter};
    constexpr std::u16string_view funktionen[] = {TSqlFunktionen, PostgreSqlFunktionen, MySqlFunktionen,
                                                  SqliteFunktionen};
    constexpr std::u16string_view typen[] = {TSqlTypen, PostgreSqlTypen, MySqlTypen, u""};
    auto d = static_cast<size_t>(dialekt);
    return Wortliste({{GemeinsameSchluesselwoerter, CodeArt::Schluesselwort},
                      {schluesselwoerter[d], CodeArt::Schluesselwort},
                      {GemeinsameFunktionen, CodeArt::Funktion},
                      {funktionen[d], CodeArt::Funktion},
                      {GemeinsameTypen, CodeArt::Typ},
                      {typen[d], CodeArt::Typ}},
                     GrossKlein::Egal);
}

/// The tags of dollar quotes that have been met. A number never changes its tag, so a line with the same
/// state always reads the same.
class Marken {
public:
    // A known tag keeps its number, a new one gets the next index into texte_. At 4096 texts
    // nothing more is stored and a new tag gets 0, so the table stays bounded.
    static int32_t Nummer(std::u16string_view marke) {
        auto& marken = Alle();
        std::lock_guard sperre(marken.sperre_);
        auto bekannt = marken.nummern_.find(std::u16string(marke));
        if (bekannt != marken.nummern_.end())
            return bekannt->second;
        if (marken.texte_.size() >= 4096)
            return 0;
        auto nummer = static_cast<int32_t>(marken.texte_.size());
        marken.texte_.emplace_back(marke);
        marken.nummern_.emplace(marke, nummer);
        return nummer;
    }
    static std::u16string Text(int32_t nummer) {
        auto& marken = Alle();
        // The text is copied while the lock is held, since a later emplace_back may move the
        // strings.
        std::lock_guard sperre(marken.sperre_);
        auto n = static_cast<size_t>(nummer);
        return n < marken.texte_.size() ? marken.texte_[n] : u"";
    }

private:
    static Marken& Alle() {
        static auto& marken = *new Marken;
        return marken;
    }
    std::mutex sperre_;
    // Number 0 is taken from the start, here and in nummern_, and the two have to agree. Tags met
    // later count from 1.
    std::vector<std::u16string> texte_{u""};
    std::unordered_map<std::u16string, int32_t> nummern_{{u"", 0}};
};

class Lauf {
public:
    Lauf(SqlDialekt dialekt, const Wortliste& woerter, std::u16string_view zeile,
         std::vector<CodeAbschnitt>& abschnitte)
        : dialekt_(dialekt), woerter_(woerter), l_(zeile, abschnitte) {}

    int32_t Zerlege(int32_t zustand) {
        // An open construct goes on at column 0 before any new piece is looked for. Lies answers
        // with something open just when it reached the line's end, so the last answer is the state
        // of the whole line. An empty line hands an open comment or quote on unchanged.
        if (zustand != Nichts)
            zustand = Setzefort(zustand, 0);
        while (l_.Weiter())
            zustand = Lies();
        return zustand;
    }

private:
    int32_t Lies();
    void LiesRest();
    /// Takes an open construct, whose contents go on at `ab`, and answers what is open then.
    int32_t Setzefort(int32_t zustand, size_t ab);
    int32_t KommentarEnde(int32_t tiefe, size_t& ort) const;
    bool ZitatEnde(int32_t zustand, size_t& ort) const;
    bool DollarEnde(int32_t zustand, size_t& ort) const;

    /// The state that begins here and how many characters open it.
    std::pair<int32_t, size_t> Anfang() const;
    std::pair<int32_t, size_t> DollarAnfang() const;
    /// The end of a variable or parameter at `ort`, or `ort`.
    size_t VariableEnde(size_t ort) const;
    size_t Zahlende() const;
    size_t Operatorende() const;
    CodeArt Farbe(int32_t zustand) const;
    char16_t Bei(size_t ort) const { return ort < l_.Zeile().size() ? l_.Zeile()[ort] : u'\0'; }

    const SqlDialekt dialekt_;
    const Wortliste& woerter_;
    Zeilenleser l_;
};

int32_t Lauf::Lies() {
    if (l_.Steht(u"--") || (dialekt_ == MySql && l_[0] == u'#')) {
        l_.NimmRest(CodeArt::Kommentar);
        return Nichts;
    }
    // Has to come before LiesRest, which would read the N of N'…' or the E of E'…' as a word. A
    // count of 0 means that nothing begins here.
    if (auto [zustand, zeichen] = Anfang(); zeichen > 0)
        return Setzefort(zustand, l_.Ort() + zeichen);
    LiesRest();
    return Nichts;
}

/// What stays on its line.
void Lauf::LiesRest() {
    char16_t c = l_[0];
    // Variables and numbers are tried before operators, whose set also holds "@", "?", ":" and
    // ".". Thus ".5" is one number.
    if (size_t ende = VariableEnde(l_.Ort()); ende > l_.Ort()) {
        l_.Nimm(dialekt_ == TSql && l_[1] == u'@' ? CodeArt::Funktion : CodeArt::Variable, ende);
    } else if (Ist(c, Zeichen::Ziffer) || (c == u'.' && Ist(l_[1], Zeichen::Ziffer))) {
        l_.Nimm(CodeArt::Zahl, Zahlende());
    } else if (Ist(c, Zeichen::Buchstabe | Zeichen::Unterstrich | Zeichen::Raute)) {
        size_t ende = Laufende(l_.Zeile(), l_.Ort(), Namenszeichen);
        CodeArt art = woerter_.Art(l_.Zeile().substr(l_.Ort(), ende - l_.Ort()));
        l_.Nimm(art == CodeArt::Text ? CodeArt::Bezeichner : art, ende);
    } else if (size_t ende = Operatorende(); ende > l_.Ort()) {
        l_.Nimm(CodeArt::Operator, ende);
    } else {
        l_.Lasse();
    }
}

std::pair<int32_t, size_t> Lauf::Anfang() const {
    char16_t c = l_[0], gross = c & ~0x20;
    // A comment starts at depth 1, which makes the state 1 << 8 | 1 = 257.
    if (l_.Steht(u"/*"))
        return {1 << 8 | Kommentar, 2};
    if (c == u'\'')
        return {Einfach, 1};
    if (l_[1] == u'\'' && dialekt_ == TSql && gross == u'N')
        return {Einfach, 2};
    if (l_[1] == u'\'' && dialekt_ == PostgreSql && gross == u'E')
        return {Flucht, 2};
    if (c == u'"')
        return {Doppelt, 1};
    if (c == u'[' && dialekt_ == TSql)
        return {Eckig, 1};
    if (c == u'`' && dialekt_ == MySql)
        return {Backtick, 1};
    return c == u'$' && dialekt_ == PostgreSql ? DollarAnfang() : std::pair<int32_t, size_t>();
}

std::pair<int32_t, size_t> Lauf::DollarAnfang() const {
    // In "$1" the digit keeps ende at anfang, where no $ stands, so it is left to VariableEnde.
    // For "$tag$" at column 0, anfang is 1 and ende 4, so 5 characters open it; with tag number 1
    // the state is 1 << 8 | 4 = 260.
    size_t anfang = l_.Ort() + 1, ende = anfang;
    if (!Ist(Bei(anfang), Zeichen::Ziffer))
        ende = Laufende(l_.Zeile(), anfang, Zeichen::Wort);
    if (Bei(ende) != u'$')
        return {};
    return {Marken::Nummer(l_.Zeile().substr(anfang, ende - anfang)) << 8 | Dollar, ende + 1 - l_.Ort()};
}

int32_t Lauf::Setzefort(int32_t zustand, size_t ab) {
    int32_t offen = zustand & 0xFF;
    // The search starts behind the opening characters, so an opening quote can't pass for the
    // closing one. If no end is found, a quote's state comes back as it was, with its tag number.
    size_t ende = ab;
    if (offen == Kommentar)
        zustand = KommentarEnde(std::max(zustand >> 8, 1), ende);
    else if (offen == Dollar ? DollarEnde(zustand, ende) : ZitatEnde(zustand, ende))
        zustand = Nichts;
    l_.Nimm(Farbe(offen), ende);
    return zustand;
}

int32_t Lauf::KommentarEnde(int32_t tiefe, size_t& ort) const {
    bool geschachtelt = dialekt_ == TSql || dialekt_ == PostgreSql;
    while (ort < l_.Zeile().size()) {
        auto hier = l_.Zeile().substr(ort, 2);
        bool zu = hier == u"*/", auf = geschachtelt && hier == u"/*";
        ort += zu || auf ? 2 : 1;
        if (auf)
            tiefe = std::min(tiefe + 1, HoechsteTiefe);
        else if (zu && --tiefe == 0)
            return Nichts;
    }
    return tiefe << 8 | Kommentar;
}

/// A doubled closing mark stands for itself.
bool Lauf::ZitatEnde(int32_t zustand, size_t& ort) const {
    // The state is compared whole, so for these quotes nothing may stand above the low byte.
    char16_t schluss = zustand == Doppelt    ? u'"'
                       : zustand == Eckig    ? u']'
                       : zustand == Backtick ? u'`'
                                             : u'\'';
    bool flucht = zustand == Flucht || (dialekt_ == MySql && (zustand == Einfach || zustand == Doppelt));
    for (; ort < l_.Zeile().size(); ort++) {
        if (Bei(ort) == schluss && Bei(ort + 1) != schluss) {
            ort++;
            return true;
        }
        // Steps over the second character of a pair: in 'it''s' the two middle quotes pass
        // together, and \' doesn't close where backslashes count.
        if (Bei(ort) == schluss || (flucht && Bei(ort) == u'\\'))
            ort++;
    }
    // A backslash as the line's last character makes the loop overshoot by one.
    ort = l_.Zeile().size();
    return false;
}

bool Lauf::DollarEnde(int32_t zustand, size_t& ort) const {
    auto [ende, zu] = Lexerhilfe::BisEnde(l_.Zeile(), ort, u"$" + Marken::Text(zustand >> 8) + u"$");
    ort = ende;
    return zu;
}

CodeArt Lauf::Farbe(int32_t zustand) const {
    if (zustand == Kommentar)
        return CodeArt::Kommentar;
    bool name = zustand == Eckig || zustand == Backtick || (zustand == Doppelt && dialekt_ != MySql);
    return name ? CodeArt::Bezeichner : CodeArt::Zeichenkette;
}

// Answers ort itself when no variable stands there, as for an "@" with no name behind it. Both
// LiesRest and Operatorende rely on that.
size_t Lauf::VariableEnde(size_t ort) const {
    char16_t c = Bei(ort);
    if (c == u'@' && dialekt_ != PostgreSql) {
        size_t anfang = ort + (Bei(ort + 1) == u'@' ? 2 : 1),
               ende = Laufende(l_.Zeile(), anfang, Namenszeichen);
        return ende > anfang ? ende : ort;
    }
    if ((c == u'$' && dialekt_ == PostgreSql) || (c == u'?' && dialekt_ == Sqlite)) {
        size_t ende = Laufende(l_.Zeile(), ort + 1, Zeichen::Ziffer);
        // A lone "?" is a whole parameter, while "$" needs digits: "$1" ends at ort + 2, and "$"
        // alone gives ort.
        return ende > ort + 1 || c == u'?' ? ende : ort;
    }
    bool benannt = (c == u':' || c == u'$') && dialekt_ == Sqlite;
    if (benannt && Ist(Bei(ort + 1), Zeichen::Buchstabe | Zeichen::Unterstrich))
        return Laufende(l_.Zeile(), ort + 1, Namenszeichen);
    return ort;
}

size_t Lauf::Zahlende() const {
    size_t ort = l_.Ort();
    if (dialekt_ != PostgreSql && Bei(ort) == u'0' && (Bei(ort + 1) | 0x20) == u'x')
        return Laufende(l_.Zeile(), ort + 2, Zeichen::Hexziffer);
    ort = Laufende(l_.Zeile(), ort, Zeichen::Ziffer);
    if (Bei(ort) == u'.')
        ort = Laufende(l_.Zeile(), ort + 1, Zeichen::Ziffer);
    // "1.5e-3" is taken whole, as a digit follows the sign. In "1e" none follows, so the number
    // ends before the e, which is then read as a word.
    if ((Bei(ort) | 0x20) != u'e')
        return ort;
    size_t ziffern = ort + (Bei(ort + 1) == u'+' || Bei(ort + 1) == u'-' ? 2 : 1);
    return Ist(Bei(ziffern), Zeichen::Ziffer) ? Laufende(l_.Zeile(), ziffern, Zeichen::Ziffer) : ort;
}

/// Operators up to what is none: in "a=@b" the variable isn't one.
size_t Lauf::Operatorende() const {
    size_t ort = l_.Ort();
    for (; ort < l_.Zeile().size(); ort++) {
        auto hier = l_.Zeile().substr(ort, 2);
        bool kommentar = hier == u"--" || hier == u"/*";
        // At the first character no variable is looked for, as LiesRest has already ruled that
        // out.
        if (kommentar || std::u16string_view(u"!%&()*+,-./:;<=>?@^|~").find(hier[0]) == hier.npos ||
            (ort > l_.Ort() && VariableEnde(ort) > ort))
            break;
    }
    return ort;
}

} // namespace

// vorschlaege_ is made from woerter_, so woerter_ has to stay declared before it.
SqlSprache::SqlSprache(SqlDialekt dialekt)
    : dialekt_(dialekt), woerter_(Woerter(dialekt)), vorschlaege_(Vorschlagshilfe::Sortiert(woerter_)) {}

const Ref<SqlSprache>& SqlSprache::Gemeinsame(SqlDialekt dialekt) {
    // The order has to match SqlDialekt, whose value is the index. The first call builds all four,
    // and they are never destroyed.
    static const auto& sprachen = *new std::array{Neu<SqlSprache>(TSql), Neu<SqlSprache>(PostgreSql),
                                                  Neu<SqlSprache>(MySql), Neu<SqlSprache>(Sqlite)};
    return sprachen[static_cast<size_t>(dialekt)];
}

const Ref<SqlSprache>& SqlSprache::Fuer(std::u16string_view text) {
    constexpr size_t anfang = 1 << 16;
    bool mysql = false;
    // Read as T-SQL, a backtick gets no section, so it shows up in the gaps between sections,
    // whereas one in a string or comment lies inside a section and isn't searched for. The gaps
    // come out right because ort moves to each section's end, which needs sections ordered from
    // left to right.
    ZerlegeText(*Gemeinsame(TSql), text.substr(0, anfang), [&](size_t, auto zeile, auto& abschnitte) {
        size_t ort = 0; // strings and comments say nothing
        for (auto& a : abschnitte) {
            const size_t ab = static_cast<size_t>(a.Anfang), ende = ab + static_cast<size_t>(a.Laenge);
            mysql = mysql || zeile.substr(ort, ab - ort).find(u'`') != zeile.npos ||
                    (Gleich(zeile.substr(ab, ende - ab), u"ENGINE", GrossKlein::EgalAscii) &&
                     Lexerhilfe::Folgt(zeile, ende, u'='));
            ort = ende;
        }
        mysql = mysql || zeile.substr(ort).find(u'`') != zeile.npos;
    });
    return Gemeinsame(mysql ? MySql : TSql);
}

const Namensworte& SqlSprache::Namen() const {
    static const auto& worte = *new Namensworte{
        {}, {u"as", u"create table", u"create view", u"not exists", u"with"}, GrossKlein::Egal};
    return worte;
}

int32_t SqlSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                            std::vector<CodeAbschnitt>& abschnitte) const {
    return Lauf(dialekt_, woerter_, zeile, abschnitte).Zerlege(zustand);
}

void SqlSprache::Vorschlaege(std::u16string_view, size_t, std::vector<CodeVorschlag>& ziel) const {
    ziel.insert(ziel.end(), vorschlaege_.begin(), vorschlaege_.end());
}

// Entries have to look like name(a, b), with the bracket closing at the very end. For "left(s, n)"
// klammer is 4 and substr(5, 4) gives "s, n", which is split at the comma and trimmed. Each
// matching entry adds a signature of its own.
void SqlSprache::Signaturen(std::u16string_view funktion, std::vector<CodeSignatur>& ziel) const {
    constexpr std::span<const std::u16string_view> eigene[] = {TSqlSignaturen, PostgreSqlSignaturen,
                                                               MySqlSignaturen, SqliteSignaturen};
    for (auto tafel :
         {std::span<const std::u16string_view>(GemeinsameSignaturen), eigene[static_cast<size_t>(dialekt_)]})
        for (auto text : tafel) {
            size_t klammer = text.find(u'(');
            if (!Gleich(text.substr(0, klammer), funktion, GrossKlein::Egal))
                continue;
            CodeSignatur signatur{std::u16string(text.substr(0, klammer))};
            for (auto parameter : Teile(text.substr(klammer + 1, text.size() - klammer - 2), u','))
                signatur.Parameter.emplace_back(Trimme(parameter));
            ziel.push_back(std::move(signatur));
        }
}

void SqlSprache::Faltbereiche(std::u16string_view text, std::vector<CodeFaltbereich>& ziel) const {
    auto bereiche = SqlFaltbereiche(*this, text);
    ziel.insert(ziel.end(), bereiche.begin(), bereiche.end());
}

} // namespace Tervan::Global::Sprachen
