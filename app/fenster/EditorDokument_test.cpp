#include "app/fenster/EditorDokument.h"

#include "basis/proben/Probeordner.h"
#include "ui/core/Dispatcher.h"

namespace Tervan::Studio::App {
namespace {

class EditorDokumentTest : public Probeordner {
protected:
    ~EditorDokumentTest() override { dispatcher->Dispose(); }

    Ref<EditorDokument> Oeffne(std::u16string_view name) const {
        auto dokument = Neu<EditorDokument>(In(name));
        dokument->Zeige(Dateitext::Lies(In(name)));
        return dokument;
    }
    void Warte(const Aufgabe<>& auf) const {
        while (!auf.IstFertig()) {
            dispatcher->Wartegriff().Warte(10);
            dispatcher->Abarbeiten();
        }
        EXPECT_FALSE(auf.Fehler());
    }

    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
};

TEST_F(EditorDokumentTest, GetipptesUeberlebtWasUnterdessenGeschieht) {
    Schreibe(u"a.txt", "eins\n");
    const auto dokument = Oeffne(u"a.txt");
    dokument->Editor().ReplaceSelection(u"x");
    const auto speicherung = dokument->SpeichereAsync();
    dokument->Editor().ReplaceSelection(u"y");
    Warte(speicherung);
    EXPECT_EQ(Lies(u"a.txt"), "xeins\n");
    EXPECT_TRUE(dokument->Geaendert()) << "typed while it was saved";

    Schreibe(u"a.txt", "fremd, und länger\n");
    Warte(dokument->FolgeDateiAsync());
    EXPECT_EQ(dokument->Text(), u"xyeins\n");
    Loesche(In(u"a.txt"));
    Warte(dokument->FolgeDateiAsync());
    EXPECT_EQ(dokument->Text(), u"xyeins\n");
    EXPECT_TRUE(dokument->Geaendert());
}

} // namespace
} // namespace Tervan::Studio::App
