#pragma once

class BuildingModel;
class IfcCurvesC;

/// Puts into the model what means the same and the foreign reader understands.
void RepairIfcModel(BuildingModel& file, const IfcCurvesC& curves);
