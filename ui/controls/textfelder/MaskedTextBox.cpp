/*
 * Keeps what is typed in a `Maske` and shows it through the buffer of the text box. With a mask
 * set, `PruefeAenderung` carries out each change itself on the mask and answers false; without one
 * it answers true and leaves the text alone. After a successful change `Zeige` derives the value,
 * the display and the caret from the mask again, so these follow the mask and not the other way
 * round. Rejected characters are reported through `Weise`, whose handlers may set another mask;
 * `Baue` counts such rebuilds in `umbauten_`, and the loops over several characters stop when the
 * count has moved.
 */
#include "ui/controls/textfelder/MaskedTextBox.h"

#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::UI::Controls {

using enum Maskenhinweis;

namespace {

// An empty mask is valid and means none. The invariant culture is enough for the trial, since a
// mask fails for want of a place for input or for an unfinished escape, and neither depends on the
// culture. `Baue` relies on this check and uses the result of `Lies` without asking.
bool IstMaske(const std::u16string& maske) {
    constexpr size_t hoechstens = 256;
    return maske.empty() ||
           (maske.size() <= hoechstens && Maske::Lies(maske, Tervan::Kultur::Invariant(), {}));
}

// The cast holds because both enumerations share their values: 1 brings the placeholders, 2 the
// signs of the mask, 3 both.
Maske::Teile Teile(MaskFormat format) { return Maske::Teile(format); }

} // namespace

TERVAN_DEFINIERE(MaskedTextBox, MaskProperty, .Changed = &MaskedTextBox::MaskeGeaendert,
                 .Validate = IstMaske);
// The placeholder, its use as input and the limit to ASCII are handed to `Maske::Lies`, so a
// change of them rebuilds the mask. The three rules that go through `UebernimmRegeln` are only set
// on the mask that is there.
TERVAN_DEFINIERE(MaskedTextBox, PromptCharProperty, .DefaultValue = u'_', .Changed = &MaskedTextBox::Baue,
                 .Validate = Maske::IstEingabezeichen);
TERVAN_DEFINIERE(MaskedTextBox, HidePromptOnLeaveProperty, .Changed = &MaskedTextBox::FormatGeaendert);
TERVAN_DEFINIERE(MaskedTextBox, AllowPromptAsInputProperty, .DefaultValue = true,
                 .Changed = &MaskedTextBox::Baue);
TERVAN_DEFINIERE(MaskedTextBox, AsciiOnlyProperty, .Changed = &MaskedTextBox::Baue);
TERVAN_DEFINIERE(MaskedTextBox, SkipLiteralsProperty, .DefaultValue = true,
                 .Changed = &MaskedTextBox::UebernimmRegeln);
TERVAN_DEFINIERE(MaskedTextBox, ResetOnPromptProperty, .DefaultValue = true,
                 .Changed = &MaskedTextBox::UebernimmRegeln);
TERVAN_DEFINIERE(MaskedTextBox, ResetOnSpaceProperty, .DefaultValue = true,
                 .Changed = &MaskedTextBox::UebernimmRegeln);
TERVAN_DEFINIERE(MaskedTextBox, RejectInputOnFirstFailureProperty);
TERVAN_DEFINIERE(MaskedTextBox, InsertKeyModeProperty, .Changed = &MaskedTextBox::EinfuegemodusGeaendert,
                 .Validate = IstMitglied<Controls::InsertKeyMode>);
TERVAN_DEFINIERE(MaskedTextBox, TextMaskFormatProperty, .DefaultValue = MaskFormat::IncludeLiterals,
                 .Changed = &MaskedTextBox::FormatGeaendert, .Validate = IstMitglied<MaskFormat>);
TERVAN_DEFINIERE(MaskedTextBox, CutCopyMaskFormatProperty, .DefaultValue = MaskFormat::IncludeLiterals,
                 .Validate = IstMitglied<MaskFormat>);
TERVAN_DEFINIERE(MaskedTextBox, KulturProperty, .Changed = &MaskedTextBox::Baue);

void MaskedTextBox::RichteKlasseEin() {
    KeyDownEvent.RegisterClassHandler(Klasse(), &MaskedTextBox::BeiEinfuegetaste);
    // One handler does for both directions, because `Zeige` asks for the focus itself.
    GotFocusEvent.RegisterClassHandler(Klasse(), &MaskedTextBox::FokusGewechselt);
    LostFocusEvent.RegisterClassHandler(Klasse(), &MaskedTextBox::FokusGewechselt);
}

// The mask ----------------------------------------------------------------------------------------------

void MaskedTextBox::MaskeGeaendert() {
    Baue();
    MaskChanged(*this);
}

