// Casting rays with Embree 4, or with Embree 3, which Debian 12 has.
#pragma once

#if __has_include(<embree4/rtcore.h>)
#include <embree4/rtcore.h>
#else
#include <embree3/rtcore.h>
#endif

namespace host {

#if RTC_VERSION_MAJOR >= 4

using RayContext = RTCRayQueryContext;
// A scene needs this flag, or Embree does not call the filter that is passed along with a ray.
inline constexpr RTCSceneFlags kFilterForEachRay = RTC_SCENE_FLAG_FILTER_FUNCTION_IN_ARGUMENTS;

// Serves both kinds of query, whose argument structs share these field names. The result points to
// `context`, which must outlive the query.
template <class Arguments>
Arguments ArgumentsFor(RayContext& context, RTCFilterFunctionN filter) {
  rtcInitRayQueryContext(&context);
  // Without this flag Embree would call the filter only for geometries that enabled it themselves.
  return {.flags = RTC_RAY_QUERY_FLAG_INVOKE_ARGUMENT_FILTER,
          .feature_mask = RTC_FEATURE_FLAG_ALL,
          .context = &context,
          .filter = filter};
}

// The caller sets the ray's range and mask, and sets hit.geomID to RTC_INVALID_GEOMETRY_ID, which
// is still there after a miss.
inline void FindNearestHit(RTCScene scene, RayContext& context, RTCFilterFunctionN filter,
                           RTCRayHit& ray) {
  auto arguments = ArgumentsFor<RTCIntersectArguments>(context, filter);
  rtcIntersect1(scene, &ray, &arguments);
}

// Embree reports a hit by setting ray.tfar to minus infinity and fills in no hit data.
inline void FindAnyHit(RTCScene scene, RayContext& context, RTCFilterFunctionN filter,
                       RTCRay& ray) {
  auto arguments = ArgumentsFor<RTCOccludedArguments>(context, filter);
  rtcOccluded1(scene, &ray, &arguments);
}

#else

using RayContext = RTCIntersectContext;
inline constexpr RTCSceneFlags kFilterForEachRay = RTC_SCENE_FLAG_CONTEXT_FILTER_FUNCTION;

inline void FindNearestHit(RTCScene scene, RayContext& context, RTCFilterFunctionN filter,
                           RTCRayHit& ray) {
  // Must come before the filter is set, because it resets the context's filter to null.
  rtcInitIntersectContext(&context);
  context.filter = filter;
  rtcIntersect1(scene, &context, &ray);
}

inline void FindAnyHit(RTCScene scene, RayContext& context, RTCFilterFunctionN filter,
                       RTCRay& ray) {
  rtcInitIntersectContext(&context);
  context.filter = filter;
  rtcOccluded1(scene, &context, &ray);
}

#endif

}  // namespace host
