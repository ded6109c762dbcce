#pragma once

#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

#include <span>

namespace ODM {
class DbCodeDescriptorRefC;
class DbDatabaseC;
}  // namespace ODM

namespace VLR {

struct SitePointT {
    const char* m_szId;
    double m_dEast, m_dNorth, m_dHeight;
    const char* m_szCode;  ///< null: none
};

/// A point code of the job; made when it is missing.
ODM::DbCodeDescriptorRefC GetCode(ODM::DbDatabaseC* job, const StringC& name);
/// Stored as known points, with their codes.
void AddPoints(ODM::DbDatabaseC* job, std::span<const SitePointT> points);
/// The grid of the sample site: transverse Mercator with its origin on the site, so that grid lengths are those on the
/// ground. All jobs of the site have it under the same name.
void AddSiteGrid(ODM::DbDatabaseC* job);

}  // namespace VLR
