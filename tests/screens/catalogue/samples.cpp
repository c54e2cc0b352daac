/*
 * Defines a sample that opens ExampleHeroPanel with entry 17, so the bag needs eighteen heroes.
 */
#include "samples.h"

#include "ExampleHeroPanel.h"
#include "data_center.h"

namespace {

const Sample hero{ExampleHeroPanel::key,
                  [] { gameUI().add<ExampleHeroPanel>().show(*dataCenter().cardBagData()[17]); }};

}  // namespace
