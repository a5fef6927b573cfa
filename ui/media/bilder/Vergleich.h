/*
 * Gives the image tests a second opinion: a short description becomes a file in memory, and the
 * same libraries turn files back into samples. SchreibePng and SchreibeJpeg ask a callback for the
 * raw bytes of each row, while the two reading functions return rows without gaps. Errors are not
 * handed back: libpng aborts the process, as no jump buffer is set, and the standard handler of
 * libjpeg exits it.
 */
#pragma once

#include "basis/speicher/Feld.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <span>
#include <vector>

#include <jpeglib.h>
#include <png.h>

/// For tests and benchmarks: files written by libpng and libjpeg, and what these
/// libraries read from them.
namespace Tervan::UI::Media {

using Daten = std::vector<uint8_t>;

/// The byte `i` of row `y`.
using Zeilenbytes = std::function<uint8_t(int i, int y)>;

// Breite and Hoehe have no default and must be set. Type 3 needs a Palette and may have Alpha;
// Durchsichtig is for grey and RGB.
struct PngArt {
    int Farbtyp = PNG_COLOR_TYPE_RGB, Tiefe = 8;
    int Breite, Hoehe;
    bool Verschraenkt = false;
    std::vector<png_color> Palette;
    std::vector<png_byte> Alpha;              // of palette entries
    std::optional<png_color_16> Durchsichtig; // colour
};

inline Daten SchreibePng(const PngArt& art, const Zeilenbytes& bytes) {
    Daten datei;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    auto haenge = [](png_structp png, png_bytep bytes, size_t anzahl) {
        auto datei = static_cast<Daten*>(png_get_io_ptr(png));
        datei->insert(datei->end(), bytes, bytes + anzahl);
    };
    png_set_write_fn(png, &datei, haenge, nullptr);
    png_set_IHDR(png, info, art.Breite, art.Hoehe, art.Tiefe, art.Farbtyp, art.Verschraenkt, 0, 0);
    if (!art.Palette.empty())
        png_set_PLTE(png, info, art.Palette.data(), static_cast<int>(art.Palette.size()));
    // libpng uses the alpha list for palette files and the single colour for grey and RGB, so the
    // other one can stay empty.
    if (!art.Alpha.empty() || art.Durchsichtig)
        png_set_tRNS(png, info, art.Alpha.data(), static_cast<int>(art.Alpha.size()),
                     art.Durchsichtig ? &*art.Durchsichtig : nullptr);
    // Lets libpng choose among all five filters row by row.
    png_set_filter(png, 0, PNG_ALL_FILTERS);
    png_write_info(png, info);
    std::vector<Daten> zeilen(art.Hoehe, Daten(png_get_rowbytes(png, info)));
    std::vector<png_bytep> zeiger;
    for (int y = 0; y < art.Hoehe; y++) {
        for (size_t i = 0; i < zeilen[y].size(); i++)
            zeilen[y][i] = bytes(static_cast<int>(i), y);
        zeiger.push_back(zeilen[y].data());
    }
    // Runs the seven passes by itself for an interlaced file, so whole rows are passed in either
    // case.
    png_write_image(png, zeiger.data());
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return datei;
}

/// As R, G, B and A.
inline Feld<uint8_t> LiesMitLibpng(const Daten& datei) {
    std::span<const uint8_t> rest = datei;
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &rest, [](png_structp png, png_bytep bytes, size_t anzahl) {
        auto rest = static_cast<std::span<const uint8_t>*>(png_get_io_ptr(png));
        std::copy_n(rest->data(), anzahl, bytes);
        *rest = rest->subspan(anzahl);
    });
    png_read_info(png, info);
    // Expansion turns palettes and small greys into 8-bit samples and tRNS into alpha. The added
    // alpha of 255 reaches only pictures that still have none, so each pixel ends up with 4 bytes.
    png_set_expand(png);
    png_set_strip_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
    png_set_interlace_handling(png);
    png_read_update_info(png, info);
    // Only after the update does the row size count the converted pixels.
    size_t breite = png_get_rowbytes(png, info), hoehe = png_get_image_height(png, info);
    Feld<uint8_t> rgba(breite * hoehe);
    std::vector<png_bytep> zeiger;
    for (size_t y = 0; y < hoehe; y++)
        zeiger.push_back(rgba.data() + y * breite);
    png_read_image(png, zeiger.data());
    png_destroy_read_struct(&png, &info, nullptr);
    return rgba;
}

