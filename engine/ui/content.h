// Lets templates, clips, pictures and texts be found by their paths: in the sources that there are, the newest first,
// and last in the packages that the program began with.
#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/draw/package_sprites.h"
#include "engine/files/package.h"

// Begins anew, with these alone; the first package that has a thing gives it.
void FindContentIn(std::vector<const Package*> packages);

// Decodes a picture on another thread, so that `Sprite::Find` has it at once. False when there is no such picture.
bool PreparePicture(std::string_view path);
bool ArePicturesReady();  // none is being prepared

// The sources of this project, for tests and tools: its templates, and its pictures as far as they have been made in
// build/package. For others a blank stands in. A scene's own templates, in a folder of their own, come first.
void FindContentInSources(const Package* scene = nullptr);

std::optional<std::string> FindText(std::string_view path, AssetKind kind = AssetKind::Text);

// Is asked for content for as long as it lives. When it comes and goes, nothing that came from other sources is loaded
// anew; what was made from its own outlives it.
class ContentSource {
  public:
    ContentSource();
    virtual ~ContentSource();
    ContentSource(const ContentSource&) = delete;
    ContentSource& operator=(const ContentSource&) = delete;

    // None, in silence, of what it does not have. Clips are of the kind Template.
    virtual std::optional<std::string> Read(std::string_view path, AssetKind kind) = 0;
    virtual SpritePtr FindSprite(std::string_view path) = 0;
    virtual bool PrepareSprite(std::string_view path) { return false; }  // false when it has none

  private:
    friend std::optional<std::string> FindText(std::string_view, AssetKind);
    std::set<std::string, std::less<>> given_;  // paths of templates and clips
};

// A bundle as a source. Mounted at "effect/fire/", its "spark.png" is the picture "effect/fire/spark".
class ContentMount : public ContentSource {
  public:
    explicit ContentMount(std::shared_ptr<const Package> bundle, std::string_view folder = {});
    explicit ContentMount(std::shared_ptr<PackageSprites> pictures, std::string_view folder = {});

    std::optional<std::string> Read(std::string_view path, AssetKind kind) override;
    SpritePtr FindSprite(std::string_view path) override;
    bool PrepareSprite(std::string_view path) override;

  private:
    bool Enter(std::string_view& path) const;  // leaves what is below the folder

    std::shared_ptr<const Package> bundle_;
    std::string folder_;  // lower case
    std::shared_ptr<PackageSprites> sprites_;
};
