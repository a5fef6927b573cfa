#pragma once

#include "basis/dateien/Datei.h"

#include <functional>

namespace Tervan {

/// Does what ErsetzeDatei does, for files on which others work, too: `gilt` is asked right before the new
/// content takes its place. False when that said no; the file is as it was.
bool TauscheDatei(std::u16string_view pfad, std::span<const uint8_t> inhalt, Schreibschutz schutz,
                  const std::function<bool()>& gilt);
/// Whether it is a file that the user can't write as it is, be that for its own sake or for that of its disk.
bool IstNurLesbar(std::u16string_view pfad);

} // namespace Tervan
