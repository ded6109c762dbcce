/*
 * Hands out the one manager, made on the first call, and checks the reference line of a model for
 * gaps.
 */
#include "GTK_DataManager.h"

#include "API_Assert.h"
#include "GTK_Model.h"
#include "GTK_Reference3D.h"

namespace GTK {

GtkDataManagerC* GtkDataManagerC::Instance()
{
    static auto* const manager = new GtkDataManagerC;  // screens may end after static objects
    return manager;
}

// Null fails, but a model without such a line passes. A line with a profile must be free of gaps
// in both.
bool GtkDataManagerC::CheckModel(const GtkModelC* model) const
{
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    const auto* line = dynamic_cast<const GtkReference2DC*>(model->GetReferenceGeometry());
    const auto* withProfile = dynamic_cast<const GtkReference3DC*>(line);
    return (line == nullptr || !line->FindGap()) &&
           (withProfile == nullptr || !withProfile->GetVerticalAlignment()->FindGap());
}

}  // namespace GTK
