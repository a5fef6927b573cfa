/*
 * Applies edits to real files in a probe folder and to one fake open document, then checks the
 * returned message and what disk and editor hold. Wende runs AnwendenAsync and gives its message
 * as text, with an empty string for success. The first test shows what a successful edit does to
 * either kind. The second mostly puts a valid change to a.c in front of one that fails, so that a
 * write left behind would show.
 */
#include "app/kern/Bearbeitungen.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"

#include <filesystem>

namespace Tervan::Studio {

using namespace Global::Lsp;

namespace {

struct Probedokument : IOffenesDokument {
    explicit Probedokument(std::u16string pfad) : pfad(std::move(pfad)) {}
    const std::u16string& Pfad() const override { return pfad; }
    const std::u16string& EchterPfad() const override { return pfad; }
    std::u16string Sperrgrund() const override { return grund; }
    std::u16string Text() const override { return text; }
    // Counts one more once wirdGetippt says so, as if someone had typed. It is tested first
    // because calling an empty std::function throws.
    int64_t Stand() const override { return stand + (wirdGetippt && wirdGetippt()); }
    std::optional<int32_t> Version() const override { return 2; }
    // Carries out the first replacement only and refuses unless there is exactly one, so a test
    // gets the overlap message by passing two. Needs at least one.
    bool ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen) override {
        stand++;
        text.replace(ersetzungen[0].Von, ersetzungen[0].Bis - ersetzungen[0].Von, ersetzungen[0].Text);
        return ersetzungen.size() == 1;
    }
    std::string Inhalt() const override { return NachUtf8(text); }
    std::u16string pfad, text = u"offen", grund;
    int64_t stand = 0;
    std::function<bool()> wirdGetippt;
};

TextEdit Edit(int32_t zeile, int32_t von, int32_t bis, std::u16string neu) {
    return {{{zeile, von}, {zeile, bis}}, std::move(neu)};
}

} // namespace

class BearbeitungenTest : public Probeordner {
protected:
    Dokumentaenderung Aendere(std::u16string_view name, std::vector<TextEdit> edits) {
        return {Dateiuri::Von(In(name)), std::move(edits)};
    }
    std::string Wende(std::vector<Dokumentaenderung> aenderungen,
                      std::optional<Bearbeitungen::Staende> vorher = {}) {
        return NachUtf8(
            bearbeitungen->AnwendenAsync({std::move(aenderungen)}, vorher).Ergebnis().value_or(u""));
    }

    Probedokument offen{In(u"offen.c")};
    Ref<Bearbeitungen> bearbeitungen =
        Neu<Bearbeitungen>([this] { return std::vector<IOffenesDokument*>{&offen}; });
};

TEST_F(BearbeitungenTest, OffeneImEditorAndereAufDerPlatte) {
    Schreibe(u"a.c", "\xEF\xBB\xBF"
                     "eins\r\nzwei");
    Schreibe(u"b.c", "ä");
    Schreibe(u"offen.c", "x");
    // Column 9 lies behind the end of "zwei", so the text is expected at the end of the line.
    auto anders = Aendere(u"a.c", {Edit(1, 9, 9, u"!")});
    anders.Uri += u"?nochmal"; // the same file
    // In "eins" the backwards range 3 to 0 deletes nothing and puts "_" at column 3, and the two
    // inserts at column 4 keep their order: "ein_s12". The byte order mark and the line break
    // stay.
    EXPECT_EQ(
        Wende({Aendere(u"a.c",
                       {Edit(1, 0, 2, u"ZW"), Edit(0, 4, 4, u"1"), Edit(0, 4, 4, u"2"), Edit(0, 3, 0, u"_")}),
               anders, Aendere(u"b.c", {Edit(0, 1, 1, u"ö")}), Aendere(u"offen.c", {Edit(0, 0, 1, u"O")})}),
        "");
    EXPECT_EQ(Lies(u"a.c"), "\xEF\xBB\xBF"
                            "ein_s12\r\nZWei!");
    // Column 1 is behind the "ä", though that takes two bytes in UTF-8.
    EXPECT_EQ(Lies(u"b.c"), "äö");
    EXPECT_EQ(Lies(u"offen.c"), "x");
    EXPECT_EQ(offen.text, u"Offen");

    EXPECT_EQ(Wende({Aendere(u"b.c", {Edit(0, 0, 1, u"ä")}), Aendere(u"a.c", {})}), "") << "as they are";

    std::filesystem::create_directory_symlink(Pfad::FuerSystem(ordner), Pfad::FuerSystem(In(u"verweis")));
    EXPECT_EQ(Wende({Aendere(u"verweis/offen.c", {Edit(0, 0, 1, u"o")}),
                     Aendere(u"offen.c", {Edit(0, 0, 1, u"o")})}),
              "");
    EXPECT_EQ(Lies(u"offen.c"), "x") << "by whatever name the server calls it";
    EXPECT_EQ(offen.text, u"offen");
}

TEST_F(BearbeitungenTest, WennEtwasNichtGehtBleibtAllesWieEsWar) {
    Schreibe(u"a.c", "a");
    Schreibe(u"latin.c", "f\xFCnf");
    const std::vector edits{Edit(0, 0, 1, u"X")};
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"latin.c", edits), Aendere(u"offen.c", edits)}),
              "latin.c liess sich nicht ändern: Die Datei ist nicht in UTF-8 geschrieben.");
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"b.c", edits)}),
              "b.c liess sich nicht ändern: Nicht gefunden: " + NachUtf8(In(u"b.c")));
    // Two replacements of the same character overlap, unlike two inserts at the same place.
    EXPECT_EQ(Wende({Aendere(u"a.c", {Edit(0, 0, 1, u""), Edit(0, 0, 1, u"")})}),
              "a.c liess sich nicht ändern: Die Änderungen überlappen sich.");
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), {u"http://a", edits}}), "Keine Datei: http://a");
    auto vorher = bearbeitungen->Merke();
    offen.stand++;
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"offen.c", edits)}, vorher),
              "offen.c wurde inzwischen geändert.");
    auto alte = Aendere(u"offen.c", edits), jetzige = alte;
    // The fake document is at version 2, so this is refused even without `vorher`.
    alte.Version = 1;
    jetzige.Version = 2;
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), alte}), "offen.c wurde inzwischen geändert.");
    EXPECT_EQ(Lies(u"a.c"), "a");
    EXPECT_EQ(Lies(u"latin.c"), "f\xFCnf");
    EXPECT_EQ(offen.text, u"offen");
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"offen.c", {edits[0], edits[0]})}),
              "Die Änderungen an offen.c überlappen sich.");
    offen.grund = u"Sie ist nur zu sehen.";
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"offen.c", edits)}),
              "offen.c liess sich nicht ändern: Sie ist nur zu sehen.");
    EXPECT_EQ(Lies(u"a.c"), "a");
    offen.grund = {};
    // Turns true once a.c has been written and stays so after it is restored, since the captured
    // flag keeps it. The open document thus seems to change after the write on disk, and a.c has
    // to be put back.
    offen.wirdGetippt = [&, geschrieben = false]() mutable { return geschrieben |= Lies(u"a.c") == "X"; };
    EXPECT_EQ(Wende({Aendere(u"a.c", edits), Aendere(u"offen.c", edits)}),
              "offen.c wurde inzwischen geändert.");
    EXPECT_EQ(Lies(u"a.c"), "a");
}

} // namespace Tervan::Studio
