#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

namespace GUI {
class ControllerC;
class ModelC;
}  // namespace GUI

namespace ABL {

/// The code page of a screen that stores points itself: PointCodeDialogC for a point that isn't there yet. Of use from
/// CreatePage on, as long as the page lives.
class VELLOR_EXPORT CodeControllerConfigC {
public:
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

private:
    class PageC;
    PageC* m_pPage = nullptr;  ///< held by its controller
};

}  // namespace ABL
