#include "VLR_SampleJob.h"

#include "API_File.h"
#include "API_SyncFolder.h"
#include "CPI_Sensor.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransaction.h"
#include "RCL_SampleDesign.h"
#include "VLR_SampleCodes.h"
#include "VLR_SampleDesign.h"
#include "VLR_SampleFiles.h"
#include "VLR_SampleLevels.h"
#include "VLR_SampleScans.h"
#include "VLR_SampleSets.h"
#include "VLR_SampleSite.h"
#include "VLR_SampleTerrain.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace VLR {
namespace {

// A building with its corner at 1030 / 1020, turned by 10 gon, and control points around it.
constexpr SitePointT points[] = {
    {"S1", 1000.000, 1000.000, 100.000, "STATION"}, {"S2", 1055.250, 990.120, 100.840, "STATION"},
    {"T1", 1040.000, 1012.000, 101.200, "TARGET"},  {"T2", 985.000, 1051.000, 103.400, "TARGET"},
    {"T3", 962.000, 974.000, 99.100, "TARGET"},     {"B1", 1030.000, 1020.000, 100.500, "CORNER"},
    {"B2", 1049.754, 1023.129, 100.500, "CORNER"},  {"B3", 1047.407, 1037.944, 100.500, "CORNER"},
    {"B4", 1027.653, 1034.815, 100.500, "CORNER"},  {"R1", 1000.000, 1000.000, 130.000, "TARGET"},
};

void AddCodes(ODM::DbDatabaseC* job)
{
    using ODM::DbCodeAttributeDescriptorC;
    const auto group = ODM::DbCodeGroupC::Create(job, L"Site");
    for (const wchar_t* name : {L"STATION", L"TARGET", L"CORNER", L"EVENT"}) {
        ODM::DbCodeDescriptorC::Create(job, name, group);
    }
    const auto tree = ODM::DbCodeDescriptorC::Create(job, L"TREE", group);
    tree->SetDescription(L"Single tree");
    const auto kind = DbCodeAttributeDescriptorC::Create(tree, L"Kind", API::VT_WString);
    kind->SetChoices({ODM::DbVariantC(L"Oak"), ODM::DbVariantC(L"Beech"), ODM::DbVariantC(L"Pine")});
    kind->SetStatus(DbCodeAttributeDescriptorC::CAS_HasChoiceList | DbCodeAttributeDescriptorC::CAS_Mandatory, 0);
    const auto diameter = DbCodeAttributeDescriptorC::Create(tree, L"Diameter", API::VT_Real);
    diameter->SetMinimum(ODM::DbVariantC(0.05));
    diameter->SetMaximum(ODM::DbVariantC(3.0));
    diameter->SetStatus(DbCodeAttributeDescriptorC::CAS_HasRange, 0);
}

void AddBuilding(ODM::DbDatabaseC* job)
{
    GMP::RefCountPtrC<GMP::Polyline3DC> outline(new GMP::Polyline3DC);
    const SitePointT* const corner = std::ranges::find(points, std::string_view("B1"), &SitePointT::m_szId);
    for (int i = 0; i < 4; ++i) {
        const SitePointT& from = corner[i];
        const SitePointT& to = corner[(i + 1) % 4];
        outline->AddSegment(
            GMP::LineC({from.m_dEast, from.m_dNorth, from.m_dHeight}, {to.m_dEast, to.m_dNorth, to.m_dHeight}));
    }
    ODM::DbFeatureC::Create(job, L"Building", outline);
}

constexpr double WALL_HEIGHT = 6.0;
constexpr char UNFINISHED[] = ".unfinished";  ///< the folder in which a job is made

std::array<CornerT, 4> GetCorners()
{
    const SitePointT* const first = std::ranges::find(points, std::string_view("B1"), &SitePointT::m_szId);
    std::array<CornerT, 4> corners;
    std::transform(first, first + 4, corners.begin(), [](const SitePointT& point) {
        return CornerT{point.m_dEast, point.m_dNorth, point.m_dHeight};
    });
    return corners;
}

void FillSite(ODM::DbDatabaseC* job, const std::filesystem::path& jobsFolder)
{
    job->GetJob()->SetComment(L"A small site to try the applications on");
    AddCodes(job);
    AddSiteGrid(job);
    AddPoints(job, points);
    AddBuilding(job);
    AddSampleScans(job, jobsFolder);
}

/// Leaves what is there already.
void MoveFiles(const std::filesystem::path& from, const std::filesystem::path& to)
{
    std::filesystem::create_directories(to);
    for (const auto& entry : std::filesystem::directory_iterator(from)) {
        const std::filesystem::path target = to / entry.path().filename();
        if (entry.is_directory()) {
            MoveFiles(entry.path(), target);
        } else if (!std::filesystem::exists(target)) {
            std::filesystem::rename(entry.path(), target);
        }
    }
}

/// A job of this name is the surveyor's, with or without points. So are the scans and reports in a folder that has lost
/// its job: the new one comes to them.
void MakeJob(const std::filesystem::path& jobsFolder, const std::string& name, ODM::DbJobC::SubKindT kind,
             const std::function<void(ODM::DbDatabaseC*)>& fill)
{
    const std::filesystem::path target = jobsFolder / name;
    const std::string file = name + ".job";
    if (std::filesystem::exists(target / file)) {
        return;
    }
    const std::filesystem::path unfinished = jobsFolder / UNFINISHED;
    std::filesystem::remove_all(unfinished);
    std::filesystem::create_directory(unfinished);
    {
        const auto job =
            ODM::DbDatabaseC::Create(StringC(unfinished.string()), ODM::DbDatabaseInfoC{StringC(name), kind});
        ODM::DbTransactionC transaction;
        transaction.Begin();
        fill(job.get());
        transaction.Commit();
    }
    const int folder = open(jobsFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    syncfs(folder);
    close(folder);
    // The job's own file comes last, for it says that all is there.
    std::filesystem::rename(unfinished / name / file, unfinished / file);
    std::filesystem::remove(target / (file + "-wal"));  // of the lost job
    MoveFiles(unfinished / name, target);
    std::filesystem::rename(unfinished / file, target / file);
    API::SyncFolder(target);
    API::SyncFolder(jobsFolder);
}

/// What came to the sample job later. A surveyor who deletes it does not get it back, and what he stored stays.
void AddPieces(ODM::DbDatabaseC* job)
{
    constexpr const char* key = "SamplePieces";
    constexpr int pieces = 2;
    const auto record = job->GetJob();
    ODM::DbVariantC field;
    const int present = record->GetGenericResult()->GetField(key, field) ? field.GetIntVal() : 0;
    if (present >= pieces) {
        return;
    }
    ODM::DbTransactionC transaction;
    transaction.Begin();
    if (present < 1) {
        AddInventoryCodes(job);
        AddMonitoringSets(job);
    }
    AddExcavationScan(job);
    record->GetGenericResult()->SetField(key, pieces);
    transaction.Commit();
}

/// A file without content is what a power failure has left of it.
void MakeFile(const std::filesystem::path& file, const std::string& content)
{
    std::error_code missing;
    if (const auto size = std::filesystem::file_size(file, missing); missing || size == 0) {
        API::WriteWholeFile(StringC(file.string()), content);
    }
}

/// Whatever lies in a folder and in those below it.
void CopyFiles(const std::filesystem::path& from, const std::filesystem::path& to)
{
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(from, missing)) {
        const std::filesystem::path target = to / std::filesystem::relative(entry.path(), from);
        if (entry.is_directory()) {
            std::filesystem::create_directories(target);
        } else {
            std::ifstream file(entry.path(), std::ios::binary);
            MakeFile(target, {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()});
        }
    }
}

}  // namespace

