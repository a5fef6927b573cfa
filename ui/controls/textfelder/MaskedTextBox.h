#pragma once

#include "ui/controls/textfelder/Maske.h"
#include "ui/controls/textfelder/TextBox.h"

namespace Tervan::UI::Controls {

enum class InsertKeyMode : uint8_t { Default, Insert, Overwrite };
TERVAN_AUFZAEHLUNG(InsertKeyMode, Default, Insert, Overwrite)

/// What of the mask stands in a text.
enum class MaskFormat : uint8_t {
    ExcludePromptAndLiterals,
    IncludePrompt,
    IncludeLiterals,
    IncludePromptAndLiterals,
};
TERVAN_AUFZAEHLUNG(MaskFormat, ExcludePromptAndLiterals, IncludePrompt, IncludeLiterals,
                   IncludePromptAndLiterals)

struct MaskInputRejectedEventArgs {
    int32_t Position;
    Maskenhinweis RejectionHint;
};

/// A field for text of a fixed form, such as a date; `Maske` tells the language of
/// masks. Without a mask it is a plain TextBox.
class MaskedTextBox : public TextBox {
    TERVAN_KLASSE(MaskedTextBox, TextBox, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Mask=\"00.00.0000\"")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Mask)
    /// Stands in empty places.
    TERVAN_EIGENSCHAFT(char16_t, PromptChar)
    TERVAN_EIGENSCHAFT(bool, HidePromptOnLeave)
    TERVAN_EIGENSCHAFT(bool, AllowPromptAsInput)
    TERVAN_EIGENSCHAFT(bool, AsciiOnly)
    TERVAN_EIGENSCHAFT(bool, SkipLiterals)
    TERVAN_EIGENSCHAFT(bool, ResetOnPrompt)
    TERVAN_EIGENSCHAFT(bool, ResetOnSpace)
    /// Of a pasted text all or nothing is taken.
    TERVAN_EIGENSCHAFT(bool, RejectInputOnFirstFailure)
    TERVAN_EIGENSCHAFT(Controls::InsertKeyMode, InsertKeyMode)
    /// What Text has, and what goes to the clipboard.
    TERVAN_EIGENSCHAFT(MaskFormat, TextMaskFormat)
    TERVAN_EIGENSCHAFT(MaskFormat, CutCopyMaskFormat)
    /// The name of one; empty for what is the same everywhere.
    TERVAN_EIGENSCHAFT(std::u16string, Kultur)

    Ereignis<MaskedTextBox&, const MaskInputRejectedEventArgs&> MaskInputRejected;
    Ereignis<MaskedTextBox&> MaskChanged, IsOverwriteModeChanged;

    bool IsOverwriteMode() const;

protected:
    std::u16string_view Wert() const override { return maske_ ? wert_ : TextBox::Wert(); }
    void UebernimmText(std::u16string_view text) override;
    bool PruefeAenderung(const Textaenderung& aenderung) override;
    std::u16string KopierText(int32_t von, int32_t bis) const override;
    bool ProtokollErlaubt() const override { return !maske_; }
    bool ImeErlaubt() const override { return !maske_ && TextBox::ImeErlaubt(); }
    bool HatGedaempfte() const override { return maske_.has_value(); }
    bool IstGedaempft(int32_t index) const override;

private:
    static void RichteKlasseEin();
    void MaskeGeaendert();
    void Baue();
    void UebernimmRegeln();
    void EinfuegemodusGeaendert(Controls::InsertKeyMode alt, Controls::InsertKeyMode neu);
    void FormatGeaendert() { Zeige(Puffer().Caret()); }
    bool ZeigtPlatzhalter() const { return !HidePromptOnLeave() || IsFocused(); }
    void Zeige(int32_t caret);

    void Tippe(char16_t zeichen);
    void Loesche(bool rueckwaerts, bool wort);
    void FuegeEin(std::u16string_view text, int32_t von, int32_t laenge);
    void Weise(const Maske::Ergebnis& ergebnis);

    void BeiEinfuegetaste(Eingabe::KeyEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);

    std::optional<Maske> maske_;
    std::u16string wert_;        // of Text, while there is a mask
    bool ueberschreibt_ = false; // by the Insert key
    int umbauten_ = 0;           // so that a change notices when a handler has set another mask
};

} // namespace Tervan::UI::Controls
