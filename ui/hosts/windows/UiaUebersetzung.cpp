/*
 * Turns nodes of the accessibility tree into the numbers and values of UI Automation, and
 * rectangles and points between window units and the screen. The functions keep no state and can
 * be called in any order; what they need to know comes in as arguments. Wert is the centre for
 * properties and uses the others for control types and for whether a node can be seen. An empty
 * Variante means that the node has nothing to say about a property, which is different from false
 * or 0.
 */
#include "ui/hosts/windows/UiaUebersetzung.h"

#include "basis/fehler/Meldung.h"
#include "basis/objekte/Aufzaehlung.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Uia;
using namespace Automation;

int32_t UiaUebersetzung::Steuerelementart(AutomationRolle rolle) {
    // The role's number is the index, so the entries must stand in the order of AutomationRolle. A
    // role added in the middle without its entry here would shift all the roles after it. Several
    // roles may share a type, as Schaltflaeche and Umschaltflaeche do.
    constexpr int32_t arten[] = {
        UIA_CustomControlTypeId,      // Keine
        UIA_WindowControlTypeId,      // Fenster
        UIA_GroupControlTypeId,       // Gruppe
        UIA_TextControlTypeId,        // Text
        UIA_ButtonControlTypeId,      // Schaltflaeche
        UIA_CheckBoxControlTypeId,    // Kontrollkaestchen
        UIA_RadioButtonControlTypeId, // Optionsfeld
        UIA_EditControlTypeId,        // Eingabefeld
        UIA_ListControlTypeId,        // Liste
        UIA_ListItemControlTypeId,    // Listeneintrag
        UIA_TreeControlTypeId,        // Baum
        UIA_TreeItemControlTypeId,    // Baumeintrag
        UIA_TabItemControlTypeId,     // Registerkarte
        UIA_MenuControlTypeId,        // Menue
        UIA_MenuItemControlTypeId,    // Menueeintrag
        UIA_ScrollBarControlTypeId,   // Bildlaufleiste
        UIA_SliderControlTypeId,      // Schieberegler
        UIA_ProgressBarControlTypeId, // Fortschritt
        UIA_ImageControlTypeId,       // Bild
        UIA_ToolTipControlTypeId,     // QuickInfo
        UIA_ComboBoxControlTypeId,    // Kombinationsfeld
        UIA_ButtonControlTypeId,      // Umschaltflaeche
        UIA_CheckBoxControlTypeId,    // Schalter
        UIA_SpinnerControlTypeId,     // Drehfeld
        UIA_TabControlTypeId,         // Registerliste
        UIA_MenuBarControlTypeId,     // Menueleiste
        UIA_SeparatorControlTypeId,   // Trennlinie
        UIA_PaneControlTypeId,        // Bildlaufbereich
        UIA_EditControlTypeId,        // Kennwortfeld
        UIA_DataGridControlTypeId,    // Tabelle
        UIA_DataItemControlTypeId,    // Tabellenzeile
        UIA_DataItemControlTypeId,    // Tabellenzelle
        UIA_HeaderItemControlTypeId,  // Spaltenkopf
        UIA_HyperlinkControlTypeId,   // Verweis
        UIA_ThumbControlTypeId,       // Teiler
        UIA_WindowControlTypeId,      // Dialog
        UIA_CalendarControlTypeId,    // Kalender
        UIA_ComboBoxControlTypeId,    // Datumsfeld
        UIA_SplitButtonControlTypeId, // Teilknopf
        UIA_EditControlTypeId,        // Suchfeld
        UIA_GroupControlTypeId,       // Optionsgruppe
        UIA_ToolBarControlTypeId,     // Werkzeugleiste
        UIA_StatusBarControlTypeId,   // Statusleiste
        UIA_GroupControlTypeId,       // Benachrichtigung
    };
    // Roles past the end of the table become custom controls: with 44 entries, 43 is the last that
    // is looked up.
    return size_t(rolle) < std::size(arten) ? arten[size_t(rolle)] : UIA_CustomControlTypeId;
}

/// A date field without a drop-down is only what stands around its parts.
int32_t UiaUebersetzung::Steuerelementart(const BarriereKnoten& knoten) {
    // The one role whose type also depends on the patterns; the others go straight to the table.
    return knoten.Rolle == AutomationRolle::Datumsfeld && !Hat(knoten.Muster, BarriereMuster::Klappbar)
               ? int32_t(UIA_GroupControlTypeId)
               : Steuerelementart(knoten.Rolle);
}

