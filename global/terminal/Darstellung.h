#pragma once

#include "global/terminal/Folgenleser.h"
#include "global/terminal/Zelle.h"

namespace Tervan::Global::Terminal {

/// Changes the attributes and colours of what is printed next, as a CSI … m demands.
void SetzeDarstellung(Zelle& stift, const Steuerfolge& folge);
void SetzeMerkmale(Zelle& stift, Merkmal weg, Merkmal dazu);

} // namespace Tervan::Global::Terminal