// Getrennt is applied after Progressiv and replaces its scan script, so with both set the scans
// are separate and cover all coefficients.
struct JpegArt {
    J_COLOR_SPACE Eingabe = JCS_RGB;
    J_COLOR_SPACE Datei = JCS_YCbCr;
    int H = 1, V = 1; // sampling of all but the colour differences
    bool Arithmetisch = false, Progressiv = false;
    bool Getrennt = false; // a scan for each component
    int Restart = 0;       // in groups of blocks
    int Breite = 75, Hoehe = 53;
};

inline Daten SchreibeJpeg(const JpegArt& art, const Zeilenbytes& bytes) {
    jpeg_compress_struct jpeg;
    jpeg_error_mgr fehler;
    jpeg.err = jpeg_std_error(&fehler);
    jpeg_create_compress(&jpeg);
    unsigned char* puffer = nullptr;
    unsigned long laenge = 0;
    jpeg_mem_dest(&jpeg, &puffer, &laenge);
    jpeg.image_width = art.Breite;
    jpeg.image_height = art.Hoehe;
    jpeg.in_color_space = art.Eingabe;
    jpeg.input_components = art.Eingabe == JCS_GRAYSCALE ? 1 : art.Eingabe == JCS_RGB ? 3 : 4;
    // The defaults depend on in_color_space and overwrite other settings, so the input format
    // comes before them and the restart interval after. jpeg_set_colorspace resets the sampling
    // factors, which therefore follow later still.
    jpeg_set_defaults(&jpeg);
    jpeg_set_colorspace(&jpeg, art.Datei);
    jpeg_set_quality(&jpeg, 80, TRUE);
    jpeg.arith_code = art.Arithmetisch;
    jpeg.restart_interval = art.Restart;
    // Components 1 and 2 stay at 1 in any colour space. H = V = 2 with YCbCr thus stores the
    // colour differences at half width and height.
    for (int i = 0; i < jpeg.num_components; i++) {
        bool farbdifferenz = i == 1 || i == 2;
        jpeg.comp_info[i].h_samp_factor = farbdifferenz ? 1 : art.H;
        jpeg.comp_info[i].v_samp_factor = farbdifferenz ? 1 : art.V;
    }
    if (art.Progressiv)
        jpeg_simple_progression(&jpeg);
    // libjpeg keeps using the script until the file is finished, so the vector has to live outside
    // the condition below.
    std::vector<jpeg_scan_info> scans;
    for (int i = 0; i < jpeg.num_components; i++)
        scans.push_back({.comps_in_scan = 1, .component_index = {i}, .Ss = 0, .Se = 63, .Ah = 0, .Al = 0});
    if (art.Getrennt) {
        jpeg.scan_info = scans.data();
        jpeg.num_scans = jpeg.num_components;
    }
    jpeg_start_compress(&jpeg, TRUE);
    Daten zeile(size_t(art.Breite) * jpeg.input_components);
    for (int y = 0; y < art.Hoehe; y++) {
        for (size_t i = 0; i < zeile.size(); i++)
            zeile[i] = bytes(static_cast<int>(i), y);
        JSAMPROW zeiger = zeile.data();
        jpeg_write_scanlines(&jpeg, &zeiger, 1);
    }
    // puffer and laenge are final only after this call. libjpeg got the memory with malloc, so the
    // bytes are copied and the buffer freed here.
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    Daten datei(puffer, puffer + laenge);
    std::free(puffer);
    return datei;
}

/// Grey, R, G and B, or light in place of C, M, Y and K.
inline Feld<uint8_t> LiesMitLibjpeg(const Daten& datei, J_DCT_METHOD verfahren) {
    jpeg_decompress_struct jpeg;
    jpeg_error_mgr fehler;
    jpeg.err = jpeg_std_error(&fehler);
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, datei.data(), datei.size());
    jpeg_read_header(&jpeg, TRUE);
    // Stands after the header, whose reading sets the defaults, and before the start, which puts
    // the method to use.
    jpeg.dct_method = verfahren;
    jpeg_start_decompress(&jpeg);
    size_t breite = size_t(jpeg.output_width) * jpeg.output_components;
    Feld<uint8_t> samples(breite * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW zeile = samples.data() + jpeg.output_scanline * breite;
        jpeg_read_scanlines(&jpeg, &zeile, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return samples;
}

} // namespace Tervan::UI::Media
