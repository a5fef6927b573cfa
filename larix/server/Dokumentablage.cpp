/*
 * Keeps the text of the open documents in step with the client. Oeffne, Aendere,
 * MarkiereUnbrauchbar and Schliesse each find their document by URI, change it and then raise
 * Geaendert. Readers get an immutable snapshot from Stand, which is built on demand and dropped at
 * each change. A document that can no longer be followed keeps a reason in Unbrauchbar, and
 * further changes leave its text alone until it is opened again.
 */
#include "larix/server/Dokumentablage.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Larix::Sprachserver {

constexpr std::u16string_view NeuOeffnen = u"; bitte das Dokument schliessen und neu öffnen.";

// The snapshot is built at the first call after a change and then shared. Whoever holds an older
// pointer keeps the older text.
const std::shared_ptr<const Schnappschuss>& OffenesDokument::Stand() const {
    if (!stand_)
        stand_ = std::make_shared<const Schnappschuss>(puffer_.ToString(), Version, Aenderungsnummer);
    return stand_;
}

OffenesDokument* Dokumentablage::Finde(const std::u16string& uri) {
    for (const auto& dokument : dokumente_)
        if (dokument->Uri == uri)
            return dokument.get();
    return nullptr;
}

const OffenesDokument* Dokumentablage::Hole(const std::u16string& uri) const {
    return const_cast<Dokumentablage*>(this)->Finde(uri);
}

// An empty path matches nothing; otherwise it would find the first document that is no local file.
const OffenesDokument* Dokumentablage::HolePfad(std::u16string_view pfad) const {
    for (const auto& dokument : dokumente_)
        if (!pfad.empty() && dokument->Pfad == pfad)
            return dokument.get();
    return nullptr;
}

void Dokumentablage::Oeffne(const Lsp::TextDocumentItem& item) {
    OffenesDokument* dokument = Finde(item.Uri);
    if (item.Uri.empty() || item.Uri.size() > MaxUri || (!dokument && dokumente_.size() >= MaxDokumente))
        return;
    // Opening a known URI again reuses its entry, so it works even at the document limit and keeps
    // its place in the order. The reset clears the old reason, buffer and snapshot.
    if (!dokument)
        dokument = dokumente_.emplace_back(std::make_unique<OffenesDokument>()).get();
    *dokument = {};
    dokument->Uri = item.Uri;
    dokument->Pfad = Dateiuri::Pfad(item.Uri).value_or(u"");
    dokument->Version = item.Version;
    dokument->Aenderungsnummer = ++zaehler_;
    if (item.Text.size() <= Textpuffer::Hoechstlaenge)
        dokument->puffer_ = Textpuffer(item.Text);
    else
        dokument->Unbrauchbar = u"Das Dokument hat " + ZahlText(item.Text.size()) +
                                u" Zeichen, der Sprachserver nimmt höchstens " +
                                ZahlText(Textpuffer::Hoechstlaenge) + std::u16string(NeuOeffnen);
    Geoeffnet(item.Uri);
    Geaendert(item.Uri);
}

void Dokumentablage::Aendere(const Lsp::DidChangeTextDocumentParams& aenderung) {
    const std::u16string& uri = aenderung.TextDocument.Uri;
    OffenesDokument* dokument = Finde(uri);
    if (!dokument)
        return;
    dokument->Aenderungsnummer = ++zaehler_;
    const int32_t alte = std::exchange(dokument->Version, aenderung.TextDocument.Version);
    const size_t teile = aenderung.ContentChanges.size();
    std::u16string& grund = dokument->Unbrauchbar;
    // Checks run only while there is no reason yet, so the first one stays. The version has to
    // grow: after 5, another 5 is refused.
    if (grund.empty() && alte >= dokument->Version)
        grund = u"Die Version " + ZahlText(dokument->Version) + u" der Änderung steigt nicht über " +
                ZahlText(alte) + std::u16string(NeuOeffnen);
    if (grund.empty() && teile > MaxTeile)
        grund = u"Eine Änderung hatte " + ZahlText(teile) + u" Teile, erlaubt sind " + ZahlText(MaxTeile) +
                std::u16string(NeuOeffnen);
    // Parts apply in order, each to the text the previous one left. The first that doesn't fit
    // stops the rest, and as the text is then half changed, the buffer is emptied.
    if (grund.empty() && !std::ranges::all_of(aenderung.ContentChanges,
                                              [&](const auto& teil) { return WendeAn(*dokument, teil); })) {
        grund = u"Das Dokument würde länger als " + ZahlText(Textpuffer::Hoechstlaenge) +
                u" Zeichen; bitte schliessen und neu öffnen.";
        dokument->puffer_ = Textpuffer();
    }
    // Dropped even for a refused change, because the snapshot also carries the version and the
    // change number.
    dokument->stand_ = nullptr;
    Geaendert(uri);
}

bool Dokumentablage::WendeAn(OffenesDokument& dokument, const Lsp::TextDocumentContentChangeEvent& teil) {
    Textpuffer& puffer = dokument.puffer_;
    if (teil.Range) {
        // The client may send the ends in reverse. The inner braces matter: they make minmax
        // return values, not references to temporaries.
        const auto [von, bis] =
            std::minmax({puffer.Offset(teil.Range->Start), puffer.Offset(teil.Range->End)});
        return puffer.Ersetze(von, bis, teil.Text);
    }
    if (teil.Text.size() > Textpuffer::Hoechstlaenge)
        return false;
    puffer = Textpuffer(teil.Text);
    return true;
}

void Dokumentablage::MarkiereUnbrauchbar(const std::u16string& uri, std::u16string_view grund) {
    OffenesDokument* dokument = Finde(uri);
    if (!dokument)
        return;
    if (dokument->Unbrauchbar.empty())
        dokument->Unbrauchbar = std::u16string(grund) + u" Bitte das Dokument schliessen und neu öffnen.";
    dokument->puffer_ = Textpuffer();
    dokument->Aenderungsnummer = ++zaehler_;
    dokument->stand_ = nullptr;
    Geaendert(uri);
}

void Dokumentablage::Schliesse(const std::u16string& uri) {
    if (std::erase_if(dokumente_, [&](const auto& dokument) { return dokument->Uri == uri; }))
        Geaendert(std::u16string(uri));
}

} // namespace Tervan::UI::Larix::Sprachserver
