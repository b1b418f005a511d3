// Typed parameters. Each is declared once, with its id, its type and its value when absent:
//
//   inline constexpr Param<double> CUSTOM_BODY_WIDTH{.id = 5102, .fallback = 80};
//
// Reading is safe on any thread while nobody writes.
#pragma once

#include <cmath>
#include <cstdint>
#include <span>
#include <type_traits>

#include "host/scene/node.h"
#include "host/values/container.h"

namespace kavel {

// How a T is kept in a container. `Fallback` is a literal type from which a T can be made.
// Specialise it to declare parameters of another type.
template <class T>
struct ParamTraits;

template <class T>
struct Param {
  std::int32_t id;
  typename ParamTraits<T>::Fallback fallback{};
};

// The fallback of a type that is simply empty when absent.
struct EmptyFallback {};

template <class T, auto read>
struct PlainParamTraits {
  using Fallback = T;
  static T Read(const host::GeData& stored, const T& fallback) { return (stored.*read)(fallback); }
  static host::GeData Write(const T& value) { return value; }
};

template <>
struct ParamTraits<bool> : PlainParamTraits<bool, &host::GeData::GetBool> {};
template <>
struct ParamTraits<std::int32_t> : PlainParamTraits<std::int32_t, &host::GeData::GetInt32> {};
template <>
struct ParamTraits<std::int64_t> : PlainParamTraits<std::int64_t, &host::GeData::GetInt64> {};
template <>
struct ParamTraits<double> : PlainParamTraits<double, &host::GeData::GetFloat> {};
template <>
struct ParamTraits<host::Vector> : PlainParamTraits<host::Vector, &host::GeData::GetVector> {};

// Stored as int32. A damaged document can hold a value that is none of the enumerators.
template <class Enum>
  requires std::is_enum_v<Enum>
struct ParamTraits<Enum> {
  using Fallback = Enum;
  static Enum Read(const host::GeData& stored, Enum fallback) {
    return static_cast<Enum>(stored.GetInt32(static_cast<std::int32_t>(fallback)));
  }
  static host::GeData Write(Enum value) { return static_cast<std::int32_t>(value); }
};

template <>
struct ParamTraits<host::String> {
  using Fallback = const char*;
  static host::String Read(const host::GeData& stored, const char* fallback) {
    return stored.GetString(fallback == nullptr ? host::String() : host::String(fallback));
  }
  static host::GeData Write(const host::String& value) { return value; }
};

template <>
struct ParamTraits<host::Filename> {
  using Fallback = EmptyFallback;
  static host::Filename Read(const host::GeData& stored, Fallback) { return stored.GetFilename(); }
  static host::GeData Write(const host::Filename& value) { return value; }
};

template <>
struct ParamTraits<host::BaseLink> {
  using Fallback = EmptyFallback;
  static host::BaseLink Read(const host::GeData& stored, Fallback) { return stored.GetLink(); }
  static host::GeData Write(const host::BaseLink& value) { return value; }
};

template <>
struct ParamTraits<host::BaseContainer> {
  using Fallback = EmptyFallback;
  static host::BaseContainer Read(const host::GeData& stored, Fallback) {
    const host::BaseContainer* container = stored.GetContainer();
    return container == nullptr ? host::BaseContainer() : *container;
  }
  static host::GeData Write(const host::BaseContainer& value) { return value; }
};

template <class T>
bool Has(const host::BaseContainer& data, const Param<T>& param) {
  return data.Has(param.id);
}

// Returns the fallback when the value is absent or of another type.
template <class T>
T Get(const host::BaseContainer& data, const Param<T>& param) {
  const host::GeData* stored = data.Find(param.id);
  if (stored == nullptr) return ParamTraits<T>::Read(host::GeData(), param.fallback);
  return ParamTraits<T>::Read(*stored, param.fallback);
}

// For the few readers that need another fallback than the declared one.
template <class T>
T GetOr(const host::BaseContainer& data, const Param<T>& param,
        typename ParamTraits<T>::Fallback fallback) {
  return Get(data, Param<T>{param.id, fallback});
}

// Writes the container alone: no node is marked dirty.
template <class T>
void Set(host::BaseContainer& data, const Param<T>& param, const std::type_identity_t<T>& value) {
  data.SetData(param.id, ParamTraits<T>::Write(value));
}

template <class T>
void Remove(host::BaseContainer& data, const Param<T>& param) {
  data.Remove(param.id);
}

// Copies these parameters, whatever their types. One that `from` lacks is removed.
inline void CopyParameters(std::span<const std::int32_t> ids, const host::BaseContainer& from,
                           host::BaseContainer& to) {
  for (const std::int32_t id : ids) {
    if (const host::GeData* value = from.Find(id)) {
      to.SetData(id, *value);
    } else {
      to.Remove(id);
    }
  }
}

// Reals that differ by no more than this count as unchanged.
inline constexpr double kParamTolerance = 1e-6;

// Writes only a value that differs from what Get returns, so that repeated updates leave a document
// clean. Returns whether it wrote.
template <class T>
bool SetIfChanged(host::BaseContainer& data, const Param<T>& param,
                  const std::type_identity_t<T>& value) {
  const T stored = Get(data, param);
  if (stored == value) return false;
  if constexpr (std::is_same_v<T, double>) {
    if (std::abs(stored - value) <= kParamTolerance) return false;
    if (std::isnan(stored) && std::isnan(value)) return false;
  }
  Set(data, param, value);
  return true;
}

// These two go through the node's parameter interface, as the attribute manager does: its class may
// convert or redirect the value, and Set marks the node's data dirty. For the stored value, pass
// the node's container instead.
template <class T>
T Get(const host::BaseList2D& node, const Param<T>& param) {
  host::GeData value;
  node.GetParameter(param.id, value);
  return ParamTraits<T>::Read(value, param.fallback);
}

template <class T>
void Set(host::BaseList2D& node, const Param<T>& param, const std::type_identity_t<T>& value) {
  node.SetParameter(param.id, ParamTraits<T>::Write(value));
}

}  // namespace kavel
