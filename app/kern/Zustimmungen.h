#pragma once

#include "app/kern/Einstellungen.h"

namespace Tervan::Studio {

/// The projects whose code may run because the user has agreed to that. What somebody puts in the place of
/// such a project is another one. Only the user's own folder says it, never that of a project.
class Zustimmungen {
public:
    /// The file remembers them.
    explicit Zustimmungen(std::u16string datei) : datei_(std::move(datei), meldungen_) {}

    /// For the project to which a file belongs.
    bool Gilt(std::u16string_view pfad) const;
    /// It counts at once; an IOException says that it can't be remembered.
    void Setze(std::u16string_view pfad, bool zugestimmt);

private:
    std::vector<std::u16string> meldungen_;
    Einstellungsdatei datei_;
};

} // namespace Tervan::Studio
