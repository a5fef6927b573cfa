/*
 * Shows a label in a test window and checks how it is read out, how the keyboard reaches and
 * triggers its links, and how overlapping and empty ranges are handled.
 */
#include "ui/controls/inhalt/LinkLabel.h"

#include "basis/proben/Testfehler.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

Ref<LinkLabelLink> Link(int32_t start, int32_t laenge) {
    auto link = Neu<LinkLabelLink>();
    link->SetStart(start);
    link->SetLength(laenge);
    return link;
}

TEST(LinkLabel, MachtTeileSeinesTextesKlickbar) {
    auto label = Neu<LinkLabel>();
    label->SetText(u"Siehe Handbuch oder Hilfe");
    // Added before the link that precedes it in the text, and far too long: it must be sorted
    // behind the other and cut off at the end, leaving "Hilfe".
    label->Links.Add(Link(20, 99));
    label->Links.Add(Link(6, 8));
    std::string spur;
    label->LinkClicked += [&](LinkLabel&, LinkLabelLink& link) {
        spur += std::to_string(link.Start()) + " ";
        link.SetVisited(true); // the focus stays on it
    };
    const Hosts::Probefenster fenster(label, 400, 40);
    fenster->Bild();
    EXPECT_EQ(fenster->Vorgelesen(), R"(Fenster
  Text "Siehe Handbuch oder Hilfe"
    Verweis "Handbuch" [Aufrufen]
    Verweis "Hilfe" [Aufrufen]
)");
    fenster->Taste(Eingabe::Key::Tab);
    fenster->Taste(Eingabe::Key::Enter);
    fenster->Taste(Eingabe::Key::Tab);
    fenster->Taste(Eingabe::Key::Enter);
    EXPECT_EQ(spur, "6 20 ");
    // The range from 10 to 12 lies within the one from 6 to 14.
    EXPECT_EQ(Fehlertext([&] { label->Links.Add(Link(10, 2)); }),
              "InvalidOperationException: Der Bereich (10, 2) überlappt einen anderen Link (6, 8).");
    label->SetLinkArea({});
    EXPECT_EQ(label->Links.Count(), 0);
}

} // namespace
} // namespace Tervan::UI::Controls
