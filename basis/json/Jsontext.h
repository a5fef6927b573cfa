#pragma once

#include "basis/json/Json.h"

namespace Tervan {

/// The text of an object that people write, too. What is changed here leaves all else as it stands there:
/// comments, order, numbers. The text is one that Json reads with comments.
class Jsontext {
public:
    explicit Jsontext(std::string text) : text_(std::move(text)) {}

    const std::string& Text() const { return text_; }
    bool HatKommentare() const { return Gliedere().HatKommentare; }
    /// Replaces the member or puts it behind the others. Undefiniert takes it out.
    void Setze(std::u16string_view name, const Json& wert);

private:
    struct Mitglied {
        size_t Anfang = 0, Namensende = 0, Wert = 0, Ende = 0;
        size_t Danach = 0; // behind the comma; 0 without one
    };
    struct Gliederung {
        std::vector<Mitglied> Mitglieder;
        size_t Schluss = 0; // behind the last of them, and the comments there
        bool HatKommentare = false;
    };
    Gliederung Gliedere() const;
    /// The line end and what stands before the member in its line.
    std::string Einzug(const Mitglied& mitglied) const;
    void Entferne(const Mitglied& mitglied);
    void Haenge(const Gliederung& gliederung, const std::string& name, const Json& wert);

    std::string text_;
};

} // namespace Tervan
