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

} // namespace Tervan::UI::Controls
