#pragma once

#include "GTK_ReferencesList.h"

namespace ABL {
class ControlDataSourceC;
}

namespace GTK {

/// The lines of all control data, with the names of their jobs.
class VELLOR_EXPORT ControlDataListIteratorAdapterC : public GtkReferencesListIteratorC {
public:
    ControlDataListIteratorAdapterC(GtkModelC* model, ABL::ControlDataSourceC* source)
        : GtkReferencesListIteratorC(model), m_pSource(source)
    {
    }

protected:
    unsigned GetRevision() const override;
    void ReadRows() override;

private:
    ABL::ControlDataSourceC* m_pSource;
};

}  // namespace GTK
