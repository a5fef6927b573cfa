/*
 * Measures shaping speed on every entry of Textproben, once for TextShaper and once for HarfBuzz
 * by way of Referent. Registration happens in the initializer of a static variable, hence before
 * main.
 */
#include "global/text/Referent.h"
#include "global/text/TextShaper.h"
#include "global/text/Textproben.h"

#include <benchmark/benchmark.h>

namespace Tervan::Global::Text {

// Each paragraph twice: shaped here, and by HarfBuzz with the same features.
static const int angemeldet = [] {
    // The registered lambdas hold a reference to `probe`. It stays valid because Textproben has
    // static storage.
    for (auto& probe : Textproben) {
        auto melde = [&](const char* wer, auto forme) {
            benchmark::RegisterBenchmark(
                (std::string(probe.Name) + '/' + wer).c_str(), [&, forme](auto& zustand) {
                    // Made ahead of the timed loop, so that loading the font is not measured.
                    Referent referent(probe.Schrift, probe.Ohne);
                    std::vector<ShapedGlyph> glyphen;
                    for (auto _ : zustand)
                        forme(referent, probe.Text, glyphen);
                    zustand.SetItemsProcessed(int64_t(zustand.iterations()) * int64_t(probe.Text.size()));
                });
        };
        melde("TextShaper", [](Referent& referent, auto text, auto& glyphen) {
            TextShaper::ShapeVisual(text, *referent.Font, -1, true, glyphen);
        });
        melde("HarfBuzz",
              [](Referent& referent, auto text, auto& glyphen) { referent.Forme(text, glyphen); });
    }
    return 0;
}();

} // namespace Tervan::Global::Text
