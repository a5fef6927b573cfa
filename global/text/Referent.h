/*
 * Opens one font both as our TrueTypeFont and as a HarfBuzz font over the same bytes, and lets
 * HarfBuzz shape text into our own glyph type, so that the two can be compared. The constructor
 * does all the loading. Forme reuses one buffer from call to call, so an object can't serve two
 * threads at once.
 */
#pragma once

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/text/ShapedGlyph.h"

#include <hb.h>

#include <fstream>
#include <iterator>
#include <memory>
#include <sstream>

namespace Tervan::Global::Text {

/// An installed font in our hands and in those of HarfBuzz, which serves tests and benchmarks as referee.
class Referent {
public:
    /// `ohne` lists the features that it shall leave out.
    Referent(const std::string& schrift, const std::string& ohne) {
        std::ifstream strom("/usr/share/fonts/truetype/noto/" + schrift + "-Regular.ttf", std::ios::binary);
        std::vector<uint8_t> daten((std::istreambuf_iterator<char>(strom)), {});
        // A stream that couldn't be opened reads as empty, so this catches a missing file too.
        if (daten.empty())
            throw FileNotFoundException(u"fonts-noto-core is not installed.");
        Font = Fonts::TrueTypeFont::Parse(Bytes(std::move(daten)));
        auto& bytes = Font->Bytes();
        // HarfBuzz makes no copy in this mode: the bytes of `Font` must stay in place as long as
        // `schrift_` lives.
        auto* blob =
            hb_blob_create(reinterpret_cast<const char*>(bytes.data()), static_cast<unsigned>(bytes.size()),
                           HB_MEMORY_MODE_READONLY, nullptr, nullptr);
        auto* gesicht = hb_face_create(blob, 0);
        schrift_.reset(hb_font_create(gesicht));
        // The font holds a reference to the face and the face one to the blob, so ours can go and
        // `schrift_` keeps both alive.
        hb_face_destroy(gesicht);
        hb_blob_destroy(blob);
        std::istringstream liste(ohne);
        for (std::string feature; std::getline(liste, feature, ',');)
            hb_feature_from_string(feature.c_str(), -1, &features_.emplace_back());
    }

    /// Text of one script and direction. The clusters are the referee's own.
    void Forme(std::u32string_view text, std::vector<ShapedGlyph>& glyphen) {
        auto* puffer = puffer_.get();
        hb_buffer_clear_contents(puffer);
        hb_buffer_add_utf32(puffer, reinterpret_cast<const uint32_t*>(text.data()),
                            static_cast<int>(text.size()), 0, static_cast<int>(text.size()));
        hb_buffer_guess_segment_properties(puffer);
        // Guessing also sets the language, from the locale of the process. It is taken out again
        // so that the result doesn't depend on the machine.
        hb_buffer_set_language(puffer, HB_LANGUAGE_INVALID);
        hb_buffer_set_flags(puffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
        hb_shape(schrift_.get(), puffer, features_.data(), static_cast<unsigned>(features_.size()));
        unsigned anzahl = 0;
        auto* zeichen = hb_buffer_get_glyph_infos(puffer, &anzahl);
        auto* lagen = hb_buffer_get_glyph_positions(puffer, nullptr);
        glyphen.clear();
        // After shaping, `codepoint` holds a glyph number, and `cluster` goes back to an index
        // into `text`.
        for (unsigned i = 0; i < anzahl; i++)
            glyphen.push_back({static_cast<int>(zeichen[i].codepoint), lagen[i].x_advance, lagen[i].x_offset,
                               lagen[i].y_offset, static_cast<int>(zeichen[i].cluster)});
    }

    // Must stay declared before `schrift_`: members are destroyed in reverse, so the bytes outlive
    // the HarfBuzz font.
    std::shared_ptr<const Fonts::TrueTypeFont> Font;

private:
    std::unique_ptr<hb_font_t, decltype(&hb_font_destroy)> schrift_{nullptr, hb_font_destroy};
    std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> puffer_{hb_buffer_create(), hb_buffer_destroy};
    std::vector<hb_feature_t> features_;
};

} // namespace Tervan::Global::Text
