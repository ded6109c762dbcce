#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

#include <memory>

namespace ABL {

/// A static object in a library; registers while the library loads and withdraws at unload.
class VELLOR_EXPORT BusinessFactoryI {
public:
    explicit BusinessFactoryI(unsigned id);
    virtual ~BusinessFactoryI();

    BusinessFactoryI(const BusinessFactoryI&) = delete;
    BusinessFactoryI& operator=(const BusinessFactoryI&) = delete;

    unsigned GetId() const { return m_uId; }

    // Both ask IsAvailable first.
    virtual std::shared_ptr<BusinessI> CreateShared() = 0;
    virtual BusinessI* Create() = 0;
    virtual bool IsAvailable() { return true; }

private:
    unsigned m_uId;
};

/// A new object for each request.
template <class T, unsigned ID>
class BusinessFactoryC : public BusinessFactoryI {
public:
    BusinessFactoryC() : BusinessFactoryI(ID) {}

    std::shared_ptr<BusinessI> CreateShared() override { return std::shared_ptr<BusinessI>(Create()); }
    BusinessI* Create() override { return IsAvailable() ? new T : nullptr; }
};

}  // namespace ABL
