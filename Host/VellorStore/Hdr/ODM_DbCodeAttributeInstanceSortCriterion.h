#pragma once

#include "ODM_DbSortCriterion.h"
