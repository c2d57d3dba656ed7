#pragma once

// The numbers of the engine by width, as they lie in files.

#include <bit>
#include <cstddef>
#include <cstdint>

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using u32 = std::uint32_t;
using u64 = std::uint64_t;
using i8 = std::int8_t;
using i16 = std::int16_t;
using i32 = std::int32_t;
using i64 = std::int64_t;
using f32 = float;
using f64 = double;

static_assert(std::endian::native == std::endian::little, "files hold little-endian numbers, read as they lie");
