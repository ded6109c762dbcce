#pragma once

#include "ABL_JobSpaceController.h"

namespace PCC {

/// The choice of jobs, with only the pages that a kind of design needs.
class JobSpaceController : public ABL::JobSpaceControllerC {
public:
    enum PageKindT { PK_All = 0, PK_Dtm = 1, PK_Road = 2, PK_Tunnel = 4 };

    explicit JobSpaceController(int pageKind);

    void OnInitController() override;

private:
    int m_iPageKind;
};

}  // namespace PCC
