/*
 * Builds the two settings pages, one for when records are sent and one for where they go, and runs
 * the traffic between controls and model. The pages create their controls once, under fixed ids;
 * the controller then shows the ones that fit the chosen condition and channel. A change by the
 * user is stored in the model first, and layout and hints are worked out from the model
 * afterwards. Serial ports and file names are stored separately, since a list position or a bare
 * name alone would not be enough. F1 checks port and file before the base class goes on.
 */
#include "FDC_ConfigGui.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FDC_Record.h"
#include "FDC_Socket.h"
#include "FDC_Texts.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OS_SerialPort.h"
#include "TPI_InstrumentInfo.h"

#include <cwctype>

namespace FDC {
namespace {

using ModelT = FDCConfigModelC;

/// A text of the application, or with application 0 of the host, and the value that it stands for.
struct ChoiceT {
    int m_iApplication;
    int m_iText;
    int m_iValue;
};
using ChoicesT = std::initializer_list<ChoiceT>;

/// Texts of the host that no other application has.
enum HostTextT : int {
    HT_FlowControl = 4142,
    HT_WordsCoordinatesLong = 4143,
    HT_WordsMeasurementsLong = 4144,
    HT_WordsAll = 4145,
    HT_Hardware = 4146,
    HT_Odd = 4147,
    HT_Without = 4148,
    HT_Even = 4149,
    HT_DifferenceInDistance = 4399,
    HT_DifferenceInHeight = 4400,
    HT_Parity = 5133,
    HT_DataBits = 5134,
    HT_StopBits = 5135,
    HT_BaudRate = 5136,
    HT_StreamDevice = 5874,
    HT_DistanceOrHeight = 6040,
    HT_DistanceAlone = 6041,
    HT_HeightAlone = 6042,
    HT_MovementBelow = 6231,
    HT_ForAtLeast = 6232,
    HT_Format = 6266,
    HT_TcpServer = 6289,
    HT_NorthEast = 6301,
    HT_EastNorth = 6302,
    HT_GgaGrid = 6303,
    HT_WordsAngles = 6394,
    HT_WordsAnglesLong = 6395,
    HT_Rs232 = 6650,
    HT_Radio = 6651,
    HT_Interface = 6668,
    HT_IpPort = 7777,
    HT_Bluetooth = 7962,
    HT_Seconds = 8352,
};

// Helpers that put a labelled line on the page. The id given here is the one by which the
// controller later finds, shows and stores the control, so it has to be the model item's own id
// wherever OnUserEvent is to store the value.
class PageC : public GUI::StandardDialogC {
protected:
    GUI::ComboLineCtrlC* AddLine(int id, const StringC& label, int kind)
    {
        auto* line = new GUI::ComboLineCtrlC(id, label, kind);
        AddCtrl(line);
        return line;
    }

    void AddChoice(int id, const StringC& label, const ChoicesT& choices)
    {
        GUI::ComboBoxCtrlC* box = AddLine(id, label, GUI::IC_ComboBox)->GetComboBoxInputCtrl();
        // The value goes in with the text, so the order of the entries can change without changing
        // what a value means.
        for (const ChoiceT& choice : choices) {
            box->AddItem(StringC(choice.m_iApplication, choice.m_iText), choice.m_iValue);
        }
    }

    // For entries that need no translation. The text is only shown; the number beside it is what
    // counts, and the two may differ: "1200" among the baud rates stands for 11.
    void AddNumbers(int id, const StringC& label, std::initializer_list<std::pair<const char*, int>> numbers)
    {
        for (GUI::ComboBoxCtrlC* box = AddLine(id, label, GUI::IC_ComboBox)->GetComboBoxInputCtrl();
             const auto& [text, value] : numbers) {
            box->AddItem(text, value);
        }
    }

    void AddDistance(int id, const StringC& label, double least, double most)
    {
        AddLine(id, label, GUI::IC_Distance)->GetDistanceInputCtrl()->SetRangeStd(least, most);
    }

