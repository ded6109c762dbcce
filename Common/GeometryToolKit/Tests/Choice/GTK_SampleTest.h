#pragma once

#include "GTK_Model.h"
#include "GTK_References.h"
#include "GUI_StandardDialog.h"
#include "TST_Screen.h"
#include "VLR_SampleDesign.h"
#include "VLR_SampleJob.h"

namespace GTK {

/// The sample job to measure into and the design job beside it, as after the first start of the program.
class SampleTestC : public TST::ScreenTestC {
protected:
    using JobT = ABL::AppSystemInfoC::JobModeT;

    SampleTestC()
    {
        VLR::MakeSampleJobs(GetJobsFolder().ToUtf8());
        Activate(VLR::SAMPLE_JOB, ABL::AppSystemInfoC::JM_MeasJob);
        Activate(VLR::DESIGN_JOB, ABL::AppSystemInfoC::JM_DataJob);
        m_model.SetModel(new GtkModelC);
        GetModel().SetReferenceNoneOption(true);
    }
    ~SampleTestC() override { End(); }

    GtkModelC& GetModel() const { return static_cast<GtkModelC&>(*m_model.GetModel()); }
    static ODM::DbDatabaseC* GetDesign() { return GetJob(ABL::AppSystemInfoC::JM_DataJob); }

    GtkReferenceComboLineC* ShowLine(bool browseOnly = false)
    {
        auto* line = new GtkReferenceComboLineC(&GetModel(), browseOnly);
        line->SetLabel("Line");
        auto* dialog = new GUI::StandardDialogC(StringC("Pipeline"));
        dialog->AddCtrl(line, 7);
        Show(dialog);
        return line;
    }

    /// For the next messages, in order.
    static void Answer(std::initializer_list<int> answers)
    {
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
    }

    GUI::ModelHandlerC m_model;
};

}  // namespace GTK
