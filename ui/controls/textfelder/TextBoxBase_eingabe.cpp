#include "basis/text/Text.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextAnsicht.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/controls/textfelder/Textkuerzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::Key;
using Eingabe::ModifierKeys;

// Keys ------------------------------------------------------------------------------------------

/// What is typed in something that has opened at the field, such as a flyout, comes by here, too.
void TextBoxBase::BeiText(Eingabe::TextInputEventArgs& e) {
    if (!IsFocused() || IsReadOnly() || e.IstZugriffstaste())
        return;
    e.Handled = seiteFolgt_ = true;
    std::u16string zeichen;
    HaengeSkalarAn(zeichen, e.Zeichen);
    Ersetze(zeichen, AenderungsArt::Eingabe, Textaenderungsart::Eingabe);
}

void TextBoxBase::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (IsFocused() && !Hat(e.Modifikatoren, ModifierKeys::Alt))
        e.Handled = seiteFolgt_ = Taste(e.Key, Hat(e.Modifikatoren, ModifierKeys::Control),
                                        Hat(e.Modifikatoren, ModifierKeys::Shift));
}

/// False for keys that mean nothing here.
bool TextBoxBase::Taste(Key taste, bool strg, bool umschalt) {
    switch (taste) {
    case Key::Left:
    case Key::Right:
        GeheSeitwaerts(taste == Key::Left, strg, umschalt);
        return true;
    case Key::Home:
    case Key::End:
        GeheZumRand(taste == Key::End, strg, umschalt);
        return true;
    case Key::Up:
    case Key::Down:
        if (IstMehrzeilig())
            GeheZeile(taste == Key::Up ? -1 : 1, umschalt);
        return IstMehrzeilig();
    case Key::PageUp:
    case Key::PageDown:
        if (IstMehrzeilig())
            GeheSeite(taste == Key::PageUp ? -1 : 1, umschalt);
        return IstMehrzeilig();
    case Key::Delete:
        if (umschalt && !strg) {
            Cut();
            return true;
        }
        [[fallthrough]];
    case Key::Back:
        if (!IsReadOnly())
            Loesche(taste == Key::Back, strg);
        return !IsReadOnly();
    case Key::Tab:
        if (!AcceptsTab() || IsReadOnly() || strg)
            return false;
        Ersetze(u"\t", AenderungsArt::Eingabe, Textaenderungsart::Eingabe);
        return true;
    case Key::Enter:
        return Eingabetaste(strg, umschalt);
    case Key::Insert:
        return Einfuegetaste(strg, umschalt);
    default:
        return strg && Kurzbefehl(taste, umschalt);
    }
}

bool TextBoxBase::Kurzbefehl(Key taste, bool umschalt) {
    if (taste != Key::A || umschalt)
        return Textkuerzel(*this, taste, umschalt);
    SelectAll();
    return true;
}

bool TextBoxBase::Einfuegetaste(bool strg, bool umschalt) {
    if (strg == umschalt)
        return false;
    umschalt ? Paste() : Copy();
    return true;
}

bool TextBoxBase::Eingabetaste(bool strg, bool umschalt) {
    if (!AcceptsReturn())
        return !strg && !umschalt && LoeseEingabeaktionAus();
    if (IsReadOnly() || strg)
        return false;
    Ersetze(u"\n", AenderungsArt::Eingabe, Textaenderungsart::Eingabe);
    return true;
}

bool TextBoxBase::LoeseEingabeaktionAus() {
    UebernimmKomposition();
    EingabeaktionEventArgs e(Eingabeaktion());
    RaiseEvent(e);
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (e.Handled || !eingabe || !IsFocused())
        return true;
    switch (e.Aktion) {
    case Eingabe::Eingabeaktion::Weiter:
        if (eingabe->BewegeFokus(false, false))
            return true;
        [[fallthrough]];
    case Eingabe::Eingabeaktion::Fertig:
        eingabe->Fokussiere(nullptr);
        return true;
    default:
        return false;
    }
}

// Where the caret goes --------------------------------------------------------------------------------

