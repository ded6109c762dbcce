/*
 * Provides a fixture with a set of three positions and the helpers to fill a job with measurements
 * of them. A test first calls Store, then StartRun, then Measure as often as it needs, because the
 * later steps use the application that the set refers to. After that it hands the set to the model
 * and calculates. The progress object lets a test cancel long work at a chosen point.
 */
#pragma once

#include "FWT_Accessors.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_ResultsModel.h"
#include "GMAT_DateTime.h"
#include "GUIEx_Progress.h"
#include "ODM_DbAbstractPoint.h"
#include "SDI_Position.h"
#include "TST_Screen.h"

/// A job in which a set was measured: rounds and how far each target had moved are the tests'.
class MeasuredSet : public TST::ScreenTestC {
protected:
    // Times count in days, and a day has 1440 minutes.
    static constexpr double MINUTE = 1.0 / 1440.0;

    /// Cancelled after so many questions.
    struct ProgressT final : GUIEx::ProgressI {
        void SetProgress(float) override {}
        // The count drops with each question: a patience of 2 answers no twice and yes from the
        // third time on, and 0 cancels at once.
        bool IsCanceled() override { return m_iPatience-- <= 0; }
        int m_iPatience = 1 << 30;
    };

    MeasuredSet()
    {
        m_set->SetName("Dam");
        AddPosition("P10", 1050.0, 2000.0);
        AddPosition("P2", 1000.0, 1950.0);
        AddPosition("P3", 950.0, 2000.0);
    }

    void AddPosition(const char* name, double easting, double northing)
    {
        const auto position = FWT::Position::Create();
        position->SetName(name);
        position->SetReflectorName("ROUND");
        // Coordinates are given with the northing first, although the parameters start with the
        // easting.
        position->SetCoordinates({northing, easting, 100.0});
        m_set->GetCollection()->Add(position);
    }
    FWT::PositionPtrT Find(const char* name) const { return m_set->GetCollection()->Find(name); }

    void Store(double created)
    {
        FWT::MonitoringModel model;
        model.SaveSet(m_set, FWT::DB_APPL_MONITORING_SET);
        // Set after saving, so that the chosen time is the one that remains on the set's
        // application.
        m_set->m_refApplication->SetCreationTime(created);
    }

    static ODM::DbApplicationRefC StartRun(const FWT::PositionSet& set, double time)
    {
        const auto run = ODM::DbApplicationC::Create(GetJob(), "TM_Measurements", 2, 15030);
        FWT::DbMonitoringMeasSettingAccessor setting;
        setting.Attach(*run);
        // The run is tied to its set by this id alone, so the set must be stored before.
        setting.SetSetUniqueId(static_cast<int>(set.m_refApplication.GetUniqueId()));
        run->SetCreationTime(time);
        run->SetTimeStamp(time);
        return run;
    }

    /// Millimetres east, north and up.
    ODM::DbTechnicalPointRefC Measure(const ODM::DbApplicationRefC& run, const char* name, double time, double e,
                                      double n = 0.0, double h = 0.0)
    {
        SDI::PositionC place;
        place.SetCoordinateClass(SDI::PositionC::CC_Measured);
        place.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        const auto nominal = Find(name)->GetCoordinates();
        // The shifts are added to the nominal place in metres: P2 with 3, 4 and 12 comes to
        // northing 1950.004, easting 1000.003 and height 100.012. An unknown name would fail at
        // Find above.
        place.SetCoordinates(
            {nominal.GetNorthing() + n / 1000.0, nominal.GetEasting() + e / 1000.0, nominal.GetHeight() + h / 1000.0});
        const auto id = ODM::DbAbstractPointC::Find(GetJob(), name);
        const auto point = ODM::DbTechnicalPointC::Create(GetJob(), id, place, run);
        point->SetTimeStamp(time);
        // The maximum keeps the run's end in place when a test measures an earlier time after a
        // later one.
        run->SetTimeStamp(std::max(run->GetTimeStamp(), time));
        FWT::DbMonitoringMeasResultAccessor measured;
        measured.Attach(*m_set->m_refApplication);
        measured.SetLastMeas(time);
        measured.SetSetCount(1);
        return point;
    }

    void SetRange(double start, double end)
    {
        // Date and time are separate items of the model, yet both get the full value.
        for (const auto& [item, time] :
             {std::pair(FWT::ResultsModel::MI_StartDate, start), std::pair(FWT::ResultsModel::MI_StartTime, start),
              std::pair(FWT::ResultsModel::MI_EndDate, end), std::pair(FWT::ResultsModel::MI_EndTime, end)}) {
            m_model->SetItemVal(item, time);
        }
    }
    double GetValue(int item) const
    {
        // A caller sees UNDEFINED when the model leaves the value untouched.
        double value = GMP::UNDEFINED;
        m_model->GetItemVal(item, value);
        return value;
    }
    std::string GetNames() const
    {
        std::string names;
        // Each name is followed by a space, the last one too, as in "P2 P3 ".
        for (const FWT::PositionResults& result : m_model->Results()) {
            names += result.DesignPos->GetName().ToUtf8() + " ";
        }
        return names;
    }

    std::shared_ptr<FWT::MonitoringSet> m_set = FWT::MonitoringSet::Create();
    std::unique_ptr<FWT::ResultsModel> m_model = std::make_unique<FWT::ResultsModel>();
    ProgressT m_progress;
    const double m_dNoon = GMAT::ComposeDateTime(2026, 5, 4, 12, 0, 0.0);
};
