#pragma once

#include "ui/text/TextPuffer.h"

namespace Tervan::UI::Controls {

/// Text that an input method is putting together, in place of the selection. What it does to the buffer
/// leaves no trace in what can be taken back: at the end the old text stands again, and whoever wants the new
/// one inserts it as a change of its own.
class TextKomposition {
public:
    explicit TextKomposition(TextPuffer& puffer) : puffer_(puffer) {}

    /// Not any more once somebody else has changed the text.
    bool Laeuft() const { return version_ == puffer_.Version(); }
    /// Within its own changes of the text.
    bool Schreibt() const { return schreibt_; }
    /// Where its text stands; empty while there is none.
    Textbereich Bereich() const { return Laeuft() ? bereich_ : Textbereich(); }

    void Beginne();
    void Aendere(std::u16string_view text, int32_t cursor);
    /// Brings back the old text and its selection. Returns what was put together.
    std::u16string Beende();
    void Vergiss();

private:
    int32_t Schreibe(std::u16string_view text, Schrittlauf lauf);

    TextPuffer& puffer_;
    int64_t version_ = -1; // of the buffer with the text as it was last put together
    Textbereich bereich_;
    int32_t anker_ = 0, caret_ = 0;
    Zeichenfeld ersetzt_;
    bool schreibt_ = false;
};

} // namespace Tervan::UI::Controls
