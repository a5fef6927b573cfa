#include "ui/editor/Hilfsfenster.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

void Hilfsfenster::OeffneBei(int32_t ort, const CodeEditor& editor, Popup& popup) {
    CodeAnsicht* ansicht = editor.Ansicht();
    if (!ansicht)
        return;
    const auto [zeile, spalte] = editor.Document().Position(ort);
    popup.SetPlacementTarget(Schwach<UIElement>(ansicht));
    popup.SetAusschnitt({ansicht->ZeichenX(zeile, spalte), ansicht->ZeilenY(zeile) - ansicht->Offset().Y, 0,
                         ansicht->Zeilenhoehe()});
    popup.SetIsOpen(true);
}

bool Hilfsfenster::Folge(int32_t ort, const CodeEditor& editor, Popup* popup) {
    if (!popup)
        return false;
    CodeAnsicht& ansicht = *editor.Ansicht();
    const double y = ansicht.ZeilenY(editor.Document().ZeileVon(ort)) - ansicht.Offset().Y;
    if (y + ansicht.Zeilenhoehe() <= 0 || y >= ansicht.Lage().Height)
        return false;
    OeffneBei(ort, editor, *popup);
    return true;
}

} // namespace Tervan::UI::Controls
