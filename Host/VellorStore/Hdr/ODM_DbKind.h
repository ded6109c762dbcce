/*
 * Numbers the kinds of record in a job; extent classes pass these numbers to DbExtentT to say
 * which records they walk.
 */
#pragma once

namespace ODM {

/// Kinds of records; the numbers are stored.
enum DbKindT {
    DK_PointId = 1,
    DK_TechnicalPoint = 2,
    DK_Application = 3,
    DK_PointResult = 4,
    DK_Measurement = 5,
    DK_Setup = 6,
    DK_Instrument = 7,
    DK_Calibration = 8,
    DK_Correction = 9,
    DK_CodeGroup = 10,
    DK_Code = 11,
    DK_Attribute = 12,
    DK_CodeInstance = 13,
    DK_Feature = 14,  ///< line or area
    DK_Layer = 15,
    DK_Terrain = 16,
    DK_LayerLink = 17,
    DK_SuperElevation = 18,
    DK_Image = 19,
    DK_ImageInstance = 20,
    DK_Scan = 21,
    DK_TransformationSet = 22,  ///< coordinate system
    DK_Transformation = 23,
    DK_Ellipsoid = 24,
    DK_Projection = 25,
    DK_GeoidModel = 26,
    DK_CscsModel = 27,
    DK_ReferenceStation = 28,
    // A new kind takes the next number, 30; renumbering would turn records of existing jobs into
    // another kind.
    DK_Job = 29,
};

}  // namespace ODM
