#pragma once

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/proben/Warten.h"
#include "basis/prozesse/Umgebung.h"

#include <gtest/gtest.h>

namespace Tervan {

/// For tests: an empty folder that goes with its test.
class Probeordner : public testing::Test {
protected:
    void SetUp() override { LegeOrdnerAn(ordner); }
    /// What still works in the background may just be writing its last file there.
    void TearDown() override {
        EXPECT_TRUE(WarteBis([this] {
            try {
                Loesche(ordner);
            } catch (const IOException&) {
                return false;
            }
            return true;
        }));
    }

    std::u16string In(std::u16string_view name) const { return Pfad::Verbinde(ordner, name); }
    void Schreibe(std::u16string_view name, std::string_view text) const {
        LegeOrdnerAn(Pfad::Ordner(In(name)));
        ErsetzeDatei(In(name), AlsBytes(text));
    }
    std::string Lies(std::u16string_view name) const {
        Bytes bytes = LiesDatei(In(name), 100 << 20);
        return {bytes.begin(), bytes.end()};
    }

    const std::u16string ordner = Pfad::Verbinde(Pfad::Verbinde(Zwischenordner(), u"test"), ZufallsId());
};

} // namespace Tervan
