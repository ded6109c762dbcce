/*
 * Connects the surface code to the host's 3D calculation and loads scan files into point clouds. A
 * scan is read block by block into a buffer that is appended to the current cloud, and the
 * finished clouds reach the caller only at the end. The dialog receives the progress of a running
 * calculation and passes a cancel back to it.
 */
#include "PCC_VellorSolid.h"

#include "ABL_Business.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_Memory.h"
#include "CPI_Result.h"
#include "PCC_ProgressCounter.h"
#include "SIO_SdbReader.h"
#include "SUR_VellorTerrainBusiness.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

double ToMebibytes(std::size_t bytes)
{
    // The shift drops what is below one KiB: 1,572,864 bytes become 1536, then 1.5.
    return static_cast<double>(bytes >> 10) / 1024.0;
}

/// Colours and intensities of a scan are of no use here.
class Point3dModifierC : public SIO::SdbPointModifierI {
public:
    // Writes through m_pPoint unchecked, so it must point to an element before the first call.
    void SetPosition(double& x, double& y, double& z) override { *m_pPoint = {x, y, z}; }

    C3D::Point3DT* m_pPoint = nullptr;
};

}  // namespace

SurfaceBusiness::SurfaceBusiness()
    : m_VellorTerrainBusiness(
          std::dynamic_pointer_cast<SUR::VellorTerrainBusinessC>(ABL::CreateBusiness(SUR::VellorTerrainBusinessC::ID)))
{
}

C3D::CalculationI* SurfaceBusiness::GetC3D() const
{
    return VERIFY(m_VellorTerrainBusiness != nullptr) ? m_VellorTerrainBusiness->GetC3D() : nullptr;
}

void SurfaceBusiness::LogMemory() const
{
    const C3D::CalculationI* c3D = GetC3D();
    if (c3D == nullptr) {
        return;
    }
    API::Log(CHANNEL, 4, " allocated memory: %.2f MiB", ToMebibytes(C3D::GetAllocatedMemory()));
    API::Log(CHANNEL, 4, "             peak: %.2f MiB", ToMebibytes(c3D->GetPeakMemory()));
}

bool ReadScanClouds(const StringC& path, std::vector<std::shared_ptr<C3D::CloudC>>& clouds, ProgressCounter* progress)
{
    constexpr unsigned blockSize = 10000;
    // The limit is tested before a read, not after it. As 580,000 is 58 blocks of 10,000, full
    // blocks end exactly on it; another block size could overshoot.
    constexpr unsigned cloudSize = 580000;

    SIO::SdbReaderC reader;
    const int res = reader.Open(path, 1);
    if (res != CPI::RC_OK) {
        API::Log(CHANNEL, 6, "Fail opening file '%S'. Result: %d", path, res);
    }
    if (!VERIFY(res == CPI::RC_OK)) {
        return false;
    }

    SIO::SdbChunkIteratorC place(blockSize);
    std::vector<C3D::Point3DT> points;
    SIO::VectorBasedPointIteratorC<C3D::Point3DT, Point3dModifierC> target(points);
    // Kept apart from the caller's list until the last read, so that each early return leaves that
    // list as it was.
    std::vector<std::shared_ptr<C3D::CloudC>> found;
    while (place.HasMore()) {
        auto cloud = std::make_shared<C3D::CloudC>();
        while (place.HasMore() && cloud->GetPointCount() < cloudSize) {
            unsigned read = 0;
            if (!VERIFY(CPI::RC_OK == reader.ReadPoints(place, target, read))) {
                return false;
            }
            cloud->Append(points);
            if (progress != nullptr && !progress->Advance(points.size())) {
                return false;
            }
            place.Next();
            target.Reset();
        }
        if (cloud->GetPointCount() > 0) {
            found.push_back(std::move(cloud));
        }
    }
    clouds.insert(clouds.end(), found.begin(), found.end());
    return true;
}

ProgressDialogC3D::ProgressDialogC3D(const StringC& title)
{
    SetTitle(title);
    Show();
}

void ProgressDialogC3D::Progress(float fraction)
{
    SetProgress(fraction * 100.0F);
    // A cancel is noticed only here, so it takes effect at the next progress report.
    if (IsCancelled()) {
        RequestInterruption();
    }
}

}  // namespace PCC