/// Puts what was typed so far into the new mask, as far as it fits there.
void MaskedTextBox::Baue() {
    // Must happen before anything else here, so that a loop that is running further up the stack
    // sees that its mask is gone.
    umbauten_++;
    // Both are read while the old mask still stands; `IsOverwriteMode` is false without a mask, so
    // setting or removing one can change it.
    const bool ueberschrieb = IsOverwriteMode(), hatte = maske_.has_value();
    const int32_t caret = Puffer().Caret();
    // With an old mask this is the bare input, without signs or placeholders; otherwise it is the
    // plain text, which may well contain signs.
    const std::u16string eingabe = hatte ? maske_->Text(Maske::NurEingabe) : Puffer().ToString();
    if (Mask().empty()) {
        // When the mask goes, its signs stay in the text whatever `TextMaskFormat` says:
        // "24.12.2026" remains as it is and does not become "24122026".
        const std::u16string text = hatte ? maske_->Text(Maske::MitMaske) : eingabe;
        maske_.reset();
        GrenzenGeaendert();
        if (hatte) {
            SetzeAnzeige(text, caret);
            OnTextGeaendert();
        }
    } else {
        const auto& kultur = Kultur().empty() ? Tervan::Kultur::Invariant() : Tervan::Kultur::Fuer(Kultur());
        maske_ = Maske::Lies(Mask(), kultur, {PromptChar(), AllowPromptAsInput(), AsciiOnly()});
        UebernimmRegeln();
        // Bare input must not skip signs. In the mask "\978-0-00" the input "912" begins with a 9
        // that equals the first sign; skipping would swallow it. Plain text from before the first
        // mask may contain signs, so there the property decides.
        maske_->Regel.Ueberspringe = SkipLiterals() && !hatte; // what was typed has no signs of the mask
        // First the whole input is tried. A failure changes nothing, so the loop starts with an
        // empty mask and puts in one character after the other, leaving out those that do not fit.
        // `ort` moves only after a success.
        if (!eingabe.empty() && !maske_->FuegeEin(eingabe, 0)) {
            int32_t ort = 0;
            for (char16_t zeichen : eingabe)
                if (const auto ergebnis = maske_->FuegeEin({&zeichen, 1}, ort))
                    ort = ergebnis.Ort + 1;
        }
        // Puts `Ueberspringe` back to what the property says, after the exception made for the
        // transfer.
        UebernimmRegeln();
        GrenzenGeaendert();
        Zeige(caret);
    }
    if (IsOverwriteMode() != ueberschrieb)
        IsOverwriteModeChanged(*this);
}

void MaskedTextBox::UebernimmRegeln() {
    if (!maske_)
        return;
    // `Baue` and `UebernimmText` change `Ueberspringe` for a while and call this to restore it.
    maske_->Regel.Ueberspringe = SkipLiterals();
    maske_->Regel.PlatzhalterLeert = ResetOnPrompt();
    maske_->Regel.LeerzeichenLeert = ResetOnSpace();
}

void MaskedTextBox::Zeige(int32_t caret) {
    if (!maske_)
        return;
    // The value follows `TextMaskFormat`, the display follows the focus and `HidePromptOnLeave`;
    // the two may differ. Both are set before `OnTextGeaendert` tells of the change.
    wert_ = maske_->Text(Teile(TextMaskFormat()));
    SetzeAnzeige(maske_->Text(ZeigtPlatzhalter() ? Maske::Alles : Maske::MitMaske), caret);
    OnTextGeaendert(); // Text may have changed without it
    AnsichtGeaendert();
}

bool MaskedTextBox::IstGedaempft(int32_t index) const {
    // The comparison with the length has to come before `IstFrei`, which reads the place without
    // checking the index. A mask must be there; `HatGedaempfte` is true only then.
    return ZeigtPlatzhalter() && index < maske_->Laenge() && maske_->IstFrei(index);
}

// Changes -----------------------------------------------------------------------------------------------

