/*
 * Provides reference-counted list entries with a name and a time stamp, and a comparator that
 * orders them by one or the other. The comparator takes smart pointers, so a sort rearranges the
 * pointers and leaves the entries in place.
 */
#pragma once

#include "API_String.h"
#include "GMP_RefCountPtr.h"

namespace WP {

enum SortOrderT { SO_Name = 1, SO_LastUsed = 2 };

/// Entry of a list that can be sorted by name or with the last used one first.
class LastUsedItemC : public GMP::RefCountC {
public:
    // Refers to the member itself, so a later SetName changes what the caller sees.
    virtual const StringC& GetName() const { return m_strName; }
    virtual void SetName(const StringC& name) { m_strName = name; }
    virtual double GetLastUsed() const { return m_dLastUsed; }
    virtual void SetLastUsed(double stamp) { m_dLastUsed = stamp; }
    virtual double GetRecordValue() const { return m_dRecordValue; }
    virtual void SetRecordValue(double value) { m_dRecordValue = value; }

private:
    StringC m_strName;
    // Stays 0 until a stamp is set.
    double m_dLastUsed = 0.0;
    double m_dRecordValue = 0.0;
};

/// A stored setout task.
class TaskItemC : public LastUsedItemC {
public:
    unsigned GetRecordId() const { return m_uRecordId; }
    void SetRecordId(unsigned id) { m_uRecordId = id; }
    bool IsOnlyChecked() const { return m_bOnlyChecked; }  ///< nobody has staked from it
    void SetOnlyChecked(bool isOnlyChecked) { m_bOnlyChecked = isOnlyChecked; }
    virtual const StringC& GetCreator() const { return m_strCreator; }
    virtual void SetCreator(const StringC& creator) { m_strCreator = creator; }
    virtual const StringC& GetDescription() const { return m_strDescription; }
    virtual void SetDescription(const StringC& description) { m_strDescription = description; }

private:
    unsigned m_uRecordId = 0;
    // Starts as false, so an entry counts as staked from until SetOnlyChecked says otherwise.
    bool m_bOnlyChecked = false;
    StringC m_strCreator;
    StringC m_strDescription;
};

/// For a standard sort.
class LastUsedItemLessC {
public:
    explicit LastUsedItemLessC(SortOrderT order) : m_eOrder(order) {}
    // Has to give false both ways for equal entries, as std::sort requires a strict weak ordering.
    bool operator()(const GMP::RefCountPtrC<LastUsedItemC>& a, const GMP::RefCountPtrC<LastUsedItemC>& b) const;

private:
    SortOrderT m_eOrder;
};

}  // namespace WP
