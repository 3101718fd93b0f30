#pragma once

#include <map>
#include <string>
#include <vector>

#include "spare/free_morphing/cut_line.h"
#include "spare/free_morphing/cutoff_manager.h"
#include "spare/free_morphing/texture_pickers.h"

namespace ruxi::spare {

// A role in dotted lines on a sheet of paper, over a row of other papers. A finger that follows the line of a
// part cuts it off.
class CutScene : public Group {
  public:
    // Of a role that can be cut out.
    explicit CutScene(std::string roleName) : roleName_(std::move(roleName)) {}

    Signal<> onCutoff;  // a part has come off

    CutoffManager& cutoffMgr() const { return *cutoffMgr_; }
    SpineRole& role() const { return *role_; }
    // A page may move it in among its other tools.
    PaperPicker& paperPicker() const { return *paperPicker_; }
    void changeCurrentPaper(const std::string& paper);
    // Sheet, lines and papers come, or go and leave the cut-out parts.
    void prepareToCut();
    void prepareToColor();

  protected:
    void build() override;

  private:
    struct Tracing {
        CutLine line;
        Ref<Group> dots;  // show what is cut so far
    };
    void addRole();
    void addSheet();
    void addTracings();
    void fadePattern(double alpha);
    bool touch(const TouchEvent& event);
    void cut(Vec2 from, Vec2 to);
    void cutOff(int index);

    std::string roleName_, paper_;
    Ref<PaperPicker> paperPicker_;
    Ref<Rect> sheet_;
    Ref<Group> lines_;  // the role, and the dots
    Ref<SpineRole> role_;
    Ref<CutoffManager> cutoffMgr_;
    std::vector<Tracing> tracings_;  // one for each part of the role
    std::map<TouchId, Vec2> fingers_;
    bool isCutting_ = true;
    TransitionManager transMgr_;
};

}  // namespace ruxi::spare
