#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/CffData.h"
#include "global/fonts/CharstringPen.h"

#include <vector>

namespace Tervan::Global::Fonts {

/// What the charstrings of a variable font mix their numbers with: a factor for each
/// region of the design space that the present list of deltas is about.
class Blender {
public:
    virtual std::span<const double> Scalars() const = 0;
    /// Chooses another list of regions.
    virtual void Select(int vsindex) = 0;

protected:
    ~Blender() = default;
};

/// What a charstring can call, and how many calls may lie within one another.
struct CharstringSubroutines {
    const CffIndex& Local;
    const CffIndex& Global;
    int Depth;
};

/// Runs the charstring of one glyph, of a `CFF ` table or of a `CFF2` table.
template <typename Ziel>
class CharstringInterpreter {
public:
    CharstringInterpreter(Ziel& ziel, const CharstringSubroutines& subrs, Arbeitsvorrat& vorrat,
                          Blender* mischer = nullptr)
        : stift_(ziel), subrs_(subrs), vorrat_(vorrat), mischer_(mischer) {
        stapel_.reserve(48);
    }

    void Run(std::span<const uint8_t> charstring, int tiefe = 0) {
        for (size_t ort = 0; ort < charstring.size() && !beendet_;) {
            vorrat_.Nimm();
            int b = charstring[ort++];
            if (b >= 32 || b == 28) {
                stapel_.push_back(CharstringZahl(b, charstring, ort));
                continue;
            }
            switch (b) {
            case 10: // callsubr
                CallSubr(subrs_.Local, tiefe);
                continue;
            case 29: // callgsubr
                CallSubr(subrs_.Global, tiefe);
                continue;
            case 16: // blend; reserved in a `CFF ` table
                if (!mischer_)
                    break;
                Blend();
                continue;
            case 11: // return
                return;
            case 14: // endchar
                beendet_ = true;
                return;
            case 15: // vsindex
                if (mischer_ && !stapel_.empty())
                    mischer_->Select(GanzInt(stapel_.back()));
                break;
            case 1:  // hstem
            case 3:  // vstem
            case 18: // hstemhm
            case 23: // vstemhm
                hilfslinien_ += stapel_.size() / 2;
                break;
            case 19: // hintmask
            case 20: // cntrmask
                // Operands in front of the mask are stems too.
                hilfslinien_ += stapel_.size() / 2;
                ort += (hilfslinien_ + 7) / 8;
                Verlange(ort <= charstring.size(), u"CFF: hintmask jenseits des CharStrings.");
                break;
            case 21: // rmoveto
                stift_.MoveBy(VomEnde(2), VomEnde(1));
                break;
            case 22: // hmoveto
                stift_.MoveBy(VomEnde(1), 0);
                break;
            case 4: // vmoveto
                stift_.MoveBy(0, VomEnde(1));
                break;
            case 12:
                if (ort < charstring.size() || !mischer_)
                    stift_.DrawFlex(BigEndian::U8(charstring, ort++), stapel_);
                break;
            default:
                stift_.Draw(b, stapel_);
            }
            stapel_.clear();
        }
    }

private:
    /// Fonts with a `CFF2` table are made over as a whole, and one odd glyph shall not
    /// spoil the rest: there the interpreter passes over what it cannot follow.
    bool Verlange(bool bedingung, const char16_t* meldung) const {
        if (!bedingung && !mischer_)
            throw InvalidDataException(meldung);
        return bedingung;
    }

    /// The first operand of a glyph may be its width, so the operands of a move count from the top.
    double VomEnde(size_t i) const {
        return Verlange(stapel_.size() >= i, u"CFF: Operand fehlt.") ? stapel_[stapel_.size() - i] : 0;
    }

    void CallSubr(const CffIndex& subrs, int tiefe) {
        if (!Verlange(!stapel_.empty(), u"CFF: callsubr ohne Index."))
            return;
        int64_t nummer = GanzInt(stapel_.back()) + int64_t{subrs.Bias()};
        stapel_.pop_back();
        auto subr = nummer >= 0 ? subrs[static_cast<size_t>(nummer)] : std::nullopt;
        if (Verlange(subr.has_value(), u"CFF: Subroutinen-Index ausserhalb.") &&
            Verlange(tiefe < subrs_.Depth, u"CFF: CharString-Rekursion zu tief."))
            Run(*subr, tiefe + 1);
    }

    /// Replaces n values and the deltas behind them by n mixed values.
    void Blend() {
        if (stapel_.empty())
            return;
        int64_t n = GanzInt(stapel_.back());
        stapel_.pop_back();
        auto faktoren = mischer_->Scalars();
        int64_t verbraucht = n * static_cast<int64_t>(faktoren.size() + 1);
        if (n <= 0 || verbraucht > static_cast<int64_t>(stapel_.size()))
            return;
        vorrat_.Nimm(static_cast<size_t>(verbraucht));
        double* werte = stapel_.data() + stapel_.size() - verbraucht;
        const double* deltas = werte + n;
        for (int64_t i = 0; i < n; i++)
            for (double faktor : faktoren)
                werte[i] += faktor * *deltas++;
        stapel_.resize(stapel_.size() - static_cast<size_t>(verbraucht - n));
    }

    CharstringPen<Ziel> stift_;
    CharstringSubroutines subrs_;
    Arbeitsvorrat& vorrat_;
    Blender* mischer_;
    std::vector<double> stapel_;
    size_t hilfslinien_ = 0;
    bool beendet_ = false;
};

} // namespace Tervan::Global::Fonts
