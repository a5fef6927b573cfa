#pragma once

#include "ui/controls/textfelder/Textaenderung.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/core/eingabe/TexteingabeZustand.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextKomposition.h"
#include "ui/text/Textzeiger.h"
#include "ui/vorlagen/Control.h"

#include <functional>

namespace Tervan::UI::Layout {
class ScrollViewer;
}

namespace Tervan::UI::Controls {

class EingabeaktionEventArgs;
class TextAnsicht;

/// Base of all fields that text is typed into: selection, clipboard, undo, input
/// methods and the caret. What the text means is up to the derived classes, which
/// have a say in every change.
class TextBoxBase : public Control, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(TextBoxBase, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(TextChanged)

public:
    ~TextBoxBase() override;

    static const RoutedEvent<RoutedEventArgs> TextChangedEvent, SelectionChangedEvent;
    /// Enter was pressed in a field that takes no line breaks.
    static const RoutedEvent<EingabeaktionEventArgs> EingabeaktionAusgeloestEvent;

    TERVAN_EIGENSCHAFT(bool, IsReadOnly)
    /// 0: as much as fits into the memory of a text.
    TERVAN_EIGENSCHAFT(int32_t, MaxLength)
    TERVAN_EIGENSCHAFT(int32_t, UndoLimit)
    TERVAN_EIGENSCHAFT(bool, AcceptsReturn)
    TERVAN_EIGENSCHAFT(bool, AcceptsTab)
    TERVAN_EIGENSCHAFT(Controls::TextWrapping, TextWrapping)
    TERVAN_EIGENSCHAFT(Media::TextAusrichtung, TextAlignment)
    /// Shown while the field is empty.
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    TERVAN_LESBARE_EIGENSCHAFT(bool, PlatzhalterSichtbar)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, SelectionBrush)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, CaretBrush)
    /// In milliseconds; with 0 the caret stands still.
    TERVAN_EIGENSCHAFT(int32_t, CaretBlinkzeit)
    /// What keyboards on the screen are to show.
    TERVAN_EIGENSCHAFT(Eingabe::Tastaturart, Tastatur)
    TERVAN_EIGENSCHAFT(Eingabe::Eingabeaktion, Eingabeaktion)

    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Auswahlfarbe{u"TextBoxBase.Auswahl"},
        Auswahltextfarbe{u"TextBoxBase.AuswahlText"}, Caretfarbe{u"TextBoxBase.Caret"},
        Platzhalterfarbe{u"Theme.PlatzhalterText"};

    // What the user can do, each answering whether something happened --------------------

    bool Copy();
    bool Cut();
    bool Paste();
    bool Undo();
    bool Redo();

    void Select(int32_t anfang, int32_t laenge);
    void SelectAll();
    int32_t SelectionLength() const { return puffer_.AuswahlEnde() - puffer_.AuswahlAnfang(); }

    /// The text, the selection and what can be undone.
    const TextPuffer& Puffer() const { return puffer_; }
    /// An input method is putting something together.
    bool Komponiert() const { return komposition_.Laeuft(); }
    bool IstMehrzeilig() const { return AcceptsReturn() || TextWrapping() == TextWrapping::Wrap; }
    /// In own coordinates; empty without text.
    Rect ZeichenRechteck(int32_t index) const;
    /// The line that is seen around a place; long ones are wrapped.
    Textbereich SichtzeileBei(int32_t ort) const;
    /// For assistive programs, before they set a value. Fails when the field can't take all of it. False when
    /// it has taken it over itself.
    bool PruefeWert(std::u16string_view text);

    /// For fields within other controls: without a frame, but with the placeholder.
    static Ref<ControlTemplate> PlatzhalterVorlage();
    /// For templates: PART_Platzhalter.
    static Ref<TextBlock> Platzhalter(VorlagenKontext& kontext);

    bool Takt(int64_t zeit) override;

