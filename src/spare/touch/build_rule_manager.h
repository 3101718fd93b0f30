#pragma once

#include <map>
#include <memory>
#include <string>

#include "strokes/drawing/sticker.h"

namespace ruxi::spare {

// What may be done with one type of part. This base rule allows everything.
class BuildRule {
  public:
    virtual ~BuildRule() = default;
    virtual void onBegan(Sticker&, const TouchEvent&) {}
    virtual void onMoved(Sticker&, const TouchEvent&) {}
    virtual void onEnded(Sticker&, const TouchEvent&) {}
    virtual bool checkComplete() const { return true; }
};

// Hands the touches on a part to the rule for its type, or else to the base rule.
class BuildRuleMgr {
  public:
    std::map<std::string, std::unique_ptr<BuildRule>> rules;

    void check(Sticker& part, const TouchEvent& event) {
        const auto own = rules.find(part.typeName);
        BuildRule& rule = own == rules.end() ? baseRule_ : *own->second;
        if (event.phase == TouchPhase::began) rule.onBegan(part, event);
        if (event.phase == TouchPhase::moved) rule.onMoved(part, event);
        if (event.phase == TouchPhase::ended) rule.onEnded(part, event);
    }
    bool checkComplete() const { return baseRule_.checkComplete(); }

  private:
    BuildRule baseRule_;
};

}  // namespace ruxi::spare
