#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

/// XML. State: 1 in a comment, 2 in CDATA, 3 in a tag, 4 and 5 there in a value in double or single quotes.
/// In HTML, 8 more within a script and 16 within a style.
class XmlSprache : public ICodeSprache, public ICodeVorschlaege {
    TERVAN_KLASSE(XmlSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    static const Ref<XmlSprache>& Gemeinsame();

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    bool HatProsa() const override { return true; }
    bool IstAusloeser(char16_t zeichen) const override { return zeichen == u'<'; }
    bool IstWortzeichen(char16_t zeichen) const override;
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;

protected:
    /// Some elements have no end there, and some hold no others.
    virtual bool IstHtml() const { return false; }
    /// Names that are no news when they stand in the text.
    virtual const Wortliste* FesteNamen() const { return nullptr; }
    virtual void EigeneVorschlaege(std::vector<CodeVorschlag>&) const {}
    virtual void AttributWerte(std::u16string_view, std::vector<CodeVorschlag>&) const {}
};

/// Coloured like XML; knows the elements, attributes and values of HTML.
class HtmlSprache final : public XmlSprache {
    TERVAN_KLASSE(HtmlSprache, XmlSprache, u"Tervan.UI.Controls")
public:
    static const Ref<HtmlSprache>& Gemeinsame();

protected:
    bool IstHtml() const override { return true; }
    const Wortliste* FesteNamen() const override;
    void EigeneVorschlaege(std::vector<CodeVorschlag>& ziel) const override;
    void AttributWerte(std::u16string_view attribut, std::vector<CodeVorschlag>& ziel) const override;
};

} // namespace Tervan::Global::Sprachen