void MakeSampleJobs(const std::filesystem::path& jobsFolder)
{
    // A second program that starts meanwhile waits, and finds everything.
    const int folder = open(jobsFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const std::shared_ptr<void> unlock(nullptr, [folder](void*) { close(folder); });
    flock(folder, LOCK_EX);

    // Both pass the sample site, so that one map shows them beside its points.
    MakeJob(jobsFolder, ROAD_JOB, ODM::DbJobC::SK_Road,
            [](ODM::DbDatabaseC* job) { RCL::CreateSampleRoad(job, 900.0, 800.0, 94.0); });
    MakeJob(jobsFolder, TUNNEL_JOB, ODM::DbJobC::SK_Tunnel,
            [](ODM::DbDatabaseC* job) { RCL::CreateSampleTunnel(job, 900.0, 950.0); });
    MakeJob(jobsFolder, TERRAIN_JOB, ODM::DbJobC::SK_Survey, FillTerrain);
    MakeJob(jobsFolder, SAMPLE_JOB, ODM::DbJobC::SK_Survey,
            [&jobsFolder](ODM::DbDatabaseC* job) { FillSite(job, jobsFolder); });
    MakeJob(jobsFolder, DESIGN_JOB, ODM::DbJobC::SK_Survey, FillDesign);
    MakeJob(jobsFolder, UTM_JOB, ODM::DbJobC::SK_Survey, FillUtm);
    MakeJob(jobsFolder, LEVELS_JOB, ODM::DbJobC::SK_Survey, FillLevels);
    std::filesystem::remove_all(jobsFolder / UNFINISHED);  // also where an earlier start ended just before this
    AddPieces(ODM::DbDatabaseC::Open(StringC(jobsFolder.string()), ODM::DbDatabaseInfoC{StringC(SAMPLE_JOB)}).get());

    // The building as it was designed: a model beside the job, the south front as a drawing among the user's files.
    const auto corners = GetCorners();
    MakeFile(jobsFolder / SAMPLE_JOB / "Building.ifc", MakeBuildingModel(corners, WALL_HEIGHT));
    StringC data;
    if (CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftUserAscii, data) == CPI::RC_OK) {
        const std::filesystem::path folder = data.ToUtf8();
        MakeFile(folder / "South front.dxf", MakeWallDrawing(corners[0], corners[1], WALL_HEIGHT));
        CopyFiles(API::GetResourceFolder() / "resources/program/sample", folder);
    }
}

}  // namespace VLR
