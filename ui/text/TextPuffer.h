#pragma once

#include "basis/objekte/Rueckruf.h"
#include "ui/text/Textbloecke.h"
#include "ui/text/Textprotokoll.h"
#include "ui/text/Wortgrenzen.h"

#include <string>

namespace Tervan::UI::Controls {

/// The text of a field or of the code editor, with its selection and what can be taken back. A change costs
/// what it changes, however long the text is. Places beyond the text count as its ends; none lies within a
/// surrogate pair. Views hold until the next change. Nothing of the text stays behind in freed memory.
class TextPuffer {
public:
    static constexpr int32_t HoechsteLaenge = 0x1000000;

    explicit TextPuffer(std::u16string_view text = {}) { SetzeText(text); }
    TextPuffer(const TextPuffer&) = delete;
    TextPuffer& operator=(const TextPuffer&) = delete;

    // Reading ----------------------------------------------------------------------------

    int32_t Laenge() const { return text_.Laenge(); }
    char16_t operator[](int32_t ort) const { return text_[ort]; }
    /// All of it. After a change of a text beyond 64 Ki this copies: read long ones by `Teil`.
    std::u16string_view Text() const { return text_.Text(); }
    std::u16string ToString() const { return std::u16string(Text()); }
    /// Only a line, say. Lies in `ablage` where the text's memory has a seam, which is seldom.
    std::u16string_view Teil(int32_t von, int32_t bis, Zeichenfeld& ablage) const;
    /// Counts the changes of the text.
    int64_t Version() const { return version_; }

    // Selection --------------------------------------------------------------------------

    int32_t Anker() const { return anker_; }
    int32_t Caret() const { return caret_; }
    int32_t AuswahlAnfang() const { return std::min(anker_, caret_); }
    int32_t AuswahlEnde() const { return std::max(anker_, caret_); }
    bool HatAuswahl() const { return anker_ != caret_; }
    /// Ends a run of typing or deleting, also where it changes nothing.
    void Waehle(int32_t anker, int32_t caret);

    // Places -----------------------------------------------------------------------------

    /// As in `Wortgrenzen`, without reading more of the text than matters.
    int32_t NaechsteGrenze(int32_t ort) const;
    int32_t VorigeGrenze(int32_t ort) const;
    int32_t NaechstesWort(int32_t ort) const;
    int32_t VorigesWort(int32_t ort) const;
    Textbereich WortBei(int32_t ort) const;
    /// LF and CR each end a line.
    int32_t ZeilenAnfang(int32_t ort) const;
    int32_t ZeilenEnde(int32_t ort) const;
    int32_t Ausgerichtet(int32_t ort) const;

    // Changes ----------------------------------------------------------------------------

    /// Start and end of what is about to go, and what comes in its place.
    Rueckruf<int32_t, int32_t, std::u16string_view> Davor;
    /// Start, removed length, inserted length: called within each change, before the selection follows.
    Rueckruf<int32_t, int32_t, int32_t> Geaendert;

    /// A new text, with nothing to take back. Only the highest length limits it, not `MaxLength`.
    void SetzeText(std::u16string_view text);
    void Leere() { SetzeText({}); }
    /// Replaces the selection. What has no room is cut off, by whole characters. False if nothing was to do.
    bool Ersetze(std::u16string_view text, AenderungsArt art) {
        return ErsetzeTeil(AuswahlAnfang(), AuswahlEnde(), text, art);
    }
    /// The same with any part of the text. When that is taken back, the selection is again what it is now.
    bool ErsetzeTeil(int32_t von, int32_t bis, std::u16string_view text, AenderungsArt art);
    /// For text under composition, which is to be restored before the next recorded change. Returns the
    /// inserted length.
    int32_t ErsetzeOhneProtokoll(int32_t von, int32_t bis, std::u16string_view text, Schrittlauf lauf);
    /// The selection, or else one character or word.
    bool LoescheRueckwaerts(bool wort);
    bool LoescheVorwaerts(bool wort);

    /// The part of a text that has room in place of so many units: whole characters only.
    std::u16string_view Passend(std::u16string_view text, int32_t ersetzt) const;
    /// 0 for none of its own.
    int32_t MaxLength() const { return hoechstens_; }
    void SetMaxLength(int32_t laenge) { hoechstens_ = std::clamp(laenge, 0, HoechsteLaenge); }

    // Undo -------------------------------------------------------------------------------

    bool Rueckgaengig();
    bool Wiederholen();
    /// So many of the recorded steps are done now, and can be taken back.
    int32_t Position() const { return protokoll_.Position(); }
    int32_t Schrittzahl() const { return protokoll_.Schrittzahl(); }
    /// Tells within a change to which of them it belongs. No two have the same number; 0 for a change that
    /// can't be taken back.
    int32_t LaufenderSchritt() const { return protokoll_.Letzter(); }
    /// And whether that is done, taken back or done again.
    Schrittlauf Lauf() const { return protokoll_.Lauf(); }
    /// The number of the step that would be taken back or done again next; 0 for none.
    int32_t NaechsterSchritt(Schrittlauf lauf) const { return protokoll_.Naechster(lauf); }
    bool IstGetan(int32_t schritt) const { return protokoll_.IstGetan(schritt); }
    /// 0 records nothing. A change of more units than the log may hold empties it.
    int32_t RueckgaengigGrenze() const { return protokoll_.Grenze(); }
    void SetRueckgaengigGrenze(int32_t schritte, size_t einheiten = Textprotokoll::Standardgroesse) {
        protokoll_.SetzeGrenze(schritte, einheiten);
    }
    /// The next change is a step of its own.
    void BeendeLauf() { protokoll_.Unterbrich(); }

private:
    template <typename Suche>
    Textbereich ImUmkreis(int32_t ort, Suche suche) const;
    void Aendere(int32_t von, int32_t bis, std::u16string_view neu, AenderungsArt art, bool rueckwaerts);
    void Tausche(int32_t von, int32_t bis, std::u16string_view neu);

    Textbloecke text_;
    Textprotokoll protokoll_;
    int32_t anker_ = 0, caret_ = 0;
    int32_t hoechstens_ = 0;
    int64_t version_ = 0;
    mutable int64_t graphemschritte_ = 0;
};

} // namespace Tervan::UI::Controls
