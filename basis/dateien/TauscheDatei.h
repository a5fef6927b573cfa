#pragma once

#include "basis/dateien/Datei.h"

#include <functional>

namespace Tervan {

/// Does what ErsetzeDatei does, for files on which others work, too: `gilt` is asked right before the new
/// content takes its place. False when that said no; the file is as it was.
bool TauscheDatei(std::u16string_view pfad, std::span<const uint8_t> inhalt, Schreibschutz schutz,
                  const std::function<bool()>& gilt);

} // namespace Tervan
