// Shows a mesh with a material; each is written out or named by its path. A skinned one follows its bones, wherever its own
// object stands:
//
//     "MeshRenderer": { "mesh": { "quad": [-1, 0, 2, 3] }, "material": "Some/Material", "sortingOrder": 2 }
//     "SkinnedMeshRenderer": { "mesh": "Some/Scarf", "material": { "name": "0001_scarf_mat" },
//                              "rootBone": "Hip", "bones": ["Hip/Neck", "Hip/Neck/Scarf"] }
#pragma once

#include <optional>

#include "engine/draw/drawable.h"
#include "engine/draw/mesh/material.h"
#include "engine/draw/mesh/mesh.h"
#include "engine/draw/shared.h"
#include "engine/scene/object.h"

class MeshRenderer : public Drawable {
  public:
    FIELDS(MeshRenderer, Drawable,
        (Shared<Mesh>, mesh)
        (Shared<Material>, material))

    void Draw(Painter& painter) override;

    // What it draws with: its own material if it has one, else the shared one, else none.
    const Material* ShownMaterial() const { return own_ ? &*own_ : material.get(); }
    // A copy that is this renderer's alone, made at the first call; its name ends in " (Instance)". None without a material.
    Material* OwnMaterial();

  private:
    virtual void Place(const Mat4& own, std::vector<Vec3>& world) const;  // each point of the mesh

    std::optional<Material> own_;
};

class SkinnedMeshRenderer : public MeshRenderer {
  public:
    FIELDS(SkinnedMeshRenderer, MeshRenderer,
        (Ref<Object>, rootBone)
        (std::vector<Ref<Object>>, bones))  // as in the mesh's bind pose; where one is none, its points rest

  private:
    void Place(const Mat4& own, std::vector<Vec3>& world) const override;
};