protected:
    friend class TextAnsicht;

    // What kinds of fields decide ----------------------------------------------------------

    /// A part of the text as it is shown. It has a character for each one of the text.
    virtual std::u16string_view AnzeigeText(int32_t von, int32_t bis, Zeichenfeld& ablage) const {
        return puffer_.Teil(von, bis, ablage);
    }
    /// Has a say in all that the user does. Who makes the change itself answers false.
    virtual bool PruefeAenderung(const Textaenderung&) { return true; }
    /// What goes to the clipboard.
    virtual std::u16string KopierText(int32_t von, int32_t bis) const;
    /// Before TextChanged is raised.
    virtual void OnTextGeaendert() {}
    virtual bool KopierenErlaubt() const { return true; }
    virtual bool ProtokollErlaubt() const { return true; }
    /// Without them, what concerns a word or a line concerns the whole text.
    virtual bool WortgrenzenErlaubt() const { return true; }
    virtual bool ImeErlaubt() const { return !IsReadOnly(); }
    virtual bool Kennwortfeld() const { return false; }
    /// Characters that only hold a place are drawn paler.
    virtual bool HatGedaempfte() const { return false; }
    virtual bool IstGedaempft(int32_t /*index*/) const { return false; }

    // What they do ---------------------------------------------------------------------------

    bool Ersetze(std::u16string_view text, AenderungsArt art, Textaenderungsart anlass);
    void Waehle(int32_t anker, int32_t caret);
    /// A new text that the user has not typed. Forgets what could be undone.
    void SetzeTextVonAussen(std::u16string_view text);
    /// Another form of the same content, for fields that edit it themselves.
    void SetzeAnzeige(std::u16string_view text, int32_t caret);
    /// The text is shown differently, although it is the same.
    void AnsichtGeaendert();
    void GrenzenGeaendert();

    bool meldet_ = false; // that the text has changed

    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    UI::Eingabe::Cursor* StandardCursor() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    bool Melde(const std::function<bool()>& schritt);
    void Loesche(bool rueckwaerts, bool wort);
    void PufferGeaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge);
    void UmbruchGeaendert();
    void ZeichnungGeaendert();
    void SchreibschutzGeaendert();
    void PruefePlatzhalter();
    Ref<Media::Brush> Farbe(Media::Brush* eigene, const RessourcenSchluessel<Ref<Media::Brush>>& schluessel,
                            const Ref<Media::Brush>& ersatz) const;

    // Keys
    void BeiText(Eingabe::TextInputEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    bool Taste(Eingabe::Key taste, bool strg, bool umschalt);
    bool Kurzbefehl(Eingabe::Key taste, bool umschalt);
    bool Einfuegetaste(bool strg, bool umschalt);
    bool Eingabetaste(bool strg, bool umschalt);
    bool LoeseEingabeaktionAus();

    // Where the caret goes
    void Gehe(int32_t ziel, bool erweitert) { Waehle(erweitert ? puffer_.Anker() : ziel, ziel); }
    int32_t Daneben(bool rueckwaerts, bool wort) const;
    void GeheSeitwaerts(bool nachLinks, bool wort, bool erweitert);
    void GeheZumRand(bool ende, bool ganz, bool erweitert);
    void GeheZeile(int richtung, bool erweitert);
    void GeheSeite(int richtung, bool erweitert);

    // Pointers
    Textbereich BereichBei(int32_t index, Textzeiger::Einheit einheit) const;
    int32_t IndexBei(const Eingabe::PointerEventArgs& e, Textzeiger::Einheit einheit) const;
    void RechtsGedrueckt(const Eingabe::PointerEventArgs& e);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Rad(Eingabe::PointerWheelEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);

    // Input methods
    Textbereich KompositionsBereich() const { return komposition_.Bereich(); }
    void BeiKomposition(Eingabe::TextCompositionEventArgs& e);
    void UebernimmKomposition();
    void VerwirfKomposition();
    void BeginneTexteingabeNeu();
    void FuegeKomponiertesEin(std::u16string_view text);
    void MeldeTexteingabe();

    // The caret
    void BeiFokus(RoutedEventArgs& e);
    void Belebe();
    void ZeigeAufSeite();
    Rect ImFeld(Rect ort) const;

    TextPuffer puffer_;
    TextKomposition komposition_{puffer_};
    Ref<TextAnsicht> ansicht_;
    Layout::ScrollViewer* traeger_ = nullptr; // the part of the template that scrolls the view

    Textzeiger zeiger_{*this};

    std::optional<double> spalte_; // where the caret wants to be while it goes up and down
    std::optional<int64_t> blinktSeit_;
    bool caretZeigen_ = false;
    bool seiteFolgt_ = false; // after a key, so does a page around the field
};

class EingabeaktionEventArgs : public RoutedEventArgs {
public:
    explicit EingabeaktionEventArgs(Eingabe::Eingabeaktion aktion)
        : RoutedEventArgs(TextBoxBase::EingabeaktionAusgeloestEvent, Abgeleitet()), Aktion(aktion) {}

    const Eingabe::Eingabeaktion Aktion;
};

} // namespace Tervan::UI::Controls
