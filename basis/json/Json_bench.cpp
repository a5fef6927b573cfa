/*
 * Measures how many bytes per second Json reads and writes, and lets RapidJSON do the same work on
 * the same text for comparison. One generated answer serves all four benchmarks, and all report
 * their speed against its UTF-8 length. The reading loops build a new document in each round; the
 * writing loops reuse one that was read before the loop.
 */
#include "basis/json/Json.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/encodedstream.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/writer.h>

using namespace Tervan;

namespace {

/// The answer of a language server that knows 20,000 words.
const std::string& Antwort() {
    // Built on the first call and kept, so that later calls cost no more than a reference.
    static const std::string antwort = [] {
        std::string text = R"({"jsonrpc":"2.0","id":7,"result":{"isIncomplete":false,"items":[)";
        for (int i = 0; i < 20'000; i++) {
            const std::string nummer = std::to_string(i);
            // The first entry gets no comma before it, since i is 0 there.
            text += i ? "," : "";
            text += R"({"label":"std::vector<int>::push_back_)" + nummer +
                    R"(","kind":2,"detail":"void const value_type &","sortText":"40)" + nummer +
                    R"(","filterText":"push_back","insertText":"push_back","insertTextFormat":2,"textEdit":{)"
                    R"("newText":"push_back","range":{"start":{"line":12,"character":4},)"
                    R"("end":{"line":12,"character":8}}}})";
        }
        return text + "]}}";
    }();
    return antwort;
}

void Lies(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Lies(Antwort()));
    state.SetBytesProcessed(int64_t(state.iterations() * Antwort().size()));
}
BENCHMARK(Lies);

void Schreibe(benchmark::State& state) {
    // Read outside the loop, so that the time covers writing alone.
    const Json json = Json::Lies(Antwort());
    for (auto _ : state)
        benchmark::DoNotOptimize(json.Schreibe());
    // The text has no spaces between its tokens and needs no escapes, so what is written is as
    // long as what was read.
    state.SetBytesProcessed(int64_t(state.iterations() * Antwort().size()));
}
BENCHMARK(Schreibe);

// The same by RapidJSON, which also has to give UTF-16.

using Dokument = rapidjson::GenericDocument<rapidjson::UTF16<char16_t>>;

// Decodes UTF-8 into UTF-16 and validates the encoding, because Json::Lies rejects bad UTF-8 as
// well and the comparison would otherwise be uneven.
void LiesFremd(Dokument& dokument) {
    rapidjson::MemoryStream speicher(Antwort().data(), Antwort().size());
    rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> strom(speicher);
    dokument.ParseStream<rapidjson::kParseValidateEncodingFlag, rapidjson::UTF8<>>(strom);
}

void LiesMitRapidJson(benchmark::State& state) {
    for (auto _ : state) {
        // Made anew in each round, so that allocating and freeing its memory is part of the time,
        // as it is for the Json in Lies.
        Dokument dokument;
        LiesFremd(dokument);
        benchmark::DoNotOptimize(dokument.IsObject());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * Antwort().size()));
}
BENCHMARK(LiesMitRapidJson);

void SchreibeMitRapidJson(benchmark::State& state) {
    Dokument dokument;
    LiesFremd(dokument);
    for (auto _ : state) {
        // A fresh buffer has to grow again in each round, like the std::string that Schreibe
        // returns.
        rapidjson::StringBuffer text;
        rapidjson::Writer<rapidjson::StringBuffer, rapidjson::UTF16<char16_t>, rapidjson::UTF8<>> schreiber(
            text);
        dokument.Accept(schreiber);
        benchmark::DoNotOptimize(text.GetSize());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * Antwort().size()));
}
BENCHMARK(SchreibeMitRapidJson);

} // namespace