    void AddBox(int id, const StringC& label) { AddCtrl(new GUI::CheckBoxCtrlC(label), id); }
};

}  // namespace

// The page for when a record is due. It holds the limits of all conditions at the same time, and
// LayOutCondition leaves visible just those of the chosen one.
class ConfigStreamingDialogC : public PageC {
public:
    ConfigStreamingDialogC()
    {
        AddBox(ModelT::MI_Autostart, Text(P_FDC_AUTOSTART));
        AddChoice(ModelT::MI_StreamCond, Text(P_FDC_CONDITION),
                  {{0, HT_Time, SC_Time},
                   {0, HT_DistanceAlone, SC_Distance},
                   {0, HT_HeightAlone, SC_Height},
                   {0, HT_DistanceOrHeight, SC_DistanceOrHeight},
                   {AT_Feedcast, V_FDC_STANDING_STILL, SC_Stationary},
                   {AT_Feedcast, V_FDC_EACH_MEASUREMENT, SC_EachMeasurement}});
        // The numbers are milliseconds, as StreamConditionC compares them directly with the
        // instrument's clock.
        AddNumbers(ModelT::MI_StreamTimeDiff, Text(P_FDC_AT_LEAST),
                   {{"0.05 s", 50},
                    {"0.1 s", 100},
                    {"0.2 s", 200},
                    {"0.5 s", 500},
                    {"1 s", 1000},
                    {"2 s", 2000},
                    {"3 s", 3000},
                    {"4 s", 4000},
                    {"5 s", 5000},
                    {"6 s", 6000},
                    {"10 s", 10000},
                    {"15 s", 15000},
                    {"20 s", 20000},
                    {"30 s", 30000},
                    {"60 s", 60000}});
        constexpr double least = 0.005, most = 10000.0;
        AddDistance(ModelT::MI_StreamDistDiff, StringC(0, HT_DifferenceInDistance), least, most);
        AddDistance(ModelT::MI_StreamHgtDiff, StringC(0, HT_DifferenceInHeight), least, most);
        AddDistance(ModelT::MI_StreamStatDiff, StringC(0, HT_MovementBelow), 0.001, 10.0);
        GUI::EditValueCtrlC* time =
            AddLine(ModelT::MI_StreamStatTime, StringC(0, HT_ForAtLeast), GUI::IC_Int)->GetIntInputCtrl();
        time->SetUnitText(StringC(0, HT_Seconds));
        // Whole seconds here; StreamConditionC multiplies by 1000 before it compares, so the
        // longest wait of 600 becomes 600000 ms.
        time->SetRange(1, 600);
        Group(ModelT::MI_Autostart, ModelT::MI_StreamStatTime);
        AddLine(ModelT::MI_NumSync, Text(P_FDC_COMPARISONS), GUI::IC_Int)->GetIntInputCtrl()->SetRange(0, 200);
        // Without drift the box does not exist at all, so code that looks it up by its id has to
        // ask HasClockDrift first.
        if (HasClockDrift()) {
            AddBox(ModelT::MI_DriftDetect, Text(P_FDC_FOLLOW_DRIFT));
        }
    }
};

// The page for where records go and in what form. It creates the controls of all seven channels;
// LayOutInterface and SetUpFileControls hide what the chosen one does not need.
class ConfigInterfaceDialogC : public PageC {
public:
    ConfigInterfaceDialogC()
    {
        AddChoice(ModelT::MI_InterfacePort, StringC(0, HT_Interface),
                  {{0, HT_Rs232, SI_HostOutput},
                   {AT_Feedcast, V_FDC_REMOTE_BY_NAME, SI_RemoteByName},
                   {AT_Feedcast, V_FDC_REMOTE_BY_KIND, SI_RemoteByKind},
                   {AT_Feedcast, V_FDC_FILE, SI_File},
                   {AT_Feedcast, V_FDC_UDP, SI_Udp},
                   {AT_Feedcast, V_FDC_TCP, SI_Tcp},
                   {AT_Feedcast, V_FDC_SERIAL, SI_Serial}});
        // The third route depends on the instrument: USB with the value 1 where the clock drifts,
        // otherwise Bluetooth with the value 4.
        const ChoiceT last = HasClockDrift() ? ChoiceT{0, HT_Usb, 1} : ChoiceT{0, HT_Bluetooth, 4};  // USB, Bluetooth
        AddChoice(ModelT::MI_ApplRemInterf, Text(P_FDC_REMOTE), {{0, HT_Rs232, 2}, {0, HT_Radio, 3}, last});
        AddFormats();
        AddFileCtrls();
        AddBox(ModelT::MI_IpServer, StringC(0, HT_TcpServer));
        AddLine(ModelT::MI_IpAddress, Text(P_FDC_IP_ADDRESS), GUI::IC_IpAddress);
        // Taken as text of up to 16 characters; whether it can be used as a port is looked at in
        // OnF1Pressed.
        AddLine(ModelT::MI_IpPort, StringC(0, HT_IpPort), GUI::IC_String)->GetStringInputCtrl()->SetCharsCountMax(16);
        AddLine(ModelT::MI_StreamDevice, StringC(0, HT_StreamDevice), GUI::IC_String)
            ->GetStringInputCtrl()
            ->SetCharsCountMax(16);
        GUI::ComboLineCtrlC* output =
            AddLine(FDCConfigControllerC::CT_HostOutput, StringC(0, HT_StreamDevice), GUI::IC_String);
        // A fixed text, shown for information only: the line can't be edited.
        output->SetText(Text(V_FDC_KVTOUTPUT_DEVICE_TOK));
        output->SetCtrlState(GUI::CS_ReadOnly);
        AddSerialCtrls();
    }

private:
    void AddFormats()
    {
        // Not an AddChoice list, because that takes text numbers only and some of these names are
        // literal strings.
        GUI::ComboBoxCtrlC* box =
            AddLine(ModelT::MI_StreamFormat, StringC(0, HT_Format), GUI::IC_ComboBox)->GetComboBoxInputCtrl();
        const std::pair<RecordFormatT, StringC> formats[] = {
            {RF_ReplyA, Text(V_FDC_REPLY_A)},
            {RF_WordsAll, StringC(0, HT_WordsAll)},
            {RF_WordsMeasurementsLong, StringC(0, HT_WordsMeasurementsLong)},
            {RF_WordsCoordinatesLong, StringC(0, HT_WordsCoordinatesLong)},
            {RF_NorthEast, StringC(0, HT_NorthEast)},
            {RF_EastNorth, StringC(0, HT_EastNorth)},
            {RF_Gga, "NMEA GGA"},
            {RF_GgaGrid, StringC(0, HT_GgaGrid)},
            {RF_WordsAngles, StringC(0, HT_WordsAngles)},
            {RF_WordsAnglesLong, StringC(0, HT_WordsAnglesLong)},
            {RF_NorthEastStamp, Text(V_FDC_NORTH_EAST_STAMP)},
            {RF_EastNorthStamp, Text(V_FDC_EAST_NORTH_STAMP)},
            {RF_ReplyB, Text(V_FDC_REPLY_B)},
            {RF_NorthEastAll, Text(V_FDC_NORTH_EAST_ALL)},
            {RF_EastNorthAll, Text(V_FDC_EAST_NORTH_ALL)},
            {RF_SimradNorthEast, "NMEA Simrad HiPAP N/E"},
            {RF_SimradNorthEastCs, "NMEA Simrad HiPAP N/E[cs]"},
            {RF_SimradXY, "NMEA Simrad HiPAP X/Y"},
            {RF_SimradXYCs, "NMEA Simrad HiPAP X/Y[cs]"},
        };
        for (const auto& [format, text] : formats) {
            box->AddItem(text, format);
        }
    }

