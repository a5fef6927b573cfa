#pragma once

#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/editor/CodeZeilenBild.h"
#include "ui/editor/Zeilenbreiten.h"
#include "ui/text/Schreibmarke.h"

#include <unordered_map>

namespace Tervan::UI::Controls {

class CodeEditor;
struct CodeBlock;
class CodeVerborgen;

/// What a code editor shows in its scroll viewer: the lines in view, beside them their numbers, and the
/// caret. It scrolls itself. Points are its own.
class CodeAnsicht final : public FrameworkElement, public Layout::IScrollInhalt {
    TERVAN_KLASSE(CodeAnsicht, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit CodeAnsicht(CodeEditor& editor) : editor_(&editor) {}
    /// The editor goes; what is left of the view shows nothing.
    void Trenne() { editor_ = nullptr; }

    // What has changed ----------------------------------------------------------------------

    /// Another document, font, language or tab size: everything is set anew.
    void AllesNeu();
    void TextGeaendert(const CodeAenderung& aenderung);
    /// While somebody types in a very long line, it keeps the colours that it had. This reads it again.
    void HoleNach();
    bool IstVorlaeufig() const { return vorlaeufig_ >= 0; }
    /// Selection, marks or folds.
    void Aktualisiere();
    void ZeigeCaret(bool sichtbar);

    // Places --------------------------------------------------------------------------------

    double Zeilenhoehe();
    double ZeilenY(int32_t zeile);
    /// Those of the last layout; null before.
    const std::shared_ptr<const Codefarben>& Farben() const { return farben_; }
    int32_t ErsteSichtbare() const { return erste_; }
    int32_t LetzteSichtbare() const { return letzte_; }
    /// Null while there is no font.
    Ref<CodeZeilenSatz> Satz(int32_t zeile);
    double ZeichenX(int32_t zeile, int32_t spalte);
    /// Without width behind the last one.
    Rect Zeichenplatz(int32_t zeile, int32_t spalte);
    /// Columns on the screen go on behind the end of a line.
    double XBeiSicht(int32_t zeile, int32_t sichtSpalte);
    Rect CaretRechteck();

    struct Treffer {
        int32_t Ort;          // the nearest place for the caret, or the character
        bool ImRand;          // left of the text
        bool Daneben = false; // behind the line, or beyond the first or last one
    };
    Treffer IndexBei(Point ort);
    Treffer ZeichenBei(Point ort);
    /// The line, and a column on the screen.
    Textstelle SpalteBei(Point ort);
    /// Whether the columns cover the point, also where the line is shorter.
    bool IstImBlock(Point ort, const CodeBlock& block);
    /// The line beside which the place for markers is; -1 elsewhere.
    int32_t MarkenrandBei(Point ort);
    /// The line whose sign is there; -1 without one.
    int32_t FaltmarkeBei(Point ort);

    /// Scrolls as little as needed, with some room around the place.
    void BringeInsBild(int32_t zeile, int32_t spalte);

    Size ExtentSize() const override { return ganz_; }
    Point Offset() const override { return offset_; }
    void SetOffset(Point offset) override;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& ziel) override;
    bool BleibtUngespiegelt() const override { return true; }
    UI::Eingabe::Cursor* StandardCursor() const override;

private:
    static void RichteKlasseEin();
    const CodeDokument& Dokument() const;
    const CodeVerborgen& Verborgen() const;
    int32_t Reihen() const;
    bool Miss();
    double Textanfang() const;
    Size Ganz() const;
    double Verdeckt(double breite) const;
    Point Erreichbar(Point ziel) const;
    Treffer Triff(Point ort, int32_t (CodeZeilenSatz::*spalteBei)(double x) const);
    /// -1 above the first row, `Reihen` below the last one.
    int32_t ReiheBei(double y);
    Ref<Media::TextLayout> Layout(const std::u16string& text);

    void OrdneReihen();
    CodeReihe Reihe(int32_t zeile);

    bool TippeInLange(const CodeAenderung& aenderung);

    struct Gesetzt {
        int32_t Zeile;
        int32_t Zustand; // of the highlighting before the line
        std::u16string Farben;
        Ref<CodeZeilenSatz> Satz;
    };

    CodeEditor* editor_; // which holds this
    std::shared_ptr<const Codeschrift> schrift_;
    std::shared_ptr<const Codefarben> farben_;
    double markenbreite_ = 0, faltbreite_ = 0, randbreite_ = 0; // of the gutter's parts, and all of it
    Zeilenbreiten breiten_;
    bool breitenGelten_ = false;

    std::vector<Gesetzt> saetze_; // by line
    int32_t vorlaeufig_ = -1;     // the line whose colours are to be read again; so are all below it
    std::unordered_map<std::u16string, Ref<Media::TextLayout>> kleine_;

    bool zeigerImRand_ = false; // the mouse, where nothing can be written

    std::vector<Ref<CodeZeilenBild>> bilder_;
    const Ref<Schreibmarke> strich_ = Neu<Schreibmarke>();
    int32_t erste_ = 0, letzte_ = 0;
    Size sicht_, ganz_;
    Point offset_;
};

} // namespace Tervan::UI::Controls
