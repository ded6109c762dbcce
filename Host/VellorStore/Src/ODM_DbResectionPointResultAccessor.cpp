/*
 * Keeps the known point of a resection point result and its usage, as number and text, in fields
 * with fixed names; the point is stored as a reference.
 */
#include "ODM_DbResectionPointResultAccessor.h"

namespace ODM {

void DbResectionPointResultAccessorC::SetKnownPoint(const DbTechnicalPointC& point)
{
    SetValue("_KnownPoint", DbTechnicalPointRefC(point));
}

DbTechnicalPointRefC DbResectionPointResultAccessorC::GetKnownPoint() const
{
    return GetPointValue("_KnownPoint");
}

void DbResectionPointResultAccessorC::SetUsage(int usage, const StringC& text)
{
    SetValue("_Usage", usage);
    SetValue("_UsageText", text);
}

}  // namespace ODM
