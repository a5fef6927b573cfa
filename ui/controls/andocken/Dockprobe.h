/*
 * Gives a test a docking manager in a window of its own, contents to put into it and a drag of the
 * pointer to move them. Anordnung walks from the root through the split panels down to the groups
 * and writes one line, so that a whole layout can be compared with one string. Ziehe and Anordnung
 * run the frames themselves; after other changes a test has to do so before it measures.
 */
#pragma once

#include "basis/objekte/Wert.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitPanel.h"
#include "ui/hosts/Probefenster.h"
#include "ui/text/TextBlock.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {

/// A manager in a window of 1000 to 600, and its layout as a line of text.
struct Dockprobe : testing::Test {
    Dockprobe() { fenster->Bilder(); }

    static Ref<UIElement> Text(const std::u16string& titel) {
        auto text = Neu<TextBlock>();
        text->SetText(u"Inhalt von " + titel);
        text->SetMargin({8, 8, 8, 8});
        return text;
    }
    static Ref<DockPane> Pane(const std::u16string& id) { return DockPane::Mit(id, id, Text(id)); }
    static Ref<DockDocument> Dokument(const std::u16string& id) {
        return DockDocument::Mit(id, id, Text(id));
    }

    /// "a" or "[a b*]": a group and the selected content; documents in "<…>".
    static std::string AlsText(const DockTabGroup& gruppe) {
        std::string text = gruppe.IsDocumentGroup() ? "<" : "[";
        // The opening bracket is the one character already there, so a blank goes before every
        // content but the first. The star appears only from two contents on: a lone one gives [q].
        for (const auto& inhalt : gruppe.Contents.Stand())
            text += (text.size() > 1 ? " " : "") + NachUtf8(inhalt->Id()) +
                    (gruppe.SelectedContent() == inhalt.get() && gruppe.Contents.Count() > 1 ? "*" : "");
        return text + (gruppe.IsDocumentGroup() ? ">" : "]");
    }
    // An absolute 250 gives 250, one star gives * and half a star 0,5*.
    static std::string AlsText(Layout::GridLength laenge) {
        const std::string zahl = NachUtf8(WertText(laenge.Value));
        return laenge.IsAbsolute() ? zahl : laenge.Value == 1 ? "*" : zahl + "*";
    }
    /// Rows in "(…)", columns in "{…}", each child with its length.
    static std::string AlsText(UIElement* knoten) {
        if (auto* gruppe = Als<DockTabGroup>(knoten))
            return AlsText(*gruppe);
        auto* teilung = Als<DockSplitPanel>(knoten);
        if (!teilung)
            return "-";
        const bool zeile = teilung->Orientation() == Layout::Orientation::Horizontal;
        std::string text = zeile ? "(" : "{";
        for (UIElement& kind : teilung->Children)
            text += (text.size() > 1 ? " " : "") + AlsText(&kind) + ":" +
                    AlsText(DockSplitPanel::GetLength(kind));
        return text + (zeile ? ")" : "}");
    }
    std::string Anordnung() { return fenster->Bilder(), AlsText(manager->Root()); }

    // Needs at least one point, because the release is at the last one.
    void Ziehe(Point von, std::initializer_list<Point> nach) {
        fenster->Druecke(von);
        for (const Point& ort : nach)
            fenster->Bewege(ort);
        fenster->Lasse(*(nach.end() - 1));
        fenster->Bilder();
    }
    /// Where the title stands in the tab of a content.
    Point Reiter(DockContent& inhalt) {
        fenster->Bilder();
        for (const auto& kopf : inhalt.Gruppe()->Koepfe())
            if (&kopf->Item() == &inhalt)
                return fenster->Mitte(*kopf->GetTemplateChild<UIElement>(u"PART_Text"));
        return {-1, -1};
    }

    // Stands before the window, which takes it when it is made.
    Ref<DockManager> manager = Neu<DockManager>();
    Hosts::Probefenster fenster{manager, 1000, 600};
};

} // namespace Tervan::UI::Controls
