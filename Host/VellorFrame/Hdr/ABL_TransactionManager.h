#pragma once

#include "ODM_DbTransaction.h"

namespace ABL {

using TransactionManagerC = ODM::DbTransactionC;

}  // namespace ABL
