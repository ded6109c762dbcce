#pragma once

#include "ABL_JobSpaceController.h"

namespace PCC {

/// With this code a screen of a design asks for the choice of another job.
inline constexpr int EC_CHOOSE_JOB = 100;

/// The choice of the job that a kind of design lies in. The measurement job stays: whoever goes on with it has its
/// settings and marks.
class JobSpaceController : public ABL::JobSpaceControllerC {
public:
    enum PageKindT { PK_Dtm = 1, PK_Road = 2, PK_Tunnel = 4 };  ///< places among the host's pages

    explicit JobSpaceController(int pageKind);

    void OnInitController() override;

private:
    int m_iPageKind;
};

}  // namespace PCC
