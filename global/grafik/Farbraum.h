#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Tervan::Global::Grafik {

class GeraeteFarbraum;

/// What the components of a colour mean. Each reaches from 0 to 1.
class Farbraum {
public:
    virtual ~Farbraum() = default;
    virtual int32_t Komponenten() const = 0;
    virtual bool IstPalette() const { return false; }
    virtual std::u16string_view Typname() const = 0;

    static const std::shared_ptr<const GeraeteFarbraum>& DeviceGray();
    static const std::shared_ptr<const GeraeteFarbraum>& DeviceRGB();
    static const std::shared_ptr<const GeraeteFarbraum>& DeviceCMYK();
};

/// A colour space that every page description knows by its name.
class GeraeteFarbraum final : public Farbraum {
public:
    explicit GeraeteFarbraum(std::u16string name) : name_(std::move(name)) {}
    const std::u16string& Name() const { return name_; }
    /// Fails for a name that nobody knows.
    int32_t Komponenten() const override;
    std::u16string_view Typname() const override { return u"GeraeteFarbraum"; }
    bool operator==(const GeraeteFarbraum& anderer) const { return name_ == anderer.name_; }

private:
    std::u16string name_;
};

} // namespace Tervan::Global::Grafik
