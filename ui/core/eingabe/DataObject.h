#pragma once

#include "basis/objekte/Objekt.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

namespace Tervan::UI::Dienste {
class Datei;
}

namespace Tervan::UI::Eingabe {

class Dateiversprechen;

/// What is dragged or lies on the clipboard: the same thing in one or more formats.
class DataObject final : public Objekt {
    TERVAN_KLASSE(DataObject, Objekt, u"Tervan.UI.Eingabe")

public:
    static constexpr size_t MaxFormate = 64;

    // Any format, by its name ----------------------------------------------------------

    /// Null takes the format out.
    void SetData(std::u16string_view format, Ref<Objekt> daten);
    Objekt* GetData(std::u16string_view format) const;

    // Formats that other programs know --------------------------------------------------

    void SetText(std::u16string text);
    std::optional<std::u16string> GetText() const;
    void SetHtml(std::u16string html);
    std::optional<std::u16string> GetHtml() const;
    /// Full paths.
    void SetFiles(std::vector<std::u16string> dateien);
    /// Without the marker folders with which drags of this program are followed.
    std::vector<std::u16string> GetFiles() const;
    void SetDateien(std::vector<Ref<Dienste::Datei>> dateien);
    std::vector<Ref<Dienste::Datei>> GetDateien() const;
    /// The paths of both, each once.
    std::vector<std::u16string> AlleDateipfade() const;
    void SetAdressen(std::vector<std::u16string> adressen);
    std::vector<std::u16string> GetAdressen() const;
    void SetVersprechen(Ref<Dateiversprechen> versprechen);
    Ref<Dateiversprechen> GetVersprechen() const;

    /// Whether there is something that other programs can take.
    bool HatSystemformat() const;

private:
    std::map<std::u16string, Ref<Objekt>, std::less<>> formate_;
};

} // namespace Tervan::UI::Eingabe
