#pragma once

#include "TLY_Tasks.h"

namespace DCW {

class PipelineModelC;

/// Measure the pipeline, look at its items or at its welds.
class TasksControllerC : public TLY::TaskChoiceControllerC {
public:
    explicit TasksControllerC(PipelineModelC* model);
};

}  // namespace DCW
