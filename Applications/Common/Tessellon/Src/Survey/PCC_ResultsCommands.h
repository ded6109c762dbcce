#pragma once

#include "ABL_TapMapCommand.h"

namespace PCC {

class AppModel;
class ResultsController;
class Surface;

// Entries of the map's menu on the results view, which outlives its map.

class ResultsCommand : public ABL::TapMapCommandC {
public:
    explicit ResultsCommand(ResultsController& ctrl) : m_ctrl(ctrl) {}

protected:
    AppModel& GetAppModel() const;
    /// Compares both clouds with the changed reference. False when nothing came of it: then the comparison is back that
    /// the model has kept.
    bool Recalculate() const;
    void ShowResults() const;

    ResultsController& m_ctrl;
};

class StorePointCommand : public ResultsCommand {
public:
    using ResultsCommand::ResultsCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

/// Tells the view as well.
class MyClearSelectedObjectCommand : public ABL::ClearSelectedObjectCommandC {
public:
    bool Execute() override;
};

class MyClearSelectedObjectsCommand : public ABL::ClearSelectedObjectsCommandC {
public:
    bool Execute() override;
};

/// Base of the commands by which one triangle of a mesh takes its place.
class SelectTriangleBaseCommand : public ResultsCommand {
public:
    using ResultsCommand::ResultsCommand;

protected:
    /// Null when the reference is no mesh.
    Surface* GetSurface() const;
    bool IsPicking() const;
    /// -1 for the whole mesh.
    bool CompareWith(int triangle) const;
};

/// Lets the user tap triangles.
class SelectTriangleLauncherCommand : public SelectTriangleBaseCommand {
public:
    using SelectTriangleBaseCommand::SelectTriangleBaseCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

class SelectTriangleUseCommand : public SelectTriangleBaseCommand {
public:
    using SelectTriangleBaseCommand::SelectTriangleBaseCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

/// Brings the mesh back.
class SelectTriangleClearCommand : public SelectTriangleBaseCommand {
public:
    using SelectTriangleBaseCommand::SelectTriangleBaseCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

/// Opens the choice of references.
class DefineNewReferenceCommand : public ResultsCommand {
public:
    using ResultsCommand::ResultsCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

/// Compares with the selected objects of the building model.
class UseAsReferenceCommand : public ResultsCommand {
public:
    using ResultsCommand::ResultsCommand;
    bool Execute() override;
    bool CanExecute() const override;
};

}  // namespace PCC
