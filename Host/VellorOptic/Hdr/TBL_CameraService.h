#pragma once

#include "API_Export.h"
#include "OBS_Observer.h"

#include <functional>
#include <memory>

namespace ABL {
class LinkImageHandlerI;
}

namespace TBL {

/// Takes pictures into the folder of the measurement job, with a record each.
class VELLOR_EXPORT CameraServiceC {
public:
    /// Null without an overview camera.
    static CameraServiceC* Get();

    /// Takes ownership; the handler gets each captured image before its record is written.
    void SetLinkHandler(ABL::LinkImageHandlerI* handler);
    /// @param device camera number of the instrument @param done told later, whether picture and record are there
    void Capture(int device, std::function<void(bool ok)> done);

private:
    std::unique_ptr<ABL::LinkImageHandlerI> m_pHandler;
    std::unique_ptr<OBS::ObserverC> m_pPicture;  ///< while one is awaited
};

}  // namespace TBL