/// The next stop beside the caret.
int32_t TextBoxBase::Daneben(bool rueckwaerts, bool wort) const {
    const int32_t caret = puffer_.Caret();
    if (!wort)
        return rueckwaerts ? puffer_.VorigeGrenze(caret) : puffer_.NaechsteGrenze(caret);
    if (!WortgrenzenErlaubt())
        return rueckwaerts ? 0 : puffer_.Laenge();
    return rueckwaerts ? puffer_.VorigesWort(caret) : puffer_.NaechstesWort(caret);
}

void TextBoxBase::GeheSeitwaerts(bool nachLinks, bool wort, bool erweitert) {
    spalte_ = std::nullopt;
    UebernimmKomposition();
    const Feldsatz* satz = ansicht_->Satz();
    const bool rueckwaerts = nachLinks != (satz && satz->IstRechtsNachLinks(puffer_.Caret()));
    if (puffer_.HatAuswahl() && !wort && !erweitert)
        return Gehe(rueckwaerts ? puffer_.AuswahlAnfang() : puffer_.AuswahlEnde(), false);
    Gehe(Daneben(rueckwaerts, wort), erweitert);
}

void TextBoxBase::GeheZumRand(bool ende, bool ganz, bool erweitert) {
    spalte_ = std::nullopt;
    UebernimmKomposition();
    const Textbereich zeile = ganz ? Textbereich{0, puffer_.Laenge()} : SichtzeileBei(puffer_.Caret());
    Gehe(ende ? zeile.Ende : zeile.Anfang, erweitert);
}

void TextBoxBase::GeheZeile(int richtung, bool erweitert) {
    UebernimmKomposition();
    const Feldsatz* satz = ansicht_->Satz();
    if (!satz)
        return;
    constexpr double knapp = 0.01;
    const Rect caret = satz->Caret(puffer_.Caret());
    const double y = richtung < 0 ? caret.Y - knapp : caret.Bottom() + knapp;
    if (y < 0 || y > satz->Hoehe())
        return;
    spalte_ = spalte_.value_or(caret.X);
    Gehe(satz->IndexBei({*spalte_, y}), erweitert);
}

void TextBoxBase::GeheSeite(int richtung, bool erweitert) {
    UebernimmKomposition();
    const Feldsatz* satz = ansicht_->Satz();
    if (!satz)
        return;
    const Rect caret = satz->Caret(puffer_.Caret());
    const double sicht = traeger_ ? traeger_->ViewportSize().Height : 0;
    const double weg = richtung * (sicht > 0 ? sicht : caret.Height);
    spalte_ = spalte_.value_or(caret.X);
    const int32_t ziel = satz->IndexBei({*spalte_, caret.Y + caret.Height / 2 + weg});
    if (traeger_)
        traeger_->ScrolleUm(0, weg);
    Gehe(ziel, erweitert);
}

// Pointers --------------------------------------------------------------------------------------------

/// The word or line at a place, with its line break.
Textbereich TextBoxBase::BereichBei(int32_t index, Textzeiger::Einheit einheit) const {
    if (!WortgrenzenErlaubt())
        return {0, puffer_.Laenge()};
    if (einheit == Textzeiger::Einheit::Wort)
        return puffer_.WortBei(index);
    const int32_t ende = puffer_.ZeilenEnde(index);
    return {puffer_.ZeilenAnfang(index), puffer_.NaechsteGrenze(ende)};
}

int32_t TextBoxBase::IndexBei(const Eingabe::PointerEventArgs& e, Textzeiger::Einheit einheit) const {
    const Point ort = e.PositionIn(*ansicht_);
    return einheit == Textzeiger::Einheit::Zeichen ? ansicht_->IndexBei(ort) : ansicht_->ZeichenBei(ort);
}

/// What a menu does is done where it opens, or to what is selected there.
void TextBoxBase::RechtsGedrueckt(const Eingabe::PointerEventArgs& e) {
    const int32_t zeichen = IndexBei(e, Textzeiger::Einheit::Wort),
                  stelle = IndexBei(e, Textzeiger::Einheit::Zeichen);
    const bool gewaehlt = puffer_.AuswahlAnfang() <= zeichen && zeichen < puffer_.AuswahlEnde();
    const bool daneben = SelectionLength() > 0 && stelle == puffer_.AuswahlEnde(); // as beside a line's end
    if (zeiger_ || gewaehlt || daneben)
        return;
    UebernimmKomposition();
    spalte_ = std::nullopt;
    Gehe(stelle, false);
}

