#pragma once

#include "larix/server/XmlZerleger.h"

#include <optional>
#include <span>
#include <unordered_map>

/// Where the cursor is in a text that is seldom well-formed while somebody types. Everything here holds parts
/// of that text.
namespace Tervan::UI::Larix::Sprachserver {

struct TagAttribut {
    std::u16string_view Name; // with its prefix
    size_t NameAnfang = 0;
    std::u16string_view Wert; // without quotes
    std::optional<size_t> WertAnfang;
    bool Vollstaendig = false; // the value has both quotes
    bool operator==(const TagAttribut&) const = default;
};

struct Tag {
    std::u16string_view Name;
    std::vector<TagAttribut> Attribute;
    size_t Anfang = 0;     // of the "<"
    size_t NameAnfang = 0; // or where a name would begin
    std::optional<size_t> Ende;
    bool Leer = false; // "/>"

    const TagAttribut* Attribut(std::u16string_view name) const;
    std::u16string_view LokalerName() const { return Name.substr(Name.find(u':') + 1); }
};

/// Tags that are open, the innermost last.
class Tagstapel {
public:
    void Oeffne(Tag tag) {
        anzahl_[tag.Name]++;
        tags_.push_back(std::move(tag));
    }
    Tag Schliesse() {
        Tag tag = std::move(tags_.back());
        tags_.pop_back();
        anzahl_[tag.Name]--;
        return tag;
    }
    /// Asked by every end tag, also where thousands are open.
    bool Hat(std::u16string_view name) const {
        const auto anzahl = anzahl_.find(name);
        return anzahl != anzahl_.end() && anzahl->second > 0;
    }
    bool IstLeer() const { return tags_.empty(); }
    const Tag& Letzter() const { return tags_.back(); }

private:
    std::vector<Tag> tags_;
    std::unordered_map<std::u16string_view, size_t> anzahl_;
};

enum class KontextArt : int32_t {
    Keine, // nothing can be offered, as in comments
    Inhalt,
    Starttag, // on the name
    Endtag,
    Attributstelle, // on a name, or where one can begin
    Attributwert,
};

struct Kontext {
    KontextArt Art = KontextArt::Inhalt;
    size_t Anfang = 0;           // of the word under the cursor
    std::u16string_view Getippt; // from there to the cursor
    std::optional<Sprachserver::Tag> Tag;
    std::optional<TagAttribut> Attribut;
    std::vector<Sprachserver::Tag> Offen; // the elements around, outermost first

    const Sprachserver::Tag* Eltern() const { return Offen.empty() ? nullptr : &Offen.back(); }

    using Praefix = std::pair<std::u16string_view, std::u16string_view>; // with its namespace
    std::optional<std::u16string_view> Namensraum(std::u16string_view praefix) const;
    /// All that are in scope, inner ones first.
    std::vector<Praefix> Namensraeume() const;
};

class Kontextleser {
public:
    static Kontext Lies(std::u16string_view text, std::span<const Stueck> stuecke, size_t offset);
    /// The tag that begins with this piece; `index` moves behind it.
    static Tag LiesTag(std::u16string_view text, std::span<const Stueck> stuecke, size_t& index);
};

} // namespace Tervan::UI::Larix::Sprachserver
