/*
 * Measures how fast XmlLeser reads a large markup text, once with LF and once with CRLF line ends,
 * and sets expat beside it as a yardstick. Each run builds its text before the timed loop, reads
 * it from start to end in every iteration and counts attributes, a result that depends on the
 * whole reading.
 */
#include "basis/text/Text.h"
#include "basis/xml/Xml.h"

#include <benchmark/benchmark.h>
#include <expat.h>

using namespace Tervan;

namespace {

/// Some four million characters of ordinary markup.
std::u16string Markup(std::u16string_view umbruch) {
    const std::u16string zeilen[] = {
        u"  <!-- Eine Zeile der Übersicht -->",
        u"  <Grid Margin=\"8,0\" ColumnDefinitions=\"Auto,*,120\">",
        u"    <TextBlock x:Name=\"titel\" Text=\"{Binding Titel}\" FontSize='14' Grid.Column=\"1\"/>",
        u"    <Button Click=\"BeiKlick\" IsEnabled=\"{Binding Bereit, Mode=OneWay}\" Grid.Column=\"2\">",
        u"      <Button.ToolTip>Größe &amp; Lage des Fensters ändern</Button.ToolTip>",
        u"    </Button>",
        u"  </Grid>",
    };
    std::u16string text = u"<Fenster xmlns=\"urn:markup\" xmlns:x=\"urn:markup:x\">";
    // The size is tested only after a whole set of lines, so Grid and Button are closed in every
    // round and the text stays well formed, a little over the limit.
    while (text.size() < 4'000'000) {
        for (const std::u16string& zeile : zeilen)
            text.append(zeile).append(umbruch);
    }
    return text + u"</Fenster>";
}

void LiesMarkup(benchmark::State& state, std::u16string_view umbruch) {
    const std::u16string text = Markup(umbruch);
    for (auto _ : state) {
        XmlLeser leser(text);
        size_t attribute = 0;
        while (const XmlKnoten* knoten = leser.Lies())
            attribute += knoten->Attribute.size();
        benchmark::DoNotOptimize(attribute);
    }
    state.SetItemsProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK_CAPTURE(LiesMarkup, Lf, u"\n");
BENCHMARK_CAPTURE(LiesMarkup, CrLf, u"\r\n");

/// The same work, from UTF-8 as expat likes it best, and without positions.
void LiesMarkupMitExpat(benchmark::State& state) {
    const std::string text = NachUtf8(Markup(u"\n"));
    for (auto _ : state) {
        size_t attribute = 0;
        // A finished expat parser takes no second document without a reset, so each iteration pays
        // for a new one, as LiesMarkup does for its XmlLeser.
        XML_Parser parser = XML_ParserCreateNS("UTF-8", '\x01');
        XML_SetUserData(parser, &attribute);
        XML_SetElementHandler(
            parser,
            [](void* summe, const char*, const char** attribut) {
                for (; *attribut; attribut += 2)
                    ++*static_cast<size_t*>(summe);
            },
            [](void*, const char*) {});
        XML_SetCharacterDataHandler(parser, [](void*, const char*, int) {});
        if (XML_Parse(parser, text.data(), static_cast<int>(text.size()), true) != XML_STATUS_OK)
            state.SkipWithError("expat refuses the text");
        XML_ParserFree(parser);
        benchmark::DoNotOptimize(attribute);
    }
    // Counts UTF-8 bytes where LiesMarkup counts UTF-16 units: an ö is two here and one there.
    state.SetItemsProcessed(static_cast<int64_t>(state.iterations() * text.size()));
}
BENCHMARK(LiesMarkupMitExpat);

} // namespace