    void AddFileCtrls()
    {
        auto* device = new ABL::MemoryDeviceCtrlC;
        device->SetLabel(StringC(0, HT_ToDevice));
        AddCtrl(device, ModelT::MI_MemDevice);
        // SetUpFileControls relies on these numbers: 0 is the folder of the job, 1 the data
        // folder.
        AddChoice(ModelT::MI_MemDevDir, StringC(0, HT_Folder),
                  {{0, V_DEVICE_DIR_DATA_TOK, 1}, {0, V_SAME_AS_JOB_TOK, 0}});
        AddBox(ModelT::MI_OutFileChoice, Text(P_FDC_EXISTING_FILE));
        GUI::EditStringCtrlC* name =
            AddLine(FDCConfigControllerC::CT_NewFile, StringC(0, HT_FileName), GUI::IC_String)->GetStringInputCtrl();
        name->SetCharsCountMax(64);
        name->SetAllowedCharsDef(GUI::AC_FileName);
        auto* files = new GUIEx::FileComboLineCtrlC;
        files->SetLabel(StringC(0, HT_FileName));
        // Matches the ending that CompleteFileName gives to new files, so that a file written once
        // can be offered here later.
        files->GetModel()->SetFilter("*.log");
        files->GetModel()->SetText(Text(T_FDC_FILES));
        files->GetModel()->SetOption(GUIEx::FileComboModelC::FO_Delete);
        files->GetModel()->SetOption(GUIEx::FileComboModelC::FO_Overwrite);
        AddCtrl(files, FDCConfigControllerC::CT_ExistingFile);
    }

