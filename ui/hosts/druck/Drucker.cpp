/*
 * Lists the printers that CUPS knows and sends them pages as PDF. Drucke goes in a fixed order: it
 * finds the printer, lets Auftragsweg settle the paper, lays the pages on it, writes the whole PDF
 * into memory and only then creates the job. So a cancellation while the PDF is written happens
 * before the server has heard of a job. Auftragsweg refers to an entry in the list that Ziele owns
 * and must not outlive it.
 */
#include "ui/hosts/druck/Drucker.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/hosts/druck/PdfDruck.h"
#include "ui/media/DrawingContext.h"

#include <cups/cups.h>

namespace Tervan::UI::Hosts::Drucken {

using Media::Size;

namespace {

/// The printers that the server has told of.
class Ziele {
public:
    // CUPS keeps this callback for each thread, so it is set along with every list and not once at
    // the start.
    Ziele() {
        // Nobody sits at a terminal to be asked for a password.
        cupsSetPasswordCB2(
            [](const char*, http_t*, const char*, const char*, void*) -> const char* { return nullptr; },
            nullptr);
        anzahl_ = cupsGetDests2(CUPS_HTTP_DEFAULT, &ziele_);
    }
    ~Ziele() { cupsFreeDests(anzahl_, ziele_); }
    // A copy would free the same array a second time.
    Ziele(const Ziele&) = delete;
    Ziele& operator=(const Ziele&) = delete;

    std::span<cups_dest_t> Alle() const { return {ziele_, static_cast<size_t>(anzahl_)}; }
    cups_dest_t& Suche(std::u16string_view name) const {
        // Without an instance only the plain printer matches, which is also the only kind that
        // Drucker::Alle lists.
        if (auto* ziel = cupsGetDest(NachUtf8(name).c_str(), nullptr, anzahl_, ziele_))
            return *ziel;
        throw InvalidOperationException(Verbinde(u"Den Drucker „", name, u"“ gibt es nicht mehr."));
    }

private:
    cups_dest_t* ziele_ = nullptr;
    int anzahl_ = 0;
};

std::u16string Angabe(const cups_dest_t& ziel, const char* name) {
    // An option that the printer lacks comes back as null and is turned into an empty text.
    const char* wert = cupsGetOption(name, ziel.num_options, ziel.options);
    return VonUtf8(wert ? wert : "");
}

[[noreturn]] void WirfAbgelehnt() {
    throw InvalidOperationException(
        Verbinde(u"Der Drucker hat den Auftrag nicht angenommen: ", VonUtf8(cupsLastErrorString())));
}

/// A job on its way to a printer. One that isn't finished is cancelled.
class Auftragsweg {
public:
    Auftragsweg(cups_dest_t& ziel, Size seite) : ziel_(ziel) {
        info_ = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, &ziel_);
        if (!info_)
            WirfAbgelehnt();
        WaehlePapier(seite);
        Setze("print-scaling", "none"); // the pages fit
    }
    ~Auftragsweg() {
        // The number is above 0 only between the creation of a job and its successful end in
        // Sende. If a step between them throws, the job is withdrawn here.
        if (nummer_ > 0)
            cupsCancelDestJob(CUPS_HTTP_DEFAULT, &ziel_, nummer_);
        cupsFreeOptions(anzahl_, optionen_);
        cupsFreeDestInfo(info_);
    }
    Auftragsweg(const Auftragsweg&) = delete;
    Auftragsweg& operator=(const Auftragsweg&) = delete;

    void Setze(const char* name, const std::string& wert) {
        // Adding may move the array and change its length, so both are taken back each time.
        anzahl_ = cupsAddOption(name, wert.c_str(), anzahl_, &optionen_);
    }
    Size Papier() const { return papier_; }

