#pragma once

#include "basis/text/Text.h"

#include <cstdint>
#include <memory>

namespace Tervan {

class Ausdruckwerk;
class Ausdruckgang;

/// One hit of a regular expression. It points into the searched text and is good as long as that is.
class Treffer {
public:
    size_t Anfang() const { return stellen_[0].Anfang; }
    size_t Ende() const { return stellen_[0].Ende; }
    size_t Laenge() const { return Ende() - Anfang(); }

    /// What a group caught; nothing when it took no part or there is none of this number or name.
    std::optional<std::u16string_view> Gruppe(size_t nummer) const;
    std::optional<std::u16string_view> Gruppe(std::u16string_view name) const;

    /// The template with $1 and ${name} filled in; $$ is a dollar. What names no group stays as it stands.
    std::u16string Ersatz(std::u16string_view vorlage) const;

private:
    friend class Suchlauf;
    friend class Ausdruckgang;
    struct Stelle {
        size_t Anfang = std::u16string_view::npos, Ende = 0;
    };
    std::shared_ptr<const Ausdruckwerk> werk_;
    std::u16string_view text_;
    std::vector<Stelle> stellen_; // the whole hit, then the groups
};

/// A regular expression over UTF-16 text. Pattern and text may be a stranger's: neither time nor memory nor
/// stack run away. Copies share everything, and any thread may search.
///
/// The dialect is Perl's with (?<name>…) for named groups. Look-behind and \b see the text before the start
/// of a search, too.
class Ausdruck {
public:
    struct Regeln {
        bool GrossKleinEgal = false;
        bool Mehrzeilig = false; // ^ and $ also hold at line breaks, be they LF, CR LF or CR
        /// For single lines: without back references and look-around, but the time grows with the text alone.
        bool Linear = false;
        /// How many milliseconds a search may take, and a little more for long texts.
        int64_t Frist = 250;
    };

    /// Nothing when the pattern is no expression; `grund` then says why, as a part of a sentence.
    static std::optional<Ausdruck> Baue(std::u16string_view muster, const Regeln& regeln,
                                        std::u16string* grund = nullptr);

    /// The first hit at or behind `ab`. Throws TimeoutException when time or memory is used up.
    std::optional<Treffer> Finde(std::u16string_view text, size_t ab = 0) const;

private:
    friend class Suchlauf;
    explicit Ausdruck(std::shared_ptr<const Ausdruckwerk> werk) : werk_(std::move(werk)) {}
    std::shared_ptr<const Ausdruckwerk> werk_;
};

/// Walks through all hits of a text under one time limit:
///
///     Suchlauf lauf(ausdruck, text);
///     while (auto* treffer = lauf.Weiter()) …
class Suchlauf {
public:
    Suchlauf(const Ausdruck& ausdruck, std::u16string_view text, size_t ab = 0);
    ~Suchlauf();

    /// The next hit, also an empty one, or null at the end; good until the next call. Throws as Finde does.
    const Treffer* Weiter();

private:
    friend class Ausdruck;
    std::unique_ptr<Ausdruckgang> gang_;
    Treffer treffer_;
    size_t ab_;
};

} // namespace Tervan