    void AddSerialCtrls()
    {
        // Left empty, as the ports present are known only when BuildPortList asks for them on
        // activation.
        AddChoice(ModelT::MI_PcPort, Text(P_FDC_SERIAL_PORT), {});
        // The second number is a code and not the rate: 2400 is 1 and 115200 is 8, while 1200 has
        // 11. A further rate must not reuse a code.
        AddNumbers(ModelT::MI_Baudrate, StringC(0, HT_BaudRate),
                   {{"1200", 11},
                    {"2400", 1},
                    {"4800", 2},
                    {"9600", 3},
                    {"19200", 4},
                    {"38400", 5},
                    {"56000", 6},
                    {"57600", 7},
                    {"115200", 8},
                    {"230400", 9},
                    {"921600", 10}});
        AddChoice(ModelT::MI_Parity, StringC(0, HT_Parity), {{0, HT_Without, 0}, {0, HT_Even, 1}, {0, HT_Odd, 2}});
        AddNumbers(ModelT::MI_DataBits, StringC(0, HT_DataBits), {{"6", 6}, {"7", 7}, {"8", 8}});
        // Codes again: one stop bit is 0 and two are 1, while the data bits above stand for
        // themselves.
        AddNumbers(ModelT::MI_StopBits, StringC(0, HT_StopBits), {{"1", 0}, {"2", 1}});
        AddChoice(ModelT::MI_FlowCtrl, StringC(0, HT_FlowControl), {{0, HT_Hardware, 0}, {0, HT_Without, 1}});
    }
};

// If the instrument's details can't be read the answer is no, and the second question is not
// asked. The pages then leave out the drift box and offer Bluetooth in place of USB.
bool HasClockDrift()
{
    TPI::InstrumentInfoC instrument;
    return instrument.Get() && instrument.HasClockDrift();
}

FDCConfigControllerC::FDCConfigControllerC(FDCConfigModelC* model) : AppConfigControllerC(AT_Feedcast)
{
    // The model has to be in place before LoadConfigData is called. One that is loaded already is
    // not loaded again, so the values it holds are kept.
    VERIFY(SetModel(model));
    if (!model->IsLoaded()) {
        VERIFY(LoadConfigData());
    }
    SetTitle(Text(T_FDC_SETTINGS));
    // The order counts: ShowHints writes to page 1, which has to be the interface page.
    AddPage(new ConfigStreamingDialogC, Text(TT_FDC_STREAM_CONF_TOK));
    AddPage(new ConfigInterfaceDialogC, Text(TT_FDC_STREAM_INTERF_TOK));
}

// The cast holds because the constructor takes no other kind of model.
FDCConfigModelC* FDCConfigControllerC::GetConfigModel() const
{
    return static_cast<FDCConfigModelC*>(GetModel());
}

unsigned FDCConfigControllerC::GetNumber(int itemId) const
{
    // 0 is the answer when GetItemVal leaves the number as it is.
    unsigned number = 0;
    GetConfigModel()->GetItemVal(itemId, number);
    return number;
}

// Each id must belong to a control that one of the pages has added, since the pointer is used at
// once.
void FDCConfigControllerC::Show(std::initializer_list<int> ctrlIds, bool show) const
{
    for (const int id : ctrlIds) {
        GetCtrl(id)->Show(show);
    }
}

void FDCConfigControllerC::OnControllerActivated()
{
    AppConfigControllerC::OnControllerActivated();
    // When returning, the controls keep what they show; setting them up again could put stored
    // values over what the user has typed.
    if (IsReturning()) {
        return;
    }
    BuildPortList();
    LayOutCondition();
    LayOutInterface();
}

// Fills the list with the ports present now. The id of an entry is its index in m_ports, which
// holds the bare names. OnUserEvent turns a choice back into a name through it, so list and vector
// have to be filled in step.
void FDCConfigControllerC::BuildPortList()
{
    GUI::ComboBoxCtrlC* box = GetComboLine(ModelT::MI_PcPort)->GetComboBoxInputCtrl();
    box->Clear();
    m_ports.clear();
    const StringC chosen = GetConfigModel()->GetItemWStr(ModelT::MI_PcPort);
    for (const StringC& port : OS::SerialPortC::GetPorts()) {
        // "USB Serial Port (COM5)" is offered as "COM5 (USB Serial Port)".
        const int open = port.ReverseFind(L'(');
        StringC kind = port.Left(open);
        kind.Trim();
        // For "USB Serial Port (COM5)", 22 characters with the bracket at 16, this takes 22 - 16 -
        // 2 = 4 characters from 17 on, which leaves out both brackets.
        const StringC name = port.Mid(open + 1, port.GetLength() - open - 2);
        const int id = box->AddItem(name + " (" + kind + ")", static_cast<int>(m_ports.size()));
        m_ports.push_back(name);
        if (name == chosen) {
            box->SetSelectedId(id);
        }
    }
    if (m_ports.empty()) {
        // The empty name added below gives this entry a partner in m_ports, so that choosing id 0
        // finds something.
        box->AddItem("<None>", 0);
        m_ports.emplace_back();
    } else if (std::ranges::find(m_ports, chosen) == m_ports.end()) {
        // The chosen port isn't there at present. Showing nothing avoids passing off another port
        // as the chosen one, and the model keeps the old name until the user picks again.
        box->ShowNothing();
    }
}

// Reads the condition from the model, so a new choice has to be stored before this runs. With
// SC_EachMeasurement no limit line is left, as that condition has none.
void FDCConfigControllerC::LayOutCondition()
{
    const unsigned condition = GetNumber(ModelT::MI_StreamCond);
    const bool isEither = condition == SC_DistanceOrHeight;
    Show({ModelT::MI_StreamTimeDiff}, condition == SC_Time);
    Show({ModelT::MI_StreamDistDiff}, condition == SC_Distance || isEither);
    Show({ModelT::MI_StreamHgtDiff}, condition == SC_Height || isEither);
    Show({ModelT::MI_StreamStatDiff, ModelT::MI_StreamStatTime}, condition == SC_Stationary);
    // Next to a single condition the general label is enough; only when both limits are visible do
    // they need names to tell them apart.
    GetCtrl(ModelT::MI_StreamDistDiff)->SetLabel(isEither ? StringC(0, HT_DifferenceInDistance) : Text(P_FDC_AT_LEAST));
    GetCtrl(ModelT::MI_StreamHgtDiff)->SetLabel(isEither ? StringC(0, HT_DifferenceInHeight) : Text(P_FDC_AT_LEAST));
}

void FDCConfigControllerC::LayOutInterface()
{
    const unsigned channel = GetNumber(ModelT::MI_InterfacePort);
    Show({CT_HostOutput}, channel == SI_HostOutput);
    Show({ModelT::MI_StreamFormat}, channel != SI_HostOutput);
    Show({ModelT::MI_StreamDevice}, channel == SI_RemoteByName);
    Show({ModelT::MI_ApplRemInterf}, channel == SI_RemoteByKind);
    Show({ModelT::MI_IpServer}, channel == SI_Tcp);
    // UDP and TCP share address and port, while the server box belongs to TCP alone.
    Show({ModelT::MI_IpAddress, ModelT::MI_IpPort}, channel == SI_Tcp || channel == SI_Udp);
    Show({ModelT::MI_PcPort, ModelT::MI_Baudrate, ModelT::MI_Parity, ModelT::MI_DataBits, ModelT::MI_StopBits,
          ModelT::MI_FlowCtrl},
         channel == SI_Serial);
    Show({ModelT::MI_MemDevDir, ModelT::MI_MemDevice, ModelT::MI_OutFileChoice}, channel == SI_File);
    // Runs for every channel, not just for files, because it also hides the two file name lines
    // when another channel is chosen.
    SetUpFileControls();
    ShowHints();
}

/// Where a record or an address means something else than whoever receives it may think.
void FDCConfigControllerC::ShowHints() const
{
    const FDCConfigModelC& model = *GetConfigModel();
    const unsigned channel = GetNumber(ModelT::MI_InterfacePort);
    bool isServer = false;
    model.GetItemVal(ModelT::MI_IpServer, isServer);
    StringC hints;
    // With host output the format line is hidden, so a format stored earlier must not bring up a
    // hint.
    if (channel != SI_HostOutput && IsNmea(GetNumber(ModelT::MI_StreamFormat))) {
        hints = Text(L_FDC_OWN_UNITS);
    }
    if (channel == SI_Tcp && isServer && model.GetItemWStr(ModelT::MI_IpAddress) == "127.0.0.1") {
        hints += (hints.IsEmpty() ? StringC() : StringC(" ")) + Text(L_FDC_ONLY_HERE);
    }
    // Set even when empty, which removes a hint that no longer applies.
    GetTabbedDialog()->GetPage(1)->SetText(hints);
}

// Brings device, folder and file name into line with the model. It runs on activation, after a
// change of channel, device, folder or file choice, and from PrepareFile, so it works from stored
// values and not from what happened last.
void FDCConfigControllerC::SetUpFileControls()
{
    using JobsT = ABL::AppSystemInfoC;

    FDCConfigModelC& model = *GetConfigModel();
    const bool isFile = GetNumber(ModelT::MI_InterfacePort) == SI_File;
    const bool isInJob = GetNumber(ModelT::MI_MemDevDir) == 0;
    bool isExisting = false;
    model.GetItemVal(ModelT::MI_OutFileChoice, isExisting);
    Show({CT_NewFile}, isFile && !isExisting);
    Show({CT_ExistingFile}, isFile && isExisting);
    if (!isFile) {
        return;
    }
    const StringC job = JobsT::Instance()->GetJobName(JobsT::JM_MeasJob);
    auto& device = static_cast<ABL::MemoryDeviceCtrlC&>(*GetCtrl(ModelT::MI_MemDevice));
    // In the job's folder the device is that of the job, and the stored one is left alone here,
    // ready for when the user goes back to the data folder.
    if (isInJob) {
        device.FollowJob(JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob));
    } else {
        device.FollowUser();
        device.ShowItem(model, ModelT::MI_MemDevice);
        device.StoreItem(model, ModelT::MI_MemDevice);  // a card that isn't there can't be shown
    }

