/*
 * Changes single members in the text of an object and leaves the remaining characters alone.
 * Gliedere finds where the members of the outermost object begin and end; Setze then replaces,
 * removes or appends by these offsets. They hold until the text changes, so Setze asks for them
 * anew after a removal.
 */
#include "basis/json/Jsontext.h"

#include <algorithm>

namespace Tervan {

constexpr std::string_view Leeres = " \t\r\n";

Jsontext::Gliederung Jsontext::Gliedere() const {
    // What the next token of the outermost object is. Further characters of a value count as Rest
    // and merely move its end.
    enum { Name, Doppelpunkt, Wert, Rest } kommt = Name;
    Gliederung gliederung;
    auto& mitglieder = gliederung.Mitglieder;
    int tiefe = 0;
    bool zu = false;
    // One round takes a comment, a text or a single character, so brackets and commas inside the
    // first two are not mistaken for structure.
    for (size_t ort = 0; (ort = text_.find_first_not_of(Leeres, ort)) != text_.npos;) {
        const size_t anfang = ort++;
        const char c = text_[anfang];
        if (c == '/') {
            if (text_[ort] == '/')
                ort = text_.find_last_not_of('\r', std::min(text_.find('\n', ort), text_.size()) - 1) + 1;
            else
                ort = text_.find("*/", ort + 1) + 2;
            gliederung.HatKommentare = true;
        } else if (c == '"') {
            for (; text_[ort] != '"'; ort++)
                if (text_[ort] == '\\')
                    ort++;
            ort++;
        }
        // Closing lowers the depth before the member is updated, and opening raises it afterwards.
        // So both brackets of a nested value are seen at depth 1 or more and belong to the member,
        // while those of the outermost object are seen at 0.
        if (c == '}' || c == ']')
            tiefe--;
        zu = zu || (tiefe == 0 && c == '}');
        if (tiefe == 1 && c == ',') {
            mitglieder.back().Danach = ort;
            kommt = Name;
        } else if (tiefe > 0 && c != '/') {
            if (kommt == Name)
                mitglieder.push_back({.Anfang = anfang, .Namensende = ort});
            if (kommt == Wert)
                mitglieder.back().Wert = anfang;
            mitglieder.back().Ende = ort;
            kommt = kommt == Name ? Doppelpunkt : kommt == Doppelpunkt ? Wert : Rest;
        }
        if (c == '{' || c == '[')
            tiefe++;
        // Moves on over members, commas and comments until the object closes; later comments no
        // longer count.
        if (!zu)
            gliederung.Schluss = ort;
    }
    return gliederung;
}

std::string Jsontext::Einzug(const Mitglied& mitglied) const {
    const size_t anfang = text_.find_last_not_of(" \t", mitglied.Anfang - 1) + 1;
    // The member shares its line with something before it, so there is no indentation to copy.
    if (text_[anfang - 1] != '\n')
        return "\n  ";
    return (text_[anfang - 2] == '\r' ? "\r\n" : "\n") + text_.substr(anfang, mitglied.Anfang - anfang);
}

static std::string MitEinzug(const Json& wert, const std::string& einzug) {
    std::string text = wert.SchreibeEingerueckt();
    // Goes on behind what was inserted, as that contains a line feed itself and would be found
    // again.
    for (size_t ort = 0; (ort = text.find('\n', ort)) != text.npos; ort += einzug.size())
        text.replace(ort, 1, einzug);
    return text;
}

void Jsontext::Setze(std::u16string_view name, const Json& wert) {
    const std::string gesuchter = Json(name).Schreibe();
    const auto heisst = [&](const Mitglied& m) {
        const auto text = std::string_view(text_).substr(m.Anfang, m.Namensende - m.Anfang);
        return text == gesuchter || Json::Lies(text) == Json(name);
    };
    while (true) { // the last counts, and it may have hidden others
        const Gliederung gliederung = Gliedere();
        const auto& alle = gliederung.Mitglieder;
        const auto gefunden = std::find_if(alle.rbegin(), alle.rend(), heisst);
        if (gefunden == alle.rend() && wert.IstDa())
            return Haenge(gliederung, gesuchter, wert);
        if (gefunden == alle.rend())
            return;
        if (wert.IstDa()) {
            text_.replace(gefunden->Wert, gefunden->Ende - gefunden->Wert,
                          MitEinzug(wert, Einzug(*gefunden)));
            return;
        }
        Entferne(*gefunden);
    }
}

void Jsontext::Haenge(const Gliederung& gliederung, const std::string& name, const Json& wert) {
    const auto& alle = gliederung.Mitglieder;
    const std::string einzug = alle.empty() ? "\n  " : Einzug(alle.front());
    std::string neues = einzug + name + ": " + MitEinzug(wert, einzug);
    // If nothing but spaces stands before the closing bracket, it gets a line of its own.
    if (text_.find_first_not_of(" \t\r", gliederung.Schluss) == text_.find('}', gliederung.Schluss))
        neues += '\n';
    // Inserted before the comma, because the comma goes further to the front and would shift
    // Schluss.
    text_.insert(gliederung.Schluss, neues);
    if (!alle.empty() && alle.back().Danach == 0)
        text_.insert(alle.back().Ende, ",");
}

/// With its line, if it has one of its own.
void Jsontext::Entferne(const Mitglied& mitglied) {
    size_t von = mitglied.Anfang, bis = std::max(mitglied.Ende, mitglied.Danach);
    const size_t anfang = text_.find_last_not_of(" \t", von - 1) + 1,
                 ende = text_.find_first_not_of(" \t\r", bis);
    // The whole line goes if nothing else stands on it; otherwise a comment beside the member
    // stays.
    if (text_[anfang - 1] == '\n' && text_[ende] == '\n') {
        von = anfang;
        bis = ende + 1;
    }
    text_.erase(von, bis - von);
}

} // namespace Tervan
