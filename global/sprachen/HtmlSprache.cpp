/*
 * Supplies what is particular to HTML: its tag and attribute names, and the values that some
 * attributes take. The names serve as one word list, from which the suggestions are sorted once
 * and then copied at each call. Values come from a constant table that is searched by the
 * attribute's name. The shared objects are made at first use and never destroyed, so references to
 * them stay valid until the program ends.
 */
#include "global/sprachen/XmlSprache.h"

namespace Tervan::Global::Sprachen {
namespace {

// Both columns hold words parted by single spaces. Attributes with the same values share a row.
constexpr struct {
    std::u16string_view Attribute, Werte;
} Werte[] = {
    {u"type", u"text password email number tel url search checkbox radio submit button reset file date time "
              u"color range hidden"},
    {u"method", u"get post dialog"},
    {u"target", u"_blank _self _parent _top"},
    {u"rel", u"stylesheet icon canonical nofollow noopener noreferrer preload prefetch alternate "
             u"author help license next prev"},
    {u"dir", u"ltr rtl auto"},
    {u"loading", u"lazy eager"},
    {u"crossorigin", u"anonymous use-credentials"},
    {u"autocomplete", u"on off"},
    {u"contenteditable draggable spellcheck aria-hidden aria-expanded", u"true false"},
    {u"translate", u"yes no"},
    {u"preload", u"none metadata auto"},
    {u"wrap", u"soft hard"},
    {u"enctype", u"application/x-www-form-urlencoded multipart/form-data text/plain"},
    {u"referrerpolicy", u"no-referrer origin same-origin strict-origin unsafe-url"},
    {u"aria-current", u"page step location date time true false"},
};

} // namespace

// The reference count held here is never given back, so the object outlives everyone who uses it.
const Ref<HtmlSprache>& HtmlSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<HtmlSprache>());
    return sprache;
}

// Tag names are keywords and attribute names variables. Some words, such as "form", "span",
// "style" and "title", stand in both groups. The caller gets a pointer to the one shared list and
// must not delete it.
const Wortliste* HtmlSprache::FesteNamen() const {
    static const auto& namen = *new Wortliste{
        {u"a abbr address area article aside audio b base blockquote body br button canvas caption cite "
         u"code col colgroup data datalist dd del details dfn dialog div dl dt em embed fieldset "
         u"figcaption figure footer form h1 h2 h3 h4 h5 h6 head header hr html i iframe img input ins "
         u"kbd label legend li link main map mark menu meta meter nav noscript object ol optgroup "
         u"option output p param picture pre progress q rp rt ruby s samp script section select slot "
         u"small source span strong style sub summary sup table tbody td template textarea tfoot th "
         u"thead time title tr track u ul var video wbr",
         CodeArt::Schluesselwort},
        {u"accept action alt async autocomplete autofocus autoplay charset checked class cols colspan "
         u"content contenteditable controls coords data datetime default defer dir disabled download "
         u"draggable enctype for form height href hreflang id lang list loop max maxlength media method "
         u"min minlength multiple muted name novalidate open pattern placeholder poster preload "
         u"readonly rel required reversed role rows rowspan selected sizes span spellcheck src srcset "
         u"start step style tabindex target title translate type value width wrap aria-label "
         u"aria-hidden aria-expanded aria-controls aria-current",
         CodeArt::Variable},
    };
    return &namen;
}

// Appends to what the target already holds. The sorted copy is made at the first call and kept.
void HtmlSprache::EigeneVorschlaege(std::vector<CodeVorschlag>& ziel) const {
    static const auto& feste = *new auto(Vorschlagshilfe::Sortiert(*FesteNamen()));
    ziel.insert(ziel.end(), feste.begin(), feste.end());
}

// The name must match exactly, upper and lower case included. "draggable" is the second name in
// its row and yields "true" and "false"; an attribute without a row adds nothing.
void HtmlSprache::AttributWerte(std::u16string_view attribut, std::vector<CodeVorschlag>& ziel) const {
    for (auto& zeile : Werte)
        for (auto name : Teile(zeile.Attribute, u' '))
            if (name == attribut)
                Vorschlagshilfe::AusListe({{zeile.Werte, CodeArt::Konstante}}, ziel);
}

} // namespace Tervan::Global::Sprachen
