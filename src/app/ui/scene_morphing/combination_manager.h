#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/courses/spine_partial_render.h"
#include "app/ui/scene_morphing/morph_document.h"
#include "app/ui/scene_morphing/painted_part.h"

namespace ruxi::morphing {

// All changeable parts of a checked character, on top of a group.
Ref<SpinePartialRender> createCombinedRole(Group& parent, const Character& character);

// Follows the character that a page shows, lets its parts be filled and drawn on, and saves it as a
// morph document. A character has no painted parts until it is first prepared or restored.
class CombinationManager {
  public:
    explicit CombinationManager(std::string roleName) : roleName_(std::move(roleName)) {}
    CombinationManager(const CombinationManager&) = delete;
    ~CombinationManager() { releaseParts(); }

    void setTarget(Ref<SpinePartialRender> role, CombinationKey combination);
    const Ref<SpinePartialRender>& role() const { return role_; }
    const CombinationKey& currentCombinationKey() const { return combination_; }

    // From now on a touch fills the part under it, or draws on it.
    void prepareToColor() { prepare(Tool::fill); }
    void prepareToDraw() { prepare(Tool::brush); }

    // A texture's name, such as "large/img_300". Before there is one, nothing is filled.
    void setFillColor(std::string textureName) { fillColor_ = std::move(textureName); }
    // All parts share one brush.
    void setBrushSizeScale(double scale) { brush_->setSizeScale(scale); }
    void setBrushMode(BrushMode mode) { brush_->setMode(mode); }
    void setBrushColor(std::string_view hex) { brush_->setColor(hex); }
    void loadBrushPreset(const BrushPreset& preset) { brush_->loadPreset(preset); }
    bool isEraserMode() const { return brush_->isEraserMode(); }

    MorphDocument serialize() const;
    std::vector<DocumentFile> getPaints() const;
    // The document, the paintings and a thumbnail; nothing changes on the screen. `done` tells whether
    // all is safe, also when the manager is gone by then.
    void saveToFile(const SavedDrawing& entry, std::function<void(bool)> done) const;
    // Brings back the fills and paintings of the document that the character was made from.
    void restore(const MorphDocument& document, const std::string& dataDir);

  private:
    enum class Tool { none, fill, brush };
    void prepare(Tool tool);
    void makeParts();
    void releaseParts();
    bool touch(PaintedPart& part, const TouchEvent& event);

    std::string roleName_;
    Ref<SpinePartialRender> role_;
    CombinationKey combination_;
    std::vector<PaintedPart> parts_;  // back to front
    Tool tool_ = Tool::none;
    std::string fillColor_;
    std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
};

}  // namespace ruxi::morphing
