// The pictures of a package as sprites. Each is loaded once for as long as somebody shows it, and for a while longer
// (`RecentPictures`). The package's table "sprites" tells the borders of those that stretch, and how many sprites of equal
// width a sheet holds; they are named NAME_0, NAME_1 and so on.
#pragma once

#include <map>
#include <string>

#include "engine/draw/sprite.h"
#include "engine/files/background_task.h"
#include "engine/files/package.h"

class PackageSprites {
  public:
    explicit PackageSprites(std::shared_ptr<const Package> package);
    ~PackageSprites();
    PackageSprites(const PackageSprites&) = delete;

    SpritePtr Find(std::string_view path);  // none when there is no such picture

    // Decodes it on another thread, so that `Find` has it at once. False when there is no such picture.
    bool Prepare(std::string_view path);
    static bool IsPreparing() { return underWay_ > 0; }  // any, of whatever package

    const std::shared_ptr<const Package>& Source() const { return package_; }

  private:
    struct Notes {
        Sides border;  // in points
        int cells = 1;
    };
    SpritePtr Known(const std::string& key) const;
    SpritePtr Load(std::string_view path, const Package::File& file);
    SpritePtr Cell(std::string_view path);
    SpritePtr Add(std::string_view path, std::shared_ptr<const Texture> picture);

    const std::shared_ptr<const Package> package_;
    std::map<std::string, Notes> notes_;
    std::map<std::string, std::weak_ptr<const Sprite>> known_;
    std::map<std::string, BackgroundTask> coming_;
    static inline size_t underWay_ = 0;
};
