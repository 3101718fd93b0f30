#pragma once

#include "levels/documents/lh_parallax_node.h"
#include "levels/documents/tag_collisions.h"

namespace ruxi::levels {

// Builds a level document, and is then the directory of what it has built. Its view is the main layer: the
// last one at the top of the document. The directory is its own, so it still answers when a LoaderManager
// has taken the nodes out of the layer. Most callers want loadLevel() of load_level.h.
class VandemapLoader : public LevelPiece {
  public:
    // A sprite that a dynamic load has not made.
    struct DeferredSprite {
        SpriteInfo info;
        Ref<LHLayer> parent;
    };

    // Reads the file from the levels folder, or else under its bare name; builds nothing yet. Null, with
    // a console line, when it is missing or foreign.
    static Ref<VandemapLoader> initWithContentOfFile(const std::string& fileName,
                                                     const VandemapSettings& settings = levelSettings());
    VandemapLoader(LevelDocument document, std::string fileName, VandemapSettings settings);

    const LevelDocument document;
    const VandemapSettings settings;
    TagCollisions collisions;

    // All the steps below, with bodies, reporting its progress. The world must have been started.
    void instantiateObjects();
    void createGravity() const;  // unless the document's is zero
    void createAllNodes();
    void createBackgroundColor();
    void removeBackgroundColor();
    void createJoints() override;
    void createParallaxes();
    void createPhysicBoundaries();
    // Nothing, with a console line, for a document without boundaries.
    std::optional<Frame> getPhysicBoundariesRect() const;

    // Tracks move, and get their bodies, along with the sprites: also those outside the main layer.
    void translateSprite(double dx, double dy) override;
    void createPhysics() override;
    void setPaused(bool isPaused) override;
    // Every layer, joint and parallax node goes, also those hidden by a later one.
    void removeSelf() override;

    // The nodes below the main layer.
    const NodeList& nodes() const;
    Ref<LHLayer> layerWithUniqueName(std::string_view name) const;  // the main layer too
    std::vector<Ref<LHLayer>> allLayers() const;                    // the main layer last
    Ref<Group> batchWithUniqueName(std::string_view name) const override;
    std::vector<Ref<LHLayer>> getBatchesByName(std::string_view name) const;
    std::vector<Ref<DisplayObject>> spritesWithTag(int tag) const override;   // not those of nested layers
    Ref<LHParallaxNode> parallaxWithUniqueName(std::string_view name) const;  // the last of that name
    const std::vector<Ref<LHParallaxNode>>& allParallaxes() const { return parallaxes_; }
    const std::vector<DeferredSprite>& dynamicLoadedSprites() const { return deferred_; }
    // In the loader that is given first, then in all that exist, the oldest first.
    static Ref<LHBezier> findTrack(std::string_view name, const VandemapLoader* own);

    // These add a sprite to the main layer, and return null when they cannot make one.
    Ref<LHSprite> addSprite(const SpriteInfo& info);
    // Another one like a sprite of the document.
    Ref<LHSprite> createSpriteWithUniqueName(std::string_view name);

    // For a sprite whose joint has gone.
    void forgetJoint(const Ref<physics::Joint>& joint);

  private:
    struct TopLayer {
        Ref<LHLayer> layer;
        NodeList nodes;
    };
    ~VandemapLoader() override { unregister(); }
    Ref<LHLayer> createLayer(Group& parent, const LayerInfo& info);
    Ref<LHSprite> createSprite(Group& parent, const SpriteInfo& info);
    Ref<LHBezier> ownTrack(std::string_view name) const;
    void unregister();

    std::vector<TopLayer> layers_;
    std::vector<Ref<LHSprite>> madeSprites_;  // all that point back here
    std::vector<DeferredSprite> deferred_;
    std::vector<Ref<LHParallaxNode>> parallaxes_;
    std::vector<Ref<physics::Joint>> hiddenJoints_;
    Ref<Rect> background_;
};

}  // namespace ruxi::levels
