/*
 * Scores how well a few typed letters fit a text. The constructor stores the text in small letters
 * together with the beginnings of its words, and Muster brings the typed letters into the same
 * form. Bewerte first lets Enthaelt turn away texts without the letters, then fills a table with a
 * row for each letter and a column for each place, and walks back through it for the places.
 */
#include "ui/controls/palette/Suchtext.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

namespace Tervan::UI::Controls {

namespace {

/// Letters next to each other earn at least this.
constexpr int Nachbar = 4;
constexpr int Buchstabe = 16, NachLuecke = 13;

bool BeginntWort(std::u16string_view text, size_t i) {
    if (i == 0 || !(IstBuchstabe(text[i - 1]) || IstZiffer(text[i - 1])))
        return true;
    return KategorieVon(text[i]) == Kategorie::Lu && KategorieVon(text[i - 1]) == Kategorie::Ll;
}

} // namespace

Suchtext::Suchtext(std::u16string_view text) {
    text = text.substr(0, 256);
    for (size_t i = 0; i < text.size(); i++) {
        klein_ += NachKlein(text[i]);
        // Asks the text as given, since klein_ no longer shows the capital that begins a word in
        // "DateiSpeichern".
        wortanfang_.push_back(BeginntWort(text, i));
    }
}

std::u16string Suchtext::Muster(std::u16string_view getippt) {
    // Cut before trimming, so blanks at the front count towards the 64.
    std::u16string muster(Trimme(getippt.substr(0, 64)));
    for (char16_t& c : muster)
        c = NachKlein(c);
    return muster;
}

bool Suchtext::Enthaelt(std::u16string_view muster) const {
    size_t i = 0;
    for (const char16_t c : klein_)
        if (i < muster.size() && c == muster[i])
            i++;
    return i == muster.size();
}

/// The best way to have found the pattern up to one of its letters, with that letter here.
struct Suchtext::Zelle {
    int Punkte = 0; // 0: it isn't here
    int Lauf = 0;   // what the beginning of the word gives to the letters that follow it
    int Vorher = -1;
};

int Suchtext::Bewerte(std::u16string_view muster, std::vector<int32_t>& stellen) const {
    stellen.clear();
    if (muster.empty())
        return 1;
    if (!Enthaelt(muster))
        return -1;
    const int m = int(muster.size()), n = int(klein_.size());
    thread_local std::vector<Zelle> tafel;
    tafel.assign(size_t(m) * n, {});
    // A late start costs one point from place 5 and two from place 10. At least 14 remain, so 0
    // can mean that the letter isn't here.
    for (int j = 0; j < n; j++)
        if (klein_[j] == muster[0])
            tafel[j] = {Buchstabe + Wort(j) - std::min(j, 10) / 5, Wort(j)};
    for (int i = 1; i < m; i++) {
        const Zelle* davor = &tafel[size_t(i - 1) * n];
        Zelle* hier = &tafel[size_t(i) * n];
        int beste = -1; // the best one that is no neighbour
        for (int j = i; j < n; j++) {
            // Place j - 2 joins only now, which keeps the direct neighbour out of beste. The
            // comparison is strict, so the earliest of equal places stays.
            if (j >= 2 && davor[j - 2].Punkte > (beste < 0 ? 0 : davor[beste].Punkte))
                beste = j - 2;
            if (klein_[j] != muster[i])
                continue;
            if (beste >= 0)
                hier[j] = {davor[beste].Punkte + NachLuecke + Wort(j), Wort(j), beste};
            if (const Zelle& nachbar = davor[j - 1]; nachbar.Punkte > 0) {
                const int lauf = std::max({nachbar.Lauf, Nachbar, Wort(j)});
                // On equal points the neighbour is taken: its run is never smaller than Wort(j),
                // so the next letter gets no less from it.
                if (nachbar.Punkte + Buchstabe + lauf >= hier[j].Punkte)
                    hier[j] = {nachbar.Punkte + Buchstabe + lauf, lauf, j - 1};
            }
        }
    }

    const Zelle* letzte = &tafel[size_t(m - 1) * n];
    int ende = 0;
    for (int j = 1; j < n; j++)
        if (letzte[j].Punkte > letzte[ende].Punkte)
            ende = j;
    stellen.resize(m);
    // The step to Vorher still uses the old i, so it must stay before i--.
    for (int i = m - 1, j = ende; i >= 0; j = tafel[size_t(i) * n + j].Vorher, i--)
        stellen[i] = j;
    return std::max(1, letzte[ende].Punkte);
}

} // namespace Tervan::UI::Controls
