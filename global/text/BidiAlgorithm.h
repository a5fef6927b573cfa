#pragma once

#include "global/text/Zeichendaten.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Tervan::Global::Text {

struct BidiResult {
    /// 0 left to right, 1 right to left.
    int ParagraphLevel = 0;
    /// For each character how deep it is embedded; odd levels run right to left.
    std::vector<uint8_t> Levels;
    /// For each place on the line, from the left, the index of the character shown there.
    std::vector<int> VisualOrder;

    friend bool operator==(const BidiResult&, const BidiResult&) = default;
};

/// The Unicode bidirectional algorithm for one paragraph on one line.
class BidiAlgorithm {
public:
    /// `direction` 0 makes a left-to-right paragraph, 1 a right-to-left one; with any
    /// other value the first strong character decides.
    static BidiResult Resolve(std::u32string_view codepoints, int direction);
    /// The direction that the first strong character gives: 0, or 1 for right to left.
    static int ParagraphLevel(std::u32string_view codepoints);
    /// The order in which pieces of these levels stand on the line, from the left.
    static void Reorder(std::span<const uint8_t> levels, std::vector<int>& order);
};

/// Finds the levels of one paragraph after the other and keeps its working memory between them.
class BidiLevels {
public:
    /// `text` and `arten` name the same characters. Returns the paragraph level.
    int Resolve(std::u32string_view text, std::span<const Zeichenart> arten, int direction);
    const std::vector<uint8_t>& Levels() const { return ebenen_; }

private:
    /// A stretch of `stellen_` with one explicit level.
    struct Lauf {
        int Anfang, Ende;
        uint8_t Ebene;
    };
    struct Klammerpaar {
        int Auf, Zu;
    };

    void FindeIsolate();
    void BestimmeEinbettung();
    void FindeLaeufe();
    void LoeseFolgen();
    size_t SammleFolge(size_t lauf);
    void LoeseSchwache(BidiClass anfang);
    void LoeseZahlen(BidiClass anfang);
    void FindeKlammern();
    void LoeseKlammern(BidiClass anfang);
    void SetzeKlammer(int ort, BidiClass klasse);
    void LoeseNeutrale(BidiClass anfang, BidiClass ende);
    void SetzeEnden();

    std::u32string_view text_;
    std::span<const Zeichenart> arten_;
    int absatz_ = 0;
    std::vector<uint8_t> ebenen_;
    std::vector<BidiClass> klassen_;
    /// For the start of an isolate the place of its end; the text's length when it has none.
    std::vector<int> isolatende_;
    std::vector<int> stapel_;
    /// The places of the characters that count: all but embedding controls and their like.
    std::vector<int> stellen_;
    std::vector<Lauf> laeufe_;
    std::vector<bool> erledigt_;
    /// The sequence at work: places in the text, and their classes as the rules change them.
    std::vector<int> folge_;
    std::vector<BidiClass> art_;
    std::vector<Klammerpaar> paare_;
};

} // namespace Tervan::Global::Text
