#pragma once

#include "ODM_PointRows.h"

#include <string>
#include <unordered_set>

// Lists of points by time, also of a job that was monitored for years. What was stored long ago is packed in its table
// `listing`, in blocks of 32,768 record ids: the rows, and the times of the first and the last one. Where these aren't
// in the order of storing, or levelling stored points, the block has no rows, and its points are read. Any change of
// them removes the block; new ones have higher ids than all that is packed.

namespace ODM {

class DbQueryC;
class DbStatementC;
class DbStoreC;

constexpr int BLOCK_BITS = 15;  ///< of a record id, those that a block leaves open

/// The table, and what removes a block.
std::string GetListingSchema();

/// What a list without filter shows. Jobs hold it packed: another one needs a table of another name.
DbQueryC GetListedPoints();
/// Before all others when there is none.
double GetTime(const DbStatementC& row, int column);

/// Those by time, but for some.
PointRowsC ReadListing(DbStoreC& store, const std::unordered_set<unsigned>& without);

/// Whether the job has a block that is complete and not packed.
bool HasUnpacked(DbStoreC& store);
/// Packs one of them. False when there is none.
bool PackNextBlock(DbStoreC& store);

}  // namespace ODM
