/*
 * Lays out the results page from a fixed table of rows for each kind of task. CreateCtrls() gets
 * the table for the model's task from GetRows() and has the dialog built from it. The item ids in
 * the rows tie everything together: they name the model's items, give the controls their ids and
 * let GetColumnFields() find the column fields again. The page must have its model before
 * CreateCtrls().
 */
#include "API_Assert.h"
#include "GRD_AppModel.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_ResultRows.h"
#include "GRD_ResultsController.h"
#include "GRD_Texts.h"
#include "GUI_StandardDialog.h"

namespace GRD {
namespace {

using enum ResultRowT::KindT;

// The fourth value names the item with the tolerance for an answer. Both directions share
// MI_Tolerance1 here, so changing that one row affects both answers.
const ResultRowVecT POSITION = {{RK_Column, AppModel::MI_ColumnName1, P_GRD_RES_COL},
                                {RK_Break},
                                {RK_Answer, AppModel::MI_Delta1, P_GRD_RES_DELTA_E, AppModel::MI_Tolerance1},
                                {RK_Answer, AppModel::MI_Delta2, P_GRD_RES_DELTA_N, AppModel::MI_Tolerance1},
                                {RK_Break},
                                {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL},
                                {RK_Break},
                                {RK_Result, AppModel::MI_Easting, P_GRD_RES_EASTING},
                                {RK_Result, AppModel::MI_Northing, P_GRD_RES_NORTHING},
                                {RK_Result, AppModel::MI_Height, P_GRD_RES_HEIGHT},
                                {RK_Break},
                                {RK_Note, AppModel::MI_TaskDescription}};
// Unlike a position, each direction has its own tolerance: MI_Delta1 goes with MI_Tolerance1 and
// MI_Delta2 with MI_Tolerance2. Pairs and tolerance rows must be changed together.
const ResultRowVecT SPACING = {{RK_Column, AppModel::MI_ColumnName1, P_GRD_RES_COL_1},
                               {RK_Column, AppModel::MI_ColumnName2, P_GRD_RES_COL_2},
                               {RK_Break},
                               {RK_Answer, AppModel::MI_Delta1, P_GRD_RES_DELTA_SPACING_E, AppModel::MI_Tolerance1},
                               {RK_Answer, AppModel::MI_Delta2, P_GRD_RES_DELTA_SPACING_N, AppModel::MI_Tolerance2},
                               {RK_Break},
                               {RK_Result, AppModel::MI_Easting, P_GRD_RES_SPACING_E},
                               {RK_Result, AppModel::MI_Northing, P_GRD_RES_SPACING_N},
                               {RK_Break},
                               {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL_E},
                               {RK_Tolerance, AppModel::MI_Tolerance2, P_GRD_RES_TOL_N},
                               {RK_Break},
                               {RK_Note, AppModel::MI_TaskDescription}};
// The first two columns give the line and the third is the one held against it, so the order of
// the fields carries meaning.
const ResultRowVecT ALIGNMENT = {{RK_Column, AppModel::MI_ColumnName1, P_GRD_RES_COL_LN_A},
                                 {RK_Column, AppModel::MI_ColumnName2, P_GRD_RES_COL_LN_B},
                                 {RK_Column, AppModel::MI_ColumnName3, P_GRD_RES_COL},
                                 {RK_Break},
                                 {RK_Answer, AppModel::MI_Delta1, P_GRD_RES_DELTA_OFFSET, AppModel::MI_Tolerance1},
                                 {RK_Break},
                                 {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL},
                                 {RK_Break},
                                 {RK_Note, AppModel::MI_TaskDescription}};
// Base before top, in the order in which the columns reach the model. The height in MI_Delta3 is a
// plain result and has no tolerance.
const ResultRowVecT INCLINATION = {{RK_Column, AppModel::MI_ColumnName1, P_GRD_PT_BASE},
                                   {RK_Column, AppModel::MI_ColumnName2, P_GRD_PT_TOP},
                                   {RK_Break},
                                   {RK_Answer, AppModel::MI_Delta1, P_GRD_RES_INCLI_E, AppModel::MI_Tolerance1},
                                   {RK_Answer, AppModel::MI_Delta2, P_GRD_RES_INCLI_N, AppModel::MI_Tolerance1},
                                   {RK_Break},
                                   {RK_Result, AppModel::MI_Delta3, P_GRD_RES_COL_HEIGHT},
                                   {RK_Break},
                                   {RK_Tolerance, AppModel::MI_Tolerance1, P_GRD_RES_TOL},
                                   {RK_Break},
                                   {RK_Note, AppModel::MI_TaskDescription}};

const ResultRowVecT& GetRows(unsigned task)
{
    switch (task) {
        case AppModel::CM_ColumnSpacing:
        case AppModel::CM_ColumnBuildingLength:
            return SPACING;
        case AppModel::CM_ColumnAlignmentGenerally:
            return ALIGNMENT;
        case AppModel::CM_ColumnInclinationGenerallyE:
        case AppModel::CM_ColumnInclinationPortalFrame:
            return INCLINATION;
        default:
            // An unknown task is reported but still gets the rows for a position, so the caller
            // always has a table. A new task needs its own case above.
            VERIFY(task == AppModel::CM_ColumnPositionAtBase);
            return POSITION;
    }
}

}  // namespace

void ResultsPage::CreateCtrls()
{
    // The cast to a reference throws for a model of another class, so no dialog is built without
    // the right one.
    auto& model = dynamic_cast<AppModel&>(*GetModel());
    VERIFY(AddDialog(DLG_Results, MakeResultsDialog(GetRows(model.GetTask()), model), true));
}

std::vector<DataManagementColumnComboLine*> ResultsPage::GetColumnFields() const
{
    std::vector<DataManagementColumnComboLine*> fields;
    // The order of the ids is the order of the columns in the model and on the map. An id that the
    // table lacks gives no control and is skipped: a position yields one field, a spacing two, an
    // alignment three.
    for (const int id : {AppModel::MI_ColumnName1, AppModel::MI_ColumnName2, AppModel::MI_ColumnName3}) {
        if (auto* const field = dynamic_cast<DataManagementColumnComboLine*>(GetCtrl(id))) {
            // The vector only lends the fields; callers must not delete them.
            fields.push_back(field);
        }
    }
    return fields;
}

}  // namespace GRD