bool MaskedTextBox::PruefeAenderung(const Textaenderung& aenderung) {
    if (!maske_)
        return true;
    const auto [von, bis] = aenderung.Bereich;
    switch (aenderung.Art) {
    case Textaenderungsart::Eingabe:
        // Each rejected character runs handlers. If one of them rebuilds the mask, the rest of the
        // input is dropped: it was meant for the old form, and there may be no mask left for
        // `Tippe` to use. The text is copied so that the loop does not depend on the caller's view
        // meanwhile.
        for (const int stand = umbauten_; char16_t zeichen : std::u16string(aenderung.Text))
            if (umbauten_ == stand)
                Tippe(zeichen);
        break;
    case Textaenderungsart::LoeschenRueckwaerts:
    case Textaenderungsart::LoeschenVorwaerts:
    case Textaenderungsart::Ausschneiden:
        // Cutting counts as deleting forwards.
        Loesche(aenderung.Art == Textaenderungsart::LoeschenRueckwaerts, aenderung.Wort);
        break;
    case Textaenderungsart::Einfuegen:
        FuegeEin(aenderung.Text, von, bis - von);
        break;
    case Textaenderungsart::Wert: {
        // The trial runs on an emptied copy, so the exception leaves the field as it was. An empty
        // text needs no trial.
        Maske probe = *maske_;
        probe.Leere();
        if (!aenderung.Text.empty() && !probe.FuegeEin(aenderung.Text, 0))
            throw InvalidOperationException(
                u"Wert setzen ist nicht möglich: Der Text passt nicht in die Form „" + Mask() + u"“.");
        UebernimmText(aenderung.Text);
        break;
    }
    default:
        break;
    }
    return false;
}

void MaskedTextBox::Weise(const Maske::Ergebnis& ergebnis) {
    // Changes nothing itself, but handlers run here; a caller that goes on afterwards has to
    // compare `umbauten_`.
    MaskInputRejected(*this, {ergebnis.Ort, ergebnis.Hinweis});
}

void MaskedTextBox::Tippe(char16_t zeichen) {
    const int32_t von = Puffer().AuswahlAnfang(), bis = Puffer().AuswahlEnde();
    // In the mask "00" a third digit finds the caret at 2 and is rejected there.
    if (von >= maske_->Laenge())
        return Weise({KeinPlatz, von});
    // A selection is replaced even in overwrite mode. The end of the selection is exclusive, that
    // of `Ersetze` inclusive, hence the 1: a selection from 0 to 2 becomes the places 0 and 1.
    const auto ergebnis = von < bis ? maske_->Ersetze({&zeichen, 1}, von, std::min(bis, maske_->Laenge()) - 1)
                          : IsOverwriteMode() ? maske_->Schreibe(zeichen, von)
                                              : maske_->FuegeEin({&zeichen, 1}, von);
    // `Ort` is the place the character really reached. In "24.__" with the caret at 2, a 1 goes to
    // place 3, past the point, and the caret to 4.
    if (ergebnis)
        Zeige(ergebnis.Ort + 1);
    else
        Weise(ergebnis);
}

void MaskedTextBox::Loesche(bool rueckwaerts, bool wort) {
    const int32_t letzte = maske_->Laenge() - 1;
    // From here on `bis` is inclusive, as `Entferne` wants it; without a selection it is set anew
    // below.
    int32_t von = Puffer().AuswahlAnfang(), bis = Puffer().AuswahlEnde() - 1;
    if (!Puffer().HatAuswahl()) {
        if (rueckwaerts ? von == 0 : von > letzte)
            return;
        // `bis` has to be computed before `von` moves. With `wort`, deleting reaches to the start
        // or the end of the whole mask: in "41.22.026_" with the caret at 3, the places 0 to 2 go,
        // leaving "22.02.6___".
        bis = rueckwaerts ? von - 1 : wort ? letzte : von;
        if (rueckwaerts)
            von = wort ? 0 : von - 1;
    }
    const std::u16string vorher = maske_->Text(Maske::Alles);
    const auto ergebnis = maske_->Entferne(von, std::min(bis, letzte));
    if (!ergebnis)
        return Weise(ergebnis);
    // Over the signs of the mask, Delete goes on to the next place.
    const bool nurZeichen = !rueckwaerts && maske_->Text(Maske::Alles) == vorher;
    // In "41.22.026_" Delete at 2 meets the point and changes nothing, so the caret goes to 3. On
    // an empty place `Eingabestelle` gives that same place, and the caret stays; -1 leaves it
    // where it was, too.
    const int32_t naechste = nurZeichen ? maske_->Eingabestelle(von) : von;
    Zeige(naechste < 0 ? von : naechste);
}

