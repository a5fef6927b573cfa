#include "app/Klassenseite.h"

#include "basis/Text.h"
#include "ui/core/animation/Animator.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixLaufzeitLeser.h"
#include "ui/larix/Werteleser.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

using namespace Markup::Laufzeit;

/// Of classes that stand for a window or belong to one place alone, none can be a child.
std::u16string SeiteMitAllen(std::vector<const Typ*>& typen) {
    std::u16string seite = uR"(<WrapPanel xmlns="urn:tervan:larix" Background="White">)";
    for (const Typ* typ : Typ::Alle())
        if (LarixLaufzeit::TryTyp(typ->Name()) == typ) {
            typen.push_back(typ);
            seite += Verbinde(u"<Border Width=\"120\" Height=\"60\" Margin=\"2\" BorderBrush=\"Silver\" "
                              u"BorderThickness=\"1\">",
                              TextImElement(*typ), u"</Border>\n");
        }
    return seite + u"</WrapPanel>";
}

TEST(Klassenseite, JedeKlasseLaesstSichLesenZeigenUndAendern) {
    std::vector<const Typ*> typen;
    auto ansicht = LarixLaufzeitLeser::Lies(SeiteMitAllen(typen), nullptr, {});
    for (const LarixMeldung& m : ansicht->Meldungen())
        ADD_FAILURE() << NachUtf8(Verbinde(typen.at(size_t(m.Zeile - 1))->Name(), u": ", m.Text));
    ASSERT_TRUE(ansicht->Wurzel());
    Hosts::Probefenster fenster(ansicht->Wurzel(), 1280, 800);
    // What moves on and on must rest for those who want it so.
    ansicht->Wurzel()->SetValue(Animation::Bewegung::ReduziertProperty, true);
    EXPECT_LT(fenster->Bilder(), 100);
    fenster->BehalteBild(u"AlleKlassen");

    // Every property takes a text that fits its type, unless the class refuses the value just now; and the
    // page still comes to rest.
    for (const Typ* typ : typen) {
        std::u16string attribute;
        for (const Typ* t = typ; t; t = t->Basis())
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* e = dynamic_cast<const TervanProperty<>*>(glied);
                    e && !e->Attached() && !e->ReadOnly())
                    if (auto wert = Beispielwert(e->Werttyp()))
                        attribute += Verbinde(u" ", e->Name(), u"=\"", *wert, u"\"");
        auto einzeln = LarixLaufzeitLeser::Lies(
            Verbinde(u"<Border xmlns=\"urn:tervan:larix\"><", typ->Name(), attribute, u"/></Border>"),
            nullptr, {});
        for (const LarixMeldung& m : einzeln->Meldungen())
            if (m.Id != u"LXL0105" && !m.Text.starts_with(Verbinde(typ->Name(), u" passt nicht in")))
                ADD_FAILURE() << NachUtf8(Verbinde(typ->Name(), u": ", m.Text));
        Hosts::Probefenster probe(einzeln->Wurzel(), 200, 100);
        einzeln->Wurzel()->SetValue(Animation::Bewegung::ReduziertProperty, true);
        EXPECT_LT(probe->Bilder(), 100) << NachUtf8(typ->Name());
    }
}

} // namespace
} // namespace Tervan::UI
