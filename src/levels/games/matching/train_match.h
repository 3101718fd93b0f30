#pragma once

#include "levels/games/matching/match_images.h"
#include "levels/games/matching/toy_brick.h"

namespace ruxi::levels {

struct MatchGoal;

// The child fills the wagons of a train with shapes, and the train leaves. A slot is marked "num1", "num2" …
// and shows a silhouette; its shape may be dropped anywhere on the object marked "1", "2" …
class TrainMatch : public ToyBrick {
  public:
    using ToyBrick::ToyBrick;
    void init(const GameObjects& objects, const Values& extension) override;
    void start() override;

  protected:
    // What becomes of a shape in its wagon.
    enum class Landing { replacesSilhouette, standsInWagon, fadesAway };
    struct MatchType {
        std::vector<MatchPair> pairs;
        Landing landing = Landing::replacesSilhouette;
    };
    virtual MatchType initMatchType() const { return {trainMatchList("flat_shape")}; }
    virtual bool hasTrain() const { return true; }
    void onRemove() override;

  private:
    MatchGoal makeGoal(const Ref<DisplayObject>& slot, const GameObjects& objects, const MatchPair& pair);
    void attach(const Ref<DisplayObject>& object, const Ref<DisplayObject>& carrier);
    void land(Landing landing, const Ref<DisplayObject>& piece, const MatchGoal& goal);
    TransitionOptions flightOntoSilhouette(const DisplayObject& piece, const MatchGoal& goal);
    TransitionOptions flightIntoWagon(const DisplayObject& piece, const MatchGoal& goal);
    TransitionOptions fadingFlight(const DisplayObject& piece, const MatchGoal& goal);
    void countMatch();
    void onAllMatched();
    void depart();

    Ref<DisplayObject> trainTail_, gameEndObject_;
    std::vector<Ref<DisplayObject>> generateObjects_;  // their welds go with them
    std::size_t emptySlots_ = 0;
    bool isRolling_ = false;
};

// The same in stone, without a train: the last match fires the end object's trigger.
class StoneMatch : public TrainMatch {
  public:
    using TrainMatch::TrainMatch;

  private:
    MatchType initMatchType() const override { return {trainMatchList("stone_shape")}; }
    bool hasTrain() const override { return false; }
};

}  // namespace ruxi::levels
