#pragma once

#include "basis/zahlen/DateTime.h"

/// Which days there are in calendars and in the fields that have one. Selected ones always are.
namespace Tervan::UI::Controls::Kalenderregeln {

using Tag = std::optional<DateTime>;

inline Tag BegrenzeStart(Tag start, Tag ersterGewaehlter) {
    return start ? Tag(std::min(start->Datum(), ersterGewaehlter.value_or(*start))) : Tag();
}
inline Tag BegrenzeEnde(Tag ende, Tag start, Tag letzterGewaehlter) {
    if (!ende)
        return {};
    const DateTime tag = std::max(ende->Datum(), start.value_or(DateTime::Min()));
    return std::max(tag, letzterGewaehlter.value_or(tag));
}
inline DateTime BegrenzeAnzeige(DateTime tag, Tag start, Tag ende) {
    tag = tag.Datum();
    return start && tag < *start ? *start : std::min(tag, ende.value_or(tag));
}

} // namespace Tervan::UI::Controls::Kalenderregeln
