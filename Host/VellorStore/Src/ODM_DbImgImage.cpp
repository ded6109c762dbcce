/*
 * Keeps a picture as an image record of a job: a name, a type, a time stamp and fields such as
 * ".Extension" and ".Width". Create takes the record through SetImage and adds an image instance
 * without an owner within the same step, and Delete removes the instances before the record. The
 * pixels are not handled here: GetFile makes up the path of the picture's file from the name and
 * the extension, which is why SetImage is strict about both.
 */
#include "ODM_DbImgImage.h"

#include "ODM_DbImgImageInstance.h"
#include "ODM_DbRecord.h"
#include "SDI_ImgImage.h"

namespace ODM {
namespace {

int GetTypeOf(const StringC& extension)
{
    // The extensions are written without a dot and compared without regard to case: "JPG" is
    // found, ".jpg" is not.
    const std::pair<const char*, int> types[] = {
        {"jpg", DbImgImageC::IT_Jpg},  {"jpeg", DbImgImageC::IT_Jpg}, {"tif", DbImgImageC::IT_Tif},
        {"tiff", DbImgImageC::IT_Tif}, {"raw", DbImgImageC::IT_Raw},  {"bmp", DbImgImageC::IT_Bmp},
        {"mpg", DbImgImageC::IT_Mpg},  {"avi", DbImgImageC::IT_Avi},
    };
    for (const auto& [name, type] : types) {
        if (extension.CompareNoCase(name) == 0) {
            return type;
        }
    }
    // An extension that is not in the table is no error, the picture gets type 0.
    return 0;
}

}  // namespace

DbImgImageRefC DbImgImageC::Create(DbDatabaseC* job, const SDI::ImgImageC& image)
{
    // SetImage and the instance's Create open steps of their own inside this one. When SetImage
    // refuses a name, this step is left without its Commit.
    DbStepC step;
    DbImgImageRefC record(job, InsertRecord(job, DK_Image, StringC()));
    record.SetImage(image);
    record.SetType(GetTypeOf(image.GetExtension()));
    // Lists of pictures walk the instances.
    DbImgImageInstanceC::Create(record, DbObjectC());
    step.Commit();
    return record;
}

SDI::ImgImageC DbImgImageC::GetImage() const
{
    SDI::ImgImageC image;
    image.SetName(GetName());
    image.SetExtension(GetTextValue(".Extension"));
    image.SetDescription(GetTextValue(".Description"));
    image.SetWidth(GetValue(".Width").GetUShortVal());
    image.SetHeight(GetValue(".Height").GetUShortVal());
    image.SetTimeStamp(GetTimeStamp());
    return image;
}

void DbImgImageC::SetImage(const SDI::ImgImageC& image)
{
    // The names make up the path of a file.
    for (const StringC& part : {image.GetName(), image.GetExtension()}) {
        // Find gives the position, so a separator at the very start counts too, with 0. The test
        // comes before the step, so a refused name changes no field.
        if (part.Find("/") >= 0 || part.Find("\\") >= 0) {
            throw DbErrorC(DbErrorC::DE_General, "no name for a picture: " + part.ToUtf8());
        }
    }
    DbStepC step;
    SetName(image.GetName());
    SetValue(".Extension", image.GetExtension());
    SetValue(".Description", image.GetDescription());
    SetValue(".Width", image.GetWidth());
    SetValue(".Height", image.GetHeight());
    SetTimeStamp(image.GetTimeStamp());
    step.Commit();
}

std::filesystem::path DbImgImageC::GetFile() const
{
    // The name "P1" with the extension "jpg" gives Images/P1.jpg in the folder of the job.
    return GetDatabase()->GetJobFolder() / "Images" / (GetName() + L"." + GetTextValue(".Extension")).ToUtf8();
}

DbOPTInstrumentSetupRefC DbImgImageC::GetSetup() const
{
    return {GetDatabase(), GetReference(".Setup")};
}

void DbImgImageC::SetSetup(const DbOPTInstrumentSetupC& setup)
{
    SetReference(".Setup", setup);
}

void DbImgImageC::Delete()
{
    DbStepC step;
    // The instances refer to their picture by the field ".Image". They go first, within the same
    // step, so that none is left that points to a missing picture.
    WriteRecord(*this,
                "DELETE FROM object WHERE kind = 20 AND name NOT NULL AND ? = "
                "(SELECT value FROM field WHERE object = object.id AND key = '.Image')");
    DbObjectC::Delete();
    step.Commit();
}

}  // namespace ODM
