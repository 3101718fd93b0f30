#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/courses/spine_role.h"
#include "spare/free_morphing/cut_part.h"

namespace ruxi::spare {

// Holds the parts that have been cut off a role, each where the role shows it. They can be filled and drawn
// on.
class CutoffManager : public Group {
  public:
    // The role must stand still.
    explicit CutoffManager(Ref<SpineRole> role);

    // What can be cut off, back to front.
    const std::vector<RolePart>& roleParts() const { return roleParts_; }
    bool isCutOff(int index) const { return parts_.contains(index); }
    int partCount() const { return static_cast<int>(parts_.size()); }
    CutPart& cutOff(int index, const std::string& paper);
    // The parts, and nothing else.
    Group& cutoffGroup() const { return *cutoffGroup_; }

    // From now on a touch does nothing, chooses a part (at first the largest), or draws on the part where it
    // begins.
    void prepareToCut() { prepare(Tool::none); }
    void prepareToColor() { prepare(Tool::fill); }
    void prepareToDraw() { prepare(Tool::brush); }
    // Fills the chosen part, if there is one.
    void setFillColor(const std::string& textureName);
    // Each stroke takes a copy.
    void setBrush(std::shared_ptr<BaseBrush> brush) { brush_ = std::move(brush); }

    CutoutData serialize() const;
    std::vector<DocumentFile> getPaints() const;
    // Leaves out records of unknown slots and papers, and paintings that lie in another folder.
    void deserialize(const CutoutData& cutouts);

  protected:
    void build() override;

  private:
    enum class Tool { none, fill, brush };
    void prepare(Tool tool);
    void choose(CutPart* part);
    CutPart* largestPart() const;
    bool touch(CutPart& part, TouchEvent& event);

    Ref<SpineRole> role_;  // owns the slots of the parts
    std::vector<RolePart> roleParts_;
    std::map<int, Ref<CutPart>> parts_;  // by their place among those
    Ref<Group> cutoffGroup_, marker_;
    CutPart* chosen_ = nullptr;
    Tool tool_ = Tool::none;
    std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
};

}  // namespace ruxi::spare
