/*
 * Makes web pages of the pictures that belong to exported objects, and puts pages and pictures
 * into the folder Img. The constructor reads the picture links of the whole job into a map by
 * owner. WritePage looks its owners up there, writes one page and notes the files shown, with
 * their total size. CopyImages then copies the noted files, so it has to come after the last page.
 * Failures gather in m_bGood.
 */
#include "SHP_ImagesToHtml.h"

#include "API_File.h"
#include "API_Log.h"
#include "GUI_Format.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_XmlStreamWriter.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbJob.h"
#include "SDI_ImgImage.h"

#include <algorithm>

namespace SHP {
namespace {

constexpr wchar_t FOLDER[] = L"Img";

constexpr char STYLE_SHEET[] =
    "body {background-color: white;font-family: Arial, Helvetica, sans-serif;font-size: 11px;text-align: center;}"
    "#container {text-align: left;background-color : white;margin: auto;}"
    "h1 {font-size: 200%;text-align: center;background-color: #FF0033;color: #FFFFFF;border-style: solid;"
    "border-width: 1px;border-color: #cccccc;}"
    "div.image {float: left;width: 215px;background-color: #e6e6e6;margin: 2% 1%;padding: 5px;border-style: solid;"
    "border-width: 1px;border-color: #cccccc;}"
    "div.imgDate {text-align: center;}"
    "a img {border: none;}";

// Leaves html, body and the container div open, so that what the caller writes next goes inside
// them.
void WritePageHead(IO::XmlStreamWriterC& page, const StringC& title)
{
    page.StartElement("html").StartElement("head").StartElement("link");
    page.WriteAttribute("rel", "STYLESHEET").WriteAttribute("type", "text/css").WriteAttribute("href", "styles.css");
    page.EndElement();
    page.StartElement("title").WriteText(title.c_str()).EndElement().EndElement();
    page.StartElement("body").StartElement("div").WriteAttribute("id", "container");
    page.StartElement("h1").WriteText(title.c_str()).EndElement();
}

void WriteImageBlock(IO::XmlStreamWriterC& page, const StringC& file, double time)
{
    page.StartElement("div").WriteAttribute("class", "image");
    page.StartElement("div").WriteAttribute("class", "imgPicture");
    // The bare file name is enough as a link, because CopyImages puts the pictures into the same
    // folder as the page.
    page.StartElement("a").WriteAttribute("href", file.c_str());
    page.StartElement("img").WriteAttribute("src", file.c_str());
    page.WriteAttribute("width", 214).WriteAttribute("height", 160);
    page.EndElement().EndElement().EndElement();
    page.StartElement("div").WriteAttribute("class", "imgDate");
    page.WriteText((GUI::Date2String(time) + L" " + GUI::Time2String(time)).c_str());
    page.EndElement().EndElement();
}

/// With letters of any language, and none that a file name cannot have.
StringC MakePageName(const wchar_t* kind, const StringC& name, unsigned ownerId)
{
    StringC file;
    // The id keeps pages apart whose names are equal or become so by the replacement. A point
    // "A/1" with id 17 gives P_Ax1_17.html, provided the slash is not allowed.
    file.Format(L"%s_%s_%u.html", StringC(kind), name, ownerId);
    std::wstring allowed = file.c_str();
    std::ranges::replace_if(
        allowed, [](wchar_t character) { return !API::IsFileNameCharacter(character); }, L'x');
    return StringC(allowed);
}

}  // namespace

ImagesToHtmlC::ImagesToHtmlC(ODM::DbDatabaseC* job, const std::filesystem::path& exportFolder)
    : m_exportFolder(exportFolder)
{
    ReadImages(job);
    // A job without linked pictures gets neither folder nor style sheet.
    if (!m_images.empty()) {
        std::error_code error;
        std::filesystem::create_directories(m_exportFolder / FOLDER, error);
        m_bGood =
            !error && API::WriteWholeFile(StringC((m_exportFolder / FOLDER / "styles.css").string()), STYLE_SHEET);
    }
}

/// All at once: a search for each exported object would take minutes in a big job.
void ImagesToHtmlC::ReadImages(ODM::DbDatabaseC* job)
{
    const StringC folder = job->GetFolder() + job->GetInfo().GetSubFolder();
    m_jobFolder = IO::Path::ToFilesystemPath(IO::Path::Combine(folder, job->GetJob()->GetFolderName(1)));
    for (auto hit = ODM::DbImgImageInstanceExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
        const ODM::DbImgImageInstanceRefC instance = hit.Get();
        const unsigned owner = instance->GetOwnerId();
        // Without an owner there is no object on whose page the picture could appear.
        if (owner == 0) {
            continue;
        }
        const SDI::ImgImageC image = instance->GetImage()->GetImage();
        const StringC file = image.GetName() + L"." + image.GetExtension();
        // The name is later joined to the job folder and to Img. With a separator in it, it would
        // lead to another folder, so such a picture is left out.
        if (file.Find(L"/") < 0 && file.Find(L"\\") < 0) {
            m_images[{instance->GetOwnerKind(), owner}].push_back({file, image.GetTimeStamp()});
        }
    }
    for (auto& [owner, images] : m_images) {
        // Sorted by time within an owner; pictures with the same time keep the order of the query.
        // A page for several owners shows them owner by owner, not in one sequence of time.
        std::ranges::stable_sort(images, {}, &ImageT::m_dTimeStamp);
    }
}

StringC ImagesToHtmlC::WritePage(ODM::DbImgImageInstanceC::OwnerTypeT ownerKind, const std::vector<unsigned>& owners,
                                 const StringC& name)
{
    std::vector<ImageT> images;
    for (const unsigned owner : owners) {
        if (const auto found = m_images.find({ownerKind, owner}); found != m_images.end()) {
            images.insert(images.end(), found->second.begin(), found->second.end());
        }
    }
    // An empty result tells the caller that there is no page to link to. It also covers an empty
    // list of owners, so owners.front() below has something to return.
    if (images.empty()) {
        return {};
    }
    const bool isPoint = ownerKind == ODM::DbImgImageInstanceC::IOT_POINT;
    const StringC file = MakePageName(isPoint ? L"P" : L"F", name, owners.front());
    try {
        IO::XmlStreamWriterC page(IO::Path::Combine(IO::Path::Combine(StringC(m_exportFolder.string()), FOLDER), file));
        page.SetBlankBeforeEnd(true);
        WritePageHead(page, name);
        page.StartElement("div").WriteAttribute("class", "images");
        for (const ImageT& image : images) {
            WriteImageBlock(page, image.m_strFile, image.m_dTimeStamp);
            // A picture shown on several pages counts once: one of 2 MB linked to two points adds
            // 2 MB, not 4. A file whose size can't be read adds nothing.
            if (m_shown.insert(image.m_strFile).second) {
                std::error_code error;
                const auto size = std::filesystem::file_size(m_jobFolder / image.m_strFile.ToUtf8(), error);
                m_uTotalSize += error ? 0 : size;
            }
        }
        page.EndElement();
        // Inside the try, so that a failure in finishing the page is caught as well.
        page.Close();
    } catch (const IO::IOException& failure) {
        API::Log("SHP_Layerdrop", 6, "Page of pictures: %s", failure.m_strMessage);
        m_bGood = false;
        return {};
    }
    // Relative to the export folder, so the link still works when the whole folder is moved.
    return IO::Path::Combine(FOLDER, file);
}

// False means either a failed copy, which also clears m_bGood, or that ReportProgress returned
// false, which leaves it as it was. If m_bGood was already false, this ends after the first
// picture.
bool ImagesToHtmlC::CopyImages(EXP::BaseDataInfoC& info)
{
    for (const StringC& name : m_shown) {
        const std::filesystem::path source = m_jobFolder / name.ToUtf8();
        std::error_code error;
        if (std::filesystem::is_regular_file(source, error)) {
            std::filesystem::copy_file(source, m_exportFolder / FOLDER / name.ToUtf8(),
                                       std::filesystem::copy_options::overwrite_existing, error);
            m_bGood = m_bGood && !error;
        } else {
            // A lost picture is logged but is no failure; it still counts below, so the progress
            // can reach 100.
            API::Log("SHP_Layerdrop", 4, "The job has lost its picture %s", name);
        }
        ++info.m_iImages;
        // The third of eight pictures gives 37. m_iImages has to be 0 at the start for the last
        // one to give 100. The division is sound, as the loop runs just when m_shown holds
        // something.
        const int percent = info.m_iImages * 100 / static_cast<int>(m_shown.size());
        if (!m_bGood || !info.ReportProgress(percent, EXP::ProgressI::PS_CopyingImages)) {
            return false;
        }
    }
    return true;
}

}  // namespace SHP
