#include "global/sprachen/CodeSprachen.h"

#include "global/sprachen/CSharpSprache.h"
#include "global/sprachen/CssSprache.h"
#include "global/sprachen/JavaScriptSprache.h"
#include "global/sprachen/JavaSprache.h"
#include "global/sprachen/JsonSprache.h"
#include "global/sprachen/MakeSprache.h"
#include "global/sprachen/SqlSprache.h"
#include "global/sprachen/XmlSprache.h"
#include "global/sprachen/YamlSprache.h"

namespace Tervan::Global::Sprachen {
namespace {

constexpr struct {
    std::u16string_view Name, Endungen;
    Ref<ICodeSprache> (*Hole)();
} Tafel[] = {
    {u"csharp", u"cs csx", [] { return Ref<ICodeSprache>(CSharpSprache::Gemeinsame()); }},
    {u"java", u"java", [] { return Ref<ICodeSprache>(JavaSprache::Gemeinsame()); }},
    {u"javascript", u"js cjs mjs jsx", [] { return Ref<ICodeSprache>(JavaScriptSprache::JavaScript()); }},
    {u"typescript", u"ts cts mts tsx", [] { return Ref<ICodeSprache>(JavaScriptSprache::TypeScript()); }},
    {u"json", u"json jsonc", [] { return Ref<ICodeSprache>(JsonSprache::Gemeinsame()); }},
    {u"xml",
     u"xml xsd xsl xslt xaml svg resx config manifest plist props targets nuspec wxs slnx csproj fsproj "
     u"vbproj",
     [] { return Ref<ICodeSprache>(XmlSprache::Gemeinsame()); }},
    {u"html", u"htm html xhtml", [] { return Ref<ICodeSprache>(HtmlSprache::Gemeinsame()); }},
    {u"css", u"css", [] { return Ref<ICodeSprache>(CssSprache::Gemeinsame()); }},
    {u"yaml", u"yml yaml", [] { return Ref<ICodeSprache>(YamlSprache::Gemeinsame()); }},
    {u"sql", u"sql", [] { return Ref<ICodeSprache>(SqlSprache::Gemeinsame(SqlDialekt::TSql)); }},
    {u"make", u"mk mak", [] { return Ref<ICodeSprache>(MakeSprache::Gemeinsame()); }},
};

} // namespace

std::vector<std::u16string_view> CodeSprachen::Namen() {
    std::vector<std::u16string_view> namen;
    for (auto& zeile : Tafel)
        namen.push_back(zeile.Name);
    return namen;
}

Ref<ICodeSprache> CodeSprachen::NachDateiname(std::u16string_view pfad) {
    auto endung = Endung(pfad);
    if (!endung.empty())
        for (auto& zeile : Tafel)
            if (std::ranges::count(Teile(zeile.Endungen, u' '), endung))
                return zeile.Hole();
    return MakeSprache::Heisst(pfad.substr(pfad.find_last_of(u"/\\") + 1)) ? MakeSprache::Gemeinsame()
                                                                           : nullptr;
}

Ref<ICodeSprache> CodeSprachen::NachName(std::u16string_view name) {
    auto klein = NachKlein(name);
    for (auto& zeile : Tafel)
        if (zeile.Name == klein)
            return zeile.Hole();
    return nullptr;
}

std::u16string CodeSprachen::Endung(std::u16string_view pfad) {
    size_t trenner = pfad.find_last_of(u"./\\");
    return trenner != pfad.npos && pfad[trenner] == u'.' ? NachKlein(pfad.substr(trenner + 1)) : u"";
}

} // namespace Tervan::Global::Sprachen
