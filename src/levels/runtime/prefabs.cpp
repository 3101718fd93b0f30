/*
 * Turns a kind and an id into the options of a cart. The id picks a row of a built-in table, the
 * row's folder gives the data.json, and each record in that becomes a wagon. A RecordFault raised
 * on the way leaves as a ProgramError that names the path.
 */
#include "levels/runtime/prefabs.h"

#include "engine/base/error.h"
#include "levels/exports/record_fields.h"
#include "lib/storage/data_manager.h"

namespace ruxi::levels {

namespace {

struct PrefabInfo {
    PrefabKind kind;
    int id;
    const char* name;  // of its folder
    double scale;
};

// An id is unique only within its kind: car 1 and train 1 are different rows.
constexpr PrefabInfo prefabs[] = {
    {PrefabKind::car, 1, "truck", 1},
    {PrefabKind::car, 2, "bus", 1.1},
    {PrefabKind::train, 1, "train", 1},
};

const std::string prefabFolder = "assets/prefabs/";

// Picture paths count from the common folder, not from the prefab's own: "truck/a.png" becomes
// "assets/prefabs/truck/a.png".
Wagon readWagon(const RecordFields& record) {
    return {.picture = prefabFolder + record.text("picture"),
            .wheelPicture = prefabFolder + record.text("wheelPicture"),
            .size = record.pair("size"),
            .wheelRadius = record.length("wheelRadius"),
            .wheelBase = record.length("wheelBase")};
}

std::vector<Wagon> readWagons(const std::string& path) {
    const std::optional<Json> data = Data.loadJson(path, Folder::resource);
    std::vector<Wagon> wagons;
    try {
        if (!data) throw RecordFault("it is missing or damaged");
        for (const Json& record : RecordFields(*data).list("wagons"))
            wagons.push_back(readWagon(RecordFields(record)));
        // Whoever gets a result can thus rely on at least one wagon.
        if (wagons.empty()) throw RecordFault("it has no wagons");
    } catch (const RecordFault& fault) {
        throw ProgramError("prefab " + path + ": " + fault.what());
    }
    return wagons;
}

}  // namespace

// The id is compared exactly, so 1.5 matches no row and throws.
CartOptions loadPrefab(PrefabKind kind, double id) {
    for (const PrefabInfo& prefab : prefabs)
        if (prefab.kind == kind && prefab.id == id)
            return {.wagons = readWagons(prefabFolder + prefab.name + "/data.json"),
                    .scale = {prefab.scale, prefab.scale}};
    throw ProgramError("prefab " + Value(id).toText() + " not exists");
}

}  // namespace ruxi::levels
