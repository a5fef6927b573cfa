/*
 * Gathers findings with one entry per code: a repeat only raises the count, while severity and
 * message stay those of the first time.
 */
#include "global/svg/SvgFinding.h"

#include <algorithm>

namespace Tervan::Global::Svg {

void SvgConversionReport::Add(SvgFindingSeverity severity, std::u16string_view code, std::u16string message) {
    // There are only so many codes.
    const auto fund = std::ranges::find(Findings, code, &SvgFinding::Code);
    if (fund != Findings.end())
        fund->Count++;
    else
        Findings.push_back({severity, code, std::move(message), 1});
}

} // namespace Tervan::Global::Svg
