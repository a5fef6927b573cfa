#pragma once

#include "basis/objekte/Ereignis.h"

namespace Tervan::UI {

/// Data that tells of its changes. Implemented by objects.
class INotifyPropertyChanged {
public:
    /// Raised with the name of the member that has changed; without one, any may have.
    Ereignis<Objekt&, std::u16string_view> PropertyChanged;

protected:
    virtual ~INotifyPropertyChanged() = default;
};

} // namespace Tervan::UI
