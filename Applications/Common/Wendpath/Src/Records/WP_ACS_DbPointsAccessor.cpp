/*
 * Reads and writes the values of a point record by key, either directly or through a list of
 * delayed writes. While m_bDelayed is set, StoreValue queues and ReadValue looks in the queue
 * alone; StorePointResultsBufferToJvq then carries the queue over.
 */
#include "WP_ACS_DbPointsAccessor.h"

namespace WP::ACS {

void DbPointsAccessorC::InitDefaults()
{
    SetCentreLineGrade(1.5408053219380187);
    SetCentreLineHeight(340.0);
    SetCentreLineRadius(950.0);
    SetCentreLineTangent(54.0);
    SetCentreLineType(2);
    SetChainageIncrement(10.0);
    SetCurrentChainage(579.789);
    SetCutFill("Cut");
    SetDefinedChainage(579.0);
    SetDeltaChainage(12.45);
    SetDeltaHeight(0.053);
    SetDeltaOffset(12.45);
    SetDesignPointEasting(750000.0);
    SetDesignPointEllHeight(297.0);
    SetDesignPointNorthing(250000.0);
    SetDesignPointOrthoHeight(340.0);
    SetHeightDiffCentreLine(12.45);
    SetNearestTangentPoint(12.45);
    SetOffsetCentreLine(12.45);
    SetStakeHeightDiff(1.5);
    SetStakeOffset(1.5);
    SetStakeDiff1D(0.323);
    SetStakeDiff2D(0.234);
    SetStakeDiff3D(0.323);
    SetStakeDiffEasting(0.182);
    SetStakeDiffHeight(0.102);
    SetStakeDiffNorthing(0.212);
    SetCurrentDesignPointEasting(0.0);
    SetCurrentDesignPointNorthing(0.0);
    SetCurrentDesignPointHeight(0.0);
    SetDirToPoint(0.0);
    SetDistToPoint(0.0);
    SetSquareSlopeDist(0.0);
    SetActSqrVosPntCtl(0.0);
    SetActVtlLenPntCtl(0.0);
    // Not 0.0 like the lines above: a scale of zero would collapse whatever is multiplied by it.
    SetRoadScaleFactor(1.0);
}

void DbPointsAccessorC::StorePointResultsBufferToJvq()
{
    // Written in the order of queueing, so of two writes to one key the later one stands.
    for (const WriteT& write : m_writes) {
        SetValue(write.m_strKey.c_str(), write.m_value);
    }
    m_writes.clear();
}

const char* DbPointsAccessorC::GetCutFill() const
{
    // Overwritten first, so that a key not found does not bring back the text of an earlier call.
    // The member keeps the variant alive behind the returned pointer until the next call replaces
    // it.
    m_cutFill = ODM::DbVariantC("");
    ReadValue("_CutFill", m_cutFill);
    return m_cutFill.GetStringVal();
}

bool DbPointsAccessorC::ReadValue(const char* key, ODM::DbVariantC& value) const
{
    if (!m_bDelayed) {
        return GetValue(key, value);
    }
    const auto write = std::ranges::find(m_writes, key, &WriteT::m_strKey);
    // The record itself is not asked here, even if it holds the key, and value stays as the caller
    // set it.
    if (write == m_writes.end()) {
        return false;
    }
    value = write->m_value;
    return true;
}

bool DbPointsAccessorC::StoreValue(const char* key, const ODM::DbVariantC& value)
{
    if (m_bDelayed) {
        m_writes.push_back({key, value});
    } else {
        SetValue(key, value);
    }
    return true;
}

double DbPointsAccessorC::ReadNumber(const char* key, double missing) const
{
    ODM::DbVariantC value;
    return ReadValue(key, value) ? value.GetDoubleVal() : missing;
}

}  // namespace WP::ACS
