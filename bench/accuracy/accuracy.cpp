// Prints the largest error of every function of vector math at each of its accuracies, in units in
// the last place and as correct bits, over dense samples of its whole range.
#include <cstdio>

#include "transcend/functions.h"

int main() {
    printf("%-20s  %15s  %15s  %15s\n", "worst: units, bits", "24 or 53 bits", "21 or 50 bits", "11 or 26 bits");
    for (auto& function : mathFunctions()) {
        printf("%-20s", function.name.c_str());
        for (int flavour : {flavourHA, flavourLA, flavourEP}) {
            WorstCase worst = function.worst(flavour, 200000);
            printf("  %10.3g %4.1f", worst.units, worst.correctBits());
        }
        puts("");
    }
}
