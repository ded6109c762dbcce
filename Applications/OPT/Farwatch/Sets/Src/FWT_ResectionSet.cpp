/*
 * Keeps the settings of a resection both in memory and as keyed values in a database record.
 * ResectionSet supplies the starting values and derives from its method what is computed.
 * DbResectionSetAccessor writes those values with InitDefaults, and its getters go through Read,
 * which replaces a missing key with a fallback. A getter and its setter share a key string, so a
 * key changed in only one of them, or in both, loses the values already stored.
 */
#include "FWT_ResectionSet.h"

#include "ODM_DbVariant.h"

namespace FWT {
namespace {

using ODM::DbVariantC;

// The type is deduced from the converter and the fallback together. Where these differ, as with an
// enumerator beside GetIntVal, the caller has to name it, as in Read<int>.
template <class ValueT>
ValueT Read(const DbResectionSetAccessor& record, const char* key, ValueT (DbVariantC::*convert)() const,
            ValueT missing)
{
    DbVariantC value;
    // The converter runs only when GetValue has delivered the key, so an empty variant is never
    // converted.
    return record.GetValue(key, value) ? (value.*convert)() : missing;
}

}  // namespace

// These run after the base class has been built and so override its values for a resection.
ResectionSet::ResectionSet()
{
    SetPositToLast(false);
    SetMeasErrorTimeout(5);
    SetStoreMeasPoint(false);
}

bool ResectionSet::ComputesPosition() const
{
    // The range test relies on the order of the enumerators: a method inserted between these two
    // counts as computing a position.
    return m_iMethod >= RM_PositionHeightOrientation && m_iMethod <= RM_Position;
}

bool ResectionSet::ComputesHeight() const
{
    return m_iMethod == RM_PositionHeightOrientation || m_iMethod == RM_PositionHeight;
}

bool ResectionSet::ComputesOrientation() const
{
    return m_iMethod == RM_PositionHeightOrientation || m_iMethod == RM_PositionOrientation ||
           m_iMethod == RM_Orientation;
}

// The base writes first, so the resection's value wins for a key that both write. IsProposal is
// not written here.
void DbResectionSetAccessor::InitDefaults()
{
    DbPositionSetAccessor::InitDefaults();
    // A freshly built set is the source of the values. The fallbacks in the getters are stated
    // separately and serve records without the key, so changing one does not change the other.
    const ResectionSet set;
    SetMethod(set.GetMethod());
    SetIsAutomatic(set.GetIsAutomatic());
    SetInterval(set.GetInterval());
    SetShowResults(set.GetShowResults());
    SetCQ_On(set.GetCQ_On());
    SetTolOri(set.GetTolOri());
    SetTolPos(set.GetTolPos());
    SetTolHeight(set.GetTolHeight());
    SetMinReflectors(set.GetMinReflectors());
    SetCalcScale(set.GetCalcScale());
}

int DbResectionSetAccessor::GetMethod() const
{
    return Read<int>(*this, "Method", &DbVariantC::GetIntVal, ResectionSet::RM_PositionHeightOrientation);
}

void DbResectionSetAccessor::SetMethod(int method)
{
    // The cast keeps 16 bits without a sign: RM_Orientation is stored as 5, but -1 would become
    // 65535.
    SetValue("Method", DbVariantC(static_cast<unsigned short>(method)));
}

bool DbResectionSetAccessor::GetIsAutomatic() const
{
    return Read(*this, "IsAutomatic", &DbVariantC::GetBooleanVal, true);
}

void DbResectionSetAccessor::SetIsAutomatic(bool on)
{
    SetValue("IsAutomatic", DbVariantC(on));
}

int DbResectionSetAccessor::GetInterval() const
{
    return Read(*this, "Interval", &DbVariantC::GetIntVal, ResectionSet::DEFAULT_INTERVAL);
}

void DbResectionSetAccessor::SetInterval(int seconds)
{
    SetValue("Interval", DbVariantC(seconds));
}

bool DbResectionSetAccessor::GetShowResults() const
{
    return Read(*this, "ShowResults", &DbVariantC::GetBooleanVal, false);
}

void DbResectionSetAccessor::SetShowResults(bool on)
{
    SetValue("ShowResults", DbVariantC(on));
}

short DbResectionSetAccessor::GetMinReflectors() const
{
    return Read(*this, "MinReflectors", &DbVariantC::GetShortVal, ResectionSet::DEFAULT_MIN_REFLECTORS);
}

void DbResectionSetAccessor::SetMinReflectors(short count)
{
    SetValue("MinReflectors", DbVariantC(count));
}

bool DbResectionSetAccessor::GetCQ_On() const
{
    return Read(*this, "CQ_On", &DbVariantC::GetBooleanVal, true);
}

void DbResectionSetAccessor::SetCQ_On(bool on)
{
    SetValue("CQ_On", DbVariantC(on));
}

double DbResectionSetAccessor::GetTolOri() const
{
    return Read(*this, "TolOri", &DbVariantC::GetDoubleVal, ResectionSet::DEFAULT_TOL_ORI);
}

void DbResectionSetAccessor::SetTolOri(double radians)
{
    // The unit tag marks the number as an angle; the value itself is in radians.
    SetValue("TolOri", DbVariantC(radians, DbVariantC::VU_Angle));
}

float DbResectionSetAccessor::GetTolPos() const
{
    // Naming float lets the fallback constant have another arithmetic type than GetFloatVal
    // returns.
    return Read<float>(*this, "TolPos", &DbVariantC::GetFloatVal, ResectionSet::DEFAULT_TOL_POS);
}

void DbResectionSetAccessor::SetTolPos(float metres)
{
    SetValue("TolPos", DbVariantC(metres, DbVariantC::VU_Length));
}

float DbResectionSetAccessor::GetTolHeight() const
{
    return Read<float>(*this, "TolHeight", &DbVariantC::GetFloatVal, ResectionSet::DEFAULT_TOL_HEIGHT);
}

void DbResectionSetAccessor::SetTolHeight(float metres)
{
    SetValue("TolHeight", DbVariantC(metres, DbVariantC::VU_Length));
}

bool DbResectionSetAccessor::GetCalcScale() const
{
    return Read(*this, "CalcScale", &DbVariantC::GetBooleanVal, true);
}

void DbResectionSetAccessor::SetCalcScale(bool on)
{
    SetValue("CalcScale", DbVariantC(on));
}

bool DbResectionSetAccessor::GetIsProposal() const
{
    // False is what a record gives that was only filled by InitDefaults here, as the key is then
    // absent.
    return Read(*this, "IsProposal", &DbVariantC::GetBooleanVal, false);
}

void DbResectionSetAccessor::SetIsProposal(bool on)
{
    SetValue("IsProposal", DbVariantC(on));
}

}  // namespace FWT
