/*
 * Hands one surface to the calculation interface, which writes the DXF file, and turns a failing
 * result code into a text for the user.
 */
#include "PCC_CmdExportMesh.h"

#include "API_Assert.h"
#include "API_File.h"
#include "C3D_Calculation.h"
#include "PCC_Surface.h"
#include "PCC_VellorSolid.h"
#include "SUR_VellorTerrainBusiness.h"

namespace PCC {

bool CmdExportMesh::Execute()
{
    const SurfaceBusiness business;
    if (!VERIFY(business.GetBusiness() != nullptr) || !VERIFY(business.GetC3D() != nullptr)) {
        return false;
    }
    // The shared pointer keeps the surface alive while ExportMesh works on the reference.
    const std::shared_ptr<C3D::SurfaceC> surface =
        m_Surface != nullptr ? m_Surface->GetSurfaceEx() : business.GetBusiness()->GetCurrentSurface();
    if (!VERIFY(surface != nullptr)) {
        return false;
    }
    const unsigned result =
        business.GetC3D()->ExportMesh(C3D::CalculationI::MF_Dxf, API::ToSystemPath(m_FilePath).c_str(), *surface);
    if (result != C3D::CalculationI::CR_Ok) {
        // The early returns above have no result code, so they leave the error text as it was.
        std::wstring text;
        business.GetC3D()->GetResultText(result, text);
        m_ErrorText = text.c_str();
    }
    return result == C3D::CalculationI::CR_Ok;
}

}  // namespace PCC
