#pragma once

#include "ABL_DefaultExecuteTester.h"
#include "DCW_Texts.h"

namespace DCW {

/// For a command that starts the pipeline: nothing but a pipeline that runs already prevents it.
class VELLOR_EXPORT PipelineExecuteTesterC : public ABL::DefaultExecuteTesterC {
public:
    PipelineExecuteTesterC() : DefaultExecuteTesterC(APP_ID) {}
};

}  // namespace DCW
