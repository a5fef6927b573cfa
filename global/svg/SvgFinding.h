#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tervan::Global::Svg {

enum class SvgFindingSeverity : uint8_t { Info, Warning };

/// Something that a drawing leaves out or only comes near to.
struct SvgFinding {
    SvgFindingSeverity Severity = SvgFindingSeverity::Warning;
    std::u16string_view Code; ///< always the same for the same thing
    std::u16string Message;   ///< of the first time
    int32_t Count = 0;
    bool operator==(const SvgFinding&) const = default;
};

/// In the order in which each was first found.
struct SvgConversionReport {
    std::vector<SvgFinding> Findings;

    /// The code is a literal.
    void Add(SvgFindingSeverity severity, std::u16string_view code, std::u16string message);
};

} // namespace Tervan::Global::Svg
