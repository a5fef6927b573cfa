#include "ui/controls/listen/ListBox.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/CodeMinimap.h"
#include "ui/editor/CodeSuchleiste.h"
#include "ui/editor/CodeZeilensprung.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using namespace Themes;

namespace {

const Farbe Schluesselwort{u"Theme.CodeSchluesselwort", 0xFF0000FF, 0xFF569CD6};
const Farbe Bezeichner{u"Theme.CodeBezeichner", Farben::TextPrimaer};
const Farbe Zeichenkette{u"Theme.CodeZeichenkette", 0xFFFF0000, 0xFFCE9178};
const Farbe Zahl{u"Theme.CodeZahl", 0xFF098658, 0xFFB5CEA8};
const Farbe Kommentar{u"Theme.CodeKommentar", 0xFF008000, 0xFF57A64A};
const Farbe Operator{u"Theme.CodeOperator", 0xFF808080, 0xFFB4B4B4};
const Farbe Typ{u"Theme.CodeTyp", 0xFF2B91AF, 0xFF4EC9B0};
const Farbe Funktion{u"Theme.CodeFunktion", 0xFFFF00FF, 0xFFDCDCAA};
const Farbe Variable{u"Theme.CodeVariable", 0xFF1F377F, 0xFF9CDCFE};
const Farbe Namensraum{u"Theme.CodeNamensraum", 0xFF000000, 0xFFDCDCDC};
const Farbe Eigenschaft{u"Theme.CodeEigenschaft", 0xFF000000, 0xFFDCDCDC};
const Farbe Parameter{u"Theme.CodeParameter", 0xFF1F377F, 0xFF9CDCFE};
const Farbe Konstante{u"Theme.CodeKonstante", 0xFF1F377F, 0xFF4FC1FF};
const Farbe Aufzaehlung{u"Theme.CodeAufzaehlung", 0xFF2B91AF, 0xFFB8D7A3};
const Farbe Schnittstelle{u"Theme.CodeSchnittstelle", 0xFF2B91AF, 0xFFB8D7A3};
const Farbe Struktur{u"Theme.CodeStruktur", 0xFF2B91AF, 0xFF86C691};
const Farbe Makro{u"Theme.CodeMakro", 0xFF6F008A, 0xFFBEB7FF};

/// In the order of CodeArt, from the second on.
const Farbe* const Textfarben[] = {
    &Schluesselwort, &Bezeichner, &Zeichenkette, &Zahl,        &Kommentar, &Operator,  &Typ,
    &Funktion,       &Variable,   &Namensraum,   &Eigenschaft, &Parameter, &Konstante, &Aufzaehlung,
    &Schnittstelle,  &Struktur,   &Makro,
};

Pinsel Fest(uint32_t argb) {
    return Neu<Media::SolidColorBrush>(
        Media::Color{uint8_t(argb >> 24), uint8_t(argb >> 16), uint8_t(argb >> 8), uint8_t(argb)});
}

/// Light text tells a dark theme.
bool IstHell(const Pinsel& pinsel) {
    auto* einfarbig = Als<Media::SolidColorBrush>(pinsel);
    if (!einfarbig)
        return false;
    const auto c = einfarbig->Color();
    return 0.2126 * c.R + 0.7152 * c.G + 0.0722 * c.B > 128;
}

/// Something over the text, which must not shine through.
Ref<Popup> Fenster(VorlagenKontext& kontext, std::u16string_view name, PlacementMode platz,
                   const Ref<UIElement>& inhalt) {
    auto rahmen = Neu<Border>();
    rahmen->SetMaxWidth(620);
    rahmen->SetClipToBounds(true);
    rahmen->SetBorderThickness({1, 1, 1, 1});
    rahmen->SetPadding({1, 1, 1, 1});
    rahmen->SetChild(inhalt);
    kontext.Binde(*rahmen, Border::BackgroundProperty, Farben::KlappFlaeche);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, Farben::KlappRand);
    auto popup = kontext.Teil(name, Neu<Popup>());
    popup->SetPlacement(platz);
    popup->Schrumpft = true;
    popup->SetChild(rahmen);
    return popup;
}

Ref<TextBlock> Erklaerung(VorlagenKontext& kontext, std::u16string_view name, Thickness rand) {
    auto text = kontext.Teil(name, Neu<TextBlock>());
    text->SetMargin(rand);
    text->SetMaxWidth(600);
    text->SetTextWrapping(TextWrapping::Wrap);
    return text;
}

Ref<ListBox> Vorschlagsliste(VorlagenKontext& kontext) {
    auto liste = kontext.Teil(u"PART_Vorschlagsliste", Neu<ListBox>());
    liste->SetBackground(nullptr);
    liste->SetBorderThickness({});
    liste->SetMaxHeight(220);
    liste->SetMinWidth(180);
    return liste;
}

