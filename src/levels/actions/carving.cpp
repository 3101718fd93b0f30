/*
 * Makes tracks into ground that can be dug away, and digs the holes. The `destructible_terrain`
 * order finds or chooses the layer of its track, has that layer drawn through a render target and
 * keeps both as a record in the context's enterFrames. carveTerrain() later collects these
 * records, through the sub-levels as well, and cuts those that the cutter meets. Ground is
 * therefore found only where the order has already run.
 */
#include "levels/actions/carving.h"

#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

class TerrainRecord : public LevelPart, public Terrain {
  public:
    using Terrain::Terrain;
};

Ref<Group> groupNamed(const Ref<Group>& within, const std::string& name) {
    // Direct children come first, then the search goes down into each child in turn. A render
    // target that took the place of a group is looked through to that group, or layers already
    // prepared could not be found by name.
    if (const Ref<Group> found = within->child(name).as<Group>()) return found;
    for (const Ref<DisplayObject>& child : within->children()) {
        const Ref<RenderTarget> standIn = child.as<RenderTarget>();
        const Ref<Group> group = standIn ? Ref(&standIn->group()) : child.as<Group>();
        if (const Ref<Group> found = group ? groupNamed(group, name) : nullptr) return found;
    }
    return {};
}

// The group that holds the terrain, or is to hold it from now on.
Ref<Group> layerOf(const Action& action) {
    // First the groups around the target are tried, from the inside out, and a match needs no
    // move. The topmost group is never chosen here, because the loop ends at a group without a
    // parent. With an empty name the target's own parent matches at once, unless that is the
    // topmost.
    const std::string name = action.text("layer");
    for (Group* group = action.target->parent(); group && group->parent(); group = group->parent())
        if (name.empty() || group->name == name) return group;
    // The nearest of that name: a road holds the groups of many pieces.
    for (Group* group = action.target->parent(); group; group = group->parent())
        if (const Ref<Group> layer = groupNamed(group, name)) {
            layer->insert(action.target);
            return layer;
        }
    throw ProgramError("layer " + name + " not exist in " + levelNameOf(action.target));
}

Ref<RenderTarget> renderTargetOf(LevelContext& context, const Ref<Group>& layer) {
    // Terrains of one layer share one render target, found through the records of those prepared
    // before. Only the first terrain of a layer replaces it, since a layer can be stood in for
    // once.
    for (const Ref<TerrainRecord>& known : context.enterFrames.all<TerrainRecord>())
        if (known->rt()->layer() == layer) return known->rt();
    const Ref<RenderTarget> rt = RenderTarget::replace(layer);
    // It goes with the layer, which may outlive this level.
    layer->addRemovalHook([rt = rt.get()] { rt->removeSelf(); });
    // The camera comes after the first orders.
    context.timerMgr.setTimeout(1, [rt] { rt->followScreen(); });
    return rt;
}

void prepareTerrain(LevelContext& context, Action& action) {
    const Ref<GodotBezierTrack> track = action.target.as<GodotBezierTrack>();
    if (!track)
        throw ProgramError("terrain " + uniqueNameOf(action.target) + " is no track in " +
                           levelNameOf(action.target));
    // A track with the id 12 is recorded as "12 terrain". A second order for it finds that key and
    // leaves, so the track keeps the holes it has.
    const std::string key = track->idText() + " terrain";
    if (track->isRemoved() || context.enterFrames.find(key)) return;
    const Ref<RenderTarget> rt = renderTargetOf(context, layerOf(action));
    // layerOf() may just have moved the track into this layer, so the picture is brought up to
    // date before the terrain is recorded.
    rt->update();
    track->marks.set("interactType", "destructible_terrian");
    context.enterFrames.add(new TerrainRecord(track, rt), key);
}

std::vector<Ref<TerrainRecord>> terrainsOf(const LevelContext& context) {
    std::vector<Ref<TerrainRecord>> terrains = context.enterFrames.all<TerrainRecord>();
    for (const Ref<LevelContext>& subLevel : context.subLevels())
        std::ranges::copy(terrainsOf(*subLevel), std::back_inserter(terrains));
    return terrains;
}

}  // namespace

bool carveTerrain(const LevelContext& ctx, const Cutter& cutter) {
    const std::vector<Ref<TerrainRecord>> terrains = terrainsOf(ctx);
    const auto isUnderCentre = [&](const auto& terrain) { return terrain->contains(cutter.worldPosition); };
    if (std::ranges::none_of(terrains, isUnderCentre)) return false;
    // The neighbours too: a hole erases the picture of all that lies behind it in the layer.
    for (const Ref<TerrainRecord>& terrain : terrains) {
        // The centre decides whether anything is cut, this test decides what. With the centre in
        // one track and the rim reaching into the next, both get the hole.
        if (!terrain->meets(cutter)) continue;
        terrain->createDestruction(cutter);
        terrain->rt()->update();
    }
    return true;
}

ActionTypes carvingActions() {
    return {{"destructible_terrain", Listed::outside, {textProperty("layer", {})}, runs(prepareTerrain)}};
}

}  // namespace ruxi::levels
