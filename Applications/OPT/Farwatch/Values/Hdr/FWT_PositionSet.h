#pragma once

#include "FWT_Position.h"
#include "GUIEx_VectorListIterator.h"
#include "ODM_DbApplication.h"

#include <memory>
#include <vector>

namespace FWT {

using PositionPtrT = std::shared_ptr<Position>;

/// What lists show of a position.
class PositionName {
public:
    explicit PositionName(const PositionPtrT& position) : m_strName(position ? position->GetName() : StringC()) {}
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

using PositionListIterator = GUIEx::VectorListIterator<PositionPtrT, PositionName>;

/// The positions of a set in the order in which they were added. Names are found from the first on.
class PositionCollection {
public:
    int Count() const { return static_cast<int>(m_positions.size()); }
    int IndexOf(const StringC& name) const;  ///< -1 for none
    bool Contains(const StringC& name) const { return IndexOf(name) >= 0; }
    /// Never null: a name that is not there gives a new position, which stays outside.
    PositionPtrT Find(const StringC& name) const;
    void Add(const PositionPtrT& position) { m_positions.push_back(position); }
    void Remove(const StringC& name);
    /// For lists of the screen; this object has to live longer.
    std::unique_ptr<PositionListIterator> CreateIterator();

    auto begin() const { return m_positions.begin(); }
    auto end() const { return m_positions.end(); }

private:
    std::vector<PositionPtrT> m_positions;
};

/// Positions that are measured together, and how. Base of the monitoring set and of the one for the station setup.
class PositionSet {
public:
    // Also what a record without these fields means.
    static constexpr bool DEFAULT_USE_TWO_FACES = true;
    static constexpr bool DEFAULT_POSIT_TO_LAST = true;
    static constexpr bool DEFAULT_STORE_MEAS_POINT = true;
    static constexpr bool DEFAULT_SHOW_MEAS_ERRORS = true;
    static constexpr short DEFAULT_MEAS_ERROR_TIMEOUT = 60;

    virtual ~PositionSet() = default;
    static std::shared_ptr<PositionSet> Create() { return std::make_shared<PositionSet>(); }

    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    /// As stored with the set; the collection counts.
    unsigned short GetPointsCount() const { return m_uPointsCount; }
    void SetPointsCount(unsigned short count) { m_uPointsCount = count; }
    bool GetUseTwoFaces() const { return m_bUseTwoFaces; }
    void SetUseTwoFaces(bool on) { m_bUseTwoFaces = on; }
    /// Aim where a position was measured last, not at its nominal place.
    bool GetPositToLast() const { return m_bPositToLast; }
    void SetPositToLast(bool on) { m_bPositToLast = on; }
    bool GetStoreMeasPoint() const { return m_bStoreMeasPoint; }
    void SetStoreMeasPoint(bool on) { m_bStoreMeasPoint = on; }
    bool GetShowMeasErrors() const { return m_bShowMeasErrors; }
    void SetShowMeasErrors(bool on) { m_bShowMeasErrors = on; }
    /// Seconds until a measuring error closes by itself; -1 never.
    short GetMeasErrorTimeout() const { return m_nMeasErrorTimeout; }
    void SetMeasErrorTimeout(short seconds) { m_nMeasErrorTimeout = seconds; }
    const StringC& GetDefaultReflector() const { return m_strDefaultReflector; }
    void SetDefaultReflector(const StringC& name) { m_strDefaultReflector = name; }
    /// Cycles completed by this object; the job counts on over restarts.
    unsigned GetSetCount() const { return m_uSetCount; }
    void SetSetCount(unsigned count) { m_uSetCount = count; }

    PositionCollection* GetCollection() { return &m_positions; }
    const PositionCollection* GetCollection() const { return &m_positions; }

    ODM::DbApplicationRefC m_refApplication;  ///< its record in the job; null until it is stored

private:
    unsigned short m_uPointsCount = 0;
    bool m_bUseTwoFaces = DEFAULT_USE_TWO_FACES;
    bool m_bPositToLast = DEFAULT_POSIT_TO_LAST;
    bool m_bStoreMeasPoint = DEFAULT_STORE_MEAS_POINT;
    bool m_bShowMeasErrors = DEFAULT_SHOW_MEAS_ERRORS;
    short m_nMeasErrorTimeout = DEFAULT_MEAS_ERROR_TIMEOUT;
    StringC m_strName;
    StringC m_strDefaultReflector;
    PositionCollection m_positions;
    unsigned m_uSetCount = 0;
};

}  // namespace FWT
