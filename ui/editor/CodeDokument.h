#pragma once

#include "basis/objekte/Ereignis.h"
#include "global/sprachen/CodeErsetzung.h"
#include "global/sprachen/CodeHervorhebung.h"
#include "global/sprachen/CodeStellen.h"
#include "ui/text/TextPuffer.h"

#include <deque>
#include <map>

namespace Tervan::UI::Controls {

using Global::Sprachen::CodeAbschnitt;
using Global::Sprachen::CodeAenderung;
using Global::Sprachen::CodeArt;
using Global::Sprachen::CodeErsetzung;
using Global::Sprachen::CodeFarbAbschnitt;
using Global::Sprachen::CodeStellen;
using Global::Sprachen::ICodeSprache;
using Global::Sprachen::Textstelle;

class CodeDokument;

/// What becomes of the numbers of lines, one place after the other.
struct CodeZeilenVerschiebung {
    struct Stelle {
        /// From here on, lines have other numbers.
        int32_t AbZeile;
        int32_t Delta;
        /// Or else the lines from `AbZeile` to `Mitte` and those from there to `Bis` have changed places.
        int32_t Mitte = 0, Bis = 0;
        /// -1 for a line that is gone.
        int32_t Neue(int32_t zeile) const;
        Stelle Umkehrung() const;
    };
    std::vector<Stelle> Stellen;
    /// The step of the log that this belongs to, see TextPuffer::LaufenderSchritt.
    int32_t Schritt = 0;
    /// What that had done before: deleting goes on in the same one.
    std::vector<Stelle> Fruehere = {};

    bool Bewegt() const { return !Stellen.empty(); }
    /// -1 for a line that is gone.
    int32_t Neue(int32_t zeile) const;
    /// What the line's number was when the step began.
    int32_t Anfaengliche(int32_t zeile) const;
};

/// The text behind a code editor, by offsets and by lines. Editors, language services and whoever else works
/// on it share it and follow its changes. Lines and offsets beyond the ends count as the ends.
class CodeDokument final : public Objekt, public Global::Sprachen::ICodeZeilen {
    TERVAN_KLASSE(CodeDokument, Objekt, u"Tervan.UI.Controls")

public:
    explicit CodeDokument(std::u16string_view text = {});

    /// Holds the text, its selection and what can be taken back. Whoever changes it, the lines follow.
    TextPuffer& Puffer() { return puffer_; }
    const TextPuffer& Puffer() const { return puffer_; }
    int32_t Laenge() const { return puffer_.Laenge(); }
    std::u16string Text() const { return puffer_.ToString(); }
    std::u16string Text(int32_t von, int32_t bis) const;
    /// A new text, with nothing to take back.
    void SetText(std::u16string_view text);
    /// What ends the lines that an editor adds: the most frequent break of the text that was set last.
    const std::u16string& Zeilenumbruch() const { return umbruch_; }
    /// With these line breaks.
    std::u16string Angeglichen(std::u16string_view text) const;

    /// Raised before others replace parts of the text. Who is still putting some together inserts it first,
    /// so that all can be taken back.
    Ereignis<> Davor;
    /// Raised within each change, when the lines are up to date. For those who keep account of the text;
    /// handlers must not change it.
    Ereignis<const CodeAenderung&> Geaendert;
    /// In there: where the text has changed within that change, and what has become of the lines.
    const CodeStellen& Stellen() const { return stellen_; }
    const CodeZeilenVerschiebung& Verschiebung() const { return verschiebung_; }
    /// Raised when all of those are up to date. Here the text may be changed: everybody hears of that, too,
    /// but after this change.
    Ereignis<const CodeZeilenVerschiebung&> Danach;
    /// An editor has selected something else. For the others that show the text.
    Ereignis<> AuswahlGeaendert;

    // Lines -------------------------------------------------------------------------------

    int32_t Zeilenzahl() const override { return tafel_.Zeilenzahl(); }
    /// Without its break. Holds until the next change, and until another line is read.
    std::u16string_view Zeile(int32_t zeile) const override;
    int32_t Anfang(int32_t zeile) const override { return tafel_.Anfang(zeile); }
    /// In front of the break.
    int32_t ZeilenEnde(int32_t zeile) const;
    int32_t ZeileVon(int32_t ort) const { return tafel_.ZeileVon(ort); }
    /// Within a break: the end of its line.
    Textstelle Position(int32_t ort) const;
    int32_t Index(Textstelle stelle) const;
    /// Columns on the screen, where tabs reach to the next multiple of `tabweite`.
    int32_t SichtSpalte(int32_t zeile, int32_t spalte, int32_t tabweite) const;
    int32_t ZeichenBeiSichtSpalte(int32_t zeile, int32_t sichtSpalte, int32_t tabweite) const;

    // Changes -----------------------------------------------------------------------------

    /// The selection ends up behind the new text. False when there is nothing to do.
    bool Ersetze(int32_t von, int32_t bis, std::u16string_view neu, AenderungsArt art);
    /// The same where only some parts of that differ.
    bool Ersetze(int32_t von, int32_t bis, std::u16string_view neu, CodeStellen stellen);
    /// All at once, in offsets of the old text, as one step to take back. The selection stays where it was in
    /// the text. False, and nothing has changed, when they overlap or don't fit.
    bool ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen);
    /// Another version of the text, as other programs have written it. Only what differs is replaced, so the
    /// selection stays where it was in the text.
    void GleicheAn(std::u16string_view neu);

protected:
    void Aufbau() override;

private:
    void VorTausch(int32_t von, int32_t bis, std::u16string_view neu);
    void Getauscht(int32_t von, int32_t altLaenge, int32_t neuLaenge);
    CodeAenderung FuehreZeilenNach(int32_t von, int32_t altLaenge, int32_t neuLaenge);
    std::vector<CodeErsetzung> Verfeinert(std::vector<CodeErsetzung> ersetzungen) const;
    void FindeStellen(int32_t von, int32_t bis, size_t neuLaenge);
    void VerschiebeZeilen(const CodeAenderung& aenderung);
    void MerkeSpur(const CodeAenderung& aenderung);
    int32_t Textanfang(int32_t zeile) const;
    void Melde(const CodeZeilenVerschiebung& verschiebung);

    TextPuffer puffer_;
    Global::Sprachen::Zeilentafel tafel_;
    std::u16string umbruch_;

    CodeStellen naechste_; // of the change that is about to begin
    // Of the running one.
    std::u16string_view neu_;
    CodeStellen stellen_;
    struct Altzeilen {
        int32_t Erste, Letzte;
        /// Of these lines, only what the last one says is left.
        bool BleibtLetzte;
    };
    std::vector<Altzeilen> altzeilen_; // for each place
    std::optional<CodeZeilenVerschiebung::Stelle> umstellung_;
    CodeZeilenVerschiebung verschiebung_;
    /// What steps have done, by their numbers: it is the same again, or the reverse, when they are done again
    /// or taken back.
    struct Schrittspur {
        CodeStellen Stellen; // where they aren't just the change
        std::vector<CodeZeilenVerschiebung::Stelle> Zeilen;
        size_t Umfang() const { return 1 + Stellen.size() + Zeilen.size(); }
    };
    std::map<int32_t, Schrittspur> spuren_;
    size_t spurenumfang_ = 0;
    std::deque<CodeZeilenVerschiebung> ungemeldete_;
    bool meldet_ = false;
    mutable Zeichenfeld ablage_; // of a line that lies in two blocks
};

} // namespace Tervan::UI::Controls
