#include "STO_MapViewController.h"

#include "OBS_Observer.h"
#include "STO_StakeMap.h"

namespace STO {

MapViewControllerC::MapViewControllerC()
    : m_pMap(std::make_unique<StakeMapC>()),
      m_pTaps(std::make_unique<OBS::ObserverC>([this](int id, int type) { OnMapSelection(id, type); }))
{
    m_pTaps->Attach(m_pMap->GetSelection()->GetSubject());
}

MapViewControllerC::~MapViewControllerC() = default;

GSV::GeospatialViewCtrlC* MapViewControllerC::GetGsvCtrl() const
{
    return m_pMap.get();
}

void MapViewControllerC::DestroyMap()
{
    m_pMap.reset();
}

bool MapViewControllerC::OnMapSelection(int, int)
{
    return false;
}

}  // namespace STO