    void Sende(const std::string& titel, std::string_view pdf) {
        // IPP numbers its successes from 0 up to this status, so a job that was accepted with
        // remarks is no failure.
        if (cupsCreateDestJob(CUPS_HTTP_DEFAULT, &ziel_, info_, &nummer_, titel.c_str(), anzahl_, optionen_) >
            IPP_STATUS_OK_EVENTS_COMPLETE)
            WirfAbgelehnt();
        // The three steps build on each other, and the first that fails ends the chain. The 1 says
        // that no further document follows in this job.
        if (cupsStartDestDocument(CUPS_HTTP_DEFAULT, &ziel_, info_, nummer_, titel.c_str(), CUPS_FORMAT_PDF,
                                  0, nullptr, 1) != HTTP_STATUS_CONTINUE ||
            cupsWriteRequestData(CUPS_HTTP_DEFAULT, pdf.data(), pdf.size()) != HTTP_STATUS_CONTINUE ||
            cupsFinishDestDocument(CUPS_HTTP_DEFAULT, &ziel_, info_) > IPP_STATUS_OK_EVENTS_COMPLETE)
            WirfAbgelehnt();
        // The job now belongs to the printer, and the destructor must not cancel it any more.
        nummer_ = 0;
    }

private:
    /// Where a size is missing, the server may answer with any other.
    static bool IstEtwa(int laenge, int gefragt) {
        constexpr int ZweiMillimeter = 200;
        return std::abs(laenge - gefragt) <= ZweiMillimeter;
    }
    /// The paper of the page's size, or else the usual one, lying as the page does.
    void WaehlePapier(Size seite) {
        // Pages are measured in 1/96 inch, and an inch has 2540 hundredths of a millimetre. A
        // width of 793.7 gives about 21000, that is 210 mm.
        constexpr double ProEinheit = 2540 / 96.0; // hundredths of a millimetre
        const bool quer = seite.Width > seite.Height;
        // The shorter side is always asked for as the width. A page of 1122.5 by 793.7 looks for
        // 21000 by 29700, and the sides of the paper found are swapped at the end.
        const int breite = GanzInt(RundeGerade(std::min(seite.Width, seite.Height) * ProEinheit));
        const int hoehe = GanzInt(RundeGerade(std::max(seite.Width, seite.Height) * ProEinheit));
        cups_size_t papier;
        const bool gibtEs = cupsGetDestMediaBySize(CUPS_HTTP_DEFAULT, &ziel_, info_, breite, hoehe,
                                                   CUPS_MEDIA_FLAGS_DEFAULT, &papier) &&
                            IstEtwa(papier.width, breite) && IstEtwa(papier.length, hoehe);
        // If there is no usual paper either, no medium is set and papier_ stays without extent;
        // Drucke then keeps the size of the page.
        if (!gibtEs &&
            !cupsGetDestMediaDefault(CUPS_HTTP_DEFAULT, &ziel_, info_, CUPS_MEDIA_FLAGS_DEFAULT, &papier))
            return;
        Setze(CUPS_MEDIA, papier.media);
        papier_ = {papier.width / ProEinheit, papier.length / ProEinheit};
        if (quer)
            std::swap(papier_.Width, papier_.Height);
    }

    cups_dest_t& ziel_;
    cups_dinfo_t* info_ = nullptr;
    cups_option_t* optionen_ = nullptr;
    int anzahl_ = 0, nummer_ = 0;
    Size papier_; // without extent: any
};

/// The same pages on other paper, in its upper left corner.
Ref<Dienste::Druckauftrag> AufPapier(const Dienste::Druckauftrag& auftrag, Size papier) {
    constexpr double Genau = 0.995; // paper isn't cut more exactly
    const Size seite = auftrag.Seitengroesse();
    // The 1.0 keeps small pages from growing. A page 800 wide on paper of 760 is scaled by 0.95;
    // on 798 the factor would be 0.9975, which counts as fitting and leaves it unscaled.
    const double passend = std::min({1.0, papier.Width / seite.Width, papier.Height / seite.Height});
    const double skalierung = passend > Genau ? 1 : passend;
    std::vector<Ref<Media::DrawingList>> seiten;
    for (const auto& alte : auftrag.Seiten()) {
        Media::DrawingContext dc;
        dc.PushTransform(Media::Matrix::CreateScale(skalierung, skalierung));
        // The clip comes after the scaling, so it is given in the page's own measures and shrinks
        // along with it.
        dc.PushClip({0, 0, seite.Width, seite.Height});
        dc.DrawDrawing(*alte);
        dc.Pop();
        dc.Pop();
        seiten.push_back(dc.Close());
    }
    return Neu<Dienste::Druckauftrag>(auftrag.Titel(), papier, std::move(seiten));
}

} // namespace

std::vector<Drucker> Drucker::Alle() {
    const Ziele ziele;
    std::vector<Drucker> alle;
    for (const cups_dest_t& ziel : ziele.Alle()) {
        if (ziel.instance) // the same printer with other settings
            continue;
        const std::u16string zustand = Angabe(ziel, "printer-state");
        const std::u16string beschreibung = Angabe(ziel, "printer-info");
        const std::u16string name = VonUtf8(ziel.name);
        // A printer without a description shows its name, and a state that is missing or is
        // neither 4 nor 5 counts as ready.
        alle.push_back({name, beschreibung.empty() ? name : beschreibung, Angabe(ziel, "printer-location"),
                        zustand == u"5"   ? Zustand::Angehalten
                        : zustand == u"4" ? Zustand::Druckt
                                          : Zustand::Bereit,
                        ziel.is_default != 0});
    }
    return alle;
}

void Drucker::Drucke(const Dienste::Druckauftrag& auftrag, std::u16string_view drucker, int32_t kopien,
                     const CancellationToken& abbruch) {
    // Declared before weg and thus destroyed after it, as the destructor of weg may still use the
    // printer's entry.
    const Ziele ziele;
    Auftragsweg weg(ziele.Suche(drucker), auftrag.Seitengroesse());
    // Zero or negative numbers of copies print one.
    weg.Setze(CUPS_COPIES, std::to_string(std::max(kopien, 1)));
    const Size papier = weg.Papier();
    const auto passend = AufPapier(auftrag, papier.Width > 0 ? papier : auftrag.Seitengroesse());
    std::string pdf;
    PdfDruck::Schreibe(
        *passend, [&](std::string_view teil) { pdf += teil; }, abbruch);
    weg.Sende(NachUtf8(auftrag.Titel()), pdf);
}

} // namespace Tervan::UI::Hosts::Drucken
