/*
 * Holds the one table of paper sizes that all callers share.
 */
#include "ui/core/dienste/Druckauftrag.h"

namespace Tervan::UI::Dienste {

std::span<const Seitenformat> Seitenformat::Alle() {
    // A4() to Legal() pick their entry by position, so new sizes belong at the end.
    static const Seitenformat alle[] = {
        {u"A4", 210, 297},         {u"A5", 148, 210},        {u"A3", 297, 420},
        {u"Letter", 215.9, 279.4}, {u"Legal", 215.9, 355.6},
    };
    return alle;
}

} // namespace Tervan::UI::Dienste
