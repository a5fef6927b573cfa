#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Eingabe {

/// One character that was typed.
class TextInputEventArgs : public RoutedEventArgs {
public:
    explicit TextInputEventArgs(const UI::RoutedEvent<TextInputEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}

    char32_t Zeichen = 0;
    ModifierKeys Modifikatoren = ModifierKeys::None;
    int64_t Zeit = 0;

    /// Typed with Alt: a menu may know what to do with it. Nobody wants it in his text.
    bool IstZugriffstaste() const { return (Modifikatoren & ~ModifierKeys::Shift) == ModifierKeys::Alt; }
};

enum class Kompositionsphase : uint8_t { Beginn, Aenderung, Ende };
TERVAN_AUFZAEHLUNG(Kompositionsphase, Beginn, Aenderung, Ende)

/// A text that an input method is putting together. Who inserts the text of the last step marks the event
/// as handled; otherwise the text arrives as if it were typed.
class TextCompositionEventArgs : public RoutedEventArgs {
public:
    explicit TextCompositionEventArgs(const UI::RoutedEvent<TextCompositionEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}

    Kompositionsphase Phase = Kompositionsphase::Beginn;
    std::u16string KompositionsText;
    int32_t KompositionsCursor = 0;
    int64_t Zeit = 0;
};

} // namespace Tervan::UI::Eingabe
