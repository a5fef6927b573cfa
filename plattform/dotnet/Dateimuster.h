#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Dotnet {

std::u16string MitSchraegstrichen(std::u16string_view pfad);

/// Whether a pattern such as `**/*.larix` fits a path; both are seen from the same folder. "*" and "?" stand
/// for characters of one name, "**" for any number of folders.
bool Passt(std::u16string_view muster, std::u16string_view pfad);

/// What evaluating a project may cost, with all that it names: it may come from anywhere.
class Aufwand {
public:
    /// A step is about a tenth of a microsecond, or a hundred bytes. Too many are Unmoeglich.
    void Zaehle(size_t schritte);

private:
    size_t summe_ = 0;
};

/// Finds files by patterns. Each folder is read once.
class Dateisuche {
public:
    explicit Dateisuche(Aufwand& aufwand) : aufwand_(aufwand) {}

    /// The files that a pattern names, by full path; a path without wildcards names itself, whether it exists
    /// or not.
    std::vector<std::u16string> Finde(std::u16string_view ordner, std::u16string_view muster);

private:
    void Lies(const std::u16string& ordner, std::vector<std::u16string>& dateien);

    Aufwand& aufwand_;
    std::map<std::u16string, std::vector<std::u16string>> gelesene_; // by the folder above them
};

} // namespace Tervan::Dotnet
