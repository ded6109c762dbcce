#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbObject.h"

#include <filesystem>

namespace SDI {
class ImgImageC;
}

namespace ODM {

class DbImgImageRefC;

/// A picture. Its file lies in the job's Images folder.
class VELLOR_EXPORT DbImgImageC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum TypeT { IT_Jpg = 1, IT_Tif = 2, IT_Raw = 3, IT_Bmp = 4, IT_Mpg = 5, IT_Avi = 6 };

    /// With a first instance that belongs to nothing. A name with a path separator is refused.
    static DbImgImageRefC Create(DbDatabaseC* job, const SDI::ImgImageC& image);

    SDI::ImgImageC GetImage() const;
    void SetImage(const SDI::ImgImageC& image);
    /// 0 for a file of another type.
    int GetType() const { return GetIntegerValue(".Type"); }
    void SetType(int type) { SetValue(".Type", type); }
    double GetTimeStamp() const { return GetRealValue(".TimeStamp"); }
    void SetTimeStamp(double time) { SetValue(".TimeStamp", time); }
    int GetTag() const { return GetIntegerValue(".Tag"); }
    void SetTag(int tag) { SetValue(".Tag", tag); }
    DbOPTInstrumentSetupRefC GetSetup() const;
    void SetSetup(const DbOPTInstrumentSetupC& setup);
    double GetHz() const { return GetRealValue(".Hz"); }
    void SetHz(double hz) { SetValue(".Hz", hz); }

    std::filesystem::path GetFile() const;

    /// With its instances. The file is left to the caller, who knows when this can't be undone any more.
    void Delete() override;
};

class VELLOR_EXPORT DbImgImageRefC : public DbRefT<DbImgImageC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbImgImageIteratorC : public DbIteratorT<DbImgImageRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbImgImageExtentC : public DbExtentT<DbImgImageRefC, DbImgImageIteratorC, DK_Image> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
