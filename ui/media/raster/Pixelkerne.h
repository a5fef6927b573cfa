// Not a header of its own: Pixelreihen.cpp includes it once for each set, with
//   SATZ     the namespace of the set
//   BEFEHLE  the attribute that allows its instructions
//   BREITE   the bytes in one of its vectors

namespace SATZ {

// Helpers are inlined into the loops that use them, so no vector has to pass through a call. The
// macro is undefined at the end because the next set defines it anew with its own attribute.
#define INNEN BEFEHLE [[gnu::always_inline]] inline

// The same N bytes seen in two ways. N = 4 is a single pixel, which lets the ends of rows run
// through the same arithmetic as whole vectors and come out the same to the bit.
template <int N>
struct Vektor {
    typedef uint32_t Pixel __attribute__((vector_size(N)));
    typedef uint16_t Halbe __attribute__((vector_size(N))); // two channels of each pixel
};
// Picks blue and red from a pixel, or green and alpha once it is shifted right by 8. Each channel
// then has 16 bits to itself, enough for a product of 255 · 255 = 65025.
constexpr uint32_t Jedes2 = 0x00FF'00FF;

template <typename V>
INNEN V Lies(const void* ort) {
    // Copying the bytes allows an address of any alignment and any type behind it.
    V v;
    __builtin_memcpy(&v, ort, sizeof(V));
    return v;
}

/// (x + 128) / 255 rounded, for x up to 255 · 255; the caller has added the 128.
template <int N>
INNEN typename Vektor<N>::Halbe Durch255(typename Vektor<N>::Halbe x) {
    typedef typename Vektor<N>::Halbe Halbe;
    constexpr uint16_t faktor = 257;
#ifdef __x86_64__
    // The upper half of x · 257 is the same as the shifts below give, in one instruction.
    if constexpr (N == 16)
        return (Halbe)_mm_mulhi_epu16((__m128i)x, (__m128i)(faktor - Halbe{}));
#if BREITE >= 32
    if constexpr (N == 32)
        return (Halbe)_mm256_mulhi_epu16((__m256i)x, (__m256i)(faktor - Halbe{}));
#endif
#if BREITE >= 64
    if constexpr (N == 64)
        return (Halbe)_mm512_mulhi_epu16((__m512i)x, (__m512i)(faktor - Halbe{}));
#endif
#endif
    // The inner sum still fits in 16 bits: 65025 + 128 = 65153, plus 254 is 65407, and 65407 >> 8
    // = 255. A smaller one: 128 · 100 + 128 = 12928, plus 50 is 12978, and that gives 50.
    return (x + (x >> 8)) >> 8;
}

/// One value in every pixel, or in every channel.
template <int N>
INNEN typename Vektor<N>::Halbe Ueberall(uint32_t wert) {
    // Subtracting a vector of zeros spreads the number over the pixels. For one value in each
    // channel the caller packs it twice, as in 128 << 16 | 128.
    return (typename Vektor<N>::Halbe)(wert - typename Vektor<N>::Pixel{});
}

template <int N>
INNEN typename Vektor<N>::Pixel LiesBytes(const uint8_t* bytes) {
    // Widens N / 4 mask bytes to one per pixel, each in the lowest byte of its 32 bits. No byte
    // beyond those is read.
    typedef typename Vektor<N>::Pixel Pixel;
#if defined(__x86_64__) && BREITE >= 32
    if constexpr (N == 32)
        return (Pixel)_mm256_cvtepu8_epi32(_mm_loadl_epi64((const __m128i*)bytes));
#endif
    Pixel m{};
    for (int i = 0; i < N / 4; i++)
        m[i] = bytes[i];
    return m;
}

template <int N>
INNEN bool SindDeckend(typename Vektor<N>::Pixel pixel) {
#ifdef __x86_64__
#if BREITE >= 64
    // Alpha is the highest byte, so a pixel is opaque exactly when, as an unsigned number, it
    // isn't below 0xFF000000.
    if constexpr (N == 64)
        return _mm512_cmplt_epu32_mask((__m512i)pixel, _mm512_set1_epi32(0xFF00'0000)) == 0;
#endif
#if BREITE >= 32
    if constexpr (N == 32)
        return _mm256_testc_si256((__m256i)pixel, _mm256_set1_epi32(0xFF00'0000));
#endif
    // The comparison gives one bit per byte; bits 3, 7, 11 and 15 belong to the alphas, hence
    // 0x8888.
    if constexpr (N == 16)
        return (_mm_movemask_epi8(_mm_cmpeq_epi8((__m128i)pixel, _mm_set1_epi8(-1))) & 0x8888) == 0x8888;
#endif
    uint32_t alle = ~0u;
    for (int i = 0; i < N / 4; i++)
        alle &= pixel[i];
    return alle >> 24 == 255;
}

/// Lays a colour over whole pixels.
struct Lasur {
    // Prepared once for a whole block. The sum can't leave 16 bits, because the two weights add up
    // to 255: at most 255 · 255 + 128.
    uint32_t Rest;                // 255 − alpha, twice
    uint32_t RotBlau, AlphaGruen; // colour · alpha + 128

    template <int N>
    INNEN void Auf(uint32_t* ziel) const {
        typedef typename Vektor<N>::Pixel Pixel;
        typedef typename Vektor<N>::Halbe Halbe;
        Pixel alt = Lies<Pixel>(ziel);
        // Alpha 51 and red 200 over red 100: 100 · 204 + 10200 + 128 = 30728, which Durch255 turns
        // into 120.
        Halbe rb = (Halbe)(alt & Jedes2) * Ueberall<N>(Rest) + Ueberall<N>(RotBlau);
        Halbe ag = (Halbe)(alt >> 8 & Jedes2) * Ueberall<N>(Rest) + Ueberall<N>(AlphaGruen);
        Pixel neu = (Pixel)Durch255<N>(rb) | (Pixel)Durch255<N>(ag) << 8;
        __builtin_memcpy(ziel, &neu, N);
    }
};

/// Lays a colour of its own over each pixel.
struct Reihenlasur {
    template <int N>
    INNEN static void Auf(uint32_t* ziel, const Media::Color* farben) {
        typedef typename Vektor<N>::Pixel Pixel;
        typedef typename Vektor<N>::Halbe Halbe;
        Pixel alt = Lies<Pixel>(ziel);
        Pixel farbe = Lies<Pixel>(farben); // alpha, red, green and blue from the lowest byte
        // Alpha goes into both halves, so that one multiplication weights two channels.
        Pixel alpha = farbe & 255;
        alpha |= alpha << 16;
        // Rearranges the bytes to the order of the surface: blue low and red high in one, green
        // low and alpha high in the other. The colour isn't multiplied by alpha yet; 255 in the
        // place of alpha makes that product 255 · alpha.
        Pixel rb = (farbe >> 24) | (farbe << 8 & 0x00FF'0000), ag = (farbe >> 16 & 255) | 0x00FF'0000;
        // For a value from 0 to 255, flipping its eight bits is the same as 255 minus it.
        Halbe rest = (Halbe)(alpha ^ Jedes2), halb = Ueberall<N>(128 << 16 | 128);
        Halbe neuRb = (Halbe)(alt & Jedes2) * rest + (Halbe)rb * (Halbe)alpha + halb;
        Halbe neuAg = (Halbe)(alt >> 8 & Jedes2) * rest + (Halbe)ag * (Halbe)alpha + halb;
        Pixel neu = (Pixel)Durch255<N>(neuRb) | (Pixel)Durch255<N>(neuAg) << 8;
        __builtin_memcpy(ziel, &neu, N);
    }
};

/// Lays an opaque colour over pixels, as far as the mask says.
struct Stempel {
    // The colour has to be opaque: 255 stands in the place of alpha, and the mask alone decides
    // how much of it arrives. Mask 0 gives the old pixel back exactly, mask 255 the colour.
    uint32_t RotBlau, AlphaGruen;

    template <int N>
    INNEN void Auf(uint32_t* ziel, const uint8_t* maske) const {
        typedef typename Vektor<N>::Pixel Pixel;
        typedef typename Vektor<N>::Halbe Halbe;
        constexpr uint32_t halb = 128 << 16 | 128;
        Pixel alt = Lies<Pixel>(ziel);
        Pixel m = LiesBytes<N>(maske);
        m |= m << 16;
        Halbe rest = (Halbe)(m ^ Jedes2);
        Halbe rb = (Halbe)(alt & Jedes2) * rest + Ueberall<N>(RotBlau) * (Halbe)m + Ueberall<N>(halb);
        Halbe ag = (Halbe)(alt >> 8 & Jedes2) * rest + Ueberall<N>(AlphaGruen) * (Halbe)m + Ueberall<N>(halb);
        Pixel neu = (Pixel)Durch255<N>(rb) | (Pixel)Durch255<N>(ag) << 8;
        __builtin_memcpy(ziel, &neu, N);
    }
    INNEN void Acht(uint32_t* ziel, const uint8_t* maske) const {
        // Covers eight pixels in one step or in two of four. Sets with 64-byte vectors also use 32
        // here, since a mask piece is eight wide.
        constexpr int N = BREITE >= 32 ? 32 : 16;
        for (int i = 0; i < 8; i += N / 4)
            Auf<N>(ziel + i, maske + i);
    }
};

/// Lays pixels over others.
struct Auflage {
    template <int N>
    INNEN static void Auf(uint32_t* ziel, const uint32_t* quelle) {
        typedef typename Vektor<N>::Pixel Pixel;
        typedef typename Vektor<N>::Halbe Halbe;
        Pixel alt = Lies<Pixel>(ziel), oben = Lies<Pixel>(quelle), alpha = oben >> 24;
        Halbe rest = (Halbe)((alpha | alpha << 16) ^ Jedes2), halb = Ueberall<N>(128 << 16 | 128);
        // The upper pixels are already multiplied by their alpha, so they are added as they are
        // and only the lower ones are weighted.
        Halbe rb = Durch255<N>((Halbe)(alt & Jedes2) * rest + halb) + (Halbe)(oben & Jedes2);
        Halbe ag = Durch255<N>((Halbe)(alt >> 8 & Jedes2) * rest + halb) + (Halbe)(oben >> 8 & Jedes2);
        Halbe voll = Ueberall<N>(Jedes2);
        // A channel brighter than its alpha would push the sum past 255, and the ninth bit would
        // run into the neighbouring channel when the halves are joined.
        rb = rb < voll ? rb : voll;
        ag = ag < voll ? ag : voll;
        Pixel neu = (Pixel)rb | (Pixel)ag << 8;
        __builtin_memcpy(ziel, &neu, N);
    }
};

BEFEHLE void Fuelle(const Pixelblock& block, uint32_t pixel) {
    constexpr int32_t gruppe = BREITE / 4;
    const Vektor<BREITE>::Pixel alle = pixel - Vektor<BREITE>::Pixel{};
    auto setze = [&](uint32_t* ort) { __builtin_memcpy(ort, &alle, BREITE); };
    Pixelblock ziel = block;
    for (int32_t y = 0; y < ziel.Hoehe; y++, ziel.Pixel += ziel.Schritt) {
#ifdef __x86_64__
        // Long rows by the one instruction that doesn't fetch first what it overwrites. Row by row: for much
        // more at once it would go past the cache, and the next command wants it there.
        if (ziel.Breite >= 1024) {
            uint32_t* ort = ziel.Pixel;
            size_t anzahl = ziel.Breite;
            // The instruction moves the address and counts down, so both are declared as changed;
            // "memory" tells the compiler that pixels were written.
            asm volatile("rep stosl" : "+D"(ort), "+c"(anzahl) : "a"(pixel) : "memory");
            continue;
        }
#endif
        // A row shorter than a vector can't take the way below, where `ende` would lie before its
        // start.
        if (ziel.Breite < gruppe) {
            for (int32_t x = 0; x < ziel.Breite; x++)
                ziel.Pixel[x] = pixel;
            continue;
        }
        // Both ends wherever they lie, and between them whole pieces of cache lines.
        uint32_t* const ende = ziel.Pixel + ziel.Breite - gruppe;
        setze(ziel.Pixel);
        // With eight pixels to a vector, a start three pixels past a boundary and a row of 20, the
        // pieces begin at 0, 5 and 12. They overlap, which is harmless as they write the same
        // value.
        for (uint32_t* ort = ziel.Pixel + gruppe - (uintptr_t(ziel.Pixel) / 4) % gruppe; ort < ende;
             ort += gruppe)
            setze(ort);
        setze(ende);
    }
}

BEFEHLE void Lasiere(const Pixelblock& block, Media::Color farbe) {
    Pixelblock ziel = block;
    uint32_t a = farbe.A, halb = 128 << 16 | 128;
    // The products are made here once for the block. In the place of alpha stands 255 · a, so that
    // alpha is laid over like a colour channel of full strength.
    const Lasur lasur{(255 - a) << 16 | (255 - a), (farbe.R * a << 16 | farbe.B * a) + halb,
                      (255 * a << 16 | farbe.G * a) + halb};
    for (int32_t y = 0; y < ziel.Hoehe; y++, ziel.Pixel += ziel.Schritt) {
        int32_t x = 0;
        // Whole vectors, then four pixels at a time, then single ones. The arithmetic is the same
        // in each step, so no seam shows where they meet.
        for (; x + BREITE / 4 <= ziel.Breite; x += BREITE / 4)
            lasur.Auf<BREITE>(ziel.Pixel + x);
        for (; x + 4 <= ziel.Breite; x += 4)
            lasur.Auf<16>(ziel.Pixel + x);
        for (; x < ziel.Breite; x++)
            lasur.Auf<4>(ziel.Pixel + x);
    }
}

BEFEHLE void LasiereReihe(uint32_t* ziel, int32_t anzahl, const Media::Color* farben) {
    int32_t i = 0;
    // What is left after the whole vectors goes pixel by pixel through the same formula.
    for (; i + BREITE / 4 <= anzahl; i += BREITE / 4)
        Reihenlasur::Auf<BREITE>(ziel + i, farben + i);
    for (; i < anzahl; i++)
        Reihenlasur::Auf<4>(ziel + i, farben + i);
}

/// On a wide surface, a line of text is more than the nearest cache holds. So the rows of a glyph are asked
/// for before it is due.
INNEN void HoleVoraus(std::span<const Abdruck> abdruecke, size_t nummer, ptrdiff_t schritt) {
    constexpr size_t voraus = 4;
    // The step is counted in pixels, so this concerns rows more than 8 KiB apart. The last four
    // glyphs have none far enough behind them to ask for.
    if (schritt <= 2048 || nummer + voraus >= abdruecke.size())
        return;
    const Abdruck& abdruck = abdruecke[nummer + voraus];
    for (int32_t y = 0; y < abdruck.Hoehe; y++)
        __builtin_prefetch(abdruck.Ziel + y * schritt, 1);
}

INNEN bool IstGleich8(const uint32_t* pixel, uint32_t wert) {
#if BREITE >= 32
    // Equal pixels leave only zero bits after the exclusive or, which one test finds for eight at
    // once.
    auto anders = Lies<Vektor<32>::Pixel>(pixel) ^ (wert - Vektor<32>::Pixel{});
    return _mm256_testz_si256((__m256i)anders, (__m256i)anders);
#else
    for (int i = 0; i < 8; i++)
        if (pixel[i] != wert)
            return false;
    return true;
#endif
}

// What follows are plain loops, which the compiler turns into vector instructions.

INNEN uint32_t Kanal(uint32_t alt, int stelle, float rest, float neu) {
    // Adding 0.5 before cutting off rounds to the nearest number. The way through int matters for
    // speed: the smaller sets convert floats to signed numbers only.
    int wert =
        static_cast<int>(static_cast<float>(static_cast<int>(alt >> stelle & 255)) * rest + neu + 0.5f);
    // Rounding, or a colour brighter than its alpha, can lead past 255, which would spill into the
    // next channel.
    return static_cast<uint32_t>(wert < 255 ? wert : 255) << stelle;
}

INNEN uint32_t Mische(uint32_t alt, float r, float g, float b, float a) {
    // The colour comes multiplied by alpha, from 0 to 1. Over an old channel of 100, a value of
    // 0.25 with alpha 0.5 gives 50 + 63.75 + 0.5, cut off to 114.
    float rest = 1 - a;
    return Kanal(alt, 24, rest, 255 * a) | Kanal(alt, 16, rest, 255 * r) | Kanal(alt, 8, rest, 255 * g) |
           Kanal(alt, 0, rest, 255 * b);
}

/// One pixel, all its channels at once: for the narrow edges of shapes and the ends of rows.
typedef float Kanaele __attribute__((vector_size(16)));
// The order is that of the bytes in a pixel from the lowest up: blue, green, red, alpha.
// MischeEinen therefore finds alpha at index 3.
INNEN Kanaele AlsKanaele(uint32_t pixel) {
#ifdef __x86_64__
    const __m128i null = _mm_setzero_si128();
    const __m128i worte = _mm_unpacklo_epi8(_mm_cvtsi32_si128(static_cast<int>(pixel)), null);
    return (Kanaele)_mm_cvtepi32_ps(_mm_unpacklo_epi16(worte, null));
#else
    return {float(pixel & 255), float(pixel >> 8 & 255), float(pixel >> 16 & 255), float(pixel >> 24)};
#endif
}
INNEN void MischeEinen(uint32_t* ziel, Kanaele neu) {
#ifdef __x86_64__
    const Kanaele summe = AlsKanaele(*ziel) * (1 - neu[3]) + 255 * neu + 0.5f;
    // Both packing steps saturate, which holds the channels between 0 and 255 as the comparison in
    // Kanal does.
    __m128i werte = _mm_packs_epi32(_mm_cvttps_epi32((__m128)summe), _mm_setzero_si128());
    *ziel = static_cast<uint32_t>(_mm_cvtsi128_si32(_mm_packus_epi16(werte, werte)));
#else
    *ziel = Mische(*ziel, neu[2], neu[1], neu[0], neu[3]);
#endif
}

BEFEHLE void MischeFarbe(const Pixelblock& block, const Farbwert& farbe) {
    Pixelblock ziel = block;
    const auto [r, g, b, a] = farbe;
    const Kanaele alle{b, g, r, a};
    // The part divisible by eight goes through a loop that suits vectors; the up to seven pixels
    // behind it would cost more there than one by one.
    const int32_t gruppen = ziel.Breite & ~7;
    for (int32_t y = 0; y < ziel.Hoehe; y++, ziel.Pixel += ziel.Schritt) {
        for (int32_t x = 0; x < gruppen; x++)
            ziel.Pixel[x] = Mische(ziel.Pixel[x], r, g, b, a);
        for (int32_t x = gruppen; x < ziel.Breite; x++)
            MischeEinen(ziel.Pixel + x, alle);
    }
}

BEFEHLE void MischeDeckung(uint32_t* __restrict ziel, int32_t anzahl, const float* __restrict deckung,
                           const Farbwert& farbe) {
    // For one to three pixels, setting up the vectors would take longer than the work itself.
    if (anzahl < 4) {
        const Kanaele alle{farbe.B, farbe.G, farbe.R, farbe.A};
        for (int32_t i = 0; i < anzahl; i++)
            MischeEinen(ziel + i, deckung[i] * alle);
        return;
    }
#if BREITE >= 64
    // Rows along slanting edges are short: a mask leaves out what is too much of a vector.
    typedef Vektor<64>::Pixel Pixel;
    typedef int32_t Ganze __attribute__((vector_size(64)));
    typedef float Werte __attribute__((vector_size(64)));
    for (int32_t i = 0; i < anzahl; i += 16) {
        // One bit for each pixel that is left: five give 0b11111. Places without a bit are read as
        // 0 and not written, so nothing behind the row is touched.
        const auto maske = static_cast<__mmask16>(anzahl - i >= 16 ? 0xFFFF : (1 << (anzahl - i)) - 1);
        const Pixel alt = (Pixel)_mm512_maskz_loadu_epi32(maske, ziel + i);
        const Werte d = (Werte)_mm512_maskz_loadu_ps(maske, deckung + i), rest = 1 - d * farbe.A;
        Pixel neu{};
        const float kanaele[] = {farbe.B, farbe.G, farbe.R, farbe.A};
        for (int k = 0; k < 4; k++) {
            // k runs from the lowest byte up, which is why `kanaele` begins with blue and ends
            // with alpha.
            Werte bisher = __builtin_convertvector((Ganze)(alt >> 8 * k & 255), Werte);
            Ganze wert = __builtin_convertvector(bisher * rest + 255 * (d * kanaele[k]) + 0.5f, Ganze);
            neu |= (Pixel)(wert < 255 ? wert : 255 + Ganze{}) << 8 * k;
        }
        _mm512_mask_storeu_epi32(ziel + i, maske, (__m512i)neu);
    }
#else
    const auto [r, g, b, a] = farbe;
    const Kanaele alle{b, g, r, a};
    const int32_t gruppen = anzahl & ~7;
    for (int32_t i = 0; i < gruppen; i++) {
        float d = deckung[i];
        ziel[i] = Mische(ziel[i], d * r, d * g, d * b, d * a);
    }
    for (int32_t i = gruppen; i < anzahl; i++)
        MischeEinen(ziel + i, deckung[i] * alle);
#endif
}

/// Alpha, red, green and blue lie one after the other.
INNEN uint32_t Teil(Media::Color farbe, int stelle) { return std::bit_cast<uint32_t>(farbe) >> stelle & 255; }
// Goes through int for the same reason as Kanal: signed numbers turn into floats in every set.
INNEN float Anteil(Media::Color farbe, int stelle) {
    return static_cast<float>(static_cast<int>(Teil(farbe, stelle))) / 255;
}

BEFEHLE void MischeReihe(uint32_t* __restrict ziel, int32_t anzahl, const float* __restrict deckung,
                         const Media::Color* __restrict farben) {
    for (int32_t i = 0; i < anzahl; i++) {
        float d = deckung[i], a = Anteil(farben[i], 0);
        // These colours aren't multiplied by alpha, so that happens here, and the coverage then
        // scales the four values together.
        ziel[i] = Mische(ziel[i], d * (Anteil(farben[i], 8) * a), d * (Anteil(farben[i], 16) * a),
                         d * (Anteil(farben[i], 24) * a), d * a);
    }
}

INNEN uint32_t MischeAnteil(uint32_t alt, uint32_t neu, float anteil) {
    auto kanal = [&](int stelle) {
        // Brings the bytes of a pixel that is already multiplied by alpha to the scale that Mische
        // takes, reduced by the share. Alpha shrinks along with the colours, so the pixel stays
        // consistent.
        return static_cast<float>(static_cast<int>(neu >> stelle & 255)) * JeByte * anteil;
    };
    return Mische(alt, kanal(16), kanal(8), kanal(0), kanal(24));
}

BEFEHLE void MischePixel(uint32_t* __restrict ziel, int32_t anzahl, const uint32_t* __restrict quelle,
                         const float* __restrict anteile) {
    for (int32_t i = 0; i < anzahl; i++)
        ziel[i] = MischeAnteil(ziel[i], quelle[i], anteile[i]);
}

/// Most pictures are opaque, or many of their rows: these are copied.
template <int N>
INNEN bool KopiereDeckende(uint32_t* ziel, const uint32_t* quelle) {
    typedef typename Vektor<N>::Pixel Pixel;
    const Pixel neu = Lies<Pixel>(quelle);
    // A single pixel that isn't opaque sends the whole group to blending; nothing has been written
    // by then.
    if (!SindDeckend<N>(neu))
        return false;
    __builtin_memcpy(ziel, &neu, N);
    return true;
}
template <int N>
INNEN void LegeGruppe(uint32_t* ziel, const uint32_t* quelle) {
    if (!KopiereDeckende<N>(ziel, quelle))
        Auflage::Auf<N>(ziel, quelle);
}

BEFEHLE void LegePixel(const Pixelblock& block, const uint32_t* quelle, ptrdiff_t schritt, float anteil) {
    Pixelblock ziel = block;
    for (int32_t y = 0; y < ziel.Hoehe; y++, ziel.Pixel += ziel.Schritt, quelle += schritt) {
        int32_t x = 0;
        // With a share below 1 not even opaque pixels may be copied, so the groups are skipped and
        // the mixing is done in floats.
        if (anteil < 1) {
            for (; x < (ziel.Breite & ~7); x++)
                ziel.Pixel[x] = MischeAnteil(ziel.Pixel[x], quelle[x], anteil);
            for (; x < ziel.Breite; x++)
                MischeEinen(ziel.Pixel + x, AlsKanaele(quelle[x]) * JeByte * anteil);
            continue;
        }
        for (; x + BREITE / 4 <= ziel.Breite; x += BREITE / 4)
            LegeGruppe<BREITE>(ziel.Pixel + x, quelle + x);
        // The rest together with some of those before: it makes no difference to copy them twice.
        const int32_t letzte = ziel.Breite - BREITE / 4;
        // In a row of 21 with groups of eight, x is 16 and the last vector covers 13 to 20. This
        // works for opaque pixels only: blending 13 to 15 a second time would change them. x > 0
        // makes sure that a whole vector fits.
        if (x > 0 && x < ziel.Breite && KopiereDeckende<BREITE>(ziel.Pixel + letzte, quelle + letzte))
            continue;
        for (; x + 4 <= ziel.Breite; x += 4)
            LegeGruppe<16>(ziel.Pixel + x, quelle + x);
        for (; x < ziel.Breite; x++)
            LegeGruppe<4>(ziel.Pixel + x, quelle + x);
    }
}

/// From 0 to `letzte`, whatever the number is.
INNEN double Halte(double ort, int32_t letzte) {
    // Written so that a NaN fails the comparison and becomes 0. The conversion to int32_t that
    // follows in the callers is then defined for whatever comes in.
    ort = ort > 0 ? ort : 0;
    return ort < letzte ? ort : letzte;
}

BEFEHLE void LiesNaechste(const Bildlauf& lauf, int32_t x, int32_t anzahl, uint32_t* __restrict ziel) {
    const auto [pixel, breite, hoehe, anfangX, anfangY, jeX, jeY] = lauf;
    alignas(64) int32_t orte[Bildlauf::Laenge];
    // Adding 0.5 before cutting off picks the nearest pixel: 2.3 leads to 2 and 2.6 to 3. Each
    // place is computed from x + i instead of from the one before, so errors don't pile up along
    // the row. `anzahl` may be at most Bildlauf::Laenge.
    for (int32_t i = 0; i < anzahl; i++)
        orte[i] = static_cast<int32_t>(Halte(anfangY + (x + i) * jeY + 0.5, hoehe - 1)) * breite +
                  static_cast<int32_t>(Halte(anfangX + (x + i) * jeX + 0.5, breite - 1));
    for (int32_t i = 0; i < anzahl; i++) {
        const uint32_t* ort = pixel + orte[i];
        asm("" : "+r"(ort)); // one by one: vectors of addresses take longer
        ziel[i] = *ort;
    }
}

/// a · b / 2^15, rounded; both with their signs.
template <int N>
INNEN typename Vektor<N>::Halbe Anteilig(typename Vektor<N>::Halbe a, typename Vektor<N>::Halbe b) {
#if BREITE >= 64
    // A share of 1 would be 2^15, which a signed 16-bit number can't hold, so 32767 stands for it.
    // 255 · 2^7 = 32640 then becomes 32639, and rounding away the 7 places still gives 255.
    return (typename Vektor<N>::Halbe)_mm512_mulhrs_epi16((__m512i)a, (__m512i)b);
#elif BREITE >= 32
    return (typename Vektor<N>::Halbe)_mm256_mulhrs_epi16((__m256i)a, (__m256i)b);
#else
    typename Vektor<N>::Halbe c{};
    for (int i = 0; i < N / 2; i++)
        c[i] = static_cast<uint16_t>((int16_t(a[i]) * int16_t(b[i]) + (1 << 14)) >> 15);
    return c;
#endif
}
template <int N>
INNEN typename Vektor<N>::Halbe Dazwischen(typename Vektor<N>::Halbe a, typename Vektor<N>::Halbe b,
                                           typename Vektor<N>::Halbe anteil) {
    // The difference may be negative. It wraps in 16 bits and is read as signed, which is right
    // because channels reach no further than 32640.
    return a + Anteilig<N>(b - a, anteil);
}

constexpr uint32_t MitStellen = 0x7F80'7F80; // two channels with 7 binary places

/// Blue and red between four pixels, or green and alpha: so far to the right and down.
template <int Stelle, typename Pixel, typename Halbe>
INNEN Halbe Mitte(const Pixel (&ecken)[4], Halbe nachRechts, Halbe nachUnten) {
    Halbe werte[4];
    // Moves a channel so that 7 places lie below it: blue and red go up by 7, green and alpha come
    // down by 1. The mask removes what slid in from the neighbours.
    for (int i = 0; i < 4; i++)
        werte[i] = (Halbe)((Stelle == 0 ? ecken[i] << 7 : ecken[i] >> 1) & MitStellen);
    return Dazwischen<BREITE>(Dazwischen<BREITE>(werte[0], werte[1], nachRechts),
                              Dazwischen<BREITE>(werte[2], werte[3], nachRechts), nachUnten);
}

BEFEHLE void LiesDazwischen(const Bildlauf& lauf, int32_t x, int32_t anzahl, const float* deckung,
                            Bildzeile& ziel) {
    typedef Vektor<BREITE>::Pixel Pixel;
    typedef Vektor<BREITE>::Halbe Halbe;
    constexpr int32_t L = Bildlauf::Laenge, gruppe = BREITE / 4;
    const auto [pixel, breite, hoehe, anfangX, anfangY, jeX, jeY] = lauf;
    alignas(64) int32_t orte[L];
    alignas(64) uint32_t rechts[L], unten[L], ecken[4][L], anteile[L];
    alignas(64) uint64_t obere[L], untere[L];
    // The left of two pixels is at most the last but one, so that its right neighbour exists. In a
    // picture 10 wide, place 9 becomes column 8 with a share of 1, which is pixel 9 again.
    const int32_t letzteSpalte = breite > 1 ? breite - 2 : 0, letzteZeile = hoehe > 1 ? hoehe - 2 : 0;
    // 13 pixels with groups of eight become 16. The additional places are held inside the picture
    // like the others, so reading there is allowed.
    const int32_t ende = (anzahl + gruppe - 1) & -gruppe; // whole vectors: there are pixels everywhere
    for (int32_t i = 0; i < ende; i++) {
        const double px = Halte(anfangX + (x + i) * jeX, breite - 1),
                     py = Halte(anfangY + (x + i) * jeY, hoehe - 1);
        int32_t spalte = static_cast<int32_t>(px), zeile = static_cast<int32_t>(py);
        spalte = spalte < letzteSpalte ? spalte : letzteSpalte;
        zeile = zeile < letzteZeile ? zeile : letzteZeile;
        orte[i] = zeile * breite + spalte;
        rechts[i] = InBeidenHaelften(px - spalte);
        unten[i] = InBeidenHaelften(py - zeile);
    }
    // A picture of one row has nothing below; a step of 0 reads the same row twice.
    const ptrdiff_t darunter = hoehe > 1 ? breite : 0;
    for (int32_t i = 0; i < ende; i++) {
        const uint32_t* ort = pixel + orte[i];
        asm("" : "+r"(ort)); // one by one: vectors of addresses take longer
        // One read fetches a pixel and its right neighbour, the left one in the lower half. In a
        // picture one pixel wide the upper half stays 0, which doesn't matter to the colour since
        // the share to the right is 0 there.
        obere[i] = breite > 1 ? Lies<uint64_t>(ort) : *ort;
        untere[i] = breite > 1 ? Lies<uint64_t>(ort + darunter) : ort[darunter];
    }
    for (int32_t i = 0; i < ende; i++) {
        ecken[0][i] = static_cast<uint32_t>(obere[i]);
        ecken[1][i] = static_cast<uint32_t>(obere[i] >> 32);
        ecken[2][i] = static_cast<uint32_t>(untere[i]);
        ecken[3][i] = static_cast<uint32_t>(untere[i] >> 32);
    }
    if (deckung)
        for (int32_t i = 0; i < anzahl; i++)
            anteile[i] = InBeidenHaelften(deckung[i]);

    Pixel alle = ~Pixel{};
    for (int32_t i = 0; i < anzahl; i += gruppe) {
        const Pixel vier[] = {Lies<Pixel>(ecken[0] + i), Lies<Pixel>(ecken[1] + i), Lies<Pixel>(ecken[2] + i),
                              Lies<Pixel>(ecken[3] + i)};
        // Collects the bits that every corner has, so one test at the end tells whether the whole
        // piece is opaque.
        alle &= vier[0] & vier[1] & vier[2] & vier[3];
        const Halbe nachRechts = Lies<Halbe>(rechts + i), nachUnten = Lies<Halbe>(unten + i);
        Halbe rb = Mitte<0>(vier, nachRechts, nachUnten), ag = Mitte<8>(vier, nachRechts, nachUnten);
        if (deckung) {
            rb = Anteilig<BREITE>(rb, Lies<Halbe>(anteile + i));
            ag = Anteilig<BREITE>(ag, Lies<Halbe>(anteile + i));
        }
        __builtin_memcpy(ziel.RotBlau + i, &rb, BREITE);
        __builtin_memcpy(ziel.AlphaGruen + i, &ag, BREITE);
    }
    // Between opaque pixels lie opaque ones, but coverage may make them transparent. A false costs
    // time and not correctness: the row is then blended instead of copied.
    ziel.Deckend = !deckung && SindDeckend<BREITE>(alle);
}

BEFEHLE void Strecke(std::span<const uint32_t> zeile, const Bildspalten& spalten, int32_t anzahl,
                     Bildzeile& ziel) {
    typedef Vektor<BREITE>::Pixel Pixel;
    typedef Vektor<BREITE>::Halbe Halbe;
    constexpr int32_t gruppe = BREITE / 4;
    Pixel alle = ~Pixel{};
    // Stretches one row sideways and leaves the 7 places in the result; the mixing of two such
    // rows follows in LegeDazwischen, so rounding happens once. Whole vectors are read from
    // `spalten` and written to `ziel`, even past `anzahl`.
    for (int32_t i = 0; i < anzahl; i += gruppe) {
        Pixel links, rechts;
#if BREITE >= 32 && !defined(__clang__) // clang picks only by fixed places
        // All of them are among so few neighbours that one instruction picks them.
        int32_t anfang = spalten.Ort[i], ende = spalten.Ort[i + gruppe - 1];
        // The columns may run backwards, as in a mirrored picture, so the smaller of the two ends
        // is the start.
        anfang = anfang < ende ? anfang : ende;
        // The furthest read below ends at anfang + 2 · gruppe. In a row of 100 with groups of
        // eight, 83 is the last start, and 83 + 16 = 99 is the last pixel. The row needs at least
        // 2 · gruppe + 1 pixels.
        const int32_t letzter = static_cast<int32_t>(zeile.size()) - 2 * gruppe - 1;
        anfang = anfang < letzter ? anfang : letzter;
        const uint32_t* ort = zeile.data() + anfang;
        // Photographs don't fit into the cache, and the processor itself looks ahead too late.
        __builtin_prefetch(ort + 1024);
        __builtin_prefetch(ort + 1024 + 16);
        Pixel stellen = Lies<Pixel>(spalten.Ort + i) - static_cast<uint32_t>(anfang);
        // Places relative to the start choose from two neighbouring vectors; the right neighbours
        // come from the same places, one pixel further on.
        links = __builtin_shuffle(Lies<Pixel>(ort), Lies<Pixel>(ort + gruppe), stellen);
        rechts = __builtin_shuffle(Lies<Pixel>(ort + 1), Lies<Pixel>(ort + gruppe + 1), stellen);
#else
        for (int32_t k = 0; k < gruppe; k++) {
            links[k] = zeile[spalten.Ort[i + k]];
            rechts[k] = zeile[spalten.Ort[i + k] + 1];
        }
#endif
        alle &= links & rechts;
        Halbe anteil = Lies<Halbe>(spalten.Anteil + i);
        Halbe rb =
            Dazwischen<BREITE>((Halbe)(links << 7 & MitStellen), (Halbe)(rechts << 7 & MitStellen), anteil);
        Halbe ag =
            Dazwischen<BREITE>((Halbe)(links >> 1 & MitStellen), (Halbe)(rechts >> 1 & MitStellen), anteil);
        // Only pictures with soft edges need this step; it scales colour and alpha together.
        if (spalten.MitKanten) {
            const Halbe deckung = Lies<Halbe>(spalten.Deckung + i);
            rb = Anteilig<BREITE>(rb, deckung);
            ag = Anteilig<BREITE>(ag, deckung);
        }
        __builtin_memcpy(ziel.RotBlau + i, &rb, BREITE);
        __builtin_memcpy(ziel.AlphaGruen + i, &ag, BREITE);
    }
    ziel.Deckend = !spalten.MitKanten && SindDeckend<BREITE>(alle);
}

#if BREITE >= 64
// The last pixels of a row. Even what a mask leaves out takes time when it lies on a further cache line, so
// short rests take short vectors.
INNEN Vektor<64>::Pixel LiesRest(const uint32_t* ort, int32_t anzahl) {
    const int maske = (1 << anzahl) - 1;
    if (anzahl <= 4) {
        const auto vier = (Vektor<16>::Pixel)_mm_maskz_loadu_epi32(static_cast<__mmask8>(maske), ort);
        // Index 4 is the first place of the second vector, which is zero, so the places behind the
        // rest are filled with nothing.
        return __builtin_shufflevector(vier, Vektor<16>::Pixel{}, 0, 1, 2, 3, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4,
                                       4);
    }
    if (anzahl <= 8) {
        const auto acht = (Vektor<32>::Pixel)_mm256_maskz_loadu_epi32(static_cast<__mmask8>(maske), ort);
        return __builtin_shufflevector(acht, Vektor<32>::Pixel{}, 0, 1, 2, 3, 4, 5, 6, 7, 8, 8, 8, 8, 8, 8, 8,
                                       8);
    }
    return (Vektor<64>::Pixel)_mm512_maskz_loadu_epi32(static_cast<__mmask16>(maske), ort);
}
INNEN void SchreibeRest(uint32_t* ort, int32_t anzahl, Vektor<64>::Pixel pixel) {
    // The counterpart of LiesRest: it writes the first `anzahl` places and leaves the memory
    // behind them alone. Both expect 1 to 15 pixels.
    const int maske = (1 << anzahl) - 1;
    if (anzahl <= 4)
        _mm_mask_storeu_epi32(ort, static_cast<__mmask8>(maske),
                              (__m128i)__builtin_shufflevector(pixel, pixel, 0, 1, 2, 3));
    else if (anzahl <= 8)
        _mm256_mask_storeu_epi32(ort, static_cast<__mmask8>(maske),
                                 (__m256i)__builtin_shufflevector(pixel, pixel, 0, 1, 2, 3, 4, 5, 6, 7));
    else
        _mm512_mask_storeu_epi32(ort, static_cast<__mmask16>(maske), (__m512i)pixel);
}
#endif

/// What lies between two rows of a picture, and maybe on the way to two of a smaller copy.
template <bool MitKleinerem, bool Deckend>
struct Zwischenzeile {
    typedef Vektor<BREITE>::Pixel Pixel;
    typedef Vektor<BREITE>::Halbe Halbe;
    // Without a smaller copy both refer to the same pair, and Bei doesn't look at the second. The
    // two template flags settle the cases once per row instead of in each vector.
    const Zeilenpaar &Paar, &Kleineres;
    const uint32_t Anteil, Deckung;

    INNEN static Halbe Zweimal(uint32_t wert) { return Ueberall<BREITE>(wert << 16 | wert); }
    INNEN static Halbe Lies(const uint32_t* oben, const uint32_t* unten, uint32_t anteil) {
        return Dazwischen<BREITE>(SATZ::Lies<Halbe>(oben), SATZ::Lies<Halbe>(unten), Zweimal(anteil));
    }
    template <auto Kanaele>
    INNEN Halbe Bei(int32_t i) const {
        // First between the two rows, then, if there is a smaller copy, from that value towards
        // the one found in the same way there.
        Halbe wert = Lies(Paar.Oben->*Kanaele + i, Paar.Unten->*Kanaele + i, Paar.Anteil);
        if constexpr (MitKleinerem)
            wert = Dazwischen<BREITE>(
                wert, Lies(Kleineres.Oben->*Kanaele + i, Kleineres.Unten->*Kanaele + i, Kleineres.Anteil),
                Zweimal(Anteil));
        return wert;
    }
    INNEN static Halbe Ueber(Pixel unten, Halbe deckung, Halbe oben) {
        // Rounding can carry the sum slightly past 255 · 2^7; without the limit it would run over
        // into the neighbouring channel at the end.
        Halbe summe = (Halbe)unten - Anteilig<BREITE>((Halbe)unten, deckung) + oben, voll = Zweimal(255 << 7);
        return summe < voll ? summe : voll;
    }
    INNEN Pixel Auf(Pixel alt, int32_t i) const {
        Halbe rb = Bei<&Bildzeile::RotBlau>(i), ag = Bei<&Bildzeile::AlphaGruen>(i);
        if constexpr (!Deckend) {
            rb = Anteilig<BREITE>(rb, Zweimal(Deckung));
            ag = Anteilig<BREITE>(ag, Zweimal(Deckung));
            // Alpha sits in the upper half of each pixel of `ag`. It is needed in both halves, so
            // that blue and red are weighted by it as well.
            Pixel alpha = (Pixel)ag >> 16;
            // 32640 + 127 = 32767, the number that stands for a full share.
            alpha += alpha >> 8; // from 255 · 2^7 to nearly 2^15
            Halbe deckung = (Halbe)(alpha | alpha << 16);
            rb = Ueber(alt << 7 & MitStellen, deckung, rb);
            ag = Ueber(alt >> 1 & MitStellen, deckung, ag);
        }
        // Adding 64 is half of 2^7, so this rounds instead of cutting off: 100.5 · 128 + 64 =
        // 12928, and that gives 101. With Deckend the old pixel has no part in it.
        return (Pixel)((rb + Zweimal(64)) >> 7) | (Pixel)((ag + Zweimal(64)) >> 7) << 8;
    }
    INNEN void Lege(uint32_t* ziel, int32_t anzahl) const {
        constexpr int32_t gruppe = BREITE / 4;
        int32_t i = 0;
        for (; i + gruppe <= anzahl; i += gruppe) {
            // The rows of the picture are read in whole vectors even for the rest, which is why
            // LiesDazwischen and Strecke fill them that far.
            const Pixel neu = Auf(SATZ::Lies<Pixel>(ziel + i), i);
            __builtin_memcpy(ziel + i, &neu, BREITE);
        }
        if (i == anzahl)
            return;
#if BREITE >= 64
        const Pixel neu = Auf(LiesRest(ziel + i, anzahl - i), i);
        SchreibeRest(ziel + i, anzahl - i, neu);
#else
        // The rest passes through a vector of its own, so that neither reading nor writing touches
        // pixels behind the row.
        Pixel rest{};
        __builtin_memcpy(&rest, ziel + i, sizeof(uint32_t) * (anzahl - i));
        rest = Auf(rest, i);
        __builtin_memcpy(ziel + i, &rest, sizeof(uint32_t) * (anzahl - i));
#endif
    }
};

BEFEHLE void LegeDazwischen(uint32_t* ziel, int32_t anzahl, uint32_t deckung, const Zeilenpaar& paar,
                            const Zeilenpaar* kleineres, uint32_t anteil) {
    // The ground may be ignored only if the coverage is full and both rows are opaque. With a
    // smaller copy, its two rows have to be opaque as well.
    bool deckend = deckung >= 32767 && paar.Oben->Deckend && paar.Unten->Deckend;
    if (!kleineres)
        return deckend ? Zwischenzeile<false, true>{paar, paar, 0, deckung}.Lege(ziel, anzahl)
                       : Zwischenzeile<false, false>{paar, paar, 0, deckung}.Lege(ziel, anzahl);
    if (deckend && kleineres->Oben->Deckend && kleineres->Unten->Deckend)
        return Zwischenzeile<true, true>{paar, *kleineres, anteil, deckung}.Lege(ziel, anzahl);
    Zwischenzeile<true, false>{paar, *kleineres, anteil, deckung}.Lege(ziel, anzahl);
}

INNEN void MischeMaske(uint32_t* ziel, int32_t anzahl, const uint8_t* maske, const Farbwert& farbe) {
    const auto [r, g, b, a] = farbe;
    float deckung[8]; // read in full before anything is written: so the two can't overlap
    // `anzahl` may be at most 8, the size of the array.
    for (int32_t i = 0; i < anzahl; i++)
        deckung[i] = static_cast<float>(maske[i]) * JeByte;
    for (int32_t i = 0; i < anzahl; i++) {
        float d = deckung[i];
        ziel[i] = Mische(ziel[i], d * r, d * g, d * b, d * a);
    }
}

/// Eight pixels of one value.
INNEN void StempleAufGrund(uint32_t* ziel, const uint8_t* maske, const Grundgerade& gerade) {
    constexpr int N = BREITE >= 32 ? 32 : 16;
    typedef Vektor<N>::Pixel Pixel;
#if BREITE >= 32
    if (gerade.Grau) {
        // The highest byte of each result is red, green and blue at once.
        const __m256i stellen = _mm256_set_epi8(-1, 15, 15, 15, -1, 11, 11, 11, -1, 7, 7, 7, -1, 3, 3, 3, -1,
                                                15, 15, 15, -1, 11, 11, 11, -1, 7, 7, 7, -1, 3, 3, 3);
        Pixel grau = gerade.Anfang[0] + LiesBytes<N>(maske) * gerade.Steigung[0];
        Pixel neu = (Pixel)_mm256_shuffle_epi8((__m256i)grau, stellen) | 0xFF00'0000;
        __builtin_memcpy(ziel, &neu, N);
        return;
    }
#endif
    for (int i = 0; i < 8; i += N / 4) {
        Pixel m = LiesBytes<N>(maske + i), neu{};
        // Over a known ground, a channel depends on the mask along a straight line. The result
        // lies in the highest byte of start + mask · slope, so one multiplication replaces the
        // blending.
        for (int kanal = 0; kanal < 4; kanal++)
            neu |= (gerade.Anfang[kanal] + m * gerade.Steigung[kanal]) >> 24 << 8 * kanal;
        __builtin_memcpy(ziel + i, &neu, N);
    }
}

BEFEHLE void Stemple(std::span<const Abdruck> abdruecke, ptrdiff_t schritt, Media::Color farbe,
                     const Grundgerade& grundgerade) {
    const Grundgerade gerade = grundgerade; // a copy: pixels can't write to it
    const Farbwert wert = Farbwert::Vormultipliziert(farbe);
    const Stempel stempel{uint32_t{farbe.R} << 16 | farbe.B, 255u << 16 | farbe.G};
    // An opaque colour takes the way over the known ground only if a single line serves its three
    // channels; otherwise the stamp does it. A translucent colour takes it whenever the lines
    // hold, as its other way goes through floats.
    const bool deckt = farbe.A == 255, aufGrund = gerade.Gilt && (gerade.Grau || !deckt);
    for (size_t nummer = 0; nummer < abdruecke.size(); nummer++) {
        HoleVoraus(abdruecke, nummer, schritt);
        const Abdruck& abdruck = abdruecke[nummer];
        // Glyphs are drawn in columns of eight pixels, each from top to bottom, so one test and
        // one vector operation cover a piece.
        for (int32_t x = 0; x < abdruck.Breite; x += 8) {
            uint32_t* ziel = abdruck.Ziel + x;
            const uint8_t* maske = abdruck.Maske + x;
            int32_t anzahl = abdruck.Breite - x < 8 ? abdruck.Breite - x : 8;
            for (int32_t y = 0; y < abdruck.Hoehe; y++, ziel += schritt, maske += abdruck.Schritt) {
                if (anzahl < 8)
                    MischeMaske(ziel, anzahl, maske, wert);
                else if (Lies<uint64_t>(maske) == 0)
                    continue;
                else if (aufGrund && IstGleich8(ziel, gerade.Grund))
                    StempleAufGrund(ziel, maske, gerade);
                else if (deckt)
                    stempel.Acht(ziel, maske);
                else
                    MischeMaske(ziel, 8, maske, wert);
            }
        }
    }
}

/// Four cells at a time: sums of neighbours, then of pairs, then all that came before.
BEFEHLE uint32_t Summiere(uint32_t* zellen, int32_t anzahl, uint32_t summe, bool gerade, float* deckung) {
    typedef uint32_t Vier __attribute__((vector_size(16)));
    typedef int32_t MitZeichen __attribute__((vector_size(16)));
    typedef float Anteile __attribute__((vector_size(16)));
    constexpr int32_t voll = Pixelreihen::VolleZelle;
    const Vier null{};
    Vier bisher = summe + null;
    for (int32_t i = 0; i < anzahl; i += 4) {
        Vier v = Lies<Vier>(zellen + i);
        // Empties the cells while passing, so they are ready for the next row. Work goes on in
        // fours, so both arrays must reach to the next multiple of four.
        __builtin_memcpy(zellen + i, &null, sizeof(v));
        // Cells 1, 2, 3, 4 become 1, 3, 5, 7 here and 1, 3, 6, 10 in the next step. With 10 from
        // before, that makes 11, 13, 16, 20, and 20 goes on to the next four.
        v += __builtin_shufflevector(v, null, 4, 0, 1, 2);
        v += __builtin_shufflevector(v, null, 4, 4, 0, 1);
        // The sums wrap as unsigned numbers and are then read with a sign: contours of the
        // opposite direction count negative, and coverage takes the amount without it.
        MitZeichen betrag = (MitZeichen)(v + bisher);
        bisher += __builtin_shufflevector(v, v, 3, 3, 3, 3);
        betrag = betrag < 0 ? -betrag : betrag;
        if (gerade) {
            // Even-odd folds the amount back: one and a half cells become 2 − 1.5 = half a cell,
            // and two become none. The mask works as a remainder only because VolleZelle is a
            // power of two.
            betrag &= 2 * voll - 1;
            MitZeichen zurueck = 2 * voll - betrag;
            betrag = betrag < zurueck ? betrag : zurueck;
        } else {
            // For nonzero, whatever is covered more than once counts as covered once.
            betrag = betrag < voll ? betrag : voll + (MitZeichen)null;
        }
        Anteile anteile = __builtin_convertvector(betrag, Anteile) * (1.f / voll);
        __builtin_memcpy(deckung + i, &anteile, sizeof(anteile));
    }
    // The sum up to here, which the caller can hand in again to continue the same row.
    return bisher[0];
}

// Filled by position, so the order has to follow the members of Pixelreihen. A new loop needs its
// place here and there alike.
constexpr Pixelreihen Reihen{Fuelle,         Lasiere,     Stemple,      MischeFarbe,    MischeDeckung,
                             LasiereReihe,   MischeReihe, LiesNaechste, LiesDazwischen, Strecke,
                             LegeDazwischen, LegePixel,   MischePixel,  Summiere};

#undef INNEN

} // namespace SATZ