BarriereMuster UiaUebersetzung::Muster(int32_t muster) {
    using enum BarriereMuster;
    // Gives a single flag for a pattern id. Ids without a counterpart give Keines and not an
    // error.
    switch (muster) {
    case UIA_InvokePatternId:
        return Aufruf;
    case UIA_SelectionPatternId:
        return Auswahlbereich;
    case UIA_ValuePatternId:
        return Werthaltig;
    case UIA_RangeValuePatternId:
        return Bereich;
    case UIA_ScrollPatternId:
        return Rollbar;
    case UIA_ExpandCollapsePatternId:
        return Klappbar;
    case UIA_GridPatternId:
        return Gitter;
    case UIA_GridItemPatternId:
        return Gittereintrag;
    case UIA_SelectionItemPatternId:
        return Auswahleintrag;
    case UIA_TablePatternId:
        return Tabellenmuster;
    case UIA_TableItemPatternId:
        return Tabelleneintrag;
    case UIA_TextPatternId:
        return Textinhalt;
    case UIA_TogglePatternId:
        return Umschalter;
    case UIA_TransformPatternId:
        return Verschiebbar;
    case UIA_ScrollItemPatternId:
        return Rolleintrag;
    default:
        return Keines;
    }
}

std::vector<int32_t> UiaUebersetzung::Eigenschaften(BarriereEigenschaft geaenderte,
                                                    const BarriereKnoten& knoten) {
    using enum BarriereEigenschaft;
    // Pairs a change in the tree with the property to report. One change may lead to several
    // numbers: Zustand stands for being enabled and, for selection items, also for being selected.
    const struct {
        BarriereEigenschaft Anlass;
        int32_t Eigenschaft;
        // Rows without a condition apply to any node. A password field drops its value row, so a
        // change of its text isn't announced as a value.
        bool Gilt = true;
    } alle[] = {
        {Name, UIA_NamePropertyId},
        {Hilfetext, UIA_HelpTextPropertyId},
        {Zustand, UIA_IsEnabledPropertyId},
        {Wert, UIA_ValueValuePropertyId, !knoten.Kennwort},
        {Bereich, UIA_RangeValueValuePropertyId},
        {Umschalten, UIA_ToggleToggleStatePropertyId},
        {Klappen, UIA_ExpandCollapseExpandCollapseStatePropertyId},
        {Zustand, UIA_SelectionItemIsSelectedPropertyId, Hat(knoten.Muster, BarriereMuster::Auswahleintrag)},
    };
    std::vector<int32_t> ids;
    // The numbers come out in the order of the table, which the tests rely on; if no flag fits,
    // the list is empty.
    for (const auto& [anlass, eigenschaft, gilt] : alle)
        if (gilt && Hat(geaenderte, anlass))
            ids.push_back(eigenschaft);
    return ids;
}

namespace {

template <typename T>
Variante Wenn(bool gilt, T wert) {
    // The value is worked out before the call even when gilt is false, so expressions passed here
    // must work for any node, not just for the role they are meant for.
    return gilt ? Variante(std::move(wert)) : Variante();
}
// 0 or less means unknown, so positions, set sizes and levels are given from 1 on.
Variante Zahl(int32_t wert) { return Wenn(wert > 0, wert); }
// The text is copied on purpose of order: a move could empty it before the first argument has been
// worked out.
Variante Nichtleer(std::u16string text) { return Wenn(!text.empty(), text); }

Variante Rollenzusatz(const BarriereKnoten& knoten) {
    using enum AutomationZustand;
    // Adds what the control type can't tell: a Schalter is sent as a check box and a
    // Benachrichtigung as a group, so these words set them apart.
    switch (knoten.Rolle) {
    case AutomationRolle::Schalter:
        return u"switch";
    case AutomationRolle::Benachrichtigung:
        return u"alert";
    case AutomationRolle::Eingabefeld: // of a terminal: it takes keys, though its text isn't edited
        // Both flags must be missing. A field that can be edited and one marked as read-only each
        // carry one of them and so get no extra word.
        return Wenn(Hat(knoten.Muster, BarriereMuster::Textinhalt) &&
                        (knoten.Zustand & (Editierbar | Schreibgeschuetzt)) == Keiner,
                    std::u16string(u"terminal"));
    default:
        return {};
    }
}

Variante Zusaetze(const BarriereKnoten& knoten) {
    // Entries are strung together as name=value; so a modal node with several lines gives
    // "multiline=true;modal=true;". With neither, the answer is empty.
    std::u16string alle;
    if (Hat(knoten.Zustand, AutomationZustand::Mehrzeilig))
        alle += u"multiline=true;";
    if (knoten.Modal)
        alle += u"modal=true;";
    return Nichtleer(alle);
}

} // namespace

