#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "ui/core/dienste/Druckauftrag.h"

namespace Tervan::UI::Hosts::Drucken {

/// A printer of the system. All of this asks the print server, which may lie far away: use it on a thread
/// that can wait.
struct Drucker {
    enum class Zustand : uint8_t { Bereit, Druckt, Angehalten };

    std::u16string Name; ///< by which the system knows it
    std::u16string Beschreibung, Ort;
    Drucker::Zustand Zustand = Zustand::Bereit;
    bool IstVorgabe = false;

    /// None where there is no print server.
    static std::vector<Drucker> Alle();

    /// Hands all pages over; what becomes of them on the printer is seen there. A page that is larger than
    /// the paper becomes smaller, none becomes larger. Refused jobs are an InvalidOperationException,
    /// cancelled ones leave nothing behind.
    static void Drucke(const Dienste::Druckauftrag& auftrag, std::u16string_view drucker, int32_t kopien,
                       const CancellationToken& abbruch = {});
};

} // namespace Tervan::UI::Hosts::Drucken
