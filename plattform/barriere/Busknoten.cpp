/*
 * Reads UI Automation elements and puts what they say into the role numbers, state bits and
 * interface sets of the accessibility bus. Busknoten::Lies drives it: it looks for an inner text
 * field, has Busangaben::Lies gather the description, then reads the text and last the caret and
 * selection. A Leser wraps one element for the length of such a read and turns its properties and
 * patterns into bus terms. The steps build on each other, since the text depends on the interfaces
 * found and the caret on the text. Patterns are asked of the element itself first and of its inner
 * field after that.
 */
#include "plattform/barriere/Busknoten.h"

#include "basis/text/Text.h"

namespace Tervan::Barriere {

using namespace Uia;

// Takes the number of a state, not its mask, so it must lie between 0 and 63 for the shift.
// Freigegeben joins bits 8 and 24 and could never equal a single bit, which is why the two stand
// here one by one.
std::string_view Zustand::Name(int nummer) {
    switch (Bit(nummer)) {
    case Aktiv:
        return "active";
    case Angekreuzt:
        return "checked";
    case Editierbar:
        return "editable";
    case Bit(8):
        return "enabled";
    case Aufklappbar:
        return "expandable";
    case Aufgeklappt:
        return "expanded";
    case Fokussierbar:
        return "focusable";
    case Fokussiert:
        return "focused";
    case Gedrueckt:
        return "pressed";
    case Waehlbar:
        return "selectable";
    case Gewaehlt:
        return "selected";
    case Bit(24):
        return "sensitive";
    case Gezeigt:
        return "showing";
    case Sichtbar:
        return "visible";
    case Unbestimmt:
        return "indeterminate";
    default:
        return {};
    }
}

namespace {

/// Reads what an element says.
class Leser {
public:
    // Keeps only a reference, so the element has to outlive the Leser. The other members are
    // filled through Wert, which uses element_: it has to stay declared before them.
    explicit Leser(IRawElementProviderSimple& element)
        : element_(element), art_(Wert<int32_t>(UIA_ControlTypePropertyId)),
          rolle_(Wert<std::u16string>(UIA_AriaRolePropertyId)),
          angaben_(Wert<std::u16string>(UIA_AriaPropertiesPropertyId)) {}

    // A property that is missing or of another type counts as T(): false, 0 or an empty text. So
    // an element silent about being offscreen is taken as showing, but one silent about being
    // enabled as not enabled.
    template <typename T>
    T Wert(int32_t eigenschaft) const {
        const Variante wert = element_.GetPropertyValue(eigenschaft);
        auto* text = std::get_if<T>(&wert);
        return text ? *text : T();
    }
    std::string Text(int32_t eigenschaft) const { return NachUtf8(Wert<std::u16string>(eigenschaft)); }

    uint32_t Rolle() const;
    uint64_t Zustand() const;
    Schnittstelle Schnittstellen() const;
    std::string Baumhaken() const;
    bool IstKopf(std::string_view text) const;

    // Null both when the element lacks the pattern and when its provider does not implement T, so
    // callers test the pointer alone.
    template <typename T>
    T* Muster(int32_t muster) const {
        return dynamic_cast<T*>(element_.GetPatternProvider(muster));
    }

private:
    bool Hat(int32_t muster) const { return element_.GetPatternProvider(muster); }
    // A plain search for a piece of the text, so key and value have to be given together, as in
    // "modal=true".
    bool Sagt(std::u16string_view angabe) const { return angaben_.find(angabe) != angaben_.npos; }
    uint64_t Schalterstellung() const;
    uint64_t Richtung() const;