Variante UiaUebersetzung::Wert(const BarriereKnoten& knoten, int32_t eigenschaft, bool fokussiert,
                               const Media::Rect& wurzel) {
    using enum AutomationRolle;
    const AutomationRolle rolle = knoten.Rolle;
    switch (eigenschaft) {
    case UIA_ControlTypePropertyId:
        return Steuerelementart(knoten);
    case UIA_LocalizedControlTypePropertyId:
        // A search field is sent as an edit control, so it brings its own wording; for other roles
        // the empty value leaves the name to UI Automation.
        return Wenn(rolle == Suchfeld,
                    std::u16string(Controls::Standardtexte::Text(Controls::Standardtext::Suchfeld)));
    case UIA_NamePropertyId:
        return knoten.Name;
    case UIA_HasKeyboardFocusPropertyId:
        return fokussiert;
    case UIA_IsKeyboardFocusablePropertyId:
        return Hat(knoten.Zustand, AutomationZustand::Fokussierbar);
    case UIA_IsEnabledPropertyId:
        return Hat(knoten.Zustand, AutomationZustand::Aktiv);
    case UIA_AutomationIdPropertyId:
        return Verbinde(u"k", knoten.Id);
    case UIA_ClassNamePropertyId:
        // Built from the role and not from the C++ class, so a TextBox answers with
        // Tervan.UI.Eingabefeld. Renaming a role changes what other programs see.
        return Verbinde(u"Tervan.UI.", AufzaehlungsText(rolle));
    case UIA_HelpTextPropertyId:
    case UIA_FullDescriptionPropertyId:
        return Nichtleer(knoten.Hilfetext);
    case UIA_IsControlElementPropertyId:
        return true;
    case UIA_IsContentElementPropertyId:
        // Scroll bars, separators and splitters serve to operate the window; they stay controls
        // but are left out of the content.
        return rolle != Bildlaufleiste && rolle != Trennlinie && rolle != Teiler;
    case UIA_IsPasswordPropertyId:
        return knoten.Kennwort;
    case UIA_IsOffscreenPropertyId:
        // Any one of the three is enough. The empty case needs its own check, because Schneidet
        // can say yes to a rectangle without size.
        return knoten.Abgeschnitten || knoten.Rechteck.IsEmpty() || !Schneidet(knoten.Rechteck, wurzel);
    case UIA_OrientationPropertyId:
        return Wenn(rolle == Teiler, int32_t(knoten.TeilerAusrichtung()));
    case UIA_FrameworkIdPropertyId:
        return u"Tervan.UI";
    case UIA_AriaRolePropertyId:
        return Rollenzusatz(knoten);
    case UIA_AriaPropertiesPropertyId:
        return Zusaetze(knoten);
    case UIA_LiveSettingPropertyId:
        return int32_t(knoten.Live);
    case UIA_PositionInSetPropertyId:
        return Zahl(knoten.PositionImSatz);
    case UIA_SizeOfSetPropertyId:
        return Zahl(knoten.GroesseDesSatzes);
    case UIA_LevelPropertyId:
        return Zahl(knoten.Ebene);
    case UIA_IsDialogPropertyId:
        // Other roles give an empty value here, not false.
        return Wenn(rolle == Dialog, true);
    default:
        return {};
    }
}

UiaRect UiaUebersetzung::Bildschirm(const Media::Rect& r, double skalierung, double x, double y) {
    // Written as a negated test so that a size that is not a number also gives the empty
    // rectangle, as 0 and negative sizes do.
    if (!(r.Width > 0 && r.Height > 0))
        return {};
    // Scales first and then adds the origin, which is already in screen pixels: with a scale of 2
    // and an origin of 50, x = 5 becomes 60.
    return {x + r.X * skalierung, y + r.Y * skalierung, r.Width * skalierung, r.Height * skalierung};
}

Media::Point UiaUebersetzung::Einheiten(double x, double y, double skalierung, double ursprungX,
                                        double ursprungY) {
    // Reverses Bildschirm for a point. Places that aren't finite, and scales that are 0, negative
    // or not a number, give -1, -1 before anything is divided.
    if (!std::isfinite(x) || !std::isfinite(y) || !(skalierung > 0))
        return {-1, -1};
    // The origin goes off before the division, in the reverse order of Bildschirm: (60 - 50) / 2 =
    // 5.
    return {(x - ursprungX) / skalierung, (y - ursprungY) / skalierung};
}

bool UiaUebersetzung::Schneidet(const Media::Rect& a, const Media::Rect& b) {
    // Strict comparisons, so touching edges don't count. A rectangle without size inside the other
    // does: for x = 5 and width 0 within 0 to 10, both 5 < 10 and 0 < 5 hold.
    return a.X < b.X + b.Width && b.X < a.X + a.Width && a.Y < b.Y + b.Height && b.Y < a.Y + a.Height;
}

} // namespace Tervan::UI::Hosts::Windows