    // The stored value may be a bare name or, after PrepareFile, a full path. Just the name is
    // kept, since the folder may have changed. Without one the job's name is proposed: a job
    // "Site7" gives "Site7.log".
    const StringC name =
        IO::Path::GetFileName(model.GetItemWStr(isExisting ? ModelT::MI_FileStream : ModelT::MI_FileStreamNew));
    GetComboLine(CT_NewFile)->SetText(name.IsEmpty() ? job + ".log" : name);
    auto* files = static_cast<GUIEx::FileComboLineCtrlC*>(GetCtrl(CT_ExistingFile));
    files->GetModel()->SetDevicesAvailable(device.GetSelectedDevice());
    files->GetModel()->SetFolder(isInJob ? IO::F_MeasJob : IO::F_Data);
    files->GetComboBoxDynInputCtrl()->GetListIterator();  // from now on the model has it
    files->GetModel()->SetDevice(device.GetSelectedDevice(), false);
    // Folder and device are set by now, so the list is read from the right place; a file can be
    // selected only once the list is there.
    files->UpdateFileList();
    files->SelectFile(name);
}

void FDCConfigControllerC::OnUserEvent(int event, int ctrlId)
{
    AppConfigControllerC::OnUserEvent(event, ctrlId);
    // The value is stored before the layouts below read it, and unfinished typing is skipped. The
    // serial port is left out because its id is just a position in a list that changes with the
    // ports present; its name is stored further down.
    if (event != EV_Editing && GetConfigModel()->HasItem(ctrlId) && ctrlId != ModelT::MI_PcPort) {
        GetCtrl(ctrlId)->StoreItem(*GetConfigModel(), ctrlId);
        ShowHints();
    }
    if (event == EV_Chosen && ctrlId == ModelT::MI_StreamCond) {
        LayOutCondition();
    } else if (event == EV_Chosen && ctrlId == ModelT::MI_InterfacePort) {
        LayOutInterface();
    } else if (event == EV_Chosen && ctrlId == ModelT::MI_PcPort) {
        const int id = GetComboLine(ctrlId)->GetComboBoxInputCtrl()->GetSelectedId();
        // An id outside the list makes at() throw instead of reading past the end.
        GetConfigModel()->SetItemVal(ctrlId, m_ports.at(static_cast<std::size_t>(id)));
    } else if ((event == EV_Chosen && (ctrlId == ModelT::MI_MemDevice || ctrlId == ModelT::MI_MemDevDir)) ||
               (event == EV_Ticked && ctrlId == ModelT::MI_OutFileChoice)) {
        SetUpFileControls();
    } else if (event == EV_Entered && ctrlId == CT_NewFile) {
        CompleteFileName();
    } else if (event == EV_Chosen && ctrlId == CT_ExistingFile) {
        const auto& files = static_cast<const GUIEx::FileComboLineCtrlC&>(*GetCtrl(ctrlId));
        // Only the name; PrepareFile puts the folder in front of it once F1 is pressed.
        GetConfigModel()->SetItemVal(ModelT::MI_FileStream, files.GetComboBoxDynInputCtrl()->GetSelectedStr());
    }
}