    IRawElementProviderSimple& element_;
    const int32_t art_;
    const std::u16string rolle_, angaben_;
};

// The role "alert" wins over any control type. After that the type decides, refined by patterns
// where one type serves for several roles. Schalterstellung compares the result with 62, so giving
// a control that number, or taking it away, also changes the states it reports.
uint32_t Leser::Rolle() const {
    if (rolle_ == u"alert")
        return RolleMeldung;
    switch (art_) {
    case UIA_ButtonControlTypeId:
        return Hat(UIA_TogglePatternId) ? 62 : 43;
    case UIA_CalendarControlTypeId:
        return 5;
    case UIA_CheckBoxControlTypeId:
        return rolle_ == u"switch" ? 62 : 7;
    case UIA_ComboBoxControlTypeId:
        return 11;
    case UIA_EditControlTypeId:
        return Wert<bool>(UIA_IsPasswordPropertyId) ? 40 : rolle_ == u"terminal" ? 60 : 61;
    case UIA_HyperlinkControlTypeId:
        return 88;
    case UIA_ImageControlTypeId:
        return 27;
    case UIA_ListItemControlTypeId: // of rows, readers don't tell when they are checked
        return Hat(UIA_TogglePatternId) ? 7 : uint32_t(RolleListeneintrag);
    case UIA_ListControlTypeId:
        return RolleListe;
    case UIA_MenuControlTypeId:
        return 33;
    case UIA_MenuBarControlTypeId:
        return 34;
    case UIA_MenuItemControlTypeId:
        // The order counts: an item that can both be toggled and opened is reported as 8, not as
        // 33.
        return Hat(UIA_TogglePatternId) ? 8 : Hat(UIA_ExpandCollapsePatternId) ? 33 : 35;
    case UIA_ProgressBarControlTypeId:
        return 42;
    case UIA_RadioButtonControlTypeId:
        return 44;
    case UIA_ScrollBarControlTypeId:
        return 48;
    case UIA_SliderControlTypeId:
        return 51;
    case UIA_SpinnerControlTypeId:
        return 52;
    case UIA_StatusBarControlTypeId:
        return 54;
    case UIA_TabControlTypeId:
        return 38;
    case UIA_TabItemControlTypeId:
        return 37;
    case UIA_TextControlTypeId:
        return 29;
    case UIA_ToolBarControlTypeId:
        return 63;
    case UIA_ToolTipControlTypeId:
        return 64;
    case UIA_TreeControlTypeId:
        return 65;
    case UIA_TreeItemControlTypeId:
        return 91;
    case UIA_DataGridControlTypeId:
        return 55;
    case UIA_DataItemControlTypeId:
        return Hat(UIA_GridItemPatternId) ? 56 : 90;
    case UIA_GroupControlTypeId: // what opens is a button with all that it opens
        return Hat(UIA_ExpandCollapsePatternId) ? 62 : 39;
    case UIA_SplitButtonControlTypeId:
        return Hat(UIA_TogglePatternId) ? 62 : 129;
    case UIA_WindowControlTypeId:
        return Wert<bool>(UIA_IsDialogPropertyId) ? RolleDialog : RolleFenster;
    case UIA_PaneControlTypeId:
        return 49;
    case UIA_HeaderItemControlTypeId:
        return 57;
    case UIA_SeparatorControlTypeId:
    case UIA_ThumbControlTypeId:
        return 50;
    default:
        return 39; // a panel
    }
}

// What role 62 has switched on is Gedrueckt; everything else that toggles is Ankreuzbar, and
// Angekreuzt when on. A checked box thus gives Ankreuzbar | Angekreuzt, a button that is on gives
// Gedrueckt alone, and one that is off gives 0. The undecided state is Unbestimmt for both.
uint64_t Leser::Schalterstellung() const {
    using namespace Barriere::Zustand;
    auto* schalter = Muster<IUiaToggle>(UIA_TogglePatternId);
    if (!schalter)
        return 0;
    const bool knopf = Rolle() == 62;
    const int32_t stellung = schalter->GetToggleState();
    return (knopf ? 0 : Ankreuzbar) | (stellung == ToggleState_Indeterminate ? Unbestimmt
                                       : stellung != ToggleState_On          ? 0
                                       : knopf                               ? Gedrueckt
                                                                             : Angekreuzt);
}

/// Readers know the header of a cell.
bool Leser::IstKopf(std::string_view text) const {
    // Compares exact names, and those of column headers only. What is no cell of a table has no
    // header, and the answer is false.
    auto* zelle = Muster<IUiaTableItem>(UIA_TableItemPatternId);
    return zelle && std::ranges::any_of(zelle->GetColumnHeaderItems(), [&](const Element& kopf) {
               return Leser(*kopf).Text(UIA_NamePropertyId) == text;
           });
}

// The check mark of a tree item in words, for its description; empty for other elements and for
// tree items without a toggle. Angekreuzt and Unbestimmt never come together, so the order of
// these two tests does not matter.
std::string Leser::Baumhaken() const {
    using namespace Barriere::Zustand;
    const uint64_t z = art_ == UIA_TreeItemControlTypeId ? Schalterstellung() : 0;
    return !(z & Ankreuzbar) ? ""
           : z & Angekreuzt  ? "angekreuzt"
           : z & Unbestimmt  ? "teilweise angekreuzt"
                             : "nicht angekreuzt";
}

// Thumbs are asked for their orientation; for sliders, scroll bars and separators the longer side
// decides. One of 200 by 10 is Waagrecht, and so is a square one. These three must be fragments,
// or the cast to a reference throws.
uint64_t Leser::Richtung() const {
    using namespace Barriere::Zustand;
    if (art_ == UIA_ThumbControlTypeId)
        return Wert<int32_t>(UIA_OrientationPropertyId) == OrientationType_Vertical ? Senkrecht : Waagrecht;
    if (art_ != UIA_SliderControlTypeId && art_ != UIA_ScrollBarControlTypeId &&
        art_ != UIA_SeparatorControlTypeId)
        return 0;
    const UiaRect ort = dynamic_cast<IRawElementProviderFragment&>(element_).GetBoundingRectangle();
    return ort.width < ort.height ? Senkrecht : Waagrecht;
}

// Collects the bits one after another; nothing set is taken back later. Aktiv and Fokussiert are
// not read here.
uint64_t Leser::Zustand() const {
    using namespace Barriere::Zustand;
    uint64_t z = Sichtbar | Schalterstellung() | Richtung();
    auto wenn = [&](bool ja, uint64_t bits) { z |= ja ? bits : 0; };
    wenn(!Wert<bool>(UIA_IsOffscreenPropertyId), Gezeigt);
    wenn(Wert<bool>(UIA_IsEnabledPropertyId), Freigegeben);
    wenn(Wert<bool>(UIA_IsKeyboardFocusablePropertyId), Fokussierbar);
    wenn(Sagt(u"modal=true"), Modal);
    if (auto* klappe = Muster<IUiaExpandCollapse>(UIA_ExpandCollapsePatternId)) {
        const int32_t stand = klappe->GetExpandCollapseState();
        const bool menue = art_ == UIA_MenuItemControlTypeId; // readers say by what follows that it opens
        wenn(stand != ExpandCollapseState_LeafNode && !menue, Aufklappbar);
        wenn(stand == ExpandCollapseState_Expanded && !menue, Aufgeklappt);
    }
    if (auto* eintrag = Muster<IUiaSelectionItem>(UIA_SelectionItemPatternId)) {
        // A chosen radio button is told as checked, while other selectable items are told as
        // selected. Each gets one pair of bits, never both.
        const bool knopf = art_ == UIA_RadioButtonControlTypeId;
        z |= knopf ? Ankreuzbar : Waehlbar;
        wenn(eintrag->GetIsSelected(), knopf ? Angekreuzt : Gewaehlt);
    }
    if (auto* liste = Muster<IUiaSelection>(UIA_SelectionPatternId))
        wenn(liste->GetCanSelectMultiple(), Mehrfachauswahl);
    // An edit without a text pattern still says whether it has one line or several, but not
    // TextWaehlbar. Without a value pattern nothing counts as editable.
    if (art_ == UIA_EditControlTypeId || Hat(UIA_TextPatternId)) {
        auto* wert = Muster<IUiaValue>(UIA_ValuePatternId);
        wenn(wert && !wert->GetIsTextReadOnly(), Editierbar);
        z |= Sagt(u"multiline=true") ? Mehrzeilig : Einzeilig;
        wenn(Hat(UIA_TextPatternId), TextWaehlbar);
    }
    return z;
}

// Starts from Component, which every element gets, and adds one interface for each ability found.
// Because of the using enum, Text means the interface in here and not the method of that name.
Schnittstelle Leser::Schnittstellen() const {
    using enum Schnittstelle;
    Schnittstelle alle = Component;
    auto wenn = [&](bool ja, Schnittstelle schnittstelle) {
        if (ja)
            alle = alle | schnittstelle;
    };
    wenn(Hat(UIA_InvokePatternId) || Hat(UIA_TogglePatternId) || Hat(UIA_ExpandCollapsePatternId) ||
             Hat(UIA_SelectionItemPatternId),
         Action);
    // Pages stand beside their tabs: readers would call what is on them "not selected".
    wenn(Hat(UIA_SelectionPatternId) && art_ != UIA_TabControlTypeId, Selection);
    // A closed combo box shows a text, but has no entries that could be selected.
    wenn(Hat(UIA_TextPatternId) || (art_ == UIA_ComboBoxControlTypeId && Hat(UIA_ValuePatternId)), Text);
    // Follows the state instead of testing again, so that an object offers EditableText exactly
    // when it is told as editable.
    wenn((Zustand() & Barriere::Zustand::Editierbar) != 0, EditableText);
    wenn(Hat(UIA_RangeValuePatternId), Value);
    wenn(Hat(UIA_TablePatternId), Table);
    wenn(Hat(UIA_TableItemPatternId), TableCell);
    return alle;
}

} // namespace

// Reads the element, merges in its inner field if there is one, and then tidies the description.
// The braces fill the members by position, so their order has to match the declaration of
// Busangaben.
Busangaben Busangaben::Lies(IRawElementProviderSimple& element, IRawElementProviderSimple* feld) {
    const Leser leser(element);
    auto* bereich = leser.Muster<IUiaRangeValue>(UIA_RangeValuePatternId);
    Busangaben angaben{leser.Rolle(),
                       leser.Zustand(),
                       leser.Schnittstellen(),
                       leser.Text(UIA_NamePropertyId),
                       leser.Text(UIA_HelpTextPropertyId),
                       bereich ? bereich->GetValue() : 0,
                       leser.Wert<int32_t>(UIA_LevelPropertyId)};
    if (feld) {
        using namespace Barriere::Zustand;
        // The null ends the recursion after one level.
        const Busangaben innen = Lies(*feld, nullptr);
        // Only the states that concern writing come from the field; role, number and level stay
        // those of the outer element. The interfaces are joined completely, so a spinner can offer
        // both Value and Text.
        angaben.Zustand |= innen.Zustand & (Editierbar | Fokussierbar | Einzeilig | TextWaehlbar);
        angaben.Schnittstellen = angaben.Schnittstellen | innen.Schnittstellen;
        if (angaben.Name.empty())
            angaben.Name = innen.Name;
        // A description that only repeats the text in the field gives way to the field's own: with
        // "5" as help text and "5" in the field, the 5 would be heard twice.
        auto* text = dynamic_cast<IUiaValue*>(feld->GetPatternProvider(UIA_ValuePatternId));
        if (angaben.Beschreibung.empty() || (text && angaben.Beschreibung == NachUtf8(text->GetValueText())))
            angaben.Beschreibung = innen.Beschreibung;
    }
    // What readers have no place for, such as a colour, or the mark of a row in a tree.
    std::string weiteres = leser.Baumhaken();
    // A value is told here only if neither a range nor the Text interface already carries it. It
    // replaces the mark of a tree item, it does not join it.
    auto* wert = leser.Muster<IUiaValue>(UIA_ValuePatternId);
    if (wert && !bereich && !Hat(angaben.Schnittstellen, Schnittstelle::Text))
        weiteres = NachUtf8(wert->GetValueText());
    // Nothing is to be read twice.
    if (angaben.Beschreibung == angaben.Name || leser.IstKopf(angaben.Beschreibung))
        angaben.Beschreibung.clear();
    // Comes after the clearing above, so that no dropped text is joined again. A value "rot" and a
    // description "Rand" give "rot, Rand"; without a description it is just "rot".
    if (!weiteres.empty() && weiteres != angaben.Name)
        angaben.Beschreibung = weiteres + (angaben.Beschreibung.empty() ? "" : ", ") + angaben.Beschreibung;
    return angaben;
}

// Eltern and Kinder keep their defaults. Quelle and Feld have to be set before LiesText and
// LiesMarke, which reach the patterns through them.
Busknoten Busknoten::Lies(const Element& element, int32_t id) {
    Busknoten knoten;
    knoten.Id = id;
    knoten.Quelle = element;
    knoten.Feld = SucheFeld(element);
    // Assigns the base part only, so Id, Quelle and Feld stay as set above.
    static_cast<Busangaben&>(knoten) = Busangaben::Lies(*element, knoten.Feld.get());
    knoten.Text = knoten.LiesText();
    knoten.Marke = knoten.LiesMarke();
    return knoten;
}

// Spinners and combo boxes are searched, and edits that have no text pattern themselves. Only
// direct children are looked at, and the first with a text pattern is taken; null when there is
// none.
Element Busknoten::SucheFeld(const Element& element) {
    const Leser leser(*element);
    const int32_t art = leser.Wert<int32_t>(UIA_ControlTypePropertyId);
    const bool umschliesst = art == UIA_SpinnerControlTypeId || art == UIA_ComboBoxControlTypeId ||
                             (art == UIA_EditControlTypeId && !leser.Muster<IUiaText>(UIA_TextPatternId));
    if (!umschliesst)
        return nullptr;
    auto fragment = [](const Element& e) -> auto& { return dynamic_cast<IRawElementProviderFragment&>(*e); };
    Element kind = fragment(element).Navigate(NavigateDirection_FirstChild);
    while (kind && !kind->GetPatternProvider(UIA_TextPatternId))
        kind = fragment(kind).Navigate(NavigateDirection_NextSibling);
    return kind;
}

// Nothing means that the object has no Text interface; an object with an empty text gives an empty
// Bustext instead. It goes by the stored Schnittstellen, so these must have been read before. A
// length of -1 asks for the text without a limit.
std::optional<Bustext> Busknoten::LiesText() const {
    if (!Hat(Schnittstellen, Schnittstelle::Text))
        return std::nullopt;
    if (auto* text = Muster<IUiaText>(UIA_TextPatternId))
        return Bustext(text->GetDocumentRange()->GetText(-1));
    // Reached by a closed combo box, for instance, which has a value but no text pattern.
    auto* wert = Muster<IUiaValue>(UIA_ValuePatternId);
    return Bustext(wert ? wert->GetValueText() : u"");
}

// The role is the stored one, but the focus is asked for now, so Quelle must not be null.
bool Busknoten::IstUeberhoert() const {
    const Variante fokus = Quelle->GetPropertyValue(UIA_HasKeyboardFocusPropertyId);
    return (Rolle == RolleListe || Rolle == RolleListeneintrag) && fokus == Variante(true);
}

// The ranges count UTF-16 units, and Text turns them into characters. It should be as fresh as the
// ranges, since an older text may have its pairs elsewhere and shift the result. Without a text or
// a text pattern all places are 0.
Busmarke Busknoten::LiesMarke() const {
    auto* text = Text ? Muster<IUiaText>(UIA_TextPatternId) : nullptr;
    if (!text)
        return {};
    // Relies on at least one range being there; front() of an empty list is undefined.
    const Textbereich auswahl = text->GetTextSelection().front();
    return {Text->Zeichen(text->RangeFromPoint({})->Anfang()),
            {Text->Zeichen(auswahl->Anfang()), Text->Zeichen(auswahl->Ende())}};
}

} // namespace Tervan::Barriere
