/*
 * Runs the dialog for the code of a point together with the point's annotations. The annotations
 * are read at the start and copied, and the copy tells later whether they need storing or a
 * question before leaving. F1 stores code and annotations as one unit and closes only if that
 * worked.
 */
#include "ABL_PointCodeController.h"

#include "ABL_PointCodeDialog.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_StoreWhole.h"

namespace ABL {

// The dialog is held by m_pNewDialog only until OnInitController hands it to AddDialog; m_dialog
// goes on referring to it afterwards.
PointCodeControllerC::PointCodeControllerC(PointCodeDialogC* dialog, unsigned fixedAnnotations)
    : m_pNewDialog(dialog), m_dialog(*dialog), m_uFixedAnnotations(fixedAnnotations)
{
}

PointCodeControllerC::~PointCodeControllerC() = default;

void PointCodeControllerC::OnInitController()
{
    try {
        const ODM::DbTechnicalPointGenResultAccessorC point(*m_dialog.GetPoint());
        for (std::size_t i = 0; i < m_annotations.size(); ++i) {
            point.GetPointAnnotation(static_cast<int>(i), m_annotations[i]);
        }
    } catch (const ODM::DbErrorC& error) {
        ReportDbError(error);
    }
    // Also done after a failed read, so that annotations nobody has edited do not count as changed
    // and are not written over the stored ones.
    m_storedAnnotations = m_annotations;
    SetKey(F1, StringC(0, HT_Store));
    SetKey(F3, StringC(0, HT_Notes));
    SetKey(F4, StringC(0, HT_Last));
    SetKey(F5, StringC(0, HT_Default));
    VERIFY(AddDialog(1, m_pNewDialog.release(), true));
}

void PointCodeControllerC::OnF1Pressed()
{
    if (!m_dialog.CheckMandatoryAttributes()) {
        return;
    }
    // A failure leaves the controller open with the inputs still in place.
    const bool isStored = ODM::StoreWhole(m_dialog.GetPoint().GetDatabase(), "code of a point", [this] {
        m_dialog.Store();
        if (m_annotations != m_storedAnnotations) {
            StoreAnnotations();
        }
    });
    if (isStored) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_PointStored, m_dialog.GetPoint()->GetName()));
        Close(EC_KEY_CONT);
    }
}

void PointCodeControllerC::StoreAnnotations() const
{
    ODM::DbTechnicalPointGenResultAccessorC point(*m_dialog.GetPoint());
    for (std::size_t i = 0; i < m_annotations.size(); ++i) {
        // Bit i protects annotation i: with 5, which is binary 101, annotations 0 and 2 are not
        // written.
        if ((m_uFixedAnnotations >> i & 1U) == 0) {
            point.SetPointAnnotation(static_cast<int>(i), m_annotations[i].c_str());
        }
    }
}

void PointCodeControllerC::OnF3Pressed()
{
    Open(CTL_Annotations, std::make_unique<AnnotationsControllerC>(m_annotations, m_uFixedAnnotations));
}

void PointCodeControllerC::OnF4Pressed()
{
    m_dialog.FillLastValues();
}

void PointCodeControllerC::OnF5Pressed()
{
    m_dialog.FillDefaultValues();
}

bool PointCodeControllerC::ConfirmClose(bool leaving)
{
    // The dialog knows only its own inputs, so it is told whether the annotations differ.
    return !leaving || m_dialog.ConfirmLeaving(m_annotations != m_storedAnnotations);
}

}  // namespace ABL
