#pragma once

#include "ABL_DefaultExecuteTester.h"
#include "DCW_Texts.h"

namespace DCW {

/// Whether the pipeline may start: not while it runs.
class VELLOR_EXPORT PipelineExecuteTesterC : public ABL::DefaultExecuteTesterC {
public:
    PipelineExecuteTesterC() : DefaultExecuteTesterC(APP_ID) {}
};

}  // namespace DCW
