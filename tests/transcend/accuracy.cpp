/*
 * Holds each of mathFunctions() to its own error limit per flavour. The flavour constants index
 * both the names and the limits.
 */
#include <gtest/gtest.h>

#include "transcend/functions.h"

namespace {

TEST(VectorMath, IsAccurate) {
    const char* names[] = {"LA", "HA", "EP"};
    for (auto& function : mathFunctions())
        for (int flavour : {flavourLA, flavourHA, flavourEP}) {
            WorstCase worst = function.worst(flavour, 20000);
            EXPECT_LE(worst.units, function.largest[flavour])
                << function.name << ", " << names[flavour] << ", at " << worst.at;
        }
}

}  // namespace
