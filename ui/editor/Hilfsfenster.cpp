#include "ui/editor/Hilfsfenster.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

/// The lower edge of the parameter help, if it stands right below an edge of the view. Otherwise that edge.
static double Darunter(double kante, const Popup& hilfe, const CodeAnsicht& ansicht) {
    const auto nachHier = ansicht.LokalZuWurzel().TryInvert();
    if (!hilfe.IsOpen() || !hilfe.Child() || !nachHier)
        return kante;
    const Rect dort = Visual::Transformiere(Popup::Huelle(*hilfe.Child()), *nachHier);
    return std::abs(dort.Y - kante) < 1 ? dort.Bottom() : kante;
}

void Hilfsfenster::OeffneBei(int32_t ort, const CodeEditor& editor, Popup& popup) {
    CodeAnsicht* ansicht = editor.Ansicht();
    if (!ansicht)
        return;
    const auto [zeile, spalte] = editor.Document().Position(ort);
    const double oben = ansicht->ZeilenY(zeile) - ansicht->Offset().Y;
    double unten = oben + ansicht->Zeilenhoehe();
    const auto* hilfe = editor.GetTemplateChild<Popup>(u"PART_Hilfe");
    if (hilfe == &popup) { // of a call that may go over several lines
        const int32_t letzte = editor.Document().ZeileVon(std::max(ort, editor.CaretIndex()));
        unten += ansicht->ZeilenY(letzte) - ansicht->ZeilenY(zeile);
    } else if (hilfe) {
        unten = Darunter(unten, *hilfe, *ansicht);
    }
    popup.SetPlacementTarget(Schwach<UIElement>(ansicht));
    popup.SetAusschnitt({ansicht->ZeichenX(zeile, spalte), oben, 0, unten - oben});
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
