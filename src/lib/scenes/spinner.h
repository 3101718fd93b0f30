#pragma once

#include "engine/display/image.h"

namespace ruxi {

// A daisy whose heart turns, once it is played, while something is being waited for.
class Spinner : public Group {
  public:
    using Group::Group;

    void play() { heart_->play(); }
    void pause() { heart_->pause(); }

  protected:
    void build() override {
        name = "spinner";
        createIn<Image>(*this, "assets/images/scene/webview/loading-daisy.png");
        const Ref<Texture> texture = loadTexture("assets/images/scene/webview/loading-sprite.png");
        heart_ = createIn<Sprite>(*this, Sheet::grid(texture, 64, 64, 12, 768, 64),
                                  std::vector<Sequence>{{.name = "loading", .count = 12, .time = 600}});
    }

  private:
    Ref<Sprite> heart_;
};

}  // namespace ruxi
