#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan {

/// An environment variable as it stands; nothing if there is none, which differs from an empty one.
std::optional<std::u16string> Umgebungsvariable(std::u16string_view name);

/// The home folder of the user; empty if there is none.
std::u16string Heimordner();

/// Where programs keep the settings of the user, each in a folder of its own.
std::u16string Konfigurationsordner();
/// Where they keep what they need again, but nobody sets or copies elsewhere.
std::u16string Zustandsordner();
/// Where they keep what they could find out again.
std::u16string Cacheordner();

/// The folder of the running program.
std::u16string Programmordner();

/// Makes the folder when it is missing, so that no other user can read or change what is in it. Something
/// else under its name, or a folder of somebody else, is an UnauthorizedAccessException. Answers the path.
std::u16string PrivaterOrdner(std::u16string pfad);
/// Such a folder for short-lived files.
std::u16string Zwischenordner();

/// 128 random bits as 32 hexadecimal digits in lower case.
std::u16string ZufallsId();

} // namespace Tervan
