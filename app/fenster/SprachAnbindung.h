#pragma once

#include "app/kern/SprachDienste.h"
#include "ui/core/Dispatcher.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::Studio::App {

/// Connects the text of an editor with the language server of its language, which hears of every change and
/// gives colours, findings, completions, signatures and explanations.
class SprachAnbindung final : public Objekt,
                              public Global::Sprachen::ICodeVorschlaege,
                              public Global::Sprachen::ICodeParameterhilfe,
                              public UI::Controls::ICodeKurzinfo {
public:
    SprachAnbindung(UI::Controls::CodeEditor& editor, std::u16string_view pfad, const SprachBeitrag& sprache,
                    Ref<SprachDienste> dienste, Ref<DiagnosenSammlung> diagnosen,
                    Baudaten::Umfeld umfeld = {});

    /// Null while no server answers or may hear of the document, and once that has closed.
    Ref<LspKunde> Kunde() const {
        return beendet_ || !BrauchtOrdner().empty() ? nullptr : dienste_->Kunde(Sprache());
    }
    /// The folder that has to be open, or trusted, before the server may hear of the document; mostly empty.
    std::u16string BrauchtOrdner() const {
        const auto kunde = dienste_->Kunde(Sprache());
        return kunde ? kunde->LiestFremdes(*lsp_) : std::u16string();
    }
    /// What lies above the file now; to be called before the server hears of another text. True when that
    /// changes whether it may hear of any.
    bool SetzeUmfeld(Baudaten::Umfeld umfeld);
    const std::u16string& Sprache() const { return lsp_->Sprache; }
    const std::u16string& Uri() const { return lsp_->Uri; }
    int32_t Version() const { return lsp_->Version(); }
    /// Tells the server all that has changed.
    void Sende() { dienste_->Aendere(lsp_); }
    void Gespeichert();
    /// The document has closed.
    void Dispose();

    /// The colours that an extension declares; null if it doesn't.
    static Ref<Global::Sprachen::ICodeSprache> Hervorhebung(const SprachBeitrag& sprache);

    // For the editor -----------------------------------------------------------------------

    using Vorschlagsliste = std::vector<Global::Sprachen::CodeVorschlag>;
    using Signaturhilfe = std::optional<Global::Sprachen::CodeSignaturHilfe>;

    bool IstAusloeser(char16_t zeichen) const override;
    void Vorschlaege(std::u16string_view, size_t, Vorschlagsliste&) const override {}
    Aufgabe<Global::Sprachen::Vorschlagsantwort>
    VorschlaegeAsync(std::u16string_view text, size_t ort, bool weiter, CancellationToken abbruch) override;
    void Signaturen(std::u16string_view, std::vector<Global::Sprachen::CodeSignatur>&) const override {}
    Aufgabe<Signaturhilfe> SignaturenAsync(std::u16string_view text, size_t ort, std::u16string_view name,
                                           CancellationToken abbruch) override;
    Aufgabe<std::u16string> KurzinfoAsync(UI::Controls::CodeDokument& dokument, int32_t ort,
                                          CancellationToken abbruch) override;

protected:
    void Aufbau() override;

private:
    using Position = Global::Lsp::Position;

    void TextGeaendert(const UI::Controls::CodeAenderung& aenderung);
    void DiagnosenGeaendert(const std::u16string& uri);
    void ZustandGeaendert(const std::u16string& sprache, const std::u16string& zustand,
                          const std::optional<std::u16string>& grund);
    void Auf(void (SprachAnbindung::*schritt)());
    void ZeigeDiagnosen();
    void HoleFarben();
    Aufgabe<> SendeNach(int32_t generation);
    Aufgabe<> HoleFarbenNach(int32_t generation);
    Position Stelle(size_t ort) const;
    std::vector<Global::Sprachen::CodeErsetzung> Zusaetze(const Global::Lsp::CompletionItem& item,
                                                          int32_t zeile) const;

    const Schwach<UI::Controls::CodeEditor> editor_; // which holds this
    const Ref<UI::Controls::CodeDokument> text_;
    const Ref<LspDokument> lsp_;
    const Ref<SprachDienste> dienste_;
    const Ref<DiagnosenSammlung> diagnosen_;
    const Ref<UI::Dispatcher> dispatcher_{UI::Dispatcher::Aktuell()};
    int32_t sendungen_ = 0, farbfragen_ = 0; // only the last one planned takes place
    CancellationTokenSource farbabbruch_;
    bool beendet_ = false;
    std::atomic<bool> zeigtBald_ = false; // findings
};

} // namespace Tervan::Studio::App
