/*
 * Sets up what the column tests share: a design job beside the measured one, helpers that fill
 * both with points and columns, and an application model over them. A test first stores its points
 * and columns and then calls MakeModel, which loads the columns present at that moment. The model
 * stays with the fixture's handler.
 */
#pragma once

#include "ABL_PointCode.h"
#include "GRD_AppDbResults.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbCodeDescriptor.h"
#include "TST_Screen.h"

namespace GRD {

/// A job with the design of a hall beside the job that is measured into.
class SteelTest : public TST::ScreenTestC {
protected:
    SteelTest()
    {
        MakeJob("Design");
        Activate("Design", ABL::AppSystemInfoC::JM_DataJob);
    }

    static ODM::DbDatabaseC* GetDesign() { return GetJob(ABL::AppSystemInfoC::JM_DataJob); }

    // The point counts as a control point until a test sets another coordinate class. An empty
    // code stores none.
    static ODM::DbTechnicalPointRefC AddPoint(ODM::DbDatabaseC* job, const char* id, const Point& place,
                                              const char* code = "")
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        position.SetCoordinates(place.ToSDI());
        const auto point = ODM::DbTechnicalPointC::Create(job, ODM::DbAbstractPointC::Create(job, id), position);
        if (*code != '\0') {
            ABL::StorePointCode(point, code, {});
        }
        return point;
    }

    /// As measured: four corners, their centre, and the record that ties them together.
    static ColumnPtrT StoreColumn(const std::string& name, double east, double north, double height = 100.0)
    {
        const auto application = GUIEx::CreateDbApplication(AT_AppId, "GirderonColCalcCenterCorners");
        const auto column = Column::Create();
        column->SetType(Column::MT_Corners);
        column->SetName(StringC(name));
        // Half the side of a 0.3 m square. For a centre at (10, 20), corner ".1" lies at (9.85,
        // 20.15) and ".2" opposite at (10.15, 19.85).
        constexpr double half = 0.15;
        int number = 0;
        for (const auto& [x, y] : {std::pair(-half, half), {half, -half}, {half, half}, {-half, -half}}) {
            const auto corner =
                AddPoint(GetJob(), (name + "." + std::to_string(++number)).c_str(), {east + x, north + y, height});
            corner->SetApplication(*application);
            column->Add(corner);
        }
        // The centre stored next is read from this result, so all corners have to be added before.
        // Each column ends up as five points in the job: four corners and the centre.
        column->Calculate();
        column->SetCenterMeasured(AddPoint(GetJob(), name.c_str(), column->GetCenter()));
        // EXPECT rather than ASSERT, because ASSERT cannot be used in a function that returns a
        // value.
        EXPECT_TRUE(AppDbResults().StoreColumn(application, *column));
        return column;
    }

    /// Held until the end of the test.
    AppModel& MakeModel()
    {
        auto* const model = new AppModel;
        m_model.SetModel(model);
        // A column stored after this call is not in the model until the columns are loaded again.
        model->ReloadColumns();
        return *model;
    }

    GUI::ModelHandlerC m_model;
};

}  // namespace GRD
