#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "plattform/win32/Win32.h"

#include <memory>

namespace Tervan::Win32 {

/// Calls on the thread of the windows when a time is over. The call may end it.
class Frist final : public Quelle {
public:
    explicit Frist(std::function<void()> ruf) : ruf_(std::move(ruf)) {}

    void Stelle(int64_t dauer) {
        ende_ = JetztMs() + dauer;
        wecker_.Stelle(dauer);
    }
    void Halte() { ende_.reset(); }

    int Deskriptor() const override { return ereignis_->Deskriptor(); }
    void Lies() override {
        ereignis_->Warte(0);
        if (!ende_ || JetztMs() < *ende_)
            return;
        Halte();
        const std::function<void()> ruf = ruf_;
        ruf();
    }

private:
    const std::function<void()> ruf_;
    std::optional<int64_t> ende_;
    const std::shared_ptr<Warteereignis> ereignis_ =
        std::make_shared<Warteereignis>(Warteereignis::SelbstLoeschend);
    Zeitgeber wecker_{[ereignis = ereignis_] { ereignis->Setze(); }};
};

} // namespace Tervan::Win32
