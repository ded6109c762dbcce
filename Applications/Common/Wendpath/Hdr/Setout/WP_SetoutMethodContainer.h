#pragma once

#include <memory>
#include <vector>

namespace WP {

class SetoutMethodI;

/// The setout methods of one application, one for each setout type; at most one is active.
class SetoutMethodContainerC {
public:
    SetoutMethodContainerC();
    virtual ~SetoutMethodContainerC();
    SetoutMethodContainerC(const SetoutMethodContainerC&) = delete;
    SetoutMethodContainerC& operator=(const SetoutMethodContainerC&) = delete;

    unsigned short GetSetoutMethodCount() const { return static_cast<unsigned short>(m_methods.size()); }
    // Null when there is none.
    SetoutMethodI* GetSetoutMethodByIndex(unsigned short index) const;
    SetoutMethodI* GetSetoutMethodById(int setoutType) const;
    SetoutMethodI* GetActiveSetoutMethod() const;
    /// Deactivates the one before; the new one's user activates it. 0 for none. False, and none is active, for a type
    /// that no method has.
    bool SetActiveSetoutMethod(int setoutType);

protected:
    /// Takes it. False, and it stays the caller's: null, a type that is there already, or more than 20.
    bool AddSetoutMethod(SetoutMethodI* method);

private:
    std::vector<std::unique_ptr<SetoutMethodI>> m_methods;
    int m_iActiveType = 0;
};

}  // namespace WP
