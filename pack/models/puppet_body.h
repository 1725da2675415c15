// A puppet as objects: the model of its body, and the tracks by which other models move that body. The body breathes
// by itself, on bones of its own below those that the moves turn, so that it goes on when a move has ended.
#pragma once

#include "pack/models/model_file.h"
#include "pack/models/performance.h"

namespace models {

class PuppetBody {
  public:
    PuppetBody(const MotionBook& book, const Puppet& puppet);

    ModelFile Base() const;
    std::vector<ModelFile> Moods() const;  // clips alone, for the base to breathe by
    static std::string MaterialName(int id, const Puppet::Part& part);
    // Makes the object at `path` the place of this body, and lets it play the performance.
    void Play(ModelFile& file, const std::string& path, const Performance& performance) const;

  private:
    std::string BonePath(int bone) const;     // what moves turn
    std::string CarrierPath(int bone) const;  // what its picture and its children hang on
    std::string PartPath(const Puppet::Part& part) const;
    void Breathe(ModelFile& file, const Performance& breath) const;
    void Show(ModelFile& file, const std::string& prefix, const Performance& performance) const;

    const Puppet& puppet_;
    std::map<std::string, Performance> breaths_;  // by their moves
    std::vector<bool> breathes_;                  // by bone
};

}  // namespace models
