/*
 * Builds the export of a job's points in memory and hands it over for writing in one call at the
 * end. The layout is read first, so a bad format file stops the export before the job is queried.
 * The filter and the coordinate system stay set for later exports, while the count and the error
 * text are cleared at the start of each one.
 */
#include "FMT_FormatExport.h"

#include "ABL_CoordinateSystem.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "FMT_Layout.h"
#include "FMT_PointText.h"
#include "GUI_Format.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_LevelledStation.h"

namespace FMT {

int FormatExportC::SetPointsFilter(const std::shared_ptr<ODM::DbTechnicalPointFilterListC>& filter)
{
    m_pFilter = filter;
    return PRF_OK;
}

int FormatExportC::SetCoordSys(const ODM::DbTransformationSetC& system)
{
    m_system.reset();
    // A null system counts as none: one set earlier is dropped, and coordinates are written as
    // stored again.
    if (!system.IsNull()) {
        m_system = system;
    }
    return PRF_OK;
}

int FormatExportC::Fail(int result, const StringC& error)
{
    API::Log(nullptr, 6, "Export of points: %s", error);
    m_strError = error;
    return result;
}

int FormatExportC::Export(ODM::DbDatabaseC* job, const StringC& outputPath, const StringC& formatPath,
                          const std::shared_ptr<ODM::DbTechnicalPointSortCriterionC>& selection,
                          const ProgressT& progress)
{
    constexpr int pointsPerReport = 1000;
    m_iCount = 0;
    m_strError = StringC();
    LayoutC layout;
    StringC error;
    if (!VERIFY(job != nullptr)) {
        return PRF_Failed;
    }
    if (!layout.Load(formatPath, error)) {
        return Fail(PRF_Failed, error);
    }

    std::string output = layout.GetBeginning();
    int count = 0;
    // The job is read in here, before the output file is touched, so a database error costs
    // nothing but the text gathered so far.
    try {
        const std::optional<CVT::ConverterC> converter =
            m_system ? std::optional<CVT::ConverterC>(ABL::ReadCoordinateSystem(*m_system)) : std::nullopt;
        const auto order = selection != nullptr ? *selection : ODM::DbTechnicalPointSortCriterionC();
        // Gathered once for the whole job, because the loop looks up each point's id in it.
        const std::unordered_set<unsigned> inner = ODM::FindInnerLevelling(job);
        auto hit = ODM::DbTechnicalPointExtentC(job).Query(m_pFilter.get(), order);
        for (; !hit.IsAtEnd(); hit.Next()) {
            const ODM::DbTechnicalPointRefC point = hit.Get();
            if ((point.GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0 ||
                inner.contains(point.GetUniqueId())) {
                continue;
            }
            AppendPoint(output, layout, *point, converter ? &*converter : nullptr);
            // Skipped points do not count. Progress is asked after 1000, 2000 and so on, and a
            // cancel leaves before the file is written and before m_iCount is set.
            if (++count % pointsPerReport == 0 && progress && !progress(count)) {
                return PRF_Cancelled;
            }
        }
    } catch (const ODM::DbErrorC& failure) {
        return Fail(PRF_Failed, StringC(failure.what()));
    }
    if (!API::WriteWholeFile(outputPath, output)) {
        return Fail(PRF_NoMemory, GUI::FormatText(0, HT_ExportFailed, outputPath));
    }
    m_iCount = count;
    return PRF_OK;
}

}  // namespace FMT
