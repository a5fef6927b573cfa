#pragma once

#include "ui/editor/CodeDokument.h"

namespace Tervan::UI::Controls {

/// How wide the lines of a text are on the screen, in columns. A change reads only the lines that it touches.
class Zeilenbreiten {
public:
    void Baue(const CodeDokument& dokument, int32_t tabSize);
    void Folge(const CodeDokument& dokument, const CodeAenderung& aenderung);
    /// The same for a change within a line, without reading that: tabs behind it may make it a bit wrong.
    void FolgeUngefaehr(const CodeAenderung& aenderung);
    void MissNeu(const CodeDokument& dokument, int32_t zeile);
    int32_t Groesste() const;

private:
    int32_t Miss(const CodeDokument& dokument, int32_t zeile) const;

    std::vector<int32_t> breiten_;
    int32_t tabSize_ = 4;
    mutable int32_t groesste_ = 0; // -1: to be found again
};

/// The lines that a change has touched, from `Von` to before `AltBis` in the old text and `NeuBis` in the new
/// one. All others are the same as before.
struct Zeilentausch {
    int32_t Von, AltBis, NeuBis;
    Zeilentausch(const CodeDokument& dokument, const CodeAenderung& aenderung)
        // A break in front of the change may have become another one.
        : Von(std::max(aenderung.ErsteZeile - 1, 0)),
          NeuBis(std::max(dokument.ZeileVon(aenderung.Von + aenderung.NeuLaenge), Von) + 1) {
        AltBis = NeuBis - aenderung.ZeilenDelta;
    }
};

} // namespace Tervan::UI::Controls
