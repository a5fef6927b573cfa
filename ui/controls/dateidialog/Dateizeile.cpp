/*
 * Builds a row of the file list from a sign with the name, the size and the time, and fills it
 * from the entry in its data context. The parts are made once; when the data context changes, only
 * their contents are replaced, so one row can serve many entries. The size and time of an entry
 * are plain fields that report no change, so whoever sets them later has to call Aktualisiere for
 * the row.
 */
#include "ui/controls/dateidialog/Dateizeile.h"

#include "ui/core/stil/Style.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::DockPanel;

namespace {

const Farbe OrdnerFarbe{u"Theme.OrdnerFarbe", 0xFFE3A21A, 0xFFFFCA5F};

// On a square of 16 units, as the signs that all controls share.
constexpr const char16_t* Ordnerform = u"M1.5 4A1 1 0 0 1 2.5 3H6L7.5 4.5H13.5A1 1 0 0 1 14.5 5.5V12.5A1 1 0 "
                                       u"0 1 13.5 13.5H2.5A1 1 0 0 1 1.5 12.5Z";

Ref<TextBlock> Text() {
    auto text = Neu<TextBlock>();
    text->SetVerticalAlignment(UI::VerticalAlignment::Center);
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    return text;
}

} // namespace

void Dateispalten::Aufbau() {
    Grid::Aufbau();
    // The last column is 146 wide: 16 for the margin that the time has on its left, and 130 for
    // its text.
    for (const auto breite : {Layout::GridLength::Star(), Layout::GridLength::Pixel(100),
                              Layout::GridLength::Pixel(Abstand + 130)}) {
        auto spalte = Neu<Layout::ColumnDefinition>();
        spalte->SetWidth(breite);
        if (breite.IsStar())
            spalte->SetMinWidth(140); // in a small window, the name is what counts
        ColumnDefinitions.Add(spalte);
    }
}

void Symboltext::Aufbau() {
    DockPanel::Aufbau();
    symbol_ = PathIcon::Mit(nullptr, 16);
    symbol_->SetMargin({0, 0, 10, 0});
    symbol_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    SetDock(*symbol_, Layout::Dock::Left);
    text_ = Text();
    FuegeHinzu(symbol_);
    FuegeHinzu(text_);
}

void Symboltext::Zeige(const Ref<Media::PathGeometry>& symbol, const Farbe& farbe,
                       const std::u16string& text) {
    symbol_->SetData(symbol);
    // Compares the address of the key, not the colour, and keeps only that address: a key passed
    // here must outlive the control, as a temporary one would leave the pointer dangling. A new
    // style is made only when the key differs, such as when a row changes from a file to a folder.
    if (std::exchange(farbe_, &farbe) != &farbe)
        symbol_->SetStyle(Stil<PathIcon>({{TextElement::ForegroundProperty, farbe}}));
    text_->SetText(text);
}

void Dateizeile::Aufbau() {
    Dateispalten::Aufbau();
    // One style for the rows together, made with the first of them.
    static const auto blass = Stil<TextBlock>({{TextElement::ForegroundProperty, Farben::TextSekundaer}});
    name_ = Neu<Symboltext>();
    groesse_ = Text();
    groesse_->SetHorizontalAlignment(UI::HorizontalAlignment::Right);
    zeit_ = Text();
    zeit_->SetMargin({Abstand, 0, 0, 0});
    FuegeHinzu(name_);
    for (const auto& angabe : {groesse_, zeit_}) {
        angabe->SetStyle(blass);
        SetColumn(*angabe, angabe == groesse_ ? 1 : 2);
        FuegeHinzu(angabe);
    }
    // Comes last, because Aktualisiere uses the three parts without checking them.
    Abonniere(DataContextProperty, Rueckruf<>(this, &Dateizeile::Aktualisiere));
}

void Dateizeile::Aktualisiere() {
    static const auto ordner = Media::PathGeometry::Parse(Ordnerform);
    const auto* eintrag = Als<Dateieintrag>(DataContext());
    // Without an entry, the row keeps the texts it had.
    if (!eintrag)
        return;
    if (eintrag->IstOrdner)
        name_->Zeige(ordner, OrdnerFarbe, eintrag->Name);
    else
        name_->Zeige(Symbole::Datei(), Farben::TextSekundaer, eintrag->Name);
    groesse_->SetText(eintrag->Groessentext());
    zeit_->SetText(eintrag->Zeittext());
}

} // namespace Tervan::UI::Controls
