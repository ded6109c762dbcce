/*
 * Makes the mesh of a surface, either from its clouds or from a file. Both ways run a first step
 * of the 3D calculation, then FinishMesh, and on success end in TakeMesh, which sets the counts,
 * the result and the facing anew. SelectMeshStrategy comes before CreateMesh and works on the
 * caller's parameters, which take effect only through SetMeshingParameters.
 */
#include "API_Assert.h"
#include "API_File.h"
#include "API_Log.h"
#include "API_String.h"
#include "C3D_Calculation.h"
#include "C3D_Cloud.h"
#include "C3D_Surface.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PCC_Surface.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Methods 4 and 5 take every point as a vertex.
constexpr unsigned MOST_POINTS_OF_ALL_POINT_METHODS = 200000;

C3D::FilterSettingsT MakeFilterSettings(C3D::CalculationI& c3D, const MeshingParameters& parameters)
{
    C3D::FilterSettingsT settings;
    // The defaults come first, because they would overwrite the values set below.
    c3D.GetDefaultFilterSettings(settings);
    settings.value1 = 3.0F;
    settings.count = 100;
    settings.value2 = settings.value3 = static_cast<float>(parameters.FilterMinDistanceBetweenPoints);
    return settings;
}

C3D::MeshSettingsT MakeMeshSettings(C3D::CalculationI& c3D, const MeshingParameters& parameters)
{
    const auto tolerance = static_cast<float>(parameters.MeshDeviationError);
    C3D::MeshSettingsT settings;
    c3D.GetDefaultMeshSettings(settings);
    settings.pointLimit = 10.0F;
    settings.tolerance = tolerance;
    settings.mode = 0;
    switch (parameters.MeshMethod) {
        case 2:
            settings.value2 = 1.0F;
            break;
        case 4:
            settings.value1 = -5.0F;
            settings.value2 = -4.0F;
            settings.value4 = 4.0F;
            settings.value5 = -3.0F;
            break;
        case 5:
            settings.pointLimit = MOST_POINTS_OF_ALL_POINT_METHODS;
            [[fallthrough]];
        case 3:
            c3D.GetSecondMeshSettings(settings);
            settings.value2 = 1.0F;
            settings.value4 = 1.0F;
            // GetSecondMeshSettings was handed the same structure, so the tolerance is put in once
            // more after it.
            settings.tolerance = tolerance;
            break;
        default:
            break;
    }
    return settings;
}

StringC GetResultText(C3D::CalculationI& c3D, unsigned result)
{
    std::wstring text;
    return c3D.GetResultText(result, text) ? StringC(text) : StringC();
}

}  // namespace

void Surface::SelectMeshStrategy(bool showMessage, MeshingParameters& parameters) const
{
    constexpr int bestMethodForMany = 3;

    const int method = parameters.MeshMethod;
    // Points that still wait are missing here, so AddImportedPoints should have run before.
    const unsigned count = GetPointCount();
    API::Log(CHANNEL, 3, "Mesh strategy: %d TotalPoints: %u", method, count);
    // Exactly 200,000 points still keep method 4 or 5; with 200,001 it becomes 3.
    if ((method != 4 && method != 5) || count <= MOST_POINTS_OF_ALL_POINT_METHODS) {
        return;
    }
    API::Log(CHANNEL, 4,
             "Point count (%d) exceed the limit to use the NR strategy %d. "
             "Changed to %d.",
             count, method, bestMethodForMany);
    parameters.MeshMethod = bestMethodForMany;
    if (showMessage) {
        GUI::Tell(static_cast<unsigned>(-1),
                  GUI::FormatText(AT_AppId, M_PCC_MESH_STRATEGY_LIMIT_TOK,
                                  StringC(AT_AppId, P_PCC_CFG_MESH_NR_BEST_ALL_PTS_TOK)),
                  GUI::MessageDialogC::MT_Error);
    }
}

