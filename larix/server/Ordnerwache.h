#pragma once

#include "larix/projekt/Arbeitsbereich.h"

#include <set>

namespace Tervan::UI::Larix::Sprachserver {

/// Notices sources and pages that come and go, for clients that don't tell of them.
class Ordnerwache {
public:
    struct Aenderung {
        std::u16string Pfad;
        DateiAenderung Art;
        bool operator==(const Aenderung&) const = default;
    };
    /// What has happened below a project's folder since the last look; nothing at the first one.
    std::vector<Aenderung> Sieh(const std::u16string& projektordner);

    size_t MaxOrdner = 5000;

private:
    struct Ordner {
        int64_t Zeit = 0; // when it last changed, 0 while that is too fresh to rely on
        std::set<std::u16string> Dateien, Unterordner;
    };
    /// Whether the folder is still there.
    bool Sieh(const std::u16string& projektordner, const std::u16string& pfad, std::vector<Aenderung>& neue);

    std::unordered_map<std::u16string, Ordner> ordner_;
};

} // namespace Tervan::UI::Larix::Sprachserver