// Gives a typed name the ending .log. "survey" becomes "survey.log" silently, "survey.txt" becomes
// "survey.log" with a message, "Run 12.03" becomes "Run 12.03.log", and "survey.LOG" stays. An
// empty name is stored empty, so the next SetUpFileControls proposes the job's name again.
void FDCConfigControllerC::CompleteFileName()
{
    GUI::ComboLineCtrlC* line = GetComboLine(CT_NewFile);
    StringC name = line->GetStringInputCtrl()->GetString();
    name.Trim();
    const StringC extension = IO::Path::GetExtension(name);
    if (!name.IsEmpty() && extension.CompareNoCase(".log") != 0) {
        // "Run 12.03" ends with a date.
        const bool isNumber =
            extension.GetLength() > 1 && std::iswdigit(static_cast<std::wint_t>(extension.c_str()[1])) != 0;
        name = isNumber ? name + ".log" : IO::Path::ChangeExtension(name, ".log");
        if (!isNumber && !extension.IsEmpty()) {
            GUI::ShowInfoText(Text(M_FDC_ENDING_ADDED));
        }
    }
    line->SetText(name);
    // Or another folder would bring back the proposal.
    GetConfigModel()->SetItemVal(ModelT::MI_FileStreamNew, name);
}

/// The path into the model. False when the user has to choose again.
bool FDCConfigControllerC::PrepareFile()
{
    FDCConfigModelC& model = *GetConfigModel();
    // Taken from the control and not from the model, as the two may differ while the job's folder
    // is in use.
    const int device = static_cast<const ABL::MemoryDeviceCtrlC&>(*GetCtrl(ModelT::MI_MemDevice)).GetSelectedDevice();
    if (!GUIEx::WaitForDevice(device)) {
        return false;
    }
    auto* existing = static_cast<GUIEx::FileComboLineCtrlC*>(GetCtrl(CT_ExistingFile));
    GUIEx::FileComboModelC& files = *existing->GetModel();
    bool isExisting = false;
    model.GetItemVal(ModelT::MI_OutFileChoice, isExisting);
    if (files.GetDevice() != device) {  // the card was out, and the files shown are not its own
        SetUpFileControls();
        // A new file can go on, since its name is read below, after the controls were set up. An
        // existing one has to be picked from the list just read.
        if (isExisting) {
            GUI::ShowInfoText(StringC(0, HT_ChooseFile));
            return false;
        }
    }
    if (isExisting) {
        const StringC name = existing->GetComboBoxDynInputCtrl()->GetSelectedStr();
        if (name.IsEmpty()) {
            GUI::TellMissing(*existing);
            return false;
        }
        // From here on the model holds the full path instead of the bare name.
        return model.SetItemVal(ModelT::MI_FileStream, IO::Path::Combine(files.ComposePath(), name));
    }
    StringC name = GetComboLine(CT_NewFile)->GetStringInputCtrl()->GetString();
    if (!files.ValidateNewFileName(name)) {
        GetCtrl(CT_NewFile)->SetFocus();
        return false;
    }
    const StringC path = IO::Path::Combine(files.ComposePath(), name);
    // The file that is being written already is simply continued.
    if (path == static_cast<const FDCConfigC*>(model.GetSettings())->FindStreamFile()) {
        // Without this exit the file in use would go on to the overwrite question and could be
        // deleted.
        return model.SetItemVal(ModelT::MI_FileStreamNew, path);
    }
    // Consent deletes the old file at once, before the base class has dealt with F1. The name
    // therefore has to be validated, and the file in use ruled out, before this point.
    if (files.ConfirmOverwrite(name)) {
        IO::File::Delete(path);
        return model.SetItemVal(ModelT::MI_FileStreamNew, path);
    }
    // Without consent the name is taken as that of an existing file: the path is stored, the box
    // ticked and the controls are set up anew. False holds F1 back, so that the user sees the
    // switch before pressing it again.
    model.SetItemVal(ModelT::MI_FileStream, path);
    model.SetItemVal(ModelT::MI_OutFileChoice, true);
    SetUpFileControls();
    return false;
}

void FDCConfigControllerC::OnF1Pressed()
{
    const unsigned channel = GetNumber(ModelT::MI_InterfacePort);
    const StringC port = GetConfigModel()->GetItemWStr(ModelT::MI_IpPort);
    if ((channel == SI_Tcp || channel == SI_Udp) && !port.IsEmpty() && !ParseAddress("0.0.0.0", port)) {
        GetCtrl(ModelT::MI_IpPort)->SetFocus();
        GUI::Tell(M_FDC_WRONG_PORT, Text(M_FDC_WRONG_PORT));
    } else if (channel != SI_File || PrepareFile()) {
        // For a file this is reached only after PrepareFile has put the full path into the model.
        AppConfigControllerC::OnF1Pressed();
    }
}

void FDCConfigControllerC::DropChanges()
{
    // Changes go into the model as they are made, so dropping them means reading the settings over
    // them again.
    GetConfigModel()->ReadFromConfig();
}

}  // namespace FDC
