#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace ABL {

class PointIdModelC;

/// Running point ids of a model. A model may have several generators; what counts is kept in the model.
class VELLOR_EXPORT IdGeneratorC {
public:
    /// @param kind as in PointIdModelC::SetIdKind
    /// @param applicationType counts on from the points of this application alone, else from those of all. To be told
    /// before anybody else gives the model its first id.
    IdGeneratorC(int kind, PointIdModelC* model, int applicationType = 0);

    /// Gives a model without an id of this kind its first: behind the newest such point in the measurement job, "1" in
    /// an empty one. An id that waits to be stored stays.
    void Start();
    /// Trailing number or letter counted up, width kept; empty when nothing can be counted or 16 characters do not
    /// suffice. Whether a point of that id exists is the caller's question.
    StringC GetNext(const StringC& id) const;
    /// The model gets the next id, once for each id that was stored. One without an id gets its first.
    void Advance();
    /// For what is stored without a question. Behind "9Z" nothing can be counted up: numbers go on there.
    void AdvanceToFreeId();
    /// The next one goes on from this id.
    void SetUsed(const StringC& id);
    /// One id outside the running ones, then back to them; false = refused.
    bool ToggleIndividual();

private:
    int m_iKind;
    int m_iApplicationType;
    PointIdModelC* m_pModel;
};

}  // namespace ABL