void MaskedTextBox::FuegeEin(std::u16string_view text, int32_t von, int32_t laenge) {
    constexpr size_t hoechstens = 1024;
    if (text.empty())
        return Loesche(false, false);
    const int stand = umbauten_;
    Maske neue = *maske_; // handlers see the old text until all is done
    int32_t ort = von;
    const int32_t ende = std::min(von + laenge, neue.Laenge());
    // All or nothing: the text is put in as a whole, and a failure is reported once while `maske_`
    // stays untouched.
    if (RejectInputOnFirstFailure()) {
        const auto ergebnis = von < ende ? neue.Ersetze(text, von, ende - 1) : neue.FuegeEin(text, von);
        if (!ergebnis)
            return Weise(ergebnis);
        ort = ergebnis.Ort + 1;
    } else {
        // Here what does not fit is left out, one rejection for each such character, and at most
        // 1024 characters are looked at.
        for (char16_t zeichen : std::u16string(text.substr(0, hoechstens))) {
            // Up to `ende` the text goes over what was selected; behind it, later characters move
            // on. "1a2" in an empty date puts 1 at 0, rejects the a at 1 and puts 2 at 1.
            const auto ergebnis = ort >= neue.Laenge() ? Maske::Ergebnis{KeinPlatz, ort}
                                  : ort < ende         ? neue.Schreibe(zeichen, ort)
                                                       : neue.FuegeEin({&zeichen, 1}, ort);
            if (ergebnis)
                ort = ergebnis.Ort + 1;
            else
                Weise(ergebnis);
            // A handler has rebuilt the mask. The copy belongs to the old one, so all of the paste
            // is given up.
            if (umbauten_ != stand)
                return;
        }
        // Removes what is left of the replaced range when the text was shorter: "3" over the
        // places 0 to 4 is written at 0, then 1 to 4 are taken out.
        if (ort < ende)
            neue.Entferne(ort, ende - 1);
    }
    maske_ = std::move(neue);
    Zeige(ort);
}

void MaskedTextBox::UebernimmText(std::u16string_view text) {
    if (!maske_)
        return SetzeTextVonAussen(text);
    // Applies to formats without the signs of the mask. Skipping is turned off on a copy, so that
    // "912" keeps its 9 although the mask begins with one. If the text does not fit that way, it
    // is treated further down like any other.
    if (!text.empty() && !(Teile(TextMaskFormat()) & Maske::MitMaske)) {
        // As Text gives it: a character that a sign of the mask has, too, is none.
        Maske neue = *maske_;
        neue.Leere();
        neue.Regel.Ueberspringe = false;
        if (const auto ergebnis = neue.FuegeEin(text, 0)) {
            maske_ = std::move(neue);
            // The copy came with skipping turned off; this restores the rule in the mask now in
            // use.
            UebernimmRegeln();
            return Zeige(ergebnis.Ort + 1);
        }
    }
    if (!text.empty())
        return FuegeEin(text, 0, maske_->Laenge());
    maske_->Leere();
    Zeige(0);
}

std::u16string MaskedTextBox::KopierText(int32_t von, int32_t bis) const {
    if (!maske_ || von >= maske_->Laenge())
        return TextBox::KopierText(von, bis);
    return maske_->Text(von, bis - von, Teile(CutCopyMaskFormat()));
}

// Overwriting, focus ----------------------------------------------------------------------------------------

bool MaskedTextBox::IsOverwriteMode() const {
    // The state of the Insert key counts only under `Default`; the other two modes decide by
    // themselves.
    const auto art = InsertKeyMode();
    return maske_ && (art == Controls::InsertKeyMode::Overwrite ||
                      (art == Controls::InsertKeyMode::Default && ueberschreibt_));
}

void MaskedTextBox::EinfuegemodusGeaendert(Controls::InsertKeyMode alt, Controls::InsertKeyMode) {
    // The property already holds the new mode, so the former state is worked out from `alt`. Going
    // from `Default` with overwriting switched on to `Overwrite` changes nothing and raises no
    // event.
    const bool vorher = maske_ && (alt == Controls::InsertKeyMode::Overwrite ||
                                   (alt == Controls::InsertKeyMode::Default && ueberschreibt_));
    if (vorher != IsOverwriteMode())
        IsOverwriteModeChanged(*this);
}

void MaskedTextBox::BeiEinfuegetaste(Eingabe::KeyEventArgs& e) {
    // With a fixed mode, a modifier or no mask the key is left unhandled and the switch keeps its
    // state.
    if (e.Key != Eingabe::Key::Insert || e.Modifikatoren != Eingabe::ModifierKeys::None || !maske_ ||
        InsertKeyMode() != Controls::InsertKeyMode::Default)
        return;
    e.Handled = true;
    ueberschreibt_ = !ueberschreibt_;
    IsOverwriteModeChanged(*this);
}

void MaskedTextBox::FokusGewechselt(RoutedEventArgs& e) {
    // Without `HidePromptOnLeave` the display does not depend on the focus, so there is nothing to
    // renew.
    if (e.Source == this && HidePromptOnLeave())
        Zeige(Puffer().Caret());
}

} // namespace Tervan::UI::Controls
