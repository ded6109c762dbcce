#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <memory>
#include <vector>

namespace ODM {
class DbDatabaseC;
class DbTechnicalPointFilterListC;
class DbSortCriterionC;
using DbTechnicalPointSortCriterionC = DbSortCriterionC;
}  // namespace ODM

namespace ABL {

/// Which points of a job a list or export takes, and in which order. A new one takes every point.
class VELLOR_EXPORT DMPointFilterSettingC {
public:
    enum FilterT { PF_IdRange = 1, PF_TimeRange = 2, PF_Code = 4, PF_EnabledCodes = 8 };
    enum OrderT { PO_Id = 1, PO_IdDown, PO_Code, PO_CodeDown, PO_Time, PO_TimeDown };

    /// @param classes position classes as bits; 254 = all that have coordinates
    explicit DMPointFilterSettingC(unsigned classes = 254, int order = PO_Time) : m_iOrder(order), m_uClasses(classes)
    {
    }

    int GetFilter() const { return m_iFilter; }
    void SetFilter(int filter) { m_iFilter = filter; }
    int GetOrder() const { return m_iOrder; }
    void SetOrder(int order) { m_iOrder = order; }
    const StringC& GetIdFrom() const { return m_strIdFrom; }
    void SetIdFrom(const StringC& id) { m_strIdFrom = id; }
    const StringC& GetIdTo() const { return m_strIdTo; }
    void SetIdTo(const StringC& id) { m_strIdTo = id; }
    const StringC& GetCode() const { return m_strCode; }
    void SetCode(const StringC& code) { m_strCode = code; }
    double GetTimeFrom() const { return m_dTimeFrom; }
    void SetTimeFrom(double dateTime) { m_dTimeFrom = dateTime; }
    double GetTimeTo() const { return m_dTimeTo; }
    void SetTimeTo(double dateTime) { m_dTimeTo = dateTime; }
    unsigned GetClasses() const { return m_uClasses; }
    void SetClasses(unsigned classes) { m_uClasses = classes; }

    // Kept for the applications that store them.
    bool GetValue9() const { return m_bValue9; }
    void SetValue9(bool value) { m_bValue9 = value; }
    int GetValue10() const { return m_iValue10; }
    void SetValue10(int value) { m_iValue10 = value; }
    int GetValue11() const { return m_iValue11; }
    void SetValue11(int value) { m_iValue11 = value; }
    double GetValue12() const { return m_dValue12; }
    void SetValue12(double value) { m_dValue12 = value; }
    int GetValue13() const { return m_iValue13; }
    void SetValue13(int value) { m_iValue13 = value; }
    const StringC& GetValue14() const { return m_strValue14; }
    void SetValue14(const StringC& value) { m_strValue14 = value; }
    const StringC& GetValue15() const { return m_strValue15; }
    void SetValue15(const StringC& value) { m_strValue15 = value; }

    /// For an export; holds no open cursor.
    void GetQuery(ODM::DbDatabaseC* job, std::shared_ptr<ODM::DbTechnicalPointFilterListC>& filters,
                  std::shared_ptr<ODM::DbTechnicalPointSortCriterionC>& order) const;

    /// The setting kept in the job, which every list made here obeys. False only without a job.
    bool ReadFromJob(ODM::DbDatabaseC* job);
    bool WriteToJob(ODM::DbDatabaseC* job) const;
    /// Open lists read the job's setting again.
    static void NotifyChanged();

private:
    int m_iFilter = 0;
    int m_iOrder;
    StringC m_strIdFrom;
    StringC m_strIdTo;
    StringC m_strCode;
    double m_dTimeFrom = 0.0;
    double m_dTimeTo = 0.0;
    unsigned m_uClasses;
    bool m_bValue9 = false;
    int m_iValue10 = 0;
    int m_iValue11 = 0;
    double m_dValue12 = 0.0;
    int m_iValue13 = 0;
    StringC m_strValue14;
    StringC m_strValue15;
};

/// What a data-management screen lists: 5 points, 20 scans.
class VELLOR_EXPORT DMSettingsC {
public:
    enum DataKindT { DK_Points = 5, DK_Scans = 20 };

    explicit DMSettingsC(int dataKind = DK_Points, const DMPointFilterSettingC& filter = DMPointFilterSettingC())
        : m_iDataKind(dataKind), m_filter(filter)
    {
    }
    int GetDataKind() const { return m_iDataKind; }
    DMPointFilterSettingC& GetPointFilter() { return m_filter; }
    /// True unless the screen made them itself.
    bool GetSettingsMadeByAppl() const { return m_bMadeByAppl; }
    void SetSettingsMadeByAppl(bool on) { m_bMadeByAppl = on; }

private:
    int m_iDataKind;
    DMPointFilterSettingC m_filter;
    bool m_bMadeByAppl = true;
};

/// Kind 6: exactly the points with these record ids, up to the first 0, in their order.
class VELLOR_EXPORT FilterSettingC {
public:
    FilterSettingC(int kind, const unsigned* ids);
    int GetKind() const { return m_iKind; }
    const std::vector<unsigned>& GetIds() const { return m_ids; }

private:
    int m_iKind;
    std::vector<unsigned> m_ids;
};

}  // namespace ABL
