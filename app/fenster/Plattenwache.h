#pragma once

#include <string>

namespace Tervan::Studio::App {

/// For tests: disks may hang, so while the window works, its thread looks at nothing in this folder. What the
/// test itself does there is its own business.
class Plattenwache {
public:
    explicit Plattenwache(const std::u16string& ordner);
    Plattenwache(const Plattenwache&) = delete;
    ~Plattenwache();

private:
    const std::string vorher_;
};

} // namespace Tervan::Studio::App
