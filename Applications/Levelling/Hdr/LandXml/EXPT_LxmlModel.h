#pragma once

#include "EXPT_XmlText.h"
#include "GMAT_Length.h"
#include "GUIEx_ProgressManager.h"
#include "HRN_Sights.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "SDI_Version.h"

#include <optional>
#include <set>
#include <string>
#include <unordered_map>

namespace ODM {
class DbDatabaseC;
}

namespace EXPT {

/// Units and parts of a LandXML file.
struct LxmlConfigModelC {
    enum VersionT { LandXml10, LandXml11, LandXml12 };
    enum AngularUnitT { AU_Gon, AU_Sexagesimal, AU_Degrees, AU_Radians };
    enum TemperatureUnitT { TU_Celsius, TU_Fahrenheit, TU_Kelvin };
    enum PressureUnitT { PU_HectoPascal, PU_Millibar, PU_MmHg, PU_MillimetreHg, PU_InchHg };

    /// As the user reads lengths and angles.
    void ApplyHostUnits();

    VersionT version = LandXml12;
    GMAT::LengthUnitT linearUnit = GMAT::LU_Metre;
    AngularUnitT angularUnit = AU_Degrees;
    AngularUnitT latLongUnit = AU_Degrees;
    TemperatureUnitT temperatureUnit = TU_Celsius;
    PressureUnitT pressureUnit = PU_HectoPascal;
    StringC stylesheet;  ///< address, or empty

    bool points = true;
    bool survey = true;
    bool elevations = true;
    /// What LandXML has no elements for stands in the maker's block of version 1.2. Without it, in Feature elements.
    bool makerBlock = true;
    /// Codes and annotations of points and lines among these Feature elements.
    bool codeFeatures = false;
    /// Features stand at the end of a group of points: with them each point has a group of its own.
    bool HasPointGroups() const { return !makerBlock && codeFeatures; }
};

/// A job point, read once for all the places that name it.
struct PointDataC {
    StringC m_strPointId;
    StringC m_strReference;  ///< for all records but the first of a point id with the record's number: "TP1@17"
    SDI::PositionC m_stored;
    /// In the job's grid, or a height alone. Nothing without coordinates of its own, and outside the coordinate system.
    std::optional<SDI::PositionC> m_grid;
    int m_iCoordinateClass = 0;
    bool m_bSchematic = false;  ///< a levelled station: nobody ever stood where it lies in the grid
    bool m_bDeleted = false;
    double m_dTimeStamp = 0.0;
    ODM::DbCodeInstanceRefC m_code;
};

/// What is exported, and the document that comes of it.
class LxmlModelC {
public:
    /// @param progress of a sight or point at each step; may be null
    LxmlModelC(ODM::DbDatabaseC* job, const SDI::VersionC& version, GUIEx::ProgressI* progress = nullptr);

    LxmlConfigModelC& GetLxmlConfigModel() { return m_config; }
    const LxmlConfigModelC& GetLxmlConfigModel() const { return m_config; }
    ODM::DbDatabaseC* GetJobDataBase() const { return m_pJob; }
    const SDI::VersionC& GetVersion() const { return m_version; }
    XmlTextC& GetXml() { return m_xml; }
    /// When it says stop, what was written so far is of no use to anybody.
    GUIEx::ProgressManager& GetProgress() { return m_progress; }

    // Each point counts once, and they are written in the order of storing.
    void AddPointId(unsigned id) { m_points.insert(id); }
    const std::set<unsigned>& GetPointIds() const { return m_points; }
    struct LineT {
        ODM::DbApplicationRefC m_record;
        std::vector<HRN::SightT> m_sights;
    };
    void AddLine(const ODM::DbApplicationRefC& line, std::vector<HRN::SightT> sights)
    {
        m_lines.push_back({line, std::move(sights)});
    }
    const std::vector<LineT>& GetLines() const { return m_lines; }

    int GetCount() const { return m_iCount; }  ///< points written
    void CountPoint() { ++m_iCount; }

    const PointDataC& GetPoint(const ODM::DbTechnicalPointRefC& record);

private:
    ODM::DbDatabaseC* m_pJob;
    SDI::VersionC m_version;
    LxmlConfigModelC m_config;
    XmlTextC m_xml;
    GUIEx::ProgressManager m_progress;
    std::set<unsigned> m_points;
    std::vector<LineT> m_lines;
    std::unordered_map<unsigned, PointDataC> m_pointData;
    std::unordered_map<std::string, unsigned> m_firstRecords;  ///< of each point id
    int m_iCount = 0;
};

}  // namespace EXPT
