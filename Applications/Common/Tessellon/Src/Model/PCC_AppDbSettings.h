#pragma once

#include "API_String.h"
#include "ODM_DbApplication.h"

#include <initializer_list>
#include <utility>
#include <vector>

namespace PCC {

/// What the application keeps in a job: the points that the screens for primitives used last, and the chosen scans.
/// Points and scans are ids of the job's records, 0 for none.
class AppDbSettings {
public:
    /// Finds the record of the current measurement job, or makes one. Without a record nothing is saved or loaded.
    bool Open();

    // Loading is true when no point is missing; a length that was never saved reads as 1.
    void SavePlaneHz(unsigned point);
    bool LoadPlaneHz(unsigned& point) const;
    void SavePlaneVt(unsigned point1, unsigned point2);
    bool LoadPlaneVt(unsigned& point1, unsigned& point2) const;
    void SavePlane(unsigned point1, unsigned point2, unsigned point3);
    bool LoadPlane(unsigned& point1, unsigned& point2, unsigned& point3) const;
    void SaveCylinder(unsigned point1, unsigned point2, double radius);
    bool LoadCylinder(unsigned& point1, unsigned& point2, double& radius) const;
    void SaveCone(unsigned pointA, unsigned pointB, double radiusA, double radiusB);
    bool LoadCone(unsigned& pointA, unsigned& pointB, double& radiusA, double& radiusB) const;
    void SaveAxis(unsigned pointA, unsigned pointB);
    bool LoadAxis(unsigned& pointA, unsigned& pointB) const;

    /// All that follows.
    bool SaveScanSelection();

    std::vector<unsigned> m_ReferenceScanIds;
    std::vector<unsigned> m_CloudScanIds;
    StringC m_strCloudReference;  ///< what those were compared with

private:
    template <class T>
    using ValuesT = std::initializer_list<std::pair<const char*, T>>;

    void Save(ValuesT<unsigned> points, ValuesT<double> lengths = {});
    bool Load(ValuesT<unsigned*> points, ValuesT<double*> lengths = {}) const;
    template <class WorkT>
    bool Write(WorkT work);

    ODM::DbApplicationRefC m_ApplicationRef;
};

}  // namespace PCC