bool Surface::CreateMesh(C3D::ProgressStateC* progress)
{
    constexpr unsigned fewestPoints = 3;

    API::Log(CHANNEL, 4, "Creating surface...");
    // A new result reads NotBuilt with no message, which is what the early returns below leave
    // behind.
    m_result = {};
    if (!VERIFY(m_meshInfo.TrianglesCount == 0)) {
        return false;
    }
    // Has to come before the count, which covers finished clouds only.
    AddImportedPoints();
    const unsigned count = GetPointCount();
    if (count < fewestPoints) {
        return false;
    }
    C3D::CalculationI* c3D = m_business.GetC3D();
    if (c3D == nullptr) {
        return false;
    }
    const auto filter = MakeFilterSettings(*c3D, m_parameters);
    const auto settings = MakeMeshSettings(*c3D, m_parameters);
    API::Log(CHANNEL, 4, " MeshMethod: %d", m_parameters.MeshMethod);
    API::Log(CHANNEL, 4, " MeshDeviationError: %f", m_parameters.MeshDeviationError);
    API::Log(CHANNEL, 4, " FilterMinDistanceBetweenPoints: %f", m_parameters.FilterMinDistanceBetweenPoints);
    for (const auto& cloud : m_pSurface->GetClouds()) {
        // Decided by the points of all clouds together, so each cloud gets the same flag. With
        // methods 1, 2 and 4 the limit is 10, and 11 points already clear it.
        cloud->SetFlag(count <= settings.pointLimit);
    }
    m_pSurface->Prepare();
    ForgetMesh();
    API::Log(CHANNEL, 4, " Available points: %d", count);

    c3D->Reset();
    unsigned result = c3D->Mesh(*m_pSurface, settings, filter, progress);
    // FinishMesh needs a successful first step. Its result replaces the first, so a failure of
    // either is handled in the same branch below.
    if (result == C3D::CalculationI::CR_Ok) {
        result = c3D->FinishMesh(*m_pSurface, progress);
    }
    API::Log(CHANNEL, 4, " result: %u", result);
    if (result == C3D::CalculationI::CR_Ok) {
        TakeMesh(*c3D);
        API::Log(CHANNEL, 3, "Points: %d Vertices: %u Triangles: %u", count, m_meshInfo.VerticesCount,
                 m_meshInfo.TrianglesCount);
        m_business.LogMemory();
    } else {
        const StringC message = GetResultText(*c3D, result);
        if (!message.IsEmpty()) {
            API::Log(CHANNEL, 6, " message: %S", message);
        }
        // An interruption arrives here as well and is told from a failure by number or text.
        m_result = ToC3dResult(result, message);
        if (m_result.Code == C3dResult::OutOfMemory) {
            m_business.LogMemory();
        }
        c3D->Reset();
    }
    API::Log(CHANNEL, 4, "Creating surface end");
    // Goes by the triangles and not by the result: a run that ends well but yields none gives
    // false.
    return m_meshInfo.TrianglesCount > 0;
}

bool Surface::CreateMeshFromFile(C3D::ProgressStateC* progress, const StringC& path, int fileKind)
{
    // In the order of FileKindT, whose first value is 1: FK_Msh is 2 and takes the second entry,
    // 4. A new kind needs its entry at the same place.
    constexpr int formats[] = {C3D::CalculationI::MF_Stl, 4, C3D::CalculationI::MF_Dxf};

    ResetMeshInfo();
    ForgetMesh();
    C3D::CalculationI* c3D = m_business.GetC3D();
    // The kind is checked before it serves as an index into the formats.
    if (c3D == nullptr || !VERIFY(fileKind >= FK_Stl && fileKind <= FK_Dxf)) {
        return false;
    }
    unsigned errors = 0;
    unsigned result =
        c3D->ImportMesh(formats[fileKind - FK_Stl], API::ToSystemPath(path).c_str(), *m_pSurface, errors, progress);
    if (result == C3D::CalculationI::CR_Ok) {
        result = c3D->FinishMesh(*m_pSurface, progress);
    }
    if (result != C3D::CalculationI::CR_Ok) {
        API::Log(CHANNEL, 6, "Result: %d Err: %S", result, GetResultText(*c3D, result));
        m_result = {C3dResult::Failed, L"Plexmold error"};
        return false;
    }
    // Errors counted during the import are only logged; the mesh is taken as long as the result is
    // CR_Ok.
    API::Log(CHANNEL, 3, " Errors: %d", errors);
    TakeMesh(*c3D);
    return true;
}

void Surface::TakeMesh(C3D::CalculationI& c3D)
{
    m_meshInfo = {};
    // Each new mesh starts with the side that its triangles face, so FaceUp has to be called again
    // for a terrain.
    m_bTurned = false;
    // From here on the vertices are counted, no longer the points; WriteXml compares the two.
    VERIFY(m_pSurface->getNumberVertices(m_meshInfo.VerticesCount) == C3D::C3DRC_S_OK);
    VERIFY(m_pSurface->getNumberTriangles(m_meshInfo.TrianglesCount) == C3D::C3DRC_S_OK);
    m_result = {C3dResult::Built, {}};
    c3D.Reset();
}

}  // namespace PCC
