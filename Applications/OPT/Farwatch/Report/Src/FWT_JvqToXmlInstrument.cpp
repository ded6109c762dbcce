/*
 * Writes the sections about the instrument as part of the same document. Setups and corrections
 * come from the id lists that earlier sections have filled, so these two sections must run after
 * applications, points and measurements. Instruments and calibrations are read straight from the
 * database in full, so references to them need no list. Values pass through WriteReal or
 * WriteTime, which leave out what is undefined, and the sections that run over lists ask Advance
 * after each record.
 */
#include "FWT_JvqToXml.h"

#include "IO_XmlStreamWriter.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTSetupData.h"

// The instrument: where it stood, what corrected its readings, how it was adjusted.

namespace FWT {

// The setups stand in the order in which they were first noted: those of the applications, then
// those found through measurements. Their station points were added to the points by
// CollectMeasurements, so that ptId has its element in the earlier section.
void JvqToXml::WriteInstrumentSetupsUsed()
{
    m_pWriter->StartElement("Setups");
    for (const unsigned id : m_setups.Get()) {
        const auto setup = ODM::DbOPTInstrumentSetupExtentC(m_pDatabase).Find(id);
        m_pWriter->StartElement("Setup");
        // An id without a record leaves an empty Setup element.
        if (!setup.IsNull()) {
            const SDI::OPTSetupDataC data = setup->GetSetupData();
            WriteReference("id", setup);
            WriteReference("ptId", setup->GetStationPoint());
            WriteTime("timeStamp", setup->GetTime());
            WriteReference("instId", setup->GetInstrument());
            WriteReal("instrHt", data.GetInstrumentHeight(), 3);
            WriteReal("hzOrientationCorr", data.GetOrientation(), ANGLE);
            WriteReal("stdDevOrientationCorr", data.GetOrientationSigma(), ANGLE);
            WriteReal("deltaAngleRightCorr", data.GetDeltaAngleRightCorrection(), ANGLE);
            WriteReal("deltaAzCorr", data.GetDeltaAzimuthCorrection(), ANGLE);
            // A flag tells whether each accuracy applies, independently of the other. With only
            // SF_CentringPos set, centeringPosAcc may appear and centeringHtAcc does not.
            if ((data.GetFlags() & SDI::OPTSetupDataC::SF_CentringPos) != 0) {
                WriteReal("centeringPosAcc", data.GetCentringPosAccuracy());
            }
            if ((data.GetFlags() & SDI::OPTSetupDataC::SF_CentringHgt) != 0) {
                WriteReal("centeringHtAcc", data.GetCentringHgtAccuracy());
            }
        }
        m_pWriter->EndElement();
        // The element is already closed here, so stopping leaves only the section itself to close.
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

// The ids come from WriteOptMeasurement alone, each correction once however many measurements
// share it. If no measurements were written, the section is an empty Corrections element.
void JvqToXml::WriteOptCorrectionsUsed()
{
    using DataT = SDI::OPTCorrectionC;
    m_pWriter->StartElement("Corrections");
    for (const unsigned id : m_corrections.Get()) {
        const auto correction = ODM::DbOPTCorrectionExtentC(m_pDatabase).Find(id);
        m_pWriter->StartElement("OptCorrection");
        if (!correction.IsNull()) {
            const DataT data = correction->GetCorrection();
            WriteReference("id", correction);
            WriteTime("timeStamp", correction->GetTime());
            WriteReal("referenceRadius", data.GetReferenceRadius());
            WriteReal("offsetCM", data.GetCentralMeridianOffset());
            WriteReal("scaleFactorCM", data.GetCentralMeridianScale());
            // Temperatures, pressure and refraction get two decimals, so a coefficient of 0.142
            // appears as 0.14. The radius, the offset, the scale and the ppm values keep the
            // default of six.
            WriteReal("dryTemp", data.GetDryTemperature(), 2);
            WriteReal("wetTemp", data.GetWetTemperature(), 2);
            WriteReal("pressure", data.GetPressure(), 2);
            WriteReal("refractionCoeff", data.GetRefraction(), 2);
            WriteReal("prjPPM", data.GetPpm(DataT::PPM_Projection));
            WriteReal("htReductionPPM", data.GetPpm(DataT::PPM_HeightReduction));
            WriteReal("projectionPPM", data.GetPpm(DataT::PPM_Projection));
            WriteReal("atmosphericPPM", data.GetPpm(DataT::PPM_Atmosphere));
            WriteReal("individualPPM", data.GetPpm(DataT::PPM_Individual));
        }
        m_pWriter->EndElement();
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

// Takes the instruments from a query over the database, whether or not a setup names them, so each
// instId of a setup can be found here. Advance is not asked, so a cancel takes effect only after
// this section.
void JvqToXml::WriteInstrumentsInfo()
{
    m_pWriter->StartElement("Instruments");
    for (auto found = ODM::DbInstrumentExtentC(m_pDatabase).Query(); !found.IsAtEnd(); found.Next()) {
        const ODM::DbInstrumentRefC instrument = found.Get();
        m_pWriter->StartElement("Instrument");
        WriteReference("id", instrument);
        m_pWriter->WriteAttribute("name", instrument->GetName().c_str())
            .WriteAttribute("serial", instrument->GetSerialNumber().c_str())
            .WriteAttribute("family", instrument->GetFamily().c_str())
            .WriteAttribute("type", instrument->GetType().c_str())
            .EndElement();
    }
    m_pWriter->EndElement();
}

void JvqToXml::WriteOptCalibrations()
{
    m_pWriter->StartElement("Calibrations");
    // An empty database ends the loop before the first Get and leaves an empty Calibrations
    // element.
    for (auto found = ODM::DbOPTCalibrationExtentC(m_pDatabase).Query(); !found.IsAtEnd(); found.Next()) {
        const SDI::OPTCalibrationC data = found.Get()->GetCalibration();
        m_pWriter->StartElement("Calibration");
        WriteReference("id", found.Get());
        // The time is that of the calibration data. The values below share the decimals for
        // angles, and one that is undefined is missing without affecting the rest.
        WriteTime("timeStamp", data.GetTime());
        WriteReal("compLongIndexError", data.GetCompensatorLengthIndex(), ANGLE);
        WriteReal("compTransIndexError", data.GetCompensatorCrossIndex(), ANGLE);
        WriteReal("verticalIndexError", data.GetVerticalIndex(), ANGLE);
        WriteReal("hzCollimationError", data.GetHzCollimation(), ANGLE);
        WriteReal("tiltingAxisError", data.GetTiltingAxis(), ANGLE);
        WriteReal("atrHzError", data.GetATRHz(), ANGLE);
        WriteReal("atrVtError", data.GetATRV(), ANGLE);
        WriteReal("oacHz", data.GetCameraHz(), ANGLE);
        WriteReal("oacVt", data.GetCameraV(), ANGLE);
        m_pWriter->EndElement();
    }
    m_pWriter->EndElement();
}

}  // namespace FWT
