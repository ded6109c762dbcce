#include "ABL_DataExchange.h"

namespace ABL {

DataExchangeC::~DataExchangeC() = default;

template <class T>
bool DataExchangeC::Get(const char* name, T& value) const
{
    const auto found = m_items.find(name);
    const T* const item = found != m_items.end() ? std::get_if<T>(&found->second) : nullptr;
    if (item != nullptr) {
        value = *item;
    }
    return item != nullptr;
}

template bool DataExchangeC::Get(const char*, bool&) const;
template bool DataExchangeC::Get(const char*, int&) const;
template bool DataExchangeC::Get(const char*, double&) const;
template bool DataExchangeC::Get(const char*, StringC&) const;

}  // namespace ABL
