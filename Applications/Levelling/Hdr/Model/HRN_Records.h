#pragma once

#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>

/// What levelling keeps in the job. A line is an application record of type 16007 with the fields of
/// DbApplSettingsAccessorC; its point results, one for each sight, and their measurements have the others.
/// A field that was never written reads as nothing, as an empty text or as 0.
namespace HRN::ACS {

class GenDbAccessorC : public ODM::DbGenericResultAccessorC {
public:
    /// A record without fields gets its defaults, and the answer is true.
    bool Attach(const ODM::DbObjectC& record);

protected:
    void SetDouble(const char* key, double value) { SetValue(key, value); }
    std::optional<double> GetDouble(const char* key) const;
};

/// The line.
class DbApplSettingsAccessorC : public GenDbAccessorC {
public:
    const char* GetAccessorName() const override { return "HeightrunApplSettings"; }
    void InitDefaults() override;

    StringC GetLineId() const { return GetTextValue(ODM::DbApplicationC::LINE_NAME); }
    void SetLineId(const StringC& id) { SetValue(ODM::DbApplicationC::LINE_NAME, id); }
    StringC GetDescription() const { return GetTextValue("_Description"); }
    void SetDescription(const StringC& text) { SetValue("_Description", text); }
    StringC GetOperator() const { return GetTextValue("_Operator"); }
    void SetOperator(const StringC& name) { SetValue("_Operator", name); }

    /// "Open", "Ended", "Closed" or "Adjusted".
    void SetStatus(const StringC& status) { SetValue("_Status", status); }
    bool IsEnded() const { return HasStatus(L"Ended"); }
    bool IsClosed() const { return HasStatus(L"Closed"); }
    bool IsAdjusted() const { return HasStatus(L"Adjusted"); }

    // Sums over the stations with a foresight, metres.
    std::optional<double> GetTotalDistance() const { return GetDouble("_TotalDistance"); }
    void SetTotalDistance(double metres) { SetDouble("_TotalDistance", metres); }
    std::optional<double> GetDistanceBalance() const { return GetDouble("_DistanceBalance"); }
    void SetDistanceBalance(double metres) { SetDouble("_DistanceBalance", metres); }
    std::optional<double> GetTotalHeight() const { return GetDouble("_TotalHeight"); }
    void SetTotalHeight(double metres) { SetDouble("_TotalHeight", metres); }

    void SetMeasCompleted(bool completed) { SetValue("_MeasCompleted", completed); }
    ODM::DbTechnicalPointRefC GetFirstBacksight() const { return GetPointValue(ODM::DbApplicationC::LINE_START); }
    void SetFirstBacksight(const ODM::DbTechnicalPointRefC& point) { SetValue(ODM::DbApplicationC::LINE_START, point); }
    /// Of the station that is being measured; empty without any.
    StringC GetOpenSights() const { return GetTextValue(OPEN_SIGHTS); }
    void SetOpenSights(const StringC& sights);

private:
    static constexpr char OPEN_SIGHTS[] = "_OpenSights";

    bool HasStatus(const wchar_t* status) const { return GetTextValue("_Status") == StringC(status); }
};

/// The face-one measurement of a sight, for both faces.
class DbMeasurementResultsAccessorC : public GenDbAccessorC {
public:
    const char* GetAccessorName() const override { return "DbMeasurementResultsAccessorC"; }
    void InitDefaults() override;

    void SetHeightDiffAvg(double metres) { SetDouble("_HeightDiffAvg", metres); }
    void SetHzDistanceAvg(double metres) { SetDouble("_HzDistanceAvg", metres); }
    void SetStatisticsUsed(bool used) { SetValue("_StatisticsUsed", used); }
    unsigned GetF2MeasId() const { return static_cast<unsigned>(GetIntegerValue("_F2MeasId")); }  ///< 0 for none
    void SetF2MeasId(unsigned id) { SetValue("_F2MeasId", static_cast<int>(id)); }
    void SetSetNumber(short number) { SetValue("_SetNumber", number); }
};

/// One sight. What belongs to the station stands with its backsight.
class DbPointResultAccessorC : public GenDbAccessorC {
public:
    static constexpr int MEASUREMENT_COUNT = 20;

    const char* GetAccessorName() const override { return "DbPointResultAccessorC"; }
    void InitDefaults() override;

    std::optional<int> GetNumberOfSets() const;
    void SetNumberOfSets(short count) { SetValue("_NumberOfSets", count); }
    /// Reflector height minus the height of the reflector above the tilting axis: added to the backsight's elevation it
    /// gives the instrument's, taken from the instrument's it gives that of a foresight.
    std::optional<double> GetHeightDiffAvg() const { return GetDouble("_HeightDiffAvg"); }
    void SetHeightDiffAvg(double metres) { SetDouble("_HeightDiffAvg", metres); }
    void SetHzDistanceAvg(double metres) { SetDouble("_HzDistanceAvg", metres); }

    // Of the line up to this station, with it.
    std::optional<double> GetDistanceBalance() const { return GetDouble("_DistanceBalance"); }
    void SetDistanceBalance(double metres) { SetDouble("_DistanceBalance", metres); }
    std::optional<double> GetTotalDistance() const { return GetDouble("_TotalDistance"); }
    void SetTotalDistance(double metres) { SetDouble("_TotalDistance", metres); }

    // Of the station; nothing before its foresight is stored, but for the elevation.
    std::optional<double> GetStnDistance() const { return GetDouble("_StnDistance"); }
    void SetStnDistance(double metres) { SetDouble("_StnDistance", metres); }
    std::optional<double> GetStnDistBalance() const { return GetDouble("_StnDistBalance"); }
    void SetStnDistBalance(double metres) { SetDouble("_StnDistBalance", metres); }
    std::optional<double> GetStnDeltaHeight() const { return GetDouble("_StnDeltaHeight"); }
    void SetStnDeltaHeight(double metres) { SetDouble("_StnDeltaHeight", metres); }
    std::optional<double> GetInstrElevation() const { return GetDouble("_InstrElevation"); }
    void SetInstrElevation(double metres) { SetDouble("_InstrElevation", metres); }

    // Ids of face-one measurement records; 0 for none.
    unsigned GetF1MeasId(int index) const;
    void SetF1MeasId(int index, unsigned id);
};

}  // namespace HRN::ACS
