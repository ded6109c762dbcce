/*
 * Sets up the choice of pipeline tasks from a fixed list, with the model's current task passed in
 * and a callback that writes the chosen one back.
 */
#include "DCW_Tasks.h"

#include "DCW_Model.h"
#include "DCW_Texts.h"

namespace DCW {

// The model is dereferenced here and kept by the callback, so it must not be null.
TasksControllerC::TasksControllerC(PipelineModelC* model)
    : TaskChoiceControllerC(
          model,
          {.application = APP_ID,
           .helpId = 204,
           .title = TX_Tasks,
           .question = TX_WhatToDo,
           .tasks = {{TX_MeasurePipeline, PMT_Survey}, {TX_LookAtItems, PMT_Items}, {TX_LookAtWelds, PMT_WeldMapping}}},
          model->GetPipelineMainTask(),
          [model](int task) { model->SetPipelineMainTask(static_cast<TYPE_PipelineMainTasksT>(task)); })
{
}

}  // namespace DCW