Ref<UIElement> Editor(CodeEditor& editor, VorlagenKontext& kontext) {
    auto rollbar = kontext.Teil(u"PART_Bildlauf", Neu<Layout::ScrollViewer>());
    rollbar->SetFocusable(false);
    rollbar->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rollbar->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rollbar->SetContent(kontext.Teil(u"PART_Ansicht", Neu<CodeAnsicht>(editor)));

    auto verborgen = [&](std::u16string_view name, const Ref<UIElement>& leiste) {
        leiste->SetVisibility(UI::Visibility::Collapsed);
        return kontext.Teil(name, leiste);
    };
    auto rahmen = Neu<Border>();
    // The text lies below the find bar, not under it, where it would hide hits.
    const auto suchleiste = verborgen(u"PART_Suchleiste", Neu<CodeSuchleiste>());
    Layout::DockPanel::SetDock(*suchleiste, Layout::Dock::Top);
    auto minimap = kontext.Teil(u"PART_Minimap", Neu<CodeMinimap>());
    Layout::DockPanel::SetDock(*minimap, Layout::Dock::Right);
    auto flaeche = Neu<Layout::DockPanel>();
    flaeche->FuegeHinzu(suchleiste);
    flaeche->FuegeHinzu(minimap);
    flaeche->FuegeHinzu(rollbar);
    rahmen->SetChild(flaeche);
    kontext.Binde(*rahmen, Border::BackgroundProperty, [](const CodeEditor& e) {
        return e.Background() ? Pinsel(e.Background()) : Suche(e, Farben::Flaeche);
    });
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const CodeEditor& e) {
        return e.BorderBrush() ? Pinsel(e.BorderBrush()) : Suche(e, Farben::Rand);
    });
    kontext.Binde(*rahmen, Border::BorderThicknessProperty, Control::BorderThicknessProperty);

    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(rahmen);
    wurzel->FuegeHinzu(kontext.Teil(u"PART_Uebersicht", Neu<CodeUebersichtsleiste>()));
    wurzel->FuegeHinzu(verborgen(u"PART_Zeilensprung", Neu<CodeZeilensprung>()));
    wurzel->FuegeHinzu(
        Fenster(kontext, u"PART_Vorschlaege", PlacementMode::Bottom, Vorschlagsliste(kontext)));
    for (auto& [fenster, platz, text, rand] :
         {std::tuple{u"PART_Hilfe", PlacementMode::Top, u"PART_Parameterhilfe", Thickness{4, 2, 4, 2}},
          {u"PART_Kurzinfo", PlacementMode::Bottom, u"PART_KurzinfoText", Thickness{6, 3, 6, 3}}}) {
        auto popup = Fenster(kontext, fenster, platz, Erklaerung(kontext, text, rand));
        popup->Child()->SetIsHitTestVisible(false);
        wurzel->FuegeHinzu(popup);
    }
    return wurzel;
}

} // namespace

ControlTemplate* CodeEditor::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<CodeEditor>(Editor);
    return vorlage.get();
}

Codefarben Codefarben::Von(const CodeEditor& editor) {
    // What a theme lacks.
    static const Pinsel auswahl = Fest(0x660078D4), treffer = Fest(0x55F2A63C), klammer = Fest(0x40808080);
    static const Pinsel warnung = Fest(0xFF9D5D00), fehler = Fest(0xFFE51400), hinweis = Fest(0xFF808080);
    static const Pinsel haltHell = Fest(0xFFFFF29D), haltDunkel = Fest(0x55FFD400);
    static const Pinsel rufHell = Fest(0xFFB4E4B4), rufDunkel = Fest(0x553CA03C);
    auto finde = [&](const Farbschluessel& schluessel, const Pinsel& sonst) {
        const Pinsel gefunden = Suche(editor, schluessel);
        return gefunden ? gefunden : sonst;
    };

    Codefarben f;
    f.Text[0] = TextElement::WirksamerVordergrund(editor);
    const bool dunkel = IstHell(f.Text[0]);
    const auto& ersatz = *(dunkel ? Fluent::Dunkel() : Fluent::Hell()).Ressourcen;
    for (size_t i = 1; i < f.Text.size(); i++) {
        const Farbe& schluessel = *Textfarben[i - 1];
        f.Text[i] = Suche(editor, schluessel);
        if (!f.Text[i])
            f.Text[i] = ersatz.TryGet(schluessel).value_or(f.Text[0]);
    }
    f.Nummer = finde(Themes::Farben::TextSekundaer, f.Text[0]);
    f.Rand = editor.Background() ? Pinsel(editor.Background()) : Suche(editor, Themes::Farben::Flaeche);
    f.Auswahl = finde(CodeEditor::Auswahlfarbe, auswahl);
    f.Treffer = finde(CodeEditor::Trefferfarbe, treffer);
    f.Klammer = finde(CodeEditor::Klammerfarbe, klammer);
    f.Hinweis = finde(Themes::Farben::TextSekundaer, hinweis);
    f.Warnung = finde(Themes::Farben::Warnung, warnung);
    f.Fehler = finde(Themes::Farben::Kritisch, fehler);
    f.Ausfuehrung = dunkel ? haltDunkel : haltHell;
    f.Aufrufer = dunkel ? rufDunkel : rufHell;
    return f;
}

} // namespace Tervan::UI::Controls
