#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/inhalt/Expander.h"
#include "ui/controls/textfelder/SelectableTextBlock.h"
#include "ui/layout/StackPanel.h"
#include "ui/media/PathGeometry.h"
#include "ui/text/Standardtexte.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// What answers a message. Other values go on.
enum class MessageBoxResult : uint8_t {
    Ok = 1,
    Cancel = 2,
    Abort = 3,
    Retry = 4,
    Ignore = 5,
    Yes = 6,
    No = 7,
    TryAgain = 10,
    Continue = 11,
};

/// A text that is only seen on demand, below an expander without content of its own.
class DetailsAnsicht : public Layout::StackPanel {
    TERVAN_KLASSE(DetailsAnsicht, StackPanel, u"Tervan.UI.Controls")

public:
    const Ref<Expander> Schalter = Neu<Expander>();
    const Ref<SelectableTextBlock> Text = Neu<SelectableTextBlock>();

protected:
    void Aufbau() override;
};

/// The card of a dialog, with buttons that answer it.
class Dialogkarte : public Control {
    TERVAN_KLASSE(Dialogkarte, Control, u"Tervan.UI.Controls")

public:
    /// It lies over a window instead of filling one.
    TERVAN_EIGENSCHAFT(bool, Schwebend)
    Ereignis<Dialogkarte&, MessageBoxResult> Beantwortet;

    /// Shows the card over the window of an element. Without an answer it ends with Cancel.
    Aufgabe<MessageBoxResult> ZeigeAsync(UIElement& besitzer);

protected:
    /// What is read out when the card appears.
    virtual std::u16string Ansage() const { return {}; }

private:
    static void RichteKlasseEin();
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void Geklickt(RoutedEventArgs& e);
};

/// What stands beside a text, and what is read out in its place.
struct Kartenzeichen {
    Ref<Media::PathGeometry> Form; // null for none
    const RessourcenSchluessel<Ref<Media::Brush>>& Farbe;
    Standardtext Name;
};

/// The sign of a message.
enum class MessageBoxImage : uint8_t { None, Information, Warning, Error, Question };
TERVAN_AUFZAEHLUNG(MessageBoxImage, None, Information, Warning, Error, Question)

/// A message with the answers to it:
///
///     auto karte = Neu<Meldungskarte>();
///     karte->SetText(u"Die Datei ist gesperrt.");
///     karte->SetSymbol(MessageBoxImage::Warning);
///     karte->SetAntworten({MessageBoxResult::Retry, MessageBoxResult::Cancel});
///     if (co_await karte->ZeigeAsync(*fenster) == MessageBoxResult::Retry) …
class Meldungskarte : public Dialogkarte {
    TERVAN_KLASSE(Meldungskarte, Dialogkarte, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Titel)
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(MessageBoxImage, Symbol)
    /// A button for each, the first one for Enter.
    const std::vector<MessageBoxResult>& Antworten() const { return antworten_; }
    void SetAntworten(std::vector<MessageBoxResult> antworten);

    /// What stands on the button, in the current language.
    static std::u16string Beschriftung(MessageBoxResult antwort);

protected:
    ControlTemplate* StandardVorlage() const override;
    std::u16string Ansage() const override { return Titel().empty() ? Text() : Titel(); }

private:
    std::vector<MessageBoxResult> antworten_{MessageBoxResult::Ok};
};

} // namespace Tervan::UI::Controls
