/*
 * Writes C++ values into sd-bus messages and reads simple ones back, with the D-Bus signature
 * derived from the C++ type at compile time. Form builds the signature of a type from those of its
 * parts, and FormVon keeps it as a C string. The Schreibe overloads call each other for nested
 * values and open a container wherever the signature has one, so Form and Schreibe have to agree
 * for each type.
 */
#pragma once

#include <map>
#include <string>
#include <tuple>
#include <vector>

#include <systemd/sd-bus.h>

/// Values as they travel over the accessibility bus: the C++ type tells the type there.
namespace Tervan::Barriere {

/// An object of a program. One of our own has no Bus.
struct Verweis {
    std::string Bus, Pfad;
};
using Paare = std::map<std::string, std::string>;
/// Values that travel as one. A plain tuple is several values, one behind the other.
template <typename... T>
struct Verbund {
    std::tuple<T...> Werte;
    Verbund() = default;
    Verbund(T... werte) : Werte(std::move(werte)...) {}
};

// What a type is called ---------------------------------------------------------------

template <typename T>
struct Form;
// The string is static, one for each type, so the pointer stays valid after the call.
template <typename T>
const char* FormVon() {
    static const std::string form = Form<T>::Bilde();
    return form.c_str();
}
// Art is also the type code that Schreibe and Lies hand to sd-bus for a single value.
template <char Zeichen>
struct Grundform {
    static constexpr char Art = Zeichen;
    static std::string Bilde() { return {Zeichen}; }
};
template <>
struct Form<bool> : Grundform<'b'> {};
template <>
struct Form<int16_t> : Grundform<'n'> {};
template <>
struct Form<int32_t> : Grundform<'i'> {};
template <>
struct Form<uint32_t> : Grundform<'u'> {};
template <>
struct Form<double> : Grundform<'d'> {};
template <>
struct Form<std::string> : Grundform<'s'> {};
template <>
struct Form<Verweis> {
    static std::string Bilde() { return "(so)"; }
};
template <>
struct Form<Paare> {
    static std::string Bilde() { return "a{ss}"; }
};
template <typename T>
struct Form<std::vector<T>> {
    static std::string Bilde() { return std::string("a") + FormVon<T>(); }
};
// No brackets here, in contrast to Verbund: a tuple of a string and an int32_t is "si", a Verbund
// of them "(si)", and a vector of those "a(si)".
template <typename... T>
struct Form<std::tuple<T...>> {
    static std::string Bilde() { return (std::string() + ... + FormVon<T>()); }
};
template <typename... T>
struct Form<Verbund<T...>> {
    static std::string Bilde() { return std::string("(") + FormVon<std::tuple<T...>>() + ")"; }
};

// Writing -----------------------------------------------------------------------------

template <typename T>
requires std::is_arithmetic_v<T>
void Schreibe(sd_bus_message* m, T wert) {
    if constexpr (std::is_same_v<T, bool>) {
        // sd-bus takes a boolean through a pointer to int; a C++ bool is usually smaller and would
        // be read past its end.
        const int ganz = wert;
        sd_bus_message_append_basic(m, 'b', &ganz);
    } else {
        sd_bus_message_append_basic(m, Form<T>::Art, &wert);
    }
}
inline void Schreibe(sd_bus_message* m, const std::string& text) {
    sd_bus_message_append_basic(m, 's', text.c_str());
}
inline void Schreibe(sd_bus_message* m, const Verweis& v) {
    const char* eigener = nullptr;
    // An empty Bus is replaced by the unique name of the connection, so that the receiver knows
    // whom to ask.
    if (v.Bus.empty())
        sd_bus_get_unique_name(sd_bus_message_get_bus(m), &eigener);
    sd_bus_message_append(m, "(so)", eigener ? eigener : v.Bus.c_str(), v.Pfad.c_str());
}
inline void Schreibe(sd_bus_message* m, const Paare& paare) {
    sd_bus_message_open_container(m, 'a', "{ss}");
    for (const auto& [name, wert] : paare)
        sd_bus_message_append(m, "{ss}", name.c_str(), wert.c_str());
    sd_bus_message_close_container(m);
}
// Declared ahead because the overload for Verbund below calls it before its definition.
template <typename... T>
void Schreibe(sd_bus_message* m, const std::tuple<T...>& werte);
template <typename... T>
void Schreibe(sd_bus_message* m, const Verbund<T...>& verbund) {
    // A struct is opened with the signature of its contents, without the brackets.
    sd_bus_message_open_container(m, 'r', FormVon<std::tuple<T...>>());
    Schreibe(m, verbund.Werte);
    sd_bus_message_close_container(m);
}
template <typename T>
void Schreibe(sd_bus_message* m, const std::vector<T>& liste) {
    // The element type is given up front, so even an empty list has its full signature.
    sd_bus_message_open_container(m, 'a', FormVon<T>());
    for (const T& wert : liste)
        Schreibe(m, wert);
    sd_bus_message_close_container(m);
}
template <typename... T>
void Schreibe(sd_bus_message* m, const std::tuple<T...>& werte) {
    // The fold over the comma writes the values from left to right, the order the signature names
    // them in.
    std::apply([&](const T&... w) { (Schreibe(m, w), ...); }, werte);
}
/// As a value that brings its type along.
template <typename T>
void SchreibeFrei(sd_bus_message* m, const T& wert) {
    sd_bus_message_open_container(m, 'v', FormVon<T>());
    Schreibe(m, wert);
    sd_bus_message_close_container(m);
}

// Reading: false when something else has come -------------------------------------------

template <typename T>
bool Lies(sd_bus_message* m, T& ziel) {
    // Zero from sd-bus means the end and a negative number an error, so only more than zero counts
    // as read. A bool or string target is overwritten even on failure, with false or an empty
    // text. The string is copied, as the pointer belongs to the message.
    if constexpr (std::is_same_v<T, bool>) {
        int ganz = 0;
        const bool da = sd_bus_message_read_basic(m, 'b', &ganz) > 0;
        ziel = ganz != 0;
        return da;
    } else if constexpr (std::is_same_v<T, std::string>) {
        const char* text = "";
        const bool da = sd_bus_message_read_basic(m, 's', &text) > 0;
        ziel = text;
        return da;
    } else {
        return sd_bus_message_read_basic(m, Form<T>::Art, &ziel) > 0;
    }
}

} // namespace Tervan::Barriere
