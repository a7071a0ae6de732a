/*
 * Runs the builders of the clearings, the map's fixtures, the spurs and each chunk that has one on
 * throwaway sites, and keeps only the footprints they claim.
 */
#include "content/city/Survey.h"

#include "content/city/CityChunks.h"
#include "content/city/CityMap.h"
#include "content/city/Clearings.h"
#include "content/city/Infill.h"
#include "content/city/site/Site.h"

namespace Zolvan {
namespace {

void ClaimClearings(Site& site)
{
    for (const Outline& clearing : Clearings::All())
        site.Claim(LandUse::Open, clearing);
}

} // namespace

const std::vector<Footprint>& Survey()
{
    // Built on the first call; C++ makes other threads wait for it. No builder run here may call
    // Survey(), as re-entering the initialiser is undefined.
    static const std::vector<Footprint> survey = [] {
        std::vector<Footprint> all;
        const auto take = [&all](const std::function<void(Site&)>& build) {
            Site site;
            build(site);
            all.insert(all.end(), site.Footprints().begin(), site.Footprints().end());
        };
        take(ClaimClearings);
        take(CityMap::Fixtures);
        take(Infill::ClaimSpurs);
        for (const CityChunk& chunk : CityChunks()) {
            if (chunk.place)
                take(chunk.place);
        }
        return all;
    }();
    return survey;
}

} // namespace Zolvan
