/*
 * Turns the feature list of a font's layout table into sorted pairs of feature tag and lookup
 * number, which LookupsOf then searches. One constructor takes the features of the whole table
 * except those that only named languages or outdated scripts use; the other takes the default
 * language system of the first script it finds and falls back to the former if it finds none. Both
 * must leave lookups_ sorted, since the search is binary.
 */
#include "global/text/Featureliste.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "global/fonts/Arbeitsvorrat.h"

#include <algorithm>

namespace Tervan::Global::Text {

using BigEndian::U16;
using Fonts::Tag;

namespace {

/// Features that the language systems of a font may name together, and lookups that its features may.
constexpr size_t HoechstensNennungen = 1'000'000;

/// Fonts for India's scripts often bring two sets of rules, each under a name of its own: one for the
/// order in which old shapers handed over the glyphs, and one for the order in the text, as here.
constexpr struct {
    Tag Alt, Neu;
} Erneuert[] = {
    {"deva", "dev2"}, {"beng", "bng2"}, {"guru", "gur2"}, {"gujr", "gjr2"}, {"orya", "ory2"},
    {"taml", "tml2"}, {"telu", "tel2"}, {"knda", "knd2"}, {"mlym", "mlm2"}, {"mymr", "mym2"},
};

/// For each feature of the table whether it is only for named languages or outdated.
class Sprachfeatures {
public:
    Sprachfeatures(std::span<const uint8_t> daten, size_t skripte, size_t features)
        : daten_(daten), besondere_(features), allgemeine_(features) {
        // The list of scripts is only a hint: if it is damaged, all features count.
        if (!Sammler().Versuche([&] { Lies(skripte); }))
            besondere_.assign(features, false);
    }
    // A feature that is also named by a default language system or another general one stays in
    // use; one that no language system names is not special either.
    bool IstBesonders(size_t feature) const { return besondere_[feature] && !allgemeine_[feature]; }

private:
    void Lies(size_t skripte) {
        auto liste = Ausschnitt(daten_, skripte + 2, 6 * size_t{U16(daten_, skripte)});
        // All tags are gathered first, because whether a script is outdated depends on the whole
        // list and its newer tag may come later.
        std::vector<Tag> tags;
        for (size_t i = 0; i < liste.size(); i += 6)
            tags.push_back(Tag::AusBytes(liste.subspan(i).first<4>()));
        for (size_t i = 0; i < tags.size(); i++) {
            size_t skript = skripte + U16(liste, 6 * i + 4);
            size_t vorgabe = U16(daten_, skript);
            bool veraltet = IstVeraltet(tags[i], tags);
            if (vorgabe != 0)
                Merke(skript + vorgabe, veraltet ? besondere_ : allgemeine_);
            // The records of the named languages are 6 bytes long, tag before offset, so the
            // offsets lie at skript + 8, + 14 and so on. Without a default system their features
            // count as general, or the script would lose them altogether.
            for (size_t k = 0; k < U16(daten_, skript + 2); k++)
                Merke(skript + U16(daten_, skript + 8 + 6 * k),
                      veraltet || vorgabe != 0 ? besondere_ : allgemeine_);
        }
    }
    // An old tag is outdated only beside its successor: a font with deva alone keeps those rules,
    // one with deva and dev2 does not.
    static bool IstVeraltet(Tag tag, std::span<const Tag> vorhandene) {
        return std::any_of(std::begin(Erneuert), std::end(Erneuert), [&](auto& paar) {
            return paar.Alt == tag &&
                   std::find(vorhandene.begin(), vorhandene.end(), paar.Neu) != vorhandene.end();
        });
    }
    void Merke(size_t sprachsystem, std::vector<bool>& menge) {
        size_t anzahl = U16(daten_, sprachsystem + 4);
        // Many language systems may point to the same data, so the work is charged before the
        // loop; the 1 makes empty ones count too.
        vorrat_.Nimm(1 + anzahl);
        for (size_t i = 0; i < anzahl; i++)
            if (size_t feature = U16(daten_, sprachsystem + 6 + 2 * i); feature < menge.size())
                menge[feature] = true;
    }

