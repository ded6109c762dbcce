/*
 * Hands out one shared terrain business: the global factory makes it at the first CreateShared and
 * keeps it, while Create gives null.
 */
#include "SUR_VellorTerrainBusiness.h"

#include "ABL_BusinessFactory.h"
#include "C3D_Calculation.h"

namespace SUR {

VellorTerrainBusinessC::VellorTerrainBusinessC() : m_pCalculation(C3D::CalculationI::Create()) {}

// Defined here because unique_ptr needs the complete CalculationI to delete it.
VellorTerrainBusinessC::~VellorTerrainBusinessC() = default;

namespace {

class FactoryC : public ABL::BusinessFactoryI {
public:
    FactoryC() : BusinessFactoryI(VellorTerrainBusinessC::ID) {}

    std::shared_ptr<ABL::BusinessI> CreateShared() override
    {
        if (m_pBusiness == nullptr) {
            m_pBusiness = std::make_shared<VellorTerrainBusinessC>();
        }
        return m_pBusiness;
    }
    /// Nobody may own the only one.
    ABL::BusinessI* Create() override { return nullptr; }

private:
    std::shared_ptr<ABL::BusinessI> m_pBusiness;
};

FactoryC g_factory;

}  // namespace
}  // namespace SUR
