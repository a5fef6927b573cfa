#pragma once

#include "larix/vorschau/VorschauRahmen.h"

namespace Tervan::UI::Designer {

using Protokoll::VorschauInhalt;
using Protokoll::VorschauKopf;

/// The connection to one host of the preview. Whatever goes wrong there, it takes no longer than a limit, and
/// the channel is dead from then on.
class IVorschauKanal {
public:
    virtual ~IVorschauKanal() = default;
    /// One request and its answer; nothing when there is no usable one, and TotGrund says why.
    virtual std::optional<VorschauInhalt> Frage(VorschauKopf kopf,
                                                std::span<const uint8_t> nutzlast = {}) = 0;
    /// Nothing as long as the channel lives.
    virtual const std::optional<std::u16string>& TotGrund() const = 0;
    /// Takes leave of the host.
    virtual void Schliesse() = 0;
};

/// Over any two streams.
class StromKanal : public IVorschauKanal {
public:
    /// `ende` runs once, when the channel ends; it is told whether that was in order.
    using Ende = std::function<void(bool geordnet)>;
    StromKanal(Ref<Strom> zumHost, Ref<Strom> vomHost, Ende ende = nullptr, int64_t frist = 10'000)
        : zumHost_(std::move(zumHost)), vomHost_(std::move(vomHost)), ende_(std::move(ende)), frist_(frist) {}
    ~StromKanal() override { Schliesse(); }

    std::optional<VorschauInhalt> Frage(VorschauKopf kopf, std::span<const uint8_t> nutzlast) override;
    const std::optional<std::u16string>& TotGrund() const override { return totGrund_; }
    void Schliesse() override;

protected:
    /// What is added to the reason of an end, after it.
    virtual std::u16string Zusatz() const { return {}; }

private:
    bool Schreibe(const VorschauKopf& kopf, std::span<const uint8_t> nutzlast);
    std::optional<VorschauInhalt> Lies();
    void Tot(std::u16string grund);
    void Beende(bool geordnet);

    const Ref<Strom> zumHost_, vomHost_;
    Ende ende_; // empty after it has run
    const int64_t frist_;
    int32_t anfragen_ = 0;
    std::optional<std::u16string> totGrund_;
};

} // namespace Tervan::UI::Designer
