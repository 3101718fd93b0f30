#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "lib/game/camera.h"
#include "lib/motion/weather.h"
#include "skeleton/view/spine_animation.h"
#include "spare/skeletons/part_node.h"

namespace ruxi::spare {

struct DirectorOptions {
    Ref<Group> cameraView;   // the director puts itself into it, and takes it along when it is removed
    Ref<Group> weatherView;  // for rain and snow, at rest in content coordinates; else the camera's view
    std::optional<CutoutData> cutoffData;  // with it the stage's parts are cut out, or lie on their material
    SpineOptions spine;                    // but for its parts
};

// A skeleton that is a stage. A slot "pl_…" with the setting "spine=ROLE" holds that role as an
// avatar, known by the slot's name, and a camera follows the attachment "camera". Events of what
// it plays give the orders:
//
//     "dr_hero,walk,loop=true,track=1;dog,sit"      avatars play; also timeScale, reverse, delay, alpha
//     "df_hero,stop;dog,reset_smooth,time=300"      and stop, reset, or fade to their setup pose
//     "director_run", "director_finish"             the same two, with the orders in the event's text
//     "weather_snow", "weather_rain,off"            weather begins or goes on, and pauses
//
// Unknown avatars and weathers are logged and skipped.
class SpineDirector : public SpineAnimation {
  public:
    SpineDirector(const std::string& nameOrJsonPath, DirectorOptions options);

    Ref<TrackEntry> play(int track, const std::string& name);
    Ref<TrackEntry> play(int track, const std::string& name, PlayOptions options);
    // With all avatars and the weather.
    void pause() { setPaused(true); }
    void resume() { setPaused(false); }

    // The parts that hold one, back to front.
    std::vector<Ref<PartNode>> avatorComponents() const;
    Ref<SpineAnimation> avator(const std::string& key) const;  // nothing for an unknown one
    Ref<Weather> weather(const std::string& name) const;       // nothing until it has begun
    Camera& camera() const { return *camera_; }
    // Its own skeleton and those of the avatars are read again when they are next asked for.
    void clearSkeletonDataCache() const;

    // What an event does.
    void direct(const Event& event);

  protected:
    void build() override;
    void onRemove() override;

  private:
    void run(const std::string& commands);
    void finish(const std::string& commands);
    void changeWeather(const std::string& command);
    void setPaused(bool isPaused);
    Ref<DisplayObject> findFocus();

    Ref<Group> weatherView_;
    Ref<Camera> camera_;
    std::map<std::string, Ref<Weather>> weather_;
};

}  // namespace ruxi::spare