void TextBoxBase::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste == Eingabe::ZeigerTasten::Rechts && ansicht_->Enthaelt(e.Source))
        return RechtsGedrueckt(e);
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    e.Handled = true;
    UebernimmKomposition();
    spalte_ = std::nullopt;
    const std::optional<int32_t> anker =
        Hat(e.Modifikatoren, ModifierKeys::Shift) ? std::optional(puffer_.Anker()) : std::nullopt;
    const auto einheit = zeiger_.Zaehle(e);
    const auto [von, bis] = zeiger_.Beginne(einheit, IndexBei(e, einheit), anker,
                                            std::bind_front(&TextBoxBase::BereichBei, this));
    Waehle(von, bis);
    zeiger_.Nimm(e);
}

void TextBoxBase::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    zeiger_.GeheWeiterAusserhalb(e, *this);
    spalte_ = std::nullopt;
    const auto [anker, caret] = zeiger_.Ziehe(IndexBei(e, zeiger_.Gewaehlte()), puffer_.Anker(),
                                              std::bind_front(&TextBoxBase::BereichBei, this));
    Waehle(anker, caret);
}

void TextBoxBase::Rad(Eingabe::PointerWheelEventArgs& e) {
    if (traeger_ && zeiger_.Haelt(e))
        traeger_->RadBeimZiehen(e);
}

void TextBoxBase::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}

void TextBoxBase::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

// Input methods -----------------------------------------------------------------------------------------

void TextBoxBase::BeiKomposition(Eingabe::TextCompositionEventArgs& e) {
    using enum Eingabe::Kompositionsphase;
    if (!IsFocused() || !ImeErlaubt())
        return;
    e.Handled = seiteFolgt_ = true;
    if (e.Phase == Beginn)
        UebernimmKomposition();
    Melde([&] {
        if (e.Phase == Beginn) {
            komposition_.Beginne();
        } else if (e.Phase == Aenderung) {
            komposition_.Aendere(e.KompositionsText, e.KompositionsCursor);
        } else {
            komposition_.Beende();
            FuegeKomponiertesEin(e.KompositionsText);
        }
        return true;
    });
    PruefePlatzhalter();
    ansicht_->InvalidateVisual();
}

/// Whatever the user does next, the text under composition stays as it is.
void TextBoxBase::UebernimmKomposition() {
    if (!komposition_.Laeuft())
        return;
    Melde([&] {
        FuegeKomponiertesEin(komposition_.Beende());
        return true;
    });
    PruefePlatzhalter();
    ansicht_->InvalidateVisual();
    BeginneTexteingabeNeu();
}

/// There is another text now, and nothing of this belongs into it.
void TextBoxBase::VerwirfKomposition() {
    const bool lief = komposition_.Laeuft();
    komposition_.Vergiss();
    if (lief)
        BeginneTexteingabeNeu();
}

/// Else the input method would go on with what it has.
void TextBoxBase::BeginneTexteingabeNeu() {
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->BeendeTexteingabe(*this);
    MeldeTexteingabe();
}

void TextBoxBase::FuegeKomponiertesEin(std::u16string_view text) {
    const Textbereich auswahl{puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()};
    if (!text.empty() && PruefeAenderung({Textaenderungsart::Komposition, auswahl, text}))
        puffer_.Ersetze(text, AenderungsArt::Komposition);
}

void TextBoxBase::MeldeTexteingabe() {
    auto* eingabe = IsFocused() ? EingabeVerwaltung::Von(*this) : nullptr;
    if (!eingabe)
        return;
    eingabe->MeldeTexteingabe(*this, {.ImeErlaubt = ImeErlaubt(),
                                      .Caret = ImFeld(ansicht_->CaretBei(puffer_.Caret())),
                                      .Tastatur = IsReadOnly() ? Eingabe::Tastaturart::Keine : Tastatur(),
                                      .Aktion = Eingabeaktion(),
                                      .Mehrzeilig = AcceptsReturn(),
                                      .Kennwort = Kennwortfeld()});
}

} // namespace Tervan::UI::Controls
