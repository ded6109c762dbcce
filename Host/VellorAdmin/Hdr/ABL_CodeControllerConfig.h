#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

#include <memory>

namespace GUI {
class ControllerC;
class ModelC;
}  // namespace GUI

namespace ABL {

/// The code page of a screen that stores points itself.
class VELLOR_EXPORT CodeControllerConfigC {
public:
    CodeControllerConfigC();
    ~CodeControllerConfigC();

    /// The point may be null.
    GUI::ControllerC* CreatePage(GUI::ModelC* model, const ODM::DbTechnicalPointRefC& point);
    void SetCode(const StringC& name);
    StringC GetCode() const;  ///< as the page shows it; empty for none
    bool IsChanged() const;
    /// False when a mandatory attribute is missing; the page says so.
    bool CheckAndStore();
    bool AcceptsPointId(const StringC& id);
    /// Gives the point its code inside the caller's transaction.
    bool Store(const ODM::DbTechnicalPointRefC& point);
    /// The code stored last.
    static StringC GetLastCode();

private:
    struct StateT;  ///< shared with the page, which may end first
    std::shared_ptr<StateT> m_pState;
};

}  // namespace ABL