    std::span<const uint8_t> daten_;
    std::vector<bool> besondere_, allgemeine_;
    Fonts::Arbeitsvorrat vorrat_{HoechstensNennungen};
};

} // namespace

Featureliste::Featureliste(std::span<const uint8_t> daten, size_t tabelle) {
    // Whatever was read before a fault stays.
    Sammler().Versuche([&] {
        size_t liste = tabelle + U16(daten, tabelle + 6);
        size_t anzahl = U16(daten, liste);
        Sprachfeatures sprachen(daten, tabelle + U16(daten, tabelle + 4), anzahl);
        Fonts::Arbeitsvorrat vorrat(HoechstensNennungen);
        for (size_t i = 0; i < anzahl; i++) {
            if (sprachen.IstBesonders(i))
                continue;
            auto satz = Ausschnitt(daten, liste + 2 + 6 * i, 6);
            size_t feature = liste + U16(satz, 4);
            size_t laenge = U16(daten, feature + 2);
            // Features may share one list of lookups: 65535 features with 65535 lookups each fit
            // into about half a megabyte but would yield over four billion pairs.
            vorrat.Nimm(1 + laenge);
            for (size_t k = 0; k < laenge; k++)
                lookups_.emplace_back(Tag::AusBytes(satz.first<4>()), U16(daten, feature + 4 + 2 * k));
        }
    });
    // Stands outside the attempt, so that a list cut short by a fault is sorted as well.
    std::sort(lookups_.begin(), lookups_.end());
}

Featureliste::Featureliste(std::span<const uint8_t> daten, size_t tabelle, std::span<const Tag> schriften) {
    for (Tag schrift : schriften) {
        bool gefunden = false;
        Sammler().Versuche([&] { gefunden = LiesSchrift(daten, tabelle, schrift); });
        if (!gefunden)
            continue;
        std::sort(lookups_.begin(), lookups_.end());
        // Set only when one of the wanted scripts was found, which tells this case from the
        // fallback.
        schrift_ = schrift;
        return;
    }
    *this = Featureliste(daten, tabelle);
}

bool Featureliste::LiesSchrift(std::span<const uint8_t> daten, size_t tabelle, Tag schrift) {
    size_t skripte = tabelle + U16(daten, tabelle + 4), features = tabelle + U16(daten, tabelle + 6);
    auto liste = Ausschnitt(daten, skripte + 2, 6 * size_t{U16(daten, skripte)});
    size_t i = 0;
    // The length is a multiple of 6, so i meets it exactly when no tag matches.
    while (i < liste.size() && Tag::AusBytes(liste.subspan(i).first<4>()) != schrift)
        i += 6;
    if (i == liste.size())
        return false;
    size_t skript = skripte + U16(liste, i + 4);
    size_t sprachsystem = U16(daten, skript);
    // The script exists but has no default system: it counts as found and adds no lookups, so the
    // caller does not fall back to the whole table.
    if (sprachsystem == 0)
        return true;
    sprachsystem += skript;
    Fonts::Arbeitsvorrat vorrat(HoechstensNennungen);
    for (size_t k = 0; k < U16(daten, sprachsystem + 4); k++) {
        size_t nummer = U16(daten, sprachsystem + 6 + 2 * k);
        // Checked before the record is read, as bytes behind the list could otherwise pass for a
        // record.
        if (nummer >= U16(daten, features))
            continue;
        auto satz = Ausschnitt(daten, features + 2 + 6 * nummer, 6);
        size_t feature = features + U16(satz, 4);
        size_t laenge = U16(daten, feature + 2);
        vorrat.Nimm(1 + laenge);
        for (size_t l = 0; l < laenge; l++)
            lookups_.emplace_back(Tag::AusBytes(satz.first<4>()), U16(daten, feature + 4 + 2 * l));
    }
    return true;
}

std::vector<uint16_t> Featureliste::LookupsOf(std::span<const Tag> features) const {
    std::vector<uint16_t> alle;
    for (auto feature : features) {
        // With 0, the smallest lookup number, the search lands on the first pair of the feature.
        auto stelle = std::lower_bound(lookups_.begin(), lookups_.end(), std::pair(feature, uint16_t{0}));
        for (; stelle != lookups_.end() && stelle->first == feature; ++stelle)
            alle.push_back(stelle->second);
    }
    // Lookups apply in the order of their numbers, not of the features asked for, and once even if
    // several features name them: 5 and 2 from one feature and 2 from another give 2, 5.
    std::sort(alle.begin(), alle.end());
    alle.erase(std::unique(alle.begin(), alle.end()), alle.end());
    return alle;
}

} // namespace Tervan::Global::Text
