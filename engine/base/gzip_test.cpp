#include "engine/base/gzip.h"

#include <gtest/gtest.h>
#include <zlib.h>

namespace {

TEST(Gunzip, RefusesToUnpackMoreThanTheLimit) {
    const std::string plain(100'000, 'a');
    std::string packed(1000, '\0');
    uLongf size = packed.size();
    ASSERT_EQ(compress(reinterpret_cast<Bytef*>(packed.data()), &size,
                       reinterpret_cast<const Bytef*>(plain.data()), plain.size()),
              Z_OK);
    packed.resize(size);
    EXPECT_EQ(Gunzip(packed, plain.size()), plain);
    EXPECT_FALSE(Gunzip(packed, plain.size() - 1));
}

}  // namespace
