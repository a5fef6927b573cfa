#include "global/text/ArabicShaper.h"

#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Text {

using enum JoiningType;
using Fonts::Tag;

namespace {

constexpr Tag Ligaturen[] = {"rlig"};
// Vowel signs stand on letters, and on each other where there are several.
constexpr Tag Marken[] = {"mark", "mkmk"};

bool VerbindetNachHinten(JoiningType art) { return art == LeftJoining || art == DualJoining; }
bool VerbindetNachVorn(JoiningType art) { return art == RightJoining || art == DualJoining; }

} // namespace

void ArabicJoiner::Join(std::span<const Zeichenart> arten, std::vector<JoiningForm>& formen) {
    formen.assign(arten.size(), JoiningForm::None);
    auto vorige = NonJoining;
    size_t vorigerOrt = 0;
    for (size_t i = 0; i < arten.size(); i++) {
        auto art = arten[i].Verbindung();
        if (art == Transparent)
            continue;
        if (VerbindetNachHinten(vorige) && (VerbindetNachVorn(art) || art == JoinCausing)) {
            auto& form = formen[vorigerOrt];
            form = form == JoiningForm::Final ? JoiningForm::Medial : JoiningForm::Initial;
        }
        if (art != JoinCausing) {
            bool verbunden = VerbindetNachVorn(art) && (VerbindetNachHinten(vorige) || vorige == JoinCausing);
            formen[i] = verbunden ? JoiningForm::Final : JoiningForm::Isolated;
        }
        vorige = art;
        vorigerOrt = i;
    }
}

ArabicShaper::ArabicShaper(const Fonts::TrueTypeFont& font) : plan_(font, {Ligaturen, Marken}) {
    constexpr Tag features[] = {{}, "isol", "init", "medi", "fina"}; // in the order of the forms
    auto& gsub = font.Abgeleitet<GsubEngine>();
    Glyphenpuffer probe;
    for (size_t form = 1; form < formen_.size(); form++) {
        auto folge = gsub.FolgeEinfacher(features[form]);
        auto& formen = formen_[form];
        for (int glyphe = 0; folge.Bloecke() > 0 && glyphe < font.GlyphCount(); glyphe++) {
            probe.Beginne(1)[0] = {static_cast<uint16_t>(glyphe), 0};
            gsub.ApplyTracked(probe, folge);
            if (probe.size() != 1 || probe[0].Glyphe == glyphe)
                continue;
            if (formen.Glyphen.empty())
                formen.Erste = size_t(glyphe);
            formen.Glyphen.resize(size_t(glyphe) + 1 - formen.Erste);
            formen.Glyphen.back() = probe[0].Glyphe;
        }
    }
}

void ArabicShaper::BildeGlyphen(const Schriftlauf& lauf, std::vector<JoiningForm>& formen,
                                Glyphenpuffer& glyphen) const {
    ArabicJoiner::Join(lauf.Arten, formen);
    lauf.BildeGlyphen(glyphen);
    for (auto& stelle : glyphen.Alle()) {
        auto& ersatz = formen_[size_t(formen[size_t(stelle.Quelle)])];
        size_t ort = stelle.Glyphe - ersatz.Erste; // wraps for glyphs before the first
        if (ort < ersatz.Glyphen.size() && ersatz.Glyphen[ort] != 0)
            stelle.Glyphe = ersatz.Glyphen[ort];
    }
    plan_.Ersetze(glyphen);
}

} // namespace Tervan::Global::Text
