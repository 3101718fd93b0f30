#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// Outlines that keep their width on the screen, whatever the scale.
class TestStroke : public TestBase {
  public:
    TestStroke() : TestBase("TestStroke") {}

  private:
    void init(const std::any&) override;
};

// An arrow to the finger, and its normal.
class TestVectorNormal : public TestBase {
  public:
    TestVectorNormal() : TestBase("TestVectorNormal") {}

  private:
    void init(const std::any&) override;
    void drawWithNormal(Vec2 end);
    void drawVector(Vec2 start, Vec2 end, const Colour& colour);
    void drawNormalVector(Vec2 start, Vec2 end);

    Vec2 origin_;
};

// Times packing and unpacking a character's strokes, against reading them as JSON.
class TestCompressData : public TestBase {
  public:
    TestCompressData() : TestBase("TestCompressData") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
