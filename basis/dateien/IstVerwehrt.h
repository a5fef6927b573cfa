#pragma once

#include <string_view>

namespace Tervan {

/// Whether one may not enter a folder on the way there: nobody can say then what there is. Looks at the disk.
bool IstVerwehrt(std::u16string_view pfad);

} // namespace Tervan
