#include "ui/text/Adresse.h"

#include "basis/text/Text.h"

#include <unicode/uidna.h>

#include <algorithm>
#include <memory>

namespace Tervan::UI::Controls {

namespace {

constexpr bool IstAsciiBuchstabe(char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); }
constexpr bool IstAsciiZiffer(char16_t c) { return c >= u'0' && c <= u'9'; }

bool IstSchema(std::u16string_view text) {
    return !text.empty() && IstAsciiBuchstabe(text[0]) &&
           std::all_of(text.begin(), text.end(), [](char16_t c) {
               return IstAsciiBuchstabe(c) || IstAsciiZiffer(c) || c == u'+' || c == u'-' || c == u'.';
           });
}

/// Whether programs of the net can only mean something with a host behind "//".
bool BrauchtHost(std::u16string_view schema) {
    return schema == u"http" || schema == u"https" || schema == u"ftp" || schema == u"ws" || schema == u"wss";
}

std::u16string Maskiere(std::u16string_view text) {
    constexpr std::string_view erlaubte = "-._~:/?#[]@!$&'()*+,;=%", ziffern = "0123456789ABCDEF";
    std::u16string maskiert;
    for (unsigned char c : NachUtf8(text))
        if (IstAsciiBuchstabe(c) || IstAsciiZiffer(c) ||
            (c < 0x80 && erlaubte.find(char(c)) != erlaubte.npos))
            maskiert += char16_t(c);
        else
            maskiert += {u'%', char16_t(ziffern[c >> 4]), char16_t(ziffern[c & 15])};
    return maskiert;
}

} // namespace

std::optional<Adresse> Adresse::Lies(std::u16string_view text) {
    text = Trimme(text);
    const size_t doppelpunkt = text.find(u':');
    if (doppelpunkt == text.npos || !IstSchema(text.substr(0, doppelpunkt)))
        return {};
    Adresse adresse{.Schema = NachKlein(text.substr(0, doppelpunkt))};
    text.remove_prefix(doppelpunkt + 1);
    if (text.starts_with(u"//")) {
        auto stelle = text.substr(2, text.find_first_of(u"/?#", 2) - 2);
        text.remove_prefix(stelle.size() + 2);
        // Programs disagree on where such a host ends, and so on where the address leads.
        if (std::any_of(stelle.begin(), stelle.end(), [](char16_t c) { return c <= u' ' || c == u'\\'; }))
            return {};
        if (const size_t at = stelle.rfind(u'@'); at != stelle.npos) {
            adresse.Benutzer = Maskiere(stelle.substr(0, at));
            stelle.remove_prefix(at + 1);
        }
        // An IPv6 address has colons of its own, in brackets.
        const size_t port = stelle.find(u':', stelle.starts_with(u'[') ? stelle.find(u']') : 0);
        adresse.Host = NachKlein(stelle.substr(0, port));
        if (adresse.Host.empty())
            adresse.Rest = u"//";
        if (port != stelle.npos)
            adresse.Rest += Maskiere(stelle.substr(port));
        if (!text.starts_with(u'/'))
            adresse.Rest += u'/';
    }
    if (adresse.Host.empty() && BrauchtHost(adresse.Schema))
        return {};
    adresse.Rest += Maskiere(text);
    return adresse;
}

std::u16string Adresse::Text() const {
    std::u16string text = Schema + u":";
    if (!Host.empty())
        text += u"//" + (Benutzer.empty() ? u"" : Benutzer + u"@") + Host;
    return text + Rest;
}

std::u16string Adresse::NetzHost() const {
    if (Host.starts_with(u'['))
        return Host;
    UErrorCode fehler = U_ZERO_ERROR;
    const std::unique_ptr<UIDNA, decltype(&uidna_close)> idna(
        uidna_openUTS46(UIDNA_CHECK_BIDI | UIDNA_CHECK_CONTEXTJ | UIDNA_NONTRANSITIONAL_TO_ASCII, &fehler),
        uidna_close);
    std::u16string netzHost(256, u'\0');
    UIDNAInfo angaben = UIDNA_INFO_INITIALIZER;
    const int32_t laenge = uidna_nameToASCII(idna.get(), Host.data(), int32_t(Host.size()), netzHost.data(),
                                             int32_t(netzHost.size()), &angaben, &fehler);
    if (U_FAILURE(fehler) || angaben.errors != 0)
        return Host;
    netzHost.resize(size_t(laenge));
    return netzHost;
}

} // namespace Tervan::UI::Controls
